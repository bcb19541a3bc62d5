namespace Grellix.Game;

/// <summary>Says what to buy next in each building. Its list marks that, and its signs call the player only if there is something.</summary>
public sealed class NextPurchase(
    Lifetime lifetime, UpgradesModel upgrades, InvestigationsModel investigations, Gains gains, GuidanceModel guidance, CurrenciesModel currencies,
    UpgradeConstructionsModel buildings, BoostConstructionsModel boosts, HeroesModel heroes)
{
    const double SmallPart = 0.1;

    const string YourGoal = "UPGRADE_GOAL";

    /// <summary>For something much better he waits so long.</summary>
    const double MinutesToWait = 1;

    readonly Dictionary<string, Computed<(UpgradeModel? Row, string Before)>> best = [];

    /// <summary>What Gems could buy when he last saw their page.</summary>
    readonly Atom<(UpgradeModel? Row, int Level)> seenForGems = new(default);

    Computed<UpgradeModel?>? forGems;

    /// <summary>First his goal, then what brings the most for its price.</summary>
    readonly Computed<List<InvestigationModel>> research = new(lifetime, () =>
        [.. investigations.AllValues.OrderByDescending(one => guidance.Own?.About == one.FirstUpgradeModel.Key).ThenByDescending(one => gains.GainOf(one.FirstUpgradeModel) / one.UpgradePrice.ToDoubleUnsafe())]);

    /// <summary>The building gets its level with any of its upgrades. The line names the cheapest.</summary>
    bool IsAnyOfBuilding => Goal is { IsFirst: false, IsPieceByPiece: false, Count.Target: > 0 };

    /// <summary>His goal also while a reward waits for a tap.</summary>
    NextStep? Goal => guidance.Own is { IsClaim: true } ? guidance.AfterReward : guidance.Own;

    /// <summary>Of all that he can pay there now or a minute later: his goal, else what doesn't keep him from that, helps to earn, and brings the most for its price. None: he had better pay for something else first.</summary>
    public string? FindAt(string building) => BestAt(building) is not { Row: { } row } found ? FindResearch(building)?.Key : found.Before.Length > 0 ? null : row.Key;

    /// <summary>The key of what he had better pay for before this row, which would be the best of its list: a building, or just his goal. Empty: there is nothing, or it isn't that row.</summary>
    public string FindBefore(UpgradeModel row) => row.HasConstruction && BestAt(row.Construction!) is var found && found.Row == row && !IsGoal(row.Key) ? found.Before : "";

    /// <summary>It is worth the way, and he can pay it. For Gems nobody is called, nor away from his goal, though it would pay for itself.</summary>
    public bool CallsTo(string building) => BestAt(building).Row is not { } row ? FindResearch(building) is not null
        : row is { IsHardUpgrade: false, IsForSale: true } && (IsGoal(row.Key) || IsWorthIt(row))
        && !KeepsFromGoal(row.Key, row.UpgradePrices, mayPayBack: buildings.Get(building).Model.IsHomeBuilding);

    /// <summary>Many Gems buy something that lasts, and leave enough for his goal. Until he has seen it.</summary>
    public bool CallsToGems => ForGems is { } row && seenForGems.Value != (row, row.Lvl);

    UpgradeModel? ForGems => (forGems ??= new(lifetime, () => upgrades.AllValues.Find(row => row is { IsHardUpgrade: true, IsForSale: true } && row.UpgradePrices.GetValueOrDefault(CurrencyKeys.HardCurrency, BigDouble.Zero) >= PurchaseConfirmation.ManyGems && LeavesGoal(row)))).Value;

    public void SeeGems() => seenForGems.Value = (ForGems, ForGems?.Lvl ?? 0);

    /// <summary>The line at the top asks for it.</summary>
    public bool IsGoal(string upgrade) => Goal?.About == upgrade;

    /// <summary>What the line at the top asks for costs so much of it.</summary>
    public BigDouble PriceOfGoal(string currency) => Goal is not { } goal ? BigDouble.Zero
        : goal.Prices?.TryGetValue(currency, out var price) == true ? price
        : goal.Currency == currency ? goal.Target : BigDouble.Zero;

    /// <summary>Whoever buys the next level of this building or upgrade for so much has to go on saving up for his goal. A small part of its price is soon there again, and so is what pays for itself.</summary>
    public bool KeepsFromGoal(string bought, IReadOnlyDictionary<string, BigDouble> prices, bool mayPayBack = true)
    {
        if (IsGoal(bought)) return false;
        foreach (var (currency, price) in prices)
            if (PriceOfGoal(currency) is var goal && goal > BigDouble.Zero && price > goal * SmallPart && currencies.Get(currency).Amount is var owned && price + goal > owned
                && !(mayPayBack && upgrades.TryGet(bought, out var row) && gains.PaysBack(row, currency, goal - owned))) return true;
        return false;
    }

    (UpgradeModel? Row, string Before) BestAt(string building) => (best.TryGetValue(building, out var found) ? found : Watch(building)).Value;

    Computed<(UpgradeModel? Row, string Before)> Watch(string building) => best[building] = new(lifetime, () => Find(building));

    (UpgradeModel? Row, string Before) Find(string building)
    {
        var payable = ListPayable(building);
        if (payable.Find(row => IsGoal(row.Key)) is { } goal) return (IsAnyOfBuilding ? gains.FindBest(payable.FindAll(static row => row.CountsForConstruction)) : goal, "");
        var good = payable.FindAll(IsWorthIt);
        var first = gains.FindBest(good);
        while (gains.FindBest(good) is { } best)
        {
            if (LeavesGoal(best))
            {
                best = gains.FindBest([best, .. ListOffered(building).Where(row => IsNearlyPaid(row) && CostsTheSame(row, best) && LeavesGoal(row))])!;
                return (best, FindBetter(best)?.Key ?? "");
            }

            good.RemoveAll(row => CostsTheSame(row, best)); // a weaker one is no reason to save up for longer
        }

        return first is null ? (null, "") : (ListOffered(building).Find(row => IsGoal(row.Key)) ?? first, buildings.TryGet(Goal!.About, out var saved) ? saved.Key : YourGoal);
    }

    /// <summary>What begins anew some day is never the best.</summary>
    List<UpgradeModel> ListOffered(string building) => upgrades.GetUpgradesByConstruction(building).FindAll(static row => row is { IsOffered: true, CanShow: true, ResetOnPrestige: false, UpgradePrices.Count: > 0 });

    List<UpgradeModel> ListPayable(string building) => ListOffered(building).FindAll(static row => row.IsForSale);

    bool IsWorthIt(UpgradeModel row) => (row.Def.heroUpgrade is null || Gains.HelpsToEarn(row)) && gains.IsFelt(row);

    static bool CostsTheSame(UpgradeModel row, UpgradeModel other) => row.UpgradePrices.Keys.Any(other.UpgradePrices.ContainsKey);

    /// <summary>For less than half of it, another building makes each catch pay more.</summary>
    UpgradeConstructionModel? FindBetter(UpgradeModel row) => heroes.LocationPlayerOrNone is not { } hero ? null : buildings.Values.Find(building => building is { HasLevelNotifier: true, Model.IsHomeBuilding: false, UpgradePrices.Count: > 0 }
        && building.UpgradePrices.All(price => row.UpgradePrices.TryGetValue(price.Key, out var own) && price.Value * 2 <= own)
        && boosts.Get(building.Key).ListChanges(hero).Any(change => change.Parameter == HeroParameter.UnitCostPercent && change.Share.ToDoubleUnsafe() > gains.GainOf(row)));

    /// <summary>A moment later he can have it without leaving the land, if he buys nothing else.</summary>
    bool IsNearlyPaid(UpgradeModel row) => row is { IsForSale: false, IsHardUpgrade: false }
        && row.UpgradePrices.All(price => currencies.Get(price.Key) is var purse
            && (purse.IsEnoughWithAutoCollect(price.Value) || (guidance.IsPaidHere(price.Key) && price.Value - purse.Amount <= purse.BestHunt * MinutesToWait)));

    /// <summary>The first one comes before what he saves for. While one runs, there is less Ink in each frame.</summary>
    UpgradeModel? FindResearch(string building)
    {
        foreach (var one in research.Value)
            if (one.ConstructionKey == building && one.ConstructionModel.Lvl > 0 && one.CanBeginWith(currencies.Get(one.UpgradePriceKey).Amount)
                && (investigations.IsUntried(building) || !guidance.Keeps(one.UpgradePriceKey, investigations.LeftToPay(one)))) return one.FirstUpgradeModel;
        return null;
    }

    bool LeavesGoal(UpgradeModel row) => !KeepsFromGoal(row.Key, row.UpgradePrices);
}
