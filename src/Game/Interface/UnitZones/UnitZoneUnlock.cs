using System.Numerics;

namespace Grellix.Game;

/// <summary>Over a zone that is for sale.</summary>
public sealed record UnitZoneUnlockWorldWidget(UnitZoneUnlockUiDynamicData Data) : Widget;

public interface IUnitZoneUnlockWorldState : IOverWorldState
{
    WidgetState CostButton { get; }

    /// <summary>What each of its units pays, with pictures.</summary>
    string Pay { get; }

    /// <summary>Who lives there.</summary>
    string UnitKey { get; }

    /// <summary>The player stands at a building, whose sign needs the room.</summary>
    bool IsBesideSign { get; }

    void Unlock();
}

public sealed class UnitZoneUnlockWorldState : ViewState<UnitZoneUnlockWorldWidget>, IUnitZoneUnlockWorldState
{
    readonly UnitZonesModel zones;
    readonly World world;
    readonly ChildHolder costButton;

    public UnitZoneUnlockWorldState(UnitZonesModel zones, World world)
    {
        (this.zones, this.world) = (zones, world);
        costButton = Child(() => Model.UnlockPrice is { } price ? new CostButtonWidget(price, Model.Key) { Interactable = Model.CanUnlock, OnBuy = Unlock } : new EmptyWidget());
    }

    public override string View => UiConstants.Views.World.UnitZoneUnlockView;

    public Vector3 WorldPos => Widget.Data.WorldPos;

    public float Scale => 1;

    public WidgetState CostButton => costButton.State;

    public string Pay => string.Join(' ', Model.Unit.CurrentCost.Select(static pay => $"{BigString.ToString(BigDouble.Floor(pay.Value))} <sprite name=\"{pay.Key}\">"));

    public string UnitKey => Model.UnitKey;

    public bool IsBesideSign => Context.IsBesideSign();

    UnitZoneModel Model => zones.Get(Widget.Data.UnitZoneKey);

    public void Unlock()
    {
        if (Model.CanUnlock) world.Execute(new UnlockUnitZoneCommand(Model.Key));
    }
}

public sealed class UnitZoneUnlockWorldView : OverWorldView<IUnitZoneUnlockWorldState>
{
    public ViewPanel costButton = new();

    protected override bool IsInert => false;

    protected override bool IsSign => false;

    protected override bool SparesFace => true;

    protected override bool IsForSale => true;

    protected override AutoViewEventBinding[] Events => [this.Event("on_unlock", () => State.Unlock())];
}
