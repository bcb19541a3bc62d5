using System.Numerics;

namespace Grellix.Game;

/// <summary>The legs that grow from one body. Some of them always stand.</summary>
sealed class GrellixLegGroup
{
    const int MostStepping = 4;

    public Transform? Body { get; init; }

    public int Legs { get; set; }

    public int Stepping { get; set; }

    public bool IsSeen { get; set; } = true;

    public bool MayStep => Stepping < MostStepping;
}

/// <summary>One leg: a chain of bones along a curve from the body to the foot.</summary>
sealed class GrellixLeg
{
    const float Unseen = 0.05f, Standing = 0.7f, RestingReach = 1.2f;

    /// <summary>A leg is at most so many times as long as to its stance. A foot that would be farther away glides along, or the leg would be straight like a rope.</summary>
    const float LongestStride = 1.25f;

    /// <summary>Seconds that a foot waits for others to step. Where frames come slowly, they are on their way whenever it looks.</summary>
    const float LongestWait = 0.25f;

    /// <summary>Metres per second of a creature of scale 1. In a faster one the feet glide along with the rest, or it would throw its legs far ahead.</summary>
    const float FastestPace = 26;

    /// <summary>After this part of its way out it is as thick as it gets: a long one would look like a needle.</summary>
    const float Thick = 0.3f;

    /// <summary>A tentacle whose prey is nearer goes straighter, or it would stick out of the body while it pulls the prey in.</summary>
    const float PulledIn = 9;

    /// <summary>How fast a tentacle's beginning passes below the chin when the body has turned and the prey is on its other side.</summary>
    const float ChangeOfHand = 12;

    /// <summary>After it also the sway that is 1.23 times as fast begins anew.</summary>
    const double SwayRound = 100 * Math.Tau;

    readonly int place;
    readonly float timeOffset;
    readonly Vector3[] points;
    Vector3 position, forward, right, foot;
    Vector3 handle1, handle2, originOffset, sway;
    float scale, sleepPhase, hand;
    bool isReaching;

    /// <summary>It has been left behind. It still has to step when the body has turned meanwhile.</summary>
    bool isDue;
    float waited;

    public GrellixLeg(in GrellixLegComponent config, GrellixLegGroup group)
    {
        Group = group;
        place = config.rootTransform.SiblingIndex;
        timeOffset = config.randomTimeOffset * Chance.Share();
        points = new Vector3[config.bones.Count];
    }

    public GrellixLegGroup Group { get; }

    /// <summary>How much of it is out of the body, from 0 to 1.</summary>
    public float Size { get; private set; }

    /// <summary>On its way in, to come out again elsewhere.</summary>
    public bool IsShrinking { get; private set; } = true;

    public bool IsSleeping { get; private set; }

    public Vector3 Foot => foot;

    /// <summary>Tentacles that catch don't carry the body.</summary>
    public void Count(in GrellixLegComponent config)
    {
        if (config.autoStep && (IsShrinking || Size < Standing)) Group.Stepping++;
    }

    public void Collapse() => (IsShrinking, Size) = (true, 0);

    public void FallAsleep()
    {
        IsSleeping = IsShrinking = true;
        sleepPhase = Chance.Share() * MathF.Tau;
    }

    public void WakeUp() => (IsSleeping, IsShrinking) = (false, true);

    void UpdateScale(ref GrellixLegComponent config)
    {
        scale = config.originScale = config.legsOrigin.LocalScale.X;
        handle1 = config.handle1 * scale;
        handle2 = config.handle2 * scale;
        originOffset = config.originOffset * scale;
        sway = config.randomPower * scale;
    }

    /// <param name="config">Its settings.</param>
    /// <param name="target">What it has to reach, if anything.</param>
    /// <param name="sleep">How it hangs, if it sleeps.</param>
    /// <param name="dt">Seconds since the last time.</param>
    public void Update(ref GrellixLegComponent config, Vector3? target, GrellixLegIdleConfig? sleep, float dt)
    {
        var root = config.rootTransform;
        if (Size == 0 && target is null && !config.autoStep && !IsSleeping && root.LocalScale.X == 0) return; // drawn in, with nothing to catch

        UpdateScale(ref config);
        position = config.origin.Position;
        forward = config.origin.Forward;
        right = Vector3.Cross(Vector3.UnitY, forward);
        if (!IsSleeping) Walk(config, target, dt);
        else if (sleep is { } pose) Hang(config, pose, target is not null, dt);
        else WakeUp();

        if (!Group.IsSeen && Size > 0) return;
        root.Position = position + originOffset;
        root.LocalScale = new Vector3(MathF.Min(1, Size / Thick));
        Bend(config);
    }

