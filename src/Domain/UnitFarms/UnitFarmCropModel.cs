namespace Grellix.Domain;

/// <summary>One kind of unit that a farm grows.</summary>
public sealed class UnitFarmCropModel
{
    readonly UnitFarmData farm;

    public UnitFarmCropModel(Lifetime lifetime, string unitKey, UnitFarmData farm, BigDouble initialProbability)
    {
        this.farm = farm;
        UnitKey = unitKey;
        Boosts = new BoostCollection<UnitFarmCropParameter>(lifetime, _ => BoostOutputType.Percent);
        Boosts.RegisterAdditiveValue(lifetime, UnitFarmCropParameter.SpawnProbability, initialProbability, BoostInfos.Initial);
    }

    public string UnitKey { get; }

    public BoostCollection<UnitFarmCropParameter> Boosts { get; }

    /// <summary>The chance to grow this and not the crop before it.</summary>
    public BigDouble Probability => Boosts.GetValue(UnitFarmCropParameter.SpawnProbability);

    /// <summary>A farm that is older than the crop has no count for it.</summary>
    public int UnitCount => farm.CropUnitsCount.TryGetValue(UnitKey, out var count) ? count : 0;
}
