/*
 * Brings what stands in the place in line with the quests: objects and looks at buildings, things
 * that come and go, colours, feasts and areas to walk into. Goals, things and areas are handled in
 * two ways. The callback that Wake hands to EntityStates restores what the quests already say,
 * without the effects of a first time. After that, Update reacts to events or to the creature's
 * arrival and lets the player see the change. Colours are set in every Update, and feasts only
 * follow finished quests.
 */
namespace Grellix.Game;

/// <summary>Shows at a building which goals of its quests have been reached.</summary>
public sealed class QuestGoalCheckingSystem(World world, QuestsModel quests) : GameSystem
{
    readonly Filter questers = world.Filter.With<ConstructionComponent>().With<QuesterObjectsComponent>().Build();
    readonly EventStream<QuestGoalAchievedEvent> achieved = world.Events<QuestGoalAchievedEvent>();

    EntityStates<bool>? shown;

    public override void Wake() => shown = EntityStates(questers, entity =>
    {
        ShowGoals(entity, firstTime: false);
        ShowProgress(entity, firstTime: false);
        return true;
    });

    public override void Update(float dt)
    {
        shown!.Process();
        foreach (var goal in achieved)
        {
            // Goes first, with the effects. The call below shows the same goals without them, and
            // once it had switched the objects on, ShowGoals would no longer take them for new.
            foreach (var entity in questers)
                if (entity.Get<ConstructionComponent>().model.Key == goal.questerKey) ShowGoals(entity, firstTime: true);
            ActivateQuesterAchievedByKey(goal.questerKey, firstTime: false);
        }
    }

    /// <summary>Shows the look that belongs to the number of reached goals.</summary>
    /// <param name="questerKey">The building.</param>
    /// <param name="firstTime">Whether the player sees it now, with all that belongs to it.</param>
    public void ActivateQuesterAchievedByKey(string? questerKey, bool firstTime)
    {
        // With firstTime the effects of the look come on as well. Without it they are switched
        // off, even if they were on.
        foreach (var entity in questers)
        {
            if (entity.Get<ConstructionComponent>().model.Key != questerKey) continue;
            ShowGoals(entity, firstTime);
            ShowProgress(entity, firstTime);
        }
    }

    /// <summary>Lets what a goal has brought be missing until the player looks there, or lets it come.</summary>
    /// <returns>How it comes.</returns>
    public SequencePlayer? Deliver(Entity quester, string goalKey, bool isThere)
    {
        if (!quester.TryGet<QuesterObjectsComponent>(out var objects) || objects.questObjects.Find(one => one.questGoalKey == goalKey) is not { } brought) return null;
        brought.activeRoot.Active = isThere;
        brought.inactiveRoot?.Active = !isThere;
        brought.enableOnAchieve?.Active = isThere;
        // Null if the goal has nothing to switch on, or if that has no sequence. The caller then
        // has nothing to wait for.
        var arrival = brought.enableOnAchieve?.Get<SequencePlayer>();
        if (!isThere || arrival is null) return arrival;
        // It may have been played before, so it is wound back before it starts.
        arrival.Time = 0;
        arrival.Play();
        arrival.Evaluate();
        return arrival;
    }

    /// <summary>A goal's object stands if any quest that is handed in there has reached it, and nobody is still carrying it.</summary>
    void ShowGoals(Entity entity, bool firstTime)
    {
        var key = entity.Get<ConstructionComponent>().model.Key;
        foreach (var one in entity.Get<QuesterObjectsComponent>().questObjects)
        {
            // A goal's key can also be the key of a quest. Then the object is missing until that
            // quest's animation is finished, even if GoalsAchieved has the goal already. A key
            // that no quest has needs only the second half.
            var isAchieved = !(quests.TryGet(one.questGoalKey, out var part) && !part.IsAnimationFinished) && quests.AllValues.Exists(quest => quest.ConstructionFinish == key && quest.Data.GoalsAchieved.Contains(one.questGoalKey));
            // Has to come before the next line: that the root is still off is the only sign that
            // the goal is new.
            if (firstTime && isAchieved && !one.activeRoot.Active) one.enableOnAchieve?.Active = true;
            one.activeRoot.Active = isAchieved;
            one.inactiveRoot?.Active = !isAchieved;
        }
    }

