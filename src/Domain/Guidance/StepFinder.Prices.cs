namespace Grellix.Domain;

/// <summary>From something that is built or bought to whoever brings what it costs.</summary>
public sealed partial class StepFinder
{
    /// <summary>So many minutes before something is ready one reads its clock.</summary>
    public const double LastMinutes = 10;

    /// <summary>So often a helper comes within a moment.</summary>
    const int MostTrips = 3;

    public NextStep Level(string quest, string key, int depth)
    {
        var building = constructions.Get(key);
        if (Beyond(quest, building, depth) is { } first) return first;
        if (!building.IsActive && Open(quest, building.Def.activePredicate!.Expression, depth + 1) is { } hidden) return hidden;
        if (!building.CanBuild && Open(quest, building.Def.buildCondition!.Expression, depth + 1) is { } closed) return closed;

        var step = new NextStep(StepKind.Pay, quest, key) { Task = WordsOf(building), Icon = key, Place = PlaceOf(building) };
        if (builds.TryGet(key, out var build) && build is { IsStarted: true, IsFinished: false })
        {
            return LeftOf(build) is not (> 0 and var seconds) ? step with { Hint = new(StepTexts.READY) }
                : Wait(step, seconds, build.ProgressSeconds, buildings.Get(key).WholePrices.Keys.FirstOrDefault());
        }

        if (building.Lvl > 0 && tracks.Values.Find(track => track.ConstructionKey == key) is { } rewards) return LevelOfTrack(step, rewards, depth);
        var upgrade = buildings.Get(key);
        return upgrade.UpgradeAvailability.Type switch
        {
            UpgradeAvailabilityType.AtMaxLvl => None(quest, $"{key} has its last level"),
            UpgradeAvailabilityType.NoEnoughUpgrades => Upgrade(quest, upgrade.UpgradeAvailability.UpgradesCategory!, depth) with { IsFirst = true },
            UpgradeAvailabilityType.Blocked when upgrade.CurrentUpgrades < upgrade.TotalUpgrades => Cheapest(step, upgrades.GetUpgradesByConstruction(key), depth) with { IsFirst = true },
            UpgradeAvailabilityType.Blocked when taken.Count == 0 => None(quest, $"{key} can't get a level"),
            _ => Price(step, upgrade.WholePrices, building, depth),
        };
    }

    /// <summary>No sign sells it: it comes with the building's upgrades, and he sees how many are left.</summary>
    NextStep LevelOfTrack(NextStep step, ProgressUpgradeModel track, int depth)
    {
        if (track.HasRewardsToCollect) return step with { Hint = new(StepTexts.BAR_FULL) };
        var rows = upgrades.GetUpgradesByConstruction(step.About);
        var best = rows.Where(static row => row is { IsUnlocked: true, WaitsForOthers: false, IsHardUpgrade: false, UpgradeAvailability.IsOnSale: true }).MaxBy(gains.ForPrice); // all count the same, so he buys what he has most of
        return (best is not null && gains.ForPrice(best) > 0 ? Buy(step, best, depth) : Cheapest(step, rows, depth)) with { Count = (track.TargetAmount.ToDoubleUnsafe(), track.NextLevel?.progress.ToDoubleUnsafe() ?? 0) };
    }

    NextStep Upgrade(string quest, string category, int depth) => Cheapest(new(StepKind.Buy, quest, category), upgrades.GetUpgradesBySubcategory(category), depth);

    /// <summary>The upgrade that can be paid, or else costs least, with as few currencies missing as possible. What counts only at home comes last elsewhere. Those of the home are sold in its menu, the others at their buildings.</summary>
    NextStep Cheapest(NextStep step, List<UpgradeModel> rows, int depth)
    {
        var (cheapest, least) = (default(UpgradeModel), (IsForHome: true, IsMissing: true, Currencies: int.MaxValue, Price: 0.0));
        foreach (var row in rows)
        {
            if (row is not { IsUnlocked: true, WaitsForOthers: false, IsHardUpgrade: false, UpgradeAvailability.IsOnSale: true }) continue;
            var isMissing = row.UpgradeAvailability.Type != UpgradeAvailabilityType.Available;
            var rank = (!locations.Current.IsMain && Gains.RaisesCoins(row), isMissing, isMissing ? CountMissing(row.UpgradePrices) : 0, SumOf(row.UpgradePrices));
            if (rank.CompareTo(least) < 0) (cheapest, least) = (row, rank);
        }

        return cheapest is null ? None(step.Quest, $"no upgrade of {step.About} is on sale") : Buy(step, cheapest, depth);
    }

