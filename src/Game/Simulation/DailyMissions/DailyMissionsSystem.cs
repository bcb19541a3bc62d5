/*
 * Reads the frame's events, turns them into gains per task, and saves these as one batch of
 * commands. The Count methods for films, catches, sales and purchases sort the events by goal, and
 * Count finds the open tasks that match. They share the gains, which Save sends off and empties,
 * so it has to come after them. On Skirmora only films are counted. Once the programme should
 * finish, nothing is counted any more, and Update waits for a moment in which End may run.
 */
using System.Runtime.InteropServices;

namespace Grellix.Game;

/// <summary>Counts for the tasks of the day what happens in the game, opens the next day at midnight, and ends the programme after its last.</summary>
public sealed class DailyMissionsSystem(World world, DailyMissionsModels programmes, DailyMissionTasksModels tasks, GameData gameData, RightMomentSystem moment) : GameSystem
{
    /// <summary>
    /// These are compared with the key of a purchase, the bot upgrades below with its upgradeKey.
    /// </summary>
    static readonly HashSet<string> shopUpgrades = ["BonusExp_From_Humans", "BonusAttack", "BonusResources_From_Humans"];
    static readonly HashSet<string> botUpgrades = ["Bot_Catching_speed", "Bot_Catchers_Cargo", "Bot_Delivers_Cargo"];

    readonly EventStream<UnitEatenEvent> meals = world.Events<UnitEatenEvent>();
    readonly EventStream<HeroCargoSoldEventData> sales = world.Events<HeroCargoSoldEventData>();
    readonly EventStream<ConstructionOpenedEvent> visits = world.Events<ConstructionOpenedEvent>();
    readonly EventStream<SpendCurrenciesOnUpgradeEvent> purchases = world.Events<SpendCurrenciesOnUpgradeEvent>();
    readonly EventStream<OnPurchaseSuccessEventData> storePurchases = world.Events<OnPurchaseSuccessEventData>();
    readonly EventStream<AdImpressionEvent> adverts = world.Events<AdImpressionEvent>();
    readonly EventStream<FilmSkippedEvent> skippedFilms = world.Events<FilmSkippedEvent>();

    /// <summary>
    /// What each task has gained since the last Save, at most its goal.
    /// </summary>
    readonly Dictionary<DailyMissionTasksModel, int> gains = [];
    readonly BatchCommand batch = new();
    /// <summary>
    /// True while the closing popup's flow runs, so that Update doesn't start a second one in the
    /// next frame.
    /// </summary>
    bool isEnding;

    [Inject] readonly UnitsModel units = null!;
    [Inject] readonly CurrenciesModel currencies = null!;
    [Inject] readonly ConstructionsModel constructions = null!;
    [Inject] readonly HeroesModel heroes = null!;

    public override void Update(float dt)
    {
        if (!programmes.TryGet(out var programme) || !programme.DidFeatureOpen) return;
        if (programme.ShouldFinish)
        {
            if (!isEnding && CanEnd()) End(programme).Forget();
            return;
        }

        CountFilms(); // on planets one is watched, too
        if (gameData.IsPlayingGalaxySkirmora)
        {
            Save();
            NavigatorRoutes.CloseDailyMissionsScreen(world.GetNavigatorState());
            return;
        }

        if (programme.DayIndexChanged) world.Execute(new UpdateDailyMissionsDayCommand(programme));
        CountCatches();
        CountSales();
        CountPurchases();
        foreach (var visit in visits) Count(TaskGoal.CONSTRUCTION_UNLOCK, 1, construction: visit.constructionKey);
        // This replaces what was counted for the task in this frame: the whole goal is sent,
        // however little was missing.
        foreach (var task in tasks.Reached) gains[task] = task.Goal;
        Save();
    }

    void CountFilms()
    {
        foreach (var advert in adverts)
            if (advert.type == AdType.Rewarded) Count(TaskGoal.WATCH_RV, 1);
        foreach (var _ in skippedFilms) Count(TaskGoal.WATCH_RV, 1);
    }

    void CountCatches()
    {
        foreach (var meal in meals)
        {
            // Whether the catcher is still alive is asked first, because its component is read
            // right after.
            if (!meal.catcherHeroEntityId.IsAlive || !meal.catcherHeroEntityId.Get<HeroComponent>().model.IsPlayer || !units.TryGet(meal.unitKey, out var unit)) continue;
            var (isFlying, fightsBack) = (unit.IsFlying, unit.FightsBack);
            if (isFlying) Count(TaskGoal.CONSUME_FLYING_UNITS, 1); // whatever flies, as its text says
            // One catch can serve several goals. A flying unit that fights back counts as flying,
            // as flying and attacking, and by its key; a peaceful one on the ground counts as
            // normal and by its key.
            if (fightsBack) Count(isFlying ? TaskGoal.CONSUME_FLYING_ATTACKING_UNITS : TaskGoal.CONSUME_GROUND_ATTACKING_UNITS, 1);
            else if (!isFlying) Count(TaskGoal.CONSUME_NORMAL_UNITS, 1);
            Count(TaskGoal.CONSUME_SPECIFIC_UNITS, 1, unit: meal.unitKey);
        }
    }

