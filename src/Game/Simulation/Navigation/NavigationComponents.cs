using System.Numerics;

namespace Grellix.Game;

/// <summary>Walks over the ground. The last speed is the one that the agent was told.</summary>
public struct NavMeshAgentComponent
{
    public NavAgent agent;
    public float lastSpeed;
}

/// <summary>Goes in straight lines, over everything.</summary>
public struct FlyingAgentComponent;

/// <summary>Asks an entity to go to a point.</summary>
public struct StartNavigationRequestComponent
{
    public Vector3 targetPoint;
    public bool updateDestination;
}

/// <summary>Asks an entity to stop where it is.</summary>
public struct ResetNavigationRequestComponent;

/// <summary>A walk under way. Who follows something moves the end point, and has the destination updated.</summary>
public struct NavigationInProgressMarker
{
    public Vector3 startPoint;
    public Vector3 endPoint;
    public float progress;
    public bool updateDestination;
}

/// <summary>The answer whether one point can be reached from another, until it is out of date.</summary>
public struct NavigationReachableMarker
{
    public bool isReachable;
    public float disposeTime;
    public Vector3 from;
    public Vector3 to;
}

/// <summary>Asks whether a point can be reached. An entity carries one answer: who needs one of its own asks under an entity of its own.</summary>
public struct NavigationReachableCheckRequestedEvent
{
    public Entity checkEntity;
    public Vector3 from;
    public Vector3 to;

    /// <summary>How many seconds the answer holds.</summary>
    public float disposeTime;
}

public sealed class NavMeshAgentProvider : EntityProvider<NavMeshAgentComponent>
{
    protected override void OnCreated() => component.agent ??= Object.Get<NavAgent>()!;
}
