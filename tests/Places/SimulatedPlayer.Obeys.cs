using System.Globalization;
using System.Numerics;

namespace Grellix.Tests;

/// <summary>Somebody who knows nothing of the game: he goes where the line at the top leads, and does there what it says.</summary>
public sealed partial class SimulatedPlayer
{
    /// <summary>So near he sees what stands there, and looks for those who are named.</summary>
    const float InSight = 60, AtHand = 25;

    /// <summary>Whoever has called a giant waits for him.</summary>
    const double SecondsToCome = 60;

    /// <summary>Caught at a corner he finds some way round it.</summary>
    const double StuckSeconds = 3, RoundSeconds = 1, SideSeconds = 5;

    /// <summary>So long he stays at a feast.</summary>
    const double SecondsOfFeast = 600;

    /// <summary>Of a minute's income.</summary>
    const double ShareToSpare = 0.1;

    /// <summary>Whatever a page wants, he goes on then.</summary>
    const double SecondsToRead = 5;

    double calledAt = double.NegativeInfinity, movedAt, pageSince, feastSeconds;
    Vector3 movedFrom;
    string? seenSign;
    (string Building, double At) tried = ("", 0);

    /// <summary>He does only what the line at the top says.</summary>
    public bool Obeys { get; init; }

    /// <summary>But he buys what makes the creature better as soon as he can spare the price, and goes to green signs that he sees.</summary>
    public bool TreatsHimself { get; init; }

    /// <summary>Called twice a second, for whoever wants to watch.</summary>
    public Action? Watch { get; init; }

    /// <summary>The planets to which the line has led him, and how that ended.</summary>
    public List<string> Flights { get; } = [];

    /// <summary>He knows from its page what a feast is about, and does nothing else.</summary>
    public bool IsAtFeast { get; private set; }

    static GuidanceModel Guidance => World.Default.Get<GuidanceModel>();

    /// <summary>Where the line leads. Who stands there and finds nobody waits.</summary>
    Vector3 FollowLine()
    {
        isSelling = Guidance.Next is { Kind: StepKind.Rest or StepKind.Unload or StepKind.Sell };
        isCircling = false;
        var feast = isSelling || feastSeconds > SecondsOfFeast ? null : habits.Find(static habit => habit is VisitsFeasts)!.Goal;
        IsAtFeast = feast is not null || (IsAtFeast && isSelling);
        if (IsAtFeast) feastSeconds += FramesPerLook * PlayedPlace.Step;
        if (feast is { } place) return place;
        if (Guidance.Guest is { Length: > 0 } guest && Nearest(guest) is { } near) return near;
        if (Guidance.Next is { Kind: StepKind.Rest }) return HomeNear(Hero.Position); // away from them
        if (GreenSign() is { } sign) return sign.Pos;
        if (Guidance.Target is not { } target) return Hero.Position;
        if (target.Building.Length > 0 && target != Guidance.Next!.Place) door = constructions.Get(target.Building);
        if (target.Unit.Length == 0 || Distance(target.Position) >= InSight || Nearest(target.Unit, target.Position) is not { } prey) return target.Position;
        var unit = World.Default.Get<UnitsModel>().Get(target.Unit);
        isCircling = unit.IsGiant || unit.BehaviourType == UnitBehaviourType.attacker;
        return isCircling ? Beyond(prey) : prey;
    }

    /// <summary>So near that the sign opens to which the line leads, if it leads to one.</summary>
    bool IsAtSign => Guidance.Target is not { Unit: "" } sign || Distance(sign.Position) < sign.Radius;

    /// <param name="around">Others of their kind, far from there, aren't meant.</param>
    internal Vector3? Nearest(string unitKey, Vector3? around = null)
    {
        (Vector3 Place, float Distance)? nearest = null;
        foreach (var entity in units)
        {
            var unit = entity.Get<UnitComponent>();
            if (unit.model.Key == unitKey && (around is not { } middle || Vector3.Distance(unit.position, middle) < InSight) && CanReach(unit.position) && !fog.IsCatchingLockedAtPosition(unit.position) && !(Distance(unit.position) >= nearest?.Distance)) nearest = (unit.position, Distance(unit.position));
        }

        return nearest?.Place;
    }

