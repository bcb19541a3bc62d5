namespace Grellix.Domain;

/// <summary>How the pick-ups of a multiprogress event spawn in the world.</summary>
[DDEObject]
public sealed class MultiprogressEventSpawnDef
{
    [DDE("key")] public string key;
    /// <summary>What falls.</summary>
    [DDE("currency"), DDEExternalKey(typeof(CurrencyDef))] public string currency;
    /// <summary>It falls only while this holds.</summary>
    [DDE("condition_expression")] public FormulaPredicate? enabledExpression;
    /// <summary>So much of it is in the world at once.</summary>
    [DDE("maximum_concurrent_currency")] public int maximumConcurrentCurrency;
    /// <summary>So many seconds after a catch the next one falls.</summary>
    [DDE("respawn_time")] public float respawnTime;
    /// <summary>The rings into which it falls. The three lists below have an entry for each.</summary>
    [DDE("spawn_points", DDE.Empty)] public List<string> spawnPoints;
    /// <summary>So many animals there carry it at once.</summary>
    [DDE("maximum_event_units_concurrent", DDE.Empty)] public List<int> maximumEventUnitsConcurrent;
    /// <summary>So much each of them carries.</summary>
    [DDE("currency_count", DDE.Empty)] public List<int> currencyCount;
    /// <summary>The ring gets some only while this holds, and it is open.</summary>
    [DDE("spawn_condition", DDE.Empty)] public List<FormulaPredicate> spawnCondition;
    /// <summary>The item that shows the way to the nearest carrier.</summary>
    [DDE("show_compass_condition", null)] public FormulaPredicate? showCompassCondition;
    /// <summary>What one sees on a carrier.</summary>
    [DDE("template"), DDEAsset(ContentKind.WorldTemplate)] public string template;
    /// <summary>Around the ring while the player is shown the first one.</summary>
    [DDE("first_fall_template", null), DDEAsset(ContentKind.WorldTemplate)] public string? firstFallTemplate;
    /// <summary>What shows the way.</summary>
    [DDE("pointer_template"), DDEAsset(ContentKind.WorldTemplate)] public string pointerTemplate;
    [DDE("info_popup_template", ""), DDEAsset(ContentKind.View)] public string infoPopupTemplate;
    [DDE("info_popup_show_delay", 0f)] public float infoPopupShowDelay;
}
