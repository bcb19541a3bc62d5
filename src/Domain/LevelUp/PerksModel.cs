/*
 * Wraps each row of the perk table in a read-only PerkModel and finds it by its key. PerksModel
 * builds all wrappers once, in its constructor, and serves both listing and look-up from them.
 * LevelUpPerksModule puts it into the container together with the selection model.
 */
using System.Diagnostics.CodeAnalysis;

namespace Grellix.Domain;

/// <summary>A perk as the screens read it.</summary>
public sealed class PerkModel(PerkDef def)
{
    public PerkDef Def { get; } = def;

    public string Key => Def.key;
    public string Rarity => LevelUpPerkRarityNames.Normalize(Def.rarity);
    public string? PerkType => Def.perkType;
    public string? PerkDescription => Def.perkDescription;
    public string? LocalizeDescriptionKey => Def.localizeDescriptionKey;
    public string? LocalizeTitleKey => Def.localizeTitleKey;
    public string? UpgradeImageKey => Def.upgradeImageKey;
    public int Weight => Def.weight;
}

/// <summary>All perks, in the order of their table.</summary>
public sealed class PerksModel(Lifetime lifetime, LookupCollection<PerkDef> defs) : Model(lifetime)
{
    /// <summary>
    /// Ordered, so that Values keeps the order of the table; a key that comes twice would throw
    /// here.
    /// </summary>
    readonly OrderedDictionary<string, PerkModel> perks = new(defs.Select(static def => KeyValuePair.Create(def.Key, new PerkModel(def.Value))));

    public IReadOnlyCollection<PerkModel> Values => perks.Values;

    public bool TryGet(string key, [NotNullWhen(true)] out PerkModel? perk) => perks.TryGetValue(key, out perk);
}

public sealed class LevelUpPerksModule : ScriptableModule
{
    public override void Setup(ModuleSetup module)
    {
        module.Provides<PerksModel>();
        module.Provides<LevelUpPerkSelectionModel>();
    }

    public override async Task Install(Resolver resolver)
    {
        await resolver.Register<PerksModel>().ToAsync<PerksModel>();
        // The selection model walks the perks in its constructor, so they are registered first.
        await resolver.Register<LevelUpPerkSelectionModel>().ToAsync<LevelUpPerkSelectionModel>();
    }
}
