using System.Numerics;

namespace Grellix.Game;

/// <summary>A building that is there for quests alone. While it has none, it has no sign.</summary>
public struct ConstructionQuestComponent;

/// <summary>The quest pointer leads here.</summary>
public struct QuestPointerTargetMarker
{
    /// <summary>What lies there.</summary>
    public string picture;
}

/// <summary>The mark of a building with quests, seen from afar: one root for each <see cref="QuestNotice"/>.</summary>
public struct QuestNotifierComponent
{
    public SceneObject canFinishRoot, canNotFinishRoot, canStartRoot, canNotStartRoot;

    /// <summary>What holds them. Whoever stands there sees the sign instead.</summary>
    public SceneObject? markerRoot;

    internal bool isScaled;
}

public sealed class QuestNotifierProvider : EntityProvider<QuestNotifierComponent>;

/// <summary>What a building shows of the goals that were reached there.</summary>
public struct QuesterObjectsComponent
{
    public List<QuestObject> questObjects;

    /// <summary>One look for each number of reached goals of its first quest, from none on.</summary>
    public List<QuesterGoalRootConfig> achievedGoalsProgressRoots;
}

/// <summary>Shown once a goal has been reached.</summary>
public sealed class QuestObject
{
    public string questGoalKey = "";
    public SceneObject activeRoot = null!;

    /// <summary>Stands there until then.</summary>
    public SceneObject? inactiveRoot;

    /// <summary>Switched on when that happens before the player's eyes.</summary>
    public SceneObject? enableOnAchieve;
}

/// <summary>On the object of one such look.</summary>
public sealed class QuesterGoalRootConfig : Script
{
    /// <summary>Switched on when the player sees it for the first time.</summary>
    public SceneObject[] firstTimeAchievedBehaviours = [];
}

public sealed class QuesterObjectsProvider : EntityProvider<QuesterObjectsComponent>
{
    protected override void OnCreated()
    {
        component.questObjects ??= [];
        component.achievedGoalsProgressRoots ??= [];
    }
}

/// <summary>Something in the place that comes or goes with a quest. It stands on an object around its root, which stays active.</summary>
public struct QuestObjectComponent
{
    public string questKey;
    public SceneObject root;
    public Script[]? behaviours;

    /// <summary>Behaviours are on while the root is off.</summary>
    public bool reverseBehaviour;

    /// <summary>Gone for good when the quest is finished.</summary>
    public SceneObject[]? destroyOnFinish;
    public float destroyOnFinishDelay;
    public Engine.Shapes.Particles? particleEffect;
    public bool disableOnStart, activateOnQuestEnable, activateOnStartQuest, activateOnFinishQuest, deactivateOnStartQuest, deactivateOnFinishQuest;

    /// <summary>Only what happens before the player's eyes counts.</summary>
    public bool onlyFirstTime;
}

public sealed class QuestObjectProvider : EntityProvider<QuestObjectComponent>
{
    protected override void Initialize() => QuestObjectSystem.Switch(Data, !Data.disableOnStart);
}

/// <summary>Something that has another colour while its quest runs.</summary>
public struct QuestRendererComponent
{
    public string questKey;
    public Renderer renderer;

    /// <summary>Also while the quest can be taken.</summary>
    public bool enableWhenCanBeStarted;
    public Color activeColor, inactiveColor;
}

public sealed class QuestRendererProvider : EntityProvider<QuestRendererComponent>;

/// <summary>An area that does something when the creature enters it for the first time.</summary>
public struct QuestTriggerComponent
{
    public string questKey;

    /// <summary>Counts the areas of a quest.</summary>
    public int triggerIndex;
    public float radius;

    /// <summary>Shows the area until then.</summary>
    public SceneObject root;

    /// <summary>One after the other.</summary>
    public SequencePlayer[]? sequencePlayers;
    public SceneObject[]? disableObjectRoot, enableObjectRoot;

    /// <summary>After a restart the last of them has been played.</summary>
    public bool playLastOnActivated;
    public bool setObjectsStateOnTrigger;
}

public sealed class QuestTriggerProvider : StandingProvider<QuestTriggerComponent>;

/// <summary>Starts anew whenever a quest is finished at its building.</summary>
public struct QuesterCollectionNotifiersComponent
{
    public SceneObject toggleOnAnyFinished;
}

public sealed class QuesterCollectionNotifiersProvider : EntityProvider<QuesterCollectionNotifiersComponent>;

/// <summary>A unit that pays something for a running quest. Bots leave it to the player.</summary>
public struct ActiveQuestUnitMarker;

/// <summary>Walks from a finished quest's building to where its goal is.</summary>
public struct QuestUnitComponent
{
    public Vector3 target;
    public Transform transform;
    public SceneObject visualRoot;
    public NavAgent agent;
    public string questKey;
    public float reachedTargetTime;
    public bool isReachedTarget;

    /// <summary>Then it has arrived, wherever it got stuck.</summary>
    public float latestArrival;
}

/// <summary>On the template of a quest's unit.</summary>
public sealed class QuestUnitConfig : Script
{
    public SceneObject visualRoot = null!;
    public NavAgent agent = null!;
}

/// <summary>Comes out of a caught unit and runs to where that was.</summary>
public struct SpecialQuestUnitComponent
{
    public Vector3 target;
    public float speed;
    public Transform transform;
}
