namespace Grellix.Domain;

/// <summary>One gate with a timer that opens when its condition holds or after paying.</summary>
[DDEObject]
public sealed class GateTimerDef
{
    [DDE("key")] public string key;
    [DDE("timer", 0f)] public float timer;
    [DDE("radius")] public float radius;
    [DDE("condition_expression"), DDEFormula] public string conditionExpression;
    [DDE("quest_key", null), DDEExternalKey(typeof(QuestDef))] public string? questKey;
    [DDE("world_ui_template"), DDEAsset(ContentKind.View)] public string worldUiTemplate;
    [DDE("cost", DDE.Empty), DDEExternalKey(typeof(CurrencyDef))] public Dictionary<string, BigDouble> cost;
    [DDE("third_world_max_area", int.MaxValue)] public int thirdWorldMaxArea;
}
