using System.Numerics;
using Grellix.Engine.Tests;

namespace Grellix.Game.Tests;

/// <summary>Whoever steers with keys alone has eight directions, and never meets a way in its middle.</summary>
[Trait("Pace", "long"), Trait("Minutes", "10")]
public class SteeringTests
{
    const float Turn = MathF.Tau / 8;

    internal static readonly KeyCode[][] Keys = [[KeyCode.D], [KeyCode.D, KeyCode.W], [KeyCode.W], [KeyCode.W, KeyCode.A], [KeyCode.A], [KeyCode.A, KeyCode.S], [KeyCode.S], [KeyCode.S, KeyCode.D]];

    /// <summary>From both banks and both sides, ten steps off the middle, and without letting go of the key.</summary>
    [Fact]
    public void One_key_leads_over_each_bridge_and_through_each_gate() => OwnThread.Run(() =>
    {
        using var place = Enter("scenes/Main", new Beginning().BehindEastGate());
        var crossings = Crossings(place);
        foreach (var gate in place.World.Filter.With<GateComponent>().Build()) Assert.Contains(crossings, crossing => IsOn(crossing, gate.Get<GateComponent>().position));
        foreach (var gate in place.World.Filter.With<GateTimerComponent>().Build()) Assert.Contains(crossings, crossing => IsOn(crossing, gate.Get<GateTimerComponent>().position));

        var player = place.App.Get<HeroesModel>().LocationPlayer;
        var failures = new List<string>();
        foreach (var (from, to) in crossings.SelectMany(static crossing => new[] { (crossing.start, crossing.end), (crossing.end, crossing.start) }))
        {
            var across = Vector3.Normalize(to - from);
            for (var side = -10; side <= 10; side += 20)
            {
                if (!place.World.Ground.Nearest(from - across * 5 + new Vector3(-across.Z, 0, across.X) * side, 12, out var start)) Assert.Fail($"No ground at {from}");
                place.Hold();
                place.System<TeleportSystem>().TeleportHero("", player.Guid, start, ref player.entity);
                place.Turn(10);
                place.Hold(Keys[(int)MathF.Round(MathF.Atan2(across.Z, across.X) / Turn + 8) % 8]);
                for (var i = 0; i < 20 && Vector3.Dot(player.Position - from, across) < 12; i++) place.Wait(0.3);
                if (Vector3.Dot(player.Position - from, across) < 12 || Vector3.Distance(player.Position, from) > 25) failures.Add($"{start} to {to}: {player.Position}");
            }
        }

        if (failures.Count > 0) Assert.Fail(string.Join("\n", failures));
    });

    /// <summary>The bridge lies some steps beside him, and not where he pushes.</summary>
    [Theory]
    [InlineData(178, 24, 0, 1)] // from the second islet to the stall before him
    [InlineData(180, -20, 7, 1)] // and to the south-east
    [InlineData(266, -19, 3, -1)] // from the third one to the north-west
    [InlineData(266, 19, 5, -1)]
    public void Whoever_pushes_at_narrow_water_is_led_over_its_bridge(float x, float z, int turn, int side) => OwnThread.Run(() =>
    {
        using var place = Enter("scenes/Main", new Beginning().BehindEastGate());
        var player = place.App.Get<HeroesModel>().LocationPlayer;
        place.System<TeleportSystem>().TeleportHero("", player.Guid, new Vector3(x, 0, z), ref player.entity);
        place.Turn(10);
        place.Hold(Keys[turn]);
        for (var i = 0; i < 30 && (player.Position.X - x) * side < 14; i++) place.Wait(0.3);
        Assert.InRange((player.Position.X - x) * side, 14, 60);
    });

