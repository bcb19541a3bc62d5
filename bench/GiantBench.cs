using System.Numerics;

namespace Grellix.Bench;

/// <summary>Grumble, the giant of the Steps, and the Stompers of Underroot: whoever stands is knocked out before he has one, however much he has bought, and whoever runs round him has him soon.</summary>
static class GiantBench
{
    const double Longest = 60;
    const int LookFrames = 10;

    static readonly (string Ring, float Side, Func<Beginning> Begin)[] stages =
    [
        ("grumble", -12, static () => Kept("Steps")), ("grumble", -12, static () => Kept("Steps").WithUpgrade("HP", 8)),
        ("grumble", -12, static () => Kept("Steps").WithUpgrade("HP", 6).WithUpgrade("Catching_Speed", 6)),
        ("grumble", -12, static () => Kept("Frostcap")), ("grumble", -12, static () => Kept("Underroot")),
        ("stompers", 12, static () => Kept("Underroot").With("cocoon", 5)), ("stompers", 12, static () => Kept("Underroot").With("cocoon", 6)),
        ("stompers", 12, static () => Kept("Underroot").With("cocoon", 6).WithUpgrade("HP", 8).WithUpgrade("Catching_Speed", 6).WithUpgrade("Catching_Tentacles", 2)),
    ];

    static Beginning Kept(string name) => new Beginning(KeptGame.Read(name)).With("level_boss", 1);

    public static void Run()
    {
        Measure.Repeats = false;
        var fights = new (Fight Stands, Fight Moves)[stages.Length];
        Measure.SideBySide(stages.Select((stage, i) => (Action)(() => fights[i] = (Try(stage.Ring, stage.Side, stage.Begin(), moves: false), Try(stage.Ring, stage.Side, stage.Begin(), moves: true)))));
        foreach (var ((ring, _, _), (stands, moves)) in stages.Zip(fights)) Console.WriteLine($"{ring}: stands: {stands}; moves: {moves}");
        Measure.AtMost(0, fights.Count(static fight => fight.Stands.IsCaught), "times he is caught by who stands");
        Measure.AtMost(0, fights.Count(static fight => !fight.Moves.IsCaught), "times he isn't by who runs round him");
    }

    readonly record struct Fight(bool IsCaught, double Seconds)
    {
        public override string ToString() => $"{(IsCaught ? "caught" : "knocked out")} after {Seconds:0} s";
    }

    static Fight Try(string name, float side, Beginning beginning, bool moves)
    {
        using var place = new PlayedPlace(savedGame: beginning.Save());
        var ring = place.App.Get<UnitZonesModel>().Get(name);
        var hunter = new Hunter(place, "Money", PlayedPlace.Step);
        place.App.Write(data => (data.CurrentLocationZone.Value, hunter.Hero.Data.Cargo.Value) = (CoreConstants.LocationZones.At(ring.Pos), 0));
        hunter.Hero.Position = ring.Pos + new Vector3(0, 0, side);
        place.Enter("scenes/Main");
        place.Turn(3);
        if (ring.ManualSpawn)
        {
            ring.WaitToSpawn = true;
            place.App.Execute(new UpdateUnitZoneRespawnCountCommand(ring.Key));
        }

        place.Wait(2);
        place.App.Execute(new SetHeroHealthCommand(hunter.Hero.Guid));
        var (began, before) = (Clock.Time, ring.Unit.CaughtCount);
        for (var frame = 0; ring.Unit.CaughtCount == before && !hunter.Hero.IsDead && Clock.Time < began + Longest; frame++)
        {
            if (moves && frame % LookFrames == 0) hunter.Follow(ring);
            place.Turn();
        }

        return new(ring.Unit.CaughtCount > before, Clock.Time - began);
    }
}
