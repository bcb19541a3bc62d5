namespace Grellix.Game;

/// <summary>Lets the world start slowly after a page of a run. Who is hit meanwhile feels nothing.</summary>
public readonly record struct ResumeWithSlowMotion : IFlow;

public sealed class ResumeWithSlowMotionRunner : IFlowRunner<ResumeWithSlowMotion>
{
    const float Seconds = 1.5f;

    public Task Execute(FlowContext context, ResumeWithSlowMotion flow) => TimeScale.SlowMotion(Seconds).AsTask();
}

static class RunPages
{
    /// <summary>The world stands as long as any page of a run wants it to, so each has a name of its own. Then it starts slowly, if the run goes on.</summary>
    public static async Task WhileItStands(FlowContext context, string name, Func<Task> page)
    {
        TimeScale.Pause(name);
        try
        {
            await page();
        }
        finally
        {
            TimeScale.Resume(name);
        }

        if (World.Default.Get<GameData>().IsPlayingGalaxySkirmora && World.Default.Get<MinigamesModel>().CurrentModel is { IsFinished: false }) await context.InitiateFlow(new ResumeWithSlowMotion(), checkSingle: false);
    }

    /// <summary>What the creature carries, in cells.</summary>
    public static Widget Cargo(IEnumerable<GeneralCurrency> load) => new GridFlowWidget
    {
        Children = [.. load.Where(static held => held.amount > BigDouble.Zero).Select(static held => new MinigameCargoWidget(held))],
        MostPerLine = 4,
        MainAlignment = Alignment.Center,
        CrossAlignment = Alignment.Center,
        Gap = new(16),
    };
}

/// <summary>A page that gives more for a scene or for Tokens. It asks once: a scene that was broken off is spent, and the offer for Tokens with it.</summary>
public abstract class RunOfferState<TWidget> : ViewState<TWidget> where TWidget : Widget
{
    [Inject] protected readonly World world = null!;
    [Inject] protected readonly MinigamesModel minigames = null!;
    [Inject] protected readonly IAdvertising advertising = null!;
    [Inject] protected readonly IAnalytics analytics = null!;
    [Inject] readonly MinigameEventsModel skies = null!;
    [Inject] readonly CurrenciesModel currencies = null!;

    readonly Atom<bool> clickedRv = new(false);
    readonly ChildHolder currencyPanel;

    protected RunOfferState() => currencyPanel = Child(static () => new CurrencyWidget(CurrencyKeys.MinigameReviveToken, null) { WithAddButton = false });

    public bool ClickedRv { get => clickedRv.Value; set => clickedRv.Value = value; }

    public int ReviveTokensRequired => skies.TryFindActive(out var sky) ? PriceIn(sky) : 1;

    public bool HasReviveToken => Tokens.Amount >= ReviveTokensRequired;

    public bool ShowReviveTokenUI => skies.HasReviveTokenCurrentEvent && skies.TryFindActive(out var sky) && PriceIn(sky) > 0;

    public WidgetState CurrencyPanel => currencyPanel.State;

    public MinigameModel Planet => minigames.CurrentModel!;

    CurrencyModel Tokens => currencies.Get(CurrencyKeys.MinigameReviveToken);

    protected abstract int PriceIn(MinigameEventModel sky);

    protected bool IsSceneReady(string placement) => Planet.HasCustomAdUnit ? advertising.IsRewardedAdReady(placement) : advertising.IsRewardedAvailable;

    /// <summary>Shows a scene, and tells whether it was watched to its end.</summary>
    protected void Watch(FlowContext context, string placement, string kind, Action<bool> onEnd)
    {
        if (ClickedRv) return;
        ClickedRv = true;
        context.InitiateFlow(new ShowRewardedAdWithCallbackFlow(new RvAnalyticData(placement, kind, "", false), onEnd), checkSingle: false).Forget();
    }

    /// <summary>What its next level makes of the creature: "14 → 18". Nothing once it is complete.</summary>
    protected string GainOf(HeroParameter parameter) =>
        Planet.GetUpgradeLevel(parameter) < MinigameModel.MaxUpgradeLevel && Planet.GetUpgradeModel(parameter)?.PlayerChange is { } change ? GainTexts.ChangeOf(change) : "";

    /// <summary>Takes upgrades, and the creature shows at once what it has of them.</summary>
    protected void Grow(Action take, params HeroParameter[] parameters)
    {
        var gains = string.Join('\n', parameters.Where(parameter => GainOf(parameter).Length > 0).Select(parameter => $"<sprite name={Planet.GetUpgradeKey(parameter)}> {GainOf(parameter)}"));
        take();
        world.System<MinigamesSystem>().ShowGain(gains).Forget();
    }

    /// <returns>Whether the Tokens are paid.</returns>
    protected bool PayTokens()
    {
        if (ClickedRv || !HasReviveToken) return false;
        Report("revive_token");
        return world.Execute(SpendCurrencyCommand.Tokens(ReviveTokensRequired), false);
    }

    protected void Report(string source) => analytics.Send(new UiInteractionWithTokensAnalyticsEvent(
        "popUp", "mini_game_death", source, "", advertising.IsRewardedAvailable, 1, Tokens.Amount.RoundToIntUnsafe()));
}

/// <summary>How far each upgrade of the run has come.</summary>
public interface IRunUpgrades
{
    /// <summary>Where it runs. At home there may be none.</summary>
    MinigameModel? Planet { get; }

    int CatchingSpeedLevel => Planet?.GetUpgradeLevel(HeroParameter.CatchingSpeed) ?? 0;

    int CatchingRadiusLevel => Planet?.GetUpgradeLevel(HeroParameter.CatchingRadius) ?? 0;

    int RodsCountLevel => Planet?.GetUpgradeLevel(HeroParameter.RodsCount) ?? 0;

    int RodsGroupLevel => Planet?.GetUpgradeLevel(HeroParameter.RodsGroup) ?? 0;

    int MoveSpeedLevel => Planet?.GetUpgradeLevel(HeroParameter.MoveSpeed) ?? 0;

    int HullArmorLevel => Planet?.GetUpgradeLevel(HeroParameter.UnitDamageResist) ?? 0;

    int SlowRodsLevel => Planet?.GetUpgradeLevel(HeroParameter.UnitSlowdownPercent) ?? 0;

    int HullRegenLevel => Planet?.GetUpgradeLevel(HeroParameter.HealthRegen) ?? 0;
}
