/*
 * Checks where the signs over the game world lie on the screen, what they say and when they give
 * way to one another. Every test hands WholeGame.Play one step, often with a beginning that sets
 * levels, money or a kept game. The step adds data to UiDynamicContext, mounts a widget, publishes
 * an event or places the hero; then it turns frames and reads the outcome from ScreenLayers.Find,
 * the WorldViewComponent entities, the scene or the data itself. Frames have to turn between cause
 * and check, as signs are built, moved and faded while they do. Several checks sit in loops that
 * skip frames without a sign, so a counter proves afterwards that they ran.
 */
using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Game.Tests;

/// <summary>
/// Three kinds of coordinates meet here. Camera.Main.ToViewport gives shares of the screen with Y
/// growing upwards. Rectangles from ScreenLayers have Y growing downwards, so a height is turned by
/// (1 - y) * Size.Y. The `at` of a view counts from the middle of the screen, also downwards: (x -
/// 0.5, 0.5 - y) * Size. On a screen of 540 by 960 the viewport point (0.5, 0.75) is (270, 240)
/// among rectangles and (0, -240) as `at`.
/// </summary>
public class WorldUiTests
{
    /// <summary>The creature of the hamlet drains 60 a second, its units have 30.</summary>
    [Theory]
    [InlineData(0, 0.3f, 0, false, true, null)]
    [InlineData(0, 5, 1, false, true, null)] // a label counts up to its time, not with it
    [InlineData(0, 20, -1, false, true, null)]
    [InlineData(-29, 0.3f, 1, false, false, null)]
    [InlineData(-29.97f, 0.3f, -1, true, false, "33.3%")]
    [InlineData(-29.997f, 0.3f, -1, true, false, "33.33%")]
    [InlineData(-30, 0.3f, -1, true, false, "33.33%")] // it can't catch at all
    public void The_bar_of_a_unit_says_how_hard_it_is_to_catch(float speed, float leastSeconds, int label, bool isSlow, bool isVeryFast, string? percent) => WholeGame.Play([game =>
    {
        // The two limits of complexityLabel part the catching time into label 0 below 5 seconds,
        // label 1 from 5 up to 20, and -1 from 20 on. At speed 0 the 30 health last 30 / 60 = 0.5
        // seconds: a least time of 0.3 leaves that at label 0, while least times of 5 and 20 take
        // its place and give 1 and -1.
        var unit = game.Get<UnitsModel>().Get("hopper");
        (unit.Def.complexityLabel, unit.Def.minCatchTimeSeconds) = ([5, 20], leastSeconds);
        // The boost is added to the hero's own speed. As -30 brings the drain of 60 to nothing, a
        // point is worth 2 a second: -29 leaves 2 a second, so 30 health last 15 seconds and get
        // label 1, and -29.97 leaves 0.06, which takes 500 seconds and counts as slow.
        game.Get<HeroesModel>().LocationPlayer.Boosts.RegisterAdditiveValue(Lifetime.Eternal, HeroParameter.CatchingSpeed, speed, BoostInfos.Initial);

        var data = new UnitHealthBarUiDynamicData(Lifetime.Eternal) { UnitKey = "hopper", Health = 10, MaxHealth = 30 };
        // Mounted in an app of its own instead of through UiDynamicContext, because Root then
        // gives the state, whose label and flags can be compared directly.
        var bar = (UnitHealthBarState)new WidgetApp(new UnitHealthBarWidget(data), game.Lifetime).Root;
        Frame.Turn(1);
        Assert.Equal((label, isSlow, isVeryFast), (bar.LabelIndex, bar.SlowCatching, bar.VeryFastCatching));
        // A null in the row means that the percentage isn't checked, not that it must be missing.
        // The expected text is the health left, 10 of 30, with one more decimal where the catch is
        // slower.
        if (percent is not null) Assert.NotNull(ScreenLayers.Find(percent));
    }]);

