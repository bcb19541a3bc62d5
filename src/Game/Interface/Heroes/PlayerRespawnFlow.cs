/*
 * Revives the player's creature in one of two ways. A minigame respawn is a single command, while
 * the ordinary one clears the navigator down to its first page, shows the death menu and leaves
 * the waking to a callback given to that menu. The flow's task then lasts as long as the wait on
 * the menu.
 */
namespace Grellix.Game;

/// <summary>Brings the dead creature of the player back to life, at home and without its load.</summary>
/// <param name="IsMiniGameRespawn">It is the one of the minigame, and goes on where it is.</param>
public readonly record struct PlayerRespawnFlow(bool IsMiniGameRespawn) : IFlow;

public sealed class PlayerRespawnFlowRunner(World world, HeroesModel heroes, LocationsModel locations, TeleportSystem teleports, ISoundEffectService sounds) : IFlowRunner<PlayerRespawnFlow>
{
    readonly Filter homes = world.Filter.With<ConstructionComponent>().With<RespawnPointMarker>().Build();

    public Task Execute(FlowContext context, PlayerRespawnFlow flow)
    {
        if (flow.IsMiniGameRespawn) context.Execute(new RespawnHeroCommand(heroes.MinigamePlayer.Guid));
        else if (heroes.TryGetByGuid(locations.Current.PlayerGuid ?? "", out var hero) && hero.IsDead) return Tell(context, hero);
        return Task.CompletedTask;
    }

    Task Tell(FlowContext context, HeroModel hero)
    {
        context.RootNavigator.PopToFirst();
        return NavigatorRoutes.PushPlayerRespawnMenuAndWait(context.RootNavigator, () => Wake(context, hero));
    }

    void Wake(FlowContext context, HeroModel hero)
    {
        // The menu decides when this runs, so a call that finds the creature already awake must
        // not teleport it or announce the respawn again.
        if (!hero.IsDead) return;
        var home = homes.TryFirst(out var entity) ? entity.Get<ConstructionComponent>().model : null;
        // Worked out before the wake command, from where the creature lies. Without a home it
        // stays default, and no teleport follows.
        var position = home is null ? default : world.FindBesideOnWayTo(home, hero.Position);
        context.Execute(new WakeHeroCommand(hero.Guid, home, position));
        if (home is not null) teleports.TeleportHero(home.Key, hero.Guid, position, ref entity);
        context.PublishEvent(new PlayerRespawnEvent());
        sounds.PlayOneShot(SoundKeys.Wake);
    }
}
