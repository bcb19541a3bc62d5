namespace Grellix.Domain;

/// <summary>How the pick-ups of a multiprogress event spawn in the world.</summary>
[DDEObject]
public sealed class MultiprogressEventSpawnDef
{
    [DDE("key")] public string key;
    [DDE("currency"), DDEExternalKey(typeof(CurrencyDef))] public string currency;
    [DDE("condition_expression")] public FormulaPredicate? enabledExpression;
    [DDE("maximum_concurrent_currency")] public int maximumConcurrentCurrency;
    [DDE("respawn_time")] public float respawnTime;
    [DDE("spawn_points", DDE.Empty)] public List<string> spawnPoints;
    [DDE("maximum_event_units_concurrent", DDE.Empty)] public List<int> maximumEventUnitsConcurrent;
    [DDE("currency_count", DDE.Empty)] public List<int> currencyCount;
    [DDE("spawn_condition", DDE.Empty)] public List<FormulaPredicate> spawnCondition;
    [DDE("show_compass_condition", null)] public FormulaPredicate? showCompassCondition;
    [DDE("template"), DDEAsset(ContentKind.WorldTemplate)] public string template;
    [DDE("pointer_template"), DDEAsset(ContentKind.WorldTemplate)] public string pointerTemplate;
    [DDE("info_popup_template", ""), DDEAsset(ContentKind.View)] public string infoPopupTemplate;
    [DDE("info_popup_show_delay", 0f)] public float infoPopupShowDelay;
}
