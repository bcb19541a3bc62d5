/*
 * Plays scenes against the game's head-up display and checks what the player then sees, what a tap
 * or key does, and which data changes. Nearly every test hands its steps to WholeGame.Play, often
 * with a Beginning that prepares the saved state; only the test of the bare joystick runs without
 * a game. A step changes data or input, turns frames, and then reads ScreenLayers, the state
 * behind MainMenuWidget, or the models. The order matters, because input and published events take
 * effect only as frames are turned. World.Default, Input, ScreenLayers and
 * MainMenuWidget.GlobalKey are static, so a key or finger stays down across steps until it is
 * released.
 */
using System.Globalization;
using System.Numerics;
using System.Text.RegularExpressions;
using Element = Grellix.Engine.Templates.Element;
using ElementLayer = Grellix.Engine.Templates.ElementLayer;

namespace Grellix.Game.Tests;

/// <summary>The winter base of the hamlet stands at (24, 52) and has five levels, the first for 30.</summary>
[Trait("Pace", "long"), Trait("Minutes", "8")]
public class HudTests
{
    /// <summary>
    /// Goals for Walk, which stops within 1 unit of them. Measured from the base at (24, 52), the
    /// first lies about 15.2 units away (14 and 6 along the axes) and the second about 19.7 (18 and
    /// 8), yet the sign is expected open at both.
    /// </summary>
    static readonly Vector3 atWinterBase = new(10, 0, 46), nearWinterBase = new(6, 0, 44), atHome = new(-3, 0, 18), afar = new(-30, 0, -30);

    /// <summary>
    /// The words in the first argument switch the flags on. The tutorial's own stage is 3 in all
    /// cases, so the other expected stages show what overrides it: int.MaxValue without an active
    /// tutorial, 0 during the intro, int.MinValue in the minigame. Levelling up leaves the stage
    /// alone and only takes alpha to 0.
    /// </summary>
    [Theory]
    [InlineData("", int.MaxValue, false, 1)]
    [InlineData("tutorial", 3, false, 1)]
    [InlineData("tutorial intro", 0, false, 1)]
    [InlineData("tutorial minigame", int.MinValue, true, 1)]
    [InlineData("levelUp", int.MaxValue, false, 0)]
    public void The_state_of_the_game_decides_what_is_shown(string now, int stage, bool isMinigame, float alpha) => WholeGame.Play([game =>
    {
        using (game.App.UserDataService.Root.BeginTransactionScope())
        {
            // Stage 3 is written even where the tutorial is inactive, so the cases without it also
            // prove that a leftover stage is ignored.
            var tutorial = game.Data.TutorialsData.Lookup.GetOrCreate("new_tutorial", out _);
            (tutorial.IsActive.Value, tutorial.UIStage.Value) = (now.Contains("tutorial"), 3);
            game.Data.IsPlayingGalaxySkirmora = now.Contains("minigame");
        }

        game.Data.IsIntroCinematicActive.Value = now.Contains("intro");
        game.Get<LocationsModel>().Current.IsLevelingUp = now.Contains("levelUp");
        // No frame is turned between the writes above and this read, so the state has to follow
        // the data at once.
        var hud = MainMenuWidget.GlobalKey.Current!.Context.Find<IMainMenuContainerState>()!;
        Assert.Equal((stage, isMinigame, alpha), (hud.VisibilityState, hud.MinigameActive, hud.Alpha));
    }]);

    /// <summary>
    /// A mark is a callback that says whether something waits. The test first tries the marks one
    /// by one, then follows one of them through being seen, going out and coming back.
    /// </summary>
    [Fact]
    public void What_waits_to_be_taken_marks_the_button_that_hides_it_and_opens_nothing() => WholeGame.Play([static _ =>
    {
        var hud = MainMenuWidget.GlobalKey.Current!.Context.Find<IMainMenuContainerState>()!;
        Assert.Equal((true, false), (hud.HasFold, hud.IsUnfolded));
        // With every mark answering false the fold must be unmarked; only from there does a true
        // below prove anything.
        foreach (var mark in Enum.GetValues<HudMark>()) hud.Marks.Register(mark, static () => false);
        Assert.False(hud.IsFoldMarked);
        foreach (var mark in Enum.GetValues<HudMark>())
        {
            hud.Marks.Register(mark, static () => true);
            Assert.True(hud.IsFoldMarked);
            // Put back to false before the next round, or the next mark would pass on the strength
            // of this one.
            hud.Marks.Register(mark, static () => false);
        }

        hud.Marks.Register(HudMark.Letters, static () => true);
        // 600 frames with a letter waiting: the mark alone must not unfold the menu.
        TestInterface.Turn(60 * 10);
        Assert.Equal((false, true), (hud.IsUnfolded, hud.IsFoldMarked));
        // Fold(false) opens the menu and Fold(true) closes it. While it is open the fold carries
        // no mark, since the marked button itself is in view.
        hud.Fold(false);
        TestInterface.Turn(2);
        Assert.Equal((true, false), (hud.IsUnfolded, hud.IsFoldMarked));
        hud.Fold(true);
        TestInterface.Turn(2);
        Assert.Equal((false, false), (hud.IsUnfolded, hud.IsFoldMarked)); // he has seen it
        // The mark has to be false for some frames in between. Had it stayed true, it would still
        // be the letter that he has seen, and the fold would remain unmarked.
        hud.Marks.Register(HudMark.Letters, static () => false);
        TestInterface.Turn(2);
        hud.Marks.Register(HudMark.Letters, static () => true);
        TestInterface.Turn(2);
        Assert.True(hud.IsFoldMarked); // another one
        // The gift waits before the menu is opened, so opening and closing shows it to him just
        // like the letter earlier. The fold is still marked afterwards: being seen puts out the
        // mark of Letters but not that of Gift.
        hud.Marks.Register(HudMark.Gift, static () => true);
        hud.Fold(false);
        TestInterface.Turn(2);
        hud.Fold(true);
        TestInterface.Turn(2);
        Assert.True(hud.IsFoldMarked); // now it is the gift that has the mark
    }], content: "", beginning: new Beginning().With("bot_shop", 1).With(static data => data.Properties.SetInt(GameProperties.Ints.CargoSold.Name, 1)));

    /// <summary>Sky and Housewarming are both new to him. The feast has its button in the Lagoon as well, from where nobody flies.</summary>
    [Fact]
    public void Each_event_that_runs_has_its_button_from_the_first_moment_on() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(120);
        if (ScreenLayers.Find("Collect") is not null) TestInterface.Tap("Collect"); // what his quest has brought
        foreach (var (place, buttons) in new[] { ("Main", 2), ("Lagoon", 1), ("Main", 2) })
        {
            World.Default.Execute(new RequestLocationChangeCommand(place));
            // Travelling takes an unknown number of frames, so the loop polls for at most 1200 of
            // them. If he doesn't arrive, the place in the tuple below differs and the failure
            // names the place instead of a wrong count.
            for (var i = 0; i < 1200 && game.Data.CurrentLocation.Value != place; i++) TestInterface.Turn(1);
            TestInterface.Turn(60 * 3);
            Assert.Equal((place, buttons), (game.Data.CurrentLocation.Value, CountButtons()));
        }

        foreach (var one in new[] { "Event_Housewarming", "Event_Sky_1" })
        {
            Assert.True(game.Get<TimedEventsModel>().Get(one).IsActive);
            // Ends the introduction of both events, so that the count of 2 below holds for buttons
            // after their introduction as well as before it.
            World.Default.Execute(new EventFinishShowIntroCommand(game.Get<TimedEventsModel>().Get(one)));
        }

