/*
 * Checks quests from being offered, through progress and handing in, to their rewards, in a game
 * built from the rows below on top of the meadow configuration. The tests change saved data with
 * Write or run commands with Execute, then read the outcome from the models or the saved data.
 * Changes to the tables go through Replace and show only after Restart, which also saves the game
 * and loads it again.
 */
using System.Numerics;

namespace Grellix.Domain.Tests;

public sealed class QuestTests : IDisposable
{
    /// <summary>
    /// The money quest needs 10 * 1.5 = 15. Some tests replace pieces of this text, and a piece
    /// that is no longer found raises no error: the table just stays as it was.
    /// </summary>
    const string Rows = """
        ---
        key: "money"
        quest_goal_key: "parts"
        construction_start: "upgrades"
        construction_finish: "upgrades"
        currency_goal: { Money: 10 }
        goal_expression: "1.5"
        drop_rewards: [{ type: "currency", currency: "HardCurrency", amount: 3 }, { type: "exp", amount: 2 }]
        reward_expression: "2.6"
        rv_reward: 20
        ---
        key: "levels"
        construction_start: "upgrades"
        construction_finish: "upgrades"
        construction_goal: { upgrades: 3 }
        ---
        key: "parts"
        is_main_quest: true
        construction_finish: "cave"
        quest_goal: ["money", "levels"]
        ---
        key: "biome"
        enabled_condition: "money_Finished"
        biom_goal: { cold: 30 }
        ---
        key: "skills"
        active_condition: "levels_Finished"
        construction_start: "upgrades"
        upgrade_category_goal: { skill: 3 }
        ---
        key: "level"
        construction_start: "upgrades"
        location_level_goal: { Main: 2 }
        ---
        key: "later"
        construction_goal: { tower: 1 }
        ---
        key: "two"
        construction_start: "cave"
        construction_finish: "cave"
        currency_goal: { Money: 10, HardCurrency: 10 }
        """;

    /// <summary>
    /// The tower stays away until money is finished, so until then the quest "later" has no goal to
    /// count.
    /// </summary>
    const string MoreRows = """
        ---
        key: "tower"
        pos_x: 0
        pos_z: 0
        radius: 5
        template: "Buildings/Nest"
        initial_level: 0
        max_level: 3
        condition_expression: "money_Finished"
        """;

    const string Upgrades = """
        ---
        key: "skill_a"
        sub_category: "skill"
        max_level: [5]
        price: { Money: "1" }
        """;

    /// <summary>
    /// xUnit makes a new instance of the class for each test, so no test sees the game of another.
    /// </summary>
    readonly PlayedGame game = new("meadow", ("quests", Rows), ("constructions", MoreRows), ("upgrades", Upgrades));

    QuestsModel Quests => game.Get<QuestsModel>();

    public void Dispose() => game.Dispose();

    QuestGoalModel Goals(string quest) => game.Get<QuestGoalsModel>().Get(quest);

    int Owned(string currency) => game.Data.Currencies.Get(currency).Amount.Value.Value.RoundToIntUnsafe();

    void Give(string currency, int amount) => game.Write(data => data.Currencies.Get(currency).Amount.Value = amount);

    /// <summary>
    /// Each row has a quest, its target and a change that just reaches it. LevelIndex counts from
    /// 0, so index 1 is the level 2 that the quest asks for.
    /// </summary>
    public static TheoryData<string, int, Action<GameData>> GoalKinds => new()
    {
        { "money", 15, data => data.Currencies.Get("Money").Amount.Value = 15 },
        { "levels", 3, data => data.Constructions.Get("upgrades").Lvl.Value = 3 },
        { "parts", 2, data => data.Quests.Get("money").QuestFinished.Value = data.Quests.Get("levels").QuestFinished.Value = true },
        { "skills", 3, data => data.Upgrades.Get("skill_a").Lvl.Value = 3 },
        { "level", 2, data => data.Locations.Get("Main").LevelIndex.Value = 1 },
    };

