/*
 * Plays whole games, puts the hero at places or runs him past them, and measures what the screen
 * then shows. World points go through ToCanvas, so that they can be compared with the boxes and
 * tips of what the layers draw; Face and FaceAt do the same for the hero's face. AllSigns walks
 * the element trees and tells by the lower tips which signs are open. World, camera, layers and
 * input are static and shared, so after a move frames have to turn before anything is measured.
 */
using System.Numerics;
using Grellix.Engine.Shapes;
using Grellix.Engine.Templates;
using Input = Grellix.Engine.Input;
using SkiaSharp;

namespace Grellix.Game.Tests;

/// <summary>
/// Both traits are mere labels by which a run can pick this class or leave it out; they set no time
/// limit.
/// </summary>
[Trait("Pace", "long"), Trait("Minutes", "10")]
public class WalkRoundTests
{
    /// <summary>The widest screen has the most room, so the narrowest one is looked at.</summary>
    [Fact]
    public void Nothing_covers_the_face_or_a_price_wherever_one_stands_at_what_is_for_sale() => WholeGame.Play([static game =>
    {
        ScreenLayers.Resize(540, 960);
        RoundWalk.KnowAllUnits();
        HudPlacesTests.FillAllParts();
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true)); // or somebody would slip from him before his face
        // Findings are gathered instead of failing at the first, so one run names all places. The
        // count of prices proves at the end that there was something to cover.
        var (covered, prices) = (new List<string>(), 0);
        var ring = RoundWalk.Sell("bubbles", 8000);
        // This is lazy: the stops of a building are worked out when the loop reaches it, with the
        // hero already standing where the one before left him.
        var places = game.Get<ConstructionsModel>().AllValues.Where(static building => building.Location == "Main").Select(static building => (building.Key, Stops: RoundWalk.Stops(building)));
        // The ring that was just sold is appended by hand to the buildings. ToList below fixes the
        // stops of a thing before the hero is moved to the first of them.
        foreach (var (key, stops) in places.Append(("bubbles", RoundWalk.Stops(ring, 20))))
            foreach (var stop in stops.ToList())
            {
                RoundWalk.Stand(stop);
                // 45 frames are three quarters of a second, in which signs can open before the
                // picture is taken.
                for (var i = 0; i < 45; i++) Frame.Turn(1 / 60d);
                // Kept as a list, because it is searched once for the face and again for each
                // price.
                var painted = ScreenLayers.All.OfType<ElementLayer>().SelectMany(static layer => TestInterface.Painted(layer.Root)).ToList();
                covered.AddRange(painted.Where(one => Touches(one.Box, Face())).Select(one => $"{key} from {stop:0}: {one.Name} lies on the face, {one.Box.Width:0} x {one.Box.Height:0}"));
                // Matched by its end, so what has a longer name that goes on after costButton/
                // isn't taken for a price.
                foreach (var price in painted.Where(static one => one.Name.EndsWith("costButton/", StringComparison.Ordinal)))
                {
                    prices++;
                    // A price would touch itself, so whatever has WorldUi in its name is left out
                    // and only things from elsewhere count.
                    covered.AddRange(painted.Where(one => !one.Name.Contains("WorldUi") && Touches(one.Box, price.Box)).Select(one => $"{key} from {stop:0}: {one.Name} lies on the price"));
                }
            }

        Assert.True(covered.Count == 0, string.Join('\n', covered.Distinct()));
        // Without this the test would also pass if no sign had opened anywhere.
        Assert.True(prices > 100);
    }], content: "", beginning: new Beginning().With("upgrades", 4).Owning(700, "Money").With(static data => data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true));

    /// <summary>Else one stands before a building, and its sign stays shut.</summary>
    [Fact]
    public void Before_each_building_there_is_room_where_its_sign_opens() => WholeGame.Play([static game =>
    {
        const float Room = 3;
        // A building is narrow if no ground is found near it, or if the nearest point isn't more
        // than Room inside its radius. With a radius of 10, ground at 6.5 from its middle is
        // enough, and at 7 it is not.
        var narrow = game.Get<ConstructionsModel>().AllValues.Where(static building => building is { Location: "Main", WorldUIKey.Length: > 0 }
            && !(World.Default.Ground.Nearest(building.Pos, 100, out var beside) && Vector3.Distance(beside, building.Pos) < building.Radius - Room));
        Assert.Empty(narrow.Select(static building => building.Key));
    }], content: "", beginning: PlanetPlayer.Beginning());

    /// <summary>From the nest through the market towards the east gate, with the thumb lifted for a moment at each corner. What one passes stays silent, and the line at the top and the Gems stay where they are.</summary>
    [Fact]
    public void No_sign_opens_for_who_runs_past() => WholeGame.Play([static game =>
    {
        // Here the thumb goes down. Later moves are given as this point plus an offset, so it has
        // to be the same for all of them.
        var stick = new Vector2(540, 1450);
        var hero = game.Get<HeroesModel>().LocationPlayer;
        RoundWalk.KnowAllUnits();
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true)); // who hunts is offered nothing anyway
        RoundWalk.Stand(new Vector3(-22, 0, 8));
        for (var i = 0; i < 60; i++) Frame.Turn(1 / 60d);
        // The local Turn writes to these as well. Frames runs on over all corners, so 1500 of
        // them, 25 seconds, are the limit for the whole way and not for one stretch.
        var (opened, hidden, frames) = (0, 0, 0);
        foreach (var corner in new Vector3[] { new(0, 0, 5), new(14, 0, 22), new(37, 0, 25), new(58, 0, 16), new(66, 0, 2) })
        {
            // Two frames pass with the thumb lifted, so the game sees him stop at the corner. They
            // aren't counted in frames, and at the first corner nothing is pressed yet.
            Input.PointerUp(0, stick);
            Turn();
            Turn();
            Input.PointerDown(0, stick);
            // Within 4 of a corner he turns to the next. The direction is taken anew in each
            // frame, so he still gets there if something pushes him aside.
            for (; Vector3.Distance(hero.Position, corner) > 4 && frames < 1500; frames++)
            {
                var way = Vector3.Normalize(corner - hero.Position);
                // World Z runs up the screen while canvas Y runs down, hence the minus. From (0,
                // 0, 5) to (14, 0, 22) the way is about (0.64, 0.77), and the thumb lies 76 to the
                // right and 93 above where it went down.
                Input.PointerMoved(0, stick + new Vector2(way.X, -way.Z) * 120);
                Turn();
            }
        }

        Input.PointerUp(0, stick);
        // If he gets stuck, the limit ends all the loops, and the message tells where he stood.
        Assert.True(frames < 1500, $"He has come to {hero.Position}");
        Assert.Equal((0, 0), (opened, hidden));

        void Turn()
        {
            Frame.Turn(1 / 60d);
            if (frames > 30 && AllSigns().Any()) opened++; // the nest's sign goes with the first steps
            // This counts from the very first frame, unlike the signs, which have 30 frames of
            // running to close.
            if (ScreenLayers.Find("QuestsToast") is null || ScreenLayers.Find("SecondaryCurrencies") is null) hidden++;
        }
    }], content: "", beginning: new Beginning().With("upgrades", 6).With("black_market", 3).With("spring", 2).With("burrow", 1).Owning(300, "Money"));

    /// <summary>The stops of the same way: nest, market, and the gate in the east. The card of a building lies above the load, with the building in sight.</summary>
    [Fact]
    public void At_each_stop_one_sign_is_open_beside_its_thing() => WholeGame.Play([static game =>
    {
        RoundWalk.KnowAllUnits();
        // He stands at x and z. The tip of the sign may lie at most that far from the thing,
        // measured on the canvas and not in the world.
        foreach (var (x, z, thing, most) in new[] { (-22f, 8f, new Vector3(-22, 0, 26), 900), (32, 27, new Vector3(32, 0, 40), 900), (82, 3, new Vector3(74, 0, 2), 700) })
        {
            RoundWalk.Stand(new Vector3(x, 0, z));
            for (var i = 0; i < 180; i++) Frame.Turn(1 / 60d); // beside the market he catches some meanwhile
            var signs = AllSigns().ToList();
            Assert.True(signs.Count == 1, $"{signs.Count} signs at {x} {z}");
            var place = ToCanvas(thing);
            // ToCanvas also gives points outside the screen, so a short distance alone wouldn't
            // prove that the thing is in sight.
            Assert.True(place.X > 0 && place.X < ScreenLayers.Size.X && place.Y > 0 && place.Y < ScreenLayers.Size.Y, $"{thing} is at {place}");
            Assert.InRange(Vector2.Distance(signs[0], place), 0, most);
        }
    }], content: "", beginning: new Beginning().With("upgrades", 6).With("black_market", 3).With("spring", 2).With("burrow", 1).Owning(300, "Money"));

    /// <summary>It lies at (-22, 72), and shows a film to who opens it.</summary>
    [Fact]
    public void A_parcel_speaks_only_to_who_stops_beside_it() => WholeGame.Play([static game =>
    {
        var (hero, stick) = (game.Get<HeroesModel>().LocationPlayer, World.Default.System<JoystickInputSystem>());
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true)); // who hunts is offered nothing anyway
        // From here he runs along X at a Z of 62, which takes him past the parcel at a distance of
        // 10.
        RoundWalk.Stand(new Vector3(-50, 0, 62));
        TestInterface.Turn(60);
        var (opened, passed) = (0, false);
        for (var i = 0; i < 300 && hero.Position.X < 10; i++)
        {
            stick.OnJoystickMove(Vector2.UnitX);
            TestInterface.Turn(1);
            // Proves that he came near enough to be noticed; otherwise the silence would say
            // nothing about running past.
            passed |= !World.Default.Filter.With<UnitAdBlockedMarker>().With<PlayerNearbyMarker>().Build().IsEmpty;
            // The first 31 frames are left out. Signs are summed over the frames, so one that
            // stays open for 5 frames counts 5.
            if (i > 30) opened += AllSigns().Count();
        }

        Assert.Equal((true, 0), (passed, opened));
        // Let go before he is put elsewhere, or he could run on from there.
        stick.OnJoystickDrop();
        // About 14 from the parcel, where it has to stay silent. The next place is 8 from it, and
        // there it speaks.
        RoundWalk.Stand(new Vector3(-9, 0, 66)); // on the way beside which it lies
        TestInterface.Turn(60);
        Assert.Empty(AllSigns());
        RoundWalk.Stand(new Vector3(-22, 0, 64));
        TestInterface.Turn(60);
        Assert.Single(AllSigns());
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).KnowingSteps().With("spring", 6));

    /// <summary>Also at the edge of the screen and beside a building, and from some steps away to who taps it.</summary>
    [Fact]
    public void A_parcel_speaks_on_every_side_of_it() => WholeGame.Play([static game =>
    {
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true));
        // One place on each side: the first is 6 from the parcel, the others 8.
        foreach (var place in new Vector3[] { new(-22, 0, 66), new(-30, 0, 72), new(-14, 0, 72), new(-22, 0, 80) })
        {
            RoundWalk.Stand(place);
            TestInterface.Turn(60);
            Assert.True(World.Default.System<WorldViewUpdateSystem>().IsBoxOpen, $"Nothing is said at {place}");
        }

        // At 12 it is silent by itself, so the box that opens below comes from the tap. The tap
        // aims 2 above the ground, at the parcel and not at its foot.
        RoundWalk.Stand(new Vector3(-22, 0, 60));
        TestInterface.Turn(60);
        Assert.False(World.Default.System<WorldViewUpdateSystem>().IsBoxOpen);
        TestInterface.Tap(ToCanvas(new Vector3(-22, 2, 72)));
        TestInterface.Turn(30);
        Assert.True(World.Default.System<WorldViewUpdateSystem>().IsBoxOpen);
    }], content: "", beginning: new Beginning(KeptGame.Read("Minute 40")).With("spring", 6));

    /// <summary>He has gone there on purpose.</summary>
    [Fact]
    public void A_parcel_also_speaks_to_who_has_something_to_hand_in() => WholeGame.Play([static game =>
    {
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true));
        World.Default.Execute(new QuestReworkTrackCommand("Quest_14", Track: true));
        RoundWalk.Stand(new Vector3(-22, 0, 64));
        TestInterface.Turn(120);
        // Makes sure that he really is being led to hand something in; otherwise the open sign
        // would prove no more than the tests above.
        Assert.Equal(StepKind.HandIn, game.Get<GuidanceModel>().Own?.Kind);
        Assert.Single(AllSigns());
    }], content: "", beginning: new Beginning().With("upgrades", 9).With("spring", 6).With("garden", 1).After("Quest_0_1").After("Quest_1").Owning(100, "Mushroom_1").Doing("Quest_14"));

    /// <summary>
    /// Searched anew whenever it is enumerated, so whoever needs the same signs twice has to keep a
    /// list.
    /// </summary>
    static IEnumerable<Vector2> AllSigns() => ScreenLayers.All.OfType<ElementLayer>().SelectMany(static layer => Signs(layer.Root));

    /// <summary>The lower ends of all that are seen.</summary>
    static IEnumerable<Vector2> Signs(Element element)
    {
        // What is hidden or almost transparent takes all below it along, so children of a fading
        // sign aren't counted either.
        if (!element.IsShown || element.Opacity < 0.1f) return [];
        // The search ends at a match, so a card with a tail inside it counts once. A sign whose
        // tip lies outside the canvas yields nothing.
        if (element.name == "Building card" || (element is Engine.Templates.Picture { key: var picture } && picture.ToString() == "signTail"))
        {
            // The middle of the lower edge in the element's own measure: for 200 by 80 that is
            // (100, 80), which is then brought to the canvas.
            var tip = element.ToCanvas(new Vector2(element.Bounds.Width / 2, element.Bounds.Height));
            return tip.X > 0 && tip.Y > 0 && tip.X < ScreenLayers.Size.X && tip.Y < ScreenLayers.Size.Y ? [tip] : [];
        }

        return element.children.SelectMany(Signs);
    }

    /// <summary>Small as it is at first, all others are large. Who stands among them still sees its face, but for a moment now and then.</summary>
    [Theory]
    [InlineData("moths", 1)]
    [InlineData("crumblers", 2)]
    [InlineData("stompers", 4)]
    [InlineData("stompers", 6)]
    public void Nobody_hides_the_face_in_the_ring_where_he_lives(string ring, int cocoon) => WholeGame.Play([game =>
    {
        RoundWalk.KnowAllUnits();
        RoundWalk.Stand(game.Get<UnitZonesModel>().Get(ring).Pos);
        for (var i = 0; i < 120; i++) Frame.Turn(1 / 60d);
        var (hidden, met) = (0, 0);
        for (var i = 0; i < 300; i++)
        {
            Frame.Turn(1 / 60d);
            var bodies = BodiesOfUnits().ToList();
            met = Math.Max(met, bodies.Count);
            // Three points across the face are looked at. One body before one of them is enough,
            // and a frame counts once however many are hidden.
            if (bodies.Exists(static body => new[] { -2.4f, 0, 2.4f }.Any(side => IsBetween(body, FaceAt(new Vector3(side, 0, 0)), Camera.Main!.Transform.Position)))) hidden++;
        }

        // The fullest frame must have had at least four bodies, or there was nobody who could hide
        // him.
        Assert.True(met > 3);
        Assert.True(hidden < 20, $"Hidden in {hidden} of 300 frames");
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cocoon", cocoon));

    /// <summary>So neither they nor the arms that hold them hide his face. An arm that ended beside whom it holds would look like a stub under his mouth.</summary>
    [Theory]
    [InlineData("Minute 40", "west_meadow")]
    [InlineData("Lagoon", "guppies")]
    public void What_he_eats_goes_in_below_his_eyes(string kept, string ring) => WholeGame.Play([game =>
    {
        RoundWalk.Stand(game.Get<UnitZonesModel>().Get(ring).Pos);
        var rods = World.Default.Filter.With<FishingRodComponent>().Build();
        var (flying, covered, farthest) = (0, 0, 0f);
        // Flying counts frames in which a rod has prey in the air, so one catch adds many. After
        // 1200 frames, 20 seconds, the loop gives up.
        for (var i = 0; i < 1200 && flying < 200; i++)
        {
            Frame.Turn(1 / 60d);
            foreach (var entity in rods)
            {
                var rod = entity.Get<FishingRodComponent>();
                // Only the hero's own rods count, and only while the prey jumps. Whether it is
                // alive is asked before its state is.
                if (!rod.heroEntity.Has<PlayerHeroMarker>() || !rod.fishingTarget.IsAlive || !rod.fishingTarget.Has<UnitFsmStates.JumpingToHero>()) continue;
                flying++;
                var prey = rod.fishingTarget.Get<SceneObjectComponent>().sceneObject;
                // The prey comes last in the list, so parts[^2] below is the last bone, where the
                // arm ends.
                var parts = rod.sceneObjectInternal.GetBelow<GrellixLegProvider>()!.Entity.Get<GrellixLegComponent>().bones.Select(static bone => bone.Position).Append(prey.Transform.Position).ToList();
                var body = prey.Find("Body")!;
                // Measured in radii of the body: with a radius of 2 at a scale of 0.5, an end 1.1
                // from the middle gives 1.1, and up to 1.2 is allowed.
                farthest = MathF.Max(farthest, Vector3.Distance(parts[^2], body.Transform.Position) / (body.Get<Ball>()!.radius * body.Transform.Scale.X));
                // A part covers the face if it is both higher than 1 below its middle and within 7
                // to the side. At a scale of 1, the 5 added to Z leads back to where the hero
                // stands.
                if (parts.Any(static part => FaceAt(default) is var face && part.Y > face.Y - 1 && Vector2.Distance(new(part.X, part.Z), new(face.X, face.Z + 5)) < 7)) covered++;
            }
        }

        Assert.Equal(200, flying);
        Assert.Equal(0, covered);
        Assert.InRange(farthest, 0, 1.2f); // of its radius
    }], content: "", beginning: new Beginning(KeptGame.Read(kept)));

    /// <summary>
    /// Each matrix makes the body out of a ball of radius 1 around zero: the radius is applied
    /// first, then the place in the world. Whoever is being eaten is left out.
    /// </summary>
    static IEnumerable<Matrix4x4> BodiesOfUnits()
    {
        foreach (var unit in World.Default.Filter.With<UnitComponent>().With<SceneObjectComponent>().Without<UnitFsmStates.JumpingToHero>().Build())
            if (unit.Get<SceneObjectComponent>().sceneObject.Find("Body") is { } body)
                yield return Matrix4x4.CreateScale(body.Get<Ball>()!.radius) * body.Transform.Matrix;
    }

    static bool IsBetween(Matrix4x4 ball, Vector3 face, Vector3 eye)
    {
        // Seen from inside the ball's own space it is round with a radius of 1, even if it is
        // stretched in the world.
        Assert.True(Matrix4x4.Invert(ball, out var inside));
        var (from, to) = (Vector3.Transform(face, inside), Vector3.Transform(eye, inside));
        // The point of the line nearest to the middle, clamped so that a ball behind the face or
        // the camera doesn't count. From (-2, 0.5, 0) to (4, 0.5, 0) the share is 12 / 36, the
        // point (0, 0.5, 0), and its length of 0.5 means hidden.
        var nearest = from + (to - from) * Math.Clamp(-Vector3.Dot(from, to - from) / (to - from).LengthSquared(), 0, 1);
        return nearest.Length() < 1;
    }

    /// <summary>
    /// An overlap of up to 2 in either direction passes: 0 to 100 and 98 to 200 don't touch.
    /// </summary>
    static bool Touches(SKRect one, SKRect other) => SKRect.Intersect(one, other) is { Width: > 2, Height: > 2 };

    /// <summary>From eye to eye, and down to the mouth.</summary>
    static SKRect Face()
    {
        // Two opposite corners are enough. The higher point gives the top, as canvas Y runs down.
        var (upper, lower) = (ToCanvas(FaceAt(new Vector3(-3.7f, 2, 0))), ToCanvas(FaceAt(new Vector3(3.7f, -2.2f, 0))));
        return new SKRect(upper.X, upper.Y, lower.X, lower.Y);
    }

    /// <summary>A point of it, from its middle, as large as the creature usually is.</summary>
    static Vector3 FaceAt(Vector3 point)
    {
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<PositionComponent>().Build().TryFirst(out var player));
        // The offset grows with him: at a scale of 2 the middle of the face is 17.2 up and 10
        // towards lower Z. It follows the axes of the world, not the way he is turned.
        return player.Get<PositionComponent>().position + (new Vector3(0, 8.6f, -5) + point) * player.Get<ScaleComponent>().root.LocalScale.Y;
    }

    static Vector2 ToCanvas(Vector3 point)
    {
        // The viewport runs from 0 to 1 with Y upwards, the canvas downwards. On a canvas of 1000
        // by 2000, (0.25, 0.75) becomes (250, 500).
        var seen = Camera.Main!.ToViewport(point);
        return new Vector2(seen.X, 1 - seen.Y) * ScreenLayers.Size;
    }
}
