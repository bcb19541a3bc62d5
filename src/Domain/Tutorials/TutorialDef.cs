namespace Grellix.Domain;

/// <summary>One tutorial of several stages; its list columns hold one entry per stage.</summary>
[DDEObject]
public sealed class TutorialDef
{
    [DDE("key")] public string key;
    [DDE("total_stages", 0)] public int totalStages;
    [DDE("unlock_world_pointers_at_stage", 0)] public int unlockWorldPointersAtStage;
    [DDE("condition_expression", null)] public FormulaPredicate? conditionExpression;
    [DDE("max_level", 0)] public int maxLevel;
    [DDE("nav_aid_template", ""), DDEAsset(ContentKind.WorldTemplate)] public string navAidTemplate;
    [DDE("show_nav_start", DDE.Empty)] public List<bool> showNavsStart;
    [DDE("show_nav_end", DDE.Empty)] public List<bool> showNavsEnd;
    [DDE("construction", DDE.Empty), DDEExternalKey(typeof(ConstructionDef), None = "null")] public List<string> construction;
    [DDE("unit_zone", DDE.Empty), DDEExternalKey(typeof(UnitZoneDef), None = "null")] public List<string> unitZone;
    [DDE("cargo_req", DDE.Empty)] public List<int> cargoRequirements;
    [DDE("exp_req", DDE.Empty)] public List<int> experienceRequirements;
    [DDE("quest_condition", DDE.Empty), DDEExternalKey(typeof(QuestDef), None = "null")] public List<string> questConditions;
    [DDE("quest_condition_type", DDE.Empty)] public List<QuestConditionType> questConditionTypes;
    [DDE("increment_ui", DDE.Empty)] public List<bool> incrementUIs;
    [DDE("camera_focus_entity", DDE.Empty)] public List<string> cameraFocusEntities;
    [DDE("manual", DDE.Empty)] public List<bool> manual;
}

public enum QuestConditionType
{
    None = 0,
    Start = 1,
    ReadyToEnd = 2,
    End = 3,
}
