/*
 * Turns the current run into what its screen shows, and the buttons of that screen into actions.
 * The state keeps no copy of the run: its properties read the current model anew each time, and
 * when there is none they fall back to zero, empty text or a fixed answer. Three conditions share
 * the room for words on the screen, the warning of the boss, the name of the next wave and the
 * celebration, and they are written so that two never hold at once. The view hands its events to
 * the state, where all actions but Quit first ask whether the developer console is there.
 */
using System.Globalization;

namespace Grellix.Game;

/// <summary>What the player sees of a run: level, wave, time and the giant. And what developers need to try it.</summary>
public sealed record MinigameGameplayWidget : Widget;

public interface IMinigameGameplayState : IViewState, IRunUpgrades
{
    bool IsVisible { get; }

    bool IsOver { get; }

    string BossUnitKey { get; }

    bool IsFightingBoss { get; }

    bool IsBossApproaching { get; }

    BigDouble BossCurrentHealth { get; }

    BigDouble BossMaxHealth { get; }

    /// <summary>The next level is near.</summary>
    bool IsBarShining { get; }

    string Level { get; }

    int LevelNumber { get; }

    float LevelShare { get; }

    /// <summary>What players read counts from 1.</summary>
    int WaveNumber { get; }

    int WaveCount { get; }

    int SecondsLeft { get; }

    bool IsWaveRunning { get; }

    /// <summary>The bar is full, so the wave ends at once.</summary>
    bool IsWaveEnding { get; }

    /// <summary>The bar is full, and what he catches now is for the next one.</summary>
    bool IsCatchingAhead { get; }

    /// <summary>The next wave is near, and no page covers its name.</summary>
    bool IsAnnouncing { get; }

    /// <summary>A level was done just now.</summary>
    bool IsCelebrating { get; }

    /// <summary>Who has just come, or will in a moment. The last one has a warning of his own.</summary>
    string GiantKey { get; }

    bool HasLevels { get; }

    /// <summary>Seconds that have passed, of the wave and of the rest before it.</summary>
    string Time { get; }

    string Warmup { get; }

    string Wave { get; }

    string TotalPlaytime { get; }

    /// <summary>The console is there. Without it the buttons of developers do nothing.</summary>
    bool IsDeveloper { get; }

    string CurrentPlanet { get; }

    string CurrentUpgrades { get; }

    string GodModeState { get; }

    void Quit();

    void IncreaseLevel();

    void IncreaseWave();

    void GoToBossFight();

    void OpenUpgrades();

    void OpenStartStrong();

    void SupplyDrops();

    void NewPlanet();

    void GalaxyConq();

    void DeathPop();

    void VictoryPop();

    void ToggleGodMode();
}

public sealed class MinigameGameplayState(GameData gameData, MinigamesModel minigames, World world, MinigamesSystem runs) : ViewState<MinigameGameplayWidget>, IMinigameGameplayState
{
    /// <summary>
    /// The first is a share of the level bar, from which it shines; the second is how many seconds
    /// into a wave its giant is still named.
    /// </summary>
    const float NearlyALevel = 0.7f, GiantSeconds = 4;

    public override string View => UiConstants.Views.MainMenu.MinigameGameplayView;

    public bool IsVisible => gameData.IsPlayingGalaxySkirmora && Planet is not null;
    /// <summary>
    /// No run counts as over: the comparison with false also turns null into true.
    /// </summary>
    public bool IsOver => Planet?.IsOver != false;
    public bool IsBarShining => Planet?.LevelProgress >= NearlyALevel;
    /// <summary>
    /// Holds only in the rest before the final fight, and gives way to a covering page, a
    /// celebration and the text of a fresh gain.
    /// </summary>
    public bool IsBossApproaching => IsInSight && Planet is { HasBossFight: true, IsFinished: false, IsFinalBossFight: true, IsWaveActive: false, IsCelebrating: false } && runs.Gain.Length == 0;
    /// <summary>
    /// Waits until the boss has a maximum health, so whoever divides by it while this holds never
    /// divides by zero.
    /// </summary>
    public bool IsFightingBoss => Planet is { IsFinalBossFight: true, IsWaveActive: true } && BossMaxHealth > BigDouble.Zero;
    public string BossUnitKey => Planet?.FinalBossKey ?? "";
    public BigDouble BossMaxHealth => Planet?.CurrentBossMaxHealth ?? BigDouble.Zero;
    public BigDouble BossCurrentHealth => Planet?.CurrentBossCurrentHealth ?? BigDouble.Zero;

