using System.Numerics;

namespace Grellix.Domain;

/// <summary>What is left for whoever has done all that quests ask for, and has nothing to buy: the missions, then the next reward of a feast, and the next rank.</summary>
public sealed class TodaysGoals(
    IWays ways, StepFinder finder, DailyMissionTasksModels missions, TimedEventsModel events, TimedEventProgressionsModel tracks, MultiprogressEventSpawnsModel spawns,
    MultiprogressEventProgressesModel stages, AscendsModel ranks, CurrenciesModel currencies, HeroesModel heroes, ConstructionsModel constructions, UnitsModel units)
{
    /// <summary>So many minutes one likes to go after it. Who has begun goes on.</summary>
    const double LongestMission = 60, LongestFeast = 10, LongestRank = 10;

    const double SecondsPerMinute = 60;

    /// <summary>Whoever has caught so many for a feast has come for them. In passing it is one or two.</summary>
    const int CaughtOnPurpose = 3;

    /// <summary>So near to where he has caught the last one he is still among them, and so far away he has gone elsewhere. Home lies between.</summary>
    const float InRing = 40, AwayFromFeast = 110;

    /// <summary>Between two rings that are about as far the line would change with each step.</summary>
    const float ShareOfLast = 0.5f;

    /// <summary>Whoever is back sooner was only about something else.</summary>
    const double SecondsToLeave = 30;

    /// <summary>Whoever has brought nothing more for so long has turned to something else.</summary>
    const double SecondsToTurn = 180;

    /// <summary>The first rewards come within seconds. Nobody has come for them alone.</summary>
    const double SecondsOfWish = 120;

    /// <summary>Passing by takes less, and between two swarms there is such a pause.</summary>
    const double SecondsOnPurpose = 8, SecondsBetweenSwarms = 12;

    /// <summary>The mission, reward or task of a rank to which he was led last.</summary>
    string begun = "";

    /// <summary>The task of a rank with which he goes on when there is nothing else to do.</summary>
    string rank = "";

    /// <summary>The feast for which he gathers just now.</summary>
    string gathering = "";

    /// <summary>What he has gathered for it, since when without a pause or going on, and where he began, and when and where that was last more.</summary>
    (BigDouble Amount, double Since, Vector3 From, double At, Vector3 Place) gathered = (BigDouble.Zero, 0, default, double.NegativeInfinity, default);

    /// <summary>When he was last in its neighbourhood.</summary>
    double nearAt = double.NegativeInfinity;

    /// <summary>This one is his own wish: he has asked where it is.</summary>
    string wanted = "";

    /// <summary>When that was.</summary>
    double wantedAt = double.NegativeInfinity;

    /// <summary>The reward for which he gathers, and since when. Whoever is far from it still has other goals.</summary>
    (string Key, double Since) prize = ("", 0);

    /// <summary>The ring to which he was led last for what falls there.</summary>
    UnitZoneModel? fallen;

    /// <summary>He has caught all that had fallen. The first ones fall again soon after the last catch, so he isn't called back until no more will fall.</summary>
    bool hasCaughtAll;

    /// <summary>A mission that is done, whose reward he can take, or the one that he has begun. It stays, whatever he could buy meanwhile.</summary>
    public NextStep? GoOn()
    {
        if (missions.Unclaimed is { } done && missions.IsWorthIt(done)) return new(StepKind.HandIn, "", done.Key) { Mission = done, Icon = done.Def.taskImageKey };
        return missions.Open.Find(mission => mission.Key == begun && missions.IsWorthIt(mission)) is { } own ? Do(own)
            : ranks.Open.Find(task => task.Key == begun) is { } task ? Do(task) : null;
    }

    /// <summary>Of today's missions the one that is done soonest, then of those of earlier days.</summary>
    public NextStep? Find()
    {
        var next = (from mission in missions.Open
                    where missions.IsUnlocked(mission) && missions.IsWorthIt(mission)
                    let step = Do(mission)
                    where step is not null
                    let minutes = finder.MinutesOf(step) + finder.MinutesTo(step)
                    where minutes < LongestMission
                    orderby missions.IsOfToday(mission) descending, minutes
                    select step).FirstOrDefault();
        if (next is null) return FindFeast() ?? FindStage() ?? FindRank();
        begun = next.Mission!.Key;
        return next;
    }

    /// <summary>Nothing for what he can't do now. What he could buy for it has come before.</summary>
    NextStep? Do(DailyMissionTasksModel mission) =>
        mission.Def.taskType != TaskType.SPEND && finder.Of(mission) is { IsFirst: false, Kind: not (StepKind.None or StepKind.Wait) } step ? step : null;

    /// <summary>Of the tasks that bring the next rank the one that is done soonest. From one that takes long he is called away for whatever he can buy meanwhile.</summary>
    NextStep? FindRank()
    {
        if (!ranks.AscendUnlocked) return null;
        var next = (from task in ranks.Open
                    let step = Do(task)
                    where step is not null
                    let minutes = finder.MinutesOf(step) + finder.MinutesTo(step)
                    orderby task.Key == rank descending, minutes
                    select (task.Key, Step: step, IsShort: minutes < LongestRank)).FirstOrDefault();
        if (next.Step is null) return null;
        rank = next.Key;
        if (next.IsShort) begun = rank;
        return next.Step;
    }

    /// <summary>Only for what he catches: the rest comes with what he buys and builds.</summary>
    NextStep? Do(AscendModel task) => finder.Of(task) is { IsFirst: false, Kind: StepKind.Hunt or StepKind.Earn } step ? step with
    {
        Task = new(task.Def.TaskTitle ?? ""),
        Icon = task.Def.TaskIconKey,
        Count = (task.Progress.ToDoubleUnsafe(), task.Def.TaskTarget),
        Missing = task.Def.TaskTarget - task.Progress.ToDoubleUnsafe(),
        Target = task.Def.TaskTarget,
    } : null;

    /// <summary>
    /// Whoever gathers for a feast isn't called away from it, by no reward and no load that is brought home, until he has left its neighbourhood for long or gathers no more.
    /// But if he hasn't asked for it, one reward holds him for some minutes only: who just follows the line would never come to anything else.
    /// </summary>
    /// <param name="hasGoal">He has something to do. That stays, however much he gathers on his way, unless he has asked for the feast.</param>
    /// <param name="chosenAt">When he has last chosen a goal himself. It goes before a feast for which he had asked before.</param>
    public NextStep? StayAtFeast(bool hasGoal, double chosenAt)
    {
        foreach (var feast in events.Values)
        {
            if (FindReward(feast) is not var (track, reward) || FindStep(feast, track, reward) is not { Place: { } place } step) continue;
            var carried = heroes.CarriedHome(track.TargetCurrency);
            if (currencies.Get(track.TargetCurrency).Amount + carried is var amount && amount != gathered.Amount)
            {
                var (since, from) = Clock.Time > gathered.At + SecondsBetweenSwarms || Vector3.Distance(gathered.From, ways.Here) >= InRing ? (Clock.Time, ways.Here) : (gathered.Since, gathered.From);
                gathered = (amount, since, from, Clock.Time, ways.Here);
            }

            if (ways.Asked is { Unit.Length: > 0 } asked)
                (wanted, wantedAt) = (asked.Unit == place.Unit || units.TryGet(asked.Unit, out var prey) && prey.PrimaryCurrency.Key == track.TargetCurrency ? feast.Key : "", Clock.Time);
            if (chosenAt > wantedAt) wanted = "";
            if (hasGoal && wanted != feast.Key) continue;
            if (Clock.Time > gathered.At + SecondsToTurn)
            {
                if (prize.Key == reward.key) prize = ("", 0); // when he comes again, it holds him again
                continue;
            }

            if (gathering == feast.Key)
            {
                if (Vector3.Distance(gathered.Place, ways.Here) < AwayFromFeast) nearAt = Clock.Time;
                if (Clock.Time > nearAt + SecondsToLeave) continue;
            }
            else if (carried < CaughtOnPurpose || (wanted != feast.Key && gathered.At < gathered.Since + SecondsOnPurpose) || Vector3.Distance(gathered.Place, ways.Here) >= InRing)
            {
                continue;
            }
            else
            {
                (gathering, nearAt) = (feast.Key, Clock.Time);
            }

            if (prize.Key != reward.key)
            {
                var hasWish = wanted == feast.Key && prize.Key.Length > 0 && Clock.Time > wantedAt + SecondsOfWish; // he has got what he came for, and goes back to his goal
                prize = (reward.key, hasWish ? double.NegativeInfinity : Clock.Time);
                if (hasWish) wanted = "";
            }

            if (wanted == feast.Key || Clock.Time < prize.Since + LongestFeast * SecondsPerMinute) return step;
        }

        if (gathering.Length > 0) wanted = "";
        gathering = "";
        return null;
    }

    NextStep? FindFeast()
    {
        foreach (var feast in events.Values)
        {
            if (!feast.IsIntroduced || FindReward(feast) is not var (track, reward) || FindStep(feast, track, reward) is not { } step) continue;
            if (begun != reward.key && finder.MinutesOf(step) > LongestFeast) continue;
            begun = reward.key;
            return step;
        }

        return null;
    }

    /// <summary>The next one of a feast that runs.</summary>
    (TimedEventProgressionModel Track, TimedEventRewardDef Reward)? FindReward(TimedEventModel feast) =>
        feast is { Type: TimedEventType.Normal, IsActive: true } && tracks.TryGet(feast.Progression, out var track)
        && track.Rewards.Find(one => !track.IsEnough(one.progress)) is { } reward ? (track, reward) : null;

    NextStep? FindStep(TimedEventModel feast, TimedEventProgressionModel track, TimedEventRewardDef reward)
    {
        var wanted = Gather(feast, track.TargetCurrency, reward.progress.ToDoubleUnsafe());
        return finder.Price(wanted, new() { [track.TargetCurrency] = reward.progress }, null, 0) is { IsFirst: false, Kind: StepKind.Earn or StepKind.Sell } step
            ? step with { Hint = step.Kind == StepKind.Sell ? new(StepTexts.HOME) : step.Hint.Key == StepTexts.CARRIER ? step.Hint : wanted.Hint } : null;
    }

    /// <summary>Of a feast whose currency falls into rings. There is only so much of it at once: he sets out when that is enough or no more will fall, and goes on until all is caught and at home. Else the line would change with each one that falls, or that he catches in passing.</summary>
    NextStep? FindStage()
    {
        if (events.ActiveMultiprogress is not { IsIntroduced: true, Expired: false } feast || !spawns.TryGet(feast.MultiprogressSpawn, out var spawn)) return null;
        if (stages.GetProgressBySegment(feast.MultiprogressSegment).Find(static one => !one.IsAchieved) is not { CurrencyNeeded: var goal }) return null;
        var (step, stage) = (Gather(feast, spawn.Currency, goal), $"{spawn.Key} {goal}"); // for the next one there may be too little left
        var missing = goal - step.Count.Current - heroes.CarriedHome(spawn.Currency).ToDoubleUnsafe();
        if (missing <= 0)
        {
            var home = ways.Home.Length > 0 ? StepFinder.PlaceOf(constructions.Get(ways.Home)) : default(StepPlace?); // on his way to another place he has none for a moment
            return begun == stage ? step with { Kind = StepKind.Sell, Hint = new(StepTexts.HOME), Place = home } : null;
        }

        if (spawn.SlotsInWorld == 0 && begun == stage) (begun, hasCaughtAll) = ("", true);
        if (begun != stage && (missing / spawn.MaximumConcurrentCurrency * spawn.RespawnTime > LongestFeast * SecondsPerMinute
            || ((hasCaughtAll || spawn.SlotsInWorld < Math.Max(missing, spawn.MaximumConcurrentCurrency / 2)) && spawn.CountRoom() > 0))) return null;
        var ring = spawn.SlotsInWorld == 0 ? null : spawn.SpawnPoints.Where(static point => point.assignedSlots > 0).Select(static point => point.unitZone).OfType<UnitZoneModel>()
            .Where(ring => ways.To(ring).IsOpen).MinBy(ring => Vector3.Distance(ring.Pos, ways.Here) * (ring == fallen ? ShareOfLast : 1));
        if (ring is null) return null;
        (begun, hasCaughtAll, fallen) = (stage, false, ring);
        return step with { Missing = missing, Place = StepFinder.PlaceOf(ring) };
    }

    NextStep Gather(TimedEventModel feast, string currency, double goal) => new(StepKind.Earn, "", currency)
    {
        Task = new(StepTexts.HUNT, currency, goal),
        Hint = new(StepTexts.FOR, feast.Key),
        Count = (currencies.Get(currency).Amount.ToDoubleUnsafe(), goal),
        Currency = currency,
        Target = goal,
        Icon = currency,
    };
}