    void ShowProgress(Entity entity, bool firstTime)
    {
        var key = entity.Get<ConstructionComponent>().model.Key;
        var looks = entity.Get<QuesterObjectsComponent>().achievedGoalsProgressRoots;
        // The first quest found that ends here does the counting, and the count is the index of
        // the look. Of three looks, no goal shows the first and two goals show the last. With
        // three goals there is no look left, so all stay as they are, as they do without a quest.
        if (quests.AllValues.Find(quest => quest.ConstructionFinish == key)?.Data.GoalsAchieved.Count is not { } reached || reached >= looks.Count) return;
        for (var i = 0; i < looks.Count; i++) looks[i].Object.Active = i == reached;
        foreach (var effect in looks[reached].firstTimeAchievedBehaviours) effect.Active = firstTime;
    }
}

/// <summary>Lets things of the place come and go with their quests.</summary>
public sealed class QuestObjectSystem(World world, QuestsModel quests, GameData gameData) : GameSystem
{
    readonly Filter objects = world.Filter.With<QuestObjectComponent>().Build();
    readonly EventStream<QuestStartedEvent> started = world.Events<QuestStartedEvent>();
    readonly EventStream<QuestFinishedEvent> finished = world.Events<QuestFinishedEvent>();
    readonly EventStream<TutorialProgressUpdateEvent> learnt = world.Events<TutorialProgressUpdateEvent>();

    EntityStates<bool>? shown;

    public static void Switch(in QuestObjectComponent one, bool isOn)
    {
        one.root.Active = isOn;
        // With reverseBehaviour the two are opposed: root on gives true ^ true, so the behaviours
        // go off.
        foreach (var behaviour in one.behaviours ?? []) behaviour.Enabled = isOn ^ one.reverseBehaviour;
    }

    /// <summary>What has just set out because the quest was finished, in the land where the player is.</summary>
    public Entity FindLeaving(string questKey)
    {
        foreach (var entity in objects)
        {
            if (entity.Get<QuestObjectComponent>() is not { onlyFirstTime: true, activateOnFinishQuest: true, root: var root } one || one.questKey != questKey) continue;
            if (CoreConstants.LocationZones.LandAt(root.Transform.Position) != gameData.GetPlayerLocation()) continue;
            // Gives the entity an object and a position, so that it can be followed like others
            // that have them. The position is the one it has at this moment.
            entity.Set(new SceneObjectComponent { sceneObject = root });
            entity.Set(new PositionComponent { position = root.Transform.Position });
            return entity;
        }

        // Nothing has set out: the caller gets an empty entity and has to reckon with it.
        return default;
    }

    public override void Wake() => shown = EntityStates(objects, entity =>
    {
        Show(entity.Get<QuestObjectComponent>(), firstTime: false);
        return true;
    });

    public override void Update(float dt)
    {
        shown!.Process();
        // The events only say that something has changed, not what. All things are then gone
        // through, which does no harm to those already right: they are switched to the state they
        // have, and particles play only where the root was off.
        if (started.IsEmpty && finished.IsEmpty && learnt.IsEmpty) return;
        foreach (var entity in objects) Show(entity.Get<QuestObjectComponent>(), firstTime: true);
    }

    void Show(in QuestObjectComponent one, bool firstTime)
    {
        var quest = quests.Get(one.questKey);
        // Stands before the return below, so that old things also vanish when a finished quest is
        // merely restored. Show comes by here again at later events, hence the question whether
        // they still live.
        if (quest.IsFinished)
            foreach (var old in one.destroyOnFinish ?? [])
                if (old.IsAlive) old.Destroy(one.destroyOnFinishDelay);
        if (!firstTime && one.onlyFirstTime) return;

        // The first case that fits wins: a thing that is to come and to go with the finish stays
        // on if its quest is enabled. If none fits, it is left as it is.
        switch (quest)
        {
            case { IsEnabled: true, IsInProgress: true } when one.activateOnStartQuest:
            case { IsEnabled: true, IsFinished: true } when one.activateOnFinishQuest:
                if (!one.root.Active) one.particleEffect?.Play();
                Switch(one, true);
                break;
            case { IsEnabled: true, IsInProgress: true } when one.deactivateOnStartQuest:
            case { IsFinished: true } when one.deactivateOnFinishQuest:
            case { IsEnabled: false } when one.activateOnQuestEnable:
                Switch(one, false);
                break;
        }
    }
}

/// <summary>Gives things another colour while their quest runs.</summary>
public sealed class QuestRendererSystem(World world, QuestsModel quests) : GameSystem
{
    readonly Filter renderers = world.Filter.With<QuestRendererComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in renderers)
        {
            ref var one = ref entity.Get<QuestRendererComponent>();
            var quest = quests.Get(one.questKey);
            // A quest that could be taken but hasn't been gives the active colour only with
            // enableWhenCanBeStarted. One in progress always does.
            one.renderer.color = quest.IsInProgress || (one.enableWhenCanBeStarted && quest is { CanStart: true, IsStarted: false }) ? one.activeColor : one.inactiveColor;
        }
    }
}

