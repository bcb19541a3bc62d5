using System.Numerics;

namespace Grellix.Game;

/// <summary>Over the popup of a construction that lets the creature grow: how large it is, and the way to the next size.</summary>
public sealed record ConstructionBiomWidget(string ConstructionKey, string? BiomZoneKey, Action? OnClose) : Widget;

public interface IConstructionBiomState : IViewState
{
    string ConstructionKey { get; }

    string BiomZoneKey { get; }

    BigDouble AdaptationPercent { get; }

    BigDouble NextAdaptationPercent { get; }

    float AdaptationRatio { get; }

    float CurrentUpgrades { get; }

    int CurrentLevel { get; }

    int NextLevel { get; }

    float TotalUpgrades { get; }

    bool AtMaxLvl { get; }

    bool InProgress { get; }

    int SecondsUntilFinish { get; }

    /// <summary>How long the player waits for the next level, or still waits.</summary>
    int SecondsToWait { get; }

    /// <summary>The next size is on its way, and so near that nobody sells it.</summary>
    bool IsShortWait { get; }

    /// <summary>All sizes after the next one, with their prices. Empty: there is none.</summary>
    string LaterSizes { get; }

    /// <summary>What is left of the build, from 1 to 0.</summary>
    float ConstructionProgressRatio { get; }

    /// <summary>The creature's, as it is dressed.</summary>
    string Face { get; }

    WidgetState ActionButton { get; }
}

public sealed class ConstructionBiomState : ViewState<ConstructionBiomWidget>, IConstructionBiomState
{
    /// <summary>Seconds. So short a wait passes by itself: nobody sells it.</summary>
    const int ShortWait = 420;

    const int SizesInLine = 2;

    [Inject] readonly HeroSkinsModel skins = null!;

    readonly World world;
    readonly UpgradeConstructionsModel upgrades;
    readonly ConstructionsProgressModel builds;
    readonly BoostConstructionsModel boosts;
    readonly ChildHolder actionButton;

    public ConstructionBiomState(World world, UpgradeConstructionsModel upgrades, ConstructionsProgressModel builds, BoostConstructionsModel boosts)
    {
        (this.world, this.upgrades, this.builds, this.boosts) = (world, upgrades, builds, boosts);
        actionButton = Child(BuildButton);
    }

    public override string View => UiConstants.Views.Constructions.ConstructionBiomView;

    public string Face => skins.Costume ?? "grellixFace";

    public string ConstructionKey => Widget.ConstructionKey;

    public string BiomZoneKey => Widget.BiomZoneKey ?? "";

    public BigDouble AdaptationPercent => Boost.GetBoostCurrentValue(Growth);

    public BigDouble NextAdaptationPercent => Boost.GetBoostNextValue(Growth);

    public float AdaptationRatio => AdaptationPercent.ToFloatUnsafe() / 100;

    public float CurrentUpgrades => Upgrade.CurrentUpgradesOnTier;

    public int CurrentLevel => Boost.Lvl;

    public int NextLevel => Boost.NextLvl;

    public float TotalUpgrades => Upgrade.TotalUpgradesOnTier;

    public bool AtMaxLvl => Upgrade.UpgradeAvailability.Type == UpgradeAvailabilityType.AtMaxLvl;

    public bool InProgress => Build.InProgress;

    public int SecondsUntilFinish => Build.SecondsUntilFinish;

    public int SecondsToWait => AtMaxLvl ? 0 : InProgress ? SecondsUntilFinish : Build.IsReady ? 0 : Build.ProgressSeconds;

    public bool IsShortWait => Build.InProgress && Build.ProgressSeconds <= ShortWait;

    public string LaterSizes => string.Join('\n', Enumerable.Range(NextLevel + 1, Upgrade.Def.maxLvl - NextLevel).Select(SayPriceOf).Chunk(SizesInLine).Select(static line => string.Join(" · ", line)));

    public float ConstructionProgressRatio => Build.ProgressSeconds == 0 ? 0 : Math.Clamp((float)SecondsUntilFinish / Build.ProgressSeconds, 0, 1);

    public WidgetState ActionButton => actionButton.State;

    UpgradeConstructionModel Upgrade => upgrades.Get(ConstructionKey);

    ConstructionProgressModel Build => builds.Get(ConstructionKey);

    /// <summary>What the building strengthens besides isn't what it is for.</summary>
    BigDoubleBoostDef Growth => Boost.Def.biomUpgrade?.adaptationPercent ?? Boost.Def.GetPrimaryBoost();

    BoostConstructionModel Boost => boosts.Get(ConstructionKey);

