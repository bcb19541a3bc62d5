using System.Numerics;

namespace Grellix.Bench;

/// <summary>What somebody earns in a minute who stands, walks along with a herd, or hunts from herd to herd.</summary>
static class HuntBench
{
    const double Seconds = 60, HuntSeconds = 120;

    static readonly double Warm = double.Parse(Environment.GetEnvironmentVariable("HUNT_WARM") ?? "40");

    sealed record Stage(string Name, Func<Beginning> Begin, string Scene, string Currency, string[] Rings);

    static Beginning Island(int upgrades, int market, int spring, int burrow) =>
        new Beginning().With("upgrades", upgrades).With("black_market", market).With("spring", spring).With("burrow", burrow);

    static readonly Stage[] stages =
    [
        new("Island3", static () => Island(4, 2, 1, 1), "scenes/Main", "Money", ["meadow", "west_meadow", "blossoms"]),
        new("Island10", static () => Island(6, 4, 3, 4), "scenes/Main", "Money", ["meadow", "west_meadow", "blossoms", "ridge"]),
        new("Island20", static () => Island(8, 5, 5, 7), "scenes/Main", "Money", ["meadow", "west_meadow", "blossoms", "ridge"]),
        new("Island35", static () => Island(10, 7, 6, 8), "scenes/Main", "Money", ["meadow", "grown_meadow", "blossoms", "ridge"]),
        new("Steps0", static () => new Beginning(KeptGame.Read("Steps")), "scenes/Main", "Money", ["snappers", "slingers", "ridge", "grown_meadow"]),
        new("Steps9", static () => new Beginning(KeptGame.Read("Frostcap")), "scenes/Main", "Money", ["snappers", "slingers", "clams", "bubbles", "big_bubbles"]),
        new("Frost0", static () => new Beginning(KeptGame.Read("Frostcap")), "scenes/Main", "SnowFlake", ["flurries", "skidders", "far_flurries", "lobbers"]),
        new("Frost9", static () => new Beginning(KeptGame.Read("Underroot")), "scenes/Main", "SnowFlake", ["flurries", "skidders", "far_skidders", "fire_flurries", "lobbers", "woollies"]),
        new("Root0", static () => new Beginning(KeptGame.Read("Underroot")), "scenes/Main", "CaveMoney", ["mites", "far_mites", "moths"]),
        new("Root2", static () => new Beginning(KeptGame.Read("Underroot")).With("cocoon", 2), "scenes/Main", "CaveMoney", ["mites", "far_mites", "moths"]),
        new("Root3", static () => new Beginning(KeptGame.Read("Underroot")).With("cocoon", 3), "scenes/Main", "CaveMoney", ["mites", "far_mites", "moths"]),
        new("Root4", static () => new Beginning(KeptGame.Read("Underroot")).With("cocoon", 4), "scenes/Main", "CaveMoney", ["mites", "far_mites", "moths"]),
        new("Root5", static () => new Beginning(KeptGame.Read("Underroot")).With("cocoon", 5), "scenes/Main", "CaveMoney", ["mites", "far_mites", "moths"]),
        new("Root9", static () => new Beginning(KeptGame.Read("Underroot")).With("cocoon", 6), "scenes/Main", "CaveMoney", ["mites", "far_mites", "moths", "crumblers", "stompers"]),
        new("Lagoon0", static () => new Beginning(KeptGame.Read("Lagoon")), "scenes/Lagoon", "Pearl", ["guppies"]),
        new("Lagoon9", static () => new Beginning(KeptGame.Read("Lagoon")).With("raft", 7).Owning(400, "Pearl"), "scenes/Lagoon", "Pearl", ["guppies", "wisps"]),
    ];

    static int Seeds = int.Parse(Environment.GetEnvironmentVariable("HUNT_SEEDS") ?? "3");

    sealed class Outcome { public Result[] Stands = new Result[3]; public Result Walk; public Result[] Clumsy = new Result[Seeds]; public string Raid = "", Hero = ""; }

