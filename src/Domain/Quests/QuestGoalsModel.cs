namespace Grellix.Domain;

/// <summary>The goals of all quests.</summary>
public sealed class QuestGoalsModel(Lifetime lifetime, Func<QuestDef, QuestData, QuestGoalModel> factory, LookupCollection<QuestDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<QuestDef, QuestData, QuestGoalModel>(lifetime, factory, defs, gameData.Quests.Lookup)
{
    /// <summary>What the line at the top asks for is done, and waits to be handed in.</summary>
    public bool IsFollowedDone => gameData.IsAnyQuestTracked() && TryGet(gameData.TrackedQuestKey.Value!, out var followed) && followed.HasEnoughWithCargo;
}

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
        await resolver.Register<QuestGiversModel>().ToAsync<QuestGiversModel>();
    }
}
