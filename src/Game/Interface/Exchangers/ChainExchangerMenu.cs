/*
 * Shows a chain of exchanges in a popup: the steps in a scrolling list, counters for the
 * currencies they involve, and buttons to trade or to skip. The flow pushes the menu, whose popup
 * holds ChainExchangerWidget. Its state builds the list and the buttons from the exchanger that
 * the key names, and each step builds its own costs and rewards from that same exchanger. A press
 * runs a command on the world and then scrolls to the step that is current by then. The views read
 * their values through the state interfaces.
 */
using System.Collections.Immutable;
using System.Globalization;

namespace Grellix.Game;

/// <summary>Opens the steps of a trader.</summary>
public readonly record struct OpenChainExchangerMenuFlow(string ChainExchangerKey) : IFlow;

public sealed class OpenChainExchangerMenuFlowRunner : IFlowRunner<OpenChainExchangerMenuFlow>
{
    public Task Execute(FlowContext context, OpenChainExchangerMenuFlow flow) => NavigatorRoutes.PushChainExchangerMenu(context.RootNavigator, flow.ChainExchangerKey);
}

/// <summary>A trader who has a new offer for each that was taken, until he begins anew.</summary>
public sealed record ChainExchangerMenuWidget(string ChainExchangerKey) : Widget
{
    public Action? OnClose { get; set; }
}

public sealed class ChainExchangerMenuState : BuildState<ChainExchangerMenuWidget>
{
    protected override Widget Build(BuildContext context) =>
        new PopupWidget($"CONSTRUCTION_{Widget.ChainExchangerKey}") { OnClose = Widget.OnClose, Content = new ChainExchangerWidget(Widget.ChainExchangerKey) };
}

public sealed record ChainExchangerWidget(string ChainExchangerKey) : Widget;

public interface IChainExchangerState : IViewState
{
    WidgetState ButtonsState { get; }

    WidgetState ContentState { get; }

    int SecondsUntilReset { get; }
}

public sealed class ChainExchangerState : ViewState<ChainExchangerWidget>, IChainExchangerState
{
    /// <summary>
    /// FramesToAppear limits how often ShowCurrent tries to reach a step, one try per frame.
    /// </summary>
    const int MostCounters = 4, CountersPerLine = 2, FramesToAppear = 20;
    const float ScrollSeconds = 0.6f, RoomAbove = 260;

    readonly ChainExchangersModel exchangers;
    readonly HeroesModel heroes;
    readonly CurrenciesModel currencies;
    readonly World world;
    readonly ISoundEffectService sounds;
    /// <summary>
    /// Shared by the list that BuildContent makes and by ShowCurrent, which moves it.
    /// </summary>
    readonly ScrollController scrolling = new();
    readonly ChildHolder buttons, content;

    public ChainExchangerState(ChainExchangersModel exchangers, HeroesModel heroes, CurrenciesModel currencies, World world, ISoundEffectService sounds)
    {
        (this.exchangers, this.heroes, this.currencies, this.world, this.sounds) = (exchangers, heroes, currencies, world, sounds);
        buttons = Child(BuildButtons);
        content = Child(BuildContent);
    }

    public override string View => UiConstants.Views.ChainExchangers.ChainExchangerView;

    public WidgetState ButtonsState => buttons.State;

    public WidgetState ContentState => content.State;

    /// <summary>
    /// A negative rest is shown as 0.
    /// </summary>
    public int SecondsUntilReset => Math.Max(0, Exchanger.SecondsUntilReset);

    ChainExchangerModel Exchanger => exchangers.Get(Widget.ChainExchangerKey);

    protected override void InitState() => ShowCurrent().Forget();

    /// <summary>
    /// Without a further exchange there are no buttons at all. The one for skipping is there only
    /// while another step follows, and it can't be pressed while CanBeSkipped is false.
    /// </summary>
    Widget BuildButtons() => !Exchanger.CanExchangeFurther
        ? new EmptyWidget()
        : new RowWidget
        {
            Children =
            [
                BuildTrade(),
                .. Exchanger.HasFurther
                    ? (Widget[])[new CostEntitledButtonWidget(Exchanger.SkipCost, "Skip") { ViewReference = UiConstants.Views.ChainExchangers.ChainExchangerResetButtonView, Interactable = Exchanger.CanBeSkipped, OnBuy = Skip }]
                    : [],
            ],
            CrossAlignment = Alignment.Center,
            Gap = 30,
        };

