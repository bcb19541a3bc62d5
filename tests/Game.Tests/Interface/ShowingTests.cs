/*
 * Checks how Showing takes the view to something, speaks, and gives view and input back when it is
 * disposed. Most tests call Play, which builds a small field and passes it in as a Field; their
 * steps run inside a MadeUpFlow while the test turns time, holds keys or taps. The others play a
 * whole game, start a Showing in a local Fly, and tap where a button or price was before the film
 * hid it. Showing's own flags tell how far a film has got. Field.AssertFree then asks whether
 * camera, input and pages are free again.
 */
namespace Grellix.Game.Tests;

/// <summary>Shows things of the test field, by flows that are made up here.</summary>
public class ShowingTests
{
    [Fact]
    public void The_view_goes_there_speaks_and_comes_back_with_the_tap() => Play(place =>
    {
        place.Hold(KeyCode.D); // what he holds as he asks for it doesn't end it
        place.Place.Turn();
        // Marks what follows as an answer to the player. Without a fresh mark the held key would
        // cut the showing short, as a later test shows.
        place.Place.System<CalmSystem>().Answer();
        var shown = place.Start(async context =>
        {
            await using var view = new Showing(context);
            await view.CloseMenus();
            view.BlockInput();
            Assert.True(await view.FlyTo(place.Flyer));
            await view.Say("gate_opened");
        });
        place.Place.Wait(2.2);
        Assert.Equal(place.Flyer, place.Seen);
        Assert.NotNull(ScreenLayers.Find("The gate stands open!"));
        // The key is still held, but the creature gets no input while it is blocked.
        Assert.Equal(default, place.Input);

        TestInterface.Tap("continue");
        place.Place.Wait(1);
        // IsViewAway ends when the way back begins, IsViewElsewhere only when the view has
        // arrived. The flow isn't done before that either, because leaving the steps waits for the
        // disposal.
        Assert.Equal((false, false, true), (shown.IsCompleted, Showing.IsViewAway, Showing.IsViewElsewhere)); // on its way back
        place.Place.Wait(1);
        shown.Done();
        Assert.False(Showing.IsViewElsewhere);
        place.AssertFree();
    });

    [Fact]
    public void Words_that_go_never_say_what_comes_after_them() => Play(place =>
    {
        var shown = place.Start(async context =>
        {
            await using var view = new Showing(context);
            await view.FlyTo(place.Flyer);
            // Goes on without a tap, unlike Say. The next words can so arrive while these are
            // still leaving.
            await view.SayMeanwhile("gate_opened");
            await Wait.Seconds(1);
            await view.Say("level_up");
        });
        place.Place.Wait(2);
        Assert.NotNull(ScreenLayers.Find("The gate stands open!"));
        var most = 0;
        for (var i = 0; i < 90; i++)
        {
            place.Place.Turn();
            // Looks at each of the 90 frames and keeps the largest number. Two at once would mean
            // that the leaving words had taken on the text of the next ones.
            most = Math.Max(most, ScreenLayers.All.OfType<Engine.Templates.ElementLayer>().Sum(static layer => Count(layer.Root, "A new level!")));
        }

        Assert.Equal(1, most);
        TestInterface.Tap("continue");
        place.Place.Wait(2);
        shown.Done();

        // Counts an element and what lies below it. A hidden element ends the search in its
        // branch, since nothing there can be seen.
        static int Count(Engine.Templates.Element element, string text) => !element.IsShown ? 0 : (element is Engine.Templates.Text own && own.Characters.ToString() == text ? 1 : 0) + element.children.Sum(child => Count(child, text));
    });

