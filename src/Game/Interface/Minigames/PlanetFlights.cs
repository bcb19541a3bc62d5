namespace Grellix.Game;

/// <summary>Takes the creature to the planet that was paid. The take-off covers the change.</summary>
public readonly record struct FlyToPlanetFlow : IFlow;

/// <summary>The way home, which every end of a run takes. Who is there already sees nothing of it.</summary>
/// <param name="EmptyCargo">What the creature carries is lost.</param>
public readonly record struct FlyHomeFlow(bool EmptyCargo) : IFlow;

public sealed class PlanetFlightRunner(
    GameData gameData, HeroesModel heroes, TeleportsModel launchPads, TeleportSystem teleports, MinigamesSystem runs, BlockInputSystem input, ISoundEffectService sounds) :
    IFlowRunner<FlyToPlanetFlow>, IFlowRunner<FlyHomeFlow>
{
    const string TELEPORT_HOME = "teleport_home";
    const float FadeSeconds = 0.2f;

    public Task Execute(FlowContext context, FlyToPlanetFlow flow) => Fly(
        context, gameData.HasSeenMinigameTutorial.Value ? UiConstants.Views.Minigame.ShortTakeOff : UiConstants.Views.Minigame.TakeOff,
        () => teleports.TeleportHeroToPlanet(isRevive: false, () => BringHome(context)));

    public Task Execute(FlowContext context, FlyHomeFlow flow)
    {
        if (gameData.IsPlayingGalaxySkirmora) return Fly(context, UiConstants.Views.Minigame.WayHome, GoHome);
        return GoHome();

        Task GoHome()
        {
            teleports.TeleportHeroToHome(flow.EmptyCargo);
            return Task.CompletedTask;
        }
    }

    /// <summary>The run waits until the film is over. A tap ends it.</summary>
    async Task Fly(FlowContext context, string film, Func<Task> change)
    {
        input.BlockInput();
        var cover = await NavigatorRoutes.PushLoadingScreen(context.RootNavigator, FadeSeconds, FadeSeconds);
        try
        {
            var shown = NavigatorRoutes.PushTeleportPopup(context.RootNavigator, film);
            sounds.PlayOneShot(SoundKeys.TakeOff);
            await change();
            runs.Enabled = false;
            input.BlockInput();
            await shown;
        }
        finally
        {
            runs.Enabled = true;
            input.UnblockInput();
            cover.Close();
        }

        sounds.PlayOneShot(SoundKeys.Landing);
    }

    /// <summary>From wherever it is to the launch pad, without a cover of its own.</summary>
    async Task BringHome(FlowContext context)
    {
        if (!launchPads.TryGet(TELEPORT_HOME, out var way) || heroes.LocationPlayerOrNone is not { IsDead: false } hero) return;
        context.Execute(new UseTeleportCommand(way.Key, hero.Guid));
        await context.InitiateFlow(new TeleportHeroFlow(way.Key, hero, way.TargetPosition));
    }
}

static partial class SoundKeys
{
    public const string TakeOff = "Take_Off", Landing = "Landing", PlanetLevel = "Planet_Level", Crate = "Crate", PlanetWon = "Planet_Won";
}
