/*
 * Shows over a blocked unit what it would pay and lets the player free it with an advert.
 * Position, amount and entity come from the widget's data, while currency, style and the drop come
 * from the unit's model. A tap goes from the view's event to Unblock, which starts
 * UnitAdUnlockFlow and doesn't wait for it.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Over a unit that is shut up: what it pays, and the advert that frees it.</summary>
public sealed record UnitAdBlockWorldWidget(UnitAdBlockUiDynamicData Data) : Widget;

public interface IUnitAdBlockWorldState : IOverWorldState
{
    /// <summary>In what it is shut up: the name of a <see cref="UnitAdBlockBehaviour"/>.</summary>
    string Style { get; }

    string UnitKey { get; }

    bool CanUnlock { get; }

    WidgetState Cost { get; }

    string PrimaryCurrencyKey { get; }

    BigDouble PrimaryCurrencyAmount { get; }

    void Unblock();
}

public sealed class UnitAdBlockWorldState : ViewState<UnitAdBlockWorldWidget>, IUnitAdBlockWorldState
{
    readonly World world;
    readonly IAdvertising advertising;
    readonly Computed<UnitModel> unitModel;
    readonly ChildHolder costState;

    public UnitAdBlockWorldState(UnitsModel units, World world, IAdvertising advertising)
    {
        (this.world, this.advertising) = (world, advertising);
        unitModel = new Computed<UnitModel>(Lifetime, () => units.Get(Widget.Data.UnitKey));
        // The cost panel is filled with an empty widget. The amount reaches the view through
        // PrimaryCurrencyAmount instead.
        costState = Child(static () => new EmptyWidget());
    }

    public override string View => UiConstants.Views.World.UnitAdBlock;

    public string Style => unitModel.Value.AdBlockBehaviour.ToString();

    public Vector3 WorldPos => Widget.Data.WorldPos;

    public float Scale => 1;

    public string UnitKey => Widget.Data.UnitKey;

    /// <summary>
    /// Asks for the same two things as the flow's Refuse, so the sign and the flow agree on when a
    /// unit can be freed.
    /// </summary>
    public bool CanUnlock => advertising.IsRewardedAvailable && unitModel.Value.HasDrop;

    public WidgetState Cost => costState.State;

    public string PrimaryCurrencyKey => unitModel.Value.PrimaryCurrency.Key;

    public BigDouble PrimaryCurrencyAmount => Widget.Data.Amount;

    /// <summary>
    /// The unit's key alone could fit several of its kind, so the entity goes along and says which
    /// one is to be freed.
    /// </summary>
    public void Unblock() => world.InitiateFlowOfTap(new UnitAdUnlockFlow(Widget.Data.UnitKey, Widget.Data.EntityId)).Forget();
}

public sealed class UnitAdBlockWorldView : OverWorldView<IUnitAdBlockWorldState>
{
    public ViewPanel constPanel = new();

    protected override bool IsInert => false;

    protected override bool IsSign => false;

    protected override SignRank Rank => SignRank.Cage;

    protected override bool SparesFace => true;

    protected override bool IsForSale => true;

    protected override AutoViewEventBinding[] Events => [this.Event("unblock", () => State.Unblock())];

    protected override void Render()
    {
        base.Render();
        // The panel is drawn by hand after the base has rendered, from the child that the state
        // holds.
        constPanel.Render(State.Cost);
    }
}
