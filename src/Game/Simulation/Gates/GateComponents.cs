using System.Numerics;

namespace Grellix.Game;

/// <summary>A gate that opens for good: as soon as its conditions hold, or the stage behind it is reached.</summary>
public struct GateComponent
{
    public string? condition;

    /// <summary>If there is one, both must hold.</summary>
    public string? condition2;

    /// <summary>For the analytics.</summary>
    public string doorName;

    /// <summary>The achievement that its sign names. Without one it is the condition.</summary>
    public string? achieveKey;

    /// <summary>Formulas that say what its sign shows: that quests open it, or how many of them.</summary>
    public string? isQuestGateCondition, isQuestCountGateCondition;

    /// <summary>What sinks into the ground.</summary>
    public Transform door;

    /// <summary>It opens in passing.</summary>
    public bool withoutCameraFocus;
    public bool isTutorial;

    public bool isOpened;

    /// <summary>It has opened while the player was elsewhere. It does so once more when he comes there.</summary>
    public bool isUnseen;
    public Vector3 position;
    internal Func<bool> areConditionsMet;
    internal bool isQuestGateUiResolved, isQuestCountGateUiResolved;
}

public sealed class GateProvider : StandingProvider<GateComponent>
{
    const float SignDistance = 40;

    protected override void Initialize()
    {
        var formulas = App.Current!.Container.Get<AppSharedFormulaContext>();
        var conditions = new[] { component.condition, component.condition2 }.Where(static text => !string.IsNullOrWhiteSpace(text)).Select(Compile).ToList();
        Data.areConditionsMet = () => conditions.Count > 0 && conditions.TrueForAll(static condition => condition());
        Data.isQuestGateUiResolved = !string.IsNullOrWhiteSpace(component.isQuestGateCondition) && Compile(component.isQuestGateCondition)();
        Data.isQuestCountGateUiResolved = !string.IsNullOrWhiteSpace(component.isQuestCountGateCondition) && Compile(component.isQuestCountGateCondition)();
        Data.position = Transform.Position;
        StandHere(SignDistance);

        Func<bool> Compile(string? text)
        {
            var value = new FormulaPredicate(text!.Trim()).Compile(formulas); // what the context compiles itself outlives the place
            return () => value() != BigDouble.Zero;
        }
    }
}

/// <summary>On a gate: the stage that opens it.</summary>
public struct GateZoneComponent
{
    public string zoneKey;
}

public sealed class GateZoneProvider : EntityProvider<GateZoneComponent>;

/// <summary>Its door is out of the way, or goes there. Its sign has nothing more to say.</summary>
public struct OpenedMarker;

/// <summary>A gate that is opened for a while.</summary>
public struct GateTimerComponent
{
    public string key;
    public Transform door;

    /// <summary>Where its sign stands.</summary>
    public Vector3 worldUiOffset;

    /// <summary>The land in which it doesn't close on the creature: its middle, seen from the gate, and its size.</summary>
    public Vector3 centerOfZone, zoneSize;

    public bool isOpened;
    public Vector3 position;
    internal GateTimerModel model;
}

public sealed class GateTimerProvider : StandingProvider<GateTimerComponent>
{
    protected override void Initialize()
    {
        var model = App.Current!.Container.Get<GateTimersModel>().Get(component.key);
        (Data.model, Data.position) = (model, Transform.Position);
        StandHere(model.Radius);
        if (model.IsInfinity) Entity.Set<InfinityTimerMarker>();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (Entity.IsAlive && Entity.Has<InfinityTimerMarker>()) Entity.Remove<InfinityTimerMarker>();
    }
}

/// <summary>Once open, the gate stays so.</summary>
public struct InfinityTimerMarker;

/// <summary>Says something about a gate, or about what lies there.</summary>
public struct GateDescriptionComponent
{
    public string gateKey;

    /// <summary>So near one reads it. 0: as near as any board.</summary>
    public float within;
    public Vector3 position;
}

public sealed class GateDescriptionProvider : StandingProvider<GateDescriptionComponent>
{
    /// <summary>From farther away one wouldn't know which board speaks.</summary>
    const float ReadingDistance = 25;

    protected override void Initialize()
    {
        Data.position = Transform.Position;
        StandHere(component.within > 0 ? component.within : ReadingDistance);
    }
}

/// <summary>How all doors move: straight down into the ground, and back.</summary>
static class GateDoor
{
    const float Depth = 25, Seconds = 1.5f;

    public static void Sink(Transform door) => Move(door, -Depth);

    public static void Rise(Transform door)
    {
        door.LocalPosition = door.LocalPosition with { Y = -Depth };
        door.Object.Active = true;
        Move(door, 0);
    }

    /// <summary>As if it had never sunk.</summary>
    public static void PutBack(Transform door)
    {
        Finish(door, isOpen: false);
        door.LocalPosition = door.LocalPosition with { Y = 0 };
    }

    public static void Finish(Transform door, bool isOpen)
    {
        Tween.CompleteAll(door);
        door.Object.Active = !isOpen;
    }

    static void Move(Transform door, float height) => door.MoveLocalAxisTo(Axis.Y, height, Seconds);
}
