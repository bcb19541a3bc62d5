/*
 * Compares about once a second the gates in the scene with their timer models. A gate due to open
 * near the player requests the app's update flow, and one whose time is up gets a close command.
 * Doors move only through the Begin and Finish methods: Begin starts the movement, Finish brings
 * it to its end.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Ends the time of gates that are opened for a while. None closes on the player.</summary>
public sealed class GateTimerSystem(World world, HeroesModel heroes, ISoundEffectService sounds) : GameSystem
{
    const float SecondsPerLook = 1;

    readonly Filter gates = world.Filter.With<GateTimerComponent>().Build();
    /// <summary>
    /// Infinite gates are left out here, so their timer never leads to a close command.
    /// </summary>
    readonly Filter closing = world.Filter.With<GateTimerComponent>().Without<InfinityTimerMarker>().Build();
    float delta;

    public Filter GetGateEntities() => gates;

    public override void Wake()
    {
        foreach (var gate in gates)
            if (gate.Get<GateTimerComponent>().model.IsUnlocked) FinishGateOpening(gate);
    }

    public override void Update(float dt)
    {
        if ((delta += dt) < SecondsPerLook) return;
        // Time beyond the second is dropped, not carried over, so looks are never less than a
        // second apart.
        delta = 0;
        foreach (var gate in gates)
            if (IsReadyToOpen(gate) && IsPlayerAt(gate)) world.RequestAppUpdateFlow();
        foreach (var gate in closing)
        {
            var data = gate.Get<GateTimerComponent>();
            // The door doesn't move here; the command learns whether the player stands in the
            // zone.
            if (data.model is { IsUnlocked: true, IsOpened: true, Timer: 0 }) world.Execute(new CloseGateTimerCommand(data.key, IsPlayerInside(data)));
        }
    }

    /// <summary>
    /// The component's isOpened is the door in the scene, the model's is the recorded state. Both
    /// must still be false.
    /// </summary>
    public static bool IsReadyToOpen(Entity gate) => gate.Get<GateTimerComponent>() is { isOpened: false, model: { IsUnlocked: true, IsOpened: false } };

    public static bool IsReadyToClose(Entity gate) => gate.Get<GateTimerComponent>() is { isOpened: true, model.IsUnlocked: false };

    public bool IsPlayerAt(Entity gate) => gate.Get<GateTimerComponent>() is var data && heroes.LocationPlayerOrNone is { } player && Vector3.Distance(player.Position, data.position) < data.model.Radius;

    /// <summary>
    /// Sends no command; OpenGateTimerCommand goes out only in FinishGateOpening, which has to
    /// follow.
    /// </summary>
    public void BeginGateOpening(Entity gate)
    {
        sounds.PlayOneShot(SoundKeys.Door);
        ref var data = ref gate.Get<GateTimerComponent>();
        data.isOpened = true;
        GateDoor.Sink(data.door);
    }

    public void FinishGateOpening(Entity gate)
    {
        ref var data = ref gate.Get<GateTimerComponent>();
        data.isOpened = true;
        GateDoor.Finish(data.door, isOpen: true);
        world.Execute(new OpenGateTimerCommand(data.key));
    }

    public void BeginGateClosing(Entity gate)
    {
        sounds.PlayOneShot(SoundKeys.Door);
        ref var data = ref gate.Get<GateTimerComponent>();
        data.isOpened = false;
        GateDoor.Rise(data.door);
    }

    public static void FinishGateClosing(Entity gate) => GateDoor.Finish(gate.Get<GateTimerComponent>().door, isOpen: false);

    bool IsPlayerInside(in GateTimerComponent gate)
    {
        // Doubling the distance spares halving the size: in a zone 20 wide, 10 from the middle is
        // inside and 10.5 is not. Height doesn't count.
        var away = Vector3.Abs(heroes.LocationPlayer.Position - gate.position - gate.centerOfZone) * 2;
        return away.X <= gate.zoneSize.X && away.Z <= gate.zoneSize.Z;
    }
}
