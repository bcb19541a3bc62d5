/*
 * Puts a player into many situations and checks that the followed quest settles and doesn't swing
 * back and forth. Settle is the heart of it: it runs ThinkCommand until the guidance is content,
 * and fails if that takes too long or if a goal comes back after it was left. The tests set up
 * progress, purse, place and the land he comes from, and call Settle after each change. So some of
 * them need few assertions of their own, or none.
 */
using System.Numerics;

namespace Grellix.Domain.Tests;

/// <summary>The game chooses a goal for the player, and then keeps to it.</summary>
public sealed class SteadyGoalTests
{
    /// <summary>
    /// Each seed gives 60 * 12 = 720 moments. Settle allows six thoughts, and fails if the guidance
    /// still has to think after the sixth.
    /// </summary>
    const int Players = 60, Moments = 12, MostChoices = 6;

    /// <summary>So often he has just reached his goal.</summary>
    const double ShareOfDone = 0.5;

    static readonly Vector3[] places = [new(-40, 0, 0), new(30, 0, 180), new(148, 0, -19), new(200, 0, 0), new(300, 0, 20), new(440, 0, 60), new(640, 0, 20), new(-98, 0, -369)];

    /// <summary>
    /// Null stands here twice, so in two of five draws on average he comes from no land at all.
    /// </summary>
    static readonly string?[] lands = [null, null, Lands.Steps, CoreConstants.LocationZones.WINTER, CoreConstants.LocationZones.WORLD_3];

    /// <summary>
    /// Most only scales the draw below. As 0.3 is taken off first, no more than 70 percent of it is
    /// reached.
    /// </summary>
    static readonly (string Currency, double Most)[] purses = [("Money", 5000), ("Caviar", 60), ("SnowFlake", 3000), ("CaveMoney", 300)];

    /// <summary>He comes from the Steps, and has just brought home the rocket's lamps. Seen from there the hut is nearer, seen from here the burrow.</summary>
    [Theory]
    [InlineData("Quest_6")]
    [InlineData("Quest_11")]
    [InlineData("Quest_Rocket_2_0")]
    public void Between_two_lands_the_goal_stays(string before)
    {
        using var game = new GuidedGame();
        foreach (var (building, level) in new[] { ("upgrades", 7), ("black_market", 3), ("spring", 3), ("burrow", 2) }) game.Build(building, level);
        foreach (var quest in new[] { "Quest_0_1", "Quest_1", "Quest_2", "Quest_3", "Quest_4", "Quest_5", "Quest_7", "Quest_Rocket_1_1", "Quest_Rocket_1" }) Finish(game, quest);
        game.Add("Money", 85);
        (game.Ways.Here, game.Ways.Turned) = (new(150, 0, 0), Lands.Steps);
        TakeQuests(game);
        game.Write(_ => game.Get<FollowedQuest>().Suggest(game.Get<QuestsModel>().Get(before)));
        Settle(game);
        // Finish also ends the quest as a goal. In the third case that is the very one suggested
        // above, in the others he has another goal while this one is done.
        Finish(game, "Quest_Rocket_2_0");
        // Nothing is compared here, for Settle itself fails if the goal swings back at either
        // place.
        foreach (var place in new Vector3[] { new(30, 0, 180), new(10, 0, 100) })
        {
            game.Ways.Here = place;
            TakeQuests(game);
            Settle(game);
        }
    }

