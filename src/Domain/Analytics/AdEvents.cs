/*
 * Defines the analytics events about adverts, each pairing a fixed Name with Args that are built
 * anew at every read. ShowRewardedAdFlowRunner sends the start event, then the end event, then the
 * one for completion, skip or failure that fits the result. The achievement records share one Name
 * through their base and differ in the argument key. Several events leave Args empty and carry
 * their data only in typed properties. Names and keys are the text that reports contain, so
 * changing one changes the reports.
 */
namespace Grellix.Domain;

/// <summary>
/// The amount is text already, so whoever creates the event decides its format.
/// </summary>
public sealed record AdChestAppearAnalyticsEvent(string? ResourceType, string? ResourceAmount) : IAnalyticsEvent
{
    public string Name => "chest_appear";
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("ResourceType", ResourceType).Add("ResourceAmount", ResourceAmount);
}

/// <summary>
/// Carries the same two arguments as AdChestAppearAnalyticsEvent; only the name tells the two
/// apart.
/// </summary>
public sealed record ShowRewardedAnalyticsEvent(string? ResourceType, string? ResourceAmount) : IAnalyticsEvent
{
    public string Name => "show_rewarded";
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("ResourceType", ResourceType).Add("ResourceAmount", ResourceAmount);
}

/// <summary>
/// The rewarded flow passes the RvVariant of its data as Currency, which is null when the flow was
/// started with a placement alone.
/// </summary>
public sealed record AdKeyUsedAnalyticsEvent(string? Currency, string? KeyCurrency) : IAnalyticsEvent
{
    public string Name => "AdKeyUsed";
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("Currency", Currency).Add("KeyCurrency", KeyCurrency);
}

/// <summary>
/// Goes out just before the advert is requested, and not at all when the NoRewarded property or a
/// key has skipped the film.
/// </summary>
public sealed record RewardedStartAnalyticsEvent(string? Placement) : IAnalyticsEvent
{
    public string Name => "rewarded_start";
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("placement", Placement);
}

/// <summary>
/// Marks only that the request has returned, not that the player watched; the event after it tells
/// the outcome.
/// </summary>
public sealed record RewardedEndAnalyticsEvent(string? Placement) : IAnalyticsEvent
{
    public string Name => "rewarded_end";
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("placement", Placement);
}

/// <summary>
/// Belongs to an AdCompleted result, the case in which the flow returns true after a showing.
/// </summary>
public sealed record RewardedCompleteAnalyticsEvent(string? Placement, string? AdNetwork, string? AdUnitId) : IAnalyticsEvent
{
    public string Name => "rewarded_complete";
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("placement", Placement).Add("ad_network", AdNetwork).Add("ad_unit_id", AdUnitId);
}

/// <summary>
/// Belongs to an AdCanceled result: the flow returns false, and no reward is due.
/// </summary>
public sealed record RewardedSkipAnalyticsEvent(string? Placement, string? AdNetwork) : IAnalyticsEvent
{
    public string Name => "rewarded_skip";
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("placement", Placement).Add("ad_network", AdNetwork);
}

/// <summary>
/// ErrorMessage is the message of the AdNotAvailable result, or "error" when showing the advert
/// threw an exception.
/// </summary>
public sealed record RewardedFailAnalyticsEvent(string? Placement, string? ErrorMessage) : IAnalyticsEvent
{
    public string Name => "rewarded_fail";
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("placement", Placement).Add("error", ErrorMessage);
}

public sealed record AppOpenAdHiddenAnalyticsEvent : IAnalyticsEvent
{
    public string Name => "appHidden";
    /// <summary>
    /// Empty rather than null, so a receiver can go through the arguments of any event alike.
    /// </summary>
    public AnalyticsArgCollection Args => new();
}

/// <summary>An advertising milestone that the player has reached.</summary>
/// <param name="AdjustCode">The attribution service's own name for it, if it wants to know.</param>
/// <param name="Value">What was reached, as the configuration writes it.</param>
public abstract record AdAchievementAnalyticsEventBase(string? AdjustCode, string? Value) : IAnalyticsEvent
{
    public string Name => "impressionAchivements"; // the back ends know it by this spelling
    /// <summary>
    /// Each subtype needs a key of its own, since the shared Name doesn't say which milestone was
    /// reached. None of them puts AdjustCode here; it has to be read from the property.
    /// </summary>
    public abstract AnalyticsArgCollection Args { get; }
}

