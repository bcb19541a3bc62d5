using System.Globalization;

namespace Grellix.Game;

/// <summary>Signs on which the next level of a construction is bought, without a screen in between.</summary>
public abstract class LevelUpWorldState<TWidget> : ViewState<TWidget> where TWidget : ConstructionWorldWidget
{
    readonly World world;

    [Inject] readonly BoostConstructionsModel boosts = null!;
    [Inject] readonly HeroesModel heroes = null!;
    [Inject] readonly CurrenciesModel currencies = null!;
    [Inject] readonly UnitsModel units = null!;

    readonly Computed<ConstructionModel?> construction;
    readonly Computed<UpgradeConstructionModel?> upgradeModel;
    readonly ChildHolder costButton, neededBuilding;

    protected LevelUpWorldState(ConstructionsModel constructions, UpgradeConstructionsModel upgrades, World world)
    {
        this.world = world;
        construction = new Computed<ConstructionModel?>(Lifetime, () => constructions.TryGet(Key, out var found) ? found : null);
        upgradeModel = new Computed<UpgradeConstructionModel?>(Lifetime, () => upgrades.TryGet(Key, out var found) ? found : null);
        costButton = Child(BuildCostButton);
        neededBuilding = Child(() => NeededBuildingWidget.For(Construction));
    }

    public sealed override string View => Construction is { AtMaxLvl: true } ? MaxedView : LevelView;

    public ConstructionModel? Construction => construction.Value;

    public UpgradeConstructionModel? UpgradeModel => upgradeModel.Value;

    public int Lvl => Construction?.Lvl ?? 0;

    public int MaxLvl => Construction?.MaxLvl ?? 0;

    public WidgetState CostButton => costButton.State;

    public int NextLvl => Construction?.NextLvl ?? 1;

    public string Changes => Construction is { AtMaxLvl: false } && heroes.LocationPlayerOrNone is { } hero && boosts.TryGet(Key, out var boost)
        ? string.Join("   ", boost.ListChanges(hero).Select(static change => GainTexts.Describe(change)))
        : "";

    /// <summary>The text that says what else the next level is for: that of the level, or of the fire. Empty: there is none, or it only raises the pay of somebody whom the player has never caught.</summary>
    public string Brings => new[] { $"SIGN_NEXT_{Key}_{NextLvl}", $"SIGN_FIRE_FOR_{Key}" }.FirstOrDefault(static text => LocalizationService.HasKey(text, LocalizationService.LANG_EN)) is { } text && !IsOfStranger(text) ? text : "";

    public WidgetState NeededBuilding => neededBuilding.State;

    public BigDouble Missing => UpgradeModel is { UpgradeAvailability.Currency: { } currency } next
        ? Amounts.MissingOf(next.WholePrices[currency], currency, currencies.Get(currency).Amount, heroes) : BigDouble.Zero;

    public bool IsCaviarMissing => Missing > BigDouble.Zero && UpgradeModel?.UpgradeAvailability.Currency == CurrencyKeys.Caviar;

    protected string Key => Widget.Data.ConstructionKey;

    protected abstract string LevelView { get; }

    protected abstract string MaxedView { get; }

    /// <summary>Where the player is when he buys, for the analytics.</summary>
    protected abstract string ShopName { get; }

    /// <summary>With a building's first level somebody new may come.</summary>
    bool IsOfStranger(string text) => NextLvl > 1 && Construction?.Def.unitsUpgrades is { } paid
        && paid.Keys.Any(prey => !units.Get(prey).WasCaught && LocalizationService.Localize(text).Contains($"<sprite name={prey}>", StringComparison.Ordinal));

    Widget BuildCostButton() => LevelPrice.Build(world, UpgradeModel, Key, ShopName);
}