    [Fact]
    public void Signs_follow_their_things_and_go_with_them() => WholeGame.Play([game =>
    {
        var context = game.Get<UiDynamicContext>();
        var data = new HeroExperienceEffectDynamicData(Lifetime.Eternal) { Experience = 77, Multiplier = 1, Scale = 1 };
        var late = new HeroExperienceEffectDynamicData(Lifetime.Eternal) { Experience = 88, Multiplier = 1.5, Scale = 1 };
        context.Add(data);
        Frame.Turn(0.1);
        Frame.Turn(0.1);
        // The assignment is also the argument, so the data has moved before AssertIsAt turns its
        // frame and compares the sign with the same position.
        AssertIsAt(data.WorldPos = new Vector3(16, 0, 5)); // not before the face of the creature
        AssertIsAt(data.WorldPos = new Vector3(-16, 4, 12));
        data.WorldPos = new Vector3(24, 0, 5);
        Frame.Turn(0);
        // Far to the east the sign may not stay centred on its point: its middle has to be moved
        // more than 10 units to the left of it.
        Assert.True(ScreenLayers.Find("Gain")!.Value.MidX < Camera.Main!.ToViewport(data.WorldPos).X * ScreenLayers.Size.X - 10, "Its end lies below the buttons at the edge");

        context.Add(late);
        Frame.Turn(0.1);
        Assert.NotNull(ScreenLayers.Find("x1.5")); // a view of its own
        // Taken away while it still plays, so its view must go at once while the view of the other
        // data stays.
        context.Remove(data);
        Frame.Turn(0.1);
        Assert.Null(ScreenLayers.Find("+77"));
        Assert.NotNull(ScreenLayers.Find("+88"));
        for (var i = 0; i < 10; i++) Frame.Turn(0.1);
        // The removed data never reached its end and keeps IsPlayed false. The late one has had
        // twelve turns of 0.1 by now, 1.2 seconds, and must have finished within them.
        Assert.Equal((false, true), (data.IsPlayed, late.IsPlayed));

        // Turns a frame of zero seconds, so that the sign takes up the new position without
        // playing on, then compares both. Sideways it may be 1 unit off; in height it may stand up
        // to 140 units above the point, since it rises as it plays.
        void AssertIsAt(Vector3 position)
        {
            Frame.Turn(0);
            var seen = Camera.Main!.ToViewport(position) * new Vector3(ScreenLayers.Size, 0);
            var sign = ScreenLayers.Find("Gain")!.Value;
            Assert.Equal(seen.X, sign.MidX, 1f);
            Assert.InRange(ScreenLayers.Size.Y - seen.Y - sign.MidY, -1, 140); // on its way up
        }
    }]);

    [Fact]
    public void What_is_gained_at_the_creatures_feet_rises_over_its_head() => WholeGame.Play([static game =>
    {
        var hero = game.Get<HeroesModel>().LocationPlayer.Position;
        var data = new HeroExperienceEffectDynamicData(Lifetime.Eternal) { Experience = 77, Multiplier = 1, Scale = 1, WorldPos = hero + new Vector3(3, 0, -4) };
        game.Get<UiDynamicContext>().Add(data);
        var seen = 0;
        // The turn stands in the loop's last part, so `continue` also moves the game on. The loop
        // runs until the effect itself sets IsPlayed, and its first pass comes before any frame
        // has been turned for the data.
        for (; !data.IsPlayed; Frame.Turn(1 / 60d))
        {
            if (ScreenLayers.Find("Gain") is not { Width: > 0 } gain) continue; // not in its place yet
            // A point 10 above the ground and 5 before the hero, turned into a height on the
            // screen. Y grows downwards there, so a smaller MidY means that the sign is higher
            // than the eyes.
            var eyes = (1 - Camera.Main!.ToViewport(hero + new Vector3(0, 10, -5)).Y) * ScreenLayers.Size.Y;
            Assert.True(gain.MidY < eyes, $"{gain} at {eyes}");
            seen++;
        }

        // Without this the test would also pass if the sign had never been found. More than 20
        // frames at 60 a second are over a third of a second of real checks.
        Assert.True(seen > 20);
    }]);

    /// <summary>It rises from beside the card's lower edge, or from behind it.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(12)]
    [InlineData(30)]
    public void What_was_sold_is_never_read_through_a_card(float height) => WholeGame.Play([game =>
    {
        ScreenLayers.Resize(540, 960);
        var nest = game.Get<ConstructionsModel>().Get(ConstructionModel.HomeKey);
        // At nine tenths of the radius he is still inside the ring of the building, on its south
        // side, and the 240 turns that follow give the card time to open and settle before
        // anything is sold.
        RoundWalk.Stand(nest.Pos - nest.Radius * 0.9f * Vector3.UnitZ);
        TestInterface.Turn(240);
        var data = new SaleSumUiDynamicData(Lifetime.Eternal) { WorldPos = nest.Pos + new Vector3(0, height, 0), Sums = [("Money", 3530), ("Shell", 314)] };
        game.Get<UiDynamicContext>().Add(data);
        var seen = 0;
        for (; !data.IsPlayed; Frame.Turn(1 / 60d))
        {
            // Besides a sum without width, one whose upper edge is still under the lower edge of
            // the screen is left out, as nobody can see it there.
            if (ScreenLayers.Find("Sum") is not { Width: > 0 } sum || sum.Top > ScreenLayers.Size.Y) continue; // not in its place yet
            // Find gives null for what isn't shown, and .Value would then throw; so the card also
            // has to stay open for as long as the sum can be seen.
            Assert.False(sum.IntersectsWith(ScreenLayers.Find("content")!.Value), $"{sum}");
            seen++;
        }

        Assert.True(seen > 60);
    }], content: "", beginning: new Beginning().With("upgrades", 4).Owning(100000, "Money"));

