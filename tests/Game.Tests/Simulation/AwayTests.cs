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
                var evening = Saved(game);
                Clock.UtcNow += TimeSpan.FromHours(8);
                for (var i = 0; i < 60; i++) Frame.Turn(PlayedPlace.Step);

                var zones = game.Get<UnitZonesModel>().LocationValues.FindAll(static zone => zone is { IsActive: true, ManualSpawn: false });
                Assert.NotEmpty(zones);
                Assert.All(zones, static zone => Assert.Equal(zone.MaxUnitCount, zone.ActiveUnitCount));
                var changed = Saved(game).Where(part => !JsonNode.DeepEquals(part.Value, evening[part.Key])).Select(static part => part.Key);
                Assert.Empty(changed.Except(["user_stats", "unit_zones", "playtime", "freeze_states", "chain_exchangers", "timed_limited_boosters"])); // boosters have run out
            },
        ],
        content: "");

    static JsonObject Saved(WholeGame game)
    {
        var bytes = new ArrayBufferWriter<byte>();
        UdRoot.Serialize(game.App.UserDataService.Root, bytes);
        var saved = JsonNode.Parse(MessagePackSerializer.ConvertToJson(bytes.WrittenMemory))!.AsObject();
        foreach (var (_, currency) in saved["currencies"]!["list"]!.AsObject()) currency!.AsObject().Remove("gps"); // an estimate that goes on all the time
        return saved;
    }
}
