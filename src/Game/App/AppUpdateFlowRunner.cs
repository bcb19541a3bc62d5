namespace Grellix.Game;

/// <summary>Looks after each change what is due: rewards, popups, camera flights, corrections. Each flow decides for itself whether it has anything to do.</summary>
public sealed class AppUpdateFlowRunner(GameData gameData) : IFlowRunner<AppUpdateFlow>
{
    /// <summary>If several are due, the player sees them in this order.</summary>
    public static readonly IReadOnlyList<UpdateRow> Order =
    [
        Run<IntroCinematicFlow>(),
        OnceSafe(Run<CheckLevelUpRewardFlow>()),
        Run<CheckMailboxExpirationFlow>(),
        Run<ProcessCouponsFlow>(),
        OnceSafe(new(nameof(DropOpeningFlow), static context => context.InitiateFlow(new DropOpeningFlow(WithoutPages: !World.Default.System<RightMomentSystem>().HasPause)))),
        NotInMinigame(Run<PlayerRespawnFlow>()),
        OnceSafe(Run<LevelUpFlow>()),
        OnceSafe(Run<ZoneLevelUpFlow>()),
        OnceCalm(Run<GateOpeningFlow>()),
        OnceSafe(Run<GateTimerOpeningFlow>()),
        OnceSafe(Run<GateTimerClosingFlow>()),
        OnceSafe(Run<DailyMissionIntroductionFlow>()),
        Run<UpdateBotsCountFlow>(),
        Run<MinesRateCheckingFlow>(),
        NotInMinigame(Run<QuestUnitAnimationFlow>()),
        NotInMinigame(Run<QuestCinematicFlow>()),
        OnceItMayOffer(Run<RateFlow>()),
        OnceFree(Run<SubscriptionRewardFlow>()),
        Run<SyncLocationFlow>(),
        Run<HeroSkinAvailabilityFlow>(),
        Run<DecorationAvailabilityFlow>(),
        Run<TrackProgressFlow>(),
        OnceCalm(Run<ConstructionProgressFocusFlow>()),
        OnceCalm(Run<QuestFocusFlow>()),
        OnceCalm(Run<QuestFocusUnitFlow>()),
        OnceCalm(Run<QuestFocusConstructionFlow>()),
        NotInMinigame(Run<ReactorStartFlow>()),
        Run<TimedCardExpirationCheckFlow>(),
        Run<CatchingUnitFocusFlow>(),
        Run<EventLeaderboardMailFlow>(),
        Run<SetStoreItemEndLifeTimeFlow>(),
        OnceFree(Run<NewButtonFlow>()),
        OnceFree(Run<ShowEventPopupsFlow>()),
        OnceFree(Run<StartEventsFlow>()),
        OnceItMayOffer(Run<PopupRVBingeFlow>()),
        OnceItMayOffer(Run<PopupContextualFlow>()),
        OnceItMayOffer(Run<PiggyBankFlow>()),
        OnceItMayOffer(Run<FirstPartnerPopupFlow>()),
        OnceSafe(Run<BoosterSpawnerPopupFlow>()),
        Run<ConstructionInvestigationSpeedCheckingFlow>(),
        Run<ItemDurationFlow>(),
        Run<ConstructionActiveInvestigationCountCheckingFlow>(),
        Run<SelectArtefactFlow>(),
        OnceSafe(Run<CheckAscendUpdateFlow>()),
    ];

    internal IReadOnlyList<UpdateRow> Rows { get; init; } = Order;

    public async Task Execute(FlowContext context, AppUpdateFlow flow)
    {
        for (var i = 0; i < Rows.Count; i++)
        {
            if (!Rows[i].IsInMinigame && gameData.IsPlayingGalaxySkirmora) continue;
            if (Rows[i].WaitsForSafety && !(World.Default.System<HeroRestSystem>().IsSafe && World.Default.System<CalmSystem>().HasArrived)) continue;
            if (Rows[i].WaitsForCalm && !World.Default.System<CalmSystem>().IsCalm) continue;
            if (Rows[i].Moment is { } moment && !moment(World.Default.System<RightMomentSystem>())) continue;
            try
            {
                var shown = Rows[i].Start(context);
                if (shown.IsCompletedSuccessfully) continue;
                await shown;
                if (Rows[i].WaitsForSafety) World.Default.System<CalmSystem>().HasShown();
            }
            catch (Exception) when (!App.Current.UserDataService.Root.IsTransactionActive)
            {
                // It has been reported. The later ones must not wait for it in every pass.
            }
        }
    }

    internal static UpdateRow Run<TFlow>() where TFlow : struct, IFlow => new(typeof(TFlow).Name, static context => context.InitiateFlow(default(TFlow)));

    /// <summary>The planet has a flow of its own for this, or it would take the view home in the middle of a fight. It comes when he is back.</summary>
    internal static UpdateRow NotInMinigame(UpdateRow row) => row with { IsInMinigame = false };

    /// <summary>It takes the view or the hands of the player. Nobody wants that while he flees.</summary>
    static UpdateRow OnceSafe(UpdateRow row) => row with { WaitsForSafety = true };

    /// <summary>It only tells something, which can wait until he has a moment.</summary>
    static UpdateRow OnceCalm(UpdateRow row) => OnceSafe(row) with { WaitsForCalm = true };

    /// <summary>It opens a page for which the player has waited.</summary>
    static UpdateRow OnceFree(UpdateRow row) => row with { Moment = static moment => moment.IsFree };

    /// <summary>It opens a page that offers something.</summary>
    static UpdateRow OnceItMayOffer(UpdateRow row) => row with { Moment = static moment => moment.MayOffer };
}

/// <summary>One flow of the update.</summary>
/// <param name="Name">Its class.</param>
/// <param name="Start">Starts it.</param>
/// <param name="IsInMinigame">Whether it also runs on the planet.</param>
/// <param name="WaitsForSafety">Whether it waits while somebody hurts the player, and until he has arrived in his game.</param>
/// <param name="WaitsForCalm">Whether it waits while he steers, and a while after each flight.</param>
/// <param name="Moment">What it waits for, if it opens a page by itself.</param>
public sealed record UpdateRow(string Name, Func<FlowContext, Task> Start, bool IsInMinigame = true, bool WaitsForSafety = false, bool WaitsForCalm = false, Func<RightMomentSystem, bool>? Moment = null);
