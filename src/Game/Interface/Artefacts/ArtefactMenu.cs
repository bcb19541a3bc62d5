/*
 * Builds the forge popup as a column, with the worn artefact on top, or an empty widget if there
 * is none, and the default plan below it. The artefact's item is keyed by its Guid, so another
 * artefact counts as another item. Closing is left to the OnClose of the widget.
 */
namespace Grellix.Game;

/// <summary>The popup of the forge: the artefact that is worn, and the plan for the next one.</summary>
public sealed record ArtefactMenuWidget : Widget
{
    public Action? OnClose { get; set; }
}

public sealed class ArtefactMenuState(ArtefactsModel artefacts) : BuildState<ArtefactMenuWidget>
{
    protected override Widget Build(BuildContext context) => new PopupWidget("POPUP_ARTEFACT")
    {
        OnClose = Widget.OnClose,
        Content = new ColumnWidget
        {
            Children =
            [
                artefacts.CurrentArtefact is { } worn
                    ? new ArtefactItemWidget(worn.Guid)
                    {
                        Key = worn.Guid,
                        View = UiConstants.Views.Artefacts.CurrentItem,
                        BoostView = UiConstants.Views.Artefacts.CurrentBoostItem,
                        UseColumnForBoosts = false,
                    }
                    : new EmptyWidget(),
                new ArtefactPlanWidget(CoreConstants.Artefacts.DEFAULT_PLAN) { Key = CoreConstants.Artefacts.DEFAULT_PLAN },
            ],
            Gap = 24,
        },
    };
}
