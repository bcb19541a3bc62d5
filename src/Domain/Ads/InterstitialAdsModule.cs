/*
 * Registers InterstitialAdModel under its own type, so that other code can resolve it.
 */
namespace Grellix.Domain;

public sealed class InterstitialAdsModule : ScriptableModule
{
    public override void Setup(ModuleSetup module) => module.Provides<InterstitialAdModel>();

    public override Task Install(Resolver resolver) => resolver.Register<InterstitialAdModel>().ToAsync<InterstitialAdModel>();
}
