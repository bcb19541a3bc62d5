namespace Grellix.Framework;

/// <summary>Publishes the kit's values from the player's own file. Its reports go nowhere.</summary>
[Later]
public sealed class PylonModule(LocalServices services) : ScriptableModule, IScriptableModuleWithPriority, IPylonAnalytics
{
    public int Priority => ScriptableModulePriority.EARLY;

    public override void Setup(ModuleSetup module)
    {
        module.Provides<IPylonAnalytics>();
        InternetUtils.Initialize(static () => true);
    }

    public override Task Install(Resolver resolver)
    {
        resolver.Register<IPylonAnalytics>().To(this);
        EmergencyFixesConfigManager.Instance.SetEmergencyFixesConfigData(GetStringValue);
        RemoteSegmentationManager.Instance.SetUserSegmentation(GetStringValue("PU_segmentation"));
        return Task.CompletedTask;
    }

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
