/*
 * Pins down the edge cases of Maths, and the repeatability and bounds of Chance. The Maths tests
 * compare results with values worked out by hand and need neither a frame nor a thread of their
 * own. Chance keeps a state that Chance.Seed sets, so its test seeds before it draws.
 */
using System.Numerics;

namespace Grellix.Engine.Tests;

public class MathsTests
{
    /// <summary>
    /// The last two look straight up and down, where forward is parallel to the up axis and a plain
    /// cross product of the two would be zero. (-2, 3, 1) is not of unit length.
    /// </summary>
    public static readonly TheoryData<float, float, float> Looks = new() { { 0, 0, 1 }, { 1, 0, 0 }, { 0, 0, -1 }, { -2, 3, 1 }, { 0, 1, 0 }, { 0, -5, 0 } };

    [Theory]
    [MemberData(nameof(Looks))]
    public void A_look_rotation_looks_there_with_its_head_up(float x, float y, float z)
    {
        var forward = new Vector3(x, y, z);
        var look = Maths.LookRotation(forward);
        Assert.True(Vector3.Distance(Maths.Direction(forward), Vector3.Transform(Vector3.UnitZ, look)) < 1e-4f);
        // Looking straight up or down leaves the head level, with Y about 0, hence the small slack
        // below zero.
        Assert.True(Vector3.Transform(Vector3.UnitY, look).Y >= -1e-4f);
    }

    /// <summary>
    /// A length of 9e-6 already counts as no direction.
    /// </summary>
    [Fact]
    public void A_vector_without_direction_has_none() =>
        Assert.Equal((Vector3.Zero, Quaternion.Identity), (Maths.Direction(new Vector3(9e-6f, 0, 0)), Maths.LookRotation(Vector3.Zero)));

    [Theory]
    [InlineData(1, 1.0000005f, true)]
    [InlineData(1, 1.000002f, false)]
    [InlineData(0, 0, true)]
    [InlineData(0, 1e-7f, false)]
    [InlineData(1e6f, 1e6f + 0.5f, true)]
    public void Nearly_equal_grows_with_the_values(float one, float other, bool areNearly) => Assert.Equal(areNearly, Maths.IsNearly(one, other));

    [Theory]
    [InlineData(0.5f, 0)]
    [InlineData(1.5f, 2)]
    [InlineData(-2.5f, -2)]
    [InlineData(2.6f, 3)]
    public void A_half_goes_to_the_even_number(float value, int rounded) => Assert.Equal(rounded, Maths.Round(value));

    [Fact]
    public void Steps_reach_the_goal_and_no_further()
    {
        Assert.Equal((2, 3, -1), (Maths.Step(0f, 3, 2), Maths.Step(2f, 3, 2), Maths.Step(0f, -1, 2)));
        // The way is 5 long, so a step of 2 covers 2 / 5 = 0.4 of it.
        Assert.Equal(new Vector3(0, 4, 3) * 0.4f, Maths.Step(Vector3.Zero, new Vector3(0, 4, 3), 2));
        var quarter = Turns.ToRotation(new Vector3(0, 90, 0));
        Assert.Equal(30, Maths.Degrees(Quaternion.Identity, Maths.Step(Quaternion.Identity, quarter, 30)), 0.01f);
        // A step wider than the 90 degrees left must return the goal itself, so no tolerance is
        // given.
        Assert.Equal(quarter, Maths.Step(Quaternion.Identity, quarter, 100));
    }

    [Theory]
    [InlineData(0, 0, 4)]
    [InlineData(0, 0, -4)]
    public void Directions_swing_round_and_keep_their_length(float x, float y, float z)
    {
        // A straight blend would cut the corner and be only 2.83 long halfway; swinging keeps 4.
        var half = Maths.BlendDirections(new Vector3(4, 0, 0), new Vector3(x, y, z), 0.5f);
        Assert.Equal((4, 45), (half.Length(), Maths.Degrees(half, Vector3.UnitX)), (one, other) => MathF.Abs(one.Item1 - other.Item1) + MathF.Abs(one.Item2 - other.Item2) < 0.01f);
        // Opposite directions leave open which way round to go, and their straight middle is zero.
        // So only the length is checked.
        Assert.Equal(4, Maths.BlendDirections(new Vector3(4, 0, 0), new Vector3(-4, 0, 0), 0.5f).Length(), 0.001f);
    }

    [Fact]
    public void Chance_repeats_with_its_seed_and_keeps_its_bounds()
    {
        Assert.Equal(Draw(7), Draw(7));
        Assert.NotEqual(Draw(7), Draw(8));
        Chance.Seed(1);
        var whole = new HashSet<int>();
        for (var i = 0; i < 2000; i++)
        {
            // The lower bound can be drawn, the upper one cannot: 2, 3 and 4 turn up, 5 does not.
            whole.Add(Chance.Whole(2, 5));
            Assert.InRange(Chance.Number(-3, 2), -3, 2);
            Assert.InRange(Chance.InDisc().Length(), 0, 1.0001f);
            Assert.InRange(Chance.InSphere().Length(), 0, 1.0001f);
            Assert.Equal(1, Chance.OnSphere().Length(), 0.0001f);
        }

        Assert.Equal([2, 3, 4], whole.Order());

        static List<float> Draw(int seed)
        {
            Chance.Seed(seed);
            // The spread draws all ten numbers before returning. A lazy sequence would draw them
            // only after a later call had seeded again.
            return [.. Enumerable.Range(0, 10).Select(_ => Chance.Share())];
        }
    }
}
