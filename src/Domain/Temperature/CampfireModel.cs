/*
 * Works out how hot a campfire is and how far it warms. The constructor prepares two formula
 * contexts that differ only in "n", the construction's level now and one level on. Initialize then
 * registers the base heat and the level's boost, and HeatPower, on which the radius rests, has
 * neither before that.
 */
namespace Grellix.Domain;

/// <summary>Warms the creature beside a construction. With the construction's level it grows hotter and reaches farther.</summary>
public sealed class CampfireModel : Model<CampfireDef, CampfireData>
{
    readonly ConstructionsModel constructions;
    readonly BoostCollection<CampfireParameter> boosts;
    readonly FormulaContext<BigDouble> currLvlCtx = new(), nextLvlCtx = new();
    readonly Computed<BigDouble> currentHeatBoostValue, nextHeatBoostValue;

    public CampfireModel(Lifetime lifetime, CampfireDef def, CampfireData data, ConstructionsModel constructions) : base(lifetime, def, data)
    {
        this.constructions = constructions;
        boosts = new BoostCollection<CampfireParameter>(lifetime);
        currLvlCtx.RegisterVariable("n", () => Construction.Lvl);
        nextLvlCtx.RegisterVariable("n", () => Construction.Lvl + 1);
        currentHeatBoostValue = new Computed<BigDouble>(lifetime, () => BoostFormula.Calc(currLvlCtx));
        nextHeatBoostValue = new Computed<BigDouble>(lifetime, () => BoostFormula.Calc(nextLvlCtx));
    }

    /// <summary>The construction's, too.</summary>
    public string Key => Def.key;

    public ConstructionModel Construction => constructions.Get(Key);
    public BigDouble HeatPower => boosts.GetValue(CampfireParameter.HeatPower);
    public BigDouble HeatRadius => Def.baseRadius + HeatPower * Def.powerKoef;
    public BigDoubleBoostDef? HeatBoostInfo => Def.heatBoostsDef.heatPower;
    /// <summary>
    /// Without a heat boost both boost values are zero, so NextHeatRadius equals HeatRadius.
    /// </summary>
    public FormulaBigDouble BoostFormula => HeatBoostInfo?.Formula ?? FormulaBigDouble.Zero;
    public BigDouble CurrentHeatBoostValue => currentHeatBoostValue.Value;

    /// <summary>With one more level of the construction.</summary>
    public BigDouble NextHeatBoostValue => nextHeatBoostValue.Value;

    /// <summary>
    /// Takes the step between the boost values as added degrees. With a radius of 8, boosts of 4
    /// now and 6 next, and a powerKoef of 0.5, it is 8 + 2 * 0.5 = 9.
    /// </summary>
    public BigDouble NextHeatRadius => HeatRadius + (NextHeatBoostValue - CurrentHeatBoostValue) * Def.powerKoef;

    public override void Initialize()
    {
        base.Initialize();
        boosts.RegisterAdditiveValue(Lifetime, CampfireParameter.HeatPower, Def.baseHeatPower, BoostInfos.Initial);
        // Uses the context of the current level; the one for the next level serves only the
        // preview.
        boosts.RegisterBoosts(Lifetime, Def.heatBoostsDef, currLvlCtx, BoostInfos.Campfire(Key));
    }
}
