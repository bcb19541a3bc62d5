using System.Numerics;

namespace Grellix.Domain;

/// <summary>Goes from what a quest wants to what can be done for it now: through prices, closed gates, and all that must come before.</summary>
public sealed partial class StepFinder(
    Lifetime lifetime, IWays ways, Surroundings surroundings, Sources sources, PreyFinder prey, Opener opener, QuestsModel quests, QuestGoalsModel goals, ConstructionsModel constructions,
    UpgradeConstructionsModel buildings, ConstructionsProgressModel builds, ProgressUpgradesModel tracks, UpgradesModel upgrades, MedalUpgradesModel medalShops,
    CurrenciesModel currencies, UnitZonesModel rings, ReactorsModel reactors, ZoneLevelsModel zoneLevels, FogAreasModel fog, LocationsModel locations,
    HeroesModel heroes, Flights flights, FollowedQuest followed, Gains gains)
{
    /// <summary>Levels of the player are about this.</summary>
    internal const string Exp = "exp";

    /// <summary>No chain of things that wait for each other is longer, unless it goes round in a circle.</summary>
    const int MostSteps = 10;

    /// <summary>In a minute somebody brings at least so much of anything.</summary>
    const double LeastPerMinute = 5;

    /// <summary>Minutes until a step is done, where nobody can know. A level comes by the way, so whoever needs one does other quests first.</summary>
    const double AtOnce = -10, HandingIn = -1, Hunting = 0.1, LevelingUp = 10;

    const double SecondsPerMinute = 60;

    /// <summary>Of what the player owns. What costs less he hardly misses.</summary>
    internal const double SmallShare = 0.2;

    /// <summary>What has to come first costs so much more, unless the player has it in abundance.</summary>
    const double Detour = 4;

    /// <summary>A way to another land counts as so many minutes. For the rocket and for something new one likes to go, but not back for what was left behind.</summary>
    const double ToRocket = 1, ToNewLand = 3, Back = 20;

    /// <summary>A way of such a length within a land counts as a minute. One walks faster, but what was left behind mostly calls him back.</summary>
    const float WayPerMinute = 100;

    /// <summary>What doesn't bring the big aim forward is done before that only if it is so much quicker.</summary>
    const double Aside = 2;

    /// <summary>The same while only a single part is missing: then nearly everything else waits.</summary>
    const double AsideOfLast = 60;

    /// <summary>Nobody has asked for what he happens to have, and he may save it up for something else.</summary>
    const double Surprise = 10;

    /// <summary>Whom he knows pays at least this part of what the best would.</summary>
    const double ShareOfKnown = 0.3;

    readonly Dictionary<object, Computed<double>> clocks = [];

    /// <summary>What is being looked into. Whoever comes back to it goes round in a circle, and of many rings each would begin a new one.</summary>
    readonly HashSet<string> opening = [];

    bool isAskingForGate;

    /// <summary>Where he sells his load. In a closed room that is the one outside.</summary>
    public string Home => ways.Home.Length > 0 ? ways.Home : locations.Current.HomeConstruction;

    public NextStep Of(string quest) => Of(quests.Get(quest), 0);

    /// <summary>
    /// Who brings a currency, for whatever. Far from them it is a stall that swaps something for it which the player has. What lies ready costs nothing, so only a stall in his land is named before that.
    /// </summary>
    /// <param name="currency">What he asks for.</param>
    /// <param name="missing">So much. 0: he only wants to know, and nobody goes for less than half of what a mine can hold.</param>
    public NextStep To(string currency, double missing = 0)
    {
        if (missing <= 0 && sources.MineOf(currency) is { } mine) missing = mine.ProductionCapacity.ToDoubleUnsafe() / 2;
        var step = FromNearest(Familiar(Bring("", currency, missing, 0, 0)));
        if (step is { Kind: StepKind.Wait, IsFirst: false, End: not null }) step = step with { Currency = currency, Missing = missing, Place = step.End }; // he has asked for this, and not for what he could do meanwhile
        var here = surroundings.Land;
        if (step.Place is { } near && Lands.Of(near) == here || sources.StallOf(currency) is not { } stall) return step;
        if (step.Kind == StepKind.Collect && Lands.Of(stall) != here || Beyond("", stall, 0) is not null) return step;
        return step with { Kind = StepKind.Pay, About = stall.Key, Icon = stall.Key, Place = PlaceOf(stall), Hint = new(StepTexts.SWAP, currency) };
    }

    /// <summary>A name that he has never heard helps nobody who asks: if somebody whom he knows pays well where he is, it is that one.</summary>
    NextStep Familiar(NextStep step) =>
        step is { Kind: StepKind.Earn, Place.Unit: { Length: > 0 } best } && rings.AllValues.Exists(ring => ring.UnitKey == best && !ring.Unit.WasCaught && ring.Key != ways.News)
        && prey.FindKnown(step.Currency, surroundings.Land) is ({ } ring, var perMinute) && perMinute > step.PerMinute * ShareOfKnown
            ? step with { Place = PlaceOf(ring), PerMinute = perMinute } : step;

    /// <summary>Who has just asked is led to the nearest field of theirs, wherever others have led him before.</summary>
    NextStep FromNearest(NextStep step) =>
        step is { Kind: StepKind.Earn, Place.Unit: { Length: > 0 } unit } && prey.FindNearest(unit) is { } ring ? step with { Place = PlaceOf(ring) } : step;

    /// <summary>The quest that is done soonest, ways included. Only if none is left here, it is one of another place, and then one that he didn't want before.</summary>
    /// <param name="isNearFirst">Of what takes equally long, the nearest. Not for what is asked again with each step that he walks.</param>
    /// <param name="from">Ways begin in this land. None: where he is.</param>
    /// <param name="withRewards">Also what is done, and only has to be taken.</param>
    public (QuestModel Quest, NextStep Step)? FindSoonest(bool isNearFirst = false, string? from = null, bool withRewards = true)
    {
        var here = quests.GetAllAvailableQuests().FindAll(quest => quest.Location == locations.Current.Key && (withRewards || !goals.Get(quest.QuestKey).CanHandInAnywhere));
        return FindSoonest(here.Where(quest => !followed.IsRefused(quest.QuestKey)), isNearFirst, from)
            ?? FindSoonest(quests.AllValues.Where(quest => !followed.IsRefused(quest.QuestKey) && IsLeftElsewhere(quest)), isNearFirst: false, from)
            ?? FindSoonest(here.Where(quest => quest.QuestKey != followed.LetGoKey), isNearFirst, from);
    }

    /// <summary>The same of these.</summary>
    public QuestModel? FindSoonestOf(IEnumerable<QuestModel> some) => FindSoonest(some, isNearFirst: true, from: null)?.Quest;

    /// <summary>In another place of the game, to which a way is open and where he has done nothing yet.</summary>
    public (QuestModel Quest, NextStep Step)? FindSoonestInNewPlace()
    {
        var known = quests.AllValues.Where(quest => quest.IsFinished || followed.IsRefused(quest.QuestKey)).Select(static quest => quest.Location).Append(CoreConstants.Locations.MAIN).ToHashSet();
        return FindSoonest(quests.AllValues.Where(quest => !known.Contains(quest.Location) && IsLeftElsewhere(quest)), isNearFirst: false, from: null);
    }

    /// <summary>Of the big aim.</summary>
    bool IsOnePartMissing => quests.AllValues.Find(static quest => quest is { IsMainQuest: true, IsStarted: true, IsFinished: false }) is { } aim
        && aim.QuestGoalKeys.Count(part => !quests.Get(part).IsFinished) == 1;

    /// <summary>In another place of the game it was begun, or begins where a boat leads. What waits at home begins once the player comes there.</summary>
    bool IsLeftElsewhere(QuestModel quest)
    {
        if (quest.Location == locations.Current.Key || quest is not { IsMainQuest: false, IsFinished: false, CanStart: true, IsEnabled: true, ExcludeInNewUiWin: false }) return false;
        return quest.IsStarted || quest.Location != CoreConstants.Locations.MAIN && constructions.TryGet(quest.ConstructionStart ?? "", out var giver) && ways.To(giver).IsOpen;
    }

    (QuestModel Quest, NextStep Step)? FindSoonest(IEnumerable<QuestModel> candidates, bool isNearFirst, string? from)
    {
        var (best, least) = (default((QuestModel, NextStep)?), double.PositiveInfinity);
        var aside = IsOnePartMissing ? AsideOfLast : Aside;
        foreach (var quest in candidates)
        {
            if (goals.Get(quest.QuestKey).WaitsForOthers) continue;
            var step = Of(quest, 0);
            if (step.Kind == StepKind.None) continue;
            var surprise = step is { Kind: StepKind.HandIn, IsClaim: false } && !quest.SeenInUI ? Surprise : 0;
            var delay = IsStory(step) ? 0 : step.Kind == StepKind.HandIn ? Aside : aside;
            var minutes = MinutesOf(step) + MinutesOfWay(quest, step, from ?? surroundings.Land) + surprise + delay;
            if (isNearFirst) minutes += MinutesTo(step);
            if (minutes < least) (best, least) = ((quest, step), minutes);
        }

        return best;
    }

    /// <summary>The big aim goes on with it, and not by itself with whatever he earns or does. Up to the Steps he first gets strong: there a giant waits.</summary>
    public bool IsStory(NextStep step) => quests.TryGet(step.Quest, out var quest) && quest.IsPart
        && step.Before?.Kind is not (DeedKind.Earnings or DeedKind.PlayerLevel or DeedKind.QuestCount) && (step.End ?? step.Place) is { } place && Lands.IsBeyond(Lands.Of(place), Lands.Steps);

    /// <summary>Until it is done, as far as the game knows what he earns.</summary>
    public double MinutesOf(NextStep step) => (step.IsFirst && !IsStory(step) && !IsCheap(step) ? Detour : 0) + MinutesAfter(step) + step.Kind switch
    {
        StepKind.HandIn => step.Place is null ? AtOnce : HandingIn,
        StepKind.Grow or StepKind.Pay or StepKind.Buy or StepKind.Sell or StepKind.Collect => 0,
        StepKind.Hunt => step.PerMinute > 0 ? step.Missing / step.PerMinute : Hunting,
        StepKind.Wait => step.Missing / SecondsPerMinute,
        _ when step.Currency.Length == 0 => step.Missing * LevelingUp,
        _ => step.Missing / PerMinute(step.Currency, step.PerMinute),
    };

    /// <summary>He needn't get stronger before: they do no harm, or he bears it.</summary>
    public bool CanHunt(NextStep step) => step.Place is { Unit: { Length: > 0 } wanted } && wanted != ways.Feared
        && rings.AllValues.FirstOrDefault(ring => ring.UnitKey == wanted) is { Unit: var unit } && !prey.IsTooStrong(unit);

    /// <summary>Of going there. Other places of the game have the same coordinates, and nothing there is near.</summary>
    public double MinutesTo(NextStep step) =>
        step.Place is not { } place ? 0 : place.Location == locations.Current.Key ? Vector3.Distance(place.Position, ways.Here) / WayPerMinute : Back;

    /// <summary>For what the quest costs besides, or whoever has paid one level would be sent elsewhere.</summary>
    public double MinutesAfter(NextStep step)
    {
        if (step.Later <= 0) return 0;
        var currency = CurrencyOf(step);
        var left = step.Prices is { } prices ? (currencies.Get(currency).Amount - prices[currency]).ToDoubleUnsafe() : 0;
        return Math.Max(0, step.Later - left) / PerMinute(currency, step.PerMinute > 0 ? step.PerMinute : prey.FindBest(currency).PerMinute);
    }

    double PerMinute(string currency, double caught) =>
        Math.Max(Math.Max(currencies.Get(currency).Gps.ToDoubleUnsafe(), sources.GrownPerMinute(currency)), Math.Max(caught, LeastPerMinute));

    /// <summary>He has it in abundance.</summary>
    public bool IsCheap(NextStep step) => step is { Kind: StepKind.Pay, Prices: { } prices } && IsCheap(prices);

    /// <param name="prices">Of what he could buy.</param>
    /// <param name="before">What he pays first. None: nothing.</param>
    public bool IsCheap(IReadOnlyDictionary<string, BigDouble> prices, IReadOnlyDictionary<string, BigDouble>? before = null) =>
        prices.Count > 0 && prices.All(price => price.Value <= (currencies.Get(price.Key).Amount - (before?.GetValueOrDefault(price.Key) ?? BigDouble.Zero)) * SmallShare);

    double MinutesOfWay(QuestModel quest, NextStep step, string here)
    {
        if ((step.End ?? step.Place) is not { } end || Lands.Of(end) is var land && land == here) return 0;
        return quest.IsPart ? ToRocket : step.Kind == StepKind.HandIn || Lands.IsBeyond(land, here) ? ToNewLand : Back;
    }

    NextStep Of(QuestModel quest, int depth)
    {
        var key = quest.QuestKey;
        if (depth > MostSteps) return None(key, "it waits for itself");
        if (quest is { IsStarted: false, IsEnabled: false } && Open(key, quest.Def.enabledCondition!.Expression, depth + 1) is { } hidden) return hidden;
        if (quest is { IsStarted: false, IsActive: false } && Open(key, quest.Def.activePredicate!.Expression, depth + 1) is { } closed) return closed;

        var goal = goals.Get(key);
        if (goal.HasEnoughWithCargo) return HandIn(quest, goal, depth);
        var next = goal.NextGoal!;
        var (current, target) = (next.CurrentAmountWithCargo.ToDoubleUnsafe(), (double)next.TargetAmount);
        return next.Type switch
        {
            GoalType.Quest => Of(quests.Get(next.Key), depth + 1),
            GoalType.ConstructionLevel => Counted(Toward(next.TargetAmount, Level(key, next.Key, depth), next.Key)),
            GoalType.Currency => Bring(key, next.Key, target - current, target, depth, isGoal: true),
            GoalType.BiomAdaptation when HomeOf(next.Key) is { } home => Growing(Level(key, home.Key, depth), home, next.TargetAmount),
            GoalType.UpgradeCategories => PieceByPiece(Upgrade(key, next.Key, depth)),
            GoalType.LocationLevel => Grow(key, next.TargetAmount),
            _ => None(key, $"nobody knows how to reach {next.Key}"),
        };

        NextStep PieceByPiece(NextStep step) => step.IsFirst || target <= 1 ? step : step with { Count = (current, target), IsPieceByPiece = true };

        NextStep Counted(NextStep step) => step.IsFirst ? step : step with { Count = target - current > 1 ? (current, target) : step.Count, Later = AfterNextLevel(goal, next) };
    }

    /// <summary>From the first level on it names the one that counts. Nobody pays for one and only then hears of the next.</summary>
    public NextStep Toward(int level, NextStep step, string building) =>
        step.About == building && step.Task.Key is StepTexts.BUILD or StepTexts.LEVEL && constructions.Get(building).Lvl is var current && level > current + 1
            ? step with { Task = new(StepTexts.LEVEL, building, level), Count = (current, level) } : step;

    /// <summary>What all other levels cost that the quest wants.</summary>
    double AfterNextLevel(QuestGoalModel quest, QuestGoalModel.GoalModel next) =>
        buildings.Get(next.Key).UpgradePrices.Keys.FirstOrDefault() is { } currency ? SumOfLevels(quest, currency, next) : 0;

    double SumOfLevels(QuestGoalModel quest, string currency, QuestGoalModel.GoalModel next)
    {
        var sum = 0.0;
        foreach (var goal in quest.Goals)
            if (goal.Type == GoalType.ConstructionLevel) sum += buildings.Get(goal.Key).SumOfPrices(currency, goal == next ? 1 : 0, goal.TargetAmount).ToDoubleUnsafe();
        return sum;
    }

    /// <summary>While the creature grows, all further sizes are saved up for.</summary>
    NextStep Growing(NextStep step, ConstructionModel home, int size)
    {
        if (step is not { Kind: StepKind.Wait, Currency.Length: > 0 } || step.About != home.Key) return step;
        var (cocoon, level) = (buildings.Get(home.Key), home.Def.LevelOfSize(size, from: home.Lvl + 1));
        var missing = heroes.MissingOf(cocoon.SumOfPrices(step.Currency, 1, Math.Min(home.Lvl + 2, level)), step.Currency, currencies.Get(step.Currency).Amount);
        return step with { Later = cocoon.SumOfPrices(step.Currency, 1, level).ToDoubleUnsafe(), ForNextSize = missing.ToDoubleUnsafe() };
    }

    NextStep HandIn(QuestModel quest, QuestGoalModel goal, int depth)
    {
        var done = new NextStep(StepKind.HandIn, quest.QuestKey, quest.QuestKey) { Icon = "chest" };
        if (quest.LiesAt is { } position)
        {
            var place = new StepPlace(position, QuestModel.LiftingReach, Location: quest.Location);
            return done with { Task = new(StepTexts.LIFT), Hint = new(StepTexts.STRONG), Icon = quest.QuestGoalKey ?? done.Icon, Place = place };
        }

        if (goal.CanHandInAnywhere || quest.ConstructionFinish is not { } key) return done;

        var giver = constructions.Get(key);
        if (goal.Goals.Find(IsToSell) is { } carried && ways.Home is { Length: > 0 } home)
        {
            var hint = heroes.IsWithHelpers(carried.Key) || IsServed(currencies.Get(carried.Key)) ? new StepWords(StepTexts.CARRIER) : default;
            return new(StepKind.Sell, quest.QuestKey, key) { Hint = hint, Icon = home, Place = PlaceOf(constructions.Get(home)), End = PlaceOf(giver) };
        }

        var repair = quest.IsMainQuestAtQuester && builds.TryGet(key, out var build) ? build : null;
        if (repair is not null && LeftOf(repair) is > 0 and var seconds)
            return Wait(new(StepKind.Wait, quest.QuestKey, key) { Task = new(StepTexts.MENDING), Icon = key, Place = PlaceOf(giver) }, seconds, repair.ProgressSeconds, CurrencyKeys.Money);
        var words = repair switch
        {
            null => new(goal.CanFinish ? StepTexts.TO : StepTexts.BRING, key),
            { IsStarted: false } => new(StepTexts.TAKES, Number: repair.ProgressSeconds),
            _ => new StepWords(StepTexts.READY),
        };
        return Beyond(quest.QuestKey, giver, depth) ?? done with { Hint = words, Icon = key, Place = PlaceOf(giver) };

        // Nobody takes it there as long as he carries it.
        bool IsToSell(QuestGoalModel.GoalModel one) =>
            one is { Type: GoalType.Currency, HasEnoughWithoutCargo: false } && currencies.Get(one.Key).SaleConstruction != giver.SaleConstructionKey;
    }

    /// <summary>What a condition still waits for. Nothing, if all of that counts as done.</summary>
    NextStep? Open(string quest, string? condition, int depth)
    {
        condition ??= "";
        if (depth > MostSteps || !opening.Add(condition)) return None(quest, $"{condition} waits for itself");
        try
        {
            if (opener.FindFirst(condition, IsTaken) is { } deed) return Before(Do(quest, deed, depth), deed);
            return taken.Count > 0 ? null : None(quest, $"{condition} holds, but it is closed");
        }
        finally
        {
            opening.Remove(condition);
        }
    }

    NextStep Do(string quest, Deed deed, int depth)
    {
        switch (deed.Kind)
        {
            case DeedKind.BuildingLevel:
                return Toward(deed.Number, Level(quest, deed.Key, depth + 1), deed.Key);
            case DeedKind.Quest:
                var other = quests.Get(deed.Key);
                var step = Of(other, depth + 1);
                return step with { Quest = quest, Task = step is { IsFirst: true, Task.Key: not null } ? step.Task : new(quests.Get(step.Part).DescriptionKey) };
            case DeedKind.Reactor:
                return Strike(quest, reactors.Get(deed.Key), depth);
            case DeedKind.Earnings:
                var (key, target) = zoneLevels.Get(deed.Key).Cost.First();
                var currency = currencies.Get(key);
                var toEarn = new NextStep(StepKind.Earn, quest, deed.Key) { Task = new(StepTexts.EARN), Currency = key, Target = target.ToDoubleUnsafe() };
                if (BringHome(toEarn, currency, currency.TotalCollected, target, null) is { } carried) return carried;
                if (Bring(quest, key, heroes.MissingOf(target, key, currency.TotalCollected).ToDoubleUnsafe(), toEarn.Target, depth) is not { IsFirst: false } saving) return None(quest, $"nobody brings {key}");
                return saving with { Kind = saving.Kind == StepKind.Collect ? StepKind.Collect : StepKind.Earn, About = toEarn.About, Task = toEarn.Task };
            case DeedKind.PlayerLevel:
                return Grow(quest, locations.Main.GetNewLevelForOldLevel(deed.Number));
            case DeedKind.QuestCount:
                return FindForGate(quest);
            case DeedKind.Catch when flights.FindTo(deed.Key) is { } flight:
                return flight with { Quest = quest, Part = quest };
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
                Task = step is { IsFirst: true, Task.Key: not null } ? step.Task : new StepWords(other.DescriptionKey),
                Later = 0, // there is no room for that, too
                QuestsForGate = (quests.GetGateUnlockRequiredCount() - quests.GetCompletedQuestsCount()).RoundToIntUnsafe(),
            };
        }
        finally
        {
            isAskingForGate = false;
        }
    }

    NextStep? Beyond(string quest, ConstructionModel building, int depth) => Beyond(quest, PlaceOf(building), depth);

    NextStep? Beyond(string quest, StepPlace place, int depth)
    {
        if (ways.To(place).IsOpen) return null;
        foreach (var closed in ways.ClosedTo(place.Position, place.Radius, place.Location))
            if ((closed.Length > 0 ? Open(quest, closed, depth + 1) : None(quest, $"no way leads to {place.Key}")) is { } step) return step;
        return null;
    }

    /// <summary>Who lives in the fog can't be caught before a way there is cleared. Then they come out.</summary>
    NextStep? Fog(NextStep hunt, UnitZoneModel ring, int depth)
    {
        var quest = hunt.Quest;
        if (!fog.TryGetAtPosition(ring.Pos, out var area) || area.IsEmptyAtPosition(ring.Pos)) return null;
        var hidden = area.HiddenOnWayTo(ring.Pos);
        if (hidden.Count == 0) return None(quest, "no cell of the fog can be cleared");
        var cell = hidden[^1];
        if (area.GetCellUnlockAvailability(cell) == FogAreaCellUnlockAvailabilityType.Blocked) return None(quest, "no cell of the fog can be cleared");
        var place = new StepPlace(area.BesideCell(cell), area.CellSize.X / 2);
        var step = new NextStep(StepKind.Pay, quest, area.NameOfCell(cell)) { Task = new(StepTexts.FOG, ring.UnitKey), Count = hunt.Count, Icon = ring.UnitKey, Place = place };
        var price = area.GetCellUnlockCost(cell);
        var currency = price.Keys.FirstOrDefault() ?? "";
        var later = hidden.SkipLast(1).Sum(other => area.GetCellUnlockCost(other).GetValueOrDefault(currency, BigDouble.Zero).ToDoubleUnsafe());
        return Price(step, price, null, depth + 1) with { IsFirst = true, Later = later };
    }

    /// <summary>Where the creature grows used to a biome.</summary>
    public ConstructionModel? HomeOf(string biom) => constructions.AllValues.Find(building => building.Biom == biom);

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