    /// <summary>He has paid for something, for example, and has run on since.</summary>
    [Fact]
    public void Nobody_who_runs_loses_his_view_to_what_he_has_not_just_asked_for() => Play(place =>
    {
        place.Place.System<CalmSystem>().Answer();
        // By now the answer is too old to cover a player who starts to run. Compare the first
        // test, where the key is held before the answer is given.
        place.Place.Wait(1.5);
        place.Hold(KeyCode.D);
        place.Place.Turn();
        var isCut = false;
        var shown = place.Start(async context =>
        {
            await using var view = new Showing(context);
            view.BlockInput();
            await view.FlyTo(place.Flyer);
            isCut = view.IsCutShort;
            await view.Say("gate_opened");
        });
        place.Place.Turn(3);
        // The flight gives up within three frames and says so by IsCutShort. The words after it
        // don't wait for a tap, or the flow couldn't be done here.
        Assert.Equal((true, false), (isCut, Showing.IsViewElsewhere));
        shown.Done();
        place.AssertFree();
    });

    /// <summary>
    /// The times fall into different parts of the film, from its first moments to the words that
    /// can be read.
    /// </summary>
    [Theory]
    [InlineData(0.1)] // at once
    [InlineData(1.1)] // on the way there
    [InlineData(1.6)] // before he can have read what it is
    [InlineData(2.3)]
    public void Who_begins_to_steer_ends_it_and_is_obeyed_at_once(double seconds) => Play(place =>
    {
        var shown = place.Start(async context =>
        {
            await using var view = new Showing(context);
            view.BlockInput();
            await view.FlyTo(place.Flyer);
            await view.Say("gate_opened");
        });
        place.Place.Wait(seconds);
        place.Hold(KeyCode.D);
        place.Place.Wait(0.7);
        // The input was blocked by the flow, yet the key moves the creature 0.7 seconds after it
        // went down. The flow itself may take longer to end.
        Assert.Equal(System.Numerics.Vector3.UnitX, place.Input);
        place.Place.Wait(2);
        shown.Done();
        place.AssertFree();
    });

    /// <summary>He has asked for something else, be it on the way there or while he reads.</summary>
    [Theory]
    [InlineData(0.3)]
    [InlineData(2.3)]
    public void After_a_tap_for_something_else_the_view_flies_nowhere_else(double seconds) => Play(place =>
    {
        // The second flight and its words are there to be skipped: once the player has asked for
        // something else, the same flow may not take the view again.
        var shown = place.Start(async context =>
        {
            await using var view = new Showing(context);
            await view.FlyTo(place.Flyer);
            await view.Say("gate_opened");
            await view.FlyTo(place.Flyer);
            await view.Say("gate_opened");
        });
        place.Place.Wait(seconds);
        // Started as the answer to a tap, which is what ends the film here.
        World.Default.InitiateFlowOfTap(new OpenUpgradesFlow()).Forget();
        place.Place.Wait(0.3);
        Assert.False(Showing.IsViewAway);
        place.Place.Wait(2);
        shown.Done();
    }, mayLog: true); // the field has no upgrades

    /// <summary>He was about to tap a button when the view set out.</summary>
    [Fact]
    public void A_tap_at_once_ends_the_flight_before_the_interface_is_gone() => Play(place =>
    {
        var shown = place.Start(async context =>
        {
            await using var view = new Showing(context);
            await view.FlyTo(place.Flyer);
            await view.Say("gate_opened");
        });
        place.Place.Wait(0.3);
        // The view has set out, but it isn't a film yet and the interface is still there. The tap
        // has to end it even this early.
        Assert.Equal((true, false), (Showing.IsViewAway, Showing.IsFilm));
        Input.PointerDown(0, default);
        place.Place.Turn();
        Input.PointerUp(0, default);
        place.Place.Wait(0.1);
        Assert.False(Showing.IsViewAway);
        place.Place.Wait(2);
        shown.Done();
        place.AssertFree();
    });

