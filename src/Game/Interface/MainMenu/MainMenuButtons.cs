/*
 * Puts four buttons on the main menu: upgrades, settings, statistics and shop. Each has a widget,
 * a state that works out from the models what is to be seen, and a view that binds the state's
 * values and hands taps back to it. The states mostly compute on every read, so they have nothing
 * to keep in step; only the upgrades state remembers a value, whether its hand is pointing. That
 * one is renewed by Point, which the view calls from its Update. The shop state instead registers
 * a condition for its gift mark in InitState, and asks for that mark when it is read.
 */
namespace Grellix.Game;

/// <summary>Opens the upgrades of the nest.</summary>
public sealed record MainMenuUpgradesButtonWidget : Widget;

public interface IMainMenuUpgradesButtonState : IViewState
{
    bool UpgradesButtonVisible { get; }

    /// <summary>A hand points to it, while the line at the top speaks of it. It goes as soon as the player hunts, and comes twice at most.</summary>
    bool UpgradesTutorialVisible { get; }

    /// <summary>Also for Gems.</summary>
    bool HasAnyUpgrades { get; }

    /// <summary>There are some for other money, and nothing else is marked.</summary>
    bool IsHopping { get; }

    int VisibilityState { get; }

    /// <summary>Called in each frame.</summary>
    void Point();

    void OpenUpgrades();
}

public sealed class MainMenuUpgradesButtonState : ViewState<MainMenuUpgradesButtonWidget>, IMainMenuUpgradesButtonState
{
    const int MostPointers = 2;

    readonly Atom<bool> isPointing;

    [Inject] readonly UpgradesModel upgrades = null!;
    [Inject] readonly LocationsModel locations = null!;
    [Inject] readonly GamePropertiesModel properties = null!;
    [Inject] readonly TutorialsModel tutorials = null!;
    [Inject] readonly GuidanceModel guidance = null!;
    [Inject] readonly NextPurchase purchase = null!;
    [Inject] readonly World world = null!;

    /// <summary>
    /// Made here and not at the field, since a field initializer can't reach the instance's
    /// Lifetime.
    /// </summary>
    public MainMenuUpgradesButtonState() => isPointing = new(Lifetime, false);

    public override string View => UiConstants.Views.MainMenu.UpgradesButtonView;

    /// <summary>It doesn't lead to an empty menu either, as it would in a far place.</summary>
    public bool UpgradesButtonVisible => properties.Get(GameProperties.Booleans.UpgradesButtonUnlocked)
        && upgrades.GetUpgradesByConstruction(locations.Current.HomeConstruction).Exists(static upgrade => upgrade.IsUnlocked); // each land's home sells its own

    public bool UpgradesTutorialVisible => isPointing.Value;

    /// <summary>
    /// Asks the same home as the button's visibility does, but for upgrades that are for sale, not
    /// merely unlocked. It doesn't look at the property that unlocks the button, so true here
    /// doesn't mean that the button is visible.
    /// </summary>
    public bool HasAnyUpgrades => upgrades.GetUpgradesByConstruction(locations.Current.HomeConstruction).Exists(static upgrade => upgrade.IsForSale);

    /// <summary>
    /// A called mark or any new one in the container stops the hopping. If no container is found
    /// the pattern can't match, and the purchase alone decides.
    /// </summary>
    public bool IsHopping => purchase.CallsTo(locations.Current.HomeConstruction) && Context.Find<IMainMenuContainerState>() is not { Marks: { Called: not null } or { IsAnyNew: true } };

    public int VisibilityState => tutorials.CurrentTutorialUIStage;

    public void Point()
    {
        // All must hold at once: nothing covers the button, the next step is to buy and has no
        // place, there is no guest, and no hunt is on. A missing guidance step makes it false,
        // while a missing construction system counts as not hunting.
        var isDue = !Context.IsCovered() && guidance is { Next: { Kind: StepKind.Buy, Place: null }, Guest: "" } && world.System<ConstructionUiDynamicDataSystem>() is not { IsHunting: true };
        // Goes on only when the hand has to change, so a frame without change costs no count. The
        // limit is asked only when it would appear, so it can still go once the limit is reached.
        // With a count of 0 it appears and makes it 1, goes, appears again and makes it 2; the
        // third time 2 >= 2 returns and it stays away.
        if (isDue == isPointing.Value || isDue && properties.Get(GameProperties.Ints.UpgradesShown) >= MostPointers) return;
        isPointing.Value = isDue;
        // Counted when it appears, not when it goes, so even a hand seen for one frame uses up one
        // of the two.
        if (isDue) world.Execute(new IncrementGamePropertyIntCommand(GameProperties.Ints.UpgradesShown, 1));
    }

    public void OpenUpgrades() => world.OpenUpgrades();
}

public sealed class MainMenuUpgradesButtonView : AutoView<IMainMenuUpgradesButtonState>
{
    protected override AutoViewVariableBinding[] Variables => [this.Variable("ui_state", () => State.VisibilityState)];

    protected override AutoViewEventBinding[] Events => [this.Event("open_upgrades_clicked", () => State.OpenUpgrades())];

    protected override void Update()
    {
        // Update can run while no state is attached, and State must not be touched then.
        if (HasState) State.Point();
        Element.HopIfNew(nameof(HudButton.Upgrades));
    }
}

