/*
 * Fills the developers' console with a speed toggle, a grant for each currency and a free level
 * for each construction. Install awaits the registry, the world and the definitions first, because
 * the buttons are built from them.
 */
namespace Grellix.Game;

/// <summary>Buttons in the developers' console that save playing up to what is to be tried out.</summary>
sealed class DeveloperButtonsModule : ScriptableModule, IScriptableModuleWithPriority
{
    const int COINS = 1000, FAST = 5;

    public int Priority => ScriptableModulePriority.LATE;

    public override void Setup(ModuleSetup module)
    {
    }

    public override async Task Install(Resolver resolver)
    {
        var buttons = await resolver.Get<ICheatButtonsRegistry>();
        var world = await resolver.Get<World>();
        var constructions = await resolver.Get<ConstructionsModel>();

        // Toggles: 1 becomes 5, and a factor other than 1 goes back to 1.
        buttons.RegisterAction($"{FAST} times as fast", static () => TimeScale.DeveloperFactor = TimeScale.DeveloperFactor == 1 ? FAST : 1);
        foreach (var currency in (await resolver.Get<LookupCollection<CurrencyDef>>()).Items)
            buttons.RegisterCommand($"+{COINS} {Title(currency.key)}", () => new OpenCurrencyDropCommand(Drop.BigDouble("currency", currency.key, COINS)));
        foreach (var construction in (await resolver.Get<LookupCollection<ConstructionDef>>()).Items)
            buttons.RegisterAction($"+1 {Title(construction.key)}", () =>
            {
                // Checked at the press, so a construction that the model doesn't hold, or one
                // already at MaxLvl, executes nothing.
                if (constructions.TryGet(construction.key, out var built) && built.Lvl < built.MaxLvl) world.Execute(new UpgradeConstructionFreeCommand(construction.key, 1));
            });
    }

    static string Title(string key) => LocalizationService.Localize(key, key);
}