    /// <summary>Whoever is small stands before large buildings, whose signs are high above the picture.</summary>
    [Theory]
    [InlineData(0, 90, 0)]
    [InlineData(-150, 0, 0)]
    [InlineData(0, 0, -120)]
    public void The_button_of_a_sign_can_always_be_reached(float east, float up, float north) => WholeGame.Play([game =>
    {
        // The rows put the sign far above, far to the west and far to the south, where its own
        // place would lie outside the picture. The button has to be drawn back to where it can be
        // tapped.
        game.Get<UiDynamicContext>().Add(new ConstructionUiDynamicData(Lifetime.Eternal) { ConstructionKey = "winter_base", Scale = 1, WorldPos = new Vector3(east, up, north) });
        // Enough for the price of 30 that the button shows. The scope is closed at the end of this
        // statement, before the frames turn in which the sign reads the money.
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Get(CurrencyKeys.Money).Amount.Value = 50;
        for (var i = 0; i < 10; i++) Frame.Turn(0.1);
        var button = ScreenLayers.Find("30")!.Value;
        Assert.True(button.Left >= 0 && button.Right <= ScreenLayers.Size.X && button.Top >= 0 && button.Bottom <= ScreenLayers.Size.Y, $"{button}");
        TestInterface.Tap("30");
        // Lying within the screen isn't enough: level 1 shows that the tap reached the button and
        // bought the building.
        Assert.Equal(1, game.Get<ConstructionsModel>().Get("winter_base").Lvl);
    }]);

    /// <summary>Whoever walks on, or hands in a quest meanwhile, finds its price where it was, and sees himself.</summary>
    [Fact]
    public void From_all_sides_the_price_of_a_building_stands_at_one_place() => WholeGame.Play([static game =>
    {
        ScreenLayers.Resize(540, 960);
        var nest = game.Get<ConstructionsModel>().Get(ConstructionModel.HomeKey);
        var seen = new List<Vector2>();
        foreach (var side in (Vector3[])[Vector3.UnitX, -Vector3.UnitX, Vector3.UnitZ, -Vector3.UnitZ])
        {
            // From each of the four sides he stands at nine tenths of the radius, near the edge
            // but inside, so the same card opens while hero and camera are elsewhere.
            RoundWalk.Stand(nest.Pos + nest.Radius * 0.9f * side);
            TestInterface.Turn(240);
            Assert.True(World.Default.Filter.With<PlayerHeroMarker>().Build().TryFirst(out var player));
            var (price, feet) = (ScreenLayers.Find("costButton")!.Value, Camera.Main!.ToViewport(player.Get<PositionComponent>().position));
            seen.Add(new Vector2(price.MidX, price.MidY));
            // Top is measured downwards, so the card has to begin more than 100 units below the
            // feet of the hero.
            Assert.True(ScreenLayers.Find("content")!.Value.Top > (1 - feet.Y) * ScreenLayers.Size.Y + 100, $"It covers the creature from {side}"); // its arms hang down
        }

        // All places are held against the first one. Each may be 1 unit away from it, so two
        // others could differ by up to 2.
        Assert.All(seen, place => Assert.InRange(Vector2.Distance(place, seen[0]), 0, 1));
    }], content: "", beginning: new Beginning().With("upgrades", 4).Owning(100000, "Money"));

    /// <summary>One who stands behind the market sees whether the blossoms are worth the way.</summary>
    [Fact]
    public void A_sign_leaves_the_field_behind_it_free() => WholeGame.Play([static game =>
    {
        ScreenLayers.Resize(540, 960);
        RoundWalk.Stand(new Vector3(32, 0, 54));
        TestInterface.Await("content"); // he catches somebody there first
        var seen = Camera.Main!.ToViewport(game.Get<UnitZonesModel>().Get("blossoms").Pos);
        var sign = ScreenLayers.Find("content")!.Value;
        // The viewport's height is turned before the test, since the rectangle of the card counts
        // from the top. The point is the middle of the zone, not its whole area.
        Assert.False(sign.Contains(seen.X * ScreenLayers.Size.X, (1 - seen.Y) * ScreenLayers.Size.Y), $"{sign} {seen}");
    }], content: "", beginning: new Beginning().With("upgrades", 4).With("black_market", 2));