    /// <summary>
    /// Only what the home takes: the rest stays in the load, and is sold again. What carriers take home counts, too, because
    /// they take it from the player as fast as he catches.
    /// </summary>
    void CountSales()
    {
        foreach (var sale in sales)
        {
            if (!sale.isConstructionHomeBuilding || !(sale.isPlayer || IsCarrier(sale.heroGuid))) continue;
            var buyer = constructions.Get(sale.constructionKey).SaleConstructionKey;
            foreach (var (key, amount) in sale.cargo)
                if (currencies.TryGet(key, out var currency) && currency.SaleConstruction == buyer) Count(TaskGoal.COLLECT_CURRENCY, Whole(amount), currency: key);
        }
    }

    bool IsCarrier(string hero) => heroes.TryGetByGuid(hero, out var seller) && seller.BotBehaviour == BotBehaviour.Deliver;

    void CountPurchases()
    {
        foreach (var purchase in purchases)
        {
            if (shopUpgrades.Contains(purchase.key)) Count(TaskGoal.BUY_SHOP_UPGRADE, 1);
            // The task must name both the place of the purchase and the currency. Each currency of
            // a price is counted by itself.
            foreach (var (key, amount) in purchase.currencies) Count(TaskGoal.SPEND_SPECIFIC_CURRENCY, Whole(amount), purchase.key, key);
            if (purchase.upgradeKey == "Bot_Delivers") Count(TaskGoal.BUY_CARGO_BOT, 1);
            else if (purchase.upgradeKey == "Bot_Catchers") Count(TaskGoal.BUY_CATCHER_BOT, 1);
            else if (purchase.upgradeKey is { } upgrade && botUpgrades.Contains(upgrade)) Count(TaskGoal.UPGRADE_BOT, 1);
        }

        foreach (var purchase in storePurchases)
        {
            // Kinds that don't count are passed over before the break below, so a gift doesn't
            // hide a real purchase that follows it in the same frame.
            if (purchase.StoreItemType is StoreItemType.None or StoreItemType.Gift or StoreItemType.PowerUp or StoreItemType.FreeItem) continue;
            // One purchase fills the first open task of this goal completely. A second such task
            // stays as it is.
            if (tasks.Open.FirstOrDefault(static task => task.TaskGoal == TaskGoal.IAP) is { } task) gains[task] = task.Goal;
            break; // one task for all of a frame
        }
    }

    void Count(TaskGoal goal, int amount, string? construction = null, string? currency = null, string? unit = null)
    {
        foreach (var task in tasks.Open)
        {
            // A filter that is null isn't asked for, so a goal without a construction, currency or
            // unit matches by the goal alone.
            if (task.TaskGoal != goal || construction is not null && !task.ConstructionKeys.Contains(construction)) continue;
            if (currency is not null && task.Def.currencyKey != currency || unit is not null && task.Def.unitKey != unit) continue;
            // A new entry starts at 0. The reference points into the dictionary, so nothing may be
            // added to it before the gain is written.
            ref var gain = ref CollectionsMarshal.GetValueRefOrAddDefault(gains, task, out _);
            // The amount is capped before it is added, too, which keeps a huge sale from
            // overflowing the sum: with goal 50, gain 30 and amount 2147483647 it is 30 + 50, cut
            // to 50.
            gain = Math.Min(gain + Math.Min(amount, task.Goal), task.Goal);
        }
    }

    /// <summary>All of a frame in one transaction.</summary>
    void Save()
    {
        if (gains.Count == 0) return;
        // The batch is used again and again. Without this the commands of the last Save would be
        // executed once more.
        batch.Clear();
        foreach (var (task, amount) in gains) batch.Add(new ProgressDailyMissionTaskCommand(task, amount));
        gains.Clear();
        world.Execute(batch);
    }

    /// <summary>Whoever looks at the card sees a summary. All others only hear of it, when nothing else is new.</summary>
    bool CanEnd() => App.Current.IsFlowExecutionAllowed() && !gameData.IsPlayingGalaxySkirmora && (IsOpen || App.Current.Navigator is { Count: 1 } && moment.MayAppear);

    /// <summary>
    /// The missions screen must be the upper of exactly two; with another screen over it, it
    /// doesn't count as open.
    /// </summary>
    bool IsOpen => App.Current.Navigator is { Count: 2 } navigator && NavigatorRoutes.IsDailyMissionsScreen(navigator.Top);

    async Task End(DailyMissionsModel programme)
    {
        if (!IsOpen)
        {
            world.Execute(new FinishDailyMissionsCommand(programme));
            world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.MISSIONS_OVER));
            moment.Introduced();
            return;
        }

        // Set before the first await, and so before Update can run again. The other branch needs
        // no flag, as it ends without waiting.
        isEnding = true;
        try
        {
            NavigatorRoutes.CloseDailyMissionsScreen(world.GetNavigatorState());
            // Here the programme isn't finished at once: the command is handed to the flow, which
            // decides when it is executed.
            await world.InitiateFlow(new OpenDailyMissionsEndPopupFlow(IsChestUnlockFlow: false, () => world.Execute(new FinishDailyMissionsCommand(programme))));
        }
        finally
        {
            // Also when the flow fails, or else the programme could not be ended until the system
            // is made anew.
            isEnding = false;
        }
    }

    /// <summary>
    /// Halves go to the even neighbour, so 2.5 becomes 2 and 3.5 becomes 4, while 0.4 counts
    /// nothing. The cap comes before the cast, because a larger double doesn't fit into an int.
    /// </summary>
    static int Whole(BigDouble amount) => (int)Math.Min(Math.Round(amount.ToDoubleUnsafe()), int.MaxValue);
}
