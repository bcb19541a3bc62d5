namespace Grellix.Domain;

/// <summary>One hero: the player's creature or a bot, with its base stats.</summary>
[DDEObject]
public sealed class HeroDef
{
    [DDE("key")] public string key;
    [DDE("location", "Main"), DDEExternalKey(typeof(LocationDef))] public string location;
    [DDE("fixed_pos_y", null)] public float? fixedPosY;
    /// <summary>How large the creature looks at its beginning.</summary>
    [DDE("visual_scale", 1f)] public float visualScale;
    /// <summary>How cold hurts it. Without it, not at all.</summary>
    [DDE("freeze_key", null), DDEExternalKey(typeof(FreezeStateDef))] public string? freezeStateKey;
    /// <summary>What it shoots with.</summary>
    [DDE("blaster_key", null), DDEExternalKey(typeof(BlasterDef))] public string? blasterKey;
    [DDE("template"), DDEAsset(ContentKind.WorldTemplate)] public string template;
    /// <summary>One of its tentacles.</summary>
    [DDE("rod_template"), DDEAsset(ContentKind.WorldTemplate)] public string rodTemplate;
    /// <summary>Modifiers can aim at all of a group.</summary>
    [DDE("group", null)] public string? group;
    /// <summary>How much health its tentacles take away in a second.</summary>
    [DDE("catching_speed")] public BigDouble baseCatchingSpeed;
    /// <summary>How far its tentacles reach.</summary>
    [DDE("catching_radius")] public BigDouble baseCatchingRadius;
    /// <summary>The room in its hold.</summary>
    [DDE("cargo_capacity")] public BigDouble baseCargoCapacity;
    /// <summary>How many tentacles can catch.</summary>
    [DDE("rods_count")] public BigDouble baseRodsCount;
    /// <summary>How many units they can hold at once.</summary>
    [DDE("rods_group")] public BigDouble baseRodsGroup;
    /// <summary>In steps a second.</summary>
    [DDE("move_speed")] public BigDouble baseMoveSpeed;
    /// <summary>It never gets slower than this, however cold it is.</summary>
    [DDE("min_move_speed")] public BigDouble baseMinMoveSpeed;
    /// <summary>How much damage it stands.</summary>
    [DDE("health")] public BigDouble baseHealth;
    /// <summary>Bites are divided by it.</summary>
    [DDE("unit_damage_resist")] public BigDouble baseUnitDamageResist;
    [DDE("min_catch_time_divider", 0)] public BigDouble minCatchTimeDivider;
    /// <summary>Whether the player steers it.</summary>
    [DDE("hero_type", HeroType.Bot)] public HeroType heroType;
    /// <summary>Whether a helper catches or carries.</summary>
    [DDE("behaviour", BotBehaviour.None)] public BotBehaviour botBehaviour;
    /// <summary>For which rings a catching helper can be sent.</summary>
    [DDE("catcher_behaviour", CatcherBehaviour.None)] public CatcherBehaviour catherBehaviour;
    /// <summary>Beside which building a new helper appears.</summary>
    [DDE("start_construction", null), DDEExternalKey(typeof(ConstructionDef))] public string? startConstruction;
    /// <summary>Where it takes its load. Without it: to the home of the place.</summary>
    [DDE("home_construction", null), DDEExternalKey(typeof(ConstructionDef))] public string? homeConstruction;
    /// <summary>A helper works only in this biome.</summary>
    [DDE("bot_zone", null), DDEExternalKey(typeof(BiomDef))] public string? botZone;
    /// <summary>A helper catches only what pays these.</summary>
    [DDE("currencies_target", null), DDEExternalKey(typeof(CurrencyDef))] public List<string>? currenciesTarget;

    /// <summary>The kind of body that the hero wears.</summary>
    public HeroSkinType BodySkinType => heroType == HeroType.Player ? HeroSkinType.PlayerBody
        : botBehaviour == BotBehaviour.Catcher ? HeroSkinType.CatcherBody
        : HeroSkinType.DeliverBody;
}

public enum HeroType
{
    Player = 0,
    Bot = 1,
}

public enum BotBehaviour
{
    None = 0,
    Catcher = 1,
    Deliver = 2,
}

public enum CatcherBehaviour
{
    None = 0,
    Simple = 1,
    Winter = 2,
}
