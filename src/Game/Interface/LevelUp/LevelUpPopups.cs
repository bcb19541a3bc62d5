/*
 * Holds two popups for a new level. The first shows the level and can't be closed for a short
 * time; if a reward waits, it then closes by itself. The second offers two amounts of currency, of
 * which the player takes one, or both after an advert. Its state rolls the amounts once, and Take
 * grants them through a command, reports them and closes the popup. Both states report the end
 * only through their widget's OnClose.
 */
namespace Grellix.Game;

/// <summary>Shows the new level.</summary>
public sealed record LevelUpPopupWidget : Widget
{
    public Action? OnClose { get; set; }
}

public interface ILevelUpPopupState : IViewState
{
    int Level { get; }

    /// <summary>He chooses it next.</summary>
    bool HasReward { get; }

    bool CanClose { get; }

    void Continue();
}

public sealed class LevelUpPopupState : ViewState<LevelUpPopupWidget>, ILevelUpPopupState
{
    const float SecondsUntilItCloses = 1.5f;

    readonly LocationsModel locations;
    readonly GameData gameData;
    readonly Atom<bool> canClose;

    public LevelUpPopupState(LocationsModel locations, GameData gameData)
    {
        (this.locations, this.gameData) = (locations, gameData);
        canClose = new Atom<bool>(Lifetime, false);
    }

    public override string View => UiConstants.Views.LevelUp.Popup;

    public int Level => locations.Current.CurrentLevel;

    public bool HasReward => gameData.HasLevelReward.Value;

    public bool CanClose => canClose.Value;

    /// <summary>
    /// Serves the button, the back action and the timer alike. Before CanClose is set it does
    /// nothing.
    /// </summary>
    public void Continue()
    {
        if (CanClose) Widget.OnClose?.Invoke();
    }

    protected override void InitState()
    {
        // Back goes through Continue too, so it can't skip the waiting time either.
        Context.Route?.OnBack(Lifetime, Continue);
        LetClose().Forget();
    }

    async Task LetClose()
    {
        await Wait.Seconds(SecondsUntilItCloses);
        // The popup may have gone during the wait; then nothing may be set or closed any more.
        if (Lifetime.IsEnded) return;
        // Must come before Continue, which would otherwise refuse. Without a reward the popup
        // stays until the player continues.
        canClose.Value = true;
        if (HasReward) Continue(); // the choice is what he waits for
    }
}

public sealed class LevelUpPopupView : AutoView<ILevelUpPopupState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("continue", () => State.Continue())];
}

/// <summary>Offers two rewards for a level: one of them, or both for an advert.</summary>
public sealed record LevelUpRewardPopupWidget(FlowContext flowContext) : Widget
{
    public Action? OnClose { get; set; }
}

public interface ILevelUpRewardPopupState : IViewState
{
    string Reward1 { get; }

    string Reward2 { get; }

    BigDouble Reward1Amount { get; }

    BigDouble Reward2Amount { get; }

    bool CanWatchRv { get; }

    void GetReward1();

    void GetReward2();

    void GetBothRewardsRv();
}

public sealed class LevelUpRewardPopupState : ViewState<LevelUpRewardPopupWidget>, ILevelUpRewardPopupState
{
    readonly World world;
    readonly IAnalytics analytics;
    readonly CurrenciesModel currencies;
    readonly IAdvertising advertising;
    readonly string placement;
    readonly Drop[] rewards;
    /// <summary>
    /// True while the advert flow runs. It blocks all three choices, so that a single reward can't
    /// be taken alongside both.
    /// </summary>
    bool clickedRv;

    public LevelUpRewardPopupState(World world, IAnalytics analytics, LocationsModel locations, LevelUpRewardsModel levelUpRewards, CurrenciesModel currencies, IAdvertising advertising)
    {
        (this.world, this.analytics, this.currencies, this.advertising) = (world, analytics, currencies, advertising);
        var levelIndex = locations.Current.LevelIndex;
        // Names this offer in analytics, counting from 1: index 4 gives "level_up_5_reward".
        placement = $"level_up_{levelIndex + 1}_reward";
        // Rolled here once, because the getters and Take read the same array. A level without an
        // entry gets two empty drops.
        rewards = levelUpRewards.Current?.Find(levelIndex) is { } found ? [RollAmount(found.First), RollAmount(found.Second)] : [Drop.None, Drop.None];
    }

    public override string View => UiConstants.Views.LevelUp.RewardPopup;

    public string Reward1 => rewards[0].ItemKey ?? "";

    public string Reward2 => rewards[1].ItemKey ?? "";

    public BigDouble Reward1Amount => rewards[0].BigDoubleAmount;

    public BigDouble Reward2Amount => rewards[1].BigDoubleAmount;

    public bool CanWatchRv => advertising.IsRewardedAvailable;

    public void GetReward1()
    {
        if (!clickedRv) Take(0);
    }

    public void GetReward2()
    {
        if (!clickedRv) Take(1);
    }

    public void GetBothRewardsRv()
    {
        if (!clickedRv) WatchAdvert().Forget();
    }

    async Task WatchAdvert()
    {
        clickedRv = true;
        try
        {
            await Widget.flowContext.InitiateFlow(new ShowRewardedAdWithCallbackFlow(new RvAnalyticData(placement, AnalyticConstants.RvTypes.Currency, "", false), watched =>
            {
                // Calls Take directly, for GetReward1 and GetReward2 refuse while clickedRv is
                // set.
                if (watched) Take(0, 1);
            }));
        }
        finally
        {
            // After an advert that was broken off or failed, the player can choose again.
            clickedRv = false;
        }
    }

    /// <summary>
    /// Takes indices into rewards. Take(0, 1) grants both in one command but sends two
    /// transactions, whose names end in "_option_1" and "_option_2".
    /// </summary>
    void Take(params int[] options)
    {
        world.Execute(new GetLevelUpRewardCommand(Array.ConvertAll(options, option => rewards[option])));
        foreach (var option in options)
        {
            var reward = rewards[option];
            analytics.Send(new TransactionEvent(
                TransactionEvent.NewId(), placement, reward.ReportedAmount(), currencies.Get(reward.ItemKey!), placement, $"{placement}_option_{option + 1}"));
        }

        Widget.OnClose?.Invoke();
    }

    /// <summary>What the popup shows is what the player gets.</summary>
    Drop RollAmount(CurrencyDropDef def) => Drop.BigDouble("currency", def.currency, def.TryGetAmountWithGps(currencies));
}

public sealed class LevelUpRewardPopupView : AutoView<ILevelUpRewardPopupState>
{
    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("reward1_icon", () => State.Reward1, CurrencyKeys.Money),
        this.Variable("reward2_icon", () => State.Reward2, CurrencyKeys.HardCurrency),
    ];

    /// <summary>
    /// The first three events reach the state. A tap on the chest only starts its animation and
    /// grants nothing.
    /// </summary>
    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("get_reward_1", () => State.GetReward1()),
        this.Event("get_reward_2", () => State.GetReward2()),
        this.Event("get_both_rewards_rv", () => State.GetBothRewardsRv()),
        this.Event("tap_to_open", () => Element.SetTrigger("OpenChest")),
    ];
}
