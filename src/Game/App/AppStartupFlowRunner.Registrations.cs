/*
 * Ties the live state of the game to three consumers: analytics events, formulas and game
 * properties. Each entry pairs a name with a function that reads the models, so what is registered
 * is a way to get the value, not the value itself. Execute calls the first two methods directly at
 * its start and hands RegisterGameProperties to the start commands. A market, mine, biome or
 * currency that isn't found counts as 0 or false.
 */
namespace Grellix.Game;

/// <summary>What follows the game from its start on: arguments of every analytics event, variables of all formulas, saved properties.</summary>
public sealed partial class AppStartupFlowRunner
{
    bool HasSubscription => gameData.Subscriptions.Lookup.Any(static subscription => subscription.IsActive.Value);

    TimeSpan SinceFirstOpen => time.Now - gameData.UserStats.FirstOpenTime.Value;

    /// <summary>
    /// Without a market it is 0, so a formula can compare the level without asking first whether
    /// the market exists.
    /// </summary>
    int BlackMarketLevel => constructions.TryGet(ConstructionModel.MarketKey, out var market) ? market.Lvl : 0;

    void RegisterAnalyticsArguments()
    {
        Add("playtime", () => gameData.Playtime.Minutes.Value);
        Add("level", () => locations.Current.Level);
        // The cast drops the begun day: 47 hours after the first start still give 1.
        Add("days_from_installation", () => (int)SinceFirstOpen.TotalDays);
        Add("meat_balance", () => GetBalance(CurrencyKeys.Money));
        Add("eggs_balance", () => GetBalance(CurrencyKeys.Caviar));
        Add("hc_balance", () => GetBalance(CurrencyKeys.HardCurrency));
        Add("sub_status", () => HasSubscription ? "subscribed" : "not_subscribed");
        // Goes from the running event to its track, and from there to the currency which that
        // track counts. The search asks for HasProgression, and the "!" behind Progression relies
        // on that. Without such an event it is 0.
        Add("event_currency", () => events.TryFind(static one => one is { IsActive: true, HasProgression: true }, out var running) ? GetBalance(eventTracks.Get(running.Progression!).TargetCurrency) : 0);
        Add("ticket_balance", () => GetBalance(CurrencyKeys.MinigameTicket));
        Add("ads", () => interstitialAds.CanShowInterstitial ? "yes" : "no");
        Add("xp_balance", () => AnalyticsNumbers.ToLong(locations.Current.Exp));
        Add("hp_balance", () => AnalyticsNumbers.ToLong(heroes.LocationPlayer.CurrentHealth));
        Add("black_market_level", () => BlackMarketLevel);
        // Each count is widened before it is added, so the sum is a long and picks the long
        // overload of Add.
        Add("lifetime_boss_units_eaten", () => units.BossUnits.Sum(static boss => (long)boss.CaughtCount));
        Add("bots_deployed", () => bots.CatchersCount);
        Add("winter_bots_deployed", () => bots.WinterCatchersCount);
        Add("total_upgrades_done", () => upgrades.TotalLevels);
    }

    /// <summary>
    /// The outer lambda calls value() each time it is run, so an argument shows the state of that
    /// moment. Which overload is taken depends on what the given lambda returns.
    /// </summary>
    void Add(string argument, Func<int> value) => analytics.RegisterGlobalArgument(() => new(argument, value()));

    void Add(string argument, Func<long> value) => analytics.RegisterGlobalArgument(() => new(argument, value()));

    void Add(string argument, Func<string> value) => analytics.RegisterGlobalArgument(() => new(argument, value()));

    /// <summary>The content check knows them from <c>SharedFormulaNames</c>, so enter each there, too.</summary>
    void RegisterFormulaVariables()
    {
        // The instance is fetched once, here, but its properties are read at each evaluation, so a
        // later change of segment still reaches the formulas.
        var segment = RemoteSegmentationManager.Instance;
        // A single purchase record is enough, however many follow.
        AddVariable("paid_user", () => gameData.Purchases.Lookup.Count > 0 ? 1 : 0);
        AddVariable("bot_catchers_count", () => bots.CatchersCount);
        AddVariable("bot_delivers_count", () => bots.DeliversCount);
        AddVariable("bot_winter_catchers_count", () => bots.WinterCatchersCount);
        AddVariable("is_in_snow", () => gameData.IsInWinter ? 1 : 0);
        // The three conditions are joined before the "?", so any one of them gives 1: a location
        // other than the main one, winter, or the zone WORLD_3 on the main one.
        AddVariable("is_in_other_land", () => !locations.Current.IsMain || gameData.IsInWinter || gameData.CurrentLocationZone.Value == CoreConstants.LocationZones.WORLD_3 ? 1 : 0);
        // There may be no player in the location when a formula is evaluated. Then this and the
        // pay chance below are 0.
        AddVariable("wants_room", () => heroes.LocationPlayerOrNone is { WantsRoom: true } ? 1 : 0);
        AddVariable("double_pay_chance", () => heroes.LocationPlayerOrNone?.DoubleResourceChance ?? 0);
        AddVariable("HasRemoteConfig", () => segment.HasRemoteConfig ? 1 : 0);
        AddVariable("PU", () => segment.CurrentUserSegmentation == RemoteSegmentationManager.SegmentationType.PU ? 1 : 0);
        AddVariable("NPU", () => segment.CurrentUserSegmentation == RemoteSegmentationManager.SegmentationType.NPU ? 1 : 0);
        AddVariable("HPU", () => segment.CurrentUserSegmentation == RemoteSegmentationManager.SegmentationType.HPU ? 1 : 0);
        AddVariable("BlackMarketLevel", () => BlackMarketLevel);

        // Takes BigDouble for all, so flags are written as 1 or 0 and counts are converted on
        // return.
        void AddVariable(string name, Func<BigDouble> value) => formulas.RegisterVariable(name, value);
    }

