/*
 * Fights giants from several kept games in four ways and checks who catches them. Run plays the
 * stages side by side, and for each stage Try is called once for every Way, with a new world each
 * time. Try sets up the hero and the ring, then lets Steer choose the keys until a catch, a
 * knockout or the time limit. The fights are kept by stage and way, and the limits at the end of
 * Run count over them.
 */
using System.Numerics;

namespace Grellix.Bench;

/// <summary>Grumble, the giant of the Steps, and the Stompers of Underroot: whoever stands is knocked out before he has one, however much he has bought. Whoever runs round him has him soon, whoever runs wide circles, too, and who only takes some steps in any direction at the second try at the latest.</summary>
static class GiantBench
{
    const double Longest = 60;
    /// <summary>
    /// Steering is chosen anew only every tenth frame; in between the keys stay as they are.
    /// </summary>
    const int LookFrames = 10;

    /// <summary>So far from the giant one runs who keeps a good distance.</summary>
    const float Wide = 20;

    /// <summary>
    /// The values are also the index into the fights of a stage, so they have to run from 0 without
    /// gaps.
    /// </summary>
    enum Way
    {
        Stands,
        RunsRound,
        RunsWide,
        Stumbles,
    }

    /// <summary>
    /// Side is how far along Z from the middle of the ring the hero starts. Begin is called for
    /// each way anew, so no two fights share a Beginning.
    /// </summary>
    static readonly (string Ring, float Side, Func<Beginning> Begin)[] stages =
    [
        ("grumble", -12, static () => Kept("Steps")), ("grumble", -12, static () => Kept("Steps").WithUpgrade("HP", 8)),
        ("grumble", -12, static () => Kept("Steps").WithUpgrade("HP", 6).WithUpgrade("Catching_Speed", 6)),
        ("grumble", -12, static () => Kept("Frostcap")), ("grumble", -12, static () => Kept("Underroot")),
        ("stompers", 12, static () => Kept("Underroot").With("cocoon", 5)), ("stompers", 12, static () => Kept("Underroot").With("cocoon", 6)),
        ("stompers", 12, static () => Kept("Underroot").With("cocoon", 6).WithUpgrade("HP", 8).WithUpgrade("Catching_Speed", 6).WithUpgrade("Catching_Tentacles", 2)),
        ("stomper_king", 12, static () => Kept("Underroot").With("cocoon", 6)),
    ];

    static Beginning Kept(string name) => new Beginning(KeptGame.Read(name)).With("level_boss", 1);

    public static void Run()
    {
        Measure.Repeats = false;
        var fights = new Fight[stages.Length][];
        // Each stage writes only to its own slot, and its four ways are played one after the
        // other.
        Measure.SideBySide(stages.Select((stage, i) => (Action)(() => fights[i] = [.. Enum.GetValues<Way>().Select(way => Try(stage.Ring, stage.Side, stage.Begin(), way))])));
        foreach (var ((ring, _, _), ways) in stages.Zip(fights)) Console.WriteLine($"{ring}: {string.Join("; ", ways.Select(static (fight, way) => $"{(Way)way}: {fight}"))}");
        Measure.AtMost(0, fights.Count(static ways => ways[(int)Way.Stands].IsCaught), "times he is caught by who stands");
        Measure.AtMost(0, fights.Count(static ways => !ways[(int)Way.RunsRound].IsCaught), "times he isn't by who runs round him");
        Measure.AtMost(0, fights.Count(static ways => !ways[(int)Way.RunsWide].IsCaught), "times he isn't by who runs in wide circles");
        // Half of the stages, rounded down: with nine of them, four may fail. The other ways allow
        // no exception.
        Measure.AtMost(fights.Length / 2, fights.Count(static ways => !ways[(int)Way.Stumbles].IsCaught), "times he isn't by who only takes some steps");
    }

    /// <summary>
    /// Left is the share of the giant's health that remains, from 1 down to 0. It is only printed
    /// if he wasn't caught.
    /// </summary>
    readonly record struct Fight(bool IsCaught, double Seconds, double Left)
    {
        public override string ToString() => $"{(IsCaught ? "caught" : "knocked out")} after {Seconds:0} s{(IsCaught ? "" : $", {Left:P0} of him left")}";
    }

    static Fight Try(string name, float side, Beginning beginning, Way way)
    {
        using var place = new PlayedPlace(savedGame: beginning.Save());
        var ring = place.App.Get<UnitZonesModel>().Get(name);
        var hunter = new Hunter(place, "Money", PlayedPlace.Step);
        // Zone and position are written before the scene is entered, so that he is at the ring
        // from the first frame, with no cargo.
        place.App.Write(data => (data.CurrentLocationZone.Value, hunter.Hero.Data.Cargo.Value) = (CoreConstants.LocationZones.At(ring.Pos), 0));
        hunter.Hero.Position = ring.Pos + new Vector3(0, 0, side);
        place.Enter("scenes/Main");
        place.Turn(3);
        // Such a ring is told to wait for its spawn, and then its respawn count is brought up to
        // date.
        if (ring.ManualSpawn)
        {
            ring.WaitToSpawn = true;
            place.App.Execute(new UpdateUnitZoneRespawnCountCommand(ring.Key));
        }

        place.Wait(2);
        // Only after the two seconds of waiting, in which he may already have been hit.
        place.App.Execute(new SetHeroHealthCommand(hunter.Hero.Guid));
        var (began, before) = (Clock.Time, ring.Unit.CaughtCount);
        for (var frame = 0; ring.Unit.CaughtCount == before && !hunter.Hero.IsDead && Clock.Time < began + Longest; frame++)
        {
            if (frame % LookFrames == 0) Steer(way, place, hunter, ring);
            place.Turn();
        }

        place.Hold(); // keys are the same for the next one
        // The lowest share among the giants of this kind. It stays 1 if none is in the world any
        // more.
        var left = 1.0;
        foreach (var giant in place.World.Filter.With<UnitComponent>().With<GiantMarker>().Build())
            if (giant.Get<UnitComponent>() is var unit && unit.model == ring.Unit) left = Math.Min(left, (unit.currentHealth / unit.model.MaxHealth).ToDoubleUnsafe());
        // A catch in the same frame as a knockout counts as caught.
        return new(ring.Unit.CaughtCount > before, Clock.Time - began, left);
    }

    static void Steer(Way way, PlayedPlace place, Hunter hunter, UnitZoneModel ring)
    {
        // Stands matches none of the branches, so no key is touched.
        if (way == Way.RunsRound) hunter.Follow(ring);
        else if (way == Way.RunsWide) hunter.Circle(ring, Wide);
        else if (way == Way.Stumbles && Clock.Time % 1 < 0.5) hunter.Walk(hunter.FindPrey(ring) + new Vector3(Chance.Number(-8, 8), 0, Chance.Number(-8, 8)));
        else if (way == Way.Stumbles) place.Hold();
    }
}
