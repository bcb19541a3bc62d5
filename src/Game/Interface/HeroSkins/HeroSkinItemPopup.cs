/*
 * Builds the popup for one skin: a purse, the portrait beside its stats, a description and the
 * button that fits the skin's condition. The parts are handed only the skin key, or a single gain
 * for a stats row, and those that need the skin look it up in the shared HeroSkinsModel. The
 * button leads to commands executed on the World, which buy the skin or put it on. A purchase that
 * ends with the skin worn goes on to ShowCostumeFlow.
 */
namespace Grellix.Game;

/// <summary>One skin: how it looks, what it gives and how one comes by it.</summary>
public sealed record HeroSkinItemPopupWidget(string SkinKey) : Widget
{
    /// <summary>
    /// Handed on to the PopupWidget as it is; null means that nobody is told of the closing.
    /// </summary>
    public Action? OnClose { get; set; }
}

public sealed class HeroSkinItemPopupState(HeroSkinsModel skins) : BuildState<HeroSkinItemPopupWidget>
{
    const string TITLE_PREFIX = "HERO_SKIN_";
    const int MostRows = 3;

    /// <summary>
    /// Looked up at each read and not kept, so a rebuild works with what the model holds by then.
    /// </summary>
    HeroSkinModel Skin => skins.Get(Widget.SkinKey);

    protected override Widget Build(BuildContext context) => new PopupWidget(TITLE_PREFIX + Widget.SkinKey)
    {
        OnClose = Widget.OnClose,
        Content = new ColumnWidget
        {
            Children =
            [
                BuildPurse(),
                new RowWidget
                {
                    Children = [new HeroSkinPortraitItemMenuWidget(Widget.SkinKey), BuildStats()],
                    MainAlignment = Alignment.Center,
                    CrossAlignment = Alignment.Center,
                    Gap = 30,
                },
                new HeroSkinDescriptionWidget(Widget.SkinKey),
                new HeroSkinConditionWidget(Widget.SkinKey),
            ],
            CrossAlignment = Alignment.Center,
            CrossSize = AxisSize.Greatest,
            Gap = 30,
        },
    };

    /// <summary>What the player has of what it costs.</summary>
    Widget BuildPurse() => Skin is { IsUnlocked: false, Price: { Count: > 0 } price }
        ? new RowWidget { Children = [.. price.Keys.Select(static key => new CurrencyWidget(key, null) { WithLoad = true })], MainAlignment = Alignment.Center, Gap = 20 }
        : new EmptyWidget();

    /// <summary>
    /// Gains that need the skin to be worn come first, then the lasting ones, one row each. A skin
    /// that gives both kinds of the same boost shows two rows, told apart by IsLasting.
    /// </summary>
    Widget BuildStats()
    {
        // The cast makes the joined sequence one of Widget, so that the array is a Widget[] and
        // not an array of the narrower row type.
        var rows = RewardUses.GainsOf(Skin).Select(static gain => (Widget)new HeroSkinStatsItemWidget(gain.Item, gain.Parameter, IsLasting: false))
            .Concat(RewardUses.LastingGainsOf(Skin).Select(static gain => new HeroSkinStatsItemWidget(gain.Item, gain.Parameter, IsLasting: true))).ToArray();
        if (rows.Length == 0) return new EmptyWidget();
        // Three rows still stand in the plain grid, which takes only the room it needs; a fourth
        // makes the list scroll.
        return rows.Length > MostRows
            ? new ScrollGridWidget { Children = rows, MostPerLine = 1, Gap = new(0, 12) }
            : new GridFlowWidget { Children = rows, MostPerLine = 1, Gap = new(0, 12), MainSize = AxisSize.Least, CrossSize = AxisSize.Least };
    }
}

public sealed record HeroSkinPortraitItemMenuWidget(string SkinKey) : Widget;

public interface IHeroSkinItemMenuState : IViewState
{
    string SkinKey { get; }

    bool IsSelected { get; }

    bool IsUnlocked { get; }
}

public sealed class HeroSkinPortraitItemMenuState(HeroSkinsModel skins) : ViewState<HeroSkinPortraitItemMenuWidget>, IHeroSkinItemMenuState
{
    public override string View => UiConstants.Views.HeroSkins.HeroSkinItemMenu;

    public string SkinKey => Widget.SkinKey;

    /// <summary>
    /// Both conditions must hold, so a locked skin is never shown as selected, whatever its own
    /// flag says.
    /// </summary>
    public bool IsSelected => IsUnlocked && skins.Get(SkinKey).IsSelected;

    public bool IsUnlocked => skins.Get(SkinKey).IsUnlocked;
}

/// <summary>
/// Bound to the interface and not to the state class, so another state can drive the same view if
/// it offers these three properties.
/// </summary>
public sealed class HeroSkinItemMenuView : AutoView<IHeroSkinItemMenuState>;

/// <summary>One thing that a skin gives.</summary>
/// <param name="IsLasting">Also while he wears another one.</param>
public sealed record HeroSkinStatsItemWidget(BoostDetails.Item Item, HeroParameter Parameter, bool IsLasting) : Widget;

public interface IHeroSkinStatsItemState : IViewState
{
    /// <summary>
    /// The bare number of the boost. IsShare has to be read with it to know whether it is a share
    /// or a plain amount.
    /// </summary>
    BigDouble StatValue { get; }

    string ParameterType { get; }

    string BoostType { get; }

    /// <summary>What is added is a share of something.</summary>
    bool IsShare { get; }

    bool IsLasting { get; }
}

public sealed class HeroSkinBoostStatsItemState : ViewState<HeroSkinStatsItemWidget>, IHeroSkinStatsItemState
{
    public override string View => UiConstants.Views.HeroSkins.HeroSkinStatsItem;

