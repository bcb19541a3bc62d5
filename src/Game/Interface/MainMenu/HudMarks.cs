namespace Grellix.Game;

/// <summary>Buttons that can lie behind "More". If something waits at several of them, they are marked in this order.</summary>
public enum HudMark
{
    Cards,
    Letters,
    Bottle,
    Offers,
    Gift,

    /// <summary>Letters without a present. Their button only counts them.</summary>
    News,
}

/// <summary>What is always seen. If something waits at several of them, the first one is marked alone, and the next one once he has taken that.</summary>
public enum HudCall
{
    /// <summary>The line at the top, while it has a reward to take or says what he has just done, or the button of which the news speaks. Whoever comes back has only the line until he has gone on.</summary>
    Line,

    Level,
    Feast,

    /// <summary>With the missions and ranks, which stand in the same place.</summary>
    Quests,

    Chest,
}

/// <summary>
/// A button can be marked only while something waits there to be taken. Of several one is marked at a time, the next one as soon as he has taken that, or has closed
/// the menu without it. The button behind which they lie asks here: it is marked only until the player has seen what is new there. Nothing else hops meanwhile.
/// </summary>
public sealed class HudMarks
{
    readonly Func<bool>?[] waiting = new Func<bool>?[Enum.GetValues<HudMark>().Length], calling = new Func<bool>?[Enum.GetValues<HudCall>().Length];
    readonly Atom<int> registered, seen, left;
    readonly Atom<bool> isLineFirst;
    readonly Computed<HudCall?> called;

    /// <summary>A bit for each.</summary>
    readonly Computed<int> marked;

    bool wereShown;

    public HudMarks(Lifetime lifetime)
    {
        registered = new(lifetime, 0);
        seen = new(lifetime, 0);
        left = new(lifetime, 0);
        isLineFirst = new(lifetime, false);
        called = new(lifetime, FindCalled);
        marked = new(lifetime, () =>
        {
            var bits = 0;
            for (var i = 0; registered.Value > 0 && i < waiting.Length; i++)
                if (waiting[i]?.Invoke() == true) bits |= 1 << i;
            return bits;
        });
        Register(HudCall.Line, () => isLineFirst.Value);
    }

    /// <summary>Something waits at one of them that the player hasn't seen, and nothing at those that he sees all the time.</summary>
    public bool IsAnyNew => (marked.Value & ~seen.Value) != 0 && Called is null;

    /// <summary>The one that is marked of those that he sees all the time.</summary>
    public HudCall? Called => called.Value;

    /// <summary>The one of them that is marked. 0: nothing waits.</summary>
    int Bit => (marked.Value & ~left.Value) is var others and not 0 ? others & -others : marked.Value & -marked.Value;

    public bool IsMarked(HudMark mark) => Bit == 1 << (int)mark && Called is null;

    HudCall? FindCalled()
    {
        for (var i = 0; registered.Value > 0 && i < calling.Length; i++)
            if (calling[i]?.Invoke() == true) return (HudCall)i;
        return null;
    }

    /// <summary>Called each frame. What was taken is new when it comes again.</summary>
    /// <param name="areShown">The player sees all of them.</param>
    public void Look(bool areShown)
    {
        areShown &= Called is null; // else none of them has a mark
        if (wereShown && !areShown)
        {
            var passed = (left.Value | Bit) & marked.Value;
            left.Value = passed == marked.Value ? 0 : passed; // then from the first one again
        }

        wereShown = areShown;
        var known = seen.Value & marked.Value;
        if (areShown) known |= (Bit | 1 << (int)HudMark.News) & marked.Value; // the others have no mark there yet
        if (known != seen.Value) seen.Value = known;
        isLineFirst.Value = HudNews.IsTold || QuestReworkToastWidget.GlobalKey.Current is { CanTake: true } or { SaysSuccess: true } || World.Default.System<RightMomentSystem>() is { IsJustBack: true };
    }

    /// <summary>The button says when something waits there.</summary>
    public void Register(HudMark mark, Func<bool> waits)
    {
        waiting[(int)mark] = waits;
        registered.Value++;
    }

    /// <inheritdoc cref="Register(HudMark, Func{bool})"/>
    public void Register(HudCall call, Func<bool> waits)
    {
        calling[(int)call] = waits;
        registered.Value++;
    }
}

static class HudMarkOfButton
{
    public static void Register(this BuildContext context, HudMark mark, Func<bool> waits) => context.Find<IMainMenuContainerState>()?.Marks.Register(mark, waits);

    public static void Register(this BuildContext context, HudCall call, Func<bool> waits) => context.Find<IMainMenuContainerState>()?.Marks.Register(call, waits);

    public static bool IsCalled(this BuildContext context, HudCall call) => context.Find<IMainMenuContainerState>() is not { } hud || hud.Marks.Called == call;

    /// <summary>Its turn has come. What stands alone, as in tests, needn't wait.</summary>
    public static bool IsMarked(this BuildContext context, HudMark mark) => context.Find<IMainMenuContainerState>()?.Marks.IsMarked(mark) != false;
}
