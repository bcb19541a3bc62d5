/*
 * Plays a simulated hunter at rings of prey and holds what the ways of hunting bring against fixed
 * limits. Run goes through the choices with Compare, the cold with Freeze, and then the stages,
 * where Hunt first finds out what hunting pays there and Try measures the rings with a Trial. A
 * measurement builds its own PlayedPlace from a saved beginning, calls Enter to refill the herds
 * and set the hero down, then lets Hunter.Earn play an action and count. Deaths, FirstDeath and
 * LongestWait belong to the run just played, so they are read after Earn and before the next one.
 */
using System.Numerics;

namespace Grellix.Bench;

/// <summary>
/// What each ring pays in a minute to somebody who stands, who only fidgets at its edge, who goes along with the herd, and who does so clumsily. It takes
/// some minutes, so it runs only when it is named: "Hunt", or "Hunt Steps Frostcap" for some stages of the game, "Hunt Steps snappers" for one ring.
/// </summary>
static class HuntBench
{
    /// <summary>
    /// Both are in seconds and go to Earn as the time before counting and the time counted. Earn
    /// gives back an amount per minute, which is why runs of 20, 60, 180 or 260 seconds can be
    /// compared with each other.
    /// </summary>
    const double Warm = 40, Seconds = 60;
    /// <summary>
    /// Where this many runs are made, their results are averaged by adding a third of each one. The
    /// runs that use chance take another seed for each try, so they differ from each other but come
    /// out of the same seeds next time.
    /// </summary>
    const int Tries = 3;

    /// <summary>So long the first catches count of somebody who comes to a full ring.</summary>
    const double FullSeconds = 30;

    /// <summary>So long somebody stays who walks into the middle of a full herd.</summary>
    const double FirstSeconds = 20;

    /// <summary>Between two herds so near to each other somebody with long arms reaches both.</summary>
    const float Neighbours = 60;

    /// <summary>So long one lives on red ground if one moves, and if one stands.</summary>
    const double LongLife = 300, ShortLife = 60;

    /// <summary>Harmless herds bring at most this share of what danger does.</summary>
    const double MostHarmless = 0.85;

    const double SecondsToSee = 0.5;

    /// <summary>Who fidgets and earns so much of what clumsy hunting brings may have been lucky, and is tried twice more.</summary>
    const double LuckyShare = 0.5;

    /// <summary>So long somebody holds a key who taps to and fro in comfort.</summary>
    static readonly double[] LongTaps = [0.2, 0.3, 0.45];

    /// <summary>So long somebody hunts in the cold before he would go to a fire.</summary>
    const double SecondsInCold = 180;
    /// <summary>
    /// It is the word on the command line that picks Freeze, and the name of the stage built there.
    /// It stands in neither table, so Run has to look for it separately.
    /// </summary>
    const string Cold = "Cold";

    /// <summary>
    /// The first entry is the program itself, which does no harm as entries are just compared with
    /// names. A name with a space in it, such as "Bridge, early", has to arrive as one quoted
    /// argument to match.
    /// </summary>
    static readonly string[] args = Environment.GetCommandLineArgs();

    /// <summary>From about the tenth minute on, hunting pays more than standing. Late, his arms have a full herd at once: what he gets where he arrives is hunted.</summary>
    sealed record Stage(
        string Name, Func<Beginning> Begin, string Currency, string[] Rings, bool IsEarly = false, bool IsRed = false, bool IsOld = false, bool IsFull = false,
        double FrameSeconds = PlayedPlace.Step, string Scene = "scenes/Main", string? Door = null, bool HasCrab = false, bool IsLate = false)
    {
        /// <summary>What a minute of his hunting has brought before, where it pays best. Those that let him rest go by it.</summary>
        public Dictionary<string, BigDouble> Known { get; init; } = [];
    }

    /// <summary>Whoever has grown must not live from the island where he began.</summary>
    static readonly string[] oldRings = ["nut_grove", "meadow", "blossoms", "ridge", "grown_meadow"];

