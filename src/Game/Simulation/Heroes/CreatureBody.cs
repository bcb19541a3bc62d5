using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Game;

/// <summary>
/// Brings the body of a creature to life: it leans as it runs, squashes as it stops, gulps what it has caught, and looks at what it catches,
/// or at what hops about near it. It jumps for joy when something is sold or built.
/// </summary>
public sealed class CreatureBody : Script
{
    const float FullSpeed = 22, FarthestStep = 4, SecondsUntilBored = 0.5f, MostToPrey = 0.5f, MostToCurious = 0.3f;

    /// <summary>How far it leans forward on the run, and how much less towards the player, who wants to see its face.</summary>
    const float Lean = 0.24f, LeanBack = 0.55f;

    /// <summary>How long it looks at one thing, and how far away that may be.</summary>
    const float GlanceSeconds = 1.4f, SightDistance = 45;

    /// <summary>How far a sleeping one sinks, and how long one that has just woken looks about.</summary>
    const float SleepDepth = 2.1f, LookAboutSeconds = 1.9f;

    /// <summary>How fast it leaps up, and what brings it down again.</summary>
    const float GladLeap = 15, ProudLeap = 24, Weight = 95;

    /// <summary>So much of the circle around it tentacles take that reach for nobody. The face stays free.</summary>
    const float RestingPart = 0.55f, Sway = 0.06f;

    /// <summary>In longer steps the spring that squashes it would swing up without end.</summary>
    const float LongestSpringStep = 1 / 50f;

    /// <summary>What leans and squashes.</summary>
    public Transform body = null!;

    /// <summary>What turns in the eyes.</summary>
    public List<Transform> eyes = [];

    readonly EventStream<UnitEatenEvent> meals = World.Default.Events<UnitEatenEvent>();
    readonly EventStream<HeroCargoSoldEventData> sales = World.Default.Events<HeroCargoSoldEventData>();
    readonly EventStream<ConstructionUpgradedEvent> upgrades = World.Default.Events<ConstructionUpgradedEvent>();
    readonly EventStream<GreatMomentEvent> greatMoments = World.Default.Events<GreatMomentEvent>();
    readonly Filter units = World.Default.Filter.With<UnitComponent>().With<PositionComponent>().Build();
    Entity curious;
    int glance;
    Vector3 lastPlace;
    float speed, squash, squashSpeed, leap, leapSpeed, lean, roll, turned, restSeconds, sleep, lookAbout;
    bool isAsleep;
    Vector2 gaze;

    protected override void OnStarted()
    {
        lastPlace = Transform.Position;
        if (Object.GetAbove<HeroConfig>()?.Object.GetBelow<KeptInSight>(inactive: true) is { } kept) kept.eyes = [.. eyes.Select(static eye => eye.Parent!)];
    }

    protected override void OnFrame()
    {
        var dt = Clock.DeltaTime;
        if (dt <= 0) return;

        var scale = MathF.Max(Transform.Scale.X, 0.01f);
        var step = (Transform.Position - lastPlace) with { Y = 0 };
        lastPlace = Transform.Position;
        if (step.Length() > FarthestStep * scale) step = default; // it was put elsewhere
        var before = speed;
        speed += (MathF.Min(step.Length() / dt / scale / FullSpeed, 1.5f) - speed) * Follow(12, dt);
        restSeconds = speed < 0.05f ? restSeconds + dt : 0;

        var hero = EntityProvider.TryGetEntity(Object, out var own) && own.TryGet<OwnerHeroComponent>(out var owner) ? owner.ownerHeroEntity : default;
        var isPosing = hero.IsAlive && hero.Has<PlayerHeroMarker>() && World.Default.System<StepAsideSystem>() is { IsPosing: true };
        if (isPosing) restSeconds = MathF.Max(restSeconds, SecondsUntilBored + dt);
        var prey = hero.IsAlive && !isPosing ? PreyOf(hero) : null;
        foreach (var meal in meals)
            if (meal.catcherHeroEntityId == hero) squashSpeed += 2.6f;

        if (hero.IsAlive && hero.Has<PlayerHeroMarker>()) Rejoice();
        Sleep(Object.Get<Animator>()?.GetFlag(HeroAnimatorSystem.SleepingFlag) == true, dt);
        Bend((speed - before) / dt, dt);
        Look(prey, speed < 0.1f && !isPosing ? Glance() : null, dt);
        if (hero.IsAlive) RestTentacles(hero.Get<HeroComponent>().currentRods);
    }

    static Vector3? PreyOf(Entity hero)
    {
        if (!hero.TryGet<HeroIsFishingMarker>(out var fishing)) return null;
        foreach (var rod in fishing.activeRods)
            if (rod.IsAlive && rod.Get<FishingRodComponent>().fishingTarget is { IsAlive: true } unit) return unit.Get<PositionComponent>().position;
        return null;
    }

    void Sleep(bool sleeps, float dt)
    {
        if (isAsleep && !sleeps) (squashSpeed, lookAbout) = (squashSpeed + 4.5f, LookAboutSeconds); // it starts up
        if (sleeps && !isAsleep) sleep = 1; // nobody has seen it awake
        isAsleep = sleeps;
        sleep += ((sleeps ? 1 : 0) - sleep) * Follow(9, dt);
        lookAbout = MathF.Max(0, lookAbout - dt);
    }

    void Rejoice()
    {
        foreach (var sale in sales)
            if (sale.isPlayer) Leap(GladLeap);
        foreach (var _ in upgrades) Leap(ProudLeap);
        foreach (var _ in greatMoments) Leap(ProudLeap);

        void Leap(float height)
        {
            if (leap > 0) return;
            leapSpeed = height;
            squashSpeed += 2.2f; // it stretches
            Object.Get<Animator>()?.SetTrigger("glad");
        }
    }

