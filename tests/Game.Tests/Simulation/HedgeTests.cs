using System.Numerics;
using Grellix.Engine.Tests;

namespace Grellix.Game.Tests;

public class HedgeTests
{
    /// <summary>Hedges keep the creature from the back of tall houses. Whoever runs up beside one has to slide past it.</summary>
    [Theory]
    [InlineData("upgrades")]
    [InlineData("black_market")]
    public void Nobody_sticks_beside_a_house(string building) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        place.Enter("scenes/Main");
        place.Wait(1);
        var middle = place.App.Get<ConstructionsModel>().Get(building).Pos;
        var hero = place.App.Get<HeroesModel>().LocationPlayer;
        var player = place.World.Filter.With<PlayerHeroMarker>().With<NavMeshAgentComponent>().Build();
        var stuck = new List<float>();
        for (var beside = -15f; beside <= 15; beside += 0.25f)
        {
            if (MathF.Abs(beside) < 10) continue; // there he runs against the house itself
            Assert.True(player.TryFirst(out var entity));
            entity.Set(new TeleportRequestComponent { teleportKey = "", targetPoint = middle + new Vector3(beside, 0, 2) });
            place.Turn(5);
            var from = hero.Position;
            Input.KeyDown(KeyCode.W);
            place.Wait(1.5);
            Input.KeyUp(KeyCode.W);
            place.Wait(0.3);
            if (Vector3.Distance(from, hero.Position) < 6) stuck.Add(beside);
        }

        Assert.Empty(stuck);
    });

    /// <summary>Who pushes east at the shore comes to the bridge, from both sides of it.</summary>
    [Theory]
    [InlineData(64, 24)]
    [InlineData(62, 12)]
    [InlineData(76, -14)]
    [InlineData(70, -20)]
    public void The_bank_leads_to_the_bridge(float x, float z) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning().BehindEastGate().Save());
        place.Enter("scenes/Main");
        place.Turn(60);
        var player = place.App.Get<HeroesModel>().LocationPlayer;
        place.System<TeleportSystem>().TeleportHero("", player.Guid, new Vector3(x, 0, z), ref player.entity);
        place.Turn(30);
        place.Hold(KeyCode.D);
        place.Wait(8);
        Assert.True(player.Position.X > 95, $"{player.Position}");
    });

    /// <summary>He goes round it on one side, and isn't led back by its next edge.</summary>
    [Theory]
    [InlineData(148, 22, 0, 1)]
    [InlineData(148, 52, 0, -1)]
    [InlineData(136, 40, 1, 0)]
    public void Who_runs_straight_against_something_round_gets_past_it(float x, float z, int east, int north) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read("Frostcap")).Save());
        place.Enter("scenes/Main");
        place.Wait(1);
        var start = new Vector3(x, 0, z);
        var walker = new SceneObject { Transform = { Position = start } }.Add<NavAgent>();
        for (var i = 0; i < 90; i++)
        {
            walker.Velocity = new Vector3(east, 0, north) * 25;
            place.Turn();
        }

        Assert.InRange(Vector3.Dot(walker.NextPosition - start, new Vector3(east, 0, north)), 22, 50);
    });
}
