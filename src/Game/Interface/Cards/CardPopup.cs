using System.Globalization;
using System.Numerics;

namespace Grellix.Game;

/// <summary>One card on a page of its own.</summary>
public sealed record CardPopupWidget(string CardKey) : Widget
{
    /// <summary>He has taken its first level just now, where he won it.</summary>
    public bool IsRaised { get; init; }

    public Action? OnClose { get; set; }
}

public sealed class CardPopupState(CardsModel cards) : BuildState<CardPopupWidget>
{
    /// <summary>Until then the button to the next card means nothing: the second tap of somebody in a hurry would skip what he has won.</summary>
    const float SecondsToSee = 0.8f;

    readonly Atom<string?> next = new(null);
    readonly Atom<bool> isLeaving = new(false), canGoOn = new(false);

    bool isRaised;

    protected override void InitState()
    {
        isRaised = Widget.IsRaised;
        if (isRaised) OfferNext(Widget.CardKey).Forget();
    }

    protected override Widget Build(BuildContext context)
    {
        var card = next.Value ?? Widget.CardKey;
        return new PopupWidget($"CARD_NAME_{card}")
        {
            OnClose = Widget.OnClose,
            Content = new CardItemMenuWidget(card) { Key = card, IsRaised = isRaised, IsLeaving = isLeaving.Value, CanGoOn = canGoOn.Value, OnClose = Widget.OnClose, OnDone = () => OfferNext(card).Forget(), OnNext = GoOn },
        };
    }

    /// <summary>Who has taken a first level, or all that he can pay, gets to the next card on the same page, once he has seen what it gives.</summary>
    async Task OfferNext(string card)
    {
        isLeaving.Value = cards.After(card) is not null;
        await Wait.UnscaledSeconds(SecondsToSee);
        canGoOn.Value = true;
    }

    /// <summary>Only shows it. Whether he takes its next level is his choice, also if that costs nothing.</summary>
    void GoOn()
    {
        if (cards.After(next.Value ?? Widget.CardKey) is not { } card) return;
        isRaised = isLeaving.Value = canGoOn.Value = false;
        next.Value = card.Key;
    }
}

/// <summary>What a card gives now and at its next level, and what that costs.</summary>
public sealed record CardItemMenuWidget(string CardKey) : Widget
{
    /// <summary>Its level is new as it comes.</summary>
    public bool IsRaised { get; init; }

    /// <summary>He is done with it for now: a button leads to the next card.</summary>
    public bool IsLeaving { get; init; }

    public bool CanGoOn { get; init; }

    public Action? OnDone { get; init; }

    public Action? OnNext { get; init; }

    public Action? OnClose { get; set; }
}

public interface ICardItemMenuState : IViewState
{
    WidgetState CardItemState { get; }

    string CardKey { get; }

    string Rarity { get; }

    int Level { get; }

    BigDouble CurrentParts { get; }

    BigDouble LevelParts { get; }

    WidgetState ButtonsState { get; }

    WidgetState BoostsState { get; }

    /// <summary>What he has of what the next level costs.</summary>
    WidgetState Purse { get; }

    bool IsUnlocked { get; }

    /// <summary>Its level is new as it comes.</summary>
    bool IsRaised { get; }

    /// <summary>A button leads to the next card.</summary>
    bool IsLeaving { get; }

    /// <summary>There is no further level.</summary>
    bool IsMaxed { get; }

    /// <summary>He has put it to use just now, and lacks scraps for the next level.</summary>
    bool IsWorking { get; }

    void Close();
}

public sealed class CardItemMenuState : ViewState<CardItemMenuWidget>, ICardItemMenuState
{
    const float Width = 820, PriceHeight = 240, NextHeight = 140;

    readonly CardsModel cards;
    readonly World world;
    readonly ChildHolder item, buttons, boosts, purse;

    public CardItemMenuState(CardsModel cards, World world)
    {
        (this.cards, this.world) = (cards, world);
        item = Child(() => new CardItemWidget(CardKey) { EnableBackTransparency = false });
        buttons = Child(BuildButton);
        boosts = Child(BuildBoosts);
        purse = Child(BuildPurse);
    }

