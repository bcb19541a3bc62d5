namespace Grellix.Domain;

/// <summary>One mine. It produces by the wall clock, also while the game is closed, and writes nothing on the way.</summary>
/// <remarks>
/// There are three kinds: by a rate, by the time that a full load takes, and by an investment that the player starts.
/// What was produced before the last change of the rate is saved, the rest follows from the time since then.
/// </remarks>
public sealed class MineModel : Model<MineDef, MineData>
{
    static readonly BigDouble unknownRate = -1;

    readonly ITimeService time;
    readonly GamePropertiesModel properties;
    readonly AppSharedFormulaContext formulas;
    readonly CurrenciesModel currencies;
    readonly Computed<bool> isActive;
    readonly Computed<BigDouble> productionTime, productionAmount;
    readonly Atom<BigDouble> prevProductionRate;

    public MineModel(
        Lifetime lifetime, MineDef def, MineData data, ITimeService time, GamePropertiesModel properties, AppSharedFormulaContext formulas, CurrenciesModel currencies)
        : base(lifetime, def, data)
    {
        this.time = time;
        this.properties = properties;
        this.formulas = formulas;
        this.currencies = currencies;
        Boosts = new BoostCollection<MineParameter>(lifetime, MineParameterExtensions.GetBoostOutputType);
        isActive = new Computed<bool>(lifetime, () => Def.activePredicate?.Calc(formulas) ?? true);
        productionTime = new Computed<BigDouble>(lifetime, GetProductionTime);
        productionAmount = new Computed<BigDouble>(lifetime, GetProductionAmount);
        prevProductionRate = new Atom<BigDouble>(lifetime, unknownRate);

        formulas.RegisterVariable($"{Key}_In_Progress", () => IsStarted ? 1 : 0);
        formulas.RegisterVariable($"{Key}_Is_Full", () => CurrentProductionAmount == ProductionCapacity ? 1 : 0);
    }

    public BoostCollection<MineParameter> Boosts { get; }

    /// <summary>The collection that the mine belongs to.</summary>
    internal MinesModel? Mines { get; set; }

    public string Key => Def.key;
    public string? MinesCurrencyKey => Def.minesCurrencyKey;
    public string? ConstructionKey => Def.constructionKey;
    public string? InvestmentCurrency => Def.investmentCurrency;
    public bool IsStartByInvestment => !string.IsNullOrEmpty(InvestmentCurrency);

    /// <summary>What it holds counts as the player's, and is collected when he spends it.</summary>
    public bool AutoCollect => Def.autoCollect;

    public bool HideInConstruction => Def.hideInConstruction;
    public bool PinToFooter => Def.pinToFooter;
    public string? CurrencyIcon => Def.currencyIcon;
    public string UiTemplate => Def.UiTemplate;
    public string TitleKey => Def.titleKey ?? Key;
    public BigDouble MaxPrice => Def.maxPrice;
    public BigDouble MaxIncome => Def.maxIncome;

    /// <summary>By currency, for each minute that is left.</summary>
    public Dictionary<string, BigDouble>? SkipPrice => Def.skipPrice;

    public int SkipSecondsByAd => Def.skipSecondsByAd;

    /// <summary>Seconds in the unit of the rate.</summary>
    public float TimeDivider => Def.rateType switch
    {
        RateType.Minutes => 60,
        RateType.Hours => 3600,
        RateType.Days => 86400,
        _ => 1,
    };

    public bool IsActive => isActive.Value;
    public bool IsLocked => !IsActive;
    public bool IsStarted => Data.IsStarted.Value;

    /// <summary>An investment mine that isn't started holds and produces nothing.</summary>
    public bool IsIdle => IsStartByInvestment && !IsStarted;

