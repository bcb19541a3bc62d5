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

    static Vector3 Own => World.Default.Get<HeroesModel>().LocationPlayer.Position;
}