/// <summary>The button that sells the next level of a construction. There is none while something else is missing; if that is upgrades, it says which.</summary>
static class LevelPrice
{
    /// <param name="use">What the button says besides its price.</param>
    public static Widget Build(World world, UpgradeConstructionModel? next, string key, string shopName, string use = "") =>
        next is not { UpgradeAvailability.Type: not (UpgradeAvailabilityType.Blocked or UpgradeAvailabilityType.AtMaxLvl) }
            ? new EmptyWidget()
            : next.UpgradeAvailability is { Type: UpgradeAvailabilityType.NoEnoughUpgrades, UpgradesCategory: { } category }
            ? new UpgradesSubcategoryRequirementWidget(key, category)
            : new CostButtonWidget(next.UpgradePrices, shopName)
            {
                Use = use,
                Interactable = next.UpgradeAvailability.Type == UpgradeAvailabilityType.Available,
                Building = key,
                OnBuy = () =>
                {
                    if (next.UpgradeAvailability.Type != UpgradeAvailabilityType.Available) return;
                    world.Execute(new UpgradeConstructionCommand(key, 1));
                    world.System<RightMomentSystem>().Built();
                    ShowLevel(world, key).Forget();
                },
            };

    /// <summary>Whoever can pay more at its sign buys on, and sees what all that has brought once he is done. Only a giant comes at once.</summary>
    static async Task ShowLevel(World world, string key)
    {
        if (world.Get<ConstructionsModel>().Get(key).FeatureType != FeatureType.LevelBosses && App.Current.Navigator is not { Count: > 1 })
        {
            await Wait.NextFrame();
            await Wait.Until(() => !world.System<RightMomentSystem>().IsAtPrice);
        }

        await world.InitiateFlowOfTap(new UpgradeConstructionFocusFlow(key));
    }
}

public sealed record CampfireWorldWidget(ConstructionUiDynamicData Data) : ConstructionWorldWidget(Data);

public interface ICampfireWorldState : IViewState
{
    string ConstructionKey { get; }

    string HeatUpgradeKey { get; }

    string RangeUpgradeKey { get; }

    int Lvl { get; }

    int MaxLvl { get; }

    BigDouble PowerCurrentValue { get; }

    BigDouble PowerNextValue { get; }

    BigDouble RangeCurrentValue { get; }

    BigDouble RangeNextValue { get; }

    /// <summary>The text that says what else the next level is for: that of the level, or of the fire.</summary>
    string Brings { get; }

    /// <summary>What those pay who live beside the fire. As a share of that each level would seem to bring less than the one before.</summary>
    string Pay { get; }

    string NextPay { get; }

    WidgetState CostButton { get; }
}

public sealed class CampfireWorldState : LevelUpWorldState<CampfireWorldWidget>, ICampfireWorldState
{
    readonly Computed<CampfireModel?> model;

    [Inject] readonly BoostConstructionsModel boosts = null!;
    [Inject] readonly HeroesModel heroes = null!;

    public CampfireWorldState(CampfiresModel campfires, ConstructionsModel constructions, UpgradeConstructionsModel upgrades, World world) : base(constructions, upgrades, world) =>
        model = new Computed<CampfireModel?>(Lifetime, () => campfires.TryGet(Key, out var found) ? found : null);

    public CampfireModel? Model => model.Value;

    public string ConstructionKey => Key;

    public string HeatUpgradeKey => "Heat_Power";

    public string RangeUpgradeKey => "Heat_Range";

    public BigDouble PowerCurrentValue => Model?.CurrentHeatBoostValue ?? BigDouble.Zero;

    public BigDouble PowerNextValue => Model?.NextHeatBoostValue ?? BigDouble.Zero;

    public BigDouble RangeCurrentValue => Model?.HeatRadius ?? BigDouble.Zero;

    public BigDouble RangeNextValue => Model?.NextHeatRadius ?? BigDouble.Zero;

    public string Pay => BigString.ToStringWithContext(Pays.Now, Pays.Next);

    public string NextPay => BigString.ToStringWithContext(Pays.Next, Pays.Now);