    /// <summary>
    /// Static fields are set in the order of the text, and some rows spread oldRings while this
    /// table is built, so oldRings has to stay above it. Begin is run later, once for each place,
    /// so that no two places share a Beginning. In the rows made by size, 1 takes far_mites, 2 and
    /// 3 take glowbugs, and 4 and 5 take grown_glowbugs.
    /// </summary>
    static readonly Stage[] stages =
    [
        new("Island3", static () => Island(4, 2, 1, 1), "Money", ["meadow", "west_meadow", "blossoms"], IsEarly: true),
        new("Island10", static () => Island(6, 4, 3, 3), "Money", ["meadow", "blossoms", "ridge", "nut_grove"]),
        new("Island20", static () => Island(8, 5, 5, 4), "Money", ["blossoms", "ridge", "nut_grove"]),
        new("Island35", static () => Island(10, 7, 6, 4), "Money", ["blossoms", "ridge", "grown_meadow", "nut_grove"]),
        new("Island35, upgrades", static () => Island(10, 7, 6, 4).WithUpgrade("Catching_Radius", 5).WithUpgrade("HP", 2), "Money", ["blossoms", "ridge", "grown_meadow", "nut_grove"]),
        new("Bridge", static () => Island(8, 5, 5, 4).BehindEastGate(), "Money", ["leaf_glade", "ridge", "nut_grove", "snappers"]),
        new("Bridge, early", Early, "Money", ["leaf_glade", "snappers", "slingers"], IsRed: true),
        new("Bridge, first crab", static () => Island(8, 2, 4, 3).BehindEastGate().WithUpgrade("Catching_Speed", 1).With("bot_shop", 1).WithUpgrade("Bot_Delivers", 1), "Money", ["blossoms", "leaf_glade", "ridge"], HasCrab: true),
        new("Bridge, crab", static () => Island(8, 5, 5, 4).BehindEastGate().With("bot_shop", 1).WithUpgrade("Bot_Delivers", 1), "Money", ["blossoms", "leaf_glade", "ridge", "snappers"], HasCrab: true),
        new("Bridge, full herd", Stander, "Money", ["leaf_glade"], IsFull: true),
        new("Bridge, slow computer", Stander, "Money", ["leaf_glade"], IsFull: true, FrameSeconds: 0.1),
        new("Steps", static () => Kept("Steps"), "Money", ["grown_leaf_glade", "snappers", "slingers", "ridge", "grown_meadow"], IsRed: true),
        new("Steps, crab", static () => Kept("Steps").With("bot_shop", 1).WithUpgrade("Bot_Delivers", 1), "Money", ["blossoms", "grown_leaf_glade", "ridge"], HasCrab: true),
        new("Steps, horn", static () => Kept("Steps").WithUpgrade("First_Horn", 1), "Money", ["snappers", "clams"]),
        new("Steps, horn and crab", static () => Boosted("Boost_Catching_Speed").With("bot_shop", 1).WithUpgrade("Bot_Delivers", 1).WithUpgrade("First_Horn", 1), "Money", ["snappers", "clams"]),
        new("Steps, horn and long arms", static () => Kept("Steps").WithUpgrade("First_Horn", 1).WithUpgrade("Catching_Radius", 5).WithUpgrade("Catching_Tentacles", 3).WithUpgrade("Card_Reach", 3), "Money", ["clams", "big_bubbles"], FrameSeconds: 0.0667),
        new("Steps, fog", static () => Stander().With(static data => data.FogAreas.Lookup.GetOrCreate("steps_fog", out _).SetCellUnlocked(13, true)), "Money", ["leaf_glade", "big_bubbles"], IsFull: true),
        new("Steps, grown", static () => Kept("Frostcap"), "Money", ["snappers", "slingers", "clams", "bubbles", "big_bubbles"]),
        new("Steps, full", static () => Kept("Underroot"), "Money", ["grown_leaf_glade", "snappers", "slingers", "clams", "bubbles", "big_bubbles"]),
        new("Home, Steps", static () => Kept("Steps"), "Money", [.. oldRings, "grown_leaf_glade"], IsOld: true),
        new("Island35, Caviar", static () => Island(10, 7, 6, 4).WithUpgrade("Catching_Radius", 5), "Caviar", ["thicket"]),
        new("Home, Caviar", static () => Kept("Frostcap"), "Caviar", ["thicket"]),
        new("Home, basket", static () => Boosted("Quest_Cargo"), "Money", ["blossoms", "grown_meadow", "grown_leaf_glade"], IsFull: true),
        new("Home, boost", static () => Boosted("Boost_Catching_Speed"), "Money", ["blossoms", "grown_meadow", "grown_leaf_glade"], IsFull: true),
        new("Home, grip", static () => Boosted("Boost_Catching_Speed"), "Money", ["blossoms", "ridge", "grown_meadow", "nut_grove", "grown_leaf_glade"]),
        new("Home, reach", static () => Boosted("Boost_Catching_Radius"), "Money", ["blossoms", "ridge", "grown_meadow", "nut_grove", "grown_leaf_glade"]),
        new("Home, longest arms", static () => Boosted("Boost_Catching_Radius").WithUpgrade("Card_Reach", 5), "Money", ["ridge", "grown_meadow", "grown_leaf_glade"]),
        new("Steps, slow computer", static () => Kept("Frostcap"), "Money", ["clams", "bubbles"], FrameSeconds: 0.0625),
        new("Steps, full herds", static () => Kept("Frostcap"), "Money", ["clams", "bubbles", "big_bubbles"], IsFull: true),
        new("Home, Frostcap", static () => Kept("Frostcap"), "Money", [.. oldRings, "clams"], IsOld: true),
        new("Home, Underroot", static () => Kept("Underroot"), "Money", [.. oldRings, "clams"], IsOld: true),
        new("Frostcap", static () => Kept("Frostcap"), "SnowFlake", ["flurries", "skidders", "far_flurries", "lobbers"]),
        new("Frostcap, Coins", static () => Kept("Frostcap"), "Money", ["skidders", "lobbers"]),
        new("Frostcap, door", static () => Kept("Frostcap").With("winter_base", 4).WithUpgrade("Catching_Tentacles", 4).WithUpgrade("Catching_Radius", 5), "SnowFlake", ["flurries", "skidders"], Door: "winter_base"),
        new("Frostcap, fires", static () => Kept("Frostcap").With("campfire_1", 1).With("campfire_2", 1), "SnowFlake", ["flurries", "skidders", "twirlers", "lobbers"]),
        new("Frostcap, tentacles", static () => Kept("Frostcap").WithUpgrade("Catching_Tentacles", 3), "SnowFlake", ["skidders", "lobbers"]),
        new("Frostcap, grip", static () => Kept("Frostcap").WithUpgrade("Catching_Speed", 6), "SnowFlake", ["skidders", "lobbers"]),
        new("Frostcap, all", static () => Strong("Underroot"), "SnowFlake", ["flurries", "skidders", "far_skidders", "twirlers", "fire_flurries", "lobbers"]),
        new("Steps, all", static () => Strong("Underroot"), "Money", ["grown_leaf_glade", "snappers", "clams", "bubbles", "big_bubbles"]),
        new("Underroot6, all", static () => Strong("Underroot").With("cocoon", 6), "CaveMoney", ["mites", "grown_glowbugs", "moths", "crumblers"]),
        new("Frostcap, grown", static () => Kept("Underroot"), "SnowFlake", ["flurries", "skidders", "far_skidders", "fire_flurries", "lobbers", "woollies"]),
        .. new[] { 1, 2, 3, 4, 5 }.Select(static size => new Stage($"Underroot{size}", () => Kept("Underroot").With("cocoon", size), "CaveMoney", ["mites", size < 2 ? "far_mites" : size < 4 ? "glowbugs" : "grown_glowbugs", "moths"])),
        new("Underroot6", static () => Kept("Underroot").With("cocoon", 6), "CaveMoney", ["mites", "grown_glowbugs", "moths", "crumblers", "stompers"]),
        new("Underroot, Coins", static () => Kept("Underroot"), "Money", ["mites", "far_mites", "moths"]),
        new("Minute 40", static () => Kept("Minute 40"), "Money", ["blossoms", "ridge", "grown_meadow"], Door: "black_market", HasCrab: true),
        new("Evening 7, Underroot", static () => Kept("Evening 7"), "Money", ["mites", "grown_glowbugs", "moths"], IsLate: true),
        new("Evening 7, Frostcap", static () => Kept("Evening 7"), "Money", ["skidders", "far_skidders", "fire_flurries"], IsLate: true),
        new("Lagoon", static () => Kept("Lagoon"), "Pearl", ["guppies"], Scene: "scenes/Lagoon"),
        new("Lagoon, grown", static () => Kept("Lagoon").With("raft", 7).Owning(3000, "Pearl"), "Pearl", ["guppies", "wisps", "croakers", "moon_wisps"], Scene: "scenes/Lagoon"),
        new("Lagoon, last", static () => Kept("Lagoon").With("raft", 9).Owning(4000, "Pearl"), "Pearl", ["guppies", "wisps", "croakers", "moon_wisps"], Scene: "scenes/Lagoon"),
        new("Lagoon, upgrades", static () => Kept("Lagoon").With("raft", 9).Owning(4000, "Pearl").WithUpgrade("Lagoon_Speed", 5).WithUpgrade("Lagoon_Pay", 6).WithUpgrade("Lagoon_Health", 5), "Pearl", ["guppies", "wisps", "croakers", "moon_wisps"], Scene: "scenes/Lagoon"),
        new("Lagoon, all", static () => Kept("Lagoon").With("raft", 10).With("oyster_bed", 5).Owning(4000, "Pearl").WithUpgrade("Lagoon_Speed", 8).WithUpgrade("Lagoon_Pay", 12).WithUpgrade("Lagoon_Health", 10), "Pearl", ["guppies", "wisps", "croakers", "moon_wisps"], Scene: "scenes/Lagoon"),
    ];