    public BigDouble MinesRate => IsActive ? Boosts.GetValue(MineParameter.Rate) * properties.Get(GameProperties.Floats.MineProductionMultiplier) : BigDouble.Zero;
    public BigDouble MinesCapacity => Boosts.GetValue(MineParameter.Capacity) * properties.Get(GameProperties.Floats.ProductionCapacity);
    public BigDouble MaxInvestmentCapacity => MinesCapacity;
    public BigDouble MinesExtraProductionPercent => Boosts.GetValue(MineParameter.ExtraProductionPercent);
    public BigDouble ProductionSpeed => Boosts.GetValue(MineParameter.ProductionSpeed) * properties.Get(GameProperties.Floats.ProductionSpeed);
    public BigDouble ProductionCapacity => IsStartByInvestment && IsStarted ? Data.ProductionCapacity.Value : MinesCapacity;

    /// <summary>Seconds from empty to full. Nothing for a mine with a rate.</summary>
    public BigDouble ProductionTime => productionTime.Value;

    /// <summary>Per second.</summary>
    public BigDouble ProductionRate => ProductionTime != BigDouble.Zero ? ProductionCapacity / ProductionTime : PrevProductionRate / TimeDivider;

    /// <summary>The rate since the last update, in its own unit. Until the first check after a start that is the present one.</summary>
    public BigDouble PrevProductionRate
    {
        get => prevProductionRate.Value is var rate && rate < BigDouble.Zero ? CurrentRate : rate;
        set => prevProductionRate.Value = value;
    }

    BigDouble CurrentRate => ProductionTime != BigDouble.Zero ? ProductionCapacity / ProductionTime : MinesRate;

    public BigDouble CurrentProductionAmount => productionAmount.Value;
    public BigDouble CurrentAmount => IsLocked ? BigDouble.Zero : CurrentProductionAmount;
    public BigDouble MaxAmount => IsIdle ? CalcProductionFromInvestment(AmountInvested) : ProductionCapacity;
    public bool IsFull => CurrentAmount == MaxAmount;
    public BigDouble Progress => ProductionCapacity == BigDouble.Zero ? BigDouble.Zero : CurrentProductionAmount / ProductionCapacity;

    /// <summary>Seconds until it is full.</summary>
    public BigDouble TimeLeft => ProductionRate == BigDouble.Zero ? BigDouble.Zero : (ProductionCapacity - CurrentProductionAmount) / ProductionRate;

    public int MinutesLeft => (int)MathF.Ceiling(TimeLeft.ToFloatUnsafe() / 60);

    /// <summary>What runs, or what a start would invest now.</summary>
    public BigDouble AmountInvested
    {
        get
        {
            if (!IsStartByInvestment) return BigDouble.Zero;
            if (IsStarted) return Data.Investment.Value;

            var held = currencies.Get(InvestmentCurrency!).AmountWithoutMines;
            foreach (var mine in Mines?.GetAutoCollecting(InvestmentCurrency!) ?? []) held += mine.CurrentProductionAmount;
            return BigDouble.Min(held, MaxInvestmentCapacity);
        }
    }

    public bool CanStart => !currencies.TryGet(InvestmentCurrency, out var currency) || currency.Amount >= 1;

    /// <summary>A mine with a rewarded video can only be collected when it is full.</summary>
    public bool CanCollect => CurrentAmount > BigDouble.Zero && (!RVClaimActive || IsFull);

    /// <summary>By currency, for all minutes that are left.</summary>
    public Dictionary<string, BigDouble>? CurrentSkipPrice
    {
        get
        {
            if (SkipPrice is null) return null;
            var price = new Dictionary<string, BigDouble>(SkipPrice.Count);
            foreach (var (currency, perMinute) in SkipPrice) price[currency] = MathF.Ceiling(perMinute.ToFloatUnsafe() * MinutesLeft);
            return price;
        }
    }

    public bool CanSkip => CurrentSkipPrice is not { } price || currencies.CanPay(price);
    public BigDouble CrystalSkipAmount => CurrentSkipPrice?.Values.FirstOrDefault(BigDouble.Zero) ?? BigDouble.Zero;
    public BigDouble AdOfferAmount => Def.adOfferAmountFormula?.Calc(formulas) ?? BigDouble.Zero;