    [Theory]
    [MemberData(nameof(GoalKinds))]
    public void Each_kind_of_goal_is_reached(string quest, int target, Action<GameData> reach)
    {
        Assert.Equal((target, false), (Goals(quest).GoalTargetAmount.RoundToIntUnsafe(), Goals(quest).CanFinish));
        game.Write(reach);
        Assert.Equal((target, true, 1), (Goals(quest).GoalCurrentAmountWithoutCargo.RoundToIntUnsafe(), Goals(quest).CanFinish, Goals(quest).Progress));
    }

    [Fact]
    public void Who_has_grown_used_to_a_biome_has_reached_its_goal()
    {
        // CanFinish is read before the boost is registered, to show that it is the boost that
        // reaches the goal.
        var (cold, before) = (game.Get<BiomsModel>().Get("cold"), Goals("biome").CanFinish);
        cold.Boosts.RegisterAdditiveValue(cold.Lifetime, BiomZoneParameter.AdaptationPercent, 30, BoostInfos.Initial);
        Assert.Equal((false, true, 30), (before, Goals("biome").CanFinish, Goals("biome").GoalTargetAmount.RoundToIntUnsafe()));
    }

    [Fact]
    public void What_is_carried_counts_for_progress_only_and_no_goal_makes_up_for_another()
    {
        Give("Money", 500);
        game.Write(data => data.Heroes.HeroByGuid.Get("player").Currencies["HardCurrency"] = 5);
        // Each currency counts up to its own goal: 10 of the 500 Money and the 5 carried make 15
        // of 20, which is 0.75.
        Assert.Equal((15, 0.75f, false), (Goals("two").GoalCurrentAmountWithCargo.RoundToIntUnsafe(), Goals("two").Progress, Goals("two").HasEnoughWithCargo));
        game.Write(data => data.Heroes.HeroByGuid.Get("player").Currencies["HardCurrency"] = 10);
        Assert.Equal((true, false, 1), (Goals("two").HasEnoughWithCargo, Goals("two").CanFinish, Goals("two").GoalsCompletedWithoutCargo));
        // The giver goes by the cargo too, so it shows CanFinish while the goals' own CanFinish is
        // still false.
        Assert.Equal((QuestNotice.CanFinish, "two"), (game.Get<QuestGiversModel>().Get("cave").Notice, game.Get<QuestGiversModel>().Get("cave").Quest!.QuestKey));
        game.Write(data => data.Heroes.HeroByGuid.Get("player").Currencies.Clear());
        Assert.Equal(QuestNotice.CanStart, game.Get<QuestGiversModel>().Get("cave").Notice);
    }

    [Fact]
    public void A_quest_for_something_that_is_not_there_yet_can_not_be_finished()
    {
        // A quest without any goal to count has none left open either, but that must not make it
        // finishable.
        Assert.Equal((0, false), (Goals("later").GoalsCount, Goals("later").CanFinish));
        game.Execute(new FinishQuestCommand("money"));
        Assert.Equal((1, false), (Goals("later").GoalsCount, Goals("later").CanFinish));
    }

    [Fact]
    public void Handing_in_pays_once_and_rewards_once()
    {
        Give("Money", 20);
        game.Execute(new FinishQuestCommand("money"));
        game.Execute(new FinishQuestCommand("money", RewardRvWatched: true));
        game.Execute(new StartQuestCommand("money"));
        // 20 - 15 = 5: the second command takes nothing, and a finished quest can't be started
        // again.
        Assert.Equal((5, false), (Owned("Money"), Quests.Get("money").IsStarted));
        // The 3 HardCurrency become 9, as if 2.6 were rounded to 3 first; the plain product would
        // be 7.8. The 2 exp aren't multiplied.
        Assert.Equal("HardCurrency 9, main 2", Rewards());
        Assert.Equal(["money"], game.Data.Quests.Get("parts").GoalsAchieved);

        // Gates finish quests that they haven't looked at.
        game.Execute(new FinishQuestCommand("two"));
        // The quest asks for 10 of each, but there are 5 Money and no HardCurrency, as the 9 still
        // wait in their drop. The command takes what there is and doesn't go below zero.
        Assert.Equal((0, 0), (Owned("Money"), Owned("HardCurrency")));
    }

