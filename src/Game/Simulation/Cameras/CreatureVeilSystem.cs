using System.Numerics;

namespace Grellix.Game;

/// <summary>The player's creature is solid. One looks through it only while it hides who fights it, and for a moment at a new house that is all behind it.</summary>
public sealed class CreatureVeilSystem(World world) : GameSystem
{
    /// <summary>How much is seen of it before them.</summary>
    const float BeforeFighter = 0.75f, BeforeNew = 0.8f;

    const float FadePerSecond = 2;

    /// <summary>Who hits it jumps to and fro.</summary>
    const double SecondsClear = 1.2;

    /// <summary>Half of its body, its height, and how far before its middle somebody is still below it, of its size.</summary>
    const float Width = 5, Height = 17, Under = 2;

    /// <summary>What is seen of a house over its head is enough.</summary>
    const float ShareHidden = 0.8f;

    readonly Filter fighters = world.Filter.With<UnitComponent>().With<UnitInDangerMarker>().With<PlayerNearbyMarker>().Without<UnitIsCatchedMarker>().Without<UnitDeadMarker>().Build();
    double hiddenAt = double.NegativeInfinity;

    public override void Update(float dt)
    {
        if (RenderWorld.Current.KeptInSight is not { } creature) return;
        var (place, size) = (creature.Transform.Position, creature.Transform.Scale.Y);
        if (HidesFighter(place, size)) hiddenAt = Clock.Time;
        var goal = Showing.IsViewAway ? 1 : Clock.Time < hiddenAt + SecondsClear ? BeforeFighter : HidesNew(place, size) ? BeforeNew : 1;
        creature.Opacity = Maths.Step(creature.Opacity, goal, FadePerSecond * dt);
    }

    public override void Dispose() => hiddenAt = double.NegativeInfinity;

    bool HidesNew(Vector3 place, float size) =>
        world.System<ConstructionLevelVisualSystem>() is { New: { IsAlive: true } house } && house.TryGet<ConstructionVisualLevelComponent>(out var looks)
        && Hides(house.Get<ConstructionComponent>().position - place, looks.top * ShareHidden, size);

    bool HidesFighter(Vector3 place, float size)
    {
        foreach (var fighter in fighters)
            if (fighter.Get<UnitComponent>() is { model.FightsBack: true } unit && Hides(unit.position - place, unit.healthBarOffset.Y / 2, size)) return true;
        return false;
    }

    /// <param name="way">To the thing.</param>
    /// <param name="height">Of the point that has to be seen.</param>
    /// <param name="size">Of the creature.</param>
    static bool Hides(Vector3 way, float height, float size) =>
        MathF.Abs(way.X) < Width * size && way.Z > -Under * size && way.Z * WorldViewUpdateSystem.HeightPerDistance + height < Height * size;
}
