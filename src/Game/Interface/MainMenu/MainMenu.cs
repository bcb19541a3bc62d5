using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>The main currencies, the quests, and all signs over the world.</summary>
public sealed record MainMenuWidget : Widget
{
    public static readonly GlobalKey<MainMenuState> GlobalKey = new();

    public MainMenuWidget() => Key = GlobalKey;

    /// <summary>A page or the opened menu covers the world: he sees neither who strikes him nor whom he could catch.</summary>
    public static bool IsWorldCovered => App.Current.Navigator is { Count: > 1 } || GlobalKey.Current is { IsMenuOpen: true };
}

public interface IMainMenuState : IViewState
{
    /// <summary>By the names of their places in the template.</summary>
    IReadOnlyDictionary<string, ChildHolder?> Panels { get; }

    /// <summary>What lies behind "More" is seen.</summary>
    bool IsMenuOpen { get; }

    /// <summary>Of the button with their list. While the player hunts, the line at the top says enough.</summary>
    float QuestsOpacity { get; }

    /// <summary>Takes a tap on its place while it is only just coming back.</summary>
    Func<Vector2, bool>? TapQuests { get; set; }
}

public sealed class MainMenuState : ViewState<MainMenuWidget>, IMainMenuState
{
    readonly CurrenciesModel currencies;
    readonly GameData gameData;
    readonly Computed<HeroModel?> playerHero;
    readonly Computed<bool> isInWinter;
    readonly Atom<float> questsOpacity = new(1);
    readonly Atom<string> sold = new("");
    readonly CounterPlaces places = new();
    int sales;

    [Inject] readonly World world = null!;
    [Inject] readonly ConstructionsModel constructions = null!;
    [Inject] readonly TutorialsModel tutorials = null!;
    [Inject] readonly BiomsModel bioms = null!;
    [Inject] readonly MinigamesModel minigames = null!;
    [Inject] readonly GuidanceModel guidance = null!;

    public MainMenuState(CurrenciesModel currencies, HeroesModel heroes, GameData gameData)
    {
        (this.currencies, this.gameData) = (currencies, gameData);
        playerHero = new Computed<HeroModel?>(Lifetime, () => heroes.LocationPlayerOrNone);
        isInWinter = new Computed<bool>(Lifetime, () => gameData.IsInWinter);
        Panels = new Dictionary<string, ChildHolder?>
        {
            ["PrimaryCurrencies"] = Child(BuildPrimaryCurrencies),
            ["QuestsPanel"] = Child(static () => new QuestPanelWidget()),
            ["QuestsToast"] = Child(static () => new QuestReworkToastWidget()),
            ["TemperaturePanel"] = Child(static () => new TemperatureWidget()),
            ["WorldUi"] = Child(static () => new MainMenuDynamicWidget()),
        };
    }

    public override string View => UiConstants.Views.MainMenu.OldMainMenu;

    /// <summary>Where the icons of all currencies are, for what flies to them.</summary>
    public IViewPositionRegistry CurrenciesRegistry { get; } = new ViewPositionRegistry();

    public HeroModel? PlayerHero => playerHero.Value;

    /// <summary>The money that he has just sold, if the row doesn't count it anyway: for a moment it does.</summary>
    public string Sold => sold.Value;

    /// <summary>What the line asks for, as long as that is read.</summary>
    public string Needed => QuestReworkToastWidget.GlobalKey.Current is { StepsBack: true } ? "" : guidance.Needed;

    public IReadOnlyDictionary<string, ChildHolder?> Panels { get; }

    public bool IsMenuOpen => Context.Find<IMainMenuContainerState>() is { IsMenuOpen: true };

    public float QuestsOpacity { get => questsOpacity.Value; set => questsOpacity.Value = value; }

    public Func<Vector2, bool>? TapQuests { get; set; }

    protected override void InitState() => world.Events<HeroCargoSoldEventData>().Subscribe(Lifetime, batch =>
    {
        foreach (var sale in batch)
            if (sale.isPlayer && FindSold(sale) is { } currency) Count(currency.Key).Forget();
    });

    CurrencyModel? FindSold(HeroCargoSoldEventData sale) => currencies.LocationValues.Find(currency =>
        currency.Category == CurrencyCategory.Primary && !currency.HasCounter(PlayerHero, isInWinter.Value) && sale.cargo.GetValueOrDefault(currency.Key, BigDouble.Zero) >= 1
        && currency.SaleConstruction == constructions.Get(sale.constructionKey).SaleConstructionKey);