    public static void Run()
    {
        Measure.Repeats = false;
        var args = Environment.GetCommandLineArgs();
        var only = Environment.GetEnvironmentVariable("HUNT_RINGS")?.Split(',');
        var chosen = stages.Where(stage => !stages.Any(other => args.Contains(other.Name)) || args.Contains(stage.Name)).ToList();
        var jobs = new List<(Stage Stage, string Ring, Outcome Outcome, Action<PlayedPlace, Field, Outcome, UnitZoneModel> Act)>();
        var all = new List<(Stage Stage, string Ring, Outcome Outcome)>();
        foreach (var stage in chosen)
            foreach (var key in stage.Rings)
            {
                if (only?.Contains(key) == false) continue;
                var outcome = new Outcome();
                all.Add((stage, key, outcome));
                jobs.Add((stage, key, outcome, (place, game, o, ring) => { Stand(place, game, o, ring, stage); }));
                jobs.Add((stage, key, outcome, (place, game, o, ring) => { Walks(place, game, o, ring, stage); }));
            }
        if (Environment.GetEnvironmentVariable("HUNT_ROOM") is not null)
        {
            foreach (var stage in chosen.DistinctBy(s => s.Scene))
            {
                using var place = new PlayedPlace(savedGame: stage.Begin().Save());
                place.Enter(stage.Scene);
                place.Turn(5);
                foreach (var ring in place.App.Get<UnitZonesModel>().LocationValues)
                {
                    var text = "";
                    foreach (var r in new[] { 8, 12, 16, 20, 24, 28, 32, 36, 40, 50 })
                    {
                        var n = 0;
                        for (var i = 0; i < 32; i++)
                            if (place.World.Ground.Nearest(ring.Pos + new Vector3(MathF.Cos(i * MathF.Tau / 32), 0, MathF.Sin(i * MathF.Tau / 32)) * r, 1, out _)) n++;
                        text += $" {r}:{n * 100 / 32}%";
                    }
                    Console.WriteLine($"{ring.Key,-15}{text}");
                }
            }
            return;
        }
        var next = -1;
        var threads = Enumerable.Range(0, int.Parse(Environment.GetEnvironmentVariable("HUNT_THREADS") ?? "1")).Select(_ => new Thread(() =>
        {
            while (true)
            {
                var i = Interlocked.Increment(ref next);
                if (i >= jobs.Count) return;
                var job = jobs[i];
                var worker = new Thread(() =>
                {
                    try
                    {
                        using var place = new PlayedPlace(savedGame: job.Stage.Begin().Save());
                        var game = new Field(place, job.Stage.Currency);
                        var hero = game.Hero;
                        job.Outcome.Hero = $"== {job.Stage.Name}: arms {hero.RodsCount:0}, catching {hero.CatchingSpeed:0.0}, reach {hero.CatchingRadius:0.0}, speed {hero.MovementSpeed:0.0}, load {hero.CargoSize:0}, health {hero.Health:0}, slowing {hero.UnitSlowdownPercent:0.0}";
                        job.Act(place, game, job.Outcome, place.App.Get<UnitZonesModel>().Get(job.Ring));
                    }
                    catch (Exception exception) { Console.WriteLine($"{job.Stage.Name}: {exception}"); }
                });
                worker.Start();
                worker.Join();
            }
        })).ToList();
        threads.ForEach(static thread => thread.Start());
        threads.ForEach(static thread => thread.Join());
        foreach (var stage in chosen)
        {
            double stand = 0, walk = 0, clumsy = 0;
            var first = true;
            foreach (var (s, ring, o) in all)
            {
                if (s != stage) continue;
                if (first) Console.WriteLine(o.Hero);
                first = false;
                var best = o.Stands.Max(r => r.Earned);
                var poor = o.Clumsy.Average(r => r.Earned);
                (stand, walk, clumsy) = (Math.Max(stand, best), Math.Max(walk, o.Walk.Earned), Math.Max(clumsy, poor));
                Console.WriteLine($"{ring,-13} stands {string.Join(" |", o.Stands)}  walks {o.Walk} x{o.Walk.Earned / Math.Max(best, 1):0.0}  clumsy {poor:0} x{poor / Math.Max(best, 1):0.00} [{string.Join(" |", o.Clumsy)}] {o.Raid}");
            }
            if (!first) Console.WriteLine($"{stage.Name,-9} ## stands {stand:0}, walks {walk:0} (x{walk / stand:0.00}), clumsy {clumsy:0} (x{clumsy / stand:0.00})");
        }
    }

