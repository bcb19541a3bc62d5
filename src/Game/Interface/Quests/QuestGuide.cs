using System.Numerics;

namespace Grellix.Game;

/// <summary>Leads the player to where a quest goes on.</summary>
static class QuestGuide
{
    /// <summary>
    /// What is done is handed in at once. If the player pays for it or has a choice, he is shown where. Otherwise he sees what
    /// the quest is about, which he takes if he hasn't yet.
    /// </summary>
    public static void LeadTo(QuestGoalModel goals)
    {
        CloseList();
        World.Default.System<CalmSystem>().Answer();
        var quest = goals.Model;
        if (quest is { IsStarted: false, IsFinished: false, ConstructionStart: { } place }) World.Default.TakeQuests(place); // who asks where it goes on has taken it
        Follow(FindStep(goals));
        if (CanHandIn(goals))
        {
            World.Default.Claim(quest.QuestKey);
            if (quest.ConstructionFinish is { } giver) World.Default.TakeQuests(giver);
        }
        else if (quest.IsStarted && !goals.HasEnoughWithCargo && AsksForUpgrades(quest)) World.Default.OpenUpgrades();
        else if (quest.IsStarted && !goals.HasEnoughWithCargo && !string.IsNullOrEmpty(quest.FocusUnitOnStart))
            World.Default.Execute(new FocusUnitOnStartQuestCommand(quest.QuestKey));
        else World.Default.InitiateFlowOfTap(new QuestFocusManualFlow(quest.QuestKey)).Forget();
    }

    /// <summary>From now on the line at the top names it, so that it says the same as the arrows and pointers.</summary>
    /// <returns>Whether it does.</returns>
    public static bool Follow(QuestModel? quest)
    {
        if (quest is not null && quest.QuestKey != World.Default.Get<GameData>().TrackedQuestKey.Value && CanFollow(quest))
            World.Default.Execute(new QuestReworkTrackCommand(quest.QuestKey, Track: true, IsAutoTrack: true));
        return quest?.QuestKey == World.Default.Get<GameData>().TrackedQuestKey.Value;
    }

    /// <summary>It can be worked on by itself, not only its parts.</summary>
    public static bool CanFollow(QuestModel quest) =>
        World.Default.Get<QuestsModel>().GetAllAvailableQuests().Contains(quest) && IsShown(World.Default.Get<QuestGoalsModel>().Get(quest.QuestKey));

    /// <summary>What is worth following, the first of those that are worth most. Who has prey of his own can hunt at once, others mostly save up.</summary>
    public static QuestModel? FindNext()
    {
        var (best, bestRank) = (default(QuestModel), (-1, true));
        foreach (var quest in World.Default.Get<QuestsModel>().GetAllAvailableQuests())
            if ((WorthOf(quest), quest.FocusUnitOnStart is { Length: > 0 }) is var rank && rank.CompareTo(bestRank) > 0) (best, bestRank) = (quest, rank);
        return best;
    }

    /// <summary>It is handed in where the player is now: in the snow, in the caves, or neither.</summary>
    public static bool IsInThisLand(QuestModel quest) =>
        World.Default.Get<ConstructionsModel>().TryGet(quest.ConstructionFinish ?? "", out var giver) && CoreConstants.LocationZones.LandAt(giver.Pos) == World.Default.Get<GameData>().GetPlayerLocation();

    /// <summary>
    /// 5: it is done, and can be handed in from here. 4: the building that it asks for can be paid, or somebody far from the nest has it to give, so the quest pointer leads there. 3: it waits for nothing else, and its price is in sight.
    /// 2: it has to wait. 1 and 0: the same as 3 and 2 in another land. -1: no way leads there yet.
    /// </summary>
    public static int WorthOf(QuestModel quest)
    {
        var goals = World.Default.Get<QuestGoalsModel>().Get(quest.QuestKey);
        if (goals.HasEnoughWithCargo) return CanHandIn(goals) || CanGoToGiver(quest) ? 5 : 0;
        if (quest.FocusUnitOnStart is { Length: > 0 } unit && !CanReach(unit)) return -1;
        if (!quest.IsStarted && !goals.WaitsForOthers && IsInThisLand(quest) && World.Default.Get<ConstructionsModel>().TryGet(quest.ConstructionStart ?? "", out var giver) && giver.HasWorldPointer) return 4;
        var worth = quest.ConstructionGoals.Count == 0 && !goals.WaitsForOthers ? 1 : 0;
        foreach (var (key, level) in quest.ConstructionGoals)
        {
            var building = World.Default.Get<ConstructionsModel>().Get(key);
            if (building.Lvl >= level) continue;
            var isBehindDoor = building.Location == World.Default.Get<LocationsModel>().Current.Key && !World.Default.System<PlayerNavAidSystem>().CanWalkTo(building.Pos, building.Radius);
            if (isBehindDoor && World.Default.FindDoorTo(building.Pos, building.Radius) is null) return -1;
            if ((!isBehindDoor || IsInThisLand(quest)) && World.Default.Get<QuestGiversModel>().Get(key) is { CanPayNeeded: true } wanted && wanted.NeededBy == quest) return 4;
            if (building is { Lvl: > 0 } or { CanBuild: true } && IsInSight(key)) worth = 1;
        }

        return worth + (IsInThisLand(quest) ? 2 : 0);
    }

