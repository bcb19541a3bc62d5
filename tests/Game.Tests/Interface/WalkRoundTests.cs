using System.Numerics;
using Grellix.Engine.Templates;
using SkiaSharp;

namespace Grellix.Game.Tests;

public class WalkRoundTests
{
    /// <summary>The widest screen has the most room, so the narrowest one is looked at.</summary>
    [Fact]
    public void Nothing_covers_the_face_or_a_price_wherever_one_stands_at_what_is_for_sale() => WholeGame.Play([static game =>
    {
        ScreenLayers.Resize(540, 960);
        RoundWalk.KnowAllUnits();
        HudPlacesTests.FillAllParts();
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<HeroesModel>().LocationPlayer.Data.Cargo.Value = 1000; // or something would be caught
        var (covered, prices) = (new List<string>(), 0);
        var ring = game.Get<UnitZonesModel>().Get("bubbles"); // it is for sale, too
        var places = game.Get<ConstructionsModel>().AllValues.Where(static building => building.Location == "Main").Select(static building => (building.Key, Stops: RoundWalk.Stops(building)));
        foreach (var (key, stops) in places.Append((ring.Key, RoundWalk.Stops(ring.Pos, 20))))
            foreach (var stop in stops.ToList())
            {
                RoundWalk.Stand(stop);
                for (var i = 0; i < 45; i++) Frame.Turn(1 / 60d);
                var painted = ScreenLayers.All.OfType<ElementLayer>().SelectMany(static layer => TestInterface.Painted(layer.Root)).ToList();
                covered.AddRange(painted.Where(one => Touches(one.Box, Face())).Select(one => $"{key} from {stop:0}: {one.Name} lies on the face"));
                if (key == ring.Key) continue; // its sign is seen from afar, and stays where it is
                foreach (var price in painted.Where(static one => one.Name.EndsWith("costButton/", StringComparison.Ordinal)))
                {
                    prices++;
                    covered.AddRange(painted.Where(one => !one.Name.Contains("WorldUi") && Touches(one.Box, price.Box)).Select(one => $"{key} from {stop:0}: {one.Name} lies on the price"));
                }
            }

        Assert.Empty(covered.Distinct());
        Assert.True(prices > 100);
    }], content: "", beginning: new Beginning().With("upgrades", 4).Owning(700, "Money"));

    static bool Touches(SKRect one, SKRect other) => SKRect.Intersect(one, other) is { Width: > 2, Height: > 2 };

    /// <summary>From eye to eye, and down to the mouth.</summary>
    static SKRect Face()
    {
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<PositionComponent>().Build().TryFirst(out var player));
        var middle = player.Get<PositionComponent>().position + new Vector3(0, 8.6f, -5);
        var (upper, lower) = (ToCanvas(middle + new Vector3(-3.7f, 2, 0)), ToCanvas(middle + new Vector3(3.7f, -2.2f, 0)));
        return new SKRect(upper.X, upper.Y, lower.X, lower.Y);
    }

    static Vector2 ToCanvas(Vector3 point)
    {
        var seen = Camera.Main!.ToViewport(point);
        return new Vector2(seen.X, 1 - seen.Y) * ScreenLayers.Size;
    }
}
