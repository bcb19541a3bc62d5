/*
 * Measures the world's basic work: frames with 500 walkers, idle systems, moving entities compared
 * with plain objects, the search for the nearest ground point, and rebuilding the ground. Run
 * takes these in turn; the walkers and the ground builds share one played place, while the idle
 * systems and the 4,000 entities get worlds of their own. Most results are ratios, so that they
 * depend less on the speed of the machine.
 */
using System.Numerics;
using System.Runtime.CompilerServices;
using Clipper2Lib;

namespace Grellix.Bench;

static class WorldBench
{
    const int Walkers = 500;

    public static void Run()
    {
        using var place = new PlayedPlace("field");
        place.Enter("scenes/Field");
        // The scene's own creatures go, so that only the walkers added below are counted.
        foreach (var own in Scenes.GetAll<FieldCreature>()) own.Object.Destroy();
        for (var i = 0; i < Walkers; i++)
        {
            // Fifty walkers to a row, 2 apart, rows 4 apart: number 120 starts at x = 20 * 2 - 50
            // = -10 and z = 2 * -4 - 8 = -16. Its goal has x = 10, so the paths cross in the
            // middle.
            var start = new Vector3(i % 50 * 2 - 50, 0, i / 50 * -4 - 8);
            Template.At("Walker").Instantiate(start, Quaternion.Identity).Get<FieldCreature>()!.goals.Add(new Vector3(-start.X, 0, 50));
        }

        place.Turn(250);
        // FilterLooks is a running count, so only the difference belongs to the measured frames.
        var looks = place.World.FilterLooks;
        Measure.AtMost(1, Measure.Bytes(() => place.Turn(), 200), "byte for a frame with 500 walkers");
        Measure.AtMost(0, place.World.FilterLooks - looks, "entities that filters looked at in 300 such frames");

        // Nothing is ever created in this world, so its filters stay empty and only the cost of
        // calling the systems is left.
        var idle = new World();
        var group = new SystemGroup();
        for (var i = 0; i < SimulationOrder.Rows.Count; i++) group.Add(new IdleSystem(idle));
        idle.AddGroup(0, group);
        Measure.Show(0.1, Measure.Ratio(() => idle.Update(0.01f), () => place.Turn(), 20), "of such a frame for 243 idle systems");

        var crowd = new World();
        for (var i = 0; i < 4000; i++)
        {
            var entity = crowd.CreateEntity();
            entity.Set(new PositionComponent());
            entity.Set(new VelocityComponent());
        }

        // Filter and stores are fetched once, outside the measured loop.
        var (moving, positions, velocities) = (crowd.Filter.With<PositionComponent>().With<VelocityComponent>().Build(), crowd.Store<PositionComponent>(), crowd.Store<VelocityComponent>());
        var records = Enumerable.Range(0, 4000).Select(static _ => (Position: new StrongBox<Vector3>(), Velocity: new StrongBox<Vector3>())).ToArray();
        Measure.Show(8, Measure.Ratio(() =>
        {
            foreach (var entity in moving) positions.Get(entity).position += velocities.Get(entity).velocity;
        }, () =>
        {
            foreach (var (position, velocity) in records) position.Value += velocity.Value;
        }, 10), "times as long to move 4,000 entities as 4,000 plain records");

        var (small, large) = (Field(100), Field(1000));
        // The large field has ten times the rocks. A search through all of them would give about
        // 10 instead of at most 2.
        Measure.Show(2, Measure.Ratio(() => FindNearest(large), () => FindNearest(small), 20), "times as long for the nearest point in a place ten times as large");

        var builds = place.World.Ground.Builds;
        for (var i = 0; i < 10; i++)
        {
            new SceneObject { Transform = { Position = new Vector3(i * 5, 0, -20) } }.Add<GroundBlocker>(static blocker => blocker.radius = 1);
            // Asks for the ground after each house. If that rebuilt it every time, the count would
            // rise by ten.
            place.World.Ground.Nearest(default, 1, out _);
        }

        place.Turn(60);
        Measure.AtMost(1, place.World.Ground.Builds - builds, "times that the ground was worked out for ten houses in one frame");
    }

    static void FindNearest((GroundMesh Mesh, float Size) field)
    {
        // The fractions spread 100 points over the field, the same relative ones for either size:
        // i = 2 gives 0.236 and 0.828 of the side.
        for (var i = 0; i < 100; i++)
            field.Mesh.Nearest(new Vector2(i * 0.618f % 1, i * 0.414f % 1) * field.Size, 500, -1, out _);
    }

    /// <summary>
    /// The side grows with the root of the number, so that there are 900 square units to a rock at
    /// any size: 100 rocks give a side of 300, 1,000 about 949. The fixed seed gives the same rocks
    /// on each call.
    /// </summary>
    static (GroundMesh Mesh, float Size) Field(int rocks)
    {
        var random = new Random(1);
        var size = 30 * MathF.Sqrt(rocks);
        var blocked = new Paths64();
        for (var i = 0; i < rocks; i++)
        {
            var centre = new Vector2(random.NextSingle(), random.NextSingle()) * size;
            blocked.Add(new Path64(Enumerable.Range(0, 8).Select(corner => GroundMesh.ToPoint(centre + 6 * new Vector2(MathF.Cos(corner * MathF.PI / 4), MathF.Sin(corner * MathF.PI / 4))))));
        }

        Path64 area = [GroundMesh.ToPoint(default), GroundMesh.ToPoint(new(size, 0)), GroundMesh.ToPoint(new(size)), GroundMesh.ToPoint(new(0, size))];
        // Cuts the rocks, octagons of radius 6, out of the square. With NonZero the overlap of two
        // rocks stays blocked, while an even-odd rule would open it again.
        return (new GroundMesh(Clipper.BooleanOp(ClipType.Difference, [area], blocked, FillRule.NonZero)), size);
    }

    sealed class IdleSystem(World world) : GameSystem
    {
        readonly Filter nobody = world.Filter.With<PositionComponent>().Without<VelocityComponent>().Build();

        public override void Update(float dt)
        {
            foreach (var entity in nobody) entity.Destroy();
        }
    }
}
