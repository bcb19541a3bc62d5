/*
 * Shows what a prestige of one construction would take and give, and starts it. The state reads
 * the models anew on each access and keeps no copy; the view turns its two events into calls of
 * Convert and OpenInfo.
 */
namespace Grellix.Game;

/// <summary>Over the popup of a construction whose goods can be turned into lasting ones.</summary>
public sealed record ConstructionPrestigeWidget(string ConstructionKey) : Widget;

public interface IConstructionPrestigeState : IViewState
{
    string PrestigeCurrency { get; }

    string RewardCurrency { get; }

    bool CanConvert { get; }

    BigDouble MinAmount { get; }

    /// <summary>All since the last time, what its mines hold included.</summary>
    BigDouble CurrentAmount { get; }

    BigDouble RewardAmount { get; }

    /// <summary>A second, by all its mines, whether they run or not.</summary>
    BigDouble AmountProducing { get; }

    void Convert();

    void OpenInfo();
}

public sealed class ConstructionPrestigeState(ConstructionsModel constructions, MinesModel mines, CurrenciesModel currencies, World world)
    : ViewState<ConstructionPrestigeWidget>, IConstructionPrestigeState
{
    public override string View => UiConstants.Views.Constructions.ConstructionPrestigeView;

    public ConstructionModel Model => constructions.Get(Widget.ConstructionKey);

    /// <summary>
    /// The mark silences the compiler and checks nothing, so use this widget just for a
    /// construction that has a prestige; BuildHeader asks HasPrestige first.
    /// </summary>
    public string PrestigeCurrency => Model.PrestigeCurrency!;

    public string RewardCurrency => Model.PrestigeRewardCurrency!;

    public bool CanConvert => Model.CanUsePrestige;

    public BigDouble MinAmount => Model.MinAmountForPrestige;

    public BigDouble CurrentAmount => currencies.Get(PrestigeCurrency).CollectedBeforeReset;

    public BigDouble RewardAmount => Model.PrestigeRewardAmount;

    /// <summary>
    /// Adds up the rates of the mines behind the model's keys, without asking if they are active:
    /// rates of 2 and 3 give 5.
    /// </summary>
    public BigDouble AmountProducing => Model.Mines.Sum(key => mines.Get(key).ProductionRate.ToDoubleUnsafe());

    public void Convert()
    {
        // Asked again at the tap, so an event that comes while it is not possible sends no
        // command.
        if (CanConvert) world.Execute(new UsePrestigeConstructionCommand(Widget.ConstructionKey));
    }

    public void OpenInfo() => world.InitiateFlowOfTap(new OpenCookieFactoryInfoPopupFlow()).Forget();
}

public sealed class ConstructionPrestigeView : AutoView<IConstructionPrestigeState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("on_prestige", () => State.Convert()), this.Event("on_infoClick", () => State.OpenInfo())];
}
