namespace Grellix.Game;

/// <summary>What comes and goes at the edge of the screen by itself. The first ones have the first turn.</summary>
public enum HudArrival
{
    Film,
    Booster,
    Binge,
}

/// <summary>Lets them come one after another, however many are due. What is there when the player comes is there at once.</summary>
public sealed class HudArrivals
{
    const double SecondsOfBeginning = 2;

    readonly HudWishes due;
    readonly double began = Clock.Time;
    readonly Atom<int> come;

    public HudArrivals(Lifetime lifetime)
    {
        (due, come) = (new(lifetime, Enum.GetValues<HudArrival>().Length), new(lifetime, 0));
        Frame.On(FrameStep.Interface, lifetime, LetCome);
    }

    /// <summary>Says when something wants to be there.</summary>
    public void Register(HudArrival arrival, Func<bool> isDue) => due.Register((int)arrival, isDue);

    public bool HasCome(HudArrival arrival) => (come.Value >> (int)arrival & 1) == 1;

    void LetCome()
    {
        var (there, missing) = (come.Value & due.All, due.All & ~come.Value);
        if (missing != 0 && Clock.Time < began + SecondsOfBeginning) there = due.All;
        else if (missing != 0 && World.Default.System<RightMomentSystem>() is { MayAppear: true } moment)
        {
            there |= missing & -missing;
            moment.Introduced();
        }

        if (there != come.Value) come.Value = there;
    }
}

static class HudArrivalExtensions
{
    public static void Register(this BuildContext context, HudArrival arrival, Func<bool> isDue) => context.Find<IMainMenuContainerState>()?.Arrivals.Register(arrival, isDue);

    /// <summary>What stands alone, as in tests, needn't wait.</summary>
    public static bool HasCome(this BuildContext context, HudArrival arrival, bool isDue) => isDue && context.Find<IMainMenuContainerState>()?.Arrivals.HasCome(arrival) != false;
}
