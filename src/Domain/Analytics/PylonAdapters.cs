/*
 * Passes analytics events on to two outside services. Each adapter looks at the type of the source
 * event: the first translates some events and forwards the rest under their own names, the second
 * picks out a few and ignores the others. The modules create the adapters at installation and
 * register them, after which events arrive through Send. Neither adapter stores events.
 */
using System.Globalization;

namespace Grellix.Domain;

/// <summary>Sends all events to the publisher's kit. Some have other names there.</summary>
public sealed class FirebaseNativeAdAchievementsAnalyticsAdapter(PylonAnalytics pylon, PylonGameProgression progression) : IAnalyticsAdapter
{
    const string DOLLARS = "USD";

    /// <summary>
    /// One empty dictionary shared by the calls that have no parameters. Nobody may add to it, or
    /// the entries would turn up in later events.
    /// </summary>
    static readonly Dictionary<string, object> nothing = [];

    public string Name => "AdAchievements.FirebaseNative";

    public void Send(BakedAnalyticsEvent evt)
    {
        // Chosen by the type of the source event, not its name. Only the default branch uses the
        // baked name and arguments; the others build their own and leave the user properties
        // untouched.
        switch (evt.SourceEvent)
        {
            case AdEcpmAchievedAnalyticsEvent ecpm: Log($"ecpm_{ecpm.Value}_usd", nothing); break;
            // The amount reached is part of the name: a value of 10 gives "ad_revenue_10_usd", and
            // the first-day case further down adds "_first_day" to it.
            case AdRevenueAchievedAnalyticsEvent revenue: Log($"ad_revenue_{revenue.Value}_usd", Money(revenue)); break;
            case AdImpressionsAchievedAnalyticsEvent impressions: Log($"ad_impressions_{impressions.Value}", nothing); break;
            case AdPlayTimeAchievedAnalyticsEvent playTime: Log($"playTime_{playTime.Value}", nothing); break;
            case AdRevenueFirstDayAchievedAnalyticsEvent revenue: Log($"ad_revenue_{revenue.Value}_usd_first_day", Money(revenue)); break;
            case AdImpressionsFirstDayAchievedAnalyticsEvent impressions: Log($"ad_impressions_{impressions.Value}_first_day", nothing); break;
            case AdPlayTimeFirstDayAchievedAnalyticsEvent playTime: Log($"playTime_{playTime.Value}_first_day", nothing); break;
            case AdRevenueAnalyticsEvent paid:
                Log("ad_impression", new()
                {
                    ["ad_platform"] = "AppLovin",
                    ["ad_source"] = paid.NetworkName ?? "",
                    ["ad_unit_name"] = paid.AdUnitIdentifier ?? "",
                    ["ad_format"] = paid.AdFormat ?? "",
                    ["value"] = paid.Revenue,
                    ["currency"] = DOLLARS,
                });
                break;
            // A new level goes to the progression and isn't logged as an event here.
            case LevelUpAnalyticsEvent level: progression.MissionStarted(level.Level); break;
            case FeatureAbAnalyticsEvent feature: Log("firebaseRemoteConfig", new() { ["test_name"] = feature.FeatureKey, ["test_group"] = feature.ActiveVariant }); break;
            default:
                // The global arguments become user properties before the event itself is logged.
                pylon.SetUserProperties(evt.GlobalArgs.GetConverted());
                Log(evt.Name, evt.Args.GetConverted().ToDictionary(static arg => arg.Key, static object (arg) => arg.Value));
                break;
        }
    }

    /// <summary>
    /// Nothing to do, since Send hands each event over at once.
    /// </summary>
    public void Flush()
    {
    }

    void Log(string name, Dictionary<string, object> parameters) => pylon.LogEvent(name, parameters);

    /// <summary>
    /// A null value becomes empty text, because the dictionary takes objects that aren't null.
    /// </summary>
    static Dictionary<string, object> Money(AdAchievementAnalyticsEventBase reached) => new() { ["currency"] = DOLLARS, ["value"] = reached.Value ?? "" };
}

/// <summary>Tells the attribution service what adverts earn. It knows its events by tokens.</summary>
public sealed class AdjustAdAchievementsAnalyticsAdapter(IPylonKit kit, AdjustAdAchievementsConfiguration tokens) : IAnalyticsAdapter
{
    public string Name => "AdAchievements.Adjust";

    public void Send(BakedAnalyticsEvent evt)
    {
        // There is no default case, so other events are dropped silently.
        switch (evt.SourceEvent)
        {
            case AdRevenueAchievedAnalyticsEvent revenue: Log(revenue.AdjustCode, revenue.Value); break;
            case AdPlayTimeAchievedAnalyticsEvent playTime: Log(playTime.AdjustCode); break;
            // Two decimals with a point, whatever the device's language: 1.234 becomes "1.23".
            case AdRevenueAnalyticsEvent paid: Log(tokens.CustomRevenueEvent, paid.Revenue.ToString("f2", CultureInfo.InvariantCulture)); break;
            case AppOpenAdHiddenAnalyticsEvent: Log(tokens.AppOpenAdHiddedEvent); break;
        }
    }

    public void Flush()
    {
    }

    /// <summary>Without a token the service doesn't want to know.</summary>
    void Log(string? token, string? dollars = null)
    {
        // Stops before the kit is called, so an empty token in the configuration is enough to
        // silence an event.
        if (string.IsNullOrEmpty(token)) return;
        // The currency goes along only with an amount; without one the parameters are empty.
        kit.SendAttribution(token, dollars is null ? new Dictionary<string, object>() : new Dictionary<string, object> { ["value"] = dollars, ["currency"] = "USD" });
    }
}

/// <summary>The attribution service's tokens. An empty one switches its event off.</summary>
public sealed record AdjustAdAchievementsConfiguration(string AppOpenAdHiddedEvent, string CustomRevenueEvent);

public sealed class FirebaseNativeAdAchievementsAnalyticsModule : ScriptableModule, IScriptableModuleWithPriority
{
    public int Priority => ScriptableModulePriority.EARLY;

    public override void Setup(ModuleSetup module)
    {
    }

    public override async Task Install(Resolver resolver)
    {
        // The resolver supplies the constructor's services. The adapter must exist before it can
        // be registered, and it gets no events until then.
        var adapter = await resolver.CreateInstance<FirebaseNativeAdAchievementsAnalyticsAdapter>();
        (await resolver.Get<IAnalyticsRegistration>()).RegisterAdapter(adapter);
    }
}

public sealed class AdjustAdAchievementsAnalyticsModule(AdjustAdAchievementsConfiguration configuration) : ScriptableModule
{
    public override void Setup(ModuleSetup module)
    {
    }

    public override async Task Install(Resolver resolver)
    {
        // The configuration is handed over by hand, as it belongs to this module; the resolver
        // finds the kit.
        var adapter = await resolver.CreateInstance<AdjustAdAchievementsAnalyticsAdapter, AdjustAdAchievementsConfiguration>(configuration);
        (await resolver.Get<IAnalyticsRegistration>()).RegisterAdapter(adapter);
    }
}