    /// <summary>The kettle takes the mushrooms that its quest has asked for.</summary>
    [Fact]
    public void What_is_reached_stays_so_whatever_is_spent_and_costs_no_more_than_is_left()
    {
        game.Write(static data => data.Currencies.Get("Money").AddAmount(20));
        game.Write(static data => data.Currencies.Get("Money").RemoveAmount(12));
        // The 20 have passed the target of 15 before 12 are spent. The restart shows that a goal
        // once reached is kept in the save and not worked out anew from the 8 left.
        game.Restart();
        // The price is the smaller of the target 15 and the 8 left. With nothing left, Money drops
        // out of Price altogether.
        Assert.Equal((true, 1, 8), (Goals("money").CanFinish, Goals("money").Progress, Goals("money").Price["Money"]));
        game.Write(static data => data.Currencies.Get("Money").RemoveAmount(8));
        Assert.Equal((true, 0), (Goals("money").CanFinish, Goals("money").Price.Count));
        game.Execute(new FinishQuestCommand("money"));
        Assert.Equal((true, 0), (Quests.Get("money").IsFinished, Owned("Money")));
    }

    [Fact]
    public void A_watched_advert_replaces_the_amount()
    {
        game.Execute(new FinishQuestCommand("money", RewardRvWatched: true));
        // The 20 of rv_reward take the place of the 9 HardCurrency and aren't added to them.
        Assert.Equal("HardCurrency 20, main 2", Rewards());
    }

    /// <summary>What he earns meanwhile changes with each catch.</summary>
    [Fact]
    public void A_reward_that_follows_the_income_pays_what_he_has_read()
    {
        game.Replace("quests$more", "construction_goal: { upgrades: 3 }", "construction_goal: { upgrades: 3 }\ndrop_rewards: [{ type: \"currency\", currency: \"Money\", gps_coefficient: 2, min_amount: 50 }]");
        game.Restart();
        Read(income: 100);
        Read(income: 120); // more each time that he looks
        game.Write(static data => (data.Constructions.Get("upgrades").Lvl.Value, data.Currencies.Get("Money").Gps.Value) = (3, 200));
        // With the goal reached the promise is fixed. It stays at 2 * 120 = 240 from the last
        // reading, whatever the incomes of 200 and 300 would give, and the restart doesn't lose
        // it.
        game.Execute(new PromiseQuestRewardsCommand("levels")); // it is done now
        game.Restart();
        game.Write(static data => data.Currencies.Get("Money").Gps.Value = 300);
        game.Execute(new FinishQuestCommand("levels"));
        Assert.Equal("Money 240", Rewards());

        void Read(int income)
        {
            game.Write(data => data.Currencies.Get("Money").Gps.Value = income);
            game.Execute(new PromiseQuestRewardsCommand("levels"));
        }
    }

    /// <summary>
    /// A drop without an item key is shown by its type.
    /// </summary>
    string Rewards() => string.Join(", ", game.Data.Drops.Dict.Select(static drop => $"{drop.Drop.ItemKey ?? drop.Drop.GetItemType()} {drop.Drop.ReportedAmount()}"));

