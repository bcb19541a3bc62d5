using System.Numerics;

namespace Grellix.Game;

/// <summary>All cards, the most valuable ones first.</summary>
public sealed record CardsMenuWidget : Widget
{
    public Action? OnClose { get; set; }

    /// <summary>What the tap that opens it has raised.</summary>
    public IReadOnlyList<CardModel> Raised { get; init; } = [];
}

public sealed class CardsMenuState(CardsModel cards) : BuildState<CardsMenuWidget>
{
    const int PerLine = 3;

    protected override Widget Build(BuildContext context) => new PopupWidget("POPUP_CARDS_MENU")
    {
        OnClose = Widget.OnClose,
        Content = new ColumnWidget
        {
            Children =
            [
                new ScrollGridWidget
                {
                    Children = [.. cards.Ranked.Select(static card => new CardItemWidget(card.Key) { Key = card.Key })],
                    MostPerLine = PerLine,
                    CrossAlignment = Alignment.Center,
                    Gap = new Vector2(20),
                },
                new RaiseCardsWidget(Widget.Raised),
            ],
            CrossAlignment = Alignment.Center,
            CrossSize = AxisSize.Greatest,
            Gap = 20,
        },
    };
}

/// <summary>Gives one level to each card that is ready, as far as the player can pay. What costs something is paid only by a second tap, once he has read it.</summary>
/// <param name="Raised">These have just got theirs.</param>
public sealed record RaiseCardsWidget(IReadOnlyList<CardModel> Raised) : Widget;

public interface IRaiseCardsState : IViewState
{
    /// <summary>The picture of each.</summary>
    string Which { get; }

    /// <summary>What the last tap has raised.</summary>
    string Raised { get; }

    /// <summary>Nothing more can be raised.</summary>
    bool IsDone { get; }

    bool IsFree { get; }

    /// <summary>The next tap pays.</summary>
    bool Asks { get; }

    /// <summary>He can't have read yet what it would pay now.</summary>
    bool IsUnread { get; }

    bool IsShown { get; }

    /// <summary>It was there when the page opened. Its room stays.</summary>
    bool HasRoom { get; }

    WidgetState Prices { get; }

    void Raise();
}

public sealed class RaiseCardsState : ViewState<RaiseCardsWidget>, IRaiseCardsState
{
    const int Fewest = 2;
    const float SecondsToRead = 0.7f;

    readonly CardsModel cards;
    readonly CurrenciesModel currencies;
    readonly World world;
    readonly Computed<(List<CardModel> Cards, Dictionary<string, BigDouble> Prices)> plan;
    readonly ChildHolder prices;
    readonly Atom<bool> isUnread = new(false);
    readonly Atom<string> asked = new("");
    readonly Atom<List<CardModel>?> raised = new(null);

    bool? hadRoom;

    public RaiseCardsState(CardsModel cards, CurrenciesModel currencies, World world)
    {
        (this.cards, this.currencies, this.world) = (cards, currencies, world);
        plan = new(Lifetime, Plan);
        prices = Child(() => new GridFlowWidget { MostPerLine = 2, CrossAlignment = Alignment.Center, Gap = new(14, 0), Children = [.. plan.Value.Prices.Select(static price => new CurrencyCompactWidget(price.Key, price.Value, null) { Key = price.Key, CostColor = true })] });
    }

    public override string View => UiConstants.Views.Cards.RaiseCards;

    public string Which => Say(plan.Value.Cards);

    public string Raised => Say(LastRaised);

    public bool IsDone => !IsShown && LastRaised.Count > 0;

    public bool IsFree => plan.Value.Prices.Count == 0;

    public bool Asks => asked.Value == Offer;

    public bool IsUnread => isUnread.Value;

    public bool IsShown => HasRoom && plan.Value.Cards.Count > 0;

    public bool HasRoom => hadRoom ??= plan.Value.Cards.Count >= Fewest || Widget.Raised.Count > 0;

    public WidgetState Prices => prices.State;

    IReadOnlyList<CardModel> LastRaised => raised.Value ?? Widget.Raised;

    public void Raise()
    {
        if (IsUnread || !IsShown) return;
        Rest();
        if (!IsFree && !Asks)
        {
            asked.Value = Offer;
            return;
        }

        var ready = plan.Value.Cards;
        foreach (var card in ready) world.Execute(new UpgradeCardCommand(card.Key));
        raised.Value = ready;
        world.Get<ISoundEffectService>().PlayOneShot(SoundKeys.CardLevel);
    }

    /// <summary>What he has read may have changed meanwhile.</summary>
    string Offer => $"{Which} {string.Join(' ', plan.Value.Prices)}";

    void Rest()
    {
        isUnread.Value = true;
        Tween.Number(0, 1, SecondsToRead, static _ => { }).Of(this).While(Lifetime).Unscaled().OnCompleted(() => isUnread.Value = false);
    }

    static string Say(IReadOnlyList<CardModel> cards) => string.Join(' ', cards.Select(static card => $"<sprite name={card.Key}>"));

    /// <summary>The cheapest ones first. None whose next level would bring nothing.</summary>
    (List<CardModel>, Dictionary<string, BigDouble>) Plan()
    {
        var (ready, paid) = (new List<CardModel>(), new Dictionary<string, BigDouble>());
        foreach (var card in cards.AllValues.Where(static card => card is { CanBeUpgraded: true, IsFinished: false }).OrderBy(static card => card.Upgrade.UpgradePrices.Sum(static price => price.Value)))
        {
            var sum = new Dictionary<string, BigDouble>(paid);
            foreach (var price in card.Upgrade.UpgradePrices.Where(static price => price.Value > BigDouble.Zero)) sum[price.Key] = sum.GetValueOrDefault(price.Key) + price.Value;
            if (!currencies.CanPay(sum)) continue;
            ready.Add(card);
            paid = sum;
        }

        return (ready, paid);
    }
}

