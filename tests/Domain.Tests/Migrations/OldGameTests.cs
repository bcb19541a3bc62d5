/*
 * Puts entries of an old game into the preferences, lets the migration commands carry them over,
 * and compares the saved game with what is expected. Start builds a game and Restart loads it
 * again, and both then run the batch, so entries have to be written before one of them. Find reads
 * a value from the saved JSON by a path with slashes, and Missing does this for the rows of
 * OldGame.Expected. Tests that need values or changed tables in place before the first batch build
 * their PlayedGame themselves.
 */
using System.Globalization;
using System.Text.Json.Nodes;

namespace Grellix.Domain.Tests;

/// <summary>Games of years ago, whose entries stand in the preferences. The test place has all content that they had.</summary>
public class OldGameTests
{
    /// <summary>
    /// Paths for Find: names of properties, or positions in a list, divided by slashes.
    /// </summary>
    const string Money = "currencies/list/Money/amount", Market = "constructions/list/black_market/lvl";

    /// <summary>Of the event's currency.</summary>
    const string Balance = "ECS__GLOBALS_VARIABLES_f45e2e4b8f924bd3995c8b455f364e72={\"dictionary\":{\"keyData\":[200],\"valueData\":[{\"value\":5}]}}";

    static PlayedGame Start(params (string Table, string Rows)[] moreRows)
    {
        var game = new PlayedGame("oldgame", moreRows);
        // The subscription has to be in the data before the batch runs, and a test later fetches
        // it with Get.
        game.Write(static data => data.Subscriptions.Lookup.GetOrCreate("calm", out _));
        game.Execute(MigrationCommands.Batch());
        return game;
    }

    static void Restart(PlayedGame game)
    {
        game.Restart();
        game.Execute(MigrationCommands.Batch());
    }

    /// <summary>
    /// The result is raw JSON: a text comes with its quotes, a number without.
    /// </summary>
    static string Find(PlayedGame game, string place) => Find(JsonNode.Parse(game.Data.ToString()), place);

    static string Find(JsonNode? node, string place)
    {
        // In an array a step is a position, elsewhere a name. What isn't there becomes null and
        // stays null through the steps that are left, but a name used on an array throws in
        // int.Parse.
        foreach (var step in place.Split('/')) node = node is JsonArray list ? list.ElementAtOrDefault(int.Parse(step, CultureInfo.InvariantCulture)) : node?[step];
        // A JSON null can't be told from an absent value: both give "missing".
        return node?.ToJsonString() ?? "missing";
    }

    /// <summary>What didn't come as the old game says.</summary>
    static List<(string Entry, string Difference)> Missing(PlayedGame game)
    {
        var saved = JsonNode.Parse(game.Data.ToString());
        // Only the rows that differ are returned, each with the old entry it belongs to, so that a
        // test can forgive the entries it damaged itself.
        return [.. OldGame.Expected.Where(row => Find(saved, row.Place) != row.Value).Select(row => (row.Entry, $"{row.Place} is {Find(saved, row.Place)}, not {row.Value}"))];
    }

    /// <summary>All but the count of starts.</summary>
    static string Remember(PlayedGame game)
    {
        var saved = JsonNode.Parse(game.Data.ToString())!.AsObject();
        saved.Remove("user_stats");
        return saved.ToJsonString();
    }

    [Fact]
    public void Each_entry_comes_once_and_stays_as_it_was() => OwnThread.Run(static () =>
    {
        OldGame.Write();
        using var game = Start();
        Assert.Empty(Missing(game));
        // There are two bots of each kind. The catchers carry nothing, so their text ends with the
        // space before an empty list of currencies.
        Assert.Equal(["bot_catcher 0 ", "bot_catcher 0 ", "bot_deliver 3.5 Money 6, Caviar 4", "bot_deliver 3.5 Money 6, Caviar 4"],
            game.Data.Heroes.HeroByGuid.Where(static hero => hero.HeroKey.Value != "grellix")
                .Select(static hero => $"{hero.HeroKey.Value} {hero.Cargo.Value} {string.Join(", ", hero.Currencies.Select(static load => $"{load.Key} {load.Value}"))}"));
        Assert.All(game.Data.Heroes.HeroByGuid.Where(static hero => hero.HeroKey.Value != "grellix"), static hero => Assert.InRange(hero.Position.Value.Length(), 0.1f, 3)); // beside their hut

        var before = Remember(game);
        // Each restart runs the batch again over the same entries. If one were counted twice, the
        // saved game would differ from the one remembered.
        Restart(game);
        Restart(game);
        Assert.Equal(before, Remember(game));
        // Here the callback only visits the entries: they must still stand in the preferences with
        // their old values after three batches.
        OldGame.Write(static (entry, value) =>
        {
            // A lost entry comes back as the default and fails the comparison. Numbers are
            // compared exactly, since nothing was calculated with them.
            Assert.True(value switch { int whole => Preferences.Get(entry, -1) == whole, float number => Preferences.Get(entry, -1f) == number, _ => Preferences.Get(entry, "") == (string)value }, entry);
            return null;
        });
    });

