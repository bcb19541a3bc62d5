using System.Numerics;

namespace Grellix.Game;

/// <summary>What flows of quests have in common: finding a target and showing it. What can't be found is logged once.</summary>
public abstract class QuestFocusRunner
{
    /// <summary>A building's own middle is closed.</summary>
    protected const float FarthestGround = 20;

    const float ZoneScale = 0.8f;

    /// <summary>From the middle of their ring.</summary>
    const float FarthestPrey = 30;

    /// <summary>So near the player sees them himself.</summary>
    const float InSight = 40;

    /// <summary>So long a ring that is far away may need to wake.</summary>
    const float SecondsToWake = 2;

    [Inject] protected readonly GateSystem gates = null!;
    [Inject] protected readonly HeroesModel heroes = null!;

    /// <summary>After each flight the others wait for the next one.</summary>
    [Inject] protected readonly RightMomentSystem moment = null!;

    [Inject] readonly ArtefactsModel charms = null!;
    [Inject] readonly World world = null!;
    [Inject] readonly UnitsModel kinds = null!;
    [Inject] readonly ConstructionsModel buildings = null!;
    [Inject] readonly UnitFocusSystem units = null!;
    [Inject] readonly UnitZoneFocusSystem rings = null!;
    [Inject] readonly UnitZonesModel zones = null!;
    [Inject] readonly ConstructionFocusSystem constructions = null!;
    [Inject] readonly PlayerNavAidSystem arrows = null!;
    [Inject] protected readonly IWays ways = null!;
    [Inject] protected readonly GuidanceModel guidance = null!;
    [Inject] protected readonly FollowedQuest followed = null!;

    readonly HashSet<string> missing = [];
    readonly Dictionary<string, double> firstSought = [];

    protected Entity FindConstruction(string? key)
    {
        if (string.IsNullOrEmpty(key)) return default;
        var found = constructions.GetFocusConstruction(new FocusConstruction(key, ConstructionFocusType.Construction, InLocation: false));
        if (!found.IsAlive && !(buildings.TryGet(key, out var building) && (!building.IsActive || building.Location != heroes.LocationPlayer.Def.location))) Miss($"Failed to focus on construction {key} - no active construction found!");
        return found;
    }

    /// <summary>Flies there, says it, and comes back with the tap. A door that leads there or a gate that is closed on the way is shown, too. Arrows show how far one can go.</summary>
    protected async Task Show(FlowContext context, Entity target, string? message = null, string nearMessage = UiConstants.FocusMessages.QuestTarget, bool leads = true)
    {
        var (isOpen, next, nextMessage, way) = (true, default(Entity), "", "");
        if (target.TryGet<PositionComponent>(out var place))
        {
            if (leads) LeadTo(place.position);
            if (!arrows.CanWalkTo(place.position, FarthestGround))
            {
                var road = ways.To(place.position, FarthestGround, heroes.LocationPlayer.Def.location); // the same that the arrows take: of several doors the nearest
                isOpen = road is { IsOpen: true, Door: not null };
                (next, nextMessage, way) = isOpen ? (FindConstruction(road.Door), UiConstants.FocusMessages.QuestDoor, $"TELEPORT_TO_{road.Teleport}")
                    : (gates.FindBefore(place.position, heroes.LocationPlayer.Position), UiConstants.FocusMessages.QuestGate, "");
            }
        }

        await using var view = new Showing(context);
        await view.FlyTo(target);
        if (!isOpen && gates.IsAnyOpening) (isOpen, next) = (true, default);
        await view.Say(message ?? (isOpen ? nearMessage : UiConstants.FocusMessages.QuestBehindGate));
        if (!next.IsAlive) return;
        if (leads) LeadTo(next.Get<PositionComponent>().position);
        await view.FlyTo(next);
        await view.Say(nextMessage, way);
    }

