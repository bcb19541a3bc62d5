using System.Numerics;

namespace Grellix.Domain;

/// <summary>Goes from what a quest wants to what can be done for it now: through prices, closed gates, and all that must come before.</summary>
public sealed class StepFinder(
    IWays ways, Sources sources, PreyFinder prey, Opener opener, QuestsModel quests, QuestGoalsModel goals, ConstructionsModel constructions,
    UpgradeConstructionsModel buildings, ConstructionsProgressModel builds, ProgressUpgradesModel tracks, UpgradesModel upgrades, MedalUpgradesModel medalShops,
    CurrenciesModel currencies, UnitZonesModel rings, ReactorsModel reactors, ZoneLevelsModel zoneLevels, FogAreasModel fog, LocationsModel locations,
    HeroesModel heroes)
{
    /// <summary>No chain of things that wait for each other is longer, unless it goes round in a circle.</summary>
    const int MostSteps = 10;

    /// <summary>In a minute somebody brings at least so much of anything.</summary>
    const double LeastPerMinute = 5;

    /// <summary>Minutes until a step is done, where nobody can know.</summary>
    const double AtOnce = -10, HandingIn = -1, Hunting = 0.1, LevelingUp = 3;

    const double SecondsPerMinute = 60;

    /// <summary>What has to come first costs so much more.</summary>
    const double Detour = 2;

    /// <summary>A way to another land counts as so many minutes. For the rocket and for something new one likes to go, but not back for what was left behind.</summary>
    const double ToRocket = 1, ToNewLand = 3, Back = 20;

    bool isAskingForGate;

    public NextStep Of(string quest) => Of(quests.Get(quest), 0);

    /// <summary>Who brings a currency, for whatever.</summary>
    public NextStep To(string currency) => Bring("", currency, 0, 0, 0);

    /// <summary>The quest that is done soonest, ways included.</summary>
    public (QuestModel Quest, NextStep Step)? FindSoonest()
    {
        var (best, least) = (default((QuestModel, NextStep)?), double.PositiveInfinity);
        foreach (var quest in quests.GetAllAvailableQuests())
        {
            if (quest.Location != locations.Current.Key || goals.Get(quest.QuestKey).WaitsForOthers) continue;
            var step = Of(quest, 0);
            if (step.Kind == StepKind.None) continue;
            if (MinutesOf(step) + MinutesOfWay(quest, step) is var minutes && minutes < least) (best, least) = ((quest, step), minutes);
        }

        return best;
    }

    /// <summary>Until it is done, as far as the game knows what he earns.</summary>
    public double MinutesOf(NextStep step) => (step.IsFirst ? Detour : 0) + step.Kind switch
    {
        StepKind.HandIn => step.Place is null ? AtOnce : HandingIn,
        StepKind.Pay or StepKind.Buy or StepKind.Sell or StepKind.Collect => 0,
        StepKind.Hunt => Hunting,
        StepKind.Wait => step.Missing / SecondsPerMinute,
        _ when step.Currency.Length == 0 => step.Missing * LevelingUp,
        _ => step.Missing / Math.Max(currencies.Get(step.Currency).Gps.ToDoubleUnsafe(), Math.Max(step.PerMinute, LeastPerMinute)),
    };

    double MinutesOfWay(QuestModel quest, NextStep step)
    {
        var here = Lands.At(ways.Here, locations.Current.Key);
        if ((step.End ?? step.Place) is not { } end || Lands.At(end.Position, end.Location) is var land && land == here) return 0;
        return !string.IsNullOrEmpty(quest.QuestGoalKey) ? ToRocket : step.Kind == StepKind.HandIn || Lands.IsBeyond(land, here) ? ToNewLand : Back;
    }

    NextStep Of(QuestModel quest, int depth)
    {
        var key = quest.QuestKey;
        if (depth > MostSteps) return None(key, "it waits for itself");
        if (quest is { IsStarted: false, IsEnabled: false }) return Open(key, quest.Def.enabledCondition!.Expression, depth + 1);
        if (quest is { IsStarted: false, IsActive: false }) return Open(key, quest.Def.activePredicate!.Expression, depth + 1);

        var goal = goals.Get(key);
        if (goal.HasEnoughWithCargo) return HandIn(quest, goal, depth);
        var next = goal.NextGoal!;
        var (current, target) = (next.CurrentAmountWithCargo.ToDoubleUnsafe(), (double)next.TargetAmount);
        return next.Type switch
        {
            GoalType.Quest => Of(quests.Get(next.Key), depth + 1),
            GoalType.ConstructionLevel => Counted(Level(key, next.Key, depth)),
            GoalType.Currency => Bring(key, next.Key, target - current, target, depth, isGoal: true),
            GoalType.BiomAdaptation when HomeOf(next.Key) is { } home => Level(key, home.Key, depth),
            GoalType.UpgradeCategories => Counted(Upgrade(key, next.Key, depth)),
            GoalType.LocationLevel => Grow(key, next.TargetAmount),
            _ => None(key, $"nobody knows how to reach {next.Key}"),
        };

        NextStep Counted(NextStep step) => step.IsFirst || target - current <= 1 ? step : step with { Count = (current, target) };
    }

    NextStep HandIn(QuestModel quest, QuestGoalModel goal, int depth)
    {
        if (goal.CanHandInAnywhere || quest.ConstructionFinish is not { } key) return new(StepKind.HandIn, quest.QuestKey, quest.QuestKey) { Icon = "chest" };
        var giver = constructions.Get(key);
        if (quest.IsMainQuestAtQuester && builds.TryGet(key, out var repair) && repair.InProgress)
            return Wait(new(StepKind.Wait, quest.QuestKey, key) { Task = new(StepTexts.MENDING), Icon = key }, repair.SecondsUntilFinish, repair.ProgressSeconds, CurrencyKeys.Money);
        return Beyond(quest.QuestKey, giver, depth) ?? new(StepKind.HandIn, quest.QuestKey, quest.QuestKey) { Hint = new(StepTexts.BRING, key), Icon = key, Place = PlaceOf(giver) };
    }

    // ---- What is closed ----

    /// <summary>What a condition still waits for.</summary>
    NextStep Open(string quest, string? condition, int depth)
    {
        if (depth > MostSteps) return None(quest, $"{condition} waits for itself");
        return opener.FindFirst(condition ?? "") is { } deed ? Do(quest, deed, depth) with { IsFirst = true } : None(quest, $"{condition} holds, but it is closed");
    }

    NextStep Do(string quest, Deed deed, int depth)
    {
        switch (deed.Kind)
        {
            case DeedKind.BuildingLevel:
                return Level(quest, deed.Key, depth + 1);
            case DeedKind.Quest:
                var other = quests.Get(deed.Key);
                var step = Of(other, depth + 1);
                return step with { Quest = quest, Task = step is { IsFirst: true, Task.Key: not null } ? step.Task : new(goals.Get(step.Part).DescriptionKey) };
            case DeedKind.Reactor:
                return Strike(quest, reactors.Get(deed.Key), depth);
            case DeedKind.Earnings:
                var (currency, target) = zoneLevels.Get(deed.Key).Cost.First();
                var earned = currencies.Get(currency).TotalCollected;
                return Bring(quest, currency, (target - earned).ToDoubleUnsafe(), target.ToDoubleUnsafe(), depth) is { IsFirst: false } saving
                    ? saving with { Kind = saving.Kind == StepKind.Collect ? StepKind.Collect : StepKind.Earn, About = deed.Key, Task = new(StepTexts.EARN, currency) } : None(quest, $"nobody brings {currency}");
            case DeedKind.PlayerLevel:
                return Grow(quest, locations.Main.GetNewLevelForOldLevel(deed.Number));
            case DeedKind.QuestCount:
                return FindForGate(quest);
            case DeedKind.Catch when rings.AllValues.FirstOrDefault(ring => ring.UnitKey == deed.Key) is { } home:
                return Beyond(quest, PlaceOf(home), depth) ?? new(StepKind.Hunt, quest, deed.Key) { Icon = deed.Key, Place = PlaceOf(home) };
            default:
                return None(quest, $"nobody can do anything for {deed.Key}");
        }
    }

    /// <summary>The nearest quest of those that a gate counts.</summary>
    NextStep FindForGate(string quest)
    {
        if (isAskingForGate) return None(quest, "it waits for the gate itself");
        isAskingForGate = true;
        try
        {
            if (FindSoonest() is not var (other, step)) return None(quest, "no quest is left for the gate");
            return step with
            {
                Quest = quest,
                Task = step is { IsFirst: true, Task.Key: not null } ? step.Task : new StepWords(goals.Get(other.QuestKey).DescriptionKey),
                QuestsForGate = (quests.GetGateUnlockRequiredCount() - quests.GetCompletedQuestsCount()).RoundToIntUnsafe(),
            };
        }
        finally
        {
            isAskingForGate = false;
        }
    }

    NextStep? Beyond(string quest, ConstructionModel building, int depth) => Beyond(quest, PlaceOf(building), depth);

    NextStep? Beyond(string quest, StepPlace place, int depth) =>
        ways.To(place.Position, place.Radius, place.Location).Condition is { } closed
            ? closed.Length > 0 ? Open(quest, closed, depth + 1) : None(quest, $"no way leads to {place.Key}") : null;

    /// <summary>Who lives in the fog, or flees into it, can't be caught before it is cleared.</summary>
    NextStep? Fog(string quest, UnitZoneModel ring, int depth)
    {
        if (!fog.TryGetAtPosition(ring.Pos, out var area)) return null;
        var hidden = FindCell(area, ring.Pos, ring.Def.maxPatrolArea + area.CellSize.X / 2, isForSale: false);
        if (hidden < 0) return null;
        var next = FindCell(area, area.MiddleOf(hidden), float.PositiveInfinity, isForSale: true);
        if (next < 0) return None(quest, "no cell of the fog can be cleared");
        var step = new NextStep(StepKind.Pay, quest, $"{area.Key} {next}") { Task = new(StepTexts.FOG), Icon = ring.UnitKey, Place = new(area.MiddleOf(next), area.CellSize.X / 2) };
        return Price(step, area.GetCellUnlockCost(next), null, depth + 1) with { IsFirst = true };
    }

    /// <summary>The nearest cell that still lies in the fog, or of those the nearest that can be cleared now.</summary>
    static int FindCell(FogAreaModel area, Vector3 place, float within, bool isForSale)
    {
        var (nearest, least) = (-1, within);
        for (var cell = 0; cell < area.CellCountX * area.CellCountZ; cell++)
        {
            if (area.IsCellEmpty(cell) || (isForSale && area.GetCellUnlockAvailability(cell) == FogAreaCellUnlockAvailabilityType.Blocked)) continue;
            if (Vector3.Distance(area.MiddleOf(cell), place) is var distance && distance < least) (nearest, least) = (cell, distance);
        }

        return nearest;
    }

    // ---- What is built and bought ----

    public NextStep Level(string quest, string key, int depth)
    {
        var building = constructions.Get(key);
        if (Beyond(quest, building, depth) is { } first) return first;
        if (!building.IsActive) return Open(quest, building.Def.activePredicate!.Expression, depth + 1);
        if (!building.CanBuild) return Open(quest, building.Def.buildCondition!.Expression, depth + 1);

        var step = new NextStep(StepKind.Pay, quest, key) { Task = WordsOf(building), Icon = key, Place = PlaceOf(building) };
        if (builds.TryGet(key, out var build) && build is { IsStarted: true, IsFinished: false })
        {
            return !build.InProgress ? step with { Hint = new(StepTexts.READY) }
                : Wait(step, build.SecondsUntilFinish, build.ProgressSeconds, buildings.Get(key).WholePrices.Keys.FirstOrDefault());
        }

        if (building.Lvl > 0 && tracks.Values.Find(track => track.ConstructionKey == key) is { } rewards) return LevelOfTrack(step, rewards, depth);
        var upgrade = buildings.Get(key);
        return upgrade.UpgradeAvailability.Type switch
        {
            UpgradeAvailabilityType.AtMaxLvl => None(quest, $"{key} has its last level"),
            UpgradeAvailabilityType.NoEnoughUpgrades => Upgrade(quest, upgrade.UpgradeAvailability.UpgradesCategory!, depth) with { IsFirst = true },
            UpgradeAvailabilityType.Blocked when upgrade.CurrentUpgrades < upgrade.TotalUpgrades => Cheapest(step, upgrades.GetUpgradesByConstruction(key), depth) with { IsFirst = true },
            UpgradeAvailabilityType.Blocked => None(quest, $"{key} can't get a level"),
            _ => Price(step, upgrade.WholePrices, building, depth),
        };
    }

    /// <summary>No sign sells it: it comes with the building's upgrades.</summary>
    NextStep LevelOfTrack(NextStep step, ProgressUpgradeModel track, int depth) =>
        track.HasRewardsToCollect ? step with { Hint = new(StepTexts.BAR_FULL) } : Cheapest(step, upgrades.GetUpgradesByConstruction(step.About), depth);

    NextStep Upgrade(string quest, string category, int depth) => Cheapest(new(StepKind.Buy, quest, category), upgrades.GetUpgradesBySubcategory(category), depth);

    /// <summary>The upgrade that costs least. Those of the nest are sold in its menu, the others at their buildings.</summary>
    NextStep Cheapest(NextStep step, List<UpgradeModel> rows, int depth)
    {
        var (cheapest, least) = (default(UpgradeModel), double.PositiveInfinity);
        foreach (var row in rows)
        {
            if (!row.IsUnlocked || row.IsHardUpgrade || row.UpgradeAvailability.Type is not (UpgradeAvailabilityType.Available or UpgradeAvailabilityType.NoEnoughCurrency)) continue;
            if (SumOf(row.UpgradePrices) is var price && price < least) (cheapest, least) = (row, price);
        }

        return cheapest is null ? None(step.Quest, $"no upgrade of {step.About} is on sale") : Buy(step, cheapest, depth);
    }

    public NextStep Buy(NextStep step, UpgradeModel row, int depth)
    {
        var shop = row.HasConstruction && row.Construction != ConstructionModel.HomeKey ? row.ConstructionModel : null;
        if (shop is not null && Beyond(step.Quest, shop, depth) is { } first) return first;
        if (shop is { Lvl: 0 }) return Level(step.Quest, shop.Key, depth + 1) with { IsFirst = true };
        var prices = row.SubCategory is { } category && medalShops.TryGet(category, out var medals) ? medals.UpgradePrices : row.UpgradePrices;
        return Price(step with { Kind = StepKind.Buy, About = row.Key, Icon = shop?.Key ?? "upgrade", Place = shop is null ? null : PlaceOf(shop) }, prices, null, depth);
    }

    /// <summary>Where it is paid, or who brings what is missing.</summary>
    public NextStep Price(NextStep step, Dictionary<string, BigDouble> prices, ConstructionModel? building, int depth)
    {
        foreach (var (key, price) in prices)
        {
            var currency = currencies.Get(key);
            if (currency.IsEnoughWithAutoCollect(price)) continue;
            var held = currency.Amount + heroes.CarriedHome(key);
            var saving = step with { Currency = key, Missing = Math.Max(0, (price - held).ToDoubleUnsafe()), Target = price.ToDoubleUnsafe(), End = step.Place };
            if (held >= price)
            {
                var home = building is { Lvl: > 0 } && currency.SaleConstruction == building.SaleConstructionKey ? building.Key : ways.Home; // it is sold where it is paid
                if (home.Length > 0) return saving with { Kind = StepKind.Sell, Icon = home, Place = PlaceOf(constructions.Get(home)) };
            }

            var source = Bring(step.Quest, key, saving.Missing, saving.Target, depth);
            return source.IsFirst || source.Kind == StepKind.None ? source
                : saving with { Kind = source.Kind, Hint = source.Hint, Place = source.Place, PerMinute = source.PerMinute, Prices = source.Prices };
        }

        return step with { Prices = prices };
    }

    NextStep Grow(string quest, int level)
    {
        var (ring, perMinute) = prey.FindTeacher();
        var current = locations.Main.CurrentLevel;
        return new(StepKind.Earn, quest, "exp")
        {
            Task = new(StepTexts.GROW, "", level),
            Hint = new(StepTexts.CATCH_MORE, "", current),
            Missing = level - current,
            Target = level,
            Icon = "star",
            Place = ring is null ? null : PlaceOf(ring),
        };
    }

    /// <summary>The jar is started until it succeeds.</summary>
    NextStep Strike(string quest, ReactorModel reactor, int depth)
    {
        if (!reactor.IsActive) return Open(quest, reactor.Def.conditionExpression!.Expression, depth + 1);
        var jar = constructions.Get(reactor.ConstructionKey);
        if (Beyond(quest, jar, depth) is { } first) return first;
        var step = new NextStep(StepKind.Pay, quest, jar.Key) { Task = new(StepTexts.STRIKE), Hint = new(StepTexts.START), Icon = jar.Key, Place = PlaceOf(jar) };
        return reactor.TimeLeft <= 0 ? Price(step, reactor.Cost ?? [], null, depth)
            : Wait(step, reactor.TimeLeft, reactor.Time, upgrades.GetUpgradesByConstruction(jar.Key).FirstOrDefault()?.UpgradePrices.Keys.FirstOrDefault());
    }

    /// <summary>It takes its time. Meanwhile the next price is saved up.</summary>
    NextStep Wait(NextStep step, double seconds, double whole, string? currency)
    {
        var ring = currency is null ? null : prey.FindBest(currency).Ring;
        var waits = step with { Kind = StepKind.Wait, Hint = new(StepTexts.TIME, "", seconds), Missing = seconds, Target = whole, End = step.Place };
        return ring is null ? waits : waits with { Currency = currency!, Place = PlaceOf(ring) };
    }

    // ---- Who brings a currency ----

    /// <summary>A ring, a bed, a mine. If none is open yet, what opens one.</summary>
    NextStep Bring(string quest, string currency, double missing, double target, int depth, bool isGoal = false)
    {
        if (depth > MostSteps) return None(quest, $"{currency} waits for itself");
        var isPrey = isGoal && currencies.Get(currency).IsQuestCategory;
        var step = new NextStep(isPrey ? StepKind.Hunt : StepKind.Earn, quest, currency) { Currency = currency, Missing = missing, Target = target, Icon = currency, Count = isGoal ? (target - missing, target) : default };

        var mine = sources.MineOf(currency);
        var host = mine is null ? null : constructions.Get(mine.ConstructionKey!);
        if (mine is { AutoCollect: false, CanCollect: true } && host is { Lvl: > 0 } && (mine.IsFull || mine.CurrentAmount.ToDoubleUnsafe() >= missing) && ways.To(host.Pos, host.Radius, host.Location).IsOpen)
            return step with { Kind = StepKind.Collect, Icon = host.Key, Place = PlaceOf(host), Hint = mine.IsFull ? new(StepTexts.FULL) : new(StepTexts.WAITS, currency, Math.Floor(mine.CurrentAmount.ToDoubleUnsafe())) };

        var (open, perMinute) = isPrey ? (prey.FindNearest(quest, currency), 0) : prey.FindBest(currency);
        if (open is not null) return (isPrey ? Fog(quest, open, depth) : null) ?? step with { Place = PlaceOf(open), PerMinute = perMinute };

        if (sources.FarmOf(currency) is { ConstructionKey: { } bed } farm)
        {
            return farm.IsUnlocked && constructions.Get(bed).Lvl > 0 && Beyond(quest, constructions.Get(bed), depth) is null
                ? step with { Place = new(farm.Pos, constructions.Get(bed).Radius, Unit: sources.CropOf(farm, currency)!) }
                : Level(quest, bed, depth + 1) with { IsFirst = true };
        }

        if (mine is not null) return FromMine(step, mine, host!, depth);
        var maker = constructions.AllValues.Find(building => building.PrestigeRewardCurrency == currency);
        return maker is null ? FromClosedRing(step, depth) : maker.Lvl == 0 ? Level(quest, maker.Key, depth + 1) with { IsFirst = true }
            : Beyond(quest, maker, depth) ?? step with { Icon = maker.Key, Place = PlaceOf(maker) };
    }

    NextStep FromMine(NextStep step, MineModel mine, ConstructionModel host, int depth)
    {
        if (host.Lvl == 0) return Level(step.Quest, host.Key, depth + 1) with { IsFirst = true };
        if (Beyond(step.Quest, host, depth) is { } first) return first;
        if (mine.IsLocked) return Open(step.Quest, mine.Def.activePredicate!.Expression, depth + 1);
        var there = step with { Place = PlaceOf(host), Icon = host.Key };
        if (mine is not { IsStartByInvestment: true, IsStarted: false }) return Wait(there, mine.TimeLeft.ToDoubleUnsafe(), mine.ProductionTime.ToDoubleUnsafe(), mine.InvestmentCurrency);
        var stuff = currencies.Get(mine.InvestmentCurrency!);
        var worth = Math.Min(step.Missing, mine.MaxInvestmentCapacity.ToDoubleUnsafe()); // a start isn't worth it for a handful
        return stuff.Amount.ToDoubleUnsafe() >= Math.Max(1, worth) ? there with { Kind = StepKind.Pay, Hint = new(StepTexts.PUT_IN, stuff.Key) }
            : Bring(step.Quest, stuff.Key, worth - stuff.Amount.ToDoubleUnsafe(), worth, depth + 1);
    }

    /// <summary>Nobody can be caught for it yet. That is closed, too.</summary>
    NextStep FromClosedRing(NextStep step, int depth)
    {
        var reason = $"nobody brings {step.Currency}";
        foreach (var ring in sources.RingsOf(step.Currency))
        {
            var found = Beyond(step.Quest, PlaceOf(ring), depth) ?? Fog(step.Quest, ring, depth) ?? FromCaller(step, ring, depth)
                ?? (!ring.IsActive ? Open(step.Quest, ring.Def.activePredicate!.Expression, depth + 1)
                : !ring.IsUnlocked ? Price(new(StepKind.Pay, step.Quest, ring.Key) { Task = new(StepTexts.RING, ring.UnitKey), Icon = ring.UnitKey, Place = PlaceOf(ring) with { Unit = "" } }, ring.UnlockPrice!, null, depth + 1) with { IsFirst = true }
                : ring.Unit.IsTooLarge && HomeOf(ring.Unit.BiomKey!) is { } home ? Level(step.Quest, home.Key, depth + 1) with { IsFirst = true }
                : step with { Place = PlaceOf(ring) });
            if (found.Kind != StepKind.None) return found;
            reason = found.About;
        }

        return None(step.Quest, reason);
    }

    /// <summary>Some come only when they are called at a building.</summary>
    NextStep? FromCaller(NextStep step, UnitZoneModel ring, int depth) => sources.CallerOf(ring) is not { } caller ? null
        : ring.UnitCount > 0 ? step with { Place = PlaceOf(ring) }
        : caller.Lvl == 0 ? Level(step.Quest, caller.Key, depth + 1) with { IsFirst = true }
        : step with { Place = PlaceOf(caller), Icon = caller.Key, Hint = new(StepTexts.CALL, ring.UnitKey) };

    /// <summary>Where the creature grows used to a biome.</summary>
    ConstructionModel? HomeOf(string biom) => constructions.AllValues.Find(building => building.Biom == biom);

    public static StepWords WordsOf(ConstructionModel building) => building.Lvl == 0 ? new(StepTexts.BUILD, building.Key) : new(StepTexts.LEVEL, building.Key, building.Lvl + 1);

    public static StepPlace PlaceOf(ConstructionModel building) => new(building.Pos, building.Radius, Building: building.Key, Location: building.Location);

    public static StepPlace PlaceOf(UnitZoneModel ring) => new(ring.Pos, PreyFinder.RingRadius, Unit: ring.UnitKey, Location: ring.Def.location);

    public static double SumOf(Dictionary<string, BigDouble> prices)
    {
        var sum = 0.0;
        foreach (var (_, price) in prices) sum += price.ToDoubleUnsafe();
        return sum;
    }

    static NextStep None(string quest, string reason) => new(StepKind.None, quest, reason);
}
