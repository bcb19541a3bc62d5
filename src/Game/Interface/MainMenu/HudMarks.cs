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

/// <summary>A button is marked as long as something waits there to be taken, and never else. So is the one behind which it lies, and that asks here.</summary>
public sealed class HudMarks
{
    readonly Func<bool>?[] waiting = new Func<bool>?[Enum.GetValues<HudMark>().Length];
    readonly Atom<int> registered;
    readonly Computed<bool> isAny;

    public HudMarks(Lifetime lifetime)
    {
        registered = new(lifetime, 0);
        isAny = new(lifetime, () => registered.Value > 0 && Array.Exists(waiting, static waits => waits?.Invoke() == true));
    }

    /// <summary>Something waits at one of them.</summary>
    public bool IsAny => isAny.Value;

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
