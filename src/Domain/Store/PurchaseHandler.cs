/*
 * Puts off the next interstitial after a real-money purchase. PurchaseFlowRunner calls the handler
 * once the rewards are granted, and the module registers it behind IPurchaseHandler.
 */
using System.Globalization;

namespace Grellix.Domain;

/// <summary>What follows from any purchase for money, whatever was bought.</summary>
public interface IPurchaseHandler
{
    void HandleSuccessfulPurchase();
}

/// <summary>Keeps interstitials away from those who have paid.</summary>
public sealed class PurchaseHandler(Features features) : IPurchaseHandler
{
    public void HandleSuccessfulPurchase()
    {
        // The result is ignored on purpose: a missing or unreadable text leaves 0 minutes instead
        // of throwing after the payment. "45" gives 45, "1.5" gives 0.
        _ = int.TryParse(features.GetText(FeatureToggles.IapInterstitialCooldown), CultureInfo.InvariantCulture, out var minutes);
        Log.Information($"Delaying interstitials {minutes} minutes");
        InterstitialCooldownState.MarkNextInterstitialThreshold(minutes);
    }
}

public sealed class PurchaseHandlerModule : ScriptableModule, IScriptableModuleWithPriority
{
    public int Priority => 110;

    public override void Setup(ModuleSetup module) => module.Provides<IPurchaseHandler>();

    public override Task Install(Resolver resolver) => resolver.Register<IPurchaseHandler>().ToAsync<PurchaseHandler>();
}
