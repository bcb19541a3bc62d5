namespace Grellix.Domain;

/// <summary>A shop that sells levels of a sub-category of upgrades. Chance decides which upgrade gets them.</summary>
public sealed class MedalUpgradeModel : Model<MedalUpgradeDef, MedalUpgradeData>
{
    readonly UpgradesModel upgrades;
    readonly FormulaContext<BigDouble> levelContext = new();
    readonly Computed<int> lvl;
    readonly Computed<Dictionary<string, BigDouble>> upgradePrices, fiveUpgradePrices;

    public MedalUpgradeModel(Lifetime lifetime, MedalUpgradeDef def, MedalUpgradeData data, UpgradesModel upgrades) : base(lifetime, def, data)
    {
        this.upgrades = upgrades;
        levelContext.RegisterVariable("n", () => Lvl);
        lvl = new Computed<int>(lifetime, () => Sum(upgrade => Math.Min(upgrade.Lvl, upgrade.TierMaxLvl)));
        upgradePrices = new Computed<Dictionary<string, BigDouble>>(lifetime, () => GetPriceForCtx(levelContext));
        fiveUpgradePrices = new Computed<Dictionary<string, BigDouble>>(lifetime, () => UpgradePrices.ToDictionary(price => price.Key, price => price.Value * 5));
    }

    public string Key => Def.key;
    public string SubCategory => Def.upgradesSubCategory;
    public List<UpgradeModel> UpgradeModels => upgrades.GetUpgradesBySubcategory(SubCategory);

    /// <summary>Levels of all upgrades together. Games of earlier versions may have more than there are today.</summary>
    public int Lvl => lvl.Value;

    /// <summary>Of what the player has met.</summary>
    public int CanUpgradeCount => Sum(upgrade => upgrade is { IsUnlocked: true, IsComplete: false } ? Math.Max(0, (long)upgrade.TierMaxLvl - upgrade.Lvl) : 0);

    public Dictionary<string, BigDouble> UpgradePrices => upgradePrices.Value;

    /// <summary>Five times the price of today, though each level makes the next one dearer.</summary>
    public Dictionary<string, BigDouble> FiveUpgradePrices => fiveUpgradePrices.Value;

    public Dictionary<string, BigDouble> GetPriceForCtx(FormulaContext<BigDouble> ctx)
    {
        var prices = new Dictionary<string, BigDouble>(Def.price.Count);
        foreach (var (currency, formula) in Def.price)
            if (formula.Calc(ctx) is var price && price != BigDouble.Zero)
                prices[currency] = price;
        return prices;
    }

    // An upgrade without an end would overflow an ordinary sum.
    int Sum(Func<UpgradeModel, long> selector) => (int)Math.Clamp(UpgradeModels.Sum(selector), int.MinValue, int.MaxValue);
}

/// <summary>All shops that sell levels by chance.</summary>
public sealed class MedalUpgradesModel : KeyedSingleInstanceModel<MedalUpgradeDef, MedalUpgradeData, MedalUpgradeModel>
{
    readonly Computed<MedalUpgradeModel?> payable;

    public MedalUpgradesModel(
        Lifetime lifetime, Func<MedalUpgradeDef, MedalUpgradeData, MedalUpgradeModel> factory, LookupCollection<MedalUpgradeDef> defs, GameData gameData,
        CurrenciesModel currencies) : base(lifetime, factory, defs, gameData.MedalUpgrades.Lookup) =>
        payable = new Computed<MedalUpgradeModel?>(lifetime, () =>
            Values.FindLast(shop => shop.CanUpgradeCount >= 1 && shop.UpgradePrices.Any(price => currencies.Get(price.Key).IsEnough(price.Value))));

    public new List<MedalUpgradeModel> Values => base.Values;

    public bool IsAnyUpgradesAvailable => FindPayable() is not null;

    /// <summary>Of those that sell something he can pay, the one with the rarest medals.</summary>
    public MedalUpgradeModel? FindPayable() => payable.Value;
}

public sealed class MedalUpgradesModule : KeyedModelModule<MedalUpgradeDef, MedalUpgradeData, MedalUpgradeModel, MedalUpgradesModel>;
