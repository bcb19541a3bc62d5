using System.Numerics;

namespace Grellix.Game;

/// <summary>Buttons on which something waits to be taken. The first ones have the first turn, and a feast doesn't wait for ever.</summary>
public enum HudMark
{
    Feast,
    Chest,
    Letters,
    Gift,
    Rank,
    Cards,
}

/// <summary>Only one of them is marked at a time, and a new mark waits until nothing else is new. Several would be none: nobody looks where all shouts.</summary>
public sealed class HudMarks
{
    /// <summary>Whoever doesn't care for it by then may care for another one.</summary>
    const double SecondsOfEach = 180;

    /// <summary>What waits when the player comes is marked at once.</summary>
    const double SecondsOfBeginning = 2;

    readonly HudWishes waiting;
    readonly double began = Clock.Time;
    readonly Atom<HudMark?> shown;
    double since;
    bool hadFeast;

    public HudMarks(Lifetime lifetime)
    {
        (waiting, shown) = (new(lifetime, Enum.GetValues<HudMark>().Length), new(lifetime, null));
        Frame.On(FrameStep.Interface, lifetime, Choose);
    }

    /// <summary>The button says when something waits there.</summary>
    public void Register(HudMark mark, Func<bool> waits) => waiting.Register((int)mark, waits);

    public bool IsShown(HudMark mark) => shown.Value == mark;

    /// <summary>Something waits there, whether it has its turn or not.</summary>
    public bool Waits(HudMark mark) => (waiting.All >> (int)mark & 1) != 0;

    void Choose()
    {
        var all = waiting.All;
        if (shown.Value is { } now && (all >> (int)now & 1) == 0) shown.Value = null; // it was taken
        var before = hadFeast;
        hadFeast = Waits(HudMark.Feast);
        if (hadFeast && !before) (shown.Value, since) = (HudMark.Feast, Clock.Time); // he has just brought home what it is for
        var others = shown.Value is { } marked ? all & ~(1 << (int)marked) : all;
        if (others == 0 || shown.Value is not null && Clock.Time < since + SecondsOfEach) return;

        var moment = World.Default.System<RightMomentSystem>();
        if (Clock.Time >= began + SecondsOfBeginning)
        {
            if (!moment.MayAppear) return;
            moment.Introduced();
        }

        var later = shown.Value is { } last ? others & -(2 << (int)last) : 0;
        (shown.Value, since) = ((HudMark)BitOperations.TrailingZeroCount(later != 0 ? later : others), Clock.Time);
    }
}

static class HudMarkOfButton
{
    public static void Register(this BuildContext context, HudMark mark, Func<bool> waits) => context.Find<IMainMenuContainerState>()?.Marks.Register(mark, waits);

    /// <summary>Whoever opens the buttons behind "More" looks for what is new there: all that waits is marked. So it is at a button that stands alone, as in tests.</summary>
    public static bool IsMarked(this BuildContext context, HudMark mark, bool waits) => waits
        && (context.Find<IMainMenuContainerState>() is not { } menu || menu.Marks.IsShown(mark) || menu.HasFold && mark is HudMark.Letters or HudMark.Gift or HudMark.Cards);
}