    /// <summary>From the middle of each bridge, in all eight directions and with much speed: who pushes at its rail gets to the bank to which he was running, and nobody is led back.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(4)]
    public void No_rail_holds_or_leads_back(int levels) => OwnThread.Run(() =>
    {
        using var place = Enter("scenes/Main", new Beginning().BehindEastGate().WithUpgrade("Move_Speed", levels));
        var player = place.App.Get<HeroesModel>().LocationPlayer;
        var failures = new List<string>();
        foreach (var (from, to) in Crossings(place).SelectMany(static crossing => new[] { (crossing.start, crossing.end), (crossing.end, crossing.start) }))
        {
            if (from.X < -1000) continue; // other planets
            var across = Vector3.Normalize(to - from);
            var length = Vector3.Distance(from, to);
            for (var turn = 0; turn < 8; turn++)
            {
                if (Vector3.Dot(Way(turn), across) < -0.4f) continue; // he turns back
                place.Hold();
                place.System<TeleportSystem>().TeleportHero("", player.Guid, from, ref player.entity);
                place.Turn(10);
                place.Hold(Keys[(int)MathF.Round(MathF.Atan2(across.Z, across.X) / Turn + 8) % 8]);
                for (var i = 0; i < 600 && Vector3.Dot(player.Position - from, across) < length / 2; i++) place.Turn();
                place.Hold(Keys[turn]);
                var farthest = 0f;
                for (var i = 0; i < 90 + length * 6; i++)
                {
                    place.Turn();
                    farthest = MathF.Max(farthest, Vector3.Dot(player.Position - from, across));
                }

                if (farthest < length - 3) failures.Add($"{from} to {to}, then {string.Join('+', Keys[turn])}: {farthest:0} of {length:0}, at {player.Position}");
            }
        }

        if (failures.Count > 0) Assert.Fail(string.Join("\n", failures));
    });

    /// <summary>Whoever pushes against a building, in any of the eight directions and from all sides, slides along it.</summary>
    [Theory]
    [InlineData(60)]
    [InlineData(30)] // on a slow machine
    public void Nobody_sticks_to_a_building(int rate) => OwnThread.Run(() =>
    {
        var beginning = new Beginning().BehindEastGate();
        foreach (var building in (string[])["upgrades", "black_market", "spring", "burrow"]) beginning.With(building, 2);
        using var place = Enter("scenes/Main", beginning);
        var player = place.App.Get<HeroesModel>().LocationPlayer;
        var stuck = new List<string>();
        foreach (var building in place.App.Get<ConstructionsModel>().LocationValues)
        {
            if (building.Pos.X > 340 || building.Pos.Z < -150 || !place.System<ConstructionGeneratorSystem>().TryFind(building.Key, out _)) continue;
            for (var side = 0; side < 16; side++)
            {
                var (z, x) = MathF.SinCos(side * MathF.Tau / 16);
                var away = new Vector3(x, 0, z);
                if (!place.World.Ground.Nearest(building.Pos + away * 13, 4, out var start)) continue;
                for (var turn = 0; turn < 8; turn++)
                {
                    if (Vector3.Dot(Way(turn), away) > -0.3f) continue;
                    place.Hold();
                    place.System<TeleportSystem>().TeleportHero("", player.Guid, start, ref player.entity);
                    place.Turn(10);
                    place.Hold(Keys[turn]);
                    for (var i = 0; i < rate / 5; i++) Frame.Turn(1.0 / rate);
                    var before = player.Position;
                    for (var i = 0; i < rate; i++) Frame.Turn(1.0 / rate);
                    var moved = Vector3.Distance(before, player.Position);
                    if (moved < 8) stuck.Add($"{building.Key} {building.Lvl} from {side * 22.5f}° {string.Join('+', Keys[turn])}: {moved:0.0} at {player.Position - building.Pos}, {player.Position}");
                }
            }
        }

        if (stuck.Count > 0) Assert.Fail(string.Join("\n", stuck));
    });

