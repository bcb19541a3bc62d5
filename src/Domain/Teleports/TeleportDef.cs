namespace Grellix.Domain;

/// <summary>One teleport: the construction that carries it, the target position and the transition shown.</summary>
[DDEObject]
public sealed class TeleportDef
{
    [DDE("key")] public string key;
    [DDE("construction"), DDEExternalKey(typeof(ConstructionDef))] public string construction;
    [DDE("target_pos_x")] public float targetPosX;
    [DDE("target_pos_z")] public float targetPosZ;
    [DDE("notify_constructions", DDE.Empty), DDEExternalKey(typeof(ConstructionDef))] public List<string> notifyConstructions;
    [DDE("notify_chain_exchangers", DDE.Empty), DDEExternalKey(typeof(ChainExchangerDef))] public List<string> notifyChainExchangers;
    [DDE("video_template", null), DDEAsset(ContentKind.WorldTemplate)] public string? videoTemplate;
    [DDE("custom_ui", null), DDEAsset(ContentKind.View)] public string? customUI;
    [DDE("biom_key", null), DDEExternalKey(typeof(BiomDef))] public string? biomKey;
    [DDE("loading_screen_duration", 0f)] public float loadingScreenDuration;
    [DDE("video_show_condition", null)] public FormulaPredicate? videoShowCondition;
    [DDE("grellix_effect", null), DDEAsset(ContentKind.Effect)] public string? grellixEffectWhenTeleport;
    [DDE("teleport_effect", null), DDEAsset(ContentKind.Effect)] public string? teleportEffectWhenTeleport;
    [DDE("teleport_effect_duration", 0f)] public float teleportEffectDurationWhenTeleport;
    [DDE("has_health_restore_effect", false)] public bool hasHealthRestoreEffect;
    [DDE("location_zone", null)] public string? locationZone;
}
