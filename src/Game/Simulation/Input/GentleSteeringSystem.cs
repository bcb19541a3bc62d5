using System.Numerics;

namespace Grellix.Game;

/// <summary>
/// A creature that has become fast obeys as finely as at first: what it has gained comes with a firm push after a short run-up,
/// and not towards prey that it holds or a sign at which something waits.
/// </summary>
public sealed class GentleSteeringSystem(World world, UpgradeConstructionsModel buildings, QuestGiversModel givers, MinesModel mines) : GameSystem
{
    const float SecondsToRun = 0.15f, SecondsToBrake = 0.1f;

    /// <summary>So much of what it has gained is left where it should arrive.</summary>
    const float Arriving = 0.25f;

    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().With<InputComponent>().Build();
    readonly Filter signs = world.Filter.With<ConstructionComponent>().With<PlayerNearbyMarker>().Build();

    Vector3 way;

    /// <summary>How much of what it has gained it uses, from 0 to 1.</summary>
    float haste;

    public override void Update(float dt)
    {
        if (!players.TryFirst(out var player)) return;
        ref var input = ref player.Get<InputComponent>().input;
        var hero = player.Get<HeroComponent>();
        if (input == default || Vector3.Dot(input, way) < 0) haste = 0;
        way = input;
        if (input == default || !hero.active) return;

        var (first, speed) = (hero.model.Def.baseMoveSpeed.ToFloatUnsafe() * MathF.Max(hero.scale, 1), hero.model.MovementSpeed.ToFloatUnsafe());
        if (speed <= first) return;
        var goal = MathF.Min(input.Length(), 1) * (IsArriving(hero, input) ? Arriving : 1);
        haste = Maths.Step(haste, goal, dt / (goal > haste ? SecondsToRun : SecondsToBrake));
        input *= (first + (speed - first) * haste) / speed;
    }

    bool IsArriving(in HeroComponent hero, Vector3 input)
    {
        var place = hero.position;
        foreach (var rod in hero.currentRods)
            if (rod.Get<FishingRodComponent>().fishingTarget is { IsAlive: true } prey && prey.Get<UnitComponent>().currentHealth > BigDouble.Zero && IsAhead(prey.Get<PositionComponent>().position))
                return true;
        foreach (var sign in signs)
            if (sign.Get<ConstructionComponent>() is var building && IsAhead(building.position) && IsSomethingWaiting(building.labelModel.Key))
                return true;
        return false;

        bool IsAhead(Vector3 point) => Vector3.Dot(point - place, input) > 0;
    }

    bool IsSomethingWaiting(string building) =>
        buildings.HasLevelNotifier(building) || givers.Get(building).Notice == QuestNotice.CanFinish || mines.GetByConstruction(building).Any(static mine => mine.CanCollect);
}