    /// <summary>However fast it has become, it comes to a building slowly enough to stop there.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(20)]
    public void A_building_is_not_overrun(int perks) => OwnThread.Run(() =>
    {
        using var place = Enter("scenes/Main", new Beginning().WithUpgrade("Perk_Speed_Common", perks));
        var (player, nest) = (place.App.Get<HeroesModel>().LocationPlayer, place.App.Get<ConstructionsModel>().Get("upgrades").Pos);
        place.System<TeleportSystem>().TeleportHero("", player.Guid, nest - 75 * Vector3.UnitZ, ref player.entity);
        place.Turn(10);
        place.Hold(KeyCode.W);
        var (fastest, before) = (0f, player.Position);
        for (var i = 0; i < 600 && Vector3.Distance(player.Position, nest) > 16; i++, before = player.Position)
        {
            place.Turn();
            if (Vector3.Distance(player.Position, nest) < 24) fastest = MathF.Max(fastest, Vector3.Distance(before, player.Position) * 60);
        }

        Assert.InRange(fastest, 5, 36);
    });

    /// <summary>Whoever runs at a building gets to the other side with the same key, if there is open ground. Also in short pushes.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void One_key_leads_past_each_building(int pause) => OwnThread.Run(() =>
    {
        var beginning = new Beginning().BehindEastGate();
        foreach (var building in (string[])["upgrades", "black_market", "spring", "burrow"]) beginning.With(building, 2);
        using var place = Enter("scenes/Main", beginning);
        var player = place.App.Get<HeroesModel>().LocationPlayer;
        var (ground, path, held, tried) = (place.World.Ground, new GroundPath(), new List<string>(), 0);
        foreach (var building in place.App.Get<ConstructionsModel>().LocationValues)
        {
            if (building.Lvl == 0 || building.Pos.X is > 340 or < -1000 || building.Pos.Z < -150 || !place.System<ConstructionGeneratorSystem>().TryFind(building.Key, out _)) continue;
            for (var turn = 0; turn < 8; turn++)
                for (var beside = -8; beside <= 8; beside += 4)
                {
                    var ahead = Way(turn);
                    var aside = new Vector3(-ahead.Z, 0, ahead.X) * beside;
                    if (!ground.Nearest(building.Pos - ahead * 18 + aside, 1, out var start) || !ground.Nearest(building.Pos + ahead * 18 + aside, 1, out var behind) || !ground.Path(start, behind, path) || path.Status != PathStatus.Complete || path.Length > 55) continue;
                    tried++;
                    place.Hold();
                    place.System<TeleportSystem>().TeleportHero("", player.Guid, start, ref player.entity);
                    place.Turn(10);
                    for (var i = 0; i < 20 * pause && Vector3.Dot(player.Position - start, ahead) < 30; i++)
                    {
                        if (i % pause == 0) place.Hold(Keys[turn]);
                        else place.Hold();
                        place.Turn(18);
                    }

                    if (Vector3.Dot(player.Position - start, ahead) < 30) held.Add($"{building.Key} {string.Join('+', Keys[turn])} {beside}: {start} to {player.Position}, {Vector3.Dot(player.Position - start, ahead):0}");
                }
        }

        Assert.InRange(tried, 80, 1000);
        if (held.Count > 0) Assert.Fail($"{held.Count} of {tried}:\n{string.Join("\n", held)}");
    });

    /// <summary>Between a house and the shore, or two trees, one direction may end, but never the two beside it as well while there is open ground behind. Nor do they lead back.</summary>
    [Theory]
    [InlineData("scenes/Main", "Underroot")]
    [InlineData("scenes/Lagoon", "Lagoon")]
    public void No_corner_holds_the_creature(string scene, string kept) => OwnThread.Run(() =>
    {
        using var place = Enter(scene, new Beginning(KeptGame.Read(kept)));
        var crossings = Crossings(place);
        var (ground, mesh) = (place.World.Ground, place.World.Ground.Mesh!);
        var walker = new SceneObject().Add<NavAgent>();
        var corners = new SortedSet<string>();
        for (var x = -130; x <= 705; x += 5)
            for (var z = -530; z <= 220; z += 5)
            {
                var start = new Vector3(x, 0, z);
                if (!ground.Nearest(start, 0.1f, out _)) continue;
                for (var turn = 0; turn < 8; turn++)
                {
                    var before = Run(start, turn, 1.5f);
                    var end = Run(before, turn, 1);
                    if (Vector3.Distance(before, end) > 1 || !IsOpenBehind(end, turn)) continue;
                    if (IsClosed(end, turn, turn + 1) && IsClosed(end, turn, turn + 7)) corners.Add($"{end.X:0} {end.Z:0} towards {string.Join('+', Keys[turn])}");
                }
            }

        if (corners.Count > 0) Assert.Fail(string.Join("\n", corners));

        bool IsClosed(Vector3 end, int turn, int beside) => Run(end, beside, 1) - end is var way && (way.Length() < 2 || Vector3.Dot(way, Way(turn)) < -1);

        Vector3 Run(Vector3 from, int turn, float seconds)
        {
            walker.Object.Active = false;
            walker.Transform.Position = from;
            walker.Object.Active = true;
            for (var time = 0f; time < seconds; time += 1 / 30f)
            {
                walker.Velocity = Way(turn) * 16;
                walker.Move(mesh, 1 / 30f);
            }

            return walker.NextPosition;
        }

        bool IsOpenBehind(Vector3 end, int turn)
        {
            if (crossings.Exists(crossing => crossing.TryLead(end, Way(turn), out var way, out _) && way != Way(turn))) return false; // it leads on
            var path = new GroundPath();
            for (var far = 10; far <= 30; far += 5)
                if (ground.Nearest(end + Way(turn) * far, 0.5f, out var behind) && ground.Path(end, behind, path) && path.Status == PathStatus.Complete && path.Length < far * 2.5f)
                    return true;
            return false;
        }
    });

    /// <summary>Wherever a tree has branches as low as the creature's face, nobody stands below them.</summary>
    [Theory]
    [InlineData("scenes/Lagoon", "Lagoon")]
    public void Nobody_stands_in_a_tree(string scene, string kept) => OwnThread.Run(() =>
    {
        const float face = 6, flat = 1, leaves = 0.5f;
        const int sides = 16;
        using var place = Enter(scene, new Beginning(KeptGame.Read(kept)));
        var (trees, open) = (0, new SortedSet<string>());
        foreach (var blocker in Scenes.GetAll<GroundBlocker>())
        {
            if (blocker.Object.Find("Trunk") is null) continue;
            trees++;
            var (trunk, reach) = (blocker.Transform.Position, 0f);
            foreach (var part in blocker.Object.GetAllBelow<Renderer>())
                if (part.Bounds is { IsEmpty: false } box && box.Min.Y < face && box.Max.Y > flat)
                    reach = MathF.Max(reach, Vector3.Distance(box.Center with { Y = 0 }, trunk with { Y = 0 }) + RadiusOf(part, box) - leaves);
            for (var side = 0; side < sides; side++)
            {
                var (z, x) = MathF.SinCos(side * MathF.Tau / sides);
                if (place.World.Ground.Nearest(trunk + new Vector3(x, 0, z) * reach, 0.1f, out _)) open.Add($"{blocker.Object.Name} at {trunk}, as wide as {reach:0.0}");
            }
        }

        Assert.InRange(trees, 15, 1000);
        if (open.Count > 0) Assert.Fail(string.Join("\n", open));

        static float RadiusOf(Renderer part, Bounds box) // round parts that are turned have a wider box
        {
            var (across, along) = (part.Transform.Matrix.M11, part.Transform.Matrix.M31);
            return box.Size.X / 2 * new Vector2(across, along).Length() / (MathF.Abs(across) + MathF.Abs(along));
        }
    });

    /// <summary>Stones and bushes lie below its face. It runs over them.</summary>
    [Theory]
    [InlineData("scenes/Main", "Underroot")]
    [InlineData("scenes/Lagoon", "Lagoon")]
    public void Nothing_low_stands_in_the_way(string scene, string kept) => OwnThread.Run(() =>
    {
        const float low = 4.5f;
        using var place = Enter(scene, new Beginning(KeptGame.Read(kept)));
        var things = Scenes.GetAll<GroundBlocker>()
            .Select(static blocker => (blocker.Object.Name, blocker.Transform.Position, Top: blocker.Object.GetAllBelow<Renderer>().Select(static part => part.Bounds is { IsEmpty: false } box ? box.Max.Y : 0).DefaultIfEmpty().Max()))
            .Where(static thing => thing.Top > 0).ToList();
        Assert.InRange(things.Count, 20, 1000);
        Assert.DoesNotContain(things, static thing => thing.Top < low);
    });

    /// <summary>Between two bridges, and before a rock beside one.</summary>
    [Theory]
    [InlineData(60, 150, -1, 0)]
    [InlineData(280, 0, -1, 1)]
    public void Held_before_the_water_nobody_trembles(float x, float z, float east, float north) => OwnThread.Run(() =>
    {
        using var place = Enter("scenes/Main", new Beginning(KeptGame.Read("Underroot")));
        var player = place.App.Get<HeroesModel>().LocationPlayer;
        place.System<TeleportSystem>().TeleportHero("", player.Guid, new Vector3(x, 0, z), ref player.entity);
        place.Wait(0.5);
        place.System<JoystickInputSystem>().OnJoystickMove(Vector2.Normalize(new Vector2(east, north)));
        place.Wait(2.5);
        var (start, last, walked, farthest) = (player.Position, player.Position, 0f, 0f);
        for (var i = 0; i < 60; i++)
        {
            place.Turn();
            (walked, farthest, last) = (walked + Vector3.Distance(player.Position, last), MathF.Max(farthest, Vector3.Distance(player.Position, start)), player.Position);
        }

        Assert.True(walked < 6 || farthest > 4, $"{walked:0} m to and fro within {farthest:0.0} at {last}");
    });

    /// <summary>Whoever holds one of the eight directions before a bush, a building or the end of a bridge is past it soon, if the way there is short.</summary>
    [Theory]
    [InlineData("scenes/Main", "Underroot", 10, 3)]
    [InlineData("scenes/Main", "Underroot", 10, 0.4f)] // again and again
    [InlineData("scenes/Lagoon", "Lagoon", 4, 3)]
    [InlineData("scenes/Lagoon", "Lagoon", 4, 0.4f)]
    public void Nothing_holds_who_pushes_on(string scene, string kept, int grid, float push) => OwnThread.Run(() =>
    {
        using var place = Enter(scene, new Beginning(KeptGame.Read(kept)));
        var (ground, path, player) = (place.World.Ground, new GroundPath(), place.App.Get<HeroesModel>().LocationPlayer.entity);
        var (steering, lead, walker) = (place.System<GentleSteeringSystem>(), place.System<HeroApplyInputSystem>(), player.Get<NavMeshAgentComponent>().agent);
        var (held, tried) = (new SortedSet<string>(), 0);
        for (var x = -130; x <= 705; x += grid)
            for (var z = -530; z <= 220; z += grid)
                for (var turn = 0; turn < 8; turn++)
                {
                    var start = new Vector3(x, 0, z);
                    if (!ground.Nearest(start, 0.1f, out _) || !ground.Blocked(start, start + Way(turn) * 14)) continue;
                    tried++;
                    walker.Object.Active = false;
                    walker.Transform.Position = start;
                    walker.Object.Active = true;
                    Push(default, 0.3f);
                    for (var pushed = 0f; pushed < 1.3f; pushed += push)
                    {
                        Push(Way(turn), MathF.Min(push, 1.3f));
                        Push(default, 0.1f);
                    }

                    var (before, farthest) = (walker.NextPosition, 0f);
                    for (var i = 0; i < 9; i++)
                    {
                        Push(Way(turn), 0.1f);
                        farthest = MathF.Max(farthest, Vector3.Distance(before, walker.NextPosition));
                    }

                    if (farthest < 4 && IsOpenBehind(before, Way(turn))) held.Add($"{before.X:0} {before.Z:0} towards {string.Join('+', Keys[turn])}");
                }

        Assert.InRange(tried, 2000, 10000);
        if (held.Count > 0) Assert.Fail($"{held.Count} of {tried}:\n{string.Join("\n", held)}");

        void Push(Vector3 input, float seconds)
        {
            const float Step = 1 / 30f;
            for (var time = 0f; time < seconds; time += Step)
            {
                (player.Get<PositionComponent>().position, player.Get<InputComponent>().input) = (walker.NextPosition, input);
                steering.Update(Step);
                lead.Update(Step);
                walker.Velocity = player.Get<VelocityComponent>().velocity;
                walker.Move(ground.Mesh!, Step);
            }
        }

        bool IsOpenBehind(Vector3 end, Vector3 ahead)
        {
            for (var far = 8; far <= 25; far += 3)
                if (ground.Nearest(end + ahead * far, 0.5f, out var behind) && ground.Path(end, behind, path) && path.Status == PathStatus.Complete && path.Length < far * 1.6f) return true;
            return false;
        }
    });

    /// <summary>Whoever runs along a shore on which trees stand, or along the rock around a cave, gets past them, also in short pushes.</summary>
    [Theory]
    [InlineData("scenes/Lagoon", "Lagoon", -61, 40, 2)]
    [InlineData("scenes/Lagoon", "Lagoon", -52, 61, 5)]
    [InlineData("scenes/Lagoon", "Lagoon", 59, 1, 7)]
    [InlineData("scenes/Lagoon", "Lagoon", 71, -17, 2)]
    [InlineData("scenes/Main", "Steps", 102, 38, 5)]
    [InlineData("scenes/Main", "Steps", 102, 26, 3)]
    [InlineData("scenes/Main", "Steps", 162, -78, 5)]
    [InlineData("scenes/Main", "Steps", 182, -12, 6)]
    [InlineData("scenes/Main", "Steps", 17, 137, 3)]
    [InlineData("scenes/Main", "Steps", 302, 30, 0)] // it lies nearly across his way
    [InlineData("scenes/Main", "Underroot", -92, -322, 1)]
    [InlineData("scenes/Main", "Underroot", 105, -405, 2)]
    public void No_tree_closes_the_way_along_the_shore(string scene, string kept, float x, float z, int turn) => OwnThread.Run(() =>
    {
        using var place = Enter(scene, new Beginning(KeptGame.Read(kept)));
        var player = place.App.Get<HeroesModel>().LocationPlayer;
        var start = new Vector3(x, 0, z);
        place.System<TeleportSystem>().TeleportHero("", player.Guid, start, ref player.entity);
        place.Turn(10);
        for (var i = 0; i < 6; i++)
        {
            place.Hold(Keys[turn]);
            place.Wait(0.4);
            place.Hold();
            place.Wait(0.2);
        }

        Assert.True(Vector3.Dot(player.Position - start, Way(turn)) > 18, $"{player.Position}");
    });

    /// <summary>Round the garden's house at the water, and along a rim that lies nearly across the way.</summary>
    [Theory]
    [InlineData("Steps", 158, -80, 1, 178, -35)]
    [InlineData("Steps", 158, -80, 0, 182, -61)]
    [InlineData("Underroot", 35, -460, 0, 42, -418)]
    public void No_corner_holds_who_pushes_on(string kept, float x, float z, int turn, float endX, float endZ) => OwnThread.Run(() =>
    {
        using var place = Enter("scenes/Main", new Beginning(KeptGame.Read(kept)).With("garden", 4));
        var player = place.App.Get<HeroesModel>().LocationPlayer;
        place.System<TeleportSystem>().TeleportHero("", player.Guid, new Vector3(x, 0, z), ref player.entity);
        place.Turn(10);
        place.Hold(Keys[turn]);
        var nearest = float.MaxValue;
        place.Turn(150, _ => nearest = MathF.Min(nearest, Vector3.Distance(player.Position, new Vector3(endX, 0, endZ))));
        Assert.InRange(nearest, 0, 5);
    });

    /// <summary>From the wall behind its stump, without standing there first.</summary>
    [Theory]
    [InlineData(-345)]
    [InlineData(-475)]
    public void Whoever_runs_against_the_side_of_a_root_door_slides_to_its_front(float z) => WholeGame.Play([game =>
    {
        RoundWalk.Stand(new Vector3(215, 0, z));
        TestInterface.Turn(60);
        for (var i = 0; i < 120; i++)
        {
            World.Default.System<JoystickInputSystem>().OnJoystickMove(-Vector2.UnitX);
            TestInterface.Turn(1);
        }

        var end = game.Get<HeroesModel>().LocationPlayer.Position;
        Assert.True(end.Z < z - 6, $"{end}");
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")));

    /// <summary>Beside a bridge: who pushes across the water is led to it, also from the very edge, and who runs along the shore away from it isn't called back.</summary>
    [Theory]
    [InlineData(68, 18, 0, 69, 5)]
    [InlineData(60, 34, 1, 85, 76)]
    [InlineData(48, 172, 4, 47, 180)]
    [InlineData(102, 40, 4, 90, 5)] // from the other bank
    [InlineData(85, 78, 0, 86, 78)] // too far from it
    [InlineData(68, 14, 1, 79, 64)] // it lies behind him
    [InlineData(99, 2, 6, 102, -35)] // he stands on its end
    public void A_bridge_draws_only_who_wants_to_cross(float x, float z, int turn, float endX, float endZ) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning().With("upgrades", 6).Save());
        place.Enter("scenes/Main");
        place.Turn(60);
        var player = place.App.Get<HeroesModel>().LocationPlayer;
        Assert.True(place.World.Ground.Nearest(new Vector3(x, 0, z), 3, out var start));
        place.System<TeleportSystem>().TeleportHero("", player.Guid, start, ref player.entity);
        place.Turn(10);
        place.Hold(Keys[turn]);
        place.Wait(2.4);
        Assert.True(Vector3.Distance(player.Position, new Vector3(endX, 0, endZ)) < 12, $"{player.Position}");
    });

    /// <summary>All gates stand open.</summary>
    static PlayedPlace Enter(string scene, Beginning beginning)
    {
        var place = new PlayedPlace(savedGame: beginning.Save());
        place.Enter(scene);
        place.Turn(60);
        foreach (var gate in place.World.Filter.With<GateComponent>().Build()) gate.Get<GateComponent>().door.Object.Active = false;
        foreach (var gate in place.World.Filter.With<GateTimerComponent>().Build()) gate.Get<GateTimerComponent>().door.Object.Active = false;
        place.Turn(60);
        return place;
    }

    static List<CrossingComponent> Crossings(PlayedPlace place)
    {
        var crossings = new List<CrossingComponent>();
        foreach (var crossing in place.World.Filter.With<CrossingComponent>().Build()) crossings.Add(crossing.Get<CrossingComponent>());
        return crossings;
    }

    static Vector3 Way(int turn)
    {
        var (z, x) = MathF.SinCos(turn * Turn);
        return new Vector3(x, 0, z);
    }

    static bool IsOn(in CrossingComponent crossing, Vector3 gate)
    {
        var across = crossing.end - crossing.start;
        var share = Vector3.Dot(gate - crossing.start, across) / across.LengthSquared();
        return share is > -0.1f and < 1.1f && Vector3.Distance(gate, crossing.start + across * share) < 3;
    }
}
