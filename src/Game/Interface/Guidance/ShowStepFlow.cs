/*
 * Turns a next step into guidance: Execute deals at once with resting, unloading, growing and
 * buying without a place, and hands other steps that have a place to Show. Show settles where to
 * aim (a door on the way, prey already tracked, a herd's ring or the place itself), then sets the
 * arrows, flies the view there and says a message. For the flight it may widen a cloud's
 * activation distance, wake units or create a spot entity, and its finally block undoes this even
 * when the flight is cut off.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Shows where something can be done, says what, and draws arrows there.</summary>
/// <param name="Step">What can be done.</param>
/// <param name="Goal">The building that it is for. Who doesn't see it is shown it first.</param>
public readonly record struct ShowStepFlow(NextStep Step, ConstructionModel? Goal = null) : IFlow;

public sealed class ShowStepFlowRunner(World world, ConstructionsModel constructions, UnitFocusSystem units, PlayerNavAidSystem arrows, MultiprogressHomecomingSystem homecoming, UnitZonesModel rings, QuestGoalsModel quests, CurrenciesModel currencies, GuidanceSystem hunt, PreyMarkSystem mark, UpgradesModel upgrades)
    : QuestFocusRunner, IFlowRunner<ShowStepFlow>
{
    /// <summary>A ring that is far away may need so long to wake.</summary>
    const float SecondsToWake = 1;

    const float SecondsToRead = 2;

    /// <summary>What is so near needs no flight.</summary>
    const float InSight = 20;

    /// <summary>A whole cloud is seen with what stands around it.</summary>
    const float SpotScale = 0.8f, CloudScale = 1.1f;

    /// <summary>
    /// Both components are required, so Show may read the tracker of a cloud found here without
    /// asking whether it has one.
    /// </summary>
    readonly Filter clouds = world.Filter.With<FogAreaCellComponent>().With<PlayerNearbyTrackerComponent>().Build();

    /// <summary>
    /// The first match wins, so resting, unloading and growing ignore any place the step has.
    /// Buying opens the upgrades only without a place; with one it goes to Show. A step of another
    /// kind without a place does nothing more.
    /// </summary>
    public async Task Execute(FlowContext context, ShowStepFlow flow)
    {
        var step = flow.Step;
        if (step is { IsFirst: true, Quest.Length: > 0 }) world.Execute(new RememberStepsCommand(step.Quest)); // he reads which one it is
        if (step.Kind == StepKind.Rest) world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.HEALTH_LOW));
        else if (step.Kind == StepKind.Unload) arrows.LeadHome();
        else if (step.Kind == StepKind.Grow) await context.InitiateFlow(new LevelUpFlow());
        else if (step is { Kind: StepKind.Buy, Place: null }) world.OpenUpgrades(upgrades.TryGet(step.About, out var row) ? row.UpgradeDisplayKey : null);
        else if (step.Place is { } place) await Show(context, step, place, flow.Goal);
    }

    async Task Show(FlowContext context, NextStep step, StepPlace place, ConstructionModel? goal)
    {
        var way = ways.To(place.Position, place.Radius, place.Location);
        var (door, gate) = (way.Door, way.Gate);
        // Prey of the wanted unit that is already tracked replaces the place and drops door and
        // gate, so that the arrows and the view agree on one target.
        if (ways.Prey is { } prey && prey.Unit == place.Unit) (door, gate, place) = (null, null, prey);
        // A ring at least half full wins over emptier ones, the nearest first: 5 of 10 qualifies,
        // 4 of 10 doesn't. If none qualifies, the one with the fewest seconds to spawn is taken,
        // and distance breaks ties.
        var herd = door is null && gate is null ? FindHerd(place) : null;
        if (herd is not null) place = StepFinder.PlaceOf(herd);
        // Keeps the real destination before a door takes its place; the arrows and the door's
        // message still need it.
        var end = place;
        if (door is not null) place = StepFinder.PlaceOf(constructions.Get(door));
        if (step.Quest.Length == 0) homecoming.Seek(step.Currency); // no quest wants it
        // Only a step without a quest, whose mission isn't the one guidance already has, counts as
        // the player's own wish. Otherwise this is an empty place, and Lead then passes no price.
        var wanted = step is { Quest.Length: 0, Place: { } named } && (step.Mission is null || step.Mission != guidance.Own?.Mission) ? named : new(default, 0);
        // During a hunt only the arrow and the mark are set, with no flight and no menus closed.
        // This must come before the Showing is created.
        if (world.System<ConstructionUiDynamicDataSystem>() is { IsHunting: true } && context.RootNavigator.Count < 2)
        {
            Lead(gate ?? place.Position);
            if (hunt.Prey is { IsAlive: true } next && ways.Prey?.Unit == place.Unit) mark.Mark(next);
            return; // whoever looks elsewhere loses what his arms hold
        }

        // Stays default, and so not alive, unless nothing bars the way, both ways and guidance aim
        // at this unit, and the tracked animal is in sight.
        var seenPrey = door is null && gate is null && ways.Prey?.Unit == place.Unit && guidance.Next?.Place?.Unit == place.Unit && hunt.Prey is { IsAlive: true } beside && IsInSight(beside) ? beside : default;
        await using var view = new Showing(context);
        await view.CloseMenus();
        // The goal, or the door that leads to it, is shown first only if it can be reached, isn't
        // the place itself, lies on the same land and is more than InSight away: at 15 it is
        // skipped, at 25 it is flown to.
        if (goal is { IsActive: true } && ways.To(goal.Pos, goal.Radius, goal.Location) is { IsOpen: true } toGoal && (toGoal.Door ?? goal.Key) is var seen && seen != place.Building // in its room there is nothing yet to be seen of it
            && Vector3.Distance(goal.Pos, ways.Here) > InSight && Lands.Of(goal) == Lands.At(ways.Here, goal.Location) && await view.FlyTo(FindConstruction(seen)))
        {
            view.SayMeanwhile(UiConstants.FocusMessages.QuestGoal).Forget(); // it goes on to what comes first by itself
            await Showing.Rest(SecondsToRead);
        }

        Lead(gate ?? place.Position);
        if (seenPrey.IsAlive)
        {
            mark.Mark(seenPrey);
            return; // he stands beside them
        }

        var (spot, cloud) = (default(Entity), step.Task.Key == StepTexts.FOG && step.Kind == StepKind.Pay ? FindCloud(step.About) : default);
        // Must be read before the next line overwrites it, as the finally block restores this
        // value.
        var near = cloud.IsAlive ? cloud.Get<PlayerNearbyTrackerComponent>().activationDistance : 0;
        if (cloud.IsAlive) cloud.Get<PlayerNearbyTrackerComponent>().activationDistance = float.PositiveInfinity; // its price is seen from afar
        var isEmpty = herd is { ActiveUnitCount: 0 };
        var target = isEmpty ? default : place.Unit.Length > 0 ? await FindUnit(place) : FindConstruction(place.Building);
        // With an empty herd, a cloud or nothing found, a temporary entity gives the flight
        // something to aim at.
        if (!target.IsAlive)
        {
            target = spot = world.CreateEntity();
            spot.Set(new PositionComponent { position = cloud.IsAlive ? cloud.Get<FogAreaCellComponent>().position : place.Position });
            spot.Set(new ScaleComponent { scale = cloud.IsAlive ? CloudScale : SpotScale });
        }

        try
        {
            // A door comes before all else, then an empty herd. In MessageOf the order of the arms
            // counts: waiting at the step's end gives Waits before the building arm could give
            // Collect.
            var message = door is not null ? UiConstants.FocusMessages.QuestDoor : isEmpty ? UiConstants.FocusMessages.Clock : MessageOf(step, place);
            // The "or" belongs to the pattern, so the rest of the test holds for both messages.
            // They become Back when no unit was found and no ring here has active ones.
            if (message is UiConstants.FocusMessages.Brings or UiConstants.FocusMessages.Teacher && !target.Has<UnitComponent>() && !rings.LocationValues.Any(ring => ring.UnitKey == place.Unit && ring.HasActiveUnits)) message = UiConstants.FocusMessages.Back;
            var isHerd = message is UiConstants.FocusMessages.Brings or UiConstants.FocusMessages.Teacher or UiConstants.FocusMessages.Back;
            // Moves the arrow from the place to the animal itself, unless a gate must be passed
            // first.
            if (message == UiConstants.FocusMessages.QuestPrey && gate is null && target.TryGet<PositionComponent>(out var animal)) Lead(animal.position);
            if (!await view.FlyTo(target, follows: !isHerd)) return;
            if (isHerd || message == UiConstants.FocusMessages.QuestPrey) await view.SayForAWhile(message, step.Currency, isHerd ? new StepWording(quests, currencies).ReasonFor(step) : "");
            else await view.Say(message, cloud.IsAlive ? step.Task.About : door is not null ? $"TELEPORT_TO_{way.Teleport ?? end.Location}" : step.Currency, reason: door is not null ? StepWording.BehindDoor(end, way.Teleport) : message == UiConstants.FocusMessages.QuestTarget ? new StepWording(quests, currencies).ReasonFor(step) : "");
            if (place.Unit.Length > 0 && !view.IsCutShort && Vector3.Distance(place.Position, ways.Here) < InSight) world.System<ConstructionUiDynamicDataSystem>().Dismiss(); // back at the player, a card would lie over the animal
        }
        finally
        {
            // Runs after the early return above, too. Without it the units would stay woken, the
            // cloud's price would show from anywhere and the spot would remain in the world.
            if (place.Unit.Length > 0) LetSleep(place.Unit);
            if (cloud.IsAlive) cloud.Get<PlayerNearbyTrackerComponent>().activationDistance = near;
            if (spot.IsAlive) spot.Destroy();
        }

        // The price is a total, not the rest: with 30 owned, 20 carried home and 50 missing it is
        // 100. If nothing is missing, a sale with a target above 0 gives that target, and other
        // steps give none.
        void Lead(Vector3 to) => arrows.LeadTo(to, wanted.Building, isOwnWish: wanted.Key.Length > 0, behindDoor: door is null ? null : end, prey: end.Unit,
            price: wanted.Key.Length == 0 || step.Currency.Length == 0 ? null : step.Missing > 0 ? (step.Currency, currencies.Get(step.Currency).Amount + heroes.CarriedHome(step.Currency) + step.Missing)
                : step is { Kind: StepKind.Sell, Target: > 0 } ? (step.Currency, step.Target) : null); // a crab may sell it before he is there
    }

    /// <summary>Of those who come back all at once: the nearest ring that is worth a dash, or else the one that fills next.</summary>
    UnitZoneModel? FindHerd(StepPlace place) => place.Unit.Length == 0 ? null : rings.LocationValues
        .Where(ring => ring.Def.spawnTogether && ring.UnitKey == place.Unit && ring.IsActive && ways.To(ring.Pos, place.Radius, ring.Def.location) is { IsOpen: true, Door: null, Gate: null })
        .MinBy(ring => (ring.ActiveUnitCount * 2 < ring.MaxUnitCount, ring.ActiveUnitCount * 2 < ring.MaxUnitCount ? ring.SecondsToSpawn : 0, Vector3.Distance(ring.Pos, ways.Here)));

    /// <summary>
    /// Near isn't enough, the camera must show it as well; without a main camera the answer is no.
    /// </summary>
    bool IsInSight(Entity animal) => animal.Get<UnitComponent>().position is var place && Vector3.Distance(place, ways.Here) < InSight && Camera.Main?.Shows(place) == true;

    Entity FindCloud(string name)
    {
        foreach (var cloud in clouds)
            if (cloud.Get<FogAreaCellComponent>() is var cell && cell.model.NameOfCell(cell.fogAreaCellIdx) == name) return cloud;
        // Not alive, so Show falls back to the step's own place and the smaller scale.
        return default;
    }

    async Task<Entity> FindUnit(StepPlace place)
    {
        if (hunt.Prey is { IsAlive: true } near && ways.Prey?.Unit == place.Unit) return near; // it has the arrow already
        Wake(place.Unit);
        // The deadline keeps the wait from hanging when no unit wakes: after SecondsToWake the
        // last result is returned, alive or not, and Show then aims at a spot.
        var (found, end) = (default(Entity), Clock.Time + SecondsToWake);
        await Wait.Until(() => (found = units.GetClosestFocusUnit(place.Unit, place.Position)).IsAlive || Clock.Time > end);
        return found;
    }

    /// <summary>"Go here next!" is said only where something can be paid or handed in.</summary>
    static string MessageOf(NextStep step, StepPlace place) => step switch
    {
        { Kind: StepKind.Wait } when place == step.End => UiConstants.FocusMessages.Waits,
        { Kind: StepKind.Collect or StepKind.Wait } when place.Building.Length > 0 => UiConstants.FocusMessages.Collect,
        { Kind: StepKind.Sell or StepKind.Deliver } => UiConstants.FocusMessages.Sell,
        { Hint.Key: StepTexts.SIZE } => UiConstants.FocusMessages.QuestGrowth,
        { Hint.Key: StepTexts.CALL } => UiConstants.FocusMessages.Call,
        { Hint.Key: StepTexts.SWAP } => UiConstants.FocusMessages.Swap,
        { Task.Key: StepTexts.FOG, Kind: StepKind.Pay } => UiConstants.FocusMessages.Fog,
        { Kind: StepKind.Hunt } or { Kind: StepKind.Sky, Place.Unit.Length: > 0 } => UiConstants.FocusMessages.QuestPrey,
        _ when place.Unit.Length > 0 && step.Currency.Length == 0 => UiConstants.FocusMessages.Teacher,
        _ when place.Unit.Length > 0 && World.Default.Get<Sources>().IsCrop(place.Unit) => UiConstants.FocusMessages.Grows,
        _ when place.Unit.Length > 0 => UiConstants.FocusMessages.Brings,
        _ => UiConstants.FocusMessages.QuestTarget,
    };
}
