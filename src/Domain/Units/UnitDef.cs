namespace Grellix.Domain;

/// <summary>One kind of unit that roams the zones and is caught, fought or delivered: its look, stats, movement, attack, cost paid on delivery and rewards.</summary>
[DDEObject]
public sealed class UnitDef
{
    [DDE("key")] public string key;
    /// <summary>The biome that it belongs to.</summary>
    [DDE("biom_key", null), DDEExternalKey(typeof(BiomDef))] public string? biomKey;
    [DDE("template"), DDEAsset(ContentKind.WorldTemplate)] public string template;
    [DDE("additional_object_template", null), DDEAsset(ContentKind.WorldTemplate)] public string? additionalObjectTemplate;
    [DDE("health_bar_ui_template", null), DDEAsset(ContentKind.View)] public string? healthBarUiTemplate;
    /// <summary>What it throws.</summary>
    [DDE("projectile_template", null), DDEAsset(ContentKind.WorldTemplate)] public string? projectileTemplate;
    [DDE("scale_construction_level", null), DDEExternalKey(typeof(ConstructionDef))] public string? scaleConstructionLevel;
    /// <summary>What tentacles have to take away until it is caught: a strength of 10 takes 10 a second.</summary>
    [DDE("health")] public BigDouble health;
    /// <summary>Is broken before the health. Without it there is none.</summary>
    [DDE("armor", null)] public BigDouble? armor;
    /// <summary>Of one bite or shot.</summary>
    [DDE("damage", 0)] public BigDouble damage;
    [DDE("damage_formula", null)] public FormulaBigDouble? damageFormula;
    /// <summary>While a tentacle holds it, each of its hits makes the next one so much worse.</summary>
    [DDE("additional_damage_per_hit", 0)] public BigDouble additionalDamagePerHit;
    /// <summary>Experience for a catch.</summary>
    [DDE("exp")] public BigDouble exp;
    [DDE("exp_formula", null)] public FormulaBigDouble? expFormula;
    /// <summary>The room that it takes in the hold.</summary>
    [DDE("size")] public BigDouble size;
    /// <summary>Seconds after a bite in which it leaves the creature alone.</summary>
    [DDE("calm_time", 0f)] public float calmTimeSeconds;
    /// <summary>Seconds that a catch takes at least, however strong the creature is.</summary>
    [DDE("min_catch_time", 0f)] public float minCatchTimeSeconds;
    /// <summary>What it recovers in a second after it was let go, as a share of its health.</summary>
    [DDE("health_regen_speed", 1f)] public float healthRegenSpeed;
    /// <summary>Seconds after which it tears itself away. Without it, it never does.</summary>
    [DDE("max_catch_time", null)] public float? maxCatchTimeSeconds;
    /// <summary>What it costs the creature when it tears itself away, as a share of its health.</summary>
    [DDE("catch_break_damage_percent", null)] public BigDouble? catchBreakDamagePercent;
    /// <summary>A giant that has this now and then strikes all around, and takes such a share of all health from whoever isn't in the gap.</summary>
    [DDE("quake_share", null)] public BigDouble? quakeShare;
    /// <summary>For so long he warns of it.</summary>
    [DDE("quake_seconds", 1.7f)] public float quakeSeconds;
    /// <summary>Then no third stays safe, but a circle a few steps away.</summary>
    [DDE("quake_has_eye", false)] public bool quakeHasEye;
    /// <summary>On a planet this giant's blow is no circle: two lines cross where the creature stands.</summary>
    [DDE("strikes_crosswise", false)] public bool strikesCrosswise;
    /// <summary>So many of his first blows warn half as long again.</summary>
    [DDE("slow_blows", 0)] public int slowBlows;
    /// <summary>Tentacles take the highest first, even if others are nearer.</summary>
    [DDE("priority", 0)] public int priority;
    /// <summary>It is so rare that all tentacles that make it quicker leave others for it.</summary>
    [DDE("is_prize", false)] public bool isPrize;
    /// <summary>While nothing worries it, in steps a second.</summary>
    [DDE("normal_speed")] public float normalSpeed;
    /// <summary>How fast it reaches that speed.</summary>
    [DDE("normal_acceleration")] public float normalAcceleration;
    /// <summary>While it flees or attacks.</summary>
    [DDE("active_speed", 0f)] public float activeSpeed;
    /// <summary>How fast it reaches that speed.</summary>
    [DDE("active_acceleration", 0f)] public float activeAcceleration;
    /// <summary>While it chases somebody it gets faster by so much each second.</summary>
    [DDE("additional_speed_per_second", 0f)] public float additionalSpeedPerSecond;
    /// <summary>What a held one gains or loses of its speed, in steps a second.</summary>
    [DDE("additional_speed_per_second_formula", null), DDEFormula("catching_seconds", "attacking_seconds", "adapt", "player_adapt", IsShared = false)] public FormulaBigDouble? additionalSpeedPerSecondFormula;
    /// <summary>From how far it notices the creature.</summary>
    [DDE("detection_radius", 0f)] public float detectionRadius;
    [DDE("detection_radius_formula", null)] public FormulaBigDouble? detectionRadiusFormula;
    /// <summary>How large it is shown.</summary>
    [DDE("visual_scale", 1f)] public float visualScale;
    /// <summary>How much adaptation to its biome it asks for, 1 being all.</summary>
    [DDE("biom_adaptation", 1f)] public float biomAdaptation;
    /// <summary>What a step of a giant takes from a creature beside it.</summary>
    [DDE("step_damage", null)] public float? stepDamage;
    /// <summary>How near that is, for a creature of full size.</summary>
    [DDE("step_radius", null)] public float? stepRadius;
    /// <summary>Whether it strolls, flees or attacks.</summary>
    [DDE("behaviour")] public UnitBehaviourType unitBehaviourType;
    /// <summary>Whether it walks or flies.</summary>
    [DDE("type")] public UnitType type;
    /// <summary>Whether it must come near, or shoots.</summary>
    [DDE("attack", UnitAttackType.melee)] public UnitAttackType attackType;
    /// <summary>How high it flies.</summary>
    [DDE("y_offset", 20f)] public float yOffset;
    [DDE("affected_by_visibility_system", true)] public bool isAffectedByVisibilitySystem;
    /// <summary>What a catch pays, by currency.</summary>
    [DDE("cost", DDE.Empty), DDEExternalKey(typeof(CurrencyDef))] public Dictionary<string, BigDouble> cost;
    /// <summary>The same as formulas, worked out at each catch.</summary>
    [DDE("cost_dynamic", DDE.Empty), DDEExternalKey(typeof(CurrencyDef))] public Dictionary<string, FormulaBigDouble> costDynamic;
    /// <summary>What it pays isn't income that one can count on: it comes rarely, or its pay follows the income.</summary>
    [DDE("ignore_in_gps", false)] public bool ignoreInGps;
    /// <summary>It can be caught only while this quest runs.</summary>
    [DDE("hunt_only_on_quest", null), DDEExternalKey(typeof(QuestDef))] public string? huntOnlyOnQuest;
    /// <summary>What stands in its place once it is caught.</summary>
    [DDE("spawn_special_quest_unit_on_death", null), DDEAsset(ContentKind.WorldTemplate)] public string? spawnSpecialQuestUnitOnDeath;
    /// <summary>It lives in the snow. Nothing asks for it.</summary>
    [DDE("is_winter", false)] public bool isWinter;
    /// <summary>It stays in the world when the creature is far away.</summary>
    [DDE("keep_alive", false)] public bool keepAlive;
    [DDE("has_world_pointer", false)] public bool hasWorldPointer;
    [DDE("visible_in_stats", false)] public bool visibleInStats;
    [DDE("complexity_label", null)] public List<float>? complexityLabel;
    [DDE("has_catch_time_divider", false)] public bool hasCatchTimeDivider;
    [DDE("min_time_after_divider", 0f)] public float minTimeAfterDivider;
    [DDE("has_dynamic_cost", false)] public bool hasDynamicCost;
    [DDE("boost_tag", null)] public BoostTag? boostTag;
    /// <summary>Seconds that all of its kind live together. 0: for ever.</summary>
    [DDE("lifetime", 0f)] public float lifetime;
    /// <summary>Seconds in which it appears, and can't be caught yet.</summary>
    [DDE("spawning_time", 0f)] public float spawningTime;
    /// <summary>Tentacles don't slow it down.</summary>
    [DDE("slowdown_resist", false)] public bool slowdownResist;
    /// <summary>Where it looks at first, in degrees.</summary>
    [DDE("spawn_rotation_y", 0f)] public float spawnRotationY;
    [DDE("animation_speed", 1f)] public float animationSpeed;
    [DDE("max_animation_speed", null)] public float? maxAnimationSpeed;
    [DDE("random_rotation_y", false)] public bool randomRotationY;
    /// <summary>In steps a second.</summary>
    [DDE("projectile_speed", 0f)] public float projectileSpeed;
    /// <summary>How far it shoots.</summary>
    [DDE("range_distance", 0f)] public float rangeDistance;
    [DDE("range_distance_formula", null)] public FormulaBigDouble? rangeDistanceFormula;
    /// <summary>Shots a second.</summary>
    [DDE("range_fire_rate", 1f)] public float rangeFireRate;
    /// <summary>How near a shot must pass to hit.</summary>
    [DDE("projectile_size", 5f)] public float projectileSize;
    /// <summary>No armour helps against it.</summary>
    [DDE("ignore_damage_resist", false)] public bool ignoreDamageResist;
    /// <summary>How near it must come to bite, in place of 5 steps.</summary>
    [DDE("melee_distance_override", null)] public float? meleeDistance;
    [DDE("drop_condition", null)] public FormulaPredicate? dropCondition;
    [DDE("movement_multiplier", null)] public BigDoubleBoostDef? movementMultiplier;
    [DDE("reset_upgrade_category_on_death", null), DDEExternalKey(typeof(UpgradeDef), Column = "sub_category")] public string? resetUpgradeCategoryOnDeath;
    /// <summary>Until he knows them its blows shake nothing off him who keeps taking steps, however small.</summary>
    [DDE("spares_small_steps", false)] public bool sparesSmallSteps;
    /// <summary>The screen flashes when it hits.</summary>
    [DDE("has_damage_effect", false)] public bool hasDamageEffect;
    /// <summary>The camera follows each catch, and the player can't steer meanwhile. For units that come singly.</summary>
    [DDE("has_catching_camera", false)] public bool hasCatchingCamera;
    /// <summary>It shrinks as it loses health.</summary>
    [DDE("scale_by_health", false)] public bool scaleByHealth;
    [DDE("disable_death_effect", false)] public bool disableDeadEffect;
    [DDE("instant_cost", false)] public bool instantCost;
    /// <summary>A ring on the ground shows from how far it notices the creature.</summary>
    [DDE("visible_attack_zone", false)] public bool visibleAttackZone;
    /// <summary>It also flees around things, not only straight ahead.</summary>
    [DDE("allow_escape_path", false)] public bool allowEscapePath;
    /// <summary>It flees to open ground, where there is some, and so past trees and the shore.</summary>
    [DDE("enable_smart_navigation", false)] public bool enableSmartNavigation;
    /// <summary>Rewards for a catch beside its cost.</summary>
    [DDE("caught_drops", DDE.Empty)] public List<DropDef> caughtDrops;
    /// <summary>A video must be watched before it can be caught.</summary>
    [DDE("ad_block_behaviour", UnitAdBlockBehaviour.None)] public UnitAdBlockBehaviour adBlockBehaviour;
    /// <summary>An arrow of its own that leads to it.</summary>
    [DDE("special_pointer_template", null), DDEAsset(ContentKind.WorldTemplate)] public string? specialPointerTemplate;
    [DDE("special_pointer_condition", null)] public FormulaPredicate? specialPointerCondition;
    /// <summary>How large it is for the view that shows it, along each axis: "x;y;z". From larger ones the view stays farther away.</summary>
    [DDE("focus_scale", null)] public string? focusScale;
    [DDE("unit_notifiers_scale_factor", 1f)] public float scaleFactor;
    [DDE("is_obstacle", false)] public bool isObstacle;
    /// <summary>Whoever fights it gets advice, whoever loses is led back to it, and whoever wins is celebrated and sees his prize.</summary>
    [DDE("is_boss", false)] public bool isBoss;
    /// <summary>A giant of a planet: he comes from afar, and stays when others are swept away.</summary>
    [DDE("is_minigame_boss", false)] public bool isMinigameBoss;
    [DDE("obstacle_avoid_radius", null)] public float? obstacleAvoidRadius;
    [DDE("health_multiplier_expression", null)] public FormulaBigDouble? healthMultiplierExpression;
    /// <summary>What one of the Coins in its price is worth. So it can pay by what the player earns.</summary>
    [DDE("currency_money_expression", null)] public FormulaBigDouble? currencyMoneyExpression;
    /// <summary>A picture that hovers over it.</summary>
    [DDE("currency_icon", null), DDEAsset(ContentKind.Picture)] public string? currencyIcon;
    [DDE("currency_icon_condition", null)] public FormulaPredicate? currencyIconCondition;
    /// <summary>What one hears when it hits.</summary>
    [DDE("attack_sound_key", null), DDEExternalKey(typeof(SoundEffectDef))] public string? attackSoundKey;
    [DDE("has_attack_vibration", false)] public bool hasAttackVibration;
    /// <summary>It cowers when the creature comes, in place of fleeing at once.</summary>
    [DDE("is_scared", null)] public bool? isScared;
    /// <summary>For how many seconds.</summary>
    [DDE("scared_duration", 0f)] public float scaredDuration;
}

public enum UnitBehaviourType
{
    none = 0,
    normal = 1,
    escaper = 2,
    attacker = 3,
}

public enum UnitType
{
    none = 0,
    ground = 1,
    flying = 2,
}

public enum UnitAttackType
{
    melee = 0,
    range = 1,
}

public enum UnitAdBlockBehaviour
{
    None = 0,
    OpenBarrel = 1,
}

/// <summary>A health multiplier is worked out once, when hardly anything else is known.</summary>
sealed class HealthMultipliersRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        var known = SharedFormulaNames.OfStart(tables).ToHashSet();
        foreach (var def in tables.Def.Units.Items)
            foreach (var name in NamesIn(def.healthMultiplierExpression))
                if (!known.Contains(name))
                    tables.Report(def, "health_multiplier_expression", $"{def.key}: '{name}' isn't known yet when the multiplier is worked out");
    }

    // What can't be parsed is reported by another rule.
    static IEnumerable<string> NamesIn(FormulaBigDouble? formula)
    {
        try
        {
            return formula?.Names.ToList() ?? [];
        }
        catch (ExpressionException)
        {
            return [];
        }
    }
}