    static void Stand(PlayedPlace place, Field game, Outcome o, UnitZoneModel ring, Stage stage)
    {
        var hero = game.Hero;
        for (var spot = 0; spot < 3; spot++)
        {
            var angle = MathF.Tau * spot / 2 + 0.7f;
            var far = spot == 2 ? hero.CatchingRadius.ToFloatUnsafe() * 0.6f : 0;
            var offset = spot == 0 ? default : new Vector3(MathF.Cos(angle), 0, MathF.Sin(angle)) * (ring.Def.maxPatrolArea + far);
            place.World.Ground.Nearest(ring.Pos + offset, 30, out var dry);
            if (dry != default) offset = dry - ring.Pos;
            game.Enter(stage.Scene, stage.Rings, ring.Pos + offset);
            o.Stands[spot] = game.Play(Warm, Seconds, static _ => { });
        }
        if (!ring.Unit.Def.visibleAttackZone) return;
        // outside the red line
        var text = "";
        foreach (var beyond in new[] { -1f, 2f, 6f })
        {
            var a = 0.7f + MathF.Tau / 2;
            var off = new Vector3(MathF.Cos(a), 0, MathF.Sin(a)) * (ring.Def.spawnRadius + ring.Unit.DetectionRadius + beyond);
            place.World.Ground.Nearest(ring.Pos + off, 30, out var dry);
            game.Enter(stage.Scene, stage.Rings, dry);
            text += $" {beyond:0}:{game.Play(Warm, Seconds, static _ => { })}";
        }
        o.Raid += " LINE" + text;
    }

    static void Walks(PlayedPlace place, Field game, Outcome o, UnitZoneModel ring, Stage stage)
    {
        game.Enter(stage.Scene, stage.Rings, ring.Pos + new Vector3(0, 0, ring.Def.maxPatrolArea));
        o.Walk = game.Play(Warm, Seconds, field => field.Follow(ring));
        for (var seed = 0; seed < Seeds; seed++)
        {
            game.Reseed(7 + seed);
            game.Enter(stage.Scene, stage.Rings, ring.Pos + new Vector3(0, 0, ring.Def.maxPatrolArea));
            o.Clumsy[seed] = game.Play(Warm, Seconds * 2, field => field.FollowClumsily(ring));
        }
        if (!ring.Unit.Def.visibleAttackZone) return;
        foreach (var share in new[] { 0.6 })
        {
            var (won, lost, late, seconds, load) = (0, 0, 0, 0.0, 0.0);
            for (var seed = 0; seed < Seeds * 3; seed++)
            {
                game.Reseed(70 + seed);
                game.Enter(stage.Scene, stage.Rings, ring.Pos - new Vector3(ring.Def.spawnRadius + ring.Unit.DetectionRadius + 12, 0, 0));
                var (result, took, cargo) = game.Raid(ring, share, 100);
                if (result > 0) won++; else if (result < 0) lost++; else late++;
                seconds += took; load += cargo;
            }
            o.Raid += $" RAID {share:0.0}: won {won} lost {lost} late {late}, {seconds / Seeds / 3:0} s, load {load / Seeds / 3:0}";
        }
        game.Enter(stage.Scene, stage.Rings, ring.Pos);
        o.Raid += $" STANDS {game.Raid(null, 0.6, 60)}";
    }

    internal readonly record struct Result(double Earned, double Caught, int Deaths, double Hurt)
    {
        public override string ToString() => $"{Earned,7:0} ({Caught,4:0} caught{(Hurt > 0 ? $", hurt {Hurt:0}%" : "")}{(Deaths > 0 ? $", {Deaths} deaths" : "")})";
    }

    internal sealed class Field
    {
        readonly PlayedPlace place;
        readonly string currency;

