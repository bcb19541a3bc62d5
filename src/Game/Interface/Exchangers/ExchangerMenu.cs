/*
 * Lets the player trade one currency for another at a stall's fixed rates. The flow pushes the
 * menu page, whose state looks up the stall's swaps by key once and builds rows of currency
 * counters above one item per swap. Each item checks the price against the current balance and
 * hands the trade to the world as a command, then announces the spending and plays a sound.
 * Closing the menu executes a forced save.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Opens the swaps of a stall.</summary>
public readonly record struct OpenExchangerFlow(string ExchangerKey) : IFlow;

public sealed class OpenExchangerFlowRunner : IFlowRunner<OpenExchangerFlow>
{
    public Task Execute(FlowContext context, OpenExchangerFlow flow) => NavigatorRoutes.PushExchangerMenu(context.RootNavigator, flow.ExchangerKey);
}

/// <summary>Swaps at fixed rates.</summary>
public sealed record ExchangerMenuWidget(string ExchangerKey) : Widget
{
    public Action? OnClose { get; set; }
}

public sealed class ExchangerMenuState(ExchangersModel exchangers, World world) : BuildState<ExchangerMenuWidget>
{
    /// <summary>So many counters stand side by side.</summary>
    const int MostPerRow = 3;

    /// <summary>What the first swap brings adds none, or they would move below his finger.</summary>
    List<ExchangeInfo> swaps = [];

    protected override void InitState()
    {
        swaps = [.. exchangers.Get(Widget.ExchangerKey).Swaps];
        world.PublishNextFrame(new ConstructionOpenedEvent(Widget.ExchangerKey));
    }

    protected override Widget Build(BuildContext context) => new PopupWidget("EXCHANGERS_TITLE")
    {
        OnClose = Close,
        Content = new ColumnWidget
        {
            Children =
            [
                .. Counters.Select(static row => new RowWidget
                {
                    Children = [.. row.Select(static key => new CurrencyWidget(key, null) { WithAddButton = false, WithLoad = true })],
                    MainAlignment = Alignment.Center,
                    Gap = 14,
                }),
                .. swaps.Select(swap => new ExchangerMenuItemWidget(swap, Widget.ExchangerKey)),
            ],
            CrossAlignment = Alignment.Center,
            CrossSize = AxisSize.Greatest,
            Gap = 24,
        },
    };

    IEnumerable<string[]> Counters
    {
        get
        {
            // A currency that is paid in one swap and gained in another gets one counter.
            string[] all = [.. swaps.SelectMany(static swap => new[] { swap.firstCurrencyKey, swap.secondCurrencyKey }).Distinct()];
            // Up to three currencies share one row. More are cut into two rows, with the half
            // rounded up so that no third row is left over: 4 give 2 and 2, 5 give 3 and 2, 7 give
            // 4 and 3. Without swaps there are no rows.
            return all.Chunk(all.Length > MostPerRow ? (all.Length + 1) / 2 : MostPerRow);
        }
    }

    void Close()
    {
        // The save command comes before the callback, so whatever OnClose starts runs after it.
        world.Execute(new ForceUserDataSaveCommand());
        Widget.OnClose?.Invoke();
    }
}

/// <summary>One swap.</summary>
public sealed record ExchangerMenuItemWidget(ExchangeInfo ExchangeInfo, string ExchangerKey) : Widget;

public interface IExchangerMenuItemState : IViewState
{
    bool IsAvailable { get; }

    WidgetState FirstCurrencyState { get; }

    WidgetState SecondCurrencyState { get; }

    void Exchange();
}

public sealed class ExchangerMenuItemState : ViewState<ExchangerMenuItemWidget>, IExchangerMenuItemState
{
    readonly CurrenciesModel currencies;
    readonly World world;
    readonly ISoundEffectService sounds;
    readonly ChildHolder first, second;

    public ExchangerMenuItemState(CurrenciesModel currencies, World world, ISoundEffectService sounds)
    {
        (this.currencies, this.world, this.sounds) = (currencies, world, sounds);
        // Both factories read Swap, and through it the widget, when they run; no swap is captured
        // in the constructor.
        first = Child(() => new CurrencyCompactWidget(Swap.firstCurrencyKey, Swap.firstCurrencyAmount, null) { IsPrice = true, CostColor = true });
        second = Child(() => new CurrencyCompactWidget(Swap.secondCurrencyKey, Swap.secondCurrencyAmount, null));
    }

    public override string View => UiConstants.Views.Exchangers.ExchangerMenuItem;

    public bool IsAvailable => currencies.Get(Swap.firstCurrencyKey).IsEnough(Swap.firstCurrencyAmount);

    public WidgetState FirstCurrencyState => first.State;

    public WidgetState SecondCurrencyState => second.State;

    ExchangeInfo Swap => Widget.ExchangeInfo;

    public void Exchange()
    {
        // Asked again at the tap, since the balance may have dropped since the item was drawn.
        // Then nothing is spent, announced or played.
        if (!IsAvailable) return;
        world.Execute(new ExchangeCurrencyCommand(Swap, Widget.ExchangerKey));
        // Names what was paid, not what was gained, and goes out a frame later, after the command
        // has been executed.
        world.PublishNextFrame(new SpendCurrenciesOnUpgradeEvent("currency_changer", null, new Dictionary<string, BigDouble> { [Swap.firstCurrencyKey] = Swap.firstCurrencyAmount }));
        sounds.PlayOneShot(SoundKeys.Swapped);
    }
}

public sealed class ExchangerMenuItemView : AutoView<IExchangerMenuItemState>
{
    public ViewPanel firstCurrencyPanel = new(), secondCurrencyPanel = new();

    protected override AutoViewEventBinding[] Events => [this.Event("exchange_clicked", () => State.Exchange())];
}

static partial class SoundKeys
{
    public const string Swapped = "Swapped";
}
