using System.Globalization;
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

    /// <summary>What the next size brings.</summary>
    string Gift { get; }

    float TotalUpgrades { get; }

    bool AtMaxLvl { get; }

    bool InProgress { get; }

    int SecondsUntilFinish { get; }

    /// <summary>How long the player waits for the next level, or still waits.</summary>
    int SecondsToWait { get; }

    /// <summary>The next size is on its way, and so near that nobody sells it.</summary>
    bool IsShortWait { get; }

    /// <summary>It can grow now.</summary>
    bool IsReady { get; }

    bool HasLaterSizes { get; }

    /// <summary>All sizes after the next one, a row each.</summary>
    WidgetState LaterSizes { get; }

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

    [Inject] readonly HeroSkinsModel skins = null!;

    readonly World world;
    readonly UpgradeConstructionsModel upgrades;
    readonly ConstructionsProgressModel builds;
    readonly BoostConstructionsModel boosts;
    readonly ChildHolder actionButton, laterSizes;

    public ConstructionBiomState(World world, UpgradeConstructionsModel upgrades, ConstructionsProgressModel builds, BoostConstructionsModel boosts)
    {
        (this.world, this.upgrades, this.builds, this.boosts) = (world, upgrades, builds, boosts);
        actionButton = Child(BuildButton);
        laterSizes = Child(() => new ColumnWidget { Children = [.. Later.Select(level => new LaterSizeWidget(ConstructionKey, level))], Gap = 14 });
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

    public string Gift => AtMaxLvl ? "" : BiomTexts.GiftOf(ConstructionKey, NextLevel);

    public float TotalUpgrades => Upgrade.TotalUpgradesOnTier;

    public bool AtMaxLvl => Upgrade.UpgradeAvailability.Type == UpgradeAvailabilityType.AtMaxLvl;

    public bool InProgress => Build.InProgress;

    public int SecondsUntilFinish => Build.SecondsUntilFinish;

    public int SecondsToWait => AtMaxLvl ? 0 : InProgress ? SecondsUntilFinish : Build.IsReady ? 0 : Build.ProgressSeconds;

    public bool IsShortWait => Build.InProgress && Build.ProgressSeconds <= ShortWait;

    public bool IsReady => Build.IsReady;

    public bool HasLaterSizes => Later.Any();

    public WidgetState LaterSizes => laterSizes.State;

    public float ConstructionProgressRatio => Build.ProgressSeconds == 0 ? 0 : Math.Clamp((float)SecondsUntilFinish / Build.ProgressSeconds, 0, 1);

    public WidgetState ActionButton => actionButton.State;

    IEnumerable<int> Later => Enumerable.Range(NextLevel + 1, Upgrade.Def.maxLvl - NextLevel);

    UpgradeConstructionModel Upgrade => upgrades.Get(ConstructionKey);

    ConstructionProgressModel Build => builds.Get(ConstructionKey);

    /// <summary>What the building strengthens besides isn't what it is for.</summary>
    BigDoubleBoostDef Growth => Boost.Def.biomUpgrade?.adaptationPercent ?? Boost.Def.GetPrimaryBoost();

    BoostConstructionModel Boost => boosts.Get(ConstructionKey);

    Widget BuildButton()
    {
        if (Upgrade.UpgradeAvailability.Type is UpgradeAvailabilityType.Blocked or UpgradeAvailabilityType.AtMaxLvl) return new EmptyWidget();
        if (IsShortWait) return new EmptyWidget();
        if (Build.InProgress) return new CostEntitledButtonWidget(Build.SkipCost, UiConstants.PopupButtonKeys.SKIP) { Interactable = Build.CanBeSkipped, InCollumn = true, OnBuy = Skip };
        if (!Build.IsReady)
            return new CostEntitledButtonWidget(Upgrade.UpgradePrices, UiConstants.PopupButtonKeys.EVOLVE) { Interactable = Upgrade.UpgradeAvailability.Type == UpgradeAvailabilityType.Available, OnBuy = Start };
        return new PopupButtonWidget(UiConstants.PopupButtonKeys.GROW) { ViewReference = UiConstants.Views.Constructions.GrowButton, IsInteractable = Build.CanBeFinished, OnClick = Complete };
    }

    void Skip()
    {
        if (!Build.CanBeSkipped) return;
        world.Execute(new SkipConstructionProgressCommand(Build.Key));
        Complete();
    }

    void Start()
    {
        if (Upgrade.UpgradeAvailability.Type != UpgradeAvailabilityType.Available) return;
        HeroGrowth.Begin(world, ConstructionKey).Forget();
        if (IsShortWait) Widget.OnClose?.Invoke(); // there is nothing left to tap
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
    public ViewPanel actionButton = new(), laterSizes = new();
}

/// <summary>What a size will cost and bring, once all before it are reached.</summary>
public sealed record LaterSizeWidget(string ConstructionKey, int Level) : Widget;

public interface ILaterSizeState : IViewState
{
    string ConstructionKey { get; }

    int Level { get; }

    string Gift { get; }

    BigDouble Percent { get; }

    string Currency { get; }

    BigDouble Price { get; }
}

public sealed class LaterSizeState(UpgradeConstructionsModel upgrades, ConstructionsModel constructions) : ViewState<LaterSizeWidget>, ILaterSizeState
{
    public override string View => UiConstants.Views.Constructions.LaterSizeView;

    public string ConstructionKey => Widget.ConstructionKey;

    public int Level => Widget.Level;

    public string Gift => BiomTexts.GiftOf(ConstructionKey, Level);

    public BigDouble Percent => Upgrade.Def.SizeAt(Level) ?? BigDouble.Zero;

    public string Currency => Upgrade.Def.upgradePrice.Keys.First();

    public BigDouble Price => Upgrade.SumOfPrices(Currency, Level - 1 - constructions.Get(ConstructionKey).Lvl, Level);

    UpgradeConstructionModel Upgrade => upgrades.Get(ConstructionKey);
}

public sealed class LaterSizeView : AutoView<ILaterSizeState>;

/// <summary>Lets the creature grow, before the player's eyes if it is there.</summary>
public readonly record struct HeroEvolutionFlow(string ConstructionKey) : IFlow;

/// <summary>A hero has grown. Without an entity nobody sees it.</summary>
public readonly record struct HeroEvolutionEventData(Entity heroId, string heroGuid);

static class HeroGrowth
{
    /// <summary>Pays for the next size. If that takes only a moment, nobody has to tap again, nor to come back: it begins as soon as nothing else is shown.</summary>
    public static async Task Begin(World world, string constructionKey)
    {
        var build = world.Get<ConstructionsProgressModel>().Get(constructionKey);
        world.Execute(new RestartConstructionProgressCommand(constructionKey, build.Key));
        if (build.ProgressSeconds > ConstructionProgressModel.Moment) return;
        while (!build.IsFinished && (build.InProgress || App.Current.Navigator is { Count: > 1 } || world.Get<GameData>().IsPlayingGalaxySkirmora || !await world.InitiateFlow(new HeroEvolutionFlow(constructionKey)))) await Wait.NextFrame();
    }
}

static class BiomTexts
{
    const string Mite = "mite", Glowbug = "glowbug", Goldbug = "big_glowbug", Glowdust = "CaveMoney";

    /// <summary>From this size on Glowbugs pay twice as much.</summary>
    const int SizeOfDoublePay = 3;

    /// <summary>What the creature has from a size on. It names what Glowbugs pay before and after, Goldbugs and Mites, with all that he has bought for that.</summary>
    public static string GiftOf(string constructionKey, int level)
    {
        var text = LocalizationService.Localize($"SIGN_NEXT_{constructionKey}_{level}", "");
        if (!text.Contains('{') || World.Default.Get<HeroesModel>().LocationPlayerOrNone is not { } hero) return text;
        var before = PayOf(Glowbug) / (World.Default.Get<ConstructionsModel>().Get(constructionKey).Lvl >= SizeOfDoublePay ? 2 : 1);
        return string.Format(CultureInfo.InvariantCulture, text, Say(before), Say(before * 2), Say(PayOf(Goldbug)), Say(PayOf(Mite)));

        static string Say(BigDouble pay) => BigString.ToString(BigDouble.Round(pay)); // nobody sees a part of one

        BigDouble PayOf(string unit) => Gains.PayOf(World.Default.Get<UnitsModel>().Get(unit), Glowdust, hero);
    }

    /// <summary>On lines of its own.</summary>
    public static string Grown(float before, float after, string gift) =>
        "\n" + string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize("BIOM_GROWN"), (int)MathF.Round(before * 100), (int)MathF.Round(after * 100), gift);
}

