/*
 * Turns the events of the game into progress of the open rank tasks. Update reads the streams one
 * after the other, and Count adds each amount to the matching tasks in gains, without touching the
 * model. Save then writes the sums in a single batch, together with corrections for tasks that lag
 * behind. Nothing is counted until ranks are unlocked.
 */
namespace Grellix.Game;

/// <summary>Counts for the ranks what happens in the game.</summary>
public sealed class AscendSystem(World world, AscendsModel ascends) : GameSystem
{
    readonly EventStream<OnOpenDropCurrency> drops = world.Events<OnOpenDropCurrency>();
    readonly EventStream<OnCollectMinesCurrency> harvests = world.Events<OnCollectMinesCurrency>();
    readonly EventStream<UnitEatenEvent> meals = world.Events<UnitEatenEvent>();
    readonly EventStream<HeroCollectCurrencyEventData> catches = world.Events<HeroCollectCurrencyEventData>();
    readonly EventStream<SpendCurrenciesOnUpgradeEvent> purchases = world.Events<SpendCurrenciesOnUpgradeEvent>();
    readonly EventStream<OnCurrencyPurchaseSuccessEventData> packs = world.Events<OnCurrencyPurchaseSuccessEventData>();
    readonly EventStream<OnStoreGiftCollectedEventData> gifts = world.Events<OnStoreGiftCollectedEventData>();
    readonly EventStream<ConstructionOpenedEvent> visits = world.Events<ConstructionOpenedEvent>();
    readonly EventStream<AdImpressionEvent> adverts = world.Events<AdImpressionEvent>();
    readonly EventStream<FilmSkippedEvent> skippedFilms = world.Events<FilmSkippedEvent>();
    readonly EventStream<QuestFinishedEvent> quests = world.Events<QuestFinishedEvent>();
    readonly EventStream<OnLoginEventData> logins = world.Events<OnLoginEventData>();
    readonly EventStream<OnGalaxyMinigameJoinedEventData> flights = world.Events<OnGalaxyMinigameJoinedEventData>();

    /// <summary>
    /// Gains of this frame alone, summed by task: three catches of 5 for one task become a single
    /// command with 15. Save empties it.
    /// </summary>
    readonly Dictionary<AscendModel, BigDouble> gains = [];
    /// <summary>
    /// Used again for each transaction, so Save must clear it before filling it.
    /// </summary>
    readonly BatchCommand batch = new();

    [Inject] readonly GameData gameData = null!;

    public override void Update(float dt)
    {
        if (!ascends.AscendUnlocked) return;
        foreach (var drop in drops) Count(AscendTaskType.GetCurrencyFromDrop, drop.CurrencyKey, drop.CurrencyAmount);
        foreach (var harvest in harvests) Count(AscendTaskType.GetCurrencyFarm, harvest.CurrencyKey, harvest.CurrencyAmount);
        // Only meals and catches stop counting during this mode; the other streams go on.
        if (!gameData.IsPlayingGalaxySkirmora) CountCatches();
        foreach (var purchase in purchases)
            foreach (var (key, amount) in purchase.currencies) Count(AscendTaskType.SpendCurrencyOnStore, key, amount);
        CountVisits();
        // Other kinds of adverts bring nothing.
        foreach (var advert in adverts)
            if (advert.type == AdType.Rewarded) Count(AscendTaskType.WatchRv, "", 1);
        // A skipped film counts as much as a rewarded advert that was watched.
        foreach (var _ in skippedFilms) Count(AscendTaskType.WatchRv, "", 1);
        foreach (var _ in quests) Count(AscendTaskType.CompleteQuest, "", 1); // for tasks that name none: the others look what is finished
        foreach (var _ in logins) Count(AscendTaskType.Login, "", 1);
        foreach (var pack in packs) Count(AscendTaskType.SpendCurrencyOnStore, "", pack.GemAmount);
        foreach (var _ in gifts) Count(AscendTaskType.SpendCurrencyOnStore, "", 1);
        foreach (var _ in flights) Count(AscendTaskType.PlayGalaxy, "", 1);
        Save();
    }

    /// <summary>A menu and its content both tell that it was opened.</summary>
    void CountVisits()
    {
        string? last = null;
        // Only repeats in a row are dropped, and only within one frame: A, A, B counts two visits,
        // but A, B, A counts three.
        foreach (var visit in visits)
            if (visit.constructionKey != last) Count(AscendTaskType.UnlockBuilding, last = visit.constructionKey, 1);
    }

    void CountCatches()
    {
        // The catcher may be gone by the time the meal is read, so it must be known to live before
        // its component is asked for. Catches of creatures that aren't the player's don't count.
        foreach (var meal in meals)
            if (meal.catcherHeroEntityId.IsAlive && meal.catcherHeroEntityId.Get<HeroComponent>().model.IsPlayer) Count(AscendTaskType.EatUnit, meal.unitKey, 1);
        foreach (var caught in catches)
            if (caught.isPlayer) Count(AscendTaskType.GetCurrency, caught.key, caught.amount);
    }

    void Count(AscendTaskType type, string key, BigDouble amount)
    {
        // A task without keys takes all events of its type, one with keys only those that name one
        // of them. One event can move several tasks. IsCompleted comes from the model, which knows
        // nothing of gains yet, so a task that fills up in this frame goes on collecting until
        // Save.
        foreach (var task in ascends.Open)
            if (task.Def.TaskType == type && !task.IsCompleted && (task.TaskKeys.Length == 0 || task.TaskKeys.Contains(key)))
                gains[task] = gains.GetValueOrDefault(task) + amount;
    }

    /// <summary>All of a frame in one transaction.</summary>
    void Save()
    {
        var behind = ascends.Behind;
        // Most of the cost is spared here: a frame without news makes no transaction.
        if (gains.Count == 0 && behind.Count == 0) return;
        batch.Clear();
        // The corrections go in before the gains. For a task in both lists with 7 reached and a
        // gain of 2, the gain then comes on top and makes 9; the other way round the correction
        // would wipe it out.
        foreach (var task in behind) batch.Add(new AscendSetProgressCommand(task, task.Reached));
        foreach (var (task, amount) in gains) batch.Add(new AscendIncrementProgressCommand(task, amount));
        // The commands already hold their tasks and amounts, so the sums can go before the batch
        // runs.
        gains.Clear();
        world.Execute(batch);
    }
}
