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

/// <summary>
/// A button can be marked only while something waits there to be taken. Of several one is marked at a time, the next one as soon as he has taken that, or has closed
/// the menu without it. The button behind which they lie asks here: it is marked only until the player has seen what is new there.
/// </summary>
public sealed class HudMarks
{
    readonly Func<bool>?[] waiting = new Func<bool>?[Enum.GetValues<HudMark>().Length];
    readonly Atom<int> registered, seen, left;
    readonly Atom<bool> isJustBack;

    /// <summary>A bit for each.</summary>
    readonly Computed<int> marked;

    bool wereShown;

    public HudMarks(Lifetime lifetime)
    {
        registered = new(lifetime, 0);
        seen = new(lifetime, 0);
        left = new(lifetime, 0);
        isJustBack = new(lifetime, false);
        marked = new(lifetime, () =>
        {
            var bits = 0;
            for (var i = 0; registered.Value > 0 && i < waiting.Length; i++)
                if (waiting[i]?.Invoke() == true) bits |= 1 << i;
            return bits;
        });
    }

    /// <summary>Something waits at one of them that the player hasn't seen.</summary>
    public bool IsAnyNew => (marked.Value & ~seen.Value) != 0;

    /// <summary>Whoever comes back isn't called to anything before he has gone on.</summary>
    public bool IsJustBack => isJustBack.Value;

    /// <summary>The one of them that is marked. 0: nothing waits.</summary>
    int Bit => (marked.Value & ~left.Value) is var others and not 0 ? others & -others : marked.Value & -marked.Value;

    public bool IsMarked(HudMark mark) => Bit == 1 << (int)mark;

    /// <summary>Called each frame. What was taken is new when it comes again.</summary>
    /// <param name="areShown">The player sees all of them.</param>
    public void Look(bool areShown)
    {
        if (wereShown && !areShown)
        {
            var passed = (left.Value | Bit) & marked.Value;
            left.Value = passed == marked.Value ? 0 : passed; // then from the first one again
        }

        wereShown = areShown;
        var known = seen.Value & marked.Value;
        if (areShown) known |= (Bit | 1 << (int)HudMark.News) & marked.Value; // the others have no mark there yet
        if (known != seen.Value) seen.Value = known;
        isJustBack.Value = World.Default.System<RightMomentSystem>() is { IsJustBack: true };
    }

    /// <summary>The button says when something waits there.</summary>
    public void Register(HudMark mark, Func<bool> waits)
    {
        waiting[(int)mark] = waits;
        registered.Value++;
    }
}

static class HudMarkOfButton
{
    public static void Register(this BuildContext context, HudMark mark, Func<bool> waits) => context.Find<IMainMenuContainerState>()?.Marks.Register(mark, waits);

    /// <summary>Its turn has come. What stands alone, as in tests, needn't wait.</summary>
    public static bool IsMarked(this BuildContext context, HudMark mark) => context.Find<IMainMenuContainerState>()?.Marks.IsMarked(mark) != false;
}