    [Theory]
    [InlineData(null, null, null)]
    [InlineData("", "", "")]
    [InlineData("abc", "abc", "abc")]
    [InlineData(-3, -3f, "-3")]
    [InlineData(float.PositiveInfinity, float.PositiveInfinity, "1e999")]
    public void What_is_damaged_costs_only_itself_and_is_named(object? inWhole, object? inNumber, object? inText)
    {
        // The sorted entries are split by even and odd position. Over the two rounds each is
        // damaged once, and each time the other half is there to show that sound entries still
        // arrive.
        for (var half = 0; half < 2; half++) OwnThread.Run(() =>
        {
            var damaged = OldGame.Entries.Order().Where((_, i) => i % 2 == half).ToHashSet();
            // A null from the row means a wrong type: a whole number becomes the text "5", a
            // fraction becomes the whole number 5, and a text becomes a fraction. Otherwise the
            // row's own value is put in, such as -3 or infinity.
            OldGame.Write((entry, value) => !damaged.Contains(entry) ? value : value switch
            {
                int => inWhole ?? "5",
                float => inNumber ?? 5,
                _ => inText ?? 5f,
            });
            using var log = new LogCapture();
            using var game = Start();
            // A sound entry may differ only when its partner is damaged, because what the two
            // bring depends on both.
            Assert.DoesNotContain(Missing(game), row => !damaged.Contains(row.Entry) && !damaged.Contains(PartnerOf(row.Entry)));

            // The old place isn't read, and of the events that were sent any text can be.
            var readable = new[] { MigrationConstants.POSITION, inText is null ? "" : MigrationConstants.SENT_EVENTS };
            var told = string.Join('\n', log.Messages);
            // Names are looked for between apostrophes, so that one which is only the beginning of
            // a longer name doesn't pass as told.
            Assert.DoesNotContain(damaged.Except(readable), entry => !told.Contains($"'{entry}'", StringComparison.Ordinal));
        });

        // Gives the other entry on which the expected value of this one depends. It works in one
        // direction only, and a name without "last" is returned as it is, so it forgives nothing
        // more.
        static string PartnerOf(string entry) => entry switch
        {
            MigrationConstants.REWARDED_REVENUE => MigrationConstants.INTERSTITIAL_REVENUE,
            MigrationConstants.REWARDED_IMPRESSIONS => MigrationConstants.INTERSTITIAL_IMPRESSIONS,
            MigrationConstants.CARGO_UNITS => MigrationConstants.CARGO,
            _ => entry.Replace("last", "currentValue", StringComparison.Ordinal),
        };
    }

    [Fact]
    public void Levels_beyond_all_measure_are_the_highest_there_are() => OwnThread.Run(static () =>
    {
        // Two billion still fits into an int, so it is read without an error and has to be cut to
        // the highest level. Adding two such values would overflow.
        OldGame.Write(static (entry, value) => value is int ? 2_000_000_000 : entry.StartsWith("ECS__", StringComparison.Ordinal) && int.TryParse((string)value, out _) ? "2000000000" : null);
        using var game = Start();
        // The market stops at 10, the campfire at 20 and the location's level index at 19.
        Assert.Equal(["10", "20", "19"], new[] { Market, "constructions/list/campfire_7/lvl", "locations/list/Main/level_index" }.Select(place => Find(game, place)));
        Assert.All(game.Data.Upgrades.Lookup, static upgrade => Assert.InRange((int)upgrade.Lvl.Value, 2, 102)); // a fire has two more in a box
        Assert.Equal("2", Find(game, "upgrades/list/Bot_Catchers/lvl"));
    });

