/*
 * Works out what a plan yields from the amounts the player puts in. Initialize registers the base
 * power and creates one material model per definition entry; the total power is the boosted plan
 * power times the factor of each material. The checks for crafting combine those materials with
 * the purse and the cool-down since the last use. EffectsOf previews an artefact that doesn't
 * exist yet, through a forecast context that reads two fields of this class.
 */
namespace Grellix.Domain;

/// <summary>A plan from which artefacts are crafted, what the player puts in, and the power that it gives them.</summary>
public sealed class ArtefactPlanModel : Model<ArtefactPlanDef, ArtefactPlanData>
{
    readonly CurrenciesModel currencies;
    readonly ITimeService time;
    readonly UnitFarmsModel farms;
    readonly LookupCollection<ModifierDef> modifiers;
    readonly List<PlanMaterialModel> materials = [];
    readonly FormulaContext<BigDouble> forecast;
    readonly BoostCollection<ArtefactPlanParameter> boosts;
    readonly Computed<BigDouble> totalPower;
    /// <summary>
    /// Inputs of the forecast context, whose variables "n" and "r" read them. EffectsOf overwrites
    /// them on each call, so they mean nothing outside it.
    /// </summary>
    BigDouble forecastPower, forecastRarity;

    public ArtefactPlanModel(
        Lifetime lifetime, ArtefactPlanDef def, ArtefactPlanData data, CurrenciesModel currencies, ITimeService time, UnitFarmsModel farms, AppSharedFormulaContext formulas,
        LookupCollection<ModifierDef> modifiers) : base(lifetime, def, data)
    {
        (this.currencies, this.time, this.farms, this.modifiers) = (currencies, time, farms, modifiers);
        forecast = new FormulaContext<BigDouble>(formulas);
        boosts = new BoostCollection<ArtefactPlanParameter>(lifetime, static parameter => parameter == ArtefactPlanParameter.PlanPower ? BoostOutputType.Value : BoostOutputType.Percent);
        // An initial power of 100 with material factors of 2 and 1.5 gives 300. The material list
        // is still empty during construction and is filled in Initialize, before which no factor
        // would count.
        totalPower = new Computed<BigDouble>(lifetime, () =>
        {
            var power = InitialPower;
            foreach (var material in materials) power *= material.PowerMultiplier;
            return power;
        });
    }

    public string Key => Def.key;

    public IReadOnlyList<PlanMaterialModel> Materials => materials;

    public BigDouble InitialPower => boosts.GetValue(ArtefactPlanParameter.PlanPower);

    /// <summary>How strong a second effect is, in percent. With nothing there is none.</summary>
    public BigDouble AdditionalModifierPercent => boosts.GetValue(ArtefactPlanParameter.AdditionalModifierPercent);

    /// <summary>The share of the spent materials that comes back.</summary>
    public BigDouble ResourcesReturn => boosts.GetValue(ArtefactPlanParameter.SpentResourcesReturnPercent);

    /// <summary>The same after a premium artefact.</summary>
    public BigDouble PremiumResourcesReturn => Def.premiumResourceReturn;

    /// <summary>
    /// Any percentage above zero adds the second modifier; its size sets the strength and not the
    /// number.
    /// </summary>
    public int ModifiersCount => AdditionalModifierPercent > BigDouble.Zero ? 2 : 1;

    public BigDouble TotalPower => totalPower.Value;

    /// <summary>
    /// Both halves are needed. TrueForAll alone would accept a plan into which nothing was put,
    /// because a material below the minimum amount isn't included and passes.
    /// </summary>
    public bool IsEnoughMaterials => materials.Exists(static material => material.IsIncluded) && materials.TrueForAll(static material => !material.IsIncluded || material.IsEnough);

    /// <summary>He has enough for the smallest one.</summary>
    public bool HasMaterials => materials.Exists(static material => material.HasMinAmount);

    public GameTime UnlockTime => Data.LastUseTime.Value.AddSeconds(Def.cooldownSeconds);

