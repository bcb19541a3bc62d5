/*
 * Joins the quest table with the saved quest data and gives the quests out as lists: all of them,
 * those of the current location, and those the quest list offers. The two narrower lists are
 * filtered from AllValues, so the table's order holds wherever nothing else sorts. The constructor
 * only sets the lists up; Initialize registers two numbers for formulas, the finished quests and
 * how many the first gate asks for. The module registers ReachableConstructions before it installs
 * the quests.
 */
namespace Grellix.Domain;

/// <summary>All quests, in the order of their table.</summary>
public sealed class QuestsModel : KeyedSingleInstanceModel<QuestDef, QuestData, QuestModel>
{
    const string FirstGate = "Quest_Gate_FTUE";
    const int DefaultGateUnlockRequiredCount = 7;

    readonly LookupCollection<QuestDef> questDefs;
    readonly AppSharedFormulaContext formulas;
    readonly Computed<List<QuestModel>> allValues, locationQuests, availableQuests;

    public QuestsModel(
        Lifetime lifetime, Func<QuestDef, QuestData, QuestModel> factory, LookupCollection<QuestDef> defs, GameData gameData, AppSharedFormulaContext formulas)
        : base(lifetime, factory, defs, gameData.Quests.Lookup)
    {
        questDefs = defs;
        this.formulas = formulas;
        // A definition without a model gives null, which OfType drops, so this list can be shorter
        // than the table but has no holes.
        allValues = new(lifetime, () => [.. defs.Items.Select(def => TryGet(def.key, out var quest) ? quest : null).OfType<QuestModel>()]);
        locationQuests = new(lifetime, () => AllValues.FindAll(quest => quest.Location == gameData.CurrentLocation.Value && quest.IsEnabled));
        // False sorts before true, so the negated IsInProgress puts running quests first. A lower
        // UiPriority then comes earlier, and ties keep the table's order. A started quest needs no
        // reachable place to stay on offer.
        availableQuests = new(lifetime, () =>
        [
            .. AllValues
                .Where(static quest => !quest.IsMainQuest && !quest.IsFinished && quest.CanStart && quest.IsEnabled && !quest.ExcludeInNewUiWin
                    && (quest.IsStarted || quest.IsReachableByPlayer()))
                .OrderBy(static quest => !quest.IsInProgress).ThenBy(static quest => quest.UiPriority),
        ]);
    }

    public List<QuestModel> AllValues => allValues.Value;

    /// <summary>The big quest behind all others. None: it is done.</summary>
    public QuestModel? Aim => AllValues.Find(static quest => quest is { IsMainQuest: true, ExcludeInNewUiWin: false, IsEnabled: true, IsFinished: false });

    /// <summary>Those of the place where the player is.</summary>
    public List<QuestModel> LocationQuests => locationQuests.Value;

    public override void Initialize()
    {
        base.Initialize();
        formulas.RegisterVariable("CompletedQuestsCount", GetCompletedQuestsCount);
        formulas.RegisterVariable("Gate_Quest_Unlock_Required_Count", GetGateUnlockRequiredCount);
    }

    /// <summary>What the quest list offers: what runs first, then by rank.</summary>
    public List<QuestModel> GetAllAvailableQuests() => availableQuests.Value;

    /// <summary>
    /// Null also comes back for a quest that exists but isn't on offer, so this is no plain lookup
    /// by key.
    /// </summary>
    public QuestModel? FindAvailable(string? key) => GetAllAvailableQuests().Find(quest => quest.QuestKey == key);

    /// <summary>The quest of the gate that counts them isn't one of them.</summary>
    public BigDouble GetCompletedQuestsCount() => AllValues.Count(static quest => quest.IsFinished && quest.QuestKey != FirstGate);

    /// <summary>
    /// A missing gate or a count below 1 falls back to the default: 0 gives 7, while 3 stays 3.
    /// </summary>
    public BigDouble GetGateUnlockRequiredCount() =>
        questDefs.TryGet(FirstGate, out var gate) && gate.gateUnlockRequiredQuestCount >= 1 ? gate.gateUnlockRequiredQuestCount : DefaultGateUnlockRequiredCount;
}

public sealed class QuestsModule : KeyedModelModule<QuestDef, QuestData, QuestModel, QuestsModel>
{
    public override void Setup(ModuleSetup module)
    {
        base.Setup(module);
        module.Provides<ReachableConstructions>();
    }

    public override async Task Install(Resolver resolver)
    {
        await resolver.Register<ReachableConstructions>().ToAsync<ReachableConstructions>();
        await base.Install(resolver);
    }
}
