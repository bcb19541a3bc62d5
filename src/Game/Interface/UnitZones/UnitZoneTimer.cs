/*
 * Shows how long an emptied zone stays empty, in two places: over the zone in the world, and
 * inside the popup in which one pays. Both states inherit the lookup of the zone and the values
 * drawn from it, and differ in where their widget keeps the key. Only the one in the world can
 * skip: its view sends the tap to the state, which starts a flow.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>How long a zone that was emptied stays so.</summary>
public interface IUnitZoneTimerInfoState : IViewState
{
    /// <summary>The name of a <see cref="UnitZoneRarityType"/>.</summary>
    string RarityType { get; }

    string PrimaryCurrency { get; }

    /// <summary>Who comes back.</summary>
    string UnitKey { get; }

    int TimeToEnd { get; }
}

public abstract class UnitZoneTimerStateBase<TWidget> : ViewState<TWidget>, IUnitZoneTimerInfoState where TWidget : Widget
{
    readonly Computed<UnitZoneModel> unitZone;

    /// <summary>
    /// ZoneKey belongs to the derived class, which reads it from its widget. So it is asked for
    /// inside the lambda and not in the constructor's own body.
    /// </summary>
    protected UnitZoneTimerStateBase(UnitZonesModel zones) => unitZone = new Computed<UnitZoneModel>(Lifetime, () => zones.Get(ZoneKey));

    public UnitZoneModel UnitZone => unitZone.Value;

    public string RarityType => UnitZone.RarityType.ToString();

    public string PrimaryCurrency => UnitZone.Unit.PrimaryCurrency.Key;

    public string UnitKey => UnitZone.UnitKey;

    /// <summary>
    /// The cast cuts off the fraction: 59.9 seconds show as 59, and the last part of a second as 0.
    /// </summary>
    public int TimeToEnd => (int)UnitZone.SecondsToGlobalRespawn;

    protected abstract string ZoneKey { get; }
}

/// <summary>Over such a zone: the time, and the price of not waiting.</summary>
public sealed record UnitZoneGlobalTimerWidget(UnitZoneTimerUiDynamicData Data) : Widget;

public interface IUnitZoneTimerState : IUnitZoneTimerInfoState, IOverWorldState
{
    bool CanSkip { get; }

    string SkipCurrency { get; }

    int SkipCurrencyCost { get; }

    void Skip();
}

public sealed class UnitZoneGlobalTimerState(UnitZonesModel zones, GamePropertiesModel properties, World world) : UnitZoneTimerStateBase<UnitZoneGlobalTimerWidget>(zones), IUnitZoneTimerState
{
    public override string View => UiConstants.Views.World.UnitZoneTimerView;

    public Vector3 WorldPos => Widget.Data.WorldPos;

    public float Scale => 1;

    /// <summary>
    /// Both must hold: the zone itself allows the skip, and the property that unlocks skipping is
    /// on.
    /// </summary>
    public bool CanSkip => UnitZone.CanSkipGlobalTimer && properties.Get(GameProperties.Booleans.UnitZoneGlobalTimerSkipUnlocked);

    public string SkipCurrency => UnitZone.GlobalTimerSkipCurrency;

    public int SkipCurrencyCost => UnitZone.GlobalTimerSkipCost;

    protected override string ZoneKey => Widget.Data.UnitZoneKey;

    /// <summary>
    /// Here one tap on the sign is all that has happened, so the flow is told to confirm, unlike
    /// the popup's own button.
    /// </summary>
    public void Skip() => world.InitiateFlowOfTap(new SkipUnitZoneGlobalTimerFlow(UnitZone.Key, WithConfirmation: true)).Forget();
}

public sealed class UnitZoneTimerView : OverWorldView<IUnitZoneTimerState>
{
    protected override bool IsInert => false;

    protected override bool IsSign => false;

    protected override bool IsForSale => true;

    protected override AutoViewVariableBinding[] Variables => [this.Variable("time", () => State.TimeToEnd)];

    protected override AutoViewEventBinding[] Events => [this.Event("skip", () => State.Skip())];
}

/// <summary>The same within the popup in which one pays.</summary>
public sealed record UnitZoneTimerInfoWidget(string UnitZoneKey) : Widget;

public sealed class UnitZoneTimerInfoState(UnitZonesModel zones) : UnitZoneTimerStateBase<UnitZoneTimerInfoWidget>(zones)
{
    public override string View => UiConstants.Views.UnitZones.TimerInfoView;

    protected override string ZoneKey => Widget.UnitZoneKey;
}

/// <summary>
/// Bound to the smaller interface, so it knows the time but has no skip to offer.
/// </summary>
public sealed class UnitZoneTimerInfoView : AutoView<IUnitZoneTimerInfoState>
{
    protected override AutoViewVariableBinding[] Variables => [this.Variable("time", () => State.TimeToEnd)];
}
