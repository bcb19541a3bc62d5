using System.Numerics;

namespace Grellix.Game;

/// <summary>Pays for a planet, and takes the creature there, also from one that is won, or on which he has fallen. Without the price nobody starts. The take-off covers the change.</summary>
/// <param name="Sky">The sky of the run, to its end.</param>
/// <param name="PlanetIndex">Which of its planets.</param>
/// <param name="IsFree">For developers.</param>
public readonly record struct FlyToPlanetFlow(MinigameEventModel Sky, int PlanetIndex, bool IsFree = false) : IFlow;

/// <summary>The player has set out for a planet.</summary>
public readonly record struct OnGalaxyMinigameJoinedEventData;

/// <summary>The way home, which every end of a run takes. Who is there already sees nothing of it.</summary>
/// <param name="EmptyCargo">What the creature carries is lost.</param>
public readonly record struct FlyHomeFlow(bool EmptyCargo) : IFlow;

public sealed class PlanetFlightRunner(
    GameData gameData, MinigamesModel minigames, HeroesModel heroes, TeleportsModel launchPads, TeleportSystem teleports, MinigamesSystem runs, BlockInputSystem input, HeroRestSystem rest,
    ISoundEffectService sounds, IAnalytics analytics) :
    IFlowRunner<FlyToPlanetFlow>, IFlowRunner<FlyHomeFlow>
{
    const string TELEPORT_HOME = "teleport_home";
    const float FadeSeconds = 0.2f;

    public Task Execute(FlowContext context, FlyToPlanetFlow flow)
    {
        if (gameData.IsPlayingGalaxySkirmora) return minigames.CurrentModel switch
        {
            { IsFinished: true } => Fly(context, UiConstants.Views.Minigame.TakeOff, FlyOn),
            { IsDead: true } => Fly(context, "", FlyOn), // he has just seen the way there
            _ => Task.CompletedTask,
        };
        return TryBegin(context, flow) ? Fly(context, UiConstants.Views.Minigame.TakeOff, () => teleports.TeleportHeroToPlanet(isRevive: false, () => BringHome(context))) : Task.CompletedTask;

        async Task FlyOn()
        {
            await Wait.UnscaledSeconds(FadeSeconds); // nobody sees home between them
            teleports.TeleportHeroToHome(emptyCargo: false);
            await Wait.Frames(2); // by then the creature of home is there, at the launch pad
            if (TryBegin(context, flow)) await teleports.TeleportHeroToPlanet(isRevive: false, null);
            else await GoHome(context, emptyCargo: false);
        }
    }

    public Task Execute(FlowContext context, FlyHomeFlow flow) =>
        gameData.IsPlayingGalaxySkirmora ? Fly(context, UiConstants.Views.Minigame.WayHome, () => GoHome(context, flow.EmptyCargo)) : GoHome(context, flow.EmptyCargo);

    Task GoHome(FlowContext context, bool emptyCargo)
    {
        teleports.TeleportHeroToHome(emptyCargo);
        if (teleports.SetOutFrom is { } place) TakeBack(context, place.Position, place.Biom).Forget();
        teleports.SetOutFrom = null;
        return Task.CompletedTask;
    }

    /// <returns>Whether the flight is paid.</returns>
    bool TryBegin(FlowContext context, FlyToPlanetFlow flow)
    {
        var (sky, index) = (flow.Sky, flow.PlanetIndex);
        if (!flow.IsFree && !context.Execute(new BuyMinigameEntranceCommand(sky, index), false)) return false;
        var planet = sky.Planets[index];
        runs.SetEventModelAndIndex(sky, index);
        context.Execute(new HandleMinigameStateCommand(minigames.Values.ToList().FindIndex(model => model.Key == planet.planet), MinigameState.Start));
        minigames.CurrentModel?.SendAnalyticEvent(MinigameModel.AnalyticTriggerType.Start);
        analytics.Send(new IAPCurrencyTransactionEvent("mini_game", planet.costCurrency, planet.cost.RoundToIntUnsafe(), $"planet {planet.planet} started", planet.costCurrency));
        context.PublishEvent(new OnGalaxyMinigameJoinedEventData());
        return true;
    }

    /// <summary>The run waits until the film is over. A tap ends it. Without one only the cover is seen.</summary>
    async Task Fly(FlowContext context, string film, Func<Task> change)
    {
        input.BlockInput();
        var cover = await NavigatorRoutes.PushLoadingScreen(context.RootNavigator, FadeSeconds, FadeSeconds);
        try
        {
            var shown = film.Length > 0 ? NavigatorRoutes.PushTeleportPopup(context.RootNavigator, film) : Task.CompletedTask;
            sounds.PlayOneShot(SoundKeys.TakeOff);
            await Wait.Picture();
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

    async Task TakeBack(FlowContext context, Vector3 position, string? biom)
    {
        await Wait.Frames(2); // by then his creature is there again
        if (gameData.IsPlayingGalaxySkirmora || heroes.LocationPlayerOrNone is not { IsDead: false } hero) return;
        context.Execute(new SetBiomKeyCommand(biom, hero));
        context.Execute(new SwitchLocationZoneCommand(CoreConstants.LocationZones.At(position)));
        Entity entity = default;
        teleports.TeleportHero("", hero.Guid, position, ref entity);
    }

    /// <summary>From wherever it is to the launch pad, without a cover of its own.</summary>
    async Task BringHome(FlowContext context)
    {
        if (!launchPads.TryGet(TELEPORT_HOME, out var way) || heroes.LocationPlayerOrNone is not { IsDead: false } hero) return;
        teleports.SetOutFrom = rest.SafePlace;
        context.Execute(new UseTeleportCommand(way.Key, hero.Guid));
        await context.InitiateFlow(new TeleportHeroFlow(way.Key, hero, way.TargetPosition));
    }
}

static partial class SoundKeys
{
    public const string TakeOff = "Take_Off", Landing = "Landing", PlanetLevel = "Planet_Level", Crate = "Crate", PlanetWon = "Planet_Won";
}
