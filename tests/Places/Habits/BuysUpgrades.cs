namespace Grellix.Tests;

/// <summary>Buys an upgrade of the nest when a quest or a mission asks for one, or when it costs little of what he has.</summary>
public sealed class BuysUpgrades : PlayerHabit
{
    const int Little = 5;

    CurrenciesModel currencies = null!;
    QuestGoalsModel goals = null!;
    DailyMissionTasksModels missions = null!;
    QuestsModel quests = null!;
    UpgradesModel upgrades = null!;

    protected override void Begin()
    {
        currencies = Game.Get<CurrenciesModel>();
        goals = Game.Get<QuestGoalsModel>();
        missions = Game.Get<DailyMissionTasksModels>();
        quests = Game.Get<QuestsModel>();
        upgrades = Game.Get<UpgradesModel>();
    }

    /// <summary>Its menu is behind a button of the corner, so he needs to go nowhere.</summary>
    public override bool Act()
    {
        if (!upgrades.HasAnyUpgrade) return false;
        var asked = quests.GetAllAvailableQuests().FindAll(quest => quest.Def.upgradeCategoryGoal.Count > 0 && !goals.Get(quest.QuestKey).CanFinish);
        var isMission = Player.DoesMissions
            && missions.Open.Exists(static task => task.TaskGoal == TaskGoal.SPEND_SPECIFIC_CURRENCY && task.ConstructionKeys.Contains(ConstructionModel.HomeKey));
        var upgrade = upgrades.MainUpgrades.Find(upgrade => upgrade.UpgradeAvailability.Type == UpgradeAvailabilityType.Available && upgrade.IsUnlockedLevelBased
            && (isMission || asked.Exists(quest => quest.Def.upgradeCategoryGoal.ContainsKey(upgrade.SubCategory ?? "")) || IsCheap(upgrade)));
        if (upgrade is null) return false;
        World.Default.PublishNextFrame(new SpendCurrenciesOnUpgradeEvent(ConstructionModel.HomeKey, upgrade.Key, upgrade.UpgradePrices)); // as its menu reports it
        World.Default.Execute(new UpgradeCommand(upgrade.Key, ConstructionModel.HomeKey, false));
        return true;
    }

    bool IsCheap(UpgradeModel upgrade) => upgrade.UpgradePrices.All(price => price.Value * Little < currencies.Get(price.Key).Amount);
}
