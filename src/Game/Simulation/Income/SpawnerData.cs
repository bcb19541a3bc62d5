using System.Numerics;

namespace Grellix.Game;

/// <summary>What a creature can do, as far as its income depends on it.</summary>
readonly record struct CatcherStats(double CatchingSpeed, double MoveSpeed, double RodsCount, double RodsGroup, double CargoSize);

/// <summary>A zone as the estimate plays it: how many units it has at a time, and how long each takes.</summary>
sealed class SpawnerData
{
    const double Nothing = 1e-6;

    public UnitZoneModel Zone { get; private set; } = null!;

    public UnitModel Unit { get; private set; } = null!;

    public Vector3 Pos { get; private set; }

    /// <summary>Seconds from one unit to the next.</summary>
    public double Time { get; private set; }

    /// <summary>Seconds to catch one.</summary>
    public double FishingTime { get; private set; }

    /// <summary>Seconds to catch as many as there can be and as fit.</summary>
    public double MaxFishingTime { get; private set; }

    public double Size { get; private set; }

    /// <summary>Units that are there now.</summary>
    public double LastCount { get; set; }

    /// <summary>Units that may still come before the pool needs its long pause.</summary>
    public double LastGlobalRemaining { get; private set; }

    public double LastSpawnTime { get; set; }

    /// <summary>Those that pay best for their time have the lowest.</summary>
    public double OrderNum { get; private set; }

    double GlobalCount => Zone.HasGlobalCooldown && Zone.MaxGlobalUnitCount > 0 ? Zone.MaxGlobalUnitCount : 999999;

    int timerIdx;
    double currentGlobalTimer;

    /// <summary>Takes a zone over, unless nobody would hunt there.</summary>
    /// <param name="zone">The zone.</param>
    /// <param name="hero">Who catches.</param>
    /// <param name="stats">What he can do there.</param>
    /// <param name="isExact">Leaves out what is too hard for him.</param>
    public bool Take(UnitZoneModel zone, HeroModel hero, CatcherStats stats, bool isExact)
    {
        const double SlowestCatch = 120, FastestCatch = 0.1;

        var unit = zone.Unit;
        if (unit.IgnoreInGps) return false;
        var health = unit.MaxHealth.ToDoubleUnsafe();
        var speed = stats.CatchingSpeed * (1 + hero.GetExtraCatchingSpeedPercent(unit.BoostTag).ToDoubleUnsafe());
        var alone = health / speed;
        if (!(alone <= SlowestCatch)) return false;

        var least = 0.0;
        if (unit.HasMinCatchTimeDivider && hero.GetMinCatchTimeDividerByUnitTag(unit.BoostTag).ToDoubleUnsafe() is not 0 and var divider)
        {
            least = Math.Max(unit.MinTimeAfterDivider.ToDoubleUnsafe(), unit.MinCatchTimeSeconds.ToDoubleUnsafe() / divider);
            if (unit.HasAdditionalSpeedPerSecond && least > (stats.MoveSpeed - unit.ActiveSpeed) / 8) return false; // it gets away
        }

        // One that takes long is held by one group of tentacles, quick ones by all that there are.
        var group = isExact ? Math.Max(stats.RodsGroup, 1) : stats.RodsGroup;
        var rods = Math.Max(Math.Min(stats.RodsCount, zone.MaxUnitCount), group);
        var seconds = health / (speed * (group + (rods - group) * Math.Clamp(3 / alone, 0, 1)));
        if (isExact)
        {
            seconds = Math.Max(seconds, FastestCatch);
            if (unit.ComplexityLabels is [.., var hardest, _] && seconds > hardest) return false;
        }

        (Zone, Unit, Pos, Time, Size) = (zone, unit, zone.Pos, zone.SecondsForEach, unit.Size.ToDoubleUnsafe());
        FishingTime = Math.Max(seconds, least);
        MaxFishingTime = FishingTime * Math.Min(stats.CargoSize / Size, zone.MaxUnitCount);
        (LastCount, LastSpawnTime) = (0, 0);
        return true;
    }

    public void Reset() => (timerIdx, currentGlobalTimer, LastCount, LastGlobalRemaining, LastSpawnTime) = (0, 0, 0, GlobalCount, 0);

    public void UpdateToTime(double time)
    {
        if (currentGlobalTimer > 0)
        {
            var passed = Math.Min(time - LastSpawnTime, currentGlobalTimer);
            currentGlobalTimer -= passed;
            LastSpawnTime += passed;
            if (currentGlobalTimer <= 0) (timerIdx, LastGlobalRemaining) = (timerIdx + 1, GlobalCount);
        }

        if (currentGlobalTimer <= 0)
        {
            LastCount = Math.Max(LastCount, 0);
            var come = Math.Min(Math.Min(Zone.MaxUnitCount - LastCount, (time - LastSpawnTime) / Time), LastGlobalRemaining);
            LastCount += come;
            LastGlobalRemaining -= come;
        }

        LastSpawnTime = time;
    }

    public BigDouble PriceIn(string currency) => Unit.CurrentCost.GetValueOrDefault(currency, BigDouble.Zero);

    public bool IsNeedForCaluculate(string currency) => !(LastCount <= Nothing && LastGlobalRemaining <= Nothing) && PriceIn(currency) != BigDouble.Zero;

    public void Rank(BigDouble price)
    {
        var load = Math.Sqrt(MaxFishingTime);
        OrderNum = FishingTime * load > Nothing ? -(price.ToDoubleUnsafe() / FishingTime) * load : double.MinValue;
    }

    public void Catch(double count)
    {
        LastCount -= count;
        if (LastCount <= Nothing && LastGlobalRemaining <= Nothing) currentGlobalTimer = CooldownAt(timerIdx);
    }

    /// <summary>Units that can still be caught until the horizon.</summary>
    public double CountUntil(double secondsLeft)
    {
        if (Zone.Def.globalCooldownSeconds is not { Count: > 0 }) return LastCount + secondsLeft / Time;

        var refills = 0;
        var (passed, index) = (Math.Max(currentGlobalTimer, 0), timerIdx);
        while (passed < secondsLeft)
        {
            var cooldown = CooldownAt(++index);
            passed += cooldown;
            if (passed < secondsLeft) refills++;
            if (cooldown == 0) break;
        }

        return LastCount + LastGlobalRemaining + GlobalCount * refills;
    }

    /// <summary>They take turns. A missing or negative one is none.</summary>
    double CooldownAt(int index)
    {
        var (all, divider) = (Zone.Def.globalCooldownSeconds, Zone.GetReduceCooldown());
        return all is not { Count: > 0 } || divider <= 0 ? 0 : Math.Max(all[index % all.Count] / divider, 0);
    }
}
