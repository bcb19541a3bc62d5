namespace Grellix.Game;

/// <summary>Starts a reactor, and says what a try costs or when the next one is possible.</summary>
public sealed record ReactorItemWidget(string ReactorKey) : Widget;

public interface IReactorItemState : IViewState
{
    string ReactorKey { get; }

    bool CanStart { get; }

    bool WasActivated { get; }

    bool IsLocked { get; }

    /// <summary>The key of the text that says what it still needs.</summary>
    string LockText { get; }

    /// <summary>There is still something to buy for it.</summary>
    bool NeedsSilver { get; }

    /// <summary>Seconds until the next try.</summary>
    int Time { get; }

    /// <summary>The light still runs. The pause would tell how it ends.</summary>
    bool IsStriking { get; }

    WidgetState FirstCurrencyState { get; }

    WidgetState SecondCurrencyState { get; }

    WidgetState ThirdCurrencyState { get; }

    void StartReactor();

    /// <summary>Who brings what the price still lacks.</summary>
    void SayMissing();
}

public sealed class ReactorItemState : ViewState<ReactorItemWidget>, IReactorItemState
{
    const int SnowBaseLevel = 4;

    [Inject] readonly UpgradesModel upgrades = null!;
    [Inject] readonly ConstructionsModel constructions = null!;
    readonly ReactorsModel reactors;
    readonly World world;
    readonly ChildHolder firstCurrency, secondCurrency, thirdCurrency;

    public ReactorItemState(ReactorsModel reactors, World world)
    {
        (this.reactors, this.world) = (reactors, world);
        firstCurrency = Child(() => BuildCurrency(0));
        secondCurrency = Child(() => BuildCurrency(1));
        thirdCurrency = Child(() => BuildCurrency(2));
    }

    public override string View => UiConstants.Views.Reactors.ReactorItem;

    public string ReactorKey => Model.Key;

    public bool CanStart => Model.CanStart;

    public bool WasActivated => Model.WasActivated;

    public bool IsLocked => !Model.IsActive;

    public string LockText => MissingFor("REACTOR_LOCKED", constructions);

    public bool NeedsSilver => upgrades.AllValues.Exists(static upgrade => upgrade is { SubCategory: CurrencyKeys.Silver, UpgradeAvailability.Type: not UpgradeAvailabilityType.AtMaxLvl });

    public int Time => (int)Model.TimeLeft;

    public bool IsStriking => Model.NeedStart;

    public WidgetState FirstCurrencyState => firstCurrency.State;

    public WidgetState SecondCurrencyState => secondCurrency.State;

    public WidgetState ThirdCurrencyState => thirdCurrency.State;

    ReactorModel Model => reactors.Get(Widget.ReactorKey);

    /// <summary>Of the texts with this name the one that speaks only of what is still missing.</summary>
    public static string MissingFor(string text, ConstructionsModel constructions) =>
        constructions.Get("ice_works").Lvl > 0 ? $"{text}_winter_base" : constructions.Get("winter_base").Lvl >= SnowBaseLevel ? $"{text}_ice_works" : text;

    public void StartReactor()
    {
        if (CanStart) world.Execute(new StartReactorCommand(Model.Key));
    }

    public void SayMissing()
    {
        if (Model.Cost is { } cost) CostPrices.Buy(world, ReactorKey, cost, buy: null, withTopUp: true, saysMissing: true);
    }

    Widget BuildCurrency(int index) => Model.Cost?.ElementAtOrDefault(index) is { Key: { } currency } price
        ? new CurrencyCompactWidget(currency, price.Value, null) { Alignment = CurrencyCompactWidget.Align.RightBottom, CostColor = true }
        : new EmptyWidget();
}

public sealed class ReactorItemView : AutoView<IReactorItemState>
{
    public ViewPanel firstCurrencyState = new(), secondCurrencyState = new(), thirdCurrencyState = new();

    protected override AutoViewEventBinding[] Events => [this.Event("start_react", () => State.StartReactor()), this.Event("say_missing", () => State.SayMissing())];
}

/// <summary>One lamp of the wheel: a tenth of the chance.</summary>
public sealed record ReactorStateWidget(ProbabilityState StateKey) : Widget;

public interface IReactorStateState : IViewState
{
    string State { get; }
}

public sealed class ReactorStateState : ViewState<ReactorStateWidget>, IReactorStateState
{
    public override string View => UiConstants.Views.Reactors.ReactorState;

    public string State => Widget.StateKey.ToString();
}

public sealed class ReactorStateView : AutoView<IReactorStateState>;

/// <summary>The line over the wheel. It is written while the wheel turns, then says how that came out, and is empty otherwise.</summary>
public sealed record ReactorStateMessageWidget : Widget;

public interface IReactorStateMessageState : IViewState
{
    string MessageKey { get; }

    int MaxCharacterVisible { get; }
}

public sealed class ReactorStateMessageState(MessageModel message) : ViewState<ReactorStateMessageWidget>, IReactorStateMessageState
{
    /// <summary>Of its texts. All others belong to the camera.</summary>
    public const string Prefix = "reactor_state_";

    public override string View => UiConstants.Views.Reactors.ReactorStateMessage;

    public string MessageKey => message.MessageKey is { } key && key.StartsWith(Prefix, StringComparison.Ordinal) ? key : "";

    public int MaxCharacterVisible => message.MaxCharacterVisible;

    /// <summary>How the last try came out is no news any more.</summary>
    protected override void InitState() => message.MessageKey = "";
}

public sealed class ReactorStateMessageView : AutoView<IReactorStateMessageState>
{
    protected override AutoViewVariableBinding[] Variables => [this.Variable("text_key", () => State.MessageKey.Length > 0 ? $"FOCUS_{State.MessageKey}" : "", "FOCUS_reactor_state_1")];
}

/// <summary>Tells how a try came out, when there is nothing that the camera could show.</summary>
public sealed record ReactorMessageWidget(string ReactorKey) : Widget
{
    public bool Success { get; set; }

    public Action? OnComplete { get; set; }
}

public interface IReactorMessageState : IViewState
{
    void OnComplete();
}

public sealed class ReactorMessageState : ViewState<ReactorMessageWidget>, IReactorMessageState
{
    public override string View => Widget.Success ? UiConstants.Views.Reactors.ReactorMessageSuccess : UiConstants.Views.Reactors.ReactorMessageFail;

    public void OnComplete() => Widget.OnComplete?.Invoke();
}

public sealed class ReactorMessageView : AutoView<IReactorMessageState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("on_complete", () => State.OnComplete())];
}
