/*
 * Turns saved artefact records into models whose power feeds their modifiers. Initialize builds
 * the power from forge power, base power and rarity, then registers each known modifier together
 * with a check of whether the artefact is worn. ArtefactsModel holds these models, filters out the
 * deleted ones, and reads from the equipped flags which one is worn and whether another waits for
 * a choice. The flags live in the saved data, where the select command changes them.
 */
namespace Grellix.Domain;

/// <summary>One crafted artefact. While it is worn, its modifiers strengthen their targets.</summary>
public sealed class ArtefactModel(
    Lifetime lifetime, ArtefactDef def, ArtefactData data, AppSharedFormulaContext formulas, BoostAims aims,
    LookupCollection<ModifierDef> modifiers) : Model<ArtefactDef, ArtefactData>(lifetime, def, data)
{
    readonly BoostCollection<ArtefactParameter> boosts = new(lifetime);
    readonly List<DetailBoostItem> boostDetails = [];

    public string Key => Def.key;
    public string Guid => Data.Guid;
    public int Rarity => Data.Rarity.Value;
    public BigDouble RarityValue => Data.Rarity.Value;
    public BigDouble ForgePower => Data.ForgePower.Value;
    public BigDouble AdditionalModifierMultiplier => Data.AdditionalModifierMultiplier.Value;
    public bool IsEquipped => Data.IsEquipped.Value;

    /// <summary>Thrown away. It has no power and no modifiers any more.</summary>
    public bool IsDeleted => Data.IsDeleted.Value;

    public BigDouble ModifiersCount => Data.Modifiers.Count;

    /// <summary>
    /// Saved keys without a definition are skipped, so this can yield fewer than ModifiersCount,
    /// which counts the saved keys.
    /// </summary>
    public IEnumerable<ModifierDef> Modifiers
    {
        get
        {
            foreach (var key in Data.Modifiers.AsList())
                if (modifiers.TryGet(key, out var modifier))
                    yield return modifier;
        }
    }

    /// <summary>Its main modifier gives it its name.</summary>
    public string ArtefactNameKey => Data.Modifiers.AsList() is [var main, ..] ? main : "";

    /// <summary>
    /// Forge power plus base power, times the rarity factor: 500 and 100 with a factor of 1.5 give
    /// 900. For an artefact that was deleted at Initialize, nothing was registered here.
    /// </summary>
    public BigDouble Power => boosts.GetValue(ArtefactParameter.ArtefactPower);

    public BoostInfo BoostInfo => BoostInfos.Artefact(Key, null);

    /// <summary>What its modifiers give, as it was when the artefact came.</summary>
    public IReadOnlyList<DetailBoostItem> BoostDetails => boostDetails;

    public override void Initialize()
    {
        base.Initialize();
        if (IsDeleted) return; // there may be thousands of them

        // The main modifier works at full strength, so its "k" is 1.
        var main = CreateContext(static () => 1);
        boosts.RegisterAdditiveValue(Lifetime, ArtefactParameter.ArtefactPower, ForgePower, BoostInfos.Initial);
        boosts.RegisterAdditiveValue(Lifetime, ArtefactParameter.ArtefactPower, Def.basePower, BoostInfos.Initial);
        // The rarity formula may use "k" and "r" but not "n": in this context "n" is Power, which
        // this factor is itself a part of, so the calculation would run in a circle.
        boosts.RegisterBoost(Lifetime, ArtefactParameter.ArtefactPower, BoostType.Multiplicative, () => Def.rarityMultiplier.Calc(main), BoostInfos.Initial);

        var context = main;
        foreach (var modifier in Modifiers)
        {
            // The worn state is passed as a function and not as a value, because the artefact is
            // registered before the player has chosen it.
            aims.Register(Lifetime, modifier, context, modifier.boostTargetTags is { } tags ? BoostInfos.Artefact(Key, tags) : BoostInfo, () => IsEquipped);
            AddBoostDetails(modifier, context);
            // Switches once, after the first modifier that was found. With a multiplier of 0.25
            // the first gets a "k" of 1 and each later one 0.25.
            if (context == main) context = CreateContext(() => AdditionalModifierMultiplier);
        }
    }

    /// <summary>
    /// The variables are functions, so a formula reads power, share and rarity at the time it is
    /// calculated.
    /// </summary>
    FormulaContext<BigDouble> CreateContext(Func<BigDouble> share)
    {
        var context = new FormulaContext<BigDouble>(formulas);
        context.RegisterVariable("n", () => Power);
        context.RegisterVariable("k", share);
        context.RegisterVariable("r", () => RarityValue);
        return context;
    }

    /// <summary>
    /// Calculates the values at once and stores them, so it has to run after the power parts are
    /// registered. Otherwise "n" would lack them.
    /// </summary>
    void AddBoostDetails(ModifierDef modifier, FormulaContext<BigDouble> context)
    {
        Add(modifier.heroUpgrade);
        Add(modifier.mineUpgrade);
        Add(modifier.unitUpgrade);

        void Add<TParameter>(BoostsBaseDef<TParameter>? group)
        {
            // A modifier needn't have boosts for each kind of target. A missing group counts as an
            // empty list.
            foreach (var (boost, parameter) in group?.GetAllBoostsValid() ?? [])
            {
                var value = boost!.Formula!.Calc(context);
                boostDetails.Add(new DetailBoostItem(modifier.key, $"{parameter}", boost.BoostType, value, value, BoostInfo));
            }
        }
    }
}

public enum ArtefactParameter
{
    ArtefactPower = 0,
}

/// <summary>All artefacts that were ever crafted. One is worn, and a new one waits beside it until the player has chosen.</summary>
public sealed class ArtefactsModel : KeyedMultiInstanceModel<ArtefactDef, ArtefactData, ArtefactModel>
{
    /// <summary>
    /// Deleted records stay in the base collection, so the living ones are kept as a computed list,
    /// on which the worn and new lookups below rely.
    /// </summary>
    readonly Computed<List<ArtefactModel>> available;

    public ArtefactsModel(Lifetime lifetime, Func<ArtefactDef, ArtefactData, ArtefactModel> factory, LookupCollection<ArtefactDef> defs, GameData gameData)
        : base(lifetime, factory, defs, gameData.Artefacts.Lookup, static record => record.ArtefactKey.Value ?? "") =>
        available = new Computed<List<ArtefactModel>>(lifetime, () => base.Values.FindAll(static artefact => !artefact.IsDeleted));

    public new IReadOnlyList<ArtefactModel> Values => base.Values;

    /// <summary>Those that weren't thrown away.</summary>
    public List<ArtefactModel> AvailableArtefacts => available.Value;

    /// <summary>
    /// Null before the first choice. The select command leaves one artefact equipped, so the first
    /// match is the worn one.
    /// </summary>
    public ArtefactModel? CurrentArtefact => AvailableArtefacts.Find(static artefact => artefact.IsEquipped);

    public bool HasArtefact => CurrentArtefact is not null;

    /// <summary>The player has to choose.</summary>
    public bool HasNewArtefact => AvailableArtefacts.Exists(static artefact => !artefact.IsEquipped);
}