    int CountMissing(Dictionary<string, BigDouble> prices)
    {
        var count = 0;
        foreach (var (key, price) in prices)
            if (!currencies.Get(key).IsEnoughWithAutoCollect(price)) count++;
        return count;
    }

    public NextStep Buy(NextStep step, UpgradeModel row, int depth)
    {
        var shop = row.HasConstruction && row.Construction != locations.Current.HomeConstruction ? row.ConstructionModel : null;
        if (shop is not null && Beyond(step.Quest, shop, depth) is { } first) return first;
        if (shop is not null && !IsBuilt(shop)) return Build(step.Quest, shop, depth);
        return Price(step with { Kind = StepKind.Buy, About = row.Key, Icon = shop?.Key ?? "upgrade", Place = shop is null ? null : PlaceOf(shop) }, PricesOf(row), null, depth);
    }

    /// <summary>Where chance picks which upgrade gets the level that one pays for.</summary>
    public MedalUpgradeModel? MedalsOf(UpgradeModel row) => row.SubCategory is { } category && medalShops.TryGet(category, out var medals) ? medals : null;

    /// <summary>Medal shops have prices of their own.</summary>
    public Dictionary<string, BigDouble> PricesOf(UpgradeModel row) => MedalsOf(row)?.UpgradePrices ?? row.UpgradePrices;

    /// <summary>Where it is paid, or who brings what is missing. Of several currencies first what lies ready, and last what he carries: it isn't enough before all of them are.</summary>
    public NextStep Price(NextStep step, Dictionary<string, BigDouble> prices, ConstructionModel? building, int depth)
    {
        var (first, carried) = (default(NextStep), default(NextStep));
        foreach (var (key, price) in prices)
        {
            var currency = currencies.Get(key);
            if (currency.IsEnoughWithAutoCollect(price) || (building is { TakesLoad: true } && heroes.MissingOf(price, key, currency.Amount) == BigDouble.Zero)) continue;
            var saving = step with { Currency = key, Missing = heroes.MissingOf(price, key, currency.Amount).ToDoubleUnsafe(), Target = price.ToDoubleUnsafe(), End = step.Place };
            if (BringHome(saving, currency, currency.Amount, price, building) is { } home)
            {
                carried ??= home;
                continue;
            }

            var source = Bring(step.Quest, key, saving.Missing, saving.Target, depth);
            var found = source.IsFirst || source.Kind == StepKind.None ? source
                : saving with { Kind = source.Kind, Hint = source.Hint, Place = source.Place, PerMinute = source.PerMinute, Prices = source.Prices };
            if (found.Kind == StepKind.Collect) return found;
            first ??= found;
        }

        return first ?? carried ?? step with { Prices = prices };
    }

    /// <summary>He carries all that is missing, or helpers do: it only has to be sold.</summary>
    /// <param name="owned">So much counts already.</param>
    NextStep? BringHome(NextStep step, CurrencyModel currency, BigDouble owned, BigDouble price, ConstructionModel? building)
    {
        var (own, all) = (heroes.LocationPlayerOrNone?.Carried(currency.Key) ?? BigDouble.Zero, heroes.CarriedHome(currency.Key));
        if (owned >= price || owned + all < price) return null;
        var home = building is { Lvl: > 0 } && currency.SaleConstruction == building.SaleConstructionKey ? building.Key : ways.Home; // it is sold where it is paid
        var atHome = home.Length > 0 ? PlaceOf(constructions.Get(home)) : default(StepPlace?);
        if (IsServed(currency) || owned + own < price && owned + all - own >= price) // he needn't go home: helpers bring enough
        {
            var there = IsBehindDoor(step.Place) ? atHome : step.Place ?? atHome;
            return there is null ? null : step with { Kind = StepKind.Earn, Hint = new(StepTexts.CARRIER), Place = there };
        }

        return atHome is null ? null : step with { Kind = StepKind.Sell, Icon = home, Place = atHome };
    }

    /// <summary>Helpers take the creature's load home for it, in a few trips.</summary>
    public bool IsServed(CurrencyModel currency) => ways.AreCarriersComing && HasCarrier(currency);

