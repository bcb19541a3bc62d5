/*
 * Checks ray and overlap queries against hand-placed colliders, and the messages a script gets
 * when a collider enters or leaves its own. Make builds the objects in the default world. The
 * query test asks without turning a frame, while the contact test needs Frame.Turn before Ear has
 * anything to compare. Expected points are worked out from the sizes given to the colliders.
 */
using System.Numerics;

namespace Grellix.Engine.Tests;

public class PhysicsTests
{
    sealed class Ear : Script, IContactListener
    {
        public readonly List<string> Heard = [];

        public void Entered(Collider other) => Heard.Add("+" + other.Object.Name);

        public void Left(Collider other) => Heard.Add("-" + other.Object.Name);
    }

    [Fact]
    public void Rays_meet_the_first_solid_thing_on_their_layers() => OwnThread.Run(() =>
    {
        var physics = World.Default.Physics;
        // The quarter turn swaps width and depth, so the wall spans x 6 to 14 and z -1 to 1, and
        // its top is at y 5. The first ray therefore stops at x 6, after passing through the
        // trigger at x 3.
        Make<BoxCollider>("wall", new Vector3(10, 0, 0), box => (box.width, box.depth, box.height) = (2, 8, 5), turn: 90, isStill: true);
        Make<CircleCollider>("gate", new Vector3(20, 0, 0), circle => circle.radius = 3).Object.Layer = "Gate";
        Make<SegmentCollider>("fence", new Vector3(0, 0, 10), segment => (segment.from, segment.to) = (new Vector2(-3, 0), new Vector2(3, 0)), isStill: true);
        Make<CircleCollider>("zone", new Vector3(3, 0, 0), circle => circle.trigger = true);

        (Vector3 From, Vector3 Way, float Length, Layers Layers, Vector3? Hit)[] cases =
        [
            (default, Vector3.UnitX, 50, Layers.All, new Vector3(6, 0, 0)),
            (default, Vector3.UnitX * 9, 5.9f, Layers.All, null),
            (new Vector3(0, 6, 0), Vector3.UnitX, 50, Layers.All, new Vector3(17, 6, 0)),
            (new Vector3(0, 6, 0), Vector3.UnitX, 50, Layers.AllBut("Gate"), null),
            (default, Vector3.UnitX, 50, Layers.Of("Gate"), new Vector3(17, 0, 0)),
            (new Vector3(10, 1, 0), Vector3.UnitX, 50, Layers.All, new Vector3(17, 1, 0)),
            (default, Vector3.UnitZ, 50, Layers.All, new Vector3(0, 0, 10)),
            (new Vector3(0, 50, 40), -Vector3.UnitY, 1000, Layers.Default, new Vector3(0, 0, 40)),
            (new Vector3(0, 50, 40), -Vector3.UnitY, 50, Layers.Default, null),
            (new Vector3(10, 50, 0), -Vector3.UnitY, 1000, Layers.Default, new Vector3(10, 5, 0)),
            (default, default, 50, Layers.All, null),
            (default, Vector3.UnitX, 0, Layers.All, null),
        ];
        // The cases fix some edges: a direction's length doesn't stretch the ray (UnitX * 9 with
        // 5.9 stops short of x 6), a ray that starts inside the wall goes on to the gate at 20 - 3
        // = 17, and a zero direction or length hits nothing. Rays going down also meet a ground at
        // y 0 that no collider here provides, but not when it lies exactly at their length.
        Assert.All(cases, one =>
        {
            var hits = physics.Ray(one.From, one.Way, one.Length, one.Layers, out var point);
            Assert.Equal(one.Hit is not null, hits);
            if (hits) Assert.InRange(Vector3.Distance(one.Hit!.Value, point), 0, 1e-3f);
        });

        Assert.True(physics.Touches(new Vector3(4, 1, 0), 2.1f, Layers.Default));
        // The wall's face is 2 away, so 1.9 misses it. The ground 1 below and the trigger at x 3
        // are within reach and must not count.
        Assert.False(physics.Touches(new Vector3(4, 1, 0), 1.9f, Layers.Default));
        Assert.False(physics.Touches(new Vector3(10, 7, 0), 1.9f, Layers.Default));
    });

    [Fact]
    public void Scripts_hear_who_comes_and_who_leaves() => OwnThread.Run(() =>
    {
        var zone = Make<BoxCollider>("zone", default, box => (box.width, box.depth, box.trigger) = (10, 10, true), isStill: true);
        var ear = zone.Object.Add<Ear>();
        var hero = Make<CircleCollider>("hero", new Vector3(20, 0, 0), null);
        Make<CircleCollider>("rock", new Vector3(20, 0, 0), null).Object.Add<Ear>();
        Frame.Turn(0.1);
        Assert.Empty(ear.Heard);

        // The zone ends at x 5, so the hero only overlaps it with its edge. The second turn shows
        // that staying inside isn't told again.
        hero.Transform.Position = new Vector3(5.5f, 0, 0);
        Frame.Turn(0.1);
        Frame.Turn(0.1);
        Assert.Equal(["+hero"], ear.Heard);

        hero.Object.Active = false;
        hero.Object.Active = true; // as a pooled object that was used again
        Frame.Turn(0.1);
        Assert.Equal(["+hero", "-hero", "+hero"], ear.Heard);

        hero.Object.Destroy();
        Frame.Turn(0.1);
        Assert.Equal(["+hero", "-hero", "+hero", "-hero"], ear.Heard);
    });

    /// <summary>
    /// Places the object before the collider is added, so the collider starts at its final position
    /// and turn. The turn is in degrees around the y axis.
    /// </summary>
    static T Make<T>(string name, Vector3 at, Action<T>? setUp, float turn = 0, bool isStill = false) where T : Collider, new()
    {
        var one = new SceneObject(name) { IsStill = isStill };
        one.Transform.Place(at, Turns.ToRotation(new Vector3(0, turn, 0)));
        return one.Add(setUp);
    }
}
