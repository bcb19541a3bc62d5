using System.Globalization;
using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>One thing that a reward gives.</summary>
public sealed record DropWidget(Drop Drop) : Widget
{
    /// <summary>When it pops up, on the unscaled clock. Nothing: at once.</summary>
    public double? ActivationTime { get; set; }

    /// <summary>He has just chosen it on a card, which said what it adds.</summary>
    public bool IsPerk { get; init; }

    /// <summary>Of a card that he uses already: so many scraps he has with these. 0: nobody counts them.</summary>
    public BigDouble Scraps { get; init; }

    /// <summary>He doesn't wait for it any longer.</summary>
    public Func<bool>? IsHurried { get; init; }
}

public interface IDropState : IViewState
{
    string DropType { get; }

    string DropKey { get; }

    /// <summary>Under which its picture and its texts are found.</summary>
    string DisplayKey { get; }

    BigDouble Amount { get; }

    /// <summary>What a level of an upgrade adds.</summary>
    string UpgradeAmount { get; }

    /// <summary>What something to wear or to look at does, or a helper, and what a currency buys that isn't counted where the player is.</summary>
    string Use { get; }

    /// <summary>What the creature gives up if it puts it on at once.</summary>
    string Loss { get; }

    /// <summary>Seconds until it pops up.</summary>
    float GetDelay();

    /// <summary>It hasn't popped up yet.</summary>
    bool FirstInit { get; set; }

    /// <summary>He wants to see it now.</summary>
    bool IsHurried { get; }

    /// <summary>Of a currency: the amount is below the most that can be owned.</summary>
    bool IsFinite { get; }

    string DropRarity { get; }

    bool IsGenericUpgrade { get; }
}

public sealed class DropState : ViewState<DropWidget>, IDropState
{
    [Inject] readonly GameDef gameDef = null!;
    [Inject] readonly CurrenciesModel currenciesModel = null!;
    [Inject] readonly CardsModel cardsModel = null!;
    [Inject] readonly UpgradesModel upgradesModel = null!;
    [Inject] readonly HeroSkinsModel skins = null!;

    string? perkAmount;

    // A save may hold what the tables no longer know. It is drawn with what fits all.
    public override string View => DropType switch
    {
        "construction_upgrade" => gameDef.Constructions.TryGet(DropKey, out var construction) ? construction.upgradeDropUi : null,
        "hero_skin" => UiConstants.Views.Drops.HeroDropView,
        "exp" => UiConstants.Views.Drops.ExpDropView,
        "card" => UiConstants.Views.Drops.CardDropView,
        "timed_card" => UiConstants.Views.Drops.TimedCardDropView,
        "item" => (gameDef.Items.TryGet(DropKey, out var item) ? item.dropUITemplate : null) ?? UiConstants.Views.Drops.ItemDropView,
        "decor" => gameDef.Decorations.TryGet(DropKey, out var decoration) ? decoration.dropUi : null,
        "upgrade" => (gameDef.Upgrades.TryGet(DropKey, out var upgrade) ? upgrade.upgradeDropUi : null) ?? UiConstants.Views.Drops.UpgradeDropView,
        "currency" => gameDef.Currencies.TryGet(DropKey, out var currency) ? currency.dropUITemplate : null,
        _ => null,
    } ?? UiConstants.Views.Drops.CurrencyDropView;

    public string DropType => Widget.Drop.GetItemType() ?? "";

    public string DropKey => Widget.Drop.ItemKey ?? "";

    public string DisplayKey => DropType == "upgrade" && upgradesModel.TryGet(DropKey, out var upgrade) ? upgrade.UpgradeDisplayKey : DropKey;

    public BigDouble Amount => Widget.Drop.AmountType switch
    {
        DropAmountType.Int => Widget.Drop.IntAmount is var whole and not 0 ? whole : 1,
        DropAmountType.BigDouble => BigDouble.Max(BigDouble.Floor(Widget.Drop.BigDoubleAmount), 1), // what a mine has begun is no reward yet
        _ => BigDouble.Zero,
    };

    public string UpgradeAmount => DropType == "construction_upgrade" ? RewardUses.OfLevels(Amount)
        : !upgradesModel.TryGet(DropKey, out var upgrade) ? ""
        : Widget.IsPerk ? perkAmount ??= LevelUpPerkSlotDisplayBuilder.AmountOf(upgrade) + (Amount > 1 ? $" ×{Amount}" : "") // once he has it, it would be a share of more
        : upgrade.DisplayDeltaText;

    public string Use => DropType switch
    {
        "hero_skin" when skins.TryGet(DropKey, out var skin) => RewardUses.ChangeBy(skin, skins).UseAndGain,
        "decor" => RewardUses.OfDecoration(DropKey),
        "card" when Widget.Scraps > BigDouble.Zero && cardsModel.TryGet(DropKey, out var card) => string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize("CARDS_TO_NEXT"), BigString.ToString(Widget.Scraps), card.LevelParts), // what it gives he had before
        "card" => RewardUses.OfCard(DropKey),
        "item" or "upgrade" or "currency" => RewardUses.OfCurrency(DropKey),
        _ => "",
    };

    public string Loss => DropType == "hero_skin" && skins.TryGet(DropKey, out var skin) ? RewardUses.ChangeBy(skin, skins).Loss : "";

    public bool FirstInit { get; set; } = true;

    public bool IsHurried => Widget.IsHurried?.Invoke() == true;

    public bool IsFinite => DropType == "currency" && currenciesModel.TryGet(DropKey, out var currency) && (currency.IsQuestCategory || !currency.IsMaxed(Amount));

    public string DropRarity => (DropType == "card" && cardsModel.TryGet(DropKey, out var card) ? card.Rarity : CardRarity.Common).ToString();

    public bool IsGenericUpgrade => DropType == "upgrade" && DropKey == "E_Dummy";

    public float GetDelay() => Widget.ActivationTime is { } time ? Math.Max(0, (float)(time - Clock.UnscaledTime)) : 0;
}

