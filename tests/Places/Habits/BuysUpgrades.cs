namespace Grellix.Tests;

/// <summary>Buys an upgrade of the nest when a quest asks for one, or when it costs little of what he has.</summary>
public sealed class BuysUpgrades : PlayerHabit
{
    const int Little = 5;

    CurrenciesModel currencies = null!;
    QuestGoalsModel goals = null!;
    QuestsModel quests = null!;
    UpgradesModel upgrades = null!;

    protected override void Begin()
    {
        currencies = Game.Get<CurrenciesModel>();
        goals = Game.Get<QuestGoalsModel>();
        quests = Game.Get<QuestsModel>();
        upgrades = Game.Get<UpgradesModel>();
    }

    /// <summary>Its menu is behind a button of the corner, so he needs to go nowhere.</summary>
    public override bool Act()
    {
        if (!upgrades.HasAnyUpgrade) return false;
        var asked = quests.GetAllAvailableQuests().FindAll(quest => quest.Def.upgradeCategoryGoal.Count > 0 && !goals.Get(quest.QuestKey).CanFinish);
        var upgrade = upgrades.MainUpgrades.Find(upgrade => upgrade.UpgradeAvailability.Type == UpgradeAvailabilityType.Available && upgrade.IsUnlockedLevelBased
            && (Player.DoesMissions && asked.Count > 0 || asked.Exists(quest => quest.Def.upgradeCategoryGoal.ContainsKey(upgrade.SubCategory ?? "")) || IsCheap(upgrade))); // missions count all of them
        if (upgrade is null) return false;
        World.Default.PublishNextFrame(new SpendCurrenciesOnUpgradeEvent(ConstructionModel.HomeKey, upgrade.Key, upgrade.UpgradePrices)); // as its menu reports it
        World.Default.Execute(new UpgradeCommand(upgrade.Key, ConstructionModel.HomeKey, false));
        return true;
    }

    bool IsCheap(UpgradeModel upgrade) => upgrade.UpgradePrices.All(price => price.Value * Little < currencies.Get(price.Key).Amount);
}
