/*
 * Plays the whole game in two sessions and checks what the time between them does to a player. The
 * first session prepares a state and saves it, and the second looks at what has become of it. One
 * test moves the clock by a night and compares the saved data part by part, for which Saved turns
 * the user data into JSON; the other lets a simulated player go on after a day.
 */
using System.Buffers;
using System.Numerics;
using System.Text.Json.Nodes;
using MessagePack;

namespace Grellix.Game.Tests;

public class AwayTests
{
    [Fact]
    [Trait("Pace", "slow")]
    public void After_a_night_all_open_zones_are_full_traders_begin_anew_and_nothing_else_has_changed() => WholeGame.Play(
        [
            static game =>
            {
                new SimulatedPlayer(game).Play(150);
                for (var i = 0; i < 1200; i++) Frame.Turn(PlayedPlace.Step); // until the income is estimated anew
                using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<HeroesModel>().LocationPlayer.Data.Position.Value = new Vector3(80, 0, -55); // the next session begins there, with nothing to catch or sell
                game.App.UserDataService.SaveUserData();
            },
            static game =>
            {
                // Must be taken before the clock moves, as it is what the morning is compared
                // with.
                var evening = Saved(game);
                Clock.UtcNow += TimeSpan.FromHours(8);
                for (var i = 0; i < 60; i++) Frame.Turn(PlayedPlace.Step);

                var zones = game.Get<UnitZonesModel>().LocationValues.FindAll(static zone => zone is { IsActive: true, ManualSpawn: false });
                Assert.NotEmpty(zones);
                Assert.All(zones, static zone => Assert.Equal(zone.MaxUnitCount, zone.ActiveUnitCount));
                // Goes through the parts of the morning's data. One that the evening didn't have
                // counts as changed too, since its old value is null.
                var changed = Saved(game).Where(part => !JsonNode.DeepEquals(part.Value, evening[part.Key])).Select(static part => part.Key);
                Assert.Empty(changed.Except(["user_stats", "unit_zones", "playtime", "freeze_states", "chain_exchangers", "timed_limited_boosters"])); // boosters have run out
            },
        ],
        content: "");

    /// <summary>What his crabs have earned meanwhile is shown first, and he has nothing left to build.</summary>
    [Fact]
    public void Whoever_owns_all_buildings_comes_back_and_goes_on() => WholeGame.Play(
        [
            static game =>
            {
                using (game.App.UserDataService.Root.BeginTransactionScope())
                    foreach (var building in game.Get<ConstructionsModel>().AllValues) building.Data.Lvl.Value = building.Def.maxLvl;
                game.App.UserDataService.SaveUserData();
            },
            static game =>
            {
                var (player, pages) = (new SimulatedPlayer(game) { Obeys = true }, game.App.FlowContext.RootNavigator);
                // Waits at most 600 frames for a second page on top of the root, so that a missing
                // page fails the next check and doesn't hang the test.
                for (var i = 0; i < 600 && pages.Count < 2; i++) Frame.Turn(PlayedPlace.Step);
                Assert.Equal(NavigatorRoutes.DropsMenu, pages.Top.Name);
                Assert.True(player.HasEverything);
                var (began, place) = (Clock.Time, player.Hero.Position);
                player.Play(20);
                Assert.True(Clock.Time >= began + 20);
                for (var i = 0; i < 10 && pages.Count > 1; i++) player.Play(1); // he may be on his way through a door
                Assert.Equal(1, pages.Count);
                // Time alone would also pass for a player who is stuck, so he must have moved as
                // well.
                Assert.NotEqual(place, player.Hero.Position);
            },
        ],
        content: "", beginning: new Beginning(KeptGame.Read("Underroot")), apart: TimeSpan.FromDays(1));

    /// <summary>
    /// Reads the user data as it is in memory, not the last save: it is serialized to MessagePack
    /// and converted to JSON, so that parts can be compared by value under their names.
    /// </summary>
    static JsonObject Saved(WholeGame game)
    {
        var bytes = new ArrayBufferWriter<byte>();
        UdRoot.Serialize(game.App.UserDataService.Root, bytes);
        var saved = JsonNode.Parse(MessagePackSerializer.ConvertToJson(bytes.WrittenMemory))!.AsObject();
        foreach (var (_, currency) in saved["currencies"]!["list"]!.AsObject()) currency!.AsObject().Remove("gps"); // an estimate that goes on all the time
        return saved;
    }
}
