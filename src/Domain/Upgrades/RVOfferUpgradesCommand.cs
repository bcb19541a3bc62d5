namespace Grellix.Domain;

/// <summary>Counts the rewarded videos that paid for levels of upgrades.</summary>
/// <param name="ByPass">Counts none, but begins anew if the last one is a day old.</param>
public readonly record struct RVOfferUpgradesCommand(bool ByPass) : ICommand;

public sealed class RVOfferUpgradesCommandHandler(UpgradesModel upgrades, GameData gameData, ITimeService time) : ICommandHandler<RVOfferUpgradesCommand>
{
    public void Execute(CommandContext context, RVOfferUpgradesCommand command)
    {
        var watched = gameData.RVUpgradesWatchedCounter;
        if (!command.ByPass && watched.Value <= upgrades.RVCap)
        {
            Log.Information($"[{nameof(RVOfferUpgradesCommand)}.{nameof(Execute)}] [RVUpgradesWatchedCounter ({watched.Value}) <= RVCaps ({upgrades.RVCap})]");
            watched.Value += 1;
            gameData.RVUpgradesLastUpdateTime.Value = time.Now;
        }
        else if (command.ByPass && upgrades.AreWatchedVideosOver)
        {
            watched.Value = 0;
            Log.Information("gameData.RVUpgradesWatchedCounter.Value reset to 0 after 24 hours");
        }
        else
        {
            Log.Information("Still within cooldown");
        }
    }
}
