namespace Grellix.Domain;

/// <summary>Which part of the big aim comes next, and whether it comes before what the player is out for.</summary>
public sealed class AimParts(
    Lifetime lifetime, IWays ways, StepFinder finder, QuestSteps steps, FollowedQuest followed, Surroundings surroundings,
    QuestsModel quests, QuestGoalsModel goals, ConstructionsModel constructions, HeroesModel heroes, LocationsModel locations)
{
    /// <summary>He stands at it, and pays before he goes.</summary>
    const float Beside = 24;

    /// <summary>So near he can call whom he needs.</summary>
    const float NearCaller = 40;

    /// <summary>After one part the next one comes first if it takes less minutes. What has to be opened before counts more.</summary>
    const double SoonPart = 8;

    readonly Computed<QuestModel?> untaken = new(lifetime, () => quests.Aim is not { IsStarted: true } ? null
        : quests.AllValues.Find(part => part is { IsPart: true, IsStarted: false, IsFinished: false, CanStart: true, IsEnabled: true } && part.Location == locations.Current.Key));

    /// <summary>One that is open, and not yet taken.</summary>
    public QuestModel? Untaken => untaken.Value;

    /// <summary>It has all its parts, and goes on as soon as the player comes there. Then nothing else is as important.</summary>
    public bool AreComplete => quests.Aim is { IsMainQuestAtQuester: true } aim && goals.Get(aim.QuestKey).CanFinish && steps.Of(aim).Kind != StepKind.Wait;

    List<QuestModel> Here => quests.GetAllAvailableQuests().FindAll(quest => quest.IsPart && quest.Location == locations.Current.Key && !followed.IsRefused(quest.QuestKey));

    /// <summary>
    /// One that the player has, and can hand in where he is. The one that he follows comes first. Others wait only until he has caught the rest of those for whom he is out,
    /// and for what he can pay where he stands. If he has none, one that he can pay for, or catch.
    /// </summary>
    public QuestModel? FindReady()
    {
        var parts = Here;
        var ready = parts.FindAll(part => goals.Get(part.QuestKey).HasEnoughWithCargo && steps.Of(part) is { Kind: StepKind.HandIn or StepKind.Sell }); // some is sold first
        var hasRoom = heroes.LocationPlayerOrNone is { IsFull: false };
        if (ready.Count > 0 && hasRoom && parts.Find(part => IsToCall(steps.Of(part))) is { } giant) return giant; // one beat of the drum, and the way home is long
        if (ready is not [var done, ..]) return FindFirst() ?? FindPayable(parts.Append(quests.Aim).OfType<QuestModel>().Where(IsPayable).ToList());
        if (followed.Quest is not { } own) return done;
        if (ready.Contains(own)) return own;
        if (own.IsMainQuest) return done; // that was its next part, too
        return hasRoom && (steps.IsCatching || steps.Of(own) is { Kind: StepKind.Pay, Place: { } place } && surroundings.DistanceTo(place) < Beside) ? own : done;
    }

    /// <summary>What its table puts before all others. Whoever has caught some of those whom his quest wants goes on with them.</summary>
    QuestModel? FindFirst()
    {
        return steps.IsCatching ? null : quests.GetAllAvailableQuests().Find(quest => quest.IsFirst && !followed.IsRefused(quest.QuestKey)
            && steps.Of(quest).Kind is not (StepKind.None or StepKind.Wait) && IsOnWay(quest));

        bool IsOnWay(QuestModel quest) =>
            constructions.TryGet(quest.ConstructionFinish, out var giver) && giver.Location == locations.Current.Key && !Lands.IsBeyond(ways.Land, Lands.Of(giver));
    }

    /// <summary>
    /// What he has saved up for comes before others that are no nearer, and whoever is out for somebody isn't called away.
    /// Nor does anybody go hunting for the big aim before he has done what he has begun.
    /// </summary>
    QuestModel? FindPayable(List<QuestModel> parts)
    {
        if (parts is not [var next, ..]) return null;
        if (followed.Quest is not { } own) return next;
        if (parts.Contains(own)) return own;
        if (followed.IsGift) return parts.Find(part => steps.IsOfGrowing(steps.Of(part)));
        var step = steps.Of(own);
        if (step.Kind == StepKind.Hunt || parts.Find(part => steps.Of(part).Kind != StepKind.Hunt) is not { } payable) return null;
        var isNearer = step is { Kind: StepKind.Pay, Place: { } place } && surroundings.DistanceTo(place) <= surroundings.DistanceTo(steps.Of(payable).Place!.Value);
        return isNearer ? null : payable;
    }

    /// <summary>It brings the big aim forward at once, in his land or in a newer one: he can pay for it, or catch those who have it. Nothing that he saves up for comes before that.</summary>
    bool IsPayable(QuestModel part)
    {
        if (quests.Aim is not { IsStarted: true } || steps.IsCatching) return false;
        if (steps.Of(part) is not { QuestsForGate: 0, Place: not null } step || followed.IsRefused(step.Quest)) return false;
        var isPossible = step.Kind == StepKind.Hunt ? finder.CanHunt(step) && !IsWholeDone() : step.Kind is StepKind.Pay or StepKind.Buy || IsToCall(step);
        return isPossible && surroundings.LandOf(step) is { } land && !Lands.IsBeyond(ways.Land, land);

        bool IsWholeDone() => quests.TryGet(part.QuestGoalKey ?? "", out var whole) && whole.IsFinished;
    }

    /// <summary>He stands where he can call whom he needs, and has just paid for that.</summary>
    bool IsToCall(NextStep step) => step is { Hint.Key: StepTexts.CALL, Place: { } place } && !IsFeared(step) && surroundings.DistanceTo(place) < NearCaller;

    /// <summary>He has just been knocked out by them.</summary>
    bool IsFeared(NextStep step) => ways.Feared.Length > 0 && (step.Place?.Unit == ways.Feared || step.Hint.About == ways.Feared);

    /// <summary>The next one, if it takes him only some minutes. If none is open yet, what opens the way there.</summary>
    public QuestModel? FindNext()
    {
        var parts = Here.FindAll(part => !goals.Get(part.QuestKey).WaitsForOthers);
        return FindSoon(parts.Count == 0 && quests.Aim is { IsStarted: true } aim ? [aim] : parts, SoonPart);
    }

    /// <summary>Of these the one that is done soonest, if that takes less than so many minutes.</summary>
    public QuestModel? FindSoon(List<QuestModel> some, double longest)
    {
        return some.Where(IsOpen).Where(quest => MinutesOf(quest) < longest).MinBy(MinutesOf);

        bool IsOpen(QuestModel quest) => steps.Of(quest) is { IsToDo: true } step && (step.Kind != StepKind.Hunt || finder.CanHunt(step) || IsToCall(step))
            && step.Before?.Kind != DeedKind.Earnings; // that comes with all he does, and he reads of smaller sums meanwhile

        double MinutesOf(QuestModel quest) => finder.MinutesOf(steps.Of(quest)) + finder.MinutesTo(steps.Of(quest));
    }

    /// <summary>The quest for which he grows, if the big aim goes on with that.</summary>
    public string? FindGrowing() => quests.Aim is { IsStarted: true } aim && steps.Of(aim) is var next && steps.IsOfGrowing(next) ? next.Quest : null;

    /// <summary>The land where the big aim goes on. None: he gets strong first, brings something home, or only waits.</summary>
    public string? FindLand() =>
        quests.Aim is { IsStarted: true } aim && steps.Of(aim) is { Kind: not (StepKind.None or StepKind.Sky) } step && finder.IsStory(step) ? surroundings.LandOf(step) : null;

    /// <summary>The big aim, if it goes on in a newer land than this one.</summary>
    /// <param name="longest">So many minutes it may take.</param>
    /// <param name="isBack">He comes back to his game: then something else that is done there will do, too.</param>
    public QuestModel? FindBeyond(double longest, bool isBack)
    {
        if (quests.Aim is not { IsStarted: true } aim || steps.Of(aim) is not { IsToDo: true } step) return null;
        if (surroundings.LandOf(step) is not { } end || !Lands.IsBeyond(end, surroundings.Land) || followed.IsRefused(step.Quest)) return null;
        if (finder.MinutesOf(step) < longest && (isBack || finder.IsStory(step))) return quests.FindAvailable(step.Quest) ?? aim;
        return isBack ? finder.FindSoonest(from: end)?.Quest : null;
    }
}
