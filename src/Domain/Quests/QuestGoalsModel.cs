/*
 * Keeps the quests' goal models, made from their definitions and saved data, and installs beside
 * them the model of quest givers, which reads those goals for each building's mark.
 */
namespace Grellix.Domain;

/// <summary>The goals of all quests.</summary>
public sealed class QuestGoalsModel(Lifetime lifetime, Func<QuestDef, QuestData, QuestGoalModel> factory, LookupCollection<QuestDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<QuestDef, QuestData, QuestGoalModel>(lifetime, factory, defs, gameData.Quests.Lookup);

public sealed class QuestsGoalsModule : KeyedModelModule<QuestDef, QuestData, QuestGoalModel, QuestGoalsModel>
{
    public override void Setup(ModuleSetup module)
    {
        base.Setup(module);
        module.Provides<QuestGiversModel>();
    }

    public override async Task Install(Resolver resolver)
    {
        await base.Install(resolver);
        // Comes after the base install because QuestGiversModel takes the QuestGoalsModel in its
        // constructor.
        await resolver.Register<QuestGiversModel>().ToAsync<QuestGiversModel>();
    }
}
