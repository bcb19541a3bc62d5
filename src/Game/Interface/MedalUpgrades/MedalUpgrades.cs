namespace Grellix.Game;

/// <summary>Shows what chance has picked.</summary>
/// <param name="UpgradeKeys">In the order in which they were drawn. One may be there several times.</param>
public readonly record struct OpenMedalUpgradesFlow(string CurrencyKey, string[] UpgradeKeys) : IFlow;

public sealed class OpenMedalUpgradesRunner(ISoundEffectService sounds) : IFlowRunner<OpenMedalUpgradesFlow>
{
    public Task Execute(FlowContext context, OpenMedalUpgradesFlow flow)
    {
        sounds.PlayOneShot(SoundKeys.Medal);
        return NavigatorRoutes.PushMedalUpgradesMenu(context.RootNavigator, flow.CurrencyKey, flow.UpgradeKeys);
    }
}

static partial class SoundKeys
{
    public const string Medal = "Medal";
}

public sealed record MedalUpgradesWidget(string CurrencyKey, string[] UpgradeKeys) : Widget
{
    public Action? OnClick { get; set; }
}

public interface IMedalUpgradesState : IViewState
{
    WidgetState UpgradesState { get; }

    void OnClick();
}

public sealed class MedalUpgradesState : ViewState<MedalUpgradesWidget>, IMedalUpgradesState
{
    const int MostPerLine = 3, MostOneByOne = 5;
    const float DelayOfEach = 0.2f, SecondsToSee = 0.5f;

    readonly ChildHolder upgrades;
    readonly Atom<bool> isHurried = new(false);
    double shownAt;

    public MedalUpgradesState() => upgrades = Child(() => new GridFlowWidget
    {
        Children = [.. Widget.UpgradeKeys.Length > MostOneByOne ? Widget.UpgradeKeys.CountBy(static key => key).Select(BuildTogether) : Widget.UpgradeKeys.Select(BuildUpgrade)],
        MostPerLine = MostPerLine,
        MainAlignment = Alignment.Center,
        CrossAlignment = Alignment.Center,
        Gap = new(24),
    });

    public override string View => UiConstants.Views.MedalShop.MedalUpgradesView;

    public WidgetState UpgradesState => upgrades.State;

    /// <summary>A second tap on the price doesn't close what nobody has seen yet. While some still lie face down, a tap turns them all.</summary>
    public void OnClick()
    {
        if (Clock.UnscaledTime < shownAt + SecondsToSee) return;
        if (isHurried.Value || Clock.UnscaledTime >= shownAt + DelayOfEach * Math.Min(Widget.UpgradeKeys.Length, MostOneByOne) + DropTweens.SecondsToTurn) Widget.OnClick?.Invoke();
        else isHurried.Value = true;
    }

    protected override void InitState() => shownAt = Clock.UnscaledTime;

    MedalUpgradeWidget BuildUpgrade(string key, int index) =>
        new(Widget.CurrencyKey, key, DelayOfEach * (index + 1)) { IsHurried = () => isHurried.Value, LevelsSince = Widget.UpgradeKeys.Skip(index + 1).Count(later => later == key) };

    MedalUpgradeWidget BuildTogether(KeyValuePair<string, int> won, int index) => new(Widget.CurrencyKey, won.Key, DelayOfEach * (index + 1)) { IsHurried = () => isHurried.Value, Levels = won.Value };
}

public sealed class MedalUpgradesView : AutoView<IMedalUpgradesState>
{
    public ViewPanel upgradesState = new();

    protected override AutoViewEventBinding[] Events => [this.Event("on_click", () => State.OnClick())];
}

/// <summary>An upgrade, and what it has won.</summary>
public sealed record MedalUpgradeWidget(string CurrencyKey, string UpgradeKey, float Delay) : Widget
{
    public int Levels { get; set; } = 1;

    /// <summary>How many the same upgrade has won after it.</summary>
    public int LevelsSince { get; set; }

    /// <summary>He doesn't wait for it any longer.</summary>
    public Func<bool>? IsHurried { get; init; }
}

public sealed class MedalUpgradeState(UpgradesModel upgrades) : ViewState<MedalUpgradeWidget>, IMedalUpgradeState
{
    public override string View => UiConstants.Views.MedalShop.MedalUpgradeView;

    public string CurrencyKey => Widget.CurrencyKey;

    public string UpgradeKey => Widget.UpgradeKey;

    public string UpgradeDisplayKey => Model.UpgradeDisplayKey;

    public float Delay => Widget.Delay;

    public bool IsHurried => Widget.IsHurried?.Invoke() == true;

    public bool IsPercentUpgrade => Model.BoostIsPercent;

    public BigDouble OldValue => Model.BoostValueBefore(Widget.LevelsSince + Widget.Levels);

    public BigDouble NewValue => Model.BoostValueBefore(Widget.LevelsSince);

    UpgradeModel Model => upgrades.Get(Widget.UpgradeKey);
}
