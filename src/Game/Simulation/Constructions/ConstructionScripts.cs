using System.Numerics;

namespace Grellix.Game;

/// <summary>On a building: where its sign hangs, and its close-up view.</summary>
public sealed class ConstructionConfig : Script
{
    public Vector3 worldUiOffset;
    public VirtualCamera? virtualCamera;

    /// <summary>Where the player's creature is seen whole beside it, if it can't step out of the picture.</summary>
    public Transform? stage;

    /// <summary>Closes the ground below its walls. Where nothing is built yet, one walks.</summary>
    public GroundBlocker? walls;
}

public sealed class ConstructionVisualLevelProvider : EntityProvider<ConstructionVisualLevelComponent>
{
    public ConstructionVisualLevelProvider() => component.activeLevel = -1; // so that the first level is shown, too

    protected override void OnCreated()
    {
        component.levels ??= [];
        component.levelVfx ??= [];
    }
}
