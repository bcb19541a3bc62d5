namespace Grellix.Domain;

/// <summary>One hero: the player's creature or a bot, with its base stats.</summary>
[DDEObject]
public sealed class HeroDef
{
    [DDE("key")] public string key;
    [DDE("location", "Main"), DDEExternalKey(typeof(LocationDef))] public string location;
    [DDE("fixed_pos_y", null)] public float? fixedPosY;
    [DDE("visual_scale", 1f)] public float visualScale;
    [DDE("freeze_key", null), DDEExternalKey(typeof(FreezeStateDef))] public string? freezeStateKey;
    [DDE("blaster_key", null), DDEExternalKey(typeof(BlasterDef))] public string? blasterKey;
    [DDE("template"), DDEAsset(ContentKind.WorldTemplate)] public string template;
    [DDE("rod_template"), DDEAsset(ContentKind.WorldTemplate)] public string rodTemplate;
    [DDE("group", null)] public string? group;
    [DDE("catching_speed")] public BigDouble baseCatchingSpeed;
    [DDE("catching_radius")] public BigDouble baseCatchingRadius;
    [DDE("cargo_capacity")] public BigDouble baseCargoCapacity;
    [DDE("rods_count")] public BigDouble baseRodsCount;
    [DDE("rods_group")] public BigDouble baseRodsGroup;
    [DDE("move_speed")] public BigDouble baseMoveSpeed;
    [DDE("min_move_speed")] public BigDouble baseMinMoveSpeed;
    [DDE("health")] public BigDouble baseHealth;
    [DDE("unit_damage_resist")] public BigDouble baseUnitDamageResist;
    [DDE("min_catch_time_divider", 0)] public BigDouble minCatchTimeDivider;
    [DDE("hero_type", HeroType.Bot)] public HeroType heroType;
    [DDE("behaviour", BotBehaviour.None)] public BotBehaviour botBehaviour;
    [DDE("catcher_behaviour", CatcherBehaviour.None)] public CatcherBehaviour catherBehaviour;
    [DDE("start_construction", null), DDEExternalKey(typeof(ConstructionDef))] public string? startConstruction;
    [DDE("home_construction", null), DDEExternalKey(typeof(ConstructionDef))] public string? homeConstruction;
    [DDE("bot_zone", null), DDEExternalKey(typeof(BiomDef))] public string? botZone;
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
