namespace Grellix.Domain;

/// <summary>One material of a plan, and how much of it the player puts in. That is never saved.</summary>
public sealed class PlanMaterialModel
{
    /// <summary>Less than this isn't worth the fire.</summary>
    public const int MIN_AMOUNT = 100;

    readonly FormulaBigDouble amountToPower;
    readonly CurrenciesModel currencies;
    readonly ArtefactPlanModel plan;
    readonly FormulaContext<BigDouble> ctx = new(), baseCtx = new();
    readonly Atom<BigDouble> amount;

    public PlanMaterialModel(string key, FormulaBigDouble amountToPower, CurrenciesModel currencies, ArtefactPlanModel plan)
    {
        (Key, this.amountToPower, this.currencies, this.plan) = (key, amountToPower, currencies, plan);
        amount = new Atom<BigDouble>(plan.Lifetime, BigDouble.Zero);
        ctx.RegisterVariable("n", () => Amount);
        baseCtx.RegisterVariable("n", () => MinAmount);
    }

    /// <summary>That of the currency.</summary>
    public string Key { get; }

    public CurrencyModel Currency => currencies.Get(Key);

    public BigDouble Amount { get => amount.Value; set => amount.Value = value; }

    public BigDouble MinAmount => MIN_AMOUNT;

    /// <summary>Whole pieces in the purse. What mines still hold can't be melted.</summary>
    public BigDouble MaxAmount => BigDouble.Floor(Currency.Data.Amount.Value);

    public bool HasMinAmount => MaxAmount >= MinAmount;

    public bool IsIncluded => Amount >= MinAmount;

    public bool IsEnough => Currency.IsEnough(Amount);

    public BigDouble PowerMultiplier => HasMinAmount ? amountToPower.Calc(ctx) : 1;

    /// <summary>What the smallest amount would give.</summary>
    public BigDouble BasePowerMultiplier => amountToPower.Calc(baseCtx);

    public bool IsMaterialUnlocked => plan.IsMaterialUnlocked(Key);
}
