/*
 * Loads games kept from earlier versions, or builds new ones with Beginning, and checks what a
 * returning player finds: his possessions, levels, greeting, rewards and buttons. WholeGame.Play
 * runs each entry of its list as one start that goes on from the save of the one before. Rewards
 * are gathered into queued drops in game.Data.Drops, told apart by their SourceName, and reach the
 * player's currencies when OpenDropCommand opens them. That is why many checks look at the queue
 * and at the balance together.
 */
namespace Grellix.Game.Tests;

/// <summary>Games that players of earlier versions have saved.</summary>
[Trait("Pace", "long"), Trait("Minutes", "20")]
public class VersionTests
{
    public static TheoryData<string> Games => [.. KeptGame.OfVersions];

    [Theory]
    [MemberData(nameof(Games))]
    public void A_game_of_each_version_goes_on_with_all_that_the_player_had(string name)
    {
        var kept = KeptGame.Read(name);
        // Taken once from the kept save, so each of the three starts is measured against what the
        // player had then, and small losses can't add up unseen.
        var before = Possessions.In(kept.Save);
        Action<WholeGame> lookAgain = game =>
        {
            for (var i = 0; i < 300; i++) Frame.Turn(PlayedPlace.Step);
            Assert.Empty(game.Warnings);
            Assert.Empty(Possessions.Lost(before, Possessions.In(game.Data)));
        };
        WholeGame.Play([lookAgain, lookAgain, lookAgain], content: "", beginning: new Beginning(kept));
    }

    /// <summary>The first version didn't show the levels that its players had earned.</summary>
    [Theory]
    [InlineData("first/Minute12", 4)]
    [InlineData("second/Frostcap", 13)]
    public void He_comes_to_the_level_that_he_had_earned_and_stays_there(string name, int level)
    {
        // Used for both starts. If the second finds the level already reached, the loop doesn't
        // play at all, and the check shows that the level was kept.
        Action<WholeGame> play = game =>
        {
            var (player, place) = (new SimulatedPlayer(game), game.Get<LocationsModel>().Main);
            for (var i = 0; i < 60 && place.CurrentLevel < level; i++) player.Play(6); // the last one waits until he has been greeted, and has a moment
            Assert.InRange(place.CurrentLevel, level, level + 1); // the next one he earns himself
        };
        WholeGame.Play([play, play], content: "", beginning: new Beginning(KeptGame.Read(name)));
    }

    /// <summary>What he had earned for them lies years back, so no gate opens before his eyes. The levels wait at the star: each has perks of its own.</summary>
    [Fact]
    public void Levels_of_earlier_days_wait_at_the_star_and_gates_come_without_a_film() => WholeGame.Play([static game =>
    {
        // He stands at level 1 with 9 earned, so eight levels wait to be taken.
        Assert.Equal((1, 9), (game.Get<LocationsModel>().Main.CurrentLevel, game.Get<LocationsModel>().Main.EarnedLevels));
        Assert.DoesNotContain(game.Get<ZoneLevelsModel>().AllValues, static zone => zone.CanBeUnlocked);
        var gates = World.Default.System<GateSystem>();
        foreach (var gate in gates.GetGateEntities()) Assert.False(gates.IsReadyToOpen(gate));
    }], content: "", beginning: new Beginning(KeptGame.Read("first/Minute90")));

    [Fact]
    public void The_greeting_is_the_first_thing_that_he_sees() => WholeGame.Play([game =>
    {
        // The calm system has to be through with its steps first; the frames after that give other
        // screens the chance to push in.
        World.Default.System<CalmSystem>().AwaitSteps();
        for (var i = 0; i < 60; i++) Frame.Turn(PlayedPlace.Step);
        Assert.Equal(2, game.App.FlowContext.RootNavigator.Count);
    }], content: "", beginning: new Beginning(KeptGame.Read("first/Minute90")));

