namespace Grellix.Framework;

public sealed class FeaturesModule : IScriptableModule, IScriptableModuleWithPriority
{
    public string Name => "Features";

    public int Priority { get; init; } = ScriptableModulePriority.LATE;

    public void Setup(ScriptableModule.ModuleSetup module) => module.Provides<Features>();

    public async Task Install(ScriptableModule.Resolver resolver)
    {
        var features = await resolver.Register<Features>().ToAsync<Features>();
#if DEVELOPERS
        (await resolver.Get<ICheatButtonsRegistry>()).RegisterAction("Show Feature Selector After Restart", static () => FeaturesUI.ShowFeaturesSelectorOnce = true);
#endif
        features.Configure();
    }
}