        /// <summary>What walking along with each herd has brought.</summary>
        public Dictionary<string, double> Known { get; } = [];

        double gained;
        int taken;

        readonly Dictionary<string, int> kinds = [];

        /// <summary>How many of a kind were ever caught.</summary>
        public int TakenOf(string unit) => kinds.GetValueOrDefault(unit);

        public Field(PlayedPlace place, string currency)
        {
            (this.place, this.currency) = (place, currency);
            Hero = place.App.Get<HeroesModel>().LocationPlayer;
            place.World.Events<UnitCatchEvent>().Subscribe(place.App.Lifetime, Note);
        }

        void Note(ReadOnlySpan<UnitCatchEvent> catches)
        {
            foreach (var one in catches)
            {
                if (one.heroGuid == Hero.Guid) kinds[one.unitKey] = TakenOf(one.unitKey) + 1;
                if (one.heroGuid != Hero.Guid || place.App.Get<UnitsModel>().Get(one.unitKey).IgnoreInGps) continue;
                taken++;
                gained += (place.App.Get<UnitsModel>().Get(one.unitKey).CurrentCost.GetValueOrDefault(currency, BigDouble.Zero) * Hero.GetExtraCurrencyPercent(currency)).ToDoubleUnsafe();
            }
        }

        readonly GroundPath path = new();
        readonly Dictionary<string, int> visits = [];
        Filter? units;
        UnitZoneModel? current;
        double since;
        bool isResting;

        public HeroModel Hero { get; }

        public string Visits()
        {
            var text = string.Join(", ", visits.Select(static pair => $"{pair.Key} {pair.Value}"));
            visits.Clear();
            return text;
        }

        public void Enter(string scene, string[] rings, Vector3 spot)
        {
            place.Hold();
            var zones = place.App.Get<UnitZonesModel>();
            place.App.Write(data =>
            {
                foreach (var key in rings)
                {
                    var ring = zones.Get(key);
                    data.UnitZones.Get(key).UnitCount.Value = ring.MaxUnitCount;
                    data.UnitZones.Get(key).RespawnUnitCount.Value = 0;
                    data.Units.Get(ring.UnitKey).CaughtOnce.Value = true;
                }

                data.CurrentLocationZone.Value = CoreConstants.LocationZones.At(spot);
                Hero.Data.BiomKey.Value = zones.Get(rings[0]).Unit.Def.biomKey;
            });
            Hero.Position = spot;
            place.Enter(scene);
            place.Turn(3);
            (current, decides) = (null, 0);
            units = place.World.Filter.With<UnitComponent>().With<PositionComponent>().Without<UnitIsCatchedMarker>().Build();
        }

        public Result Play(double warm, double seconds, Action<Field> act)
        {
            var (earned, caught, deaths, hurt) = (0.0, 0, 0, 0.0);
            var (began, away) = (Clock.Time, 0.0);
            var health = Hero.CurrentHealth;
            (gained, taken) = (0, 0);
            for (var frame = 0; Clock.Time < began + warm + seconds; frame++)
            {
                if (frame % 10 == 0)
                {
                    if (Clock.Time < away) place.Hold();
                    else act(this);
                    if (place.App.Data.FreezeStates.Lookup.TryGetValue("freeze_grellix", out var state)) state.ColdDamageAmount.Value = BigDouble.Zero;
                }

                place.Turn();
                if (Trace && frame % 120 == 0)
                {
                    var (n, near, dmg) = (0, 0, 0);
                    foreach (var e in units!) { if (e.Get<UnitComponent>().targetedRods.Count > 0) n++; if (Vector3.Distance(e.Get<PositionComponent>().position with { Y = 0 }, Hero.Position) < 21) near++; if (e.Has<UnitFsmStates.Attacking>()) dmg++; }
                    Console.WriteLine($"{Clock.Time - began,5:0} at {Hero.Position.X:0} {Hero.Position.Z:0} health {Hero.CurrentHealth:0} held {n} near {near} attacking {dmg} cargo {Hero.CurrentCargo:0} resting {isResting}");
                }
                var counts = Clock.Time > began + warm;
                if (Hero.CurrentHealth < health && counts) hurt += ((health - Hero.CurrentHealth) / Hero.Health).ToDoubleUnsafe();
                health = Hero.CurrentHealth;
                if (Hero.IsDead)
                {
                    if (counts) deaths++;
                    (gained, taken) = (0, 0);
                    place.App.Execute(new EmptyCargoHeroCommand(Hero.Guid));
                    place.App.Execute(new SetHeroHealthCommand(Hero.Guid));
                    away = Clock.Time + 12; // the way back
                    continue;
                }

                if (!counts) (gained, taken) = (0, 0);
                if (Hero.CurrentCargo < Hero.CargoSize * 0.6) continue;
                place.App.Execute(new EmptyCargoHeroCommand(Hero.Guid));
                (earned, caught, gained, taken) = (earned + gained, caught + taken, 0, 0);
            }

            (earned, caught) = (earned + gained, caught + taken);
            place.App.Execute(new EmptyCargoHeroCommand(Hero.Guid));
            place.App.Execute(new SetHeroHealthCommand(Hero.Guid));
            place.Hold();
            return new(earned * 60 / seconds, caught * 60 / seconds, deaths, hurt * 100 * 60 / seconds);
        }