    async Task Count(string currency)
    {
        var own = ++sales;
        sold.Value = currency;
        await Wait.UnscaledSeconds(MainMenuSecondaryCurrenciesState.SecondsToRead);
        if (own == sales) sold.Value = "";
    }

    RowWidget BuildPrimaryCurrencies()
    {
        if (tutorials is { IsAnyTutorialActive: true, CurrentTutorialUIStage: 0 }) return new RowWidget(); // nothing to count yet
        if (gameData.IsPlayingGalaxySkirmora && minigames.CurrentModel is { IsOver: false }) return new RowWidget(); // a run needs the room, and changes none of them
        var building = Context.OpenBuilding();
        var shown = currencies.CountedAtTop(PlayerHero, isInWinter.Value, bioms, Needed, building, Sold);
        var own = shown.FindIndex(currency => currency.HasCounter(PlayerHero, isInWinter.Value));
        return new RowWidget
        {
            Children = [.. places.Arrange(shown.Take(own)).Select(guest => guest is null ? new SpacerWidget(CounterPlaces.Width, 1) : Count(guest)), .. shown.Skip(own).Select(Count)],
            MainAlignment = Alignment.End,
            MainSize = AxisSize.Greatest,
            Gap = 10,
        };

        Widget Count(CurrencyModel currency) => new CurrencyWidget(currency.Key, CurrenciesRegistry)
        {
            Key = currency.Key,
            WithAddButton = currency == shown[^1] && currency.Key != CurrencyKeys.HardCurrency && !tutorials.IsAnyTutorialActive, // farther from the corner it would take the room of others
            ViewReference = UiConstants.Views.Currencies.CurrencyNarrowView,
            WithLoad = currency.BuysAt(building),
        };
    }
}

public sealed class MainMenuView : AutoView<IMainMenuState>
{
    /// <summary>What stands over the signs. A film needs none of it.</summary>
    public Element? edges;

    /// <summary>Behind the open menu. One steers through it.</summary>
    public Element? shade;

    /// <summary>Over the world. The names beside the open menu's buttons would lie on them, and what he has earned stands free over the place. So do the cards of a planet, for which the world stops.</summary>
    public Element? signs;

    /// <summary>Behind what he has earned nothing counts how far he is.</summary>
    public Element? quests;

    protected override void Update()
    {
        var isRewarded = App.Current.Navigator is { Top.Name: NavigatorRoutes.DropsMenu };
        quests?.Opacity = isRewarded ? 0 : 1;
        Showing.HandTapTo(edges);
        edges?.Opacity = Showing.IsFilm ? 0 : 1;
        shade?.IsInert = true;
        var isMenuOpen = HasState && State.IsMenuOpen;
        signs?.IsInert = isMenuOpen;
        signs?.Opacity = isMenuOpen || TimeScale.IsPaused || isRewarded ? 0 : 1;
        shade?.Opacity = Showing.IsViewAway ? 0 : 1; // what is shown to him isn't dark
    }

    protected override void Render()
    {
        base.Render();
        Render(State.Panels);
        State.TapQuests = place => Element.Find("QuestsPanel").TapButton(place);
    }
}

static class MainCurrencies
{
    /// <summary>So many have room beside the experience.</summary>
    public const int MostCounters = 3;

    extension(BiomsModel bioms)
    {
        /// <summary>In the caves they stand in the row of counters, elsewhere at the drawer.</summary>
        public bool CountGems => bioms.TryGet(BiomKeys.Caves, out var caves) && caves.PlayerInZone;
    }

    /// <summary>What stands in the row of counters, from the left. The money of the land is always there, at its end, and before it for a while what the line asks for, what has just been sold, and what the open building takes.</summary>
    public static List<CurrencyModel> CountedAtTop(this CurrenciesModel currencies, HeroModel? player, bool isInWinter, BiomsModel bioms, string needed, string building, string sold = "")
    {
        var own = currencies.LocationValues.Where(currency => player is not null && currency.PlaceAtTop(player, isInWinter, bioms) > 0).OrderBy(currency => currency.PlaceAtTop(player, isInWinter, bioms)).ToList();
        var guests = currencies.LocationValues.FindAll(currency => !own.Contains(currency) && (currency.Key == sold || currency.IsCountedFor(needed, "") || (building.Length > 0 && currency.IsCountedFor(needed, building))));
        var room = MostCounters - own.Count;
        if (guests.Count > room) guests.RemoveAll(currency => currency.Key != needed && currency.Key != sold && currency.IsTakenBy(building)); // its page counts all of them
        while (guests.Count > room) guests.RemoveAt(guests.FindLastIndex(currency => currency.Key != needed));
        return [.. guests, .. own];
    }

