using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>The currencies that have no counter of their own on the screen, in a list that opens. It shows what he can use where he is.</summary>
public sealed record MainMenuSecondaryCurrenciesWidget : Widget;

public interface IMainMenuSecondaryCurrenciesState : IViewState
{
    bool IsOpened { get; }

    /// <summary>Below the button stands the thermometer, so the list opens beside that.</summary>
    bool IsCold { get; }

    /// <summary>Without any, there is nothing to open.</summary>
    bool HasCurrencies { get; }

    /// <summary>They buy a little of everything, so one sees without opening the list how many there are, also if none are left. Not where they stand in the row of counters.</summary>
    bool HasGems { get; }

    WidgetState Counter { get; }

    /// <summary>What has just come, for a moment. It has a place and a name of its own, so that nobody takes it for the Gems.</summary>
    string Arrived { get; }

    WidgetState ArrivedCounter { get; }

    /// <summary>The carrier that has just sold the player's catch, for a moment: it does so far from him.</summary>
    string Seller { get; }

    /// <summary>What it got for it.</summary>
    BigDouble Sold { get; }

    string SoldFor { get; }

    WidgetState CurrenciesState { get; }

    /// <summary>Shows that one has arrived. The view sets it.</summary>
    Action? SecondaryCurrencyReceived { get; set; }

    int VisibilityState { get; }

    void Toggle(bool toggled);

    /// <summary>Shows what they buy.</summary>
    void OpenGems();

    /// <summary>Where these currencies land, whether the list is open or not.</summary>
    void UpdatePosition(Vector3 position);
}

public sealed class MainMenuSecondaryCurrenciesState : ViewState<MainMenuSecondaryCurrenciesWidget>, IMainMenuSecondaryCurrenciesState
{
    /// <summary>Then what has come by itself has been read, and goes.</summary>
    const float SecondsToRead = 6;

    readonly CurrenciesModel currencies;
    readonly World world;
    readonly GuidanceModel guidance;
    readonly Atom<bool> isOpened = new(false);
    readonly Atom<string> arrived = new("");
    readonly Atom<(string Seller, string Currency, BigDouble Amount)> sale = new(("", "", BigDouble.Zero));
    readonly Computed<HeroModel?> playerHero;
    readonly Computed<bool> isInWinter;
    readonly Computed<List<string>> listed;
    readonly ChildHolder list, counter, arrivedCounter;

    /// <summary>What is new to the player is explained when it has landed. These two he learns by doing.</summary>
    readonly HashSet<string> known = [CurrencyKeys.Money, CurrencyKeys.HardCurrency];

    LifetimeController? opening;
    int arrivals, sales;

    [Inject] readonly GameData gameData = null!;
    [Inject] readonly HeroesModel heroes = null!;
    [Inject] readonly TutorialsModel tutorials = null!;
    [Inject] readonly BiomsModel bioms = null!;
    [Inject] readonly FreezeStatesModel cold = null!;
    [Inject] readonly UpgradesModel upgrades = null!;
    [Inject] readonly StepFinder finder = null!;

    public MainMenuSecondaryCurrenciesState(CurrenciesModel currencies, World world, HeroesModel heroes, GuidanceModel guidance, GameData gameData)
    {
        this.currencies = currencies;
        this.world = world;
        this.guidance = guidance;
        playerHero = new Computed<HeroModel?>(Lifetime, () => heroes.LocationPlayerOrNone);
        isInWinter = new Computed<bool>(Lifetime, () => gameData.IsInWinter);
        listed = new Computed<List<string>>(Lifetime, ListCurrencies);
        list = Child(BuildList);
        counter = Child(() => BuildCounter(HasGems ? CurrencyKeys.HardCurrency : ""));
        arrivedCounter = Child(() => BuildCounter(Arrived));
    }

    public override string View => UiConstants.Views.MainMenu.SecondaryCurrenciesView;

    public HeroModel? PlayerHero => playerHero.Value;

    public bool IsOpened => isOpened.Value;

    /// <summary>Also of a gate. What comes by itself makes room for it.</summary>
    public bool IsBesideSign => Context.IsBesideSignOrGate();

    /// <summary>Then the names of the feasts stand where sales are told.</summary>
    bool IsMenuOpen => Context.Find<IMainMenuContainerState>() is { HasFold: true, IsUnfolded: true };

    public bool IsCold => cold.TryGet(FreezeStateKeys.Grellix, out var state) && state.IsCold;

    public bool HasCurrencies => listed.Value.Count > 0;

    public bool HasGems => listed.Value.Contains(CurrencyKeys.HardCurrency);

