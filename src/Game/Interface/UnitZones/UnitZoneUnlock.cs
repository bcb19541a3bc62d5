/*
 * Puts a sign over a zone that can be bought, with its price, what its unit pays and who lives
 * there. The state reads all this from the zone's model, which it finds by the key in the widget's
 * data. While the player can't afford the zone the sign stays small, until a tap calls Ask. Buying
 * goes from the cost button or the view's event to Unlock, which executes a command.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Over a zone that is for sale.</summary>
public sealed record UnitZoneUnlockWorldWidget(UnitZoneUnlockUiDynamicData Data) : Widget;

public interface IUnitZoneUnlockWorldState : IOverWorldState
{
    WidgetState CostButton { get; }

    /// <summary>What each of its units pays, with pictures.</summary>
    string Pay { get; }

    /// <summary>What his crabs have from it, if he has some.</summary>
    string ForCrabs { get; }

    /// <summary>Who lives there.</summary>
    string UnitKey { get; }

    /// <summary>He can't pay it, and hasn't asked what it is.</summary>
    bool IsSmall { get; }

    string CurrencyKey { get; }

    BigDouble Price { get; }

    /// <summary>The player stands at a building, whose sign needs the room.</summary>
    bool IsBesideSign { get; }

    void Unlock();

    /// <summary>Shows the whole sign.</summary>
    void Ask();
}

public sealed class UnitZoneUnlockWorldState : ViewState<UnitZoneUnlockWorldWidget>, IUnitZoneUnlockWorldState
{
    readonly UnitZonesModel zones;
    readonly HeroesModel heroes;
    readonly World world;
    readonly ChildHolder costButton;
    /// <summary>
    /// Set by Ask and not taken back by this state, so a sign that was opened stays whole as long
    /// as the state lives.
    /// </summary>
    readonly Atom<bool> isAsked = new(false);

    public UnitZoneUnlockWorldState(UnitZonesModel zones, HeroesModel heroes, World world)
    {
        (this.zones, this.heroes, this.world) = (zones, heroes, world);
        // Without a price there is no button but an empty widget, so the child exists in either
        // case.
        costButton = Child(() => Model.UnlockPrice is { } price ? new CostButtonWidget(price, Model.Key) { Interactable = Model.CanUnlock, OnBuy = Unlock } : new EmptyWidget());
    }

    public override string View => UiConstants.Views.World.UnitZoneUnlockView;

    public Vector3 WorldPos => Widget.Data.WorldPos;

    public float Scale => 1;

    public WidgetState CostButton => costButton.State;

    /// <summary>
    /// The extra percent is used as a plain factor, and the product is rounded down: 10 times 1.25
    /// is 12.5 and shows as 12. Each currency's key also names its sprite, and the entries are
    /// joined by spaces.
    /// </summary>
    public string Pay => string.Join(' ', Model.Unit.CurrentCost.Select(pay => $"{BigString.ToString(BigDouble.Floor(pay.Value * heroes.LocationPlayer.GetExtraCurrencyPercent(pay.Key)))} <sprite name=\"{pay.Key}\">"));

    public string ForCrabs => HasCrabs ? LocalizationService.Localize($"UNIT_ZONE_FOR_CRABS_{UnitKey}", "") : "";

    public string UnitKey => Model.UnitKey;

    /// <summary>
    /// Large as soon as it can be unlocked, asked or not.
    /// </summary>
    public bool IsSmall => !Model.CanUnlock && !isAsked.Value;

    public string CurrencyKey => Model.UnlockPrice?.Keys.FirstOrDefault() ?? "";

    /// <summary>
    /// Goes with CurrencyKey, which takes the first key of the price. If a price had several
    /// currencies, these two would tell of one, while the cost button gets them all. No price gives
    /// zero.
    /// </summary>
    public BigDouble Price => Model.UnlockPrice?.GetValueOrDefault(CurrencyKey, BigDouble.Zero) ?? BigDouble.Zero;

    public bool IsBesideSign => Context.IsBesideSign();

    bool HasCrabs
    {
        get
        {
            foreach (var hero in heroes.LocationHeroes)
                if (hero.IsBot) return true;
            return false;
        }
    }

    UnitZoneModel Model => zones.Get(Widget.Data.UnitZoneKey);

    public void Ask() => isAsked.Value = true;

    public void Unlock()
    {
        // Checked again at the moment of the tap, because the view's event can arrive while the
        // zone can't be unlocked. Then nothing happens.
        if (Model.CanUnlock) world.Execute(new UnlockUnitZoneCommand(Model.Key));
    }
}

public sealed class UnitZoneUnlockWorldView : OverWorldView<IUnitZoneUnlockWorldState>
{
    public ViewPanel costButton = new();

    protected override bool IsInert => false;

    protected override bool IsSign => false;

    protected override SignRank Rank => SignRank.Ring;

    protected override bool SparesFace => true;

    protected override bool IsForSale => true;

    protected override AutoViewEventBinding[] Events => [this.Event("on_unlock", () => State.Unlock()), this.Event("open_clicked", () => State.Ask())];
}