    /// <summary>What a quest has opened in another land waits until he comes there. Home and the Steps are one.</summary>
    protected bool IsInHisLand(string? key) => buildings.TryGet(key ?? "", out var building)
        && Lands.OfGoal(Lands.Of(building)) == Lands.OfGoal(Lands.At(heroes.LocationPlayer.Position, heroes.LocationPlayer.Def.location));

    /// <summary>Charms are something of a new kind. Whoever has brewed one needs no word about the kettle.</summary>
    protected bool MayTeach(FlowContext context, QuestModel quest)
    {
        if (quest.FocusConstructionOnFinish is not CoreConstants.Artefacts.KETTLE) return true;
        if (charms.Values.Count > 0) context.Execute(new FinishQuestFocusCommand(quest.QuestKey, Unit: false, Start: false));
        else if (moment.MayTeach(CoreConstants.Artefacts.KETTLE, isSoon: true))
        {
            moment.Taught(CoreConstants.Artefacts.KETTLE);
            return true;
        }

        return false;
    }

    /// <summary>Nobody has asked for it, so arrows come only if the line at the top leads there, too, and take the place of none that he has asked for. Its price may be missing.</summary>
    void LeadTo(Vector3 place)
    {
        if (!arrows.HasOwnWay && guidance.Target is { } target && Vector3.Distance(target.Position, place) < FarthestPrey) arrows.LeadTo(place, prey: target.Unit);
    }

    /// <summary>Whom the player has met needs no flight: line, pin and arrows lead there.</summary>
    protected bool IsKnown(string unitKey) => kinds.TryGet(unitKey, out var kind) && kind.WasCaught
        || units.GetClosestFocusUnit(unitKey, heroes.LocationPlayer.Position) is { IsAlive: true } unit && Vector3.Distance(unit.Get<UnitComponent>().position, heroes.LocationPlayer.Position) < InSight;

    /// <summary>Shows a unit of this kind, or the building of that name.</summary>
    /// <returns>Whether there was one.</returns>
    protected async Task<bool> TryShowUnit(FlowContext context, string unitKey, bool leads = true)
    {
        var target = units.GetClosestFocusUnit(unitKey, heroes.LocationPlayer.Position);
        var isPrey = target.IsAlive;
        if (!isPrey) target = units.GetFocusConstruction(unitKey);
        if (!target.IsAlive) return false;
        await Show(context, target, nearMessage: isPrey ? UiConstants.FocusMessages.QuestPrey : UiConstants.FocusMessages.QuestTarget, leads: leads);
        return true;
    }

    /// <summary>Shows where the ring of such units will be, if the player has yet to open it.</summary>
    protected async Task<bool> TryShowLockedRing(FlowContext context, string unitKey)
    {
        var ring = zones.AllValues.FirstOrDefault(zone => zone.UnitKey == unitKey);
        firstSought.TryAdd(unitKey, Clock.Time);
        if (ring is not { IsUnlocked: true } || Clock.Time > firstSought[unitKey] + SecondsToWake) Miss($"Failed to focus on unit {unitKey} - no active unit found!");
        if (ring is not { IsUnlocked: false }) return false;

        var place = world.CreateEntity();
        place.Set(new PositionComponent { position = ring.Pos });
        place.Set(new ScaleComponent { scale = ZoneScale });
        try
        {
            await Show(context, place, UiConstants.FocusMessages.LockedRing);
        }
        finally
        {
            if (place.IsAlive) place.Destroy();
        }

        return true;
    }

    /// <summary>The line at the top is about it. Only then arrows lead there, or the view flies there by itself.</summary>
    protected bool Leads(QuestModel? quest) => quest is not null && quest == followed.Quest;

    /// <summary>Brings the units of far rings into the world, until they are no longer needed.</summary>
    protected void Wake(string unitKey) => rings.FocusUnitZones(unitKey);

    protected void LetSleep(string unitKey) => rings.UnfocusUnitZones(unitKey);

    void Miss(string text)
    {
        if (missing.Add(text)) Log.Warning(text);
    }
}
