/*
 * Executes 30,000 randomly drawn commands against one game and checks after each that currencies,
 * cargo and unit counts stay within their bounds. Each pass draws an index into actions, runs that
 * entry and counts it in worked unless the game refuses; the checks follow in both cases. After
 * 10,000 and 20,000 commands the game restarts and the loop goes on with the restored state. The
 * local functions share game and random with the loop.
 */
using System.Numerics;

namespace Grellix.Domain.Tests;

/// <summary>Somebody who catches, sells and buys at any time, for months, while the clock jumps.</summary>
public sealed class RandomDaysTests
{
    const int Commands = 30_000;

    [Fact]
    public void Units_neither_get_lost_nor_multiply() => OwnThread.Run(() =>
    {
        using var game = new PlayedGame("meadow");
        // The fixed seed repeats the test's own draws from run to run. Adding or removing an
        // action shifts the whole sequence, because the list's length is part of each draw.
        var random = new Random(5);
        game.Execute(new CreateConfiguredBotCommand("bot", "bot_deliver"));
        string[] heroes = ["player", "bot", "playerMinigame"], places = ["upgrades", "cave"];
        // The lambdas draw their arguments when they run, not when the array is built. The second
        // jump reaches from an hour back to a little over two days ahead, so timers also meet a
        // clock that runs backwards.
        Action[] actions =
        [
            () => Jump(random.Next(1, 90)),
            () => Jump(random.Next(-3600, 200_000)),
            Respawn,
            () => game.Execute(new CatchMultipleUnitsByHeroCommand("player", [.. Caught(3)], [default, default, default], [null, null, null])),
            () => game.Execute(new CatchUnitByHeroCommand("bot", Any(Zones()).Key, default)),
            CatchCrop,
            () => game.Execute(new SaleCargoHeroCommand(Any(heroes), Any(places))),
            () => game.Execute(new TakeDeliveryCargoFromHeroCommand(BigDouble.Min(random.Next(5), game.Get<HeroesModel>().MainPlayer.CurrentCargo), "bot", "player")),
            () => game.Execute(new EmptyCargoHeroCommand(Any(heroes))),
            () => game.Execute(new RescaleHeroCargoCommand("player")),
            () => game.Execute(new UnitZoneSkipGlobalTimerCommand(Any(Zones()).Key)),
            () => game.Execute(new ForceResetUnitZoneGlobalRespawnTimeCommand(Any(Zones()).Key)),
            () => game.Execute(new SetMaxUnitZoneRespawnCountCommand(Any(Zones()).Key)),
            () => game.Execute(new UnlockUnitZoneCommand("lair")),
            () => game.Execute(new UnlockUnitFarmCommand("patch")),
            () => game.Execute(new UnlockGateTimerCommand("gate")),
            () => game.Execute(new OpenGateTimerCommand("gate")),
            () => game.Execute(new CloseGateTimerCommand("gate", random.Next(2) == 0)),
            () => game.Execute(new FogAreaUnlockCellCommand("mist", random.Next(40))),
            () => game.Execute(new PurchaseHeroSkinCommand("Fancy_Body")),
            () => game.Execute(new HeroSkinActivationCommand(Any(["Fancy_Body", "Default_Body"]), "player")),
            () => game.Execute(new HeroSkinResetCommand("player", HeroSkinType.PlayerTrail)),
            () => game.Execute(new UnlockZoneLevelCommand(Any(["first", "second"]))),
            () => game.Execute(new IncrementLevelCommand()),
            () => game.Execute(new RequestLocationChangeCommand(Any(["Main", "Minigame", "Atlantis"]))),
            () => game.Execute(new SyncLocationCommand()),
            () => game.Execute(new SetBiomKeyCommand(random.Next(2) == 0 ? "cold" : null, game.Get<HeroesModel>().MainPlayer)),
            () => game.Get<FreezeStatesModel>().Get("grellix").ColdDamageAmount = random.Next(100),
            () =>
            {
                while (!game.Data.Drops.IsEmpty) game.Execute(new OpenDropCommand(game.Data.Drops.First.Guid));
            },
        ];

        // Completed runs per action. The last assertion wants each above zero, so an action that
        // is refused every time fails the test instead of passing without having tested anything.
        var worked = new int[actions.Length];
        for (var i = 1; i <= Commands; i++)
        {
            var action = random.Next(actions.Length);
            // Only InvalidOperationException counts as a refusal; any other exception ends the
            // test.
            try
            {
                actions[action]();
                worked[action]++;
            }
            catch (InvalidOperationException)
            {
                // The game refuses and goes on.
            }

            var where = $"after command {i}, action {action}";
            // This also follows a refused command, where a transaction left open by the exception
            // would show.
            Assert.False(game.Data.IsTransactionActive, $"Half done {where}");
            foreach (var currency in game.Get<CurrenciesModel>().AllValues) Assert.False(currency.Data.Amount.Value < BigDouble.Zero, $"{currency.Key} {where}");
            foreach (var zone in Zones())
            {
                // For zones the upper bound applies to ActiveUnitCount, whereas for farms below it
                // applies to the sum of present and waiting units.
                Assert.True(zone.UnitCount >= 0 && zone.RespawnUnitCount >= 0 && zone.ActiveUnitCount <= zone.MaxUnitCount, $"{zone.Key}: {zone.UnitCount} + {zone.RespawnUnitCount} {where}");
                Assert.True(zone.GlobalRespawnUnitCount >= 0 && zone.GlobalRespawnUnitCount <= zone.MaxGlobalUnitCount, $"{zone.Key}: pool {zone.GlobalRespawnUnitCount} {where}");
            }

            foreach (var farm in game.Get<UnitFarmsModel>().Values)
                Assert.True(farm.RespawnUnitCount >= 0 && farm.UnitCount + farm.RespawnUnitCount <= farm.MaxUnitCount, $"{farm.Key}: {farm.UnitCount} + {farm.RespawnUnitCount} {where}");
            foreach (var hero in game.Get<HeroesModel>().AllValues) Assert.False(hero.CurrentCargo < BigDouble.Zero, $"{hero.Guid} {where}");

            if (i % 10_000 == 0) game.Restart();
        }

        Assert.All(worked, count => Assert.NotEqual(0, count));

        void Jump(double seconds)
        {
            Clock.UtcNow = Clock.UtcNow.AddSeconds(seconds);
            PlayedGame.Wait(0);
        }

        // What the world does in each frame.
        void Respawn()
        {
            foreach (var zone in Zones())
            {
                if (zone.CanRespawn) game.Execute(new UpdateUnitZoneRespawnCountCommand(zone.Key));
                else if (zone.HasGlobalCooldown && !zone.IsGlobalCooldownActiveNoAtom) game.Execute(new UpdateUnitZoneGlobalCooldownCommand(zone.Key));
                // Takes no more than are waiting and no more than there is room for: 3 waiting, 4
                // places and 2 of them taken give Math.Min(3, 2) = 2.
                if (zone.CheckShouldSpawnUnit()) game.Execute(new SpawnUnitsCommand(new() { [zone] = Math.Min(zone.RespawnUnitCount, zone.MaxUnitCount - zone.UnitCount) }));
            }

            var farm = game.Get<UnitFarmsModel>().Get("patch");
            // A farm command names no number of units, so it is repeated until the farm wants no
            // more. The loop ends only because each command brings the farm nearer to that.
            if (farm.CanRespawn) game.Execute(new UpdateUnitFarmRespawnCountCommand("patch"));
            while (farm.CheckShouldSpawnUnit()) game.Execute(new SpawnFarmUnitCommand("patch"), "");
        }

        void CatchCrop()
        {
            // When no crop has units nothing is executed, but the action still counts as worked.
            if (game.Get<UnitFarmsModel>().Get("patch").Crops.FirstOrDefault(crop => crop.UnitCount > 0) is { } crop)
                game.Execute(new CatchUnitByHeroCommand("player", "patch", default, null, SpawnerType.UnitFarm, crop.UnitKey));
        }

        IReadOnlyList<UnitZoneModel> Zones() => game.Get<UnitZonesModel>().AllValues;

        // The same zone can be drawn more than once, so one command may catch several units from
        // it.
        IEnumerable<string> Caught(int count) => Enumerable.Range(0, count).Select(_ => Any(Zones()).Key);

        // The list must not be empty: random.Next(0) returns 0, and there would be no element at
        // that index.
        T Any<T>(IReadOnlyList<T> list) => list[random.Next(list.Count)];
    });
}
