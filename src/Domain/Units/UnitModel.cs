namespace Grellix.Domain;

/// <summary>One kind of creature or obstacle that roams the zones and can be caught.</summary>
public sealed class UnitModel(Lifetime lifetime, UnitDef def, UnitData data, AppSharedFormulaContext sharedContext) : Model<UnitDef, UnitData>(lifetime, def, data)
{
    public BoostCollection<UnitParameter> Boosts { get; } = new(lifetime);

    public string Key => Def.key;

    public BigDouble Health => Def.health * (Def.healthMultiplierExpression?.Calc(sharedContext) ?? 1);

    public override void Initialize()
    {
        base.Initialize();
        Boosts.RegisterAdditiveValue(Lifetime, UnitParameter.Damage, Def.damage, BoostInfos.Initial);
        Boosts.RegisterAdditiveValue(Lifetime, UnitParameter.Health, Health, BoostInfos.Initial);
        Boosts.RegisterAdditiveValue(Lifetime, UnitParameter.ActiveSpeed, Def.activeSpeed, BoostInfos.Initial);
        Boosts.RegisterAdditiveValue(Lifetime, UnitParameter.NormalSpeed, Def.normalSpeed, BoostInfos.Initial);
        Boosts.RegisterAdditiveValue(Lifetime, UnitParameter.CostMultiplier, 1, BoostInfos.Initial);
        Boosts.RegisterAdditiveValue(Lifetime, UnitParameter.MovementMultiplier, 1, BoostInfos.Initial);
    }

    public void RegisterBoost(
        Lifetime lifetime, UnitParameter parameter, BigDoubleBoostDef? boostDef, FormulaContext<BigDouble>? formulaContext, BoostInfo info,
        IReactive<bool>? stateEnabled = null) =>
        Boosts.RegisterBoost(lifetime, parameter, boostDef, formulaContext, info, stateEnabled);
}
