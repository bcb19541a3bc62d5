namespace Grellix.Domain;

/// <summary>What the player can look forward to when he has done all for today: a new sky, a feast, or the next letter.</summary>
public sealed class Tomorrow
{
    /// <summary>By then each sky has come again.</summary>
    const int Foreseen = 12;

    readonly Computed<StepWords> words;
    readonly Computed<List<(TimedEventModel Sky, int Days)>> skies;

    public Tomorrow(Lifetime lifetime, TimedEventsModel events, EventsCalendar calendar, PenFriendStory friend, MailsModel mails, ITimeService time)
    {
        var today = new Computed<int>(lifetime, () => time.TotalDays(time.Now));
        skies = new(lifetime, () => [.. calendar.ForeseeSkies(events).Take(Foreseen).DistinctBy(static one => one.Sky).Select(one => (one.Sky, DaysUntil(one.Begin)))]);
        words = new(lifetime, () =>
        {
            var (sky, days) = skies.Value.FirstOrDefault();
            if (sky is not null && days <= 1) return Say(sky, days);
            if (events.NextFeast is { } feast && DaysUntil(feast.StartDate) == 1) return new(StepTexts.TOMORROW, feast.Key);
            if (mails.IsOpen && friend is { Number: > 1, Next: { } letter }) return new(StepTexts.LETTER, letter.Title);
            return Sky;
        });

        int DaysUntil(GameTime begin) => time.TotalDays(begin) - today.Value;
    }

    public StepWords Words => words.Value;

    /// <summary>The sky that opens next.</summary>
    public StepWords Sky => skies.Value is [var (sky, days), ..] ? Say(sky, days) : new(StepTexts.NEXT_SKY);

    /// <summary>When that sky opens next. Only the first one has a day: a rocket that flies farther meanwhile would move all others.</summary>
    public StepWords SkyOf(string key) => skies.Value.FindIndex(one => one.Sky.Key == key) switch
    {
        < 0 => new(StepTexts.NEXT_SKY),
        0 => Say(skies.Value[0].Sky, skies.Value[0].Days),
        var place => new(StepTexts.AFTER_SKY, skies.Value[place - 1].Sky.Key),
    };

    /// <summary>Nothing, if nobody can foresee it.</summary>
    public int? DaysTo(string sky) => skies.Value.Find(one => one.Sky.Key == sky) is { Sky: not null, Days: var days } ? days : null;

    /// <summary>One that is open now comes again.</summary>
    static StepWords Say(TimedEventModel sky, int days) => days switch
    {
        <= 0 => new(sky.IsActive ? StepTexts.SOON_AGAIN : StepTexts.SOON, sky.Key),
        1 => new(sky.IsActive ? StepTexts.TOMORROW_AGAIN : StepTexts.TOMORROW, sky.Key),
        _ => new(sky.IsActive ? StepTexts.IN_DAYS_AGAIN : StepTexts.IN_DAYS, sky.Key, days),
    };
}
