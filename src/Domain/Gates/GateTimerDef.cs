namespace Grellix.Domain;

/// <summary>One gate with a timer that opens when its condition holds or after paying.</summary>
[DDEObject]
public sealed class GateTimerDef
{
    [DDE("key")] public string key;
    /// <summary>Seconds until it closes again. 0: it stays open.</summary>
    [DDE("timer", 0f)] public float timer;
    /// <summary>From how far its sign opens.</summary>
    [DDE("radius")] public float radius;
    /// <summary>It can be opened while this holds.</summary>
    [DDE("condition_expression"), DDEFormula] public string conditionExpression;
    /// <summary>It opens with this quest.</summary>
    [DDE("quest_key", null), DDEExternalKey(typeof(QuestDef))] public string? questKey;
    /// <summary>Its sign.</summary>
    [DDE("world_ui_template"), DDEAsset(ContentKind.View)] public string worldUiTemplate;
    /// <summary>What opening it takes.</summary>
    [DDE("cost", DDE.Empty), DDEExternalKey(typeof(CurrencyDef))] public Dictionary<string, BigDouble> cost;
    /// <summary>The smallest who live behind it. Its sign says what they bring, or that they are too big for the player.</summary>
    [DDE("prey", null), DDEExternalKey(typeof(UnitDef))] public string? prey;
    [DDE("third_world_max_area", int.MaxValue)] public int thirdWorldMaxArea;
}