    [Theory]
    [InlineData(10, false, 1)]
    [InlineData(-10, false, 2)]
    [InlineData(10, true, 0)]
    [InlineData(-10, true, 1)]
    public void Of_two_prices_at_one_place_one_is_seen_and_none_below_what_a_catch_has_paid(float east, bool isPaid, int seen) => WholeGame.Play([game =>
    {
        var signs = game.Get<UiDynamicContext>();
        signs.Add(new UnitCurrencyIconUiDynamicData { CurrencyKey = "Money", Amount = 77, Scale = 1, WorldPos = new Vector3(10, 0, 12) });
        // The first price stands at east 10, so a row with 10 puts the second sign on the same
        // spot and a row with -10 puts it 20 away. Two prices on one spot leave one, apart both
        // stay; a paid amount on the spot hides the price, and one further away leaves it alone.
        if (isPaid) signs.Add(new UnitCurrencyEffectUiDynamicData(game.Lifetime) { CurrencyKey = "Money", Amount = 50, IsLoad = true, WorldPos = new Vector3(east, 0, 12) });
        else signs.Add(new UnitCurrencyIconUiDynamicData { CurrencyKey = "Money", Amount = 77, Scale = 1, WorldPos = new Vector3(east, 0, 12) });
        for (var i = 0; i < 10; i++) Frame.Turn(0.1);
        var shown = 0;
        // What counts is a view for sale that is more than half opaque. The paid amount isn't
        // among them: the row with -10 and true expects 1, which is the price.
        foreach (var view in World.Default.Filter.With<WorldViewComponent>().Build())
            if (view.Get<WorldViewComponent>() is { isForSale: true, transform.Opacity: > 0.5f }) shown++;
        Assert.Equal(seen, shown);
    }]);

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_price_makes_way_for_the_word_over_an_animal(bool hasWord) => WholeGame.Play([game =>
    {
        RoundWalk.Stand(new Vector3(26, 0, -20)); // nobody is in reach, all are seen
        Assert.True(World.Default.Filter.With<UnitComponent>().With<PlayerNearbyMarker>().Build().TryFirst(out var animal));
        var price = new UnitCurrencyIconUiDynamicData { CurrencyKey = "Money", Amount = 77, Scale = 1 };
        game.Get<UiDynamicContext>().Add(price);
        for (var i = 0; i < 90; i++)
        {
            // Done anew in every frame, because the animal may move, and the price has to stay at
            // the place where its health bar would be.
            price.WorldPos = UnitAsideComponent.PositionOf(animal) + animal.Get<UnitComponent>().healthBarOffset;
            // Renewed in every frame as well, so that `until` stays a second ahead of the clock
            // and the word can't run out before the check.
            if (hasWord) animal.Set(new UnitSlippedMarker { reason = SlipReason.OutsideRed, until = Clock.Time + 1 });
            Frame.Turn(1 / 60d);
        }

        // Other prices may be in the picture, so a view counts only if its target lies within 2 of
        // this price. Without the word it must be seen, with it hidden.
        var isSeen = false;
        foreach (var view in World.Default.Filter.With<WorldViewComponent>().Build())
            isSeen |= view.Get<WorldViewComponent>() is { isForSale: true, transform.Opacity: > 0.5f } shown && Vector3.Distance(shown.targetFunc(), price.WorldPos) < 2;
        Assert.Equal(!hasWord, isSeen);
    }]);

    /// <summary>From the bridge below it, where its sign would have to stand beside its ring, to the ring itself.</summary>
    [Fact]
    public void What_is_for_sale_is_seen_or_not_but_never_stays_half_there() => WholeGame.Play([static _ =>
    {
        var (ring, seen, views) = (RoundWalk.Sell("bubbles", 8000), 0, World.Default.Filter.With<WorldViewComponent>().Build());
        // Eleven stops, from 70 south of the ring to 20, each with 45 frames or three quarters of
        // a second, in which a fade that has begun must come to its end.
        for (var south = 70; south >= 20; south -= 5)
        {
            RoundWalk.Stand(ring - new Vector3(0, 0, south));
            for (var i = 0; i < 45; i++) Frame.Turn(1 / 60d);
            foreach (var view in views)
            {
                if (view.Get<WorldViewComponent>() is not { isForSale: true, transform.Opacity: var opacity }) continue;
                // Compared exactly and not with a tolerance: an opacity of 0.98 after the wait
                // would mean that the sign is stuck between shown and hidden.
                Assert.True(opacity is 0 or 1, $"{opacity} from {south}");
                if (opacity == 1) seen++;
            }
        }

        // A sign that stays hidden at every stop would satisfy the check above, so it must have
        // been fully visible at least once.
        Assert.True(seen > 0);
    }], content: "", beginning: new Beginning().BehindEastGate().With("upgrades", 9).With("spring", 5).With("burrow", 5).With(static data => data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true));

