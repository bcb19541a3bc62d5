namespace Grellix.Game;

/// <summary>Shows at each building that gives quests whether there is something to take or to hand in. What the line at the top pays anywhere calls nobody there. Whoever stands at a home has taken what is new there: the list has it, and its button hops.</summary>
public sealed class QuestNotifySystem(World world, QuestGiversModel givers, QuestGoalsModel goals, TutorialsModel tutorials) : GameSystem
{
    /// <summary>Of the tutorial.</summary>
    const int FirstStage = 2;

    readonly Filter open = world.Filter.With<ConstructionComponent>().With<OpenSignMarker>().Build();
    readonly Filter marked = world.Filter.With<ConstructionComponent>().With<QuestNotifierComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in marked)
        {
            ref var marks = ref entity.Get<QuestNotifierComponent>();
            var giver = givers.Get(entity.Get<ConstructionComponent>().model.Key);
            var notice = giver.Notice;
            marks.markerRoot?.Active = !BuildingMarks.HasNone(entity);
            marks.canFinishRoot.Active = notice == QuestNotice.CanFinish && !goals.Get(giver.Quest!.QuestKey).CanHandInAnywhere;
            marks.canNotFinishRoot.Active = notice == QuestNotice.CanNotFinish;
            marks.canStartRoot.Active = notice == QuestNotice.CanStart;
            marks.canNotStartRoot.Active = notice == QuestNotice.CanNotStart;
            if (marks.isScaled || giver.Quest is not { } quest) continue;
            marks.isScaled = true;
            foreach (var root in (ReadOnlySpan<SceneObject>)[marks.canFinishRoot, marks.canNotFinishRoot, marks.canStartRoot, marks.canNotStartRoot])
                root.Transform.LocalScale *= quest.NotifiersScaleFactor;
        }

        if (tutorials.CurrentTutorialUIStage >= FirstStage && open.TryFirst(out var home) && home.Get<ConstructionComponent>().model is var building && building.AdditionalWorldUIKeys.Contains(CoreConstants.WorldUIKeys.BASE)
            && givers.Get(building.Key).Notice == QuestNotice.CanStart) TakeQuests(building.Key);
    }

    void TakeQuests(string home)
    {
        foreach (var quest in givers.Get(home).Quests.ToList())
            if (quest.ConstructionStart == home) world.Execute(new StartQuestCommand(quest.QuestKey));
    }
}

/// <summary>Takes the sign from buildings that are there for quests alone and have none now.</summary>
public sealed class QuestInactiveSystem(World world, QuestGiversModel givers) : GameSystem
{
    readonly Filter questBuildings = world.Filter.With<ConstructionComponent>().With<ConstructionQuestComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in questBuildings)
        {
            var isUsed = false;
            foreach (var quest in givers.Get(entity.Get<ConstructionComponent>().model.Key).Quests) isUsed |= quest.ShowAlways || quest is { IsFinished: false, IsActive: true };
            if (isUsed) entity.Remove<ConstructionInactiveMarker>();
            else if (!entity.Has<ConstructionInactiveMarker>()) entity.Set<ConstructionInactiveMarker>();
        }
    }
}
