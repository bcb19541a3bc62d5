namespace Grellix.Game;

/// <summary>All that a card says of its perk, and how it is paid at the moment.</summary>
public readonly record struct LevelUpPerkSlotCardDisplay()
{
    public string Rarity { get; init; } = LevelUpPerkRarityNames.Common;
    public string DropNameKey { get; init; } = "";
    public string LocalizeTitleKey { get; init; } = "";
    public string LocalizeDescriptionKey { get; init; } = "";
    public PerkReward Reward { get; init; } = new();
    public PerkPayment Payment { get; init; }

    /// <summary>Another card costs something, so it is worth saying that this one doesn't.</summary>
    public bool IsAmongPrices { get; init; }

    /// <summary>A card without a perk, or with an unknown way of paying, can't be chosen.</summary>
    public bool CanSelect => Payment.IsFree || Payment.IsRv || Payment.IsCrystal;
}

/// <summary>What a perk gives. Both are empty if it is nothing that a card can show.</summary>
public readonly record struct PerkReward()
{
    const string UnknownUpgrade = "upgrades";

    public string UpgradeKey { get; init; } = "";
    public string UpgradeImageKey { get; init; } = UnknownUpgrade;
    public string UpgradeAmountText { get; init; } = "";

    /// <summary>What the player has now, and then. Empty: it has no number that he knows, or the share by which it grows says all.</summary>
    public string ChangeText { get; init; } = "";

    /// <summary>Its change says all. "+25%" of a chance could not be compared with a share of what he has.</summary>
    public bool IsChance { get; init; }
    public string CurrencyKey { get; init; } = "";
    public BigDouble CurrencyAmount { get; init; }

    public bool IsUpgrade => UpgradeKey.Length > 0;
    public bool IsCurrency => CurrencyKey.Length > 0;
}

/// <summary>How something can be paid at the moment. An advert that isn't there is replaced by Gems.</summary>
/// <param name="Type">One of the payments of <see cref="LevelUpPerkSelectionModel"/>.</param>
/// <param name="CrystalCost">What it costs if it costs Gems.</param>
/// <param name="IsRvAvailable">There is an advert.</param>
/// <param name="IsAffordable">The player has the Gems.</param>
public readonly record struct PerkPayment(string? Type, int CrystalCost, bool IsRvAvailable, bool IsAffordable)
{
    public bool IsFree => Type == LevelUpPerkSelectionModel.PaymentFree;
    public bool IsRv => Type == LevelUpPerkSelectionModel.PaymentRv;
    public bool IsCrystal => Type == LevelUpPerkSelectionModel.PaymentCrystal;
    public bool ShowRvIcon => IsRv && IsRvAvailable;
    public bool ShowCrystalCost => IsCrystal || IsRv && !IsRvAvailable;
    public int Cost => ShowCrystalCost ? CrystalCost : 0;
    public bool CanPay => IsFree || ShowRvIcon || ShowCrystalCost && IsAffordable;
    public string ColorKey => ShowCrystalCost && !IsAffordable ? UiConstants.ColorKeys.Blocked : UiConstants.ColorKeys.Default;
}

