/*
 * Drives the page of a single mine: the state reads the model, works out progress and prices, and
 * turns the view's events into commands and flows. The view hands most of the model's values on as
 * variables without change. Skips and both videos end in callbacks that look at the mine again
 * before they execute, because it runs on while a price or an advert is open. A finished quest
 * that pays the mine's currency takes the place of the skip price: doneQuest feeds RewardAmount,
 * SkipCurrency and ClaimReward.
 */
using System.Globalization;

namespace Grellix.Game;

/// <summary>One mine: how full it is, and all that can be done with it.</summary>
/// <param name="ConstructionKey">The key of the mine, in spite of its name.</param>
public sealed record MinesWidget(string ConstructionKey) : Widget;

public interface IMinesState : IViewState
{
    MineModel Model { get; }

    /// <summary>Of the whole mine, 1 being full.</summary>
    float Progress { get; }

    string Percent { get; }

    float InvestmentAmountProgress { get; }

    string LoadedPercent { get; }

    int SecondsToFill { get; }

    string? SkipCurrency { get; }

    /// <summary>So much of the same a finished quest pays. It is offered before a shorter wait.</summary>
    BigDouble RewardAmount { get; }

    /// <summary>He has taken it while the page was open.</summary>
    bool HasClaimed { get; }

    /// <summary>What the mine takes is coming in.</summary>
    bool HasReagentIncome { get; }

    /// <summary>One rewarded video makes it full.</summary>
    bool CanCollectWithRV { get; }

    bool RVAvailable { get; }

    void Collect();

    void CollectWithRV();

    void StartMine(bool takesHalf);

    void SkipMine();

    /// <summary>What the price of a skip still lacks.</summary>
    void SayMissing();

    void ClaimReward();

    void SkipTimeWithRV();
}

public sealed class MinesState : ViewState<MinesWidget>, IMinesState
{
    readonly World world;
    readonly MinesModel mines;
    readonly IAdvertising advertising;
    readonly IAnalytics analytics;
    readonly Computed<MineModel> model;
    readonly Computed<QuestModel?> doneQuest;
    /// <summary>
    /// Set by ClaimReward and never set back, so the page still knows of the claim when doneQuest
    /// no longer finds the quest.
    /// </summary>
    readonly Atom<bool> hasClaimed = new(false);

    [Inject] readonly QuestsModel quests = null!;
    [Inject] readonly QuestGoalsModel goals = null!;

    public MinesState(World world, MinesModel mines, IAdvertising advertising, IAnalytics analytics)
    {
        this.world = world;
        this.mines = mines;
        this.advertising = advertising;
        this.analytics = analytics;
        model = new Computed<MineModel>(Lifetime, () => mines.Get(Widget.ConstructionKey));
        // The first quest that can be handed in anywhere and pays some of this mine's currency.
        // One that pays only other currencies comes to zero in PaidBy and is passed over.
        doneQuest = new Computed<QuestModel?>(Lifetime, () => quests.AllValues.Find(quest => goals.Get(quest.QuestKey).CanHandInAnywhere && PaidBy(quest) > BigDouble.Zero));
    }

    /// <summary>
    /// An active video claim replaces the mine's own template with the timer view.
    /// </summary>
    public override string View => Model.RVClaimActive ? UiConstants.Views.Mines.TimerBasedMinesView : Model.UiTemplate;

    public MineModel Model => model.Value;

    public float Progress => Model.Progress.ToFloatUnsafe();

    public string Percent => AsPercent(Progress);

    /// <summary>
    /// The zero test guards the division. 45 invested in a capacity of 60 give 0.75, which
    /// LoadedPercent writes as 75.00 where the culture uses a point.
    /// </summary>
    public float InvestmentAmountProgress => Model.MinesCapacity == BigDouble.Zero ? 0 : (Model.AmountInvested / Model.MinesCapacity).ToFloatUnsafe();

    public string LoadedPercent => AsPercent(InvestmentAmountProgress);

    public int SecondsToFill => (int)MathF.Round(Model.TimeLeft.ToFloatUnsafe());

