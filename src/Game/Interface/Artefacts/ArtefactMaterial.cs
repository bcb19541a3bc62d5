/*
 * Lets the player set with a slider how much of one plan material goes in. The amount is kept in
 * PlanMaterialModel; the state turns slider positions into amounts and writes them there. Slider
 * moves go from the view to UpdateAmount, and resets come back through OnSetDefault, to which the
 * view listens while it is active. A selected artefact, a removal and each activation of the view
 * bring the amount back to 0.
 */
using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>One material of a plan, and how much of it goes in.</summary>
public sealed record ArtefactMaterialWidget(string PlanKey, PlanMaterialModel Material) : Widget;

public interface IArtefactMaterialState : IViewState
{
    string CurrencyKey { get; }

    BigDouble MinAmount { get; }

    BigDouble MaxAmount { get; }

    BigDouble Amount { get; }

    BigDouble Multiplier { get; }

    /// <summary>What the smallest amount would give.</summary>
    BigDouble BaseMultiplier { get; }

    bool IsUnlocked { get; }

    bool IsIncluded { get; }

    /// <summary>The player has the smallest amount.</summary>
    bool IsEnough { get; }

    /// <summary>With what his creature carries he would have it: so much that is. Else 0.</summary>
    BigDouble Carried { get; }

    /// <summary>The view puts its slider back.</summary>
    Action? OnSetDefault { get; set; }

    void UpdateAmount(float scale);

    void Remove();
}

public sealed class ArtefactMaterialState(World world, HeroesModel heroes) : ViewState<ArtefactMaterialWidget>, IArtefactMaterialState
{
    /// <summary>Where the slider ends. It begins at 0, and from 1 on the material takes part.</summary>
    const float FullScale = 100;

    public override string View => UiConstants.Views.Artefacts.Material;

    public string CurrencyKey => Material.Key;

    public BigDouble MinAmount => Material.MinAmount;

    public BigDouble MaxAmount => Material.MaxAmount;

    public BigDouble Amount => Material.Amount;

    public BigDouble Multiplier => Material.PowerMultiplier;

    public BigDouble BaseMultiplier => Material.BasePowerMultiplier;

    public bool IsUnlocked => Material.IsMaterialUnlocked;

    public bool IsIncluded => Material.IsIncluded;

    public bool IsEnough => Material.HasMinAmount;

    /// <summary>
    /// Stays 0 when he has enough already, when there is no player in the location, or when even
    /// both together fall short. With a minimum of 10 and 4 owned, 7 carried gives 7 (11 is
    /// enough), but 5 carried gives 0.
    /// </summary>
    public BigDouble Carried => !IsEnough && heroes.LocationPlayerOrNone?.Carried(CurrencyKey) is { } carried && MaxAmount + carried >= MinAmount ? carried : BigDouble.Zero;

    public Action? OnSetDefault { get; set; }

    PlanMaterialModel Material => Widget.Material;

    public void UpdateAmount(float scale)
    {
        // Position 1 gives MinAmount and 100 gives MaxAmount, with whole steps between: for 10 to
        // 110, position 50.5 is halfway and gives 60. From 1 on, a locked or insufficient material
        // keeps the amount it had.
        if (scale < 1) Material.Amount = BigDouble.Zero;
        else if (IsEnough && IsUnlocked) Material.Amount = MinAmount + BigDouble.Floor((scale - 1) / (FullScale - 1) * (MaxAmount - MinAmount));
    }

    public void Remove()
    {
        if (IsIncluded) SetDefault();
    }

    protected override void InitState() => world.Events<ArtefactSelectedEvent>().Subscribe(Lifetime, _ => SetDefault());

    void SetDefault()
    {
        // Model and slider hold their values separately, so both are put back, the amount first.
        UpdateAmount(0);
        OnSetDefault?.Invoke();
    }
}

public sealed class ArtefactMaterialView : AutoView<IArtefactMaterialState>
{
    public Slider? slider;

    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("update_amount", (float scale) => State.UpdateAmount(scale)),
        this.Event("remove", () => State.Remove()),
    ];

    protected override void Activate()
    {
        base.Activate();
        State.OnSetDefault += ResetSlider;
        ResetSlider();
        // Goes straight to the state, so the amount is cleared even when the view has no slider.
        State.UpdateAmount(0);
    }

    protected override void Deactivate()
    {
        // Must match the subscription in Activate, or the state would go on calling a view that is
        // no longer active.
        State.OnSetDefault -= ResetSlider;
        base.Deactivate();
    }

    void ResetSlider() => slider?.Value = 0;
}
