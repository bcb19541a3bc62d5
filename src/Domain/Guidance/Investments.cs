using System.Numerics;

namespace Grellix.Domain;

/// <summary>
/// What there is to do for whoever only waits: he takes what lies ready for him, buys what pays for itself until then, or saves up for something. Whoever has a goal isn't called away
/// for any of that, but for the first crab that hunts: its signs are green.
/// </summary>
public sealed class Investments(
    IWays ways, Surroundings surroundings, StepFinder finder, PreyFinder prey, Sources sources, FollowedQuest followed, Gains gains, Untried untried, UnitZonesModel rings,
    UpgradeConstructionsModel buildings, UpgradesModel upgrades, LocationsModel locations, MinesModel mines, ConstructionsModel constructions, CurrenciesModel currencies, BotsModel bots,
    InvestigationsModel investigations, ITimeService time)
{
    /// <summary>Nobody waits so long at one place.</summary>
    const double LongSeconds = 300;

    /// <summary>But while something grows for so long, he stays in its land.</summary>
    const double ShortSeconds = 900;

    /// <summary>Nor this long for something that no quest asks for.</summary>
    const double LongestSaving = 10;

    /// <summary>Whoever has nothing else to do until tomorrow has an evening for it.</summary>
    const double Evening = 45;

    /// <summary>What he has begun to save up for is out of reach once it would take so many times as long.</summary>
    const double Patience = 2;

    /// <summary>The way to a shop in another land counts as so many minutes. To a building one likes to go.</summary>
    const double ToShop = 5;

    /// <summary>What he has within so many minutes comes before all that takes longer, though it be the same again.</summary>
    const double ShortSaving = 8;

    /// <summary>The next level of what he has just bought seems so many times as far away: something else for a change. Of what came before that, half as many.</summary>
    const double Again = 8;

    /// <summary>What he can pay at once counts as so many minutes then.</summary>
    const double AtOnce = 2;

    /// <summary>So many times better it must be to come again all the same.</summary>
    const double FarBetter = 4;

    /// <summary>After so many others it is as good as new.</summary>
    const int LongestTurn = 3;

    /// <summary>So many levels in a row are one purchase.</summary>
    const int MostLevels = 5;

    /// <summary>What he was told last to buy or to save up for, and of several levels the last one before it is done. It stays until he has it.</summary>
    readonly Atom<(string Key, int Level)?> begun = new(null);

    /// <summary>What he was told before, the last one first.</summary>
    readonly Atom<string[]> turns = new([]);

    /// <summary>Where those live who pay what he saves up, and since when.</summary>
    (string Land, GameTime Since) hunting = ("", default);

    /// <summary>Whoever has a goal was told to buy the first crab that hunts, and still can.</summary>
    bool isHiring;

    /// <summary>What he was out for when that was asked last.</summary>
    (string Quest, string? First)? errand;

    /// <summary>It takes so long that one has time for anything, and there is nothing to save up for.</summary>
    public static bool IsIdle(NextStep step) => step is { Kind: StepKind.Sky } or { Kind: StepKind.Wait, Missing: > LongSeconds, Later: 0 };

    /// <summary>Nothing else goes on before he comes back another time.</summary>
    static bool HasEvening(NextStep step) => step is { Kind: StepKind.Sky } or { Kind: StepKind.Wait, Missing: > Evening * 60 };

    /// <summary>He is soon needed again where he is.</summary>
    public static bool IsShortWait(NextStep step) => step is { Kind: StepKind.Wait, Missing: <= ShortSeconds };

    /// <summary>Nobody turns to anything else meanwhile.</summary>
    public static bool IsMoment(NextStep step) => step is { Kind: StepKind.Wait, Missing: <= ConstructionProgressModel.Moment };

    /// <summary>He is told to save up for something else than before.</summary>
    public bool IsNew(NextStep? step) => step is { Saving: { } saving } && saving != begun.Value;

    public void Begin(NextStep? step)
    {
        if (!IsNew(step)) return;
        begun.Value = step!.Saving;
        var key = step.Saving!.Value.Key;
        turns.Value = [key, .. turns.Value.Where(other => other != key).Take(LongestTurn - 1)];
        if (step.Currency.Length > 0 && FindOrigin(step.Currency).Land is var land && land != hunting.Land) hunting = (land, time.Now);
    }

    /// <summary>What to take or buy meanwhile, or the step itself.</summary>
    /// <param name="step">What he waits for.</param>
    public NextStep Improve(NextStep step)
    {
        var better = Hire(step) ?? Collect(step) ?? GoOn(step) ?? step;
        return better.IsToEarnFaster && followed.IsRefused(better.Errand) ? step : better;
    }

    /// <summary>Wherever he goes meanwhile, this is still to be done.</summary>
    public bool IsLeft(NextStep step) => untried.IsLeft(step);

    /// <summary>What he was told to buy stays his goal, wherever he goes and whatever else he can pay by then.</summary>
    NextStep? GoOn(NextStep step)
    {
        var goal = FindGoal(step);
        if (goal is { Saving: { } saving } && saving == begun.Value) return goal;
        return (HasEvening(step) ? untried.Find() : null) ?? BuyHereFirst(step, goal);
    }

    NextStep? BuyOrSave(NextStep step, NextStep? goal)
    {
        if (!HasEvening(step) || BuyForCreature(step with { Quest = "" }) is not { Saving: var (key, _) } level) return goal;
        return goal is { Saving: var (other, _) } && WeightOf(key) > WeightOf(other) ? goal : level;
    }

    /// <summary>The longer ago he was told of it, the sooner it comes again.</summary>
    double WeightOf(string key) => Array.IndexOf(turns.Value, key) is >= 0 and var turn ? Again / (turn + 1) : 1;

    /// <summary>What costs little comes first, but not before what he can pay in the land where he is, or he would be sent to and fro between two of them.</summary>
    NextStep? BuyHereFirst(NextStep step, NextStep? found)
    {
        var level = BuyLevel(step);
        if (level is not null && IsHere(level)) return level;
        var goal = BuyOrSave(step, found);
        return level is null || goal is { Kind: StepKind.Pay or StepKind.Buy } && IsHere(goal) ? goal : level;
    }

    bool IsHere(NextStep step) => step.Place is not { } place || Lands.At(place.Position, locations.Current.Key) == surroundings.Land;

    /// <summary>The same for whoever sets out for a new goal, if it costs hardly anything of what he has, and then as long as he can pay for it. Nobody is called away from what he has begun.</summary>
    public NextStep? HireFirst(NextStep step)
    {
        var crab = Hire(step);
        var isNew = errand != (errand = (step.Quest, step.Before?.Key));
        isHiring = crab is { Prices: { } prices } && (isHiring || isNew && finder.IsCheap(prices));
        return isHiring ? crab : null;
    }

    /// <summary>The first crab that hunts costs little, and earns more each night than he does in a while. Whoever is in a newer land isn't called back for it.</summary>
    NextStep? Hire(NextStep step)
    {
        if (bots.CatchersCount > 0 || followed.IsRefused(BotsModel.Catchers) || !upgrades.TryGet(BotsModel.Catchers, out var crab)) return null;
        if (crab is not { IsForSale: true, ConstructionModel: { Lvl: > 0 } hut } || hut.Location != locations.Current.Key) return null;
        if (Lands.IsBeyond(surroundings.Land, Lands.Of(hut))) return null;
        return Buy(step, crab) is { Kind: StepKind.Buy, IsFirst: false } first ? ToEarnFaster(first with { Task = new(StepTexts.HIRE) }) : null;
    }

    /// <summary>What is full produces no more until somebody comes.</summary>
    NextStep? Collect(NextStep step)
    {
        foreach (var mine in mines.Values)
        {
            if (mine.AutoCollect || !constructions.TryGet(mine.ConstructionKey ?? "", out var host) || host.Lvl == 0 || !sources.HeldBy(mine).IsFull || !IsNear(host)) continue;
            var task = new StepWords(StepTexts.FETCH, mine.MinesCurrencyKey!);
            return new(StepKind.Collect, step.Quest, host.Key) { Task = task, Hint = new(StepTexts.FULL), Icon = host.Key, Place = StepFinder.PlaceOf(host), IsFirst = true };
        }

        return null;
    }

    /// <summary>In the land where the player is, and without a door on the way.</summary>
    bool IsNear(ConstructionModel building) =>
        building.Location == locations.Current.Key && Lands.Of(building) == surroundings.Land && ways.To(building) is { IsOpen: true, Door: null };

    bool MayGo(NextStep step, Vector3 place) => !IsShortWait(step) || Lands.At(place, locations.Current.Key) == surroundings.Land;

    bool CanGo(NextStep step, ConstructionModel building) => building.Location == locations.Current.Key && MayGo(step, building.Pos) && ways.To(building).IsOpen;

    /// <summary>
    /// Whoever has nothing to do sees what else there is: first what he can pay, in the land where he is before others, then what he can save up for soonest.
    /// With that he goes on until he has bought it, whatever comes nearer meanwhile. Nobody saves up for hours, and to what takes long he comes by levels of his creature.
    /// </summary>
    NextStep? FindGoal(NextStep step)
    {
        var (here, origins) = (surroundings.Land, new Dictionary<string, (double PerMinute, string Land, bool IsGiant)>());
        var goals = (from one in ListForSale(step)
                     let isBegun = IsBegun(one.Key, one.Level)
                     let land = Lands.At(one.Place, locations.Current.Key)
                     let minutes = MinutesOf(one.Prices, land, one.IsShop, isBegun)
                     where minutes <= (HasEvening(step) && !one.IsOnWay ? Evening : LongestSaving) * (isBegun ? Patience : 1)
                     where !one.IsOnWay || isBegun || one.Prices.All(IsOfOneEvening)
                     orderby isBegun descending, minutes > ShortSaving, (minutes + AtOnce) * WeightOf(one.Key) + (IsTiring(one) ? LongestSaving : 0), land != here
                     select (Offer: one, IsBegun: isBegun)).ToList();
        var hasLarge = goals.Exists(static goal => !goal.Offer.IsOnWay);
        foreach (var (goal, isBegun) in goals)
        {
            if (goal.IsOnWay && !hasLarge && !isBegun) continue;
            if (goal.Find() is not { IsFirst: false, Kind: not (StepKind.None or StepKind.Wait) } found) continue;
            var task = found.Currency.Length > 0 && found.Task.Key != StepTexts.MEDAL ? new(StepTexts.SAVE, found.Task.About) : found.Task;
            return found with { Saving = isBegun ? begun.Value : (goal.Key, goal.Level), Quest = "", Part = "", Task = task }; // it is for no quest
        }

        return null;

        // After ten minutes with the same animals others take their turn, if he has something from them as soon.
        bool IsTiring(Offer one) => !time.InFuture(hunting.Since.Add(TimeSpan.FromMinutes(LongestSaving)))
            && one.Prices.Keys.Any(key => origins.TryGetValue(key, out var origin) && origin.Land == hunting.Land);

        // Where he is, and who pays best there, doesn't count while he saves up, or he would be called back from each border.
        double MinutesOf(Dictionary<string, BigDouble> prices, string land, bool isShop, bool isBegun)
        {
            var minutes = 0.0;
            foreach (var (key, price) in prices)
            {
                if ((price - currencies.Get(key).Amount).ToDoubleUnsafe() is not (> 0 and var missing)) continue;
                if (currencies.Get(key).Def.isEvent) return double.PositiveInfinity; // the next reward of the feast leads to the same animals
                if (!origins.TryGetValue(key, out var origin)) origins[key] = origin = FindOrigin(key);
                var isWorthIt = isBegun || !origin.IsGiant && (!isShop || origin.Land == land);
                minutes = Math.Max(minutes, isWorthIt ? missing / origin.PerMinute : double.PositiveInfinity);
            }

            return minutes > 0 || !isShop || land == here ? minutes : ToShop;
        }
    }

    /// <summary>Nobody fights giants for what no quest asks for. What his hunting has brought counts all that he has bought, which the pay of an animal alone doesn't.</summary>
    (double PerMinute, string Land, bool IsGiant) FindOrigin(string currency) => prey.FindBest(currency) is ({ } ring, var perMinute)
        ? (Math.Max(perMinute, currencies.Get(currency).EarnedAtBest.ToDoubleUnsafe()), Lands.Of(ring), ring.Unit.IsGiant) : (0, "", false);

    IEnumerable<Offer> ListForSale(NextStep step)
    {
        foreach (var building in buildings.Values)
        {
            if (building is { Model: { IsActive: true, CanBuild: true } model, WholePrices.Count: > 0, UpgradeAvailability.IsOnSale: true } && CanGo(step, model))
                yield return new(building.Key, model.Lvl, building.WholePrices, model.Pos, false, () => finder.Level(step.Quest, building.Key, 0));
        }

        foreach (var ring in rings.LocationValues)
        {
            if (ring is { IsUnlocked: false, IsActive: true, ManualSpawn: false, UnlockPrice: { } price } && MayGo(step, ring.Pos) && ways.To(ring).IsOpen)
                yield return new(ring.Key, 0, price, ring.Pos, true, () => finder.Unlock(step.Quest, ring, 0));
        }

        foreach (var row in upgrades.LocationValues)
        {
            var isOnWay = HasEvening(step) && IsNextOfCreature(row);
            if (!isOnWay && !CanBeGoal(row) || row.Def.heroUpgrade is not null && !Gains.HelpsToEarn(row) || !MayGo(step, row.ConstructionModel.Pos)) continue;
            var medals = finder.MedalsOf(row); // what chance picks is done with any of them
            var isShop = row.Construction != locations.Current.HomeConstruction; // that menu opens anywhere
            yield return new(medals?.Key ?? row.Key, medals?.Lvl ?? row.Lvl, finder.PricesOf(row), row.ConstructionModel.Pos, isShop, () => Buy(step, row), isOnWay);
        }

        foreach (var research in investigations.AllValues)
        {
            if (research.IsWaiting || !research.CanBeginWith(currencies.Get(research.UpgradePriceKey).Amount)) continue;
            if (research.ConstructionModel is not { Lvl: > 0 } host || !CanGo(step, host)) continue;
            var (row, price) = (research.FirstUpgradeModel, new Dictionary<string, BigDouble> { [research.UpgradePriceKey] = research.LeftAtStart });
            var begin = new NextStep(StepKind.Buy, step.Quest, row.Key) { Task = new(StepTexts.RESEARCH, row.UpgradeDisplayKey), Icon = host.Key, Place = StepFinder.PlaceOf(host) };
            yield return new(research.Key, row.Lvl, price, host.Pos, true, () => finder.Price(begin, price, null, 0));
        }
    }

    /// <summary>He was told of this level, or of several from this one on.</summary>
    bool IsBegun(string key, int level) => begun.Value is var (own, last) && own == key && level <= last;

    static StepWords NextLevelOf(UpgradeModel row) => new(StepTexts.LEVEL, row.UpgradeDisplayKey, row.Lvl + 1);

    NextStep Buy(NextStep step, UpgradeModel row) => IsBegun(row.Key, row.Lvl) && begun.Value!.Value.Level is var last && last > row.Lvl
        && row.SumOfPrices(last + 1 - row.Lvl).All(price => currencies.Get(price.Key).IsEnough(price.Value)) ? BuyUntil(step, row, last)
        : finder.Buy(new(StepKind.Buy, step.Quest, row.Key) { Task = finder.MedalsOf(row) is null ? NextLevelOf(row) : new(StepTexts.MEDAL) }, row, 0);

    /// <summary>Several levels are one goal, and have one price.</summary>
    NextStep BuyUntil(NextStep step, UpgradeModel row, int last) =>
        finder.Price(new(StepKind.Buy, step.Quest, row.Key) { Task = new(StepTexts.LEVEL, row.UpgradeDisplayKey, last + 1), Icon = "upgrade" }, row.SumOfPrices(last + 1 - row.Lvl), null, 0);

    /// <summary>The last level that he can pay now as well, if all of them together are worth it.</summary>
    int LastPayable(UpgradeModel row)
    {
        var levels = 1;
        while (levels < MostLevels && row.LvlOnTier + levels < row.MaxLvlOnTier && row.SumOfPrices(levels + 1).All(price => currencies.Get(price.Key).IsEnough(price.Value) && IsWorthIt(price))) levels++;
        return row.Lvl + levels - 1;
    }

    /// <summary>
    /// Nobody only waits for another day while he can pay for a level of his own with which he earns more, and which is worth its price:
    /// first in the menu of his home, which a tap opens anywhere. Gems he keeps for what he likes.
    /// </summary>
    /// <param name="step">What is to be done else.</param>
    NextStep? BuyForCreature(NextStep step)
    {
        var payable = (from row in upgrades.LocationValues
                       where row is { IsForSale: true, IsHardUpgrade: false, UpgradePrices.Count: > 0 }
                       where IsOfCreature(row) && Gains.HelpsToEarn(row) && IsWanted(row) && row.UpgradePrices.All(IsWorthIt)
                       let one = Buy(step, row)
                       where one is { Kind: StepKind.Buy, IsFirst: false }
                       select (Row: row, Step: one)).ToList();
        if (payable.Exists(static one => one.Step.Place is null)) payable.RemoveAll(static one => one.Step.Place is not null);
        if (gains.FindBest(payable.ConvertAll(static one => one.Row)) is not { } best) return null;
        var fresh = payable.FindAll(one => WeightOf(one.Row.Key) < WeightOf(best.Key)).ConvertAll(static one => one.Row);
        if (gains.FindBest(fresh) is { } other && gains.IsAsGood(other, best, FarBetter)) best = other;
        var level = payable.Find(one => one.Row == best).Step;
        var last = level.Place is null ? LastPayable(best) : best.Lvl;
        return (last > best.Lvl ? BuyUntil(step, best, last) : level) with { Saving = (best.Key, last) };
    }

    bool IsOfCreature(UpgradeModel row) => row.Construction == locations.Current.HomeConstruction || row is { HasConstruction: true, HeroGroup.Length: > 0 };

    /// <summary>It is a small part of what he has, or of some minutes' hunting.</summary>
    bool IsWorthIt(KeyValuePair<string, BigDouble> price) =>
        currencies.Get(price.Key) is var currency && price.Value <= BigDouble.Max(currency.Amount * StepFinder.SmallShare, currency.EarnedAtBest * LongestSaving);

    /// <summary>What has taken him longer isn't spent on one level, though he has it, unless it is a small part of that. Nobody knows yet how fast he earns what he has never hunted for.</summary>
    bool IsOfOneEvening(KeyValuePair<string, BigDouble> price) =>
        currencies.Get(price.Key) is var currency && (currency.EarnedAtBest <= BigDouble.Zero || price.Value <= BigDouble.Max(currency.Amount * StepFinder.SmallShare, currency.EarnedAtBest * Evening));

    /// <summary>He earns more with its next level.</summary>
    bool IsNextOfCreature(UpgradeModel row) => row is { IsOffered: true, IsHardUpgrade: false, UpgradePrices.Count: > 0 } && IsOfCreature(row) && Gains.HelpsToEarn(row) && IsWanted(row);

    /// <summary>Whoever has begun to save up for it goes on.</summary>
    bool IsWanted(UpgradeModel row) => gains.IsWanted(row) || IsBegun(row.Key, row.Lvl);

    /// <summary>He can save up for it. What begins anew some day is no goal.</summary>
    static bool CanBeGoal(UpgradeModel row) => row is { IsOffered: true, HasConstruction: true, IsHardUpgrade: false, ResetOnPrestige: false, HeroGroup: null or "" };

    /// <summary>The cheapest, with all levels of the same building that would come next anyway.</summary>
    NextStep? BuyLevel(NextStep step)
    {
        var (least, other) = (double.PositiveInfinity, double.PositiveInfinity);
        var (cheapest, host) = (default(NextStep), default(UpgradeConstructionModel));
        foreach (var building in buildings.Values)
        {
            if (building is not { Model: { IsActive: true, CanBuild: true } model, UpgradeAvailability.IsOnSale: true }) continue;
            if (!building.Def.heroUpgrades.Values.Any(gains.HelpsNow) || !finder.IsCheap(building.WholePrices) || !CanGo(step, model)) continue;
            if (IsCheapest(building.WholePrices)) (cheapest, host) = (finder.Level(step.Quest, building.Key, 0), building);
        }

        foreach (var row in upgrades.LocationValues)
        {
            if (!CanBeGoal(row) || !MayGo(step, row.ConstructionModel.Pos) || !Gains.HelpsToEarn(row.Def.heroUpgrade) || !finder.IsCheap(row.UpgradePrices)) continue;
            if (IsCheapest(row.UpgradePrices)) (cheapest, host) = (Buy(step, row), null);
        }

        if (cheapest is null or { Kind: StepKind.None }) return null;
        return ToEarnFaster(host is null ? cheapest : finder.Toward(LastInRow(host), cheapest, host.Key));

        bool IsCheapest(Dictionary<string, BigDouble> prices)
        {
            var price = StepFinder.SumOf(prices);
            var isCheapest = price < least;
            (least, other) = isCheapest ? (price, least) : (least, Math.Min(other, price));
            return isCheapest;
        }

        int LastInRow(UpgradeConstructionModel building)
        {
            var (level, currency) = (building.Model.Lvl + 1, building.WholePrices.Keys.First());
            while (building.WholePrices.Count == 1 && level < building.Def.maxLvl && IsNext(building.SumOfPrices(currency, level - building.Model.Lvl, level + 1))) level++;
            return level;

            bool IsNext(BigDouble price) => price.ToDoubleUnsafe() < other && finder.IsCheap(new Dictionary<string, BigDouble> { [currency] = price });
        }
    }

    static NextStep ToEarnFaster(NextStep step) => step with { IsFirst = true, IsToEarnFaster = true };

    /// <param name="IsOnWay">It is no goal of its own, but brings him sooner to a large one.</param>
    readonly record struct Offer(string Key, int Level, Dictionary<string, BigDouble> Prices, Vector3 Place, bool IsShop, Func<NextStep> Find, bool IsOnWay = false);
}
