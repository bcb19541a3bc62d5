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
}
