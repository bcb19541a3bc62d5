using System.Numerics;

namespace Grellix.Game;

public struct ConstructionComponent
{
    public Vector3 worldUiOffset;
    public Vector3 position;
    public ConstructionModel model;

    /// <summary>Whose sign it bears: the construction that it opens, or its own.</summary>
    public ConstructionModel labelModel;
}

/// <summary>Takes home deliveries.</summary>
public struct BaseMarker;

/// <summary>Bots sell here.</summary>
public struct UpgradesConstructionComponent;

/// <summary>The home to which the player is shown the way.</summary>
public struct BasePointMarker;

/// <summary>Where the player's creature comes back to life.</summary>
public struct RespawnPointMarker;

/// <summary>No quest uses it now.</summary>
public struct ConstructionInactiveMarker;

/// <summary>Its close-up view.</summary>
public struct ConstructionVirtualCameraComponent
{
    public VirtualCamera virtualCamera;
}

/// <summary>A size that follows a formula.</summary>
public struct ScaleFormulaValueComponent
{
    public float value;
}

/// <summary>A look for each level: one is shown before it is built, another one at each level.</summary>
public struct ConstructionVisualLevelComponent
{
    public int activeLevel;
    public SceneObject? beforeBuildObject;
    public List<SceneObject> levels;

    /// <summary>Played when the level is reached.</summary>
    public List<SceneObject> levelVfx;

    /// <summary>How high the camera sees its look. Marks stand above it.</summary>
    internal float top;

    /// <summary>What stands around its middle, in its usual size.</summary>
    internal Bounds walls;
}
