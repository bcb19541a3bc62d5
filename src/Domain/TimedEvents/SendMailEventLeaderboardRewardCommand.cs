namespace Grellix.Domain;

/// <summary>The prize for the player's place comes by letter, once.</summary>
public readonly record struct SendMailEventLeaderboardRewardCommand(string EventKey) : ICommand;

public sealed class CollectEventLeaderboardRewardCommandHandler(TimedEventsModel events, TimedEventLeaderboardsModel leaderboards, CurrenciesModel currencies)
    : ICommandHandler<SendMailEventLeaderboardRewardCommand>
{
    public void Execute(CommandContext context, SendMailEventLeaderboardRewardCommand command)
    {
        var timedEvent = events.Get(command.EventKey);
        if (timedEvent.Leaderboard is not { } key)
        {
            Log.Error($"Event {timedEvent.Key} doesnt have leaderboard");
            return;
        }

        var leaderboard = leaderboards.Get(key);
        if (!leaderboard.RewardCanBeCollected)
        {
            Log.Error($"Leaderboard {key} reward was collected");
            return;
        }

        _ = leaderboard.PlayerPosition.rewardDrops.ConvertAll(def => context.Execute(new BuildDropCommand(def), default(Drop)));
        currencies.Get(leaderboard.RatingCurrency).Data.Amount.Value = BigDouble.Zero;
        leaderboard.Data.IsActive.Value = false;
        Later("MailBoxAddMessageCommand"); // with the prize, and the place, for 90 days
    }
}
