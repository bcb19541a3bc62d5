/*
 * Plays scenes in a whole game and checks when the sign or card of a building opens or closes,
 * when arrows lead to it, and when its mark is shown. A test hands one step to WholeGame.Play, in
 * most cases with a Beginning that sets levels, money or a kept game. The step puts the hero
 * somewhere, lets turns pass, gives input by pointer, key, stick or command, and then reads
 * markers on the building's entity or finds things on the screen. Order matters: markers and
 * positions are set before the turns in which the systems answer to them, and the number of turns
 * is often part of the claim. World.Default, ScreenLayers and RenderWorld.Current are shared
 * static state, reached beside the game that is passed in.
 */
using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Game.Tests;

/// <summary>
/// xUnit can filter by these traits, so a quick run can leave the class out and a long one can pick
/// it.
/// </summary>
[Trait("Pace", "long"), Trait("Minutes", "8")]
public class BuildingMarkTests
{
    /// <summary>The nest stands at (-22, 26), and there is money for its next level.</summary>
    [Theory]
    [InlineData(38, true, false)]
    [InlineData(48, false, true)]
    public void A_tap_on_the_mark_over_a_building_opens_its_sign_or_leads_there(float south, bool opens, bool leads) => WholeGame.Play([game =>
    {
        // South is lower Z: 38 puts him at z = -12, where a tap opens the sign, and 48 at z = -22,
        // where it shows the way instead.
        RoundWalk.Stand(new Vector3(-22, 0, 26 - south));
        TestInterface.Turn(60);
        var nest = game.Get<ConstructionsModel>().Get(ConstructionModel.HomeKey);
        // The sign has to be shut before the tap, or finding it open afterwards would prove
        // nothing.
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind(nest.Key, out var building) && !building.Has<OpenSignMarker>());
        var shown = building.Get<ConstructionNotifierComponent>().notifierObject;
        Assert.True(shown.Active);
        var mark = Camera.Main!.ToViewport(shown.Transform.Position);
        // The viewport counts Y upwards and the pointer counts it downwards, hence 1 - Y.
        // Multiplying by the layer size turns the fraction into a place on the screen. The other
        // taps in this class do the same.
        var place = new Vector2(mark.X, 1 - mark.Y) * ScreenLayers.Size;

        // The first gesture begins on the mark but is dragged away. His place is kept, both to
        // measure the steering and to bring him back for the real tap.
        var from = game.Get<HeroesModel>().LocationPlayer.Position;
        Input.PointerDown(0, place);
        TestInterface.Turn(2);
        // A larger Y lies lower on the screen, so this pulls him south and his Z must fall by more
        // than 1.
        Input.PointerMoved(0, place + new Vector2(0, 100));
        TestInterface.Turn(10);
        Input.PointerUp(0, place + new Vector2(0, 100));
        TestInterface.Turn(5);
        Assert.True(game.Get<HeroesModel>().LocationPlayer.Position.Z < from.Z - 1); // it steers as everywhere
        // A press that became a drag may neither open the sign nor show a way, though it began
        // right on the mark.
        Assert.False(building.Has<OpenSignMarker>() || World.Default.System<PlayerNavAidSystem>().HasShownWay);

        // The place of the mark was worked out with him standing here. He must return, and the
        // view must come to rest, before the same point on the screen hits the mark again.
        RoundWalk.Stand(from);
        TestInterface.Turn(60);
        Input.PointerDown(0, place);
        TestInterface.Turn(3);
        // Lifting four units beside the press still has to count as a tap, unlike the drag of 100
        // above.
        Input.PointerUp(0, place + new Vector2(4, 0));
        TestInterface.Turn(5);
        // Comparing both at once makes sure that one answer excludes the other: a sign that opens
        // shows no way, and a way that is shown opens no sign.
        Assert.Equal((opens, leads), (building.Has<OpenSignMarker>(), World.Default.System<PlayerNavAidSystem>().HasShownWay));
    }], content: "", beginning: new Beginning().With("upgrades", 2).Owning(500, "Money"));

    /// <summary>
    /// The tap goes straight to BuildingMarks and not through the pointer, so this checks what a
    /// tap means and not whether it gets there.
    /// </summary>
    [Fact]
    public void A_tap_on_a_closed_gate_leads_there() => WholeGame.Play([static game =>
    {
        var gate = new Vector3(74, 0, 2);
        // The wanted start is (56, 0, -40). Nearest gives a spot of ground close to it, and the
        // assertion stops the test if there is none.
        Assert.True(World.Default.Ground.Nearest(gate - new Vector3(18, 0, 42), 8, out var start)); // the picture is higher than wide
        RoundWalk.Stand(start);
        TestInterface.Turn(60);
        var (place, arrows) = (Camera.Main!.ToViewport(gate), World.Default.System<PlayerNavAidSystem>());
        // No way may be shown beforehand, as the same flag is the proof after the tap.
        Assert.False(arrows.HasShownWay);
        // The marks get the very arrows system that is asked afterwards, so a way they start shows
        // up in HasShownWay.
        new BuildingMarks(World.Default, World.Default.System<ConstructionUiDynamicDataSystem>(), arrows, game.Get<GuidanceModel>()).Tap(new Vector2(place.X, 1 - place.Y) * ScreenLayers.Size); // a card may lie over it
        Assert.True(arrows.HasShownWay);
    }], content: "", beginning: new Beginning().With("upgrades", 2));

    /// <summary>Prey lives around it, and his arms were full a moment ago.</summary>
    [Fact]
    public void Whoever_walks_up_to_the_wardrobe_after_a_catch_sees_its_card_at_once() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(120);
        // Whatever has opened above the first screen during those turns is put away, so that it
        // can't stand between him and the card.
        game.App.FlowContext.RootNavigator.PopToFirst();
        // With catching switched off, the hunting marker below comes and goes by the test's hand,
        // and not because prey happens to be near.
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true));
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind("hero_skins", out var wardrobe));
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<HeroComponent>().Build().TryFirst(out var player));
        var (hero, stick, place) = (game.Get<HeroesModel>().LocationPlayer, World.Default.System<JoystickInputSystem>(), wardrobe.Get<ConstructionComponent>().position);
        // He starts 45 to the east, well outside the 17 at which the walk ends, so he has to come
        // up to the wardrobe by himself.
        RoundWalk.Stand(place + 45 * Vector3.UnitX);
        player.Set(new HeroIsFishingMarker { activeRods = [] });
        TestInterface.Turn(30);
        // Taking the marker off right before the walk is what makes the hunt a recent one.
        player.Remove<HeroIsFishingMarker>();
        // The limit of 120 turns ends the loop if something holds him up. The test then fails at
        // the card and doesn't hang.
        for (var i = 0; i < 120 && Vector3.Distance(hero.Position, place) > 17; i++)
        {
            // The stick is pushed anew before the next turn, to the west, where the wardrobe
            // stands.
            stick.OnJoystickMove(-Vector2.UnitX);
            TestInterface.Turn(1);
        }

        stick.OnJoystickDrop();
        // Prey around him is a condition of this test: without it the quick card would say nothing
        // about hunting grounds.
        Assert.True(World.Default.System<ConstructionUnitSaleSystem>().IsPreyAround);
        TestInterface.Turn(30);
        Assert.True(wardrobe.Has<OpenSignMarker>());
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")));

    /// <summary>A star stands on its roof. He hunts beside it, and there is nothing more to buy.</summary>
    [Theory]
    [InlineData(5)]
    [InlineData(14)]
    [InlineData(23)]
    public void A_tap_anywhere_on_a_high_building_opens_its_card(float height) => WholeGame.Play([game =>
    {
        var market = game.Get<ConstructionsModel>().Get("black_market");
        // He stands 14 south of the market, while the tap goes to a point straight above its
        // position, at 5, 14 or 23.
        RoundWalk.Stand(market.Pos - 14 * Vector3.UnitZ);
        TestInterface.Turn(200);
        var place = Camera.Main!.ToViewport(market.Pos + height * Vector3.UnitY);
        TestInterface.Tap(new Vector2(place.X, 1 - place.Y) * ScreenLayers.Size);
        TestInterface.Turn(30);
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind(market.Key, out var building) && building.Has<OpenSignMarker>());
        // The marker alone could be set with nothing to see, so the localized name must be found
        // on the screen as well.
        Assert.NotNull(ScreenLayers.Find(LocalizationService.Localize(market.Key)));
    }], content: "", beginning: new Beginning().With("upgrades", 8).With("black_market", 8));

    /// <summary>They are bought with the button in the corner, wherever he is.</summary>
    [Fact]
    public void Upgrades_call_nobody_to_a_finished_nest() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        var marks = World.Default.System<ConstructionUpgradesNotifierSystem>();
        // This comes first to show that an upgrade does exist. The next line then means that the
        // nest keeps silent in spite of it, and not for want of something to sell.
        Assert.True(marks.HasUpgrade(ConstructionModel.HomeKey));
        Assert.False(marks.HasSomethingToDo(game.Get<ConstructionsModel>().Get(ConstructionModel.HomeKey)));
    }], content: "", beginning: new Beginning().With("upgrades", 12).Owning(1_000_000, "Money"));

    /// <summary>He lifts what it speaks of, and taps once more.</summary>
    [Fact]
    public void A_tap_finds_no_board_that_has_just_gone() => WholeGame.Play([static game =>
    {
        RoundWalk.Stand(new Vector3(27, 0, 112));
        TestInterface.Turn(60);
        // The board is found by his nearness, so the place above has to lie beside a gate that has
        // a description.
        Assert.True(World.Default.Filter.With<GateDescriptionComponent>().With<PlayerNearbyMarker>().Build().TryFirst(out var board));
        var seen = Camera.Main!.ToViewport(board.Get<PositionComponent>().position);
        Input.PointerDown(0, new Vector2(seen.X, 1 - seen.Y) * ScreenLayers.Size);
        // The press must be taken in while the board is still there. It is hidden between press
        // and release, so the release meets something that has gone.
        TestInterface.Turn(3);
        board.Get<SceneObjectComponent>().sceneObject.Active = false;
        Input.PointerUp(0, new Vector2(seen.X, 1 - seen.Y) * ScreenLayers.Size);
        TestInterface.Turn(3);
        // A failure while input is handled is looked for among the warnings. A test that merely
        // ran to its end could miss it.
        Assert.DoesNotContain(game.Warnings, static warning => warning.Contains("failed at input"));
    }], content: "", beginning: new Beginning().With("upgrades", 2));

    /// <summary>He wanted to pay, and his creature has moved on.</summary>
    [Fact]
    public void A_tap_where_a_price_was_just_now_means_nothing_that_lies_behind_it() => WholeGame.Play([static game =>
    {
        // Walks through the elements of the template layers to find the joystick. Single throws if
        // there is none or more than one, so the counter below can't hang on the wrong stick.
        var (stick, taps) = (ScreenLayers.All.OfType<Engine.Templates.ElementLayer>().SelectMany(static layer => All(layer.Root)).OfType<Joystick>().Single(), 0);
        RoundWalk.Stand(game.Get<ConstructionsModel>().Get(ConstructionModel.HomeKey).Pos);
        TestInterface.Turn(150);
        // The handler is replaced by a counter. A tap that falls through the vanished price to the
        // stick behind it can be seen in this way.
        stick.OnTap = _ => taps++;
        // The rectangle has to be read while the price is shown, as it can't be asked for later.
        // If no price is there, Value throws and the test ends here.
        var price = ScreenLayers.Find("Price")!.Value;
        RoundWalk.Stand(new Vector3(-22, 0, -34));
        // Turns go by one at a time so that the tap comes right after the price has disappeared.
        // Waiting a fixed time could miss that short moment.
        for (var i = 0; i < 120 && ScreenLayers.Find("Price") is not null; i++) TestInterface.Turn(1);
        TestInterface.Tap(new Vector2(price.MidX, price.MidY));
        Assert.Equal(0, taps);
        // After 30 more turns the same spot counts as free ground again: the second tap must reach
        // the stick, which also proves that the counter works.
        TestInterface.Turn(30);
        TestInterface.Tap(new Vector2(price.MidX, price.MidY));
        Assert.Equal(1, taps);

        // Gives the element itself and then, depth first, what lies below it. An element without
        // children ends the recursion by yielding itself.
        static IEnumerable<Engine.Templates.Element> All(Engine.Templates.Element element) => element.children.SelectMany(All).Prepend(element);
    }], content: "", beginning: new Beginning().With("upgrades", 2).Owning(30, "Money"));

    /// <summary>Once his hunt is over.</summary>
    [Theory]
    [InlineData(19, true)]
    [InlineData(30, false)]
    public void Who_stands_some_steps_behind_a_building_sees_its_card(float north, bool isOpen) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        var nest = game.Get<ConstructionsModel>().Get(ConstructionModel.HomeKey);
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind(nest.Key, out var building));
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<HeroComponent>().Build().TryFirst(out var player));
        // One turn with the marker and then without it makes a hunt that has just ended, as the
        // card has to open after one and not merely for an idle hero.
        player.Set(new HeroIsFishingMarker { activeRods = [] });
        TestInterface.Turn();
        player.Remove<HeroIsFishingMarker>();
        // With the nest at z = 26 he stands at z = 45 or z = 56. The first is near enough for the
        // card, and the second isn't, even after 200 turns.
        RoundWalk.Stand(nest.Pos + north * Vector3.UnitZ);
        TestInterface.Turn(200);
        Assert.Equal(isOpen, building.Has<OpenSignMarker>());
    }], content: "", beginning: new Beginning().With("upgrades", 2).Owning(30, "Money"));

    /// <summary>It was his goal as well when he asked for the way.</summary>
    [Fact]
    public void The_way_to_a_building_ends_in_another_land() => WholeGame.Play([static game =>
    {
        var (hero, arrows) = (game.Get<HeroesModel>().LocationPlayer, World.Default.System<PlayerNavAidSystem>());
        RoundWalk.Stand(new Vector3(-22, 0, -34));
        TestInterface.Turn(60);
        arrows.LeadToBuilding(game.Get<ConstructionsModel>().Get(ConstructionModel.HomeKey));
        TestInterface.Turn(30);
        // Makes sure that the way was really shown before he leaves. Otherwise its absence at the
        // end would prove nothing.
        Assert.Equal(ConstructionModel.HomeKey, arrows.ShownBuilding);
        // The command runs in a transaction of the app, and he is then put at the door's target by
        // hand, so the test doesn't depend on how the journey itself is played.
        game.App.ExecuteWithTransaction(new UseTeleportCommand("portal_door", hero.Guid));
        RoundWalk.Stand(game.Get<TeleportsModel>().Get("portal_door").TargetPosition);
        // At sixty turns to a second this is 32 seconds in the other land, after which no building
        // may be left as the goal of the arrows.
        TestInterface.Turn(32 * 60);
        Assert.Equal("", arrows.ShownBuilding);
    }], content: "", beginning: new Beginning().With("upgrades", 2).Owning(30, "Money"));

    /// <summary>One looks through the board if it hides his face, and what is painted on it stays as clear as that.</summary>
    [Theory]
    [InlineData(9, true)]
    [InlineData(5, false)]
    public void The_board_of_a_site_shows_what_will_stand_there_though_he_stands_behind_it(float north, bool isSeenThrough) => WholeGame.Play([game =>
    {
        // Both places lie behind the board. From 9 to the north it has to be seen through, and
        // from 5 it has to stay whole.
        RoundWalk.Stand(game.Get<ConstructionsModel>().Get("hero_skins").Pos + new Vector3(0, 0, north));
        for (var i = 0; i < 60; i++)
        {
            TestInterface.Turn(1);
            // The render world is brought up to date after each turn, because it is the one that
            // is asked below what is seen through and what is drawn.
            RenderWorld.Current.Update();
        }

        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind("hero_skins", out var site));
        var whole = site.Get<SceneObjectComponent>().sceneObject;
        Assert.Equal(isSeenThrough, RenderWorld.Current.IsSeenThrough(whole));
        // The picture is found by the name of its object, and First throws if the site has none.
        // Its position is the point around which drawn corners are counted.
        var painted = whole.GetAllBelow<Picture>().First(static picture => picture.Object.Name == "Promise").Transform.Position;
        // Gathers the corners of what the camera would really draw as overlays. That the picture
        // exists in the scene isn't enough: it has to reach the drawing.
        var drawn = RenderWorld.Current.See(Camera.Main!).Overlays.ToArray().SelectMany(static mesh => mesh.UsedVertices.ToArray());
        Assert.True(drawn.Count(corner => Vector3.Distance(corner.Position, painted) < 5) >= 4); // a lock beside it has fewer so near
    }], content: "", beginning: new Beginning().With("upgrades", 6));

    /// <summary>Though he stands behind it.</summary>
    [Fact]
    public void What_has_just_grown_stays_whole_for_six_seconds() => WholeGame.Play([static game =>
    {
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind(ConstructionModel.HomeKey, out var castle));
        // ElementAt counts from 0, so this is the fifth stop around the building.
        RoundWalk.Stand(RoundWalk.Stops(castle.Get<ConstructionComponent>().model).ElementAt(4)); // in the north
        // He must first be looking through the castle, or its being whole after the upgrade could
        // have another cause.
        Assert.True(IsSeenThroughAfter(1));
        World.Default.Execute(new UpgradeConstructionCommand(ConstructionModel.HomeKey, 1));
        Assert.False(IsSeenThroughAfter(1));
        // The calls add up: 1 second and then 4.5 make 5.5 since the upgrade, still whole. The
        // next 1.5 make 7, by which time it is seen through again. So the end of the six seconds
        // lies between the last two checks.
        Assert.False(IsSeenThroughAfter(4.5));
        Assert.True(IsSeenThroughAfter(1.5));

        // Lets time pass and then asks, so calling it twice isn't the same as calling it once. For
        // 4.5 seconds it goes through 270 turns, with the render world updated after each.
        bool IsSeenThroughAfter(double seconds)
        {
            for (var i = 0; i < seconds * 60; i++)
            {
                TestInterface.Turn(1);
                RenderWorld.Current.Update();
            }

            return RenderWorld.Current.IsSeenThrough(castle.Get<SceneObjectComponent>().sceneObject);
        }
    }], content: "", beginning: new Beginning().With("upgrades", 11).Owning(1e9f, "Money"));

    /// <summary>Who hunts in a field, or stands at another building, sees the sign that he has asked for, until he goes away.</summary>
    [Theory]
    [InlineData("black_market", 28, 10)]
    [InlineData("hero_skins", -60, -22)]
    public void A_sign_that_is_asked_for_comes_before_others(string key, float x, float z) => WholeGame.Play([_ =>
    {
        // From (28, 10) the market at z = 40 is 30 away. From (-60, -22) the spring is the closer
        // neighbour, so there the wardrobe has to win against another building.
        RoundWalk.Stand(new Vector3(x, 0, z));
        TestInterface.Turn(60);
        // Without the tap the sign is shut even after a second here, so it is the tap that opens
        // it.
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind(key, out var building) && !building.Has<OpenSignMarker>());
        var mark = Camera.Main!.ToViewport(building.Get<ConstructionNotifierComponent>().notifierObject.Transform.Position);
        Input.PointerDown(0, new Vector2(mark.X, 1 - mark.Y) * ScreenLayers.Size);
        TestInterface.Turn(3);
        Input.PointerUp(0, new Vector2(mark.X, 1 - mark.Y) * ScreenLayers.Size);
        TestInterface.Turn(5);
        Assert.True(building.Has<OpenSignMarker>());
        // Whoever stands in the west goes east with D, and the other goes west with A.
        var away = x < 0 ? KeyCode.D : KeyCode.A;
        Input.KeyDown(away);
        TestInterface.Turn(45);
        Input.KeyUp(away);
        // What was asked for lasts no longer than his stay: 45 turns of running have to be enough
        // to shut it.
        Assert.False(building.Has<OpenSignMarker>());
    }], content: "", beginning: new Beginning().With("upgrades", 9).With("spring", 1).Owning(1000, "Money"));

    [Fact]
    public void Who_goes_to_the_boat_sees_its_sign_also_beside_a_field() => WholeGame.Play([static game =>
    {
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind("boat", out var boat));
        RoundWalk.Stand(new Vector3(-8, 0, 110));
        TestInterface.Turn(60);
        Assert.False(boat.Has<OpenSignMarker>());
        // Makes the boat the goal by hand. Before this, and from the first place, its sign has to
        // be shut.
        boat.Set(new QuestPointerTargetMarker { picture = "" });
        RoundWalk.Stand(new Vector3(8, 0, 140));
        // He is given five seconds, as he stands beside a field, where a sign may take its time.
        TestInterface.Turn(300);
        Assert.True(boat.Has<OpenSignMarker>());
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")).After("Quest_Rocket_2"));

    /// <summary>Whether he can pay or not, and whomever he looks for.</summary>
    [Theory]
    [InlineData(10, false)]
    [InlineData(250, false)]
    [InlineData(250, true)]
    public void The_card_of_a_building_always_has_one_size_and_one_place(int coins, bool looksForMagpies) => WholeGame.Play([game =>
    {
        // The size of the screen is fixed first, since the place of the card is compared with it
        // below.
        ScreenLayers.Resize(720, 1280);
        // Money and cargo are written in one transaction. 10 and 250 coins are the two purses
        // between which the card may not change.
        using (game.App.UserDataService.Root.BeginTransactionScope())
            (game.Data.Currencies.Lookup["Money"].Amount.Value, game.Get<HeroesModel>().LocationPlayer.Data.Cargo.Value) = (coins, 1000); // so he catches nobody else
        if (looksForMagpies) using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<HeroesModel>().LocationPlayer.Data.Currencies["RocketPart_1"] = 2; // he goes on with them
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true));
        // The tracked quest decides whom he looks for, and that too may not move the card or
        // change its size.
        World.Default.Execute(new QuestReworkTrackCommand(looksForMagpies ? "Quest_Rocket_1_1" : "Quest_6", Track: true));
        // Two places at the same market: 13 to the south of it, and 17 to the west.
        foreach (var east in new[] { 32, 15 })
        {
            RoundWalk.Stand(new Vector3(east, 0, east == 32 ? 27 : 40));
            TestInterface.Turn(240);
            var (card, load) = (ScreenLayers.Find("Building card")!.Value, ScreenLayers.Find("Hold")!.Value);
            // The card is 640 wide, stands in line with the hold, and begins 600 above the lower
            // edge: with a height of 1280 its top is at 680.
            Assert.Equal((640, load.MidX, ScreenLayers.Size.Y - 600), (card.Width, card.MidX, card.Top));
            Assert.True(card.Bottom < load.Top);
            Assert.NotNull(ScreenLayers.Find("Spice stall"));
            // The same text has to be there with 10 coins and with 250, so a thin purse doesn't
            // take it away.
            Assert.NotNull(ScreenLayers.Find("210"));
        }
    }], content: "", beginning: new Beginning().After("Quest_5").Doing("Quest_Rocket_1_1").With("upgrades", 5).With("black_market", 2));

    /// <summary>While he has somebody in his arms he sees his prey, unless he stays there.</summary>
    [Fact]
    public void A_sign_leaves_who_hunts_beside_it_alone() => WholeGame.Play([static game =>
    {
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().Build().TryFirst(out var player));
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind(ConstructionModel.HomeKey, out var nest));
        // The first visit, without a hunt, shows that the sign does open at this place. The second
        // one can then blame the hunt if it stays shut.
        Come();
        TestInterface.Turn(90);
        Assert.True(nest.Has<OpenSignMarker>());
        Come();
        for (var frame = 0; frame < 50; frame++)
        {
            // The marker is set again before the next turn, so that nothing which takes it off in
            // between can end the hunt early.
            player.Set(new HeroIsFishingMarker { activeRods = [] });
            TestInterface.Turn(1);
            Assert.False(nest.Has<OpenSignMarker>());
        }

        player.Remove<HeroIsFishingMarker>();
        TestInterface.Turn(30);
        // Half a second after the hunt is still too soon. With the next 90 turns he has stayed for
        // two seconds, and the sign opens.
        Assert.False(nest.Has<OpenSignMarker>());
        TestInterface.Turn(90);
        Assert.True(nest.Has<OpenSignMarker>());

        // Goes away for a second and then comes back to 21 south of the nest. The way out matters:
        // it makes the second visit a new arrival and not a longer stay.
        static void Come()
        {
            RoundWalk.Stand(new Vector3(0, 0, -20));
            TestInterface.Turn(60);
            RoundWalk.Stand(new Vector3(-22, 0, 5));
        }
    }], content: "", beginning: new Beginning().With("upgrades", 2));

    /// <summary>In the snow no arrows lead to where one can't walk from there.</summary>
    [Fact]
    public void Arrows_to_a_building_wait_behind_a_door() => WholeGame.Play([static game =>
    {
        var arrows = World.Default.System<PlayerNavAidSystem>();
        // Rewards that can be claimed are finished first. The limit of ten keeps the loop from
        // running on if a reward should stay the next thing.
        for (var i = 0; i < 10 && game.Get<GuidanceModel>().Next is { IsClaim: true } reward; i++) game.App.FlowContext.Execute(new FinishQuestCommand(reward.Part)); // they come before any way
        RoundWalk.Stand(new Vector3(-86, 0, -25));
        TestInterface.Turn(60);
        // The way is asked for once, before the loop. The places that follow test what becomes of
        // that one wish.
        arrows.LeadToBuilding(game.Get<ConstructionsModel>().Get(ConstructionModel.HomeKey));
        // He goes from here to the snow and back. In the middle the way is still remembered, but
        // nothing leads, and on his return it leads again without being asked.
        foreach (var (x, z, leads) in new[] { (-86, -25, true), (431, 58, false), (-86, -25, true) })
        {
            RoundWalk.Stand(new Vector3(x, 0, z));
            TestInterface.Turn(5);
            Assert.Equal((true, leads), (arrows.HasShownWay, arrows.IsLeading));
        }
    }], content: "", beginning: new Beginning().With("upgrades", 9).With("winter_base", 2).Owning(1000, CurrencyKeys.Money)); // what he had to earn would come from somebody else there

    /// <summary>Nor does one keep the first gate from opening while he stands there.</summary>
    [Fact]
    public void Whoever_begins_a_game_sees_no_sign_before_his_first_step() => WholeGame.Play([static _ =>
    {
        TestInterface.Turn(240);
        // Asks the whole world and not one building, so any open sign would fail the test after
        // these four seconds.
        Assert.True(World.Default.Filter.With<OpenSignMarker>().Build().IsEmpty);
    }], content: "");

    /// <summary>Also from where he has stopped short of it. The sledge stands at (-86, 0), and nothing waits there.</summary>
    [Theory]
    [InlineData(-86, -20, false, true)]
    [InlineData(-108, -32, false, false)]
    [InlineData(-108, -32, true, true)]
    public void A_small_building_opens_its_sign_to_who_stops_near_it_or_taps_it(float x, float z, bool taps, bool opens) => WholeGame.Play([game =>
    {
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind("sledge", out var sledge));
        // (-86, -20) is 20 from the sledge, near enough without a tap. (-108, -32) is about 39
        // away, where it takes one.
        RoundWalk.Stand(new Vector3(x, 0, z));
        TestInterface.Turn(90);
        if (taps)
        {
            // The tap goes to a point 4 up and 4 to the east of the sledge's position, so it
            // needn't hit the exact middle.
            var middle = Camera.Main!.ToViewport(sledge.Get<ConstructionComponent>().position + new Vector3(4, 4, 0));
            Input.PointerDown(0, new Vector2(middle.X, 1 - middle.Y) * ScreenLayers.Size);
            TestInterface.Turn(3);
            Input.PointerUp(0, new Vector2(middle.X, 1 - middle.Y) * ScreenLayers.Size);
            TestInterface.Turn(5);
        }

        Assert.Equal(opens, sledge.Has<OpenSignMarker>());
    }], content: "", beginning: new Beginning().With("upgrades", 9).With("winter_base", 2));

    /// <summary>The spring stands at (-60, -8), the sledge at (-86, 0), and the line leads to the other one.</summary>
    [Theory]
    [InlineData(-71, "spring", "sledge")]
    [InlineData(-77, "sledge", "spring")]
    public void Between_two_buildings_the_nearer_one_speaks(float x, string nearer, string goal) => WholeGame.Play([game =>
    {
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind(nearer, out var one));
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind(goal, out var other));
        // The farther building is made the goal, so nearness has to win against it.
        other.Set(new QuestPointerTargetMarker { picture = "" });
        // From x = -71 the spring is about 11 away and the sledge 16. From x = -77 it is 17 to the
        // spring and 10 to the sledge.
        RoundWalk.Stand(new Vector3(x, 0, -5));
        TestInterface.Turn(90);
        Assert.Equal((true, false), (one.Has<OpenSignMarker>(), other.Has<OpenSignMarker>()));
    }], content: "", beginning: new Beginning().With("upgrades", 9).With("winter_base", 2).With("spring", 7));

    /// <summary>The pond's site lies at (-50, 85). In the slanting view he stands right before it.</summary>
    [Fact]
    public void Whoever_stands_before_a_building_sees_its_card() => WholeGame.Play([static _ =>
    {
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind("pond", out var pond));
        // He stands 28 south of the site, farther than many other places from which signs open
        // here.
        RoundWalk.Stand(new Vector3(-50, 0, 57));
        TestInterface.Turn(90);
        Assert.True(pond.Has<OpenSignMarker>());
    }], content: "", beginning: new Beginning().With("upgrades", 3));

    /// <summary>The market stands at (32, 40). Who only stops there isn't told, but who stays is, though his arms catch on.</summary>
    [Fact]
    public void Who_stays_before_a_finished_building_reads_what_it_is_for() => WholeGame.Play([static _ =>
    {
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind("black_market", out var market));
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<HeroComponent>().Build().TryFirst(out var player));
        RoundWalk.Stand(new Vector3(32, 0, 22));
        // Two seconds of staying aren't enough. The next 90 frames make 210 in all, and by then
        // the text has to be on the screen.
        Catch(120);
        Assert.False(market.Has<OpenSignMarker>());
        Catch(90);
        Assert.NotNull(ScreenLayers.Find("Spices all you catch: it pays more"));

        // Keeps him hunting without a break by setting the marker again before the next turn, so
        // he stays there with his arms in use.
        void Catch(int frames)
        {
            for (var i = 0; i < frames; i++)
            {
                player.Set(new HeroIsFishingMarker { activeRods = [] });
                TestInterface.Turn(1);
            }
        }
    }], content: "", beginning: new Beginning().With("upgrades", 9).With("black_market", 8));

    /// <summary>From all sides, whatever lives beside it.</summary>
    [Fact]
    public void Who_touches_a_building_sees_its_sign_within_a_second() => WholeGame.Play([static game =>
    {
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true)); // he holds nobody
        // Silent buildings are gathered and not asserted at once, so one run names all of them.
        // The count of sides shows how much was really tried.
        var (shut, sides) = (new List<string>(), 0);
        foreach (var building in game.Get<ConstructionsModel>().AllValues)
        {
            // Leaves out what can't be expected to speak: buildings elsewhere, inactive ones,
            // those without a key for their sign, and those that have no active entity in the
            // world.
            if (building is not { Location: "Main", IsActive: true, WorldUIKey.Length: > 0 } || !World.Default.System<ConstructionGeneratorSystem>().TryFind(building.Key, out var entity) || entity.Has<ConstructionInactiveMarker>()) continue;
            // A stop within 1 of the building's own position is skipped, as he would stand on it
            // and not at a side of it.
            foreach (var stop in RoundWalk.Stops(building).Take(8).Where(stop => Vector3.Distance(stop, building.Pos) > 1)) // some have no wall
            {
                RoundWalk.Stand(stop);
                // 66 turns are a little more than a second.
                TestInterface.Turn(66); // among prey it waits whether he only lifts his thumb for a moment
                sides++;
                // The next three lines are the excuses for a shut sign. The first is that the
                // building he is led to has its own sign open.
                var isForGoal = game.Get<GuidanceModel>().Target is { Building: { Length: > 0 } goal } && World.Default.System<ConstructionGeneratorSystem>().TryFind(goal, out var other) && other.Has<OpenSignMarker>();
                // If no sign is open, open stays at its default. The distance is then not asked
                // for, because TryFirst has already returned false.
                var isForNearer = World.Default.Filter.With<ConstructionComponent>().With<OpenSignMarker>().Build().TryFirst(out var open) && Vector3.Distance(open.Get<ConstructionComponent>().position, stop) < Vector3.Distance(building.Pos, stop);
                // IsAlive guards the case in which no sign was found above. The pattern "is var"
                // matches whatever it gets and serves to give the system a short name within the
                // condition.
                var isForPaid = open.IsAlive && World.Default.System<ConstructionUpgradesNotifierSystem>() is var shops && shops.HasSomethingToDo(open.Get<ConstructionComponent>().labelModel) && !shops.HasSomethingToDo(building);
                // Silence counts as a failure if none of the excuses holds and the building does
                // have something to say.
                if (!entity.Has<OpenSignMarker>() && !isForGoal && !isForNearer && !isForPaid && World.Default.System<ConstructionUiDynamicDataSystem>().HasToSay(entity)) shut.Add($"{building.Key} from {stop:0}");
            }
        }

        Assert.True(shut.Count == 0, string.Join(", ", shut));
        // If the conditions above left out nearly everything, the empty list would pass for
        // nothing. So more than 100 sides must have been tried.
        Assert.True(sides > 100);
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")));

    /// <summary>He has run towards it, and has stopped beside it. Only what has nothing more to sell may be silent then.</summary>
    [Theory]
    [InlineData("Steps")]
    [InlineData("Underroot")]
    public void Who_stops_beside_a_building_sees_its_sign_within_half_a_second(string kept) => WholeGame.Play([static game =>
    {
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true)); // he holds nobody
        var (shut, sides, stick) = (new List<string>(), 0, World.Default.System<JoystickInputSystem>());
        var hero = game.Get<HeroesModel>().LocationPlayer;
        foreach (var building in game.Get<ConstructionsModel>().AllValues)
        {
            // The same choice as in the test before, but without what lies at z = -200 or farther
            // south.
            if (building is not { Location: "Main", IsActive: true, WorldUIKey.Length: > 0, Pos.Z: > -200 } || !World.Default.System<ConstructionGeneratorSystem>().TryFind(building.Key, out var entity) || entity.Has<ConstructionInactiveMarker>()) continue;
            for (var side = 0; side < 8; side++)
            {
                // SinCos gives the sine first, so side 0 is (0, 1), to the north, and side 2 is
                // (1, 0), to the east. Eight sides make steps of 45 degrees.
                var (x, z) = MathF.SinCos(side * MathF.Tau / 8);
                var way = new Vector3(x, 0, z);
                // A side is tried if there is ground 26 away and nothing blocks the way from there
                // to 16 from the building. Sides he couldn't walk up to would be false alarms.
                if (!World.Default.Ground.Nearest(building.Pos + way * 26, 1, out var start) || World.Default.Ground.Blocked(start, building.Pos + way * 16)) continue;
                RoundWalk.Stand(start);
                TestInterface.Turn(20);
                for (var i = 0; i < 90 && Vector3.Distance(hero.Position, building.Pos) > 17; i++)
                {
                    // The stick points back along the way he was set out, and its Y stands for Z
                    // in the world.
                    stick.OnJoystickMove(new Vector2(-x, -z));
                    TestInterface.Turn(1);
                }

                stick.OnJoystickDrop();
                TestInterface.Turn(30);
                sides++;
                // "or" binds the two keys within the pattern, so the full level is needed for both
                // of them. Such a building may keep silent.
                var isDone = building.WorldUIKey is CoreConstants.WorldUIKeys.AMPLIFIER or CoreConstants.WorldUIKeys.WINTER_BASE && building.Lvl >= building.MaxLvl;
                // Any open sign will do, not just that of this building, since a neighbour may
                // have the word. It fails if nobody speaks at all.
                if (!isDone && World.Default.Filter.With<ConstructionComponent>().With<OpenSignMarker>().Build().IsEmpty) shut.Add($"{building.Key} from {hero.Position:0}");
            }
        }

        Assert.True(shut.Count == 0, string.Join(", ", shut));
        Assert.True(sides > 100, $"{sides}");
    }], content: "", beginning: new Beginning(KeptGame.Read(kept)));

    /// <summary>He runs by keys, so he comes up to it beside its middle.</summary>
    [Theory]
    [InlineData(-8)]
    [InlineData(8)]
    public void Who_stops_at_a_fire_sees_its_card_though_he_can_t_pay(float aside) => WholeGame.Play([game =>
    {
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind("campfire_2", out var fire));
        var place = fire.Get<ConstructionComponent>().position;
        // He comes from 40 to the north and 8 beside the middle. Running straight south, he gets
        // within 19 of the fire when about 17 of the way remain.
        RoundWalk.Stand(place + new Vector3(aside, 0, 40));
        TestInterface.Turn(10);
        var stick = World.Default.System<JoystickInputSystem>();
        for (var i = 0; i < 120 && Vector3.Distance(game.Get<HeroesModel>().LocationPlayer.Position, place) > 19; i++)
        {
            stick.OnJoystickMove(-Vector2.UnitY);
            TestInterface.Turn();
        }

        stick.OnJoystickDrop();
        // He has a second after letting go. The beginning leaves him no snowflakes, so being able
        // to pay can't be what opens the card.
        TestInterface.Turn(60);
        Assert.True(fire.Has<OpenSignMarker>());
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("campfire_2", 1).Owning(0, "SnowFlake"));

    /// <summary>The line leads to the nest. He has run towards it with somebody in his arms who has got away, and looks where that one runs.</summary>
    [Fact]
    public void Who_stops_for_a_moment_in_a_hunt_sees_no_card() => WholeGame.Play([static game =>
    {
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind(ConstructionModel.HomeKey, out var nest));
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<HeroComponent>().Build().TryFirst(out var player));
        // The nest is his goal as well, which might open its sign sooner. Even so it has to wait.
        nest.Set(new QuestPointerTargetMarker { picture = "" });
        var (hero, stick, home) = (game.Get<HeroesModel>().LocationPlayer, World.Default.System<JoystickInputSystem>(), nest.Get<ConstructionComponent>().position);
        RoundWalk.Stand(home - new Vector3(0, 0, 45));
        TestInterface.Turn(60);
        for (var i = 0; i < 120 && Vector3.Distance(hero.Position, home) > 28; i++)
        {
            // Hunting and running go on together until he is within 28, so the hunt ends just as
            // he stops.
            player.Set(new HeroIsFishingMarker { activeRods = [] });
            stick.OnJoystickMove(Vector2.UnitY);
            TestInterface.Turn();
        }

        player.Remove<HeroIsFishingMarker>();
        stick.OnJoystickDrop();
        // After half a second he may still be looking round, and no card may come. By 210 turns he
        // has plainly stayed.
        TestInterface.Turn(30);
        Assert.False(nest.Has<OpenSignMarker>());
        TestInterface.Turn(180);
        Assert.True(nest.Has<OpenSignMarker>());
    }], content: "", beginning: new Beginning().With("upgrades", 2).Owning(30, "Money"));

    /// <summary>He has just held somebody there, and stands still for two seconds.</summary>
    [Theory]
    [InlineData(12, false, false)]
    [InlineData(3, false, true)]
    [InlineData(12, true, false)]
    public void Who_aims_near_a_building_sees_its_card_only_right_beside_it(float steps, bool isFull, bool isOpen) => WholeGame.Play([game =>
    {
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true)); // he holds nobody unless the test says so
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind("black_market", out var market));
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<HeroComponent>().Build().TryFirst(out var player));
        // The loop below ends when he is full, so it relies on the command adding cargo each time.
        // An unfull hero skips it.
        var hero = game.Get<HeroesModel>().LocationPlayer;
        while (isFull && !hero.IsFull) game.App.FlowContext.Execute(new PutCargoToHeroCommand(hero.Guid, "hopper", default, null));
        // The walls' smallest Z is their southern side, relative to the building. So 12 and 3 are
        // measured from the wall and not from the middle.
        RoundWalk.Stand(market.Get<ConstructionComponent>().position + new Vector3(0, 0, ConstructionLevelVisualSystem.WallsOf(market).Min.Z - steps));
        for (var i = 0; i < 30; i++)
        {
            player.Set(new HeroIsFishingMarker { activeRods = [] });
            TestInterface.Turn(1);
        }

        player.Remove<HeroIsFishingMarker>();
        // Two seconds after the hunt the card is open at 3 from the wall and shut at 12, and a
        // full load doesn't change the latter.
        TestInterface.Turn(120);
        Assert.Equal(isOpen, market.Has<OpenSignMarker>());
    }], content: "", beginning: new Beginning().With("upgrades", 3).With("black_market", 1));

    /// <summary>His arms reach the nest from there.</summary>
    [Theory]
    [InlineData(0, 5)]
    [InlineData(-22, 0)]
    public void Who_stops_where_he_sells_sees_what_he_can_buy(float x, float z) => WholeGame.Play([game =>
    {
        var hero = game.Get<HeroesModel>().LocationPlayer;
        // He is filled up away from the nest, so that he arrives there with everything still to
        // sell.
        RoundWalk.Stand(new Vector3(0, 0, -20));
        while (!hero.IsFull) game.App.FlowContext.Execute(new PutCargoToHeroCommand(hero.Guid, "hopper", default, null));
        TestInterface.Turn(1);
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind(ConstructionModel.HomeKey, out var nest));
        RoundWalk.Stand(new Vector3(x, 0, z));
        TestInterface.Turn(60);
        // The first half confirms that he really stands where his arms reach the nest. If that
        // range changed, the test would say so and not blame the sign.
        Assert.Equal((true, true), (ConstructionUnitSaleSystem.IsWithinArms(nest, new Vector3(x, 0, z)), nest.Has<OpenSignMarker>()));
    }], content: "", beginning: new Beginning().With("upgrades", 2).Owning(30, "Money"));

    /// <summary>At the edge of the field he stands too far from the market.</summary>
    [Fact]
    public void Who_taps_a_building_sees_its_sign_also_from_the_field_behind_it() => WholeGame.Play([static _ =>
    {
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind("black_market", out var market));
        // This is 32 north of the market, at (32, 40).
        var place = new Vector3(36, 0, 72);
        RoundWalk.Stand(place);
        for (var i = 0; i < 600; i++)
        {
            TestInterface.Turn(1);
            // Checked after each of the 600 turns, so a sign that opened for a moment would be
            // noticed too.
            Assert.False(market.Has<OpenSignMarker>());
        }

        // Does by hand what a tap would lead to: the market is called from where he stands, and
        // one turn later its sign has to be open.
        World.Default.System<ConstructionUiDynamicDataSystem>().Call(market, place);
        TestInterface.Turn(1);
        Assert.True(market.Has<OpenSignMarker>());
    }], content: "", beginning: new Beginning().With("upgrades", 3));

    /// <summary>He may want the next level. From behind the house the view goes down until that stands above the card.</summary>
    [Theory]
    [InlineData(34)]
    [InlineData(19)]
    public void Whoever_builds_sees_the_new_house_above_its_card(float way) => WholeGame.Play([_ =>
    {
        // The size is set before anything is measured, since house and card are compared on this
        // screen.
        ScreenLayers.Resize(540, 960);
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind("black_market", out var market));
        var place = new Vector3(32, 0, 40 + way);
        RoundWalk.Stand(place);
        TestInterface.Turn(60);
        // He stands 34 or 19 behind the market. Calling it opens the card without relying on his
        // nearness.
        World.Default.System<ConstructionUiDynamicDataSystem>().Call(market, place);
        TestInterface.Turn(30);
        Assert.True(market.Has<OpenSignMarker>());
        World.Default.Execute(new UpgradeConstructionCommand("black_market", 1));
        TestInterface.Turn(120);
        // The sign has to outlast the building, two seconds later, or there would be no card to
        // compare with.
        Assert.True(market.Has<OpenSignMarker>());
        var (house, card) = (SignRoom.BoxOf(market, Camera.Main!, ScreenLayers.Size)!.Value, ScreenLayers.Find("Building card")!.Value);
        // The box counts from the middle of the screen and the card from its top, so half the
        // height is added. The lower end of the house must then lie between the middle of the
        // screen and the card.
        Assert.InRange(house.To.Y + ScreenLayers.Size.Y / 2, ScreenLayers.Size.Y / 2, card.Top);
    }], content: "", beginning: new Beginning().With("upgrades", 4).Owning(900, "Money"));

    /// <summary>On both sides of the market lives prey, which he catches as he stands. Behind it is a hedge.</summary>
    [Theory]
    [InlineData(18, true, false, false)]
    [InlineData(20, true, false, true)]
    [InlineData(26, false, true, true)]
    [InlineData(59, true, false, true)]
    public void Who_catches_where_he_stands_sees_a_card_only_right_at_its_building_or_if_he_stays(float north, bool isGoal, bool isSoon, bool isOpen) => WholeGame.Play([_ =>
    {
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind("black_market", out var market));
        // Being the goal is set by hand for three of the four places. The one at 26, nearest to
        // the market, has to open quickly without it.
        if (isGoal) market.Set(new QuestPointerTargetMarker { picture = "" });
        // The market is at z = 40, so he stands 22, 20 or 14 south of it, or 19 north. At 22 the
        // sign stays shut to the end, and at 20 it opens for who stays.
        RoundWalk.Stand(new Vector3(32, 0, north));
        TestInterface.Turn(120);
        Assert.Equal(isSoon, market.Has<OpenSignMarker>());
        // These turns come on top of the first 120, so the second answer is for five seconds in
        // all.
        TestInterface.Turn(180);
        Assert.Equal(isOpen, market.Has<OpenSignMarker>());
    }], content: "", beginning: new Beginning().With("upgrades", 6).With("black_market", 2).With("spring", 2).Owning(0, "Money"));

    /// <summary>The den can be paid, and the wall of weaknesses beside it is locked until then. Whoever wants to know why goes right up to that.</summary>
    [Theory]
    [InlineData(219, "level_boss")]
    [InlineData(223, "weakness_boss")]
    public void Of_two_buildings_that_one_opens_right_at_which_he_stands_or_where_he_can_pay(float east, string opens) => WholeGame.Play([_ =>
    {
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true)); // he holds nobody
        // Four steps decide: at 219 the den speaks, and at 223 the wall, to which he has then come
        // close.
        RoundWalk.Stand(new Vector3(east, 0, -65));
        TestInterface.Turn(60);
        Assert.True(World.Default.Filter.With<ConstructionComponent>().With<OpenSignMarker>().Build().TryFirst(out var building));
        Assert.Equal(opens, building.Get<ConstructionComponent>().model.Key);
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).With("medal_shop", 1).Owning(6000, "Money"));

    /// <summary>He can pay for the crabs, the garden and the pond of the boss.</summary>
    [Fact]
    public void Of_what_can_be_built_in_a_new_land_one_thing_is_marked_at_a_time() => WholeGame.Play([static game =>
    {
        RoundWalk.Stand(new Vector3(180, 0, 0));
        TestInterface.Turn(60);
        var marked = new List<string>();
        // Goes through the buildings that have a mark and lie in his zone, and keeps those not yet
        // built, east of x = 100, whose mark is showing.
        foreach (var entity in World.Default.Filter.With<ConstructionComponent>().With<ConstructionNotifierComponent>().With<InLocationZoneMarker>().Build())
            if (entity.Get<ConstructionComponent>().model is { Lvl: 0, Pos.X: > 100 } model && entity.Get<ConstructionNotifierComponent>().notifierObject.Active) marked.Add(model.Key);
        // Compares the whole list, so a second mark fails the test just as a missing one does.
        Assert.Equal(["bot_shop"], marked);
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).Owning(6000, "Money"));

    /// <summary>He saves up to grow. The Root market costs 500: half of the first price, and little beside the next one.</summary>
    [Theory]
    [InlineData(2, 700, false)]
    [InlineData(3, 499, false)]
    [InlineData(3, 700, true)]
    public void What_he_has_never_built_is_marked_if_it_costs_little_beside_his_goal(int cocoon, int glowdust, bool isMarked) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        TestInterface.CollectAll();
        World.Default.Execute(new QuestReworkTrackCommand("Quest_Rocket_4_1", Track: true));
        RoundWalk.Stand(game.Get<ConstructionsModel>().Get("cocoon").Pos - new Vector3(18, 0, 8));
        TestInterface.Turn(60);
        // Makes sure that the cocoon is his goal, taken from the end of the way or else from its
        // place. Without that, the comparison of prices below would be about something else.
        Assert.Equal("cocoon", game.Get<GuidanceModel>().Own is { } goal ? (goal.End ?? goal.Place)?.Building : null);
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind("cave_market", out var market));
        // With 499 he is one short of the 500. With 700 he could pay at both levels of the cocoon,
        // so there it is the price of the goal that decides.
        Assert.Equal(isMarked, market.Get<ConstructionNotifierComponent>().notifierObject.Active);
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cocoon", cocoon).With("cave_market", 0).Owning(glowdust, "CaveMoney")
        .With(static data => data.Quests.Lookup.GetOrCreate("Quest_31", out _).QuestFinished.Value = true));

    /// <summary>
    /// He runs from 36 south of the nest until he is within 13, and has a third of a second after
    /// letting go before the card must be there.
    /// </summary>
    [Fact]
    public void Who_has_run_into_a_building_sees_its_card_once_he_lets_go() => WholeGame.Play([static game =>
    {
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind(ConstructionModel.HomeKey, out var nest));
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true)); // he holds nobody
        RoundWalk.Stand(new Vector3(-22, 0, -10));
        TestInterface.Turn(60);
        var stick = World.Default.System<JoystickInputSystem>();
        for (var i = 0; i < 90 && Vector3.Distance(game.Get<HeroesModel>().LocationPlayer.Position, nest.Get<ConstructionComponent>().position) > 13; i++)
        {
            stick.OnJoystickMove(Vector2.UnitY);
            TestInterface.Turn(1);
        }

        stick.OnJoystickDrop();
        TestInterface.Turn(20);
        Assert.True(nest.Has<OpenSignMarker>());
    }], content: "", beginning: new Beginning().With("upgrades", 2));

    [Fact]
    public void A_sign_closes_when_one_runs_on() => WholeGame.Play([static game =>
    {
        // About 16 from the nest, where the sign opens while he stands.
        RoundWalk.Stand(new Vector3(-30, 0, 12));
        TestInterface.Turn(60);
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind(ConstructionModel.HomeKey, out var nest) && nest.Has<OpenSignMarker>());
        var stick = World.Default.System<JoystickInputSystem>();
        // Runs east just until the sign shuts, with 30 turns as the limit, so that he doesn't get
        // far away.
        for (var i = 0; i < 30 && nest.Has<OpenSignMarker>(); i++)
        {
            stick.OnJoystickMove(Vector2.UnitX);
            TestInterface.Turn();
        }

        // He still counts as near, which shows that the sign shut because he ran and not because
        // he had left.
        Assert.Equal((true, false), (nest.Has<PlayerNearbyMarker>(), nest.Has<OpenSignMarker>()));
        stick.OnJoystickDrop();
        TestInterface.Turn(40);
        Assert.True(nest.Has<OpenSignMarker>()); // he can pay there
    }], content: "", beginning: new Beginning().With("upgrades", 2).Owning(100, "Money"));
}