    /// <summary>Instead of a page and a film for each quest that was done long ago.</summary>
    [Theory]
    [InlineData("first/Minute90", true)]
    [InlineData("second/Underroot", true)]
    [InlineData("third/Minute12", true)]
    [InlineData("", false)]
    public void Who_comes_back_is_greeted_once_and_takes_all_that_he_has_earned_together(string name, bool isGreeted)
    {
        // An empty name stands for a new player: no kept game is read and the start counts as his
        // first, so he must not be greeted.
        WholeGame.Play([First, Second, Third], content: "", beginning: new Beginning(name.Length > 0 ? KeptGame.Read(name) : null) { IsFirstStart = name.Length == 0 });

        void First(WholeGame game)
        {
            Assert.Equal(isGreeted ? 1 : 0, Greetings(game));
            // What could be handed in from anywhere has gone into the greeting, so no such quest
            // may be left over.
            Assert.DoesNotContain(game.Get<QuestsModel>().AllValues, quest => game.Get<QuestGoalsModel>().Get(quest.QuestKey).CanHandInAnywhere);
        }

        // He has left without taking it.
        void Second(WholeGame game)
        {
            // Still one and not two: the second start must not add a greeting to the one left
            // untaken.
            Assert.Equal(isGreeted ? 1 : 0, Greetings(game));
            // The loop goes over a copy, because opening a drop takes it out of this collection.
            foreach (var queued in game.Data.Drops.Dict.ToList()) World.Default.Execute(new OpenDropCommand(queued.Guid));
        }

        static void Third(WholeGame game) => Assert.Equal(0, Greetings(game));

        static int Greetings(WholeGame game) => game.Data.Drops.Dict.Count(static queued => queued.SourceName == DropSources.WelcomeBack);
    }

    /// <summary>Missions, chest, gifts and a full pond lie ready. On the second day he leaves without taking them.</summary>
    [Fact]
    public void Who_comes_on_another_day_takes_together_what_lies_ready()
    {
        // Set by the second start and read by the third, to show that what was left untaken is
        // still offered.
        var offered = 0;
        WholeGame.Play([First, Second, Third], content: "", beginning: new Beginning().With("upgrades", 11).With("pond", 1), apart: TimeSpan.FromDays(1));

        static void First(WholeGame game)
        {
            Assert.Empty(game.Data.Drops.Dict);
            World.Default.Execute(new StartDailyMissionsCommand(game.Get<DailyMissionsModels>().GetFirstAvailable()!));
            // Progress by the whole goal completes each mission of the first day at once, so its
            // rewards lie ready but unclaimed.
            foreach (var task in game.Get<DailyMissionTasksModels>().GetDailyMissionTasksPerDay(0)) World.Default.Execute(new ProgressDailyMissionTaskCommand(task, task.Goal));
            for (var i = 0; i < 150; i++) Frame.Turn(PlayedPlace.Step);
            Assert.True(game.Get<DailyMissionTasksModels>().HasUnclaimedTasks);
            Assert.Equal(0, game.Get<WaitingRewards>().SecondsAway);
            World.Default.Execute(new AddPlayTimeMinutesCommand(1));
        }

        void Second(WholeGame game)
        {
            offered = Gems(game);
            Assert.True(offered > 0);
            // A day has 86,400 s; the range leaves room for the time spent in play.
            Assert.InRange(game.Get<WaitingRewards>().SecondsAway, 86000, 86500);
            // The pond's caviar has moved into the drop, so the pond itself is no longer full. The
            // next line checks the same for missions and chests.
            Assert.Equal((true, false), (Sum(game, "Caviar") >= 1200, game.Get<MinesModel>().Get("pond").IsFull));
            Assert.Equal((false, false), (game.Get<DailyMissionTasksModels>().HasUnclaimedTasks, game.Get<TimedChestsModel>().LocationValues.Exists(static chest => chest.HasRewards)));
        }

        void Third(WholeGame game)
        {
            var gems = game.Get<CurrenciesModel>().Get(CurrencyKeys.HardCurrency);
            var (before, all) = (gems.Amount, Gems(game));
            Assert.True(all >= offered);
            // Single also proves that the two days were joined: a second entry in the queue would
            // make it throw.
            World.Default.Execute(new OpenDropCommand(game.Data.Drops.Dict.Single().Guid));
            // Opening pays out exactly the sum that the drop named, on top of the old balance.
            Assert.Equal(before + all, gems.Amount);
        }

        static int Gems(WholeGame game) => Sum(game, CurrencyKeys.HardCurrency);

        // Demands exactly one drop for the time away, takes it apart into its parts and adds up
        // those of the given currency.
        static int Sum(WholeGame game, string currency) => DropUtils.GetAllDrops(Assert.Single(game.Data.Drops.Dict, static queued => queued.SourceName == DropSources.WhileAway).Drop)
            .Where(part => part.ItemKey == currency).Sum(static part => part.BigDoubleAmount.RoundToIntUnsafe());
    }

