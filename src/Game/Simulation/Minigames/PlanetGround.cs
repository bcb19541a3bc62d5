using System.Numerics;

namespace Grellix.Game;

/// <summary>What the ground of a planet does with who walks there. Without it, it is firm.</summary>
public struct PlanetGroundComponent
{
    /// <summary>Ice: so many seconds pass until the creature goes where it wants to.</summary>
    public float slide;

    /// <summary>Water that runs round the middle, in units per second. Below 0: the other way. Who stands holds on to the ground.</summary>
    public float current;

    /// <summary>Animals come in herds: for so many seconds from one side, then from another.</summary>
    public float herdSeconds;

    public Vector3 middle;
}

public sealed class PlanetGroundProvider : EntityProvider<PlanetGroundComponent>
{
    protected override void Initialize() => Data.middle = Transform.Position;
}

/// <summary>Lets ice and water have their way with the creature of a planet, and calls a crowd when it stands.</summary>
public sealed class PlanetGroundSystem(World world, GameData gameData, MinigamesModel minigames) : GameSystem
{
    /// <summary>Who gets no farther than that by his own legs, stands. So steps to and fro don't help.</summary>
    const float StandingRoom = 18, SecondsForIt = 2.5f;

    /// <summary>After so long a crowd comes. Who walks again is rid of it three times as fast as he has gathered it.</summary>
    const float CrowdComes = 8, LongestMemory = 12, Forgetting = 3;

    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<InputComponent>().With<VelocityComponent>().With<PositionComponent>().Build();
    readonly Filter giants = world.Filter.With<UnitComponent>().With<GiantMarker>().Without<UnitIsCatchedMarker>().Build();
    readonly Filter grounds = world.Filter.With<PlanetGroundComponent>().Build();
    Vector3 velocity, walked;
    float sinceStep, standing;

    public override void Update(float dt)
    {
        if (!gameData.IsPlayingGalaxySkirmora || minigames.CurrentModel is not { IsOver: false } planet || !players.TryFirst(out var player))
        {
            (velocity, walked, sinceStep, standing) = (default, default, 0, 0);
            return;
        }

        ref var wanted = ref player.Get<VelocityComponent>().velocity;
        CountStanding(planet, wanted * dt, dt);
        if (!grounds.TryFirst(out var entity)) return;
        var ground = entity.Get<PlanetGroundComponent>();
        velocity = ground.slide > 0 ? Vector3.Lerp(velocity, wanted, 1 - MathF.Exp(-dt / ground.slide)) : wanted;
        var from = player.Get<PositionComponent>().position - ground.middle;
        if (wanted == default && ground.slide == 0) return;
        wanted = velocity + Maths.Direction(new Vector3(-from.Z, 0, from.X)) * ground.current;
    }

    void CountStanding(MinigameModel planet, Vector3 step, float dt)
    {
        walked += step;
        sinceStep += dt;
        if (walked.Length() > StandingRoom) (walked, sinceStep) = (default, 0);
        standing = Math.Clamp(standing + (sinceStep > SecondsForIt && (step == default || !IsBesideGiant(planet)) ? dt : -Forgetting * dt), 0, LongestMemory);
        var wasCrowded = planet.IsCrowded;
        planet.IsCrowded = wasCrowded ? standing > 0 : standing >= CrowdComes;
        if (planet.IsCrowded && !wasCrowded) world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.SURROUNDED));
    }

    /// <summary>Whoever fights the last giant runs round him in small circles.</summary>
    bool IsBesideGiant(MinigameModel planet)
    {
        if (!planet.IsFinalBossFight) return false;
        foreach (var giant in giants)
            if (giant.Get<UnitComponent>() is { isMinigame: true, model.AttackType: UnitAttackType.melee }) return true;
        return false;
    }
}
