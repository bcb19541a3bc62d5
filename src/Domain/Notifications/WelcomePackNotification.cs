/*
 * Plans the reminder for the next claim of a pack, from the saved day and the seconds that the
 * offer says are left.
 */
namespace Grellix.Domain;

/// <summary>Reminds of the next day of a pack.</summary>
public readonly record struct ScheduleWelcomePackNotificationCommand(ContextualOfferModel OfferModel) : ICommand;

public sealed class ScheduleWelcomePackNotificationCommandHandler(IGameNotifications notifications) : ICommandHandler<ScheduleWelcomePackNotificationCommand>
{
    public void Execute(CommandContext context, ScheduleWelcomePackNotificationCommand command)
    {
        var offer = command.OfferModel;
        // Day 2 gives the key Welcome_Pack_Collect_Day_2; a saved index other than 1 or 2 plans
        // nothing.
        if (offer.DayBasedCurrentSavedDayIndex is not (1 or 2)) return;
        var key = $"Welcome_Pack_Collect_Day_{offer.DayBasedCurrentSavedDayIndex}";
        notifications.ScheduleNotification(key, Clock.UtcNow.ToLocalTime().AddSeconds(offer.DayBasedSecondsUntilNextAvailableClaim), null, $"{key}_{offer.Key}");
    }
}