public sealed class HeroEvolutionFlowRunner(
    World world, LocationsModel locations, HeroFocusSystem heroes, ConstructionsProgressModel builds, ConstructionsModel constructions, StepAsideSystem aside) : IFlowRunner<HeroEvolutionFlow>
{
    /// <summary>So much farther away the view stands, that one sees the creature grow beside what doesn't.</summary>
    const float RoomToGrow = 2.2f;

    /// <summary>The view is still, and one has seen how small the creature was.</summary>
    const float SecondsBefore = 1;

    /// <summary>So long the view goes out, and so long nothing is said.</summary>
    const float SecondsOut = 1.6f, SecondsToLook = 1.3f;

    /// <summary>Half of what it has grown at: afterwards it stands beside that, not in it.</summary>
    const float HalfHouse = 8;

    /// <summary>From here even a tiny creature gets to its place while the view comes.</summary>
    const float Near = 38;

    public async Task Execute(FlowContext context, HeroEvolutionFlow flow)
    {
        var (build, building) = (builds.Get(flow.ConstructionKey), constructions.Get(flow.ConstructionKey));
        if (!IsDue()) return;
        var guid = locations.Current.PlayerGuid ?? "";
        var hero = heroes.GetFocusHero(guid);
        if (!hero.IsAlive)
        {
            context.Execute(new FinishEvolutionCommand(flow.ConstructionKey));
            context.PublishEvent(new HeroEvolutionEventData(default, guid));
            return;
        }

        var (before, after) = (SizeAt(building.Lvl), SizeAt(building.Lvl + 1));
        var pose = Scenes.Get<GrowthPose>() is { } near && Vector3.Distance(hero.Get<PositionComponent>().position, near.Transform.Position) < Near ? near : null;
        var stage = world.CreateEntity();
        try
        {
            var place = pose?.PlaceFor(after) ?? hero.Get<PositionComponent>().position;
            var (middle, room) = (pose?.MiddleFor(after) ?? place, pose?.ViewFor(after) ?? RoomToGrow * hero.Get<ScaleComponent>().scale);
            GoOut(0);
            await using var view = new Showing(context);
            view.BlockInput();
            await view.FlyTo(stage, pose: place);
            if (view.IsSeen)
            {
                await Wait.Until(() => !aside.IsGoing);
                await Showing.Rest(SecondsBefore);
            }

            if (!IsDue()) return; // meanwhile somebody else has ended it
            context.Execute(new FinishEvolutionCommand(flow.ConstructionKey));
            context.PublishEvent(new HeroEvolutionEventData(hero, guid));
            _ = Tween.Number(0, 1, SecondsOut, GoOut).With(Curves.InOutQuad);
            if (view.IsSeen) await Showing.Rest(SecondsToLook);
            await view.Say("evolution", BiomTexts.Grown(before, after, BiomTexts.GiftOf(flow.ConstructionKey, building.Lvl)), always: true);
            await context.InitiateFlow(new UpgradeConstructionFocusFlow(flow.ConstructionKey, OnlyFeasts: true));
            if (pose is null) return;
            view.UnblockInput(); // who steers goes where he likes
            aside.GoTo(FindRoom(pose.body * after), isAlone: false); // there he can pay for the next size
            await Wait.Until(() => !aside.IsGoing);
            aside.Stay();

            void GoOut(float share) // as much as the creature grows, so the place shrinks around it; what it is measured with is seen whole all the time
            {
                if (!stage.IsAlive) return;
                stage.Set(new PositionComponent { position = middle });
                stage.Set(new FocusScaleComponent { scale = new Vector3(room * (pose is null ? float.Lerp(before / after, 1, share) : 1)) });
            }
        }
        finally
        {
            if (stage.IsAlive) stage.Destroy();
        }

        Vector3 FindRoom(float body) => world.Ground.Nearest(building.Pos - (HalfHouse + body) * Vector3.UnitX, HalfHouse, out var open) ? open : world.FindBeside(building);

        bool IsDue() => build.IsReady;

        float SizeAt(int level) => (building.Def.SizeAt(level) ?? 100).ToFloatUnsafe() / 100;
    }
}

/// <summary>Beside it the creature is measured as it grows. It stands at the edge of what it is measured with.</summary>
public sealed class GrowthPose : Script
{
    /// <summary>Half of the creature, fully grown, with its arms: they would hide the numbers.</summary>
    public float body = 8.8f;

    /// <summary>What it is measured with.</summary>
    public float width = 9;

    /// <summary>So wide is what the view shows of a thing of usual size, less some room at its edges.</summary>
    public float shown = 18.5f;

    /// <summary>So far behind it the view aims, as it is tall.</summary>
    public float behind = 3;

    /// <summary>So far before it the creature stands, fully grown: seen from above, its head is then at its own line.</summary>
    public float before = 3.6f;

    public Vector3 PlaceFor(float size) => Transform.Position + new Vector3(body * size, 0, -before * size);

    /// <summary>Of both together.</summary>
    public Vector3 MiddleFor(float size) => Transform.Position + new Vector3(body * size - width / 2, 0, behind);

    public float ViewFor(float size) => (width + 2 * body * size) / shown;
}
