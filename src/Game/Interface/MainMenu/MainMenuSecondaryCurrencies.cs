using System.Globalization;
using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>The way to all that he has. What has no counter of its own on the screen lands there.</summary>
public sealed record MainMenuSecondaryCurrenciesWidget : Widget;

public interface IMainMenuSecondaryCurrenciesState : IViewState
{
    /// <summary>Without any, there is nothing to open.</summary>
    bool HasCurrencies { get; }

    /// <summary>They buy a little of everything, so one always sees how many there are, also if none are left. Not where they stand in the row of counters.</summary>
    bool HasGems { get; }

    /// <summary>They buy something that lasts, which he hasn't seen yet. A tap shows it.</summary>
    bool CanSpendGems { get; }

    WidgetState Counter { get; }

    /// <summary>What has just come, for a moment. It has a place and a name of its own, so that nobody takes it for the Gems.</summary>
    string Arrived { get; }

    WidgetState ArrivedCounter { get; }

    /// <summary>The carrier that has just sold the player's catch, for a moment: it does so far from him.</summary>
    string Seller { get; }

    /// <summary>What it got for it, a line for each currency, of many only for those that he needs here.</summary>
    string Sold { get; }

    /// <summary>The first animal of its kind, for a moment: there was a present for it. Else nobody knows where that came from.</summary>
    string FirstCatch { get; }

    string FirstCatchPay { get; }

    /// <summary>Shows that one has arrived. The view sets it.</summary>
    Action? SecondaryCurrencyReceived { get; set; }

    int VisibilityState { get; }

    void Open();

    /// <summary>The counter itself was tapped: of Gems it shows what they buy.</summary>
    void OpenCounter();

    /// <summary>Where these currencies land.</summary>
    void UpdatePosition(Vector3 position);
}

public sealed class MainMenuSecondaryCurrenciesState : ViewState<MainMenuSecondaryCurrenciesWidget>, IMainMenuSecondaryCurrenciesState
{
    /// <summary>Then what has come by itself has been read, and goes.</summary>
    internal const float SecondsToRead = 6;

    /// <summary>So many sums are read in passing.</summary>
    const int MostSums = 3;

    readonly CurrenciesModel currencies;
    readonly World world;
    readonly GuidanceModel guidance;
    readonly Atom<string> arrived = new("");
    readonly Atom<(string Seller, Dictionary<string, BigDouble> Sums)> sale = new(("", []));
    readonly Atom<FirstCatchPaidEventData?> firstCatch = new(null);
    readonly Computed<HeroModel?> playerHero;
    readonly Computed<bool> isInWinter;
    readonly Computed<List<string>> listed;
    readonly ChildHolder counter, arrivedCounter;

    /// <summary>What is new to the player is explained when it has landed. These two he learns by doing.</summary>
    readonly HashSet<string> known = [CurrencyKeys.Money, CurrencyKeys.HardCurrency];

    readonly Dictionary<CurrencyModel, Computed<bool>> owned = [];

    /// <summary>Words stand below the line.</summary>
    readonly Atom<bool> isNewsRead = new(false);

    int arrivals;

    /// <summary>So many seconds each of them is still to be read.</summary>
    float firstCatchLeft, saleLeft;

    /// <summary>The player himself.</summary>
    double soldAt = double.NegativeInfinity;

    [Inject] readonly GameData gameData = null!;
    [Inject] readonly HeroesModel heroes = null!;
    [Inject] readonly TutorialsModel tutorials = null!;
    [Inject] readonly BiomsModel bioms = null!;
    [Inject] readonly NextPurchase purchase = null!;
    [Inject] readonly Surroundings surroundings = null!;
    [Inject] readonly ConstructionsModel constructions = null!;

    public MainMenuSecondaryCurrenciesState(CurrenciesModel currencies, World world, HeroesModel heroes, GuidanceModel guidance, GameData gameData)
    {
        this.currencies = currencies;
        this.world = world;
        this.guidance = guidance;
        playerHero = new Computed<HeroModel?>(Lifetime, () => heroes.LocationPlayerOrNone);
        isInWinter = new Computed<bool>(Lifetime, () => gameData.IsInWinter);
        listed = new Computed<List<string>>(Lifetime, ListCurrencies);
        counter = Child(() => BuildCounter(HasGems ? CurrencyKeys.HardCurrency : ""));
        arrivedCounter = Child(() => BuildCounter(Arrived));
    }

    public override string View => UiConstants.Views.MainMenu.SecondaryCurrenciesView;

    public HeroModel? PlayerHero => playerHero.Value;

    /// <summary>Also of a gate. What comes by itself makes room for it.</summary>
    public bool IsBesideSign => Context.IsBesideSignOrGate();

    /// <summary>Then the names of the feasts stand where sales are told.</summary>
    bool IsMenuOpen => Context.Find<IMainMenuContainerState>() is { HasFold: true, IsUnfolded: true };

    public bool HasCurrencies => listed.Value.Count > 0;

