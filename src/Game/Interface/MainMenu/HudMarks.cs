namespace Grellix.Game;

/// <summary>Buttons that can lie behind "More".</summary>
public enum HudMark
{
    Letters,
    Gift,
    Cards,
    Bottle,
    Missions,
    Offers,
}

/// <summary>A button is marked as long as something waits there to be taken, and never else. The one behind which it lies asks here: it is marked only until the player has seen that.</summary>
public sealed class HudMarks
{
    readonly Func<bool>?[] waiting = new Func<bool>?[Enum.GetValues<HudMark>().Length];
    readonly Atom<int> registered, seen;

    /// <summary>A bit for each.</summary>
    readonly Computed<int> marked;

    public HudMarks(Lifetime lifetime)
    {
        registered = new(lifetime, 0);
        seen = new(lifetime, 0);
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

    /// <summary>Called each frame. What was taken is new when it comes again.</summary>
    /// <param name="areShown">The player sees all of them.</param>
    public void Look(bool areShown)
    {
        var known = areShown ? marked.Value : seen.Value & marked.Value;
        if (known != seen.Value) seen.Value = known;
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
}