/// <summary>Lets a building rejoice whenever a quest is finished there. The creature does so wherever it is.</summary>
public sealed class QuesterCollectionNotifiersSystem(World world) : GameSystem
{
    readonly Filter questers = world.Filter.With<QuesterCollectionNotifiersComponent>().Build();
    readonly EventStream<QuestFinishedEvent> finished = world.Events<QuestFinishedEvent>();

    public override void Update(float dt)
    {
        foreach (var quest in finished) Rejoice(quest.constructionKey);
    }

    public void Rejoice(string? constructionKey)
    {
        // What has no building, such as the creature, rejoices at every key.
        foreach (var entity in questers)
            if (!entity.TryGet<ConstructionComponent>(out var building) || building.model.Key == constructionKey) Restart(entity.Get<QuesterCollectionNotifiersComponent>().toggleOnAnyFinished);
    }

    static void Restart(SceneObject feast)
    {
        // The feast stays on after the last time, and switching on what is on starts nothing. So
        // it goes off first.
        feast.Active = false;
        feast.Active = true;
    }
}

/// <summary>Areas that do something when the creature enters them for the first time.</summary>
public sealed class QuestTriggerSystem(World world, QuestsModel quests) : GameSystem
{
    readonly Filter triggers = world.Filter.With<QuestTriggerComponent>().Build();
    readonly Filter entered = world.Filter.With<QuestTriggerComponent>().With<PlayerNearbyMarker>().Build();

    EntityStates<bool>? known;

    public override void Wake() => known = EntityStates(triggers, entity =>
    {
        TakeUp(entity, entity.Get<QuestTriggerComponent>());
        return true;
    });

    public override void Update(float dt)
    {
        known!.Process();
        foreach (var entity in entered)
        {
            // Without its marker the area is no longer among the entered ones, so it fires once
            // and not in every frame.
            Forget(entity);
            var trigger = entity.Get<QuestTriggerComponent>();
            // Isn't waited for: the objects change and the trigger is recorded while the first
            // sequence is still running.
            Play(trigger.sequencePlayers ?? []).Forget();
            if (trigger.setObjectsStateOnTrigger) SetObjects(trigger);
            world.Execute(new SetQuestTriggerCommand(trigger.questKey, trigger.triggerIndex));
            trigger.root.Active = false;
        }
    }

    /// <summary>One that fired in an earlier session stays so.</summary>
    void TakeUp(Entity entity, in QuestTriggerComponent trigger)
    {
        var fired = quests.Get(trigger.questKey).Data.QuestTriggers;
        // The list grows as areas are met: with two entries, the area with index 2 has none yet.
        // The next line reads the same list, so the command must have added the entry by then.
        if (fired.Count <= trigger.triggerIndex) world.Execute(new AddQuestTriggerCommand(trigger.questKey, trigger.triggerIndex));
        if (!fired[trigger.triggerIndex])
        {
            var place = trigger.root.Transform.Position;
            entity.Set(new PositionComponent { position = place });
            // From here on the area waits for the creature. Update takes it up as soon as it bears
            // PlayerNearbyMarker.
            entity.Set(new PlayerNearbyTrackerComponent { position = place, activationDistance = trigger.radius });
            return;
        }

        SetObjects(trigger);
        // The pattern also rules out a missing or empty array, so there is a last one to play.
        if (trigger is { playLastOnActivated: true, sequencePlayers: [.., var last] }) last.Play();
        trigger.root.Active = false;
    }

    static void Forget(Entity entity)
    {
        entity.Remove<PlayerNearbyTrackerComponent>();
        entity.Remove<PlayerNearbyMarker>();
    }

    static void SetObjects(in QuestTriggerComponent trigger)
    {
        foreach (var one in trigger.disableObjectRoot ?? []) one.Active = false;
        foreach (var one in trigger.enableObjectRoot ?? []) one.Active = true;
    }

    static async Task Play(SequencePlayer[] players)
    {
        foreach (var player in players)
        {
            if (!player.IsAlive) return; // the place was left
            player.Play();
            // Waits in unscaled time, whatever the speed of the game. With sequences of 2 and 3
            // seconds the second begins after 2, and the task ends after 5.
            await Wait.UnscaledSeconds(player.Length);
        }
    }
}