    public override string View => UiConstants.Views.Cards.CardItemMenu;

    public WidgetState CardItemState => item.State;

    public string CardKey => Widget.CardKey;

    public string Rarity => Card.Rarity.ToString();

    public int Level => Card.Level;

    public BigDouble CurrentParts => Card.CurrentParts;

    public BigDouble LevelParts => Card.LevelParts;

    public WidgetState ButtonsState => buttons.State;

    public WidgetState BoostsState => boosts.State;

    public WidgetState Purse => purse.State;

    public bool IsUnlocked => Card.IsUnlocked;

    public bool IsRaised => Widget.IsRaised;

    public bool IsLeaving => Widget.IsLeaving;

    public bool IsMaxed => Card.IsFinished;

    public bool IsWorking => IsRaised && !IsMaxed && CurrentParts < LevelParts;

    CardModel Card => cards.Get(CardKey);

    public void Close() => Widget.OnClose?.Invoke();

    /// <summary>The place of the price is never that of another button: who taps on, or wants to close the page, can't buy. What leads away stands below it.</summary>
    Widget BuildButton() => new ColumnWidget
    {
        Children =
        [
            new ContainerWidget { Width = Width, Height = PriceHeight, Alignment = Anchor.Top, Child = IsMaxed || IsWorking ? null : BuildPrice() },
            new ContainerWidget { Width = Width, Height = NextHeight, Child = IsLeaving || IsWorking ? BuildWays() : null },
        ],
    };

    /// <summary>The way to the next card keeps its place.</summary>
    RowWidget BuildWays() => new() { Children = IsLeaving ? [BuildPlace(BuildDone()), BuildPlace(BuildNext())] : [BuildDone()], MainAlignment = Alignment.Center };

    static ContainerWidget BuildPlace(Widget button) => new() { Width = Width / 2, Height = NextHeight, Child = button };

    /// <summary>What he has come for is done: a price that he can't pay would look as if it weren't.</summary>
    PopupButtonWidget BuildDone() => new("ALERT_BUTTON_OK") { ViewReference = IsLeaving ? UiConstants.Views.PopupButtonNegative : UiConstants.Views.PopupButtonPositive, IsInteractable = Widget.CanGoOn, OnClick = Close };

    /// <summary>Only a first level is free, so it says what the next one costs.</summary>
    PopupButtonWidget BuildNext() => new("CARDS_NEXT") { ViewReference = UiConstants.Views.Cards.NextCardButton, Amount = cards.After(CardKey)?.SayPrice() ?? "", IsInteractable = Widget.CanGoOn, OnClick = Widget.OnNext };

    /// <summary>Beside the price, also while scraps are missing.</summary>
    Widget BuildPurse() => IsMaxed || IsWorking ? new EmptyWidget() : new ColumnWidget
    {
        Children = [.. Card.Upgrade.UpgradePrices.Where(static price => price.Value > BigDouble.Zero).Select(static price => new CurrencyWidget(price.Key, null) { Key = price.Key, WithAddButton = false, WithLoad = true, ViewReference = UiConstants.Views.Currencies.CurrencyNarrowView })],
        Gap = 12,
    };

    CostEntitledButtonWidget BuildPrice() => new(Card.Upgrade.UpgradePrices, "Upgrade")
    {
        Interactable = Card.CanBeUpgraded && (Widget.CanGoOn || !Widget.IsLeaving),
        Lacks = CurrentParts < LevelParts ? string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize("CARDS_LACK"), CurrentParts, LevelParts) : "",
        ViewReference = UiConstants.Views.Cards.CardCostEntitledButton,
        OnBuy = UpgradeCard,
    };

    GridFlowWidget BuildBoosts() => new()
    {
        Children = [.. Card.UpgradeAttributes.Select(boost => new CardBoostItemWidget(boost) { HasNext = !IsWorking && !IsMaxed, Pay = boost.parameter == nameof(HeroParameter.UnitCostPercent) ? Card.Upgrade.PayChange : null })],
        MostPerLine = 1,
        MainAlignment = Alignment.Center,
        CrossAlignment = Alignment.Center,
        CrossSize = AxisSize.Greatest,
        Gap = new Vector2(12),
    };

    void UpgradeCard()
    {
        if (!Card.CanBeUpgraded) return;
        var isFirst = Card.IsFree;
        world.RaiseCard(CardKey);
        if (isFirst || !Card.CanBeUpgraded) Widget.OnDone?.Invoke();
    }
}

