namespace Grellix.Domain;

/// <summary>What can be done for each quest now, whether it is open or not, and how far the player is with his own.</summary>
public sealed class QuestSteps(Lifetime lifetime, StepFinder finder, FollowedQuest followed, Surroundings surroundings, ConstructionsModel constructions, QuestGoalsModel goals)
{
    /// <summary>Whoever has caught some of them, and is so near to the others, goes on with them.</summary>
    const float AmongPrey = 60;

    readonly Dictionary<string, Computed<NextStep>> steps = [];
    readonly Dictionary<string, Computed<List<(Deed Deed, bool IsDone)>>> wholeWays = [];

    /// <summary>Whatever would pay for itself before that.</summary>
    public NextStep Of(string quest) => (steps.TryGetValue(quest, out var step) ? step : Watch(quest)).Value;

    public NextStep Of(QuestModel quest) => Of(quest.QuestKey);

    Computed<NextStep> Watch(string quest) => steps[quest] = new(lifetime, () => finder.Of(quest));

    /// <summary>Whoever is told what comes first also hears how much that is. Quests for a gate are counted themselves.</summary>
    public NextStep Count(NextStep step)
    {
        if (step is not { IsFirst: true, IsToEarnFaster: false, QuestsForGate: 0, Before: { } deed, Quest.Length: > 0 }) return step;
        var way = WayTo(step.Quest);
        var done = way.Count(static one => one.IsDone);
        return way.Count > 1 && done < way.Count && (way[done].Deed.Kind, way[done].Deed.Key) == (deed.Kind, deed.Key) ? step with { Order = (done + 1, way.Count) } : step;
    }

    /// <summary>All that comes before a quest's own goal. What was done since the player first had it stays there until the next start.</summary>
    public IReadOnlyList<(Deed Deed, bool IsDone)> WayTo(string quest) => (wholeWays.TryGetValue(quest, out var way) ? way : wholeWays[quest] = WatchWay(quest)).Value;

    /// <summary>Of a quest for which the creature has to grow: all that leads to the land where it does so, and then each size. A share of the size alone would stand still until he is there. Each level counts, as the line names them one by one.</summary>
    public (int Done, int All, int Before)? ToSize(string quest)
    {
        if (!goals.TryGet(quest, out var own) || own.Goals is not [{ Type: GoalType.BiomAdaptation } size] || finder.HomeOf(size.Key) is not { } home) return null;
        var (left, sizes) = (WayTo(quest).Sum(one => one.IsDone ? 0 : CountOf(one.Deed)), home.Def.LevelOfSize(size.TargetAmount) - home.Def.initialLvl);
        var before = Math.Max(own.Model.Data.StepsBefore.Value, left);
        if (before + sizes == 1) return null; // then its price says more
        return (before - left + Math.Clamp(home.Lvl - home.Def.initialLvl, 0, sizes), before + sizes, before);
    }

    /// <summary>What all of that leads to, and how many steps from the next one: the last of several things that come before a quest's own goal, or else the last of several sizes. None: it comes next.</summary>
    public (StepWords Words, int Steps)? LastOf(string quest)
    {
        var left = WayTo(quest).Where(static one => !one.IsDone).ToList();
        if (left.Count > 1) return (finder.WordsOf(left[^1].Deed), left.Count - 1);
        if (!goals.TryGet(quest, out var own) || own.Goals is not [{ Type: GoalType.BiomAdaptation } size] || finder.HomeOf(size.Key) is not { } home) return null;
        return home.Def.LevelOfSize(size.TargetAmount) is var last && last > home.Lvl + 1 ? (new(StepTexts.LEVEL, home.Key, last), last - home.Lvl - 1) : null;
    }

    /// <summary>So many steps of the whole way to a quest's goal are done, and these are left, in the order in which the line names them. None: the goal itself comes next.</summary>
    public (int Done, List<StepWords> Left)? ListTo(string quest)
    {
        if (!goals.TryGet(quest, out var own)) return null;
        var left = WayTo(quest).Where(static one => !one.IsDone).SelectMany(one => LevelsOf(one.Deed)).ToList();
        if (ToSize(quest) is var (done, _, _) && finder.HomeOf(own.Goals[0].Key) is { } home)
        {
            var next = Math.Max(home.Lvl, home.Def.initialLvl) + 1;
            return (done, [.. left, .. Enumerable.Range(next, Math.Max(0, home.Def.LevelOfSize(own.Goals[0].TargetAmount) - next + 1)).Select(level => new StepWords(StepTexts.LEVEL, home.Key, level))]);
        }

        return left.Count == 0 ? null : (Math.Max(own.Model.Data.StepsBefore.Value - left.Count, 0), [.. left, new(own.Model.DescriptionKey)]);
    }

    IEnumerable<StepWords> LevelsOf(Deed deed) => Enumerable.Range(deed.Number - CountOf(deed) + 1, CountOf(deed)).Select(level => finder.WordsOf(deed with { Number = level }));

    int CountOf(Deed deed) => deed.Kind == DeedKind.BuildingLevel ? deed.Number - constructions.Get(deed.Key).Lvl : 1;

    Computed<List<(Deed Deed, bool IsDone)>> WatchWay(string quest)
    {
        var done = new List<Deed>();
        var before = new List<Deed>();
        return new(lifetime, () =>
        {
            var left = finder.WayTo(quest);
            done.AddRange(before.Where(deed => finder.IsDone(deed) && !done.Contains(deed) && !left.Contains(deed)));
            before = left;
            return [.. done.Select(static deed => (deed, true)), .. left.Select(static deed => (deed, false))];
        });
    }

    /// <summary>What a quest only waits for, and where that is. Whoever asks for it wants to see that, and not what he can do meanwhile. None: there is something to do.</summary>
    public NextStep? WaitOf(string quest) => Of(quest) is { Kind: StepKind.Wait, End: { } end } step ? step with { Place = end } : null;

    /// <summary>What it wants waits in the sky that is open now, and he can fly there at once.</summary>
    public bool IsFlight(string quest) => Of(quest) is { Kind: StepKind.Sky, Task.Key: StepTexts.FLY };

    /// <summary>The same, though he may have to catch Comets first.</summary>
    public bool IsInOpenSky(string quest) => IsFlight(quest) || Of(quest) is { Wait.Key: StepTexts.CATCH_COMETS };

    /// <summary>Nothing more can be done for it. Growing takes so little time that he stays with that.</summary>
    public bool HasEnded(NextStep? step) =>
        step is null or { Kind: StepKind.None } || step is { Kind: StepKind.Wait, Later: 0 } && !(Investments.IsShortWait(step) && IsOfGrowing(step));

    /// <summary>The creature gets larger with it, and each size opens something new.</summary>
    public bool IsOfGrowing(NextStep step) => constructions.TryGet(step.About, out var home) && home.Biom is not null;

    /// <summary>The player has caught some of those whom his quest wants.</summary>
    public bool HasCaughtSome => Begun is not null;

    /// <summary>The others are near, too.</summary>
    public bool IsCatching => Begun is { } place && surroundings.DistanceTo(place) < AmongPrey;

    StepPlace? Begun => followed.Quest is { } quest && Of(quest) is { Count.Current: > 0, Place: { Unit.Length: > 0 } place } step && step.About == step.Currency ? place : null;
}
