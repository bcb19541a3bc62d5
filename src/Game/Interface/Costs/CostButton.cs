namespace Grellix.Game;

/// <summary>Pays with game currency. Shows one price with the player's amount, and the others below it.</summary>
public sealed record CostButtonWidget(IReadOnlyDictionary<string, BigDouble> Costs, string ShopName) : Widget
{
    public string ViewReference { get; set; } = UiConstants.Views.CostButton;

    /// <summary>The currency whose price is shown. Without one, the first.</summary>
    public string? PrimaryCurrency { get; set; }

    public bool OpenTopUpIfNotEnough { get; set; } = true;

    public bool Interactable { get; set; }

    /// <summary>What it buys, where nothing around it says so.</summary>
    public string Use { get; init; } = "";

    /// <summary>The building on whose sign it stands. Empty: none.</summary>
    public string Building { get; init; } = "";

    /// <summary>It stands on a page about just this one thing: that is the question.</summary>
    public bool IsOnOwnPage { get; init; }

    public Action? OnBuy { get; set; }

    /// <summary>Counts what was collected since the last reset, not what is left of it.</summary>
    public bool IsEnoughWithAmountBeforeReset { get; set; }

    public int? TopUpPurchasesCount { get; set; }
}

/// <summary>A button that stands for a price: one currency large, the others below it.</summary>
public interface IPriceButtonState : IViewState
{
    string PriceCurrencyKey { get; }

    BigDouble PriceAmount { get; }

    BigDouble CurrentAmount { get; }

    bool Interactable { get; }

    string ColorKey { get; }

    WidgetState ExtraPrices { get; }
}

public interface ICostButtonState : IPriceButtonState
{
    string Use { get; }

    /// <summary>So much isn't in the purse yet. 0: the load brings it, or a bar shows it.</summary>
    BigDouble Missing { get; }

    /// <summary>Behind that number, if the price asks for several things: its picture, and all else that is missing.</summary>
    string MissingThing { get; }

    /// <summary>The load holds some of the price, which is missing no more. A price of several things has no room for that.</summary>
    bool CountsLoad { get; }

    /// <summary>The load holds all that is still needed.</summary>
    bool IsCarried { get; }

    /// <summary>The building takes it from the load, so the next tap pays.</summary>
    bool PaysFromLoad { get; }

    /// <summary>Where he sells it.</summary>
    string Home { get; }

    /// <summary>His own load has nothing of it: helpers bring it.</summary>
    bool IsBrought { get; }

    /// <summary>He would have enough if running research hadn't taken so much. 0: it doesn't matter.</summary>
    BigDouble InResearch { get; }

    /// <summary>The building buys it, as soon as the player stands right beside it.</summary>
    bool IsSoldHere { get; }

    /// <summary>The price has risen to nearly all that he has: the next tap pays it.</summary>
    bool Asks { get; }

    bool SpendsGems { get; }

    /// <summary>Whoever holds it down wants more, but not for Gems, nor for a price that he should read first.</summary>
    bool BuysOn { get; }

    /// <summary>He has just bought a level, and can't have read yet how much dearer the next one is: no tap pays it, and the price stands out.</summary>
    bool IsUnread { get; }

    /// <summary>Makes it hop. The view sets it.</summary>
    Action? OnPointed { get; set; }

    /// <returns>False: it does nothing now.</returns>
    bool Buy();
}

public sealed class CostButtonState : ViewState<CostButtonWidget>, ICostButtonState
{
    /// <summary>Who taps on so fast doesn't look, and nobody has read a new price sooner.</summary>
    const double SecondsBetweenTaps = 0.5, SecondsToRead = 1;

    /// <summary>Who taps so soon after a purchase wanted another level, and doesn't ask what it lacks.</summary>
    const double SecondsOfTwoTaps = 0.6;

    /// <summary>A new price is steep if it is so many times the last one, or nearly all that he has.</summary>
    const int SteepStep = 3;

    /// <summary>What costs more than this part of what he has is large.</summary>
    internal const double LargePart = 0.25;

    /// <summary>Held down, it waits so long before a price that is more than that.</summary>
    const float SecondsToLetGo = 0.6f;