    /// <summary>
    /// Runs as a callback of StartCommands.Run, not directly from Execute, so its place among the
    /// start commands is settled there.
    /// </summary>
    void RegisterGameProperties()
    {
        AddBool(AppGameProperties.HasSubscription, () => HasSubscription);
        // The level of the main location, while the analytics argument "level" follows the current
        // one. The two differ while the player is elsewhere.
        AddInt(GameProperties.Ints.Level, () => locations.Main.Level);
        AddInt(GameProperties.Ints.CavesAdaptation, () => bioms.TryGet(BiomKeys.Caves, out var caves) ? caves.AdaptationPercent.RoundToIntUnsafe() : 0);
        AddBool(GameProperties.Booleans.HomePointerUnlocked, static () => true);
        AddBool(GameProperties.Booleans.QuestPointerUnlocked, static () => true);
        AddBool(GameProperties.Booleans.UnitPointerUnlocked, static () => true);
        // This and the next three buttons share one condition, so they unlock together with the
        // first cargo sold.
        AddBool(GameProperties.Booleans.UpgradesButtonUnlocked, HasSoldCargo);
        AddBool(GameProperties.Booleans.ShopIapButtonUnlocked, HasSoldCargo);
        AddBool(GameProperties.Booleans.CardsButtonUnlocked, HasSoldCargo);
        AddBool(GameProperties.Booleans.SkinsButtonUnlocked, HasSoldCargo);
        // True only until the upgrades have been opened once, and not before there is an upgrade
        // to show.
        AddBool(GameProperties.Booleans.UpgradesTutorial, () => properties.Get(GameProperties.Ints.UpgradesOpened) == 0 && upgrades.HasAnyUpgrade);
        AddBool(GameProperties.Booleans.UnitZoneGlobalTimerSkipUnlocked, () => locations.Main.Level >= 2);
        AddBool(GameProperties.Booleans.WasHurt, () => properties.Get(GameProperties.Booleans.WasHurt)); // conditions ask for it before anything has hurt him
        // Like WasHurt, it hands back its own present value instead of deriving one from a model.
        AddBool(GameProperties.Booleans.WasHurtAway, () => properties.Get(GameProperties.Booleans.WasHurtAway));
        AddBool(GameProperties.Booleans.LaboratoryWorking, () => mines.TryGet("Laboratory_Mine", out var laboratory) && laboratory.IsStarted);
        // Rounds up, unlike the days for analytics: 90 minutes give 2, and the first minute
        // already gives 1.
        AddInt(GameProperties.Ints.HoursSinceFirstOpen, () => (int)Math.Ceiling((float)SinceFirstOpen.TotalHours));
        AddInt(GameProperties.Ints.Playtime, () => gameData.Playtime.Minutes.Value);
        AddFloat(GameProperties.Floats.ScaleMultiplier, () => features.GetValue(FeatureToggles.ScaleMultiplier).ToFloatUnsafe());
        // Also 0 when no tutorial is current.
        AddInt(GameProperties.Ints.MainTutorialCurrentStage, () => tutorials.CurrentTutorialModel?.CurrentStage ?? 0);

        // These helpers bind each property to the lifetime of the runner, so a new entry should go
        // through them.
        void AddBool(BoolGamePropertyName name, Func<bool> value) => properties.RegisterAutoSyncedProperty(lifetime, name, value);
        void AddInt(IntGamePropertyName name, Func<int> value) => properties.RegisterAutoSyncedProperty(lifetime, name, value);
        void AddFloat(FloatGamePropertyName name, Func<float> value) => properties.RegisterAutoSyncedProperty(lifetime, name, value);
    }

    bool HasSoldCargo() => properties.Get(GameProperties.Ints.CargoSold) > 0;

    /// <summary>
    /// Cuts the fraction, so 12.9 becomes 12. The amount passes through a float, which holds whole
    /// numbers exactly only up to 16,777,216, so large balances are approximate: good for
    /// analytics, not for prices.
    /// </summary>
    long GetBalance(string currency) => gameData.Currencies.Lookup.TryGetValue(currency, out var data) ? (long)((BigDouble)data.Amount.Value).ToFloatUnsafe() : 0;
}
