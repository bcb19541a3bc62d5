/*
 * Works out what one computer slot gives, what its next roll costs and when its wait ends. The
 * numbers come from Data through formula contexts: one for the item in use, one for the newly
 * rolled item, one for an item that a caller asks about, and one for price and draw count.
 * Initialize hands the context of the item in use to the boost targets, so the waiting item has no
 * effect there. Nothing here draws a roll or writes to Data. The collection gathers the slots of
 * one construction and checks whether they can be rolled together.
 */
namespace Grellix.Domain;

/// <summary>
/// The number goes into the boost formulas as "rarity", so Legendary counts as 4 there; renumbering
/// would change what items give.
/// </summary>
public enum ComputerItemRarity
{
    Common = 0,
    Uncommon = 1,
    Rare = 2,
    Epic = 3,
    Legendary = 4,
}

/// <summary>One slot in the computer of a construction. Its item strengthens its targets; a newly rolled one waits beside it.</summary>
public sealed class ComputerItemModel : Model<ComputerItemDef, ComputerItemData>
{
    readonly BoostAims aims;
    readonly CurrenciesModel currencies;
    readonly ITimeService time;
    readonly FormulaContext<BigDouble> currLvlCtx = new(), newLvlCtx = new(), rollCtx = new();
    /// <summary>
    /// Display state kept outside Data: a new model starts with no roll running, Common and zero.
    /// </summary>
    readonly Atom<bool> isRolling, isRollingAnimation;
    readonly Atom<ComputerItemRarity> prev, current;
    readonly Atom<int> step;
    readonly Atom<float> animationTime;
    readonly FormulaContext<BigDouble> anyCtx = new();
    /// <summary>
    /// Filled at the first read of BoostInfo and then kept, so the definition is searched once.
    /// </summary>
    BigDoubleBoostDef? boostInfo;
    (int Lvl, int Rarity) any;

    public ComputerItemModel(
        Lifetime lifetime, ComputerItemDef def, ComputerItemData data, BoostAims aims, CurrenciesModel currencies, ITimeService time) : base(lifetime, def, data)
    {
        this.aims = aims;
        this.currencies = currencies;
        this.time = time;
        // The contexts hold functions, not numbers: a calculation reads the level and rarity of
        // that moment, so a change in Data needs no new registration.
        currLvlCtx.RegisterVariable("n", () => Lvl);
        currLvlCtx.RegisterVariable("rarity", () => Rarity);
        newLvlCtx.RegisterVariable("n", () => NewLvl);
        newLvlCtx.RegisterVariable("rarity", () => NewRarity);
        anyCtx.RegisterVariable("n", () => any.Lvl);
        anyCtx.RegisterVariable("rarity", () => any.Rarity);
        // Price and draw count share this context: "n" is RollCountAll there, and "roll_count" is
        // RollCount.
        rollCtx.RegisterVariable("n", () => Data.RollCountAll.Value.Value);
        rollCtx.RegisterVariable("roll_count", () => Data.RollCount.Value.Value);

        isRolling = new Atom<bool>(lifetime, false);
        isRollingAnimation = new Atom<bool>(lifetime, false);
        prev = new Atom<ComputerItemRarity>(lifetime, ComputerItemRarity.Common);
        current = new Atom<ComputerItemRarity>(lifetime, ComputerItemRarity.Common);
        step = new Atom<int>(lifetime, 0);
        animationTime = new Atom<float>(lifetime, 0);
    }

    public string Key => Def.key;
    public string? Construction => Def.construction;
    public string? MineKey => Def.mineKey;
    public string? MineCurrency => Def.mineCurrency;
    public Dictionary<string, FormulaBigDouble> RollPrice => Def.rollPrice;

    public int Lvl => Data.Lvl.Value;
    public int Rarity => Data.Rarity.Value;
    public int NewLvl => Data.NewLvl.Value;
    public int NewRarity => Data.NewRarity.Value;
    public bool HasNew => Data.HasNew.Value;

    /// <summary>The modifier that stands for the item in the interface.</summary>
    public BigDoubleBoostDef BoostInfo => boostInfo ??= Def.GetPrimaryBoost();

    /// <summary>
    /// A modifier without a formula counts as zero instead of failing.
    /// </summary>
    public FormulaBigDouble BoostFormula => BoostInfo.Formula ?? FormulaBigDouble.Zero;
    public BigDouble CurrentBoostValue => BoostFormula.Calc(currLvlCtx) * OutputMultiplier;
    public BigDouble NewBoostValue => BoostFormula.Calc(newLvlCtx) * OutputMultiplier;

