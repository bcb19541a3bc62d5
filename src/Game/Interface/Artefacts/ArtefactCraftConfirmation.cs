/*
 * Shows what crafting from a plan may bring: the chance of each rarity for common and golden
 * artefacts, and the share of materials that comes back. The menu widget wraps the confirmation
 * widget in a popup. ArtefactCraftConfirmationState looks the plan up by its key and builds two
 * columns with BuildRarities, one ArtefactRarityItemWidget for each rarity. The view has a panel
 * for each column.
 */
namespace Grellix.Game;

/// <summary>The page that tells the chances of a plan.</summary>
public sealed record ArtefactCraftConfirmationMenuWidget(string PlanKey) : Widget
{
    public Action? OnClose { get; set; }
}

public sealed class ArtefactCraftConfirmationMenuState : BuildState<ArtefactCraftConfirmationMenuWidget>
{
    /// <summary>
    /// The same OnClose is handed to the popup and to its content.
    /// </summary>
    protected override Widget Build(BuildContext context) => new PopupWidget("CONSTRUCTION_ARTEFACT_CONFIRMATION")
    {
        OnClose = Widget.OnClose,
        Content = new ArtefactCraftConfirmationWidget(Widget.PlanKey) { OnClose = Widget.OnClose },
    };
}

/// <summary>How rare the two kinds of artefact may become, and what comes back of their materials.</summary>
public sealed record ArtefactCraftConfirmationWidget(string PlanKey) : Widget
{
    public Action? OnClose { get; set; }
}

public interface IArtefactCraftConfirmationState : IViewState
{
    /// <summary>In percent.</summary>
    BigDouble PremiumResourcesReturn { get; }

    BigDouble ResourcesReturn { get; }

    WidgetState CommonRarities { get; }

    WidgetState GoldenRarities { get; }
}

public sealed class ArtefactCraftConfirmationState : ViewState<ArtefactCraftConfirmationWidget>, IArtefactCraftConfirmationState
{
    readonly ArtefactPlansModel plans;
    readonly LookupCollection<ArtefactDef> artefacts;
    readonly ChildHolder common, golden;

    public ArtefactCraftConfirmationState(ArtefactPlansModel plans, LookupCollection<ArtefactDef> artefacts)
    {
        (this.plans, this.artefacts) = (plans, artefacts);
        // Both columns come from one method and differ only in the artefact key.
        common = Child(() => BuildRarities(CoreConstants.Artefacts.COMMON_ARTEFACT));
        golden = Child(() => BuildRarities(CoreConstants.Artefacts.GOLDEN_ARTEFACT));
    }

    public override string View => UiConstants.Views.Artefacts.CraftConfirmation;

    /// <summary>
    /// The model holds a fraction: 0.25 becomes 25.
    /// </summary>
    public BigDouble PremiumResourcesReturn => Plan.PremiumResourcesReturn * 100;

    public BigDouble ResourcesReturn => Plan.ResourcesReturn * 100;

    public WidgetState CommonRarities => common.State;

    public WidgetState GoldenRarities => golden.State;

    /// <summary>
    /// Looked up at each read, so nothing of the plan is kept in this state.
    /// </summary>
    ArtefactPlanModel Plan => plans.Get(Widget.PlanKey);

    /// <summary>
    /// Makes a row for each rarity in the order of the definition. The weight is shown as a
    /// percentage as it stands, cut to a whole number (12.7 gives 12), so the weights should add up
    /// to 100. Even alternates from true at the first row. The greatest effect is worked out only
    /// when the plan has enough materials; otherwise it is 0, which stands for nothing to tell.
    /// </summary>
    ColumnWidget BuildRarities(string artefactKey)
    {
        var artefact = artefacts.Get(artefactKey);
        return new ColumnWidget
        {
            Children = [.. artefact.rarities.Select((entry, i) => new ArtefactRarityItemWidget(entry.rarity, (int)entry.weight, i % 2 == 0, Plan.IsEnoughMaterials ? Plan.EffectsOf(artefact, entry.rarity).Most : 0))],
            Gap = 8,
        };
    }
}

public sealed class ArtefactCraftConfirmationView : AutoView<IArtefactCraftConfirmationState>
{
    public ViewPanel commonRarities = new(), goldenRarities = new();
}

/// <summary>One rarity, its chance, and what it would give at most of what he has put in, if anything. Both are in percent.</summary>
public sealed record ArtefactRarityItemWidget(ArtefactRarity Rarity, int Chance, bool Even, BigDouble MostEffect) : Widget;

public interface IArtefactRarityItemState : IViewState
{
    string Rarity { get; }

    int Chance { get; }

    bool Even { get; }

    BigDouble MostEffect { get; }
}

/// <summary>
/// Passes the widget's values on unchanged, except that the rarity becomes the name of its enum
/// member.
/// </summary>
public sealed class ArtefactRarityItemState : ViewState<ArtefactRarityItemWidget>, IArtefactRarityItemState
{
    public override string View => UiConstants.Views.Artefacts.RarityItem;

    public string Rarity => Widget.Rarity.ToString();

    public int Chance => Widget.Chance;

    public bool Even => Widget.Even;

    public BigDouble MostEffect => Widget.MostEffect;
}

public sealed class ArtefactRarityItemView : AutoView<IArtefactRarityItemState>;
