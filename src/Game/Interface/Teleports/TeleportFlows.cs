/*
 * Takes the player's creature to other places and covers the way with a screen. UseTeleportFlow
 * sets out, shows the loading screen and a scene if one is due, executes UseTeleportCommand and
 * starts TeleportHeroFlow, which moves the hero and has its load rescaled. OpenLocationsMenuFlow
 * requests another location instead, through the menu or directly. TeleportSystem knows the
 * journey between SetOut and Arrive, and fishing is blocked during the move; the finally blocks
 * end both.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Takes the player's creature through a teleport.</summary>
public readonly record struct UseTeleportFlow(TeleportModel TeleportModel) : IFlow;

public sealed class UseTeleportFlowRunner(HeroesModel heroes, TeleportSystem teleports, ConstructionUiDynamicDataSystem signs, ConstructionUnitSaleSystem sales, BasePointSystem homes, IAnalytics analytics, ISoundEffectService sounds) : IFlowRunner<UseTeleportFlow>
{
    /// <summary>
    /// Serves as the length of the fades and as the wait until the cover is closed.
    /// </summary>
    const float FadeSeconds = 0.25f;

    public Task Execute(FlowContext context, UseTeleportFlow flow) =>
        heroes.LocationPlayerOrNone is { IsDead: false } hero ? Travel(context, flow.TeleportModel, hero) : Task.CompletedTask;

    async Task Travel(FlowContext context, TeleportModel teleport, HeroModel hero)
    {
        await using var view = new Showing(context);
        view.BlockInput();
        // A scene is due if the teleport has its own and was never used, or if it has a video that
        // may be shown now. This must be settled before UseTeleportCommand runs.
        var hasScene = (teleport.CustomUI is not null && teleport.UsedCount <= 0) || (teleport.VideoTemplate is not null && teleport.CanShowVideo);
        // Comes before the loading screen is pushed, because Ride reads the journey when that
        // screen is bound.
        teleports.SetOut(teleport.Key);
        // Equal lands at both ends mean that the way stays within one land; only then is the sale
        // handed over.
        if (Lands.At(teleport.TargetPosition, CoreConstants.Locations.MAIN) == Lands.At(hero.Position, CoreConstants.Locations.MAIN)) sales.HandOver(homes.Home); // in a room he wants to pay, and nobody buys
        var cover = await NavigatorRoutes.PushLoadingScreen(context.RootNavigator, hasScene ? 0 : FadeSeconds, FadeSeconds);
        try
        {
            if (!hasScene) await Wait.Seconds(FadeSeconds);
            else await ShowScene(context, teleport);
            // The hero may have died during the fade or the scene. The finally block still ends
            // the journey and takes the cover away.
            if (hero.IsDead) return;

            // The share of health before the move, from 0 to 1: 30 of 120 gives 0.25.
            teleports.MostRecentTeleportHealthScaled = Math.Clamp((hero.CurrentHealth / hero.Health).ToFloatUnsafe(), 0, 1);
            sounds.PlayOneShot(SoundKeys.Portal);
            context.Execute(new UseTeleportCommand(teleport.Key, hero.Guid));
            // Started but not yet awaited, so the move and the loading time run side by side and
            // the longer one decides. With a duration of 2 seconds the wait is 1.75, as 0.25 is
            // taken off for the fade; at 0.25 or less there is no extra wait.
            var moved = context.InitiateFlow(new TeleportHeroFlow(teleport.Key, hero, teleport.TargetPosition));
            if (teleport.LoadingScreenDuration > FadeSeconds) await Wait.Seconds(teleport.LoadingScreenDuration - FadeSeconds);
            await moved;
            signs.Land();
        }
        finally
        {
            teleports.Arrive();
            cover.Close();
        }
    }

    /// <summary>The first journey has its own, others may have a video.</summary>
    Task ShowScene(FlowContext context, TeleportModel teleport)
    {
        // The same test as the first half of hasScene, turned round. If it sends us to the video,
        // the second half was true and VideoTemplate isn't null, so the two must be changed
        // together.
        if (teleport.CustomUI is null || teleport.UsedCount > 0) return context.InitiateFlow(new OpenVideoPlayerFlow(teleport.VideoTemplate!));
        analytics.Send(new PortalOpenedAnalyticsEvent());
        return context.InitiateFlow(new OpenTeleportPopupFlow(teleport.CustomUI));
    }
}

/// <summary>Moves a hero to a place far away. Its load keeps its share of what it can carry there.</summary>
public readonly record struct TeleportHeroFlow(string TeleportKey, HeroModel HeroModel, Vector3 Position) : IFlow;

public sealed class TeleportHeroFlowRunner(BlockFishingSystem fishing, TeleportSystem teleports) : IFlowRunner<TeleportHeroFlow>
{
    const float SecondsUntilCatching = 0.5f;

    public async Task Execute(FlowContext context, TeleportHeroFlow flow)
    {
        var hero = flow.HeroModel;
        if (hero.IsDead) return;
        // Kept before the move, as the hero may be able to carry another amount there and the
        // share is measured against the old size.
        hero.PreviousCargoSize = hero.CargoSize;
        fishing.BlockFishing();
        try
        {
            Entity entity = default; // it goes at once: where it stands is saved
            // The call can fill in the entity through the reference; if it doesn't, the default
            // remains and the check below skips it.
            teleports.TeleportHero(flow.TeleportKey, hero.Guid, flow.Position, ref entity);
            await Wait.NextFrame();
            await Wait.NextFrame();
            context.Execute(new RescaleHeroCargoCommand(hero.Guid));
            // Two frames have gone by, so the entity may no longer exist.
            if (entity.IsAlive) entity.Remove<HeroIsFishingMarker>();
            // Fishing stays blocked for this time after the landing, and UseTeleportFlow keeps its
            // cover until then, since it awaits this flow.
            await Wait.Seconds(SecondsUntilCatching);
        }
        finally
        {
            fishing.UnblockFishing();
        }
    }
}

/// <summary>Lets the player choose another place. If there is only one, he goes there at once, but the first time he is told what awaits him.</summary>
public readonly record struct OpenLocationsMenuFlow : IFlow;

public sealed class OpenLocationsMenuFlowRunner(LocationsModel locations) : IFlowRunner<OpenLocationsMenuFlow>
{
    public async Task Execute(FlowContext context, OpenLocationsMenuFlow flow)
    {
        // Exactly one other place skips the menu; none, or two and more, open it. A place already
        // begun is entered without a question, and the answer to stay leaves everything as it is.
        if (LocationsMenuState.OthersOf(locations) is not [var only]) await NavigatorRoutes.PushLocationsMenu(context.RootNavigator);
        else if (only.HasBegun || await Ask(context, only)) context.Execute(new RequestLocationChangeCommand(only.Key));
    }

    /// <summary>
    /// The values of the buttons are the answer: true sails, false stays. A new place needs both
    /// texts that are built from its key; the second is localized here because it is put into
    /// another text.
    /// </summary>
    static Task<bool> Ask(FlowContext context, LocationModel place) => NavigatorRoutes.Alert(
        context.RootNavigator,
        new AlertDialogWidget { Title = $"TELEPORT_TO_{place.Key}", Text = "LOCATION_FIRST_VISIT", Arguments = [LocalizationService.Localize($"LOCATION_ABOUT_{place.Key}")] }
            .WithTwoButtons(new AlertDialogButtonWidget("LOCATION_SET_SAIL", true), new AlertDialogButtonWidget("LOCATION_STAY", false)));
}

/// <summary>Ends when it has played.</summary>
public readonly record struct OpenTeleportPopupFlow(string TeleportPopupUI) : IFlow;

public sealed class OpenTeleportPopupFlowRunner : IFlowRunner<OpenTeleportPopupFlow>
{
    public Task Execute(FlowContext context, OpenTeleportPopupFlow flow) => NavigatorRoutes.PushTeleportPopup(context.RootNavigator, flow.TeleportPopupUI);
}

/// <summary>Ends when it has played.</summary>
public readonly record struct OpenVideoPlayerFlow(string VideoPlayerTemplate) : IFlow;

public sealed class OpenVideoPlayerFlowRunner : IFlowRunner<OpenVideoPlayerFlow>
{
    public Task Execute(FlowContext context, OpenVideoPlayerFlow flow) => NavigatorRoutes.PushVideoPlayer(context.RootNavigator, flow.VideoPlayerTemplate);
}