    /// <summary>What an item would give.</summary>
    public BigDouble BoostValueOf(int level, ComputerItemRarity rarity)
    {
        // Must be set before Calc, because anyCtx reads its level and rarity from this field; each
        // call overwrites the last pair.
        any = (level, (int)rarity);
        return BoostFormula.Calc(anyCtx) * OutputMultiplier;
    }

    public bool BoostIsPercent => BoostInfo.IsPercentBoost || Def.hasPercentOutput;
    /// <summary>
    /// Turns a share into percent for reading: 0.25 becomes 25. Initialize registers the definition
    /// without this factor.
    /// </summary>
    int OutputMultiplier => Def.hasPercentOutput ? 100 : 1;
    public BoostInfo BoostItemInfo => BoostInfos.Upgrade(Key, Def.constructionKey, Def.subCategory, Def.boostTargetTags, Def.boostZone, null, null, null);

    /// <summary>
    /// Takes the first entry of the price table, as PriceAmount does, so further currencies are
    /// ignored; an empty table throws.
    /// </summary>
    public string PriceCurrency => RollPrice.Keys.First();
    public CurrencyModel CurrencyModel => currencies.Get(PriceCurrency);
    public BigDouble PriceAmount => RollPrice.Values.First().Calc(rollCtx);

    /// <summary>So often a roll of this slot alone draws its rarity. The best draw counts.</summary>
    public int RollProgress => Def.rollProgress?.Calc(rollCtx).RoundToIntUnsafe() ?? 1;

    /// <summary>
    /// Looks at the money alone; the wait is left to CanRollByTime.
    /// </summary>
    public bool CanRoll => CurrencyModel.IsEnoughWithAutoCollect(PriceAmount);
    /// <summary>
    /// Strictly below zero: at exactly 0 seconds the slot still waits.
    /// </summary>
    public bool CanRollByTime => SecondsUntilRoll < 0;
    /// <summary>
    /// Rounds up, so 0.2 seconds left shows as 1.
    /// </summary>
    public int SecondsLeft => (int)Math.Ceiling(SecondsUntilRoll);
    /// <summary>
    /// The wait ends at TimePCSelected plus the reset time: chosen at 12:00:00 with 90 seconds,
    /// that is 12:01:30.
    /// </summary>
    double SecondsUntilRoll => time.SecondsUntil(Data.TimePCSelected.Value.Add(TimeSpan.FromSeconds(Def.resetSeconds)), Def.resetSeconds);

    // How the roll is shown just now.
    public bool IsRolling { get => isRolling.Value; set => isRolling.Value = value; }
    public bool IsRollingAnimation { get => isRollingAnimation.Value; set => isRollingAnimation.Value = value; }
    public ComputerItemRarity Prev { get => prev.Value; set => prev.Value = value; }
    public ComputerItemRarity Current { get => current.Value; set => current.Value = value; }
    public int Step { get => step.Value; set => step.Value = value; }
    public float AnimationTime { get => animationTime.Value; set => animationTime.Value = value; }

    public override void Initialize()
    {
        base.Initialize();
        aims.Register(Lifetime, Def, currLvlCtx, BoostItemInfo);
    }
}

/// <summary>The slots of all computers.</summary>
public sealed class ComputerItemsModel(
    Lifetime lifetime, Func<ComputerItemDef, ComputerItemData, ComputerItemModel> factory, LookupCollection<ComputerItemDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<ComputerItemDef, ComputerItemData, ComputerItemModel>(lifetime, factory, defs, gameData.ComputerItems.Lookup)
{
    public List<ComputerItemModel> AllValues => Values;

    /// <summary>A whole new computer can be drawn now: all pauses are over, and the price can be paid.</summary>
    public bool CanRoll(ConstructionModel construction, CurrenciesModel currencies) => GetByConstruction(construction.Key).TrueForAll(static item => item.CanRollByTime)
        && (construction.RollPrice == BigDouble.Zero || currencies.Get(construction.RollCurrency).IsEnoughWithAutoCollect(construction.RollPrice));

    /// <summary>The slots of one computer.</summary>
    public List<ComputerItemModel> GetByConstruction(string constructionKey) => Values.FindAll(item => item.Construction == constructionKey);
}

public sealed class ComputerItemsModule : KeyedModelModule<ComputerItemDef, ComputerItemData, ComputerItemModel, ComputerItemsModel>;
