namespace Grellix.Game;

/// <summary>A small giant has left a crate.</summary>
public readonly record struct OpenMinigameSupplyDropPopupFlow : IFlow;

/// <summary>In it: get well, or a larger heart. Or both, for a scene or Tokens.</summary>
public sealed record MinigameSupplyDropPopupWidget(FlowContext flowContext) : Widget
{
    public Action? OnClose { get; set; }
}

public interface IMinigameSupplyDropPopupState : IViewState
{
    bool ClickedRv { get; }

    bool IsRewardedAvailable { get; }

    bool ShowReviveTokenUI { get; }

    bool HasReviveToken { get; }

    int ReviveTokensRequired { get; }

    WidgetState CurrencyPanel { get; }

    void Close();

    void Heal();

    void HealthBoost();

    void GetBothRv();

    void TryReviveWithToken();
}

public sealed class MinigameSupplyDropPopupState : RunOfferState<MinigameSupplyDropPopupWidget>, IMinigameSupplyDropPopupState
{
    const string MINIGAME_GET_BOTH_SUPPLY_DROP = "minigame_get_both_supply_drop";

    bool isTaken;

    public override string View => UiConstants.Views.Minigame.MinigameSupplyDropPopupView;

    public bool IsRewardedAvailable => IsSceneReady(MINIGAME_GET_BOTH_SUPPLY_DROP);

    public void Close() => Widget.OnClose?.Invoke();

    public void Heal() => Take(() =>
    {
        Planet.HealHero();
        Planet.OnBoosterHealParticles?.Invoke();
    });

    public void HealthBoost() => Take(Planet.HealthBoost);

    public void GetBothRv() => Watch(Widget.flowContext, MINIGAME_GET_BOTH_SUPPLY_DROP, AnalyticConstants.RvTypes.Booster, GetBoth);

    public void TryReviveWithToken()
    {
        if (!isTaken && PayTokens()) GetBoth(true);
    }

    protected override int PriceIn(MinigameEventModel sky) => sky.EnergyNeededSupplyDrop;

    void GetBoth(bool success)
    {
        if (!success) return;
        Take(() =>
        {
            Planet.HealHero();
            Planet.HealthBoost();
        });
    }

    /// <summary>A second tap, while the page closes, takes nothing more.</summary>
    void Take(Action content)
    {
        if (isTaken) return;
        isTaken = true;
        content();
        Close();
    }
}

public sealed class MinigameSupplyDropPopupView : AutoView<IMinigameSupplyDropPopupState>
{
    public ViewPanel currencyPanel = new();

    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("rv_available", () => State.IsRewardedAvailable),
        this.Variable("show_revive_token_ui", () => State.ShowReviveTokenUI),
    ];

    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("close", () => State.Close()),
        this.Event("heal", () => State.Heal()),
        this.Event("get_both_rv", () => State.GetBothRv()),
        this.Event("hp_boost", () => State.HealthBoost()),
        this.Event("open_supply", () => Element.SetTrigger("OpenSupply")),
        this.Event("try_revive_with_token", () => State.TryReviveWithToken()),
    ];
}

public sealed class OpenMinigameSupplyDropPopupFlowRunner(HeroesModel heroes) : IFlowRunner<OpenMinigameSupplyDropPopupFlow>
{
    public Task Execute(FlowContext context, OpenMinigameSupplyDropPopupFlow flow) => heroes.MinigamePlayer.IsDead
        ? Task.CompletedTask
        : RunPages.WhileItStands(context, "Crate", () => NavigatorRoutes.PushMinigameSupplyDropPopup(context.RootNavigator, context));
}
