namespace Grellix.Game;

/// <summary>A chance of a reactor: how good it is, a lamp for each tenth, and what the next tenth costs.</summary>
public sealed record UpgradesReactorMenuItemWidget(string UpgradeKey) : Widget, IUpgradeRow;

public interface IUpgradesReactorMenuItemState : IUpgradeRowState
{
    WidgetState CostButton { get; }

    WidgetState ReactorState { get; }

    /// <summary>The next try can't miss, so there is nothing to buy for it.</summary>
    bool IsSure { get; }

    /// <summary>A miss makes the next try better, too. Whoever thinks of buying that has to know.</summary>
    BigDouble AfterMiss { get; }

    /// <summary>How the last wheel came out, until the try is over.</summary>
    string ReactorButtonState { get; }
}

public sealed class UpgradesReactorMenuItemState : UpgradeRowState<UpgradesReactorMenuItemWidget>, IUpgradesReactorMenuItemState
{
    const string ShopName = "Reactor";

    readonly ReactorProbabilitiesModel chances;
    readonly World world;
    readonly ChildHolder costButton, lamps;

    public UpgradesReactorMenuItemState(UpgradesModel upgrades, ReactorProbabilitiesModel chances, World world) : base(upgrades)
    {
        (this.chances, this.world) = (chances, world);
        costButton = Child(BuildCostButton);
        lamps = Child(BuildLamps);
    }

    public override string View => Availability == UpgradeAvailabilityType.AtMaxLvl
        ? UiConstants.Views.Upgrades.UpgradesReactorMenuMaxedItem
        : UiConstants.Views.Upgrades.UpgradesReactorMenuItem;

    public WidgetState CostButton => costButton.State;

    public WidgetState ReactorState => lamps.State;

    public override BigDouble CurrentValue => Chance.WithMisses(base.CurrentValue);

    public override BigDouble NextValue => Chance.WithMisses(base.NextValue);

    public bool IsSure => Chance.IsSure;

    public BigDouble AfterMiss => Chance.AfterMiss;

    public string ReactorButtonState => Chance.ReactorState.ToString();

    UpgradeAvailabilityType Availability => Model.UpgradeAvailability.Type;

    ReactorProbabilityModel Chance => chances.Get(Model.ProbabilityKey!);

    Widget BuildCostButton() => IsSure || Availability is UpgradeAvailabilityType.Blocked or UpgradeAvailabilityType.AtMaxLvl ? new EmptyWidget() : new CostButtonWidget(Model.UpgradePrices, ShopName)
    {
        Interactable = Availability == UpgradeAvailabilityType.Available,
        PrimaryCurrency = Model.PrimaryCurrency,
        OnBuy = Upgrade,
    };

    void Upgrade()
    {
        if (Availability == UpgradeAvailabilityType.Available) world.Execute(new UpgradeCommand(UpgradeKey, "", false));
    }

    internal List<ProbabilityState> Lamps => [.. Chance.States.Count > 0 ? Chance.States : LampsOfLevels()];

    RowWidget BuildLamps() => new() { Children = [.. Lamps.Select(static state => new ReactorStateWidget(state))], Gap = 10 };

    /// <summary>While nothing turns: one for the chance that was there at first, one for each level, and those that misses have lit.</summary>
    IEnumerable<ProbabilityState> LampsOfLevels() =>
        Enumerable.Range(1, Math.Max(MaxLvl, 0) + 1).Select(lamp => lamp * ReactorProbabilityModel.Lamp <= CurrentValue ? ProbabilityState.Good : ProbabilityState.Bad);
}

public sealed class UpgradesReactorMenuItemView : AutoView<IUpgradesReactorMenuItemState>
{
    public ViewPanel costButton = new(), reactorState = new();

    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("reactor_state", () => State.ReactorButtonState, nameof(Domain.ReactorState.Default)),
        this.Variable("is_sure", () => State.IsSure),
    ];
}
