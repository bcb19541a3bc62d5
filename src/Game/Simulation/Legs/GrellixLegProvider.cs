using System.Numerics;

namespace Grellix.Game;

/// <summary>How one leg of a creature grows, steps and sways. Its lengths are those of a creature of scale 1.</summary>
public struct GrellixLegComponent
{
    /// <summary>Where it grows out of the body.</summary>
    public Transform origin;

    /// <summary>Its scale is the leg's.</summary>
    public Transform legsOrigin;

    /// <summary>What the creature walks with: a moving one steps farther ahead.</summary>
    public NavAgent? extrapolationBody;
    public Transform rootTransform;

    /// <summary>From the body to the tip.</summary>
    public List<Transform> bones;

    /// <summary>Where each bone stands along the leg, from 0 to 1. Without them it is as in the template.</summary>
    public float[]? bonesPercentage;

    /// <summary>Where the curve of the leg wants to go at the body and at the foot: to the right, up and ahead.</summary>
    public Vector3 handle1, handle2;
    public Vector3 originOffset, targetOffset;

    /// <summary>So far to the side, up and ahead a tentacle begins that holds somebody before the creature's face: from the middle it would look like a trunk. Ropes have none.</summary>
    public Vector3 besideFace;

    /// <summary>Where the foot likes to stand, seen from the origin.</summary>
    public Vector3 stance;

    /// <summary>Chooses its own steps. Others only reach for what they are told.</summary>
    public bool autoStep;

    /// <summary>A step is at most this far from the stance, and a foot that is farther off steps again.</summary>
    public float maxDistanceToBreak;

    /// <summary>A step goes where the creature will be after these seconds.</summary>
    public float stepExtrapolationPower;

    /// <summary>Lengths of the leg per second.</summary>
    public float legCollapseSpeed, legExpandSpeed;
    public Vector3 randomPower;
    public float randomSpeed, randomTimeOffset;
    public float originScale;
    public GrellixLegIdleConfig idleConfig;
}

/// <summary>How a leg hangs while the creature sleeps.</summary>
public struct GrellixLegIdleConfig
{
    public float legOriginYOffset;
    public float legDropLength;
    public float legSwaySpeed;
    public float legSwayAmplitude;
    public float legBobAmplitude;
    public float spreadTiltDegrees;
}

/// <summary>What a leg reaches for.</summary>
public struct GrellixLegTargetComponent
{
    public Vector3 targetPosition;
}

/// <summary>Makes a leg step at once, as after a jump to another place.</summary>
public struct GrellixLegForceReStepMarker;

/// <summary>Makes a leg look how large its creature is now.</summary>
public struct GrellixLegForceRescaleMarker;

/// <summary>The leg hangs asleep.</summary>
public struct GrellixSleepStateComponent
{
    public GrellixLegIdleConfig pose;
}

/// <summary>On a creature: where its legs grow.</summary>
public sealed class GrellixLegOrigin : Script
{
    public Transform? Origin;
    public NavAgent? ExtrapolationBody;

    protected override void OnCreated() => Origin ??= Transform;
}

[OncePerObject]
public sealed class GrellixLegProvider : EntityProvider<GrellixLegComponent>
{
    public GrellixLegProvider() => component = new GrellixLegComponent
    {
        maxDistanceToBreak = 5,
        legCollapseSpeed = 5,
        legExpandSpeed = 5,
        randomSpeed = 2,
        randomPower = Vector3.One,
    };

    protected override void OnCreated()
    {
        component.rootTransform ??= Transform;
        component.bones ??= [];
        component.bonesPercentage ??= MeasureBones(component.bones);
    }

    protected override void Initialize()
    {
        if (Object.GetAbove<GrellixLegOrigin>() is not { } origin)
        {
            Log.Error($"No GrellixLegOrigin found for '{Object.Name}'");
            return;
        }

        // The template's values are those of a leg ahead. Its object's turn brings them to the leg's side of the body.
        ref var leg = ref Data;
        var side = Transform.LocalRotation;
        leg.handle1 = Vector3.Transform(component.handle1, side);
        leg.handle2 = Vector3.Transform(component.handle2, side);
        leg.stance = Vector3.Transform(component.stance, side);
        leg.origin = origin.Origin ?? origin.Transform;
        leg.legsOrigin = origin.Transform;
        leg.extrapolationBody = origin.ExtrapolationBody;
    }

    static float[] MeasureBones(List<Transform> bones)
    {
        if (bones.Count == 0) return [];
        var (first, last) = (bones[0].Position, bones[^1].Position);
        var length = MathF.Max(Vector3.Distance(first, last), 1e-5f);
        return [.. bones.Select(bone => Vector3.Distance(first, bone.Position) / length)];
    }
}
