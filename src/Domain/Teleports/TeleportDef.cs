namespace Grellix.Domain;

/// <summary>One teleport: the construction that carries it, the target position and the transition shown.</summary>
[DDEObject]
public sealed class TeleportDef
{
    [DDE("key")] public string key;
    /// <summary>The building that is its door.</summary>
    [DDE("construction"), DDEExternalKey(typeof(ConstructionDef))] public string construction;
    /// <summary>A door that leads to several places offers this one only once it holds.</summary>
    [DDE("condition_expression", null)] public FormulaPredicate? condition;
    /// <summary>Where one comes out.</summary>
    [DDE("target_pos_x")] public float targetPosX;
    [DDE("target_pos_z")] public float targetPosZ;
    /// <summary>Its sign has a mark while one of them could get a level.</summary>
    [DDE("notify_constructions", DDE.Empty), DDEExternalKey(typeof(ConstructionDef))] public List<string> notifyConstructions;
    /// <summary>The same while one of them has something to trade.</summary>
    [DDE("notify_chain_exchangers", DDE.Empty), DDEExternalKey(typeof(ChainExchangerDef))] public List<string> notifyChainExchangers;
    /// <summary>That film.</summary>
    [DDE("video_template", null), DDEAsset(ContentKind.View)] public string? videoTemplate;
    /// <summary>A page that is shown at the first use.</summary>
    [DDE("custom_ui", null), DDEAsset(ContentKind.View)] public string? customUI;
    /// <summary>The biome on the other side.</summary>
    [DDE("biom_key", null), DDEExternalKey(typeof(BiomDef))] public string? biomKey;
    /// <summary>Seconds that the cover stays at least.</summary>
    [DDE("loading_screen_duration", 0f)] public float loadingScreenDuration;
    /// <summary>A film covers the way while this holds.</summary>
    [DDE("video_show_condition", null)] public FormulaPredicate? videoShowCondition;
    /// <summary>Plays around the creature where it comes out.</summary>
    [DDE("grellix_effect", null), DDEAsset(ContentKind.Effect)] public string? grellixEffectWhenTeleport;
    [DDE("teleport_effect", null), DDEAsset(ContentKind.Effect)] public string? teleportEffectWhenTeleport;
    [DDE("teleport_effect_duration", 0f)] public float teleportEffectDurationWhenTeleport;
    [DDE("has_health_restore_effect", false)] public bool hasHealthRestoreEffect;
    [DDE("location_zone", null)] public string? locationZone;
}
