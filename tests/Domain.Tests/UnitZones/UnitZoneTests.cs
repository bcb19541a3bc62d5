/*
 * Checks how the units of a zone come back: one by one with time, out of a pool that refills after
 * a cooldown, and how Gems cut that cooldown short. The tests write a state into zone.Data, let
 * time pass or set a past moment, run the update commands and read the zone's model. Each test
 * makes its own game in a using declaration, because one of them needs additional zones. Where
 * both updates run, the one for the cooldown comes first, since it fills the pool from which units
 * return.
 */
namespace Grellix.Domain.Tests;

public sealed class UnitZoneTests
{
    /// <summary>
    /// Two zones for cases the content lacks: "wide" has a pool and many free places, and "odd" has
    /// an interval that a float can't hold exactly.
    /// </summary>
    const string MORE = """
        ---
        key: "wide"
        pos_x: 0
        pos_z: 0
        unit_key: "hopper"
        unit_count: 5
        global_unit_count: 5
        spawn_radius: 9
        spawn_time: 10
        max_patrol_area: 8
        ---
        key: "odd"
        pos_x: 0
        pos_z: 0
        unit_key: "hopper"
        unit_count: 1
        spawn_radius: 5
        spawn_time: 9.6
        max_patrol_area: 8
        """;

    /// <summary>
    /// The numbers fit an interval of 10 seconds in the meadow, with room for 3 units. After 13.7
    /// seconds one unit is due and 3 whole seconds are carried over. After 35 there is room for
    /// just 2, and at most one interval is carried over, so long absences don't pile up. If nothing
    /// is due, the time stays as it is: 9.6 here, or 35 in "wide" with its pool empty.
    /// </summary>
    [Theory]
    [InlineData("meadow", 1, 0, 9.6, 0, 0, 9.6)]
    [InlineData("meadow", 1, 0, 35, 2, 0, 10)]
    [InlineData("meadow", 2, 0, 13.7, 1, 0, 3)]
    [InlineData("meadow", 0, 0, 30 * 86400, 3, 0, 10)]
    [InlineData("meadow", 0, 0, -400 * 86400, 0, 0, 0)] // the clock was put back
    [InlineData("wide", 1, 1, 35, 3, 0, 5)]
    [InlineData("wide", 1, 0, 35, 0, 0, 35)]
    [InlineData("odd", 0, 0, 9.6, 0, 0, 9.6)] // as a float the interval is a trace longer
    [InlineData("odd", 0, 0, 9.601, 1, 0, 0)]
    public void Time_away_becomes_units(string key, int units, int pool, double secondsAway, int respawns, int poolLeft, double secondsLeftOver)
    {
        using var game = new PlayedGame("meadow", ("unit_zones", MORE));
        var zone = game.Get<UnitZonesModel>().Get(key);
        var now = game.Get<ITimeService>().Now;
        game.Write(_ =>
        {
            zone.Data.UnitCount.Value = units;
            zone.Data.GlobalRespawnUnitCount.Value = pool;
            // The last spawn is moved into the past, which has the effect of an absence without
            // moving the clock. Negative seconds put it into the future; the command then has to
            // bring it back to now.
            zone.Data.LastSpawnTime.Value = now.Add(TimeSpan.FromSeconds(-secondsAway));
        });

        using var log = new LogCapture();
        game.Execute(new UpdateUnitZoneRespawnCountCommand(key));
        Assert.Empty(log.Messages);
        Assert.Equal((respawns, poolLeft), (zone.RespawnUnitCount, zone.GlobalRespawnUnitCount));
        // Compared to three decimals, enough to tell the 0.001 second beyond the interval from the
        // 0 that is expected in the last row.
        Assert.Equal(secondsLeftOver, (now - zone.Data.LastSpawnTime.Value).TotalSeconds, 3);
    }

    [Fact]
    public void Cooldowns_take_turns_and_end_for_money()
    {
        using var game = new PlayedGame("meadow");
        var zones = game.Get<UnitZonesModel>();
        var faster = new UnitZoneBoostsDef { normalGlobalCooldownReduction = new() { multiplicativePercent = new("50") } };
        foreach (var zone in zones.AllValues) zones.RegisterBoosts(Lifetime.Eternal, zone.Key, faster, new(), BoostInfos.Initial);

        // 50 percent divide by 1.5 and don't halve: 60, 120 and 300 become 40, 80 and 200. The
        // fourth cycle starts again with the first length. The lair belongs to a boss, and the
        // normal reduction leaves its times alone.
        Assert.Equal([40, 80, 200, 40], LengthsOf(zones.Get("cave")));
        Assert.Equal([60, 120, 300, 60], LengthsOf(zones.Get("lair")));

        float[] LengthsOf(UnitZoneModel zone) =>
        [
            .. Enumerable.Range(0, 4).Select(cycle =>
            {
                game.Write(_ => zone.Data.GlobalRespawnesCount.Value = cycle);
                return MathF.Round(zone.GlobalCooldownSeconds, 3);
            }),
        ];
    }

    /// <summary>
    /// The second number divides the minutes: 600 seconds at 2 cost 10 / 2 = 5. Just full minutes
    /// count, so 59 seconds are free, and a part of a Gem is rounded up: 61 seconds at 2 come to a
    /// half and cost 1.
    /// </summary>
    [Theory]
    [InlineData(59, 1, 0)]
    [InlineData(61, 1, 1)]
    [InlineData(59, 2, 0)]
    [InlineData(61, 2, 1)]
    [InlineData(600, 2, 5)]
    public void A_skip_costs_by_the_minute(float seconds, float gemsPerMinute, int gems) => Assert.Equal(gems, UnitZoneModel.GetSkipCost(seconds, gemsPerMinute));