    /// <summary>Quick taps buy on at once as long as the new price is no more than so many times the one that he has read.</summary>
    internal const double QuickStep = 2;

    /// <summary>So long a price that has risen by more has to stand until a tap may pay it.</summary>
    const float SecondsToReadMore = 1.5f;

    [Inject] readonly World world = null!;
    [Inject] readonly CurrenciesModel currenciesModel = null!;
    [Inject] readonly HeroesModel heroes = null!;
    [Inject] readonly ConstructionsModel constructions = null!;
    [Inject] readonly StepFinder finder = null!;

    /// <summary>A price that has risen to more than this part of what he has is asked for.</summary>
    const double NearlyAll = 0.75;

    [ThreadStatic] static CostButtonState? onSign;

    readonly ChildHolder extraPricesState;
    readonly Atom<BigDouble> askedPrice = new(-1);
    readonly Atom<bool> hasJustBought = new(false), isPausing = new(false);
    readonly Computed<KeyValuePair<string, BigDouble>> primaryPrice;
    readonly Computed<IReadOnlyList<KeyValuePair<string, BigDouble>>> extraPricesList;
    double lastTap = double.NegativeInfinity, lastPurchase = double.NegativeInfinity;
    BigDouble? lastPrice;

    public CostButtonState()
    {
        primaryPrice = new Computed<KeyValuePair<string, BigDouble>>(Lifetime, () => CostPrices.PrimaryOf(Widget.Costs, Widget.PrimaryCurrency));
        extraPricesList = new Computed<IReadOnlyList<KeyValuePair<string, BigDouble>>>(Lifetime, () => CostPrices.OthersThan(Widget.Costs, Widget.PrimaryCurrency));
        extraPricesState = Child(() => CostPrices.Build(extraPricesList.Value, inColumn: false));
    }

    public override string View => Widget.ViewReference;

    public string PriceCurrencyKey => primaryPrice.Value.Key;

    public BigDouble PriceAmount => primaryPrice.Value.Value;

    public BigDouble CurrentAmount => currenciesModel.Get(PriceCurrencyKey).Amount;

    public WidgetState ExtraPrices => extraPricesState.State;

    public BigDouble Missing => WholeMissing.Value;

    public string MissingThing => Widget.Costs.Count > 1 && WholeMissing.Key is { } key ? $"<sprite name={key}>{string.Concat(Widget.Costs.Where(price => price.Key != key && MissingOf(price) > BigDouble.Zero).Select(price => $" {BigString.ToString(MissingOf(price))}<sprite name={price.Key}>"))}" : "";

    public bool CountsLoad => Widget.Costs.Count == 1 && Widget.Costs.Any(price => OwnedOf(price.Key) < price.Value && heroes.CarriedHome(price.Key) >= 1);

    public bool IsCarried => IsInLoad && !PaysFromLoad;

    public bool PaysFromLoad => IsInLoad && constructions.TryGet(Widget.Building, out var building) && building.TakesLoad;

    public string Home => LocalizationService.Localize(finder.Home);

    public bool IsBrought => IsCarried && Widget.Costs.All(price => OwnedOf(price.Key) >= price.Value || heroes.IsWithHelpers(price.Key) || finder.IsServed(currenciesModel.Get(price.Key)));

    public bool IsSoldHere => constructions.TryGet(Widget.Building, out var building) && building.Lvl > 0 && currenciesModel.Get(PriceCurrencyKey).SaleConstruction == building.SaleConstructionKey;

    public string Use => Widget.Use;

    public BigDouble InResearch
    {
        get
        {
            foreach (var (key, price) in Widget.Costs)
                if (currenciesModel.Get(key) is { AllInvestigationAmount: var taken } owned && taken > BigDouble.Zero && owned.IsEnough(price) && !owned.IsEnoughWithAutoCollect(price)) return taken;
            return BigDouble.Zero;
        }
    }

    public bool Interactable => (Widget.Interactable || PaysFromLoad) && InResearch == BigDouble.Zero;

    public bool Asks => Interactable && askedPrice.Value == PriceAmount;

    public bool SpendsGems => Widget.Costs.ContainsKey(CurrencyKeys.HardCurrency);

    public bool BuysOn => Interactable && !IsUnread && !IsSteep && !SpendsGems && !(isPausing.Value && IsMoreThan(LargePart));

