namespace Grellix.Game;

/// <summary>Leads the player to where a quest goes on.</summary>
static class QuestGuide
{
    /// <summary>What is to be taken or handed in is at its giver. Otherwise its units are shown, if it names some.</summary>
    public static void LeadTo(QuestGoalModel goals)
    {
        CloseList();
        var quest = goals.Model;
        if (quest.IsStarted && !goals.HasEnoughWithCargo && !string.IsNullOrEmpty(quest.FocusUnitOnStart))
            World.Default.Execute(new FocusUnitOnStartQuestCommand(quest.QuestKey));
        else World.Default.InitiateFlowOfTap(new QuestFocusManualFlow(quest.QuestKey)).Forget();
    }

    static void CloseList() => World.Default.InitiateFlow(new OpenQuestReworkWindowFlow(Open: false), checkSingle: false).Forget();
}
