/*
 * Lets the player take one thing from a crate, a heal or an upgrade in its place, or a larger
 * heart, or both for a rewarded scene or Tokens. The flow runner opens the page through
 * RunPages.WhileItStands, so the world is paused until it closes. InitState decides once whether
 * the first choice is a heal or an upgrade, and both the texts and the rewards read that decision.
 * Heal, HealthBoost and GetBoth all end in Take, which lets one reward through and then closes the
 * page.
 */
namespace Grellix.Game;

/// <summary>A small giant has left a crate.</summary>
public readonly record struct OpenMinigameSupplyDropPopupFlow : IFlow;

/// <summary>In it: get well, or a larger heart. Or both, for a scene or Tokens. Who is well finds an upgrade in place of the first.</summary>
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

    /// <summary>An upgrade lies in it in place of health.</summary>
    bool HasUpgrade { get; }

    /// <summary>Which one, or nothing.</summary>
    string UpgradeKey { get; }

    /// <summary>What that one is now, and will be.</summary>
    string UpgradeGain { get; }

    /// <summary>The same of the larger heart.</summary>
    string HeartGain { get; }

    void Close();

    void Heal();

    void HealthBoost();

    void GetBothRv();

    void TryReviveWithToken();
}

public sealed class MinigameSupplyDropPopupState : RunOfferState<MinigameSupplyDropPopupWidget>, IMinigameSupplyDropPopupState
{
    const string MINIGAME_GET_BOTH_SUPPLY_DROP = "minigame_get_both_supply_drop";

    /// <summary>Who has lost less of his health needs no more.</summary>
    const float Hurt = 0.75f;

    [Inject] readonly HeroesModel heroes = null!;

    /// <summary>
    /// Null means that the first choice heals. Only InitState sets it, so the upgrade named on the
    /// page is the one TakeFirst applies.
    /// </summary>
    HeroParameter? upgrade;
    bool isTaken;

    public override string View => UiConstants.Views.Minigame.MinigameSupplyDropPopupView;

    /// <summary>
    /// This covers the scene alone. The Tokens have their own conditions in ShowReviveTokenUI and
    /// PayTokens.
    /// </summary>
    public bool IsRewardedAvailable => Planet.HasFilmForMore && IsSceneReady(MINIGAME_GET_BOTH_SUPPLY_DROP);

    public bool HasUpgrade => upgrade is not null;

    public string UpgradeKey => upgrade is { } parameter ? Planet.GetUpgradeKey(parameter) : "";

    public string UpgradeGain => upgrade is { } parameter ? GainOf(parameter) : "";

    public string HeartGain => GainOf(HeroParameter.Health);

    public void Close() => Widget.OnClose?.Invoke();

    public void Heal() => Take(() =>
    {
        // A heal raises no level, so Grow gets an empty list and has no gain to show. The
        // particles stand in for it.
        Grow(TakeFirst, upgrade is { } first ? [first] : []);
        if (upgrade is null) Planet.OnBoosterHealParticles?.Invoke();
    });

    public void HealthBoost() => Take(() => Grow(Planet.HealthBoost, HeroParameter.Health));

    public void GetBothRv() => Watch(Widget.flowContext, MINIGAME_GET_BOTH_SUPPLY_DROP, AnalyticConstants.RvTypes.Booster, GetBoth);

    public void TryReviveWithToken()
    {
        // isTaken is asked before PayTokens, because Take would drop a second reward after the
        // Tokens had been spent.
        if (!isTaken && PayTokens()) GetBoth(true);
    }

    protected override int PriceIn(MinigameEventModel sky) => sky.EnergyNeededSupplyDrop;

    protected override void InitState()
    {
        // With 200 health at most, 149 leaves upgrade null and the crate heals, while exactly 150
        // goes on to the upgrade.
        if (heroes.MinigamePlayer is var hero && hero.CurrentHealth < hero.Health * Hurt) return;
        // Only upgrades below the top level are drawn from. If none is left, upgrade stays null
        // and even a healthy creature is offered the heal.
        var open = Array.FindAll(Planet.UpgradesList, parameter => Planet.GetUpgradeLevel(parameter) < MinigameModel.MaxUpgradeLevel);
        if (open.Length > 0) upgrade = open[Chance.Whole(0, open.Length)];
    }

    void TakeFirst()
    {
        if (upgrade is { } parameter) Planet.ExecuteUpgradeOperation(parameter);
        else Planet.HealHero();
    }

    /// <summary>
    /// Runs as the callback of the scene, and directly with true once Tokens are paid. After a
    /// broken-off scene nothing is taken and the page stays open, so Heal and HealthBoost still
    /// work.
    /// </summary>
    void GetBoth(bool success)
    {
        if (!success) return;
        Planet.HasWatchedForMore = true;
        // Both rewards go into one Grow inside one Take. Two calls of Take would lose the second,
        // since the first sets isTaken.
        Take(() => Grow(() =>
        {
            TakeFirst();
            Planet.HealthBoost();
        }, upgrade is { } first ? [first, HeroParameter.Health] : [HeroParameter.Health]));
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
        this.Variable("upgrade_about", () => State.UpgradeKey is { Length: > 0 } key ? $"STARS_ABOUT_{key}" : "", ""),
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

public sealed class OpenMinigameSupplyDropPopupFlowRunner(HeroesModel heroes, MinigamesModel minigames) : IFlowRunner<OpenMinigameSupplyDropPopupFlow>
{
    /// <summary>
    /// A dead creature, or a run that is absent or finished, gets no page, and the world is not
    /// paused for it.
    /// </summary>
    public Task Execute(FlowContext context, OpenMinigameSupplyDropPopupFlow flow) => heroes.MinigamePlayer.IsDead || minigames.CurrentModel is not { IsFinished: false }
        ? Task.CompletedTask
        : RunPages.WhileItStands(context, "Crate", () => NavigatorRoutes.PushMinigameSupplyDropPopup(context.RootNavigator, context));
}
