/*
 * Hands out hero upgrades in a minigame, in two modes chosen by IsStartStrong: one option for a
 * new level, or all of them for a strong start. InitState has the planet draw the options, and the
 * view then reads them by index. GetPowerUp takes a single one, while video, Tokens and the free
 * way all end in GetAllPowerUps. The field isTaken is shared by these paths and lets only the
 * first of them count. Taking anything also closes the popup through OnClose.
 */
namespace Grellix.Game;

public readonly record struct OpenMinigameChooseUpgradePopupFlow(bool IsStartStrong) : IFlow;

/// <summary>Three upgrades for a new level, of which one is free. Or a strong start: all three, for a scene or Tokens.</summary>
public sealed record MinigameChooseUpgradePopupWidget(FlowContext flowContext, bool IsStartStrong) : Widget
{
    public Action? OnClose { get; set; }
}

public interface IMinigameChooseUpgradePopupState : IViewState, IRunUpgrades
{
    bool IsStartStrong { get; }

    bool AdAvailable { get; }

    bool ShowAdButton { get; }

    /// <summary>The same for the strong start.</summary>
    bool ShowAdButtonSS { get; }

    /// <summary>The strong start costs nothing.</summary>
    bool IsFree { get; }

    /// <summary>An option that there isn't has no key.</summary>
    string RandomUpgradeKey(int option);

    int RandomUpgradeLevel(int option);

    /// <summary>What it is now, and with its next level.</summary>
    string RandomUpgradeGain(int option);

    /// <summary>The level that is finished. The HUD shows the one that runs.</summary>
    string PlayerLevel { get; }

    int FinishedLevel { get; }

    bool HasAnyUpgrade { get; }

    int StartStrongUpgradesCount { get; }

    bool ShowReviveTokenUI { get; }

    bool HasReviveToken { get; }

    int ReviveTokensRequired { get; }

    bool ClickedRv { get; }

    WidgetState CurrencyPanel { get; }

    void GetPowerUp(int option);

    void TryGetAllPowerUpsRv();

    void TryReviveWithToken();

    void TakeAllForFree();

    void Close();
}

public sealed class MinigameChooseUpgradePopupState : RunOfferState<MinigameChooseUpgradePopupWidget>, IMinigameChooseUpgradePopupState
{
    const string MINIGAME_GET_ALL_POWERUPS = "minigame_get_all_powerups", MINIGAME_START_STRONG = "minigame_start_strong";

    /// <summary>
    /// Set before any upgrade runs and never set back, so a second tap or a video that ends late
    /// gives nothing more. Close reads it to tell a strong start that was taken from one that was
    /// skipped.
    /// </summary>
    bool isTaken;

    public override string View => UiConstants.Views.Minigame.MinigameChooseUpgradePopupView;

    public bool IsStartStrong => Widget.IsStartStrong;
    public bool AdAvailable => IsSceneReady(Placement);
    /// <summary>
    /// All three options must be there: with one or two left, the video for all isn't offered.
    /// </summary>
    public bool ShowAdButton => !IsStartStrong && AdAvailable && !ClickedRv && Planet.HasFilmForMore && Options.Length > 2;
    /// <summary>
    /// Here one upgrade is enough, but a free strong start leaves the video out.
    /// </summary>
    public bool ShowAdButtonSS => IsStartStrong && !IsFree && AdAvailable && !ClickedRv && Planet.HasFilmForMore && StartStrongUpgradesCount > 0;
    public bool IsFree => IsStartStrong && Planet.HasFreeStartStrong;
    public int StartStrongUpgradesCount => Planet.StartStrongUpgrades?.Count ?? 0;
    public string PlayerLevel => $"Level {FinishedLevel}";
    public int FinishedLevel => Planet.LevelIndex;

    /// <summary>
    /// An upgrade at level 1 doesn't count; one has to stand at 2 or more.
    /// </summary>
    public bool HasAnyUpgrade => Array.Exists(Planet.UpgradesList, parameter => Planet.GetUpgradeLevel(parameter) > 1);

    HeroParameter[] Options => Planet.RandomUpgradeParameters ?? [];
    /// <summary>
    /// Each mode has its own placement, so AdAvailable answers for the video that this popup would
    /// show.
    /// </summary>
    string Placement => IsStartStrong ? MINIGAME_START_STRONG : MINIGAME_GET_ALL_POWERUPS;
    string UiName => IsStartStrong ? "start_strong_screen" : "minigame_choose_upgrades_screen";

    /// <summary>
    /// Only the upper end is tested here and in the two methods below, so the option must not be
    /// negative.
    /// </summary>
    public string RandomUpgradeKey(int option) => option < Options.Length ? Planet.GetUpgradeKey(Options[option]) : "";

    /// <summary>
    /// A missing option reports the highest level, so it looks like one that can't grow.
    /// </summary>
    public int RandomUpgradeLevel(int option) => option < Options.Length ? Planet.GetUpgradeLevel(Options[option]) : MinigameModel.MaxUpgradeLevel;

    public string RandomUpgradeGain(int option) => option < Options.Length ? GainOf(Options[option]) : "";

    public void GetPowerUp(int option)
    {
        // A strong start gives all or nothing, so a single pick is refused there, as is a slot
        // without an option.
        if (IsStartStrong || isTaken || option >= Options.Length) return;
        isTaken = true;
        Grow(() => Planet.ExecuteUpgradeOperation(Options[option]), Options[option]);
        Close();
    }

