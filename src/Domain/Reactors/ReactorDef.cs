namespace Grellix.Domain;

/// <summary>One reactor: a timed gamble at a construction whose outcome spawns a unit.</summary>
[DDEObject]
public sealed class ReactorDef
{
    [DDE("key")] public string key;
    /// <summary>Until then it can't be started.</summary>
    [DDE("condition_expression", null)] public FormulaPredicate? conditionExpression;
    /// <summary>The building that holds it.</summary>
    [DDE("construction_key"), DDEExternalKey(typeof(ConstructionDef))] public string constructionKey;
    /// <summary>Seconds between two tries.</summary>
    [DDE("time")] public float time;
    /// <summary>The same after a miss, when nobody wants to wait.</summary>
    [DDE("time_after_miss", null)] public float? timeAfterMiss;
    /// <summary>They are rolled in this order, until one is lost.</summary>
    [DDE("probability_keys"), DDEExternalKey(typeof(ReactorProbabilityDef))] public List<string> probabilityKeys;
    /// <summary>Who comes out when a roll is lost, in the zone of the same name.</summary>
    [DDE("spawn_unit_on_fail"), DDEExternalKey(typeof(UnitDef)), DDEExternalKey(typeof(UnitZoneDef))] public string spawnUnitOnFail;
    /// <summary>Who comes out when all are won, in the zone of the same name.</summary>
    [DDE("spawn_unit_on_success"), DDEExternalKey(typeof(UnitDef)), DDEExternalKey(typeof(UnitZoneDef))] public string spawnUnitOnSuccess;
    /// <summary>Of a try.</summary>
    [DDE("cost", null), DDEExternalKey(typeof(CurrencyDef))] public Dictionary<string, BigDouble>? cost;
    /// <summary>Of a success.</summary>
    [DDE("rewards", null)] public List<DropDef>? rewards;
}
