/*
 * Registers console buttons that finish or start quests by executing a command for each quest key.
 * The rocket's button takes its label and its work from RocketNeeds, so the hint given there
 * matches the label here.
 */
namespace Grellix.Game;

/// <summary>For trying out what later quests open.</summary>
sealed class QuestButtons(QuestsModel quests) : IDeveloperButtons
{
    public void Register(ICheatButtonsRegistry buttons, World world)
    {
        buttons = buttons.In(ConsoleGroups.Quests);
        buttons.RegisterAction("Finish a quest", () =>
        {
            // An empty list doesn't match the pattern, and the click does nothing.
            if (quests.GetAllAvailableQuests() is [var first, ..]) world.Execute(new FinishQuestCommand(first.QuestKey));
        });
        buttons.RegisterAction(RocketNeeds.FinishQuests, RocketNeeds.FinishQuestsBefore);
        buttons.RegisterAction("Finish all parts of big quests", () =>
        {
            // The filter runs lazily, so whether a part is enabled is checked after the parts
            // before it were finished.
            foreach (var part in quests.AllValues.FindAll(static quest => quest.IsMainQuest).SelectMany(static quest => quest.QuestGoalKeys).Where(part => quests.Get(part).IsEnabled)) world.Execute(new FinishQuestCommand(part));
        });
        buttons.RegisterAction("Take all quests", () =>
        {
            foreach (var quest in quests.LocationQuests) world.Execute(new StartQuestCommand(quest.QuestKey));
        });
    }
}
