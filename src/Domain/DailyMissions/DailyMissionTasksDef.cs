namespace Grellix.Domain;

/// <summary>One daily mission task.</summary>
[DDEObject]
public sealed class DailyMissionTasksDef
{
    [DDE("key")] public string key;
    /// <summary>The day to which it belongs, as its programme calls it.</summary>
    [DDE("connector_key")] public string connectorKey;
    /// <summary>The kind of what counts.</summary>
    [DDE("task_type")] public TaskType taskType;
    /// <summary>What counts.</summary>
    [DDE("task_goal")] public TaskGoal taskGoal;
    /// <summary>The currency that counts.</summary>
    [DDE("currency_key", ""), DDEExternalKey(typeof(CurrencyDef))] public string currencyKey;
    /// <summary>The buildings that count, if the goal is about buildings or spending.</summary>
    [DDE("construction_key", ""), DDEExternalKey(typeof(ConstructionDef), Separator = ",")] public string constructionKey;
    /// <summary>The unit that counts.</summary>
    [DDE("unit_key", ""), DDEExternalKey(typeof(UnitDef))] public string unitKey;
    /// <summary>The level that must be reached.</summary>
    [DDE("goal_lvl_to_match", 0)] public int goalLvlToMatch;
    /// <summary>How many of it.</summary>
    [DDE("task_goal_value")] public float taskGoalValue;
    /// <summary>At least what he earns in so many minutes when the programme begins.</summary>
    [DDE("task_goal_minutes", 0)] public int taskGoalMinutes;
    /// <summary>What one gets. The first are Stamps.</summary>
    [DDE("drops")] public List<DropDef> drops;
    /// <summary>What is to be done. "{0}" is the goal.</summary>
    [DDE("description"), DDEAsset(ContentKind.Text)] public string description;
    /// <summary>Its picture.</summary>
    [DDE("task_image_key"), DDEAsset(ContentKind.Picture)] public string taskImageKey;
}

public enum TaskType
{
    EVENT = 0,
    CONSUME = 1,
    COLLECT = 2,
    SPEND = 3,
}

public enum TaskGoal
{
    DAILY_LOGIN = 0,
    CONSUME_NORMAL_UNITS = 1,
    CONSUME_FLYING_UNITS = 2,
    COLLECT_CURRENCY = 3,
    CONSTRUCTION_UNLOCK = 4,
    CONSUME_GROUND_ATTACKING_UNITS = 5,
    CONSUME_FLYING_ATTACKING_UNITS = 6,
    CONSUME_SPECIFIC_UNITS = 7,
    SPEND_SPECIFIC_CURRENCY = 8,
    IAP = 9,
    BUY_CARGO_BOT = 10,
    BUY_CATCHER_BOT = 11,
    EVOLVE_ZENTHAR = 12,
    LEVEL_UP = 13,
    WATCH_RV = 14,
    BUY_SHOP_UPGRADE = 15,
    UPGRADE_BOT = 16,
}