    public string Level => $"Level {LevelNumber}";
    public int LevelNumber => Planet?.Level ?? 1;
    public float LevelShare => Planet?.LevelProgress ?? 0;
    public bool HasLevels => Planet is { UpgradesAvailable: true, IsFinalBossFight: false };
    public int WaveNumber => (Planet?.WaveIndex ?? 0) + 1;
    public int WaveCount => Planet?.MaxWaves ?? 0;
    public bool IsWaveRunning => Planet?.WaveCanStart == true;
    /// <summary>
    /// SecondsLeft counts the wave only while WaveCanStart is true, and the warm-up otherwise, so
    /// that check must stay beside the comparison. The final fight never ends early by a full bar.
    /// </summary>
    public bool IsWaveEnding => Planet is { WaveCanStart: true, IsLevelDone: true, IsFinalBossFight: false } && SecondsLeft <= MinigamesSystem.LastSeconds;
    /// <summary>
    /// The ending of the wave comes first, so the two are never shown together.
    /// </summary>
    public bool IsCatchingAhead => !IsWaveEnding && Planet is { IsCatchingAhead: true };
    public bool IsAnnouncing => !IsWaveRunning && !IsBossApproaching && !IsCelebrating && IsInSight && runs.Gain.Length == 0; // what he has just got stands there, too
    public bool IsCelebrating => Planet is { IsCelebrating: true } && IsInSight;
    /// <summary>
    /// The comparison is strict: at 3.9 seconds of the wave the giant is named, at 4 no longer.
    /// </summary>
    public string GiantKey => IsInSight && Planet is { AreWavesOver: false, CurrentWaveTime: < GiantSeconds } run ? run.GetMiniBossKey() : "";
    /// <summary>
    /// Rounded up, so that 0 appears only when the time is really up: 12.3 seconds into a wave of
    /// 60, 47.7 remain and 48 is shown. The lower limit keeps a timer that has run past its end
    /// from giving a negative number.
    /// </summary>
    public int SecondsLeft => Planet is not { } run ? 0 : (int)MathF.Ceiling(MathF.Max(run.WaveCanStart ? run.TotalWaveTime - run.CurrentWaveTime : run.WarmupTime - run.CurrentWarmupTime, 0));

    public string Time => Whole(Planet?.CurrentWaveTime);
    public string Warmup => Whole(Planet?.CurrentWarmupTime);
    /// <summary>
    /// Counts from 0, unlike WaveNumber: the first wave is "0" here and 1 there.
    /// </summary>
    public string Wave => Whole(Planet?.WaveIndex);
    /// <summary>
    /// 125 seconds become "02:05".
    /// </summary>
    public string TotalPlaytime => TimeSpan.FromSeconds(Planet?.TotalPlaytime ?? 0).ToString(@"mm\:ss", CultureInfo.InvariantCulture);

    public bool IsDeveloper => DebugConsole.IsEnabled;
    public string CurrentPlanet => IsDeveloper ? $"key:{Planet?.Key} index:{gameData.GlobalMinigameIndex.Value}" : "";
    public string CurrentUpgrades => IsDeveloper ? Planet?.GetDebugUpgradesList ?? "" : "";
    /// <summary>
    /// Names what the next press does, not what holds now: while the mode is on, it offers to
    /// disable it.
    /// </summary>
    public string GodModeState => minigames.GodModeEnabled ? "DISABLE GOD MODE" : "ENABLE GOD MODE";

    /// <summary>
    /// Null while no run is loaded, so each use has to allow for that.
    /// </summary>
    public MinigameModel? Planet => minigames.CurrentModel;

    /// <summary>Pages of a run are read over the place, so no words may stand behind them.</summary>
    bool IsInSight => !Context.IsCovered();

    public void Quit() => world.InitiateFlow(new OpenMinigameQuitPopupFlow(), checkSingle: false).Forget();

    public void OpenUpgrades()
    {
        // Comparing with false also stops the call when there is no run, since null isn't false.
        // Try then asks for the console.
        if (Planet?.IsUpgradesMaxedOut() == false) Try(new OpenMinigameChooseUpgradePopupFlow(IsStartStrong: false));
    }

