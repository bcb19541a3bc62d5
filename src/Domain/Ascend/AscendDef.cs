namespace Grellix.Domain;

/// <summary>One ascension task with its goal and reward points.</summary>
[DDEObject]
public sealed class AscendDef
{
    [DDE("key")] public string Key;
    /// <summary>What counts.</summary>
    [DDE("task_type")] public AscendTaskType TaskType;
    /// <summary>What is to be done. "{0}" is the goal.</summary>
    [DDE("task_title", null), DDEAsset(ContentKind.Text)] public string? TaskTitle;
    [DDE("title_suffix", null)] public string? TitleSuffix;
    /// <summary>The unit, currency, building or quest that it is about.</summary>
    [DDE("task_key", null)] public string? TaskKey;
    /// <summary>How many, or which level.</summary>
    [DDE("task_target")] public int TaskTarget;
    /// <summary>Its picture.</summary>
    [DDE("task_image_key"), DDEAsset(ContentKind.Picture)] public string TaskIconKey;
    /// <summary>How many Laurels it pays.</summary>
    [DDE("reward")] public int Reward;
    /// <summary>What one reads when one asks for more.</summary>
    [DDE("description", null), DDEAsset(ContentKind.Text)] public string? DescriptionKey;
    /// <summary>The rank to which it belongs.</summary>
    [DDE("tier", 0)] public int Tier;
    /// <summary>Whether one can.</summary>
    [DDE("has_task_info", false)] public bool HasTaskInfo;
    /// <summary>And the picture beside it.</summary>
    [DDE("task_info_image_key", null), DDEAsset(ContentKind.Picture)] public string? TaskInfoImageKey;
    [DDE("condition", null)] public FormulaPredicate? conditionExpression;
}

public enum AscendTaskType
{
    EatUnit = 0,
    GetCurrency = 1,
    GetCurrencyFromDrop = 2,
    GetCurrencyFarm = 3,
    UnlockBuilding = 4,
    FullyUpgrade = 5,
    LevelUpConstruction = 6,
    Visit = 7,
    WatchRv = 8,
    SpendCurrencyOnStore = 9,
    PlayGalaxy = 10,
    CompleteQuest = 11,
    Login = 12,
}
