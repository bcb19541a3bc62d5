namespace Grellix.Framework;

/// <summary>Counts a start of the game.</summary>
public readonly record struct UpdateUserStatsCommand(int GameVersion) : ICommand;

public sealed class UpdateUserStatsCommandHandler(UdUserStatsRepo userStatsData, ITimeService timeService) : ICommandHandler<UpdateUserStatsCommand>
{
    public void Execute(CommandContext context, UpdateUserStatsCommand command)
    {
        userStatsData.SessionsCount.Value += 1;
        userStatsData.GameVersion.Value = command.GameVersion;

        var now = timeService.Now;
        if (!(userStatsData.LastUpdate.Value.Date < now.Date)) return;
        userStatsData.DaysCount.Value += 1;
        userStatsData.LastUpdate.Value = now;
    }
}
