/*
 * Shows the intro's start button at a point in the world and hands its click to the intro system.
 * The container state supplies the position and holds the button as its child. The button's view
 * binds "start_clicked" to its state, which passes the tap on through NotifyStartTapped.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Holds the button over the jar.</summary>
public sealed record IntroCinematicWorldWidgetContainer(IntroCinematicUiDynamicData Data) : Widget;

public sealed class IntroCinematicWorldWidgetContainerState : ViewState<IntroCinematicWorldWidgetContainer>, IConstructionWorldViewContainerState
{
    readonly ChildHolder content;

    /// <summary>
    /// The child needs nothing from the widget's data, so it can be set up here in the constructor;
    /// the position is read from Widget only when asked for.
    /// </summary>
    public IntroCinematicWorldWidgetContainerState() => content = Child(static () => new IntroCinematicStartButtonWidget());

    public override string View => UiConstants.Views.World.ConstructionWorldViewContainer;

    public Vector3 WorldPos => Widget.Data.WorldPos;

    public float Scale => 1;

    public float OffsetY => 0;

    public WidgetState Content => content.State;
}

/// <summary>Wakes the creature.</summary>
public sealed record IntroCinematicStartButtonWidget : Widget;

public interface IIntroCinematicStartWorldState : IViewState
{
    void Start();
}

public sealed class IntroCinematicStartButtonState(IntroCinematicSystem intro) : ViewState<IntroCinematicStartButtonWidget>, IIntroCinematicStartWorldState
{
    public override string View => UiConstants.Views.World.IntroCinematicStartWorldView;

    public void Start() => intro.NotifyStartTapped();
}

public sealed class IntroCinematicStartWorldView : AutoView<IIntroCinematicStartWorldState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("start_clicked", () => State.Start())];
}
