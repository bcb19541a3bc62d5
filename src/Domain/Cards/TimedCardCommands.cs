/*
 * Switches timed cards on and off and keeps their end date in step with the clock. Activation and
 * the regular "seen" command both go through SetTime, which writes the end date and the moment of
 * counting together, since SecondsToDeactivation needs the two to fit.
 */
namespace Grellix.Domain;

/// <summary>Switches a timed card on. One that is on already runs longer.</summary>
public readonly record struct TimedCardActivateCommand(string TimedCardKey) : ICommand;

/// <summary>Writes down how long a card still works.</summary>
public readonly record struct TimedCardSeenCommand(string TimedCardKey) : ICommand;

public readonly record struct TimedCardDeactivateCommand(string TimedCardKey) : ICommand;

/// <summary>Creates the saved timed cards.</summary>
public readonly record struct InitialConfigureTimedCardsCommand : ICommand;

public sealed class TimedCardActivateCommandHandler(TimedCardsModel cards, ITimeService time) : ICommandHandler<TimedCardActivateCommand>
{
    public void Execute(CommandContext context, TimedCardActivateCommand command)
    {
        var card = cards.Get(command.TimedCardKey);
        // Read before IsActive is set, because a card that is off counts as 0 seconds whatever its
        // old end date says. With 40 seconds left and a duration of 60 it runs for 100; a card
        // that was off runs for 60.
        var seconds = card.SecondsToDeactivation + card.DurationSeconds;
        card.Data.IsActive.Value = true;
        SetTime(card, seconds, time.Now);
    }

    internal static void SetTime(TimedCardModel card, float seconds, GameTime now)
    {
        card.Data.DeactivationTime.Value = now.AddSeconds(seconds);
        card.Data.SeenAt.Value = now;
    }
}

public sealed class TimedCardSeenCommandHandler(TimedCardsModel cards, ITimeService time) : ICommandHandler<TimedCardSeenCommand>, INonLoggedCommandHandler
{
    public void Execute(CommandContext context, TimedCardSeenCommand command)
    {
        var card = cards.Get(command.TimedCardKey);
        // While the clock runs forward the end date stays about where it was. Seen at 12:00 with
        // the end at 12:05, a clock put back to 11:00 still leaves 5 minutes, so the end moves to
        // 11:05.
        TimedCardActivateCommandHandler.SetTime(card, card.SecondsToDeactivation, time.Now);
    }
}

public sealed class TimedCardDeactivateCommandHandler(TimedCardsModel cards) : ICommandHandler<TimedCardDeactivateCommand>
{
    public void Execute(CommandContext context, TimedCardDeactivateCommand command) => cards.Get(command.TimedCardKey).Data.IsActive.Value = false;
}

public sealed class InitialConfigureTimedCardsCommandHandler(LookupCollection<TimedCardDef> defs, GameData gameData)
    : CreateRecordsHandler<InitialConfigureTimedCardsCommand, TimedCardDef, TimedCardData>(defs, gameData.TimedCards);
