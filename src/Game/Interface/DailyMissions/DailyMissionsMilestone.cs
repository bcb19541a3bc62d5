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
    readonly World world;
    readonly DailyMissionTasksModels tasks;
    readonly DailyMissionsModel programme;
    readonly Computed<List<OfferSlot>> rewards;
    bool isOpening;

    public DailyMissionsMilestoneState(World world, DailyMissionsModels programmes, DailyMissionTasksModels tasks, CurrenciesModel currencies)
    {
        (this.world, this.tasks, programme) = (world, tasks, programmes.GetFirstAvailable()!);
        rewards = new(Lifetime, () => [.. programme.GetMilestoneRewards(Widget.Id).Select(drop =>
        {
            var slot = default(OfferSlot);
            if (drop.TryGetOfferSlot(currencies, ref slot)) return slot;
            return drop switch { HeroSkinDropDef skin => new(true, 1, skin.heroSkin), CardPackDropDef => new(true, 1, "cards"), _ => slot };
        })]);
    }

    public override string View => UiConstants.Views.DailyMissions.MilestoneView;

    public BigDouble Amount => BigDouble.Round(tasks.TotalStamps * programme.GetMilestoneProgressNeeded(Widget.Id));

    public string IconKey => (IsDone ? programme.Def.lootBoxOpenIconKeys : programme.Def.lootBoxIconKeys)[Widget.Id];

    public bool IsDone => programme.GetIsMilestoneDataRewardedById(Widget.Id);

    public bool IsReady => tasks.IsReady(programme, Widget.Id, seen: true);

    public bool IsBig => Widget.Id == programme.TotalMilestones - 1;

    public bool ShowTooltip => Widget.Popup.Tooltip == Widget.Id;

    public IReadOnlyList<OfferSlot> Rewards => rewards.Value;

    public void OnClick()
    {
        if (isOpening || IsDone) return;
        if (IsReady) Open().Forget();
        else Widget.Popup.ShowTooltip(Widget.Id).Forget();
    }

    /// <summary>Before the big one comes the summary.</summary>
    async Task Open()
    {
        isOpening = true;
        try
        {
            var isSeen = !IsBig;
            if (IsBig) await world.InitiateFlowOfTap(new OpenDailyMissionsEndPopupFlow(IsChestUnlockFlow: true, () => isSeen = true));
            if (!isSeen) return;
            var mark = new BatchCommand();
            mark.Add(new DailyMissionsSetMilestoneCommand(programme, Widget.Id));
            await world.InitiateFlowOfTap(new GeneralDropFlow(
                DropSources.MissionChests, "daily-missions-panel", programme.GetMilestoneRewards(Widget.Id), newCollectScreen: true, ScreenType.General, null)
            { CommitWith = mark });
        }
        finally
        {
            isOpening = false;
        }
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

    OfferSlot Slot(int index) => index < State.Rewards.Count ? State.Rewards[index] : default;
}
