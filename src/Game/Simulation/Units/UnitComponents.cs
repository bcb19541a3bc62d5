using System.Numerics;

namespace Grellix.Game;

/// <summary>A unit that lives in the world.</summary>
public struct UnitComponent
{
    public Entity selfEntity;
    public Entity spawnerEntity;
    public UnitModel model;
    public string spawnerKey;
    public StateMachine stateMachine;

    /// <summary>What tentacles have left of it. At 0 it is caught.</summary>
    public BigDouble currentHealth;
    public BigDouble currentArmor;
    public float lastArmorDamageTime;
    public float delayToAttack;

    /// <summary>The tentacles on it, of all heroes.</summary>
    public List<Entity> targetedRods;
    public bool isMinigame;
    public bool isMinigameBoss;
    public Vector3 healthBarOffset;
    public int spawnIndex;
    public float unitScale;

    public readonly int hitCount { get => model.HitCount; set => model.HitCount = value; }

    public readonly bool isCatching { get => model.IsCatching; set => model.IsCatching = value; }

    public readonly Vector3 position => selfEntity.TryGet<PositionComponent>(out var own) ? own.position : default;

    public readonly Quaternion rotation => selfEntity.TryGet<RotationComponent>(out var own) ? own.rotation : Quaternion.Identity;
}

/// <summary>What a unit does now.</summary>
public static class UnitFsmStates
{
    public struct Spawning
    {
        public float spawningTime;
    }

    public struct Patrol
    {
        public float calmSecondsLeft;

        public struct Idle
        {
            public float progress01;
        }

        public struct Walk
        {
            public bool escapingDone;
        }
    }

    public struct Attacking
    {
        public struct Melee
        {
            public bool playAttackAnimation;
        }

        public struct Range;

        public struct Chase;
    }

    public struct Escaping;

    public struct Scared
    {
        public float remainingTime;
    }

    public struct JumpingToHero
    {
        public Entity targetHero;
        public bool eatingAnim;
    }

    public struct Dead;
}

/// <summary>Some tentacle holds it, since this many seconds.</summary>
public struct UnitCatchingMarker
{
    public float catchingTime;
}

/// <summary>The last tentacle has let go after this many seconds.</summary>
public struct UnitAfterCatchingMarker
{
    public float catchingTime;
}

/// <summary>It is caught and flies to its catcher.</summary>
public struct UnitIsCatchedMarker
{
    public Entity catcherHeroEntityId;
}

public struct UnitHealthVisibleMarker
{
    public float duration;
}

public struct UnitDeadMarker;

public struct UnitArmorActiveMarker;

public struct UnitAdBlockedMarker;

/// <summary>It can't be caught for a while, because the last try took too long.</summary>
public struct BlockFishingTimerMarker
{
    public float time;
}

/// <summary>What this very unit pays besides what all of its kind pay.</summary>
public struct UnitExtraCurrencyComponent
{
    public Dictionary<string, BigDouble> extraCurrency;
}

/// <summary>Tentacles take on this look while they hold the unit.</summary>
public struct FishingRodMaterialEffect
{
    public Material material;
}
