namespace Grellix.Game;

/// <summary>Says what a construction that can't be built yet waits for, and leads there.</summary>
public sealed record NeededBuildingWidget(string ConstructionKey) : Widget
{
    /// <summary>Nothing for one that can be built.</summary>
    public static Widget For(ConstructionModel? construction) => construction is { CanBuild: false } ? new NeededBuildingWidget(construction.Key) : new EmptyWidget();
}

public interface INeededBuildingState : IViewState
{
    string ConstructionKey { get; }

    /// <summary>Empty if no construction opens it.</summary>
    string NeededKey { get; }

    void Show();
}

public sealed class NeededBuildingState : ViewState<NeededBuildingWidget>, INeededBuildingState
{
    [Inject] readonly ConstructionsModel constructions = null!;
    [Inject] readonly World world = null!;

    public override string View => UiConstants.Views.World.NeededBuildingView;

    public string ConstructionKey => Widget.ConstructionKey;

    public string NeededKey => constructions.Get(ConstructionKey).NeededConstruction ?? "";

    public void Show()
    {
        if (NeededKey.Length > 0) world.InitiateFlowOfTap(new FocusConstructionFlow(NeededKey, WaitingKey: ConstructionKey)).Forget();
    }
}

public sealed class NeededBuildingView : AutoView<INeededBuildingState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("show_clicked", () => State.Show())];
}
