/*
 * Puts two kinds of exchange signs into the world, each finding its construction by the key in its
 * widget's data. The plain sign passes that key straight to the flow that opens the exchanger. The
 * chain sign first looks up its construction, then the chain that belongs to it, and opens the
 * menu by the chain's own key.
 */
namespace Grellix.Game;

/// <summary>The sign of a construction at which one currency is exchanged for another.</summary>
public sealed record ExchangerWorldWidget(ConstructionUiDynamicData Data) : ConstructionWorldWidget(Data);

/// <summary>The sign of a construction with a row of exchanges.</summary>
public sealed record ChainExchangerWorldWidget(ConstructionUiDynamicData Data) : ConstructionWorldWidget(Data);

public interface IExchangerWorldViewState : IViewState
{
    string ConstructionKey { get; }

    void Open();
}

public sealed class ExchangerWorldViewState(ConstructionsModel constructions, World world) : ViewState<ExchangerWorldWidget>, IExchangerWorldViewState
{
    /// <summary>
    /// Null for a key that the constructions don't have, so the template comes only from a
    /// construction that was found.
    /// </summary>
    public override string? View => constructions.TryGet(ConstructionKey, out var construction) ? construction.WorldUiTemplate : null;

    public string ConstructionKey => Widget.Data.ConstructionKey;

    /// <summary>Its exchanger has the same key.</summary>
    public void Open() => world.InitiateFlowOfTap(new OpenExchangerFlow(ConstructionKey)).Forget();
}

public sealed class ExchangerWorldView : AutoView<IExchangerWorldViewState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("open_clicked", () => State.Open())];
}

public sealed class ChainExchangerWorldState : ViewState<ChainExchangerWorldWidget>, IConstructionWorldState
{
    readonly Computed<ConstructionModel?> model;
    readonly Computed<ChainExchangerModel?> chainExchanger;
    readonly World world;

    public ChainExchangerWorldState(ConstructionsModel constructions, ChainExchangersModel chainExchangers, World world)
    {
        this.world = world;
        model = new Computed<ConstructionModel?>(Lifetime, () => constructions.TryGet(Widget.Data.ConstructionKey, out var found) ? found : null);
        chainExchanger = new Computed<ChainExchangerModel?>(Lifetime, () =>
        {
            // A construction that opens another shows the chain of that other one: with
            // OpenConstruction "B", sign "A" looks for the chain whose ConstructionKey is "B".
            // Null or empty falls back to "A".
            var key = Model?.OpenConstruction is { Length: > 0 } opened ? opened : Model?.Key;
            return chainExchangers.Values.Find(chain => chain.ConstructionKey == key);
        });
    }

    public override string? View => Model?.WorldUiTemplate;

    public ConstructionModel? Model => model.Value;

    public ChainExchangerModel? ChainExchanger => chainExchanger.Value;

    /// <summary>The key of the chain.</summary>
    public string ConstructionKey => ChainExchanger?.Key ?? "";

    /// <summary>
    /// False also while no chain is found.
    /// </summary>
    public bool HasNotifier => ChainExchanger is { CanExchange: true };

    public void Open()
    {
        // Without a chain a tap does nothing.
        if (ChainExchanger is { } chain) world.InitiateFlowOfTap(new OpenChainExchangerMenuFlow(chain.Key)).Forget();
    }
}
