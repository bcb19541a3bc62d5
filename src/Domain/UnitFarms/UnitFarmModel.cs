/*
 * Joins a farm's table row, its record and its boosts into the values by which the farm commands
 * decide. Initialize feeds the base count and base time into Boosts, from which MaxUnitCount and
 * SpawnTimeSeconds are read. CanRespawn tells whether elapsed time may add waiting units,
 * CheckShouldSpawnUnit whether a waiting one may enter the world. The crops read their counts from
 * the farm's own record, and UnitCount sums them.
 */
using System.Numerics;

namespace Grellix.Domain;

/// <summary>A small grid beside a construction that grows units. Better crops are rarer.</summary>
public sealed class UnitFarmModel : Model<UnitFarmDef, UnitFarmData>
{
    readonly CurrenciesModel currencies;
    readonly Computed<bool> isCooldownActive;

    public UnitFarmModel(Lifetime lifetime, UnitFarmDef def, UnitFarmData data, ITimeService time, CurrenciesModel currencies) : base(lifetime, def, data)
    {
        this.currencies = currencies;
        Boosts = new BoostCollection<UnitFarmParameter>(lifetime);
        // The first unit in the table starts with a chance of 1 and the others with 0, so only the
        // first grows until boosts raise the rest. The table order is therefore the order of
        // rarity.
        Crops = [.. def.units.Select((unit, i) => new UnitFarmCropModel(lifetime, unit, data, i == 0 ? 1 : 0))];
        isCooldownActive = new Computed<bool>(lifetime, () => time.SecondsLeft(LastSpawnTime, SpawnTimeSeconds) > 0);
    }

    public BoostCollection<UnitFarmParameter> Boosts { get; }

    /// <summary>From the most common to the rarest.</summary>
    public IReadOnlyList<UnitFarmCropModel> Crops { get; }

    public string Key => Def.key;
    public string? ConstructionKey => Def.constructionKey;
    public string? TargetCurrencyKey => Def.targetCurrencyKey;
    public int SizeX => Def.sizeX;
    public int SizeZ => Def.sizeZ;
    public Vector3 Pos => new(Def.posX, 0, Def.posZ);
    public Vector3 SpawnBox => new(Def.spawnRadius, 0, Def.spawnRadius);

    /// <summary>Growing in the world.</summary>
    public int UnitCount
    {
        get
        {
            var count = 0;
            for (var i = 0; i < Crops.Count; i++) count += Crops[i].UnitCount;
            return count;
        }
    }

    /// <summary>Waiting to be put into the world.</summary>
    public int RespawnUnitCount { get => Data.RespawnUnitCount.Value; set => Data.RespawnUnitCount.Value = value; }

    public int MaxUnitCount => Boosts.GetValue(UnitFarmParameter.UnitCount).RoundToIntUnsafe();
    /// <summary>
    /// At least one second, so a base time of 0 or a strong boost can't bring the interval down to
    /// nothing.
    /// </summary>
    public float SpawnTimeSeconds => Math.Max(Boosts.GetValue(UnitFarmParameter.SpawnTime).ToFloatUnsafe(), 1);
    public GameTime LastSpawnTime => Data.LastSpawnTime.Value;
    public GameTime NextSpawnDate => LastSpawnTime.AddSeconds(SpawnTimeSeconds);
    public bool IsCooldownActive => isCooldownActive.Value;
    /// <summary>
    /// Waiting units take up places too: with a maximum of 5, 3 growing and 2 waiting, no more are
    /// added.
    /// </summary>
    public bool CanRespawn => !IsCooldownActive && UnitCount + RespawnUnitCount < MaxUnitCount;

    public Dictionary<string, BigDouble>? UnlockPrice => Def.unlockPrice;
    /// <summary>
    /// A farm without a price is open from the start, whatever its record says.
    /// </summary>
    public bool IsUnlocked => UnlockPrice is null || Data.IsUnlocked.Value;

    public bool CanUnlock => UnlockPrice is null || currencies.CanPay(UnlockPrice);

    public override void Initialize()
    {
        base.Initialize();
        // The base values enter as additive boosts, so the maximum and the spawn time lack them
        // until this has run.
        Boosts.RegisterAdditiveValue(Lifetime, UnitFarmParameter.UnitCount, Def.baseUnitCount, BoostInfos.Initial);
        Boosts.RegisterAdditiveValue(Lifetime, UnitFarmParameter.SpawnTime, Def.baseSpawnTime, BoostInfos.Initial);
    }

    /// <summary>
    /// Only growing units count against the maximum here, as a spawn uses up a waiting one. The
    /// cooldown plays no part: it holds back new waiting units, not those already there.
    /// </summary>
    public bool CheckShouldSpawnUnit() => UnitCount < MaxUnitCount && RespawnUnitCount > 0;

    /// <summary>Where the cell with this number lies.</summary>
    public Vector3 IndexToPosition(int i) => Pos + Def.spawnRadius * new Vector3(i % SizeX, 0, i / SizeX);

    public BigDouble GetParameterValue(UnitFarmParameter parameter) => Boosts.GetValue(parameter);
}