    /// <summary>He has turned to each land, and could do much there at once. Home and the Steps have one goal.</summary>
    [Theory]
    [InlineData("Quest_6")]
    [InlineData("Quest_9")]
    [InlineData("Quest_Rocket_2_0")]
    public void Whoever_goes_to_another_land_and_comes_back_finds_his_goal(string goal)
    {
        using var game = new GuidedGame();
        foreach (var (building, level) in new[] { ("upgrades", 8), ("black_market", 3), ("spring", 3), ("burrow", 2), ("raft", 2) }) game.Build(building, level);
        foreach (var quest in new[] { "Quest_0_1", "Quest_1", "Quest_2", "Quest_3", "Quest_4", "Quest_5", "Quest_7", "Quest_Rocket_1_1", "Quest_Rocket_1", "Quest_29" }) Finish(game, quest); // the last one has opened another in the snow
        game.Write(data =>
        {
            data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true;
            game.Get<LocationsModel>().Main.Data.LevelIndex.Value = 3;
        });
        game.Execute(new SyncGamePropertiesCommand());
        TakeQuests(game);
        Settle(game);
        game.Write(_ => game.Get<FollowedQuest>().Suggest(game.Get<QuestsModel>().Get(goal)));
        Settle(game);
        game.Add("Money", 5000);
        game.Add("SnowFlake", 5000);
        // Home and the Steps are filled in beforehand, so already the first visit to them is
        // compared with the suggested goal.
        var goals = new Dictionary<string, string?> { [Lands.Home] = goal, [Lands.Steps] = goal };
        var known = places.Where(static place => Lands.At(place, CoreConstants.Locations.MAIN) != CoreConstants.LocationZones.WORLD_3).ToList();
        // The round is walked twice: a land seen for the first time only records its goal, and the
        // second round proves that he finds it again.
        foreach (var place in known.Concat(known))
        {
            game.Ways.Here = place;
            Settle(game);
            var quest = game.Get<FollowedQuest>().Quest?.QuestKey;
            // TryAdd is false when the land is known, and only then is there something to compare.
            // A land without a goal is recorded as null, and must have none later either.
            if (!goals.TryAdd(game.Ways.Land, quest)) Assert.Equal(goals[game.Ways.Land], quest);
        }

        // With one goal everywhere, coming back would prove nothing.
        Assert.True(goals.Values.Distinct().Count() > 1);
    }

    /// <summary>He has caught some of its animals, and comes home where their ring would lie on the island.</summary>
    [Fact]
    public void Whoever_has_left_the_Lagoon_keeps_his_next_goal_with_each_step()
    {
        using var game = new GuidedGame();
        foreach (var (building, level) in new[] { ("upgrades", 7), ("black_market", 3), ("spring", 3), ("raft", 8) }) game.Build(building, level);
        foreach (var quest in new[] { "Quest_0_1", "Quest_1", "Quest_2", "Quest_3", "Quest_4", "Quest_5", "Quest_7", "Quest_Rocket_1_1", "Quest_Rocket_1", "Quest_Rocket_2_0", "Quest_Rocket_2" }) Finish(game, quest);
        game.Add("Pearl", 200);
        TakeQuests(game);
        (game.Ways.Here, game.Ways.Turned) = (game.Get<UnitZonesModel>().Get("wisps").Pos, "Lagoon");
        Settle(game);
        game.Add("Wisp_Spark", 20);
        game.Write(_ => game.Get<FollowedQuest>().Suggest(game.Get<QuestsModel>().Get("Quest_Wisps")));
        game.Ways.Turned = null;
        Settle(game);
        // Taken while he still stands at the ring but no longer counts as turned to the Lagoon, so
        // from here on only his place changes.
        var goal = game.Get<FollowedQuest>().Quest;
        game.Ways.Here = new(30, 0, 0);
        Settle(game);
        Assert.Equal(goal?.QuestKey, game.Get<FollowedQuest>().Quest?.QuestKey);
    }

