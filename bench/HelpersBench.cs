using System.Diagnostics;
using System.Numerics;

namespace Grellix.Bench;

/// <summary>Helpers at work on the finished island, and a fight.</summary>
static class HelpersBench
{
    const int Helpers = 40;
    const string Puffers = "blossoms";

    public static void Run()
    {
        var alone = TicksOfAFrame(catchers: 0, carriers: 0);
        Measure.Show(2, TicksOfAFrame(Helpers, 0) / alone, $"times as long for a frame with {Helpers} catchers");
        Measure.Show(2, TicksOfAFrame(0, Helpers) / alone, $"times as long for a frame with {Helpers} carriers");

        if (Environment.GetCommandLineArgs().Contains("Helpers", StringComparer.OrdinalIgnoreCase)) MeasurePay(); // they work for more than an hour

        using var place = new PlayedPlace("arena");
        place.Enter("scenes/Arena");
        place.Turn(3);
        place.App.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.PlayerImmortality, true));
        for (var i = 0; i < 30; i++)
        {
            var zone = place.World.CreateEntity();
            var (sin, cos) = MathF.SinCos(i);
            zone.Set(new UnitSpawnerBaseComponent { selfEntity = zone, position = new Vector3(sin, 0, cos) * 14, patrolBox = new Vector3(20), key = "meadow", units = [] });
            place.World.PublishNextFrame(new UnitSpawnRequestedEventData(zone, "meadow", i % 2 == 0 ? "snapper" : "slinger", new Vector3(sin, 0, cos) * 14, 0));
        }

        place.App.Get<BotsModel>().RegisterBoosts(place.App.Lifetime, new() { deliversCount = Add(Helpers) }, new(), BoostInfos.Initial);
        place.App.App.FlowContext.InitiateFlow(new UpdateBotsCountFlow()).GetAwaiter().GetResult();
        place.App.Get<HeroesModel>().LocationPlayer.entity.Remove<HeroDamageEffectsComponent>(); // or it would flash all the time
        place.Wait(180); // until all is compiled for good
        Measure.AtMost(48, Measure.UsualBytes(() => place.Turn(), 600), $"bytes for a frame with {Helpers} carriers, and 30 attackers around the creature: a throw takes a few");
    }

    static void MeasurePay()
    {
        // Each plays in a world of its own, so they do it side by side.
        var (coins, flakes, byRing) = (0.0, 0.0, new Dictionary<float, (double Rests, double Hunts)> { [1] = default, [1.3f] = default });
        var byGame = new Dictionary<string, (double Rests, double Hunts)> { ["third/Minute12"] = default, ["Steps"] = default };
        var byPlace = new Dictionary<string, double> { [""] = 0, ["big_bubbles"] = 0 };
        Measure.SideBySide(
        [
            () => coins = CoinsInAMinute(catchers: 4),
            () => flakes = SnowflakesInAMinute(),
            () => byRing[1] = BesidePuffers(SlowPlayer(), 1, Puffers),
            () => byRing[1.3f] = BesidePuffers(SlowPlayer(), 1.3f, Puffers),
            () => byGame["third/Minute12"] = BesidePuffers(WithHut("third/Minute12"), 1.3f, "ridge", "leaf_glade"),
            () => byGame["Steps"] = BesidePuffers(WithHut("Steps"), 1.3f, "ridge", "grown_meadow", "grown_leaf_glade"),
            () => byPlace[""] = CoinsOfWhoStands("Underroot"),
            () => byPlace["big_bubbles"] = CoinsOfWhoStands("Underroot", "big_bubbles"),
        ]);

        // The creature earns 10,300 by then. Four of them bring a quarter of that.
        Measure.AtMost(3000, coins, "Coins a minute that four catchers bring");
        Measure.AtMost(5, 10_300 / coins, "times as much brings the creature");

        // Whoever has just got his first crab and rests beside the Puffers comes back to a quarter of what the best harmless herd brings.
        foreach (var (game, (rests, hunts)) in byGame)
            Measure.AtMost(4, hunts / rests, $"times as much as resting beside the Puffers brings the best harmless herd in the kept game {game}, with the first crab ({hunts:0} and {rests:0} Coins a minute)");

        // Hunting Puffers pays him hardly more.
        foreach (var (share, (rests, hunts)) in byRing)
            Measure.AtMost(1.25, hunts / rests, $"times as much brings who hunts Puffers as who rests {(share > 1 ? "beside" : "at the edge of")} their ring with his first crab ({rests:0} Coins a minute)");

        // Behind the second gate it earns 38,600. Crabs live there, too.
        foreach (var (ring, earned) in byPlace)
            Measure.AtMost(0.34, earned / 38_600, $"times as much as who hunts has who stands {(ring.Length == 0 ? "at home" : "among the big Blubs")}, with all that the hut sells");

        // By then the creature earns 3,500 in the cold. What the catcher brings pays for none of the snow's buildings by itself.
        Measure.AtMost(300, flakes, "Snowflakes a minute that the winter catcher brings");
        Measure.AtMost(35, 3500 / flakes, "times as much brings the creature");
    }

    /// <summary>The middle one of a minute, so that a busy machine matters less.</summary>
    static double TicksOfAFrame(int catchers, int carriers)
    {
        using var place = Employ(catchers, carriers);
        place.Wait(30);
        var ticks = new long[3600];
        for (var i = 0; i < ticks.Length; i++)
        {
            var started = Stopwatch.GetTimestamp();
            place.Turn();
            ticks[i] = Stopwatch.GetTimestamp() - started;
        }

        Array.Sort(ticks);
        return ticks[ticks.Length / 2];
    }

    /// <summary>He has just built the hut, and hunted Leaflings for it.</summary>
    static Beginning SlowPlayer() => new Beginning().With("upgrades", 8).With("black_market", 2).With("spring", 4).With("burrow", 3).WithUpgrade("Catching_Speed", 1)
        .BehindEastGate().With("bot_shop", 1).WithUpgrade("Bot_Delivers", 1).With(static data => data.Currencies.Lookup.GetOrCreate(CurrencyKeys.Money, out _).BestHunt.Value = 3300);

    static Beginning WithHut(string kept) => new Beginning(KeptGame.Read(kept)).BehindEastGate().With("bot_shop", 1).WithUpgrade("Bot_Delivers", 1);

    /// <summary>Coins a minute of who hunts the best of those herds, and then stands there for ten minutes. The load that he has at the end counts, too.</summary>
    /// <param name="share">How far from the middle of the ring he stands, as a share of the way to its edge.</param>
    static (double Rests, double Hunts) BesidePuffers(Beginning beginning, float share, params string[] herds)
    {
        const int Minutes = 10;
        using var place = new PlayedPlace(savedGame: beginning.Save());
        var zones = place.App.Get<UnitZonesModel>();
        var ring = zones.Get(Puffers);
        var hunter = new Hunter(place, CurrencyKeys.Money, PlayedPlace.Step);
        var spot = ring.Pos + new Vector3(0.76f, 0, 0.64f) * (ring.Def.maxPatrolArea * share);
        Arrive(BigDouble.Zero);
        var hunts = herds.Max(herd => hunter.Earn(40, 60, () => hunter.Follow(zones.Get(herd))));
        Arrive(hunts); // he has done so for longer
        place.App.App.FlowContext.InitiateFlow(new UpdateBotsCountFlow()).GetAwaiter().GetResult();
        var before = Owned();
        place.Wait(60 * Minutes);
        return ((Owned() - before).ToDoubleUnsafe() / Minutes, hunts);

        void Arrive(BigDouble hunted)
        {
            place.App.Write(data =>
            {
                foreach (var known in herds.Append(Puffers)) data.Units.Lookup.GetOrCreate(zones.Get(known).UnitKey, out _).CaughtCount.Value = 1000;
                var coins = data.Currencies.Get(CurrencyKeys.Money);
                (data.CurrentLocationZone.Value, coins.BestHunt.Value) = (CoreConstants.LocationZones.At(spot), BigDouble.Max(coins.BestHunt.Value, hunted));
            });
            hunter.Hero.Position = spot;
            place.Enter("scenes/Main");
            place.Turn(3);
        }

        BigDouble Owned() => place.App.Data.Currencies.Get(CurrencyKeys.Money).Amount.Value.Value + hunter.Hero.Carried(CurrencyKeys.Money);
    }

    static double CoinsInAMinute(int catchers)
    {
        const int Minutes = 6;
        using var place = Employ(catchers, carriers: 0);
        place.Wait(60 * Minutes);
        return (place.App.Data.Currencies.Get(CurrencyKeys.Money).Amount.Value.Value / Minutes).ToDoubleUnsafe();
    }

    static double SnowflakesInAMinute()
    {
        const int Minutes = 6;
        var earned = 0.0;
        WholeGame.Play([game =>
        {
            const string Helper = "winter"; // nobody is there to see how he comes
            var (world, flakes) = (game.Get<World>(), game.Get<CurrenciesModel>().Get(CurrencyKeys.SnowFlake));
            world.Execute(new CreateConfiguredBotCommand(Helper, "bot_catcher_winter"));
            var helper = game.Get<HeroesModel>().GetByGuid(Helper);
            helper.Position = world.FindBeside(game.Get<ConstructionsModel>().Get(helper.StartConstruction!));
            world.System<BotHeroSpawnSystem>().SpawnBot(helper.Key, Helper);
            for (var i = 0; i < 3600 * Minutes; i++) Frame.Turn(PlayedPlace.Step);
            earned = flakes.TotalCollected.ToDoubleUnsafe() / Minutes;
        }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")).With("winter_base", 3).WithUpgrade("bot_catcher_winter", 1));
        return earned;
    }

    /// <summary>What somebody gets who stands still in a kept game, at home or in a ring, with all that the hut sells. Rings are full at first, so that doesn't count.</summary>
    static double CoinsOfWhoStands(string kept, string? ring = null)
    {
        const int Minutes = 6;
        var beginning = new Beginning(KeptGame.Read(kept)).WithUpgrade("Bot_Catchers", 4).WithUpgrade("Bot_Delivers", 5)
            .WithUpgrade("Bot_Catching_speed", 5).WithUpgrade("Bot_Catchers_Cargo", 5).WithUpgrade("Bot_Delivers_Cargo", 5)
            .With(static data => data.CurrentLocation.Value = data.DesiredLocation.Value = CoreConstants.Locations.MAIN);
        using var place = new PlayedPlace(savedGame: beginning.Save());
        var spot = ring is null ? Vector3.Zero : place.App.Get<UnitZonesModel>().Get(ring).Pos;
        place.App.Write(data => data.CurrentLocationZone.Value = CoreConstants.LocationZones.At(spot));
        place.App.Get<HeroesModel>().LocationPlayer.Position = spot;
        place.Enter("scenes/Main");
        place.Turn(3);
        place.App.App.FlowContext.InitiateFlow(new UpdateBotsCountFlow()).GetAwaiter().GetResult();
        var coins = place.App.Get<CurrenciesModel>().Get(CurrencyKeys.Money);
        place.Wait(120);
        var before = coins.TotalCollected;
        place.Wait(60 * Minutes);
        return ((coins.TotalCollected - before) / Minutes).ToDoubleUnsafe();
    }

    static PlayedPlace Employ(int catchers, int carriers)
    {
        var place = new PlayedPlace(savedGame: new Beginning().BehindEastGate().Save());
        place.App.Get<BotsModel>().RegisterBoosts(place.App.Lifetime, new() { catchersCount = Add(catchers), deliversCount = Add(carriers) }, new(), BoostInfos.Initial);
        place.App.Write(static data =>
        {
            foreach (var key in new[] { "upgrades", "black_market", "spring", "burrow" }) data.Constructions.Get(key).Lvl.Value = 8;
        });
        place.Enter("scenes/Main");
        place.Turn(3);
        place.App.App.FlowContext.InitiateFlow(new UpdateBotsCountFlow()).GetAwaiter().GetResult();
        return place;
    }

    static BigDoubleBoostDef Add(int count) => new() { additive = new(count.ToString()) };
}