    /// <summary>On foot, or through one door.</summary>
    static bool CanGoTo(Vector3 place, float within) =>
        World.Default.System<PlayerNavAidSystem>().CanWalkTo(place, within) || World.Default.FindDoorTo(place, within) is not null;

    static bool CanGoToGiver(QuestModel quest) =>
        World.Default.Get<ConstructionsModel>().TryGet(quest.ConstructionFinish ?? "", out var giver) && giver.Location == World.Default.Get<LocationsModel>().Current.Key
        && CanGoTo(giver.Pos, giver.Radius);

    /// <summary>There is a place to go to for it, and not only to save up.</summary>
    public static bool CanGoOnNow(QuestModel quest) => WorthOf(quest) >= (quest.ConstructionGoals.Count > 0 ? 4 : 3);

    /// <summary>With its beginning the player is to see whom it is about. Behind a closed gate nobody is shown before it opens.</summary>
    public static bool ShowsUnit(QuestModel quest) => quest is { IsStarted: true, QuestUnitFocusedOnStart: false } && CanReach(quest.FocusUnitOnStart!);

    /// <summary>Whether one can come to any ring of theirs. Of other places nothing is said.</summary>
    static bool CanReach(string unit)
    {
        var isHere = false;
        foreach (var ring in World.Default.Get<UnitZonesModel>().LocationValues)
        {
            if (ring.UnitKey != unit) continue;
            if (CanGoTo(ring.Pos, ring.Def.maxPatrolArea)) return true;
            isHere = true;
        }

        return !isHere;
    }

    /// <summary>Its next level costs no more than the player has earned in all his time.</summary>
    static bool IsInSight(string construction) =>
        World.Default.Get<UpgradeConstructionsModel>().Get(construction).WholePrices.All(static price => World.Default.Get<CurrenciesModel>().Get(price.Key).TotalCollected >= price.Value);

    /// <summary>The list and the giver show it: parts stand for the quest that is made of them, unless the way to all of them is still closed.</summary>
    public static bool IsShown(QuestGoalModel goals) => !goals.WaitsForOthers || IsShutOut(goals);

    /// <summary>None of the parts that it waits for can be worked on yet.</summary>
    public static bool IsShutOut(QuestGoalModel goals) => goals.WaitsForOthers && !goals.Goals.Exists(static goal => !goal.HasEnoughWithoutCargo && Part(goal).Model.CanStart);

    /// <summary>What a quest that is made of others waits for.</summary>
    public static QuestModel FindStep(QuestGoalModel goals) => goals.WaitsForOthers ? FindStep(Part(goals.NextGoal!)) : goals.Model;

    /// <summary>From 0 to 1. Half a part counts, too.</summary>
    public static float ShareOf(QuestGoalModel goals) => goals.Goals.Exists(static goal => goal.Type == GoalType.Quest)
        ? PiecesOf(goals).Average(static piece => piece.IsDone ? 1 : ShareOf(Part(piece.Goal))) : goals.Progress;

    /// <summary>Its goals. One that is made of several quests counts as these, so that each of them is a step forward.</summary>
    public static IEnumerable<(QuestGoalModel.GoalModel Goal, bool IsDone)> PiecesOf(QuestGoalModel goals, bool isWholeDone = false)
    {
        foreach (var goal in goals.Goals)
        {
            var isDone = isWholeDone || goal.HasEnoughWithoutCargo;
            if (goal.Type == GoalType.Quest && Part(goal) is { Model.IsMainQuest: false, Goals: [{ Type: GoalType.Quest }, _, ..] } part)
                foreach (var piece in PiecesOf(part, isDone)) yield return piece;
            else yield return (goal, isDone);
        }
    }

    static QuestGoalModel Part(QuestGoalModel.GoalModel goal) => World.Default.Get<QuestGoalsModel>().Get(goal.Key);

    /// <summary>They aren't sold in the place, but behind a button, if that is there.</summary>
    static bool AsksForUpgrades(QuestModel quest) =>
        quest.Def.upgradeCategoryGoal.Count > 0 && World.Default.Get<GamePropertiesModel>().Get(GameProperties.Booleans.UpgradesButtonUnlocked)
        && World.Default.Get<UpgradesModel>().MainUpgrades.Exists(upgrade => upgrade.IsUnlocked && upgrade.SubCategory is { } category && quest.Def.upgradeCategoryGoal.ContainsKey(category));

    /// <summary>A tap is enough: nothing is paid or chosen.</summary>
    public static bool CanHandIn(QuestGoalModel goals) =>
        goals.CanFinish && goals.Model is { IsFinished: false, CanStart: true, AllowRv: false, IsMainQuestAtQuester: false, Def.currencyGoal.Count: 0 } quest
        && (quest.IsStarted || quest.ConstructionStart == quest.ConstructionFinish);

    static void CloseList() => World.Default.InitiateFlow(new OpenQuestReworkWindowFlow(Open: false), checkSingle: false).Forget();
}