    public void TryGetAllPowerUpsRv()
    {
        // The conditions that show the buttons guard the tap too, so an event that comes after the
        // button has gone starts no video.
        if (ShowAdButton || ShowAdButtonSS) Watch(Widget.flowContext, Placement, AnalyticConstants.RvTypes.Booster, GetAllForScene);
    }

    public void TryReviveWithToken()
    {
        // The order matters: once something is taken, PayTokens isn't called at all, and no Tokens
        // go for nothing.
        if (!isTaken && PayTokens()) GetAllPowerUps(true);
    }

    public void TakeAllForFree()
    {
        if (IsFree) GetAllPowerUps(true);
    }

    public void Close()
    {
        // Taking the upgrades sets isTaken before it closes, so only a strong start left without
        // them is reported as skipped.
        if (IsStartStrong && !isTaken) Report("start_strong_skip", "closed");
        Widget.OnClose?.Invoke();
    }

    protected override int PriceIn(MinigameEventModel sky) => IsStartStrong ? sky.EnergyNeededStartStrong : sky.EnergyNeededLevelUp;

    protected override void InitState()
    {
        // Drawn once for each popup, when its state starts; everything that reads Options depends
        // on it.
        if (IsStartStrong) Planet.GenerateUpgradesForStartStrongFeature();
        else Planet.GenerateRandomUpgradeParameters();
        Report("automatic", "opened");
    }

    void GetAllForScene(bool success)
    {
        // Only a watched video sets this. Tokens and the free way go straight to GetAllPowerUps
        // and leave it alone.
        if (success) Planet.HasWatchedForMore = true;
        GetAllPowerUps(success);
    }

    void GetAllPowerUps(bool success)
    {
        // A video that was broken off changes nothing and leaves the popup open for another
        // choice.
        if (!success || isTaken) return;
        isTaken = true;
        if (IsStartStrong) Report("start_strong_rv", "closed");
        Grow(() =>
        {
            foreach (var parameter in Options)
                if (Planet.GetUpgradeLevel(parameter) < MinigameModel.MaxUpgradeLevel) Planet.ExecuteUpgradeOperation(parameter);
        }, Options);
        Close();
    }

    void Report(string source, string action) => analytics.Send(new UIInteractionAnalyticsEvent("POPUP", UiName, source, action, AdAvailable, 1));
}

public sealed class MinigameChooseUpgradePopupView : AutoView<IMinigameChooseUpgradePopupState>
{
    public ViewPanel currencyPanel = new();

    /// <summary>
    /// The names count the slots from 1, the state's options from 0: random_upgrade_3 reads option
    /// 2. The events below are shifted the same way.
    /// </summary>
    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("show_ad_button_ss", () => State.ShowAdButtonSS),
        this.Variable("show_revive_token_ui", () => State.ShowReviveTokenUI),
        this.Variable("level", () => State.PlayerLevel, ""),
        this.Variable("random_upgrade_1_level", () => State.RandomUpgradeLevel(0)),
        this.Variable("random_upgrade_1_key", () => State.RandomUpgradeKey(0), ""),
        this.Variable("random_upgrade_1_gain", () => State.RandomUpgradeGain(0), ""),
        this.Variable("random_upgrade_1_about", () => About(0), ""),
        this.Variable("random_upgrade_2_level", () => State.RandomUpgradeLevel(1)),
        this.Variable("random_upgrade_2_key", () => State.RandomUpgradeKey(1), ""),
        this.Variable("random_upgrade_2_gain", () => State.RandomUpgradeGain(1), ""),
        this.Variable("random_upgrade_2_about", () => About(1), ""),
        this.Variable("random_upgrade_3_level", () => State.RandomUpgradeLevel(2)),
        this.Variable("random_upgrade_3_key", () => State.RandomUpgradeKey(2), ""),
        this.Variable("random_upgrade_3_gain", () => State.RandomUpgradeGain(2), ""),
        this.Variable("random_upgrade_3_about", () => About(2), ""),
    ];

    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("get_powerup_1", () => State.GetPowerUp(0)),
        this.Event("get_powerup_2", () => State.GetPowerUp(1)),
        this.Event("get_powerup_3", () => State.GetPowerUp(2)),
        this.Event("get_all_powerups", () => State.TryGetAllPowerUpsRv()),
        this.Event("take_all_for_free", () => State.TakeAllForFree()),
        this.Event("close", () => State.Close()),
        this.Event("revive_with_token", () => State.TryReviveWithToken()),
    ];

    /// <summary>
    /// Builds a text key from the upgrade's key. An empty slot stays empty, so the bare prefix is
    /// never passed on as a key.
    /// </summary>
    string About(int option) => State.RandomUpgradeKey(option) is { Length: > 0 } key ? $"STARS_ABOUT_{key}" : "";
}

public sealed class OpenMinigameChooseUpgradePopupFlowRunner(HeroesModel heroes) : IFlowRunner<OpenMinigameChooseUpgradePopupFlow>
{
    /// <summary>
    /// A hero who is already dead gets no popup, and the flow ends at once.
    /// </summary>
    public Task Execute(FlowContext context, OpenMinigameChooseUpgradePopupFlow flow) => heroes.MinigamePlayer.IsDead
        ? Task.CompletedTask
        : RunPages.WhileItStands(context, "Upgrade choice", () => NavigatorRoutes.PushMinigameChooseUpgradePopup(context.RootNavigator, context, flow.IsStartStrong));
}
