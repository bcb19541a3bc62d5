namespace Grellix.Game;

/// <summary>Buttons of one feature in the developers' console. Such classes are found by scanning; their constructors get models and services.</summary>
interface IDeveloperButtons
{
    void Register(ICheatButtonsRegistry buttons, World world);
}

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
        if (!DebugConsole.IsEnabled) return;
        var buttons = await resolver.Get<ICheatButtonsRegistry>();
        var world = await resolver.Get<World>();
        var constructions = await resolver.Get<ConstructionsModel>();
        var locations = await resolver.Get<LocationsModel>();

        void ReadContentAgain()
        {
            DebugConsole.Close();
            ReadAgain(locations.Current.LocationScene).Forget();
        }

        buttons.RegisterAction("Read content again (F5)", ReadContentAgain);
        Frame.On(FrameStep.Scripts, await resolver.Get<Lifetime>(), () =>
        {
            if (Input.IsPressed(KeyCode.F5)) ReadContentAgain();
        });

        if ((await resolver.Get<LookupCollection<LocationDef>>()).Items is { Count: > 1 } places)
            foreach (var place in places.Where(static place => place.key != CoreConstants.Locations.MINIGAME))
                buttons.In(ConsoleGroups.Places).RegisterAction($"Go to {place.key}", () =>
                {
                    world.Execute(new RequestLocationChangeCommand(place.key));
                    if (locations.Current.Key == place.key) DebugConsole.Close();
                    else world.Open(new InitializeLocationFlow()); // a player sees his rewards before he leaves
                });

        foreach (var type in typeof(DeveloperButtonsModule).Assembly.GetTypes())
            if (type.IsAssignableTo(typeof(IDeveloperButtons)) && type.IsClass)
                (await resolver.CreateInstance<IDeveloperButtons>(type)).Register(buttons, world);

        buttons.In(ConsoleGroups.Clock).RegisterAction($"{FAST} times as fast", static () => TimeScale.DeveloperFactor = TimeScale.DeveloperFactor == 1 ? FAST : 1);
        foreach (var currency in (await resolver.Get<LookupCollection<CurrencyDef>>()).Items)
            buttons.In(ConsoleGroups.Currencies).Known(currency.key).RegisterCommand($"+{COINS} {Title(currency.key)}", () => new OpenCurrencyDropCommand(Drop.BigDouble("currency", currency.key, COINS)));
        foreach (var construction in (await resolver.Get<LookupCollection<ConstructionDef>>()).Items)
            buttons.In(ConsoleGroups.Buildings).Known(construction.key).RegisterAction(OneMore(construction.key), () =>
            {
                if (constructions.Exists(construction.key, out var built) && built.Lvl < built.MaxLvl) world.Execute(new UpgradeConstructionFreeCommand(construction.key, 1));
            });
    }

    /// <summary>Enters the place anew with what its files say now. Only tables need a new start.</summary>
    static async Task ReadAgain(string place)
    {
        Assets.Reopen();
        LocalizationService.Configure(Assets.Find<LocalizationPage>("Localizations").Select(Assets.Load<LocalizationPage>));
        await NavigatorRoutes.NewRootMainMenu(App.Current.FlowContext.RootNavigator);
        await AssetUtils.LoadSceneAsync(place);
        await Wait.NextFrame();
        await AssetUtils.LoadSceneAsync(CoreConstants.DROP_ANIMATION_SCENE, additive: true);
    }

    /// <summary>Name of the button for a building's next level.</summary>
    internal static string OneMore(string construction) => $"+1 {Title(construction)}";

    /// <summary>Name of something that has a row in a table.</summary>
    internal static string Title(string key) => LocalizationService.Localize(key, key);
}
