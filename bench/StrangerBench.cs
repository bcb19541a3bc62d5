using System.Buffers;
using System.Numerics;

namespace Grellix.Bench;

/// <summary>
/// Somebody who sees the game for the first time: he looks every few seconds, takes a short run to where he saw somebody, and stands the rest of the time.
/// In each of his first minutes hunting Puffers has to pay him more than standing among them, or he learns that standing is best, and behind the bridge he must
/// not feel weaker than at home. It takes some minutes, so it runs only when it is named.
/// </summary>
static class StrangerBench
{
    const string Puffers = "blossoms";
    const int Minutes = 10, Tries = 3;
    const double Warm = 12, Seconds = 60, LeastGain = 1.5;

    public static void Run()
    {
        if (!Environment.GetCommandLineArgs().Contains("Stranger", StringComparer.OrdinalIgnoreCase)) return;
        Measure.Repeats = false;
        var games = Play();
        List<(string Name, string Ring, Func<Beginning> Begin)> tries =
        [
            .. games.Select(static game => ($"minute {game.Minute}", Puffers, new Func<Beginning>(() => new Beginning(game.Kept)))),
            .. new[] { Puffers, "ridge", "leaf_glade" }.Select(static ring => ("the bridge", ring, new Func<Beginning>(AtBridge))),
        ];
        var pays = new (double Stands, double Hunts)[tries.Count];
        Measure.SideBySide(tries.Select((one, i) => (Action)(() => pays[i] = Try(one.Begin(), one.Ring))));
        for (var i = 0; i < pays.Length; i++) Console.WriteLine($"  {tries[i].Name,-10} {tries[i].Ring,-10} stands {pays[i].Stands,5:0} · hunts {pays[i].Hunts,5:0}");
        Measure.AtMost(1 / LeastGain, pays.SkipLast(2).Max(static pay => pay.Stands / pay.Hunts), "times as much as his hunting brings standing among the Puffers");
        Measure.AtMost(1 / LeastGain, pays[^3..^1].Max(static pay => pay.Hunts) / pays[^1].Hunts, "times as much as the first prey behind the bridge brings the best at home");
    }

    /// <summary>What he has at the end of each minute from which on there are Puffers.</summary>
    static List<(int Minute, KeptGame Kept)> Play()
    {
        var games = new List<(int, KeptGame)>();
        WholeGame.Play([game =>
        {
            var player = new SimulatedPlayer(game) { IsClumsy = true };
            for (var minute = 1; minute <= Minutes; minute++)
            {
                player.Play(60);
                if (minute == 1 || !game.Get<UnitZonesModel>().Get(Puffers).IsActive) continue; // he has just seen the first ones
                var bytes = new ArrayBufferWriter<byte>();
                UdRoot.Serialize(game.App.UserDataService.Root, bytes);
                games.Add((minute, new KeptGame(Clock.UtcNow, bytes.WrittenSpan.ToArray())));
            }
        }], content: "", seed: 1);
        return games;
    }

    /// <summary>What slow players have by then.</summary>
    static Beginning AtBridge() =>
        new Beginning().With("upgrades", 8).With("black_market", 2).With("spring", 4).With("burrow", 3).WithUpgrade("Catching_Speed", 1).BehindEastGate();

    static (double Stands, double Hunts) Try(Beginning beginning, string key)
    {
        using var place = new PlayedPlace(savedGame: beginning.Save());
        var ring = place.App.Get<UnitZonesModel>().Get(key);
        var hunter = new Hunter(place, CurrencyKeys.Money, PlayedPlace.Step);
        var (stands, hunts) = (0.0, 0.0);
        for (var i = 0; i < Tries; i++)
        {
            Enter();
            stands += hunter.Earn(Warm, Seconds, static () => { }) / Tries;
            Enter();
            var (random, looks, rests) = (new Random(i), 0.0, 0.0);
            hunts += hunter.Earn(Warm, Seconds, () =>
            {
                if (Clock.Time >= looks)
                {
                    looks = Clock.Time + 2 + random.NextDouble() * 3;
                    rests = Clock.Time + 0.4 + random.NextDouble() * 0.6;
                    hunter.Follow(ring);
                }
                else if (Clock.Time >= rests) place.Hold();
            }) / Tries;
        }

        return (stands, hunts);

        void Enter()
        {
            place.Hold();
            place.App.Write(data => (data.UnitZones.Get(key).UnitCount.Value, data.UnitZones.Get(key).RespawnUnitCount.Value) = (ring.MaxUnitCount, 0));
            hunter.Hero.Position = ring.Pos;
            place.Enter("scenes/Main");
            place.Turn(3);
        }
    }
}
