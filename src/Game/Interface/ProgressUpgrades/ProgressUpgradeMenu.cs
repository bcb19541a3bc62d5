namespace Grellix.Game;

public enum ProgressUpgradeTab
{
    Construction = 0,
    ProgressUpgrades = 1,
}

/// <summary>The popup of a construction with a track of rewards: what it sells, and what its levels bring.</summary>
public sealed record ProgressUpgradeMenuWidget(string ConstructionKey) : Widget
{
    public Action? OnClose { get; set; }
}

public sealed class ProgressUpgradeMenuState : BuildState<ProgressUpgradeMenuWidget>
{
    const float ButtonHeight = 150;

    [Inject] readonly MessageModel message = null!;
    [Inject] readonly IAdvertising advertising = null!;
    [Inject] readonly IAnalytics analytics = null!;
    [Inject] readonly World world = null!;

    readonly Computed<ProgressUpgradeModel> progress;

    /// <summary>Where the button was it stays: else the page would shrink from under the finger, and the next tap close it.</summary>
    bool hadRewards;

    /// <summary>All were taken before the page opened: none is next.</summary>
    bool isOver;

    /// <summary>The last level that comes as a reward keeps its room, too, once it is taken.</summary>
    ProgressUpgradeRewardDef? lastLevel;

    public ProgressUpgradeMenuState(ProgressUpgradesModel tracks) =>
        progress = new Computed<ProgressUpgradeModel>(Lifetime, () => tracks.Values.Find(track => track.ConstructionKey == Widget.ConstructionKey)!);

    public Atom<ProgressUpgradeTab> CurrentTab { get; } = new(ProgressUpgradeTab.Construction);

    public ProgressUpgradeModel Progress => progress.Value;

    string UiName => $"CONSTRUCTION_{Widget.ConstructionKey}";

    protected override void InitState()
    {
        message.MessageKey = "";
        (hadRewards, isOver) = (Progress.HasRewardsToCollect, Progress.AllCollected);
    }

    protected override Widget Build(BuildContext context) => new PopupWidget(UiName) { OnClose = Close, Content = BuildPopup() };

    ColumnWidget BuildPopup() => new()
    {
        Children =
        [
            PopupHeaderTabWidget.Row(BuildTabHeader(ProgressUpgradeTab.Construction), BuildTabHeader(ProgressUpgradeTab.ProgressUpgrades)), // above, so that it stays when the list grows
            .. BuildNext(),
            CurrentTab.Value == ProgressUpgradeTab.Construction ? new ConstructionContentWidget(Widget.ConstructionKey, null) : new ProgressUpgradeTabWidget(Progress.Key),
            .. BuildCollect(),
        ],
        CrossAlignment = Alignment.Center,
        CrossSize = AxisSize.Greatest,
        Gap = 20,
    };

    /// <summary>The track begins at its lower end, so what comes next also stands where one begins to read.</summary>
    IEnumerable<Widget> BuildNext()
    {
        if (CurrentTab.Value == ProgressUpgradeTab.ProgressUpgrades && !isOver && Progress.NextReward is { } next) yield return new ProgressUpgradeRewardItemWidget(next.key, Progress.Key) { Key = "next", IsNext = true };
    }

    /// <summary>Until the building's next level comes as a reward, it has its room also below what is sold: from the start, so that no price moves under the finger.</summary>
    IEnumerable<Widget> BuildCollect()
    {
        lastLevel = Progress.NextLevel ?? lastLevel;
        var level = CurrentTab.Value == ProgressUpgradeTab.Construction ? lastLevel : null;
        if (CurrentTab.Value == ProgressUpgradeTab.ProgressUpgrades) hadRewards |= Progress.HasRewardsToCollect;
        if (level is not null && (Progress.Rewards.FindLast(Progress.CanClaim) ?? level) is { } reward) yield return new ProgressUpgradeRewardItemWidget(reward.key, Progress.Key) { Key = reward.key };
        if (level is not null || hadRewards || (CurrentTab.Value == ProgressUpgradeTab.ProgressUpgrades && Progress.AllCollected)) yield return BuildButton();
    }

    /// <summary>While there is nothing to collect it says how one gets there, or got it. Below what is for sale that would be about the goods.</summary>
    ContainerWidget BuildButton() => new()
    {
        Height = ButtonHeight,
        Child = Progress.HasRewardsToCollect ? new PopupButtonWidget("TRACK_COLLECT") { ViewReference = UiConstants.Views.ProgressUpgrades.CollectProgressUpgradeRewardButtonView, OnClick = CollectAllRewards }
            : !Progress.AllCollected ? new VisualGroupWidget("BUY_FOR_PRESENT")
            : CurrentTab.Value == ProgressUpgradeTab.ProgressUpgrades ? new VisualGroupWidget("PRESENTS_TAKEN") : null,
    };

    void CollectAllRewards()
    {
        if (Progress.HasRewardsToCollect) world.Execute(new CollectAllProgressUpgradeRewardsCommand(Progress.Key));
    }

    PopupHeaderTabWidget BuildTabHeader(ProgressUpgradeTab tab) => new(tab.ToString())
    {
        Key = tab.ToString(),
        ViewReference = UiConstants.Views.ProgressUpgrades.ProgressUpgradesMenuHeaderTab,
        IsActive = CurrentTab.Value == tab,
        HasMention = tab == ProgressUpgradeTab.ProgressUpgrades && Progress.HasRewardsToCollect,
        OnClick = () => CurrentTab.Value = tab,
    };

    void Close()
    {
        advertising.ShowInterstitial(Widget.ConstructionKey).Forget();
        analytics.Send(new DialogueAnalyticsEvent("popUp", UiName, "close_button", "closed"));
        Widget.OnClose?.Invoke();
    }
}

/// <summary>The track itself. It rises towards the top.</summary>
public sealed record ProgressUpgradeTabWidget(string ProgressUpgradeKey) : Widget;

public sealed class ProgressUpgradeTabState(ProgressUpgradesModel tracks) : BuildState<ProgressUpgradeTabWidget>
{
    const float Edge = 4, SecondsOfEach = 0.1f, MostSeconds = 0.5f, RoomAbove = 480;
    const double Pause = 0.1;

    readonly ScrollController scrolling = new();

    ProgressUpgradeModel Track => tracks.Get(Widget.ProgressUpgradeKey);

    protected override void InitState() => ShowNext().Forget();

    protected override Widget Build(BuildContext context) => new ScrollGridWidget
    {
        Children = [new SpacerWidget(0, Edge), .. Track.Rewards.AsEnumerable().Reverse().Select(BuildReward), new SpacerWidget(0, Edge)],
        MostPerLine = 1,
        CrossAlignment = Alignment.Center,
        Gap = new(0, 20),
        Controller = scrolling,
        Behind = new ProgressUpgradeProgressBarWidget(Track.Key),
    };

    ProgressUpgradeRewardItemWidget BuildReward(ProgressUpgradeRewardDef reward) => new(reward.key, Track.Key) { Key = reward.key };

    async Task ShowNext()
    {
        for (var end = Clock.Time + Pause; Clock.Time < end;) await Wait.NextFrame();
        if (!Lifetime.IsEnded && Track.NextReward is { } next) scrolling.ScrollTo(next.key, MathF.Min((Track.TotalRewardsCount - Track.ClaimedRewardsCount) * SecondsOfEach, MostSeconds), RoomAbove);
    }
}