    void Bend(float acceleration, float dt)
    {
        (leapSpeed, leap) = (leapSpeed - Weight * dt, leap + leapSpeed * dt);
        if (leap <= 0)
        {
            if (leapSpeed < -GladLeap / 2) squashSpeed -= 3; // it has landed
            (leap, leapSpeed) = (0, 0);
        }

        for (var left = dt; left > 0; left -= LongestSpringStep)
        {
            var step = MathF.Min(left, LongestSpringStep);
            squashSpeed += (acceleration * 0.75f - squash * 170 - squashSpeed * 11) * step;
            squash = Math.Clamp(squash + squashSpeed * step, -0.22f, 0.25f);
        }

        var towardsPlayer = MathF.Max(MathF.Cos(HeadingOfPlayer() - HeadingOf(Transform.Forward)), 0);
        lean += (MathF.Min(speed, 1) * (Lean - LeanBack * towardsPlayer) - lean) * Follow(8, dt);

        var time = (float)(Clock.Time % (10 * Math.PI)); // then both waves begin anew; a large float would make them jerk
        var breath = MathF.Sin(time * 2.2f) * (0.013f + 0.035f * sleep);
        var bounce = MathF.Abs(MathF.Sin(time * 9)) * speed * 0.55f;
        var height = 1 + squash + breath - 0.16f * sleep;
        body.LocalScale = new Vector3(1 - squash * 0.6f - breath + 0.08f * sleep, height, 1 - squash * 0.6f - breath + 0.08f * sleep);
        body.LocalPosition = new Vector3(0, bounce + leap - SleepDepth * sleep, 0);
    }

    /// <summary>At rest it looks at what hops about near it, and now and then at the player.</summary>
    Vector3? Glance()
    {
        var now = (int)(Clock.Time / GlanceSeconds);
        if (now != glance)
        {
            glance = now;
            curious = now % 3 == 2 ? default : Nearest();
        }

        return curious.IsAlive && curious.TryGet<PositionComponent>(out var place) ? place.position : null;
    }

    Entity Nearest()
    {
        var (nearest, least) = (default(Entity), SightDistance);
        foreach (var unit in units)
        {
            var distance = Vector3.Distance(unit.Get<PositionComponent>().position, lastPlace);
            if (distance < least) (nearest, least) = (unit, distance);
        }

        return nearest;
    }

    void Look(Vector3? prey, Vector3? sight, float dt)
    {
        var heading = HeadingOf(Transform.Forward);
        var wish = heading;
        var watched = prey ?? (lookAbout > 0 || isAsleep ? null : sight);
        if (prey is not null || restSeconds > SecondsUntilBored)
        {
            // Its face is what players want to see: even to its prey it only turns half.
            wish = HeadingOfPlayer();
            var most = prey is null ? MostToCurious : MostToPrey;
            if (watched is { } place) wish += Math.Clamp(MathF.IEEERemainder(HeadingOf(place - lastPlace) - wish, MathF.Tau), -most, most);
        }

        if (lookAbout > 0) wish += MathF.Sin((LookAboutSeconds - lookAbout) / LookAboutSeconds * MathF.Tau * 1.25f) * 0.75f;

        // On the run it only turns its head a little.
        var way = MathF.IEEERemainder(wish - heading, MathF.Tau);
        if (speed > 0.1f) way = Math.Clamp(way, -0.6f, 0.6f);
        var left = MathF.IEEERemainder(way - turned, MathF.Tau);
        turned = MathF.IEEERemainder(turned + left * Follow(prey is null ? 4 : 9, dt), MathF.Tau);
        roll += (Math.Clamp(left, -1, 1) * -0.12f - roll) * Follow(8, dt);
        body.LocalRotation = Quaternion.CreateFromYawPitchRoll(turned, lean, roll);

        var goal = watched is { } seen
            ? new Vector2(Math.Clamp(MathF.IEEERemainder(HeadingOf(seen - lastPlace) - heading - turned, MathF.Tau), -0.6f, 0.6f), prey is null ? 0 : 0.25f)
            : new Vector2(Math.Clamp(left * 0.8f, -0.45f, 0.45f), 0);
        gaze += (goal - gaze) * Follow(16, dt);
        foreach (var eye in eyes) eye.LocalRotation = Quaternion.CreateFromYawPitchRoll(gaze.X, gaze.Y, 0);
    }

    /// <summary>Each tentacle is seen at the body, so that one sees what he has bought: side by side around the back, whichever way it looks.</summary>
    void RestTentacles(List<Entity> rods)
    {
        for (var i = 0; i < rods.Count; i++)
        {
            if (!rods[i].IsAlive || rods[i].Get<FishingRodComponent>() is not { restingRenderer: { } arm } rod) continue;
            arm.Object.Active = !isAsleep && !(rod.fishingTarget.IsAlive && rod.renderer.Enabled);
            var turn = (i - (rods.Count - 1) / 2f) * RestingPart / rods.Count * MathF.Tau + Sway * MathF.Sin((float)(Clock.Time % (10 * Math.PI)) * 2 + i * 2);
            arm.Transform.LocalPosition = body.LocalPosition;
            arm.Transform.LocalRotation = body.LocalRotation * Quaternion.CreateFromAxisAngle(Vector3.UnitY, turn);
        }
    }

    float HeadingOfPlayer() => HeadingOf((Camera.Main?.Transform.Position ?? lastPlace - Vector3.UnitZ) - lastPlace);

    static float HeadingOf(Vector3 way) => MathF.Atan2(way.X, way.Z);

    /// <summary>The share of the way to go in this frame.</summary>
    static float Follow(float perSecond, float dt) => 1 - MathF.Exp(-dt * perSecond);
}