    /// <summary>What the line says besides going, catching and selling.</summary>
    /// <returns>Whether he did something.</returns>
    bool DoAsTold()
    {
        if (navigator.Top.Name.StartsWith("quests_menu_", StringComparison.Ordinal) && (Tap("Finish") || Tap("Ready") || Tap("Claim") || Tap("Complete") || Tap("Repair"))) return true;
        if (navigator.Count < 2) pageSince = Clock.Time;
        else if (Clock.Time > pageSince + SecondsToRead) return Leave();
        if (navigator.Count > 1 || IsAtFeast || IsResting || Guidance.Next is not { } step) return false;
        if (step.IsClaim || QuestReworkToastWidget.GlobalKey.Current is { CanTake: true }) return Tap("Toast");
        if (Guidance.Target != step.Place) return false;
        if (step.Place is { } place && Distance(place.Position) > AtHand) return false;
        if (step.Kind == StepKind.HandIn) return Tap("Quest giver") || (QuestReworkToastWidget.GlobalKey.Current is { CanTake: true } && Tap("Toast"));
        switch (step)
        {
            case { Kind: StepKind.Buy }:
                var row = World.Default.Get<UpgradesModel>().Get(step.About);
                if (row.UpgradeAvailability.Type != UpgradeAvailabilityType.Available) return false; // he has just bought it, and the line hasn't noticed yet
                if (World.Default.Get<InvestigationsModel>().AllValues.Find(one => one.FirstUpgradeModel == row) is { } research) return FirstUse.Begin(research);
                if (World.Default.Get<MedalUpgradesModel>().TryGet(row.SubCategory ?? "", out _)) World.Default.Execute(new MedalUpgradeCommand(row.SubCategory!, 1));
                else World.Default.Execute(new UpgradeCommand(row.Key, row.Construction!, false));
                Note(row.Key, row.Lvl);
                return true;
            case { Task.Key: StepTexts.STRIKE, Kind: StepKind.Pay } when World.Default.Get<ReactorsModel>().MainReactor is { CanStart: true } reactor:
                World.Default.Execute(new StartReactorCommand(reactor.Key));
                return true;
            case { Task.Key: StepTexts.FOG, Kind: StepKind.Pay } when step.About.Split(' ') is [var area, var cell]:
                World.Default.Execute(new FogAreaUnlockCellCommand(area, int.Parse(cell, CultureInfo.InvariantCulture)));
                return true;
            case { Task.Key: StepTexts.TRY } when step.About != tried.Building || Clock.Time > tried.At + SecondsToCome: // once, also if the line goes on a moment later
                tried = (step.About, Clock.Time);
                FirstUse.Of(step.About);
                return true;
            case { Task.Key: StepTexts.FLY }:
                return Fly();
            case { Mission.TaskGoal: TaskGoal.CONSTRUCTION_UNLOCK }:
                return Tap("openButton");
            case { Hint.Key: StepTexts.CALL } when Clock.Time > calledAt + SecondsToCome:
                calledAt = Clock.Time;
                World.Default.InitiateFlowOfTap(new SpawnBossFlow(constructions.Get(step.Place!.Value.Building).SpawnUnitZoneZoneKey!)).Forget();
                return true;
            case { Kind: StepKind.Collect or StepKind.Pay, Place.Building: { Length: > 0 } host }:
                foreach (var mine in World.Default.Get<MinesModel>().GetByConstruction(host))
                {
                    if (step.Kind == StepKind.Collect && mine.CanCollect) World.Default.Execute(new CollectMinesCommand(mine.Key));
                    else if (step.Hint.Key == StepTexts.PUT_IN && mine is { IsStarted: false, CanStart: true }) World.Default.Execute(new StartMineCommand(mine.Key));
                }

                return false;
            default:
                return false;
        }
    }

    /// <summary>To the next planet, and back.</summary>
    /// <returns>Whether there was one.</returns>
    public bool Fly()
    {
        if (App.Current.FlowRunners.Count > 0 || !World.Default.Get<MinigameEventsModel>().TryFindActive(out var sky)) return false; // during a film nobody can tap
        Steer(default);
        var (planet, run) = (sky.PlanetsFinished, new PlanetPlayer(game) { Skill = "careful" }.Play(sky.PlanetsFinished));
        Flights.Add($"{sky.Key}, planet {planet + 1}: {run}");
        return true;
    }

    bool Leave()
    {
        if (Tap("×") || Tap("Go on")) return true;
        Input.KeyDown(KeyCode.Escape);
        Turn();
        Input.KeyUp(KeyCode.Escape);
        return true;
    }

    /// <summary>Of all that is for sale only what the line names, and what he treats himself to.</summary>
    Offer? WhatToBuyAsTold() => GreenSign() ?? (Guidance.Next is { Kind: StepKind.Pay } step
        ? offers.Find(offer => offer.CanPay && (offer.Key == step.About || offer.Key == step.About.Split(' ')[0] || offer.Key == $"{step.About} bed") && Clock.Time >= givenUp.GetValueOrDefault(offer.Key)) : null);

    /// <summary>What he has once seen he goes to, also if the way there leads away from it at first.</summary>
    Offer? GreenSign()
    {
        if (!TreatsHimself) return null;
        var sign = offers.FindAll(offer => offer.CanPay && (offer.Key == seenSign || Distance(offer.Pos) < InSight) && CanSpare(offer.Prices) && Clock.Time >= givenUp.GetValueOrDefault(offer.Key)).MaxBy(offer => offer.Key == seenSign);
        seenSign = sign?.Key;
        return sign;
    }

    /// <summary>What the line asks for stays in his purse. While he still saves up for that, he gives some seconds' income at most, or he would never have it.</summary>
    public bool CanSpare(Dictionary<string, BigDouble> prices) => prices.All(price => currencies.Get(price.Key) is var purse
        && (purse.Amount - price.Value >= AskedFor(price.Key) || (Guidance.Own is { Kind: StepKind.Earn, Missing: > 0 } own && own.Currency == price.Key && price.Value <= purse.EarnedNow * ShareToSpare)));

    static BigDouble AskedFor(string currency) => Guidance.Own switch
    {
        { Kind: StepKind.Earn or StepKind.Sell } own when own.Currency == currency => own.Target + own.Later,
        { Prices: { } prices } => prices.GetValueOrDefault(currency, BigDouble.Zero),
        _ => 0,
    };

    /// <summary>A person sees the tree that he is stuck at.</summary>
    Vector2 RoundCorners(Vector2 way)
    {
        if (Vector3.Distance(Hero.Position, movedFrom) > 0.5f) (movedFrom, movedAt) = (Hero.Position, Clock.Time);
        else if (Clock.Time > movedAt + StuckSeconds)
        {
            if (Clock.Time > movedAt + StuckSeconds + RoundSeconds) movedAt = Clock.Time;
            return new Vector2(way.Y, -way.X) * (Clock.Time % (2 * SideSeconds) < SideSeconds ? 1 : -1) + way * 0.2f;
        }

        return way;
    }
}
