/*
 * Looks after bots that have no work. The first system lets bots in WaitHunt ask for prey by
 * event, about once a second, and starts the hunt when an answer arrives. The second walks bots in
 * ReturnHome to their building, tries again when a way ends elsewhere, and moves those that stand
 * too close to another or in the door. WaitHunt is a sub-state of ReturnHome, so both handle a
 * waiting catcher at once, and it can be given prey while still walking home.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Lets catchers at home, and on their way there, ask for prey.</summary>
public sealed class BotReturnHomeWaitingForTargetStateSystem(World world) : GameSystem
{
    const float TARGET_CHECK_DELAY = 1;

    readonly Filter waiting = world.Filter.With<BotComponent>().With<BotFsmStates.ReturnHome.WaitHunt>().Build();
    readonly EventStream<BotTargetFoundEventData> found = world.Events<BotTargetFoundEventData>();
    EntityStates<Entity>? waits;

    public override void Wake() => waits = EntityStates(waiting, static bot => { bot.Get<BotFsmStates.ReturnHome.WaitHunt>().waitStartTime = (float)Clock.Time; });

    public override void Update(float dt)
    {
        waits!.Process();
        foreach (var (bot, target) in found)
        {
            // The answer comes at least a frame after the request, so the bot may have died or
            // left the wait in the meantime.
            if (!bot.IsAlive || !bot.Has<BotFsmStates.ReturnHome.WaitHunt>())
            {
                // BotTargetingSystem has already marked the unit for this bot; unless the mark is
                // taken off, no other catcher would be given it. The bot must be alive because its
                // guid is read from its HeroComponent.
                if (bot.IsAlive) BotHuntStateSystem.Release(target, bot.Get<HeroComponent>().model.Guid);
                continue;
            }

            // The bot may still be on its way home, so that navigation is reset before the hunt
            // sets a goal of its own.
            bot.Set<ResetNavigationRequestComponent>();
            BotFsm.StartHunt(ref bot.Get<BotComponent>().stateMachine, target);
        }

        foreach (var bot in waiting)
        {
            // A hunt started in the loop above ends WaitHunt within this same update, and such a
            // bot must not ask again.
            if (!bot.Has<BotFsmStates.ReturnHome.WaitHunt>()) continue;
            ref var wait = ref bot.Get<BotFsmStates.ReturnHome.WaitHunt>();
            // A request at 12.0 seconds allows the next one from 13.0 on.
            if (Clock.Time < wait.lastTargetCheckTime + TARGET_CHECK_DELAY) continue;
            wait.lastTargetCheckTime = (float)Clock.Time;
            world.PublishNextFrame(new BotTargetRequestedEventData(bot));
        }
    }
}

/// <summary>Sends bots without work home.</summary>
public sealed class BotReturnHomeStateSystem(World world, ConstructionsModel constructions) : GameSystem
{
    const float HomeShare = 0.85f, PauseBeforeNextTry = 1, SecondsToBeSeen = 1.2f;

    /// <summary>So far apart they stand at home, and so far along its wall one looks for a free place.</summary>
    const float OwnRoom = 10, MostSteps = 6;

    readonly Filter returning = world.Filter.With<BotComponent>().With<BotFsmStates.ReturnHome>().Build();
    readonly Filter homes = world.Filter.With<ConstructionComponent>().With<UpgradesConstructionComponent>().Build();
    readonly Filter cameras = world.Filter.With<MainCameraComponent>().Build();
    readonly Dictionary<ConstructionModel, (Vector3 Place, int Builds)> places = [];
    EntityStates<Return>? returns;

    struct Return
    {
        /// <summary>The last way led somewhere else.</summary>
        public bool isLost;
        /// <summary>
        /// Seconds until TryAgain may act. It runs down only while the bot stands still away from
        /// home; a start of 0 lets the first try happen at once.
        /// </summary>
        public float pause;
    }

    public override void Wake() => returns = EntityStates(returning, bot =>
    {
        var home = GetHome(bot);
        // No walk is started here, so a freshly loaded carrier stands until TryAgain sends it off.
        // The marker's time counts upwards, so a negative start lengthens the pause: -0.5 gives
        // 1.7 seconds, while 0 or more gives 1.2.
        if (HasJustLoaded(bot)) return new Return { pause = SecondsToBeSeen - MathF.Min(bot.Get<UpdateBotUiMarker>().time, 0) };
        if (!AtHome(bot, home)) Walk(bot, FindPlaceAt(home));
        return new Return();
    });

    public override void Update(float dt)
    {
        returns!.Process();
        foreach (var entry in returns)
        {
            if (BotHunts.IsWalking(entry.Entity)) continue;
            var home = GetHome(entry.Entity);
            // A bot at home moves only if another is within 6 of it or it stands at the door, and
            // stays if no free place is found. The new place needs 7.5 of room, more than the 6
            // that triggers a move, so bots don't keep shifting each other about.
            if (!AtHome(entry.Entity, home)) TryAgain(entry.Entity, home, ref entry.Record, dt);
            else if (entry.Entity.Get<PositionComponent>().position is var place && (IsTaken(entry.Entity, place, OwnRoom * 0.6f) || IsAtDoor(place, home)) && FindFreePlace(entry.Entity, home) is { } free) Walk(entry.Entity, free);
        }
    }

    public override void Dispose() => places.Clear();

    /// <summary>The one that its kind has; else the nearest one of its part of the world that is fully built, or the nest.</summary>
    public ConstructionModel GetHome(Entity bot)
    {
        var hero = bot.Get<HeroComponent>();
        if (!string.IsNullOrEmpty(hero.model.HomeConstruction)) return constructions.Get(hero.model.HomeConstruction);
        // The fallback, taken whatever its zone or level. A fully built home in the bot's zone
        // replaces it only when strictly nearer to the bot.
        var best = constructions.Get(ConstructionModel.HomeKey);
        foreach (var entity in homes)
        {
            var home = entity.Get<ConstructionComponent>().model;
            if (home.Biom == hero.model.BotZone && home.AtMaxLvl && Vector3.DistanceSquared(home.Pos, hero.position) < Vector3.DistanceSquared(best.Pos, hero.position)) best = home;
        }

        return best;
    }

    /// <summary>Where ways to a building end.</summary>
    public Vector3 FindBeside(ConstructionModel home)
    {
        // A cached place holds only while the ground's Builds is the same as when it was found;
        // after that it is searched anew.
        if (places.TryGetValue(home, out var known) && known.Builds == world.Ground.Builds) return known.Place;
        var place = world.FindBeside(home);
        places[home] = (place, world.Ground.Builds);
        return place;
    }

    bool AtHome(Entity bot, ConstructionModel home) => IsAt(bot.Get<PositionComponent>().position, home);

    bool IsAt(Vector3 point, ConstructionModel home) => Vector3.Distance(point with { Y = 0 }, home.Pos) < world.ReachOf(home);

    /// <summary>It shows the player what it takes, and then runs.</summary>
    static bool HasJustLoaded(Entity bot) =>
        bot.Has<UpdateBotUiMarker>() && bot.Get<HeroComponent>().model is { BotBehaviour: BotBehaviour.Deliver } carrier && carrier.CurrentCargo > BigDouble.Zero;

    static void Walk(Entity bot, Vector3 place) => bot.Set(new StartNavigationRequestComponent { targetPoint = place });

    /// <summary>Each bot has a place of its own around its home.</summary>
    Vector3 FindPlaceAt(ConstructionModel home)
    {
        var reach = world.ReachOf(home) * HomeShare;
        var place = home.Pos + Maths.Direction(Chance.OnSphere() with { Y = 0 }) * reach;
        // Nearest may shift the point, so the result is checked against the reach again; without a
        // fitting one the bot goes to the common place beside the building.
        return world.Ground.Nearest(place, reach, out var open) && IsAt(open, home) ? open : FindBeside(home);
    }

    /// <summary>All of them bring their load to the same door.</summary>
    Vector3? FindFreePlace(Entity bot, ConstructionModel home)
    {
        var way = (bot.Get<PositionComponent>().position - home.Pos) with { Y = 0 };
        for (var step = 1; step <= MostSteps; step++)
            foreach (var side in (ReadOnlySpan<int>)[1, -1])
            {
                // Turns the bot's offset from the centre so that each step is about 10 along the
                // circle, trying both sides before going further. At a distance of 20 the angles
                // are 0.5, -0.5, 1, -1 and so on up to 3 radians. The lower bound of 10 avoids
                // division by zero and limits a step to one radian.
                var (sin, cos) = MathF.SinCos(side * step * OwnRoom / MathF.Max(way.Length(), OwnRoom));
                var place = home.Pos + new Vector3(way.X * cos - way.Z * sin, 0, way.X * sin + way.Z * cos);
                // The tests use the open point and not the computed one, as the two can lie up to
                // 5 apart.
                if (world.Ground.Nearest(place, OwnRoom / 2, out var open) && IsAt(open, home) && !IsTaken(bot, open, OwnRoom * 0.75f) && !IsAtDoor(open, home)) return open;
            }

        return null;
    }

    /// <summary>There the player and all who carry something come and go.</summary>
    bool IsAtDoor(Vector3 place, ConstructionModel home) => Vector3.Distance(place with { Y = 0 }, FindBeside(home) with { Y = 0 }) < MathF.Min(OwnRoom, world.ReachOf(home) / 2);

    /// <summary>Somebody else rests there, or is on his way to it.</summary>
    bool IsTaken(Entity bot, Vector3 place, float room)
    {
        // Only bots in ReturnHome count; one that is hunting or delivering blocks no place.
        foreach (var other in returning)
            if (other != bot && Vector3.Distance(GoalOf(other) with { Y = 0 }, place with { Y = 0 }) < room) return true;
        return false;
    }

    /// <summary>
    /// A requested goal counts before the walk begins, so bots choosing one after another don't
    /// pick the same place.
    /// </summary>
    static Vector3 GoalOf(Entity bot) => bot.TryGet<StartNavigationRequestComponent>(out var way) ? way.targetPoint : bot.Get<PositionComponent>().position;

    void TryAgain(Entity bot, ConstructionModel home, ref Return way, float dt)
    {
        if ((way.pause -= dt) > 0) return;
        var place = FindBeside(home);
        // The first try always walks. Later ones teleport, but only if neither the bot's position
        // nor the goal is in view, so that the player doesn't see the jump.
        if (way.isLost && !IsInView(bot.Get<PositionComponent>().position) && !IsInView(place)) bot.Set(new TeleportRequestComponent { targetPoint = place });
        else Walk(bot, place);
        // Set before the outcome is known; a bot that arrives is at home and doesn't come here
        // again.
        way.isLost = true;
        way.pause = PauseBeforeNextTry;
    }

    /// <summary>
    /// Without a main camera nothing is in view, so a lost bot may teleport.
    /// </summary>
    bool IsInView(Vector3 point) => cameras.TryFirst(out var camera) && GroundBox.SeenBy(camera.Get<MainCameraComponent>()).Contains(point);
}
