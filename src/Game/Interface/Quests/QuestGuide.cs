namespace Grellix.Game;

/// <summary>Leads the player to where a quest goes on.</summary>
static class QuestGuide
{
    /// <summary>
    /// What is done is handed in at once. If the player pays for it or has a choice, he is shown where, as he is where to take
    /// one. Otherwise its units are shown, if it names some.
    /// </summary>
    public static void LeadTo(QuestGoalModel goals)
    {
        CloseList();
        var quest = goals.Model;
        if (CanHandIn(goals))
        {
            World.Default.Claim(quest.QuestKey);
            if (quest.ConstructionFinish is { } giver) World.Default.TakeQuests(giver);
        }
        else if (quest.IsStarted && !goals.HasEnoughWithCargo && !string.IsNullOrEmpty(quest.FocusUnitOnStart))
            World.Default.Execute(new FocusUnitOnStartQuestCommand(quest.QuestKey));
        else World.Default.InitiateFlowOfTap(new QuestFocusManualFlow(quest.QuestKey)).Forget();
    }

    /// <summary>What is worth following: the first quest that waits for nothing else.</summary>
    public static QuestModel? FindNext()
    {
        var constructions = World.Default.Get<ConstructionsModel>();
        var quests = World.Default.Get<QuestsModel>().GetAllAvailableQuests();
        return quests.Find(quest => quest.ConstructionGoals.Keys.All(key => constructions.Get(key) is { Lvl: > 0 } or { CanBuild: true })) ?? quests.FirstOrDefault();
    }

    static bool CanHandIn(QuestGoalModel goals) =>
        goals.CanFinish && goals.Model is { IsFinished: false, CanStart: true, AllowRv: false, IsMainQuestAtQuester: false, Def.currencyGoal.Count: 0 } quest
        && (quest.IsStarted || quest.ConstructionStart == quest.ConstructionFinish);

    static void CloseList() => World.Default.InitiateFlow(new OpenQuestReworkWindowFlow(Open: false), checkSingle: false).Forget();
}