    [Fact]
    public void An_empty_pool_refills_after_its_cooldown_or_a_skip()
    {
        using var game = new PlayedGame("meadow");
        var zone = game.Get<UnitZonesModel>().Get("cave");
        Assert.Equal((2, 2), (zone.UnitCount, zone.GlobalRespawnUnitCount));
        game.Write(data =>
        {
            zone.Data.GlobalRespawnUnitCount.Value = 0;
            zone.Data.UnitCount.Value = 0;
            zone.Data.GlobalRespawnesCount.Value = 1;
            zone.Data.LastGlobalRespawnTime.Value = game.Get<ITimeService>().Now;
            data.Currencies.Get("HardCurrency").Amount.Value = 1;
        });

        // One cooldown has been counted already, so the second length of 120 seconds applies. It
        // costs 2 Gems and the player has 1.
        Assert.Equal((120, 2, true), (zone.SecondsToGlobalRespawn, zone.GlobalTimerSkipCost, zone.IsGlobalCleared));
        using (var log = new LogCapture())
        {
            game.Execute(new UnitZoneSkipGlobalTimerCommand("cave"));
            Assert.Equal(["No enough currency to skip global timer"], log.Messages);
        }

        // 70 seconds are left, which is one full minute, and so the single Gem is enough.
        PlayedGame.Wait(50);
        Assert.Equal(1, zone.GlobalTimerSkipCost);
        game.Execute(new UnitZoneSkipGlobalTimerCommand("cave"));
        Assert.Equal((0, 0), (zone.SecondsToGlobalRespawn, game.Data.Currencies.Get("HardCurrency").Amount.Value.Value.RoundToIntUnsafe()));

        using (var log = new LogCapture())
        {
            game.Execute(new UnitZoneSkipGlobalTimerCommand("cave"));
            Assert.Equal(["Cannot skip inactive global timer"], log.Messages);
        }

        game.Execute(new UpdateUnitZoneGlobalCooldownCommand("cave"));
        // The second update must not fill the pool or count a cycle again. The 4 are what the zone
        // had at first on the field and in the pool together.
        game.Execute(new UpdateUnitZoneGlobalCooldownCommand("cave"));
        Assert.Equal((4, 2, true), (zone.GlobalRespawnUnitCount, zone.Data.GlobalRespawnesCount.Value, zone.IsGlobalCooldownActive));
    }

    [Fact]
    public void The_time_since_a_cooldown_s_end_brings_units_too()
    {
        using var game = new PlayedGame("meadow");
        var zone = game.Get<UnitZonesModel>().Get("cave");
        game.Write(_ =>
        {
            zone.Data.GlobalRespawnUnitCount.Value = zone.Data.UnitCount.Value = 0;
            zone.Data.LastGlobalRespawnTime.Value = game.Get<ITimeService>().Now;
        });
        // 60 seconds are the cooldown and the other 11 bring one unit, which leaves 3 of 4 in the
        // pool. The time is counted from the end of the cooldown and not from the moment of the
        // update.
        PlayedGame.Wait(60 + 11);
        game.Execute(new UpdateUnitZoneGlobalCooldownCommand("cave"));
        game.Execute(new UpdateUnitZoneRespawnCountCommand("cave"));
        Assert.Equal((1, 3), (zone.RespawnUnitCount, zone.GlobalRespawnUnitCount));
    }

    [Fact]
    public void A_boss_s_zone_rests_from_the_moment_it_is_empty()
    {
        using var game = new PlayedGame("meadow");
        var zone = game.Get<UnitZonesModel>().Get("lair");
        // While the boss is there the 500 seconds bring the zone no nearer to its next cooldown's
        // end: the catch below starts a full 60 seconds. IsGlobalCooldownActive is true here
        // although no time is left, so it can't be read as a running timer.
        PlayedGame.Wait(500);
        Assert.True(zone.IsGlobalCooldownActive);
        Assert.Equal(0, zone.SecondsToGlobalRespawn);

        game.Execute(new CatchUnitByHeroCommand("player", "lair", default));
        Assert.Equal((60, false), (zone.SecondsToGlobalRespawn, zone.CanSkipGlobalTimer));
        PlayedGame.Wait(61);
        game.Execute(new UpdateUnitZoneGlobalCooldownCommand("lair"));
        game.Execute(new UpdateUnitZoneRespawnCountCommand("lair"));
        Assert.True(zone.CheckShouldSpawnUnit());
    }

    [Fact]
    public void All_units_of_a_kind_share_one_life()
    {
        using var game = new PlayedGame("meadow");
        var giant = game.Get<UnitsModel>().Get("giant");
        Assert.Equal(0, giant.CurrentLifetime);
        Spawn();
        PlayedGame.Wait(20);
        Spawn();
        // The second spawn came 20 seconds after the first and left its time alone, so 60 - 20 are
        // left for both. A catch ends the life, and the next spawn has the full 60 again.
        Assert.Equal(40, giant.CurrentLifetime);

        game.Execute(new CatchUnitByHeroCommand("player", "lair", default));
        Assert.Equal(0, giant.CurrentLifetime);
        Spawn();
        Assert.Equal(60, giant.CurrentLifetime);

        Clock.UtcNow = Clock.UtcNow.AddDays(-1); // it doesn't live a day longer for that
        PlayedGame.Wait(0);
        Assert.Equal(0, giant.CurrentLifetime);
        // The default time clears the old spawn, which lies in the future after the change of the
        // clock. The new spawn then starts a full life instead of joining the old one, as the
        // second did above.
        game.Execute(new SetSpawnTimeUnitCommand("giant", default));
        Spawn();
        Assert.Equal(60, giant.CurrentLifetime);

        void Spawn() => game.Execute(new SetSpawnTimeUnitCommand("giant", game.Get<ITimeService>().Now));
    }
}