    /// <summary>They do so as soon as they can come to it.</summary>
    public bool HasCarrier(CurrencyModel currency)
    {
        if (heroes.LocationPlayerOrNone is not { } hero) return false;
        var room = BigDouble.Zero;
        foreach (var helper in heroes.LocationHeroes)
        {
            if (helper is not { IsBot: true, BotBehaviour: BotBehaviour.Deliver } || helper.BotZone != hero.BiomKey) continue;
            if (constructions.Get(helper.DeliveryConstruction).SaleConstructionKey == currency.SaleConstruction) room += helper.CarriesFor(hero);
        }

        return room > BigDouble.Zero && hero.CurrentCargo <= room * MostTrips;
    }

    /// <summary>No helper comes after him through it, so he would carry his load in and out.</summary>
    bool IsBehindDoor(StepPlace? place) => place is { } there && ways.To(there).Door is not null;

    NextStep Grow(string quest, int level)
    {
        var task = new StepWords(StepTexts.GROW, "", level);
        if (locations.Main.CanLevelUp) return TakeLevel(quest) with { Task = task };
        var (ring, _) = prey.FindTeacher();
        var (current, needed) = (locations.Main.CurrentLevel, locations.Main.CurrentLevelExp);
        var missing = BigDouble.Max(needed - locations.Main.Exp, 1).ToDoubleUnsafe();
        return new(StepKind.Earn, quest, Exp)
        {
            Task = task,
            Hint = level - current > 1 ? new(StepTexts.CATCH_MORE, "", current) : new(StepTexts.CATCH_LAST, "", missing),
            Missing = missing, // as the star shows it
            Target = needed.ToDoubleUnsafe(),
            ShareOfWay = locations.Main.ShareOfWayTo(level),
            Icon = "star",
            Place = ring is null ? null : PlaceOf(ring),
        };
    }

    /// <summary>Its perks wait until he taps the star.</summary>
    static NextStep TakeLevel(string quest) => new(StepKind.Grow, quest, Exp) { Task = new(StepTexts.GROWN), Hint = new(StepTexts.STAR), Icon = Exp };

    static string CurrencyOf(NextStep step) => step.Prices?.Keys.FirstOrDefault() ?? step.Currency;

    /// <summary>The jar is started until it succeeds. Of what it takes before that the cheapest comes first: so fires, which bring new animals, and levels of the base take turns.</summary>
    NextStep Strike(string quest, ReactorModel reactor, int depth)
    {
        var jar = constructions.Get(reactor.ConstructionKey);
        if (!reactor.IsActive && FindBefore() is { } before) return before with { Later = before.Later + CostOfWay(before, FindBefore) };
        if (Beyond(quest, jar, depth) is { } first) return first;
        var step = new NextStep(StepKind.Pay, quest, jar.Key) { Task = new(StepTexts.STRIKE), Hint = new(StepTexts.START), Icon = jar.Key, Place = PlaceOf(jar) };
        return ToMinutes(reactor, static jar => ((ReactorModel)jar).TimeLeft) is not (> 0 and var seconds) ? Price(step, reactor.Cost ?? [], null, depth)
            : Wait(step, seconds, reactor.Time, upgrades.GetUpgradesByConstruction(jar.Key).FirstOrDefault()?.UpgradePrices.Keys.FirstOrDefault());

        NextStep? FindBefore()
        {
            var waking = Open(quest, reactor.Def.conditionExpression!.Expression, depth + 1);
            var paying = Price(new(StepKind.Pay, quest, jar.Key), reactor.Cost ?? [], null, depth + 1);
            return paying.IsFirst && (waking is null || CostOf(paying) < CostOf(waking)) ? paying : waking;
        }
    }

    static double CostOf(NextStep step) => step.Prices is { } prices ? prices.Values.Sum(static price => price.ToDoubleUnsafe()) : step.Target;

    /// <summary>All that has to be built for something, as far as it takes the same currency as what comes first.</summary>
    double CostOfWay(NextStep first, Func<NextStep?> find)
    {
        var (cost, known, currency) = (0.0, taken.Count, CurrencyOf(first));
        try
        {
            if (first.Before is { } own) taken.Add(own);
            while (currency.Length > 0 && taken.Count < known + MostSteps && find() is { IsFirst: true, Before: { } deed } step)
            {
                if (step.About == first.About || CurrencyOf(step) != currency || IsTaken(deed)) break;
                cost += CostOf(step);
                taken.Add(deed);
            }

            return cost;
        }
        finally
        {
            taken.RemoveRange(known, taken.Count - known);
        }
    }