public sealed record AdRevenueAchievedAnalyticsEvent(string? AdjustCode, string? Value) : AdAchievementAnalyticsEventBase(AdjustCode, Value)
{
    /// <summary>
    /// Value is inserted unchanged: "5" becomes "&gt; 5$", and null becomes "&gt; $".
    /// </summary>
    public override AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("Ad Revenue", $"> {Value}$");
}

public sealed record AdEcpmAchievedAnalyticsEvent(string? AdjustCode, string? Value) : AdAchievementAnalyticsEventBase(AdjustCode, Value)
{
    public override AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("eCPM", $"> {Value}$");
}

public sealed record AdImpressionsAchievedAnalyticsEvent(string? AdjustCode, string? Value) : AdAchievementAnalyticsEventBase(AdjustCode, Value)
{
    /// <summary>
    /// A count, so no dollar sign follows: "100" becomes "&gt; 100".
    /// </summary>
    public override AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("Ad Impressions", $"> {Value}");
}

public sealed record AdPlayTimeAchievedAnalyticsEvent(string? AdjustCode, string? Value) : AdAchievementAnalyticsEventBase(AdjustCode, Value)
{
    /// <summary>
    /// Writes no unit, so the report shows just the configured figure.
    /// </summary>
    public override AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("Play Time", $"> {Value}");
}

public sealed record AdRevenueFirstDayAchievedAnalyticsEvent(string? AdjustCode, string? Value) : AdAchievementAnalyticsEventBase(AdjustCode, Value)
{
    /// <summary>
    /// Only "1st day" in the key separates this from the overall revenue milestone.
    /// </summary>
    public override AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("Ad Revenue 1st day", $"> {Value}$");
}

public sealed record AdImpressionsFirstDayAchievedAnalyticsEvent(string? AdjustCode, string? Value) : AdAchievementAnalyticsEventBase(AdjustCode, Value)
{
    public override AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("Ad Impressions 1st day", $"> {Value}");
}

public sealed record AdPlayTimeFirstDayAchievedAnalyticsEvent(string? AdjustCode, string? Value) : AdAchievementAnalyticsEventBase(AdjustCode, Value)
{
    public override AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("Play Time 1st day", $"> {Value}");
}

/// <summary>
/// None of these properties reaches Args. A receiver must recognise the record type and read them
/// from it; one that forwards only Name and Args reports a bare "adRevenue".
/// </summary>
public sealed record AdRevenueAnalyticsEvent(
    string? AdUnitIdentifier, string? AdFormat, string? NetworkName, string? NetworkPlacement, string? Placement, string? CreativeIdentifier, double Revenue) : IAnalyticsEvent
{
    public string Name => "adRevenue";
    public AnalyticsArgCollection Args => new();
}

/// <summary>
/// Ecpm has to be read from the record, as Args stays empty.
/// </summary>
public sealed record EcpmProfileAnalyticsEvent(double Ecpm) : IAnalyticsEvent
{
    public string Name => "adEcpmProfile";
    public AnalyticsArgCollection Args => new();
}

/// <summary>
/// Like the other profile event, it hands over its three values only through its properties.
/// </summary>
public sealed record AdProfileEvent(int Impressions, double Ecpm, bool HasSubscription) : IAnalyticsEvent
{
    public string Name => "adProfile";
    public AnalyticsArgCollection Args => new();
}

public sealed record LocalImpressionAnalyticsEvent(
    bool Subscription, double Revenue, int RewardedImpressions, double RewardedRevenue, double RewardedEcpm, double TotalEcpm) : IAnalyticsEvent
{
    public string Name => "User Local Impression Data";
    /// <summary>
    /// Every value goes out as text, the subscription flag as "True" or "False".
    /// </summary>
    public AnalyticsArgCollection Args => new AnalyticsArgCollection()
        .Add("Is Active Subscription", Subscription.ToString())
        .Add("IcrementRevenue", Revenue.ToString())
        .Add("userRewardedImpressions", AnalyticsNumbers.Text(RewardedImpressions))
        .Add("userRewardedAdRevenue", RewardedRevenue.ToString())
        .Add("userRewardedECPM", RewardedEcpm.ToString())
        .Add("totalECPM", TotalEcpm.ToString());
}
