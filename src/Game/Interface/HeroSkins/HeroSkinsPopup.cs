using System.Numerics;

namespace Grellix.Game;

/// <summary>The wardrobe: what the creature has to wear, and what it could have.</summary>
public sealed record HeroSkinsPopupWidget : Widget
{
    public Action? OnClose { get; set; }
}

public interface IHeroSkinsPopupState : IViewState
{
    string SelectedSkin { get; }

    bool IsEquipped { get; }

    /// <summary>What the chosen one does. Of one that isn't worn also how much more that is.</summary>
    string Use { get; }

    /// <summary>What the creature gives up for it.</summary>
    string Loss { get; }

    WidgetState SkinsState { get; }

    /// <summary>What the player has of all that costumes cost.</summary>
    WidgetState PurseState { get; }

    void Close();

    void Equip();
}

public sealed class HeroSkinsPopupState : ViewState<HeroSkinsPopupWidget>, IHeroSkinsPopupState
{
    public const string POPUP_NAME = "skins_main_screen";
    const int MIN_ITEMS = 9, PerLine = 3;

    readonly HeroSkinsModel skins;
    readonly HeroesModel heroes;
    readonly World world;
    readonly IAnalytics analytics;
    readonly Atom<string?> selectedSkin = new(null);
    readonly Atom<HeroSkinItemState?> currentTooltipItem = new(null);
    readonly ChildHolder skinsState, purseState;

    /// <summary>What all that was for sale costs, and in which order all stood when he opened the wardrobe: nothing moves under the hand that buys.</summary>
    List<string>? prices, order;

    public HeroSkinsPopupState(HeroSkinsModel skins, HeroesModel heroes, World world, IAnalytics analytics)
    {
        (this.skins, this.heroes, this.world, this.analytics) = (skins, heroes, world, analytics);
        skinsState = Child(BuildSkins);
        purseState = Child(BuildPurse);
    }

    public override string View => UiConstants.Views.HeroSkins.HeroSkinPopup;

    /// <summary>The one that the player looks at. Until he chooses, it is the one that is worn.</summary>
    public string SelectedSkin
    {
        get => selectedSkin.Value ?? heroes.LocationPlayer.ActiveBodySkin ?? skins.DefaultPlayerBodySkinKey;
        set => selectedSkin.Value = value;
    }

    public bool IsEquipped => skins.Get(SelectedSkin).IsSelected;

    public string Use => IsEquipped ? RewardUses.OfSkin(skins.Get(SelectedSkin)) : RewardUses.ChangeBy(skins.Get(SelectedSkin), skins, isInWardrobe: true).UseAndGain;

    public string Loss => IsEquipped ? "" : RewardUses.ChangeBy(skins.Get(SelectedSkin), skins, isInWardrobe: true).Loss;

    /// <summary>At most one cell explains itself.</summary>
    public HeroSkinItemState? CurrentTooltipItem
    {
        get => currentTooltipItem.Value;
        set => currentTooltipItem.Value = value;
    }

    public WidgetState SkinsState => skinsState.State;

    public WidgetState PurseState => purseState.State;

    public void Close()
    {
        Report("popUp", POPUP_NAME, "close_button", "closed");
        Widget.OnClose?.Invoke();
    }

    public void Equip()
    {
        Report("button", "equip_button", POPUP_NAME, $"skin_equipped_{SelectedSkin}");
        world.Execute(new HeroSkinActivationCommand(SelectedSkin, heroes.LocationPlayer.Guid));
    }

    internal void Report(string type, string name, string source, string action) => analytics.Send(new UIInteractionAnalyticsEvent(type, name, source, action, false, 1));

    protected override void InitState()
    {
        Context.Route?.OnBack(Lifetime, Close);
        Report("popUp", POPUP_NAME, "world_button", "opened");
    }

    RowWidget BuildPurse()
    {
        prices ??= [.. skins.Values.Where(static skin => skin.IsForSale).SelectMany(static skin => skin.Price.Keys).Distinct()];
        return new RowWidget { Children = [.. prices.Select(static key => new CurrencyWidget(key, null) { WithAddButton = false, WithLoad = true })], MainAlignment = Alignment.Center, Gap = 20 };
    }