    public bool IsUnread => hasJustBought.Value && Interactable && Widget.Building.Length == 0 && lastPrice is { } last && PriceAmount > last * QuickStep;

    public string ColorKey => Owned < PriceAmount && !PaysFromLoad ? UiConstants.ColorKeys.Blocked : UiConstants.ColorKeys.Default;

    /// <summary>Of several prices the large one comes first. Without a key: nothing is missing.</summary>
    KeyValuePair<string, BigDouble> WholeMissing
    {
        get
        {
            var first = default(KeyValuePair<string, BigDouble>);
            foreach (var price in Widget.Costs)
            {
                if (MissingOf(price) is var missing && missing <= BigDouble.Zero) continue;
                if (price.Key == PriceCurrencyKey) return new(price.Key, missing);
                if (first.Key is null) first = new(price.Key, missing);
            }

            return first;
        }
    }

    bool IsInLoad => WholeMissing.Key is null && Widget.Costs.Any(price => OwnedOf(price.Key) < price.Value);

    BigDouble MissingOf(KeyValuePair<string, BigDouble> price) => Amounts.MissingOf(price.Value, price.Key, OwnedOf(price.Key), heroes);

    BigDouble Owned => OwnedOf(PriceCurrencyKey);

    BigDouble OwnedOf(string currency) => currenciesModel.Get(currency) is var owned && Widget.IsEnoughWithAmountBeforeReset ? owned.CollectedBeforeReset : owned.Amount;

    bool IsSteep => lastPrice is { } last && PriceAmount > last && (PriceAmount > last * SteepStep || IsMoreThan(NearlyAll));

    bool IsMoreThan(double part) => Widget.Costs.Any(price => price.Value > currenciesModel.Get(price.Key).Amount * part);

    public Action? OnPointed { get; set; }

    /// <summary>Shows the price on the open sign of a building.</summary>
    /// <returns>False: there is none.</returns>
    public static bool PointAt(string building)
    {
        if (onSign is not { OnPointed: { } hop } price || price.Widget.Building != building) return false;
        hop();
        return true;
    }

    public bool Buy()
    {
        if (IsCarried) return !IsBrought && ShowHome(); // it says so itself
        var now = Clock.UnscaledTime;
        var isQuick = now < lastTap + SecondsBetweenTaps || now < lastPurchase + SecondsToRead;
        lastTap = now;
        if (!Interactable && now < lastPurchase + (Widget.Building.Length > 0 ? SecondsToRead : SecondsOfTwoTaps)) return false; // beside a building, what he has just built may be shown now
        if (IsUnread) return false;
        if (Interactable && IsSteep && Widget.Building.Length == 0)
        {
            if (isQuick) return false; // the second tap of two asks for nothing, so nothing is said to it
            if (!Asks && PriceAmount > CurrentAmount * NearlyAll)
            {
                askedPrice.Value = PriceAmount;
                return false;
            }
        }

        if (Interactable)
        {
            (lastPurchase, lastPrice, hasJustBought.Value, isPausing.Value) = (now, PriceAmount, true, true);
            Tween.Number(0, 1, SecondsToLetGo, static _ => { }).Of(this).While(Lifetime).Unscaled().OnCompleted(() => isPausing.Value = lastPurchase > now);
            Tween.Number(0, 1, SecondsToReadMore, static _ => { }).Of(this).While(Lifetime).Unscaled().OnCompleted(() => hasJustBought.Value = lastPurchase > now);
        }

        var buys = Interactable;
        if (PaysFromLoad) world.System<ConstructionUnitSaleSystem>().SendTo(constructions.Get(finder.Home));
        CostPrices.Buy(world, Widget.ShopName, Widget.Costs, buys ? Widget.OnBuy : null, Widget.OpenTopUpIfNotEnough, Widget.TopUpPurchasesCount, saysMissing: !buys, isAsked: Widget.IsOnOwnPage);
        return buys;
    }

