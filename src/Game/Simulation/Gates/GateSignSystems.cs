/*
 * Feeds three kinds of gate signs, each through a filter and a factory handed to the base class
 * and a Fill that copies the component into the sign's data. All need the player nearby. Signs of
 * lasting gates and descriptions also drop out with the OpenedMarker, whereas a timed gate keeps
 * its sign while open.
 */
namespace Grellix.Game;

/// <summary>Shows what a closed gate asks for.</summary>
public sealed class GateUiDynamicDataSystem(World world, UiDynamicContext context) : TrackedUiDataSystem<GateUiDynamicData>(
    context, world.Filter.With<GateComponent>().With<PlayerNearbyMarker>().Without<OpenedMarker>().Build(), static lifetime => new(lifetime))
{
    protected override void Fill(Entity entity, GateUiDynamicData data)
    {
        var gate = entity.Get<GateComponent>();
        data.WorldPos = gate.position;
        // The achievement comes first, then the first condition, then an empty text: without an
        // achieveKey, a gate with condition "A" shows "A".
        data.AchieveKey = string.IsNullOrEmpty(gate.achieveKey) ? gate.condition ?? "" : gate.achieveKey;
        // Null tells the sign that no stage opens this gate.
        data.ZoneLevelKey = entity.TryGet<GateZoneComponent>(out var zone) ? zone.zoneKey : null;
        // Both quest flags were worked out once when GateProvider initialized, so they don't
        // follow later changes of their formulas.
        data.IsQuestGate = gate.isQuestGateUiResolved;
        data.IsQuestCountGate = gate.isQuestCountGateUiResolved;
        data.IsTutorial = gate.isTutorial;
    }
}

/// <summary>Shows what opens a gate for a while, and how long it stays open.</summary>
public sealed class GateTimerUiDynamicDataSystem(World world, UiDynamicContext context) : TrackedUiDataSystem<GateTimerUiDynamicData>(
    context, world.Filter.With<GateTimerComponent>().With<PlayerNearbyMarker>().Build(), static lifetime => new(lifetime))
{
    protected override void Fill(Entity entity, GateTimerUiDynamicData data)
    {
        // The offset is added along the world's axes and doesn't turn with the gate.
        var gate = entity.Get<GateTimerComponent>();
        (data.GateKey, data.WorldPos) = (gate.key, gate.position + gate.worldUiOffset);
    }
}

/// <summary>Shows signs that only describe a gate.</summary>
public sealed class GateDescriptionUiDynamicDataSystem(World world, UiDynamicContext context) : TrackedUiDataSystem<GateDescriptionUiDynamicData>(
    context, world.Filter.With<GateDescriptionComponent>().With<PlayerNearbyMarker>().Without<OpenedMarker>().Build(), static lifetime => new(lifetime))
{
    protected override void Fill(Entity entity, GateDescriptionUiDynamicData data)
    {
        var sign = entity.Get<GateDescriptionComponent>();
        (data.GateKey, data.WorldPos) = (sign.gateKey, sign.position);
    }
}
