namespace Grellix.Bench;

/// <summary>What happens to a player in each minute: the loads that he brings home, what he buys, and what is new to him.</summary>
sealed class Timeline
{
    const string Quest = "quest ";

    readonly WholeGame game;
    readonly SimulatedPlayer player;
    readonly double began = Clock.Time;
    readonly List<(double Time, string Text)> news = [];
    readonly List<(double Time, string Ring)> loads = [];
    readonly List<BigDouble> earned = [];
    readonly HashSet<string> known = [];
    readonly CurrenciesModel currencies;
    double looked;
    BigDouble carried;

    public Timeline(WholeGame game, SimulatedPlayer player)
    {
        this.game = game;
        this.player = player;
        currencies = game.Get<CurrenciesModel>();
        Look();
        news.Clear();
        Frame.On(FrameStep.Draw, game.Lifetime, () =>
        {
            if (Clock.Time < looked + 0.5) return;
            looked = Clock.Time;
            Look();
        });
    }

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
            if (ring is { IsActive: true, IsUnlocked: true }) Note(ring.UnitKey);
        foreach (var building in game.Get<ConstructionsModel>().LocationValues)
            if (building is { CanBuild: true, CanBeUpgraded: true }) Note("site of " + building.Key);
        foreach (var booster in game.Get<BoostersSpawnsModel>().Values)
            if (booster.IsTriggerConditionMet) Note(booster.Key);
        foreach (var quest in game.Get<QuestsModel>().GetAllAvailableQuests()) Note(Quest + quest.QuestKey);
        if (game.Get<UpgradesModel>().HasAnyUpgrade) Note("upgrades");
        if (game.Get<DailyMissionsModels>().GetFirstAvailable()?.DidFeatureOpen == true) Note("missions");

        var hero = game.Get<HeroesModel>().LocationPlayer;
        while (earned.Count <= (Clock.Time - began) / 60) earned.Add(currencies.Get(CurrencyKeys.Money).TotalCollected);
        if (hero.CurrentCargo == 0 && carried > 0) loads.Add((Clock.Time - began, carried.ToString()));
        carried = hero.CurrentCargo;
    }

    void Note(string thing)
    {
        if (known.Add(thing)) news.Add((Clock.Time - began, thing));
    }

    public override string ToString()
    {
        var lines = new List<string>();
        for (var minute = 0; minute < earned.Count; minute++)
        {
            var bought = player.Purchases.Where(purchase => (int)(purchase.Time / 60) == minute).Select(static purchase => $"{purchase.Building} {purchase.Level}");
            var opened = news.Where(thing => (int)(thing.Time / 60) == minute).Select(static thing => thing.Text);
            lines.Add($"{minute,2} | {(minute + 1 < earned.Count ? earned[minute + 1] - earned[minute] : 0).ToDoubleUnsafe(),5:0} | {string.Join(" ", loads.Where(load => (int)(load.Time / 60) == minute).Select(static load => load.Ring)),-14} | {string.Join(", ", bought),-45} | {string.Join(", ", opened)}");
        }

        return string.Join('\n', lines);
    }
}
