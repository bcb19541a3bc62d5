/*
 * Passes a construction's key from the widget through its state to an automatic view, which knows
 * the state just by its interface; the words themselves are not made here.
 */
namespace Grellix.Game;

/// <summary>Says what a construction is for.</summary>
public sealed record ConstructionDescriptionWidget(string ConstructionKey) : Widget;

public interface IConstructionDescriptionState : IViewState
{
    string ConstructionKey { get; }
}

public sealed class ConstructionDescriptionState : ViewState<ConstructionDescriptionWidget>, IConstructionDescriptionState
{
    public override string View => UiConstants.Views.Constructions.ConstructionDescriptionView;

    public string ConstructionKey => Widget.ConstructionKey;
}

public sealed class ConstructionDescriptionView : AutoView<IConstructionDescriptionState>;
