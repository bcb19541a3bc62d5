using System.Numerics;

namespace Grellix.Bench;

/// <summary>Grumble, the giant of the Steps: whoever stands is knocked out before he has him, however much he has bought, and whoever runs round him has him soon.</summary>
static class GiantBench
{
    const double Longest = 60;
    const int LookFrames = 10;

    static readonly Func<Beginning>[] stages =
    [
        static () => Kept("Steps"), static () => Kept("Steps").WithUpgrade("HP", 8), static () => Kept("Steps").WithUpgrade("HP", 6).WithUpgrade("Catching_Speed", 6),
        static () => Kept("Frostcap"), static () => Kept("Underroot"),
    ];

    static Beginning Kept(string name) => new Beginning(KeptGame.Read(name)).With("level_boss", 1);

    public static void Run()
    {
        Measure.Repeats = false;
        var fights = new (Fight Stands, Fight Moves)[stages.Length];
        var threads = stages.Select((begin, i) => new Thread(() => fights[i] = (Try(begin(), moves: false), Try(begin(), moves: true)))).ToList(); // each has a world of its own
        threads.ForEach(static thread => thread.Start());
        threads.ForEach(static thread => thread.Join());
        foreach (var (stands, moves) in fights) Console.WriteLine($"stands: {stands}; moves: {moves}");
        Measure.AtMost(0, fights.Count(static fight => fight.Stands.IsCaught), "times he is caught by who stands");
        Measure.AtMost(0, fights.Count(static fight => !fight.Moves.IsCaught), "times he isn't by who runs round him");
    }

    readonly record struct Fight(bool IsCaught, double Seconds)
    {
        public override string ToString() => $"{(IsCaught ? "caught" : "knocked out")} after {Seconds:0} s";
    }

    static Fight Try(Beginning beginning, bool moves)
    {
        using var place = new PlayedPlace(savedGame: beginning.Save());
        var ring = place.App.Get<UnitZonesModel>().Get("grumble");
        var hunter = new Hunter(place, "Metall1", PlayedPlace.Step);
        place.App.Write(data => (data.CurrentLocationZone.Value, hunter.Hero.Data.Cargo.Value) = (CoreConstants.LocationZones.At(ring.Pos), 0));
        hunter.Hero.Position = ring.Pos + new Vector3(0, 0, -12);
        place.Enter("scenes/Main");
        place.Turn(3);
        ring.WaitToSpawn = true;
        place.App.Execute(new UpdateUnitZoneRespawnCountCommand(ring.Key));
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
