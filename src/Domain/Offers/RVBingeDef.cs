namespace Grellix.Domain;

/// <summary>One rewarded-ad binge event: milestones of ads watched and their rewards.</summary>
[DDEObject]
public sealed class RVBingeDef
{
    [DDE("key")] public string key;
    [DDE("condition_expression", null)] public FormulaPredicate? conditionPredicate;
    [DDE("min_level", null)] public int? minLevel;
    [DDE("max_level", null)] public int? maxLevel;
    [DDE("trigger_point", TriggerCategory.DateTime)] public TriggerCategory triggerPoint;
    [DDE("user_segmentation", null)] public FormulaPredicate? userSegmentationPredicate;
    [DDE("delay_before_claim", 0f)] public float delayBeforeClaim;
    [DDE("delay_after_trigger", 0f)] public float delayAfterTrigger;
    [DDE("show_on_session_start", false)] public bool showOnSessionStart;
    [DDE("start_time")] public GameTime startTime;
    [DDE("duration_hours")] public float durationHours;
    [DDE("android_ad_unit")] public string androidAdUnit;
    [DDE("ios_ad_unit")] public string iosAdUnit;
    [DDE("milestone_ads", DDE.Empty)] public List<int> milestoneAds;
    [DDE("milestone_drops", DDE.Empty)] public List<List<DropDef>> milestoneDrops;
    [DDE("button_template", null), DDEAsset(ContentKind.View)] public string? buttonTemplate;
    [DDE("popup_template", null), DDEAsset(ContentKind.View)] public string? popupTemplate;
    [DDE("ad_placement_override", null)] public string? adPlacementOverride;
}