        /// <summary>Goes with those that the tentacles hold, or to the nearest.</summary>
        public void Follow(UnitZoneModel ring)
        {
            var (sum, held, nearest, least) = (Vector3.Zero, 0, default(Vector3?), float.MaxValue);
            foreach (var entity in units!)
            {
                var unit = entity.Get<UnitComponent>();
                if (unit.model.Key != ring.UnitKey || Vector3.Distance(unit.position with { Y = 0 }, ring.Pos) > ring.Def.maxPatrolArea * 4) continue;
                var position = entity.Get<PositionComponent>().position with { Y = 0 };
                if (unit.targetedRods.Count > 0)
                {
                    sum += position;
                    held++;
                }

                var distance = Vector3.Distance(position, Hero.Position);
                if (distance < least && !entity.Has<BlockFishingTimerMarker>()) (least, nearest) = (distance, position);
            }

            var goal = held > 0 ? sum / held : nearest ?? ring.Pos;
            if (ring.Unit.BehaviourType == UnitBehaviourType.attacker) goal = Dodge(ring, goal);
            Walk(goal);
        }

        public static bool Trace = Environment.GetEnvironmentVariable("HUNT_TRACE") is not null;
        Random random = new(7);
        public void Reseed(int seed) => random = new(seed);

        public (int Result, double Seconds, double Cargo) Raid(UnitZoneModel? ring, double share, double most)
        {
            place.App.Execute(new EmptyCargoHeroCommand(Hero.Guid));
            place.App.Execute(new SetHeroHealthCommand(Hero.Guid));
            isResting = false;
            var began = Clock.Time;
            for (var frame = 0; Clock.Time < began + most; frame++)
            {
                if (frame % 10 == 0 && ring is not null) FollowClumsily(ring);
                if (place.App.Data.FreezeStates.Lookup.TryGetValue("freeze_grellix", out var state)) state.ColdDamageAmount.Value = BigDouble.Zero;
                place.Turn();
                if (!Hero.IsDead && Hero.CurrentCargo < Hero.CargoSize * share) continue;
                var result = Hero.IsDead ? -1 : 1;
                var cargo = Hero.CurrentCargo.ToDoubleUnsafe();
                place.Hold();
                return (result, Clock.Time - began, cargo);
            }
            place.Hold();
            return (0, most, Hero.CurrentCargo.ToDoubleUnsafe());
        }
        double decides;

        /// <summary>Looks once a second, keeps on walking where it was then, and now and then just stands.</summary>
        public void FollowClumsily(UnitZoneModel ring)
        {
            if (Clock.Time < decides) return;
            decides = Clock.Time + 0.6 + random.NextDouble() * 0.8;
            if (random.NextDouble() < 0.25) place.Hold();
            else Follow(ring);
        }