    /// <summary>The order of all counters, over the place and on pages: the money of the land has the corner, or stands beside the Gems that have it in the caves.</summary>
    public static int PlaceAtTop(this CurrencyModel currency, HeroModel? player, bool isInWinter, BiomsModel bioms) =>
        currency.HasCounter(player, isInWinter) ? 1 : currency.Key == CurrencyKeys.HardCurrency && bioms.CountGems ? 2 : 0;

    /// <summary>It has a counter over the place, or flies to the drawer.</summary>
    public static bool HasPlace(this CurrencyModel currency) =>
        currency.Category is CurrencyCategory.Primary or CurrencyCategory.Secondary or CurrencyCategory.TreasureKey || currency.Key == CurrencyKeys.HardCurrency;

    /// <summary>Whether it is the money of the land where the player is. All else stands in the drawer.</summary>
    public static bool HasCounter(this CurrencyModel currency, HeroModel? player, bool isInWinter) =>
        currency.Building is null && (isInWinter ? currency.IsWinter : currency.Category == CurrencyCategory.Primary && currency.ShowZone == player?.BiomKey);

    /// <summary>Whether it stands beside that for a while: the building whose sign is open takes or gives it, or else the line at the top asks for it. Not before he has had any: the line says what is missing. Quests count their own pieces there, and Gems always have their place.</summary>
    public static bool IsCountedFor(this CurrencyModel currency, string needed, string building) =>
        currency is { IsQuestCategory: false, IsKnown: true, Key: not CurrencyKeys.HardCurrency } && (building.Length > 0 ? IsPaidAt(currency, building) : currency.Key == needed);

    /// <summary>Something there has a price in it, from which the load is taken.</summary>
    public static bool BuysAt(this CurrencyModel currency, string building)
    {
        if (!World.Default.Get<ConstructionsModel>().TryGet(building, out var own)) return false;
        var key = World.Default.Get<ConstructionsModel>().OpenedBy(own).Key;
        return currency.IsTakenBy(key)
            || (World.Default.Get<UpgradeConstructionsModel>().Get(key) is { Model.AtMaxLvl: false } level && level.WholePrices.ContainsKey(currency.Key))
            || World.Default.Get<UpgradesModel>().GetUpgradesByConstruction(key).Exists(upgrade => upgrade.IsUnlocked && upgrade.Lvl < upgrade.TierMaxLvl && upgrade.UpgradePrices.ContainsKey(currency.Key))
            || (World.Default.Get<ExchangersModel>().TryGet(key, out var stall) && stall.Swaps.Any(swap => swap.firstCurrencyKey == currency.Key))
            || (own.Lvl > 0 && key == "hero_skins" && World.Default.Get<HeroSkinsModel>().Values.Any(skin => skin.IsForSale && skin.Price.ContainsKey(currency.Key)));
    }

    static bool IsPaidAt(CurrencyModel currency, string building) => currency.IsTakenBy(building)
        || World.Default.Get<ConstructionsModel>().TryGet(building, out var one) && !one.AtMaxLvl && one.Def.upgradePrice.ContainsKey(currency.Key)
        || World.Default.Get<MinesModel>().GetByConstruction(building).Any(mine => mine.MinesCurrencyKey == currency.Key);
}

/// <summary>Where the counters stand that come for a while. Each keeps its place until it goes, though others come and go.</summary>
sealed class CounterPlaces
{
    /// <summary>Of a counter without a button.</summary>
    public const float Width = 210;

    /// <summary>From the right.</summary>
    readonly List<CurrencyModel?> places = [];

    /// <returns>From the left. Nothing: a place that is free, beside one that isn't.</returns>
    public IEnumerable<CurrencyModel?> Arrange(IEnumerable<CurrencyModel> shown)
    {
        var guests = shown.ToList();
        for (var place = 0; place < places.Count; place++)
            if (places[place] is { } gone && !guests.Remove(gone)) places[place] = null;
        foreach (var guest in Enumerable.Reverse(guests))
            if (places.IndexOf(null) is >= 0 and var free) places[free] = guest;
            else places.Add(guest);
        while (places is [.., null]) places.RemoveAt(places.Count - 1);
        return Enumerable.Reverse(places).ToList();
    }
}