    /// <summary>
    /// Names the step after which the flow throws: with the menus closed, at the end of the flight,
    /// while words stand there, or with a page of its own open.
    /// </summary>
    [Theory]
    [InlineData("menus")]
    [InlineData("flight")]
    [InlineData("words")]
    [InlineData("own page")]
    public void A_flow_that_fails_leaves_everything_free(string step) => Play(place =>
    {
        var shown = place.Start(async context =>
        {
            await using var view = new Showing(context);
            view.BlockInput();
            await view.CloseMenus();
            if (step == "menus") throw new IOException(step);
            await view.FlyTo(place.Flyer);
            if (step == "flight") throw new IOException(step);
            await view.SayMeanwhile("destroy_gate");
            if (step == "own page") NavigatorRoutes.Alert(context.RootNavigator, AlertDialogWidget.YesNo("QUIT_GAME")).Forget();
            throw new IOException(step);
        });
        place.Place.Wait(5);
        // The task wraps what was thrown in an AggregateException, so the error itself is the
        // inner one.
        Assert.IsType<IOException>(shown.Exception?.InnerException);
        // The alert lies above the first page and has to survive the clean-up, which makes two. It
        // is popped by hand before AssertFree, which expects one.
        Assert.Equal(step == "own page" ? 2 : 1, place.Screen.Navigator.Count); // it closes its own page, not the top one
        if (step == "own page") place.Screen.Navigator.Pop();
        place.AssertFree();
        Assert.Contains(place.Log.Messages, static message => message.Contains("MadeUpFlow"));

        // A failed flow that still held the view would keep this one waiting. It has to fly there
        // and be done within four seconds.
        var next = place.Start(async context =>
        {
            await using var view = new Showing(context);
            Assert.True(await view.FlyTo(place.Flyer));
        });
        place.Place.Wait(4);
        next.Done();
    }, mayLog: true);

    [Fact]
    public void A_second_one_waits_and_an_inner_one_joins() => Play(place =>
    {
        List<string> told = [];
        place.Hold(KeyCode.D);
        place.Place.Turn();
        place.Place.System<CalmSystem>().Answer();
        var first = place.Start(async context =>
        {
            await using var view = new Showing(context);
            view.BlockInput();
            await view.FlyTo(place.Flyer);
            // The outer flow waits for the inner one here. If the inner one queued up for the view
            // like a stranger, neither would ever go on.
            await context.InitiateFlow(new MadeUpFlow(async inner =>
            {
                await using var closer = new Showing(inner);
                closer.BlockInput();
                await closer.FlyTo(place.Walker);
                told.Add("inner");
            }));
            // Once the inner one is done, the view is with the outer one's target again, without
            // another flight in these steps.
            Assert.Equal(place.Flyer, place.Seen);
            await view.Say("gate_opened");
            told.Add("first");
        });
        // Started from the root while the first is still open, so it has to wait until that one
        // has given back the view.
        var second = place.Start(async context =>
        {
            await using var view = new Showing(context);
            await view.FlyTo(place.Walker);
            told.Add("second");
        });

        place.Place.Wait(7);
        // The first flow now stands at its words and waits for a tap, and the second hasn't begun.
        // After the tap both finish in the order they were started.
        Assert.Equal(["inner"], told);
        Assert.Equal(default, place.Input); // the inner one has given the input back, the outer one hasn't
        TestInterface.Tap("continue");
        place.Place.Wait(6);
        Assert.Equal(["inner", "first", "second"], told);
        first.Done();
        second.Done();
        place.AssertFree();
    });

