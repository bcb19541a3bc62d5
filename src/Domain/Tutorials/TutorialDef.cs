namespace Grellix.Domain;

/// <summary>One tutorial of several stages; its list columns hold one entry per stage.</summary>
[DDEObject]
public sealed class TutorialDef
{
    [DDE("key")] public string key;
    /// <summary>How many stages the lists below have.</summary>
    [DDE("total_stages", 0)] public int totalStages;
    /// <summary>Pointers to far things appear from this stage on.</summary>
    [DDE("unlock_world_pointers_at_stage", 0)] public int unlockWorldPointersAtStage;
    [DDE("condition_expression", null)] public FormulaPredicate? conditionExpression;
    /// <summary>Who has this level already skips all of it.</summary>
    [DDE("max_level", 0)] public int maxLevel;
    [DDE("nav_aid_template", ""), DDEAsset(ContentKind.WorldTemplate)] public string navAidTemplate;
    /// <summary>Whether the arrow is there from its beginning.</summary>
    [DDE("show_nav_start", DDE.Empty)] public List<bool> showNavsStart;
    /// <summary>Whether the arrow is there after it.</summary>
    [DDE("show_nav_end", DDE.Empty)] public List<bool> showNavsEnd;
    /// <summary>The building to which the arrow leads.</summary>
    [DDE("construction", DDE.Empty), DDEExternalKey(typeof(ConstructionDef), None = "null")] public List<string> construction;
    /// <summary>The ring to which it leads, if there is no building.</summary>
    [DDE("unit_zone", DDE.Empty), DDEExternalKey(typeof(UnitZoneDef), None = "null")] public List<string> unitZone;
    /// <summary>The load that it waits for. 0 is an empty one.</summary>
    [DDE("cargo_req", DDE.Empty)] public List<int> cargoRequirements;
    /// <summary>The experience that it waits for.</summary>
    [DDE("exp_req", DDE.Empty)] public List<int> experienceRequirements;
    /// <summary>The quest that it waits for.</summary>
    [DDE("quest_condition", DDE.Empty), DDEExternalKey(typeof(QuestDef), None = "null")] public List<string> questConditions;
    /// <summary>How far that quest must be.</summary>
    [DDE("quest_condition_type", DDE.Empty)] public List<QuestConditionType> questConditionTypes;
    /// <summary>After it more of the HUD appears.</summary>
    [DDE("increment_ui", DDE.Empty)] public List<bool> incrementUIs;
    /// <summary>What the camera shows, by the name of an element of the place.</summary>
    [DDE("camera_focus_entity", DDE.Empty)] public List<string> cameraFocusEntities;
    /// <summary>Only a flow ends it.</summary>
    [DDE("manual", DDE.Empty)] public List<bool> manual;
}

public enum QuestConditionType
{
    None = 0,
    Start = 1,
    ReadyToEnd = 2,
    End = 3,
}