/// <summary>Works out what a card shows.</summary>
public sealed class LevelUpPerkSlotDisplayBuilder(
    LevelUpPerkSelectionModel selection, PerksModel perks, UpgradesModel upgrades, CurrenciesModel currencies, IAdvertising advertising)
{
    public LevelUpPerkSlotCardDisplay Build(int slotIndex) => !perks.TryGet(selection.GetPerkKey(slotIndex), out var perk) ? new() : new()
    {
        Rarity = perk.Rarity,
        DropNameKey = LevelUpPerkLocalization.GetTypeLocalizationKey(perk.PerkType),
        LocalizeTitleKey = perk.LocalizeTitleKey ?? "",
        LocalizeDescriptionKey = perk.LocalizeDescriptionKey ?? "",
        Reward = FindReward(perk.Def),
        Payment = PaymentOf(selection.GetSlotPaymentType(slotIndex), selection.GetSlotCrystalCost(slotIndex)),
        IsAmongPrices = Enumerable.Range(0, LevelUpPerkDrawService.SlotCount).Any(slot => selection.GetSlotPaymentType(slot) != LevelUpPerkSelectionModel.PaymentFree),
    };

    /// <summary>While an advert runs there may be no further one, but what is paid by it must not turn into a price.</summary>
    public PerkPayment PaymentOf(string? type, int crystalCost) => new(type, crystalCost, advertising.IsRewardedAvailable || selection.IsProcessing, IsAffordable(crystalCost));

    public bool IsAffordable(int crystalCost) => crystalCost < 1 || currencies.Get(CurrencyKeys.HardCurrency).IsEnoughWithAutoCollect(crystalCost);

    /// <summary>How good a card is for whoever wants to earn: first comes what lets each catch pay more, then what helps to catch more, and last all else.</summary>
    public (bool IsPay, bool HelpsToEarn, double Share) WorthOf(int slotIndex)
    {
        if (!perks.TryGet(selection.GetPerkKey(slotIndex), out var perk) || perk.Def.drops.Find(static drop => drop is UpgradeDropDef) is not UpgradeDropDef { key: var key } || !upgrades.TryGet(key, out var upgrade)) return default;
        return (upgrade.PlayerChange is { IsPay: true } || upgrade.Def.unitUpgrade?.costMultiplier is not null, Gains.HelpsToEarn(upgrade), upgrade.PlayerChange?.Share.ToDoubleUnsafe() ?? 0);
    }

    /// <summary>The first of its rewards that a card can show.</summary>
    PerkReward FindReward(PerkDef perk)
    {
        foreach (var drop in perk.drops)
        {
            if (drop is UpgradeDropDef { key: var key } && upgrades.TryGet(key, out var upgrade))
                return new() { UpgradeKey = key, UpgradeImageKey = perk.upgradeImageKey ?? upgrade.UpgradeDisplayKey, UpgradeAmountText = AmountOf(upgrade), ChangeText = ChangeOf(upgrade), IsChance = upgrade.PlayerChange?.Parameter.IsChance() == true };
            if (drop is CurrencyDropDef { currency: var currency } && currencies.TryGet(currency, out _))
                return new() { CurrencyKey = currency, CurrencyAmount = drop.TryGetAmountWithGps(currencies) };
        }

        return new();
    }

    static string ChangeOf(UpgradeModel upgrade)
    {
        if (upgrade.PlayerChange is not { } change) return "";
        if (change.IsPay) return GainTexts.DescribePay(change);
        var isShare = change.Parameter.GetBoostOutputType() == BoostOutputType.Percent;
        return isShare && !change.Parameter.IsChance() || change.Parameter == HeroParameter.CatchingSpeed ? "" : GainTexts.ChangeOf(change); // upgrades and medals, too, count those in per cent
    }

    /// <summary>What one can count is counted. All else grows by a share of what he has, so that cards can be compared.</summary>
    public static string AmountOf(UpgradeModel upgrade) => upgrade.PlayerChange is { } change && (change.Parameter is HeroParameter.MoveSpeed or HeroParameter.CatchingRadius or HeroParameter.CatchingSpeed
            || change.Parameter.GetBoostOutputType() == BoostOutputType.Percent && !change.Parameter.IsChance())
        ? $"+{GainTexts.PercentOf(change)}%"
        : upgrade.PlayerChange is { Parameter: HeroParameter.CargoCapacity or HeroParameter.RodsCount or HeroParameter.Health } counted
            ? $"+{BigString.ToString(counted.Parameter.Whole(counted.Next) - counted.Parameter.Whole(counted.Now))}" // with what a costume adds to it, as below
            : upgrade.PlayerChange is { Parameter: HeroParameter.HealthRegen } ? $"{upgrade.DisplayDeltaText}/s"
            : upgrade.DisplayDeltaText;
}

