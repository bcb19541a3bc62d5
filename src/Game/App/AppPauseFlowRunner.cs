namespace Grellix.Game;

/// <summary>While the player is away, reminders may call him back.</summary>
public sealed class AppPauseFlowRunner(CalmSystem calm) : IFlowRunner<AppPauseFlow>
{
    public Task Execute(FlowContext context, AppPauseFlow flow)
    {
        if (flow.IsPaused) context.Execute(new ScheduleAllActiveNotificationsCommand());
        else
        {
            context.Execute(new SendPushOpenedEventCommand());
            calm.AwaitSteps();
        }

        return Task.CompletedTask;
    }
}
