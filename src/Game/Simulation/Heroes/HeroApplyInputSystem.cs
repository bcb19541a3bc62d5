namespace Grellix.Game;

/// <summary>Turns the input into the velocity of the player's creature.</summary>
public sealed class HeroApplyInputSystem(World world) : GameSystem
{
    readonly Filter steered = world.Filter.With<InputComponent>().Build();
    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().With<InputComponent>().Build();

    public override void Update(float dt)
    {
        if (!steered.TryFirst(out var first)) return;
        var input = first.Get<InputComponent>().input; // all have the same
        foreach (var player in players)
            if (player.Get<InputComponent>().active)
                player.Set(new VelocityComponent { velocity = input * player.Get<HeroComponent>().model.MovementSpeed.ToFloatUnsafe() });
    }
}