        /// <summary>Keeps what the tentacles hold in reach, away from jaws, and moves while balls fly.</summary>
        Vector3 Dodge(UnitZoneModel ring, Vector3 goal)
        {
            var reach = Hero.CatchingRadius.ToFloatUnsafe();
            var way = (goal - Hero.Position) with { Y = 0 };
            if (Hero.IsHurt || (isResting && Hero.CurrentHealth < Hero.Health * 0.9))
            {
                isResting = true;
                return ring.Pos - Vector3.Normalize(way + new Vector3(0.01f, 0, 0)) * (ring.Def.maxPatrolArea + ring.Unit.DetectionRadius + 8);
            }

            isResting = false;
            if (way.Length() > reach * 1.3f) return goal; // round the water, as everybody
            var push = Vector3.Zero;
            foreach (var entity in units!)
            {
                if (!entity.Has<UnitFsmStates.Attacking>()) continue;
                var from = (Hero.Position - entity.Get<PositionComponent>().position) with { Y = 0 };
                if (from.Length() is > 0.1f && from.Length() < MathF.Min(13, reach * 0.6f)) push += from / from.LengthSquared();
            }

            var step = way.Length() > reach * 0.75f ? Vector3.Normalize(way) : way.Length() < reach * 0.5f ? -Vector3.Normalize(way + new Vector3(0.01f, 0, 0)) : Vector3.Zero;
            if (ring.Unit.Def.attackType == UnitAttackType.range && way != default)
                step += new Vector3(way.Z, 0, -way.X) / way.Length() * (Clock.Time % 1.6 < 0.8 ? 1 : -1);
            step += push * 8;
            return step.Length() < 0.2f ? Hero.Position : Hero.Position + Vector3.Normalize(step) * 8;
        }

        /// <summary>Leaves a herd that has become small for the one that is worth most.</summary>
        public void Hunt(List<UnitZoneModel> rings)
        {
            if (current is null || (Clock.Time > since + 1 && Worth(current) * 1.2 < rings.Max(Worth)))
            {
                current = rings.MaxBy(Worth)!;
                since = Clock.Time;
                visits[current.Key] = visits.GetValueOrDefault(current.Key) + 1;
            }

            if (Vector3.Distance(Hero.Position, current.Pos) > current.Def.maxPatrolArea + Hero.CatchingRadius.ToFloatUnsafe() + 12) Walk(current.Pos);
            else Follow(current);
        }

        double Worth(UnitZoneModel ring)
        {
            var stock = ring.UnitCount + ring.RespawnUnitCount;
            var way = Math.Max(Vector3.Distance(Hero.Position, ring.Pos) - ring.Def.maxPatrolArea, 0) * 1.3 / Hero.MovementSpeed.ToDoubleUnsafe();
            return Known.GetValueOrDefault(ring.Key) * Math.Min(1, stock / (0.5 * ring.MaxUnitCount)) * 12 / (12 + way);
        }

        public void Walk(Vector3 goal)
        {
            var ground = place.World.Ground;
            ground.Nearest(goal, 100, out goal);
            if (ground.Path(Hero.Position, goal, path))
            {
                var ahead = path.Corners.FindLastIndex(corner => !ground.Blocked(Hero.Position, corner));
                while (ahead < path.Corners.Count - 1 && (ahead < 0 || Vector3.Distance(path.Corners[ahead], Hero.Position) < 2.5f)) ahead++;
                if (ahead >= 0) goal = path.Corners[ahead];
            }

            var way = new Vector2(goal.X - Hero.Position.X, goal.Z - Hero.Position.Z);
            if (way.Length() < 2)
            {
                place.Hold();
                return;
            }

            place.Hold(((int)MathF.Round(MathF.Atan2(way.Y, way.X) / MathF.Tau * 8) & 7) switch
            {
                0 => [KeyCode.Right],
                1 => [KeyCode.Right, KeyCode.Up],
                2 => [KeyCode.Up],
                3 => [KeyCode.Up, KeyCode.Left],
                4 => [KeyCode.Left],
                5 => [KeyCode.Left, KeyCode.Down],
                6 => [KeyCode.Down],
                _ => [KeyCode.Down, KeyCode.Right],
            });
        }
    }
}