    [Fact]
    public void What_the_player_follows_stays_until_he_hands_it_in_or_chooses_anew()
    {
        OpenGround(200);
        var followed = game.Get<FollowedQuest>();
        // A quest tracked automatically is shown but doesn't count as chosen; the same command
        // without IsAutoTrack makes it so.
        Do(new QuestReworkTrackCommand("levels", Track: true, IsAutoTrack: true), "levels");
        Assert.False(followed.IsChosen);
        Do(new StartQuestCommand("money"), "levels");
        Do(new QuestReworkTrackCommand("levels", Track: true), "levels");
        Assert.True(followed.IsChosen);
        Do(new StartQuestCommand("level"), "levels");
        Do(new QuestReworkTrackCommand("parts", Track: true), "levels");
        Do(new FinishQuestCommand("level"), "levels");
        // Handing in the followed quest empties the key without setting IsLetGo. The command with
        // the empty key sets it, a started quest leaves it set, and a finished one clears it.
        Do(new FinishQuestCommand("levels"), "");
        Assert.False(followed.IsLetGo);
        Do(new QuestReworkTrackCommand("two", Track: true), "two");
        Do(new QuestReworkTrackCommand("", Track: false), "");
        Do(new StartQuestCommand("parts"), "");
        Assert.True(followed.IsLetGo);
        Do(new FinishQuestCommand("money"), "");
        Assert.False(followed.IsLetGo);

        void Do<TCommand>(TCommand command, string shown) where TCommand : struct, ICommand
        {
            game.Execute(command);
            // The command stands on both sides so that a failure names the step.
            Assert.Equal((command, shown), (command, game.Data.TrackedQuestKey.Value));
        }
    }

    [Fact]
    public void Only_what_can_be_reached_is_offered()
    {
        Assert.Empty(Quests.GetAllAvailableQuests());
        OpenGround(20);
        PlayedGame.Wait(0.1);
        Assert.Equal("money levels level", Offered());
        // Two squares of 20 placed 40 apart leave a gap of 20, so the quest at the cave stays out
        // of reach. The bridge of 30 halfway between them covers the gap.
        OpenGround(20).Transform.Position = new Vector3(40, 0, 0);
        PlayedGame.Wait(0.1);
        Assert.Equal("money levels level", Offered());
        var bridge = OpenGround(30);
        bridge.Transform.Position = new Vector3(20, 0, 0);
        PlayedGame.Wait(0.1);
        Assert.Equal("money levels level two", Offered());
        bridge.Destroy();
        // Once started, the quest stays in the list although its way is cut off, and it moves to
        // the front.
        game.Execute(new StartQuestCommand("two"));
        PlayedGame.Wait(0.1);
        Assert.Equal("two money levels level", Offered());

        string Offered() => string.Join(' ', Quests.GetAllAvailableQuests().Select(static quest => quest.QuestKey));
    }

    [Fact]
    public void Quests_stand_in_the_order_of_their_table_also_in_old_saves()
    {
        // A raw string keeps the line ends of its source, so this search text matches only if the
        // source has plain line feeds.
        game.Replace("quests$more", "---\nkey: \"levels\"", "---\nkey: \"new\"\n---\nkey: \"levels\"");
        game.Restart();
        Assert.Equal(["errand", "money", "new", "levels"], Quests.AllValues.Select(static quest => quest.QuestKey).Take(4));
    }

    /// <summary>A quest that was handed in long ago gives a helper since. It comes once, however often the game is started before it is taken.</summary>
    [Fact]
    public void Old_saves_get_the_levels_that_a_finished_quest_has_come_to_give()
    {
        // The flag is set directly, so the quest is finished without its command and no drop is
        // made yet.
        game.Write(static data => data.Quests.Get("levels").QuestFinished.Value = true);
        game.Replace("quests$more", "construction_goal: { upgrades: 3 }", "construction_goal: { upgrades: 3 }\ndrop_rewards: [{ type: \"upgrade\", key: \"skill_a\", levels: 2 }]");
        game.Restart();
        // The first start makes the drop, and the second must not make another. The last restart
        // checks the same once the drop has been opened.
        game.Restart();
        var reward = Assert.Single(game.Data.Drops.Dict);
        Assert.Equal(("skill_a", 2), (reward.Drop.ItemKey, reward.Drop.IntAmount));

        game.Execute(new OpenDropCommand(reward.Guid));
        Assert.Equal(2, (int)game.Data.Upgrades.Get("skill_a").Lvl.Value);
        game.Restart();
        Assert.True(game.Data.Drops.IsEmpty);
    }

    static SceneObject OpenGround(float size)
    {
        var place = new SceneObject();
        place.Add<GroundArea>(area => area.width = area.depth = size);
        return place;
    }
}
