using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>Whoever stops before something that he has come for sees it, at any size.</summary>
public sealed class StandBesideTests
{
    [Theory]
    [InlineData(6, 0, 0)]
    [InlineData(6, 3, -13)]
    [InlineData(6, 0, 6)]
    [InlineData(12, 0, 0)]
    public void Who_hides_a_site_steps_aside_and_its_card_stays(int cocoon, float east, float north) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        var site = game.Get<ConstructionsModel>().Get("cave_market").Pos;
        var stop = site + new Vector3(east, 0, north);
        RoundWalk.Stand(stop);
        TestInterface.Turn(20);
        Assert.Equal(stop, Own, static (one, other) => Vector3.Distance(one, other) < 0.5f); // he may only be aiming
        TestInterface.Turn(160);
        var rest = Own;
        Assert.True(MathF.Abs(rest.X - site.X) >= 14 || rest.Z - site.Z <= -14, $"{rest - site}"); // beside it, or below it in the picture
        TestInterface.Turn(60);
        Assert.Equal(rest, Own);
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind("cave_market", out var building) && building.Has<OpenSignMarker>());
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cocoon", cocoon));

    /// <summary>The card is open since he came to the market's corner, and one more step brings him before its door.</summary>
    [Fact]
    public void Who_hides_a_building_only_after_a_short_step_is_led_aside_too() => WholeGame.Play([static game =>
    {
        var market = game.Get<ConstructionsModel>().Get("black_market").Pos;
        RoundWalk.Stand(market + new Vector3(12, 0, -13));
        TestInterface.Turn(120);
        Assert.Equal(market + new Vector3(12, 0, -13), Own, static (one, other) => Vector3.Distance(one, other) < 0.5f);
        var stick = World.Default.System<JoystickInputSystem>();
        for (var i = 0; i < 17; i++)
        {
            stick.OnJoystickMove(-Vector2.UnitX);
            TestInterface.Turn(1);
        }

        stick.OnJoystickDrop();
        TestInterface.Turn(150);
        Assert.InRange(Own.Z - market.Z, -23, -20); // his head isn't before its door
    }], content: "", beginning: new Beginning().With("upgrades", 3).With("black_market", 2).Owning(5000, "Money"));

    /// <summary>He wants to get past it, in short pushes: each goes on where the last one ended, or farther ahead.</summary>
    [Theory]
    [InlineData("spring", 10, -18, -1, 1)]
    [InlineData("spring", -6, -20, 0, 1)]
    [InlineData("medal_shop", 20, 6, -1, 0)]
    public void Nobody_is_led_back_against_his_push(string building, float east, float north, float pushEast, float pushNorth) => WholeGame.Play([game =>
    {
        var push = Vector2.Normalize(new(pushEast, pushNorth));
        var stick = World.Default.System<JoystickInputSystem>();
        RoundWalk.KnowAllUnits();
        RoundWalk.Stand(game.Get<ConstructionsModel>().Get(building).Pos + new Vector3(east, 0, north));
        TestInterface.Turn(20);
        for (var press = 0; press < 4; press++)
        {
            for (var i = 0; i < 60; i++)
            {
                stick.OnJoystickMove(push);
                TestInterface.Turn(1);
            }

            stick.OnJoystickDrop();
            TestInterface.Turn(10);
            var stop = Own;
            TestInterface.Turn(100);
            var way = Own - stop;
            Assert.True((way.X * push.X) + (way.Z * push.Y) >= -0.31f * way.Length(), $"{press}: from {stop} to {Own}");
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")));

    static Vector3 Own => World.Default.Get<HeroesModel>().LocationPlayer.Position;
}
