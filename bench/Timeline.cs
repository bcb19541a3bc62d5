namespace Grellix.Bench;

/// <summary>What happens to a player in each minute: the loads that he brings home, what he buys, and what is new to him.</summary>
sealed class Timeline
{
    const string Quest = "quest ";

    readonly WholeGame game;
    readonly SimulatedPlayer player;
    readonly string currency;
    readonly double began = Clock.Time;
    readonly List<(double Time, string Text)> news = [];
    readonly List<(double Time, string Ring)> loads = [];
    readonly List<BigDouble> earned = [];
    readonly HashSet<string> known = [];
    readonly CurrenciesModel currencies;
    double looked;
    BigDouble carried;

    /// <param name="game">Goes on while this listens.</param>
    /// <param name="player">Who plays it.</param>
    /// <param name="currency">What he is after.</param>
    public Timeline(WholeGame game, SimulatedPlayer player, string currency = CurrencyKeys.Money)
    {
        this.game = game;
        this.player = player;
        this.currency = currency;
        currencies = game.Get<CurrenciesModel>();
        Look();
        news.Clear();
        Frame.On(FrameStep.Draw, game.Lifetime, () =>
        {
            if (IsOver || Clock.Time < looked + 0.5) return;
            looked = Clock.Time;
            Look();
        });
    }

    /// <summary>It doesn't look any more, which would take some bytes.</summary>
    public bool IsOver { get; set; }

    /// <summary>Two new things that came too soon one after the other, once the first minutes are over.</summary>
    public IEnumerable<string> Crowded(double first, double apart)
    {
        var things = news.Where(thing => thing.Time >= first && !thing.Text.StartsWith(Quest)).ToList();
        return things.Zip(things.Skip(1)).Where(pair => pair.Second.Time - pair.First.Time < apart)
            .Select(static pair => $"{pair.Second.Text} comes {pair.Second.Time - pair.First.Time:0} seconds after {pair.First.Text}");
    }

    void Look()
    {
        foreach (var ring in game.Get<UnitZonesModel>().LocationValues)
            if (ring is { IsActive: true, IsUnlocked: true } && player.CanReach(ring.Pos)) Note(ring.UnitKey);
        foreach (var building in game.Get<ConstructionsModel>().LocationValues)
            if (building is { IsActive: true, CanBuild: true, CanBeUpgraded: true } && player.CanReach(building.Pos)) Note("site of " + building.Key);
        foreach (var booster in game.Get<BoostersSpawnsModel>().Values)
            if (booster.IsTriggerConditionMet) Note(booster.Key);
        foreach (var quest in game.Get<QuestsModel>().GetAllAvailableQuests()) Note(Quest + quest.QuestKey);
        if (game.Get<UpgradesModel>().HasAnyUpgrade) Note("upgrades");
        if (game.Get<DailyMissionsModels>().GetFirstAvailable()?.DidFeatureOpen == true) Note("missions");

        var hero = game.Get<HeroesModel>().LocationPlayer;
        while (earned.Count <= (Clock.Time - began) / 60) earned.Add(currencies.Get(currency).TotalCollected);
        if (hero.CurrentCargo == 0 && carried > 0) loads.Add((Clock.Time - began, carried.ToString()));
        carried = hero.CurrentCargo;
    }

    void Note(string thing)
    {
        if (known.Add(thing)) news.Add((Clock.Time - began, thing));
    }

    /// <summary>Names what comes sooner after something else than one can take in, and purchases for which one waits too long.</summary>
    /// <param name="gap">Minutes from one purchase to the next at most.</param>
    public IEnumerable<string> Complaints(double gap)
    {
        const int Apart = 120;
        var places = news.Where(static thing => !thing.Text.StartsWith(' ')).GroupBy(static thing => (int)(thing.Time / 5)).Select(static group => (group.First().Time, Text: string.Join(", ", group.Select(static thing => thing.Text)))).ToList();
        foreach (var (one, next) in places.Zip(places.Skip(1)))
            if (next.Time - one.Time < Apart) yield return $"minute {next.Time / 60:0.0}: {next.Text} comes {next.Time - one.Time:0} seconds after {one.Text}";
        foreach (var (one, next) in player.Purchases.Prepend(new SimulatedPlayer.Purchase(0, "the beginning", 0)).Zip(player.Purchases))
            if (next.Time - one.Time > gap * 60) yield return $"minute {next.Time / 60:0.0}: {next.Building} {next.Level} comes {(next.Time - one.Time) / 60:0.0} minutes after {one.Building} {one.Level}";
    }

    public override string ToString()
    {
        var lines = new List<string>();
        for (var minute = 0; minute < earned.Count; minute++)
        {
            var bought = player.Purchases.Where(purchase => (int)(purchase.Time / 60) == minute).Select(static purchase => $"{purchase.Building} {purchase.Level}");
            var opened = news.Where(thing => (int)(thing.Time / 60) == minute).Select(static thing => thing.Text);
            lines.Add($"{minute,3} | {(minute + 1 < earned.Count ? earned[minute + 1] - earned[minute] : 0).ToDoubleUnsafe(),5:0} | {string.Join(" ", loads.Where(load => (int)(load.Time / 60) == minute).Select(static load => load.Ring)),-14} | {string.Join(", ", bought),-45} | {string.Join(", ", opened)}");
        }

        return string.Join('\n', lines);
    }
}
