namespace Grellix.Game;

/// <summary>While the player is away, reminders may call him back.</summary>
public sealed class AppPauseFlowRunner : IFlowRunner<AppPauseFlow>
{
    public Task Execute(FlowContext context, AppPauseFlow flow)
    {
        if (flow.IsPaused) Later("ScheduleAllActiveNotificationsCommand");
        else Later("SendPushOpenedEventCommand");
        return Task.CompletedTask;
    }
}
