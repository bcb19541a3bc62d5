namespace Grellix.Domain;

/// <summary>One ascension task with its goal and reward points.</summary>
[DDEObject]
public sealed class AscendDef
{
    [DDE("key")] public string Key;
    [DDE("task_type")] public AscendTaskType TaskType;
    [DDE("task_title", null), DDEAsset(ContentKind.Text)] public string? TaskTitle;
    [DDE("title_suffix", null)] public string? TitleSuffix;
    [DDE("task_key", null)] public string? TaskKey;
    [DDE("task_target")] public int TaskTarget;
    [DDE("task_image_key"), DDEAsset(ContentKind.Picture)] public string TaskIconKey;
    [DDE("reward")] public int Reward;
    [DDE("description", null), DDEAsset(ContentKind.Text)] public string? DescriptionKey;
    [DDE("tier", 0)] public int Tier;
    [DDE("has_task_info", false)] public bool HasTaskInfo;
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
