using System.Numerics;

namespace Grellix.Game;

/// <summary>The planet is won.</summary>
public readonly record struct OpenMinigameVictoryPopupFlow : IFlow;

/// <summary>Shows how far the creature has come there, and what it brings home.</summary>
public sealed record MinigameVictoryPopupWidget(FlowContext flowContext) : Widget
{
    public IReadOnlyList<GeneralCurrency> Load { get; set; } = [];

    public Action? OnClose { get; set; }
}

public interface IMinigameVictoryPopupState : IViewState
{
    string Key { get; }

    string PlanetNumber { get; }

    /// <summary>Whose catch has won it.</summary>
    string Giant { get; }

    string GiantName { get; }

    bool HasCargo { get; }

    /// <summary>What one buys with that, and where.</summary>
    string CargoUse { get; }

    /// <summary>Whoever wins his first one reads what it is.</summary>
    bool HasToken { get; }

    WidgetState CargoPanel { get; }

    WidgetState RewardsPanel { get; }

    void Claim();
}

public sealed class MinigameVictoryPopupState : ViewState<MinigameVictoryPopupWidget>, IMinigameVictoryPopupState
{
    [Inject] readonly MinigamesModel minigames = null!;
    [Inject] readonly CurrenciesModel currencies = null!;
    [Inject] readonly UpgradesModel upgrades = null!;

    readonly ChildHolder cargo, rewards;

    public MinigameVictoryPopupState()
    {
        cargo = Child(() => RunPages.Cargo(Widget.Load));
        rewards = Child(() => new GridFlowWidget
        {
            Children = [.. Planet.Rewards.Select(Show).OfType<Widget>()],
            MostPerLine = 4,
            MainAlignment = Alignment.Center,
            CrossAlignment = Alignment.Center,
            Gap = new(16),
        });
    }

    public override string View => UiConstants.Views.Minigame.MinigameVictoryPopupView;

    public string Key => Planet.Key;
    public string PlanetNumber => $"#{minigames.CurrentModelIndex + 1}";
    public string Giant => Planet.FinalBossKey;
    public string GiantName => LocalizationService.Localize(Giant, Giant);
    public bool HasCargo => Widget.Load.Count > 0;
    public string CargoUse => HasCargo ? RewardUses.AboutCurrency(Widget.Load[0].key) : "";
    public bool HasToken => Planet.Rewards.Exists(static drop => drop is CurrencyDropDef { currency: CurrencyKeys.MinigameReviveToken });
    public WidgetState CargoPanel => cargo.State;
    public WidgetState RewardsPanel => rewards.State;

    MinigameModel Planet => minigames.CurrentModel!;

    /// <summary>However the page closes, what it shows is his.</summary>
    public void Claim() => Widget.OnClose?.Invoke();

    protected override void InitState() => Context.Route?.OnBack(Lifetime, Claim);

    Widget? Show(DropDef drop) => drop switch
    {
        CurrencyDropDef money => new UniversalCurrencyRewardWidget(new RewardSlot(RewardType.Currency, money.currency, null, currencies.CalculateAmount(money), false)),
        UpgradeDropDef def when upgrades.TryGet(def.key, out var upgrade) => new UniversalUpgradeRewardWidget(
            new RewardSlot(RewardType.Upgrade, upgrade.Key, upgrade.UpgradeDisplayKey, upgrade.UpgradeDeltaValue, upgrade.BoostIsPercent), new()),
        _ => null,
    };
}

public sealed class MinigameVictoryPopupView : AutoView<IMinigameVictoryPopupState>
{
    public ViewPanel rewardsPanel = new(), cargoPanel = new();

    protected override AutoViewEventBinding[] Events => [this.Event("claim", () => State.Claim()), this.Event("close", () => State.Claim())];
}

