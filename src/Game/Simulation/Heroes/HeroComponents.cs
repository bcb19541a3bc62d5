using System.Numerics;

namespace Grellix.Game;

/// <summary>A creature that catches: the player's or a bot.</summary>
public struct HeroComponent
{
    /// <summary>An inactive one keeps its entity, but obeys no input and catches nothing.</summary>
    public bool active;
    public Entity selfEntity;
    public HeroModel model;

    /// <summary>Its tentacles, in the order in which they grew.</summary>
    public List<Entity> currentRods;
    public Config config;

    public readonly Vector3 position => selfEntity.Get<PositionComponent>().position;

    public readonly Vector3 velocity => selfEntity.TryGet<VelocityComponent>(out var own) ? own.velocity : default;

    public readonly float scale => selfEntity.Get<ScaleComponent>().scale;

    /// <summary>How a caught unit flies into it.</summary>
    public struct Config
    {
        public float unitJumpAnimationEndOffsetY;
        public float unitJumpAnimationHeight;
    }
}

/// <summary>The hero to whom this part belongs. A hero belongs to itself.</summary>
public struct OwnerHeroComponent
{
    public Entity ownerHeroEntity;
}

public struct MinigamePlayerHeroMarker;

/// <summary>Some of its tentacles hold a unit.</summary>
public struct HeroIsFishingMarker
{
    public List<Entity> activeRods;
}

/// <summary>One sees how far its tentacles reach.</summary>
public struct ReachShownMarker;

/// <summary>There is something to catch, but no room for it.</summary>
public struct HeroAttackBlockedByCargoMarker;

/// <summary>Its tentacles hold nobody.</summary>
public struct BlockFishingForHeroMarker
{
    /// <summary>A blow has shaken them off for so many seconds. 0: until somebody says otherwise.</summary>
    public float shakenFor;
}

/// <summary>Wants to know whether the player is near.</summary>
public struct PlayerNearbyTrackerComponent
{
    public Vector3 position;
    public float activationDistance;
}

/// <summary>The player is near. Kept up to date for those with <see cref="PlayerNearbyTrackerComponent"/>.</summary>
public struct PlayerNearbyMarker;

/// <summary>A blob of shade below the entity, at a fixed height.</summary>
public struct ShadowSourceComponent
{
    public float shadowOffsetY;
    public float shadowScale;
    public bool scaleWithParent;
}
