using System.Numerics;

namespace Grellix.Game;

/// <summary>Marks where the line at the top leads: the building, or a signpost of its own where none stands.</summary>
public sealed class QuestWorldPointerSystem(World world, GuidanceModel guidance, ConstructionGeneratorSystem buildings) : GameSystem
{
    /// <summary>So near they are hunted, and nobody has to be led to others.</summary>
    const float AtHand = 22;

    /// <summary>Between two looks around.</summary>
    const double Pause = 0.5;

    readonly Filter units = world.Filter.With<UnitComponent>().Without<UnitIsCatchedMarker>().Build();
    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<PositionComponent>().Build();
    Entity marked, signpost;
    StepPlace? shown;
    double lookedAt;
    bool isAmong;

    public override void Update(float dt)
    {
        var target = guidance.Next?.Kind is StepKind.Rest or StepKind.Unload ? null : guidance.Target; // home has a pointer of its own
        if (target is { Unit: { Length: > 0 } prey } && IsAmong(prey)) target = null;
        if (target == shown && marked.IsAlive == shown.HasValue) return;
        if (marked.IsAlive) marked.Remove<QuestPointerTargetMarker>();
        (shown, marked) = (target, default);
        if (target is not { } place) return;

        if (place.Building.Length == 0 || !buildings.TryFind(place.Building, out marked))
        {
            if (!signpost.IsAlive) signpost = world.CreateEntity();
            marked = signpost;
            marked.Set(new PositionComponent { position = place.Position });
        }

        marked.Set(new QuestPointerTargetMarker { picture = place.Key.Length > 0 ? place.Key : guidance.Next!.Icon });
    }

    /// <summary>Some of them are here, wherever their ring lies.</summary>
    bool IsAmong(string prey)
    {
        if (Clock.Time < lookedAt + Pause || !players.TryFirst(out var player)) return isAmong;
        (lookedAt, isAmong) = (Clock.Time, false);
        var here = player.Get<PositionComponent>().position;
        foreach (var entity in units)
        {
            ref var unit = ref entity.Get<UnitComponent>();
            if (unit.model.Key == prey && Vector2.DistanceSquared(new(unit.position.X, unit.position.Z), new(here.X, here.Z)) < AtHand * AtHand) return isAmong = true;
        }

        return false;
    }

    public override void Dispose()
    {
        if (signpost.IsAlive) signpost.Destroy();
        (marked, signpost, shown) = (default, default, null);
    }
}
