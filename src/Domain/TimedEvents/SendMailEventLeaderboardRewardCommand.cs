/*
 * Pays an event's leaderboard prize by mail. The handler finds the event and its leaderboard, and
 * logs an error and changes nothing if there is none or its reward can't be collected. Otherwise
 * it builds the prize, resets the rating and sends the letter.
 */
namespace Grellix.Domain;

/// <summary>The prize for the player's place comes by letter, once.</summary>
public readonly record struct SendMailEventLeaderboardRewardCommand(string EventKey) : ICommand;

public sealed class CollectEventLeaderboardRewardCommandHandler(TimedEventsModel events, TimedEventLeaderboardsModel leaderboards, CurrenciesModel currencies, ITimeService time)
    : ICommandHandler<SendMailEventLeaderboardRewardCommand>
{
    static readonly TimeSpan kept = TimeSpan.FromDays(90);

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

        // Place and prize are taken before the rating currency is zeroed below, so the letter
        // tells the standing from before the reset. ConvertAll builds the drops at once, not when
        // the letter is opened.
        var place = leaderboard.PlayerRatingPosition;
        var prize = leaderboard.PlayerPosition.rewardDrops.ConvertAll(def => context.Execute(new BuildDropCommand(def), default(Drop)));
        currencies.Get(leaderboard.RatingCurrency).Data.Amount.Value = BigDouble.Zero;
        leaderboard.Data.IsActive.Value = false;
        // The Guid gives each letter its own id, so later runs of the same event don't repeat one.
        context.Execute(new MailBoxAddMessageCommand(
            $"Timed_event_leaderboard_reward_{timedEvent.Key}_{Guid.NewGuid()}", MailKeys.EventLeaderboardReward, "MAIL_LEADERBOARD_REWARD_TITLE", "MAIL_LEADERBOARD_REWARD_TEXT",
            time.Now, time.Now.Add(kept), prize, [place.ToString(BigDouble.Culture)]));
    }
}
