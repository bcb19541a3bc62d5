namespace Grellix.Domain;

/// <summary>All skins.</summary>
public sealed class HeroSkinsModel : KeyedSingleInstanceModel<HeroSkinDef, HeroSkinData, HeroSkinModel>
{
    readonly LookupCollection<HeroSkinDef> defs;
    readonly AppSharedFormulaContext formulas;

    public HeroSkinsModel(
        Lifetime lifetime, Func<HeroSkinDef, HeroSkinData, HeroSkinModel> factory, LookupCollection<HeroSkinDef> defs, GameData gameData, AppSharedFormulaContext formulas)
        : base(lifetime, factory, defs, gameData.HeroSkinsRepo.AllSkins)
    {
        this.defs = defs;
        this.formulas = formulas;
    }

    public new IReadOnlyList<HeroSkinModel> Values => base.Values;

    /// <summary>What the creature that is steered has put on. None: it shows its own colours.</summary>
    public string? Costume
    {
        get
        {
            foreach (var skin in base.Values)
                if (skin is { Type: HeroSkinType.PlayerBody, Def.isDefault: false, IsUnlocked: true, IsSelected: true }) return skin.Key;
            return null;
        }
    }

    public string DefaultPlayerBodySkinKey => FindDefaultSkin(HeroSkinType.PlayerBody);

    public override void Initialize()
    {
        formulas.RegisterVariable("Owns_Any_Purchasable_Skin", () => TryFind(static skin => skin.Purchasable && skin.IsUnlocked, out _) ? 1 : 0);
        base.Initialize();
    }

    /// <summary>Empty when there is no skin of this type.</summary>
    public string FindDefaultSkin(HeroSkinType type) =>
        (defs.Items.Find(def => def.type == type && def.isDefault) ?? defs.Items.Find(def => def.type == type))?.key ?? "";

    /// <summary>What a hero wears when the skin that was saved for it is gone: the default, which thereby belongs to the player. Nothing if there is none.</summary>
    public string? ReplaceMissing(string? skinKey, HeroSkinType type)
    {
        if (TryGet(skinKey, out _)) return skinKey;
        if (!string.IsNullOrEmpty(skinKey)) Log.Error($"Skin '{skinKey}' not found, its default is worn instead");
        if (!TryGet(FindDefaultSkin(type), out var skin)) return null;
        skin.Data.IsUnlocked.Value = true;
        return skin.Key;
    }
}
