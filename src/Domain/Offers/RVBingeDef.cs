namespace Grellix.Domain;

/// <summary>One rewarded-ad binge event: milestones of ads watched and their rewards.</summary>
[DDEObject]
public sealed class RVBingeDef
{
    [DDE("key")] public string key;
    /// <summary>When it begins.</summary>
    [DDE("condition_expression", null)] public FormulaPredicate? conditionPredicate;
    [DDE("min_level", null)] public int? minLevel;
    [DDE("max_level", null)] public int? maxLevel;
    /// <summary>Anything but DateTime: it begins with its condition, not at a date.</summary>
    [DDE("trigger_point", TriggerCategory.DateTime)] public TriggerCategory triggerPoint;
    [DDE("user_segmentation", null)] public FormulaPredicate? userSegmentationPredicate;
    /// <summary>Seconds between a film and the page of its present.</summary>
    [DDE("delay_before_claim", 0f)] public float delayBeforeClaim;
    [DDE("delay_after_trigger", 0f)] public float delayAfterTrigger;
    [DDE("show_on_session_start", false)] public bool showOnSessionStart;
    /// <summary>Of one with a date.</summary>
    [DDE("start_time")] public GameTime startTime;
    /// <summary>How long it is there.</summary>
    [DDE("duration_hours")] public float durationHours;
    /// <summary>The name of its films at the advertising service.</summary>
    [DDE("android_ad_unit")] public string androidAdUnit;
    /// <summary>The same there for other devices. Nothing asks for it.</summary>
    [DDE("ios_ad_unit")] public string iosAdUnit;
    /// <summary>Films for each milestone, counted from the one before.</summary>
    [DDE("milestone_ads", DDE.Empty)] public List<int> milestoneAds;
    /// <summary>What each milestone gives. A currency comes first.</summary>
    [DDE("milestone_drops", DDE.Empty)] public List<List<DropDef>> milestoneDrops;
    [DDE("button_template", null), DDEAsset(ContentKind.View)] public string? buttonTemplate;
    [DDE("popup_template", null), DDEAsset(ContentKind.View)] public string? popupTemplate;
    [DDE("ad_placement_override", null)] public string? adPlacementOverride;
}