    /// <summary>What else one can hunt at that stage: red ground pays clearly more.</summary>
    sealed record Choice(string Name, Func<Beginning> Begin, string[] Red, string[] Harmless, string Currency = "Money", string Scene = "scenes/Main");

    /// <summary>
    /// The names made here have to differ, as they pick the row on the command line: the Lagoon
    /// rows with raft 10 differ just by their oysters. For the Underroot, size 2 sets moths against
    /// mites and glowbugs, size 3 adds crumblers, size 4 swaps in grown_glowbugs, and size 5 adds
    /// stompers to the red side.
    /// </summary>
    static readonly Choice[] choices =
    [
        new("Choice, island", static () => Island(7, 4, 3, 3), ["nut_grove"], ["blossoms", "ridge"]),
        new("Choice, grown island", static () => Island(8, 5, 5, 4), ["nut_grove"], ["blossoms", "ridge"]),
        new("Choice, early", Early, ["snappers", "slingers"], ["leaf_glade", "ridge", "blossoms"]),
        new("Choice, bridge", static () => Island(8, 5, 5, 4).BehindEastGate(), ["snappers", "slingers"], ["leaf_glade", "ridge", "blossoms"]),
        new("Choice, Steps", static () => Kept("Steps"), ["snappers", "slingers", "nut_grove"], ["grown_leaf_glade", "ridge", "grown_meadow"]),
        new("Choice, second Step", static () => Kept("Steps").WithUpgrade("First_Horn", 1).With(static data => data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true), ["snappers", "slingers", "nut_grove"], ["bubbles", "clams"]),
        new("Choice, third Step", static () => Kept("Frostcap"), ["snappers", "slingers"], ["bubbles", "clams", "big_bubbles"]),
        new("Choice, Frostcap", static () => Kept("Frostcap"), ["lobbers"], ["flurries", "skidders"], "SnowFlake"),
        new("Choice, fires", static () => Kept("Underroot"), ["lobbers", "woollies"], ["skidders", "twirlers", "fire_flurries", "far_skidders"], "SnowFlake"),
        .. new[] { 2, 3, 4, 5, 6 }.Select(static size => new Choice($"Choice, Underroot{size}", () => Kept("Underroot").With("cocoon", size), size < 5 ? ["moths"] : ["moths", "stompers"], ["mites", size < 4 ? "glowbugs" : "grown_glowbugs", .. size < 3 ? Array.Empty<string>() : ["crumblers"]], "CaveMoney")),
        .. new (int Raft, int Oysters, int Upgrades)[] { (6, 1, 1), (7, 2, 2), (8, 3, 3), (9, 3, 5), (10, 4, 6), (10, 5, 8) }.Select(static at => new Choice($"Choice, Lagoon {at.Raft}.{at.Oysters}", () => Lagoon(at.Raft, at.Oysters, at.Upgrades), ["croakers"], ["guppies", "wisps", "moon_wisps"], "Pearl", "scenes/Lagoon")),
    ];

    static Beginning Lagoon(int raft, int oysters, int upgrades) => Kept("Lagoon").With("raft", raft).With("oyster_bed", oysters).Owning(4000, "Pearl")
        .WithUpgrade("Lagoon_Speed", upgrades).WithUpgrade("Lagoon_Pay", upgrades).WithUpgrade("Lagoon_Health", upgrades);

    /// <summary>
    /// The numbers go to four keys in this order, and the first goes to "upgrades": Island(4, 2, 1,
    /// 1) sets upgrades to 4, black_market to 2, spring to 1 and burrow to 1.
    /// </summary>
    static Beginning Island(int nest, int market, int spring, int burrow) =>
        new Beginning().With("upgrades", nest).With("black_market", market).With("spring", spring).With("burrow", burrow);

