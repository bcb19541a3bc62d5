/*
 * Offers one button that empties the loaded mines of a construction. The view passes its event to
 * the state, which sends one CollectMinesCommand for each mine that passes the same test that
 * turns CanCollect on.
 */
namespace Grellix.Game;

/// <summary>Collects all mines of a construction at once.</summary>
public sealed record CollectAllMinesButtonWidget(string ConstructionKey) : Widget;

public interface ICollectAllMinesButtonState : IViewState
{
    bool CanCollect { get; }

    void Collect();
}

public sealed class CollectAllMinesButtonState(MinesModel mines, World world) : ViewState<CollectAllMinesButtonWidget>, ICollectAllMinesButtonState
{
    public override string View => UiConstants.Views.Mines.CollectAllMinesButton;

    public bool CanCollect => mines.GetByConstruction(Widget.ConstructionKey).Any(IsLoaded);

    public void Collect()
    {
        foreach (var mine in mines.GetByConstruction(Widget.ConstructionKey))
            if (IsLoaded(mine))
                world.Execute(new CollectMinesCommand(mine.Key));
    }

    /// <summary>
    /// An active mine that holds exactly zero fails here, so no command goes out for it.
    /// </summary>
    static bool IsLoaded(MineModel mine) => mine.IsActive && mine.CurrentProductionAmount > BigDouble.Zero;
}

public sealed class CollectAllMinesButtonView : AutoView<ICollectAllMinesButtonState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("collect", () => State.Collect())];
}
