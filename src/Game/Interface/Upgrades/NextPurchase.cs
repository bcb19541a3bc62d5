namespace Grellix.Game;

/// <summary>Says what to buy next in each building. Its list marks that, and its signs call the player only if there is something.</summary>
public sealed class NextPurchase(
    Lifetime lifetime, UpgradesModel upgrades, InvestigationsModel investigations, Gains gains, GuidanceModel guidance, Savings savings, Surroundings surroundings,
    CurrenciesModel currencies, LocationsModel locations, UpgradeConstructionsModel buildings, BoostConstructionsModel boosts, HeroesModel heroes)
{
    /// <summary>What costs less isn't worth a call.</summary>
    const int ManyGems = 20;

    /// <summary>What costs no more than this part of what his goal lacks hardly keeps him from it.</summary>
    const double SmallPartOfGoal = 0.1;

    /// <summary>What is better by no more than this is about as good.</summary>
    const double Alike = 1.5;

    /// <summary>After a purchase the mark goes to another row only if that is worse by no more than this.</summary>
    const double NearlyAlike = 1.1;

    /// <summary>What takes longer to pay for itself isn't the best thing to do with his money. In a side building it has to be sooner.</summary>
    const double MinutesAtHome = 20, MinutesBeside = 5;

    readonly Dictionary<string, Computed<UpgradeModel?>> best = [];

    /// <summary>What each list has marked. It stays so until he has bought it or can't pay it any more, unless another is much better, or his goal stands there or could be paid now but for that.</summary>
    readonly Dictionary<string, (UpgradeModel? Row, int Level)> marked = [];

    /// <summary>The display keys of what had levels left in a list since the game was started.</summary>
    public HashSet<string> Sold { get; } = [];

    /// <summary>What Gems could buy when he last saw their page.</summary>
    readonly Atom<(UpgradeModel? Row, int Level)> seenForGems = new(default);

    /// <summary>What he was told to buy: health when he was knocked out, a coat when his arms are cold. One level of it, or until he has so much.</summary>
    readonly Atom<(UpgradeModel? Row, int Level, BigDouble Until)> advised = new(default);

    Computed<UpgradeModel?>? forGems;

    /// <summary>First his goal, then what brings the most for its price.</summary>
    readonly Computed<List<InvestigationModel>> research = new(lifetime, () =>
        [.. investigations.AllValues.OrderByDescending(one => guidance.Own?.About == one.FirstUpgradeModel.Key).ThenByDescending(one => gains.GainOf(one.FirstUpgradeModel) / one.UpgradePrice.ToDoubleUnsafe())]);

    /// <summary>The building gets its level with any of its upgrades. The line names the one that pays best.</summary>
    bool IsAnyOfBuilding => Goal is { IsFirst: false, IsPieceByPiece: false, Count.Target: > 0 };

    /// <summary>What the line tells him to buy meanwhile, else his goal, also while a reward waits for a tap.</summary>
    NextStep? Goal => guidance.Next is { Kind: StepKind.Buy } purchase ? purchase : guidance.Own is { IsClaim: true } ? guidance.AfterReward : guidance.Own;

    /// <summary>For its list. Of all that he can pay there: his goal, else what helps to earn, and brings the most for its price. Nothing takes what he saves up.</summary>
    public string? FindAt(string building)
    {
        if (BestAt(building) is not { } row) return FindResearch(building)?.Key;
        if (!IsAdvised(row)) marked[building] = (row, row.Lvl);
        return row.Key;
    }

    /// <summary>It is worth the way, and he can pay it. Nobody is called away from his goal, nor only for health.</summary>
    public bool CallsTo(string building) => BestAt(building) is { } row
        ? !KeepsFromGoal(row.Key, row.UpgradePrices) && (row.Def.heroUpgrade is null || Gains.HelpsToEarn(row) || IsForGoal(row) || IsAdvised(row))
        : FindResearch(building) is not null;

    /// <summary>What another building in his land has marked, if it brings clearly more for its price than what is marked here. None: this is the right list. What earns while he is away counts only if he can buy nothing else.</summary>
    public UpgradeModel? FindBetterThan(string building)
    {
        var here = BestAt(building);
        if (here is not null && (IsForGoal(here) || IsAdvised(here))) return null;
        List<UpgradeModel> others = [];
        foreach (var host in upgrades.LocationValues.Where(static row => row.HasConstruction).Select(static row => row.ConstructionModel).Distinct())
            if (host.Key != building && host is { IsActive: true, Lvl: > 0 } && Lands.Of(host) == surroundings.Land && BestAt(host.Key) is { } row && Gains.HelpsToEarn(row) && CallsTo(host.Key)) others.Add(row);
        if (here is not null || others.Exists(IsForPlay) || upgrades.GetUpgradesByConstruction(building).Exists(static row => row is { IsForSale: true, IsHardUpgrade: false })) others.RemoveAll(static row => !IsForPlay(row));
        return gains.FindBest(others) is { } best && (here is null || !gains.IsAsGood(here, best, Alike)) ? best : null;
    }

    static bool IsForPlay(UpgradeModel row) => !NightWork.IsRaisedBy(row);

    /// <summary>A building in his land whose next level he can pay, and that lets each catch pay clearly more for its price than all that its lists and this one have marked.</summary>
    public (ConstructionModel Building, HeroChange Pay)? FindBuildingBetterThan(string building)
    {
        var here = FindBetterThan(building) ?? BestAt(building);
        if ((here is not null && (IsForGoal(here) || IsAdvised(here))) || heroes.LocationPlayerOrNone is not { } hero) return null;
        foreach (var other in buildings.Values)
        {
            if (other is not { HasLevelNotifier: true, IsUnderWay: false, WholePrices.Count: > 0, Model: { IsActive: true, Lvl: > 0 } model } || other.Key == building) continue;
            if (model.Location != locations.Current.Key || Lands.Of(model) != surroundings.Land || KeepsFromGoal(other.Key, other.WholePrices)) continue;
            var pay = boosts.Get(other.Key).ListChanges(hero).FirstOrDefault(static change => change.Parameter == HeroParameter.UnitCostPercent);
            if (pay.Next > pay.Now && (here is null || gains.IsBetter(pay, other.WholePrices, here, Alike))) return (model, pay);
        }

        return null;
    }

    /// <summary>Many Gems buy something that lasts, and leave enough for his goal. Until he has seen it.</summary>
    public bool CallsToGems => ForGems is { } row && seenForGems.Value != (row, row.Lvl);

    UpgradeModel? ForGems => (forGems ??= new(lifetime, () => upgrades.AllValues.Find(row => row is { IsHardUpgrade: true, IsForSale: true } && gains.IsWanted(row) && row.UpgradePrices.GetValueOrDefault(CurrencyKeys.HardCurrency, BigDouble.Zero) >= ManyGems && !KeepsFromGoal(row.Key, row.UpgradePrices)))).Value;

    public void SeeGems() => seenForGems.Value = (ForGems, ForGems?.Lvl ?? 0);

    /// <summary>Its list marks this before all else, until he has bought it or closed the upgrades.</summary>
    public void Advise(UpgradeModel? row, BigDouble until = default) => advised.Value = (row, row?.Lvl ?? 0, until);

    public bool IsAdvised(UpgradeModel row) => advised.Value is var (wanted, level, until) && wanted == row && (row.Lvl == level || row.PlayerChange is { Now: var now } && now < until);

    /// <summary>What the home of his land sells against blows.</summary>
    public UpgradeModel? Health => upgrades.GetUpgradesByConstruction(locations.Current.HomeConstruction).Find(static row => row.Def.heroUpgrade?.health is not null);

    /// <summary>He was told to buy this there, whether he can pay it or not.</summary>
    public string? FindNamedAt(string building) => upgrades.GetUpgradesByConstruction(building) is var rows && (rows.Find(IsAdvised) ?? rows.Find(row => IsGoal(row.Key))) is { } named ? named.Key : null;

    /// <summary>The line at the top asks for it.</summary>
    public bool IsGoal(string upgrade) => Goal?.About == upgrade;

    /// <summary>It brings him to his goal: that is this row, or any level that its building sells.</summary>
    public bool IsForGoal(UpgradeModel row) => IsGoal(row.Key) || (IsAnyOfBuilding && row.CountsForConstruction && upgrades.TryGet(Goal!.About, out var named) && named.Construction == row.Construction);

    /// <summary>The goal can spare all this together.</summary>
    public bool IsSpared(IReadOnlyDictionary<string, BigDouble> prices) => !KeepsFromGoal("", prices, SmallPartOfGoal);

    /// <summary>What the line at the top asks for costs so much of it.</summary>
    public BigDouble PriceOfGoal(string currency) => Goal is not { } goal ? BigDouble.Zero
        : goal.Prices?.TryGetValue(currency, out var price) == true ? price
        : goal.Currency != currency ? BigDouble.Zero
        : goal.Kind == StepKind.Wait ? goal.Later : goal.Target;

    /// <summary>Whoever buys the next level of this building or upgrade for so much has to go on saving up for his goal.</summary>
    /// <param name="bought">The building or upgrade.</param>
    /// <param name="prices">What its next level costs.</param>
    /// <param name="smallPart">So small a part of what the goal lacks doesn't count.</param>
    public bool KeepsFromGoal(string bought, IReadOnlyDictionary<string, BigDouble> prices, double smallPart = 0)
    {
        if (IsGoal(bought)) return false;
        foreach (var (currency, price) in prices)
            if (PriceOfGoal(currency) is var goal && goal > BigDouble.Zero && currencies.Get(currency).Amount is var owned && price + goal > owned && price > (goal - owned) * smallPart) return true;
        return false;
    }

    UpgradeModel? BestAt(string building) => (best.TryGetValue(building, out var found) ? found : Watch(building)).Value;

    Computed<UpgradeModel?> Watch(string building) => best[building] = new(lifetime, () => Find(building));

    UpgradeModel? Find(string building)
    {
        var rows = upgrades.GetUpgradesByConstruction(building).FindAll(static row => row is { IsOffered: true, CanShow: true });
        var payable = rows.FindAll(static row => row is { IsForSale: true, IsHardUpgrade: false, ResetOnPrestige: false, UpgradePrices.Count: > 0 }); // Gems are his own to spend, and what begins anew some day is never the best
        if (payable.Find(row => IsAdvised(row) && IsOfUseHere(row)) is { } wanted) return wanted;
        payable.RemoveAll(row => !gains.IsWanted(row) && !IsGoal(row.Key));
        var hasGoal = rows.Exists(row => IsGoal(row.Key));
        if (hasGoal) payable = payable.FindAll(row => IsGoal(row.Key) || (IsForGoal(row) && IsOfUse(row)));
        var (last, level) = marked.GetValueOrDefault(building);
        var still = payable.Find(row => (row, row.Lvl) == (last, level));
        if (!hasGoal) payable = Spare(payable.FindAll(IsWorthIt));
        var best = gains.FindBest(payable);
        if (still is not null && (hasGoal || !TakesGoal(still.UpgradePrices)) && (best is null || gains.IsAsGood(still, best, Alike))) return still;
        return best is null || best != last ? best : gains.FindBest(payable.FindAll(row => row != best && gains.IsAsGood(row, best, NearlyAlike))) ?? best; // he has just bought it
    }

    /// <summary>What his goal can spare. Nothing takes the place of something much better that has to wait for that.</summary>
    List<UpgradeModel> Spare(List<UpgradeModel> rows)
    {
        var spared = rows.FindAll(row => IsSpared(row.UpgradePrices));
        return gains.FindBest(rows.Except(spared)) is { } waiting
            ? spared.FindAll(row => !row.UpgradePrices.Keys.Any(waiting.UpgradePrices.ContainsKey) || gains.IsAsGood(row, waiting, Alike))
            : spared;
    }

    /// <summary>He could pay his goal now, and then no more.</summary>
    bool TakesGoal(IReadOnlyDictionary<string, BigDouble> prices)
    {
        foreach (var (currency, price) in prices)
            if (PriceOfGoal(currency) is var goal && goal > BigDouble.Zero && currencies.Get(currency).Amount is var owned && owned >= goal && owned < goal + price) return true;
        return false;
    }

    bool IsWorthIt(UpgradeModel row) => IsOfUse(row) && row.UpgradeDisplayKey != UpgradesMenuWidget.Horn && IsOfUseHere(row) && gains.IsFelt(row) && PaysBackSoon(row);

    /// <summary>Or nobody knows yet how fast he is.</summary>
    public bool PaysBackSoon(UpgradeModel row) => gains.MinutesToPayBack(row) is not { } minutes || minutes <= (row.Construction == locations.Current.HomeConstruction ? MinutesAtHome : MinutesBeside);

    /// <summary>A coat or a horn helps only where it is asked for, and so does health.</summary>
    static bool IsOfUse(UpgradeModel row) => row.Def.heroUpgrade is null || Gains.HelpsToEarn(row);

    /// <summary>Nobody needs a coat where it isn't cold, nor more Coins for each catch where nobody pays any.</summary>
    public bool IsOfUseHere(UpgradeModel row) => (row.Def.freezeKey is null || row.UpgradePrices.Keys.All(surroundings.IsPaidHere)) && (!Gains.RaisesCoins(row) || surroundings.IsPaidHere(CurrencyKeys.Money));

    /// <summary>While one runs, there is less Ink in each frame. Beside a goal that waits nothing else is marked.</summary>
    UpgradeModel? FindResearch(string building)
    {
        foreach (var one in research.Value)
        {
            if (one.ConstructionKey != building) continue;
            if (one.ConstructionModel.Lvl > 0 && one.CanBeginWith(currencies.Get(one.UpgradePriceKey).Amount) && !savings.KeepsFrom(one)) return one.FirstUpgradeModel;
            if (IsGoal(one.FirstUpgradeModel.Key) && !one.IsActive) return null;
        }

        return null;
    }
}
