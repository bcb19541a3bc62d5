/*
 * Sums up the mines of one construction for its sign in the world and turns the player's taps into
 * commands and flows. The state finds the construction and its mines through Computed values keyed
 * by ConstructionKey, and most other properties are worked out from these when they are read.
 * CurrentAmount and MaxAmount count only mines that NeedToShow lets through, while Collect and
 * OfferAmount go over all mines of the construction. The flows check their own conditions again
 * when they run, so the flags here only decide what the sign offers.
 */
using System.Globalization;

namespace Grellix.Game;

/// <summary>The sign of a building with mines: how much they hold together.</summary>
public sealed record MineWorldWidget(ConstructionUiDynamicData Data) : ConstructionWorldWidget(Data);

public interface IMineWorldState : IViewState
{
    BigDouble CurrentAmount { get; }

    BigDouble MaxAmount { get; }

    /// <summary>What it makes in a minute, or will once it is built.</summary>
    BigDouble Rate { get; }

    BigDouble OfferAmount { get; }

    /// <summary>What runs, or what the player could invest now.</summary>
    BigDouble Invested { get; }

    float InvestmentAmountProgress { get; }

    bool HasNotifier { get; }

    /// <summary>Something waits there that was earned.</summary>
    bool HasReward { get; }

    bool Started { get; }

    bool IsFull { get; }

    /// <summary>Until all is done that was put in. Before, nothing can be taken.</summary>
    int SecondsToFill { get; }

    bool CanSkipByReward { get; }

    /// <summary>What an advert takes off.</summary>
    int SkipSeconds { get; }

    bool CanShowOffer { get; }

    string ConstructionKey { get; }

    string Currency { get; }

    string InvestmentCurrency { get; }

    string LoadedPercent { get; }

    bool CanCollect { get; }

    /// <summary>It can't be built yet.</summary>
    bool IsLocked { get; }

    /// <summary>Its next level can be paid.</summary>
    bool IsPayable { get; }

    /// <summary>It has a next level, and nothing but the money may be missing.</summary>
    bool HasPrice { get; }

    bool IsBuilt { get; }

    int NextLvl { get; }

    /// <summary>It waits for an investment.</summary>
    bool IsIdle { get; }

    /// <summary>Sells the next level.</summary>
    WidgetState BuildButton { get; }

    WidgetState NeededBuilding { get; }

    void Open();

    void SkipByRewarded();

    /// <summary>Something in it can be collected now.</summary>
    bool CanTake { get; }

    void OpenOffer();

    /// <summary>Without opening it.</summary>
    void Collect();
}

public sealed class MineWorldWidgetState : ViewState<MineWorldWidget>, IMineWorldState
{
    [Inject] readonly World world = null!;
    [Inject] readonly BoostConstructionsModel boosts = null!;
    [Inject] readonly NextPurchase purchase = null!;
    [Inject] readonly ProgressUpgradesModel progressUpgrades = null!;
    [Inject] readonly CurrenciesModel currencies = null!;
    [Inject] readonly Features features = null!;
    [Inject] readonly IAdvertising advertising = null!;

    readonly Computed<ConstructionModel?> model;
    readonly Computed<List<MineModel>> mineModels;
    readonly Computed<BigDouble> amountInvested;
    readonly Computed<bool> hasNotifier;
    readonly ChildHolder buildButton, neededBuilding;
    readonly UpgradeConstructionsModel levels;

    public MineWorldWidgetState(ConstructionsModel constructions, UpgradeConstructionsModel levels, MinesModel mines)
    {
        this.levels = levels;
        // Before the first level the price shows whatever else is missing. Once it is built,
        // HasPrice must hold too, so a level held back by anything but money leaves the place
        // empty.
        buildButton = Child(() => (!IsBuilt || HasPrice) && levels.TryGet(ConstructionKey, out var next) ? LevelPrice.Build(world, next, ConstructionKey, "Mine") : new EmptyWidget());
        neededBuilding = Child(() => NeededBuildingWidget.For(Model));
        model = new Computed<ConstructionModel?>(Lifetime, () => constructions.TryGet(ConstructionKey, out var found) ? found : null);
        // Copied into a list, which the sums, the searches and Collect below all walk.
        mineModels = new Computed<List<MineModel>>(Lifetime, () => [.. mines.GetByConstruction(ConstructionKey)]);
        amountInvested = new Computed<BigDouble>(Lifetime, GetAmountInvested);
        hasNotifier = new Computed<bool>(Lifetime, GetHasNotifier);
    }

