/*
 * Estimates income per minute by playing a fixed number of hunting rounds per currency and
 * dividing the catch by the time they took. The base class advances Estimate by one step per
 * Update. A run fills the spawner list with zones reachable from Home, calls Play for each round,
 * then adds mines and bakes and publishes with WriteResults. Cargo, time and place carry over from
 * round to round within a currency.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>The older estimate, which developers can switch back to. It plays five rounds of the zones, and knows nothing of caves, farms and research.</summary>
public sealed class GpsSystemOld(
    World world, GameData gameData, GamePropertiesModel properties, CurrenciesModel currencies, MinesModel mines, ConstructionsModel constructions, LocationsModel locations, UnitZonesModel zones)
    : IncomeEstimator(world, gameData, properties, currencies, mines, constructions, locations)
{
    const int Rounds = 5;
    const double WalkingFactor = 3;

    readonly List<SpawnerData> spawners = [], sorted = [];
    int count;
    BigDouble collected;
    /// <summary>
    /// Cargo is measured in the same unit as the size of a catch and runs up to stats.CargoSize.
    /// </summary>
    double cargo, time;
    Vector3 place;

    protected override bool IsOld => true;

    protected override IEnumerator<bool> Estimate()
    {
        while (true)
        {
            count = 0;
            // Taken once, so a whole run plays with the same abilities although it spans many
            // frames.
            var stats = new CatcherStats(
                Hero.CatchingSpeed.ToDoubleUnsafe(), Hero.MovementSpeed.ToDoubleUnsafe(), Hero.RodsCount.ToDoubleUnsafe(), Hero.RodsGroup.ToDoubleUnsafe(), Hero.CargoSize.ToDoubleUnsafe());
            for (var i = 0; i < zones.LocationValues.Count; i++)
            {
                var zone = zones.LocationValues[i];
                if (!zone.IsActive || zone.ManualSpawn) continue;
                if (spawners.Count == count) spawners.Add(new SpawnerData());
                // Without isExact, Take sets no shortest catching time and doesn't turn away units
                // above the hardest complexity label.
                if (!spawners[count].Take(zone, Hero, stats, isExact: false)) continue;
                if (!zone.IgnoreDistanceToCenter)
                {
                    var isReached = CanWalk(Home, zone.Pos);
                    yield return true;
                    if (!isReached) continue;
                }

                count++;
            }

            Predicted.Clear();
            for (var i = 0; i < Currencies.LocationValues.Count; i++)
            {
                var currency = Currencies.LocationValues[i].Key;
                (collected, cargo, time, place) = (BigDouble.Zero, 0, 0, Home);
                for (var round = 0; round < Rounds; round++)
                {
                    Play(currency, stats);
                    yield return true;
                }

                // Time stays 0 if no zone pays this currency, and the check avoids dividing by it.
                Predicted[currency] = Currencies.Get(currency).GetOwnIncome(time == 0 ? BigDouble.Zero : collected * 60 / time);
            }

            // Bakes read the income of their inputs from Predicted, so mines must be added before
            // them.
            AddMines();
            AddBakes();
            WriteResults();
            yield return false;
        }
    }

    void Play(string currency, CatcherStats stats)
    {
        var bonus = Hero.GetExtraCurrencyPercent(currency);
        sorted.Clear();
        for (var i = 0; i < count; i++)
        {
            spawners[i].Rank(spawners[i].PriceIn(currency) * bonus);
            // A zone that pays nothing in this currency would only cost walking time.
            if (spawners[i].PriceIn(currency) != BigDouble.Zero) sorted.Add(spawners[i]);
        }

        sorted.Sort(static (one, other) => one.OrderNum.CompareTo(other.OrderNum));
        foreach (var spawner in sorted)
        {
            // What was caught for one currency is missing for the next: a zone isn't reset in between.
            var available = Math.Min(Math.Max(spawner.LastCount + (time - spawner.LastSpawnTime) / spawner.Time, 0), spawner.Zone.MaxUnitCount);
            // The Max above matters when the clock restarts for another currency: with 2 units
            // left at 100 seconds, time 40 and 10 seconds per unit, 2 - 6 becomes 0. Room limits
            // the catch too: at cargo 47 of 50, size 2 allows 1.5 units.
            var caught = spawner.Size > 0 ? Math.Min(available, (stats.CargoSize - cargo) / spawner.Size) : available;
            (spawner.LastCount, spawner.LastSpawnTime) = (available - caught, time);
            cargo += caught * spawner.Size;
            // The walk is measured from the previous place, so place may change only after this.
            time += caught * spawner.FishingTime + Vector3.Distance(place, spawner.Pos) / (stats.MoveSpeed * WalkingFactor);
            collected += spawner.PriceIn(currency) * bonus * caught;
            place = spawner.Pos;
            // With room left the next zone follows. A full cargo is carried home and ends the
            // round.
            if (cargo < stats.CargoSize) continue;

            time += Vector3.Distance(place, Home) / (stats.MoveSpeed * WalkingFactor);
            (cargo, place) = (0, Home);
            return;
        }
    }
}
