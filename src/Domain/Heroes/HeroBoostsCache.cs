/*
 * Offers filtered views of a hero's boosts, made once when the object is built and then handed out
 * again on each read. They draw on the one collection passed in: two helpers pick a parameter's
 * boost and apply either the filter that leaves out freezing or the one that leaves out biomes
 * too.
 */
namespace Grellix.Domain;

/// <summary>What a hero could do if it weren't cold, and if it were in no biome either. Its income is estimated from these.</summary>
public sealed class HeroBoostsCache(Lifetime lifetime, BoostCollection<HeroParameter> boosts)
{
    public Lifetime Lifetime { get; } = lifetime;

    /// <summary>
    /// The radius has no counterpart without biomes, unlike the other parameters here.
    /// </summary>
    public BoostValue CatchingRadiusNoFreezeCache { get; } = NoFreeze(boosts, HeroParameter.CatchingRadius);

    public BoostValue CatchingSpeedNoFreeze { get; } = NoFreeze(boosts, HeroParameter.CatchingSpeed);

    public BoostValue CatchingSpeedNoFreezeAndBiom { get; } = NoFreezeAndBiom(boosts, HeroParameter.CatchingSpeed);

    public BoostValue MoveSpeedNoFreeze { get; } = NoFreeze(boosts, HeroParameter.MoveSpeed);

    public BoostValue MoveSpeedNoFreezeAndBiom { get; } = NoFreezeAndBiom(boosts, HeroParameter.MoveSpeed);

    public BoostValue RodsCountNoFreeze { get; } = NoFreeze(boosts, HeroParameter.RodsCount);

    public BoostValue RodsCountNoFreezeAndBiom { get; } = NoFreezeAndBiom(boosts, HeroParameter.RodsCount);

    public BoostValue RodsGroupNoFreeze { get; } = NoFreeze(boosts, HeroParameter.RodsGroup);

    public BoostValue RodsGroupNoFreezeAndBiom { get; } = NoFreezeAndBiom(boosts, HeroParameter.RodsGroup);

    /// <summary>
    /// Reads the parameter CargoCapacity, despite the different name.
    /// </summary>
    public BoostValue CargoSizeNoFreeze { get; } = NoFreeze(boosts, HeroParameter.CargoCapacity);

    public BoostValue CargoSizeNoFreezeAndBiom { get; } = NoFreezeAndBiom(boosts, HeroParameter.CargoCapacity);

    /// <summary>
    /// The filter belongs to the value it creates, so the hero's ordinary boost can still be read
    /// with freezing included.
    /// </summary>
    static BoostValue NoFreeze(BoostCollection<HeroParameter> boosts, HeroParameter parameter) =>
        boosts.Get(parameter).CreateFilteredValue(BoostInfos.WithoutFreezeFilter);

    static BoostValue NoFreezeAndBiom(BoostCollection<HeroParameter> boosts, HeroParameter parameter) =>
        boosts.Get(parameter).CreateFilteredValue(BoostInfos.WithoutFreezeAndBiomFilter);
}
