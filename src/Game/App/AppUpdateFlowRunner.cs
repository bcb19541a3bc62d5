namespace Grellix.Game;

/// <summary>Looks after each change what is due: rewards, popups, camera flights, corrections. Each flow decides for itself whether it has anything to do.</summary>
public sealed class AppUpdateFlowRunner(GameData gameData) : IFlowRunner<AppUpdateFlow>
{
    /// <summary>If several are due, the player sees them in this order.</summary>
    public static readonly IReadOnlyList<UpdateRow> Order =
    [
        Run<IntroCinematicFlow>(),
        OnceFree(Run<CheckLevelUpRewardFlow>()), // he has closed its page before, and goes on
        Run<CheckMailboxExpirationFlow>(),
        Run<ProcessCouponsFlow>(),
        Run<QuestUnitAnimationFlow>() with { Moment = static moment => moment.MayShow }, // the reward's page comes after it
        Run<QuestCinematicFlow>() with { Moment = static moment => App.Current.Navigator is not { Count: > 1 } && (moment.MayShow || moment.MayReward) }, // the film is what he has worked for
        NotInMinigame(new(nameof(DropOpeningFlow), static context => context.InitiateFlow(new DropOpeningFlow(WithoutPages: !Moment.MayReward || IsCharmWaiting)))),
        NotInMinigame(Run<ShowGoalAfterAbsenceFlow>()),
        NotInMinigame(Run<PlayerRespawnFlow>()),
        NotInMinigame(Run<ZoneLevelUpFlow>()),
        NotInMinigame(Run<ShowAwaitedRingFlow>()) with { Moment = static moment => moment.MayShowEarned },
        NotInMinigame(Run<ShowLandmarkFlow>()) with { Moment = static moment => moment.MayShowEarned },
        NotInMinigame(new(nameof(GateOpeningFlow), static context => context.InitiateFlow(new GateOpeningFlow(WithoutFilms: App.Current.IsTapWaiting || !(Moment.MayShow || Moment.MayShowGate), OnlyNew: !Moment.MayShowGate, WithUnseen: Moment.MayShowGate)))),
        NotInMinigame(Run<GateTimerOpeningFlow>()),
        NotInMinigame(Run<GateTimerClosingFlow>()),
        NotInMinigame(Run<DailyMissionIntroductionFlow>()),
        NotInMinigame(Run<UpdateBotsCountFlow>()),
        Run<MinesRateCheckingFlow>(),
        Run<RateFlow>() with { Moment = static moment => moment.MayExplain },
        OnceFree(Run<SubscriptionRewardFlow>()),
        Run<SyncLocationFlow>(),
        Run<HeroSkinAvailabilityFlow>(),
        Run<DecorationAvailabilityFlow>(),
        Run<TrackProgressFlow>(),
        Run<ConstructionProgressFocusFlow>() with { Moment = static moment => moment.MayShowGate }, // he has waited long enough
        Run<QuestFocusFlow>() with { Moment = static moment => moment.MayShow },
        OnceItMayFly(Run<QuestFocusUnitFlow>()),
        OnceItMayFly(Run<QuestFocusConstructionFlow>()),
        NotInMinigame(Run<ReactorStartFlow>()),
        Run<TimedCardExpirationCheckFlow>(),
        Run<CatchingUnitFocusFlow>(),
        Run<EventLeaderboardMailFlow>(),
        Run<SetStoreItemEndLifeTimeFlow>(),
        new(nameof(NewButtonFlow), static context => context.InitiateFlow(new NewButtonFlow(OnlyFirst: !Moment.IsFree))) { Moment = static moment => moment.IsFree || moment.MayName },
        NotInMinigame(Run<TellOfUpgradesFlow>()) with { Moment = static moment => moment.MayAppear },
        NotInMinigame(Run<TellOfPlanetsFlow>()) with { Moment = static moment => moment.MayName },
        OnceFree(Run<ShowEventPopupsFlow>()),
        Run<StartEventsFlow>() with { Moment = static moment => moment.IsFree || moment.MayOffer },
        OnceItMayOffer(Run<PopupRVBingeFlow>()),
        OnceItMayOffer(Run<PopupContextualFlow>()),
        OnceItMayOffer(Run<PiggyBankFlow>()),
        OnceItMayOffer(Run<FirstPartnerPopupFlow>()),
        InPause(Run<BoosterSpawnerPopupFlow>()),
        Run<ConstructionInvestigationSpeedCheckingFlow>(),
        Run<ItemDurationFlow>(),
        Run<ConstructionActiveInvestigationCountCheckingFlow>(),
        Run<SelectArtefactFlow>(),
        NotInMinigame(Run<CheckAscendUpdateFlow>()),
    ];

    internal IReadOnlyList<UpdateRow> Rows { get; init; } = Order;

    /// <summary>It comes before what is left of its mushrooms.</summary>
    static bool IsCharmWaiting => World.Default.Get<ArtefactsModel>().HasNewArtefact;

    static RightMomentSystem Moment => World.Default.System<RightMomentSystem>();

    public async Task Execute(FlowContext context, AppUpdateFlow flow)
    {
        for (var i = 0; i < Rows.Count; i++)
        {
            if (!Rows[i].IsInMinigame && gameData.IsPlayingGalaxySkirmora) continue;
            if (Rows[i].Moment is { } moment)
            {
                if (App.Current.IsTapWaiting) context.RequestAppUpdateFlow(); // what he has asked for comes first
                if (App.Current.IsTapWaiting || !moment(Moment)) continue;
            }

            try
            {
                await Rows[i].Start(context);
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

    /// <summary>The player has earned it, but not asked for it now. It waits until he has a moment.</summary>
    static UpdateRow InPause(UpdateRow row) => row with { Moment = static moment => moment.HasPause };

    /// <summary>The same for a flight of the view.</summary>
    static UpdateRow OnceItMayFly(UpdateRow row) => row with { Moment = static moment => moment.MayFly };

    /// <summary>It opens a page for which the player has waited.</summary>
    static UpdateRow OnceFree(UpdateRow row) => row with { Moment = static moment => moment.IsFree };

    /// <summary>It opens a page that sells something.</summary>
    static UpdateRow OnceItMayOffer(UpdateRow row) => row with { Moment = static moment => moment.MayOffer };
}

/// <summary>One flow of the update.</summary>
/// <param name="Name">Its class.</param>
/// <param name="Start">Starts it.</param>
/// <param name="IsInMinigame">Whether it also runs on the planet.</param>
/// <param name="Moment">What it waits for, if it shows something by itself.</param>
public sealed record UpdateRow(string Name, Func<FlowContext, Task> Start, bool IsInMinigame = true, Func<RightMomentSystem, bool>? Moment = null);