public sealed class DropView : AutoView<IDropState>
{
    public Element? root;

    /// <summary>Of what comes face down.</summary>
    public Element? face, back;

    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("int_amount", () => State.Amount.RoundToIntUnsafe()),
        this.Variable("drop_key", () => State.DisplayKey, CurrencyKeys.Money),
    ];

    protected override void Activate()
    {
        base.Activate();
        if (!State.FirstInit || root is null) return;
        var state = State;
        root.PopUp(state.GetDelay(), face, back).OnCompleted(() => state.FirstInit = false);
    }

    protected override void Render()
    {
        base.Render();
        if (State.IsHurried && root is not null) Tween.CompleteAll(root);
    }

    protected override void Deactivate()
    {
        base.Deactivate();
        if (root is not null) Tween.CompleteAll(root);
    }
}

/// <summary>What a medal buys.</summary>
public interface IMedalUpgradeState : IViewState
{
    string CurrencyKey { get; }

    string UpgradeKey { get; }

    string UpgradeDisplayKey { get; }

    string OldValue { get; }

    string NewValue { get; }

    /// <summary>Seconds until it pops up.</summary>
    float Delay { get; }

    /// <summary>Chance has stopped at it. Until then others run past.</summary>
    bool IsDrawn { get; }

    /// <summary>Whatever runs past now, and in the end what was won.</summary>
    string PassingKey { get; }

    /// <summary>What comes after it.</summary>
    string ComingKey { get; }

    /// <summary>So far it has gone, from 0 to 1.</summary>
    float Passed { get; }
}

public sealed class MedalUpgradeView : AutoView<IMedalUpgradeState>
{
    /// <summary>From one that runs past to the next.</summary>
    const float Distance = 100;

    public Element? root, face, next;

    bool wasDrawn;

    protected override void Activate()
    {
        base.Activate();
        wasDrawn = State.IsDrawn;
        root?.PopUp(State.Delay);
    }

    protected override void Render()
    {
        base.Render();
        Move(face, State.Passed);
        Move(next, State.Passed - 1);
        if (State.IsDrawn && !wasDrawn) root?.Hop();
        wasDrawn = State.IsDrawn;
    }

    protected override void Deactivate()
    {
        base.Deactivate();
        if (root is not null) Tween.CompleteAll(root);
    }

    static void Move(Element? one, float passed)
    {
        if (one is null) return;
        (one.at, one.Opacity) = (new Vector2(0, Distance * passed), 1 - MathF.Abs(passed));
        one.ChangeLook();
    }
}

static class DropTweens
{
    /// <summary>From when it pops up until it lies face up.</summary>
    public const float SecondsToTurn = 0.8f;

    /// <summary>What has a back comes face down, and turns over.</summary>
    public static Tween PopUp(this Element element, float delay, Element? face, Element? back)
    {
        if (face is null || back is null) return element.PopUp(delay);
        (element.Scale, face.Scale, back.Opacity) = (Vector2.Zero, Vector2.Zero, 1);
        return Tween.Sequence().Pause(delay)
            .Append(element.ScaleTo(Vector2.One, 0.22f)).Pause(0.16f)
            .Append(element.ScaleTo(new(0, 1.12f), 0.12f))
            .Call(() =>
            {
                (face.Scale, back.Opacity) = (Vector2.One, 0);
                World.Default.Get<ISoundEffectService>().PlayOneShot(SoundKeys.Card);
            })
            .Append(element.ScaleTo(new(1.12f), 0.16f)).Append(element.ScaleTo(Vector2.One, 0.14f))
            .Of(element).Unscaled();
    }

    /// <summary>It is the one.</summary>
    public static void Hop(this Element element)
    {
        Tween.CompleteAll(element);
        Tween.Punch(element, static one => new Vector3(one.Scale, 0), static (one, value) => one.Scale = new(value.X, value.Y), new(0.25f, 0.25f, 0), 0.4f, 1, 0.1f).Of(element).Unscaled();
    }

    /// <summary>Grows out of nothing, with a little kick at the end.</summary>
    public static Tween PopUp(this Element element, float delay)
    {
        element.Scale = Vector2.Zero;
        return Tween.Sequence().Pause(delay)
            .Append(element.ScaleTo(Vector2.One, 0.25f))
            .Append(Tween.Punch(element, static one => new Vector3(one.Scale, 0), static (one, value) => one.Scale = new(value.X, value.Y), new(0.1f, 0.1f, 0), 0.25f, 1, 0.1f))
            .Of(element).Unscaled();
    }
}
