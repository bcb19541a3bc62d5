using System.Numerics;

namespace Grellix.Game;

/// <summary>
/// A creature that has become fast obeys as finely as at first, so a short push is a short step: what it has gained comes softly, with a long push,
/// and not towards prey that it holds or could hold, where the line at the top leads, a building to which it runs straight, or a sign at which something waits.
/// </summary>
public sealed class GentleSteeringSystem(World world, GuidanceModel guidance, UpgradeConstructionsModel buildings, QuestGiversModel givers, MinesModel mines) : GameSystem
{
    const float SecondsToRun = 1, SecondsToBrake = 0.2f;

    /// <summary>Whoever changes from one key to another lets go of both for a moment. He runs on.</summary>
    const float SecondsToStop = 0.2f;

    /// <summary>So much of what it has gained is left where it should arrive, and so far before a goal that begins.</summary>
    const float Arriving = 0.3f, BeforeGoal = 15;

    /// <summary>Whoever runs to a building passes its middle no farther away.</summary>
    const float Straight = 5;

    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().With<InputComponent>().Build();
    readonly Filter guests = world.Filter.With<UnitComponent>().With<SpecialUnitWorldPointMarker>().Build();
    readonly Filter signs = world.Filter.With<ConstructionComponent>().With<PlayerNearbyMarker>().Build();

    /// <summary>Whoever pushes on at the wall of a building wants to get past it.</summary>
    const float AtWall = 2;

    Vector3 way;

    /// <summary>From 0 to 1. Its square is how much the creature uses of what it has gained, so the first steps are as short as ever.</summary>
    float haste;

    /// <summary>He steers at what he wants, and it is near.</summary>
    public bool IsArriving { get; private set; }

    public override void Update(float dt)
    {
        IsArriving = false;
        if (!players.TryFirst(out var player)) return;
        ref var input = ref player.Get<InputComponent>().input;
        var hero = player.Get<HeroComponent>();
        if (input == default) haste = MathF.Max(haste - dt / SecondsToStop, 0);
        else if (Vector3.Dot(input, way) < 0) haste = 0;
        if (input == default || !hero.active) return;
        way = input;
        IsArriving = IsNearWhatHeWants(hero, input);

        var (first, speed) = (hero.model.Def.baseMoveSpeed.ToFloatUnsafe() * MathF.Sqrt(hero.scale), hero.model.MovementSpeed.ToFloatUnsafe());
        if (speed <= first) return;
        var goal = MathF.Sqrt(MathF.Min(input.Length(), 1) * (IsArriving ? Arriving : 1));
        haste = Maths.Step(haste, goal, dt / (goal > haste ? SecondsToRun : SecondsToBrake));
        input *= (first + (speed - first) * haste * haste) / speed;
    }

    bool IsNearWhatHeWants(in HeroComponent hero, Vector3 input)
    {
        var (place, scale) = (hero.position, hero.scale);
        foreach (var rod in hero.currentRods)
            if (rod.Get<FishingRodComponent>().fishingTarget is { IsAlive: true } prey && prey.Get<UnitComponent>().currentHealth > BigDouble.Zero && IsAhead(prey.Get<PositionComponent>().position))
                return true;
        foreach (var guest in guests)
            if (guest.Get<UnitComponent>().position is var there && IsAhead(there) && IsWithin(there, hero.model.CatchingRadius.ToFloatUnsafe()))
                return true;
        if (guidance.Target is { Unit.Length: 0 } goal && IsAhead(goal.Position) && IsWithin(goal.Position, goal.Radius + BeforeGoal)) return true;
        if (world.Ground.Blocked(place, place + Vector3.Normalize(input) * AtWall)) return false;
        foreach (var sign in signs)
            if (sign.Get<ConstructionComponent>() is var building && IsAhead(building.position) && ((building.model.Lvl > 0 && IsStraightAhead(building.position)) || IsSomethingWaiting(building.labelModel.Key))) // an empty site is only on his way
                return true;
        return false;

        bool IsStraightAhead(Vector3 point) => Vector3.Cross((point - place) with { Y = 0 }, Vector3.Normalize(input)).LengthSquared() < Straight * Straight * scale * scale;

        bool IsAhead(Vector3 point) => Vector3.Dot(point - place, input) > 0;

        bool IsWithin(Vector3 point, float distance) => Vector3.DistanceSquared(point, place) < distance * distance;
    }

    bool IsSomethingWaiting(string building) =>
        buildings.HasLevelNotifier(building) || givers.Get(building).Notice == QuestNotice.CanFinish || mines.GetByConstruction(building).Any(static mine => mine.CanCollect);
}
