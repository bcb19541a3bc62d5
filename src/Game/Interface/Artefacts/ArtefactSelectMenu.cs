/*
 * Lets the player choose between the artefact he wears and a new one, or claim the only one there
 * is. Each card has a button that passes its artefact's Guid to OnClose; what follows from the
 * choice is up to whoever set that callback.
 */
namespace Grellix.Game;

/// <summary>The worn artefact and the new one, side by side. One of them stays.</summary>
public sealed record ArtefactSelectMenuWidget : Widget
{
    /// <summary>Takes the id of the chosen one.</summary>
    public Action<string>? OnClose { get; set; }
}

public sealed class ArtefactSelectMenuState(ArtefactsModel artefacts) : BuildState<ArtefactSelectMenuWidget>
{
    const float BetweenCards = 50;

    protected override Widget Build(BuildContext context) => new ContainerWidget { Child = BuildChoice() };

    /// <summary>
    /// Exactly one artefact gives a single card to claim. Otherwise the worn one stands left and
    /// the first that is not equipped stands right.
    /// </summary>
    Widget BuildChoice() => artefacts.AvailableArtefacts is [var only]
        ? BuildArtefact(only, UiConstants.PopupButtonKeys.CLAIM)
        : new RowWidget
        {
            Children =
            [
                BuildArtefact(artefacts.CurrentArtefact, UiConstants.PopupButtonKeys.KEEP),
                new SpacerWidget(BetweenCards, 0),
                BuildArtefact(artefacts.AvailableArtefacts.Find(static artefact => !artefact.IsEquipped), UiConstants.PopupButtonKeys.REPLACE, UiConstants.Views.Artefacts.ReplaceButton),
            ],
            Gap = 0,
        };

    /// <summary>
    /// Takes null, since there may be no worn artefact and Find may find nothing; that side is then
    /// left empty.
    /// </summary>
    Widget BuildArtefact(ArtefactModel? artefact, string buttonKey, string buttonView = UiConstants.Views.PopupButtonView) => artefact is null ? new EmptyWidget() : new ColumnWidget
    {
        Children =
        [
            new ArtefactItemWidget(artefact.Guid) { Key = artefact.Guid },
            new PopupButtonWidget(buttonKey) { ViewReference = buttonView, OnClick = () => Widget.OnClose?.Invoke(artefact.Guid) },
        ],
        CrossAlignment = Alignment.Center,
        Gap = 30,
    };
}
