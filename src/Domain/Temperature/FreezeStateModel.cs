/*
 * Turns the cold damage of a freeze state into a ratio, a freeze level and debuffs on heroes.
 * Other code writes the damage, the temperature and the current cold through the properties; this
 * class doesn't advance them over time. FreezeRatio divides the damage by the boosted capacity,
 * GetFreezeLevel looks the ratio up in the level table, and the hero debuffs get it as "freeze".
 * Initialize has to run before the ratio is of use, since it registers the base capacity.
 */
namespace Grellix.Domain;

/// <summary>How cold heroes are. The more cold damage they took for their capacity, the stronger the debuffs on them.</summary>
public sealed class FreezeStateModel : Model<FreezeStateDef, FreezeStateData>
{
    readonly HeroesModel heroes;
    readonly List<FreezeLevelDef> levels;
    readonly FormulaContext<BigDouble> currLvlCtx = new();
    /// <summary>
    /// Kept in memory only: they begin at zero with each new model and change only through their
    /// setters.
    /// </summary>
    readonly Atom<BigDouble> coldDps, campfireEffect, coldness;
    readonly Computed<FreezeLevelDef> currentFreezeLevel;

    public FreezeStateModel(Lifetime lifetime, FreezeStateDef def, FreezeStateData data, HeroesModel heroes, LookupCollection<FreezeLevelDef> levels)
        : base(lifetime, def, data)
    {
        this.heroes = heroes;
        this.levels = levels.Items;
        Boosts = new BoostCollection<FreezeStateParameter>(lifetime);
        coldDps = new Atom<BigDouble>(lifetime, BigDouble.Zero);
        campfireEffect = new Atom<BigDouble>(lifetime, BigDouble.Zero);
        coldness = new Atom<BigDouble>(lifetime, BigDouble.Zero);
        currentFreezeLevel = new Computed<FreezeLevelDef>(lifetime, GetFreezeLevel);
    }

    public BoostCollection<FreezeStateParameter> Boosts { get; }
    public string Key => Def.key;
    /// <summary>
    /// Also scales BearableTemperature: with 10 here and a regen of 3 that is -10 * log2(1 + 3) =
    /// -20 degrees.
    /// </summary>
    public float OutsideWinterTemperature => Def.outsideWinterTemperature;
    public float MinPositiveTemperature => Def.minPositiveTemperature;
    public float TotalMinTemperature => Def.totalMinTemperature;
    public BigDouble TemperatureCapacity => GetParameterValue(FreezeStateParameter.TemperatureCapacity);
    public BigDouble TemperatureRegen => GetParameterValue(FreezeStateParameter.TemperatureRegen);
    public float Temperature { get => Data.Temperature.Value; set => Data.Temperature.Value = value; }
    public BigDouble ColdDamageAmount { get => Data.ColdDamageAmount.Value; set => Data.ColdDamageAmount.Value = value; }
    public GameTime LastUpdateTime { get => Data.LastUpdateDate.Value; set => Data.LastUpdateDate.Value = value; }

    /// <summary>Cold damage that the hero takes a second, as is now. Not saved, nor are the next two.</summary>
    public BigDouble ColdDps { get => coldDps.Value; set => coldDps.Value = value; }

    /// <summary>How much campfires warm now.</summary>
    public BigDouble CampfireEffect { get => campfireEffect.Value; set => campfireEffect.Value = value; }

    public BigDouble Coldness { get => coldness.Value; set => coldness.Value = value; }
    /// <summary>
    /// A damage of 30 with a capacity of 120 gives 0.25. A boost to the capacity lowers the ratio
    /// though the damage stays the same.
    /// </summary>
    public BigDouble FreezeRatio => ColdDamageAmount / TemperatureCapacity;
    public FreezeLevelDef CurrentFreezeLevel => currentFreezeLevel.Value;

    /// <summary>It freezes, or hasn't thawed yet.</summary>
    public bool IsCold => ColdDamageAmount > BigDouble.Zero || ColdDps > BigDouble.Zero;

    public override void Initialize()
    {
        // Both base values come before the hero debuffs below, whose "freeze" variable divides by
        // the capacity.
        Boosts.RegisterAdditiveValue(Lifetime, FreezeStateParameter.TemperatureCapacity, Def.baseTemperatureCapacity, BoostInfos.Initial);
        Boosts.RegisterAdditiveValue(Lifetime, FreezeStateParameter.TemperatureRegen, Def.baseTemperatureRegen, BoostInfos.Initial);
        base.Initialize();
        currLvlCtx.RegisterVariable("freeze", () => FreezeRatio);
        heroes.RegisterBoosts(Lifetime, Def.heroDebuffs, currLvlCtx, BoostInfos.Freeze(Key));
    }

    /// <summary>The lowest temperature at which it doesn't freeze.</summary>
    public float BearableTemperature => -OutsideWinterTemperature * MathF.Log2(1 + TemperatureRegen.ToFloatUnsafe());

    /// <summary>A ratio outside all levels counts as the last one.</summary>
    public FreezeLevelDef GetFreezeLevel()
    {
        var ratio = FreezeRatio;
        // The start belongs to a level, the end doesn't: with ranges 0 to 0.5 and 0.5 to 1, a
        // ratio of 0.5 is in the second. Where ranges overlap, the earlier row wins.
        foreach (var level in levels)
            if (level.startRange <= ratio && level.endRange > ratio)
                return level;
        // Reached, for example, by a ratio of 1.2 when the ranges end at 1, so the worst level has
        // to be the last row. An empty table would throw here; FreezeLevelsRule reports one.
        return levels[^1];
    }

    public BigDouble GetParameterValue(FreezeStateParameter parameter) => Boosts.GetValue(parameter);
}