        TestInterface.Turn(60);
        // The menu is still folded, so the two buttons counted next stand outside it and weren't
        // revealed by opening it.
        Assert.False(MainMenuWidget.GlobalKey.Current!.Context.Find<IMainMenuContainerState>()!.IsUnfolded);
        Assert.Equal(2, CountButtons());

        // ScreenLayers.Find yields a single place, which can't tell one button from two, so the
        // element trees are walked instead.
        static int CountButtons() => ScreenLayers.All.OfType<ElementLayer>().Sum(static layer => Count(layer.Root));

        // A hidden element counts 0 together with everything below it, and a button counts 1
        // without a look at its children. A hidden panel with two buttons thus gives 0, a shown
        // one gives 2.
        static int Count(Element element) => !element.IsShown ? 0 : element.name == "Event button" ? 1 : element.children.Sum(Count);
    }], content: "", beginning: new Beginning().Played(60).With("upgrades", 8).After("Quest_13").After("Quest_22").After("Quest_Rocket_1").With(static data =>
    {
        data.Cards.Lookup.GetOrCreate("Card_Load", out _).CurrentPartsCount.Value = 1; // it lies behind "More"
    }));

    /// <summary>Its guests come there, and another land has enough that is new.</summary>
    [Fact]
    public void The_Housewarming_begins_when_he_is_at_home() => WholeGame.Play([static game =>
    {
        // Read before the loop changes the zone, as the second round has to lead back to it.
        var home = game.Data.CurrentLocationZone.Value;
        Assert.False(game.Get<TimedEventsModel>().Get("Event_Housewarming").IsActive);
        foreach (var zone in new[] { CoreConstants.LocationZones.WORLD_3, home })
        {
            // Zone and playtime change in one transaction, and the playtime is 3600 in both
            // rounds. The zone is therefore the only difference between the round without the
            // feast and the one with it.
            using (game.App.UserDataService.Root.BeginTransactionScope()) (game.Data.CurrentLocationZone.Value, game.Data.Playtime.Seconds.Value) = (zone, 3600);
            TestInterface.Turn(60);
            // The zone is compared too, which shows that nothing has moved him during the 60
            // frames.
            Assert.Equal((zone, zone == home), (game.Data.CurrentLocationZone.Value, game.Get<TimedEventsModel>().Get("Event_Housewarming").IsActive));
        }
    }], content: "", beginning: new Beginning().With("upgrades", 8).After("Quest_13").After("Quest_22"));

    [Fact]
    public void The_button_of_a_feast_that_he_knows_is_at_the_edge_in_all_lands_and_leads_there() => WholeGame.Play([static game =>
    {
        World.Default.Execute(new StartEventCommand("Event_Lantern"));
        // The introduction is ended by command, so the button is tested as it stands for a feast
        // already presented to him.
        World.Default.Execute(new EventFinishShowIntroCommand(game.Get<TimedEventsModel>().Get("Event_Lantern")));
        TestInterface.Turn(60 * 20);
        foreach (var zone in new[] { CoreConstants.LocationZones.WORLD_3, CoreConstants.LocationZones.WINTER })
        {
            // Only the zone in the data changes here. The real journey, with its request and its
            // wait, follows for the Lagoon.
            using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.CurrentLocationZone.Value = zone;
            TestInterface.Turn(60);
            Assert.NotNull(ScreenLayers.Find("Event button"));
        }

        World.Default.Execute(new RequestLocationChangeCommand("Lagoon"));
        for (var i = 0; i < 1200 && game.Data.CurrentLocation.Value != "Lagoon"; i++) TestInterface.Turn(1);
        TestInterface.Turn(60 * 3);
        Assert.NotNull(ScreenLayers.Find("Event button"));
        // The flow is started without waiting for it, because it goes on only while this test
        // turns frames. Await then turns to the moment when its button is there.
        World.Default.InitiateFlowOfTap(new OpenEventMenuFlow("Event_Lantern")).Forget();
        TestInterface.Await("Show me");
        TestInterface.Tap("Show me");
        TestInterface.Turn(150);
        // Asks whether a way has been shown at some time, so the check doesn't depend on catching
        // the frame in which it is visible.
        Assert.True(World.Default.System<PlayerNavAidSystem>().HasShownWay); // to the boat
    }], content: "", beginning: new Beginning(KeptGame.Read("Lagoon")).With(static data =>
    {
        data.ContextualEventsCompletedCount.Value = 1;
        data.TimedEvents.Lookup.GetOrCreate("Event_Housewarming", out _).UpdateFinishedDates(default);
    }));

    /// <summary>He has played both before. The next one leaves him a minute, but not many: it runs already.</summary>
    [Fact]
    public void Of_feasts_that_he_knows_one_comes_at_a_time_too() => WholeGame.Play([static game =>
    {
        var hud = MainMenuWidget.GlobalKey.Current!.Context.Find<IMainMenuContainerState>()!;
        TestInterface.Turn(300);
        foreach (var one in new[] { "Event_Housewarming", "Event_Lantern" })
        {
            // Both are started by command, one right after the other, so whatever holds the second
            // button back has to be in the display and not in the start of the event.
            World.Default.Execute(new StartEventCommand(one));
            World.Default.Execute(new EventFinishShowIntroCommand(game.Get<TimedEventsModel>().Get(one)));
        }

        // Waits up to 400 rounds of 60 frames for the first button and stops in the round in which
        // it comes, so the spans below are measured from there.
        for (var i = 0; i < 400 && Count() == 0; i++) TestInterface.Turn(60);
        Assert.Equal(1, Count());
        // Together the two spans bound the pause between the buttons: the second must still be
        // missing after 3600 frames and be there after 3600 + 7200 = 10800. Changing the pause in
        // the game means changing these numbers.
        TestInterface.Turn(60 * 60);
        Assert.Equal(1, Count());
        TestInterface.Turn(60 * 120);
        Assert.Equal(2, Count());

        // Reads the number from the state of the right-hand panel, not from the drawn elements.
        int Count() => ((IMainMenuRightContainerState)hud.Panels["RightContainerState"]!.State).EventCount;
    }], content: "", beginning: new Beginning().With("upgrades", 8));

    /// <summary>He can't fly from there.</summary>
    [Fact]
    public void Of_new_planets_he_hears_only_when_he_is_back_from_Underroot() => WholeGame.Play([static game =>
    {
        // The zone in which he begins is kept before MoveTo overwrites it, as he has to return to
        // it later.
        var (news, home) = (0, game.Data.CurrentLocationZone.Value);
        // Subscribed before the event starts, so that no message is missed. Events arrive in
        // batches, and each matching one is counted, so two in one batch would give 2.
        World.Default.Events<UINotificationMessageEventData>().Subscribe(game.Lifetime, batch =>
        {
            foreach (var one in batch)
                if (one.messageKey == UiConstants.Messages.NEW_PLANETS) news++;
        });
        MoveTo(CoreConstants.LocationZones.WORLD_3);
        TestInterface.Turn(300);
        World.Default.Execute(new StartEventCommand("Event_Sky_1"));
        // 14400 frames of silence. The wait after his return below is allowed just as many, so the
        // silence here can't be explained by too short a wait.
        TestInterface.Turn(60 * 240);
        Assert.Equal(0, news);

        MoveTo(home);
        for (var i = 0; i < 240 && news == 0; i++) TestInterface.Turn(60);
        // The loop ends with the round in which news first came, so this catches a message doubled
        // within that round.
        Assert.Equal(1, news);

        void MoveTo(string? zone)
        {
            // The scope lasts until the local function returns, so the change is complete before
            // the caller turns the next frame.
            using var change = game.App.UserDataService.Root.BeginTransactionScope();
            game.Data.CurrentLocationZone.Value = zone;
        }
    }], content: "", beginning: new Beginning().With("upgrades", 8));

    /// <summary>He stands on all sides of the nest. Where the button had slid away, his tap would mean what lies behind it.</summary>
    [Fact]
    public void The_button_of_a_feast_stays_where_it_is_also_over_a_building() => WholeGame.Play([static game =>
    {
        World.Default.Execute(new EventFinishShowIntroCommand(game.Get<TimedEventsModel>().Get("Event_Sky_1")));
        TestInterface.Turn(60);
        // The button's place is taken once, before he is moved about, and serves as the measure
        // for all later stands. Without a button the test stops here with its own message.
        var (nest, home) = (game.Get<ConstructionsModel>().Get("upgrades").Pos, ScreenLayers.Find("Event button") ?? throw new InvalidOperationException("No feast runs"));
        var covered = 0;
        // 13 steps eastward times 11 northward give 143 stands around the nest, enough for some of
        // them to bring the building behind the button.
        for (var east = -36; east <= 36; east += 6)
        {
            for (var north = -56; north <= 24; north += 8)
            {
                RoundWalk.Stand(nest + new Vector3(east, 0, north));
                TestInterface.Turn(60);
                // Takes a point 4 units above the foot of the nest, so that the building's body is
                // meant rather than the ground it stands on.
                var at = Camera.Main!.ToViewport(nest + 4 * Vector3.UnitY);
                // The viewport runs from 0 to 1 with Y upward, the screen's units have Y downward,
                // hence 1 - at.Y: a Y of 0.75 lies a quarter of the height below the top. Stands
                // where the nest isn't behind the button prove nothing and are left out.
                if (!home.Contains(at.X * ScreenLayers.Size.X, (1 - at.Y) * ScreenLayers.Size.Y)) continue;
                Assert.Equal(home, ScreenLayers.Find("Event button"));
                covered++;
            }
        }

        // Without this the test would pass even if the nest had not once been behind the button,
        // for instance after a change of the camera or of the grid.
        Assert.True(covered > 0);
    }], content: "", beginning: new Beginning().Played(60).With("upgrades", 8).After("Quest_13").After("Quest_22").After("Quest_Rocket_1").With(static data => data.Cards.Lookup.GetOrCreate("Card_Load", out _).CurrentPartsCount.Value = 1));

    /// <summary>
    /// Two buildings are tried in one game, the second directly after the first, so the card must
    /// also change over while the button stays.
    /// </summary>
    [Fact]
    public void The_button_of_a_feast_stays_while_the_card_of_a_building_is_open() => WholeGame.Play([static game =>
    {
        World.Default.Execute(new EventFinishShowIntroCommand(game.Get<TimedEventsModel>().Get("Event_Sky_1")));
        var constructions = game.Get<ConstructionsModel>();
        foreach (var building in new[] { "upgrades", "Quester_Rocket_Main" })
        {
            RoundWalk.Stand(constructions.Get(building).Pos + new Vector3(-12, 0, -10));
            TestInterface.Turn(120);
            // The name of the open building is compared along with the button, for the button's
            // presence means nothing here unless the card is really open.
            Assert.Equal((building, true), (MainMenuWidget.GlobalKey.Current!.Context.OpenBuilding(), ScreenLayers.Find("Event button") is not null));
        }
    }], content: "", beginning: new Beginning().Played(60).With("upgrades", 8).After("Quest_13").After("Quest_22").After("Quest_Rocket_1").With(static data => data.Cards.Lookup.GetOrCreate("Card_Load", out _).CurrentPartsCount.Value = 1));

    /// <summary>There he aims, or waits for his arms.</summary>
    [Theory]
    [InlineData(0, -10, 60, 1)]
    [InlineData(27, 8, 150, 0)]
    [InlineData(27, 8, 240, 1)]
    public void Among_his_prey_the_buttons_come_back_only_once_he_rests(float east, float north, int frames, float seen) => WholeGame.Play([game =>
    {
        RoundWalk.Stand(new Vector3(east, 0, north));
        // He runs 30 frames one way and 30 back, twice. The steps cancel out, so he ends about
        // where he was put and the surroundings remain those of the case.
        foreach (var key in (KeyCode[])[KeyCode.A, KeyCode.D, KeyCode.A, KeyCode.D])
        {
            Input.KeyDown(key);
            TestInterface.Turn(30);
            Input.KeyUp(key);
        }

        // The frames count from the release of the last key. Away from prey 60 are enough; at (27,
        // 8) the buttons must still be gone after 150 and be back after 240.
        TestInterface.Turn(frames);
        Assert.Equal(seen, MainMenuWidget.GlobalKey.Current!.QuestsOpacity);
    }], content: "", beginning: new Beginning().With("upgrades", 4));

    /// <summary>It is only just coming back. While he runs, the same tap means the place.</summary>
    [Theory]
    [InlineData(false, 2)]
    [InlineData(true, 1)]
    public void Whoever_stops_can_tap_his_buttons_at_once(bool runs, int pages) => WholeGame.Play([game =>
    {
        // Taken while he still stands, since the tap later aims at the button's resting place
        // whatever has become of the button during the run.
        var settings = ScreenLayers.Find("SettingsButton")!.Value;
        Input.KeyDown(KeyCode.A);
        TestInterface.Turn(60 * 3);
        if (!runs) Input.KeyUp(KeyCode.A);
        // Just two frames after the key is released the finger goes down, long before the button
        // can have come back in full.
        TestInterface.Turn(2);
        var place = new Vector2(settings.MidX, settings.MidY);
        Input.PointerDown(0, place);
        TestInterface.Turn(4);
        Input.PointerUp(0, place);
        TestInterface.Turn(20);
        // One page is the main menu alone, and a second one means that the tap has opened the
        // settings.
        Assert.Equal(pages, game.App.Navigator!.Count);
    }]);

    /// <summary>
    /// Unfolding needs more than one button to hide, which the beginning provides. The step lasts
    /// only five frames, so even the briefest run has to close the menu.
    /// </summary>
    [Fact]
    public void Whoever_takes_a_short_step_closes_what_he_has_opened_at_the_edge() => WholeGame.Play([static _ =>
    {
        var hud = MainMenuWidget.GlobalKey.Current!.Context.Find<IMainMenuContainerState>()!;
        TestInterface.Turn(20);
        hud.Fold(false);
        TestInterface.Turn(20);
        Assert.True(hud.IsMenuOpen);
        Input.KeyDown(KeyCode.A);
        TestInterface.Turn(5);
        Input.KeyUp(KeyCode.A);
        // No frame is turned after the key is released, so IsMenuOpen must have fallen during the
        // five frames. IsUnfolded is asked only 60 frames later and may take that long to follow.
        Assert.False(hud.IsMenuOpen); // its shade is gone at once
        TestInterface.Turn(60);
        Assert.False(hud.IsUnfolded);
    }], content: "", beginning: new Beginning().With("bot_shop", 1).With(static data => data.Properties.SetInt(GameProperties.Ints.CargoSold.Name, 1)));

    /// <summary>Its shade and names would lie over what he finds there. On a planet there isn't even its button.</summary>
    [Theory]
    [InlineData("to a planet")]
    [InlineData("through a portal")]
    [InlineData("in a film")]
    [InlineData("to a page")]
    public void Whatever_leads_elsewhere_closes_what_he_has_opened_at_the_edge(string way) => WholeGame.Play([game =>
    {
        var hud = MainMenuWidget.GlobalKey.Current!.Context.Find<IMainMenuContainerState>()!;
        TestInterface.Turn(120);
        if (ScreenLayers.Find("Collect") is not null) TestInterface.Tap("Collect"); // what his quest has brought
        TestInterface.Turn(120);
        hud.Fold(false);
        TestInterface.Turn(20);
        // Makes sure that the menu really was open, or its being closed at the end would prove
        // nothing.
        Assert.True(hud.IsMenuOpen);
        // The flows are started and left to run, as the frames turned below carry them on. The
        // planet is the last branch and takes any word that the others don't know, so a new way
        // needs a branch of its own.
        if (way == "in a film") Show().Forget();
        else if (way == "to a page") World.Default.InitiateFlowOfTap(new OpenStatsFlow()).Forget();
        else if (way == "through a portal") World.Default.InitiateFlow(new UseTeleportFlow(game.Get<TeleportsModel>().Get("portal_door")), checkSingle: false).Forget();
        else Assert.True(new PlanetPlayer(game).Fly(0));
        TestInterface.Turn(120);
        // The first value shows that he has reached the planet in that case, and that none of the
        // other ways has led into the minigame.
        Assert.Equal((way == "to a planet", false), (game.Data.IsPlayingGalaxySkirmora, hud.IsUnfolded));

        async Task Show()
        {
            // The view lives as long as the flight and the words, and is disposed of when the
            // method ends.
            await using var view = new Showing(game.App.FlowContext);
            Assert.True(World.Default.Filter.With<ConstructionComponent>().With<PositionComponent>().Build().TryFirst(out var building));
            await view.FlyTo(building);
            await view.Say("gate_opened");
        }
    }], content: "", beginning: PlanetPlayer.Beginning().With("bot_shop", 1).With(static data => data.Properties.SetInt(GameProperties.Ints.CargoSold.Name, 1)));

    /// <summary>He stands beside a sign, whose button lies in the dark.</summary>
    [Fact]
    public void A_tap_beside_the_opened_menu_closes_it_and_means_nothing_behind_it() => WholeGame.Play([static game =>
    {
        var hud = MainMenuWidget.GlobalKey.Current!.Context.Find<IMainMenuContainerState>()!;
        RoundWalk.Stand(new Vector3(148, 0, -12));
        TestInterface.Await("Collect"); // the sign isn't read through what he has earned
        TestInterface.Tap("Collect");
        TestInterface.Turn(120);
        Assert.True(hud.IsBesideSign);
        // The place has to be remembered now: once the menu is open, Find no longer yields the
        // button, but the tap must still go exactly there.
        var button = ScreenLayers.Find("openButton")!.Value;
        hud.Fold(false);
        TestInterface.Turn(20);
        Assert.Null(ScreenLayers.Find("openButton")); // the menu's names stand there
        TestInterface.Tap(new Vector2(button.MidX, button.MidY));
        // The tap has closed the menu and done nothing else: he is still beside the sign, and no
        // page lies above the first.
        Assert.Equal((false, true, 1), (hud.IsMenuOpen, hud.IsBesideSign, game.App.Navigator!.Count));
        TestInterface.Turn(60);
        // The counterpart: with the menu closed, a tap on the same button does open a page. The
        // earlier tap was therefore held back by the menu and didn't simply miss.
        TestInterface.Tap("openButton");
        Assert.Equal((false, 2), (hud.IsUnfolded, game.App.Navigator.Count));
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).With("bot_shop", 1));

    /// <summary>He stands beside a sign.</summary>
    [Fact]
    public void Escape_closes_the_opened_menu_then_the_sign_and_then_asks_to_leave() => WholeGame.Play([static game =>
    {
        var hud = MainMenuWidget.GlobalKey.Current!.Context.Find<IMainMenuContainerState>()!;
        // The first of the stops around the building will do; the test needs only one from which
        // its sign opens.
        RoundWalk.Stand(RoundWalk.Stops(game.Get<ConstructionsModel>().Get("hero_skins")).First());
        TestInterface.Turn(180); // his arms catch there
        while (game.App.Navigator!.Count > 1) Escape(); // what greets him
        hud.Fold(false);
        TestInterface.Turn(20);
        // Three presses take away one layer each: first the menu, with the sign left open, then
        // the sign, with still one page, and only then comes the page that asks, which makes two.
        Escape();
        Assert.Equal((false, true, 1), (hud.IsUnfolded, hud.IsBesideSign, game.App.Navigator.Count));
        Escape();
        Assert.Equal((false, 1), (hud.IsBesideSign, game.App.Navigator.Count));
        Escape();
        Assert.Equal(2, game.App.Navigator.Count);
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).KnowingSteps().With("level_boss", 1));

    /// <summary>
    /// Follows one button from its arrival to its place behind the fold: Shop alone, then Shop
    /// beside More, then More alone, and Shop again once the menu is opened.
    /// </summary>
    [Fact]
    public void One_sees_which_buttons_go_behind_a_new_one() => WholeGame.Play([static game =>
    {
        var hud = MainMenuWidget.GlobalKey.Current!.Context.Find<IMainMenuContainerState>()!;
        NewButtons.Come(game.App.FlowContext, HudButton.Shop);
        TestInterface.Turn(60);
        AssertSeen("Shop", "More");
        game.App.FlowContext.InitiateFlow(new NewButtonFlow());
        TestInterface.Turn(60);
        // 60 frames into the flow both buttons are visible, and 60 later only More is. Checked at
        // the end alone, the passage that shows him where Shop goes could vanish unnoticed.
        AssertSeen("Shop", null);
        AssertSeen("More", null);
        TestInterface.Turn(60);
        AssertSeen("More", "Shop");
        hud.Fold(false);
        TestInterface.Turn(2);
        AssertSeen("Shop", null);

        // Null for the second argument leaves it at the first check, for moments when nothing has
        // to be hidden.
        static void AssertSeen(string seen, string? hidden)
        {
            Assert.NotNull(ScreenLayers.Find(seen));
            if (hidden is not null) Assert.Null(ScreenLayers.Find(hidden));
        }
    }], content: "", beginning: new Beginning().With("bot_shop", 1).With(static data =>
    {
        data.Properties.SetInt(GameProperties.Ints.CargoSold.Name, 1);
        // Written for every button before the game begins, so that the test itself decides by Come
        // which one is new.
        foreach (var button in Enum.GetValues<HudButton>()) data.Properties.SetBool(NewButtons.MarkOf(button).Name, false);
    }));

    [Fact]
    public void Whoever_comes_back_finds_what_he_knows_behind_one_button() => WholeGame.Play([static _ =>
    {
        // The test turns no frame of its own before looking, so the fold must be there from the
        // start and not only after a passage like that of a new button.
        Assert.NotNull(ScreenLayers.Find("More"));
        Assert.Null(ScreenLayers.Find("Shop"));
    }], content: "", beginning: new Beginning().With("bot_shop", 1).With(static data =>
    {
        data.Properties.SetInt(GameProperties.Ints.CargoSold.Name, 1);
        data.Properties.SetBool(NewButtons.MarkOf(HudButton.More).Name, false); // as in a game of earlier days
    }));

    [Fact]
    public void What_the_news_speaks_of_shines_where_one_sees_it() => WholeGame.Play([static _ =>
    {
        var hud = MainMenuWidget.GlobalKey.Current!.Context.Find<IMainMenuContainerState>()!;
        HudNews.Tell(nameof(HudButton.Shop));
        TestInterface.Turn(60);
        // The news names Shop, but Shop is behind the fold, so the button that hides it has to
        // shine in its stead.
        AssertShines("More");
        TestInterface.Turn(60 * 10);
        // The shining ends by itself, though he hasn't looked yet. The news is not used up by
        // that, as it shines again at Shop when the menu opens.
        Assert.Null(HudNews.Place);
        hud.Fold(false); // whenever he looks
        TestInterface.Turn(60);
        AssertShines("Shop");
        TestInterface.Turn(60 * 5);
        Assert.Null(HudNews.Place);

        static void AssertShines(string button)
        {
            var place = ScreenLayers.Find(button)!.Value;
            Assert.True(place.Contains(HudNews.Place!.Value.X, HudNews.Place.Value.Y), $"{HudNews.Place} isn't at {button}: {place}");
            // The sets keep only differing values, so their sizes tell in how many places the
            // button's edges have been during 30 frames. More than 10 lefts mean movement
            // sideways, a single top means none up or down.
            var (lefts, tops) = (new HashSet<float>(), new HashSet<float>());
            for (var i = 0; i < 30; i++)
            {
                // The check itself lets 30 frames pass, which count towards the time that the news
                // shines.
                TestInterface.Turn(1);
                (lefts, tops) = ([.. lefts, ScreenLayers.Find(button)!.Value.Left], [.. tops, ScreenLayers.Find(button)!.Value.Top]);
            }

            Assert.True(lefts.Count > 10); // it hops,
            Assert.Single(tops); // but never over the button above
        }
    }], content: "", beginning: new Beginning().With("bot_shop", 1).With(static data => data.Properties.SetInt(GameProperties.Ints.CargoSold.Name, 1)));

    [Fact]
    public void Whoever_has_Gems_for_something_that_lasts_is_told_so_and_finds_it_behind_their_counter() => WholeGame.Play([static game =>
    {
        var told = LocalizationService.Localize("NEW_BUTTON_Gems");
        // Looks once per 60 frames, up to 300 times, and ends early when the line appears. The
        // assertion after it is what fails if it never comes.
        for (var second = 0; second < 300 && ScreenLayers.Find(told) is null; second++) TestInterface.Turn(60);
        Assert.NotNull(ScreenLayers.Find(told));
        TestInterface.Tap("positionRoot");
        TestInterface.Turn(60);
        // The name of the uppermost page is compared, since the number of pages alone wouldn't
        // tell which one the tap has opened.
        Assert.Equal("gems_menu", game.App.Navigator!.Top.Name);
        TestInterface.Tap("×");
        TestInterface.Turn(60);
        Assert.Equal(1, game.App.Navigator.Count);
    }], content: "", beginning: new Beginning().With("upgrades", 4).Owning(350, "HardCurrency").Owning(30, "Caviar").With(static data => data.Properties.SetBool(NewButtons.MarkOf(HudButton.Gems).Name, false)));

    /// <summary>Its card says the rest. On his way there the line does.</summary>
    [Theory]
    [InlineData(-48, true)]
    [InlineData(8, false)]
    public void Beside_the_card_of_a_building_the_line_only_names_the_goal(float north, bool isLed) => WholeGame.Play([game =>
    {
        // Rewards waiting to be claimed would come before the goal, so they are finished first.
        // The limit of 10 keeps the loop from running for ever if the guidance goes on offering
        // them.
        for (var i = 0; i < 10 && game.Get<GuidanceModel>().Next is { IsClaim: true } reward; i++) game.App.FlowContext.Execute(new FinishQuestCommand(reward.Part));
        game.App.FlowContext.Execute(new QuestReworkTrackCommand("Quest_2", Track: true)); // the spring comes with the nest's next level
        RoundWalk.Stand(new Vector3(-22, 0, north));
        TestInterface.Turn(120);
        // The goal is named in both cases. Far off, at -48, the line adds the price and no card is
        // open; at 8 the card with its costButton is open and the line leaves the price to it.
        Assert.Equal((true, isLed, !isLed), (ScreenLayers.Find("Castle to level 3: carry more") is not null, ScreenLayers.Find("Pay 14 Coins there!") is not null, ScreenLayers.Find("costButton") is not null));
    }], content: "", beginning: new Beginning().With("upgrades", 2).Owning(30, "Money"));

    /// <summary>
    /// The first step only fills the hold and saves. With the hold already full he catches nothing
    /// on his way, so the sums below stay exact.
    /// </summary>
    [Fact]
    public void A_level_is_bought_at_the_sign_of_its_building() => WholeGame.Play([static game => FillHold(game, "HardCurrency", 1), static game =>
    {
        var (money, construction) = (game.Get<CurrenciesModel>().Get("Money"), game.Get<ConstructionsModel>().Get("winter_base"));
        Give(game, "Money", 50);
        Walk(game, nearWinterBase);
        Assert.NotNull(ScreenLayers.Find("30"));
        Walk(game, atWinterBase);
        Tap("30");
        // From 50 coins 30 are paid, which leaves 20 and level 1. The next level costs 60, more
        // than he has, so the second tap must change neither number.
        Assert.Equal((1, 20), (construction.Lvl, money.Amount));
        Tap("60");
        Assert.Equal((1, 20), (construction.Lvl, money.Amount)); // too dear
        game.App.FlowContext.RootNavigator.PopToFirst(); // it says who brings the rest
        Turn(60);

        // Give sets the amount and doesn't add to it, so the 20 left over vanish and he has
        // exactly 1000.
        Give(game, "Money", 1000);
        // Each Tap waits long enough for the sign to show the next price before that is looked
        // for. 60 + 90 + 120 + 150 = 420 leaves 580, and four levels on top of the first make 5.
        foreach (var price in new[] { "60", "90", "120", "150" }) Tap(price);
        Assert.Equal((5, 1000 - 420), (construction.Lvl, money.Amount));
        Assert.NotNull(ScreenLayers.Find("Top level"));
        Assert.Null(ScreenLayers.Find("costButton"));

        // Going away and coming back tells the two cases apart: the sign stays when the last level
        // is bought under his eyes, but doesn't open anew for a finished building.
        Walk(game, afar);
        Assert.Null(ScreenLayers.Find("Top level"));
        Walk(game, atWinterBase);
        Assert.Null(ScreenLayers.Find("Top level")); // there is nothing to do
    }]);

    [Fact]
    public void A_sign_opens_at_a_stop_and_not_in_passing() => WholeGame.Play([static game =>
    {
        Give(game, "Money", 50);
        // The condition serves as a check before each step: it returns false, so it doesn't end
        // the walk, and fails the test if the sign opens on the way. The stop that follows inside
        // Walk then opens it.
        Walk(game, atWinterBase, static () =>
        {
            Assert.Null(ScreenLayers.Find("30"));
            return false;
        });
        Assert.NotNull(ScreenLayers.Find("30"));
    }]);

    [Theory]
    [InlineData("", 120, true)]
    [InlineData("", 30, true)]
    [InlineData("", 0, false)] // his thumb only lies there, for longer than a tap
    [InlineData("page", 120, false)]
    public void Who_draws_his_finger_over_a_sign_steers_and_buys_nothing(string above, float way, bool steers) => WholeGame.Play([game =>
    {
        Give(game, "Money", 50);
        Walk(game, atWinterBase);
        if (above == "page")
        {
            // Any page would do to cover the place. This one has a button "Yes", from which the
            // finger is drawn in that case.
            game.App.FlowContext.InitiateFlow(new AppQuitFlow()).Forget();
            Turn(30);
        }

        var sign = ScreenLayers.Find(above == "page" ? "Yes" : "30")!.Value;
        var (place, start) = (Position(game), new Vector2(sign.MidX, sign.MidY));
        Input.PointerDown(0, start);
        Turn(2);
        Input.PointerMoved(0, start - new Vector2(way, 0));
        Turn(30);
        // He must have gone left by more than a sixtieth of the finger's way: 2 units for 120,
        // half a unit for 30. With a way of 0 any step to the left would count as steering, and
        // none is allowed.
        Assert.Equal(steers, Position(game).X < place.X - way / 60);
        // The finger has been down for 32 frames, while Tap holds it for one. That is why even the
        // case without movement isn't taken for a purchase.
        Input.PointerUp(0, start - new Vector2(way, 0));
        Turn(10);
        Assert.Equal((0, 50), (game.Get<ConstructionsModel>().Get("winter_base").Lvl, game.Get<CurrenciesModel>().Get("Money").Amount));
    }]);

    [Fact]
    public void Escape_closes_an_open_sign_before_it_asks_to_leave() => WholeGame.Play([static game =>
    {
        Give(game, "Money", 50);
        Walk(game, atWinterBase);
        Assert.NotNull(ScreenLayers.Find("30"));
        Escape();
        Assert.Equal((null, 1), (ScreenLayers.Find("30"), game.App.Navigator!.Count));
        // He still stands at the sign, so it must not open again by itself after he has closed it.
        Turn(120);
        Assert.Null(ScreenLayers.Find("30"));

        Escape();
        Assert.Equal(2, game.App.Navigator.Count);
    }]);

    /// <summary>
    /// The fractions are above a half on purpose: rounding would give 53 and 8, but only 52 and 7
    /// are accepted.
    /// </summary>
    [Fact]
    public void Counters_show_whole_coins() => WholeGame.Play([static game => FillHold(game, "Money", 7.9), static game =>
    {
        Give(game, "Money", 52.7);
        Turn(60);
        Assert.NotNull(ScreenLayers.Find("52"));
        Assert.NotNull(ScreenLayers.Find("7"));
        FillHold(game, "Money", 340);
        Turn(2);
        Assert.NotNull(ScreenLayers.Find("340")); // the line at the top reckons with it at once
    }]);

    [Theory]
    [InlineData(200, 900)] // beside the middle column
    [InlineData(3330, 1350)] // where letters and a subscription will be
    [InlineData(80, 1400)] // where videos will be
    public void The_stick_can_be_pressed_anywhere_and_follows_the_finger_when_the_interface_is_made_anew(float x, float y) => WholeGame.Play([game =>
    {
        // A size of its own is set before the finger goes down, so the points tried don't depend
        // on the size left by whatever ran before.
        ScreenLayers.Resize(1600, 900);
        Turn(2);
        var start = new Vector2(x, y);
        Input.PointerDown(0, start);
        Turn();
        Input.PointerMoved(0, start + new Vector2(60, 0));
        Turn(30);
        // Half a second to the right must bring him between 2 and 20 units along X, with at most 1
        // unit of drift along Z, so direction and rough speed are both covered.
        Assert.InRange(Position(game).X, 2, 20);
        Assert.Equal(0, Position(game).Z, 1f);

        // The main menu is built anew while the finger is still down and without any new pointer
        // event. He must go on moving, so the new stick has to take over the press of the old one.
        NavigatorRoutes.NewRootMainMenu(game.App.FlowContext.RootNavigator).Forget();
        Turn(20);
        var before = Position(game);
        Turn(20);
        Assert.True(Position(game).X > before.X + 1);
        Input.PointerUp(0, start + new Vector2(60, 0));
        // He may take these 20 frames to come to rest. After them not the least movement is
        // allowed, which shows that the release has reached the new stick.
        Turn(20);
        var resting = Position(game);
        Turn(30);
        Assert.Equal(resting, Position(game));
    }]);

    /// <summary>
    /// The same held key is tried under a page and without one. It isn't pressed again after the
    /// page is gone, so the key's being down must count, not the moment of pressing.
    /// </summary>
    [Fact]
    public void Keys_steer_only_while_no_page_covers_the_place() => WholeGame.Play([static game =>
    {
        Input.KeyDown(KeyCode.Escape);
        Turn();
        Input.KeyDown(KeyCode.Left);
        Turn(30);
        Assert.Equal(0, Position(game).X, 0.01f);

        game.App.FlowContext.RootNavigator.Pop();
        Turn(30);
        Assert.True(Position(game).X < -2);
    }]);

    /// <summary>
    /// The stick reaches 120 units, half of its ground's 240, and Y is turned round because the
    /// screen counts downward. So 60 to the right gives 0.5, and 240 upward would give 2 but is cut
    /// to 1. (-90, 120) is 150 long and becomes (-0.6, -0.8).
    /// </summary>
    [Theory]
    [InlineData(0, 0, 0, 0)]
    [InlineData(60, 0, 0.5f, 0)]
    [InlineData(0, -240, 0, 1)]
    [InlineData(-90, 120, -0.6f, -0.8f)]
    public void The_stick_gives_direction_and_strength(float x, float y, float outputX, float outputY) => OwnThread.Run(() =>
    {
        var (moved, drops, taps) = (new List<Vector2>(), 0, 0);
        var (ground, stick) = (new Engine.Templates.Box { width = 240, height = 240 }, new Engine.Templates.Box { width = 100, height = 100 });
        // The joystick stands in a layer of its own without a game around it, so whatever the
        // three callbacks report comes from the pointer events below.
        var joystick = new Joystick { width = Engine.Templates.Extent.Fill, height = Engine.Templates.Extent.Fill, stickBgTransform = ground, stickTransform = stick };
        (joystick.OnMove, joystick.OnDrop, joystick.OnTap) = (moved.Add, () => drops++, _ => taps++);
        ground.Add(stick);
        joystick.Add(ground);
        new Engine.Templates.ElementLayer(0, Lifetime.Eternal).Root.Add(joystick);
        Turn();

        var start = new Vector2(300, 700);
        Input.PointerDown(0, start);
        Turn();
        Input.PointerUp(0, start);
        Turn();
        Assert.Equal((0, 0, 1), (moved.Count, drops, taps)); // a mere tap

        Input.PointerDown(0, start);
        Turn();
        Input.PointerMoved(0, start + new Vector2(60, 0));
        // Down and up come between the same two frames, so the stick sees the finger already gone.
        // The way it has moved must still keep this from counting as a second tap.
        Input.PointerUp(0, start + new Vector2(60, 0));
        Turn();
        Assert.Equal(1, taps); // he has pushed it and let go between two frames

        Input.PointerDown(0, start);
        Turn();
        // A small first step makes sure that something has been reported, which the case (0, 0)
        // needs for moved[^1]. It also shows that the output is measured from where the press
        // began and not from the last point.
        Input.PointerMoved(0, start + new Vector2(5, 5));
        Turn();
        Input.PointerMoved(0, start + new Vector2(x, y));
        Turn();
        Assert.Equal(new Vector2(outputX, outputY), moved[^1]);
        Assert.Equal(moved[^1] * 120, stick.AnchoredPosition);
        var back = -new Vector2(outputX, outputY);
        // The finger goes back by twice the reach and must give the exact opposite. From 240
        // upward it returns to where it started, yet full strength downward is expected: the
        // ground has followed the finger and its centre lies 120 higher by then.
        Input.PointerMoved(0, start + new Vector2(x, y) + new Vector2(back.X, -back.Y) * 240);
        Turn();
        Assert.True((moved[^1] - back).Length() < 0.001f); // however far the finger had gone
        Input.PointerUp(0, start);
        Turn();
        // Three presses have given only one drop, so neither the tap nor the push between two
        // frames counts as one. Letting go also brings the ground back from wherever it had
        // followed the finger.
        Assert.Equal((1, Vector2.Zero, Vector2.Zero), (drops, stick.AnchoredPosition, ground.AnchoredPosition));
    });

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Sold_coins_land_once_and_the_counter_ends_exact(bool isRebuilt) => WholeGame.Play([
        static game => FillHold(game, "Money", 120),
        game =>
        {
            var landed = new List<BigDouble>();
            World.Default.Events<DelayedCurrencyReceivedEventData>().Subscribe(Lifetime.Eternal, batch =>
            {
                foreach (var one in batch) landed.Add(one.amount);
            });
            var money = game.Get<CurrenciesModel>().Get("Money");
            // Walks home only until the sale is booked. The amount is then 120 at once, while the
            // amount meant for display is still 0 until the coins have landed.
            Walk(game, atHome, () => money.Amount > 0);
            Assert.Equal((120, 0), (money.Amount, money.AmountWithDelayedVisualization));

            Turn(5); // on their way
            Assert.Empty(landed);
            // The interface is built anew while the coins are still flying. Coins lost or landing
            // twice through that would show in the list and in the sums below.
            if (isRebuilt) NavigatorRoutes.NewRootMainMenu(game.App.FlowContext.RootNavigator).Forget();
            Turn(90);
            Assert.Equal(120, money.AmountWithDelayedVisualization);
            // 20 + 50 + 50 = 120. The list is sorted because the order in which the coins land
            // isn't part of what is tested.
            Assert.Equal([20, 50, 50], landed.Order());
            Assert.NotNull(ScreenLayers.Find("120"));
        },
    ]);

    [Fact]
    public void A_full_hold_is_shown_at_most_every_second_and_a_half() => WholeGame.Play([game =>
    {
        var (cargo, warnings) = (MainMenuCargoWidget.GlobalKey.Current!, 0);
        cargo.AttackBlockedByCargo = () => warnings++;
        Turn(100);
        // A hero other than the player's own must not cause a warning, nor use up the pause before
        // the next one.
        Block("another");
        Assert.Equal(0, warnings);
        Block("grellix", "grellix");
        Assert.Equal(1, warnings);
        // Block turns a frame too, so the second try comes 85 frames after the first and the third
        // after 91. At 60 frames a second the pause of 90 lies between them.
        Turn(84);
        Block("grellix");
        Assert.Equal(1, warnings);
        Turn(5);
        Block("grellix");
        Assert.Equal(2, warnings);

        static void Block(params string[] heroes)
        {
            // All the events are published for the same frame, so two of the same hero test that
            // one frame gives only one warning.
            foreach (var hero in heroes) World.Default.PublishNextFrame(new HeroAttackBlockedByCargoEvent(hero));
            Turn();
        }
    }]);

    /// <summary>Nothing else says why the load is gone.</summary>
    [Fact]
    public void The_crab_at_the_load_says_when_it_comes() => WholeGame.Play([static game =>
    {
        Turn(60);
        // An empty Carrier would mean that none is on its way, and the tap after it would have
        // nothing to explain.
        Assert.NotEqual("", MainMenuCargoWidget.GlobalKey.Current!.Carrier);
        Tap("Carrier");
        TestInterface.Await(LocalizationService.Localize("CARRIER_ABOUT"));
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")));

    /// <summary>It grows in many ways, and also by shares of all that. Whoever carries something wants to know where it is sold.</summary>
    [Fact]
    public void The_basket_says_what_its_room_is_made_of_or_where_its_load_is_sold() => WholeGame.Play([static game =>
    {
        var words = "";
        World.Default.Events<UINotificationMessageEventData>().Subscribe(game.Lifetime, messages =>
        {
            // The text is put together from key and arguments as it should appear on the screen,
            // so the test can look for it without knowing the numbers.
            foreach (var one in messages)
                if (one.messageKey == UiConstants.Messages.CARGO_ABOUT) words = string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize(one.messageKey), one.messageArgs);
        });
        Turn(60);
        Tap("Way home");
        Turn(20);
        TestInterface.Await(words);
        // The first number is the whole and the rest are its parts: 12 followed by 5, 4 and 3
        // would pass. Any run of digits counts, so a number in the text that isn't a part, or one
        // with a decimal point, would spoil the sum.
        var numbers = Regex.Matches(words, @"\d+").Select(static number => int.Parse(number.Value, CultureInfo.InvariantCulture)).ToList();
        Assert.True(numbers.Count > 3 && numbers[0] == numbers.Skip(1).Sum(), words);
        Assert.Null(World.Default.System<PlayerNavAidSystem>().Shown); // he has only asked how large it is

        // Emptied so that the last check can tell whether the explanation of the room has come a
        // second time.
        words = "";
        World.Default.Execute(new PutCargoToHeroCommand(game.Get<HeroesModel>().LocationPlayer.Guid, "hopper", default, null));
        Turn(10);
        Tap("Way home");
        TestInterface.Await("<sprite name=cargo> Sell at: Castle");
        Assert.Equal("", words);
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")));

    [Fact]
    public void Other_currencies_land_at_the_button_that_lists_them() => WholeGame.Play([game =>
    {
        var places = MainMenuWidget.GlobalKey.Current!.CurrenciesRegistry;
        Assert.False(places.TryGet("Shell", out _)); // the player has none
        Give(game, "Shell", 3);
        Assert.True(places.TryGet("Shell", out var place));
        var button = ScreenLayers.Find("positionRoot")!.Value;
        // The registry gives the place in the world's units, so it is converted to those of the
        // screen before it is compared with the middle of the button.
        Assert.Equal(button.MidX, place.X * Placing.UnitsPerWorld + 540, 0.1f);
        Assert.Null(ScreenLayers.Find("3 Shells"));
        Tap("positionRoot");
        Turn(60);
        Assert.NotNull(ScreenLayers.Find("3 Shells"));
    }]);

    /// <summary>A counter first says what that money is, and the next tap shows the same list. Bronze, which only the medal hall takes, stands below the money.</summary>
    [Fact]
    public void A_tap_on_any_amount_says_what_all_that_he_has_is_for() => WholeGame.Play([static game =>
    {
        Turn(60);
        // The first tap must explain only this money. That the list isn't open yet is checked as
        // well, or the second tap would prove nothing.
        Tap("Counter");
        Assert.NotNull(ScreenLayers.Find(LocalizationService.Localize("CURRENCY_ABOUT_Money")));
        Assert.Null(ScreenLayers.Find(LocalizationService.Localize("FOR_Money")));
        Tap("Counter");
        Turn(60);
        foreach (var currency in (string[])["Money", "HardCurrency", "SnowFlake"]) Assert.NotNull(ScreenLayers.Find(LocalizationService.Localize($"FOR_{currency}")));
        Assert.NotNull(ScreenLayers.Find("30 Bronze"));
        game.App.Navigator!.Back();
        Turn(60);
        Assert.Null(ScreenLayers.Find(LocalizationService.Localize("FOR_Money")));
    }], content: "", beginning: new Beginning().With("upgrades", 5).Owning(30, "Money").Owning(30, "HardCurrency").Owning(30, "Metall1").Owning(30, "SnowFlake"));

    [Fact]
    public void The_list_stays_open_while_he_reads_and_closes_with_a_tap_beside_it() => WholeGame.Play([static game =>
    {
        Give(game, "Shell", 3);
        Turn();
        Tap("positionRoot");
        // 1800 frames, half a minute, so that a list that closes by itself after a while would be
        // noticed.
        Turn(30 * 60);
        Assert.NotNull(ScreenLayers.Find("3 Shells"));
        TestInterface.Tap(new Vector2(ScreenLayers.Size.X / 2, ScreenLayers.Size.Y * 0.95f));
        Turn(60);
        Assert.Null(ScreenLayers.Find("3 Shells"));
    }]);

    /// <summary>Between 450 Gems and 731 shells lies no number that the player has.</summary>
    [Fact]
    public void The_drawer_counts_another_currency_from_its_own_number() => WholeGame.Play([static game =>
    {
        Give(game, "HardCurrency", 450);
        Give(game, "Shell", 731);
        Turn(60);
        Assert.NotNull(ScreenLayers.Find("450"));
        // Only the message that the shells have landed is published here, as the amount itself was
        // set before. It makes the drawer change from Gems to shells.
        World.Default.PublishNextFrame(new DelayedCurrencyReceivedEventData("Shell", CurrencyCategory.Secondary, 731));
        // Stops at the first frame without 450. The number must be 731 in that very frame:
        // counting up from 450 would show one in between.
        for (var i = 0; i < 10 && ScreenLayers.Find("450") is not null; i++) Turn();
        Assert.NotNull(ScreenLayers.Find("731"));
    }]);

    /// <summary>The quest's own line comes first, and is read meanwhile.</summary>
    [Fact]
    public void The_first_of_a_kind_says_what_it_is_for() => WholeGame.Play([static game =>
    {
        // The same reward comes twice, and only the first time may the line explain it.
        foreach (var isFirst in new[] { true, false })
        {
            World.Default.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.REWARD, "Garden", "45"));
            using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Get("Mushroom_1").AddAmount(45);
            World.Default.PublishNextFrame(new DelayedCurrencyReceivedEventData("Mushroom_1", CurrencyCategory.Secondary, 45));
            var isSaid = false;
            // All 900 frames are watched, even after the line has been seen. That lets the first
            // round's line disappear before the second round, which needs the whole time to prove
            // that nothing comes.
            for (var i = 0; i < 15 * 60; i++)
            {
                Turn();
                isSaid |= ScreenLayers.Find(RewardUses.AboutCurrency("Mushroom_1")) is not null;
            }

            Assert.Equal(isFirst, isSaid);
        }
    }], content: "", beginning: new Beginning().With("upgrades", 5));

    /// <summary>
    /// With two of three parts the tap explains the part itself. With the third he hears about the
    /// rocket to which they belong.
    /// </summary>
    [Theory]
    [InlineData(2, "CURRENCY_ABOUT_RocketPart_1")]
    [InlineData(3, "CURRENCY_ABOUT_Quester_Rocket_Main")]
    public void Who_carries_all_Engine_parts_hears_where_to_bring_them(int carried, string answer) => WholeGame.Play([game =>
    {
        Turn(60);
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<HeroesModel>().LocationPlayer.Data.Currencies["RocketPart_1"] = carried;
        Turn(8 * 60); // by then he has read that they are complete
        Tap($"{carried}/3");
        Assert.NotNull(ScreenLayers.Find(LocalizationService.Localize(answer)));
    }], content: "", beginning: new Beginning().BehindEastGate().Doing("Quest_Rocket_Main").Doing("Quest_Rocket_1").Doing("Quest_Rocket_1_1"));

    [Fact]
    public void Two_taps_on_the_Coins_say_once_what_they_are_for() => WholeGame.Play([static _ =>
    {
        for (var i = 0; i < 2; i++)
        {
            World.Default.PublishNextFrame(new UINotificationMessageEventData("CURRENCY_ABOUT_Money"));
            Turn(30);
            Assert.NotNull(ScreenLayers.Find(LocalizationService.Localize("CURRENCY_ABOUT_Money")));
        }

        // Gone 390 frames after the second message. Had the two been queued one behind the other,
        // the line would still stand there.
        Turn(6 * 60);
        Assert.Null(ScreenLayers.Find(LocalizationService.Localize("CURRENCY_ABOUT_Money")));
    }], content: "", beginning: new Beginning().With("upgrades", 5));

    [Fact]
    public void A_tap_on_the_Gems_shows_what_they_buy() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        NavigatorRoutes.PushPurse(game.App.Navigator!).Forget();
        TestInterface.Turn(60);
        Tap("150 Gems");
        TestInterface.Turn(60);
        Tap("40");
        TestInterface.Turn(60);
        Tap("Yes");
        TestInterface.Turn(60);
        var upgrades = game.Get<UpgradesModel>();
        // Either of the two upgrades may be the one on offer at 40, so their levels are added up:
        // one has been bought, and 150 - 40 = 110 Gems remain.
        Assert.Equal((1, 110), (upgrades.Get("Power_Load").Lvl + upgrades.Get("Power_Coins").Lvl, game.Get<CurrenciesModel>().Get("HardCurrency").Amount));
    }], content: "", beginning: new Beginning().With("upgrades", 2).Owning(30, "Money").Owning(150, "HardCurrency"));

    /// <summary>Nothing more is caught from then on, which would change the numbers.</summary>
    static void FillHold(WholeGame game, string currency, BigDouble amount)
    {
        using (game.App.UserDataService.Root.BeginTransactionScope())
        {
            var hero = game.Get<HeroesModel>().LocationPlayer.Data;
            // Cleared first, so that the given currency is the only one carried and the sale
            // brings just that amount.
            hero.Currencies.Clear();
            (hero.Cargo.Value, hero.Currencies[currency]) = (10, amount);
        }

        // Saved after the scope has ended, so that the finished change is written. Some tests use
        // this as a step of its own before the one that checks.
        game.App.UserDataService.SaveUserData();
    }

    /// <summary>
    /// Each frame advances the game by a sixtieth of a second, whatever the real time, so 60 frames
    /// are one second of the game.
    /// </summary>
    static void Turn(int frames = 1)
    {
        for (var i = 0; i < frames; i++) Frame.Turn(1 / 60d);
    }

    /// <summary>
    /// Gives a copy of the vector, so a place kept in a variable stays as it was while he moves on.
    /// </summary>
    static Vector3 Position(WholeGame game) => game.Get<HeroesModel>().LocationPlayer.entity.Get<PositionComponent>().position;

    /// <summary>
    /// Takes 42 frames in all. The key is let go again, so the next call counts as a new press, and
    /// the wait gives pages and signs time to close.
    /// </summary>
    static void Escape()
    {
        Input.KeyDown(KeyCode.Escape);
        TestInterface.Turn(2);
        Input.KeyUp(KeyCode.Escape);
        TestInterface.Turn(40);
    }

    static void Walk(WholeGame game, Vector3 goal, Func<bool>? until = null)
    {
        var stick = World.Default.System<JoystickInputSystem>();
        // Gives up after 600 frames without an error, so callers notice an unreached goal only by
        // their own checks. The distance is above 1 inside the loop, so the direction below can't
        // come from a zero vector. The condition is asked before each frame, and without one only
        // distance and frames count.
        for (var i = 0; i < 600 && Vector3.Distance(Position(game), goal) > 1 && until?.Invoke() != true; i++)
        {
            var way = Vector3.Normalize(goal - Position(game));
            // The direction is worked out anew in each frame and has length 1, so he runs at full
            // strength and corrects his course after being pushed aside. The stick's second axis
            // is the world's Z.
            stick.OnJoystickMove(new Vector2(way.X, way.Z));
            Turn();
        }

        stick.OnJoystickDrop();
        Turn(40); // signs open at a stop
    }

    static void Give(WholeGame game, string currency, BigDouble amount)
    {
        // Sets the amount whatever it was before: 1000 after 20 gives 1000, not 1020. The frames
        // after it let the display take notice.
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Lookup[currency].Amount.Value = amount;
        Turn(3);
    }

    static void Tap(string text)
    {
        // Fails with the missing text in the message, so a broken expectation is named here and
        // not by a later check. The place is kept, so the finger goes up where it went down even
        // if the button moves in between.
        var place = ScreenLayers.Find(text) ?? throw new InvalidOperationException($"'{text}' isn't on the screen");
        Input.PointerDown(0, new Vector2(place.MidX, place.MidY));
        Turn();
        Input.PointerUp(0, new Vector2(place.MidX, place.MidY));
        Turn(30); // until the numbers have ticked to their new values
    }
}