    /// <summary>Good hands whom the line leads to the Steps after seven minutes.</summary>
    static Beginning Early() => Island(6, 1, 1, 3).BehindEastGate().WithUpgrade("Capacity", 3);

    /// <summary>Who stands among the first Leaflings and lets a crab carry.</summary>
    static Beginning Stander() => Island(9, 4, 4, 4).BehindEastGate().WithUpgrade("Catching_Speed", 2).WithUpgrade("Catching_Radius", 1).WithUpgrade("Perk_Catching_Common", 2);

    /// <summary>Who has bought much that makes catches shorter and arms longer.</summary>
    static Beginning Strong(string name) => Kept(name).WithUpgrade("Catching_Speed", 6).WithUpgrade("Catching_Radius", 5).WithUpgrade("Catching_Tentacles", 2)
        .WithUpgrade("Card_Catching", 2).WithUpgrade("Card_Reach", 2).WithUpgrade("Medal_Catching", 1);

    /// <summary>Somebody on the Steps who has just taken a booster. It lasts as long as he is measured.</summary>
    static Beginning Boosted(string booster) => Kept("Steps").WithUpgrade("Catching_Speed", 3).WithUpgrade("Catching_Radius", 4).With(data =>
    {
        // A Trial plays all its ways one after the other in the same place, so the booster has to
        // outlast their sum and not just one run. The active time therefore starts far below zero
        // instead of at it.
        var record = data.TimedLimitedBoosters.Lookup.GetOrCreate(booster, out _);
        (record.IsActive.Value, record.TimeActive.Value, record.LastTimeActive.Value) = (true, -10_000, new GameTime(Clock.UtcNow));
    });

    static Beginning Kept(string name) => new(KeptGame.Read(name));