    public WidgetState Counter => counter.State;

    public string Arrived => !IsOpened && !IsMenuOpen && !IsBesideSign && arrived.Value != CurrencyKeys.HardCurrency && listed.Value.Contains(arrived.Value) ? arrived.Value : "";

    public WidgetState ArrivedCounter => arrivedCounter.State;

    public string Seller => IsOpened || IsMenuOpen || IsBesideSign ? "" : sale.Value.Seller;

    public BigDouble Sold => sale.Value.Amount;

    public string SoldFor => sale.Value.Currency;

    public WidgetState CurrenciesState => list.State;

    /// <summary>Where nothing is of use, all are.</summary>
    List<string> Shown => listed.Value.FindAll(IsUsedHere) is { Count: > 0 } used ? used : listed.Value;

    public Action? SecondaryCurrencyReceived { get; set; }

    public int VisibilityState => tutorials.CurrentTutorialUIStage;

    public void Toggle(bool toggled)
    {
        if (toggled && HasGems && (Shown.Count == 1 || HudNews.IsAnswered(nameof(HudButton.Gems))))
        {
            OpenGems(); // there is no list to open, or he has just read what they buy
            return;
        }

        isOpened.Value = toggled;
        opening?.End();
        opening = null;
        if (!toggled) return;
        opening = Lifetime.CreateNested();
        Context.Route?.OnBack(opening.Lifetime, () => Toggle(false));
    }

    public void OpenGems()
    {
        Toggle(false);
        world.InitiateFlowOfTap(new OpenGemsMenuFlow()).Forget();
    }

    public void UpdatePosition(Vector3 position)
    {
        if (MainMenuWidget.GlobalKey.Current is not { CurrenciesRegistry: var registry }) return;
        foreach (var currency in listed.Value) registry.Set(currency, position);
    }

    protected override void InitState()
    {
        known.UnionWith(currencies.AllValues.Where(static currency => currency.IsKnown).Select(static currency => currency.Key));
        Reaction.On(Lifetime, () => IsBesideSign, isBeside =>
        {
            if (isBeside && IsOpened) Toggle(false);
        });
        world.Events<HeroCargoSoldEventData>().Subscribe(Lifetime, batch =>
        {
            foreach (var sold in batch) Tell(sold).Forget();
        });
        world.Events<DelayedCurrencyReceivedEventData>().Subscribe(Lifetime, batch =>
        {
            foreach (var received in batch)
            {
                if (!currencies.TryGet(received.currencyKey, out var currency)) continue;
                if (currency.IsMoney() && known.Add(currency.Key)) Introduce(currency).Forget();
                if (!listed.Value.Contains(currency.Key) || IsOfOtherLand(currency)) continue;
                SecondaryCurrencyReceived?.Invoke();
                Count(received.currencyKey).Forget();
                return;
            }
        });
    }

    /// <summary>All trips for one load are one sale.</summary>
    async Task Tell(HeroCargoSoldEventData sold)
    {
        if (sold.isPlayer || heroes.GetByGuid(sold.heroGuid) is not { BotBehaviour: BotBehaviour.Deliver } carrier) return;
        var known = sold.cargo.Where(sum => currencies.TryGet(sum.Key, out var currency) && currency.Category == CurrencyCategory.Primary).ToArray();
        if (known.Length == 0) return;
        var (key, amount) = known.MaxBy(sum => (currencies.Get(sum.Key).ShowZone is not null, sum.Value)); // the money of the land, though it be less
        if (amount < 1) return;
        var own = ++sales;
        sale.Value = (carrier.Key, key, sale.Value.Currency == key ? sale.Value.Amount + amount : amount);
        await Wait.UnscaledSeconds(SecondsToRead);
        if (own == sales) sale.Value = ("", "", BigDouble.Zero);
    }

    /// <summary>Whoever brings home the first money of another land has enough to learn there: nothing else that is new comes meanwhile. On a planet he fights, so he reads it at home.</summary>
    async Task Introduce(CurrencyModel currency)
    {
        await Wait.Until(() => Lifetime.IsEnded || !gameData.IsPlayingGalaxySkirmora);
        if (Lifetime.IsEnded) return;
        world.PublishNextFrame(new UINotificationMessageEventData(CurrencyState.About + currency.Key));
        if (currency.HasCounter(PlayerHero, isInWinter.Value)) world.System<RightMomentSystem>().Found();
        else world.System<RightMomentSystem>().Met();
    }

    async Task Count(string currency)
    {
        var own = ++arrivals;
        arrived.Value = currency;
        await Wait.UnscaledSeconds(SecondsToRead);
        if (own == arrivals) arrived.Value = "";
    }

