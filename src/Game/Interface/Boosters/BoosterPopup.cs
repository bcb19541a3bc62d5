/*
 * Shows a page that sells the one booster handed over in the flow. The runner pushes the page and
 * waits for it, while the state reads the booster's values from its widget and leaves the sale
 * itself to BoosterSaleState. Once Gems or a film have been granted, that base closes the page and
 * calls Give, which runs the command that takes the booster. The view passes the taps on to the
 * state.
 */
namespace Grellix.Game;

/// <summary>Shows one booster for sale, until its page is closed.</summary>
public readonly record struct BoosterPopupFlow(TimedLimitedBoosterModel Booster) : IFlow;

public sealed class BoosterPopupFlowRunner : IFlowRunner<BoosterPopupFlow>
{
    public async Task Execute(FlowContext context, BoosterPopupFlow flow)
    {
        // The await has to stay inside the using: returning the task directly would end the
        // permission to interrupt as soon as the page is pushed, not when its task completes.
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

public sealed class BoosterPopupState : BoosterSaleState<BoosterPopupWidget>, IBoosterPopupState
{
    public string EventKey => Booster.Key;

    public int CatchingSpeed => Booster.CatchingSpeed;

    public int CargoCapacity => Booster.CargoCapacity;

    public int MoveSpeed => Booster.MoveSpeed;

    public int CatchingRadius => Booster.CatchingRadius;

    protected override TimedLimitedBoosterModel Booster => Widget.Booster;

    /// <summary>It lies in none.</summary>
    protected override int Room => -1;

    /// <summary>
    /// Give still reads the booster from the widget after this has run.
    /// </summary>
    public override void Close() => Widget.OnClose?.Invoke();

    protected override void Give(bool isAdvertWatched)
    {
        // Only a film is reported here. Gems skip this line and reach the command with IsPaid
        // true, a film with IsPaid false.
        if (isAdvertWatched) analytics.Send(new ShowRewardedAnalyticsEvent(Booster.Key, AnalyticsNumbers.Text(Booster.Duration)));
        world.Execute(new TakeBoosterCommand(Booster, IsPaid: !isAdvertWatched));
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
