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

    /// <summary>By then all confetti has fallen.</summary>
    const float SecondsOfFeast = 4;

    readonly Filter gates = world.Filter.With<GateComponent>().Build();
    readonly Filter timedGates = world.Filter.With<GateTimerComponent>().Build();
    readonly GroundPath path = new();

    /// <summary>Above the gate.</summary>
    static readonly Vector3 Feast = new(0, 12, 0);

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
    public static bool IsInSight(Entity gate, Vector3 player) => Vector3.Distance(gate.Get<GateComponent>().position, player) < Near;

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
        templates.Get("FX/Feast").Instantiate(data.position + Feast, Quaternion.Identity).Destroy(SecondsOfFeast);
        data.isOpened = true;
        gate.Set<OpenedMarker>();
        GateDoor.Sink(data.door);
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

/// <summary>A gate that he sees from where he is opens at once, whether he has just finished the last quest for it or comes there later. A film waits for his reward.</summary>
public sealed class GateOpeningTriggerSystem(World world, GateSystem gates, HeroesModel heroes) : GameSystem
{
    public override void Update(float dt)
    {
        if (heroes.LocationPlayerOrNone is not { } player || Showing.IsViewAway || App.Current.Navigator is { Count: > 1 }) return;
        foreach (var gate in gates.GetGateEntities())
        {
            if (!GateSystem.IsInSight(gate, player.Position)) continue;
            gate.Get<GateComponent>().isUnseen = false;
            if (gate.Get<GateComponent>().isOpened || !gates.IsReadyToOpen(gate)) continue;
            world.InitiateFlow(new GateOpeningFlow(WithoutFilms: true), checkSingle: false).Forget(); // whatever else waits for the player
            return;
        }
    }
}