    /// <summary>
    /// x is how far the thing stands to the side and z how far ahead. In the narrow picture only
    /// what is ahead and near the middle makes the creature go; at 1920 a thing 34 to the side does
    /// so too.
    /// </summary>
    [Theory]
    [InlineData(3, 10, true)]
    [InlineData(3, -10, false)] // it stands behind
    [InlineData(25, 10, false)] // or beside
    [InlineData(18, 10, false, 1920)]
    [InlineData(34, 10, true, 1920)] // the edge of a wide window would cut it
    [InlineData(3, 10, true, 1920)]
    public void The_creature_makes_room_for_what_is_shown_and_comes_back(float x, float z, bool goes, int width = 810) => Play(place =>
    {
        // Set before the flight, because the room the creature has to make depends on the
        // picture's width.
        RenderWorld.Current.PictureSize = new System.Numerics.Vector2(width, 1440);
        var creature = place.Place.EntityOf("Player");
        var start = creature.Get<PositionComponent>().position;
        var thing = place.Place.World.CreateEntity();
        thing.Set(new PositionComponent { position = start + new System.Numerics.Vector3(x, 0, z) });
        var shown = place.Start(async context =>
        {
            await using var view = new Showing(context);
            view.BlockInput();
            await view.FlyTo(thing);
            await Showing.Rest(1);
        });
        place.Place.Wait(2);
        var way = creature.Get<PositionComponent>().position - start;
        Assert.Equal(goes, way.Length() > 1);
        // Both numbers count from the start, so their difference is the distance to the side. For
        // a thing at 3 the creature has to end below -7 or above 13.
        if (goes) Assert.True(MathF.Abs(way.X - x) > 10);
        // In the wide picture it also may not go too far. For a thing at 34 this leaves 8 to 24,
        // or 44 to 60. One that stays where it is passes as well, as 18 lies within the range.
        if (width > 1440) Assert.InRange(MathF.Abs(way.X - x), 0, 26); // seen whole, beside it
        place.Place.Wait(4);
        shown.Done();
        // Back near its old place, with up to 2 allowed.
        Assert.InRange(System.Numerics.Vector3.Distance(start, creature.Get<PositionComponent>().position), 0, 2);
    });

    /// <summary>On its small island there is no room beside it. Words stand below its arms.</summary>
    [Theory]
    [InlineData(62, 145)]
    [InlineData(51, 158)]
    [InlineData(82, 153)]
    public void Who_mends_the_rocket_is_seen_whole_before_it(float x, float z) => WholeGame.Play([game =>
    {
        const float LongestArm = 10;
        RoundWalk.Stand(new(x, 0, z));
        TestInterface.Turn(60);
        var (creature, rocket) = (game.Get<HeroesModel>().LocationPlayer, game.Get<ConstructionsModel>().Get("Quester_Rocket_Main"));
        World.Default.InitiateFlowOfTap(new RepairFlow(rocket.Key)).Forget();
        TestInterface.Turn(240);
        Assert.True(Showing.IsViewAway);
        var way = creature.Position - rocket.Pos;
        // Seen from the rocket, he stands at most 10 to the side and 15 to 22 before it, towards
        // smaller z.
        Assert.InRange(way.X, -10, 10);
        Assert.InRange(way.Z, -22, -15);
        var tips = Camera.Main!.ToViewport(creature.Position - new System.Numerics.Vector3(0, 0, LongestArm));
        // The view counts its height from below and the screen from above, hence 1 - Y. At 0.4,
        // for example, the arm's end lies at 0.6 of the screen's height, and that has to be above
        // the words.
        Assert.True((1 - tips.Y) * ScreenLayers.Size.Y < ScreenLayers.Find("Words")!.Value.Top);
    }], content: "", beginning: new Beginning().With("upgrades", 9));

