using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Game.Tests;

public class HerdTests
{
    /// <summary>The rings with the largest animals, and with those that fly.</summary>
    [Fact]
    public void Nobody_stands_in_somebody_else_eight_seconds_after_one_has_come() => WholeGame.Play([static game =>
    {
        RoundWalk.KnowAllUnits();
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Constructions.Get("cocoon").Lvl.Value = 6;
        var (stuck, met) = (new List<string>(), 0);
        foreach (var ring in (string[])["crumblers", "big_bubbles", "flurries", "fire_flurries", "ridge", "blossoms"])
        {
            var zone = game.Get<UnitZonesModel>().Get(ring);
            RoundWalk.Stand(zone.Pos - new Vector3(0, 0, zone.PatrolBox.X + 40)); // out of reach, and nobody shies
            for (var frame = 1; frame <= 660; frame++)
            {
                Frame.Turn(1 / 60d);
                if (frame < 480 || frame % 60 > 0) continue;
                var herd = Standing(zone.UnitKey).ToList();
                met += herd.Count;
                stuck.AddRange(from one in herd from other in herd where one.Number < other.Number && Vector3.Distance(one.Place, other.Place) < 0.8f * (one.Radius + other.Radius) select $"{ring}: {one} and {other}");
            }
        }

        Assert.Empty(stuck);
        Assert.True(met > 40, $"Only {met} stood there");
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")));

    static IEnumerable<(int Number, Vector3 Place, float Radius)> Standing(string unit)
    {
        var number = 0;
        foreach (var entity in World.Default.Filter.With<UnitComponent>().With<SceneObjectComponent>().Without<UnitFsmStates.Patrol.Walk>().Build())
            if (entity.Get<UnitComponent>().model.Key == unit && entity.Get<SceneObjectComponent>().sceneObject.Find("Body") is { } body)
                yield return (number++, body.Transform.Position, body.Get<Ball>()!.radius * body.Transform.Scale.X);
    }
}