/// <summary>One of the three cards. Its frame tells how rare the perk is.</summary>
/// <param name="SlotIndex">From 0 to 2.</param>
/// <param name="SelectRequested">The player has pressed it.</param>
public sealed record LevelUpPerkSlotWidget(int SlotIndex, Action SelectRequested) : Widget;

public interface ILevelUpPerkSlotState : IViewState
{
    LevelUpPerkSlotCardDisplay Display { get; }

    void Select();
}

public sealed class LevelUpPerkSlotState : ViewState<LevelUpPerkSlotWidget>, ILevelUpPerkSlotState
{
    readonly Computed<LevelUpPerkSlotCardDisplay> display;

    public LevelUpPerkSlotState(LevelUpPerkSelectionModel selection, PerksModel perks, UpgradesModel upgrades, CurrenciesModel currencies, IAdvertising advertising)
    {
        var builder = new LevelUpPerkSlotDisplayBuilder(selection, perks, upgrades, currencies, advertising);
        display = new Computed<LevelUpPerkSlotCardDisplay>(Lifetime, () => builder.Build(Widget.SlotIndex));
    }

    public override string View => UiConstants.Views.LevelUp.PerkSlotView;

    public LevelUpPerkSlotCardDisplay Display => display.Value;

    public void Select() => Widget.SelectRequested();
}

public sealed class LevelUpPerkSlotView : AutoView<ILevelUpPerkSlotState>
{
    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("rarity", () => LevelUpPerkRarityNames.All.IndexOf(Card.Rarity)),
        this.Variable("rarity_name", () => Card.Rarity, LevelUpPerkRarityNames.Common),
        this.Variable("drop_name_key", () => Card.DropNameKey),
        this.Variable("localize_title_key", () => Card.LocalizeTitleKey),
        this.Variable("localize_description_key", () => Card.LocalizeDescriptionKey),
        this.Variable("change_text", () => Card.Reward.IsChance ? "" : Card.Reward.ChangeText),
        this.Variable("chance_text", () => Card.Reward.IsChance ? Card.Reward.ChangeText : ""),
        this.Variable("is_chance", () => Card.Reward.IsChance),
        this.Variable("is_upgrade", () => Card.Reward.IsUpgrade, true),
        this.Variable("is_currency", () => Card.Reward.IsCurrency),
        this.Variable("upgrade_key", () => Card.Reward.UpgradeKey),
        this.Variable("upgrade_image_key", () => Card.Reward.UpgradeImageKey, "upgrades"),
        this.Variable("upgrade_amount_text", () => Card.Reward.UpgradeAmountText, "+2"),
        this.Variable("currency_key", () => Card.Reward.CurrencyKey, CurrencyKeys.Money),
        this.Variable("currency_amount", () => Card.Reward.CurrencyAmount),
        this.Variable("is_free", () => Card.Payment.IsFree, true),
        this.Variable("is_rv", () => Card.Payment.IsRv),
        this.Variable("is_crystal", () => Card.Payment.IsCrystal),
        this.Variable("show_rv_icon", () => Card.Payment.ShowRvIcon),
        this.Variable("show_crystal_cost", () => Card.Payment.ShowCrystalCost),
        this.Variable("slot_cost", () => Card.Payment.Cost),
        this.Variable("slot_cost_currency_key", () => Card.Payment.ShowCrystalCost ? CurrencyKeys.HardCurrency : ""),
        this.Variable("color_key", () => Card.Payment.ColorKey, UiConstants.ColorKeys.Default),
        this.Variable("can_select", () => Card.CanSelect, true),
        this.Variable("select_button_localize_key", () => Card.IsAmongPrices ? "AD_OFFER_REWARD_FREE" : "POPUP_BTN_Claim", "POPUP_BTN_Claim"),
    ];

    protected override AutoViewEventBinding[] Events => [this.Event("select_slot", Select)];

    LevelUpPerkSlotCardDisplay Card => State.Display;

    void Select()
    {
        if (!Card.Payment.CanPay) Element.SetTrigger("refused");
        State.Select();
    }
}
