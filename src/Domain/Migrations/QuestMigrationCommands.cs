/*
 * Carries quest progress from an older game's entries into the present quest data. The first
 * command merges the saved flags, the winter resistance and the triggers of the main quest; if it
 * found no quest flags, the level decides whether the quests count as done. The second closes the
 * first steps for a player who is past the first level. OldEntries is asked before an entry is
 * read and told when it is settled, while the second command relies on the state of the quests
 * instead.
 */
namespace Grellix.Domain;

/// <summary>What an old game's quests have come to, and whether its creature minds the cold.</summary>
public readonly record struct QuestsMigrationCommand : ICommand;

/// <summary>Whoever comes with levels needs no first steps.</summary>
public readonly record struct FtueQuestsMigrationCommand : ICommand;

public sealed class QuestMigrationCommandsHandler(OldEntries old, GameData gameData, LocationsModel locations) :
    ICommandHandler<QuestsMigrationCommand>,
    ICommandHandler<FtueQuestsMigrationCommand>
{
    const string SECOND_MARK = "_Migrated2", QUEST_GATES = "QuestGates", MAIN_QUEST = "Quest_Main";

    /// <summary>From this level on, from 0, the quests were done before there were flags for them.</summary>
    const int LevelWithQuests = 7;

    static readonly string[] firstSteps = ["Quest_0_1", "Quest_0_2"];

    public void Execute(CommandContext context, QuestsMigrationCommand command)
    {
        var areFlagsThere = false;
        // The compound "or" evaluates its right side even when the flag is already true, so each
        // quest found gets its flags carried.
        foreach (var key in MigrationConstants.QUESTS)
            if (gameData.Quests.Lookup.TryGetValue(key, out var quest)) areFlagsThere |= CarryFlags(context, quest);

        if (old.IsWaiting(MigrationConstants.WINTER_RESIST, SECOND_MARK) && old.TryReadFlag(MigrationConstants.WINTER_RESIST, out var isResistant))
        {
            // Merged with "or", so a saved false can't take away a resistance gained since.
            gameData.Heroes.PlayerHero.HasWinterResist.Value |= isResistant;
            old.Note(context, MigrationConstants.WINTER_RESIST, SECOND_MARK);
        }

        if (gameData.Quests.Lookup.TryGetValue(MAIN_QUEST, out var main))
            for (var i = 0; i < MigrationConstants.MAIN_QUEST_TRIGGERS.Length; i++)
                CarryTrigger(context, main.QuestTriggers, i);

        if (!old.AreThere || old.IsCarried(QUEST_GATES)) return;
        // Noted before the tests below, so this is decided once. On a later run the flags would
        // already be carried and the level might have risen, and the quests would be marked as
        // done by mistake.
        old.Note(context, QUEST_GATES);
        if (areFlagsThere || locations.Main.LevelIndex < LevelWithQuests) return;
        foreach (var key in MigrationConstants.QUESTS)
            if (gameData.Quests.Lookup.TryGetValue(key, out var quest))
                quest.QuestStarted.Value = quest.QuestFinished.Value = quest.QuestAnimationFinished.Value = true;
    }

    public void Execute(CommandContext context, FtueQuestsMigrationCommand command)
    {
        if (!old.HaveCome || locations.Main.CurrentLevelIndex < 1) return;
        var steps = new List<QuestData>();
        foreach (var key in firstSteps)
            if (gameData.Quests.Lookup.TryGetValue(key, out var quest)) steps.Add(quest);
        // One touched step stops the whole command. This also ends a second run, since the first
        // one sets QuestStarted.
        if (steps.Exists(static quest => quest.QuestFinished.Value || quest.QuestStarted.Value || quest.SeenInUI.Value)) return;
        foreach (var quest in steps)
        {
            quest.QuestStarted.Value = quest.QuestFinished.Value = quest.QuestAnimationFinished.Value = true;
            quest.QuestUnitFocusedOnStart.Value = quest.QuestUnitFocusedOnFinish.Value = true;
            quest.QuestConstructionFocusedOnStart.Value = quest.QuestConstructionFocusedOnFinish.Value = true;
        }

        context.RequestUserDataSave();
    }

    bool CarryFlags(CommandContext context, QuestData quest)
    {
        // The single "|" is needed: with "||" a saved start would keep the finish from being read.
        // The result tells whether an entry was there, even if both values were false.
        var isAnyThere = Carry(quest.QuestStarted, MigrationConstants.StartedOf(quest.MyKey)) | Carry(quest.QuestFinished, MigrationConstants.FinishedOf(quest.MyKey));
        if (!isAnyThere) return false;
        quest.QuestAnimationFinished.Value |= quest.QuestFinished.Value;
        context.Execute(new CheckGoalAchievedCommand(quest.MyKey));
        return true;

        bool Carry(UdValue<bool> flag, string entry)
        {
            // An entry that can't be read isn't noted, and counts as absent for the caller.
            if (!old.IsWaiting(entry) || !old.TryReadFlag(entry, out var value)) return false;
            flag.Value |= value;
            old.Note(context, entry);
            return true;
        }
    }

    /// <summary>
    /// Triggers are stored by position, so the list is filled up with false first: index 2 in an
    /// empty list adds three items and then sets the third.
    /// </summary>
    void CarryTrigger(CommandContext context, UdListValue<bool> triggers, int index)
    {
        var entry = MigrationConstants.MAIN_QUEST_TRIGGERS[index];
        if (!old.IsWaiting(entry) || !old.TryReadFlag(entry, out var hasFired)) return;
        while (triggers.Count <= index) triggers.Add(false);
        triggers[index] |= hasFired;
        old.Note(context, entry);
    }
}