    [Fact]
    public void Whoever_plays_already_has_the_better_of_each() => OwnThread.Run(static () =>
    {
        using var game = Start();
        // Some values are better here and some in the old game. The better one has to win for each
        // by itself: 1000 Money stays, while 1 Caviar gives way to 302.5.
        game.Write(static data =>
        {
            data.Currencies.Get("Money").Amount.Value = 1000;
            data.Currencies.Get("Caviar").Amount.Value = 1;
            data.Upgrades.Get("Storage").Lvl.Value = 90;
            data.Upgrades.Get("Fridge").Lvl.Value = 1;
            data.Constructions.Get("black_market").Lvl.Value = 7;
            data.Locations.Get("Main").LevelIndex.Value = 6;
            data.Locations.Get("Main").Exp.Value = 3;
            data.Playtime.Seconds.Value = 10800;
            data.Quests.Get("Quest_0_1").QuestFinished.Value = true;
            data.Mines.Get("Mine_Meat_1").Amount.Value = 500;
            data.Subscriptions.Get("calm").IsActive.Value = true;
            data.Subscriptions.Get("calm").LastRewardTime.Value = new GameTime(new DateTime(2024, 1, 31, 0, 0, 0, DateTimeKind.Utc));
        });
        // The batch in Start ran before these entries were there, so it is the one in Restart that
        // meets them, in a game already under way.
        OldGame.Write();
        Restart(game);
        // The expected values below stand in the same order as these paths, so a new path needs
        // its value at the same position.
        string[] places =
        [
            Money, "currencies/list/Caviar/amount", "upgrades/list/Storage/lvl", "upgrades/list/Fridge/lvl", Market, "locations/list/Main/level_index", "locations/list/Main/exp",
            "playtime/seconds", "mines/list/Mine_Meat_1/amount", "quests/list/Quest_5/finished", "quests/list/Quest_0_2/finished",
            "subscriptions/list/calm/last_reward_time",
        ];
        Assert.Equal(["1000", "302.5", "90", "26", "7", "6", "3", "10800", "500", "true", "false", "\"2024-01-31T00:00:00.0000000Z\""], places.Select(place => Find(game, place)));
    });

    [Fact]
    public void A_building_gives_nothing_again_for_levels_that_he_had() => OwnThread.Run(static () =>
    {
        using var game = Start();
        game.Write(static data =>
        {
            data.Constructions.Get("campfire_1").Lvl.Value = 3;
            data.Upgrades.Get("Storage").Lvl.Value = 2; // from its box
        });
        // The old level 1 is below the 3 that was reached here. The building keeps its level, and
        // Storage isn't raised again by a box that was already opened.
        OldGame.Write("10_1_PowerLevel", 1);
        Restart(game);
        Assert.Equal(("3", "2"), (Find(game, "constructions/list/campfire_1/lvl"), Find(game, "upgrades/list/Storage/lvl")));
    });

