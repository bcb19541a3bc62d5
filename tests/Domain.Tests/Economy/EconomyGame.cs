/*
 * Wraps a PlayedGame on the economy content and gives tests short ways to write saved data, run
 * commands and move time. Tick does the regular work on research and mines, and it runs after the
 * start, after Wait and after Restart. Write and Execute don't call it, so what mines hold and how
 * far research has come change only with the next of those calls.
 */
namespace Grellix.Domain.Tests;

/// <summary>A game with the small economy of tests/content/economy. It also does what the world does for the rules.</summary>
sealed class EconomyGame : IDisposable
{
    readonly PlayedGame game;

    public EconomyGame(params (string Table, string Rows)[] moreRows)
    {
        game = new PlayedGame("economy", moreRows);
        Tick();
    }

    public GameData Data => game.Data;
    public CurrenciesModel Currencies => Get<CurrenciesModel>();
    public ConstructionsModel Constructions => Get<ConstructionsModel>();
    public UpgradesModel Upgrades => Get<UpgradesModel>();
    public MinesModel Mines => Get<MinesModel>();

    /// <summary>The saved amount of a currency.</summary>
    public BigDouble this[string currency]
    {
        get => Data.Currencies.Get(currency).Amount.Value;
        set => game.Write(data => data.Currencies.Get(currency).Amount.Value = value);
    }

    public T Get<T>() where T : class => game.Get<T>();

    public void Write(Action<GameData> change) => game.Write(change);

    public void Execute<TCommand>(TCommand command) where TCommand : struct, ICommand => game.Execute(command);

    /// <summary>
    /// The last argument is there so that the compiler can infer TResult; callers pass a default
    /// value.
    /// </summary>
    public TResult Execute<TCommand, TResult>(TCommand command, TResult _) where TCommand : struct, ICommand<TResult> => game.Execute(command, _);

    public void Upgrade(string key) => Execute(new UpgradeCommand(key, "", false));

    public BigDouble Formula(string text) => new FormulaBigDouble(text).Calc(Get<AppSharedFormulaContext>());

    /// <summary>Lets the wall clock go on or back.</summary>
    public void Wait(double seconds)
    {
        // The clock has to move first, since both the frame and Tick work from the new time. The
        // frame itself adds no time.
        Clock.UtcNow = Clock.UtcNow.AddSeconds(seconds);
        Frame.Turn(0);
        Tick();
    }

    public void Restart()
    {
        // The time is put back after the restart, so no production or research time is gained or
        // lost by it.
        var now = Clock.UtcNow;
        game.Restart();
        Clock.UtcNow = now;
        Frame.Turn(0);
        Tick();
    }

    /// <summary>Opens all rewards that wait.</summary>
    public void OpenDrops()
    {
        while (!Data.Drops.IsEmpty) Execute(new OpenDropCommand(Data.Drops.First.Guid));
    }

    public void Dispose() => game.Dispose();

    /// <summary>
    /// The order matters: speeds are brought up to date before research is charged by them, and a
    /// mine's rate before its production is read. The mined amount is set, not added, so a second
    /// Tick at the same time changes nothing.
    /// </summary>
    void Tick()
    {
        foreach (var construction in Constructions.AllValues)
            if (construction.HasInvestigation && construction.ShouldRecalculateInvestigationSpeed())
                Execute(new UpdateConstructionInvestigationSpeedCommand(construction.Key));
        foreach (var research in Get<InvestigationsModel>().AllValues)
            if (research.IsActive)
                Advance(research);

        foreach (var mine in Mines.Values)
        {
            if (mine.ShouldRecalculateProductionAmount()) Execute(new UpdateRateMinesCommand(mine.Key));
            if (mine.AutoCollect) Currencies.Get(mine.MinesCurrencyKey!).MineNotCollected = mine.CurrentProductionAmount;
        }
    }

    void Advance(InvestigationModel research)
    {
        var currency = Currencies.Get(research.UpgradePriceKey);
        var now = Get<ITimeService>().Now;
        BigDouble passed = (now - research.StartTime).TotalSeconds;
        // The speed is per minute, and the cost is worked out anew from the start time. After 30
        // seconds at 120 a minute 60 is owed; if 40 was already set aside, only 20 more has to be
        // there.
        var owed = passed * research.ConstructionModel.PrevInvestigationSpeed / 60;
        var increment = owed - currency.Investigations.GetValueOrDefault(research.Key, BigDouble.Zero);
        if (!currency.IsEnoughWithAutoCollect(increment))
        {
            Execute(new NotEnoughResourcesInvestigationCommand(research.Key, now));
            return;
        }

        research.CurrentProgress = passed / research.Duration;
        currency.SetInvestigation(research.Key, owed);
        // TotalProgress is read after CurrentProgress was set, so research can finish in the same
        // Tick.
        if (research.TotalProgress >= 1) Execute(new UpgradeInvestigationCommand(research.Key, owed, now));
    }
}
