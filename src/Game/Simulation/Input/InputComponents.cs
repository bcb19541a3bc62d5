using System.Numerics;

namespace Grellix.Game;

/// <summary>Where the player wants an entity to go: x sideways, z forward.</summary>
public struct InputComponent
{
    public Vector3 input;
    public bool active;
}

public struct BlockUserInputMarker;

/// <summary>The on-screen stick was moved.</summary>
public struct JoystickMoveEventData;

/// <summary>The on-screen stick was released.</summary>
public struct JoystickDropEventData;
