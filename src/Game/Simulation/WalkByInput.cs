/*
 * Turns stick input into a smoothed velocity, then derives the rest of the motion from it.
 * OnStarted collects the legs and plants them; each OnFrame moves the creature first, because
 * Bend, the legs and the camera work from the new velocity or position. Feet are kept in world
 * space, so they stay behind as the body moves on, until Leg.Move lets one step. Most easing uses
 * 1 - exp(-dt * rate), which closes the same part of a gap per second at any frame rate while the
 * target holds still.
 */
using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Game;

/// <summary>Lets a creature walk where the keys or a drag send it: it leans as it runs, squashes as it stops, and sets its tentacles one by one.</summary>
public sealed class WalkByInput : Script
{
    /// <summary>A drag this long, in units of the canvas, is full speed.</summary>
    const float DragReach = 150;

    /// <summary>Units per second.</summary>
    public float speed = 20;

    /// <summary>What leans and squashes.</summary>
    public Transform? body;

    /// <summary>Keeps its distance to the creature.</summary>
    public Transform? camera;

    readonly List<Leg> legs = [];
    Vector3 velocity, cameraOffset;
    Vector2 dragStart;
    float heading, squash, squashSpeed, lean, roll;

    protected override void OnStarted()
    {
        heading = MathF.Atan2(Transform.Forward.X, Transform.Forward.Z);
        if (camera is not null) cameraOffset = camera.Position - Transform.Position;
        // A tube needs two nodes or more, since Leg.Place divides by the node count minus one. The
        // list index becomes the leg's number, which shifts its sway.
        foreach (var tube in Object.GetAllBelow<Tube>())
            if (tube.nodes.Count > 1)
                legs.Add(new Leg(tube, legs.Count));
        foreach (var leg in legs) leg.Stand(Transform);
    }

    protected override void OnFrame()
    {
        var dt = Clock.DeltaTime;
        // Bend gets its acceleration by dividing by dt, so a frame without time must end here.
        if (dt <= 0) return;

        var wish = ReadStick();
        var before = velocity;
        velocity += (new Vector3(wish.X, 0, wish.Y) * speed - velocity) * (1 - MathF.Exp(-dt * 9));
        if (wish == Vector2.Zero && velocity.LengthSquared() < 0.01f) velocity = default;
        Transform.Position += velocity * dt;

        var turn = 0f;
        if (wish != Vector2.Zero)
        {
            // The remainder picks the shorter way round: from heading 3 to -3 the difference of -6
            // becomes about 0.28.
            turn = MathF.IEEERemainder(MathF.Atan2(wish.X, wish.Y) - heading, MathF.Tau);
            heading += turn * (1 - MathF.Exp(-dt * 10));
            Transform.Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, heading);
        }

