namespace Grellix.Framework;

/// <summary>Counts the seconds played. A long frame counts as one second; the rest follows in the next frames.</summary>
public sealed class PlayTimeSystem(World world, UdPlaytimeRepo playtimeData, IAnalytics analytics) : GameSystem
{
    public override void Update(float dt)
    {
        playtimeData.Elapsed.Value += dt;
        if (playtimeData.Elapsed.Value < 1) return;

        playtimeData.Elapsed.Value--;
        playtimeData.Seconds.Value++;
        if (playtimeData.Seconds.Value % 60 != 0) return;

        world.Execute(new AddPlayTimeMinutesCommand(1));
        analytics.Send(new PlayTimeAnalyticsEvent(playtimeData.Minutes.Value));
    }
}

public readonly record struct AddPlayTimeMinutesCommand(int PlayTime) : ICommand;

public sealed class AddPlayTimeMinutesCommandHandler(UdPlaytimeRepo playtimeData, ITimeService time) : ICommandHandler<AddPlayTimeMinutesCommand>
{
    public void Execute(CommandContext context, AddPlayTimeMinutesCommand command)
    {
        playtimeData.Minutes.Value += command.PlayTime;
        playtimeData.LastPlayed.Value = time.Now;
    }
}

public sealed class PlayTimeAnalyticsEvent(int playTimeMinutes) : IAnalyticsEvent
{
    public int PlayTimeMinutes { get; } = playTimeMinutes;

    public string Name => "playTime";

    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("playTime", PlayTimeMinutes);
}

public sealed class PlaytimeModule : IScriptableModule
{
    public string Name => "Playtime";

    public void Setup(ScriptableModule.ModuleSetup module)
    {
    }

    public async Task Install(ScriptableModule.Resolver resolver)
    {
        var world = await resolver.Get<World>();
        (await resolver.Get<IWorldRegistration>()).RegisterInstaller(group => group.Add(world.System<PlayTimeSystem>()));
    }
}