    /// <summary>
    /// Null while a finished quest is on offer, which keeps the skip price back, and also when the
    /// mine has no price. Of a price in several currencies only the first key is named.
    /// </summary>
    public string? SkipCurrency => doneQuest.Value is null ? Model.SkipPrice?.Keys.FirstOrDefault() : null;

    public BigDouble RewardAmount => doneQuest.Value is { } quest ? PaidBy(quest) : BigDouble.Zero;

    public bool HasClaimed => hasClaimed.Value;

    /// <summary>
    /// Only the first mine found that makes the needed currency is asked. If that one stands at a
    /// rate of zero, a second one that produces doesn't count.
    /// </summary>
    public bool HasReagentIncome => Model.IsStartByInvestment
        && mines.Values.Find(mine => mine.MinesCurrencyKey == Model.InvestmentCurrency) is { } source && source.ProductionRate != BigDouble.Zero;

    /// <summary>
    /// Strictly less: with a skip of 300 seconds, 299 left will do and 300 won't.
    /// </summary>
    public bool CanCollectWithRV => Model.TimeLeft < Model.RVSkipTime;

    public bool RVAvailable => advertising.IsRewardedAvailable;

    /// <summary>
    /// Asked twice by SkipMine, before the price is shown and again in its callback, so both must
    /// keep to the same rule.
    /// </summary>
    bool IsSkippable => Model is { IsStarted: true, IsFull: false, CanSkip: true };

    string Resource => Model.MinesCurrencyKey!;

    public void Collect()
    {
        if (Model.CanCollect) world.Execute(new CollectMinesCommand(Model.Key));
    }

    public void StartMine(bool takesHalf)
    {
        // A mine that runs or can't start is turned away here, and StartMineFlow tests the same
        // again after its question. With takesHalf true that flow doesn't ask about a small load.
        if (Model is { IsIdle: true, CanStart: true }) world.InitiateFlowOfTap(new StartMineFlow(Model.Key, takesHalf)).Forget();
    }

    public void SkipMine()
    {
        // A mine without a current price goes on with an empty one. The command is left to Skip,
        // which is handed over as the step that follows the purchase.
        if (IsSkippable) CostPrices.Buy(world, Model.Key, Model.CurrentSkipPrice ?? [], Skip, withTopUp: true);

        // He may think about the price until it is full.
        void Skip()
        {
            if (IsSkippable) world.Execute(new SkipMineCommand(Model.Key));
        }
    }

    public void SayMissing()
    {
        // Without a buy callback nothing can be skipped from here, however the player answers. No
        // price means nothing to say.
        if (Model.CurrentSkipPrice is { } price) CostPrices.Buy(world, Model.Key, price, buy: null, withTopUp: true, saysMissing: true);
    }

    public void ClaimReward()
    {
        // The quest is held in a local, so its key stays valid for the claim even if doneQuest
        // changes in between.
        if (doneQuest.Value is not { } quest) return;
        hasClaimed.Value = true;
        world.Claim(quest.QuestKey);
    }

    // The popup may be closed before the video ends, and the mine may be collected or full by then.
    public void CollectWithRV() => ShowVideo(new RvAnalyticData("farm_reward_multiply", "currency", Resource, false), Model, mine =>
    {
        if (!mine.CanCollect) return;
        // Goes before the command, because MultipliedAmount reads the amount that the command is
        // about to collect.
        analytics.Send(new ShowRewardedAnalyticsEvent(mine.MinesCurrencyKey, MultipliedAmount(mine)));
        world.Execute(new CollectMinesWithRVCommand(mine));
    });

    public void SkipTimeWithRV() => ShowVideo(new RvAnalyticData("farm_timer_speedup", "speed_up", "time", false), Model, mine =>
    {
        // An idle mine has no running time to shorten, so neither the event nor the command goes
        // out.
        if (mine.IsIdle) return;
        analytics.Send(new ShowRewardedAnalyticsEvent("time", AnalyticsNumbers.Text(mine.RVSkipTime)));
        world.Execute(new SkipMineTimeCommand(mine));
    });