    /// <summary>It takes its time. Meanwhile the next price is saved up.</summary>
    NextStep Wait(NextStep step, double seconds, double whole, string? currency)
    {
        var ring = currency is null ? null : prey.FindBest(currency).Ring;
        var waits = step with { Kind = StepKind.Wait, Hint = new(StepTexts.TIME, "", seconds), Missing = seconds, Target = whole, End = step.Place };
        return ring is null ? waits : waits with { Currency = currency!, Place = PlaceOf(ring) };
    }

    double LeftOf(ConstructionProgressModel build) => ToMinutes(build, static build => build is ConstructionProgressModel { InProgress: true } running ? running.SecondsUntilFinish : 0);

    /// <summary>Seconds in whole minutes, the last ten minutes as the building's own clock shows them: what changes in each frame would be worked out in each frame.</summary>
    double ToMinutes(object what, Func<object, double> seconds)
    {
        if (!clocks.TryGetValue(what, out var left)) clocks[what] = left = Clock(what, seconds);
        return left.Value;
    }

    Computed<double> Clock(object what, Func<object, double> seconds) => new(lifetime, () =>
    {
        var left = seconds(what);
        var step = left > LastMinutes * SecondsPerMinute ? SecondsPerMinute : 1;
        return Math.Ceiling(left / step) * step;
    });

    /// <summary>A ring, a bed, a mine. If none is open yet, what opens one.</summary>
    NextStep Bring(string quest, string currency, double missing, double target, int depth, bool isGoal = false)
    {
        if (depth > MostSteps) return None(quest, $"{currency} waits for itself");
        var isPrey = isGoal && currencies.Get(currency).IsQuestCategory;
        var count = isGoal ? (target - missing, target) : default;
        var step = new NextStep(isPrey ? StepKind.Hunt : StepKind.Earn, quest, currency) { Currency = currency, Missing = missing, Target = target, Icon = currency, Count = count };

        var mine = sources.MineOf(currency);
        var host = mine is null ? null : constructions.Get(mine.ConstructionKey!);
        if (mine is { AutoCollect: false } && host is { Lvl: > 0 } && sources.HeldBy(mine) is { Amount: > 0 } held && (held.IsFull || held.Amount >= missing) && ways.To(host).IsOpen)
        {
            var hint = held.IsFull ? new(StepTexts.FULL) : new StepWords(StepTexts.WAITS, currency, held.Amount);
            return step with { Kind = StepKind.Collect, Icon = host.Key, Place = PlaceOf(host), Hint = hint };
        }

        var (open, perMinute) = isPrey ? (prey.FindNearest(quest, currency), 0) : missing > 0 ? prey.FindBest(quest, currency, missing) : prey.FindBest(currency);
        if (open is not null) return (isPrey ? Fog(step, open, depth) : null) ?? step with { Place = PlaceOf(open), PerMinute = perMinute };

        if (taken.Count > 0 && FromRingThatOpens(step, depth) is { } there) return there;
        if (sources.FarmOf(currency) is { ConstructionKey: { } bed } farm)
        {
            return IsBuilt(constructions.Get(bed)) && (farm.IsUnlocked || taken.Count > 0) && Beyond(quest, constructions.Get(bed), depth) is null
                ? step with { Place = new(farm.Pos, constructions.Get(bed).Radius, Unit: sources.CropOf(farm, currency)!) }
                : Build(quest, constructions.Get(bed), depth);
        }

        if (mine is not null) return FromMine(step, mine, host!, depth);
        var maker = constructions.AllValues.Find(building => building.PrestigeRewardCurrency == currency);
        return maker is null ? FromClosedRing(step, depth) : !IsBuilt(maker) ? Build(quest, maker, depth)
            : Beyond(quest, maker, depth) ?? step with { Icon = maker.Key, Place = PlaceOf(maker) };
    }