    /// <summary>Its row names the price, so the button only says what is missing.</summary>
    CostEntitledButtonWidget BuildTrade()
    {
        // What is missing is rounded up: at a price of 100 with 37.5 in hand it says 63, and a
        // lack of 0.2 still reads as 1, not as nothing. The current index must point at a step
        // here; BuildButtons asks for this button only while CanExchangeFurther holds.
        var missing = Exchanger.GetCost(Exchanger.Def.exchanges[Exchanger.CurrentExchangeIndex]).Where(price => !currencies.Get(price.Key).IsEnough(price.Value))
            .Select(price => $"{BigString.ToString(BigDouble.Ceiling(price.Value - currencies.Get(price.Key).Amount))}<sprite name={price.Key}>").ToList();
        // The button gets an empty price, so the cost is left to the command that Exchange runs,
        // and whether it can be pressed comes from CanExchange alone.
        return new(ImmutableDictionary<string, BigDouble>.Empty, "Exchange")
        {
            ViewReference = UiConstants.Views.ChainExchangers.ChainExchangerTradeButtonView,
            Interactable = Exchanger.CanExchange,
            OpenTopUpIfNotEnough = false,
            Lacks = missing.Count == 0 ? "" : string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize("PRICE_MISSING"), string.Join("  ", missing)),
            OnBuy = Exchange,
        };
    }

    /// <summary>The last step stands at the top. Later ones that ask for what the player has never seen come when it is their turn.</summary>
    ColumnWidget BuildContent()
    {
        // With the current index at 2, steps 0 to 2 stay in any case, and step 3 only if each
        // currency it asks for is known. A step that costs nothing passes too. Since hidden steps
        // leave gaps, a place in this list isn't the step's index, which is therefore looked up
        // again in the definition below.
        var steps = Exchanger.Def.exchanges.Where((step, index) => index <= Exchanger.CurrentExchangeIndex || CostsOf(step).All(key => currencies.Get(key).IsKnown)).ToList();
        // Rewards come before costs, and each currency counts once: rewards A and B with costs B,
        // C, D and E give counters for A, B, C and D.
        var counted = steps.SelectMany(static step => step.reward.Keys).Concat(steps.SelectMany(CostsOf)).Distinct().Take(MostCounters);
        return new ColumnWidget
        {
            Children =
            [
                new GridFlowWidget { Children = [.. counted.Select(static key => new CurrencyWidget(key, null))], MostPerLine = CountersPerLine, CrossAlignment = Alignment.Center, MainAlignment = Alignment.Center, Gap = new(16) },
                new ScrollGridWidget
                {
                    Children = [.. Enumerable.Reverse(steps).Select(step => Exchanger.Def.exchanges.IndexOf(step)).Select(index => new ChainExchangerItemWidget(Widget.ChainExchangerKey, index) { Key = KeyOf(index) })],
                    MostPerLine = 1,
                    CrossAlignment = Alignment.Center,
                    Gap = new(0, 18),
                    Controller = scrolling,
                },
            ],
            CrossAlignment = Alignment.Stretch,
            CrossSize = AxisSize.Greatest,
            Gap = 22,
        };
    }

    void Exchange()
    {
        // Asked again at the press, because Interactable holds what was true when the button was
        // built.
        if (!Exchanger.CanExchange) return;
        world.Execute(new ExchangeChainCurrencyCommand(Exchanger.Key, heroes.LocationPlayer.Guid));
        sounds.PlayOneShot(SoundKeys.Swapped);
        ShowCurrent().Forget();
    }

    void Skip()
    {
        if (!Exchanger.CanBeSkipped) return;
        world.Execute(new SkipResetChainExchangerCommand(Exchanger.Key));
        ShowCurrent().Forget();
    }

    /// <summary>
    /// Waits a frame before each try, since the list may not have the step yet, and checks Lifetime
    /// again because it can end during that wait. The index is read anew each time, so a try goes
    /// to the step that is current then. It gives up silently after the last frame.
    /// </summary>
    async Task ShowCurrent()
    {
        for (var i = 0; i < FramesToAppear && !Lifetime.IsEnded; i++)
        {
            await Wait.NextFrame();
            if (!Lifetime.IsEnded && scrolling.ScrollTo(KeyOf(Exchanger.CurrentExchangeIndex), ScrollSeconds, RoomAbove)) return;
        }
    }

    /// <summary>
    /// Takes the keys of fixed and dynamic costs together. One that is in both comes twice, which
    /// is why the counters use Distinct.
    /// </summary>
    static IEnumerable<string> CostsOf(ExchangeDef step) => step.cost.Keys.Concat(step.costDynamic.Keys);

    /// <summary>
    /// BuildContent gives this key to the item and ShowCurrent looks for it, so both must get it
    /// from here.
    /// </summary>
    static string KeyOf(int index) => $"step {index}";
}

public sealed class ChainExchangerView : AutoView<IChainExchangerState>
{
    public ViewPanel buttonsPanel = new(), contentPanel = new();
}

/// <summary>One offer of a trader.</summary>
public sealed record ChainExchangerItemWidget(string ExchangerKey, int Index) : Widget;