    [Fact]
    public void After_a_flight_the_next_waits_for_a_minute_and_a_free_hand_unless_it_answers_a_tap() => WholeGame.Play([game =>
    {
        TestInterface.KnowButtons();
        var moment = World.Default.System<RightMomentSystem>();
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<HeroComponent>().Build().TryFirst(out var player));
        TestInterface.Turn(200);
        Assert.True(moment.MayShow);
        var flight = Fly();
        TestInterface.Turn(300);
        flight.Done();
        // The flight is over, but its minute isn't. An answer to the player lifts that rule for a
        // while, as the next two lines show.
        Assert.False(moment.MayShow);
        World.Default.System<CalmSystem>().Answer();
        Assert.True(moment.MayShow);
        TestInterface.Turn(600);
        // 600 frames later the answer has worn off, and the rule holds again.
        Assert.False(moment.MayShow);
        Input.KeyDown(KeyCode.D);
        // Long enough for the minute to pass, so from here on only the busy hand holds the next
        // one back.
        TestInterface.Turn(3600);
        Assert.False(moment.MayShow);
        Input.KeyUp(KeyCode.D);
        TestInterface.Turn(12); // until the next key
        // Letting go of a key isn't yet a free hand: between two keys there are such gaps too. It
        // takes until the longer turn below.
        Assert.False(moment.MayShow);
        TestInterface.Turn(200);
        Assert.True(moment.MayShow);

        async Task Fly()
        {
            await using var view = new Showing(game.App.FlowContext);
            await view.FlyTo(player);
        }
    }]);

    /// <summary>Nobody has asked for it, and his finger was on its way.</summary>
    [Theory]
    [InlineData("Settings", "Music")]
    [InlineData("rootRect", "Aim card")]
    public void A_tap_on_a_button_that_a_film_has_just_hidden_counts(string button, string page) => WholeGame.Play([game =>
    {
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<HeroComponent>().Build().TryFirst(out var player));
        TestInterface.Turn(200);
        // Taken while the button can be seen, since the film hides it and it couldn't be found
        // later.
        var place = ScreenLayers.Find(button)!.Value;
        var flight = Fly();
        TestInterface.Turn(60);
        Assert.True(Showing.IsFilm);
        var point = new System.Numerics.Vector2(place.MidX, place.MidY);
        Input.PointerDown(0, point);
        TestInterface.Turn(2);
        Input.PointerUp(0, point);
        TestInterface.Turn(60);
        // One tap does two things: it ends the film and presses what was at that place. The view
        // comes back first, and the button's page gets another 60 frames.
        Assert.False(Showing.IsViewAway);
        TestInterface.Turn(60);
        Assert.NotNull(ScreenLayers.Find(page));
        flight.Done();

        async Task Fly()
        {
            await using var view = new Showing(game.App.FlowContext);
            view.BlockInput();
            await view.FlyTo(player);
            await view.Say("gate_opened");
        }
    }]);

    /// <summary>It opens no page, before which a film would end by itself.</summary>
    [Theory]
    [InlineData(60)]
    [InlineData(120)] // while words are there
    public void The_menu_opens_by_a_tap_though_a_film_has_just_hidden_its_button(int frames) => WholeGame.Play([game =>
    {
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<HeroComponent>().Build().TryFirst(out var player));
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true));
        TestInterface.Turn(200);
        var place = ScreenLayers.Find("More")!.Value;
        var flight = Fly();
        TestInterface.Turn(frames);
        Assert.True(Showing.IsFilm);
        TestInterface.Tap(new System.Numerics.Vector2(place.MidX, place.MidY));
        TestInterface.Turn(200);
        // The menu is open and the view is back, although Fly still has a second flight in its
        // steps. That flight mustn't take the view from a player in his menu.
        Assert.Equal((false, true), (Showing.IsViewAway, MainMenuWidget.GlobalKey.Current!.IsMenuOpen));
        flight.Done();
        Assert.False(MayShowNext()); // he chooses
        // The same place closes the menu again, and with it goes the last thing that held back the
        // next film.
        TestInterface.Tap(new System.Numerics.Vector2(place.MidX, place.MidY));
        Assert.True(MayShowNext());

        // The pause and the answer clear away the other reasons to wait, so the result depends on
        // the menu alone.
        static bool MayShowNext()
        {
            TestInterface.Turn(200);
            World.Default.System<CalmSystem>().Answer();
            return World.Default.System<RightMomentSystem>().MayShow;
        }

        async Task Fly()
        {
            await using var view = new Showing(game.App.FlowContext);
            await view.FlyTo(player);
            await view.Say("gate_opened");
            await view.FlyTo(player);
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Minute 40")).With(static data => data.Currencies.Get("Money").Amount.Value = 0)); // no film comes while he can buy something where he stands

    /// <summary>It is only just coming back, and the tap means nothing that stands behind it.</summary>
    [Theory]
    [InlineData("Settings", "Music")]
    [InlineData("rootRect", "Aim card")]
    public void A_tap_on_a_button_counts_for_who_has_just_stopped(string button, string page) => WholeGame.Play([_ =>
    {
        TestInterface.Turn(200);
        var place = ScreenLayers.Find(button)!.Value;
        // Running hides the buttons. The keys change twice, and the last one is let go only three
        // frames before the look below.
        foreach (var key in (KeyCode[])[KeyCode.D, KeyCode.A, KeyCode.D])
        {
            Input.KeyDown(key);
            TestInterface.Turn(60);
            Input.KeyUp(key);
        }

        TestInterface.Turn(3);
        // Still hidden, so the tap goes to a place where nothing can be seen yet, and it has to
        // count nevertheless.
        Assert.Null(ScreenLayers.Find(button));
        TestInterface.Tap(new System.Numerics.Vector2(place.MidX, place.MidY));
        TestInterface.Turn(60);
        Assert.NotNull(ScreenLayers.Find(page));
    }]);

    /// <summary>Later he taps to end the film, where his thumb lies.</summary>
    [Theory]
    [InlineData(60, 1)]
    [InlineData(110, 0)]
    public void A_tap_on_a_price_that_a_film_has_just_hidden_buys(int frames, int levels) => WholeGame.Play([game =>
    {
        var nest = game.Get<ConstructionsModel>().Get(ConstructionModel.HomeKey);
        RoundWalk.Stand(nest.Pos);
        TestInterface.Turn(200);
        // Taken while the player stands at the nest and its card is open. The level is kept as a
        // number, because nest.Lvl changes with a purchase.
        var (price, level) = (ScreenLayers.Find("Price")!.Value, nest.Lvl);
        var flight = Fly();
        TestInterface.Turn(frames);
        Assert.True(Showing.IsFilm);
        // A tap that buys is given once. A late one is given twice, because the first may come too
        // early to end the words; the level must then stay as it was.
        for (var i = levels; i < 2; i++) // the first one may come before the words can be read
        {
            TestInterface.Tap(new System.Numerics.Vector2(price.MidX, price.MidY));
            TestInterface.Turn(180);
        }

        Assert.Equal(level + levels, nest.Lvl);
        flight.Done();

        async Task Fly()
        {
            Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind("black_market", out var market));
            await using var view = new Showing(game.App.FlowContext);
            await view.FlyTo(market);
            await view.Say("gate_opened");
        }
    }], content: "", beginning: new Beginning().With("upgrades", 2).Owning(30, "Money"));

    /// <summary>The card comes back under his finger.</summary>
    [Fact]
    public void A_pull_that_begins_where_a_film_hides_a_price_steers() => WholeGame.Play([static game =>
    {
        RoundWalk.Stand(game.Get<ConstructionsModel>().Get(ConstructionModel.HomeKey).Pos);
        TestInterface.Turn(200);
        var price = ScreenLayers.Find("Price")!.Value;
        // Looked up before the flight, so that Fly has a target apart from the place where the
        // player stands.
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind("black_market", out var market));
        var flight = Fly();
        TestInterface.Turn(240); // nobody means the price any more
        var start = new System.Numerics.Vector2(price.MidX, price.MidY);
        Input.PointerDown(0, start);
        // Moves the finger 120 to the right in steps of 10, one a frame, the way a real pull
        // arrives.
        for (var way = 0; way <= 120; way += 10)
        {
            Input.PointerMoved(0, start + way * System.Numerics.Vector2.UnitX);
            TestInterface.Turn(1);
        }

        TestInterface.Turn(20);
        // The pull ends the film and steers, although the card with the price comes back under the
        // finger and might take the touch for itself.
        Assert.Equal((false, true), (Showing.IsViewAway, World.Default.Get<JoystickInputSystem>().IsSteering));
        Input.PointerUp(0, start);
        TestInterface.Turn(120);
        flight.Done();

        async Task Fly()
        {
            await using var view = new Showing(game.App.FlowContext);
            await view.FlyTo(market);
            await view.Say("gate_opened");
        }
    }], content: "", beginning: new Beginning().With("upgrades", 2).Owning(30, "Money"));

    /// <summary>Else he would run out of the picture.</summary>
    [Fact]
    public void The_view_comes_back_quickly_to_who_steers() => Play(place =>
    {
        var shown = place.Start(async context =>
        {
            await using var view = new Showing(context);
            view.BlockInput();
            await view.FlyTo(place.Flyer);
            await view.Say("gate_opened");
        });
        place.Place.Wait(1.4);
        var brain = Camera.Main!.Object.Get<CameraBrain>()!;
        // The words are up, or nearly, and the camera is still moving there when the player begins
        // to run.
        Assert.True(brain.IsOnItsWay);
        place.Hold(KeyCode.D);
        place.Place.Wait(0.6);
        // Back and at rest after 0.6 seconds. For a player who only taps, the first test finds the
        // view still on its way after a whole second.
        Assert.False(brain.IsOnItsWay);
        place.Place.Wait(2);
        shown.Done();
    });

    [Fact]
    public void What_is_gone_or_nowhere_is_not_flown_to() => Play(place =>
    {
        var gone = place.Place.World.CreateEntity();
        gone.Destroy();
        var shown = place.Start(async context =>
        {
            await using var view = new Showing(context);
            Assert.False(await view.FlyTo(gone));
            // This one is alive but has no position, so there is nowhere to fly to. Like the
            // destroyed one it gives false without any wait: a single frame is enough for the
            // flow.
            Assert.False(await view.FlyTo(place.Place.World.CreateEntity()));
        });
        place.Place.Turn();
        shown.Done();
        place.AssertFree();
    });

    [Fact]
    public void Without_cameras_only_what_must_be_said_is_said() => Play(place =>
    {
        // With this set, FlyTo and plain Say pass at once. Only words marked with always stand and
        // wait for a tap.
        place.Place.App.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.IgnoreCameras, true));
        var shown = place.Start(async context =>
        {
            await using var view = new Showing(context);
            await view.FlyTo(place.Flyer);
            await view.Say("gate_opened");
            await view.Say("evolution", always: true);
        });
        place.Place.Wait(1);
        Assert.Equal(default, place.Seen);
        // These are the second words, there without a single tap, so the first ones didn't hold up
        // the flow.
        Assert.NotNull(ScreenLayers.Find("Grellix has grown!"));
        TestInterface.Tap("continue");
        place.Place.Turn(2);
        shown.Done();
    });

    [Fact]
    public void A_flow_that_forgets_to_give_back_is_named() => Play(place =>
    {
        place.Start(async context =>
        {
            // Takes the input and the camera directly, without a Showing that would return them at
            // the end.
            place.Place.System<BlockInputSystem>().BlockInput();
            await context.InitiateFlow(new CameraFocusFlow(place.Flyer));
        });
        place.Place.Wait(1);
        Assert.Equal(place.Flyer, place.Seen);
        place.Place.Wait(1);
        place.AssertFree();
        // Two things were kept, so two messages come, each with the runner's name. A maintainer
        // can find the forgetful flow by it.
        Assert.Equal(2, place.Log.Messages.Count(static message => message.Contains("not given back") && message.Contains(nameof(MadeUpFlowRunner))));
    }, mayLog: true);

    /// <summary>The next start finds the gate open.</summary>
    [Fact]
    public void The_window_can_be_closed_while_a_gate_opens() => WholeGame.Play(
        [
            static _ =>
            {
                World.Default.Execute(new AddCurrencyInstantCheatCommand(CurrencyKeys.Money, 1_000_000));
                // Waits up to 200 rounds of 30 frames for the gate and taps away the pages that
                // would hold it up. If it doesn't come, the check after the loop fails.
                for (var i = 0; i < 200 && ScreenLayers.Find("The gate opens: new land!") is null; i++)
                {
                    TestInterface.Turn(30);
                    foreach (var button in (string[])["Collect", "Continue"])
                        if (ScreenLayers.Find(button) is not null) TestInterface.Tap(button);
                }

                Assert.NotNull(ScreenLayers.Find("The gate opens: new land!"));
                // Asked while the words about the gate stand there, the moment at which the game
                // is closed. The next start must not show them again.
                Assert.True(WindowEvents.MayClose());
            },
            static _ =>
            {
                TestInterface.Turn(300);
                Assert.Null(ScreenLayers.Find("The gate opens: new land!"));
            },
        ],
        content: "");

    static void Play(Action<Field> test, bool mayLog = false) => OwnThread.Run(() =>
    {
        using var log = new LogCapture();
        using (var place = new PlayedPlace("field", setUp: GiveName))
        {
            var screen = new TestInterface(place.App.App, place.App.Get);
            place.App.App.RegisterFlowRunner(typeof(MadeUpFlow), new MadeUpFlowRunner());
            place.Enter("scenes/Field");
            test(new Field(place, screen, log));
        }

        // Read after the place is given up, so messages from closing count as well. It is reached
        // only if the test itself has passed.
        if (!mayLog) Assert.Empty(log.Messages);
    });

    /// <summary>
    /// Gives the field a location called "Main", both its definition and its entry in the kept
    /// data. It runs as part of setting up, before the scene is entered.
    /// </summary>
    static void GiveName(TestApp<GameData> app)
    {
        app.Provide(new LookupCollection<LocationDef>([new LocationDef { key = "Main" }], static def => def.key));
        app.Write(static data => data.Locations.Lookup.GetOrCreate("Main", out _));
    }

    /// <summary>
    /// Carries its steps as a function, so each test can write its flow where it is used. The
    /// runner has to be registered for this type before the first one starts.
    /// </summary>
    readonly record struct MadeUpFlow(Func<FlowContext, Task> Steps) : IFlow;

    sealed class MadeUpFlowRunner : IFlowRunner<MadeUpFlow>
    {
        /// <summary>
        /// Hands on the steps' own task, so their end and their errors are those of the flow.
        /// </summary>
        public Task Execute(FlowContext context, MadeUpFlow flow) => flow.Steps(context);
    }

    sealed record Field(PlayedPlace Place, TestInterface Screen, LogCapture Log)
    {
        public Entity Flyer => Place.EntityOf("Flyer");

        public Entity Walker => Place.EntityOf("Walker");

        /// <summary>What a focus camera shows.</summary>
        public Entity Seen => Place.World.Filter.With<FocusCameraTargetMarker>().Build().TryFirst(out var camera) ? camera.Get<FocusCameraTargetMarker>().entity : default;

        /// <summary>
        /// What the creature is told to do, not which keys are down. It is zero while the input is
        /// blocked, even with a key held.
        /// </summary>
        public System.Numerics.Vector3 Input => Place.EntityOf("Player").Get<InputComponent>().input;

        /// <summary>
        /// Starts the flow from the root and returns at once. It goes on only while the test turns
        /// time, and the task shows when it is done or has failed.
        /// </summary>
        public Task Start(Func<FlowContext, Task> steps) => Place.App.App.FlowContext.InitiateFlow(new MadeUpFlow(steps));

        public void Hold(KeyCode key) => Place.Hold(key);

        /// <summary>
        /// Presses a key to see whether it moves the creature, which shows more than a flag would.
        /// Besides that, no focus camera may be left and only the first page may be open.
        /// </summary>
        public void AssertFree()
        {
            Hold(KeyCode.D);
            Place.Turn(2);
            Assert.Equal(default, Seen);
            Assert.Equal(System.Numerics.Vector3.UnitX, Input);
            Assert.Equal(1, Screen.Navigator.Count);
        }
    }
}
