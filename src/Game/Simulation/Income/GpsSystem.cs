/*
 * Replays up to 900 seconds of hunting for each currency of the location and turns the catch into
 * income per minute. The base class advances Estimate by one step per Update, and the fields carry
 * the state between steps. A run takes the stats, fills the spawner list with reachable zones,
 * then calls Begin and repeated Play passes per currency, where Predict decides when to stop and
 * GetIncome closes the sum. Mines, farms, bakes and research are added on top before WriteResults
 * publishes everything.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Plays the next quarter of an hour in its head: the creature works the zones that pay best. What the player himself lately earned counts up to that, and mines, farms and research add theirs.</summary>
public sealed class GpsSystem(
    World world, GameData gameData, GamePropertiesModel properties, CurrenciesModel currencies, MinesModel mines, ConstructionsModel constructions, LocationsModel locations, UnitZonesModel zones,
    UnitFarmsModel farms, UnitsModel units) : IncomeEstimator(world, gameData, properties, currencies, mines, constructions, locations)
{
    /// <summary>
    /// FullCargo lies just below 1 because cargo is a sum of fractions, which rounding can leave
    /// slightly short of 1.
    /// </summary>
    const double Horizon = 900, EmptyCycleTime = 30, WalkingFactor = 3, Little = 0.05, FullCargo = 0.999999;
    const int MostPasses = 20;

    /// <summary>
    /// A pool that only grows: the first count entries belong to this run, later ones are
    /// leftovers. The selected list points to the same objects.
    /// </summary>
    readonly List<SpawnerData> spawners = [], selected = [];
    CatcherStats plain, inBiom;
    int count;

    // One currency's game.
    string currency = "";
    BigDouble bonus, collected;
    /// <summary>
    /// Cargo is the filled share from 0 to 1, not a size, so it stays comparable when the two sets
    /// of stats have different cargo sizes.
    /// </summary>
    double cargo, time;
    Vector3 place;
    bool isInBiom;

    protected override bool IsOld => false;

    protected override IEnumerator<bool> Estimate()
    {
        while (true)
        {
            TakeStats();
            count = 0;
            for (var i = 0; i < zones.LocationValues.Count; i++)
            {
                var zone = zones.LocationValues[i];
                if (!zone.IsActive || !zone.IsUnlocked || zone.ManualSpawn) continue;
                // A rejected zone leaves count as it was, so the next zone overwrites the same
                // slot.
                if (spawners.Count == count) spawners.Add(new SpawnerData());
                if (!spawners[count].Take(zone, Hero, StatsFor(zone.Unit), isExact: true)) continue;
                if (!zone.IgnoreDistanceToCenter)
                {
                    var isReached = CanWalk(BaseOf(zone.Unit, zone.Pos), zone.Pos);
                    // The path search is the costly part, so each one ends the step, even if the
                    // zone then drops out.
                    yield return true;
                    if (!isReached) continue;
                }

                count++;
            }

            Predicted.Clear();
            for (var i = 0; i < Currencies.LocationValues.Count; i++)
            {
                Begin(Currencies.LocationValues[i].Key);
                for (var pass = 0; pass < MostPasses && time <= Horizon; pass++)
                {
                    // Passes without a catch are cheap and run on within the same step.
                    var isOver = !Play(out var hasCaught);
                    if (hasCaught) yield return true;
                    if (isOver) break;
                }

                // The entry must exist before the additions below, since Add ignores a currency
                // that has none.
                Predicted[currency] = Currencies.Get(currency).GetOwnIncome(GetIncome());
                yield return true;
            }

            // Mines and farms come first because bakes and the laboratory read the income of their
            // inputs from Predicted.
            AddMines();
            AddUnitFarms();
            AddBakes();
            AddLaboratory();
            WriteResults();
            // False ends the run, so the next Update goes through the base's Begin, which renews
            // Hero and Home before the loop starts over.
            yield return false;
        }
    }

    void TakeStats()
    {
        var cache = Hero.BoostsCache;
        plain = new CatcherStats(
            Of(cache.CatchingSpeedNoFreezeAndBiom), Of(cache.MoveSpeedNoFreezeAndBiom), Of(cache.RodsCountNoFreezeAndBiom), Of(cache.RodsGroupNoFreezeAndBiom), Of(cache.CargoSizeNoFreezeAndBiom));
        inBiom = new CatcherStats(Of(cache.CatchingSpeedNoFreeze), Of(cache.MoveSpeedNoFreeze), Of(cache.RodsCountNoFreeze), Of(cache.RodsGroupNoFreeze), Of(cache.CargoSizeNoFreeze));

        static double Of(BoostValue value) => value.Value.ToDoubleUnsafe();
    }

    CatcherStats StatsFor(UnitModel unit) => unit.HasBiom ? inBiom : plain;

    Vector3 BaseOf(UnitModel unit, Vector3 place) => unit.HasBiom ? ClosestBiomBase(place) : Home;

    /// <summary>The base in the caves that is nearest to a place there, or home. Where the creature is now doesn't matter: what it can earn there stays the same.</summary>
    Vector3 ClosestBiomBase(Vector3 place)
    {
        var (nearest, distance) = (Home, float.PositiveInfinity);
        foreach (var construction in Constructions.AllValues)
            if (construction is { Category: ConstructionCategory.LabBase, IsActive: true } && Vector3.Distance(construction.Pos, place) is var way && way < distance)
                (nearest, distance) = (construction.Pos, way);
        return nearest;
    }

    /// <summary>Between the caves and the rest of the world the way leads through the portal, if there is one.</summary>
    double GetTravelTime(Vector3 from, Vector3 to, bool fromBiom, bool toBiom)
    {
        // Only the walks at both ends cost time, the passage itself nothing. With slow 30 and fast
        // 45, a zone 60 from its cave base and a goal 90 from the portal take 60 / 30 + 90 / 45 =
        // 4 seconds.
        var (slow, fast) = (inBiom.MoveSpeed * WalkingFactor, plain.MoveSpeed * WalkingFactor);
        if (fromBiom == toBiom) return Vector3.Distance(from, to) / (fromBiom ? slow : fast);
        var (cave, portal) = (ClosestBiomBase(fromBiom ? from : to), Constructions.TryGet("Portal", out var found) ? found.Pos : Home);
        return fromBiom ? Vector3.Distance(from, cave) / slow + Vector3.Distance(portal, to) / fast : Vector3.Distance(from, portal) / fast + Vector3.Distance(cave, to) / slow;
    }

    void Begin(string key)
    {
        (currency, bonus, collected, cargo, time, place, isInBiom) = (key, Hero.GetExtraCurrencyPercent(key), BigDouble.Zero, 0, 0, Home, false);
        // Each currency is played alone from time 0, with empty zones and full global pools, so
        // the order of currencies doesn't matter.
        for (var i = 0; i < count; i++) spawners[i].Reset();
    }

    /// <summary>One way from zone to zone, until the creature must unload.</summary>
    /// <returns>False when what is still to come hardly matters.</returns>
    bool Play(out bool hasCaught)
    {
        hasCaught = false;
        selected.Clear();
        for (var i = 0; i < count; i++)
        {
            var spawner = spawners[i];
            spawner.UpdateToTime(time);
            if (!spawner.IsNeedForCaluculate(currency)) continue;
            spawner.Rank(spawner.PriceIn(currency) * bonus);
            selected.Add(spawner);
        }

        var (near, far) = Predict();
        // Ends early once the rest is worth under 5% of the catch: with 1000 collected and 40 to
        // come, 50 > 40. Time is raised to 900, so GetIncome spreads the catch over the whole
        // horizon, here 1000 * 60 / 900, or about 66.7.
        if (collected * Little > far)
        {
            time = Math.Max(time, Horizon);
            return false;
        }

        // Too little waits now, so 30 seconds pass. If zones are selected, they are still hunted
        // in this same pass.
        if (selected.Count == 0 || collected * Little > near) time += EmptyCycleTime;
        if (selected.Count == 0) return true;

        hasCaught = true;
        selected.Sort(static (one, other) => one.OrderNum.CompareTo(other.OrderNum));
        foreach (var spawner in selected)
        {
            if (time > Horizon) break;
            Catch(spawner);
            // With room left it goes on to the next zone, and an unfinished load carries over to
            // the next pass. A full one is brought to the base, and the pass ends so that the
            // zones are ranked anew.
            if (cargo < FullCargo) continue;
            var home = BaseOf(spawner.Unit, spawner.Pos);
            time += Vector3.Distance(place, home) / (StatsFor(spawner.Unit).MoveSpeed * WalkingFactor);
            (cargo, place) = (0, home);
            break;
        }

        return true;
    }

    void Catch(SpawnerData spawner)
    {
        // The zones before this one took time, so more units may have come since the ranking.
        spawner.UpdateToTime(time);
        // The part of the cargo that one unit fills. Size 2 in a cargo of 50 is 0.04, so at 0.9
        // full there is room for 0.1 / 0.04 = 2.5 units; fractions are allowed.
        var share = spawner.Size / StatsFor(spawner.Unit).CargoSize;
        var caught = spawner.LastCount;
        if (spawner.Size > 0) caught = Math.Min(caught, (1 - cargo) / share);
        if (spawner.FishingTime > 0) caught = Math.Min(caught, (Horizon - time) / spawner.FishingTime);

        cargo += caught * share;
        // Needs the old place and biom, so both change only afterwards. The walk isn't limited by
        // the horizon and can carry time past it.
        time += caught * spawner.FishingTime + GetTravelTime(place, spawner.Pos, isInBiom, spawner.Unit.HasBiom);
        collected += spawner.PriceIn(currency) * bonus * caught;
        (place, isInBiom) = (spawner.Pos, spawner.Unit.HasBiom);
        spawner.Catch(caught);
    }

    /// <summary>What waits now, and what will have come until the horizon.</summary>
    (BigDouble Near, BigDouble Far) Predict()
    {
        var (near, far) = (BigDouble.Zero, BigDouble.Zero);
        for (var i = 0; i < count; i++)
        {
            if (spawners[i].PriceIn(currency) * bonus is var price && price == BigDouble.Zero) continue;
            near += price * spawners[i].LastCount;
            // CountUntil already includes LastCount, so far contains near. Walking, catching time
            // and cargo are left out.
            far += price * spawners[i].CountUntil(Horizon - time);
        }

        return (near, far);
    }

    BigDouble GetIncome()
    {
        if (time == 0) return BigDouble.Zero;
        // A short, rich start isn't stretched over the whole horizon. With 3000 collected in 600
        // seconds and 600 to come, the rate reached is 300, but (3000 + 600) * 60 / 900 = 240 is
        // the result.
        var reached = collected * 60 / time;
        return time < Horizon ? BigDouble.Min(reached, (collected + Predict().Far) * 60 / Horizon) : reached;
    }

    void AddUnitFarms()
    {
        foreach (var farm in farms.Values)
        {
            if (!farm.IsUnlocked) continue;
            // The chance not yet given to a later crop. With probabilities 1 and 0.25 the last
            // crop gets 0.25, and the first gets the remaining 0.75.
            var rest = 1.0;
            for (var i = farm.Crops.Count - 1; i >= 0; i--)
            {
                // A crop grows if all before it were drawn, too. The last one is asked first.
                var share = rest;
                for (var drawn = 0; drawn <= i; drawn++) share *= farm.Crops[drawn].Probability.ToDoubleUnsafe();
                rest -= share;
                foreach (var (key, amount) in units.Get(farm.Crops[i].UnitKey).CurrentCost)
                {
                    if (!Predicted.ContainsKey(key)) continue;
                    var worth = amount * Hero.GetExtraCurrencyPercent(key) * share;
                    var perMinute = worth * (60 / farm.SpawnTimeSeconds);
                    // Never less than the plain rate. With worth 10, a spawn each 60 seconds and
                    // room for 50, perMinute is 10 and the result is min(14400, 1000 + 600) / 100
                    // = 16.
                    Add(key, BigDouble.Max(BigDouble.Min(perMinute * 1440, worth * farm.MaxUnitCount * 2 + perMinute * 60) / 100, perMinute));
                }
            }
        }
    }

    void AddLaboratory()
    {
        // The times per piece add up, so the result stays below the slower of the two: rates of 3
        // and 6 give 1 / (1/3 + 1/6) = 2.
        if (Predicted.GetValueOrDefault("ScientistReagent").ToDoubleUnsafe() is > 0 and var reagent && MineOf("ScientistResult") is { } mine)
            Add("ScientistResult", 1 / (1 / mine.ProductionSpeed.ToDoubleUnsafe() + 1 / reagent));
    }
}
