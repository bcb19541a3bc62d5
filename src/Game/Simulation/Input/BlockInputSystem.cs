/*
 * Clears the input of steered entities every frame while a block applies. One system does so for
 * entities marked between BlockInput and UnblockInput, the other whenever an active player hero is
 * dead or Grellix sleeps, without any marker.
 */
namespace Grellix.Game;

/// <summary>Silences the input while something else is shown. Blocks aren't counted: the first unblock lifts them all.</summary>
public sealed class BlockInputSystem(World world) : GameSystem
{
    readonly Filter steered = world.Filter.With<InputComponent>().Build();
    readonly Filter blocked = world.Filter.With<InputComponent>().With<BlockUserInputMarker>().Build();
    FlowLoan loan;

    public void BlockInput()
    {
        loan.Take();
        // Only entities that exist now get the marker; Update then clears their input each frame.
        foreach (var entity in steered) entity.Set<BlockUserInputMarker>();
    }

    public void UnblockInput()
    {
        loan.GiveBack();
        foreach (var entity in steered) entity.Remove<BlockUserInputMarker>();
    }

    public override void Update(float dt)
    {
        // Lifts the block once no flow is executing, so a flow that ended without UnblockInput
        // can't leave the input dead.
        if (loan.IsForgotten("The input")) UnblockInput();
        foreach (var entity in blocked) entity.Get<InputComponent>().input = default;
    }
}

/// <summary>The dead don't move, nor does who sleeps.</summary>
public sealed class BlockInputWhilePlayerHeroIsDeadSystem(World world, HeroesModel heroes) : GameSystem
{
    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();
    readonly Filter steered = world.Filter.With<InputComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var player in players)
        {
            var hero = player.Get<HeroComponent>();
            if (!hero.active || !hero.model.IsDead && !heroes.IsGrellixSleeping) continue;
            foreach (var entity in steered) entity.Get<InputComponent>().input = default;
        }
    }
}
