namespace Grellix.Engine;

public enum ModalType
{
    FullScreen = 0,
    Popup = 1,
}

/// <summary>What others see of a route. Names needn't be unique.</summary>
public sealed record RouteSettings(string Name, ModalType Type = ModalType.Popup);

/// <summary>Wraps a page in what moves it in and out.</summary>
public delegate Widget PageTransition(IAnimation animation, Widget page);

/// <summary>One page: how it is made, how it comes and goes, and what it answers.</summary>
/// <param name="settings">Its name and kind.</param>
/// <param name="page">Makes the page's widget, which closes the page through the route that it gets.</param>
/// <param name="transition">None: it is simply there.</param>
/// <param name="openSeconds">How long it takes to come.</param>
/// <param name="closeSeconds">How long it takes to go.</param>
public class PageRoute(RouteSettings settings, Func<PageRoute, Widget> page, PageTransition? transition = null, float openSeconds = 0, float closeSeconds = 0)
{
    readonly Completion shown = new();
    readonly Completion<object?> closed = new();
    readonly Atom<bool> isOpen = new(false);
    readonly List<Action> backActions = [];
    AnimationController? animation;

    public RouteSettings Settings => settings;

    public string Name => settings.Name;

    public NavigatorState? Navigator { get; private set; }

    /// <summary>Who reads it hears of the end.</summary>
    public bool IsOpen => isOpen.Value;

    /// <summary>Ends when the page has been built. Its opening motion may go on.</summary>
    public Task Shown => shown.Task;

    /// <summary>Ends when the page is closed, with what it answered. Its closing motion may go on.</summary>
    public Task<object?> Closed => closed.Task;

    /// <summary>Whether the back key closes it.</summary>
    public bool ClosesOnBack { get; set; }

    /// <summary>It only says something and goes: whoever has asked for another page before still wants that.</summary>
    public bool IsInPassing { get; init; }

    /// <summary>Closes this page, wherever it stands. A second call does nothing.</summary>
    public void Close() => Close(null);

    public void Close(object? result) => Navigator?.Close(this, result);

    /// <summary>Once it is open, nothing is seen of the pages below it.</summary>
    public bool HidesOthers { get; set; }

    /// <summary>What the back key does instead of merely closing: the same as the page's own close button. The first one counts.</summary>
    /// <param name="lifetime">As long as that can be closed.</param>
    /// <param name="close">Closes it.</param>
    /// <param name="isOnTop">It was opened over all that has said so before, and comes first.</param>
    public void OnBack(Lifetime lifetime, Action close, bool isOnTop = false)
    {
        backActions.Insert(isOnTop ? 0 : backActions.Count, close);
        lifetime.Register(() => backActions.Remove(close));
    }

    /// <summary>Does what the page's own close button does. Where there is none, nothing: such a page waits for an answer.</summary>
    public void TapBeside()
    {
        if (ClosesOnBack && AnswersBack && Navigator?.Top == this) GoBack();
    }

    /// <summary>The answer, or the type's default if the page was closed without one.</summary>
    public async Task<T?> Answer<T>() => await closed is T answer ? answer : default;

    internal bool AnswersBack => backActions.Count > 0;

    internal IAnimation Animation => animation!;

    /// <summary>Nothing is seen of it, because of a page above it.</summary>
    internal bool IsHidden
    {
        get
        {
            if (!IsOpen || Navigator is not { } navigator) return false;
            for (var i = navigator.Count - 1; i >= 0 && navigator.Routes[i] != this; i--)
                if (navigator.Routes[i] is { HidesOthers: true, Animation.IsCompleted: true })
                    return true;
            return false;
        }
    }

    /// <summary>What is on the page.</summary>
    internal Widget? Content { get; private set; }

    internal Widget Build()
    {
        Content = page(this);
        return transition is null ? Content : transition(Animation, Content);
    }

    internal void Open(NavigatorState navigator)
    {
        if (Navigator is not null) throw new InvalidOperationException($"The route '{Name}' has been opened before");
        Navigator = navigator;
        isOpen.Value = true;
        animation = new AnimationController(navigator.Lifetime, openSeconds, closeSeconds);
        animation.Forward();
    }

    internal void TellShown() => shown.TrySet();

    internal void End(object? result, Action? gone)
    {
        isOpen.Value = false;
        closed.TrySetResult(result);
        shown.TrySet(); // it was closed before it could be seen
        if (gone is not null) animation!.Reverse(gone);
    }

    internal void GoBack()
    {
        if (backActions is [var close, ..]) close();
        else Close();
    }
}
