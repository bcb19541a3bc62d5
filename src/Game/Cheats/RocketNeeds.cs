/*
 * Finds out what holds the rocket's quests up and names the console button that helps. GoOn
 * executes a command and, if no further quest was completed, asks FindButton, which goes through
 * the unfinished rocket quests and looks at the goals of active ones and the start conditions of
 * the others. Conditions are read as text: NamesIn splits them and TryCut recognises names by
 * their endings. FinishQuestsBefore is the work behind one of the buttons that may be named.
 */
namespace Grellix.Game;

/// <summary>The rocket's buttons give what its steps cost. What else a step waits for has buttons of its own, which are asked for here.</summary>
static class RocketNeeds
{
    public const string FinishQuests = "Finish quests for the rocket";

    const string Rocket = "Quest_Rocket_";

    static World World => World.Default;

    static QuestsModel Quests => World.Get<QuestsModel>();

    public static void GoOn<TCommand>(TCommand command) where TCommand : struct, ICommand
    {
        var before = Quests.GetCompletedQuestsCount();
        World.Execute(command);
        if (Quests.GetCompletedQuestsCount() == before) World.Execute(command); // until now the next wishes hadn't begun
        // A higher count means the command has helped. Otherwise a hint is given only if a button
        // is found.
        if (Quests.GetCompletedQuestsCount() > before || FindButton() is not { } button) return;
        Log.Information($"The rocket first needs \"{button}\".");
        DebugConsole.AskFirst(button);
    }

    public static void FinishQuestsBefore()
    {
        foreach (var quest in Unfinished())
            foreach (var other in QuestsIn(quest.Def.activePredicate)) Finish(other);
    }

    /// <summary>
    /// Goes depth first, so the quests that enable this one are finished before it. Conditions
    /// mustn't lead in a circle, because a quest counts as finished only after its own recursion.
    /// </summary>
    static void Finish(QuestModel quest)
    {
        foreach (var other in QuestsIn(quest.Def.enabledCondition)) Finish(other);
        World.Execute(new FinishQuestCommand(quest.QuestKey));
    }

    /// <summary>
    /// The list is filled at once, so finishing quests while going through it doesn't disturb the
    /// loop. Ordinal order makes the first match the same each time.
    /// </summary>
    static List<QuestModel> Unfinished() =>
        [.. Quests.AllValues.Where(static quest => quest.QuestKey.StartsWith(Rocket, StringComparison.Ordinal) && !quest.IsFinished).OrderBy(static quest => quest.QuestKey, StringComparer.Ordinal)];

    /// <summary>Those outside the rocket that a condition still waits for.</summary>
    static List<QuestModel> QuestsIn(FormulaPredicate? condition)
    {
        var found = new List<QuestModel>();
        foreach (var name in NamesIn(condition))
            if (TryCut(name, "_Finished", out var key) && !key.StartsWith(Rocket, StringComparison.Ordinal) && Quests.TryGet(key, out var quest) && !quest.IsFinished) found.Add(quest);
        return found;
    }

    static string? FindButton()
    {
        foreach (var quest in Unfinished())
            if ((quest.IsActive ? FindForGoals(quest) : FindForCondition(quest.Def.activePredicate)) is { } button) return button;
        // Reached when no unfinished quest yields a button: a repair in progress then only needs
        // time.
        var isRepaired = World.Get<ConstructionsProgressModel>().TryGet(Quests.Get($"{Rocket}Main").ConstructionStart, out var repair) && repair.InProgress;
        return isRepaired ? "+1 day" : null;
    }

    static string? FindForCondition(FormulaPredicate? condition)
    {
        // Unfinished quests are named before gates and buildings, whatever their order in the
        // condition.
        if (QuestsIn(condition).Count > 0) return FinishQuests;
        foreach (var name in NamesIn(condition))
        {
            if (TryCut(name, "_Opened", out var gate) && World.Get<ZoneLevelsModel>().TryGet(gate, out var zone) && !zone.IsUnlocked) return TravelButtons.Open(gate);
            if (TryCut(name, "_Level", out var building) && World.Get<ConstructionsModel>().TryGet(building, out _)) return DeveloperButtonsModule.OneMore(building);
        }

        return null;
    }

    /// <summary>Only growth isn't paid for: a building brings it.</summary>
    static string? FindForGoals(QuestModel quest)
    {
        // The goal's key is a biome, and the first building of that biome is the one suggested.
        var growth = World.Get<QuestGoalsModel>().Get(quest.QuestKey).Goals.Find(static goal => goal is { Type: GoalType.BiomAdaptation, HasEnoughWithoutCargo: false });
        return growth is not null && World.Get<ConstructionsModel>().AllValues.FirstOrDefault(building => building.Def.biomKey == growth.Key) is { } found
            ? DeveloperButtonsModule.OneMore(found.Key) : null;
    }

    /// <summary>
    /// "(Mill_Level Gate_Opened)" gives "Mill_Level" and "Gate_Opened". Operators come through as
    /// names too, but match no ending. No condition gives an empty array.
    /// </summary>
    static string[] NamesIn(FormulaPredicate? condition) => condition?.Expression?.Split([' ', '(', ')'], StringSplitOptions.RemoveEmptyEntries) ?? [];

    /// <summary>
    /// "Mill_Level" with the end "_Level" gives the key "Mill". Without a match the key is empty
    /// and the result false.
    /// </summary>
    static bool TryCut(string name, string end, out string key)
    {
        var isSo = name.EndsWith(end, StringComparison.Ordinal);
        key = isSo ? name[..^end.Length] : "";
        return isSo;
    }
}
