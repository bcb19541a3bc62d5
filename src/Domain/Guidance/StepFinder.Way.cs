namespace Grellix.Domain;

/// <summary>All that comes before a quest's own goal.</summary>
public sealed partial class StepFinder
{
    /// <summary>While a whole way is listed, this counts as done.</summary>
    readonly List<Deed> taken = [];

    /// <summary>It asks again and again what comes first, as if all before that were done. Levels of one building in a row are one step.</summary>
    public List<Deed> WayTo(string quest)
    {
        try
        {
            while (taken.Count < MostSteps && Of(quest) is { IsFirst: true, Kind: not StepKind.None, Before: { } deed } && deed.Key != quest && !IsTaken(deed))
            {
                if (taken is [.., var last] && (last.Kind, last.Key) == (deed.Kind, deed.Key)) taken.RemoveAt(taken.Count - 1);
                taken.Add(deed);
            }

            return [.. taken];
        }
        finally
        {
            taken.Clear();
        }
    }

    /// <summary>Whether it was done, or only isn't asked for any more.</summary>
    public bool IsDone(Deed deed) => deed.Kind switch
    {
        DeedKind.BuildingLevel => constructions.Get(deed.Key).Lvl >= deed.Number,
        DeedKind.Quest => quests.Get(deed.Key).IsFinished,
        DeedKind.Ring => rings.Get(deed.Key).IsUnlocked,
        _ => true,
    };

    public StepWords WordsOf(Deed deed) => deed.Kind switch
    {
        DeedKind.BuildingLevel when deed.Number <= 1 => new(StepTexts.BUILD, deed.Key),
        DeedKind.BuildingLevel => new(StepTexts.LEVEL, deed.Key, deed.Number),
        DeedKind.Quest => new(quests.Get(deed.Key).DescriptionKey),
        DeedKind.Reactor => new(StepTexts.STRIKE),
        DeedKind.Earnings => new(StepTexts.EARN),
        DeedKind.PlayerLevel => new(StepTexts.GROW, "", locations.Main.GetNewLevelForOldLevel(deed.Number)),
        DeedKind.QuestCount => new(StepTexts.GATE),
        DeedKind.Ring => new(StepTexts.RING, rings.Get(deed.Key).UnitKey),
        _ => new(StepTexts.HUNT, deed.Key),
    };

    /// <summary>What comes before that again stands there already. But of the quests for a gate nobody wants to know each part.</summary>
    static NextStep Before(NextStep step, Deed deed) => step with { IsFirst = true, Before = deed.Kind == DeedKind.QuestCount ? deed : step.Before ?? deed };

    bool IsTaken(Deed deed)
    {
        foreach (var done in taken)
            if ((done.Kind, done.Key) == (deed.Kind, deed.Key) && done.Number >= deed.Number) return true;
        return false;
    }

    bool IsBuilt(ConstructionModel building) => building.Lvl > 0 || IsTaken(new(DeedKind.BuildingLevel, building.Key, 1));

    NextStep Build(string quest, ConstructionModel building, int depth) => Before(Level(quest, building.Key, depth + 1), new(DeedKind.BuildingLevel, building.Key, 1));
}
