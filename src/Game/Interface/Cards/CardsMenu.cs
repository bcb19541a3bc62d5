using System.Numerics;

namespace Grellix.Game;

/// <summary>All cards, the most valuable ones first.</summary>
public sealed record CardsMenuWidget : Widget
{
    public Action? OnClose { get; set; }
}

public sealed class CardsMenuState(CardsModel cards, CurrenciesModel currencies, World world) : BuildState<CardsMenuWidget>
{
    const int PerLine = 3, Several = 2;
    const float ButtonHeight = 170;

    readonly Atom<bool> areRaised = new(false);

    /// <summary>Several could be raised together when the page opened. Only then there is a button, and its room stays.</summary>
    bool? hadSeveral;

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
                .. BuildRaise(),
            ],
            CrossAlignment = Alignment.Center,
            CrossSize = AxisSize.Greatest,
            Gap = 20,
        },
    };

    /// <summary>Each of them gets one level. Then the button is gone: the next levels cost more, and a second tap would pay that unseen.</summary>
    IEnumerable<Widget> BuildRaise()
    {
        var ready = FindReady();
        var prices = ready.SelectMany(static card => card.Upgrade.UpgradePrices).Where(static price => price.Value > BigDouble.Zero).GroupBy(static price => price.Key).ToDictionary(static price => price.Key, static price => price.Sum(static one => one.Value));
        var canRaise = ready.Count >= Several && currencies.CanPay(prices);
        if (!(hadSeveral ??= canRaise)) yield break;
        yield return new ContainerWidget
        {
            Height = ButtonHeight,
            Child = canRaise && !areRaised.Value ? new CostEntitledButtonWidget(prices, "CARDS_RAISE_ALL") { Interactable = true, ViewReference = UiConstants.Views.Cards.CardCostEntitledButton, OnBuy = RaiseAll } : null,
        };
    }

    /// <summary>None whose next level would bring nothing.</summary>
    List<CardModel> FindReady() => cards.AllValues.FindAll(static card => card is { CanBeUpgraded: true, IsFinished: false });

    void RaiseAll()
    {
        areRaised.Value = true;
        foreach (var card in FindReady()) world.Execute(new UpgradeCardCommand(card.Key));
        world.Get<ISoundEffectService>().PlayOneShot(SoundKeys.CardLevel);
    }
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

    float BackAlpha { get; }

    void Open();
}

public sealed class CardItemState(CardsModel cards, World world) : ViewState<CardItemWidget>, ICardItemState
{
    const float PaleAlpha = 0.5f;

    public override string View => UiConstants.Views.Cards.CardItem;

    public string CardKey => Widget.CardKey;

    public string Rarity => Card.Rarity.ToString();

    public BigDouble LevelParts => Card.LevelParts;

    public BigDouble CurrentParts => Card.CurrentParts;

    public int Level => Card.Level;

    public bool IsUnlocked => Card.IsUnlocked;

    public string Availability => Card.CardAvailability.ToString();

    public bool IsFinished => Card.IsFinished;

    public bool CanBeUpgraded => Card.CanBeUpgraded;

    public float BackAlpha => Widget.EnableBackTransparency && !IsUnlocked ? PaleAlpha : 1;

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
