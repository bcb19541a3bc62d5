namespace Grellix.Game;

/// <summary>Pays with game currency. Says what it does, so it asks nothing before it takes Gems, and shows all prices alike.</summary>
public sealed record CostEntitledButtonWidget(IReadOnlyDictionary<string, BigDouble> Costs, string ButtonKey) : Widget
{
    public bool OpenTopUpIfNotEnough { get; set; } = true;

    public bool Interactable { get; set; }

    /// <summary>What is missing besides the price, in words. As long as it is, nothing is offered for the price either.</summary>
    public string Lacks { get; set; } = "";

    /// <summary>One price in each line.</summary>
    public bool InCollumn { get; set; }

    public Action? OnBuy { get; set; }

    public string ViewReference { get; set; } = UiConstants.Views.CostEntitledButton;
}

public interface ICostEntitledButtonState : IViewState
{
    string ButtonKey { get; }

    bool Interactable { get; }

    string Lacks { get; }

    WidgetState ExtraPrices { get; }

    void Buy();
}

public sealed class CostEntitledButtonState : ViewState<CostEntitledButtonWidget>, ICostEntitledButtonState
{
    [Inject] readonly World world = null!;

    readonly ChildHolder extraPricesState;

    public CostEntitledButtonState() => extraPricesState = Child(() => CostPrices.Build([.. Widget.Costs], Widget.InCollumn));

    public override string View => Widget.ViewReference;

    public string ButtonKey => Widget.ButtonKey;

    public bool Interactable => Widget.Interactable;

    public string Lacks => Widget.Lacks;

    public WidgetState ExtraPrices => extraPricesState.State;

    public void Buy() => CostPrices.Buy(world, ButtonKey, Widget.Costs, Widget.Interactable ? Widget.OnBuy : null, Widget.OpenTopUpIfNotEnough && Lacks.Length == 0, saysMissing: !Widget.Interactable, isAsked: true);
}

public sealed class CostEntitledButtonView : AutoView<ICostEntitledButtonState>
{
    public ViewPanel extraPricesPanel = new();

    protected override AutoViewEventBinding[] Events => [this.Event("buy_clicked", () => State.Buy())];
}
