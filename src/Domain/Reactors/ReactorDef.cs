namespace Grellix.Domain;

/// <summary>One reactor: a timed gamble at a construction whose outcome spawns a unit.</summary>
[DDEObject]
public sealed class ReactorDef
{
    [DDE("key")] public string key;
    [DDE("condition_expression", null)] public FormulaPredicate? conditionExpression;
    [DDE("construction_key"), DDEExternalKey(typeof(ConstructionDef))] public string constructionKey;
    [DDE("time")] public float time;
    [DDE("probability_keys"), DDEExternalKey(typeof(ReactorProbabilityDef))] public List<string> probabilityKeys;
    [DDE("spawn_unit_on_fail"), DDEExternalKey(typeof(UnitDef)), DDEExternalKey(typeof(UnitZoneDef))] public string spawnUnitOnFail;
    [DDE("spawn_unit_on_success"), DDEExternalKey(typeof(UnitDef)), DDEExternalKey(typeof(UnitZoneDef))] public string spawnUnitOnSuccess;
    [DDE("cost", null), DDEExternalKey(typeof(CurrencyDef))] public Dictionary<string, BigDouble>? cost;
    [DDE("rewards", null)] public List<DropDef>? rewards;
}