    // An entry is "name=text" or "name#whole".
    [Theory]
    [InlineData("zenthar upgradeLevel#4", Market, "5")]
    [InlineData("zenthar upgradeLevel#3;Ice_temperatureRegenLevel#4", "upgrades/list/Ice_Market_Temperature_Regen/lvl", "14")] // the cap of the second tier, and four
    [InlineData("ECS__GLOBALS_VARIABLES_adf9cd9076a04e4e9623cf583eba2864=125", "playtime/minutes", "2")]
    [InlineData("ECS__GLOBALS_VARIABLES_adf9cd9076a04e4e9623cf583eba2864=125", "user_stats/first_open_time", "\"2024-01-31T12:00:00.0000000Z\"")]
    [InlineData("firstOpenTimeString=2030-01-01", "user_stats/first_open_time", "\"2024-01-31T12:00:00.0000000Z\"")]
    [InlineData("ECS__GLOBALS_VARIABLES_f45e2e4b8f924bd3995c8b455f364e72={\"dictionary\":{\"keyData\":[0,2,15],\"valueData\":[{\"value\":5},{\"value\":6}]}}", "old_entries", "[\"Money_Migrated\",\"Caviar_Migrated\",\"Cargo_Migrated\",\"QuestGates_Migrated\",\"Health_Migrated\",\"Ad_Revenue_Migrated\"]")]
    [InlineData("gateLastOnline 20=none", "gate_timers/list/Gate_Timer_1/is_unlocked", "false")]
    [InlineData("gateLastOnline 20=2030-01-01", "gate_timers/list/Gate_Timer_1/close_date", "\"2024-01-31T13:00:00.0000000Z\"")] // the clock was put back
    [InlineData("gateLastOnline 20=0001-01-01 00:30", "gate_timers/list/Gate_Timer_1/close_date", "\"2024-01-31T12:00:00.0000000Z\"")] // long closed
    [InlineData("firstOpenTimeString=0001-01-01", "user_stats/first_open_time", "\"2024-01-31T12:00:00.0000000Z\"")] // never
    [InlineData("Trigger_fe237cdb-b10a-47f0-bca9-029bfee37645=True", "quests/list/Quest_Main/quest_triggers", "[false,true]")]
    [InlineData("ECS__GLOBALS_VARIABLES_21bff431e0584e58b98ac1c497197e71=8", "quests/list/Quest_7/finished", "true")]
    [InlineData("ECS__GLOBALS_VARIABLES_21bff431e0584e58b98ac1c497197e71=7", "quests/list/Quest_7/finished", "false")]
    [InlineData("ECS__GLOBALS_VARIABLES_21bff431e0584e58b98ac1c497197e71=8;Quest_Start_Quest_1=True", "quests/list/Quest_7/finished", "false")]
    [InlineData("ECS__GLOBALS_VARIABLES_21bff431e0584e58b98ac1c497197e71=2", "quests/list/Quest_0_2/finished", "true")]
    [InlineData("ECS__GLOBALS_VARIABLES_21bff431e0584e58b98ac1c497197e71=1", "quests/list/Quest_0_2/finished", "false")]
    [InlineData("10_1_PowerLevel#2", "hero_skins/all_skins/Hat/is_unlocked", "true")] // the second level of that fire gives it, the first an amount
    [InlineData("10_1_PowerLevel#1", "hero_skins/all_skins/Hat/is_unlocked", "false")]
    [InlineData("10_1_PowerLevel#3", "upgrades/list/Storage/lvl", "2")] // in a box
    [InlineData("10_1_PowerLevel#3", Money, "0")]
    [InlineData(Balance + ";New_Year_Passed=False", "timed_events/list/New_Year/is_active", "true")]
    [InlineData(Balance + ";New_Year_Passed=True", "timed_events/list/New_Year/is_active", "false")]
    [InlineData("New_Year_Passed=False", "timed_events/list/New_Year/is_active", "false")] // he had gathered nothing
    [InlineData("Quest_Finished_Quest_NewYear_1=True", "hero_skins/all_skins/Scarf/is_unlocked", "true")]
    public void An_entry_means(string entries, string place, string value) => OwnThread.Run(() =>
    {
        // One row can hold several entries divided by semicolons. They are all written before the
        // game starts, so the first batch sees them together.
        foreach (var entry in entries.Split(';'))
        {
            // The earlier of the two signs ends the name and decides the type, so the text after
            // it may contain either sign again.
            var end = entry.IndexOfAny(['=', '#']);
            // "zenthar upgradeLevel#4" is stored as the whole number 4 and expects market level 5,
            // as the old levels count from zero.
            OldGame.Write(entry[..end], entry[end] == '#' ? int.Parse(entry[(end + 1)..], CultureInfo.InvariantCulture) : entry[(end + 1)..]);
        }

        using var game = Start();
        // The comparison is with raw JSON, so an expected text needs its inner quotes. Playtime is
        // rounded down: 125 seconds are 2 minutes.
        Assert.Equal(value, Find(game, place));
    });