/// <summary>Books the won planet with all that it pays, shows it, gives it, and brings the creature home or to the next one.</summary>
public sealed class OpenMinigameVictoryPopupFlowRunner(
    World world, MinigamesModel minigames, TimedEventsModel events, HeroesModel heroes, CurrenciesModel currencies, UnitsModel units, ConstructionFocusSystem constructions, BlockInputSystem input, IAnalytics analytics,
    ISoundEffectService sounds, TemplateCache templates, ConstructionsModel buildings, MedalUpgradesModel medals)
    : IFlowRunner<OpenMinigameVictoryPopupFlow>
{
    const string Key = "minigame-victory-flow", Shop = "minigame_victory", MedalHall = "medal_shop";

    /// <summary>The creature leaps among confetti, and one reads whom it has caught, before the page covers it.</summary>
    const float SecondsToSee = 2.5f;

    /// <summary>And so far from it more of them fly up, one after the other.</summary>
    const float AroundHim = 14;
    const int Bursts = 5;

    /// <summary>Of the view at the jar.</summary>
    const float JarScale = 0.9f;

    public async Task Execute(FlowContext context, OpenMinigameVictoryPopupFlow flow)
    {
        if (minigames.CurrentModel is not { IsFinished: false } planet) return;
        var load = planet.GetCurrencies();
        var sky = planet.EventModel;
        var payable = medals.FindPayable();
        TimedEventModel? open = null;
        var fliesOn = false;
        try
        {
            input.BlockInput();
            Book(context, planet, load);
            templates.Celebrate(heroes.MinigamePlayer.Position, sounds);
            world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.GIANT_CAUGHT, LocalizationService.Localize(planet.FinalBossKey, planet.FinalBossKey)));
            for (var burst = 0; burst < Bursts; burst++)
            {
                var (sin, cos) = MathF.SinCos(burst * MathF.Tau * 2 / Bursts); // across from the last one, and so on
                templates.ThrowConfetti(heroes.MinigamePlayer.Position + new Vector3(cos, 0, sin) * AroundHim);
                await Wait.Seconds(SecondsToSee / Bursts);
            }

            await RunPages.WhileItStands(context, "Victory", async () =>
            {
                await NavigatorRoutes.PushMinigameVictoryPopup(context.RootNavigator, context, load);
                await context.InitiateFlow(new DropOpeningFlow());
                Report(planet, sky, load);
                open = FindOpen(sky); // when he is at home, the next one may have begun
                if (sky is { GalaxyConquered: true }) await context.InitiateFlow(new OpenMinigameGalaxyConqueredPopupFlow());
                else if (open is not null) fliesOn = await context.InitiateFlow(new OpenMinigameNewPlanetUnlockedPopupFlow(sky), false);
            });
        }
        finally
        {
            if (!fliesOn) await context.InitiateFlow(new FlyHomeFlow(EmptyCargo: false));
        }

        if (sky is { GalaxyConquered: true }) await ShowInJar(context, planet.FinalBossKey, sky);
        if (fliesOn) await context.InitiateFlow(new FlyToPlanetFlow(sky!, sky!.PlanetsFinished));
        else if (open is not null) await ShowWhatIsNext(context, open, sky!, payable); // else its last page comes
    }

    /// <summary>Who is caught for the first time is seen in the jar beside the launch pad, if he sits there already.</summary>
    async Task ShowInJar(FlowContext context, string giant, MinigameEventModel sky)
    {
        if (!units.TryGet(giant, out var caught) || caught.CaughtCount != 1 || !events.TryGet(sky.TimedEventKey, out var timedEvent) || timedEvent.Construction is not { } padKey) return;
        var pad = constructions.GetFocusConstruction(padKey);
        if (!pad.IsAlive || pad.Get<SceneObjectComponent>().sceneObject.Find("Jar of giants") is not { } jar || jar.Find(giant) is null) return;
        var place = world.CreateEntity();
        place.Set(new PositionComponent { position = jar.Transform.Position });
        place.Set(new FocusScaleComponent { scale = new(JarScale) });
        try
        {
            await using var view = new Showing(context);
            if (await view.FlyTo(place)) await view.SayForAWhile(UiConstants.FocusMessages.InJar, giant, "");
        }
        finally
        {
            if (place.IsAlive) place.Destroy();
        }
    }

    /// <summary>The planets pay their milestones when they are shown. Who can't fly on now gets them without that page, and hears what the flight is good for at home.</summary>
    /// <param name="context">Of this flow.</param>
    /// <param name="open">The event.</param>
    /// <param name="sky">Its planets.</param>
    /// <param name="before">What he could buy in the medal hall before the flight. Only another one is news.</param>
    async Task ShowWhatIsNext(FlowContext context, TimedEventModel open, MinigameEventModel sky, MedalUpgradeModel? before)
    {
        if (sky.NextPlanet is { } next && currencies.Get(next.costCurrency).IsEnough(next.cost))
        {
            await context.InitiateFlow(new OpenMinigamePlanetSelectionPopupFlow(open));
            return;
        }

        context.Execute(new ClaimEventPlanetsCommand(open.Key));
        await context.InitiateFlow(new DropOpeningFlow());
        if (buildings.Get(MedalHall).Lvl > 0 && medals.FindPayable() is { } medal && medal != before) world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.MEDAL, string.Join(", ", medal.UpgradePrices.Select(static price => Amounts.Say(BigString.ToString(price.Value), price.Key)))));
        else if (sky.NextPlanet is not null) world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.TICKETS_LATER));
    }

    /// <summary>The time of the sky may have run out during the run.</summary>
    TimedEventModel? FindOpen(MinigameEventModel? sky) => events.TryGet(sky?.TimedEventKey, out var timedEvent) && timedEvent is { IsActive: true, Expired: false } ? timedEvent : null;

    /// <summary>All in one transaction. The reward waits in the queue until it is claimed, or until the next start.</summary>
    void Book(FlowContext context, MinigameModel planet, List<GeneralCurrency> load)
    {
        var drops = GeneralDropFlowRunner.BuildDrops(context, planet.Rewards, load);
        var batch = new BatchCommand();
        batch.Add(new HandleMinigameStateCommand(MinigameState.Finish));
        batch.Add(new MinigameEventFinishPlanetCommand());
        batch.Add(new RemoveHeroCargoCurrenciesCommand(heroes.MinigamePlayer.Guid, load.ConvertAll(static held => held.key)));
        if (drops.Count > 0)
            batch.Add(new QueueDropCommand(Drop.LootBox("lootbox", Key, [.. drops]), DropSourceType.InGame, Shop, Key, NewCollectScreen: true, ScreenType.General));
        context.Execute(batch);
    }

    void Report(MinigameModel planet, MinigameEventModel? sky, List<GeneralCurrency> load)
    {
        if (sky is null) return;
        foreach (var drop in sky.GetRewards(sky.CurrentPlanetIndex, planet).OfType<CurrencyDropDef>()) Send(drop.currency, currencies.CalculateAmount(drop));
        foreach (var (key, amount) in load) Send(key, amount);

        void Send(string key, BigDouble amount)
        {
            if (currencies.TryGet(key, out var currency))
                analytics.Send(new TransactionEvent(TransactionEvent.NewId(), Shop, AnalyticsNumbers.ToLong(amount), currency, "EventReward", sky.Key));
        }
    }
}
