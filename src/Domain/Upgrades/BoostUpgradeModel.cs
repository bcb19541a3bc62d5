/*
 * Connects an upgrade with everything it strengthens. Initialize takes the formula contexts for
 * the current and the next level from the matching UpgradeModel, adds variables for catches and
 * biom adaptation, then hands the current context to each target model along with the definition's
 * boosts. The targets keep formulas rather than finished numbers, so the contexts are what ties a
 * boost to the level. The collection and module below create one such model per upgrade
 * definition.
 */
namespace Grellix.Domain;

/// <summary>Lets one upgrade strengthen its targets. What it registers follows the level of the upgrade by itself.</summary>
public sealed class BoostUpgradeModel(
    Lifetime lifetime, UpgradeDef def, UpgradeData data, UpgradesModel upgrades, BoostAims aims, ReactorProbabilitiesModel probabilities, BotsModel bots, UnitsModel units,
    FreezeStatesModel freezeStates, UnitFarmsModel farms, BiomsModel bioms, BlastersModel blasters, ArtefactPlansModel artefactPlans)
    : Model<UpgradeDef, UpgradeData>(lifetime, def, data)
{
    public UpgradeModel Upgrade => upgrades.Get(Key);
    public string Key => Def.key;
    public string? MineKey => Def.mineKey;
    public string? MineCurrency => Def.mineCurrency;
    public bool HasBiom => Def.biomKey is not null;
    /// <summary>
    /// Counts catches of the levelling unit, or is 0 when the definition names none.
    /// </summary>
    public int UnitLevel => string.IsNullOrEmpty(Def.levelingUnitKey) ? 0 : units.Get(Def.levelingUnitKey).CaughtCount;
    BigDouble BiomAdaptation => bioms.TryGet(Def.biomKey, out var biom) ? biom.AdaptationPercent : BigDouble.Zero;
    public BoostInfo BoostItemInfo => BoostInfos.Upgrade(Key, Def);

    public override void Initialize()
    {
        base.Initialize();
        var context = Upgrade.CurrLvlCtx;
        var next = Upgrade.NextLvlCtx;
        var info = BoostItemInfo;

        // Registered as functions, so a formula reads the catch count when it is calculated, not
        // the count at start-up.
        context.RegisterVariable("unit_level", () => UnitLevel);
        // The next level is previewed as one more catch: after 4 catches the current context gives
        // 4 and this one 5.
        next.RegisterVariable("unit_level", () => UnitLevel + 1);
        if (HasBiom)
        {
            context.RegisterVariable($"{Def.biomKey}_adapt", () => BiomAdaptation);
            // Adaptation is the same in both contexts, so it adds no difference of its own between
            // the levels.
            next.RegisterVariable($"{Def.biomKey}_adapt", () => BiomAdaptation);
        }

        // The variables above are registered first because formulas passed on from here may name
        // them. Only the current context is handed over; the next one must not feed real boosts.
        aims.Register(Lifetime, Def, context, info);
        freezeStates.RegisterBoosts(Lifetime, Def.freezeKey, Def.freezeStateUpgrade, context, info);
        probabilities.RegisterBoosts(Lifetime, Def.probabilityKey, Def.probabilityUpgrade, context, info);
        bots.RegisterBoosts(Lifetime, Def.botUpgrades, context, info);
        farms.RegisterBoosts(Lifetime, Def.unitFarmKey, Def.unitFarmUpgrade, context, info);
        // A crop boost concerns one unit on a farm, so it is skipped when no unit is named.
        if (Def.unitKey is not null) farms.RegisterCropBoosts(Lifetime, Def.unitFarmKey, Def.unitKey, Def.unitFarmCropUpgrade, context, info);
        blasters.RegisterBoosts(Lifetime, Def.blasterKey, Def.blasterUpgrade, context, info);
        artefactPlans.RegisterBoostsForAll(Lifetime, Def.artefactPlanUpgrades, context, info);
    }
}

/// <summary>The same upgrades as <see cref="UpgradesModel"/>, as sources of modifiers.</summary>
public sealed class BoostUpgradesModel(Lifetime lifetime, Func<UpgradeDef, UpgradeData, BoostUpgradeModel> factory, LookupCollection<UpgradeDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<UpgradeDef, UpgradeData, BoostUpgradeModel>(lifetime, factory, defs, gameData.Upgrades.Lookup);

public sealed class BoostUpgradesModule : KeyedModelModule<UpgradeDef, UpgradeData, BoostUpgradeModel, BoostUpgradesModel>;
