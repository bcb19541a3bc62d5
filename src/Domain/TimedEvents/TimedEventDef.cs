namespace Grellix.Domain;

/// <summary>One timed event: when it is on, how long it runs, its leaderboard, progression and pick-up spawns, and its views.</summary>
[DDEObject]
public sealed class TimedEventDef
{
    [DDE("key")] public string key;
    /// <summary>With a track, with stages for free and for a pass, or with planets.</summary>
    [DDE("type", TimedEventType.Normal)] public TimedEventType type;
    /// <summary>It begins only while this holds.</summary>
    [DDE("enabled_expression")] public FormulaPredicate? enabledExpression;
    /// <summary>And this, which chains it to another one.</summary>
    [DDE("sequential_event_condition", null)] public FormulaPredicate? sequentialEventCondition;
    /// <summary>The level that one needs at least.</summary>
    [DDE("min_player_level_expression")] public FormulaBigDouble minPlayerLevel;
    [DDE("min_player_xp", 0)] public int minPlayerXp;
    /// <summary>One of those that come once, one after the other, and that are counted.</summary>
    [DDE("is_contextual_event", false)] public bool isContextualEvent;
    /// <summary>Its building. Each begin takes the levels of its upgrades back, and what they cost.</summary>
    [DDE("construction", null), DDEExternalKey(typeof(ConstructionDef))] public string? construction;
    /// <summary>Where the player stands among his rivals.</summary>
    [DDE("leaderboard", null), DDEExternalKey(typeof(TimedEventLeaderboardDef))] public string? leaderboard;
    /// <summary>Its track of rewards.</summary>
    [DDE("progression", null), DDEExternalKey(typeof(TimedEventProgressionDef))] public string? progression;
    /// <summary>Where its currency falls.</summary>
    [DDE("multiprogress_spawn", null), DDEExternalKey(typeof(MultiprogressEventSpawnDef))] public string? multiprogressSpawn;
    [DDE("start_date", null)] public GameTime? startDate;
    /// <summary>So long a run lasts, whenever it begins.</summary>
    [DDE("hours")] public float hours;
    /// <summary>So long before its date the button shows it. 0: never.</summary>
    [DDE("announce_hours")] public float announceHours;
    /// <summary>Formulas read under this name whether it runs.</summary>
    [DDE("active_property")] public string activeProperty;
    [DDE("old_passed_key", null)] public string? oldPassedKey;
    /// <summary>Its button, if it has one of its own.</summary>
    [DDE("button_ui", null), DDEAsset(ContentKind.View)] public string? customButtonUi;
    /// <summary>Its page, if it has one of its own.</summary>
    [DDE("menu_ui", null), DDEAsset(ContentKind.View)] public string? customMenuUi;
    [DDE("menu_header_tab_ui", null), DDEAsset(ContentKind.View)] public string? customMenuHeaderTabUi;
    [DDE("multiprogress_purchase_popup", null), DDEAsset(ContentKind.View)] public string? multiprogressPurchasePopup;
    [DDE("multiprogress_stage_big", null), DDEAsset(ContentKind.View)] public string? multiprogressStageBig;
    [DDE("multiprogress_stage_small", null), DDEAsset(ContentKind.View)] public string? multiprogressStageSmall;
    [DDE("multiprogress_currency_view", null), DDEAsset(ContentKind.View)] public string? multiprogressCurrencyView;
    [DDE("multiprogress_progress_view", null), DDEAsset(ContentKind.View)] public string? multiprogressProgressView;
    /// <summary>What is said while the camera shows where to find its currency.</summary>
    [DDE("message_key", null), DDEAsset(ContentKind.FocusText)] public string? messageKey;
    [DDE("leaderboard_tab_ui", null), DDEAsset(ContentKind.View)] public string? leaderboardTabUi;
    /// <summary>The burst when somebody eats who carries its currency.</summary>
    [DDE("effect_when_eat_unit", null), DDEAsset(ContentKind.WorldTemplate)] public string? effectWhenEatUnit;
    /// <summary>The page that explains it, once ever.</summary>
    [DDE("info_popup_template", null), DDEAsset(ContentKind.View)] public string? infoPopupTemplate;
    /// <summary>Seconds until that page opens.</summary>
    [DDE("info_popup_show_delay", 0f)] public float infoPopupShowDelay;
}

public enum TimedEventType
{
    Normal = 0,
    Multiprogress = 1,
    GalaxySkirmora = 2,
}