    /// <summary>No line ends within it.</summary>
    string SayPriceOf(int level)
    {
        var currency = Upgrade.Def.upgradePrice.Keys.First();
        return $"{BigString.ToString(Upgrade.Def.SizeAt(level) ?? BigDouble.Zero)}%:\u00A0<sprite name={currency}>\u00A0{BigString.ToString(Upgrade.SumOfPrices(currency, level - 1 - CurrentLevel, level))}";
    }

    Widget BuildButton()
    {
        if (Upgrade.UpgradeAvailability.Type is UpgradeAvailabilityType.Blocked or UpgradeAvailabilityType.AtMaxLvl) return new EmptyWidget();
        if (IsShortWait) return new EmptyWidget();
        if (Build.InProgress) return new CostEntitledButtonWidget(Build.SkipCost, UiConstants.PopupButtonKeys.SKIP) { Interactable = Build.CanBeSkipped, InCollumn = true, OnBuy = Skip };
        if (!Build.IsReady)
            return new CostEntitledButtonWidget(Upgrade.UpgradePrices, UiConstants.PopupButtonKeys.EVOLVE) { Interactable = Upgrade.UpgradeAvailability.Type == UpgradeAvailabilityType.Available, OnBuy = Start };
        return new PopupButtonWidget(UiConstants.PopupButtonKeys.COMPLETE) { ViewReference = "ui/Popup Button View Small", IsInteractable = Build.CanBeFinished, OnClick = Complete };
    }

    void Skip()
    {
        if (!Build.CanBeSkipped) return;
        world.Execute(new SkipConstructionProgressCommand(Build.Key));
        Complete();
    }

    void Start()
    {
        if (Upgrade.UpgradeAvailability.Type == UpgradeAvailabilityType.Available) world.Execute(new RestartConstructionProgressCommand(ConstructionKey, Build.Key));
    }

    void Complete()
    {
        if (!Build.CanBeFinished) return;
        Widget.OnClose?.Invoke();
        world.InitiateFlowOfTap(new HeroEvolutionFlow(ConstructionKey)).Forget();
    }
}

public sealed class ConstructionBiomView : AutoView<IConstructionBiomState>
{
    public ViewPanel actionButton = new();
}

/// <summary>Lets the creature grow, before the player's eyes if it is there.</summary>
public readonly record struct HeroEvolutionFlow(string ConstructionKey) : IFlow;

/// <summary>A hero has grown. Without an entity nobody sees it.</summary>
public readonly record struct HeroEvolutionEventData(Entity heroId, string heroGuid);

public sealed class HeroEvolutionFlowRunner(LocationsModel locations, HeroFocusSystem heroes, ConstructionsProgressModel builds) : IFlowRunner<HeroEvolutionFlow>
{
    /// <summary>So much farther away the view stands, that one sees the creature grow beside what doesn't.</summary>
    const float RoomToGrow = 2.2f;

    /// <summary>The view is still, and one has seen how small the creature was.</summary>
    const float SecondsBefore = 1;

    /// <summary>From here the creature gets to its place while the view comes.</summary>
    const float Near = 40;

    public async Task Execute(FlowContext context, HeroEvolutionFlow flow)
    {
        var build = builds.Get(flow.ConstructionKey);
        if (!IsDue()) return;
        var guid = locations.Current.PlayerGuid ?? "";
        var hero = heroes.GetFocusHero(guid);
        if (!hero.IsAlive)
        {
            context.Execute(new FinishEvolutionCommand(flow.ConstructionKey));
            context.PublishEvent(new HeroEvolutionEventData(default, guid));
            return;
        }

        hero.Set(new FocusScaleComponent { scale = new Vector3(RoomToGrow * hero.Get<ScaleComponent>().scale) });
        await using var view = new Showing(context);
        view.BlockInput();
        await view.FlyTo(hero, pose: FindPose(hero.Get<PositionComponent>().position));
        hero.Remove<FocusScaleComponent>();
        if (view.IsSeen) await Showing.Rest(SecondsBefore);
        if (!IsDue()) return; // meanwhile somebody else has ended it
        context.Execute(new FinishEvolutionCommand(flow.ConstructionKey));
        context.PublishEvent(new HeroEvolutionEventData(hero, guid));
        await view.Say("evolution", always: true);

        bool IsDue() => build.IsReady;
    }

    /// <summary>Whoever is near is measured.</summary>
    static Vector3? FindPose(Vector3 hero) => Scenes.Get<GrowthPose>()?.Transform.Position is { } place && Vector3.Distance(hero, place) < Near ? place : null;
}

/// <summary>Here the creature is seen as it grows.</summary>
public sealed class GrowthPose : Script;
