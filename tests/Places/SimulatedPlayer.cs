using System.Numerics;

namespace Grellix.Tests;

/// <summary>
/// Plays as somebody would who knows the place: steers to the zone that pays best, sells when nothing more fits, and buys
/// the cheapest level that can be paid. All it has is one finger on the screen. What it buys when tells how a place is paced.
/// </summary>
public sealed class SimulatedPlayer
{
    /// <summary>Frames from one look at the place to the next, and from one tap to the next.</summary>
    const int FramesPerLook = 6, FramesPerTap = 30, ClumsyFrames = 60, MostTaps = 10;

    const float Arrived = 1, StickReach = 120, Patience = 300;

    static readonly Vector2 low = new(540, 1450), high = new(540, 1150);

    readonly Ground ground = World.Default.Ground;
    readonly HeroModel hero;
    readonly CurrenciesModel currencies;
    readonly UpgradeConstructionsModel buildings;
    readonly UnitZonesModel zones;
    readonly Filter units;
    readonly GroundPath path = new();
    readonly double started = Clock.Time;
    readonly List<PlayerHabit> habits = [];
    readonly Dictionary<UpgradeConstructionModel, double> givenUp = [];
    readonly NavigatorState navigator;
    Vector2 stick = low;
    Vector3 stood;
    int taps;
    bool isSelling, isSteering;

    public SimulatedPlayer(WholeGame game)
    {
        navigator = game.App.FlowContext.RootNavigator;
        hero = game.Get<HeroesModel>().LocationPlayer;
        currencies = game.Get<CurrenciesModel>();
        buildings = game.Get<UpgradeConstructionsModel>();
        zones = game.Get<UnitZonesModel>();
        World.Default.Events<ConstructionUpgradedEvent>().Subscribe(game.Lifetime, Note);
        habits.AddRange(typeof(PlayerHabit).Assembly.GetTypes().Where(static type => type.IsSubclassOf(typeof(PlayerHabit))).OrderBy(static type => type.Name, StringComparer.Ordinal)
            .Select(type => ((PlayerHabit)Activator.CreateInstance(type)!).With(this, game)));
        units = World.Default.Filter.With<UnitComponent>().Without<UnitIsCatchedMarker>().Build();
    }

    /// <summary>In the order in which they were made.</summary>
    public List<Purchase> Purchases { get; } = [];

    /// <summary>The buildings that he buys before he stops. Without a list: all.</summary>
    public IReadOnlyList<string>? Stretch { get; init; }

    /// <summary>The tasks of the day come before what pays best.</summary>
    public bool DoesMissions { get; init; }

    /// <summary>Steers in eight directions only, and for a third of each second. So somebody plays who has just met the game.</summary>
    public bool IsClumsy { get; init; }

    /// <summary>Nothing of his stretch is left to buy.</summary>
    public bool HasEverything => buildings.Values.TrueForAll(building => building.Model.AtMaxLvl || !IsInStretch(building));

    /// <summary>Plays so long, or until there is nothing left to buy.</summary>
    public void Play(double seconds)
    {
        var end = Clock.Time + seconds;
        for (var frame = 0; Clock.Time < end && !HasEverything; frame++)
        {
            if (frame % FramesPerLook == 0) Steer(navigator.Count > 1 || (IsClumsy && frame % ClumsyFrames * 3 >= ClumsyFrames) ? default : ChooseWay()); // on a page the finger would press what is there
            if (frame % FramesPerTap == 0 && habits.Exists(static habit => habit.Act()))
            {
                Turn();
                continue;
            }

            // Words and pages that nobody cares for are tapped away.
            if (frame % FramesPerTap == 0 && navigator.Count > 1) Tap(stick);
            else if (frame % FramesPerTap == 0 && WhatToBuy() is { } building && Distance(building.Model.Pos) < building.Model.Radius) Buy(building);
            Turn();
        }

        Steer(default);
        Turn();
    }

    /// <summary>By the price on its sign, if that is there. If it wants something else first, he comes back later.</summary>
    void Buy(UpgradeConstructionModel building)
    {
        Steer(default);
        Turn();
        if (!Tap("costButton")) Tap("costPanel");
        if (++taps < MostTaps) return;
        givenUp[building] = Clock.Time + Patience;
        taps = 0;
    }

    /// <summary>Taps what is on the screen under that name, or does nothing.</summary>
    /// <returns>Whether it was there.</returns>
    public bool Tap(string element)
    {
        if (ScreenLayers.Find(element) is not { } button) return false;
        Steer(default);
        Tap(new Vector2(button.MidX, button.MidY));
        return true;
    }

    static void Tap(Vector2 place)
    {
        Input.PointerDown(0, place);
        Turn();
        Input.PointerUp(0, place);
        Turn();
    }

    void Note(ReadOnlySpan<ConstructionUpgradedEvent> upgrades)
    {
        taps = 0;
        foreach (var upgrade in upgrades) Purchases.Add(new Purchase(Clock.Time - started, upgrade.constructionKey, buildings.Get(upgrade.constructionKey).Model.Lvl));
    }

