namespace Grellix.Domain;

/// <summary>A small grid beside a construction that grows units. Better crops are rarer.</summary>
public sealed class UnitFarmModel(Lifetime lifetime, UnitFarmDef def, UnitFarmData data) : Model<UnitFarmDef, UnitFarmData>(lifetime, def, data)
{
    public BoostCollection<UnitFarmParameter> Boosts { get; } = new(lifetime);

    public string Key => Def.key;

    /// <summary>From the most common to the rarest.</summary>
    public IReadOnlyList<UnitFarmCropModel> Crops { get; } = [.. def.units.Select((unit, i) => new UnitFarmCropModel(lifetime, unit, data, i == 0 ? 1 : 0))];

    public override void Initialize()
    {
        base.Initialize();
        Boosts.RegisterAdditiveValue(Lifetime, UnitFarmParameter.UnitCount, Def.baseUnitCount, BoostInfos.Initial);
        Boosts.RegisterAdditiveValue(Lifetime, UnitFarmParameter.SpawnTime, Def.baseSpawnTime, BoostInfos.Initial);
    }

    public BigDouble GetParameterValue(UnitFarmParameter parameter) => Boosts.GetValue(parameter);
}
