namespace Grellix.Domain;

/// <summary>
/// Decides what the player is told to do next. The line at the top, the pin, the arrows and the quest list all say this, so they never lead to two places.
/// For which quest that is, <see cref="GoalChoice"/> decides.
/// </summary>
public sealed partial class GuidanceModel(
    Lifetime lifetime, IWays ways, StepFinder finder, QuestSteps steps, GoalChoice choice, AimParts parts, FollowedQuest followed, Surroundings surroundings, PreyFinder preyFinder,
    Investments investments, TodaysGoals today, Flights flights, Warmth warmth, QuestsModel quests, QuestGoalsModel goals, ConstructionsModel constructions, UnitZonesModel rings,
    UpgradesModel upgrades, HeroesModel heroes, LocationsModel locations, UnitsModel units, LoadModel load, CurrenciesModel currencies)
{
    /// <summary>For a small errand nobody is called from farther away, unless he has nothing else to do.</summary>
    const float NearErrand = 40;

    Computed<NextStep?>? next, own, goal, afterReward;
    Computed<string>? needed;

    /// <summary>What was to be done last for the followed quest, and what came before that. He goes on with it as long as he is there.</summary>
    (string? Quest, string Location, NextStep? First) going;

    /// <summary>To a flight or a Comet he was sent there, and isn't called back on his way. Who comes to a newer land than he was in has other things to do.</summary>
    (StepPlace Place, string From)? toSky;

    /// <summary>The reward that the line offers stays there until he takes it, or chooses another goal.</summary>
    string offered = "";

    /// <summary>These were done before he came back to the game.</summary>
    List<QuestModel>? old;

    /// <summary>What the line said when a fight began.</summary>
    NextStep? beforeFight;

    /// <summary>What comes now. None: the player wants to hear nothing, or all is done.</summary>
    public NextStep? Next => (next ??= new(lifetime, () => FindInterruption() ?? Own)).Value;

    /// <summary>The same, whatever comes before it for a moment: a full load, a ring that a compass shows.</summary>
    public NextStep? Own => followed.IsLetGo ? null : (own ??= new(lifetime, FindOwnStep)).Value;

    /// <summary>The same, whatever reward waits for a tap.</summary>
    NextStep? Goal => (goal ??= new(lifetime, FindGoal)).Value;

    /// <summary>What he does once he has the reward that waits for a tap. None: no reward waits, or nobody knows yet.</summary>
    public NextStep? AfterReward => (afterReward ??= new(lifetime, () => Next is { IsClaim: true } ? FindAfterReward() : null)).Value;

    /// <summary>The currency that it asks for. Empty: none.</summary>
    public string Needed => (needed ??= new(lifetime, () => Own is not { } step ? "" : step.Currency.Length > 0 ? step.Currency : step.Prices?.Keys.FirstOrDefault() ?? "")).Value;

    /// <summary>What can be done for a quest now, whether it is open or not. Of the one that the player follows it is what the line at the top says, also while he gets stronger for it.</summary>
    public NextStep StepOf(string quest) => steps.Of(quest) is var step && Own is { } own && own.Quest == step.Quest ? Next is { Task.Key: StepTexts.STRONGER } stronger ? stronger : own : steps.Count(step);

    /// <summary>Where a daily mission is done.</summary>
    public NextStep StepOf(DailyMissionTasksModel mission) => finder.Of(mission);

    /// <summary>Who brings a currency.</summary>
    public NextStep StepTo(string currency, double missing = 0) => finder.To(currency, missing);

    /// <summary>The big quest behind all others. None: it is done.</summary>
    public QuestModel? Aim => quests.Aim;

    /// <summary>The big aim has all its parts, and goes on as soon as the player comes there. Then nothing else is as important.</summary>
    public bool IsAimReady => parts.AreComplete;

    /// <summary>His goal is done, and the game hasn't chosen the next one yet.</summary>
    public bool IsBetweenGoals => followed is { Quest: null, IsLetGo: false } && !ways.IsInFight && choice.IsDue;

    /// <summary>The game chooses anew, or the quest of the next step has to be taken.</summary>
    public bool HasToThink => !ways.IsInFight && (choice.IsDue || FindUntaken() is not null || investments.IsNew(Own));

    /// <summary>Who follows a quest has taken it, and who has begun the big aim all its parts that are open. Otherwise nobody would come whom they are about.</summary>
    internal QuestModel? FindUntaken()
    {
        if (parts.Untaken is { } open) return open;
        if (followed.IsLetGo) return null;
        if (followed.Quest is { IsStarted: false, CanStart: true, IsEnabled: true } quest) return quest;
        return Own is { } step && quests.TryGet(step.Part, out var part) && part is { IsStarted: false, CanStart: true, IsEnabled: true } ? part : null;
    }

    /// <summary>Nobody reads a new goal while he fights. Only its numbers go on, and whoever has reached his goal hears so at once.</summary>
    NextStep? FindOwnStep()
    {
        var now = FindClaim() ?? (Goal is { } step ? HuntOn(steps.Count(step)) : null);
        var canWait = ways.IsInFight && now is not null && beforeFight is { Kind: not StepKind.None } before && (TextOf(before) != TextOf(now) || IsCrabWaiting(before, now))
            && !(followed.IsChosen && before.Quest != now.Quest) && !(quests.TryGet(before.Part, out var part) && part.IsFinished) && !IsReached(before)
            && !(before is { Kind: StepKind.Hunt, IsFirst: false } && now.Part == before.Part && now.Kind == StepKind.HandIn);
        return canWait ? beforeFight : beforeFight = now;

        // It comes on as soon as the fight is over, so he needn't go home himself.
        static bool IsCrabWaiting(NextStep before, NextStep now) => (now.Kind == StepKind.Sell || now.Hint.Key == StepTexts.CATCH_ON) && before.Hint.Key == StepTexts.CARRIER;

        static (string, string, DailyMissionTasksModel?, bool, StepWords, bool) TextOf(NextStep step) =>
            (step.Quest, step.Part, step.Mission, step.IsFirst, step.Task, step.Kind == StepKind.HandIn);
    }

    /// <summary>Its quest has all that it wants by now, and only its reward is left.</summary>
    public bool IsReached(NextStep step) => step.Kind != StepKind.HandIn && goals.TryGet(step.Part, out var own) && own.CanFinish;

    /// <summary>A reward that a tap gives: for his goal, for the big aim, some of what he saves up, or for what he has just done by the way. Others wait until his goal is reached, or are taken with the next one. The button of the list has a mark for them.</summary>
    NextStep? FindClaim()
    {
        if (followed.IsChosen || !(goals.TryGet(offered, out var reward) && reward.CanHandInAnywhere)) offered = FindDone()?.QuestKey ?? "";
        return offered.Length > 0 ? steps.Of(offered) : null;
    }

    QuestModel? FindDone()
    {
        var own = followed.Quest;
        if (own is not null && goals.Get(own.QuestKey).CanHandInAnywhere) return own;
        var now = own is null ? null : steps.Of(own);
        var hasGoal = own is not null && !steps.HasEnded(now);
        old ??= quests.AllValues.FindAll(quest => goals.Get(quest.QuestKey).CanHandInAnywhere);
        return quests.GetAllAvailableQuests().Find(quest => goals.Get(quest.QuestKey).CanHandInAnywhere && (quest.IsPart || !hasGoal || IsNews(quest) || Pays(quest, now)))
            ?? (Aim is { } aim && goals.Get(aim.QuestKey).CanHandInAnywhere ? aim : null); // mostly its last part has done that
    }

    /// <summary>He wants to hear of it at once, unless he has chosen what he does, or would give something for it.</summary>
    bool IsNews(QuestModel quest) => !followed.IsChosen && !old!.Contains(quest) && goals.Get(quest.QuestKey).Given.Count == 0;

    /// <summary>Nobody hunts for what lies ready, nor waits for it, nor puts something in that becomes it.</summary>
    static bool Pays(QuestModel quest, NextStep? step) => step is { Kind: StepKind.Earn } or { Kind: StepKind.Pay or StepKind.Wait, Currency.Length: > 0 } && quest.Def.dropRewards.Exists(reward => reward is CurrencyDropDef { currency: var currency } && currency == step.Currency);

    /// <summary>What there is to do for his goal, or what would pay for itself before that. On his way nobody is sent elsewhere, only because he can pay for something by now.</summary>
    NextStep? FindGoal()
    {
        var step = FindStep();
        if (step is not { Kind: StepKind.HandIn } && today.StayAtFeast(followed.IsChosen || step is not null && !Investments.IsIdle(step), followed.ChosenAt) is { } feast) return feast;
        var isGrowing = step is not null && Investments.IsShortWait(step) && finder.IsStory(step); // within minutes the big aim goes on, and a flight has a button of its own
        if (isGrowing && step!.Later > 0 && currencies.Get(step.Currency).IsEnough(step.Later)) step = step with { Later = 0 }; // he has saved enough
        var flight = isGrowing ? null : FindFlight(step);
        toSky = flight?.Place is { } place && !choice.IsDue ? (place, surroundings.Land) : null; // between two quests there is nothing else for a moment
        if (flight is not null) return flight;
        if (isGrowing && steps.IsOfGrowing(step!)) return step; // nothing else is as exciting
        if (!isGrowing && step is null or { Kind: StepKind.Sky or StepKind.Wait } && today.GoOn() is { } begun) return begun;
        if (step is null) return today.Find();
        if (!isGrowing && !followed.IsChosen && !steps.HasCaughtSome && step.Kind != StepKind.HandIn && (investments.HireFirst(step) ?? flights.FindFirst(step)) is { } first) return first;
        return isGrowing || !Investments.IsIdle(step) ? step : FindMeanwhile(step);
    }

    /// <summary>For the followed quest, or the big aim behind it, or else on the way to the planets.</summary>
    NextStep? FindStep()
    {
        var step = followed.Quest is { } quest ? steps.Of(quest) : null;
        if (step is null or { Kind: StepKind.None } && Aim is { } aim) step = steps.Of(aim);
        else if (step is not null && followed.Gift == step.Quest) step = step with { IsNew = true };
        if (step is null or { Kind: StepKind.None }) step = flights.FindNext();
        return step is { Kind: StepKind.Sky } ? step with { Quest = "", Part = "", IsFirst = false, Before = null } : step; // what he does until that sky opens is for no quest
    }

    /// <summary>For whoever has nothing to do, or is on his way there, or finds a part of the big aim there.</summary>
    NextStep? FindFlight(NextStep? step)
    {
        var isOnWay = toSky is var (sky, from) && !Lands.IsBeyond(surroundings.Land, from) && (ways.IsOnWay || surroundings.DistanceTo(sky) < NearErrand);
        var isWanted = step is null || Investments.IsIdle(step) || (isOnWay || IsAimInSky()) && !followed.IsChosen && step.Kind != StepKind.HandIn;
        return isWanted ? flights.FindReady(isNear: step is not null && Investments.IsShortWait(step)) : null;

        bool IsAimInSky() => Aim is { } aim && aim.QuestGoalKeys.Exists(steps.IsFlight);
    }

    /// <summary>For whoever only waits. What he was told last stays until he has done it, or can't any more.</summary>
    NextStep FindMeanwhile(NextStep step)
    {
        var isSame = (going.Quest, going.Location) == (step.Quest, locations.Current.Key);
        if (isSame && going.First is { } first && (CanStillPay(first) || investments.IsLeft(first))) return first;
        var best = investments.Improve(step);
        going = (step.Quest, locations.Current.Key, best == step ? null : best);
        return Investments.IsIdle(best) ? today.Find() ?? best : best;
    }

    /// <summary>He hasn't bought it yet, nor anything else for what it costs, and still wants it.</summary>
    bool CanStillPay(NextStep step)
    {
        if (step is not { Kind: StepKind.Pay or StepKind.Buy, Prices: { } prices } || followed.IsRefused(step.Errand)) return false;
        if (!prices.All(price => currencies.Get(price.Key).IsEnoughWithAutoCollect(price.Value))) return false;
        if (constructions.TryGet(step.About, out var building)) return step.Count.Target > 0 ? building.Lvl == step.Count.Current : StepFinder.WordsOf(building) == step.Task;
        return upgrades.TryGet(step.About, out var row) && row.IsForSale && finder.PricesOf(row) is var now
            && now.Count == prices.Count && now.All(price => prices.TryGetValue(price.Key, out var before) && before == price.Value);
    }

    /// <summary>A reward is taken with a tap on the line, anywhere. Nobody stands still for that.</summary>
    NextStep? FindAfterReward()
    {
        var isFull = heroes.LocationPlayerOrNone is { IsFull: true };
        if (isFull && constructions.TryGet(ways.Home, out var home)) return new(StepKind.Unload, "", home.Key) { Place = StepFinder.PlaceOf(home) };
        if (followed.IsLetGo) return null;
        if (Goal is { IsClaim: false } step) return step;
        if (choice.FindAfterReward() is not { } next) return null;
        return steps.HasCaughtSome ? next : investments.HireFirst(next) ?? next;
    }
}
