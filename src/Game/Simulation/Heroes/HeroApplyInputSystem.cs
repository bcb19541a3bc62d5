using System.Numerics;

namespace Grellix.Game;

/// <summary>Turns the input into the velocity of the player's creature. Beside a bridge it leads along the bank to it.</summary>
public sealed class HeroApplyInputSystem(World world) : GameSystem
{
    /// <summary>Before it the water counts as near.</summary>
    const float Ahead = 5;

    readonly Filter steered = world.Filter.With<InputComponent>().Build();
    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().With<InputComponent>().Build();
    readonly Filter crossings = world.Filter.With<CrossingComponent>().Build();

    public override void Update(float dt)
    {
        if (!steered.TryFirst(out var first)) return;
        var input = first.Get<InputComponent>().input; // all have the same
        foreach (var player in players)
            if (player.Get<InputComponent>().active)
                player.Set(new VelocityComponent { velocity = Lead(player, input) * player.Get<HeroComponent>().model.MovementSpeed.ToFloatUnsafe() });
    }

    Vector3 Lead(Entity player, Vector3 input)
    {
        if (input == default || crossings.IsEmpty || !player.TryGet<PositionComponent>(out var at)) return input;
        foreach (var crossing in crossings)
            if (crossing.Get<CrossingComponent>().TryLead(at.position, input, out var way, out var bank) && world.Ground.Blocked(at.position, at.position + Vector3.Normalize(input) * Ahead))
                return world.Ground.Blocked(at.position, at.position + Vector3.Normalize(way)) ? Vector3.Normalize(bank - at.position) * input.Length() : way; // around the post of a gate
        return input;
    }
}