    void Steer(Vector2 way)
    {
        if (way == default)
        {
            if (isSteering) Input.PointerUp(0, stick);
            isSteering = false;
            return;
        }

        if (isSteering && hero.Position == stood)
        {
            Input.PointerUp(0, stick);
            stick = stick == low ? high : low; // a sign lies under the finger
            isSteering = false;
        }

        stood = hero.Position;
        if (!isSteering) Input.PointerDown(0, stick);
        isSteering = true;
        Input.PointerMoved(0, stick + new Vector2(way.X, -way.Y) * StickReach);
    }

    static void Turn() => Frame.Turn(PlayedPlace.Step);

    Vector2 ChooseWay()
    {
        var goal = ChooseGoal();
        ground.Nearest(goal, 100, out goal); // nobody stands inside a building
        if (ground.Path(hero.Position, goal, path))
        {
            var ahead = path.Corners.FindLastIndex(corner => !ground.Blocked(hero.Position, corner));
            while (ahead < path.Corners.Count - 1 && (ahead < 0 || Distance(path.Corners[ahead]) < Arrived)) ahead++;
            goal = path.Corners[ahead];
        }

        var way = new Vector2(goal.X - hero.Position.X, goal.Z - hero.Position.Z);
        if (way.Length() <= Arrived) return default;
        return IsClumsy ? Eighth(way) : Vector2.Normalize(way);
    }

    static Vector2 Eighth(Vector2 way)
    {
        var (y, x) = MathF.SinCos(MathF.Round(MathF.Atan2(way.Y, way.X) / MathF.Tau * 8) / 8 * MathF.Tau);
        return new Vector2(x, y);
    }

    Vector3 ChooseGoal()
    {
        isSelling = hero.CurrentCargo > 0 && (isSelling || !hero.HasEnoughCargoFor(1));
        if (isSelling) return Home.Pos;
        foreach (var habit in habits)
            if (habit.Goal is { } goal)
                return goal;
        if (WhatToBuy() is { } building) return building.Model.Pos;

        var zone = zones.LocationValues.Where(zone => zone is { IsActive: true, IsUnlocked: true } && !habits.Exists(habit => habit.Avoids(zone)) && CanReach(zone.Pos)).MaxBy(Worth)!;
        return Distance(zone.Pos) > zone.Def.maxPatrolArea + 10 ? zone.Pos : NearestUnit(zone) ?? zone.Pos;
    }

    bool CanReach(Vector3 place) => ground.PieceAt(place, 100) == ground.PieceAt(hero.Position, 100);

    ConstructionModel Home => buildings.Get(ConstructionModel.HomeKey).Model;

    bool IsInStretch(UpgradeConstructionModel building) => Stretch?.Contains(building.Model.Key) != false;

    UpgradeConstructionModel? WhatToBuy() => buildings.Values.Where(IsInStretch)
        .Where(building => building.UpgradeAvailability.Type == UpgradeAvailabilityType.Available && CanReach(building.Model.Pos) && Clock.Time >= givenUp.GetValueOrDefault(building))
        .MinBy(static building => building.UpgradePrices.Values.Max().ToDoubleUnsafe());

    /// <summary>How much of the next level that can be bought for its currency a zone pays in a second.</summary>
    double Worth(UnitZoneModel zone)
    {
        var unit = zone.Unit;
        var seconds = Math.Max(unit.Def.minCatchTimeSeconds, (unit.Health / hero.CatchingSpeed).ToDoubleUnsafe());
        var load = hero.CargoSize.ToDoubleUnsafe();
        var way = 2 * Vector3.Distance(zone.Pos, Home.Pos) / hero.MovementSpeed.ToDoubleUnsafe();
        var worth = 0.0;
        foreach (var (currency, amount) in unit.CurrentCost)
        {
            var prices = buildings.Values.Where(building => building.UpgradeAvailability.Type == UpgradeAvailabilityType.NoEnoughCurrency && CanReach(building.Model.Pos))
                .Select(building => building.UpgradePrices.GetValueOrDefault(currency)).Where(static price => price > 0).ToList();
            if (prices.Count == 0 && currency != CurrencyKeys.Money) continue;
            var missing = prices.Count == 0 ? 1e15 : Math.Max((prices.Min() - currencies.Get(currency).Amount).ToDoubleUnsafe(), 1);
            worth += Math.Min(load * amount.ToDoubleUnsafe() / missing, 1) / (way + load * seconds / hero.RodsCount.ToDoubleUnsafe());
        }

        return worth;
    }

    Vector3? NearestUnit(UnitZoneModel zone)
    {
        (Vector3 Place, float Distance)? nearest = null;
        foreach (var entity in units)
        {
            var unit = entity.Get<UnitComponent>();
            if (unit.model.Key == zone.UnitKey && Vector3.Distance(unit.position, zone.Pos) < 2 * zone.Def.maxPatrolArea && !(Distance(unit.position) >= nearest?.Distance))
                nearest = (unit.position, Distance(unit.position));
        }

        return nearest?.Place;
    }

    float Distance(Vector3 to) => Vector2.Distance(new Vector2(to.X, to.Z), new Vector2(hero.Position.X, hero.Position.Z));

    /// <param name="Time">Seconds since the player began.</param>
    /// <param name="Building">Its key.</param>
    /// <param name="Level">The one that was reached.</param>
    public sealed record Purchase(double Time, string Building, int Level)
    {
        public override string ToString() => $"{TimeSpan.FromSeconds(Time):hh\\:mm\\:ss} {Building} {Level}";
    }
}
