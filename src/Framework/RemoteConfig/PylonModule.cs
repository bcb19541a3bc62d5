namespace Grellix.Framework;

/// <summary>Publishes what the player's own file says for the kit.</summary>
[Later]
public sealed class PylonModule(LocalServices services) : ScriptableModule, IScriptableModuleWithPriority
{
    public int Priority => ScriptableModulePriority.EARLY;

    public override void Setup(ModuleSetup module)
    {
        module.Provides<IPylonAnalytics>();
        InternetUtils.Initialize(static () => true);
    }

    public override Task Install(Resolver resolver)
    {
        var analytics = new PylonAnalytics(services);
        resolver.Register<IPylonAnalytics>().To(analytics);
        EmergencyFixesConfigManager.Instance.SetEmergencyFixesConfigData(analytics.GetStringValue);
        RemoteSegmentationManager.Instance.SetUserSegmentation(analytics.GetStringValue("PU_segmentation"));
        return Task.CompletedTask;
    }
}

/// <summary>The kit's values. Reports go nowhere.</summary>
public sealed class PylonAnalytics(LocalServices services) : IPylonAnalytics
{
    public string GetStringValue(string variantName) => services.Get("kit", variantName) ?? "";

    public void LogEvent(string eventName, IReadOnlyDictionary<string, object> parameters)
    {
    }

    public void RegisterFirebaseIdCallback(Action<string> callback) => CouponsManager.Instance.RegisterFirebaseIdCallback(callback);

    public void ReportRVOffered(RvAnalyticData? data)
    {
    }

    public void ReportShopEntered(ShopAnalyticsData data)
    {
    }

    public void ReportIAP(IAPAnalyticsData data)
    {
    }

    public void HandleShopClosed()
    {
    }
}
