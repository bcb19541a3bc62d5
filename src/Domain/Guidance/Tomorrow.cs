namespace Grellix.Domain;

/// <summary>What the player can look forward to when he has done all for today: a new sky, a feast, or the next letter.</summary>
public sealed class Tomorrow
{
    readonly Computed<StepWords> words;

    public Tomorrow(Lifetime lifetime, TimedEventsModel events, EventsCalendar calendar, PenFriendStory friend, MailsModel mails, ITimeService time)
    {
        words = new(lifetime, () =>
        {
            var (sky, begin) = calendar.ForeseeSkies(events).FirstOrDefault();
            var days = sky is null ? int.MaxValue : DaysUntil(begin);
            if (days <= 0) return new(StepTexts.SOON, sky!.Key);
            if (days == 1) return new(StepTexts.TOMORROW, sky!.Key);
            if (events.NextFeast is { } feast && DaysUntil(feast.StartDate) == 1) return new(StepTexts.TOMORROW, feast.Key);
            if (mails.IsOpen && friend is { Number: > 1, Next: { } letter }) return new(StepTexts.LETTER, letter.Title);
            return sky is null ? new(StepTexts.NEXT_SKY) : new(StepTexts.IN_DAYS, sky.Key, days);
        });

        int DaysUntil(GameTime begin) => time.TotalDays(begin) - time.TotalDays(time.Now);
    }

    public StepWords Words => words.Value;
}
