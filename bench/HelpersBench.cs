using System.Diagnostics;
using System.Numerics;

namespace Grellix.Bench;

/// <summary>Helpers at work on the finished island, and a fight.</summary>
static class HelpersBench
{
    const int Helpers = 40;

    public static void Run()
    {
        var alone = SecondsForAMinute(catchers: 0, carriers: 0);
        Measure.Show(2, SecondsForAMinute(Helpers, 0) / alone, $"times as long for a frame with {Helpers} catchers");
        Measure.Show(2, SecondsForAMinute(0, Helpers) / alone, $"times as long for a frame with {Helpers} carriers");

        using var place = new PlayedPlace("arena");
        place.Enter("scenes/Arena");
        place.Turn(3);
        place.App.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.PlayerImmortality, true));
        for (var i = 0; i < 30; i++)
        {
            var zone = place.World.CreateEntity();
            var (sin, cos) = MathF.SinCos(i);
            zone.Set(new UnitSpawnerBaseComponent { selfEntity = zone, position = new Vector3(sin, 0, cos) * 14, patrolBox = new Vector3(20), key = "meadow", units = [] });
            place.World.PublishNextFrame(new UnitSpawnRequestedEventData(zone, "meadow", "snapper", new Vector3(sin, 0, cos) * 14, 0));
        }

        place.App.Get<HeroesModel>().LocationPlayer.entity.Remove<HeroDamageEffectsComponent>(); // or it would flash all the time
        place.Wait(60); // until all is compiled for good
        Measure.AtMost(0, Measure.UsualBytes(() => place.Turn(), 600), "bytes for a frame with 30 attackers around the creature");
    }

    static double SecondsForAMinute(int catchers, int carriers)
    {
        using var place = new PlayedPlace();
        place.App.Get<BotsModel>().RegisterBoosts(place.App.Lifetime, new() { catchersCount = Add(catchers), deliversCount = Add(carriers) }, new(), BoostInfos.Initial);
        place.App.Write(static data =>
        {
            foreach (var key in new[] { "upgrades", "black_market", "spring", "burrow" }) data.Constructions.Get(key).Lvl.Value = 8;
        });
        place.Enter("scenes/Main");
        place.Turn(3);
        place.App.App.FlowContext.InitiateFlow(new UpdateBotsCountFlow()).GetAwaiter().GetResult();
        place.Wait(30);
        var started = Stopwatch.GetTimestamp();
        place.Wait(60);
        return Stopwatch.GetElapsedTime(started).TotalSeconds;
    }

    static BigDoubleBoostDef Add(int count) => new() { additive = new(count.ToString()) };
}