    /// <summary>
    /// At exactly zero seconds the plan is still locked.
    /// </summary>
    public bool IsUnlocked => SecondsUntilUnlock < 0;

    /// <summary>Negative when the pause is over.</summary>
    public double SecondsUntilUnlock => time.SecondsUntil(UnlockTime, Def.cooldownSeconds);

    /// <summary>
    /// Covers materials and cool-down, but not the artefact's own cost, which CanCraft adds.
    /// </summary>
    public bool CanBeCrafted => IsEnoughMaterials && IsUnlocked;

    public override void Initialize()
    {
        base.Initialize();
        forecast.RegisterVariable("n", () => forecastPower);
        forecast.RegisterVariable("k", static () => 1);
        forecast.RegisterVariable("r", () => forecastRarity);
        boosts.RegisterAdditiveValue(Lifetime, ArtefactPlanParameter.PlanPower, Def.basePower, BoostInfos.Initial);
        foreach (var (key, material) in Def.materials) materials.Add(new PlanMaterialModel(key, material.mul, currencies, this));
    }

    /// <summary>What is put in and what the artefact itself costs. One currency can be both.</summary>
    public Dictionary<string, BigDouble> PriceOf(ArtefactDef artefact)
    {
        // Works on a copy, because artefact.cost belongs to the definition and would otherwise
        // grow with each call. A cost of 50 and 200 put in of the same currency make 250.
        var price = new Dictionary<string, BigDouble>(artefact.cost);
        foreach (var material in materials)
            if (material.IsIncluded)
                price[material.Key] = price.GetValueOrDefault(material.Key, BigDouble.Zero) + material.Amount;
        return price;
    }

    /// <summary>
    /// The merged price has to be checked too: the purse may cover the material and the cost
    /// singly, but not their sum.
    /// </summary>
    public bool CanCraft(ArtefactDef artefact) => CanBeCrafted && currencies.CanPay(PriceOf(artefact));

    /// <summary>What the main effect would give, in percent: the weakest that may be drawn, and the strongest.</summary>
    public (BigDouble Least, BigDouble Most) EffectsOf(ArtefactDef artefact, ArtefactRarity rarity)
    {
        var power = TotalPower;
        // Set before the rarity factor is calculated, since that formula reads "r". The power
        // comes next, because the modifier formulas below read it as "n".
        forecastRarity = (int)rarity;
        // Follows the same sum as ArtefactModel.Power, so that the preview matches the finished
        // artefact. A change to one has to be made in the other.
        forecastPower = (power + artefact.basePower) * artefact.rarityMultiplier.Calc(forecast);
        List<BigDouble> values = [];
        // Whether a modifier can be drawn depends on the plan's power, as in the craft itself,
        // while its effect is calculated with the artefact's power. Boosts that aren't percentages
        // are left out, as they can't be compared in one range.
        foreach (var modifier in modifiers.Items)
            if (modifier.CanBeDrawn(power, rarity) && modifier.GetPrimaryBoost() is { IsPercentBoost: true, Formula: { } formula }) values.Add(formula.Calc(forecast));
        // Without a candidate both ends are zero; Min and Max would throw on an empty list of
        // values.
        return values.Count == 0 ? default : (values.Min(), values.Max());
    }

    /// <summary>Somewhere it grows.</summary>
    public bool IsMaterialUnlocked(string currencyKey)
    {
        // One unlocked farm for the currency is enough. A currency that no farm grows stays
        // locked.
        foreach (var farm in farms.Values)
            if (farm.TargetCurrencyKey == currencyKey && farm.IsUnlocked)
                return true;
        return false;
    }

    public void RegisterBoosts(Lifetime lifetime, ArtefactPlanBoostsDef? planBoosts, FormulaContext<BigDouble> boostParams, BoostInfo info) =>
        boosts.RegisterBoosts(lifetime, planBoosts, boostParams, info);
}