    [Theory]
    [InlineData(10, 1000, true)]
    [InlineData(10, 12300, false)]
    public void The_greeting_gives_what_is_worth_a_present_and_books_the_rest(int earned, int owned, bool isPresent)
    {
        WholeGame.Play([game =>
        {
            var money = game.Get<CurrenciesModel>().Get("Money");
            // Queued first, because the gathering below works on the rewards that are already
            // waiting.
            World.Default.Execute(new QueueDropCommand(Drop.BigDouble("currency", "Money", earned), DropSourceType.InGame, "quest", "quest", false, ScreenType.General));
            World.Default.Execute(new GatherRewardsCommand(DropSources.WelcomeBack));
            var greeting = Assert.Single(game.Data.Drops.Dict, static queued => queued.SourceName == DropSources.WelcomeBack);
            Assert.Equal(isPresent, greeting.Drop.LootBoxDrops.Any(static part => part.ItemKey == "Money"));
            // With 1000 owned, 10 is a hundredth and stays in the greeting, so the balance waits
            // at 1000. With 12,300 it is less than a thousandth and is booked at once, which gives
            // 12,310.
            Assert.Equal((BigDouble)(isPresent ? owned : owned + earned), money.Amount);
        }], content: "", beginning: new Beginning().Owning(owned, "Money"));
    }

    /// <summary>Whoever has forgotten the game would have to learn a kind of each. He has it all the same.</summary>
    [Theory]
    [InlineData(DropSources.WelcomeBack, false)]
    [InlineData(DropSources.WhileAway, true)]
    public void After_long_the_greeting_names_nothing_that_a_single_building_takes(string source, bool isNamed) => WholeGame.Play([game =>
    {
        World.Default.Execute(new QueueDropCommand(Drop.BigDouble("currency", "Mushroom_1", 100), DropSourceType.InGame, "quest", "quest", false, ScreenType.General));
        World.Default.Execute(new GatherRewardsCommand(source));
        var greeting = game.Data.Drops.Dict.FirstOrDefault(queued => queued.SourceName == source);
        // Without a greeting the left side of this check would meet null, which equals neither
        // true nor false, so one must exist in both cases.
        Assert.Equal(isNamed, greeting?.Drop.LootBoxDrops.Any(static part => part.ItemKey == "Mushroom_1"));
        // A named reward stays in the drop until it is opened, hence 0; an unnamed one is booked
        // at once, hence 100.
        Assert.Equal((BigDouble)(isNamed ? 0 : 100), game.Get<CurrenciesModel>().Get("Mushroom_1").Amount);
    }], content: "");

    /// <summary>The first version had no shop and no letters, the third had both. What Gems buy, and what the bag is, was said by none.</summary>
    [Theory]
    [InlineData("first/Minute90", 1)]
    [InlineData("third/Underroot", 0)]
    public void Buttons_that_are_new_to_him_come_one_after_another(string name, int comeAtOnce)
    {
        WholeGame.Play([game =>
        {
            var before = Count();
            for (var i = 0; i < 3; i++) game.App.FlowContext.InitiateFlow(new NewButtonFlow());
            // Only the difference counts, so buttons that he had from the start don't matter.
            // Three flows in a row may bring one button at most, not three.
            Assert.Equal(comeAtOnce, Count() - before);

            int Count() => Enum.GetValues<HudButton>().Count(game.Get<NewButtons>().HasCome);
        }], content: "", beginning: new Beginning(KeptGame.Read(name)).With("bot_shop", 1).With(static data =>
        {
            // Purse and Gems are new to players of each version. Their marks are set beforehand,
            // so that neither is left to come and only the other buttons are counted.
            foreach (var button in (HudButton[])[HudButton.Purse, HudButton.Gems]) data.Properties.SetBool(NewButtons.MarkOf(button).Name, true);
        }));
    }
}