    /// <summary>Tells the analytics whenever a video begins to be offered.</summary>
    protected override void InitState()
    {
        // Only the turn to true is reported. This offer needs CanCollect to be false and the next
        // one needs it to be true, so the two are never on offer together.
        Reaction.On(Lifetime, () => RVAvailable && Model is { RVSkipTime: > 0, RVSkipAvailable: true, CanCollect: false }, isOffered =>
        {
            if (isOffered) analytics.Send(new AdChestAppearAnalyticsEvent("time", AnalyticsNumbers.Text(Model.RVSkipTime)));
        });
        Reaction.On(Lifetime, () => RVAvailable && Model is { RVMultiplier: > 1, RVMultiplierAvailable: true, CanCollect: true }, isOffered =>
        {
            if (isOffered) analytics.Send(new AdChestAppearAnalyticsEvent(Resource, MultipliedAmount(Model)));
        });
    }

    /// <summary>
    /// The mine is the one that was Model at the tap, and the reward runs on it only if the video
    /// was watched. The task is dropped, so callers go on at once.
    /// </summary>
    void ShowVideo(RvAnalyticData data, MineModel mine, Action<MineModel> reward) => _ = world.InitiateFlowOfTap(new ShowRewardedAdWithCallbackFlow(data, isWatched =>
    {
        if (isWatched) reward(mine);
    }));

    /// <summary>
    /// Only the first reward in the mine's currency counts: a quest that pays 5 and then 7 of it
    /// gives 5.
    /// </summary>
    BigDouble PaidBy(QuestModel quest) => quest.DropRewards.Select(world.Describe).FirstOrDefault(reward => reward.Key == Model.MinesCurrencyKey).Amount;

    /// <summary>
    /// The cast to long cuts the fraction off: 10.7 with a multiplier of 2 is 21.4 and is reported
    /// as 21.
    /// </summary>
    static string MultipliedAmount(MineModel mine) => AnalyticsNumbers.Text((long)(mine.CurrentAmount.ToDoubleUnsafe() * mine.RVMultiplier));

    static string AsPercent(float share) => (share * 100).ToString("0.00", CultureInfo.CurrentCulture);
}

public sealed class MinesView : AutoView<IMinesState>
{
    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("construction_key", () => State.Model.Key),
        this.Variable("currency", () => State.Model.MinesCurrencyKey),
        this.Variable("is_investment", () => State.Model.IsStartByInvestment),
        this.Variable("investment_currency", () => State.Model.InvestmentCurrency ?? ""),
        this.Variable("max_amount", () => State.Model.MaxAmount),
        this.Variable("capacity", () => State.Model.MinesCapacity),
        this.Variable("amount_invested", () => State.Model.AmountInvested),
        this.Variable("current_amount", () => State.Model.CurrentAmount),
        this.Variable("can_collect", () => State.Model.CanCollect),
        this.Variable("can_start", () => State.Model.CanStart),
        this.Variable("is_locked", () => State.Model.IsLocked),
        this.Variable("currency_icon", () => State.Model.CurrencyIcon),
        this.Variable("is_full", () => State.Model.IsFull),
        this.Variable("mine_started", () => State.Model.IsStarted),
        this.Variable("title_key", () => State.Model.TitleKey),
        this.Variable("skip_amount", () => State.Model.CrystalSkipAmount),
        this.Variable("can_skip", () => State.Model.CanSkip),
        this.Variable("skip_time_seconds", () => State.Model.RVSkipTime),
        this.Variable("rv_skip_available", () => State.Model.RVSkipAvailable),
        this.Variable("rv_multiplier", () => State.Model.RVMultiplier),
        this.Variable("rv_multiplier_available", () => State.Model.RVMultiplierAvailable),
    ];

    /// <summary>
    /// start_mine and start_half reach the same method and differ only in the flag that
    /// StartMineFlow gets.
    /// </summary>
    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("collect", () => State.Collect()),
        this.Event("collect_with_rv", () => State.CollectWithRV()),
        this.Event("start_mine", () => State.StartMine(takesHalf: false)),
        this.Event("start_half", () => State.StartMine(takesHalf: true)),
        this.Event("skip_mine", () => State.SkipMine()),
        this.Event("say_missing", () => State.SayMissing()),
        this.Event("claim_reward", () => State.ClaimReward()),
        this.Event("skip_time_with_rv", () => State.SkipTimeWithRV()),
    ];
}