    /// <summary>In what the fire costs.</summary>
    (BigDouble Now, BigDouble Next) Pays => boosts.TryGet(Key, out var boost) && boost.FindMorePay() is var (prey, times) && heroes.LocationPlayerOrNone is { } hero && UpgradeModel?.WholePrices.Keys.FirstOrDefault() is { } currency
        ? (Gains.PayOf(prey, currency, hero), Gains.PayOf(prey, currency, hero) * times) : default;

    protected override string LevelView => UiConstants.Views.World.CampfireWorldView;

    protected override string MaxedView => UiConstants.Views.World.CampfireWorldViewMaxed;

    protected override string ShopName => "Campfire";
}

public sealed class CampfireWorldView : AutoView<ICampfireWorldState>
{
    public ViewPanel costButton = new();

    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("power_upgrade_key", () => State.HeatUpgradeKey, "Heat_Power"),
        this.Variable("current_value", () => State.PowerCurrentValue),
        this.Variable("next_value", () => State.PowerNextValue),
    ];
}

public sealed record AmplifierWorldWidget(ConstructionUiDynamicData Data) : ConstructionWorldWidget(Data);

public interface IAmplifierWorldState : IViewState
{
    string ConstructionKey { get; }

    int Lvl { get; }

    int MaxLvl { get; }

    /// <summary>It can't be built yet.</summary>
    bool Locked { get; }

    /// <summary>The level that is sold.</summary>
    int NextLvl { get; }

    /// <summary>All that it changes of the creature, from now to then.</summary>
    string Changes { get; }

    /// <summary>So much more the next level costs than the player has.</summary>
    BigDouble Missing { get; }

    /// <summary>It is Caviar, of which nobody knows at first where it comes from.</summary>
    bool IsCaviarMissing { get; }

    WidgetState CostButton { get; }

    WidgetState NeededBuilding { get; }
}

public sealed class AmplifierWorldState(ConstructionsModel constructions, UpgradeConstructionsModel upgrades, World world)
    : LevelUpWorldState<AmplifierWorldWidget>(constructions, upgrades, world), IAmplifierWorldState
{
    /// <summary>Of the tutorial: from then on their button is in the corner.</summary>
    public const int StageOfUpgrades = 3;

    public string ConstructionKey => Key;

    public bool Locked => Construction is not { CanBuild: true };

    protected override string LevelView => UiConstants.Views.World.AmplifierWorldView;

    protected override string MaxedView => UiConstants.Views.World.AmplifierWorldViewMaxed;

    protected override string ShopName => "Amplifier";
}

public sealed class AmplifierWorldView : AutoView<IAmplifierWorldState>
{
    public ViewPanel costButton = new();
    public ViewPanel neededBuilding = new();

    protected override AutoViewVariableBinding[] Variables => [this.Variable("is_locked", () => State.Locked)];
}

public sealed record WinterBaseWorldWidget(ConstructionUiDynamicData Data) : ConstructionWorldWidget(Data);

public interface IWinterBaseWorldState : IViewState
{
    string ConstructionKey { get; }

    int Lvl { get; }

    int MaxLvl { get; }

    /// <summary>The level that is sold.</summary>
    int NextLvl { get; }

    /// <summary>All that it changes of the creature, from now to then.</summary>
    string Changes { get; }

    WidgetState CostButton { get; }
}

public sealed class WinterBaseWorldState(ConstructionsModel constructions, UpgradeConstructionsModel upgrades, World world)
    : LevelUpWorldState<WinterBaseWorldWidget>(constructions, upgrades, world), IWinterBaseWorldState
{
    public string ConstructionKey => Key;

    protected override string LevelView => UiConstants.Views.World.WinterBaseView;

    protected override string MaxedView => UiConstants.Views.World.WinterBaseViewMaxed;

    protected override string ShopName => Key;
}

public sealed class WinterBaseWorldView : AutoView<IWinterBaseWorldState>
{
    public ViewPanel costButton = new();

    protected override AutoViewVariableBinding[] Variables => [this.Variable("level_style", () => State.Lvl.ToString(CultureInfo.InvariantCulture), "0")];
}