    public void OpenStartStrong() => Try(new OpenMinigameChooseUpgradePopupFlow(IsStartStrong: true));

    public void SupplyDrops() => Try(new OpenMinigameSupplyDropPopupFlow());

    public void NewPlanet()
    {
        // Doesn't go through Try, because the flow needs a sky that still has planets to win;
        // without one nothing opens.
        if (IsDeveloper && Planet?.EventModel is { GalaxyConquered: false } sky) world.InitiateFlow(new OpenMinigameNewPlanetUnlockedPopupFlow(sky), false).Forget();
    }

    public void GalaxyConq() => Try(new OpenMinigameGalaxyConqueredPopupFlow());

    public void DeathPop() => Try(new OpenMinigameDeathPopupFlow());

    public void VictoryPop()
    {
        // Opens no page by itself but finishes the run through the system.
        if (IsDeveloper) runs.FinishGame();
    }

    public void IncreaseLevel()
    {
        if (IsDeveloper) Planet?.Debug_ForceIncreaseLevel();
    }

    public void IncreaseWave()
    {
        if (!IsDeveloper) return;
        Planet?.ResetTimers();
        // The wave is raised by a command to the world, not by writing to the model here.
        world.Execute(new HandleMinigameStateCommand(MinigameState.IncreaseWaveIndex));
    }

    public void GoToBossFight()
    {
        if (!IsDeveloper || Planet is not { } run) return;
        // Checked before anything changes, so a run without a boss keeps its wave and its timers.
        if (!run.HasBossFight)
        {
            Log.Error("THIS WAVE DOES NOT HAVE A FINAL BOSS FIGHT");
            return;
        }

        // Counts on a local copy of the index, so the number of commands is fixed by where the run
        // stood at the start: from index 3 of 10 waves it goes through 3 to 7 and sends five. From
        // index 8 on it sends none, and only the timers are reset.
        for (var wave = run.WaveIndex; wave < run.MaxWaves - 2; wave++) world.Execute(new HandleMinigameStateCommand(MinigameState.IncreaseWaveIndex));
        run.ResetTimers();
    }

    public void ToggleGodMode()
    {
        // The switch belongs to the model of all minigames and not to the run, so it can be set
        // with no run loaded.
        if (IsDeveloper) minigames.GodModeEnabled = !minigames.GodModeEnabled;
    }

    /// <summary>
    /// The common gate for pages that developers open: without the console the flow is dropped
    /// silently. Nobody waits for the flow, so the caller goes on at once and learns nothing of its
    /// result.
    /// </summary>
    void Try<TFlow>(TFlow flow) where TFlow : struct, IFlow
    {
        if (IsDeveloper) world.InitiateFlow(flow, checkSingle: false).Forget();
    }

    /// <summary>
    /// The cast cuts off the fraction, so 12.9 gives "12", where SecondsLeft would round up. Null
    /// gives "0".
    /// </summary>
    static string Whole(float? seconds) => ((int)(seconds ?? 0)).ToString(CultureInfo.InvariantCulture);
}

public sealed class MinigameGameplayView : AutoView<IMinigameGameplayState>
{
    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("boss_key", () => State.BossUnitKey, ""),
        this.Variable("giant_key", () => State.GiantKey, ""),
        this.Variable("visibility_state", () => State.IsVisible),
    ];

    /// <summary>
    /// Nothing is checked here, so a new button for developers needs its console check in the
    /// state's method.
    /// </summary>
    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("quit", () => State.Quit()),
        this.Event("increase_lvl", () => State.IncreaseLevel()),
        this.Event("increase_wave", () => State.IncreaseWave()),
        this.Event("go_to_boss_fight", () => State.GoToBossFight()),
        this.Event("open_upgrades", () => State.OpenUpgrades()),
        this.Event("open_start_strong", () => State.OpenStartStrong()),
        this.Event("victory", () => State.VictoryPop()),
        this.Event("death", () => State.DeathPop()),
        this.Event("supply", () => State.SupplyDrops()),
        this.Event("new_planet", () => State.NewPlanet()),
        this.Event("galaxy_conq", () => State.GalaxyConq()),
        this.Event("toggle_god_mode", () => State.ToggleGodMode()),
    ];
}
