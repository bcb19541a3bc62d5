namespace Grellix.Game;

/// <summary>Takes the view to something and ends when it is there. Flows use <see cref="Showing"/>, which gives it back whatever happens.</summary>
/// <param name="Entity">What is looked at.</param>
/// <param name="Follows">Whether the view goes along with it.</param>
public readonly record struct CameraFocusFlow(Entity Entity, bool Follows = true) : IFlow;

/// <summary>Gives the view back to the player.</summary>
/// <param name="Entity">What was looked at.</param>
/// <param name="WaitReturn">Whether it ends only when the view is back.</param>
public readonly record struct CameraUnfocusFlow(Entity Entity, bool WaitReturn) : IFlow;

public sealed class CameraFocusFlowRunner(GamePropertiesModel properties, CameraFocusSystem focus) : IFlowRunner<CameraFocusFlow>
{
    public async Task Execute(FlowContext context, CameraFocusFlow flow)
    {
        if (properties.Get(GameProperties.Booleans.IgnoreCameras)) return;
        focus.FocusOn(flow.Entity, flow.Follows);
        if (focus.LastFocusBlendWaitDuration > 0) await Showing.WaitForCamera(focus.LastFocusBlendWaitDuration);
    }
}

public sealed class CameraUnfocusFlowRunner(GamePropertiesModel properties, CameraFocusSystem focus) : IFlowRunner<CameraUnfocusFlow>
{
    public async Task Execute(FlowContext context, CameraUnfocusFlow flow)
    {
        focus.Unfocus(flow.Entity);
        if (flow.WaitReturn && !properties.Get(GameProperties.Booleans.IgnoreCameras)) await Showing.WaitForWayBack();
    }
}
