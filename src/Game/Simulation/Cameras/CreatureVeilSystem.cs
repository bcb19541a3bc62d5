using System.Numerics;

namespace Grellix.Game;

/// <summary>One looks through the player's creature while it stands before what matters: what is shown or has just been built, whoever fights it, and the building whose card is open.</summary>
public sealed class CreatureVeilSystem(World world) : GameSystem
{
    /// <summary>How much is seen of it before something that one is to look at, and otherwise.</summary>
    const float Shown = 0.4f, Behind = 0.65f;

    const float FadePerSecond = 2.5f;

    /// <summary>Who hits it jumps to and fro.</summary>
    const double SecondsClear = 0.6;

    /// <summary>Only who stays wants to see the building, not who runs past.</summary>
    const float SecondsOfRest = 0.8f;

    /// <summary>Half of its body, and how far behind it somebody small is hidden, of its size.</summary>
    const float Width = 5, Shade = 12;

    /// <summary>It hides a building from so far before it.</summary>
    const float Depth = 20;

    readonly Filter shown = world.Filter.With<FocusCameraTargetMarker>().Build();
    readonly Filter carded = world.Filter.With<ConstructionComponent>().With<OpenSignMarker>().Build();
    readonly Filter fighters = world.Filter.With<UnitComponent>().With<UnitInDangerMarker>().With<PlayerNearbyMarker>().Without<UnitIsCatchedMarker>().Without<UnitDeadMarker>().Build();
    double hiddenAt = double.NegativeInfinity;

    public override void Update(float dt)
    {
        if (RenderWorld.Current.KeptInSight is not { } creature) return;
        var (place, size) = (creature.Transform.Position, creature.Transform.Scale.Y);
        if (HidesFighter(place, size)) hiddenAt = Clock.Time;
        var goal = HidesShown(place, size) ? Shown : Clock.Time < hiddenAt + SecondsClear || HidesBuilding(place, size) ? Behind : 1;
        creature.Opacity = Maths.Step(creature.Opacity, goal, FadePerSecond * dt);
    }

    public override void Dispose() => hiddenAt = double.NegativeInfinity;

    bool HidesShown(Vector3 place, float size)
    {
        if (RenderWorld.Current.KeptWhole is { IsAlive: true } built && IsBefore(place, size, built.Transform.Position)) return true;
        foreach (var camera in shown)
            if (camera.Get<FocusCameraTargetMarker>().entity is { IsAlive: true } thing && !thing.Has<HeroComponent>() && thing.TryGet<PositionComponent>(out var there) && IsBefore(place, size, there.position)) return true;
        return false;
    }

    bool HidesBuilding(Vector3 place, float size)
    {
        if (world.System<CalmSystem>().RestSeconds < SecondsOfRest) return false;
        foreach (var building in carded)
            if (IsBefore(place, size, building.Get<ConstructionComponent>().position)) return true;
        return false;
    }

    bool HidesFighter(Vector3 place, float size)
    {
        foreach (var fighter in fighters)
            if (fighter.Get<UnitComponent>() is { model: { FightsBack: true, IsGiant: false } } unit
                && unit.position - place is var way && MathF.Abs(way.X) < Width * size && way.Z > 0 && way.Z < Shade * size) return true;
        return false;
    }

    static bool IsBefore(Vector3 place, float size, Vector3 thing) => MathF.Abs(place.X - thing.X) < Width * (1 + size) && thing.Z - place.Z is > 0 and < Depth;
}
