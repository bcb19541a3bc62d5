/*
 * Shows one artefact as a card with its name, rarity, power and boosts. ArtefactItemState finds
 * the artefact by its guid and builds the boosts as child widgets, each with an
 * ArtefactBoostItemState that turns a DetailBoostItem into values for its view. The card's widget
 * chooses the views and whether the boosts stand in a column or a row.
 */
namespace Grellix.Game;

/// <summary>The card of one artefact, with what it gives.</summary>
public sealed record ArtefactItemWidget(string ArtefactGuid) : Widget
{
    public string View { get; set; } = UiConstants.Views.Artefacts.Item;

    /// <summary>
    /// Handed on to each boost row, so a caller can change the look of the rows along with the
    /// card.
    /// </summary>
    public string BoostView { get; set; } = UiConstants.Views.Artefacts.BoostItem;

    public bool UseColumnForBoosts { get; set; } = true;
}

public interface IArtefactItemState : IViewState
{
    /// <summary>Its main modifier names it.</summary>
    string ArtefactNameKey { get; }

    string Rarity { get; }

    BigDouble Power { get; }

    /// <summary>It isn't worn yet.</summary>
    bool IsNew { get; }

    WidgetState Boosts { get; }
}

public sealed class ArtefactItemState : ViewState<ArtefactItemWidget>, IArtefactItemState
{
    readonly ArtefactsModel artefacts;
    readonly ChildHolder boosts;

    public ArtefactItemState(ArtefactsModel artefacts)
    {
        this.artefacts = artefacts;
        boosts = Child(BuildBoosts);
    }

    public override string View => Widget.View;

    public string ArtefactNameKey => Artefact.ArtefactNameKey;

    /// <summary>
    /// The model's value is cast so that the text is the enum member's name. A value without a
    /// member would come out as its number.
    /// </summary>
    public string Rarity => ((ArtefactRarity)Artefact.Rarity).ToString();

    public BigDouble Power => Artefact.ForgePower;

    public bool IsNew => !Artefact.IsEquipped;

    public WidgetState Boosts => boosts.State;

    /// <summary>
    /// Looked up at each read, so IsNew and the rest follow the model after the artefact is put on.
    /// </summary>
    ArtefactModel Artefact => artefacts.GetByGuid(Widget.ArtefactGuid);

    /// <summary>
    /// The first boost gets the default style and the later ones the special style: three boosts
    /// give Default, Special, Special. The order of BoostDetails therefore matters.
    /// </summary>
    StackWidget BuildBoosts()
    {
        var rows = Artefact.BoostDetails.Select((item, i) => new ArtefactBoostItemWidget(item, i == 0 ? UiConstants.UpgradeStyles.Default : UiConstants.UpgradeStyles.Special, item.key)
        {
            View = Widget.BoostView,
        }).ToList();
        // Only the row asks for the greatest main size; the column keeps its default.
        return Widget.UseColumnForBoosts ? new ColumnWidget { Children = rows, Gap = 12 } : new RowWidget { Children = rows, Gap = 12, MainSize = AxisSize.Greatest };
    }
}

public sealed class ArtefactItemView : AutoView<IArtefactItemState>
{
    public ViewPanel boosts = new();
}

/// <summary>One value that an artefact raises.</summary>
public sealed record ArtefactBoostItemWidget(DetailBoostItem Item, string Style, string? ArtefactKey) : Widget
{
    /// <summary>
    /// Used when a row is made on its own; a card overwrites it with its BoostView.
    /// </summary>
    public string View { get; set; } = UiConstants.Views.Artefacts.BoostItem;
}

public interface IArtefactBoostItemState : IViewState
{
    string Parameter { get; }

    string BoostType { get; }

    string Tag { get; }

    BigDouble CurrentValue { get; }

    bool HasTag { get; }

    string Style { get; }

    string? ArtefactKey { get; }
}

public sealed class ArtefactBoostItemState : ViewState<ArtefactBoostItemWidget>, IArtefactBoostItemState
{
    public override string View => Widget.View;

    /// <summary>
    /// A missing parameter becomes empty text, so the view never gets null.
    /// </summary>
    public string Parameter => Widget.Item.parameter ?? "";

    public string BoostType => Widget.Item.type.ToString();

    public string Tag => Widget.Item.Tag ?? "";

    public BigDouble CurrentValue => Widget.Item.currentValue;

    /// <summary>
    /// Relies on Tag having replaced null, so a missing tag and an empty one both count as none.
    /// </summary>
    public bool HasTag => Tag.Length > 0;

    public string Style => Widget.Style;

    public string? ArtefactKey => Widget.ArtefactKey;
}

public sealed class ArtefactBoostItemView : AutoView<IArtefactBoostItemState>;