    /// <summary>Who is hurt by fog sees what he has left and what the way out costs.</summary>
    [Fact]
    public void The_price_of_fog_stands_beside_the_creature_and_its_bar() => WholeGame.Play([static game =>
    {
        var (hero, seen, views) = (game.Get<HeroesModel>().LocationPlayer, 0, World.Default.Filter.With<WorldViewComponent>().Build());
        for (var east = 284; east <= 298; east += 2)
        {
            RoundWalk.Stand(new Vector3(east, 0, 0));
            for (var i = 0; i < 60; i++) Frame.Turn(1 / 60d);
            foreach (var view in views)
            {
                // TryGet instead of Get, as an entity may have lost its view by now. A view can be
                // fully opaque and still be put at OutOfSight, which means that it isn't on the
                // screen; such a one has no place to be measured.
                if (!view.TryGet<WorldViewComponent>(out var shown) || shown is not { rank: SignRank.Fog, transform: { Opacity: 1 } price } || price.at == WorldViewUpdateSystem.OutOfSight) continue; // one may have gone at the end of the frame
                seen++;
                foreach (var height in (float[])[8, 24]) // his face, and his bar
                {
                    var own = Camera.Main!.ToViewport(hero.Position + Vector3.UnitY * height);
                    // The distance from the middle of the price to the point, less half its size,
                    // is the gap to its edge; a negative value lies within its extent on that
                    // axis. A price 100 wide whose middle is 120 to the side leaves 120 - 50 = 70,
                    // which is enough by itself.
                    var away = Vector2.Abs(price.at - new Vector2(own.X - 0.5f, 0.5f - own.Y) * ScreenLayers.Size) - price.Size / 2;
                    Assert.True(away.X > 60 || away.Y > 10, $"{away} from {east}");
                }
            }
        }

        Assert.True(seen > 0);
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")).With(static data =>
    {
        // The kept game is changed before it is played: these cells are locked again, so that
        // there is fog with a price where he walks.
        foreach (var cell in (ReadOnlySpan<int>)[8, 13, 18]) data.FogAreas.Lookup.Get("steps_fog").SetCellUnlocked(cell, false);
    }));

    /// <summary>To "Pay there!" the line leads him into the middle of the ring.</summary>
    [Theory]
    [InlineData(0, 0)]
    [InlineData(-3, 1)]
    [InlineData(2, 3)]
    public void Who_stands_in_a_ring_that_is_for_sale_reads_its_price(float east, float north) => WholeGame.Play([_ =>
    {
        // Sell gives back the position of the ring, and the offsets of the rows keep him within a
        // few steps of its middle.
        RoundWalk.Stand(RoundWalk.Sell("bubbles", 8000) + new Vector3(east, 0, north));
        for (var i = 0; i < 90; i++) Frame.Turn(1 / 60d);
        var isSeen = false;
        // Being opaque isn't enough here either: the sign must also have a place on the screen,
        // not OutOfSight.
        foreach (var view in World.Default.Filter.With<WorldViewComponent>().Build())
            isSeen |= view.Get<WorldViewComponent>() is { rank: SignRank.Ring, transform: { Opacity: 1 } price } && price.at != WorldViewUpdateSystem.OutOfSight;
        Assert.True(isSeen);
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).KnowingSteps().Owning(8000, "Money").With(static data => data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true));

    /// <summary>Whoever stands on the site, or behind it, or between others, sees at its foot whose card he reads.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(14)]
    public void The_building_whose_card_is_open_is_lit(float north) => WholeGame.Play([game =>
    {
        // Both buildings are visited in one run, so the light has to move on from the first to the
        // second and not merely appear.
        foreach (var key in new[] { "hero_skins", "spring" })
        {
            var place = game.Get<ConstructionsModel>().Get(key).Pos;
            RoundWalk.Stand(place + new Vector3(0, 0, north));
            TestInterface.Turn(60);
            var light = Scenes.Find("Open building")!.Transform.Position;
            Assert.InRange(Vector3.Distance(light, place), 0, 0.5f);
        }

        // Away from both sites no card is open, and the light has to be gone from the scene, not
        // just left behind at the last building.
        RoundWalk.Stand(game.Get<UnitZonesModel>().Get("blossoms").Pos);
        TestInterface.Turn(60);
        Assert.Null(Scenes.Find("Open building"));
    }], content: "", beginning: new Beginning().With("upgrades", 8).With("spring", 3).Owning(2440, "Money"));

    [Fact]
    public void Signs_of_unknown_things_stay_empty() => WholeGame.Play([static game =>
    {
        var context = game.Get<UiDynamicContext>();
        // Neither key belongs to anything in the game. Building and turning such signs must
        // neither throw nor leave a warning.
        context.Add(new UnitHealthBarUiDynamicData(Lifetime.Eternal) { UnitKey = "nobody", Health = 10, MaxHealth = 30 });
        context.Add(new ConstructionUiDynamicData(Lifetime.Eternal) { ConstructionKey = "nothing", Scale = 1 });
        for (var i = 0; i < 10; i++) Frame.Turn(0.1);
        Assert.Empty(game.Warnings);
    }]);

    /// <summary>No building has these now.</summary>
    [Theory]
    [InlineData("LockedConstruction", "Not yet")]
    [InlineData("OpenMinigameDebug", "Fly")]
    public void Signs_that_wait_for_a_building_say_what_they_are_for(string sign, string words) => WholeGame.Play([game =>
    {
        // The Portal lends its place to a kind of sign that no building uses. The key is changed
        // before the data is added, so that the sign is chosen by the new one.
        game.Get<ConstructionsModel>().Get("Portal").Def.worldUiKey = sign;
        game.Get<UiDynamicContext>().Add(new ConstructionUiDynamicData(Lifetime.Eternal) { ConstructionKey = "Portal", Scale = 1, WorldPos = game.Get<HeroesModel>().LocationPlayer.Position });
        for (var i = 0; i < 10; i++) Frame.Turn(0.1);
        Assert.NotNull(ScreenLayers.Find(words));
    }], content: "");

    [Theory]
    [InlineData(0, false)]
    [InlineData(6, true)]
    public void Nobody_is_led_through_a_door_to_what_is_locked(int cocoon, bool canGo) => WholeGame.Play([game =>
    {
        game.Get<UiDynamicContext>().Add(new ConstructionUiDynamicData(Lifetime.Eternal) { ConstructionKey = "laboratory_door", Scale = 1, WorldPos = game.Get<HeroesModel>().LocationPlayer.Position });
        for (var i = 0; i < 10; i++) Frame.Turn(0.1);
        // Exactly one of the two texts may be there: the way in with cocoon level 6, or what is
        // still missing with level 0.
        Assert.Equal((canGo, !canGo), (ScreenLayers.Find("Go") is not null, ScreenLayers.Find("Grow to 55%") is not null));
    }], content: "", beginning: new Beginning().With("cocoon", cocoon));

    /// <summary>Whoever has woken it wants to step in.</summary>
    [Theory]
    [InlineData("Frostcap", "Lightning wakes it", false)]
    [InlineData("Underroot", "To Underroot", true)]
    public void The_portal_leads_to_Underroot_once_it_is_awake(string kept, string words, bool isAwake) => WholeGame.Play([game =>
    {
        RoundWalk.Stand(game.Get<ConstructionsModel>().Get("Portal").Pos - 17 * Vector3.UnitZ);
        // Looks after every turn and stops as soon as the words are there; 600 turns are the
        // limit, after which the next line fails.
        for (var i = 0; i < 600 && ScreenLayers.Find(words) is null; i++) TestInterface.Turn(1);
        Assert.Equal((true, isAwake), (ScreenLayers.Find(words) is not null, ScreenLayers.Find("Go") is not null));
        if (!isAwake) return;
        TestInterface.Turn(24); // nobody reads it and taps faster
        TestInterface.Tap("Go");
        // Travelling takes a while, so he is given up to 60 times 30 turns and the loop ends early
        // on arrival. The comparison after it tells arrival from running out of turns.
        for (var i = 0; i < 60 && game.Data.CurrentLocationZone.Value != CoreConstants.LocationZones.WORLD_3; i++) TestInterface.Turn(30);
        Assert.Equal(CoreConstants.LocationZones.WORLD_3, game.Data.CurrentLocationZone.Value);
    }], content: "", beginning: new Beginning(KeptGame.Read(kept)));

    /// <summary>Who comes to the second opening of a place isn't sent for a level that nobody counts.</summary>
    [Fact]
    public void A_gate_names_what_must_be_earned_whichever_opening_it_is() => WholeGame.Play([static game =>
    {
        // Gives the gate a level index for which a sign could ask for star level 2. The check
        // below wants the missing Coins named instead, and that text absent.
        game.Get<ZoneLevelsModel>().Get("steps_2").Def.levelIndex = 1;
        game.Get<UiDynamicContext>().Add(new GateUiDynamicData(Lifetime.Eternal) { AchieveKey = "", ZoneLevelKey = "steps_2", WorldPos = game.Get<HeroesModel>().LocationPlayer.Position });
        for (var i = 0; i < 10; i++) Frame.Turn(0.1);
        Assert.NotNull(ScreenLayers.Find("Earn 6.50K more Coins"));
        Assert.Null(ScreenLayers.Find("Opens at star level 2"));
    }], content: "");

    /// <summary>Wherever he has caught somebody.</summary>
    [Theory]
    [InlineData(0, 0), InlineData(-7, 6), InlineData(5, -8)]
    public void Experience_stands_beside_what_goes_into_the_load(float east, float north) => WholeGame.Play([game =>
    {
        var hero = game.Get<HeroesModel>().LocationPlayer.Position;
        game.Get<UiDynamicContext>().Add(new UnitCurrencyEffectUiDynamicData(Lifetime.Eternal) { CurrencyKey = "Money", Amount = 711, IsLoad = true, WorldPos = hero + 12 * Vector3.UnitY });
        // The experience comes by its event and not as ready data, so the place that the game
        // itself chooses for the sign is tested against the amount 12 above the hero.
        World.Default.PublishNextFrame(new ExpAddedEvent(77, hero + new Vector3(east, 0, north), 1));
        var seen = 0;
        for (var i = 0; i < 90; i++)
        {
            Frame.Turn(1 / 60d);
            // The two signs needn't appear together. Frames count only while both have a width,
            // and more than 20 of the 90 must do so.
            if (ScreenLayers.Find("+77") is not { Width: > 0 } gain || ScreenLayers.Find("711") is not { Width: > 0 } load) continue;
            Assert.False(gain.IntersectsWith(load), $"{gain} lies on {load}");
            seen++;
        }

        Assert.True(seen > 20);
    }]);

    /// <summary>However small the creature is.</summary>
    [Theory]
    [InlineData(1), InlineData(0.4f)]
    public void What_a_blow_takes_never_lies_on_the_health_or_on_the_words_above_it(float scale) => WholeGame.Play([game =>
    {
        TestInterface.Turn(600); // nobody speaks any more
        var (context, place) = (game.Get<UiDynamicContext>(), game.Get<HeroesModel>().LocationPlayer.Position);
        context.Add(new PlayerHealthUiDynamicData(Lifetime.Eternal) { Health = 50, MaxHealth = 100, IsShaken = true, Scale = scale, WorldPos = place });
        TestInterface.Turn(30);
        // Makes sure that the shaken health sign with its words really stands there before the
        // blow is added; otherwise there would be nothing for the loss to avoid.
        Assert.NotNull(ScreenLayers.Find(LocalizationService.Localize("KEEP_MOVING")));
        var blow = new DamageEffectDynamicData(Lifetime.Eternal) { Damage = 35, Scale = scale, WorldPos = place };
        context.Add(blow);
        var seen = 0;
        // The check covers the whole flight, from the first frame in which the loss has a width
        // until the data says that it is played, and not just its end.
        for (; !blow.IsPlayed; Frame.Turn(1 / 60d))
        {
            if (ScreenLayers.Find("-35") is not { Width: > 0 } loss) continue;
            var health = ScreenLayers.Find("playerHealth")!.Value;
            Assert.False(loss.IntersectsWith(health), $"{loss} lies on {health}");
            seen++;
        }

        Assert.True(seen > 20);
    }]);

    /// <summary>The panel of the load counts it, too.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_a_catch_adds_to_the_load_never_lies_on_an_animals_health(bool isHeldBehindHim) => WholeGame.Play([game =>
    {
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<HeroComponent>().Build().TryFirst(out var player));
        var head = player.Get<HeroComponent>().position + new Vector3(0, 20, 0);
        // The bar is put 20 above the hero, over his head, where the gain of the catch would
        // appear. Without it the same catch has to show its 77, which proves that the events do
        // lead to a sign.
        if (isHeldBehindHim) game.Get<UiDynamicContext>().Add(new UnitHealthBarUiDynamicData(Lifetime.Eternal) { UnitKey = "hopper", Health = 10, MaxHealth = 30, WorldPos = head, Scale = 1 });
        TestInterface.Turn(30);
        World.Default.PublishNextFrame(new HeroCollectCurrencyEventData("Money", 77, true));
        World.Default.PublishNextFrame(new UnitEatenEvent("hopper", player, default, disableEffects: true));
        TestInterface.Turn(20);
        Assert.Equal(isHeldBehindHim, ScreenLayers.Find("77") is null);
    }]);

    /// <summary>Before the creature's face there is no room over it.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(5)]
    public void The_bar_of_who_is_held_before_the_face_hangs_at_his_feet_also_if_he_flies(int height) => WholeGame.Play([game =>
    {
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<HeroComponent>().Build().TryFirst(out var player));
        var feet = player.Get<HeroComponent>().position + new Vector3(0, height, -9);
        // WorldPos is 7 above the feet and Feet tells how high these are over the ground, so for
        // the flying one the bar must go by 5 and not by the ground.
        game.Get<UiDynamicContext>().Add(new UnitHealthBarUiDynamicData(Lifetime.Eternal) { UnitKey = "hopper", Health = 10, MaxHealth = 30, WorldPos = feet + new Vector3(0, 7, 0), Feet = height, Scale = 1 });
        TestInterface.Turn(60);
        var bars = new List<WorldViewComponent>();
        foreach (var view in World.Default.Filter.With<WorldViewComponent>().Build())
            if (view.Get<WorldViewComponent>() is { keepsApart: true } bar) bars.Add(bar);
        // Single also demands that just one bar keeps apart. The difference grows downwards, so
        // -30 to 0 means level with the feet on the screen or up to 30 units higher.
        var below = Assert.Single(bars).transform.at.Y - (0.5f - Camera.Main!.ToViewport(feet).Y) * ScreenLayers.Size.Y;
        Assert.InRange(below, -30, 0);
    }]);

    /// <summary>Over his head he reads his health then.</summary>
    [Fact]
    public void In_a_fight_no_experience_rises() => WholeGame.Play([static game =>
    {
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().Build().TryFirst(out var player));
        // The order matters: the first pass shows that experience does rise in peace and then
        // vanishes within 4 turns of a blow. The second strikes first, and 60 turns later the
        // fight must still hold the sign back.
        foreach (var isFighting in new[] { false, true })
        {
            if (isFighting) World.Default.PublishNextFrame(new HeroDamageRequestedEvent(player, default, 3, ignoreResist: true, visualEffect: true));
            TestInterface.Turn(60);
            World.Default.PublishNextFrame(new ExpAddedEvent(77, player.Get<HeroComponent>().position, 1));
            TestInterface.Turn(20);
            Assert.Equal(isFighting, ScreenLayers.Find("+77") is null);
            if (isFighting) continue;
            World.Default.PublishNextFrame(new HeroDamageRequestedEvent(player, default, 3, ignoreResist: true, visualEffect: true));
            TestInterface.Turn(4);
            Assert.Null(ScreenLayers.Find("+77")); // the blow is counted there
        }
    }]);

    /// <summary>Crabs hunt while he stands somewhere else.</summary>
    [Theory]
    [InlineData(true), InlineData(false)]
    public void Experience_rises_only_over_who_has_caught_something(bool isOwn) => WholeGame.Play([game =>
    {
        World.Default.Execute(new CreateConfiguredBotCommand("catcher", "bot_catcher"));
        TestInterface.Turn(60);
        var heroes = game.Get<HeroesModel>();
        var shown = game.Get<UiDynamicContext>().Get<HeroExperienceEffectDynamicData>(game.Lifetime, static data => new HeroExperienceEffectWidget(data));
        // The catch happens at the player's own position in both rows, so nothing but the Guid of
        // the catcher decides whether a sign may rise.
        World.Default.Execute(new CatchUnitByHeroCommand(isOwn ? heroes.LocationPlayer.Guid : "catcher", "meadow", heroes.LocationPlayer.Position));
        TestInterface.Turn(5);
        Assert.Equal(isOwn, shown.Value.Count > 0);
    }], content: "");

    /// <summary>Whoever hunts reads them all the time, whoever rests only now and then.</summary>
    [Fact]
    public void Gains_without_a_pause_come_less_often_to_who_rests_and_all_vanish() => WholeGame.Play([static game =>
    {
        var shown = game.Get<UiDynamicContext>().Get<HeroExperienceEffectDynamicData>(game.Lifetime, static data => new HeroExperienceEffectWidget(data));
        // Under a steady stream of events the first 2.5 seconds bring 3 or 4 signs, nearly one and
        // a half a second. After 1.5 more seconds that aren't judged, 12 seconds may bring no more
        // than 4, so the pauses have grown to 3 seconds or longer.
        Assert.InRange(CountSigns(2.5), 3, 4);
        CountSigns(1.5);
        Assert.InRange(CountSigns(12), 2, 4);
        // No more events come now, and 1.5 seconds must be enough for the last signs to leave the
        // list.
        for (var i = 0; i < 90; i++) Frame.Turn(1 / 60d);
        Assert.Empty(shown.Value);

        // Publishes experience in every frame and adds up how much the list of signs grows from
        // one frame to the next. Signs that go don't lower the sum, and those left from an earlier
        // call are in `before` already and aren't counted again.
        int CountSigns(double seconds)
        {
            var (signs, before) = (0, shown.Value.Count);
            for (var i = 0; i < seconds * 60; i++)
            {
                World.Default.PublishNextFrame(new ExpAddedEvent(77, default, 1));
                Frame.Turn(1 / 60d);
                signs += Math.Max(shown.Value.Count - before, 0);
                before = shown.Value.Count;
            }

            return signs;
        }
    }]);

    [Theory]
    [InlineData(3, true)]
    [InlineData(9, false)]
    public void Flying_icons_wait_a_little_for_places_that_are_drawn_late(int frames, bool isFound) => WholeGame.Play([game =>
    {
        var (from, to) = (new ViewPositionRegistry(), new ViewPositionRegistry());
        to.Set("Money", Vector3.One);
        var coin = new DelayedCurrencyUiDynamicData(game.Get<CurrenciesModel>().Get("Money").AddDelayedCurrency(5), Lifetime.Eternal);
        var flight = (DelayedCurrencyState)new WidgetApp(new DelayedCurrencyWidget(coin, from, to), game.Lifetime).Root;
        for (var i = 0; i < 20; i++)
        {
            // With 3 the start becomes known after three turns, and the flight takes it. With 9 it
            // comes too late: the flight has stopped waiting and keeps zero as its start.
            if (i == frames) from.Set("Money", Vector3.UnitX);
            Frame.Turn(0.01);
        }

        // In both rows the flight must be ready, since a place that stays unknown may delay it but
        // not hold it for good.
        Assert.Equal((true, isFound ? Vector3.UnitX : Vector3.Zero, Vector3.One), (flight.IsPositionsReady, flight.StartPosition, flight.EndPosition));
    }]);
}
