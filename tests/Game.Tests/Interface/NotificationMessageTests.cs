/*
 * Checks which message the player reads, in what order, for how long, and which are dropped or
 * held back. Most tests publish keys with Say, let time pass with Turn and look for the localized
 * text with IsShown. A message is published for the next frame, so a check needs a Turn after it.
 * What is expected hangs on elapsed time, so the seconds given to Turn are the limits under test
 * and not mere waiting. Change writes to the saved data, and Hear watches the screen over several
 * seconds for messages whose moment isn't known.
 */
using System.Globalization;
using System.Numerics;

namespace Grellix.Game.Tests;

[Trait("Pace", "long")]
public class NotificationMessageTests
{
    /// <summary>
    /// These are keys for Say; the screen shows their localized texts, so IsShown needs them
    /// translated.
    /// </summary>
    const string Full = "MAINMENU_CARGO_FULL_MESSAGE", Load = UiConstants.Messages.FOG_TAKES_LOAD, Ring = "ZONE_OPENED_ridge", Fog = UiConstants.Messages.FOG_HURTS;

    [Fact]
    public void Warnings_are_shown_one_after_the_other_and_none_waits_twice() => WholeGame.Play([static _ =>
    {
        var (full, load) = (LocalizationService.Localize(Full), LocalizationService.Localize(Load));
        // Both come twice in the same frame, but each may take only one turn.
        Say(Full, Full, Load, Load);
        Turn(2.3f);
        Assert.Equal((true, false), (IsShown(full), IsShown(load)));
        Say(Full); // he reads it
        Turn(2.6f);
        Assert.Equal((false, true), (IsShown(full), IsShown(load)));
        Turn(2.6f);
        // After 7.5 seconds both turns are over. A second Full, from the first call or from the
        // one while it was being read, would still be up here.
        Assert.Equal((false, false), (IsShown(full), IsShown(load)));
    }]);

    [Theory]
    [InlineData(UiConstants.Messages.UNITS_ARMORED, 20, false, false)]
    [InlineData(UiConstants.Messages.UNITS_ARMORED, 20, true, true)] // he asks
    [InlineData(UiConstants.Messages.UNITS_ARMORED, 200, false, true)]
    [InlineData(UiConstants.Messages.HEALTH_LOW, 20, false, true)] // he may faint again
    public void What_has_just_been_said_is_not_said_again(string key, int seconds, bool isTapped, bool isSaid) => WholeGame.Play([game =>
    {
        Turn(1);
        Say(key);
        Turn(1);
        Assert.True(IsShown(LocalizationService.Localize(key)));
        Turn(seconds);
        // The first showing must have ended, or the last check would find the old message and take
        // it for a new one.
        Assert.False(IsShown(LocalizationService.Localize(key)));
        if (isTapped) TestInterface.Tap(new Vector2(400, 900));
        Say(key);
        Turn(0.7f);
        // Within 20 seconds UNITS_ARMORED stays away unless he has tapped, and after 200 it comes
        // again. HEALTH_LOW may come again after 20 already.
        Assert.Equal(isSaid, IsShown(LocalizationService.Localize(key)));
    }]);