    void Walk(in GrellixLegComponent config, Vector3? target, float dt)
    {
        position.Y = 0;
        if (target.HasValue != isReaching) IsShrinking = true;
        else if (target is { } followed) (foot, hand) = (followed, Math.Clamp(hand + Vector3.Dot(right, Maths.Direction(followed - position)) * ChangeOfHand * dt, -1, 1));

        var speed = config.extrapolationBody?.Velocity ?? default;
        var velocity = Maths.Step(default, speed, FastestPace * scale);
        if (!isReaching)
        {
            var place = foot + (speed - velocity) * dt;
            foot = Within(config, place);
            isDue |= speed != default && foot != place;
        }

        if (IsShrinking)
        {
            Size = Maths.Step(Size, 0, config.legCollapseSpeed * dt);
            if (Size >= Unseen) return;
            isReaching = target.HasValue;
            if (target is { } reached) (foot, hand) = (reached, Vector3.Dot(right, reached - position) < 0 ? -1 : 1);
            else if (config.autoStep) foot = Within(config, (Stance(config) + ToWorld(Chance.InSphere()) * (config.maxDistanceToBreak * scale) + velocity * config.stepExtrapolationPower) with { Y = 0 });
            else return; // stays in until there is something to reach for
            (IsShrinking, isDue, waited) = (false, false, 0);
            return;
        }

        Size = Maths.Step(Size, 1, config.legExpandSpeed * dt);
        var way = foot - Stance(config);
        var reach = config.maxDistanceToBreak * scale;
        isDue |= Vector3.Dot(forward, way) < 0 && way.LengthSquared() > reach * reach;
        var isFarAtRest = velocity == default && way.LengthSquared() > reach * reach * RestingReach * RestingReach;
        if (!isDue && !isFarAtRest) return;
        waited += dt;
        if (!Group.MayStep && waited < LongestWait) return;
        IsShrinking = true;
        Group.Stepping++;
    }

    void Hang(in GrellixLegComponent config, in GrellixLegIdleConfig pose, bool hasTarget, float dt)
    {
        if (hasTarget)
        {
            Size = Maths.Step(Size, 0, config.legCollapseSpeed * dt);
            return;
        }

        Size = Maths.Step(Size, 1, config.legExpandSpeed * dt);
        config.rootTransform.Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, pose.spreadTiltDegrees * (MathF.PI / 180));
        (forward, right) = (config.rootTransform.Forward, config.rootTransform.Right);
        position.Y = pose.legOriginYOffset;
        var time = SwayPhase(Clock.Time, pose.legSwaySpeed) + sleepPhase;
        var swing = pose.legSwayAmplitude * (forward * Sin(time + 1.57f) + right * Sin(time)) + new Vector3(0, pose.legBobAmplitude * Sin(time + 3.14f), 0);
        foot = position - new Vector3(0, pose.legDropLength, 0) + swing * scale;
    }

    /// <summary>Puts the bones along the curve, as far as the leg is out.</summary>
    void Bend(in GrellixLegComponent config)
    {
        var ahead = isReaching && config.besideFace != default ? MathF.Max(Vector3.Dot(forward, Maths.Direction((foot - position) with { Y = 0 })), 0) : 0;
        var start = position + originOffset + ToWorld(config.besideFace * new Vector3(hand, 1, 1)) * (ahead * scale);
        var end = foot + config.targetOffset;
        var chord = end - start;
        var bow = isReaching ? MathF.Min(1, (chord with { Y = 0 }).Length() / (PulledIn * scale)) : 1;
        var straight = chord * (ahead / 3); // an arch as to the side would hide the mouth
        var (handleAtStart, handleAtEnd) = (start + straight + ToWorld(handle1) * (bow * (1 - ahead)), end - straight + ToWorld(handle2) * (bow * (1 - ahead / 2)));
        var isUpright = IsSleeping && MathF.Abs(Maths.Direction(chord).Y) > 0.9f;
        var side = Vector3.Cross(chord, isUpright ? Vector3.UnitX : Vector3.UnitY);

        var time = SwayPhase(Clock.Time + timeOffset, config.randomSpeed);
        var half = points.Length / 2f;
        for (var i = 0; i < points.Length; i++)
        {
            var share = Size * config.bonesPercentage![i];
            var phase = time + i * 123.324f % 1.578f * place;
            var weight = (1 - MathF.Min(1, MathF.Abs((i + 1 - half) / half))) * (1 - 0.8f * ahead);
            points[i] = GetPoint(start, handleAtStart, handleAtEnd, end, share)
                + weight * new Vector3(sway.X * Sin(phase), 2 * sway.Y * Sin(phase + 1.6f), sway.Z * Sin(1.23f * phase));
            var along = Maths.Direction(GetFirstDerivative(start, handleAtStart, handleAtEnd, end, share));
            config.bones[i].Rotation = Maths.LookRotation(along, side);
        }

        config.rootTransform.ToLocal(points, points);
        for (var i = 0; i < points.Length; i++) config.bones[i].LocalPosition = points[i];
    }

    Vector3 Within(in GrellixLegComponent config, Vector3 place)
    {
        var way = (place - position) with { Y = 0 };
        var longest = MathF.Max(config.stance.Length(), config.maxDistanceToBreak) * LongestStride * scale;
        return way.LengthSquared() > longest * longest ? place - way * (1 - longest / way.Length()) : place;
    }

    Vector3 Stance(in GrellixLegComponent config) => position + ToWorld(config.stance) * scale;

    Vector3 ToWorld(Vector3 way) => right * way.X + new Vector3(0, way.Y, 0) + forward * way.Z;

    internal static Vector3 GetPoint(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t)
    {
        var u = 1 - t;
        return u * u * u * p0 + 3 * u * u * t * p1 + 3 * u * t * t * p2 + t * t * t * p3;
    }

    internal static Vector3 GetFirstDerivative(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t)
    {
        var u = 1 - t;
        return 3 * u * u * (p1 - p0) + 6 * u * t * (p2 - p1) + 3 * t * t * (p3 - p2);
    }

    /// <summary>Never large: after some hours a float couldn't tell one frame from the next.</summary>
    internal static float SwayPhase(double time, float speed) => (float)(time * speed % SwayRound);

    /// <summary>Near enough for swaying, and cheaper than the real one.</summary>
    static float Sin(float x)
    {
        var y = x % 6.283186f - 3.141593f;
        return -(1.2732394f * y - 0.40528467f * y * MathF.Abs(y));
    }
}
