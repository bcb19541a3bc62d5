namespace Grellix.Domain;

/// <summary>What a building's mark says about its quests.</summary>
public enum QuestNotice
{
    None,
    CanNotStart,
    CanNotFinish,
    CanStart,
    CanFinish,
}

/// <summary>One building, as the quests of now see it.</summary>
public sealed class QuestGiver
{
    readonly Computed<List<QuestModel>> quests;
    readonly Computed<(QuestNotice Notice, QuestModel? Quest)> current;
    readonly Computed<QuestModel?> neededBy;
    readonly Computed<bool> canPayNeeded;

    internal QuestGiver(Lifetime lifetime, string key, QuestsModel quests, QuestGoalsModel goals, UpgradeConstructionsModel buildings, HeroesModel heroes, CurrenciesModel currencies, ConstructionsProgressModel builds, GameData gameData)
    {
        this.quests = new(lifetime, () => quests.LocationQuests.FindAll(quest => quest.ConstructionStart == key || quest.ConstructionFinish == key));
        var build = builds.TryGet(key, out var found) ? found : null;
        var isInRepair = new Computed<bool>(lifetime, () => build?.InProgress == true);
        current = new(lifetime, () =>
        {
            (QuestNotice Notice, QuestModel? Quest) best = default;
            foreach (var quest in Quests)
                if (NoticeOf(quest, key, goals, isInRepair) is var notice && (notice > best.Notice || (notice == best.Notice && quest.QuestKey == gameData.TrackedQuestKey.Value))) best = (notice, quest);
            return best;
        });
        neededBy = new(lifetime, () => quests.AllValues.Find(quest =>
            quest.IsInProgress && quest.ConstructionGoals.TryGetValue(key, out var level) && buildings.Get(key).Model.Lvl < level));
        canPayNeeded = new(lifetime, () => NeededBy is not null && buildings.Get(key) is var building && building.CanGoOn && CanPay(building));

        bool CanPay(UpgradeConstructionModel building) => building.UpgradeAvailability.Type switch
        {
            UpgradeAvailabilityType.Available or UpgradeAvailabilityType.NoEnoughCurrency =>
                building.WholePrices.All(price => currencies.Get(price.Key).Amount + SoldThere(currencies.Get(price.Key), building.Model) >= price.Value),
            _ => false,
        };

        BigDouble SoldThere(CurrencyModel currency, ConstructionModel building) =>
            building.Lvl > 0 && currency.SaleConstruction == building.SaleConstructionKey ? heroes.LocationPlayerOrNone?.Carried(currency.Key) ?? BigDouble.Zero : BigDouble.Zero;
    }

    /// <summary>Those that are taken or handed in here, the finished ones included.</summary>
    public List<QuestModel> Quests => quests.Value;

    /// <summary>What matters most: to hand in, then to take, then to go on with.</summary>
    public QuestNotice Notice => current.Value.Notice;

    /// <summary>The quest that the mark is about. Of several the one that the player follows, so that all signs name the same.</summary>
    public QuestModel? Quest => current.Value.Quest;

    /// <summary>A running quest that asks for levels of this building.</summary>
    public QuestModel? NeededBy => neededBy.Value;

    /// <summary>Whoever comes there can pay the next of these levels. What he carries counts only where it is sold.</summary>
    public bool CanPayNeeded => canPayNeeded.Value;

    static QuestNotice NoticeOf(QuestModel quest, string key, QuestGoalsModel goals, Computed<bool> isInRepair) => quest switch
    {
        { IsFinished: true } => QuestNotice.None,
        { IsStarted: true, IsMainQuestAtQuester: true } when isInRepair.Value => QuestNotice.CanNotFinish, // it ends with the repair
        { IsStarted: false } when quest is { CanStart: true, ConstructionStart: { } start } && start == key && start == quest.ConstructionFinish && HasAll(goals.Get(quest.QuestKey)) => QuestNotice.CanFinish,
        { IsStarted: false } when quest.ConstructionStart == key => quest.CanStart ? QuestNotice.CanStart : QuestNotice.CanNotStart,
        { IsStarted: true } when quest.ConstructionFinish == key => HasAll(goals.Get(quest.QuestKey)) ? QuestNotice.CanFinish : QuestNotice.CanNotFinish,
        _ => QuestNotice.None,
    };

    /// <summary>Nobody has what can't be worked on yet.</summary>
    static bool HasAll(QuestGoalModel goals) => goals.HasEnoughWithCargo && (goals.GoalsCount > 0 || goals.CanFinish);
}

/// <summary>All buildings with their quests, each worked out when somebody first asks.</summary>
public sealed class QuestGiversModel(
    Lifetime lifetime, QuestsModel quests, QuestGoalsModel goals, UpgradeConstructionsModel buildings, HeroesModel heroes, CurrenciesModel currencies, ConstructionsProgressModel builds, GameData gameData)
{
    readonly Dictionary<string, QuestGiver> givers = [];

    public QuestGiver Get(string constructionKey)
    {
        if (!givers.TryGetValue(constructionKey, out var giver))
            givers[constructionKey] = giver = new QuestGiver(lifetime, constructionKey, quests, goals, buildings, heroes, currencies, builds, gameData);
        return giver;
    }
}