public sealed class RaiseCardsView : AutoView<IRaiseCardsState>
{
    public ViewPanel prices = new();

    protected override AutoViewEventBinding[] Events => [this.Event("raise", () => State.Raise())];
}

/// <summary>One card, and how many of its parts are there.</summary>
public sealed record CardItemWidget(string CardKey) : Widget
{
    /// <summary>Those that the player doesn't have yet are pale.</summary>
    public bool EnableBackTransparency { get; set; } = true;
}

public interface ICardItemState : IViewState
{
    string CardKey { get; }

    /// <summary>What it is good for.</summary>
    string Use { get; }

    string Rarity { get; }

    BigDouble LevelParts { get; }

    BigDouble CurrentParts { get; }

    int Level { get; }

    bool IsUnlocked { get; }

    string Availability { get; }

    /// <summary>It has its last level, and takes no more parts.</summary>
    bool IsFinished { get; }

    /// <summary>Its next level can be bought now.</summary>
    bool CanBeUpgraded { get; }

    /// <summary>All its parts are there, but not this money. Empty: something else is missing, or nothing.</summary>
    string MissingMoney { get; }

    /// <summary>Nobody in this land pays that money.</summary>
    bool IsEarnedElsewhere { get; }

    /// <summary>So much of it. 0: he only has to sell.</summary>
    BigDouble Missing { get; }

    /// <summary>Its whole price, while it is missing.</summary>
    BigDouble Unpaid { get; }

    /// <summary>What that costs besides scraps, which he has. Empty: nothing.</summary>
    string Price { get; }

    bool HasPrice { get; }

    float BackAlpha { get; }

    void Open();
}

public sealed class CardItemState(CardsModel cards, World world) : ViewState<CardItemWidget>, ICardItemState
{
    const float PaleAlpha = 0.5f;

    [Inject] readonly CurrenciesModel currencies = null!;
    [Inject] readonly HeroesModel heroes = null!;
    [Inject] readonly Surroundings surroundings = null!;

    public override string View => UiConstants.Views.Cards.CardItem;

    public string CardKey => Widget.CardKey;

    public string Use => RewardUses.OfCard(CardKey, int.MaxValue);

    public string Rarity => Card.Rarity.ToString();

    public BigDouble LevelParts => Card.LevelParts;

    public BigDouble CurrentParts => Card.CurrentParts;

    public int Level => Card.Level;

    public bool IsUnlocked => Card.IsUnlocked;

    public string Availability => Card.CardAvailability.ToString();

    public bool IsFinished => Card.IsFinished;

    public bool CanBeUpgraded => Card.CanBeUpgraded;

    public string MissingMoney => UnpaidPart.Key ?? "";

    public bool IsEarnedElsewhere => Missing > BigDouble.Zero && !surroundings.IsPaidHere(MissingMoney);

    public BigDouble Missing => UnpaidPart is { Key: { } money, Value: var price } ? Amounts.MissingOf(price, money, currencies.Get(money).Amount, heroes) : BigDouble.Zero;

    public BigDouble Unpaid => UnpaidPart.Value;

    public string Price => Card.SayPrice();

    public bool HasPrice => Price.Length > 0;

    public float BackAlpha => Widget.EnableBackTransparency && !IsUnlocked ? PaleAlpha : 1;

    KeyValuePair<string, BigDouble> UnpaidPart => IsFinished || CanBeUpgraded || CurrentParts < LevelParts ? default
        : Card.Upgrade.UpgradePrices.FirstOrDefault(price => !currencies.Get(price.Key).IsEnough(price.Value));

    CardModel Card => cards.Get(CardKey);

    public void Open() => world.InitiateFlowOfTap(new OpenCardItemMenuFlow(CardKey)).Forget();
}

public sealed class CardItemView : AutoView<ICardItemState>
{
    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("lvl", () => State.Level, 1),
        this.Variable("max_parts", () => State.LevelParts, 1),
    ];

    protected override AutoViewEventBinding[] Events => [this.Event("open", () => State.Open())];
}

/// <summary>Opens the cards, from the first part of one on.</summary>
public sealed record MainMenuCardsButtonWidget : Widget;

public interface IMainMenuCardsButtonState : IViewState
{
    bool IsVisible { get; }

    /// <summary>A level can be bought.</summary>
    bool HasNotifier { get; }

    /// <summary>The same, and it is its turn to say so: nothing else takes the parts of a card.</summary>
    bool HasPresent { get; }

    void OpenCards();
}

public sealed class MainMenuCardsButtonState(CardsModel cards, World world) : ViewState<MainMenuCardsButtonWidget>, IMainMenuCardsButtonState
{
    public override string View => UiConstants.Views.Cards.CardsMenuButton;

    public bool IsVisible => Context.HasCome(HudButton.Cards) && cards.AllValues.Exists(static card => card.IsUnlocked);

    public bool HasNotifier => cards.AllValues.Exists(static card => card.CanBeUpgraded);

    public bool HasPresent => HasNotifier && Context.IsMarked(HudMark.Cards);

    protected override void InitState() => Context.Register(HudMark.Cards, () => IsVisible && HasNotifier);

    public void OpenCards() => world.InitiateFlowOfTap(new OpenCardsMenuFlow()).Forget();
}

public sealed class MainMenuCardsButtonView : AutoView<IMainMenuCardsButtonState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("open_cards_clicked", () => State.OpenCards())];

    protected override void Update() => Element.HopIfNew(nameof(HudButton.Cards));
}
