namespace Grellix.Game;

/// <summary>Shows one booster for sale, until its page is closed.</summary>
public readonly record struct BoosterPopupFlow(TimedLimitedBoosterModel Booster) : IFlow;

public sealed class BoosterPopupFlowRunner : IFlowRunner<BoosterPopupFlow>
{
    public async Task Execute(FlowContext context, BoosterPopupFlow flow)
    {
        using (context.AllowFlowInterruption(this)) await NavigatorRoutes.PushBoosterPopup(context.RootNavigator, flow.Booster);
    }
}

/// <summary>Offers a booster, for Gems or a short film.</summary>
public sealed record BoosterPopupWidget(TimedLimitedBoosterModel Booster) : Widget
{
    public Action? OnClose { get; set; }
}

public interface IBoosterPopupState : IViewState
{
    string EventKey { get; }

    int Duration { get; }

    float Price { get; }

    bool CanPay { get; }

    bool IsRewardVideoAvailable { get; }

    int CatchingSpeed { get; }

    int CargoCapacity { get; }

    int MoveSpeed { get; }

    int CatchingRadius { get; }

    /// <summary>The key of its name and description.</summary>
    string BoosterKey { get; }

    string Icon { get; }

    void Close();

    void StartPurchase();

    void WatchVideo();
}

public sealed class BoosterPopupState : ViewState<BoosterPopupWidget>, IBoosterPopupState
{
    const int NoRoom = -1;

    [Inject] readonly CurrenciesModel currencies = null!;
    [Inject] readonly World world = null!;
    [Inject] readonly IAdvertising advertising = null!;
    [Inject] readonly IAnalytics analytics = null!;

    BoosterSale? sale;

    public override string View => BoosterSale.TemplateOf(Booster);

    public string EventKey => Booster.Key;

    public int Duration => Booster.Duration;

    public float Price => Booster.HardCurrencyPrice;

    public bool CanPay => currencies.Get(CurrencyKeys.HardCurrency).Amount >= Price;

    public bool IsRewardVideoAvailable => advertising.IsRewardedAvailable;

    public int CatchingSpeed => Booster.CatchingSpeed;

    public int CargoCapacity => Booster.CargoCapacity;

    public int MoveSpeed => Booster.MoveSpeed;

    public int CatchingRadius => Booster.CatchingRadius;

    public string BoosterKey => Booster.Key;

    public string Icon => Booster.Icon;

    TimedLimitedBoosterModel Booster => Widget.Booster;

    public void Close() => Widget.OnClose?.Invoke();

    public void StartPurchase() => sale?.StartPurchase();

    public void WatchVideo() => sale?.WatchVideo();

    protected override void InitState()
    {
        Context.Route?.OnBack(Lifetime, Close);
        sale = new BoosterSale(world, Booster, Take);
        analytics.Send(new BoosterAnalyticsEvent("booster_popup", NoRoom, advertising.IsRewardedAvailable));
    }

    void Take(bool isAdvertWatched)
    {
        var (booster, isAvailable) = (Booster, IsRewardVideoAvailable);
        if (isAdvertWatched) analytics.Send(new ShowRewardedAnalyticsEvent(booster.Key, AnalyticsNumbers.Text(booster.Duration)));
        Close();
        world.Execute(new TakeBoosterCommand(booster, IsPaid: !isAdvertWatched));
        analytics.Send(new BoosterAnalyticsEvent("booster_activated", NoRoom, isAvailable, booster.Key, BoosterSale.TypeOf(isAdvertWatched)));
    }
}

public sealed class BoosterPopupView : AutoView<IBoosterPopupState>
{
    protected override AutoViewVariableBinding[] Variables => [this.Variable("cost", () => State.Price, 5)];

    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("close", () => State.Close()),
        this.Event("purchase", () => State.StartPurchase()),
        this.Event("watch", () => State.WatchVideo()),
    ];
}
