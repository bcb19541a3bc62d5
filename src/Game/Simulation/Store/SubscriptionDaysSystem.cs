namespace Grellix.Game;

/// <summary>Asks the store at each start and each midnight which plans run, and lets the present of the day come.</summary>
public sealed class SubscriptionDaysSystem(World world, SubscriptionsModel plans, ITimeService time) : GameSystem
{
    int? day;

    public override void Update(float dt)
    {
        var today = time.TotalDays(time.Now);
        if (today == day || plans.Values.Count == 0) return;

        day = today;
        world.Execute(new SyncSubscriptionsCommand());
        world.RequestAppUpdateFlow();
    }

    public override void Dispose() => day = null;
}
