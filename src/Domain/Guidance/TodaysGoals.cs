namespace Grellix.Domain;

/// <summary>What is left for whoever has done all that quests ask for, and has nothing to buy: the missions, and then the next reward of a feast.</summary>
public sealed class TodaysGoals(StepFinder finder, DailyMissionTasksModels missions, TimedEventsModel events, TimedEventProgressionsModel tracks)
{
    /// <summary>So many minutes one likes to go after it. Who has begun goes on.</summary>
    const double LongestMission = 60, LongestFeast = 10;

    /// <summary>The mission or reward to which he was led last.</summary>
    string begun = "";

    /// <summary>A mission that is done, whose reward he can take, or the one that he has begun. It stays, whatever he could buy meanwhile.</summary>
    public NextStep? GoOn()
    {
        if (missions.Unclaimed is { } done) return new(StepKind.HandIn, "", done.Key) { Mission = done, Icon = done.Def.taskImageKey };
        return missions.Open.Find(mission => mission.Key == begun) is { } own ? Do(own) : null;
    }

    /// <summary>Of today's missions the one that is done soonest, then of those of earlier days.</summary>
    public NextStep? Find()
    {
        var next = (from mission in missions.Open
                    where missions.IsUnlocked(mission)
                    let step = Do(mission)
                    where step is not null
                    let minutes = finder.MinutesOf(step) + finder.MinutesTo(step)
                    where minutes < LongestMission
                    orderby missions.IsOfToday(mission) descending, minutes
                    select step).FirstOrDefault();
        if (next is null) return FindFeast();
        begun = next.Mission!.Key;
        return next;
    }

    /// <summary>Nothing for what he can't do now. What he could buy for it has come before.</summary>
    NextStep? Do(DailyMissionTasksModel mission) =>
        mission.Def.taskType != TaskType.SPEND && finder.Of(mission) is { IsFirst: false, Kind: not (StepKind.None or StepKind.Wait) } step ? step : null;

    NextStep? FindFeast()
    {
        foreach (var feast in events.Values)
        {
            if (feast is not { Type: TimedEventType.Normal, IsActive: true, IsIntroduced: true } || !tracks.TryGet(feast.Progression, out var track)) continue;
            if (track.Rewards.Find(one => !track.IsEnough(one.progress)) is not { progress: var goal } reward) continue;
            var wanted = new NextStep(StepKind.Earn, "", track.TargetCurrency)
            {
                Task = new(StepTexts.HUNT, track.TargetCurrency, goal.ToDoubleUnsafe()),
                Hint = new(StepTexts.FOR, feast.Key),
                Count = (track.TargetCurrencyAmount.ToDoubleUnsafe(), goal.ToDoubleUnsafe()),
                Icon = track.TargetCurrency,
            };
            if (finder.Price(wanted, new() { [track.TargetCurrency] = goal }, null, 0) is not { IsFirst: false, Kind: StepKind.Earn or StepKind.Sell } step) continue;
            if (begun != reward.key && finder.MinutesOf(step) > LongestFeast) continue;
            begun = reward.key;
            return step with { Hint = wanted.Hint };
        }

        return null;
    }
}