public sealed class CardItemMenuView : AutoView<ICardItemMenuState>
{
    public ViewPanel cardItemView = new(), buttonsPanel = new(), boostsPanel = new(), purse = new();

    int? shownLevel;

    protected override AutoViewVariableBinding[] Variables => [this.Variable("lvl", () => State.Level)];

    protected override AutoViewEventBinding[] Events => [this.Event("close", () => State.Close())];

    protected override void Activate()
    {
        base.Activate();
        shownLevel = State.IsRaised ? 0 : null;
    }

    protected override void Render()
    {
        base.Render();
        if (State.Level > shownLevel) Element.SetTrigger("raised");
        shownLevel = State.Level;
    }
}

/// <summary>One value that a card raises.</summary>
public sealed record CardBoostItemWidget(DetailBoostItem Item) : Widget
{
    /// <summary>Also what the next level gives.</summary>
    public bool HasNext { get; init; } = true;

    /// <summary>What the next level makes of the pay for each catch, if that is what it raises.</summary>
    public HeroChange? Pay { get; init; }
}

public interface ICardBoostItemState : IViewState
{
    string Parameter { get; }

    /// <summary>Or "Pay", where the whole of it is said.</summary>
    string BoostType { get; }

    /// <summary>What is added is a share of something.</summary>
    bool IsShare { get; }

    string Tag { get; }

    BigDouble CurrentBoostValue { get; }

    BigDouble NextBoostValue { get; }

    bool HasNext { get; }

    /// <summary>All that each catch pays, with whatever else raises it. Empty: it is about something else.</summary>
    string Pay { get; }

    string NextPay { get; }
}

public sealed class CardBoostItemState : ViewState<CardBoostItemWidget>, ICardBoostItemState
{
    public override string View => UiConstants.Views.Cards.CardBoostItem;

    public string Parameter => Widget.Item.parameter ?? "";

    public string BoostType => Widget.Pay is null ? Widget.Item.type.ToString() : nameof(Pay);

    public bool IsShare => Widget.Pay is null && Enum.TryParse<HeroParameter>(Parameter, out var parameter) && RewardUses.IsShare(Widget.Item.type, parameter);

    public string Tag => Widget.Item.Tag ?? "";

    public BigDouble CurrentBoostValue => Widget.Item.currentValue;

    public BigDouble NextBoostValue => Widget.Item.nextValue;

    public bool HasNext => Widget.HasNext;

    public string Pay => Widget.Pay is { } change ? GainTexts.PayOf(change).Now : "";

    public string NextPay => Widget.Pay is { } change ? GainTexts.PayOf(change).Next : "";
}

public sealed class CardBoostItemView : AutoView<ICardBoostItemState>
{
    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("current_value", () => State.CurrentBoostValue),
        this.Variable("next_value", () => State.NextBoostValue),
        this.Variable("has_tag", () => State.Tag.Length > 0, true),
    ];
}

static class CardLevels
{
    /// <summary>Of its next level, besides scraps. Empty: nothing, or it can't have one now.</summary>
    public static string SayPrice(this CardModel card) => !card.CanBeUpgraded || card.IsFinished ? ""
        : string.Join(' ', card.Upgrade.UpgradePrices.Where(static price => price.Value > BigDouble.Zero).Select(static price => $"{BigString.ToString(Amounts.RoundUp(price.Value))}<sprite name={price.Key}>"));

    public static void RaiseCard(this World world, string key)
    {
        world.Execute(new UpgradeCardCommand(key));
        world.Get<ISoundEffectService>().PlayOneShot(SoundKeys.CardLevel);
    }
}

static partial class SoundKeys
{
    public const string CardLevel = "CardLevel";
}
