/*
 * Shows one plan of the forge with its materials, power and effects, and makes artefacts from it.
 * The state looks the plan up by the widget's PlanKey and holds little itself: amounts are changed
 * by the material widgets it builds, and the figures here are read back from the same plan.
 * Materials and buttons are child widgets with builders of their own. A tap on either button ends
 * in Craft, which checks the plan once more before it executes the command.
 */
namespace Grellix.Game;

/// <summary>What goes into the next artefact, what that gives, and the buttons that make it.</summary>
public sealed record ArtefactPlanWidget(string PlanKey) : Widget;

public interface IArtefactPlanState : IViewState
{
    BigDouble Power { get; }

    /// <summary>In percent, whatever comes out.</summary>
    BigDouble LeastEffect { get; }

    /// <summary>What his own gives, in percent. 0: he has none.</summary>
    BigDouble WornEffect { get; }

    bool CanBeCrafted { get; }

    /// <summary>Enough is put in for a charm. Until then there is no power to speak of.</summary>
    bool IsFilled { get; }

    bool IsUnlocked { get; }

    /// <summary>Negative when the pause is over.</summary>
    int SecondsUntilUnlock { get; }

    /// <summary>So long it cools after each brew.</summary>
    int CoolingSeconds { get; }

    bool DoubleModifiers { get; }

    int MaxModifiers { get; }

    WidgetState Materials { get; }

    WidgetState Buttons { get; }

    void ToggleDoubleModifiers();

    void OpenInfo();
}

public sealed class ArtefactPlanState : ViewState<ArtefactPlanWidget>, IArtefactPlanState
{
    const float BetweenButtons = 60;

    readonly ArtefactPlansModel plans;
    readonly ArtefactsModel charms;
    readonly LookupCollection<ArtefactDef> artefacts;
    readonly World world;
    readonly ChildHolder materials, buttons;
    readonly Atom<bool> doubleModifiers = new(false);
    readonly Computed<bool> isUnlocked, canCraft, canCraftGolden;

    public ArtefactPlanState(ArtefactPlansModel plans, ArtefactsModel charms, LookupCollection<ArtefactDef> artefacts, World world)
    {
        (this.plans, this.charms, this.artefacts, this.world) = (plans, charms, artefacts, world);
        // These three decide about the buttons: the first whether there are any, the second
        // whether the common one can be pressed, the third whether the golden one can.
        isUnlocked = new Computed<bool>(Lifetime, () => Plan.IsUnlocked);
        canCraft = new Computed<bool>(Lifetime, () => Plan.IsEnoughMaterials);
        canCraftGolden = new Computed<bool>(Lifetime, () => Plan.CanCraft(GoldenArtefact));
        materials = Child(BuildMaterials);
        buttons = Child(BuildButtons);
    }

    public override string View => UiConstants.Views.Artefacts.Plan;

    public BigDouble Power => Plan.TotalPower;

    /// <summary>
    /// The lowest Least among the rarities of the common artefact; the golden one is not looked at.
    /// If its rarities give at least 4, 7 and 12, this is 4.
    /// </summary>
    public BigDouble LeastEffect => CommonArtefact.rarities.Min(entry => Plan.EffectsOf(CommonArtefact, entry.rarity).Least);

    /// <summary>
    /// Only the first boost counts as his effect. No worn artefact, no details and an empty list
    /// all end in 0.
    /// </summary>
    public BigDouble WornEffect => charms.CurrentArtefact?.BoostDetails is [var main, ..] ? main.currentValue : BigDouble.Zero;

    public bool CanBeCrafted => Plan.CanBeCrafted;

    public bool IsFilled => Plan.IsEnoughMaterials;

    public bool IsUnlocked => isUnlocked.Value;

    /// <summary>
    /// Clamped before the cast, so that a huge number of seconds cannot overflow: 3,000,000,000
    /// becomes 2,147,483,647, while -5 stays -5.
    /// </summary>
    public int SecondsUntilUnlock => (int)Math.Clamp(Plan.SecondsUntilUnlock, int.MinValue, int.MaxValue);

    public int CoolingSeconds => Plan.Def.cooldownSeconds;

    public bool DoubleModifiers => doubleModifiers.Value;

    public int MaxModifiers => Plan.ModifiersCount;

    public WidgetState Materials => materials.State;

    public WidgetState Buttons => buttons.State;

    ArtefactPlanModel Plan => plans.Get(Widget.PlanKey);

    ArtefactDef CommonArtefact => artefacts.Get(CoreConstants.Artefacts.COMMON_ARTEFACT);

    ArtefactDef GoldenArtefact => artefacts.Get(CoreConstants.Artefacts.GOLDEN_ARTEFACT);

    public void ToggleDoubleModifiers() => doubleModifiers.Value = !doubleModifiers.Value;

    /// <summary>
    /// Nobody waits for this flow: the method returns while it may still be running.
    /// </summary>
    public void OpenInfo() => world.InitiateFlowOfTap(new OpenArtefactCraftConfirmationFlow(Widget.PlanKey)).Forget();

    ColumnWidget BuildMaterials() => new() { Children = [.. Plan.Materials.Select(material => new ArtefactMaterialWidget(Widget.PlanKey, material))], Gap = 16 };

    /// <summary>
    /// While the plan is locked the whole row is missing, not just disabled.
    /// </summary>
    Widget BuildButtons() => !IsUnlocked ? new EmptyWidget() : new RowWidget
    {
        Children =
        [
            new PopupButtonWidget(UiConstants.PopupButtonKeys.CRAFT)
            {
                ViewReference = UiConstants.Views.Artefacts.CostNormalButton,
                IsInteractable = canCraft.Value,
                OnClick = () => Craft(CoreConstants.Artefacts.COMMON_ARTEFACT),
            },
            new SpacerWidget(BetweenButtons, 0),
            new CostEntitledButtonWidget(GoldenArtefact.cost, UiConstants.PopupButtonKeys.CRAFT_GOLDEN)
            {
                ViewReference = UiConstants.Views.Artefacts.CostEntitledButton,
                Interactable = canCraftGolden.Value,
                OnBuy = () => Craft(CoreConstants.Artefacts.GOLDEN_ARTEFACT),
            },
        ],
        Gap = 0,
    };

    void Craft(string artefactKey)
    {
        // The buttons show what held when they were built, and the common one asks only for enough
        // materials. So the decision falls here, for the artefact that was tapped, and a refusal
        // ends without command or sound.
        if (!Plan.CanCraft(artefacts.Get(artefactKey))) return;
        world.Execute(new CreateArtefactCommand(Widget.PlanKey, artefactKey));
        world.Get<ISoundEffectService>().PlayOneShot(SoundKeys.Kettle);
    }
}

public sealed class ArtefactPlanView : AutoView<IArtefactPlanState>
{
    public ViewPanel materials = new(), buttons = new();

    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("toggle_double_modifiers", () => State.ToggleDoubleModifiers()),
        this.Event("open_info", () => State.OpenInfo()),
    ];
}

static partial class SoundKeys
{
    public const string Kettle = "Kettle";
    public const string Charm = "Charm";
}