        Bend((velocity.Length() - before.Length()) / dt, turn, dt);
        var step = false;
        // The operator |= doesn't short-circuit, so every leg is still moved and drawn. Passing
        // !step lets one leg at most begin a step per frame, earlier ones first.
        foreach (var leg in legs) step |= leg.Move(Transform, velocity, dt, !step);
        if (camera is not null) camera.Position += (Transform.Position + cameraOffset - camera.Position) * (1 - MathF.Exp(-dt * 5));
    }

    /// <summary>To the right and away from the viewer, at most 1 long.</summary>
    Vector2 ReadStick()
    {
        foreach (ref readonly var pointer in Input.Pointers)
        {
            if (pointer.Owner is not null) continue;
            if (pointer.Phase == PointerPhase.Pressed) dragStart = pointer.Position;
            // Half the reach, 75 units, gives 0.5. Below 0.1, or 15 units, the drag is ignored,
            // and a drag of 300 is cut back to length 1. Y is flipped because it grows downwards
            // on the canvas.
            var drag = (pointer.Position - dragStart) / DragReach;
            if (drag.Length() < 0.1f || !pointer.IsDown) continue;
            return new Vector2(drag.X, -drag.Y) / MathF.Max(drag.Length(), 1);
        }

        return new Vector2(Input.Axis("Horizontal"), Input.Axis("Vertical"));
    }

    void Bend(float acceleration, float turn, float dt)
    {
        if (body is null) return;

        // A spring that each change of speed sets off.
        squashSpeed += (Math.Clamp(acceleration, -120, 120) * 0.045f - squash * 170 - squashSpeed * 11) * dt;
        // Braking drives this below 0: at -0.25, breath aside, the body is 0.75 high and 1.15
        // wide.
        squash = Math.Clamp(squash + squashSpeed * dt, -0.25f, 0.25f);
        lean += (velocity.Length() / speed * 0.2f - lean) * (1 - MathF.Exp(-dt * 8));
        roll += (Math.Clamp(turn, -1, 1) * -0.18f - roll) * (1 - MathF.Exp(-dt * 8));

        var breath = MathF.Sin((float)Clock.Time * 2.2f) * 0.012f;
        // Scaled by lean, the bounce dies out as the creature stops; at full speed it reaches
        // about 0.44.
        var bounce = MathF.Abs(MathF.Sin((float)Clock.Time * 9)) * lean * 2.2f;
        body.LocalScale = new Vector3(1 - squash * 0.6f - breath, 1 + squash + breath, 1 - squash * 0.6f - breath);
        body.LocalRotation = Quaternion.CreateFromYawPitchRoll(0, lean, roll);
        body.LocalPosition = new Vector3(0, bounce, 0);
    }

    /// <summary>A tentacle whose foot stays where it is until the body has gone too far.</summary>
    sealed class Leg(Tube tube, int number)
    {
        const float Reach = 10.4f, StepLength = 4.2f, StepSeconds = 0.17f;

        // Where it grows out of the body and where it stands, seen from the creature.
        readonly Vector3 direction = tube.Transform.Parent!.LocalRotation is var turn ? Vector3.Transform(Vector3.UnitZ, turn) : default;
        Vector3 foot, from, to;
        /// <summary>
        /// Progress of the step: 1 means the foot is planted, less means it is in the air.
        /// </summary>
        float share = 1;

        public void Stand(Transform creature)
        {
            foot = Home(creature);
            Place(creature);
        }

        /// <returns>Whether a step has begun.</returns>
        public bool Move(Transform creature, Vector3 velocity, float dt, bool mayStep)
        {
            // Aims ahead by about 0.22 seconds of travel, 4.4 units at speed 20, so that the body
            // doesn't outrun the landing foot.
            var goal = Home(creature) + velocity * StepSeconds * 1.3f;
            var begins = share >= 1 && mayStep && Vector3.Distance(goal, foot) > StepLength;
            if (begins) (from, share) = (foot, 0);
            if (share < 1)
            {
                share = MathF.Min(share + dt / StepSeconds, 1);
                // Refreshed during the whole step, so the foot lands where the goal is by then.
                // The sine lifts it by 2.4 halfway and by nothing at the end.
                to = goal;
                foot = Vector3.Lerp(from, to, share) + Vector3.UnitY * (MathF.Sin(share * MathF.PI) * 2.4f);
            }

            Place(creature);
            return begins;
        }

        Vector3 Home(Transform creature) => creature.Position + Vector3.Transform(direction, creature.Rotation) * Reach + Vector3.UnitY * 0.45f;

        void Place(Transform creature)
        {
            var hip = creature.Position + Vector3.UnitY * 4.2f;
            var way = foot - hip;
            way = Vector3.Normalize(way with { Y = 0 });
            var time = (float)Clock.Time * 1.9f + number * 1.7f;
            var sway = new Vector3(-way.Z, 0, way.X) * MathF.Sin(time) * 0.7f;
            // Control points of a cubic Bézier curve from hip to foot. Only the two inner ones
            // sway, so both ends hold still.
            var (a, b, c, d) = (hip + way * 2.4f, hip + way * 6 + Vector3.UnitY * 2 + sway * 0.5f, foot - way * 2.6f + Vector3.UnitY * (0.4f + MathF.Sin(time * 0.7f) * 0.3f) + sway, foot);
            for (var i = 0; i < tube.nodes.Count; i++)
            {
                var t = i / (float)(tube.nodes.Count - 1);
                var u = 1 - t;
                tube.nodes[i].Position = u * u * u * a + 3 * u * u * t * b + 3 * u * t * t * c + t * t * t * d;
            }
        }
    }
}
