namespace Grellix.Game;

/// <summary>Looks after each change what is due: rewards, popups, camera flights, corrections. Each flow decides for itself whether it has anything to do.</summary>
public sealed class AppUpdateFlowRunner(GameData gameData) : IFlowRunner<AppUpdateFlow>
{
    /// <summary>If several are due, the player sees them in this order.</summary>
    public static readonly IReadOnlyList<UpdateRow> Order =
    [
        Later("IntroCinematicFlow"),
        Later("CheckLevelUpRewardFlow"),
        Later("CheckMailboxExpirationFlow"),
        Later("DropOpeningFlow"),
        NotInMinigame(Later("PlayerRespawnFlow")),
        Later("LevelUpFlow"),
        Later("ZoneLevelUpFlow"),
        Later("GateOpeningFlow"),
        Later("GateTimerOpeningFlow"),
        Later("GateTimerClosingFlow"),
        Later("DailyMissionIntroductionFlow"),
        Later("UpdateBotsCountFlow"),
        Later("MinesRateCheckingFlow"),
        Later("QuestUnitAnimationFlow"),
        Later("QuestCinematicFlow"),
        Later("RateFlow"),
        Later("SubscriptionRewardFlow"),
        Later("SyncLocationFlow"),
        Later("HeroSkinAvailabilityFlow"),
        Later("DecorationAvailabilityFlow"),
        Later("TrackProgressFlow"),
        Later("ConstructionProgressFocusFlow"),
        Later("QuestFocusFlow"),
        Later("QuestFocusUnitFlow"),
        Later("QuestFocusConstructionFlow"),
        Later("ReactorStartFlow"),
        Later("TimedCardExpirationCheckFlow"),
        Later("CatchingUnitFocusFlow"),
        Later("EventLeaderboardMailFlow"),
        Later("SetStoreItemEndLifeTimeFlow"),
        Later("ShowEventPopupsFlow"),
        Later("StartEventsFlow"),
        Later("PopupRVBingeFlow"),
        Later("PopupContextualFlow"),
        Later("PiggyBankFlow"),
        Later("BoosterSpawnerPopupFlow"),
        Later("ConstructionInvestigationSpeedCheckingFlow"),
        Later("ItemDurationFlow"),
        Later("ConstructionActiveInvestigationCountCheckingFlow"),
        Later("SelectArtefactFlow"),
        Later("CheckAscendUpdateFlow"),
    ];

    internal IReadOnlyList<UpdateRow> Rows { get; init; } = Order;

    public async Task Execute(FlowContext context, AppUpdateFlow flow)
    {
        for (var i = 0; i < Rows.Count; i++)
        {
            if (Rows[i].Start is not { } start || !Rows[i].IsInMinigame && gameData.IsPlayingGalaxySkirmora) continue;
            try
            {
                await start(context);
            }
            catch (Exception) when (!App.Current.UserDataService.Root.IsTransactionActive)
            {
                // It has been reported. The later ones must not wait for it in every pass.
            }
        }
    }

    internal static UpdateRow Run<TFlow>() where TFlow : struct, IFlow => new(typeof(TFlow).Name, static context => context.InitiateFlow(default(TFlow)));

    /// <summary>The planet has a flow of its own for this.</summary>
    internal static UpdateRow NotInMinigame(UpdateRow row) => row with { IsInMinigame = false };

    /// <summary>Keeps the place of a flow that isn't built yet.</summary>
    static UpdateRow Later(string className) => new(className, null);
}

/// <summary>One flow of the update.</summary>
/// <param name="Name">Its class.</param>
/// <param name="Start">Nothing as long as it isn't built.</param>
/// <param name="IsInMinigame">Whether it also runs on the planet.</param>
public sealed record UpdateRow(string Name, Func<FlowContext, Task>? Start, bool IsInMinigame = true);