public interface IChainExchangerItemState : IViewState
{
    WidgetState CostState { get; }

    WidgetState RewardState { get; }

    bool IsCurrent { get; }

    /// <summary>It was taken or passed over.</summary>
    bool IsOver { get; }

    bool IsExchanged { get; }

    int Index { get; }
}

public sealed class ChainExchangerItemState : ViewState<ChainExchangerItemWidget>, IChainExchangerItemState
{
    const int CostsPerLine = 4;

    readonly ChainExchangersModel exchangers;
    readonly HeroesModel heroes;
    readonly ChildHolder cost, reward;

    public ChainExchangerItemState(ChainExchangersModel exchangers, HeroesModel heroes)
    {
        (this.exchangers, this.heroes) = (exchangers, heroes);
        cost = Child(BuildCost);
        reward = Child(BuildReward);
    }

    public override string View => IsSpecial ? UiConstants.Views.ChainExchangers.ChainExchangerItemViewSpecial : UiConstants.Views.ChainExchangers.ChainExchangerItemView;

    public WidgetState CostState => cost.State;

    public WidgetState RewardState => reward.State;

    public bool IsCurrent => Exchanger.CurrentExchangeIndex == Index;

    public bool IsOver => Index < Exchanger.CurrentExchangeIndex;

    /// <summary>
    /// With the current index at 3 and step 1 skipped, steps 0 and 2 are exchanged, while step 1 is
    /// over without being exchanged.
    /// </summary>
    public bool IsExchanged => IsOver && !Exchanger.WasSkipped(Index);

    public int Index => Widget.Index;

    ChainExchangerModel Exchanger => exchangers.Get(Widget.ExchangerKey);

    ExchangeDef Step => Exchanger.Def.exchanges[Index];

    /// <summary>
    /// The list of special steps may be shorter than that of the exchanges: a step beyond its end
    /// is an ordinary one.
    /// </summary>
    bool IsSpecial => Exchanger.Def.isSpecial.ElementAtOrDefault(Index);

    /// <summary>
    /// A step that is over shows no price. The others ask GetCost, as the trade button does, so
    /// that both name the same amounts.
    /// </summary>
    GridFlowWidget BuildCost() => new()
    {
        Children = IsOver ? [] : [.. Exchanger.GetCost(Step).Select(price => new ChainExchangerCostItemWidget(price.Key, price.Value, IsSpecial))],
        MostPerLine = CostsPerLine,
        Gap = new(12),
    };

    /// <summary>What the creature that swaps will really get.</summary>
    RowWidget BuildReward()
    {
        // Used as a plain factor in spite of its name: at 1.2 a reward of 50 is shown as 60. A
        // skipped step shows no reward, one that was exchanged keeps it.
        var multiplier = heroes.LocationPlayer.GetExtraExchangePercent(Exchanger.BoostTag);
        return new RowWidget
        {
            Children = IsOver && !IsExchanged ? [] : [.. Step.reward.Select(gain => new CurrencyCompactWidget(gain.Key, gain.Value * multiplier, null) { ViewReference = UiConstants.Views.ChainExchangers.ChainExchangerRewardItemView })],
            Gap = 12,
        };
    }
}

public sealed class ChainExchangerItemView : AutoView<IChainExchangerItemState>
{
    public ViewPanel costPanel = new(), rewardPanel = new();

    /// <summary>
    /// Counted from one for display: the step with index 0 shows 1.
    /// </summary>
    protected override AutoViewVariableBinding[] Variables => [this.Variable("index", () => State.Index + 1)];
}

/// <summary>A part of the price.</summary>
public sealed record ChainExchangerCostItemWidget(string CurrencyKey, BigDouble Amount, bool Special) : Widget;

public interface IChainExchangerCostItemState : IViewState
{
    string CurrencyKey { get; }

    BigDouble Amount { get; }

    string ColorKey { get; }
}

public sealed class ChainExchangerCostItemState(CurrenciesModel currencies) : ViewState<ChainExchangerCostItemWidget>, IChainExchangerCostItemState
{
    public override string View => Widget.Special ? UiConstants.Views.ChainExchangers.ChainExchangerCostItemViewSpecial : UiConstants.Views.ChainExchangers.ChainExchangerCostItemView;

    public string CurrencyKey => Widget.CurrencyKey;

    public BigDouble Amount => Widget.Amount;

    /// <summary>
    /// Each part of the price is judged by itself, so one can be blocked while its neighbour has
    /// the default colour.
    /// </summary>
    public string ColorKey => currencies.Get(CurrencyKey).IsEnough(Amount) ? UiConstants.ColorKeys.Default : UiConstants.ColorKeys.Blocked;
}

public sealed class ChainExchangerCostItemView : AutoView<IChainExchangerCostItemState>;
