using System.Numerics;
using Grellix.Engine.Shapes;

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

    /// <summary>When its flight began.</summary>
    public double fleesSince;

    /// <summary>When it stumbled last.</summary>
    public double stumbledAt;

    /// <summary>When the last tentacle let go.</summary>
    public double releasedAt;

    /// <summary>The tentacles on it, of all heroes.</summary>
    public List<Entity> targetedRods;
    public bool isMinigame;
    public bool isMinigameBoss;
    public Vector3 healthBarOffset;
    public int spawnIndex;
    public float unitScale;

    /// <summary>How large one sees it, in its usual size: <see cref="UnitOutline"/>.</summary>
    public float outline;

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

/// <summary>Why somebody got away whom tentacles had nearly caught.</summary>
public enum SlipReason
{
    None,
    TooFar,
    TooStrong,
    NoRoom,
    TooFast,
    ColdArms,

    /// <summary>Nobody has reached out for it: all tentacles hold others.</summary>
    BusyArms,

    /// <summary>It fights back, and he stands outside its red ground.</summary>
    OutsideRed,

    /// <summary>The quest that wants it has enough.</summary>
    Enough,

    /// <summary>It has just noticed who stands there, and says nothing.</summary>
    Startled,
}

/// <summary>It has got away from the player's tentacles, or waits in vain for one.</summary>
public struct UnitSlippedMarker
{
    public SlipReason reason;

    /// <summary>So long it is said.</summary>
    public double until;
}

/// <summary>It has noticed the player who stands there, and doesn't take its eyes off him.</summary>
public struct UnitWaryMarker;

/// <summary>It comes to look at the player who stands there, and fears nothing meanwhile.</summary>
public struct UnitCuriousMarker
{
    public double until;
    public bool isHeld;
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

/// <summary>It is in view or nearly so. Only then it is animated.</summary>
public struct UnitVisibleMarker;

/// <summary>It stays when its zone is cleared.</summary>
public struct UnitKeepAliveMarker;

/// <summary>Its kind lives for a limited time, which isn't over yet.</summary>
public struct LifetimeMarker;

/// <summary>A hero threatens it: where that was last seen, and who.</summary>
public struct UnitInDangerMarker
{
    public Vector3 dangerPosition;
    public Entity dangerHeroEntityId;

    /// <summary>Whether this hero threatens one of them.</summary>
    public static bool IsAnyInDangerOf(Entity hero, Filter units)
    {
        foreach (var unit in units)
            if (unit.Get<UnitInDangerMarker>().dangerHeroEntityId == hero) return true;
        return false;
    }
}

/// <summary>It takes fright after so many frames.</summary>
public struct PendingScaredComponent
{
    public int framesRemaining;
}

/// <summary>What a timid unit sheds from time to time while a hero is near.</summary>
public struct UnitScaredEffectComponent
{
    public Particles particles;
    public float minInterval;
    public float maxInterval;
    public float timeUntilNextEffect;
}

public sealed class UnitScaredEffectProvider : EntityProvider<UnitScaredEffectComponent>
{
    protected override void Initialize() => Data.timeUntilNextEffect = Chance.Number(Data.minInterval, Data.maxInterval);
}

public struct UnitHasArmorMarker;

/// <summary>Its armour holds, so no tentacle can take it.</summary>
public struct UnitArmorActiveMarker;

public struct UnitAdBlockedMarker
{
    /// <summary>The most that its sign has said: so much it pays, though his income may fall while he reads that.</summary>
    public BigDouble promised;
}

/// <summary>Tentacles don't slow it down.</summary>
public struct SlowDownResistMarker;

/// <summary>Its close-up view while it is caught.</summary>
public struct UnitVirtualCameraComponent
{
    public VirtualCamera virtualCamera;
}

/// <summary>Drawn behind it while being caught makes it faster.</summary>
public struct AdditionalSpeedVisualComponent
{
    public Trail trailRenderer;
}

/// <summary>Each of its steps hurts those nearby.</summary>
public struct UnitStepDamageDealerMarker
{
    public float radius;
    public float damage;
}

public struct VisualSkinsComponent
{
    public int currentIndex;
    public List<SceneObject> visualSkins;
}

public struct UnitWorldPointMarker;

public struct CanContainSpecialUnitWorldPointMarker;

public struct UnitAttackZoneVisibleMarker;

/// <summary>It hurts only who holds it.</summary>
public struct UnitHitsBackMarker;

public struct UnitCurrencyIconMarker;

/// <summary>It pays something that a quest collects.</summary>
public struct QuestUnitMarker
{
    public List<SceneObject> notifiers;
}

/// <summary>It shrinks as it is drained.</summary>
public struct UnitScaleByHealthMarker;

/// <summary>It grows with the level of a building.</summary>
public struct UnitConstructionLevelScaleComponent
{
    public ConstructionModel model;
    public float scalePerLevel;
}

/// <summary>It can't be caught for a while, because the last try took too long.</summary>
public struct BlockFishingTimerMarker
{
    public float time;
}

/// <summary>What this very unit pays besides what all of its kind pay.</summary>
public struct UnitExtraCurrencyComponent
{
    public Dictionary<string, BigDouble> extraCurrency;

    /// <summary>The ring whose slot it fills.</summary>
    public SpawnPoint point;

    /// <summary>Only while it is in view.</summary>
    public SceneObject? visualInstance;
    public bool hasFallen;
    public double fallsAt;
}

/// <summary>Tentacles take on this look while they hold the unit.</summary>
public struct FishingRodMaterialEffect
{
    public Material material;
}