    /// <summary>On a page "Sell at: Castle" leads there, if he wants to go: whoever buys one level after another taps that unread, and the page stays. Beside a building the place itself shows the way.</summary>
    bool ShowHome()
    {
        if (App.Current.Navigator is not { Count: > 1 } pages || Clock.UnscaledTime < lastPurchase + SecondsToRead) return false;
        Ask().Forget();
        return true;

        async Task Ask()
        {
            if (!await NavigatorRoutes.Alert(pages, AlertDialogWidget.Message(UiConstants.Alert.IN_LOAD).WithTwoButtons(new AlertDialogButtonWidget("QUEST_SHOW", true), AlertDialogWidget.CancelBtn))) return;
            pages.PopToFirst();
            world.System<PlayerNavAidSystem>().LeadHome();
        }
    }

    protected override void InitState()
    {
        Reaction.On(Lifetime, () => IsCarried && Widget.Costs.Any(price => OwnedOf(price.Key) < price.Value && heroes.CarriedByHelpers(price.Key) >= 1), isWithHelpers =>
        {
            if (isWithHelpers) world.System<ConstructionUnitSaleSystem>().CallForLoads();
        });
        Reaction.On(Lifetime, () => Interactable, isPayable =>
        {
            if (!isPayable) lastPrice = null; // he has to save up for the new price, so he knows it
        });
        if (Widget.Building.Length == 0) return;
        onSign = this;
        Lifetime.Register(() =>
        {
            if (onSign == this) onSign = null;
        });
    }
}

public sealed class CostButtonView : AutoView<ICostButtonState>
{
    public ViewPanel extraPricesPanel = new();

    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("currency_key", () => State.PriceCurrencyKey, CurrencyKeys.Money),
        this.Variable("price", () => Amounts.RoundUp(State.PriceAmount, State.CurrentAmount)),
    ];

    protected override AutoViewEventBinding[] Events => [this.Event("buy_clicked", Buy), this.EventInvoker("pointed", hop => State.OnPointed = hop)];

    void Buy()
    {
        if (!State.Buy() && !State.IsUnread) Element.SetTrigger("refused");
    }
}

/// <summary>What all price buttons do.</summary>
static class CostPrices
{
    /// <summary>The price that is shown large. Without a key, the first.</summary>
    public static KeyValuePair<string, BigDouble> PrimaryOf(IReadOnlyDictionary<string, BigDouble> costs, string? primary)
    {
        if (costs.Count == 0) return new(CurrencyKeys.Money, BigDouble.Zero);
        return string.IsNullOrEmpty(primary) ? costs.First() : costs.FirstOrDefault(price => price.Key == primary);
    }

    public static IReadOnlyList<KeyValuePair<string, BigDouble>> OthersThan(IReadOnlyDictionary<string, BigDouble> costs, string? primary) =>
        [.. string.IsNullOrEmpty(primary) ? costs.Skip(1) : costs.OrderByDescending(price => price.Key == primary).Skip(1)];

    /// <summary>A greyed button still offers what is missing, but it buys nothing.</summary>
    public static void Buy(World world, string shopName, IReadOnlyDictionary<string, BigDouble> costs, Action? buy, bool withTopUp, int? topUpCount = null, bool saysMissing = false, bool isAsked = false)
    {
        if (App.Current.Navigator is not { Count: > 1 }) world.System<CalmSystem>().Answer(); // whoever closes a page goes on
        var purchase = new CheckPriceTopUpFlow(shopName, costs, buy, topUpCount ?? 1, AsksItself: isAsked, SaysMissing: saysMissing);
        if (withTopUp) (saysMissing ? world.InitiateFlow(purchase) : world.InitiateFlowOfTap(purchase)).Forget(); // after a film nobody asks any more what was missing before it
        else buy?.Invoke();
    }

    public static Widget Build(IReadOnlyList<KeyValuePair<string, BigDouble>> prices, bool inColumn) => prices.Count == 0 ? new EmptyWidget() : new GridFlowWidget
    {
        Children = [.. prices.Select(static price => new CurrencyCompactWidget(price.Key, price.Value, null) { Alignment = CurrencyCompactWidget.Align.Left, CostColor = true })],
        MostPerLine = inColumn ? 1 : 2,
        MainAlignment = inColumn ? Alignment.End : Alignment.Start,
        CrossAlignment = inColumn ? Alignment.Center : Alignment.Start,
        MainSize = AxisSize.Greatest,
        CrossSize = AxisSize.Greatest,
    };
}