    /// <summary>First what he wears, then what he owns, what he can pay, and what he can save up for. Of each of these what helps him most comes first, and before that what he would have for good.</summary>
    ScrollGridWidget BuildSkins()
    {
        order ??= [.. skins.Values.OrderByDescending(static skin => skin is { IsSelected: true, Template: not null }).ThenByDescending(static skin => skin.IsUnlocked)
            .ThenByDescending(static skin => skin.UnlockConditionType == SkinUnlockConditionType.CanBePurchased)
            .ThenByDescending(static skin => skin is { IsUnlocked: false, LastsForGood: true }).ThenByDescending(skin => RewardUses.ShareOf(skin, heroes.LocationPlayer)).Select(static skin => skin.Key)];
        var cells = skins.Values.Where(static skin => skin is { IsPlayerSkin: true, IsHidden: false, IsAvailable: true } && (skin.IsUnlocked || skin.IsForSale)).OrderBy(skin => order.IndexOf(skin.Key))
            .Select(skin => new HeroSkinItemWidget(skin.Key, this) { Key = skin.Key }).ToList();
        while (cells.Count < MIN_ITEMS || cells.Count % PerLine != 0) cells.Add(new HeroSkinItemWidget(skins.DefaultPlayerBodySkinKey, this) { IsPlaceholder = true, Key = $"empty {cells.Count}" });
        return new ScrollGridWidget { Children = [.. cells], MostPerLine = PerLine, CrossAlignment = Alignment.Center, Gap = new Vector2(18) };
    }
}

public sealed class HeroSkinsPopupView : AutoView<IHeroSkinsPopupState>
{
    public ViewPanel skinsPanel = new(), purse = new();

    protected override AutoViewVariableBinding[] Variables => [this.Variable("skin_key", () => State.SelectedSkin, "Default_Body")];

    protected override AutoViewEventBinding[] Events => [this.Event("close", () => State.Close()), this.Event("equip", () => State.Equip())];
}

/// <summary>One skin in the wardrobe, or a place for one that is yet to come.</summary>
public sealed record HeroSkinItemWidget(string SkinKey, HeroSkinsPopupState Popup) : Widget
{
    public bool IsPlaceholder { get; set; }
}

public interface IHeroSkinItemState : IViewState
{
    string SkinKey { get; }

    bool IsSelected { get; }

    bool IsActive { get; }

    bool CanPreview { get; }

    bool IsPlaceholder { get; }

    bool ShowTooltip { get; }

    /// <summary>It can be had for this price.</summary>
    bool IsForSale { get; }

    /// <summary>He has as much.</summary>
    bool CanPay { get; }

    string PriceCurrency { get; }

    BigDouble Price { get; }

    /// <summary>What it does. Of one for sale that is weaker than what he wears: only that.</summary>
    string Use { get; }

    void Select();
}

public sealed class HeroSkinItemState(HeroSkinsModel skins, CurrenciesModel currencies, World world) : ViewState<HeroSkinItemWidget>, IHeroSkinItemState
{
    const float TooltipSeconds = 2;

    readonly Atom<bool> showTooltip = new(false);

    public override string View => UiConstants.Views.HeroSkins.HeroSkinItem;

    public string SkinKey => Widget.SkinKey;

    public bool IsSelected => !IsPlaceholder && Popup.SelectedSkin == SkinKey;

    public bool IsActive => !IsPlaceholder && Skin.IsSelected;

    public bool CanPreview => !IsPlaceholder && Skin.IsAvailable;

    public bool IsPlaceholder => Widget.IsPlaceholder;

    public bool ShowTooltip => showTooltip.Value;

    public bool IsForSale => !IsPlaceholder && Skin is { IsUnlocked: false, IsOnItsWay: false };

    public bool CanPay => IsForSale && currencies.CanPay(Skin.Price);

    public string PriceCurrency => Skin.Price.Keys.FirstOrDefault() ?? "";

    public BigDouble Price => Skin.Price.Values.FirstOrDefault();

    public string Use => IsPlaceholder ? "" : IsForSale && RewardUses.ChangeBy(Skin, skins).Warning is { Length: > 0 } warning ? warning : RewardUses.OfSkin(Skin);

    HeroSkinModel Skin => skins.Get(SkinKey);

    HeroSkinsPopupState Popup => Widget.Popup;

    public void Select()
    {
        if (IsPlaceholder)
        {
            Popup.Report("popUp", "unknown_skin", HeroSkinsPopupState.POPUP_NAME, "skin_preview");
            Explain();
        }
        else if (!Skin.IsUnlocked)
        {
            world.InitiateFlowOfTap(new OpenHeroSkinItemMenuFlow(SkinKey)).Forget();
        }
        else if (Skin.IsAvailable)
        {
            Popup.SelectedSkin = SkinKey;
            Popup.Report("popUp", SkinKey, HeroSkinsPopupState.POPUP_NAME, "skin_preview");
        }
    }

    void Explain()
    {
        if (Popup.CurrentTooltipItem == this) return;
        Popup.CurrentTooltipItem?.Hide();
        Popup.CurrentTooltipItem = this;
        showTooltip.Value = true;
        Tween.Number(0, 1, TooltipSeconds, static _ => { }).Of(this).While(Lifetime).Unscaled().OnCompleted(Hide);
    }

    void Hide()
    {
        Tween.StopAll(this);
        showTooltip.Value = false;
        if (Popup.CurrentTooltipItem == this) Popup.CurrentTooltipItem = null;
    }
}

public sealed class HeroSkinItemView : AutoView<IHeroSkinItemState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("select", () => State.Select())];
}
