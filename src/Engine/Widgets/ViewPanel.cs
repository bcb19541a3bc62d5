using Grellix.Engine.Templates;

namespace Grellix.Engine;

/// <summary>Draws a state with the elements that it holds.</summary>
public interface IStateView
{
    Element Element { get; }

    /// <summary>Whether it can turn to this state, or another view is needed.</summary>
    bool Fits(IViewState state);

    void SetSource(IViewState state);

    /// <summary>Forgets the state. The view can be given another one later.</summary>
    void Unmount();
}

/// <summary>Makes the views of states that are drawn with templates. Found by its base, as it stands above this floor.</summary>
public abstract class ViewMaker
{
    static readonly Lazy<ViewMaker?> shared = new(static () => ContentClasses.MakeAll<ViewMaker>().FirstOrDefault());

    internal static ViewMaker? Shared => shared.Value;

    /// <summary>All view classes of the program.</summary>
    protected static IEnumerable<Type> ClassesOf<T>() => ContentClasses.TypesOf<T>();

    /// <param name="state">What is drawn.</param>
    /// <param name="template">Elements to draw it with, or nothing: then its own template.</param>
    /// <param name="scope">How long the view lives.</param>
    public abstract IStateView Make(IViewState state, Element? template, ViewScope scope);
}

/// <summary>A place in a view where a child is drawn. One that the template doesn't have draws nothing.</summary>
public sealed class ViewPanel
{
    readonly Atom<object?> shown = new(null);
    ViewScope scope = null!;
    Element[] template = [];
    IStateView? view;
    LifetimeController? viewLifetime;
    (string? Address, int Version) madeFor;

    public ViewPanel()
    {
    }

    public ViewPanel(Slot slot, ViewScope scope) => Attach(slot, scope);

    /// <summary>The element that holds the child, or none.</summary>
    public Slot? Slot { get; private set; }

    /// <summary>The view that draws the child now, or none.</summary>
    public IStateView? View => view;

    /// <summary>Gives it its place in a template. What stands there already is the child's template.</summary>
    public void Attach(Slot slot, ViewScope around)
    {
        Slot = slot;
        scope = around.Inner(around.Lifetime);
        template = [.. slot.children];
        foreach (var element in template) slot.Remove(element);
        scope.Follow(Update, null);
    }

    public void Render(WidgetState? state) => shown.Value = state;

    public void Render(IViewState? state) => shown.Value = state;

    /// <summary>What is drawn in it, for errors.</summary>
    public override string ToString() => shown.Value?.GetType().Name ?? "Nothing";

    void Update()
    {
        IViewState? state = null;
        string? address = null;
        try
        {
            state = shown.Value as IViewState ?? (shown.Value as WidgetState)?.Drawn;
            address = template.Length > 0 ? "" : state?.View;
            if (state is not IElementState && template.Length == 0 && string.IsNullOrEmpty(address)) state = null;
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"{this} isn't drawn");
        }

        var wanted = (address, ViewTemplate.Version);
        using (Reactive.Untracked()) Show(state, wanted);
    }

    void Show(IViewState? state, (string?, int) wanted)
    {
        if (view is not null && (state is null || madeFor != wanted || !view.Fits(state)))
        {
            view.Unmount();
            Slot!.Remove(view.Element);
            viewLifetime!.End();
            view = null;
        }

        if (state is null) return;
        if (view is not null)
        {
            view.SetSource(state);
            return;
        }

        madeFor = wanted;
        viewLifetime = scope.Lifetime.CreateNested();
        var inner = scope.Inner(viewLifetime.Lifetime);
        view = state is IElementState own ? own.MakeView(inner) : ViewMaker.Shared?.Make(state, TakeTemplate(), inner);
        if (view is null) return;
        Slot!.Add(view.Element);
        view.SetSource(state);
        inner.Lifetime.Register(view.Unmount); // also when what stands around it goes
    }

    Element? TakeTemplate()
    {
        if (template.Length < 2) return template.FirstOrDefault();
        var box = new Box();
        foreach (var element in template) box.Add(element);
        return box;
    }
}

/// <summary>A state that makes its elements itself.</summary>
interface IElementState : IViewState
{
    IStateView MakeView(ViewScope scope);
}
