/*
 * Joins a biome's place with its adaptation and the hero modifiers that depend on it. Boosts
 * yields AdaptationPercent, which Initialize offers to formulas as a variable before it hands the
 * hero boosts and their context to HeroesModel.
 */
using System.Numerics;

namespace Grellix.Domain;

/// <summary>A round region to which the creature adapts. The better it has adapted, the more the biome's modifiers give its heroes.</summary>
public sealed class BiomModel : Model<BiomDef, BiomData>
{
    readonly HeroesModel heroes;
    readonly FormulaContext<BigDouble> currLvlCtx = new();

    public BiomModel(Lifetime lifetime, BiomDef def, BiomData data, HeroesModel heroes) : base(lifetime, def, data)
    {
        this.heroes = heroes;
        Boosts = new BoostCollection<BiomZoneParameter>(lifetime);
    }

    public BoostCollection<BiomZoneParameter> Boosts { get; }

    public string Key => Def.key;

    public Vector3 Position => new(Def.posX, 0, Def.posZ);

    public BigDouble AdaptationPercent => Boosts.GetValue(BiomZoneParameter.AdaptationPercent);

    /// <summary>
    /// 40 percent gives 0.4; nothing here limits it to 1.
    /// </summary>
    public float AdaptationRatio => AdaptationPercent.ToFloatUnsafe() / 100;

    public bool PlayerInZone => heroes.LocationPlayer.BiomKey == Key;

    public override void Initialize()
    {
        base.Initialize();
        // The name must match the one declared on BiomDef.heroBoosts.
        currLvlCtx.RegisterVariable($"{Key}_adapt", () => AdaptationPercent);
        heroes.RegisterBoosts(Lifetime, Def.heroBoosts, currLvlCtx, BoostInfos.Biom(Key));
    }
}
