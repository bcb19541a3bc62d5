/*
 * Shows one chest of the missions bar and answers taps on it. The state reads the programme and
 * task models for the chest that Widget.Id names, and the view binds three reward slots from it. A
 * tap goes back to the popup state, which opens the chest or shows its tooltip. Ids run from 1 to
 * TotalMilestones - 1, as the popup builds them. A programme must exist when the state is
 * constructed; without one the popup builds no chests.
 */
namespace Grellix.Game;

/// <summary>One chest at the bar. Until it is reached a tap shows what it holds.</summary>
public sealed record DailyMissionsMilestoneWidget(int Id, DailyMissionsPopupState Popup) : Widget;

public interface IDailyMissionsMilestoneState : IViewState
{
    /// <summary>The Stamps that it needs.</summary>
    BigDouble Amount { get; }

    string IconKey { get; }

    bool IsDone { get; }

    bool IsReady { get; }

    /// <summary>The last one.</summary>
    bool IsBig { get; }

    bool ShowTooltip { get; }

    IReadOnlyList<OfferSlot> Rewards { get; }

    void OnClick();
}

public sealed class DailyMissionsMilestoneState : ViewState<DailyMissionsMilestoneWidget>, IDailyMissionsMilestoneState
{
    readonly DailyMissionTasksModels tasks;
    readonly DailyMissionsModel programme;
    readonly Computed<List<OfferSlot>> rewards;

    public DailyMissionsMilestoneState(DailyMissionsModels programmes, DailyMissionTasksModels tasks, CurrenciesModel currencies)
    {
        (this.tasks, programme) = (tasks, programmes.GetFirstAvailable()!);
        // A drop that can describe itself as a slot does so. A skin or a card pack that can't is
        // shown as an amount of 1 under a key chosen here.
        rewards = new(Lifetime, () => [.. programme.GetMilestoneRewards(Widget.Id).Select(drop =>
        {
            var slot = default(OfferSlot);
            if (drop.TryGetOfferSlot(currencies, ref slot)) return slot;
            return drop switch { HeroSkinDropDef skin => new(true, 1, skin.heroSkin), CardPackDropDef => new(true, 1, "cards"), _ => slot };
        })]);
    }

    public override string View => UiConstants.Views.DailyMissions.MilestoneView;

    /// <summary>
    /// The threshold is a fraction of all Stamps, rounded: 95 Stamps at 0.33 give 31.35, shown as
    /// 31.
    /// </summary>
    public BigDouble Amount => BigDouble.Round(tasks.TotalStamps * programme.GetMilestoneProgressNeeded(Widget.Id));

    public string IconKey => (IsDone ? programme.Def.lootBoxOpenIconKeys : programme.Def.lootBoxIconKeys)[Widget.Id];

    public bool IsDone => programme.GetIsMilestoneDataRewardedById(Widget.Id);

    /// <summary>
    /// With seen: true the Stamps still in flight don't count, so the chest turns ready on landing,
    /// not at the claim.
    /// </summary>
    public bool IsReady => tasks.IsReady(programme, Widget.Id, seen: true);

    public bool IsBig => Widget.Id == programme.TotalMilestones - 1;

    public bool ShowTooltip => Widget.Popup.Tooltip == Widget.Id;

    public IReadOnlyList<OfferSlot> Rewards => rewards.Value;

    public void OnClick()
    {
        if (IsDone) return;
        if (IsReady) Widget.Popup.OpenChest(Widget.Id).Forget();
        else Widget.Popup.ShowTooltip(Widget.Id).Forget();
    }
}

public sealed class DailyMissionsMilestoneView : AutoView<IDailyMissionsMilestoneState>
{
    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("slot1_amount", () => Slot(0).amount, 15),
        this.Variable("slot1_key", () => Slot(0).key ?? "", "HardCurrency"),
        this.Variable("slot2_active", () => Slot(1).active, true),
        this.Variable("slot2_amount", () => Slot(1).amount, 50),
        this.Variable("slot2_key", () => Slot(1).key ?? "", "Caviar"),
        this.Variable("slot3_active", () => Slot(2).active),
        this.Variable("slot3_amount", () => Slot(2).amount, 50),
        this.Variable("slot3_key", () => Slot(2).key ?? "", "Money"),
    ];

    protected override AutoViewEventBinding[] Events => [this.Event("on_click", () => State.OnClick())];

    /// <summary>
    /// Missing rewards give an empty slot, so the bindings may ask for three whatever the chest
    /// holds.
    /// </summary>
    OfferSlot Slot(int index) => index < State.Rewards.Count ? State.Rewards[index] : default;
}