    public override string? View => Model?.WorldUiTemplate;

    /// <summary>
    /// Null while the construction isn't found. The properties below then treat it as locked and
    /// not built, with 1 as its next level.
    /// </summary>
    public ConstructionModel? Model => model.Value;

    public List<MineModel> MineModels => mineModels.Value;

    public BigDouble CurrentAmount => Sum(static mine => mine.CurrentProductionAmount);

    public BigDouble MaxAmount => Sum(static mine => mine.ProductionCapacity);

    public BigDouble Rate => boosts.Get(ConstructionKey).MinesPerMinute;

    public BigDouble OfferAmount => MineModels.Aggregate(BigDouble.Zero, static (sum, mine) => sum + mine.AdOfferAmount);

    public string InvestmentCurrency => MineModels.Find(static mine => mine.IsStartByInvestment)?.InvestmentCurrency ?? "";

    public BigDouble Invested => amountInvested.Value;

    /// <summary>
    /// The zero test guards the division when no mine is shown. With 30 invested and a MaxAmount of
    /// 120 this is 0.25, which LoadedPercent writes as 25.0 where the culture uses a point.
    /// </summary>
    public float InvestmentAmountProgress => MaxAmount == BigDouble.Zero ? 0 : (amountInvested.Value / MaxAmount).ToFloatUnsafe();

    public string LoadedPercent => (InvestmentAmountProgress * 100).ToString("0.0", CultureInfo.CurrentCulture);

    public bool Started => MineModels.Exists(static mine => mine.IsStarted);

    /// <summary>
    /// Without the first test a construction that shows no mines would count as full, since zero
    /// equals zero.
    /// </summary>
    public bool IsFull => MaxAmount > BigDouble.Zero && CurrentAmount == MaxAmount;

    /// <summary>
    /// Takes the first started mine only. MathF.Round sends halves to the even number, so 2.5
    /// seconds give 2, and 0.5 already gives 0.
    /// </summary>
    public int SecondsToFill => MineModels.Find(static mine => mine.IsStarted) is { } mine ? (int)MathF.Round(mine.TimeLeft.ToFloatUnsafe()) : 0;

    /// <summary>
    /// SkipInvestmentMineByRewardedFlow asks for the toggle and the advert again, since either may
    /// change between showing the button and the tap.
    /// </summary>
    public bool CanSkipByReward => features.IsEnabled(FeatureToggles.SkipInvestmentMineRewarded) && advertising.IsRewardedAvailable && Started && !IsFull;

    public int SkipSeconds => SkippedMine?.SkipSecondsByAd ?? 0;

    public bool CanShowOffer => false;

    public string ConstructionKey => Widget.Data.ConstructionKey;

    /// <summary>
    /// The first mine speaks for all of them; without mines it is empty.
    /// </summary>
    public string Currency => MineModels is [var first, ..] ? first.MinesCurrencyKey ?? "" : "";

    /// <summary>
    /// Narrower than CanTake: one and the same mine must have both flags. Collect goes by CanTake's
    /// test, so it can act while this is false.
    /// </summary>
    public bool CanCollect => MineModels.Exists(static mine => mine is { RVClaimActive: true, CanCollect: true });

    public bool CanTake => MineModels.Exists(static mine => mine.CanCollect);

    public bool HasNotifier => hasNotifier.Value;

    public bool HasReward => progressUpgrades.HasRewardsAt(ConstructionKey);

    /// <summary>
    /// A construction that isn't found counts as locked too.
    /// </summary>
    public bool IsLocked => Model is not { CanBuild: true };

    public bool IsPayable => levels.TryGet(ConstructionKey, out var next) && next.UpgradeAvailability.Type == UpgradeAvailabilityType.Available;

