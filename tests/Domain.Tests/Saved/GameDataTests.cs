/*
 * Checks that saved games survive writing and reading, and that the saved records keep their own
 * rules. Write and Read turn a game into bytes and back; FilledGame supplies one with all kinds of
 * values, and a stored file stands for old saves. The other tests change records inside a
 * TestApp's Write and look at the values that result.
 */
using System.Buffers;
using System.Text.Json;

namespace Grellix.Domain.Tests;

public class GameDataTests
{
    /// <summary>
    /// The file is looked for beside the test assembly, so the build has to copy it there.
    /// </summary>
    static string StoredFile => Path.Combine(AppContext.BaseDirectory, "Saved", "SavedGame.dat");

    static byte[] Write(UdRoot root)
    {
        var bytes = new ArrayBufferWriter<byte>();
        UdRoot.Serialize(root, bytes);
        return bytes.WrittenSpan.ToArray();
    }

    static UdRoot<GameData> Read(byte[] bytes) => UdRoot.FromMemory(static args => new GameData(args), bytes);

    [Fact]
    public void A_game_with_every_value_filled_comes_back_equal()
    {
        var filled = FilledGame.New();
        var bytes = Write(filled);
        Assert.Equal(filled.ToString(), Read(bytes).ToString());
        // Comparing the bytes as well finds differences that the text might not show.
        Assert.Equal(bytes, Write(Read(bytes)));
    }

    // The stored file was written by FilledGame in the first version. Whatever is added later, all of it must still be read.
    [Fact]
    public void The_first_version_s_game_still_loads_whole_and_in_order()
    {
        var stored = Read(File.ReadAllBytes(StoredFile)).ToString();
        // The old side is turned from MessagePack into JSON without GameData, so a value that
        // GameData no longer reads still appears there and is missed on the other side.
        Compare(JsonDocument.Parse(MessagePack.MessagePackSerializer.ConvertToJson(File.ReadAllBytes(StoredFile))).RootElement, JsonDocument.Parse(stored).RootElement, "");

        static void Compare(JsonElement old, JsonElement now, string path)
        {
            // Only objects may gain properties. Arrays and plain values are compared as raw text,
            // so an addition inside an array's element fails.
            if (old.ValueKind != JsonValueKind.Object)
            {
                Assert.True(old.GetRawText() == now.GetRawText(), $"{path} was {old} and is {now}");
                return;
            }

            var keys = now.EnumerateObject().Select(property => property.Name).ToList();
            var place = -1;
            foreach (var property in old.EnumerateObject())
            {
                var found = keys.IndexOf(property.Name);
                // One check covers both cases, as a missing name is found at -1. With a, c stored,
                // a, b, c passes with places 0 and 2, while c, a fails as 0 comes after 1.
                Assert.True(found > place, $"{path}/{property.Name} is gone or has moved");
                place = found;
                Compare(property.Value, now.GetProperty(property.Name), $"{path}/{property.Name}");
            }
        }
    }

    [Fact]
    public void Absent_texts_and_empty_ones_differ_in_a_new_game()
    {
        // 0x80 is an empty map in MessagePack, so each value is the one that a new game starts
        // with.
        var data = Read([0x80]).Value;
        Assert.Equal((null, null, "", ""), (data.CurrentLocation.Value, data.CurrentLocationZone.Value, data.TrackedQuestKey.Value, data.LevelUpPerkSelection.Slot0PerkKey.Value));
        Assert.True(data.QuestTrackedIsAutoTracked());
        Assert.False(data.IsAnyQuestTracked());
    }

    [Fact]
    public void Amounts_are_added_up_to_the_maximum_and_counted()
    {
        using var app = new TestApp<GameData>(static args => new GameData(args));
        app.Write(data =>
        {
            var currency = data.Currencies.Lookup.Create("coin");
            currency.AddAmount(8);
            // Only 2 of the 5 fit under the maximum of 10, and only those are counted. A maximum
            // below the present amount, as in the next call, takes nothing away.
            currency.AddAmount(5, 10);
            Assert.Equal("10 10 10", Show());
            currency.AddAmount(5, 3);
            Assert.Equal("10 10 10", Show());
            // Removing isn't limited to what is there: 10 - 12 leaves -2. The totals don't go down
            // with it.
            Assert.Equal(12, currency.RemoveAmount(12));
            Assert.Equal("-2 10 10", Show());
            currency.ResetAmount();
            Assert.Equal("0 10 0", Show());

            string Show() => $"{currency.Amount} {currency.TotalCollected} {currency.CollectedBeforeReset}";
        });
    }

    [Fact]
    public void Fog_is_cleared_cell_by_cell()
    {
        using var app = new TestApp<GameData>(static args => new GameData(args));
        app.Write(data =>
        {
            var area = data.FogAreas.Lookup.Create("north");
            area.SetCellUnlocked(37, true);
            area.SetCellUnlocked(31, true);
            // Each int holds 32 cells. Cell 37 is bit 5 of the second, which is 32; cell 31 is the
            // top bit of the first, which makes it int.MinValue.
            Assert.Equal([int.MinValue, 32], area.UnlockedCells);
            // Cells from 64 on lie past the end of the list and count as locked.
            Assert.Equal([31, 37], Enumerable.Range(0, 100).Where(area.IsCellUnlocked));
            area.SetCellUnlocked(37, false);
            Assert.Equal([int.MinValue, 0], area.UnlockedCells);
        });
    }

    [Fact]
    public void Perks_stay_drawn_until_they_are_cleared()
    {
        using var app = new TestApp<GameData>(static args => new GameData(args));
        app.Write(data =>
        {
            var draw = data.LevelUpPerkSelection;
            draw.SetReshuffle("x", "", "", 2);
            // A new draw replaces the key "x" and clears the mark of the reshuffle, but keeps the
            // count of 2.
            draw.SetDraw(4, "", "", "c");
            Assert.Equal((true, 4, 2, false), (draw.HasDrawnPerks, draw.LevelIndex.Value, draw.ReshuffleCount.Value, draw.ReshuffledThisSelection.Value));
            // One key is enough for the draw to stay pending. Once the last is emptied, the repair
            // ends the draw, and the count stays.
            draw.RepairInconsistentState();
            Assert.True(draw.IsPending.Value);
            draw.Slot2PerkKey.Value = "";
            draw.RepairInconsistentState();
            Assert.Equal((false, 0, 2), (draw.IsPending.Value, draw.LevelIndex.Value, draw.ReshuffleCount.Value));
        });
    }

    [Theory]
    [InlineData("World3", 0.0, "World3")]
    [InlineData("Default", 340.0, "Default")]
    [InlineData("Default", 340.5, "Winter")]
    [InlineData(null, null, "Default")]
    public void The_player_s_location_follows_zone_and_position(string? zone, double? x, string location)
    {
        using var app = new TestApp<GameData>(static args => new GameData(args));
        app.Write(data =>
        {
            data.CurrentLocationZone.Value = zone;
            // Without a position there is no player at all, and the location still has to be
            // found.
            if (x is { } at) data.Heroes.HeroByGuid.Create("player").Position.Value = new((float)at, 0, 0);
        });
        Assert.Equal(location, app.Data.GetPlayerLocation());
    }
}