    public bool HasGems => listed.Value.Contains(CurrencyKeys.HardCurrency);

    public bool CanSpendGems => HasGems && (Context.HasCome(HudButton.Gems) || Lands.OfGoal(surroundings.Land) != Lands.Home) && purchase.CallsToGems;

    public WidgetState Counter => counter.State;

    /// <summary>One thing at a time stands below the line.</summary>
    bool IsRoomTaken => IsMenuOpen || IsBesideSign || isNewsRead.Value;

    public string Arrived => !IsRoomTaken && FirstCatch.Length + Seller.Length == 0 && arrived.Value != CurrencyKeys.HardCurrency && listed.Value.Contains(arrived.Value) ? arrived.Value : "";

    public WidgetState ArrivedCounter => arrivedCounter.State;

    public string Seller => IsRoomTaken || firstCatch.Value is not null ? "" : sale.Value.Seller;

    public string Sold => string.Join('\n', from currency in currencies.AllValues.Where(currency => sale.Value.Sums.ContainsKey(currency.Key))
                                                .OrderByDescending(currency => currency.HasCounter(PlayerHero, isInWinter.Value)).ThenByDescending(currency => surroundings.IsPaidHere(currency.Key)).Take(MostSums)
                                            select $"+{BigString.ToString(Amounts.RoundDown(sale.Value.Sums[currency.Key]))} <sprite name={currency.Key}>");

    public string FirstCatch => IsRoomTaken ? "" : firstCatch.Value?.unit ?? "";

    public string FirstCatchPay => firstCatch.Value is { } paid
        ? string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize("FIRST_CATCH_PAYS"), LocalizationService.Localize(paid.unit), $"{BigString.ToString(paid.amount)} <sprite name={paid.currency}>") : "";

    public Action? SecondaryCurrencyReceived { get; set; }

    public int VisibilityState => tutorials.CurrentTutorialUIStage;

    public void Open() => world.InitiateFlowOfTap(new OpenPurseFlow()).Forget();

    public void OpenCounter()
    {
        if (HasGems) world.InitiateFlowOfTap(new OpenGemsMenuFlow()).Forget();
        else Open();
    }

    public void UpdatePosition(Vector3 position)
    {
        if (MainMenuWidget.GlobalKey.Current is not { CurrenciesRegistry: var registry }) return;
        foreach (var currency in listed.Value) registry.Set(currency, position);
    }

    protected override void InitState()
    {
        known.UnionWith(currencies.AllValues.Where(static currency => currency.IsKnown && (!currency.IsSupply || currency.TotalCollected > currency.Amount)) // nobody remembers what he has never used
            .Select(static currency => currency.Key));
        Frame.On(FrameStep.Interface, Lifetime, TakeTurns);
        world.Events<HeroCargoSoldEventData>().Subscribe(Lifetime, batch =>
        {
            foreach (var sold in batch) Tell(sold);
        });
        world.Events<FirstCatchPaidEventData>().Subscribe(Lifetime, batch =>
        {
            foreach (var paid in batch) (firstCatch.Value, firstCatchLeft) = (paid, SecondsToRead);
        });
        world.Events<DelayedCurrencyReceivedEventData>().Subscribe(Lifetime, batch =>
        {
            foreach (var received in batch)
            {
                if (!currencies.TryGet(received.currencyKey, out var currency)) continue;
                if (currency.HasPlace() && known.Add(currency.Key)) Introduce(currency).Forget();
                else if (currency.Key == CurrencyKeys.MinigameTicket && known.Add(currency.Key)) world.PublishNextFrame(new UINotificationMessageEventData(CurrencyState.About + currency.Key)); // also where no button counts them
                if (!listed.Value.Contains(currency.Key) || IsOfOtherLand(currency)) continue;
                SecondaryCurrencyReceived?.Invoke();
                Count(received.currencyKey).Forget();
                return;
            }
        });
    }

    /// <summary>News pass soon, so all else waits for them. Beside a sign nobody misses it.</summary>
    void TakeTurns()
    {
        isNewsRead.Value = UINotificationMessageView.IsAtTop;
        if (isNewsRead.Value) return;
        if (firstCatch.Value is not null)
        {
            if ((firstCatchLeft -= Clock.UnscaledDeltaTime) <= 0) firstCatch.Value = null;
        }
        else if (sale.Value.Seller.Length > 0 && (saleLeft -= Clock.UnscaledDeltaTime) <= 0)
        {
            sale.Value = ("", []);
        }
    }

    /// <summary>All trips for one load are one sale. Nobody reads it beside what he has sold himself, nor where he sees what it brings.</summary>
    void Tell(HeroCargoSoldEventData sold)
    {
        if (sold.isPlayer) (soldAt, sale.Value) = (Clock.UnscaledTime, ("", []));
        if (Clock.UnscaledTime < soldAt + SecondsToRead || heroes.GetByGuid(sold.heroGuid) is not { BotBehaviour: BotBehaviour.Deliver } carrier || IsSeen(sold.constructionKey)) return;
        var sums = new Dictionary<string, BigDouble>(sale.Value.Sums);
        foreach (var (key, amount) in sold.cargo)
            if (amount >= 1) sums[key] = sums.GetValueOrDefault(key, BigDouble.Zero) + amount;
        if (sums.Count == 0) return;
        (sale.Value, saleLeft) = ((carrier.Key, sums), SecondsToRead);
    }

    bool IsSeen(string building) => world.System<WorldViewUpdateSystem>() is { } views && views.IsClearlySeen(constructions.Get(building).Pos, wasHidden: true);

    /// <summary>Whoever brings home the first money of another land has enough to learn there: nothing else that is new comes meanwhile. On a planet he fights, so he reads it at home.</summary>
    async Task Introduce(CurrencyModel currency)
    {
        await Wait.Until(() => Lifetime.IsEnded || !gameData.IsPlayingGalaxySkirmora);
        if (Lifetime.IsEnded) return;
        var isPriceOfGoal = guidance.Needed == currency.Key && guidance.Own?.About != currency.Key;
        if (!isPriceOfGoal) world.PublishNextFrame(new UINotificationMessageEventData(CurrencyState.About + currency.Key) { isBrief = true }); // or the line has just said what it is for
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

    /// <summary>Each currency has a counter of its own, or one would see it count from the amount of another.</summary>
    static Widget BuildCounter(string currency) => currency.Length > 0
        ? new CurrencyWidget(currency, null) { Key = currency, ViewReference = UiConstants.Views.Currencies.CurrencyDrawerView }
        : new EmptyWidget();

    /// <summary>What helpers earn in another land comes all the time, and buys nothing here.</summary>
    bool IsOfOtherLand(CurrencyModel currency) => currency.IsWinter ? !isInWinter.Value : currency.Category == CurrencyCategory.Primary && (isInWinter.Value || currency.ShowZone != PlayerHero?.BiomKey);

    /// <summary>What a mine brings by itself changes the amount in each frame, but not the list.</summary>
    bool Owns(CurrencyModel currency)
    {
        if (!owned.TryGetValue(currency, out var isOwned)) owned[currency] = isOwned = new(Lifetime, () => currency.Amount >= 1);
        return isOwned.Value;
    }

    /// <summary>All that he owns there and that isn't counted at the top. Gems are of use everywhere.</summary>
    List<string> ListCurrencies()
    {
        var counted = currencies.CountedAtTop(PlayerHero, isInWinter.Value, bioms, MainMenuWidget.GlobalKey.Current?.Needed ?? guidance.Needed, Context.OpenBuilding(), MainMenuWidget.GlobalKey.Current?.Sold ?? "");
        return
        [
            .. currencies.AllValues
                .Where(currency => (currency.Key == CurrencyKeys.HardCurrency || currencies.LocationValues.Contains(currency)) && currency.HasPlace() && !counted.Contains(currency) && (Owns(currency) || currency.IsSpecial || currency is { Key: CurrencyKeys.HardCurrency, IsKnown: true }))
                .Select(static currency => currency.Key).OrderByDescending(surroundings.IsPaidHere),
        ];
    }
}