    /// <summary>
    /// Wider than IsPayable by one case: the price stays in sight while only the currency is short.
    /// </summary>
    public bool HasPrice => levels.TryGet(ConstructionKey, out var next) && next.UpgradeAvailability.Type is UpgradeAvailabilityType.Available or UpgradeAvailabilityType.NoEnoughCurrency;

    public bool IsBuilt => Model is { Lvl: > 0 };

    public int NextLvl => Model?.NextLvl ?? 1;

    public bool IsIdle => MineModels.Exists(static mine => mine is { IsActive: true, IsIdle: true });

    public WidgetState BuildButton => buildButton.State;

    public WidgetState NeededBuilding => neededBuilding.State;

    /// <summary>
    /// SkipSeconds and SkipByRewarded both go through this, so the seconds shown belong to the mine
    /// that is skipped.
    /// </summary>
    MineModel? SkippedMine => MineModels.Find(static mine => mine.SkipSecondsByAd != 0);

    public void Collect()
    {
        foreach (var mine in MineModels)
            if (mine.CanCollect) world.Execute(new CollectMinesCommand(mine.Key));
    }

    public void Open()
    {
        if (Model is not null) world.InitiateFlowOfTap(new OpenConstructionFlow(ConstructionKey)).Forget();
    }

    public void SkipByRewarded()
    {
        if (SkippedMine is { } mine) world.InitiateFlowOfTap(new SkipInvestmentMineByRewardedFlow(mine.Key)).Forget();
    }

    public void OpenOffer() => world.InitiateFlowOfTap(new MineAdOfferFlow(Currency, OfferAmount)).Forget();

    /// <summary>
    /// Mines that NeedToShow refuses add nothing, neither to what is held nor to the capacity, so
    /// the two sums stay comparable in IsFull.
    /// </summary>
    BigDouble Sum(Func<MineModel, BigDouble> value)
    {
        var sum = BigDouble.Zero;
        foreach (var mine in MineModels)
            if (ConstructionContentState.NeedToShow(mine))
                sum += value(mine);
        return sum;
    }

    /// <summary>
    /// While an investment mine runs, its own investment is the answer, and whatever was summed up
    /// before it in the loop is dropped. Otherwise this is what could be put in now: money outside
    /// the mines, plus what lies in mines here that make the same currency, up to the joint
    /// investment capacity. With 50 held and 20 in such a mine, a capacity of 60 gives 60, and one
    /// of 100 gives 70.
    /// </summary>
    BigDouble GetAmountInvested()
    {
        // InvestmentCurrency is empty when no mine here starts by investment, so the progress
        // stays at zero as well.
        if (InvestmentCurrency is not { Length: > 0 } currency) return BigDouble.Zero;
        var (held, capacity) = (currencies.Get(currency).AmountWithoutMines, BigDouble.Zero);
        foreach (var mine in MineModels)
        {
            if (mine is { IsStartByInvestment: true, IsStarted: true }) return mine.Data.Investment.Value;
            if (mine.IsStartByInvestment) capacity += mine.MaxInvestmentCapacity;
            // Any mine here that makes the currency counts, even one that takes no investment
            // itself.
            if (mine.MinesCurrencyKey == currency) held += mine.CurrentProductionAmount;
        }

        return BigDouble.Min(held, capacity);
    }

    /// <summary>
    /// A load that could be invested calls only when it is whole. Once a mine runs, the same
    /// progress tells what was put in, so Started has to rule it out.
    /// </summary>
    bool GetHasNotifier() =>
        (!Started && InvestmentAmountProgress >= 1)
        || purchase.CallsTo(ConstructionKey)
        || HasReward;
}

public sealed class MineWorldView : AutoView<IMineWorldState>
{
    public ViewPanel buildButton = new();
    public ViewPanel neededBuilding = new();

    protected override AutoViewVariableBinding[] Variables => [this.Variable("timer", () => State.IsFull)];

    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("open_clicked", () => State.Open()),
        this.Event("collect_clicked", () => State.Collect()),
        this.Event("skip_rewarded", () => State.SkipByRewarded()),
        this.Event("open_offer", () => State.OpenOffer()),
    ];
}
