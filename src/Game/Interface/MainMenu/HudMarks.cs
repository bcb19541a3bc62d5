namespace Grellix.Game;

/// <summary>Buttons on which something waits to be taken. The first ones have the first turn.</summary>
public enum HudMark
{
    Missions,
    Chest,
    Letters,
    Gift,
    Rank,
    Cards,
}

/// <summary>Only one of them is marked at a time. Several would be none: nobody looks where all shouts.</summary>
public sealed class HudMarks
{
    /// <summary>Whoever doesn't care for it by then may care for another one.</summary>
    const double SecondsOfEach = 180;

    static readonly HudMark[] all = Enum.GetValues<HudMark>();

    readonly Func<bool>?[] wishes = new Func<bool>?[all.Length];
    readonly Atom<(int Turn, int Buttons)> now;
    readonly Computed<HudMark?> shown;
    int buttons;

    public HudMarks(Lifetime lifetime)
    {
        now = new(lifetime, default);
        shown = new(lifetime, Find);
        Frame.On(FrameStep.Interface, lifetime, () => now.Value = ((int)(Clock.Time / SecondsOfEach), buttons));
    }

    /// <summary>The button says when something waits there.</summary>
    public void Register(HudMark mark, Func<bool> waits) => (wishes[(int)mark], buttons) = (waits, buttons + 1);

    public bool IsShown(HudMark mark) => shown.Value == mark;

    HudMark? Find()
    {
        var turn = now.Value.Turn;
        var waiting = Array.FindAll(all, mark => wishes[(int)mark]?.Invoke() == true);
        return waiting.Length > 0 ? waiting[turn % waiting.Length] : null;
    }
}

static class HudMarkOfButton
{
    public static void Register(this BuildContext context, HudMark mark, Func<bool> waits) => context.Find<IMainMenuContainerState>()?.Marks.Register(mark, waits);

    /// <summary>A button that stands alone, as in tests, is marked as soon as something waits there.</summary>
    public static bool IsMarked(this BuildContext context, HudMark mark, bool waits) => waits && context.Find<IMainMenuContainerState>()?.Marks.IsShown(mark) != false;
}