/// <summary>Opens the settings, from the first second on.</summary>
public sealed record MainMenuSettingsButtonWidget : Widget;

public interface IMainMenuSettingsButtonState : IViewState
{
    int VisibilityState { get; }

    void OpenSettings();
}

public sealed class MainMenuSettingsButtonState(World world) : ViewState<MainMenuSettingsButtonWidget>, IMainMenuSettingsButtonState
{
    [Inject] readonly TutorialsModel tutorials = null!;
    [Inject] readonly GameData gameData = null!;

    public override string View => UiConstants.Views.MainMenu.SettingsButtonView;

    /// <summary>
    /// In that galaxy the stage of the tutorial is left out, and the view gets 0 whatever the stage
    /// is.
    /// </summary>
    public int VisibilityState => gameData.IsPlayingGalaxySkirmora ? 0 : tutorials.CurrentTutorialUIStage;

    /// <summary>
    /// Nothing here waits for the flow to end.
    /// </summary>
    public void OpenSettings() => world.InitiateFlowOfTap(new OpenSettingsFlow()).Forget();
}

public sealed class MainMenuSettingsButtonView : AutoView<IMainMenuSettingsButtonState>
{
    /// <summary>
    /// This variable has its own name, unlike the "ui_state" of the upgrades and shop buttons, so
    /// the binding can't simply be copied from them.
    /// </summary>
    protected override AutoViewVariableBinding[] Variables => [this.Variable("ui_state_settings_btn", () => State.VisibilityState)];

    protected override AutoViewEventBinding[] Events => [this.Event("open_settings_clicked", () => State.OpenSettings())];
}

/// <summary>Opens the statistics. Nobody needs them before there is a menu for such things.</summary>
public sealed record MainMenuStatsButtonWidget : Widget;

public interface IMainMenuStatsButtonState : IViewState
{
    bool IsShown { get; }

    void OpenStats();
}

public sealed class MainMenuStatsButtonState(World world) : ViewState<MainMenuStatsButtonWidget>, IMainMenuStatsButtonState
{
    public override string View => UiConstants.Views.MainMenu.StatsButtonView;

    /// <summary>
    /// Hidden only if a container is found and says it has no fold. Without a container the button
    /// is shown.
    /// </summary>
    public bool IsShown => Context.Find<IMainMenuContainerState>() is not { HasFold: false };

    public void OpenStats() => world.InitiateFlowOfTap(new OpenStatsFlow()).Forget();
}

public sealed class MainMenuStatsButtonView : AutoView<IMainMenuStatsButtonState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("open_stats_clicked", () => State.OpenStats())];
}

/// <summary>Opens the shop, as soon as it has something to offer.</summary>
public sealed record MainMenuShopButtonWidget : Widget;

public interface IMainMenuShopButtonState : IViewState
{
    bool IsShown { get; }

    /// <summary>A gift waits.</summary>
    bool HasMension { get; }

    bool IsSale { get; }

    int VisibilityState { get; }

    void Open();
}

public sealed class MainMenuShopButtonState(World world) : ViewState<MainMenuShopButtonWidget>, IMainMenuShopButtonState
{
    [Inject] readonly GamePropertiesModel properties = null!;
    [Inject] readonly StoreItemsModel items = null!;
    [Inject] readonly StoreGiftsModel gifts = null!;
    [Inject] readonly ContextualOffersModel offers = null!;
    [Inject] readonly TutorialsModel tutorials = null!;

    public override string View => UiConstants.Views.MainMenu.ShopButtonView;

    /// <summary>
    /// An empty shop hides the button even when it is unlocked: at least one item must be available
    /// in its category.
    /// </summary>
    public bool IsShown => Context.HasCome(HudButton.Shop) && properties.Get(GameProperties.Booleans.ShopIapButtonUnlocked) && items.AllValues.Exists(static item => item.IsAvailableInCategory);

    /// <summary>
    /// The gifts are asked here as well as the mark, so without a ready gift nothing is shown,
    /// whatever the mark says.
    /// </summary>
    public bool HasMension => IsGiftReady && Context.IsMarked(HudMark.Gift);

    public bool IsSale => offers.IsSale;

    public int VisibilityState => tutorials.CurrentTutorialUIStage;

    /// <summary>
    /// One and the same gift must be both ready and available. A ready one that isn't available and
    /// an available one that isn't ready don't add up.
    /// </summary>
    bool IsGiftReady => gifts.Values.Exists(static gift => gift is { IsReady: true, IsAvailable: true });

    /// <summary>
    /// Hands over a condition, not its present value, so it can be asked again as gifts change.
    /// IsShown is part of it, so that a hidden button doesn't claim the mark.
    /// </summary>
    protected override void InitState() => Context.Register(HudMark.Gift, () => IsShown && IsGiftReady);

    public void Open() => world.InitiateFlowOfTap(new OpenIAPStoreFlow(new ShopAnalyticsData("main_menu", "main_shop", ""))).Forget();
}

public sealed class MainMenuShopButtonView : AutoView<IMainMenuShopButtonState>
{
    protected override AutoViewVariableBinding[] Variables => [this.Variable("ui_state", () => State.VisibilityState)];

    protected override AutoViewEventBinding[] Events => [this.Event("open", () => State.Open())];

    protected override void Update() => Element.HopIfNew(nameof(HudButton.Shop));
}
