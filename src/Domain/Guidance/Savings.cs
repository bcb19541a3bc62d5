namespace Grellix.Domain;

/// <summary>What the player saves up for his goal or for a better laboratory, so that nothing which runs by itself takes it.</summary>
public sealed class Savings(
    GuidanceModel guidance, QuestSteps steps, FollowedQuest followed, Surroundings surroundings, QuestsModel quests, QuestGoalsModel goals,
    ConstructionsModel constructions, UpgradesModel upgrades, CurrenciesModel currencies, InvestigationsModel investigations, ItemsModel items)
{
    /// <summary>With so much of its price a better laboratory is near.</summary>
    const double NearShare = 0.2;

    /// <summary>Whoever has researched so many levels knows what his savings keep him from.</summary>
    const int FirstLevels = 3;

    readonly ItemDef? faster = items.ItemDefs.Find(static def => def.itemType == ItemType.InvestigationSpeed);

    /// <summary>What research brings isn't saved up for.</summary>
    public bool Keeps(string currency) => KeptFor(currency) is not null;

    /// <summary>The same for what takes so much of it. Whoever can pay for that and for the better laboratory needn't save.</summary>
    public bool Keeps(string currency, BigDouble taken)
    {
        return KeptFor(currency) is { } quest && !(quest.Length > 0 && HasForBoth(quest)) || IsNeededForLaboratory(currency, taken);

        bool HasForBoth(string quest) => FindLaboratory(quest, currency) is { } building && currencies.Get(currency).Amount >= PriceOfNext(building, currency) + taken;
    }

    /// <summary>The research has to rest for it, unless he wants that first. The first levels don't, nor does any while all research is faster for a time.</summary>
    public bool KeepsFrom(InvestigationModel research) => !research.GoesFirst && investigations.Levels >= FirstLevels && !(faster is not null && items.Has(faster.key)) && Keeps(research.UpgradePriceKey, investigations.LeftToPay(research));

    /// <summary>The quest for which he keeps it. Empty: it is for no quest. None: he may spend it.</summary>
    public string? KeptFor(string currency)
    {
        if (IsFor(guidance.Own, currency)) return guidance.Own!.Quest;
        if (followed.Quest is { QuestKey: var own } && (IsFor(steps.Of(own), currency) || IsGoal(own, currency) || FindLaboratory(own, currency) is not null)) return own;
        foreach (var (land, left) in followed.Left) // research would go on while he is elsewhere
            if (land != Lands.OfGoal(surroundings.Land) && quests.TryGet(left, out var quest) && !quest.IsFinished && FindLaboratory(left, currency) is not null) return left;
        return null;
    }

    bool IsFor(NextStep? step, string currency) => step is { Mission: null } && (step.Currency == currency || step.Prices?.ContainsKey(currency) == true) && !IsResearch(step);

    bool IsResearch(NextStep step) => upgrades.TryGet(step.About, out var row) && row is { HasConstruction: true, ConstructionModel.HasInvestigation: true };

    bool IsGoal(string quest, string currency)
    {
        foreach (var goal in goals.Get(quest).Goals) // asked for in each frame
            if (goal.Type == GoalType.Currency && goal.Key == currency) return true;
        return false;
    }

    /// <summary>He has much of what a better laboratory costs, whatever he is out for, but not enough for both. Research that a quest asks for takes it all the same.</summary>
    bool IsNeededForLaboratory(string currency, BigDouble taken) =>
        PriceOfLaboratory(currency) is { } price && currencies.Get(currency).Amount is var owned && owned >= price * NearShare && owned < price + taken
        && (guidance.Own is not { Quest.Length: > 0 } step || !IsResearch(step));

    /// <summary>What a better one costs of it. None: nothing.</summary>
    BigDouble? PriceOfLaboratory(string currency)
    {
        foreach (var building in constructions.AllValues)
            if (building is { HasInvestigation: true, AtMaxLvl: false } && building.Def.upgradePrice.ContainsKey(currency)) return PriceOfNext(building, currency);
        return null;
    }

    /// <summary>The one that a quest wants better, if that costs the currency.</summary>
    ConstructionModel? FindLaboratory(string quest, string currency)
    {
        foreach (var goal in goals.Get(quest).Goals)
            if (goal is { Type: GoalType.ConstructionLevel, HasEnoughWithoutCargo: false } && constructions.TryGet(goal.Key, out var building)
                && building.HasInvestigation && building.Def.upgradePrice.ContainsKey(currency)) return building;
        return null;
    }

    static BigDouble PriceOfNext(ConstructionModel building, string currency) => building.Def.upgradePrice[currency][building.Lvl - building.Def.initialLvl];
}