    public BigDouble StatValue => Widget.Item.value;

    public string ParameterType => Widget.Parameter.ToString();

    public string BoostType => Widget.Item.type.ToString();

    /// <summary>
    /// Asks with the boost type and the parameter together, so a caller can't tell from the type
    /// alone.
    /// </summary>
    public bool IsShare => RewardUses.IsShare(Widget.Item.type, Widget.Parameter);

    public bool IsLasting => Widget.IsLasting;
}

public sealed class HeroSkinStatsItemView : AutoView<IHeroSkinStatsItemState>;

public sealed record HeroSkinDescriptionWidget(string HeroSkinKey) : Widget;

public interface IHeroSkinDescriptionState : IViewState
{
    string HeroSkinKey { get; }

    /// <summary>It can only be won.</summary>
    bool HasUnlockCondition { get; }

    /// <summary>How much more it gives than the one that he wears. Empty: no more, or something else.</summary>
    string Gain { get; }

    /// <summary>What he gives up with the one that he wears. Empty: nothing.</summary>
    string Loss { get; }
}

public sealed class HeroSkinDescriptionState(HeroSkinsModel skins) : ViewState<HeroSkinDescriptionWidget>, IHeroSkinDescriptionState
{
    public override string View => UiConstants.Views.HeroSkins.HeroSkinDescription;

    public string HeroSkinKey => Widget.HeroSkinKey;

    /// <summary>
    /// True for achievements only. A skin that merely costs more than the player has gives false
    /// here, and gets a disabled price button instead.
    /// </summary>
    public bool HasUnlockCondition => Skin.UnlockConditionType == SkinUnlockConditionType.Achievement;

    /// <summary>
    /// A worn skin would be compared with itself, so it skips the comparison and stays empty. For
    /// another, Gain and Loss come from the same comparison, and both can be filled at once.
    /// </summary>
    public string Gain => Skin.IsSelected ? "" : RewardUses.ChangeBy(Skin, skins, isInWardrobe: true).Gain;

    public string Loss => Skin.IsSelected ? "" : RewardUses.ChangeBy(Skin, skins, isInWardrobe: true).Loss;

    HeroSkinModel Skin => skins.Get(HeroSkinKey);
}

public sealed class HeroSkinDescriptionView : AutoView<IHeroSkinDescriptionState>;

/// <summary>What can be done with a skin now: buy it, put it on, or only know why not.</summary>
public sealed record HeroSkinConditionWidget(string SkinKey) : Widget;

public sealed class HeroSkinConditionState(HeroSkinsModel skins, HeroesModel heroes, World world) : BuildState<HeroSkinConditionWidget>
{
    HeroSkinModel Skin => skins.Get(Widget.SkinKey);

    /// <summary>
    /// The order of the arms matters: a skin on its way gets no button, even if its condition still
    /// says that it can be purchased. Both price conditions show the same cost button, but with
    /// NoEnoughCurrency it can't be pressed. Conditions without an arm of their own end in an equip
    /// button that does nothing and takes the condition's name as its key.
    /// </summary>
    protected override Widget Build(BuildContext context) => Skin.UnlockConditionType switch
    {
        _ when Skin.IsOnItsWay => new EmptyWidget(),
        SkinUnlockConditionType.Achievement => new PopupButtonWidget(Skin.Key) { ViewReference = UiConstants.Views.HeroSkins.HeroSkinsAchievementButton },
        SkinUnlockConditionType.NoEnoughCurrency or SkinUnlockConditionType.CanBePurchased => new CostButtonWidget(Skin.Price, Skin.Key)
        {
            ViewReference = UiConstants.Views.CostButtonBig,
            Interactable = Skin.UnlockConditionType == SkinUnlockConditionType.CanBePurchased,
            IsOnOwnPage = true,
            OnBuy = Purchase,
        },
        SkinUnlockConditionType.CanBeEquipped => EquipButton(nameof(SkinUnlockConditionType.CanBeEquipped), Activate),
        var other => EquipButton(other.ToString(), null),
    };

    /// <summary>
    /// The action alone decides whether the button can be pressed: null gives one that only
    /// informs.
    /// </summary>
    static PopupButtonWidget EquipButton(string key, Action? onClick) => new(key) { ViewReference = UiConstants.Views.HeroSkins.HeroSkinsEquipButton, OnClick = onClick, IsInteractable = onClick is not null };

    /// <summary>If he would lose something with it, he keeps on what he wears, and finds the button that puts it on.</summary>
    void Purchase()
    {
        // Checked again at the tap, because the condition may have changed since the button was
        // built. A second tap while the skin is on its way ends here and buys nothing more.
        if (Skin is not { UnlockConditionType: SkinUnlockConditionType.CanBePurchased, IsOnItsWay: false }) return;
        // Has to be worked out before the command, which can put the skin on and so change what it
        // is compared with. Any loss text at all sends null in place of the hero's Guid, so the
        // skin is bought without a wearer.
        var isWorse = RewardUses.ChangeBy(Skin, skins, isInWardrobe: true).Loss.Length > 0;
        world.Execute(new BuyAndWearHeroSkinCommand(Skin.Key, isWorse ? null : heroes.LocationPlayer.Guid));
        // Read after the command: the costume is shown only if the skin is worn by now. The flow
        // is started without waiting for its end.
        if (Skin.IsSelected) world.InitiateFlowOfTap(new ShowCostumeFlow(Skin.Key)).Forget();
    }

    void Activate()
    {
        // Guards against a condition that has changed since the build, as Purchase does, but
        // starts no ShowCostumeFlow afterwards.
        if (Skin.UnlockConditionType == SkinUnlockConditionType.CanBeEquipped) world.Execute(new HeroSkinActivationCommand(Skin.Key, heroes.LocationPlayer.Guid));
    }
}
