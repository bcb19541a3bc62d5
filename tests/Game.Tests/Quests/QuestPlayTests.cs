/*
 * Plays quests in whole games and checks what the player is told, where the pointer and the view
 * lead, and what a claim pays. A test describes a save with Beginning, and WholeGame.Play runs its
 * sessions in order, the later one going on from what the earlier one left. Inside a session,
 * commands, teleports, keys or a SimulatedPlayer bring about a situation, and TestInterface.Turn
 * lets frames pass before anything is read. That Turn counts frames, about 60 to a second, whereas
 * SimulatedPlayer.Play counts seconds.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

[Trait("Pace", "long"), Trait("Minutes", "20")]
public sealed class QuestPlayTests
{
    [Fact]
    public void Somebody_new_is_always_told_what_to_do_and_is_paid_for_it() => WholeGame.Play(
    [
        game =>
        {
            var (data, quests) = (game.Data, game.Get<QuestsModel>());
            var (silence, longestSilence) = (0f, 0f);
            // Runs with the interface step of the frames, so gaps between two looks of the test
            // are caught as well.
            Frame.On(FrameStep.Interface, game.Lifetime, () =>
            {
                // He counts as told only if the tracked key names a quest that is open, enabled,
                // can be started and can be reached. An unknown key makes TryGet fail and counts
                // as silence.
                var isTold = quests.TryGet(data.TrackedQuestKey.Value, out var quest) && quest is { IsFinished: false, CanStart: true, IsEnabled: true } && quest.IsReachableByPlayer();
                // Silence adds up over the frames and falls back to 0 as soon as he is told
                // something. Two gaps of 1.5 seconds therefore give a longest silence of 1.5, not
                // 3.
                silence = isTold ? 0 : silence + Clock.DeltaTime;
                longestSilence = Math.Max(longestSilence, silence);
            });
            new SimulatedPlayer(game).Play(200);

            // Up to 2 seconds may pass between one goal and the next.
            Assert.InRange(longestSilence, 0, 2);
            Assert.InRange(quests.AllValues.Count(static quest => quest.IsFinished), 2, 6);
            Assert.InRange(quests.GetAllAvailableQuests().Count, 2, 3); // the one about upgrades comes on top
            Assert.True(quests.GetAllAvailableQuests().TrueForAll(static quest => quest.IsStarted));
            Assert.Empty(game.Warnings);
        },
    ], content: "");

    [Fact]
    public void Who_has_done_all_for_the_nest_brings_back_the_engine() => WholeGame.Play(
    [
        game =>
        {
            // Puts the nest's own quests and its level where a player has them who has finished
            // with it. Both belong together: the level alone would leave its quests open, and the
            // simulated player would follow those first.
            using (game.App.UserDataService.Root.BeginTransactionScope())
            {
                foreach (var quest in game.Get<QuestsModel>().AllValues.Where(static quest => quest.ConstructionStart == ConstructionModel.HomeKey)) quest.Data.QuestFinished.Value = true;
                game.Data.Constructions.Get(ConstructionModel.HomeKey).Lvl.Value = 6;
            }

            new SimulatedPlayer(game).Play(300);
            Assert.True(game.Get<QuestsModel>().Get("Quest_Rocket_1_1").IsFinished);
            Assert.Empty(game.Warnings);
        },
    ], content: "", seed: 1);

    /// <summary>By somebody who has just met the game, with what he has after a quarter of an hour.</summary>
    [Fact]
    public void The_first_Magpie_is_caught_within_two_minutes() => WholeGame.Play(
    [
        static game =>
        {
            // With the nest's quests out of the way, the Magpie is what remains to be followed.
            using (game.App.UserDataService.Root.BeginTransactionScope())
                foreach (var quest in game.Get<QuestsModel>().AllValues.Where(static quest => quest.ConstructionStart == ConstructionModel.HomeKey)) quest.Data.QuestFinished.Value = true;

            var (player, hero, time) = (new SimulatedPlayer(game) { IsClumsy = true }, game.Get<HeroesModel>().LocationPlayer, 0);
            // Looks every 5 seconds, both at his load and at his purse, because the part may have
            // been handed in between two looks.
            while (time < 120 && hero.Carried("RocketPart_1") == 0 && game.Get<CurrenciesModel>().Get("RocketPart_1").Amount == 0)
            {
                player.Play(5);
                time += 5;
            }

            // The time is raised after a step, so a catch in the last step, from 115 to 120, comes
            // too late. The latest that passes is 115.
            Assert.InRange(time, 0, 119);
        },
    ], content: "", seed: 1, beginning: new Beginning().With("upgrades", 6).With("black_market", 1).With("spring", 1).With("burrow", 1).Doing("Quest_Rocket_1_1"));

    /// <summary>Behind two gates and in the fog. Whoever has cleared the way that the line names finds enough of them there.</summary>
    [Fact]
    public void Who_goes_into_the_fog_brings_back_the_cockpit() => WholeGame.Play(
    [
        static game =>
        {
            var (player, quest) = (new SimulatedPlayer(game) { Stretch = ["cocoon"] }, game.Get<QuestsModel>().Get("Quest_Rocket_2_1"));
            // Up to 30 steps of 10 seconds, ending early when the quest is done.
            for (var time = 0; time < 300 && !quest.IsFinished; time += 10) player.Play(10);
            Assert.True(quest.IsFinished);
            Assert.Empty(game.Warnings);
        },
    ], content: "", seed: 1, beginning: new Beginning().BehindEastGate().After("Quest_0_1").After("Quest_Rocket_1_1").After("Quest_Rocket_1").Doing("Quest_Rocket_2_1")
        .With("upgrades", 12).With("spring", 8).With("burrow", 8).With("hero_skins", 1).With(static data =>
        {
            // Opens the way in the saved data before the game starts: one zone and a single cell
            // of the fog. GetOrCreate is needed because a fresh beginning may have no entry for
            // them yet.
            data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true;
            data.FogAreas.Lookup.GetOrCreate("steps_fog", out _).SetCellUnlocked(13, true);
        }));

    [Fact]
    public void A_Magpie_has_one_part_however_well_the_market_pays() => WholeGame.Play(
    [
        static game =>
        {
            var hero = game.Get<HeroesModel>().LocationPlayer;
            game.App.FlowContext.Execute(new PutCargoToHeroCommand(hero.Guid, "magpie", default, null));
            // The market stands at level 3 here, and still one Magpie must count as one part.
            Assert.Equal(1, hero.Carried("RocketPart_1"));

            // The pointer shows the next one, until they are five.
            var shown = World.Default.Filter.With<UnitComponent>().With<SpecialUnitWorldPointMarker>().Build();
            TestInterface.Turn(120);
            Assert.Equal("magpie", Shown());
            // Four more make five together with the one above, and then the pointer has to let go
            // of the Magpies.
            for (var i = 0; i < 4; i++) game.App.FlowContext.Execute(new PutCargoToHeroCommand(hero.Guid, "magpie", default, null));
            TestInterface.Turn(5);
            // Another kind of unit or no pointer at all will both do.
            Assert.NotEqual("magpie", Shown());

            // Looks the marked unit up anew at every call, since the marker may have moved to
            // another one. Without a marked unit it gives null.
            string? Shown() => shown.TryFirst(out var unit) ? unit.Get<UnitComponent>().model.Key : null;
        },
    ], content: "", beginning: new Beginning().With("black_market", 3).Doing("Quest_Rocket_1_1"));

    /// <summary>Those behind a closed gate don't count, however near they are. Nor does a guest on the island for somebody in the snow.</summary>
    [Theory]
    [InlineData("magpie", -60, 40, "thicket_magpie")]
    [InlineData("magpie", 44, 56, "blossoms_magpie")]
    [InlineData("magpie", 36, -20, "meadow_magpie")]
    [InlineData("lamp_magpie", 80, -10, null)]
    public void A_pointer_leads_to_the_nearest_that_can_be_reached(string wanted, float x, float z, string? ring) => WholeGame.Play(
    [
        game =>
        {
            // The units have to be there, and the pointer has to have chosen once, before he is
            // moved.
            TestInterface.Turn(120);
            var shown = World.Default.Filter.With<UnitComponent>().With<SpecialUnitWorldPointMarker>().Build();
            var hero = game.Get<HeroesModel>().LocationPlayer;
            // He is put straight onto the spot, so that nothing is caught on the way and only the
            // distance decides.
            World.Default.System<TeleportSystem>().TeleportHero("", hero.Guid, new Vector3(x, 0, z), ref hero.entity);
            // Leaves the pointer a second to choose again from the new place.
            TestInterface.Turn(60);
            // Compares the ring from which the unit came, as several rings hold the same kind. A
            // pointer to another kind counts as none, which is how the lamp_magpie is expected to
            // be left out.
            Assert.Equal(ring, shown.TryFirst(out var unit) && unit.Get<UnitComponent>().model.Key == wanted ? unit.Get<UnitComponent>().spawnerKey : null);
        },
    ], content: "", beginning: new Beginning().With("upgrades", 4).Doing(wanted == "magpie" ? "Quest_Rocket_1_1" : "Quest_Rocket_2_0"));

    /// <summary>One that pays speed: it works at once, for two minutes, also if the game ends before it was given.</summary>
    [Fact]
    public void A_quest_pays_with_a_booster()
    {
        // Kept outside the sessions, because the second one plays in another game and has to
        // compare with the speed from before the reward.
        var speed = 0f;
        WholeGame.Play(
        [
            game =>
            {
                speed = game.Get<HeroesModel>().LocationPlayer.MovementSpeed.ToFloatUnsafe();
                // The session ends right after this command, so the booster has to come through
                // the save into the next one.
                game.App.FlowContext.Execute(new FinishQuestCommand("Quest_3"));
            },
            game =>
            {
                TestInterface.Turn(60);
                // A count of 1 means that no window has opened over the game to hand out the
                // booster: it simply works, at one and a half times the speed.
                Assert.Equal((1, speed * 1.5f), (game.App.FlowContext.RootNavigator.Count, game.Get<HeroesModel>().LocationPlayer.MovementSpeed.ToFloatUnsafe()));
                for (var i = 0; i < 25; i++) // its time only passes while he catches
                {
                    // 25 catches with 5 seconds after each make 125 seconds, just beyond the two
                    // minutes that the booster lasts.
                    World.Default.PublishNextFrame(new UnitCatchEvent(default, default, default, "", "hopper", game.Get<HeroesModel>().LocationPlayer.Guid));
                    TestInterface.Turn(60 * 5);
                }

                Assert.Equal(speed, game.Get<HeroesModel>().LocationPlayer.MovementSpeed.ToFloatUnsafe());
            },
        ], content: "", beginning: new Beginning().With("burrow", 1).Doing("Quest_3"));
    }

    /// <summary>They come before any way.</summary>
    static void TakeRewards(WholeGame game)
    {
        // Next is read again after each claim, because finishing one quest can bring up another
        // reward. The limit of 10 ends the loop should a reward not go away.
        for (var i = 0; i < 10 && game.Get<GuidanceModel>().Next is { IsClaim: true } reward; i++) game.App.FlowContext.Execute(new FinishQuestCommand(reward.Part));
    }

    /// <summary>Spring and wardrobe can both be paid. The creature stands nearer to the spring.</summary>
    [Fact]
    public void The_pointer_leads_where_the_line_at_the_top_says_and_stays_there() => WholeGame.Play(
    [
        game =>
        {
            var targets = World.Default.Filter.With<ConstructionComponent>().With<QuestPointerTargetMarker>().Build();
            // An open reward would take the line and hide where the way leads.
            TakeRewards(game);
            Assert.Equal("hero_skins", Target("Quest_9"));
            Assert.Equal("spring", Target("Quest_8"));
            // The level fulfils Quest_9 without a purchase, so that its reward is ready while
            // Quest_8 is followed.
            using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Constructions.Get("hero_skins").Lvl.Value = 1;
            Assert.Equal("spring", Target("Quest_8")); // the other one's reward takes the line, where a tap is enough, and what comes next is pointed at already

            // Follows the quest, waits 3 frames for the marker to move and names the building that
            // carries it, or gives "" if there is none.
            string Target(string followed)
            {
                game.App.FlowContext.Execute(new QuestReworkTrackCommand(followed, Track: true));
                TestInterface.Turn(3);
                return targets.TryFirst(out var target) ? target.Get<ConstructionComponent>().model.Key : "";
            }
        },
    ], content: "", beginning: new Beginning().With("upgrades", 9).With("spring", 3).Owning(100_000, "Money").Owning(1000, "Caviar").After("Quest_2").After("Quest_6").After("Quest_7").Doing("Quest_5").Doing("Quest_8").Doing("Quest_9"));

    [Fact]
    public void A_load_pays_only_where_it_is_sold() => WholeGame.Play(
    [
        static game =>
        {
            var (givers, hero) = (game.Get<QuestGiversModel>(), game.Get<HeroesModel>().LocationPlayer);
            for (var i = 0; i < 200; i++) game.App.FlowContext.Execute(new PutCargoToHeroCommand(hero.Guid, "hopper", default, null));
            // What he carries already counts as money at the nest, where it would be sold on
            // arrival. At the spring only the purse counts.
            Assert.Equal((true, false), (givers.Get("upgrades").CanPayNeeded, givers.Get("spring").CanPayNeeded));
            game.App.FlowContext.Execute(new SaleCargoHeroCommand(hero.Guid, "upgrades"));
            // After the sale the same worth is in the purse, and that pays at both.
            Assert.Equal((true, true), (givers.Get("upgrades").CanPayNeeded, givers.Get("spring").CanPayNeeded));
        },
    ], content: "", beginning: new Beginning().With("upgrades", 5).Doing("Quest_5").Doing("Quest_2"));

    /// <summary>Without the pier nobody comes to the rocket.</summary>
    [Theory]
    [InlineData("Quest_3", false)]
    [InlineData("Quest_5", true)]
    public void Only_who_can_walk_there_is_told_to_hand_something_in(string done, bool isTold) => WholeGame.Play(
    [
        game =>
        {
            TestInterface.Turn(120);
            // One comparison serves both cases: after Quest_5 the rocket's quest must be tracked,
            // after Quest_3 anything but that.
            Assert.Equal(isTold, game.Data.TrackedQuestKey.Value == "Quest_Rocket_1_1");
        },
    ], content: "", beginning: new Beginning().With("upgrades", 1).Owning(5, "RocketPart_1").After(done).Doing("Quest_Rocket_1_1"));

    /// <summary>The engine once asked for a level of the spring, too.</summary>
    [Fact]
    public void Who_followed_a_quest_that_is_no_more_is_told_another_one() => WholeGame.Play(
    [
        static game =>
        {
            TestInterface.Turn(130);
            // The save follows a key for which there is no quest to be done. The game has to
            // replace it with the first open one and must not complain about it.
            Assert.Equal("Quest_0_1", game.Data.TrackedQuestKey.Value);
            Assert.Empty(game.Warnings);
        },
    ], content: "", beginning: new Beginning().Doing("Quest_Rocket_1_2").With(static data => data.TrackedQuestKey.Value = "Quest_Rocket_1_2"));

    /// <summary>The line at the top stays with the goal.</summary>
    [Fact]
    public void A_rare_guest_beside_the_player_is_pointed_at() => WholeGame.Play(
    [
        static game =>
        {
            var (hero, rare) = (game.Get<HeroesModel>().LocationPlayer, World.Default.Filter.With<UnitComponent>().With<SpecialUnitWorldPointMarker>().Build());
            // Guests come at their own time, so up to 300 seconds are allowed. The filter is live
            // and fills as soon as one is marked.
            for (var i = 0; i < 300 && rare.IsEmpty; i++) TestInterface.Turn(60);
            Assert.True(rare.TryFirst(out var guest));
            World.Default.System<TeleportSystem>().TeleportHero("", hero.Guid, guest.Get<UnitComponent>().position - new Vector3(30, 0, 0), ref hero.entity); // or he catches it
            // Tells the system that something has just been said. For the next 300 frames the
            // guest must therefore not be announced, and after that within 30 seconds.
            World.Default.System<RightMomentSystem>().Spoke();
            TestInterface.Turn(300);
            var (guidance, line) = (game.Get<GuidanceModel>(), QuestReworkToastWidget.GlobalKey.Current!);
            Assert.Equal("", guidance.Guest);
            for (var i = 0; i < 30 && guidance.Guest.Length == 0; i++) TestInterface.Turn(60);
            // The pointer has taken up the guest while the line keeps the icon of the goal.
            Assert.Equal((guest.Get<UnitComponent>().model.Key, guidance.Own!.Icon), (guidance.Guest, line.Icon));
            Assert.NotEqual(guidance.Guest, line.Prey); // only the pointer leads to him: both rows speak of the goal
            // The goal is still the next step as well, so the guest has replaced neither.
            Assert.Equal(game.Get<GuidanceModel>().Own, game.Get<GuidanceModel>().Next);
            World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true)); // with prey in his arms the view would stay
            TestInterface.Turn(150);
            line.FocusQuest(); // it shows what the first row says
            // Two answers are right: the view flies to the goal, or the prey is near enough to be
            // marked where it stands.
            Assert.True(PlanetPlayer.TurnUntil(() => Showing.IsViewAway || World.Default.System<PreyMarkSystem>().Marked is { IsAlive: true } marked && marked.Get<UnitComponent>().model.Key == line.Prey));
            // The call to catch belongs to the guest, and a tap on the line asked for the goal.
            Assert.False(PlanetPlayer.TurnUntil(static () => ScreenLayers.Find("Catch this one!") is not null, 3));
            // The view has to be home again before he is moved, or the rest would begin in the
            // middle of a flight.
            Assert.True(PlanetPlayer.TurnUntil(static () => !Showing.IsViewAway));

            World.Default.System<TeleportSystem>().TeleportHero("", hero.Guid, guest.Get<UnitComponent>().position - new Vector3(50, 0, 0), ref hero.entity); // or he catches it
            TestInterface.Turn(5);
            // Taken just before the menu opens, to be compared once it is closed.
            var left = guest.Get<UnitComponent>().model.CurrentLifetime;
            NavigatorRoutes.PushStatsMenu(game.App.FlowContext.RootNavigator).Forget();
            TestInterface.Turn(60 * 200); // longer than he stays
            game.App.FlowContext.RootNavigator.Pop();
            TestInterface.Turn(5);
            Assert.True(guest.IsAlive);
            // 200 seconds behind the menu may cost the guest no more than 2 of his own. That much
            // is left for the frames around it in which the game runs.
            Assert.InRange(guest.Get<UnitComponent>().model.CurrentLifetime, left - 2, left);
        },
    ], content: "", beginning: new Beginning().With("upgrades", 5).With("black_market", 4).After("Quest_0_1").BehindEastGate());

    [Fact]
    public void After_a_night_it_leads_to_the_full_pond() => WholeGame.Play(
    [
        static game =>
        {
            var targets = World.Default.Filter.With<ConstructionComponent>().With<QuestPointerTargetMarker>().Build();
            TakeRewards(game);
            game.App.FlowContext.Execute(new QuestReworkTrackCommand("Quest_6", Track: true)); // it costs Caviar
            TestInterface.Turn(3);
            // The same question is asked before the night, so that the second answer can only come
            // from the time that has passed.
            Assert.False(targets.TryFirst(out var target) && target.Get<ConstructionComponent>().model.Key == "pond");
            // Moves the clock forward without playing, as if he had been away; the few frames
            // after it must be enough to find the pond full.
            Clock.UtcNow += TimeSpan.FromHours(9);
            TestInterface.Turn(3);
            Assert.True(targets.TryFirst(out target) && target.Get<ConstructionComponent>().model.Key == "pond");
        },
    ], content: "", beginning: new Beginning().With("upgrades", 9).With("spring", 5).With("pond", 1).With("burrow", 2).Doing("Quest_6"));

    /// <summary>Else the line at the top would speak of something else at the same time.</summary>
    [Theory]
    [InlineData("Quest_Rocket_2_1", true)]
    [InlineData("Quest_6", false)]
    public void The_next_part_is_named_with_the_last_one_only_if_the_line_leads_there(string followed, bool isNamed) => WholeGame.Play(
    [
        game =>
        {
            TestInterface.Turn(120);
            // Has to come before the claim, since the text that follows it depends on what the
            // line leads to at that moment.
            World.Default.Execute(new QuestReworkTrackCommand(followed, Track: true));
            World.Default.Claim("Quest_Rocket_2_0");
            TestInterface.Turn(150);
            // The film must be running at this point. Otherwise the missing text in the first case
            // would prove nothing.
            Assert.True(Showing.IsViewElsewhere);
            // This is the text without the next part. It is expected when the line follows
            // Quest_6, and must be absent when it follows Quest_Rocket_2_1, where the next part is
            // named too.
            Assert.Equal(!isNamed, ScreenLayers.Find("Hooray, it fits! Rocket parts: 2 found, 4 to go!") is not null);
        },
    ], content: "", beginning: new Beginning().BehindEastGate().After("Quest_0_1").After("Quest_Rocket_1_1").After("Quest_Rocket_1").Doing("Quest_Rocket_Main").Doing("Quest_Rocket_2").Doing("Quest_Rocket_2_0").Doing("Quest_Rocket_2_1").Doing("Quest_6")
        .Owning(3, "RocketLamp"));

    [Fact]
    public void A_boost_is_told_when_the_film_is_over() => WholeGame.Play(
    [
        static _ =>
        {
            TestInterface.Turn(120);
            World.Default.Claim("Quest_Rocket_2_0");
            var (wasAway, frames) = (false, 0);
            // Goes frame by frame for 20 seconds, so that not even a single frame with the text
            // during the film is missed.
            for (var i = 0; i < 20 * 60; i++)
            {
                TestInterface.Turn(1);
                wasAway |= Showing.IsViewAway;
                if (ScreenLayers.Find(LocalizationService.Localize("BOOSTER_ABOUT_Quest_Cargo")) is null) continue;
                // The view must have been away and be back again. Without wasAway, a text that
                // comes before the film would pass.
                Assert.True(wasAway && !Showing.IsViewAway);
                frames++;
            }

            // More than 120 frames are about 2 seconds, long enough to be read.
            Assert.True(frames > 120, $"{frames} frames");
        },
    ], content: "", beginning: new Beginning().BehindEastGate().After("Quest_0_1").After("Quest_Rocket_1_1").After("Quest_Rocket_1").Doing("Quest_Rocket_Main").Doing("Quest_Rocket_2").Doing("Quest_Rocket_2_0").Doing("Quest_Rocket_2_1").Owning(3, "RocketLamp"));

    /// <summary>What his purse has gained is what he has read.</summary>
    [Fact]
    public void One_tap_that_takes_several_rewards_says_all_that_it_brings() => WholeGame.Play(
    [
        static game =>
        {
            TestInterface.Turn(60);
            var (gems, said) = (game.Get<CurrenciesModel>().Get(CurrencyKeys.HardCurrency), new List<string>());
            // Gathers only the reward messages, each with its first argument, which is the text of
            // what was gained.
            World.Default.Events<UINotificationMessageEventData>().Subscribe(game.Lifetime, messages =>
            {
                foreach (var message in messages)
                    if (message.messageKey == UiConstants.Messages.REWARD) said.Add($"{message.messageArgs![0]}");
            });
            var before = gems.Amount;
            // One claim has to finish Quest_29 along with Quest_28, and both pay.
            World.Default.ClaimReady("Quest_28");
            TestInterface.Turn(600);
            Assert.True(game.Get<QuestsModel>().Get("Quest_29").IsFinished);
            // Assert.Single fails if the rewards were announced one by one. The one message must
            // name the whole gain: two rewards of 5 and 10 would have to read +15.
            Assert.Contains($"+{gems.Amount - before} <sprite name=HardCurrency>", Assert.Single(said));
        },
    ], content: "", beginning: new Beginning().BehindEastGate().With("winter_base", 2).With("campfire_2", 1).Doing("Quest_28").Doing("Quest_29"));

    /// <summary>What that opens is done already, and has its own line and its own claim.</summary>
    [Fact]
    public void A_claim_takes_only_what_the_line_has_named() => WholeGame.Play(
    [
        static game =>
        {
            TestInterface.Turn(60);
            // The beginning removes the entry of Quest_9 and then adds it again as one in
            // progress. The order matters there, as removing it last would take away the quest
            // that is claimed here.
            World.Default.ClaimReady("Quest_9");
            TestInterface.Turn(60);
            var quests = game.Get<QuestsModel>();
            // Quest_17 becomes ready through this claim, but must not be finished by it.
            Assert.Equal((true, false), (quests.Get("Quest_9").IsFinished, quests.Get("Quest_17").IsFinished));
            // It has to stand in the list of ready quests, where he can claim it himself.
            Assert.Contains("Quest_17", QuestGuide.ListReady().Select(static quest => quest.QuestKey));
        },
    ], content: "", beginning: new Beginning().After("Quest_0_1").BehindEastGate().With(static data => data.Quests.Lookup.Remove("Quest_9")).Doing("Quest_9")
        .With("upgrades", 8).With("hero_skins", 1).With("bot_shop", 1).With("black_market", 6));

    /// <summary>It may help him in the fight to which he runs.</summary>
    [Fact]
    public void The_card_that_he_claims_comes_at_once_though_he_runs_on() => WholeGame.Play(
    [
        static _ =>
        {
            TestInterface.Turn(60);
            // The key stays down during the claim, so he is running when the card is due.
            Input.KeyDown(KeyCode.S);
            TestInterface.Turn(30);
            World.Default.Claim("Quest_15");
            TestInterface.Turn(60);
            // Released before the check, so that a failure doesn't leave the key pressed.
            Input.KeyUp(KeyCode.S);
            Assert.Equal(NavigatorRoutes.DropsMenu, App.Current.Navigator!.Top.Name);
        },
    ], content: "", beginning: new Beginning(KeptGame.Read("Steps")).With("level_boss", 1).Doing("Quest_15"));

    /// <summary>Down there all buildings of the world above are hidden.</summary>
    [Fact]
    public void The_nose_is_seen_to_fit_from_Underroot() => WholeGame.Play(
    [
        static game =>
        {
            TestInterface.Turn(60);
            var hero = game.Get<HeroesModel>().LocationPlayer;
            game.App.ExecuteWithTransaction(new UseTeleportCommand("portal_door", hero.Guid));
            // The command is followed by a direct move to the portal's target, which puts him at
            // the other end without waiting for a journey.
            World.Default.System<TeleportSystem>().TeleportHero("portal_door", hero.Guid, game.Get<TeleportsModel>().Get("portal_door").TargetPosition, ref hero.entity);
            TestInterface.Turn(60);
            var rocket = World.Default.System<ConstructionFocusSystem>().GetFocusConstruction("Quester_Rocket_Main").Get<SceneObjectComponent>().sceneObject;
            // Makes sure that the rocket is hidden to begin with, or seeing it later would mean
            // nothing.
            Assert.False(rocket.Active);
            World.Default.Claim("Quest_Rocket_4");
            // Stops at the very frame in which the text appears, because the rocket has to be
            // visible together with it. After 1200 frames it gives up.
            for (var i = 0; i < 1200 && ScreenLayers.Find("Hooray, it fits! Rocket parts: 1 found, 5 to go!") is null; i++) TestInterface.Turn(1);
            Assert.True(rocket.Active);
            TestInterface.Turn(600);
            // Once the film is over, the building has to be hidden again as before.
            Assert.False(rocket.Active);
        },
    ], content: "", beginning: new Beginning().With("cocoon", 6).After("Quest_Rocket_4_1").Doing("Quest_Rocket_Main").Doing("Quest_Rocket_4"));

    /// <summary>He is seen with it, not beside the picture, and the film ends with what he can do now.</summary>
    [Fact]
    public void With_the_nose_the_whole_rocket_is_celebrated() => WholeGame.Play(
    [
        static game =>
        {
            TestInterface.Turn(60);
            var (hero, nose) = (game.Get<HeroesModel>().LocationPlayer, game.Get<QuestsModel>().Get("Quest_Rocket_4_1").LiesAt!.Value);
            game.App.ExecuteWithTransaction(new UseTeleportCommand("portal_door", hero.Guid));
            // He starts 14 to the side of the nose and 4 behind it. From there he has to get into
            // the picture.
            World.Default.System<TeleportSystem>().TeleportHero("portal_door", hero.Guid, nose + new Vector3(14, 0, -4), ref hero.entity);
            for (var i = 0; i < 300 && ScreenLayers.Find(LocalizationService.Localize("FOCUS_lifted")) is null; i++) TestInterface.Turn(1);
            TestInterface.Turn(30);
            // Measured from the nose after half a second. Coming from (14, -4), he must now be
            // less than 6 to the side and in front of it.
            var aside = hero.Position - nose;
            Assert.True(MathF.Abs(aside.X) < 6 && aside.Z > 0, $"{aside}");
            for (var i = 0; i < 1200 && ScreenLayers.Find(LocalizationService.Localize("FOCUS_all_parts")) is null; i++) TestInterface.Turn(1);
            // This text needs the whole rocket. The beginning has marked the other eight rocket
            // quests as done, so the nose is the last part.
            Assert.NotNull(ScreenLayers.Find(LocalizationService.Localize("FOCUS_all_parts")));
        },
    ], content: "", beginning: new[] { "1_1", "1", "2_0", "2_1", "2_2", "2", "3_1", "3" }.Aggregate(
        new Beginning().With("upgrades", 9).With("cocoon", 6).After("Quest_5").Doing("Quest_Rocket_Main").Doing("Quest_Rocket_4").Doing("Quest_Rocket_4_1"), static (beginning, part) => beginning.After($"Quest_Rocket_{part}")));

    /// <summary>No tap on the line gives him what he has grown for: it leads there, and he takes it up.</summary>
    [Fact]
    public void What_the_creature_has_grown_for_it_lifts_itself() => WholeGame.Play(
    [
        static game =>
        {
            TestInterface.Turn(60);
            var (hero, quest, guidance) = (game.Get<HeroesModel>().LocationPlayer, game.Get<QuestsModel>().Get("Quest_Rocket_4_1"), game.Get<GuidanceModel>());
            var nose = quest.LiesAt!.Value;
            // 40 away is too far to lift the nose, so only the guidance is at work here.
            World.Default.System<TeleportSystem>().TeleportHero("portal_door", hero.Guid, nose + new Vector3(40, 0, 10), ref hero.entity);
            TestInterface.Turn(120);
            // The step must be a way and not a claim, and it must end exactly at the nose.
            Assert.Equal((false, nose), (guidance.StepOf(quest.QuestKey).IsClaim, guidance.Target!.Value.Position));
            Assert.False(quest.IsFinished);
            // He is running when he arrives. Standing still next to the nose is what lifts it, so
            // the key is released only after the move.
            Input.KeyDown(KeyCode.S);
            TestInterface.Turn(1);
            World.Default.System<TeleportSystem>().TeleportHero("portal_door", hero.Guid, nose + new Vector3(10, 0, 4), ref hero.entity);
            Input.KeyUp(KeyCode.S);
            TestInterface.Turn(12);
            Assert.False(quest.IsFinished); // he may only be changing direction
            // With the 12 frames above, 42 have passed since he stopped, and that has to be
            // enough.
            TestInterface.Turn(30);
            Assert.True(quest.IsFinished);
            // The nose was the last thing that Quest_Rocket_4 waited for, so it has to be finished
            // along with it.
            Assert.True(game.Get<QuestsModel>().Get("Quest_Rocket_4").IsFinished);
        },
    ], content: "", beginning: new Beginning().With("cocoon", 6).Doing("Quest_Rocket_Main").Doing("Quest_Rocket_4").Doing("Quest_Rocket_4_1"));

    /// <summary>The rocket's mechanic: once there is no ground near where he is to go, once it lies beyond the water.</summary>
    [Theory]
    [InlineData(900, 1)]
    [InlineData(0, 10)]
    public void A_unit_that_never_arrives_blocks_nobody(int target, int seconds) => WholeGame.Play(
    [
        game =>
        {
            const string Quest = "Quest_Rocket_1";
            var quest = game.Get<QuestsModel>().Get(Quest);
            (quest.Def.questUnitTargetPosX, quest.Def.questUnitTargetPosZ) = (target, target);
            // The quest is finished but its animation is not, which is the state in which the unit
            // sets out.
            using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Quests.Get(Quest).QuestFinished.Value = true;
            Assert.NotNull(game.Get<QuestUnitSystem>().SpawnQuestUnit(Quest));
            TestInterface.Turn(60 * seconds);
            // The animation has to count as finished although the unit has not arrived, for
            // whatever waits for it would be held up otherwise.
            Assert.True(quest.IsAnimationFinished);
            Assert.Empty(game.Warnings);
        },
    ], content: "");
}