    /// <summary>First the money.</summary>
    Widget BuildList() => !IsOpened ? new EmptyWidget() : new ScrollGridWidget
    {
        Children =
        [
            .. Shown.OrderBy(currency => currencies.Get(currency).Building)
                .Select(static currency => new CurrencyWidget(currency, null) { Key = currency, ViewReference = UiConstants.Views.Currencies.CurrencyRowView }),
        ],
        HasMask = false, // all of it has room
        MostPerLine = 1,
        CrossAlignment = Alignment.Start,
        Gap = new Vector2(0, 6),
    };

    /// <summary>Each currency has a counter of its own, or one would see it count from the amount of another.</summary>
    static Widget BuildCounter(string currency) => currency.Length > 0
        ? new CurrencyWidget(currency, null) { Key = currency, ViewReference = UiConstants.Views.Currencies.CurrencyDrawerView }
        : new EmptyWidget();

    /// <summary>What helpers earn in another land comes all the time, and buys nothing here.</summary>
    bool IsOfOtherLand(CurrencyModel currency) => currency.IsWinter ? !isInWinter.Value : currency.Category == CurrencyCategory.Primary && (isInWinter.Value || currency.ShowZone != PlayerHero?.BiomKey);

    /// <summary>Money is of use where it is earned, what has a building only there, and as long as it has something left to buy. Gems, Keys and what pays for upgrades are so everywhere.</summary>
    bool IsUsedHere(string key) => currencies.Get(key) is var currency && (key == CurrencyKeys.HardCurrency || currency.Category == CurrencyCategory.TreasureKey || currency.IsTakenBy(ConstructionModel.HomeKey)
        || (currency.Building is null ? guidance.IsPaidHere(key) : guidance.IsTakenHere(currency) && HasMoreToBuy(key)));

    /// <summary>What pays for no levels is used up again and again.</summary>
    bool HasMoreToBuy(string key)
    {
        var rows = upgrades.AllValues.FindAll(row => finder.PricesOf(row).ContainsKey(key));
        return rows.Count == 0 || rows.Exists(static row => row.Def.maxLvl is not [.., var last] || row.Lvl < last);
    }

    /// <summary>All that he owns and that isn't counted at the top.</summary>
    List<string> ListCurrencies()
    {
        var counted = currencies.CountedAtTop(PlayerHero, isInWinter.Value, bioms, guidance.Needed, Context.OpenBuilding());
        return
        [
            .. currencies.LocationValues
                .Where(currency => currency.IsMoney() && !counted.Contains(currency) && (currency.Amount >= 1 || currency.IsSpecial || currency is { Key: CurrencyKeys.HardCurrency, IsKnown: true }))
                .Select(static currency => currency.Key).OrderByDescending(guidance.IsPaidHere),
        ];
    }
}

public sealed class MainMenuSecondaryCurrenciesView : AutoView<IMainMenuSecondaryCurrenciesState>
{
    const float RoomForWords = 130;

    public ViewPanel currencies = new(), counter = new(), arrivedCounter = new();

    /// <summary>Where they land.</summary>
    public Element? positionRoot;

    /// <summary>Below the button, as long as words stand beside it: what has just come stands under them, and the list under an open sign, whose price can be tapped.</summary>
    public Element? room;

    protected override AutoViewVariableBinding[] Variables => [this.Variable("ui_state", () => State.VisibilityState)];

    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("toggle", toggled => State.Toggle(toggled)),
        this.Event("open_gems", () => State.OpenGems()),
        this.EventInvoker("on_currency_received", pulse => State.SecondaryCurrencyReceived = pulse),
    ];

    protected override void Update()
    {
        MakeRoom();
        positionRoot?.HopIfNew(nameof(HudButton.Gems));
        if (HasState && State.IsOpened && World.Default.System<CalmSystem>().SetsOut) State.Toggle(false);
        if (HasState && positionRoot is not null) State.UpdatePosition(positionRoot.Position); // what has just come here from the counters at the top still has its place there
    }

    void MakeRoom()
    {
        if (room?.Parent is not { } column) return;
        var start = column.ToCanvas(default).Y;
        var length = !HasState || !State.HasCurrencies ? 0
            : State.IsOpened ? (World.Default.System<WorldViewUpdateSystem>().FindEndOfSign(start) ?? start) - start
            : UINotificationMessageView.IsAtTop ? RoomForWords : 0;
        room.IsShown = length > 0;
        if (length <= 0 || room.height == new Extent(length)) return;
        room.height = new Extent(length);
        room.ChangeLayout();
    }
}
