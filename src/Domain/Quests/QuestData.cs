namespace Grellix.Domain;

/// <summary>One quest.</summary>
public sealed class QuestData : UdObject
{
    public readonly UdValue<bool> QuestStarted;
    public readonly UdValue<bool> QuestFinished;
    public readonly UdValue<bool> QuestAnimationFinished;
    public readonly UdValue<bool> QuestUnitFocusedOnStart;
    public readonly UdValue<bool> QuestUnitFocusedOnFinish;
    public readonly UdValue<bool> QuestConstructionFocusedOnStart;
    public readonly UdValue<bool> QuestConstructionFocusedOnFinish;

    /// <summary>Filled in older saves only.</summary>
    public readonly UdListValue<string> Legacy309_GoalAchieved;

    /// <summary>In the order in which they were achieved.</summary>
    public readonly UdListValue<string> GoalsAchieved;

    /// <summary>Which triggers have fired, by index.</summary>
    public readonly UdListValue<bool> QuestTriggers;

    public readonly UdValue<bool> QuestConstructionFocusRequested;
    public readonly UdValue<bool> SeenInUI;

    /// <summary>Rewards that follow the player's income are worth what he has read: so much of each currency in a minute.</summary>
    public readonly UdDictValue<BigDouble> Promised;

    /// <summary>So many steps came before its goal when he first read of them. What is done of them still counts after a restart.</summary>
    public readonly UdValue<int> StepsBefore;

    public QuestData(UdArgs args) : base(args)
    {
        QuestStarted = Child("started");
        QuestFinished = Child("finished");
        QuestAnimationFinished = Child("animation_finished");
        QuestUnitFocusedOnStart = Child("quest_unit_focused_on_start");
        QuestUnitFocusedOnFinish = Child("quest_unit_focused_on_finish");
        QuestConstructionFocusedOnStart = Child("quest_construction_focused_on_start");
        QuestConstructionFocusedOnFinish = Child("quest_construction_focused_on_finish");
        Legacy309_GoalAchieved = Child("goals");
        GoalsAchieved = Child("goals_achieved");
        QuestTriggers = Child("quest_triggers");
        QuestConstructionFocusRequested = Child("quest_construction_focus_requested");
        SeenInUI = Child("quest_seen_in_ui");
        Promised = Child("promised");
        StepsBefore = Child("steps_before");
    }
}
