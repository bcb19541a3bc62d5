namespace Grellix.Domain;

/// <summary>An area that spawns units of one kind and replaces those that were caught.</summary>
public sealed class UnitZoneModel(Lifetime lifetime, UnitZoneDef def, UnitZoneData data) : Model<UnitZoneDef, UnitZoneData>(lifetime, def, data)
{
    public BoostCollection<UnitZoneParameter> Boosts { get; } = new(lifetime, UnitZoneParameterExtensions.GetBoostOutputType);

    /// <summary>In the world, while it is there.</summary>
    public Entity Entity { get; set; }

    public string Key => Def.key;

    public int MaxUnitCount => Boosts.GetValue(UnitZoneParameter.UnitCount).RoundToIntUnsafe();

    public override void Initialize()
    {
        base.Initialize();
        Boosts.RegisterAdditiveValue(Lifetime, UnitZoneParameter.UnitCount, Def.unitCount, BoostInfos.Initial);
        Boosts.RegisterAdditiveValue(Lifetime, UnitZoneParameter.SpawnTime, Def.spawnTimeSeconds, BoostInfos.Initial);
    }

    public void RegisterBoost(
        Lifetime lifetime, UnitZoneParameter parameter, BigDoubleBoostDef? boostDef, FormulaContext<BigDouble>? formulaContext, BoostInfo info,
        IReactive<bool>? stateEnabled = null) =>
        Boosts.RegisterBoost(lifetime, parameter, boostDef, formulaContext, info, stateEnabled);
}