    /// <summary>100, 200, 300… points for the old levels and 50, 100, 150… for the new ones.</summary>
    [Theory]
    [InlineData(3, 0, 50, 4, 150)]
    [InlineData(1, 0, 50, 2, 0)]
    [InlineData(12, 0, 5, 9, 5555)] // there are ten
    [InlineData(0, 0, 700, 0, 700)] // earned, but not seen: they come the usual way
    [InlineData(3, 4, 50, 4, 50)] // new levels already
    public void Old_levels_are_counted_anew(int oldIndex, int newIndex, int exp, int indexAfter, int expAfter) => OwnThread.Run(() =>
    {
        // Built without Start, so that no batch runs before the table and the levels are prepared.
        using var game = new PlayedGame("oldgame", ("features", "---\nkey: \"NewLevelProgression\"\ndefault: { formula: \"1\" }"));
        // The text that was found is put back at the end, so the old level costs stay beside the
        // new ones. With n counted from 0 the first new level costs 50.
        game.Replace("locations", "level_exp:", "new_max_level: 10\nnew_level_exp: [\"50 * (n + 1)\"]\nlevel_exp:");
        game.Write(data =>
        {
            // For index 3 and 50 points the total is 100 + 200 + 300 + 50 = 650. Four new levels
            // cost 50 + 100 + 150 + 200 = 500, which leaves 150. For index 12 and 5 points it is
            // 7805, and the nine levels up to the last index take 2250, which leaves 5555.
            var main = data.Locations.Get("Main");
            (main.LevelIndex.Value, main.NewLevelIndex.Value, main.Exp.Value) = (oldIndex, newIndex, exp);
        });
        // The old index is kept, so in the second round only the new_level_migrated mark prevents
        // the same points from being counted again.
        for (var start = 0; start < 2; start++)
        {
            Restart(game);
            Assert.Equal([$"{oldIndex}", $"{indexAfter}", $"{expAfter}", "true"], new[] { "level_index", "new_level_index", "exp", "new_level_migrated" }.Select(value => Find(game, $"locations/list/Main/{value}")));
        }
    });

    [Fact]
    public void Without_old_entries_only_skins_are_mended() => OwnThread.Run(static () =>
    {
        using var game = new PlayedGame("oldgame");
        // Without old entries the quests must stay as they are, even at a level that would be
        // enough for them.
        game.Write(static data => data.Locations.Get("Main").LevelIndex.Value = 9); // enough for all quests
        var before = Remember(game);
        var saves = game.Saves;
        game.Execute(MigrationCommands.Batch());
        // The number of saves is compared too: a batch with nothing to do must not even write the
        // same data again.
        Assert.Equal((before, saves), (Remember(game), game.Saves));
        // The old list of skins is part of the game's own data, so it is carried over even when
        // the preferences hold nothing.
        game.Write(static data => data.HeroSkinsRepo.Legacy305_UnlockedSkins.Create("Hat"));
        game.Execute(MigrationCommands.Batch());
        Assert.True(game.Data.HeroSkinsRepo.AllSkins["Hat"].IsUnlocked.Value);
    });

    [Fact]
    public void What_no_table_has_comes_as_soon_as_one_does() => OwnThread.Run(static () =>
    {
        using var game = new PlayedGame("oldgame");
        // With the rows renamed, the entries for this mine and this upgrade have nowhere to go.
        game.Replace("mines", "\"Mine_Meat_2\"", "\"another\"");
        game.Replace("upgrades", "\"Storage\"", "\"another\"");
        OldGame.Write();
        Restart(game);
        // The other mine arrives at once. An entry without its row must not hold up the rest.
        Assert.Equal("100.5", Find(game, "mines/list/Mine_Meat_1/amount"));
        game.Replace("mines", "\"another\"", "\"Mine_Meat_2\"");
        game.Replace("upgrades", "\"another\"", "\"Storage\"");
        // With the rows back, the same entries have to arrive now, so they can't have been marked
        // as done in the first batch.
        Restart(game);
        Assert.Equal(("101.5", "23"), (Find(game, "mines/list/Mine_Meat_2/amount"), Find(game, "upgrades/list/Storage/lvl")));
    });

    /// <summary>An upgrade may have moved to a new building, or its building may be younger than itself.</summary>
    [Fact]
    public void An_upgrade_whose_building_was_never_saved_works() => OwnThread.Run(static () =>
    {
        using var game = new PlayedGame("economy");
        game.Write(static data =>
        {
            data.Upgrades.Get("Capacity").Lvl.Value = 2;
            // Leaves the upgrade at level 2 in the save without any record of its building. The
            // restart then has to load just that.
            data.Constructions.Lookup.Remove("upgrades");
        });
        game.Restart();
        Assert.Equal(20, game.Get<HeroesModel>().MainPlayer.CargoSize);
    });
}
