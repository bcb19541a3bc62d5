using System.Numerics;

namespace Grellix.Game;

/// <summary>Knows which gates may open. Those that were open stand open when the place is entered.</summary>
public sealed class GateSystem(World world, TemplateCache templates, ZoneLevelsModel zoneLevels, ISoundEffectService sounds) : GameSystem
{
    const float LargestBuilding = 30;

    /// <summary>From where one can't go on.</summary>
    const float FarthestGate = 80;

    /// <summary>From where one sees it without a flight.</summary>
    const float Near = 40;

    /// <summary>The picture is higher than wide: what is farther aside is beyond its edge.</summary>
    const float NearAside = 24;

    /// <summary>By then the door has sunk.</summary>
    const float SecondsToOpen = 1.5f;

    readonly Filter gates = world.Filter.With<GateComponent>().Build();
    readonly Filter timedGates = world.Filter.With<GateTimerComponent>().Build();
    readonly GroundPath path = new();

    /// <summary>Above the door and both posts, one after the other.</summary>
    static readonly float[] feasts = [0, -9, 9];

    const float SecondsBetweenFeasts = 0.35f;

    public Filter GetGateEntities() => gates;

    public override void Wake() => OpenReadyGates();

    /// <summary>At once, and without a word.</summary>
    public void OpenReadyGates()
    {
        foreach (var gate in gates)
            if (IsReadyToOpen(gate)) FinishGateOpening(gate);
    }

    /// <summary>The closed gate at which the way there ends, if it does.</summary>
    public Entity FindBefore(Vector3 target, Vector3 from)
    {
        if (!world.Ground.Nearest(target, LargestBuilding, out var door) || !world.Ground.Path(from, door, path) || path.Status == PathStatus.Complete) return default;
        var (nearest, distance) = (default(Entity), FarthestGate);
        foreach (var gate in gates)
            if (!gate.Get<GateComponent>().isOpened) Compare(gate, gate.Get<GateComponent>().position);
        foreach (var gate in timedGates)
            if (!gate.Get<GateTimerComponent>().isOpened) Compare(gate, gate.Get<GateTimerComponent>().position);
        return nearest;

        void Compare(Entity gate, Vector3 position)
        {
            if (Vector3.Distance(position, path.Corners[^1]) is var away && away < distance) (nearest, distance) = (gate, away);
        }
    }

    /// <summary>He stands before one that stays closed, and looks what it wants.</summary>
    public bool IsAtClosedGate(Vector3 player)
    {
        foreach (var gate in gates)
            if (gate.Get<GateComponent>() is { isOpened: false } data && Vector3.Distance(data.position, player) < Near && !IsReadyToOpen(gate)) return true;
        foreach (var gate in timedGates)
            if (gate.Get<GateTimerComponent>() is { isOpened: false } data && Vector3.Distance(data.position, player) < Near) return true;
        return false;
    }

    /// <summary>He sees it from where he is.</summary>
    public static bool IsInSight(Entity gate, Vector3 player) => gate.Get<GateComponent>().position - player is var way && way.Length() < Near && MathF.Abs(way.X) < NearAside;

    public bool IsReadyToOpen(Entity gate)
    {
        var data = gate.Get<GateComponent>();
        return !data.isOpened && (data.areConditionsMet() || IsZoneUnlocked(gate));
    }

    /// <summary>One opens just now, or as soon as its film may run.</summary>
    public bool IsAnyOpening
    {
        get
        {
            foreach (var gate in gates)
                if (IsReadyToOpen(gate) || gate.Get<GateComponent>() is { isOpened: true, door.Object.Active: true }) return true;
            return false;
        }
    }

    public static bool WithCameraFocus(Entity gate) => !gate.Get<GateComponent>().withoutCameraFocus;

    /// <summary>A new land is a feast.</summary>
    public void BeginGateOpening(Entity gate)
    {
        sounds.PlayOneShot(SoundKeys.Door);
        sounds.PlayOneShot(SoundKeys.PlanetWon);
        ref var data = ref gate.Get<GateComponent>();
        Celebrate(gate, data.position, data.door.Forward).Forget();
        data.isOpened = true;
        gate.Set<OpenedMarker>();
        GateDoor.Sink(data.door);
    }

    /// <summary>The same before who stands there, to its end. One that has opened while he was elsewhere does it once more.</summary>
    public async Task Open(Entity gate)
    {
        if (gate.Get<GateComponent>() is { isOpened: true, door: var door }) GateDoor.PutBack(door);
        BeginGateOpening(gate);
        await Wait.Seconds(SecondsToOpen);
        if (gate.IsAlive) FinishGateOpening(gate);
    }

    /// <summary>From the player's side to the other.</summary>
    public static Vector3 WayThrough(Entity gate, Vector3 player)
    {
        var data = gate.Get<GateComponent>();
        return Vector3.Dot(data.door.Right, data.position - player) < 0 ? -data.door.Right : data.door.Right;
    }

    async Task Celebrate(Entity gate, Vector3 place, Vector3 across)
    {
        foreach (var away in feasts)
        {
            if (!gate.IsAlive) return; // he has left
            templates.ThrowConfetti(place + across * away);
            await Wait.Seconds(SecondsBetweenFeasts);
        }
    }

    public static void FinishGateOpening(Entity gate)
    {
        ref var data = ref gate.Get<GateComponent>();
        data.isOpened = true;
        GateDoor.Finish(data.door, isOpen: true);
        gate.Set<OpenedMarker>();
    }

    bool IsZoneUnlocked(Entity gate) => gate.TryGet<GateZoneComponent>(out var zone) && zoneLevels.TryGet(zone.zoneKey, out var level) && level.IsUnlocked;
}

/// <summary>A gate that he sees from where he is opens at once, whether he has just finished the last quest for it or comes there later, also if it has opened without him. A film waits for his reward.</summary>
public sealed class GateOpeningTriggerSystem(World world, GateSystem gates, HeroesModel heroes) : GameSystem
{
    public override void Update(float dt)
    {
        if (heroes.LocationPlayerOrNone is not { } player || Showing.IsViewAway || App.Current.Navigator is { Count: > 1 }) return;
        foreach (var gate in gates.GetGateEntities())
        {
            if (!GateSystem.IsInSight(gate, player.Position)) continue;
            if (gate.Get<GateComponent>() is { isOpened: true, isUnseen: true }) gates.Open(gate).Forget();
            gate.Get<GateComponent>().isUnseen = false;
            if (gate.Get<GateComponent>().isOpened || !gates.IsReadyToOpen(gate)) continue;
            world.InitiateFlow(new GateOpeningFlow(WithoutFilms: true), checkSingle: false).Forget(); // whatever else waits for the player
            return;
        }
    }
}