public sealed class MainMenuSecondaryCurrenciesView : AutoView<IMainMenuSecondaryCurrenciesState>
{
    const float RoomForWords = 130, Beat = 1.1f;

    /// <summary>From the upper edge to the room.</summary>
    const float Head = 156;

    public ViewPanel counter = new(), arrivedCounter = new();

    /// <summary>Where they land.</summary>
    public Element? positionRoot;

    /// <summary>Below the button, as long as words stand beside it: what has just come stands under them.</summary>
    public Element? room;

    protected override AutoViewVariableBinding[] Variables => [this.Variable("ui_state", () => State.VisibilityState)];

    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("open", () => State.Open()),
        this.Event("open_counter", () => State.OpenCounter()),
        this.EventInvoker("on_currency_received", pulse => State.SecondaryCurrencyReceived = pulse),
    ];

    protected override void Update()
    {
        MakeRoom();
        positionRoot?.HopIfNew(nameof(HudButton.Gems), nameof(HudButton.Purse));
        if (HasState && positionRoot is not null) State.UpdatePosition(positionRoot.Position); // what has just come here from the counters at the top still has its place there
    }

    void MakeRoom()
    {
        if (room is null) return;
        var length = !HasState || !UINotificationMessageView.IsAtTop ? 0
            : UINotificationMessageView.Read is { } news ? MathF.Max(MathF.Ceiling(news.At.Y + ScreenLayers.Size.Y / 2 + Beat * news.Half.Y - Element.ToCanvas(default).Y - Head), RoomForWords)
            : MathF.Max(room.height?.Units ?? 0, RoomForWords);
        room.IsShown = length > 0;
        if (length <= 0 || room.height == new Extent(length)) return;
        room.height = new Extent(length);
        room.ChangeLayout();
    }
}