    NextStep FromMine(NextStep step, MineModel mine, ConstructionModel host, int depth)
    {
        if (!IsBuilt(host)) return Build(step.Quest, host, depth);
        if (Beyond(step.Quest, host, depth) is { } first) return first;
        if (mine.IsLocked && Open(step.Quest, mine.Def.activePredicate!.Expression, depth + 1) is { } closed) return closed;
        var there = step with { Place = PlaceOf(host), Icon = host.Key };
        if (mine is not { IsStartByInvestment: true, IsStarted: false })
            return Wait(there, ToMinutes(mine, static mine => ((MineModel)mine).TimeLeft.ToDoubleUnsafe()), mine.ProductionTime.ToDoubleUnsafe(), mine.InvestmentCurrency);
        var stuff = currencies.Get(mine.InvestmentCurrency!);
        var worth = Math.Min(step.Missing, mine.MaxInvestmentCapacity.ToDoubleUnsafe()); // a start isn't worth it for a handful
        return stuff.Amount.ToDoubleUnsafe() >= Math.Max(1, worth) ? there with { Kind = StepKind.Pay, Hint = new(StepTexts.PUT_IN, stuff.Key) }
            : Bring(step.Quest, stuff.Key, worth - stuff.Amount.ToDoubleUnsafe(), worth, depth + 1);
    }

    /// <summary>It is closed now, but not once all is done that counts as done.</summary>
    NextStep? FromRingThatOpens(NextStep step, int depth) => sources.RingsOf(step.Currency).Where(static ring => !ring.ManualSpawn)
        .Select(ring => FromClosedRing(step, ring, depth)).FirstOrDefault(static found => found is { IsFirst: false, Kind: not StepKind.None });

    /// <summary>Nobody can be caught for it yet. That is closed, too.</summary>
    NextStep FromClosedRing(NextStep step, int depth)
    {
        var reason = $"nobody brings {step.Currency}";
        foreach (var ring in sources.RingsOf(step.Currency))
        {
            var found = FromClosedRing(step, ring, depth);
            if (found.Kind != StepKind.None) return found;
            reason = found.About;
        }

        return None(step.Quest, reason);
    }

    /// <summary>In the order in which he meets what keeps him from them.</summary>
    NextStep FromClosedRing(NextStep step, UnitZoneModel ring, int depth)
    {
        var (quest, unit, opened) = (step.Quest, ring.Unit, new Deed(DeedKind.Ring, ring.Key));
        if (Beyond(quest, PlaceOf(ring), depth) is { } gate) return gate;
        if (Fog(step, ring, depth) is { } cell) return cell;
        if (FromCaller(step, ring, depth) is { } called) return called;
        if (!ring.IsActive && Open(quest, ring.Def.activePredicate!.Expression, depth + 1) is { } closed) return closed;
        if (!ring.IsUnlocked && !IsTaken(opened)) return Before(Unlock(quest, ring, depth + 1), opened);
        if (unit.IsTooLarge && HomeOf(unit.BiomKey!) is { } home) return Level(quest, home.Key, depth + 1) with { IsFirst = true };
        if (prey.IsShielded(unit) && upgrades.AllValues.Find(static row => row is { Def.blasterKey: not null, IsUnlocked: true, Lvl: 0 }) is { } horn)
            return Buy(new(StepKind.Buy, quest, horn.Key) { Task = new(StepTexts.LEVEL, horn.UpgradeDisplayKey, 1) }, horn, depth + 1) with { IsFirst = true };
        return step with { Place = PlaceOf(ring) };
    }

    /// <summary>It is opened for its price.</summary>
    public NextStep Unlock(string quest, UnitZoneModel ring, int depth) =>
        Price(
            new(StepKind.Pay, quest, ring.Key) { Task = new(StepTexts.RING, ring.UnitKey), Icon = ring.UnitKey, Place = PlaceOf(ring) with { Unit = "" } }, ring.UnlockPrice!, null, depth);

    /// <summary>Some come only when they are called at a building.</summary>
    NextStep? FromCaller(NextStep step, UnitZoneModel ring, int depth) => sources.CallerOf(ring) is not { } caller ? null
        : ring.UnitCount > 0 ? step with { Place = PlaceOf(ring) }
        : !IsBuilt(caller) ? Build(step.Quest, caller, depth)
        : step with { Place = PlaceOf(caller), Icon = caller.Key, Hint = new(StepTexts.CALL, ring.UnitKey) };
}
