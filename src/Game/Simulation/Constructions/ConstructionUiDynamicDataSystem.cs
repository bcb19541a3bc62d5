using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Game;

/// <summary>The sign of this building is open.</summary>
public struct OpenSignMarker;

/// <summary>
/// Whoever stops at a building sees its card at once, from whichever side he came and whomever he holds; of several, that of the nearest. Some steps away he has to stand for a moment, and where the line at the top leads comes first. Whoever holds prey there has to stand for a second, or for some if he has caught him there, and whoever only pauses at his prey sees none but that of his goal.
/// It closes when he has gone some steps, unless they bring him nearer. None opens while he fights a giant, where he has sent it away, or for what has nothing to say, but a finished building tells who stays before it what it is for. A tap on a building always opens it.
/// </summary>
public sealed class ConstructionUiDynamicDataSystem(World world, UiDynamicContext context, QuestGiversModel givers, SubscriptionsModel plans, ConstructionUpgradesNotifierSystem notifiers, GuidanceModel guidance, LocationsModel locations) : TrackedUiDataSystem<ConstructionUiDynamicData>(
    context, world.Filter.With<ConstructionComponent>().With<OpenSignMarker>().Without<ConstructionInactiveMarker>().Build(), static lifetime => new(lifetime))
{
    /// <summary>From its walls. Whoever is as near as the first of them touches it, and if something keeps him off, as the second. Farther away he has to stand for a moment.</summary>
    const float Touch = 3, Beside = 8, Reach = 14;

    /// <summary>What stands behind the creature's head seems so much nearer, as the view looks down at a slant: whoever sees himself right before a building is that far from it.</summary>
    const float BehindHead = 8;

    /// <summary>So much farther away opens where he wants to go.</summary>
    const float OfGoal = 10;

    /// <summary>Whoever has held somebody so short a time ago, and has others near him, looks for the next one. Whoever has sold looks what he can buy.</summary>
    const float SecondsToAim = 3;

    /// <summary>If his goal is another building, he only pauses for so long. Whoever stands there longer wants its card, though his arms catch on.</summary>
    const float SecondsOfPause = 5;

    /// <summary>Whoever stands some steps away for so long wants its card, though his arms catch.</summary>
    const float SecondsToWish = 2.5f;

    /// <summary>Whoever has gone so far has left, and whoever can't come so much nearer to a building or a gate stands right at it.</summary>
    const float SomeSteps = 6;

    /// <summary>Whoever has only paused at a building that isn't his goal, and goes on so far, reads its card no longer.</summary>
    const float AStep = 2.5f;

    /// <summary>Who is faster, in units a second, runs. Who was slower for so many seconds stands: for less he changes keys, or aims.</summary>
    const float RunningSpeed = 15, StopSeconds = 0.15f;

    /// <summary>Whoever stands at a building for so long reads its card. It comes before he asks himself where it is.</summary>
    const float SecondsToRead = 0.2f;

    /// <summary>Whoever has held nobody for so long reads all of a card.</summary>
    const float SecondsToUnfold = 2.5f;

    /// <summary>Whoever goes on catching after he has seen a whole card for so long knows it.</summary>
    const float SecondsToKnow = 6;

    /// <summary>So long after he has held somebody he still hunts, unless he has stood for as long.</summary>
    const float HuntSeconds = 1;

    /// <summary>So long after a giant's last blow, or after he has been let go, the fight is over. Until then nothing is for sale.</summary>
    const float SecondsOfFight = 4;

    /// <summary>So long after a ride nobody is offered the way back: who still taps would be carried there.</summary>
    const float SecondsToLand = 1.5f;

    readonly Filter buildings = world.Filter.With<ConstructionComponent>().With<InLocationZoneMarker>().Without<ConstructionInactiveMarker>().Build();
    readonly Filter gates = world.Filter.With<GateComponent>().With<PlayerNearbyMarker>().Without<OpenedMarker>().Build();
    readonly Filter timedGates = world.Filter.With<GateTimerComponent>().With<PlayerNearbyMarker>().Build();
    readonly Filter boxes = world.Filter.With<UnitComponent>().With<UnitAdBlockedMarker>().With<PlayerNearbyMarker>().Build();
    readonly Filter open = world.Filter.With<OpenSignMarker>().Build();
    readonly Filter blows = world.Filter.With<BlowComponent>().Build();
    readonly Filter roused = world.Filter.With<GiantMarker>().With<UnitInDangerMarker>().Without<UnitIsCatchedMarker>().Without<UnitDeadMarker>().Build();
    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<HeroComponent>().With<PositionComponent>().Build();
    readonly Filter fleeing = world.Filter.With<UnitInDangerMarker>().With<UnitFsmStates.Escaping>().Build();

    /// <summary>Whose card is open, and from where he is some steps away. That moves on with who comes nearer.</summary>
    (Entity Building, Vector3 From) shown;

    /// <summary>The one of which <see cref="IsSmall"/> speaks.</summary>
    Entity sized;

    /// <summary>He has opened it himself, so it stays until he has gone some steps, or closed it, until he has gone one.</summary>
    bool isChosen;

    /// <summary>The whole card stood there for long enough, and he has gone on catching.</summary>
    bool hasRead;

    Vector3 place, lastStop;
    BigDouble load;
    int held;

    /// <summary>So long he has to stand here with full arms. Whoever came with his catch wants the card, and whoever catches here as soon as he stands hunts.</summary>
    float secondsToWish = SecondsToWish;

    float size = 1, stood, sinceCatch = HuntSeconds, sinceHunt = HuntSeconds, sinceHeld = SecondsOfPause, sinceSale = float.PositiveInfinity, sinceFight = SecondsOfFight, sinceLanding = SecondsToLand, sinceWhole;

    /// <summary>He hunts, and hasn't stood still for a second: nobody offers him anything.</summary>
    public bool IsChasing => IsHunting && stood < HuntSeconds;

    /// <summary>He holds somebody or runs after him, or did so just now.</summary>
    public bool IsHunting => sinceHunt < HuntSeconds;

    /// <summary>He fights a giant, or did so just now.</summary>
    public bool IsFightingGiant => sinceFight < SecondsOfFight;

    public bool IsRunning => stood == 0;

    /// <summary>He has tapped the building whose card is open.</summary>
    public bool HasAsked => isChosen && shown.Building.IsAlive;

    /// <summary>He hunts beside the building whose card is open, and hasn't come for it, or has read it: a row is enough.</summary>
    public bool IsSmall { get; private set; }

    /// <summary>He is being hit: the card of a building that isn't his goal would hide that.</summary>
    public bool IsBusy => MayOnlyPause && !world.System<HeroRestSystem>().IsSafe;

    /// <summary>He hunts the animal that the line names, or aims at one that only a quest wants: no card may lie over it, unless he stands right at that building, or has come for its card. One that he only aims at is forgotten when he stays.</summary>
    public Vector3? Hunted => (IsHunting || (stood < SecondsToWish && IsPreyMarked)) && !HasComeForCard && !HasStoppedBeside && Wanted is { IsAlive: true } prey && prey.TryGet<UnitComponent>(out var unit) ? unit.position : null;

    /// <summary>The animal that the line means, if it is near.</summary>
    public Entity Wanted => IsPreyMarked ? world.System<PreyMarkSystem>().Marked : world.System<GuidanceSystem>()?.Prey ?? default;

    bool IsPreyMarked => world.System<PreyMarkSystem>() is { Marked.IsAlive: true };

    bool MayOnlyPause => stood < SecondsToWish && !HasComeForCard;

    bool HasComeForCard => HasAsked || (shown.Building.IsAlive && IsGoal(shown.Building));

    /// <summary>Right at the building whose card is open.</summary>
    bool HasStoppedBeside => stood >= StopSeconds && shown.Building.IsAlive && IsBeside(shown.Building);

    /// <summary>He has run for some steps, and hasn't stopped since: nothing that he passes speaks to him.</summary>
    public bool IsPassing { get; private set; }

    /// <summary>Opens the sign of a building, wherever the player stands.</summary>
    public void Call(Entity building, Vector3 player) => (shown, isChosen) = ((building, player), true);

    /// <summary>He wants to read all of the open card.</summary>
    public void Unfold() => (IsSmall, hasRead, sinceWhole) = (false, false, 0);

    /// <summary>Closes the open sign, until the player has gone a step or taps its building.</summary>
    public void Dismiss() => Call(default, place);

    /// <summary>Closes the open sign until the player stands again.</summary>
    public void RunOn() => (shown.Building, isChosen) = (default, false);

    /// <summary>A door or a boat has brought the player here.</summary>
    public void Land() => (shown, isChosen, sinceLanding) = (default, false, 0);

    public override void Update(float dt)
    {
        if (players.TryFirst(out var player)) Watch(player, dt);
        var gone = Vector3.Distance(place, shown.From) / size;
        var stays = shown.Building.IsAlive && (isChosen || IsGoal(shown.Building)) ? SomeSteps : AStep;
        if (gone > stays && gone < 2 * SomeSteps && HasComeNearer()) shown.From = place;
        else if (gone > stays) (shown.Building, isChosen) = (default, false);
        if (IsFightingGiant) (shown.Building, isChosen) = (default, false);
        var isFought = !world.System<HeroRestSystem>().IsSafe;
        if (isFought && !isChosen) shown.Building = default; // he has to see who strikes
        if (sinceHeld == 0 && stood < secondsToWish && !isChosen && !HasStoppedBeside && !(stood >= StopSeconds && shown.Building.IsAlive && IsGoal(shown.Building))) shown.Building = default; // he reads the price that he has come for
        if (stood >= StopSeconds && !isChosen && !IsFightingGiant && !isFought && (place != shown.From || !shown.Building.IsAlive || !HasToSay(shown.Building)) && FindNearest() is { IsAlive: true } nearest)
            shown = (nearest, place); // it stays while he stands, wherever the line leads next

        if (shown.Building != sized) (sized, IsSmall, hasRead) = (shown.Building, true, false);
        var wantsAll = !sized.IsAlive || isChosen || HasJustSoldAt(sized) || (IsGoal(sized) && notifiers.HasSomethingToDo(sized.Get<ConstructionComponent>().labelModel));
        sinceWhole = IsSmall || wantsAll ? 0 : sinceWhole + dt;
        hasRead = !wantsAll && (hasRead || (sinceWhole > SecondsToKnow && sinceCatch == 0));
        IsSmall = !wantsAll && (hasRead || (IsSmall && sinceHeld < SecondsToUnfold));

        foreach (var entity in open)
            if (entity != shown.Building) entity.Remove<OpenSignMarker>();
        if (shown.Building.IsAlive && !shown.Building.Has<OpenSignMarker>()) shown.Building.Set<OpenSignMarker>();
        base.Update(dt);
    }

    public override void Dispose()
    {
        (shown, isChosen, IsPassing, sinceFight) = (default, false, false, SecondsOfFight);
        base.Dispose();
    }

    protected override void Fill(Entity entity, ConstructionUiDynamicData data)
    {
        var construction = entity.Get<ConstructionComponent>();
        var scale = entity.TryGet<ScaleComponent>(out var own) ? own.scale : 1;
        data.ConstructionKey = construction.model.Key;
        data.WorldPos = construction.position + construction.worldUiOffset * scale;
        data.Scale = scale;
    }

    void Watch(Entity player, float dt)
    {
        var (last, hero) = (place, player.Get<HeroComponent>());
        (place, size) = (player.Get<PositionComponent>().position, MathF.Min(hero.scale, 1));
        stood = Vector3.Distance(place, last) > RunningSpeed * size * dt ? 0 : stood + dt;
        if (stood >= StopSeconds) (lastStop, IsPassing) = (place, false);
        else IsPassing |= Vector3.Distance(place, lastStop) > SomeSteps * size;
        sinceSale = hero.model.CurrentCargo < load ? 0 : sinceSale + dt;
        load = hero.model.CurrentCargo;
        var holds = player.TryGet<HeroIsFishingMarker>(out var arms) ? 1 + arms.activeRods.Count : 0;
        sinceHeld = holds > 0 ? 0 : sinceHeld + dt;
        sinceCatch = holds > held ? 0 : sinceCatch + dt;
        held = holds;
        if (stood == 0) secondsToWish = sinceCatch >= HuntSeconds / 2 ? HuntSeconds : SecondsToWish;
        else if (sinceCatch == 0 && stood < HuntSeconds) secondsToWish = SecondsToWish;
        // Whoever can carry no more only passes them on his way home.
        var isRunningAfter = stood == 0 && hero.model.CurrentCargo < hero.model.CargoSize && UnitInDangerMarker.IsAnyInDangerOf(player, fleeing);
        sinceHunt = isRunningAfter || sinceHeld == 0 || !world.System<HeroRestSystem>().IsSafe ? 0 : sinceHunt + dt;
        sinceLanding += dt;
        sinceFight = blows.IsEmpty && roused.IsEmpty ? sinceFight + dt : 0;
    }

    /// <summary>None: nothing is near, a closed gate is nearer, which has a sign of its own, or he may only pause.</summary>
    Entity FindNearest()
    {
        var (nearest, first, reach) = (default(Entity), (true, 3, true, float.PositiveInfinity), Reach);
        var isPreyAround = world.System<ConstructionUnitSaleSystem>().IsPreyAround;
        var isHunting = sinceHeld < (isPreyAround ? SecondsToAim : HuntSeconds);
        foreach (var gate in gates) reach = MathF.Min(reach, Vector3.Distance(gate.Get<PositionComponent>().position, place) - SomeSteps * size);
        foreach (var gate in timedGates) reach = MathF.Min(reach, Vector3.Distance(gate.Get<PositionComponent>().position, place) - OfGoal * size); // he wants to read its price
        foreach (var box in boxes) reach = MathF.Min(reach, Vector3.Distance(box.Get<UnitComponent>().position, place)); // it speaks to who stands nearer to it
        foreach (var building in buildings)
        {
            var construction = building.Get<ConstructionComponent>();
            if (construction.model is { WorldUIKey: null or "", AdditionalWorldUIKeys.Count: 0 }) continue; // no card
            if (sinceLanding < SecondsToLand && construction.model.WorldUIKey?.StartsWith(CoreConstants.WorldUIKeys.TELEPORT, StringComparison.Ordinal) == true) continue;
            var (wall, room, hasSold) = (NearestWall(building, place), GroundBeside.RoomAround(building), HasJustSoldAt(building));
            var isGoal = hasSold || IsGoal(building);
            var isFinished = !(isGoal && sinceSale >= SecondsToAim) && !HasToSay(building); // a home still buys
            var way = Vector3.Distance(wall, place) / room;
            if (isFinished && (stood < SecondsToWish || construction.model.WorldUIKey != CoreConstants.WorldUIKeys.AMPLIFIER)) continue; // who stays there asks himself what it is for
            var seen = SeenWay(wall - place) / room;
            var steps = isGoal ? MathF.Min(seen, way - OfGoal) : seen;
            if (steps >= reach && !hasSold) continue;
            var touches = Touches(wall, way);
            if (stood < (isHunting && !IsBeside(building) ? secondsToWish : SecondsToRead)) continue;
            var isPausing = stood < SecondsOfPause && (isHunting || (isPreyAround && !isGoal && sinceHeld < SecondsOfPause)) && way > Beside && Vector3.Distance(construction.position, place) > GroundBeside.ReachOf(building);
            if (!touches && !hasSold && (isPausing || !IsBought(building))) continue;
            var rank = (isFinished, way <= Touch ? 0 : touches ? 1 : seen <= Touch ? 2 : 3, !isGoal, touches ? way : seen); // of two that he touches the one that he was sent to
            if (rank.CompareTo(first) < 0) (nearest, first) = (building, rank);
        }

        return nearest;
    }

    /// <summary>Whoever stops there wants to read it, though his arms catch.</summary>
    bool IsBeside(Entity building) => Vector3.Distance(NearestWall(building, place), place) <= Beside * GroundBeside.RoomAround(building);

    /// <summary>As far as a doorstep, a fence or water lets him.</summary>
    bool Touches(Vector3 wall, float way) => way <= Touch || (way <= Beside && world.Ground.Blocked(place, Vector3.Lerp(place, wall, Touch / way)));

    float SeenWay(Vector3 way) => way.Z > 0 && MathF.Abs(way.X) < Touch * size ? MathF.Max(way.Length() - BehindHead * size, 0) : way.Length();

    /// <summary>What he brings. Beside prey a home takes it only within its ring, and nobody reads a price there before.</summary>
    bool IsBought(Entity building) => load == BigDouble.Zero || !building.Get<ConstructionComponent>().model.IsHomeBuilding
        || ConstructionUnitSaleSystem.IsWithinReach(building, place) || !world.System<ConstructionUnitSaleSystem>().IsPlayerAmongPrey;

    /// <summary>To the building whose card is open.</summary>
    bool HasComeNearer() => shown.Building.IsAlive && Vector3.Distance(NearestWall(shown.Building, place), place) < Vector3.Distance(NearestWall(shown.Building, shown.From), shown.From);

    /// <summary>A boat floats beside its landing, where its sign stands, and has a shore on both sides.</summary>
    static Vector3 NearestWall(Entity building, Vector3 place)
    {
        var (middle, walls, afloat) = (building.Get<ConstructionComponent>().position, ConstructionLevelVisualSystem.WallsOf(building), building.Get<ConstructionComponent>().worldUiOffset with { Y = 0 });
        if (afloat != default) walls = walls.With(new Bounds(walls.Min + afloat, walls.Max + afloat));
        return middle + Vector3.Clamp(place - middle, walls.Min, walls.Max) with { Y = place.Y - middle.Y };
    }

    /// <summary>At his home, before he stopped where it buys.</summary>
    bool HasJustSoldAt(Entity building) => sinceSale < stood + SecondsToAim && building.Get<ConstructionComponent>().model is var model
        && (model.IsHomeBuilding || model.Key == locations.Current.HomeConstruction) && ConstructionUnitSaleSystem.IsWithinArms(building, place);

    /// <summary>The line at the top leads there.</summary>
    bool IsGoal(Entity building) => building.Has<QuestPointerTargetMarker>() || guidance.Call != HomeCall.None && guidance.Target?.Building == building.Get<ConstructionComponent>().model.Key;

    /// <summary>At its top level a building has nothing more to say, nor has the cocoon of who is fully grown, nor the snail without a wish, unless somebody there has a task, a reward or an offer.</summary>
    public bool HasToSay(Entity building)
    {
        var (model, label) = (building.Get<ConstructionComponent>().model, building.Get<ConstructionComponent>().labelModel);
        return model.Lvl < model.MaxLvl || model.Biom is null && model.WorldUIKey is not (CoreConstants.WorldUIKeys.AMPLIFIER or CoreConstants.WorldUIKeys.WINTER_BASE or CoreConstants.WorldUIKeys.QUESTER)
            || givers.Get(model.Key).Notice > QuestNotice.CanNotStart || (plans.HasSign && model.AdditionalWorldUIKeys.Contains(CoreConstants.WorldUIKeys.BASE)) || notifiers.HasSomethingToDo(label);
    }
}
