using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Game;

/// <summary>A place where a booster shows up.</summary>
public struct BoosterSpawnerComponent
{
    public Vector3 worldUiOffset;
    public Vector3 position;
    public BoosterSpawnModel model;
}

/// <summary>What can be taken there, and the ring within which it is offered.</summary>
public struct BoosterSpawnerItemComponent
{
    public SceneObject spawnItem;
    public SceneObject spawnArea;

    /// <summary>Both can be tapped.</summary>
    public SceneObject bubble, price;

    /// <summary>Where the price stands as long as nobody is there.</summary>
    public Vector3 priceInFront;

    /// <summary>What one sees of the bubble.</summary>
    public Picture[] skin;
}

public sealed class BoosterSpawnerItemProvider : EntityProvider<BoosterSpawnerItemComponent>
{
    protected override void Initialize() => (Data.priceInFront, Data.skin) = (Data.price.Transform.LocalPosition, [.. Data.bubble.GetAllBelow<Picture>(inactive: true)]);
}

/// <summary>Shows developers how near one must come.</summary>
public struct DebugBoosterSpawnerComponent
{
    public SceneObject radius;
}

public sealed class DebugBoosterSpawnerProvider : EntityProvider<DebugBoosterSpawnerComponent>;

/// <summary>On the object of such a place. Its animator hears "Open" and "Destroy".</summary>
public sealed class BoosterSpawnerConfig : Script
{
    public Vector3 worldUiOffset;
    public Animator animator = null!;
}

/// <summary>On the player's creature: what one sees when it takes a booster, and as long as that works. None of it need be there.</summary>
public struct HeroBoosterEffectsComponent
{
    public Particles? BoosterCollectedGeneralEffect, BoosterCollectedCargoEffect, BoosterCollectedCatchingSpeedEffect, BoosterCollectedMoveSpeedEffect, BoosterCollectedRadiusEffect;
    public SceneObject? BoosterCargoFeedback, BoosterCatchingSpeedFeedback, BoosterMoveSpeedFeedback, BoosterRadiusFeedback;
    public Trail? BoosterMoveSpeedFeedbackLineRenderer;
}

public sealed class HeroBoosterEffectsProvider : EntityProvider<HeroBoosterEffectsComponent>;