    public static void Run()
    {
        // "Hunt" is found in upper or lower case. The names of stages, choices and rings are
        // compared exactly.
        if (!args.Contains("Hunt", StringComparer.OrdinalIgnoreCase)) return;
        Measure.Repeats = false;
        // The name of a ring doesn't count here. With "Hunt snappers" this stays false, so all
        // choices, the cold and all stages run, and the stages that have snappers measure just
        // that ring.
        var isNamed = args.Contains(Cold) || stages.Any(static stage => args.Contains(stage.Name)) || choices.Any(static choice => args.Contains(choice.Name));
        foreach (var choice in choices)
            if (!isNamed || args.Contains(choice.Name)) Compare(choice);
        if (!isNamed || args.Contains(Cold)) Freeze();
        foreach (var stage in stages)
        {
            if (isNamed && !args.Contains(stage.Name)) continue;
            // Naming rings narrows what is measured, but stage.Rings stays whole: Hunt still tries
            // all of them for Known, Enter still fills them, and ListSpots still finds neighbours
            // among them.
            var rings = stage.Rings.Any(args.Contains) ? stage.Rings.Where(args.Contains).ToArray() : stage.Rings;
            var pays = new Pay[rings.Length];
            // An early stage keeps Known empty, so Enter writes no BestHunt for it and the heading
            // leaves out what hunting has brought.
            var hunter = stage.IsEarly ? stage : stage with { Known = Hunt(stage) };
            // A job has its own place and writes just its own slot, so the results line up with
            // the rings in whatever order the jobs end.
            Measure.SideBySide(rings.Select((ring, i) => (Action)(() => pays[i] = Try(hunter, ring))));

            Console.WriteLine($"{stage.Name}{(hunter.Known.TryGetValue(stage.Currency, out var known) ? $", where hunting has brought {known.ToDoubleUnsafe():0} a minute" : "")}:");
            for (var i = 0; i < pays.Length; i++) Console.WriteLine($"  {rings[i],-13} {pays[i]}");
            // The maxima may come from different rings, as a player is free to choose: 40 for
            // standing in one ring and 100 for going along in another give 0.4. The best hunting
            // also takes in short runs and clumsy hands, so a lucky way of play can't make
            // following look too low.
            var (stands, follows, stumbles) = (pays.Max(static pay => pay.Stands), pays.Max(static pay => Math.Max(pay.Follows, Math.Max(pay.Glances, pay.Stumbles))), pays.Max(static pay => pay.Stumbles));
            Measure.AtMost(0, pays.Sum(static pay => pay.Lost.Length), "places where somebody in flight got stuck or left his land");
            if (stage.IsRed) Measure.AtMost(0, pays.Max(static pay => pay.FollowerDeaths), $"times he is knocked out in {LongLife / 60:0} minutes on red ground who keeps moving");
            // Harmless rings hold 0 here, so the red ring that takes longest to knock him out
            // decides.
            if (stage.IsRed) Measure.AtMost(ShortLife, pays.Max(static pay => pay.StandsFor), "seconds he lives who stands there");
            // Both kinds must be there before they are compared. A stage narrowed to one ring has
            // a single group, and Max of the empty other one would throw.
            var clumsy = pays.ToLookup(static pay => pay.IsRed, static pay => pay.Stumbles);
            if (stage.IsRed && clumsy.Count == 2) Measure.AtMost(1, clumsy[false].Max() / clumsy[true].Max(), "times as much as red ground brings clumsy hands the best harmless herd");
            // What follows asks that hunting pays more than standing, which isn't expected of the
            // early stage. It is still printed, and its herd is still checked for places where it
            // gets stuck.
            if (stage.IsEarly) continue;
            for (var i = 0; i < pays[0].Arrivals.Length && !stage.IsLate; i++)
                Measure.AtMost(0.5, pays.Max(pay => pay.Arrivals[i].Stops) / pays.Max(pay => pay.Arrivals[i].Follows), $"times as much as going along brings who comes to the middle of a full herd {(i == 0 ? "that hasn't seen him yet" : "that knows him")} and stops");
            // With 100 for going along, 40 for standing passes at most stages, but not where IsOld
            // is set: there it may be 33.
            Measure.AtMost(stage.IsOld ? 0.33 : 0.5, stands / follows, "times as much as going along brings the best place to stand");
            // Clumsy hunting is part of the best hunting above, so this share can't be smaller
            // than the one before, and its limit is wider.
            Measure.AtMost(0.67, stands / stumbles, "times as much as clumsy hunting");
            // This limit works against the one for standing, so that rest beside a crab is neither
            // too good nor worthless. If standing brings 30, the best hunting must bring at least
            // 60, and following the best harmless herd at most 120.
            if (stage.HasCrab) Measure.AtMost(4, pays.Where(static pay => !pay.IsRed).Max(static pay => pay.Follows) / stands, "times as much as resting beside the Puffers, with a crab that carries, brings the best harmless herd");
            Measure.AtMost(0.67, pays.Max(static pay => pay.Fidgets.Max()) / stumbles, "times as much as clumsy hunting brings who only fidgets at the edge of a ring");
        }
    }

    /// <summary>The first coat is felt among the best prey that no fire warms, and nobody misses it where he arrives.</summary>
    static void Freeze()
    {
        // Slots 0 and 1 are flurries without and with the coat, at fire level 0. Slots 2 and 3 are
        // far_skidders without and with it, at fire level 5. The remainder of i by 2 is the level
        // of the coat.
        var pays = new double[4];
        Measure.SideBySide(pays.Select((_, i) => (Action)(() =>
        {
            var (key, fire) = i < 2 ? ("flurries", 0) : ("far_skidders", 5);
            var stage = new Stage(Cold, () => Kept("Frostcap").With("campfire_1", fire).WithUpgrade("Warm_Coat", i % 2), "SnowFlake", [key]);
            using var place = new PlayedPlace(savedGame: stage.Begin().Save());
            var (ring, hunter) = (place.App.Get<UnitZonesModel>().Get(key), new Hunter(place, stage.Currency, PlayedPlace.Step) { IsWarm = false });
            Enter(place, hunter, stage, ring, ring.Pos);
            // Nothing is left out at the start, since the cold counts from his arrival.
            pays[i] = hunter.Earn(0, SecondsInCold, () => hunter.Follow(ring));
        })));
        // The two limits divide the opposite way round. Here the coat may bring at most a tenth
        // more: 108 against 100 passes. Below, going without it must cost at least a fifth: 70
        // against 100 passes, 90 doesn't.
        Measure.AtMost(1.1, pays[1] / pays[0], $"times as much brings the first coat where one arrives ({pays[0]:0} Snowflakes a minute without it)");
        Measure.AtMost(0.8, pays[2] / pays[3], $"times as much as with it brings hunting far from the fires without one ({pays[2]:0} instead of {pays[3]:0})");
    }

    /// <summary>Somebody who steers as people do: he sees twice a second where they are.</summary>
    static void Compare(Choice choice)
    {
        var (name, red) = (choice.Name, choice.Red);
        // The red rings have to come first, as the limit below splits the results by position with
        // Take and Skip.
        string[] rings = [.. red, .. choice.Harmless];
        var pays = new (double Coins, int Falls, double StandsFor)[rings.Length];
        Measure.SideBySide(rings.Select((ring, i) => (Action)(() => pays[i] = Play(new Stage(name, choice.Begin, choice.Currency, rings, Scene: choice.Scene), ring))));
        Console.WriteLine($"{name}: {string.Join(" · ", rings.Select((ring, i) => $"{ring} {pays[i].Coins:0}{(pays[i].Falls > 0 ? $", {pays[i].Falls} falls" : "")}{(pays[i].StandsFor > 0 ? $", who stands falls after {pays[i].StandsFor:0} s" : "")}"))}");
        // The best of each side counts: with 100 from the best red ring, a harmless one may bring
        // 85.
        Measure.AtMost(MostHarmless, pays.Skip(red.Length).Max(static pay => pay.Coins) / pays.Take(red.Length).Max(static pay => pay.Coins), "times as much as red ground brings the best harmless herd");

        Measure.AtMost(ShortLife, pays.Max(static pay => pay.StandsFor), "seconds he lives who stands there");

        static (double, int, double) Play(Stage stage, string key)
        {
            using var place = new PlayedPlace(savedGame: stage.Begin().Save());
            var ring = place.App.Get<UnitZonesModel>().Get(key);
            var (hunter, looks) = (new Hunter(place, stage.Currency, stage.FrameSeconds), 0.0);
            Enter(place, hunter, stage, ring, ring.Pos + new Vector3(ring.Def.maxPatrolArea, 0, 0));
            // The parts of a tuple are worked out from left to right, so Deaths is read after Earn
            // has played. The other way round it would miss the falls of this run.
            var (coins, falls) = (hunter.Earn(Warm, 2 * Seconds, () =>
            {
                // Between two looks nothing new is ordered, so he goes on with what Follow last
                // told him, even if the herd has turned. The first look comes at once, as looks
                // starts at 0.
                if (Clock.Time < looks) return;
                looks = Clock.Time + SecondsToSee;
                hunter.Follow(ring);
            }), hunter.Deaths);
            // A herd without a visible attack zone isn't tried for standing. Its 0 keeps it out of
            // the longest life and out of the printed line.
            if (!ring.Unit.Def.visibleAttackZone) return (coins, falls, 0);
            // The hunt before has thinned the herd and moved him away, so the place is set up
            // again, with him in the middle. What he earns while he stands is dropped, and just
            // the time of his first fall is kept.
            Enter(place, hunter, stage, ring, ring.Pos);
            hunter.Earn(0, ShortLife, () => place.Hold());
            return (coins, falls, hunter.FirstDeath);
        }
    }

    /// <summary>In a minute.</summary>
    readonly record struct Pay(bool IsRed, double[] Spots, double[] Fidgets, double Follows, double Stumbles, double Glances, double LongestWait, int Deaths, int FollowerDeaths, double StandsFor, string[] Lost, (double Stops, double Follows)[] Arrivals)
    {
        public double Stands => Spots.Max();

        public override string ToString() => $"stands {string.Join('/', Spots.Select(static spot => $"{spot:0}")),15} · fidgets {string.Join('/', Fidgets.Select(static spot => $"{spot:0}"))} · follows {Follows,7:0} · clumsy {Stumbles,7:0} · in short runs {Glances,7:0}, longest without a catch {LongestWait:0} s · new herd, known one: stops or follows {string.Join(", ", Arrivals.Select(static one => $"{one.Stops:0}/{one.Follows:0}"))}{(Deaths > 0 ? $" · {Deaths} times knocked out where he stood" : "")}{(FollowerDeaths > 0 ? $" · {FollowerDeaths} times on the hunt" : "")}{string.Concat(Lost.Select(static lost => $"\n    {lost}"))}";
    }

    /// <summary>
    /// Gives the best pay per minute for each currency over all rings of the stage, also for
    /// currencies other than the stage's own. Enter writes it as BestHunt, so it has to be known
    /// before the ways of standing are tried.
    /// </summary>
    static Dictionary<string, BigDouble> Hunt(Stage stage)
    {
        var hunts = new List<(string Currency, BigDouble Earned)>[stage.Rings.Length];
        Measure.SideBySide(stage.Rings.Select((key, i) => (Action)(() =>
        {
            using var place = new PlayedPlace(savedGame: stage.Begin().Save());
            var (ring, hunter) = (place.App.Get<UnitZonesModel>().Get(key), new Hunter(place, stage.Currency, stage.FrameSeconds));
            Enter(place, hunter, stage, ring, ring.Pos);
            hunter.Earn(0, Warm, () => hunter.Follow(ring));
            // The counters are set to zero after the warm-up, so that they hold just the measured
            // time when they are read below.
            place.App.Write(static data =>
            {
                foreach (var currency in data.Currencies.Lookup) (currency.Caught.Value, currency.HuntSeconds.Value) = (BigDouble.Zero, 0);
            });
            hunter.Earn(0, Seconds, () => hunter.Follow(ring));
            // Currencies for which no hunting time was counted are left out, and so get no
            // BestHunt later. The factor turns the amount into one per minute, whatever Seconds
            // is.
            hunts[i] = [.. place.App.Get<CurrenciesModel>().AllValues.Where(static currency => currency.Data.HuntSeconds.Value > 0).Select(static currency => (currency.Key, currency.Data.Caught.Value * 60 / Seconds))];
        })));
        // If one ring brought 90 of a currency and another 120, it keeps 120.
        return hunts.SelectMany(static hunt => hunt).GroupBy(static one => one.Currency, static one => one.Earned).ToDictionary(static all => all.Key, static all => all.Aggregate(BigDouble.Max));
    }

    static Pay Try(Stage stage, string key)
    {
        using var place = new PlayedPlace(savedGame: stage.Begin().Save());
        return new Trial(stage, place, place.App.Get<UnitZonesModel>().Get(key)).Run();
    }

    /// <summary>All ways to hunt one herd, one after the other. The world goes on between them, so another order brings other numbers.</summary>
    sealed class Trial(Stage stage, PlayedPlace place, UnitZoneModel ring)
    {
        /// <summary>
        /// Its length is about 0.99, so the edge lies just inside the patrol circle. It points
        /// along neither axis.
        /// </summary>
        static readonly Vector3 direction = new(0.76f, 0, 0.64f);

        readonly Hunter hunter = new(place, stage.Currency, stage.FrameSeconds);
        /// <summary>
        /// A warm-up would thin out the herd that an IsFull stage wants to measure whole, so
        /// counting starts at once there and ends after 30 seconds.
        /// </summary>
        readonly double warm = stage.IsFull ? 0 : Warm, seconds = stage.IsFull ? FullSeconds : Seconds;
        readonly bool isRed = ring.Unit.Def.visibleAttackZone;
        /// <summary>
        /// This is an offset from the middle of the ring and not a place, so ring.Pos has to be
        /// added.
        /// </summary>
        readonly Vector3 edge = direction * ring.Def.maxPatrolArea;

        public Pay Run()
        {
            var (spots, deaths, standsFor) = Stand();
            var (follows, followerDeaths, lost) = Follow();
            // It has to come before Fidget, which needs its result to tell which runs look lucky.
            var stumbles = Stumble();
            var fidgets = Fidget(stumbles);
            var (glances, longestWait) = RunAndLook();
            return new Pay(isRed, spots, fidgets, follows, stumbles, glances, longestWait, deaths, followerDeaths, standsFor, lost, [Arrive(isNew: true), Arrive(isNew: false)]);
        }

        (double[] Earned, int Deaths, double StandsFor) Stand()
        {
            var (deaths, standsFor) = (0, 0.0);
            // The lambda adds to deaths and sets standsFor, so ToArray must have run it before
            // they are returned. Left lazy, it would give back two zeros.
            var pays = ListSpots().Select((spot, i) =>
            {
                Enter(place, hunter, stage, ring, spot);
                var earned = hunter.Earn(warm, seconds, () =>
                {
                    // The first three spots are taken without thought: he stays as Enter left him,
                    // whatever hits him. From the fourth on, Hunter.Stand steers him.
                    if (i >= 3) hunter.Stand(ring, spot); // whoever stands there has thought of his health
                });
                deaths += hunter.Deaths;
                // The length of his life is taken from the middle of the ring, spot 0. The deaths
                // above are added up over all spots.
                if (isRed && i == 0) standsFor = hunter.FirstDeath;
                return earned;
            }).ToArray();
            return (pays, deaths, standsFor);
        }

        /// <summary>In the ring, at its edge and beside it, then where somebody could have found a better place.</summary>
        Vector3[] ListSpots()
        {
            var neighbours = stage.Rings.Select(place.App.Get<UnitZonesModel>().Get).Where(other => other != ring && Vector3.Distance(other.Pos, ring.Pos) < Neighbours);
            // Stand goes by the index, so these three must stay in front and other spots go behind
            // them.
            List<Vector3> spots = [ring.Pos, ring.Pos + edge, ring.Pos - edge * 1.5f];
            // With a patrol area of 10 and a detection radius of 5 these lie 0, 13.5, 15 and 19.5
            // from the middle, the second on the far side. The middle comes twice, this time with
            // a player who minds his health.
            if (isRed) spots.AddRange(new[] { 0, -0.9f, 1, 1.3f }.Select(share => ring.Pos + direction * (share * (ring.Def.maxPatrolArea + ring.Unit.DetectionRadius)))); // in the middle, and where the red ends
            spots.AddRange(neighbours.Select(other => (other.Pos + ring.Pos) / 2));
            // He stands on the circle around the building, on the side that faces the ring.
            // Without such a building the spot is left out.
            if (stage.Door is { } door && place.App.Get<ConstructionsModel>().Get(door) is { } buyer) spots.Add(buyer.Pos + Maths.Direction(ring.Pos - buyer.Pos) * buyer.Def.radius);
            return [.. spots];
        }

        (double Earned, int Deaths, string[] Lost) Follow()
        {
            var herd = new Herd(place, ring);
            var (earned, deaths) = (0.0, 0);
            // On red ground in a red stage there is one long run instead of three: 40 seconds of
            // warm-up and 260 counted make the 300 of LongLife. Run then asks that he isn't
            // knocked out in it.
            var runs = stage.IsRed && isRed ? 1 : Tries;
            for (var i = 0; i < runs; i++)
            {
                Enter(place, hunter, stage, ring, ring.Pos + edge);
                earned += hunter.Earn(warm, runs == 1 ? LongLife - Warm : seconds, () =>
                {
                    // The herd is looked at on each call, since Look measures rests and swings by
                    // the time between its calls. One Herd serves all runs, so what it finds adds
                    // up.
                    herd.Look();
                    hunter.Follow(ring);
                }) / runs;
                deaths += hunter.Deaths;
            }

            return (earned, deaths, herd.Lost);
        }

        /// <summary>He looks once a second, and stands a quarter of the time.</summary>
        double Stumble()
        {
            var earned = 0.0;
            for (var i = 0; i < Tries; i++)
            {
                Enter(place, hunter, stage, ring, ring.Pos + edge);
                var (random, looks) = (new Random(7 + i), 0.0);
                earned += hunter.Earn(warm, seconds, () =>
                {
                    if (Clock.Time < looks) return;
                    // The next look comes after 0.6 to 1.4 seconds, one second on average. Until
                    // then he keeps running or standing as he last chose.
                    looks = Clock.Time + 0.6 + random.NextDouble() * 0.8;
                    if (random.NextDouble() < 0.25) place.Hold();
                    else hunter.Follow(ring);
                }) / Tries;
            }

            return earned;
        }

        /// <summary>
        /// Gives one result for each edge and way: five ways at a harmless ring, ten at a red one,
        /// which has two edges.
        /// </summary>
        double[] Fidget(double stumbles)
        {
            // On red ground he also fidgets just inside where the red ends: with a patrol area of
            // 10 and a detection radius of 5, 13.5 from the middle.
            Vector3[] edges = isRed ? [ring.Pos + edge, ring.Pos + direction * (0.9f * (ring.Def.maxPatrolArea + ring.Unit.DetectionRadius))] : [ring.Pos + edge];
            return [.. edges.SelectMany(spot =>
            {
                // The runs at a spot share this generator, so a repeated run goes on with new
                // numbers instead of playing the first one again.
                var random = new Random(27);
                Action[] ways = [() => hunter.Fidget(ring, spot, random), () => hunter.Tap(ring, spot), .. LongTaps.Select(length => (Action)(() => hunter.TapLonger(ring, spot, length)))];
                return ways.Select(play =>
                {
                    var earned = Earn();
                    // If clumsy hunting brings 100, a result of 40 stands as it is. A result of 60
                    // is played twice more, and with 30 and 30 it becomes 40.
                    return earned < LuckyShare * stumbles ? earned : (earned + Earn() + Earn()) / 3;

                    double Earn()
                    {
                        Enter(place, hunter, stage, ring, spot);
                        return hunter.Earn(warm, seconds, play);
                    }
                });
            })];
        }

        (double Earned, double LongestWait) RunAndLook()
        {
            var (earned, longestWait) = (0.0, 0.0);
            for (var i = 0; i < Tries; i++)
            {
                Enter(place, hunter, stage, ring, ring.Pos + edge);
                var (random, looks, stops) = (new Random(17 + i), 0.0, 0.0);
                earned += hunter.Earn(warm, seconds, () =>
                {
                    // While he recovers, Recovers has the turn and no new run is begun. The times
                    // below go by the clock and run on meanwhile.
                    if (hunter.Recovers(ring, edge)) return;
                    if (Clock.Time >= looks)
                    {
                        // He runs for 0.3 to 1 second, then stands for 1 to 4 before he looks
                        // again. If both draws are 0.5 at second 10, he stops at 10.65 and runs
                        // again at 13.15.
                        stops = Clock.Time + 0.3 + random.NextDouble() * 0.7;
                        looks = stops + 1 + random.NextDouble() * 3;
                        hunter.RunIntoCrowd(ring);
                    }
                    else if (Clock.Time >= stops) place.Hold();
                }) / Tries;
                // The worst of the tries is kept here, not their average, as a single long wait is
                // what a player would notice.
                longestWait = Math.Max(longestWait, hunter.LongestWait);
            }

            return (earned, longestWait);
        }

        /// <summary>He walks into the middle of a full herd, and stops there or goes on with it.</summary>
        (double Stops, double Follows) Arrive(bool isNew)
        {
            var pays = new double[2];
            // The runs 0 to 2 divide to slot 0, where he stops, and 3 to 5 to slot 1, where he
            // goes along.
            for (var i = 0; i < pays.Length * Tries; i++)
            {
                Enter(place, hunter, stage, ring, ring.Pos + edge, isNew);
                // He walks in before Earn starts, so what he gets on the way isn't counted.
                hunter.WalkTo(ring.Pos);
                pays[i / Tries] += hunter.Earn(0, FirstSeconds, i < Tries ? () => place.Hold() : () => hunter.Follow(ring)) / Tries;
            }

            return (pays[0], pays[1]);
        }
    }

    /// <summary>All herds are there and full, and know him if they aren't new.</summary>
    static void Enter(PlayedPlace place, Hunter hunter, Stage stage, UnitZoneModel ring, Vector3 spot, bool isNew = false)
    {
        // The order from the run before would otherwise carry him on into this one.
        place.Hold();
        place.World.Ground.Nearest(spot, 30, out var dry);
        place.App.Write(data =>
        {
            // All rings of the stage are filled, not just the measured one, since he may stand
            // between two herds or reach a neighbour's.
            foreach (var other in stage.Rings)
            {
                var zone = place.App.Get<UnitZonesModel>().Get(other);
                (data.UnitZones.Get(other).UnitCount.Value, data.UnitZones.Get(other).RespawnUnitCount.Value, data.UnitZones.Get(other).IsUnlocked.Value) = (zone.MaxUnitCount, 0, true);
                (data.Units.Get(zone.UnitKey).CaughtOnce.Value, data.Units.Get(zone.UnitKey).CaughtCount.Value) = (!isNew, isNew ? 0 : 1000); // else they know him
            }

            foreach (var (currency, perMinute) in stage.Known) data.Currencies.Get(currency).BestHunt.Value = perMinute;
            // He is put there instead of walking in, so the zone and the biome are written to fit
            // the new ring.
            data.CurrentLocationZone.Value = CoreConstants.LocationZones.At(spot);
            hunter.Hero.Data.BiomKey.Value = ring.Unit.Def.biomKey;
        });
        // If no ground was found near the spot, dry is left at its default, and he is put on the
        // spot itself.
        hunter.Hero.Position = dry == default ? spot : dry;
        // The scene is entered after the data and his position are set, so that it starts with
        // full herds and with him in place.
        place.Enter(stage.Scene);
        if (!stage.IsFull) place.Turn(3);
    }

    /// <summary>Who of a herd in flight stands still for long, or leaves its land.</summary>
    sealed class Herd(PlayedPlace place, UnitZoneModel ring)
    {
        /// <summary>Those that fly need some room to turn at the shore, and whoever stands there reaches them.</summary>
        const float Still = 1, WidestShore = 7;

        /// <summary>Those that fly may cross a house or some trees. They have land on all sides then.</summary>
        const float LargestHouse = 12;
        const double LongestRest = 3;

        /// <summary>Whoever flies fast swings out over a bay when he turns at its shore.</summary>
        const double LongestSwing = 0.5;

        static readonly Vector3[] sides = [Vector3.UnitX, -Vector3.UnitX, Vector3.UnitZ, -Vector3.UnitZ];

        readonly Filter fleeing = place.World.Filter.With<UnitComponent>().With<PositionComponent>().With<UnitFsmStates.Escaping>().With<UnitInDangerMarker>().Build();
        /// <summary>
        /// Place and Since tell where and when the current rest began, Seen when the animal was
        /// last looked at. Old entries stay, and Seen shows that they are out of date.
        /// </summary>
        readonly Dictionary<Entity, (Vector3 Place, double Since, double Seen)> stood = [];
        readonly Dictionary<Entity, (double Since, double Seen)> away = [];
        readonly HashSet<string> lost = [];

        /// <summary>
        /// The positions in these sentences are rounded to whole numbers and kept in a set, so many
        /// animals stuck at one place count once. Sorting keeps the printed order steady.
        /// </summary>
        public string[] Lost => [.. lost.Order()];

        public void Look()
        {
            var ground = place.World.Ground;
            var land = ground.PieceAt(ring.Pos, 100);
            foreach (var entity in fleeing)
            {
                // The height is dropped, so that bobbing in the air doesn't pass for getting away.
                var (unit, position) = (entity.Get<UnitComponent>(), entity.Get<PositionComponent>().position with { Y = 0 });
                // The filter finds all that flee in the whole world, so other kinds are passed
                // over here. The kind decides, not the ring it came from.
                if (unit.model.Key != ring.UnitKey) continue;
                // Above a house there is land 12 away on all four sides, so it isn't counted as
                // away. Past the shore at least one side is open, and it is.
                if (!IsOn(position) && !sides.All(side => IsOn(position + side * LargestHouse)))
                {
                    // A short return doesn't end a swing: whoever is out again within half a
                    // second keeps the old start. Out since 10.0 and still out at 10.6, it has
                    // left its land.
                    var since = away.TryGetValue(entity, out var swing) && Clock.Time < swing.Seen + LongestSwing ? swing.Since : Clock.Time;
                    away[entity] = (since, Clock.Time);
                    if (Clock.Time > since + LongestSwing) lost.Add($"left its land at {position.X:0}, {position.Z:0}");
                }

                // A rest begins anew when an animal is first seen, wasn't seen fleeing for over a
                // second, or is more than 1 from where the rest began. That place isn't moved
                // along, so slow creeping adds up: steps of 0.3 in one direction end the rest with
                // the fourth.
                if (!stood.TryGetValue(entity, out var last) || Clock.Time > last.Seen + 1 || Vector3.Distance(last.Place, position) > Still) stood[entity] = (position, Clock.Time, Clock.Time);
                else if (Clock.Time > last.Since + LongestRest) lost.Add($"stood still in flight at {position.X:0}, {position.Z:0}");
                else stood[entity] = last with { Seen = Clock.Time };
            }

            // Water within 7 of the shore still counts as land, but it has to be the piece the
            // ring lies on. Reaching another island counts as leaving.
            bool IsOn(Vector3 place) => ground.PieceAt(place, WidestShore) == land;
        }
    }
}