    public int RVSkipTime => (int)Calc(Def.rvSkipTimeFormula, 0);
    public int RVSkipCap => (int)Calc(Def.rvSkipCapFormula, 0);
    public int RVSkipCooldown => (int)Calc(Def.rvSkipCooldownFormula, 0);
    public float RVMultiplier => (float)Calc(Def.rvMultiplierFormula, 1);
    public int RVMultiplierCap => (int)Calc(Def.rvMultiplierCapFormula, 0);
    public int RVMultiplierCooldown => (int)Calc(Def.rvMultiplierCooldownFormula, 0);

    /// <summary>Rewarded videos can shorten the time or multiply the load.</summary>
    public bool RVClaimActive => RVSkipTime != 0 || RVMultiplier != 1;

    public bool RVSkipAvailable => time.SecondsLeft(Data.RVSkipTime.Value, RVSkipCooldown) == 0 || Data.RVSkips.Value < RVSkipCap;
    public bool RVMultiplierAvailable => time.SecondsLeft(Data.RVMultiplierTime.Value, RVMultiplierCooldown) == 0 || Data.RVMultipliers.Value < RVMultiplierCap;

    public override void Initialize()
    {
        base.Initialize();
        Boosts.RegisterAdditiveValue(Lifetime, MineParameter.Capacity, Def.baseMinesCapacity, BoostInfos.Initial);
        Boosts.RegisterAdditiveValue(Lifetime, MineParameter.Rate, Def.baseMinesRate, BoostInfos.Initial);
        Boosts.RegisterAdditiveValue(Lifetime, MineParameter.ProductionTime, Def.productionTime, BoostInfos.Initial);
        Boosts.RegisterAdditiveValue(Lifetime, MineParameter.ProductionSpeed, Def.productionSpeed, BoostInfos.Initial);
    }

    public BigDouble CalcProductionFromInvestment(BigDouble investment) => BigDouble.Max(BigDouble.Zero, investment) * (1 + MinesExtraProductionPercent);

    public double Calc(FormulaBigDouble? formula, double defaultValue) => formula?.Calc(formulas).ToDoubleUnsafe() ?? defaultValue;

    /// <summary>The rate has changed, or the clock was set back behind the last update.</summary>
    public bool ShouldRecalculateProductionAmount()
    {
        if (prevProductionRate.Value < BigDouble.Zero) PrevProductionRate = CurrentRate;
        return PrevProductionRate != CurrentRate || (!IsIdle && time.InFuture(Data.LastUpdateDate.Value));
    }

    /// <summary>Saves what was produced at the old rate and goes on with the new one.</summary>
    public void RecalculateProductionAmount()
    {
        if (!IsIdle)
        {
            Data.Amount.Value += ProducedSinceUpdate;
            Data.LastUpdateDate.Value = time.Now;
        }

        PrevProductionRate = CurrentRate;
    }

    /// <summary>Before something that may change the rate: what was produced so far is saved. From now on the present rate counts, whatever it will be.</summary>
    /// <remarks>The update settles it, too, but it waits while something is shown, and the player may quit behind that.</remarks>
    public void SettleRate()
    {
        RecalculateProductionAmount();
        prevProductionRate.Value = unknownRate;
    }

    BigDouble ProducedSinceUpdate => time.SecondsSince(Data.LastUpdateDate.Value) * PrevProductionRate / TimeDivider;

    BigDouble GetProductionAmount()
    {
        if (IsIdle) return BigDouble.Zero;
        return BigDouble.Min(BigDouble.Max(BigDouble.Zero, Data.Amount.Value + ProducedSinceUpdate), ProductionCapacity);
    }

    BigDouble GetProductionTime()
    {
        var speed = ProductionSpeed;
        if (speed == BigDouble.Zero) return Boosts.GetValue(MineParameter.ProductionTime) / properties.Get(GameProperties.Floats.MineProductionMultiplier);
        if (!IsIdle) return Data.Investment.Value / speed;

        var investment = BigDouble.Min(currencies.Get(InvestmentCurrency!).Amount, MaxInvestmentCapacity);
        return (investment == BigDouble.Zero ? ProductionCapacity : investment) / speed;
    }
}