    [Fact]
    public void Whoever_is_full_hears_where_to_sell() => WholeGame.Play([static game =>
    {
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true)); // he meets only whom the test wants
        Turn(0.5f);
        var (hero, hint) = (game.Get<HeroesModel>().LocationPlayer, LocalizationService.Localize(UiConstants.Messages.UNITS_RUN_AWAY));
        Turn(20);
        Say(UiConstants.Messages.UNITS_RUN_AWAY);
        Turn(1);
        Assert.True(IsShown(hint));
        RoundWalk.Stand(game.Get<UnitZonesModel>().Get("blossoms").Pos);
        // Hoppers are put into his cargo by command until it is full; the loop ends only because
        // each one adds to the load.
        Turn(0.5f);
        while (!hero.IsFull) game.App.FlowContext.Execute(new PutCargoToHeroCommand(hero.Guid, "hopper", default, null));
        // Being full has to change the next step to unloading at the nest; that the hint goes away
        // follows below.
        var next = game.Get<GuidanceModel>().Next!;
        Assert.Equal((StepKind.Unload, "upgrades"), (next.Kind, next.About));
        Turn(0.5f);
        Assert.False(IsShown(hint)); // nobody calls him back to the herd
    }], content: "", beginning: new Beginning().With("upgrades", 6).After("Quest_0_1").After("Quest_1").After("Quest_2").After("Quest_5"));

    /// <summary>Its sign has said half of it.</summary>
    [Theory]
    [InlineData(false), InlineData(true)]
    public void Whoever_gets_double_for_a_rare_animal_reads_why(bool isLucky) => WholeGame.Play([game =>
    {
        var (hero, heard) = (game.Get<HeroesModel>().LocationPlayer, new List<string>());
        // Listens to the events instead of the screen, and before the catch, so that no message is
        // missed and a second one would be counted.
        World.Default.Events<UINotificationMessageEventData>().Subscribe(game.Lifetime, messages =>
        {
            foreach (var message in messages)
                if (message.messageKey == UiConstants.Messages.RARE_CATCH) heard.Add($"{message.messageArgs[0]}");
        });
        // A chance of 1 more makes the doubling certain and 0 adds nothing, so the result doesn't
        // hang on luck: 1.00K, or twice that.
        hero.Boosts.RegisterAdditiveValue(game.Lifetime, HeroParameter.DoubleResourceChance, isLucky ? 1 : 0, BoostInfos.Initial);
        game.App.FlowContext.Execute(new PutCargoToHeroCommand(hero.Guid, "slick", default, null));
        Turn(1);
        Assert.Equal(isLucky ? "2.00K Coins. Double pay!" : "1.00K Coins", Assert.Single(heard));
    }], content: "");

    /// <summary>Both are told at the upper right: what a crab has earned far from him, and advice while he hunts.</summary>
    [Fact]
    public void What_a_crab_has_earned_waits_for_words_at_the_top() => WholeGame.Play([static game =>
    {
        Turn(20);
        World.Default.Execute(new CreateConfiguredBotCommand("crab", "bot_deliver"));
        // The sale is only announced, not carried out. The amounts are shortened to three digits,
        // 11600 to 11.6K and 1140 to 1.14K, with a line for each currency.
        World.Default.PublishNextFrame(new HeroCargoSoldEventData(false, "crab", "winter_base", true, new() { ["Money"] = 11600, ["SnowFlake"] = 1140 }));
        Turn(1);
        var sums = "+11.6K <sprite name=Money>\n+1.14K <sprite name=SnowFlake>"; // all that he was paid
        Assert.NotNull(ScreenLayers.Find(sums));
        Say(UiConstants.Messages.GIANT_STRIKES);
        Turn(1);
        // The advice takes the place of the sums at once.
        Assert.Equal((true, false), (IsShown(LocalizationService.Localize(UiConstants.Messages.GIANT_STRIKES)), ScreenLayers.Find(sums) is not null));
        // Looks every tenth of a second for up to ten seconds, as only the return of the sums
        // matters and not its exact moment.
        for (var i = 0; i < 100 && ScreenLayers.Find(sums) is null; i++) Turn(0.1f);
        Assert.NotNull(ScreenLayers.Find(sums));
    }], content: "", beginning: new Beginning().BehindEastGate().Owning(50, CurrencyKeys.HardCurrency));

    /// <summary>It pays more than a whole herd, to who has never heard the name.</summary>
    [Fact]
    public void A_rare_catch_shows_who_it_was() => WholeGame.Play([static game =>
    {
        Turn(20);
        game.App.FlowContext.Execute(new PutCargoToHeroCommand(game.Get<HeroesModel>().LocationPlayer.Guid, "slick", default, null));
        Turn(1);
        Assert.True(IsShown("Rare animal caught! <sprite name=slick> Slick: 1.00K Coins"));
    }], content: "", beginning: new Beginning().BehindEastGate());

    [Fact]
    public void News_comes_soon_or_not_at_all_and_hints_that_come_again_leave_time_to_play() => WholeGame.Play([static game =>
    {
        var (ring, hint, fog) = (LocalizationService.Localize(Ring), LocalizationService.Localize(UiConstants.Messages.UNITS_RUN_AWAY), LocalizationService.Localize(Fog));
        Turn(20);
        // One of each kind in one frame: a warning, news and a hint.
        Say(Full, Ring, UiConstants.Messages.UNITS_RUN_AWAY);
        Turn(1);
        Say(Fog); // a warning doesn't wait
        Turn(1);
        Assert.True(IsShown(fog));
        Turn(3);
        // Five seconds after the first messages the ring has had to let the fog go first and is
        // now up, while the hint has not come.
        Assert.Equal((true, false), (IsShown(ring), IsShown(hint)));
        game.Get<World>().InitiateFlow(new OpenStatsFlow()).Forget();
        Turn(3);
        Say(Ring);
        // Nine seconds behind a page are too long for news, which is then dropped. In
        // News_waits_behind_a_page four seconds are not.
        Turn(9);
        game.App.FlowContext.RootNavigator.Pop();
        Turn(1);
        Assert.False(IsShown(ring));
        Turn(20);
        // The hint from the beginning wasn't kept for later either.
        Assert.Equal((false, false), (IsShown(ring), IsShown(hint)));
        Say(UiConstants.Messages.UNITS_RUN_AWAY);
        Turn(1);
        // As it was never shown, it doesn't count as said, and comes when it is given anew.
        Assert.True(IsShown(hint));
    }]);

    [Fact]
    public void What_a_new_button_is_for_is_said_again_if_a_page_has_covered_it() => WholeGame.Play([static game =>
    {
        var shop = LocalizationService.Localize("NEW_BUTTON_Shop");
        Say("NEW_BUTTON_Shop");
        Turn(0.5f);
        Assert.True(IsShown(shop));
        game.Get<World>().InitiateFlow(new OpenStatsFlow()).Forget();
        // The page covers the message after half a second. Twenty seconds would be too long for
        // ordinary news, but this one is said again as he has hardly seen it.
        Turn(20);
        game.App.FlowContext.RootNavigator.Pop();
        Turn(1);
        Assert.True(IsShown(shop));
        Turn(9);
        Assert.False(IsShown(shop)); // he has read it
    }]);

    [Fact]
    public void Hints_come_once_a_week_and_half_a_minute_after_anything_else() => WholeGame.Play([static game =>
    {
        const string weak = UiConstants.Messages.TOO_WEAK, upgrades = UiConstants.Messages.UPGRADES_WAIT, caught = UiConstants.Messages.RESEARCHED;
        // Each row gives the seconds since the row before, the key, and whether it is shown. The
        // second "weak" fails for the week, not for the pause. "Upgrades" is refused after 10
        // seconds but shown 31 seconds later, so refused messages don't start the pause anew.
        // "Caught" is refused after 10 seconds and shown after 35. A day is too short for "weak",
        // and six more make the week full.
        foreach (var (seconds, key, isSaid) in ((double, string, bool)[])[(100, weak, true), (10, upgrades, false), (30, weak, false), (1, upgrades, true), (10, caught, false), (25, caught, true), (86_400, weak, false), (6 * 86_400, weak, true)])
        {
            Clock.UtcNow += TimeSpan.FromSeconds(seconds);
            // The clock takes the whole step, but at most 100 seconds are played in frames, or a
            // week would take far too long to run.
            Turn((float)Math.Min(seconds, 100));
            World.Default.PublishNextFrame(new UINotificationMessageEventData(key, "One", "Two"));
            Turn(0.5f);
            // Key and seconds are the same on both sides; they only name the row if it fails.
            Assert.Equal((key, seconds, isSaid), (key, seconds, IsShown(string.Format(LocalizationService.Localize(key), "One", "Two"))));
        }
    }]);

    /// <summary>Minutes later nobody knows any more which catch that was.</summary>
    [Theory]
    [InlineData(5, true)]
    [InlineData(40, false)]
    public void What_has_happened_in_a_hunt_is_said_after_it_if_that_was_short(int seconds, bool isSaid) => WholeGame.Play([game =>
    {
        Turn(100);
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().Build().TryFirst(out var player));
        // The marker alone makes him count as hunting; taking it away ends the hunt.
        player.Set(new HeroIsFishingMarker { activeRods = [] });
        Turn(0.5f);
        World.Default.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.RESEARCHED, "One", "Two"));
        Turn(seconds);
        player.Remove<HeroIsFishingMarker>();
        var text = string.Format(LocalizationService.Localize(UiConstants.Messages.RESEARCHED), "One", "Two");
        var wasSaid = false;
        // The message may come and go within these five seconds, so it is looked for every half
        // second and one sight is enough.
        for (var i = 0; i < 10; i++)
        {
            Turn(0.5f);
            wasSaid |= IsShown(text);
        }

        Assert.Equal(isSaid, wasSaid);
    }]);

    [Theory]
    [InlineData("NEW_BUTTON_Shop")]
    [InlineData(UiConstants.Messages.READY)]
    public void What_has_nothing_to_do_with_a_hunt_waits_until_that_pauses(string key) => WholeGame.Play([game =>
    {
        Turn(2);
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().Build().TryFirst(out var player));
        player.Set(new HeroIsFishingMarker { activeRods = [] });
        Turn(0.5f);
        World.Default.PublishNextFrame(new UINotificationMessageEventData(key, "One"));
        var text = string.Format(LocalizationService.Localize(key), "One");
        // Ten seconds of hunting in which it mustn't be seen at any look.
        for (var i = 0; i < 20; i++)
        {
            Turn(0.5f);
            Assert.False(IsShown(text));
        }

        player.Remove<HeroIsFishingMarker>();
        // The pause has two seconds to bring what was held back.
        Turn(2);
        Assert.True(IsShown(text));
    }]);

    /// <summary>He has hunted on, and the Portholes were built in meanwhile.</summary>
    [Fact]
    public void News_that_is_over_by_its_turn_is_not_said() => WholeGame.Play([static game =>
    {
        Turn(2);
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().Build().TryFirst(out var player));
        player.Set(new HeroIsFishingMarker { activeRods = [] });
        Turn(0.5f);
        var (part, told) = (game.Get<QuestsModel>().Get("Quest_Rocket_2_1"), 0);
        // Counts the event itself, as during the hunt nothing of it can be seen on the screen.
        World.Default.Events<UINotificationMessageEventData>().Subscribe(game.Lifetime, messages =>
        {
            foreach (var message in messages)
                if (message.messageKey == UiConstants.Messages.PART_FLIES) told++;
        });
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<HeroesModel>().LocationPlayer.Data.Currencies["RocketPart_2"] = 8;
        Turn(3);
        // The news must really have been given, or its absence below would prove nothing.
        Assert.Equal(1, told);
        // The quest is finished while the message still waits, and only then does the hunt end.
        World.Default.Execute(new FinishQuestCommand(part.QuestKey));
        player.Remove<HeroIsFishingMarker>();
        // Watches for 20 seconds, so that a late showing is found as well.
        for (var i = 0; i < 40; i++)
        {
            Turn(0.5f);
            Assert.False(IsShown(string.Format(LocalizationService.Localize(UiConstants.Messages.PART_FLIES), QuestGuide.NameOf(part))));
        }
    }], content: "", beginning: new Beginning().BehindEastGate().After("Quest_Rocket_1_1").After("Quest_Rocket_1").Doing("Quest_Rocket_Main").Doing("Quest_Rocket_2").Doing("Quest_Rocket_2_1"));

    /// <summary>All of it says the same: go on in circles. What is at stake he may have heard among the Slingers.</summary>
    [Theory]
    [InlineData(false, UiConstants.Messages.LOAD_AT_STAKE)]
    [InlineData(true, UiConstants.Messages.UNITS_ATTACK)]
    public void Whoever_has_just_read_how_to_fight_has_time_to_follow_it(bool hasFought, string message) => WholeGame.Play([game =>
    {
        RoundWalk.KnowAllUnits();
        Turn(2);
        while (game.App.FlowContext.RootNavigator.Count > 1) game.App.FlowContext.RootNavigator.Pop();
        var (hero, wet) = (game.Get<HeroesModel>().LocationPlayer, LocalizationService.Localize(UiConstants.Messages.WET_ARMS));
        // Among the Slingers he may hear what is at stake, and the eight seconds at the cocoon end
        // that fight. So with the moths the other message is due.
        if (hasFought)
        {
            RoundWalk.Stand(game.Get<UnitZonesModel>().Get("slingers").Pos - new Vector3(0, 0, 36));
            Turn(1);
            RoundWalk.Stand(game.Get<ConstructionsModel>().Get("cocoon").Pos + new Vector3(0, 0, 25));
            Turn(8);
        }

        // The Slingers may have hurt him, and a warning of low health would come before the
        // message that is expected.
        hero.CurrentHealth = hero.Health;
        RoundWalk.Stand(game.Get<UnitZonesModel>().Get("moths").Pos + new Vector3(0, 0, 27));
        Turn(1);
        Assert.True(IsShown(LocalizationService.Localize(message)));
        Say(UiConstants.Messages.WET_ARMS);
        // For six seconds the advice on wet arms is held back, as he stays in the fight he was
        // just told about.
        for (var i = 0; i < 12; i++)
        {
            Turn(0.5f);
            Assert.False(IsShown(wet));
        }

        // Leaving the ring ends the fight; said again, the same message now appears within a
        // second.
        RoundWalk.Stand(game.Get<ConstructionsModel>().Get("cocoon").Pos + new Vector3(0, 0, 25));
        Turn(1);
        Say(UiConstants.Messages.WET_ARMS);
        Turn(1);
        Assert.True(IsShown(wet)); // that fight is over
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")));

    /// <summary>His arms go on catching while he reads it.</summary>
    [Fact]
    public void What_he_would_lose_is_what_he_carries_now() => WholeGame.Play([static game =>
    {
        var hero = game.Get<HeroesModel>().LocationPlayer;
        game.App.FlowContext.Execute(new PutCargoToHeroCommand(hero.Guid, "puffer", default, null));
        // Its arguments are worked out now, with a single puffer on board.
        World.Default.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.LOAD_WORTH, UINotificationsMessageState.SayLoad(hero, game.Get<CurrenciesModel>())));
        Turn(1);
        Assert.True(IsAtStake(hero));
        game.App.FlowContext.Execute(new PutCargoToHeroCommand(hero.Guid, "puffer", default, null));
        Turn(0.1f);
        // IsAtStake works the sum out anew, with two puffers, so the message on the screen has to
        // have followed the cargo within a tenth of a second.
        Assert.True(IsAtStake(hero));
    }], content: "", beginning: new Beginning().With("upgrades", 3));

    [Fact]
    public void Who_faints_soon_hears_that_before_anything_else() => WholeGame.Play([static game =>
    {
        Say(Full, Ring);
        Turn(0.5f);
        // Comes while the first message is up and the second waits, and must pass both within a
        // second.
        Say(UiConstants.Messages.HEALTH_LOW);
        Turn(1);
        Assert.True(IsShown(LocalizationService.Localize(UiConstants.Messages.HEALTH_LOW)));
    }]);

    /// <summary>Wherever the thumb presses it.</summary>
    [Theory]
    [InlineData(0.7f), InlineData(0.78f), InlineData(0.84f)]
    public void No_words_lie_on_the_pressed_stick(float height) => WholeGame.Play([game =>
    {
        Turn(2);
        // The heights are shares of the screen, and the finger stays down until the end, as the
        // stick only has a place while it is pressed.
        Input.PointerDown(0, ScreenLayers.Size * new Vector2(0.5f, height));
        Turn(0.2f);
        Say(UiConstants.Messages.HEALTH_LOW);
        Turn(1);
        var (words, stick) = (UINotificationMessageView.Read!.Value, MainMenuJoystickView.Pressed!.Value);
        // Both are given by centre and half size. They are clear of each other if the centres lie
        // at least as far apart as the two half heights together: halves of 30 and 50 need 80.
        Assert.True(Math.Abs(words.At.Y - stick.At.Y) >= words.Half.Y + stick.Half.Y, $"{words} lie on {stick}");
        Input.PointerUp(0, default);
    }]);

    /// <summary>What has been sold can't be lost.</summary>
    [Fact]
    public void After_a_sale_nobody_is_told_to_run() => WholeGame.Play([static game =>
    {
        Say(UiConstants.Messages.HEALTH_LOW);
        Turn(0.5f);
        Assert.True(IsShown(LocalizationService.Localize(UiConstants.Messages.HEALTH_LOW)));
        // The first argument says here that he himself has sold; for the crab's sale it is false.
        // The sums may be empty, as the sale alone takes the warning away.
        World.Default.PublishNextFrame(new HeroCargoSoldEventData(true, "", "upgrades", true, new()));
        Turn(0.5f);
        Assert.False(IsShown(LocalizationService.Localize(UiConstants.Messages.HEALTH_LOW)));
    }]);

    /// <summary>The burrow costs Caviar, the nest Coins.</summary>
    [Theory]
    [InlineData("Quest_3", "scamp", false)]
    [InlineData("Quest_5", "puffer", true)]
    public void Of_a_new_ring_hears_only_whom_the_line_leads_elsewhere(string goal, string prey, bool isTold) => WholeGame.Play([game =>
    {
        Turn(2);
        World.Default.Execute(new QuestReworkTrackCommand(goal, Track: true));
        World.Default.System<CalmSystem>().Answer(); // he has tapped
        // Raises the nest from 3 to 4, which opens the ring that Hear looks for.
        game.App.FlowContext.Execute(new UpgradeConstructionFreeCommand("upgrades", 1));
        // Hear comes first and lets six seconds pass, so the prey is read after that. With Quest_3
        // the line leads to scamps and the ring isn't told; with Quest_5 it leads to puffers and
        // it is.
        Assert.Equal((isTold, prey), (Hear().OfRing, game.Get<GuidanceModel>().Prey));
    }], content: "", beginning: new Beginning().With("upgrades", 3).With("spring", 1).After("Quest_0_1").After("Quest_1").After("Quest_2").Doing("Quest_3").Doing("Quest_5"));

    [Fact]
    public void Who_builds_the_market_reads_on_its_card_how_much_more_a_catch_then_pays() => WholeGame.Play([static game =>
    {
        Turn(2);
        RoundWalk.Stand(World.Default.FindBeside(game.Get<ConstructionsModel>().Get("black_market")));
        // The spaces are replaced by no-break ones because the text on the card has them, and
        // plain ones wouldn't match.
        TestInterface.Await("All animals pay +18%".Replace(' ', '\u00A0')); // in one line
    }], content: "", beginning: new Beginning().With("upgrades", 2));

    [Fact]
    public void Who_bites_is_read_before_what_to_do() => WholeGame.Play([static game =>
    {
        // The same two numbers go into the text and into the event below, or the message wouldn't
        // be found.
        var (who, what) = (string.Format(LocalizationService.Localize(UiConstants.Messages.UNITS_ATTACK), 14, 100), LocalizationService.Localize(UiConstants.Messages.HEALTH_LOW));
        World.Default.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.UNITS_ATTACK, 14, 100));
        Turn(1);
        Say(UiConstants.Messages.HEALTH_LOW);
        Turn(1);
        // Low health usually passes the others, but not who bites: that stays for its two seconds
        // and gives way in the third.
        Assert.Equal((true, false), (IsShown(who), IsShown(what)));
        Turn(1);
        Assert.Equal((false, true), (IsShown(who), IsShown(what)));
    }]);

    [Fact]
    public void News_waits_behind_a_page() => WholeGame.Play([static game =>
    {
        var ring = LocalizationService.Localize(Ring);
        game.Get<World>().InitiateFlow(new OpenStatsFlow()).Forget();
        Turn(1);
        Say(Ring);
        Turn(4);
        Assert.False(IsShown(ring));
        game.App.FlowContext.RootNavigator.Pop();
        Turn(0.2f);
        Assert.False(IsShown(ring)); // it is still closing
        Turn(1);
        // The page needs more than 0.2 seconds to close, and by 1.2 seconds the news must be
        // there.
        Assert.True(IsShown(ring));
    }]);

    [Fact]
    public void Players_hear_of_new_rings_and_how_to_catch_what_runs_away() => WholeGame.Play(
        [
            static game =>
            {
                // In a new game neither message has a reason to come.
                Assert.Equal((false, false), Hear());
                Change(game, static game => game.Get<ConstructionsModel>().Get("upgrades").Data.Lvl.Value = 4);
                // Up to 25 rounds of six seconds give this ring 150 seconds to get its turn.
                Assert.Contains(Enumerable.Range(0, 25), static _ => Hear().OfRing); // another one has opened, too, and is named first
                // Having caught puffers he knows one kind of animal, so that the scamps, which run
                // otherwise, are something new to him.
                Change(game, static game => game.Get<UnitsModel>().Get("puffer").Data.CaughtOnce.Value = true);
                Change(game, StandAmongScamps);
            },
            static game =>
            {
                Assert.Equal((false, true), Hear()); // a ring that was open before isn't new, but these run otherwise than those that he has caught
                // Once he has caught a scamp he needs no hint for the chase, and the next step
                // must stay silent.
                Change(game, static game => game.Get<UnitsModel>().Get("scamp").Data.CaughtOnce.Value = true);
                Change(game, StandAmongScamps);
            },
            static _ => Assert.Equal((false, false), Hear()),
        ],
        content: "");

    /// <summary>Also before he is among them.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(20)]
    public void Who_is_too_small_for_an_animal_hears_that_before_anything_else(float outside) => WholeGame.Play([game =>
    {
        RoundWalk.KnowAllUnits();
        Turn(2);
        while (game.App.FlowContext.RootNavigator.Count > 1) game.App.FlowContext.RootNavigator.Pop();
        // Both are given before he arrives, so the words about his size have to pass them.
        Say(Full, Ring);
        // With 0 he stands in the middle of the ring, with 20 beside it, and must be told in both
        // cases.
        RoundWalk.Stand(game.Get<UnitZonesModel>().Get("crumblers").Pos - new Vector3(outside, 0, 0));
        Turn(1);
        Assert.True(IsShown("Too big for you: grow to 55%"));
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")));

    /// <summary>But only where it is dangerous to stand.</summary>
    [Theory]
    [InlineData("Underroot", "moths", "cocoon", "Keep circling on red ground: if knocked out, you lose your load!", true)]
    [InlineData("Frostcap", "woollies", "winter_base", "Woolly: each hit is harder, so keep circling!", false)]
    public void Who_bites_is_announced_before_the_first_bite(string land, string ring, string home, string warning, bool isDangerous) => WholeGame.Play([game =>
    {
        RoundWalk.KnowAllUnits();
        Turn(2);
        while (game.App.FlowContext.RootNavigator.Count > 1) game.App.FlowContext.RootNavigator.Pop();
        var hero = game.Get<HeroesModel>().LocationPlayer;
        // Begins with full health, so that the comparison below shows a single bite.
        hero.CurrentHealth = hero.Health;
        RoundWalk.Stand(game.Get<UnitZonesModel>().Get(ring).Pos + new Vector3(0, 0, ring == "moths" ? 27 : -34));
        Turn(1);
        Assert.Equal(isDangerous, IsShown(warning));
        // No health is lost yet, so the warning has come before the first bite; without danger
        // there is none and no warning either.
        Assert.Equal(hero.Health, hero.CurrentHealth);
        RoundWalk.Stand(game.Get<ConstructionsModel>().Get(home).Pos + new Vector3(0, 0, 25));
        Turn(0.1f);
        Assert.False(IsShown(warning)); // he has left them
    }], content: "", beginning: new Beginning(KeptGame.Read(land)));

    /// <summary>Before the first fight also who has nothing yet.</summary>
    [Theory]
    [InlineData("Steps", "slingers", 0)]
    [InlineData("Steps", "slingers", 100)]
    [InlineData("Lagoon", "croakers", 100)]
    public void Who_comes_to_red_ground_hears_that_his_load_is_at_stake(string land, string ring, int load) => WholeGame.Play([game =>
    {
        RoundWalk.KnowAllUnits();
        Turn(2);
        while (game.App.FlowContext.RootNavigator.Count > 1) game.App.FlowContext.RootNavigator.Pop();
        // The offsets put him at a chosen side of each ring, as its centre isn't where he arrives.
        RoundWalk.Stand(game.Get<UnitZonesModel>().Get(ring).Pos + new Vector3(0, 0, ring == "slingers" ? -36 : 30));
        var player = game.Get<HeroesModel>().LocationPlayer;
        // With a load of 0 nothing is put in, and he must be told all the same.
        for (var i = 0; i < load; i++) World.Default.Execute(new PutCargoToHeroCommand(player.Guid, "hopper", default, null));
        // Looks five times a second for up to eight seconds and stops as soon as it is told.
        for (var i = 0; i < 40 && !IsTold(); i++) Turn(0.2f);
        Assert.True(IsTold());

        bool IsTold() => IsAtStake(player);
    }], content: "", beginning: new Beginning(KeptGame.Read(land)).Owning(2000, "Pearl"));

    /// <summary>He has heard it among the Slingers, takes the boat, and fills up among the Croakers.</summary>
    [Fact]
    public void In_the_Lagoon_he_hears_anew_that_what_he_has_caught_there_is_at_stake() => WholeGame.Play([static game =>
    {
        RoundWalk.KnowAllUnits();
        Turn(2);
        while (game.App.FlowContext.RootNavigator.Count > 1) game.App.FlowContext.RootNavigator.Pop();
        Assert.True(Hears("slingers", -36));
        World.Default.Execute(new RequestLocationChangeCommand("Lagoon"));
        // Time for the change of location before he is put into a ring over there.
        Turn(5);
        Assert.True(Hears("croakers", 30));

        // Puts him beside a ring, loads a hundred hoppers and watches for up to eight seconds. The
        // player is asked for anew at each use, as the location changes between the two calls.
        bool Hears(string ring, float distance)
        {
            RoundWalk.Stand(game.Get<UnitZonesModel>().Get(ring).Pos + new Vector3(0, 0, distance));
            Turn(0.2f);
            for (var i = 0; i < 100; i++) World.Default.Execute(new PutCargoToHeroCommand(game.Get<HeroesModel>().LocationPlayer.Guid, "hopper", default, null));
            for (var i = 0; i < 40; i++)
            {
                Turn(0.2f);
                if (IsAtStake(game.Get<HeroesModel>().LocationPlayer)) return true;
            }

            return false;
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).Owning(2000, "Pearl"));

    [Theory]
    [InlineData("EN")]
    [InlineData("DE")]
    public void Whoever_taps_a_counter_reads_what_it_is_for(string language) => WholeGame.Play([game =>
    {
        // Set before any text is looked up, as both the screen and the expected words go by it.
        LocalizationService.SelectedLang = language;
        Turn(1);
        var counted = game.Get<CurrenciesModel>().AllValues.Where(static one => one.Category is CurrencyCategory.Primary or CurrencyCategory.Secondary or CurrencyCategory.TreasureKey);
        // Lists the currencies that lack an explanation in this language, so that a failure names
        // their keys. HardCurrency is left out.
        Assert.Empty(counted.Where(static one => one.Key != CurrencyKeys.HardCurrency && !LocalizationService.HasKey(CurrencyState.About + one.Key, LocalizationService.SelectedLang)).Select(static one => one.Key));
        // A sum that is easy to find on the screen, as the counter is tapped by its text.
        Change(game, static game => game.Get<CurrenciesModel>().Get(CurrencyKeys.Money).Data.Amount.Value = 777);
        Turn(1);
        TestInterface.Tap("777");
        TestInterface.Turn(60);
        Assert.NotNull(ScreenLayers.Find(LocalizationService.Localize("CURRENCY_ABOUT_Money")));
    }], content: "", beginning: new Beginning().With("upgrades", 4).After("Quest_0_1").After("Quest_1").After("Quest_2"));

    static void StandAmongScamps(WholeGame game) => game.Get<HeroesModel>().LocationPlayer.Data.Position.Value = new Vector3(-82, 0, 44);

    /// <summary>
    /// Writes inside a transaction and saves only after that has closed, so that the change is
    /// complete in the saved game.
    /// </summary>
    static void Change(WholeGame game, Action<WholeGame> change)
    {
        using (game.App.UserDataService.Root.BeginTransactionScope()) change(game);
        game.App.UserDataService.SaveUserData();
    }

    /// <summary>
    /// Lets six seconds pass and tells which of the two messages was seen at any moment. Messages
    /// take turns, so one look at the end could miss one; each is kept once it has been seen.
    /// </summary>
    static (bool OfRing, bool OfChase) Hear()
    {
        var (ofRing, ofChase) = (false, false);
        for (var i = 0; i < 60; i++)
        {
            Turn(0.1f);
            ofRing |= IsShown(LocalizationService.Localize("ZONE_OPENED_thicket"));
            ofChase |= IsShown(LocalizationService.Localize(UiConstants.Messages.UNITS_RUN_AWAY));
        }

        return (ofRing, ofChase);
    }

    /// <summary>
    /// Gives the messages in the order of the keys, without arguments, for the next frame. Nothing
    /// of them can be seen before a Turn.
    /// </summary>
    static void Say(params string[] keys)
    {
        foreach (var key in keys) World.Default.PublishNextFrame(new UINotificationMessageEventData(key));
    }

    /// <summary>
    /// Runs 60 frames for each second; a part of a frame counts as a whole one, so 0.5 gives 30 and
    /// anything above zero at least one.
    /// </summary>
    static void Turn(float seconds)
    {
        for (var i = 0; i < seconds * 60; i++) Frame.Turn(1 / 60d);
    }

    /// <summary>With the sum, if he carries one.</summary>
    static bool IsAtStake(HeroModel hero) => IsShown(LocalizationService.Localize(UiConstants.Messages.LOAD_AT_STAKE))
        || IsShown(string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize(UiConstants.Messages.LOAD_WORTH), UINotificationsMessageState.SayLoad(hero, World.Default.Get<CurrenciesModel>())));

    /// <summary>
    /// Goes by the words on the screen, so a key must be localized and its arguments filled in
    /// before.
    /// </summary>
    static bool IsShown(string text) => ScreenLayers.Find(text) is not null;
}