    /// <summary>Whatever he has, wherever he is and wherever he comes from: while nothing happens the line soon stands still, and never returns to what it has just left.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void While_nothing_happens_the_goal_stays(int seed)
    {
        // The seed fixes the draws, so a failure can be repeated. Adding, removing or reordering a
        // draw changes all that come after it.
        var chance = new Random(seed);
        using var game = new GuidedGame();
        var (quests, buildings, choices) = (game.Get<QuestsModel>(), game.Get<ConstructionsModel>(), 0);
        for (var i = 0; i < Players * Moments; i++)
        {
            // Every twelfth moment, beginning with the first, makes somebody new in the same game.
            // What BeSomebody doesn't overwrite, such as the purse, is carried over.
            if (i % Moments == 0) BeSomebody(chance.NextDouble());
            game.Ways.Here = places[chance.Next(places.Length)];
            game.Ways.Turned = lands[chance.Next(lands.Length)];
            var (currency, most) = purses[chance.Next(purses.Length)];
            // Only the drawn currency changes. For Money a draw of 0.5 gives (0.5 - 0.3) * 5000 =
            // 1000, and one of 0.3 or less an empty purse.
            game.Write(data => data.Currencies.Lookup.GetOrCreate(currency, out _).Amount.Value = (BigDouble)Math.Max(0, Math.Ceiling((chance.NextDouble() - 0.3) * most)));
            // This ends the goal without marking the quest as finished, unlike Finish, so the game
            // may choose it again.
            if (chance.NextDouble() < ShareOfDone && game.Get<FollowedQuest>().Quest is { } goal) game.Write(_ => game.Get<FollowedQuest>().End(goal));
            choices += Settle(game);
        }

        // Had the goal hardly ever changed, Settle would have had nothing to check, so more than
        // one change for each player on average is required.
        Assert.True(choices > Players, $"Only {choices} choices were tried");

        // Somebody who has come so far, from 0 to 1, and has left some things out.
        void BeSomebody(double progress)
        {
            game.Write(data =>
            {
                // A level is cut to a whole number and never falls below the initial one: a maxLvl
                // of 20, a progress of 0.5 and a draw of 0.75 give 7.5, so 7.
                foreach (var building in buildings.AllValues)
                    if (building.Location == CoreConstants.Locations.MAIN) data.Constructions.Lookup.GetOrCreate(building.Key, out _).Lvl.Value = Math.Max(building.Def.initialLvl, (int)(building.Def.maxLvl * progress * chance.NextDouble()));
                var (rank, all) = (0.0, quests.AllValues.Count);
                foreach (var quest in quests.AllValues)
                {
                    var record = data.Quests.Lookup.GetOrCreate(quest.QuestKey, out _);
                    // Main quests are always reset and don't raise the rank, though they count in
                    // all. With 100 quests and a progress of 0.5 the ranks 0 to 49 qualify, and
                    // each of those is done with a chance of 0.8. The rank is a double, else the
                    // division would give 0.
                    record.QuestStarted.Value = record.QuestFinished.Value = !quest.IsMainQuest && rank++ / all < progress && chance.NextDouble() < 0.8;
                }

                data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = progress > 0.4;
                game.Get<ReactorsModel>().MainReactor.Data.WasActivated.Value = progress > 0.7;
                game.Get<FollowedQuest>().ForgetFinished();
            });
            // Synced after the new levels and quests are written, and before TakeQuests asks which
            // quests can start.
            game.Execute(new SyncGamePropertiesCommand());
            TakeQuests(game);
        }
    }

    /// <summary>Lets the game choose until it is content.</summary>
    /// <returns>How often it has chosen.</returns>
    static int Settle(GuidedGame game)
    {
        // The goal he comes with is the first entry, so returning to that one fails too. Having
        // none counts as a goal of its own, written as an empty string.
        var seen = new List<string> { Followed() };
        for (var thought = 0; game.Guidance.HasToThink; thought++)
        {
            Assert.True(thought < MostChoices, $"It thinks on and on: {Describe()}");
            game.Execute(new ThinkCommand());
            // A thought that keeps the goal adds nothing, so neighbours in the list always differ.
            if (Followed() != seen[^1]) seen.Add(Followed());
        }

        // Going from A to B and back to A gives three entries but only two distinct ones, and
        // fails.
        Assert.True(seen.Distinct().Count() == seen.Count, Describe());
        // The first entry was there before any thought, so it is no choice.
        return seen.Count - 1;

        string Followed() => game.Get<FollowedQuest>().Quest?.QuestKey ?? "";

        string Describe() => $"{string.Join(", ", seen)} at {game.Ways.Here}, come from {game.Ways.Turned}, with {string.Join(", ", purses.Select(purse => game.Get<CurrenciesModel>().Get(purse.Currency)).Select(static purse => $"{purse.Amount} {purse.Key}"))}";
    }

    /// <summary>
    /// Both flags are set and the goal is ended in one write, so no thought can come between them
    /// and find a finished quest still followed.
    /// </summary>
    static void Finish(GuidedGame game, string quest) => game.Write(data =>
    {
        data.Quests.Get(quest).QuestStarted.Value = data.Quests.Get(quest).QuestFinished.Value = true;
        game.Get<FollowedQuest>().End(game.Get<QuestsModel>().Get(quest));
    });

    /// <summary>
    /// Starts whatever can start, wherever its giver stands, so the guidance has all open quests to
    /// choose from. One pass is made, and callers run it before Settle.
    /// </summary>
    static void TakeQuests(GuidedGame game)
    {
        foreach (var quest in game.Get<QuestsModel>().AllValues)
            if (quest is { IsStarted: false, IsFinished: false, CanStart: true, IsEnabled: true }) game.Execute(new StartQuestCommand(quest.QuestKey));
    }
}
