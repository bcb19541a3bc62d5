using System.Numerics;

namespace Grellix.Game;

/// <summary>Shows what chance has picked.</summary>
/// <param name="UpgradeKeys">In the order in which they were drawn. One may be there several times.</param>
public readonly record struct OpenMedalUpgradesFlow(string CurrencyKey, string[] UpgradeKeys) : IFlow;

public sealed class OpenMedalUpgradesRunner : IFlowRunner<OpenMedalUpgradesFlow>
{
    public Task Execute(FlowContext context, OpenMedalUpgradesFlow flow) => NavigatorRoutes.PushMedalUpgradesMenu(context.RootNavigator, flow.CurrencyKey, flow.UpgradeKeys);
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

    /// <summary>Chance has picked all of them.</summary>
    bool IsOver { get; }

    void OnClick();
}

public sealed class MedalUpgradesState : ViewState<MedalUpgradesWidget>, IMedalUpgradesState
{
    const int MostPerLine = 3, MostOneByOne = 5;
    const float DelayOfEach = 0.1f, SecondsToSee = 0.5f;
    const float ScaleOfOne = 1.7f, WidthOfOne = 560, HeightOfOne = 620;

    /// <summary>Until the first card stops, and from there to each further one.</summary>
    const float SecondsToFirst = 1.8f, SecondsBetween = 0.35f;

    [Inject] readonly UpgradesModel model = null!;
    [Inject] readonly ISoundEffectService sounds = null!;

    readonly ChildHolder upgrades;
    readonly Atom<bool> isHurried = new(false), isOver = new(false);
    string[] candidates = [];
    double canTapAt;

    public MedalUpgradesState() => upgrades = Child(() =>
    {
        var cards = new GridFlowWidget
        {
            Children = [.. Widget.UpgradeKeys.Length > MostOneByOne ? Widget.UpgradeKeys.CountBy(static key => key).Select(BuildTogether) : Widget.UpgradeKeys.Select(BuildUpgrade)],
            MostPerLine = MostPerLine,
            MainAlignment = Alignment.Center,
            CrossAlignment = Alignment.Center,
            Gap = new(24),
        };
        return Widget.UpgradeKeys.Length > 1 ? cards : new ContainerWidget { Width = WidthOfOne, Height = HeightOfOne, Child = new CompositeTransitionWidget(cards) { Scale = new Vector3(ScaleOfOne) } };
    });

    public override string View => UiConstants.Views.MedalShop.MedalUpgradesView;

    public WidgetState UpgradesState => upgrades.State;

    public bool IsOver => isOver.Value;

    int Cards => Math.Min(Widget.UpgradeKeys.Length, MostOneByOne);

    /// <summary>A second tap on the price doesn't close what nobody has seen yet. While cards still run past, a tap stops them all.</summary>
    public void OnClick()
    {
        if (Clock.UnscaledTime < canTapAt) return;
        if (IsOver) Widget.OnClick?.Invoke();
        else isHurried.Value = true;
    }

    protected override void InitState()
    {
        candidates = [.. model.GetUpgradesBySubcategory(Widget.CurrencyKey)
            .Where(upgrade => upgrade.IsUnlocked && (upgrade.UpgradeAvailability.Type != UpgradeAvailabilityType.AtMaxLvl || Widget.UpgradeKeys.Contains(upgrade.Key))).Select(static upgrade => upgrade.Key)];
        End(Clock.UnscaledTime + (candidates.Length > 1 ? SecondsTo(Cards - 1) : DelayOfEach * Cards)).Forget();
    }

    async Task End(double end)
    {
        canTapAt = Clock.UnscaledTime + SecondsToSee;
        await Wait.Until(() => isHurried.Value || Clock.UnscaledTime >= end);
        isOver.Value = true;
        canTapAt = Math.Max(canTapAt, Clock.UnscaledTime + SecondsToSee);
        sounds.PlayOneShot(SoundKeys.Medal);
    }

    static float SecondsTo(int index) => SecondsToFirst + SecondsBetween * Math.Min(index, MostOneByOne - 1);

    MedalUpgradeWidget BuildUpgrade(string key, int index) => Build(key, index) with { LevelsSince = Widget.UpgradeKeys.Skip(index + 1).Count(later => later == key) };

    MedalUpgradeWidget BuildTogether(KeyValuePair<string, int> won, int index) => Build(won.Key, index) with { Levels = won.Value };

    MedalUpgradeWidget Build(string key, int index) => new(Widget.CurrencyKey, key, DelayOfEach * (index + 1)) { Candidates = candidates, SecondsToStop = SecondsTo(index), IsHurried = () => isHurried.Value };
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

    /// <summary>Among these chance has picked it. They run past before it stops.</summary>
    public string[] Candidates { get; init; } = [];

    public float SecondsToStop { get; init; }

    /// <summary>He doesn't wait for it any longer.</summary>
    public Func<bool>? IsHurried { get; init; }
}

public sealed class MedalUpgradeState(UpgradesModel upgrades, ISoundEffectService sounds) : ViewState<MedalUpgradeWidget>, IMedalUpgradeState
{
    /// <summary>So many run past, and the more this is, the longer the last ones stand.</summary>
    const int Passing = 18;
    const double Braking = 2.5;

    /// <summary>How many still come before it stops.</summary>
    readonly Atom<double> left = new(0);

    public override string View => UiConstants.Views.MedalShop.MedalUpgradeView;

    public string CurrencyKey => Widget.CurrencyKey;

    public string UpgradeKey => Widget.UpgradeKey;

    public string UpgradeDisplayKey => Model.UpgradeDisplayKey;

    public float Delay => Widget.Delay;

    public bool IsHurried => Widget.IsHurried?.Invoke() == true;

    public bool IsDrawn => left.Value == 0 || IsHurried;

    public string PassingKey => KeyAt(Math.Ceiling(left.Value));

    public string ComingKey => KeyAt(Math.Ceiling(left.Value) - 1);

    public float Passed => IsDrawn ? 0 : (float)(Math.Ceiling(left.Value) - left.Value);

    public string OldValue => Values.Now;

    public string NewValue => Values.Next;

    (string Now, string Next) Values => GainTexts.NumbersOf(Model, -Widget.LevelsSince - Widget.Levels, -Widget.LevelsSince);

    UpgradeModel Model => upgrades.Get(Widget.UpgradeKey);

    protected override void InitState()
    {
        if (Widget.Candidates.Length < 2) return; // there is nothing to be drawn
        var start = Clock.UnscaledTime;
        left.Value = Passing;
        Frame.On(FrameStep.Interface, Lifetime, () =>
        {
            if (IsDrawn) return;
            left.Value = Passing * Math.Pow(1 - Math.Min((Clock.UnscaledTime - start) / Widget.SecondsToStop, 1), Braking);
            if (IsDrawn) sounds.PlayOneShot(SoundKeys.Card);
        });
    }

    /// <param name="before">So many come after it until the end.</param>
    string KeyAt(double before)
    {
        var place = Array.IndexOf(Widget.Candidates, UpgradeKey);
        return IsDrawn || place < 0 ? UpgradeDisplayKey : upgrades.Get(Widget.Candidates[(place + Math.Max((int)before, 0)) % Widget.Candidates.Length]).UpgradeDisplayKey;
    }
}
