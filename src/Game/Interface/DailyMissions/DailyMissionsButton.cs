using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>The place of the missions' button, which is empty until they have begun.</summary>
public sealed record DailyMissionsContainerWidget : Widget
{
    public static readonly GlobalKey<DailyMissionsContainerState> GlobalKey = new();

    public DailyMissionsContainerWidget() => Key = GlobalKey;
}

public interface IDailyMissionsContainerState : IViewState
{
    WidgetState State { get; }

    IRectTransformRegistry Place { get; }
}

public sealed class DailyMissionsContainerState : ViewState<DailyMissionsContainerWidget>, IDailyMissionsContainerState
{
    readonly ChildHolder button;

    public DailyMissionsContainerState(DailyMissionsModels programmes) =>
        button = Child(() => programmes.TryGet(out var programme) && programme.DidFeatureOpen ? new DailyMissionsNavButtonWidget() : new EmptyWidget());

    public override string View => UiConstants.Views.DailyMissions.ContainerView;

    public WidgetState State => button.State;

    public IRectTransformRegistry Place { get; } = new RectTransformViewRegistry();
}

public sealed class DailyMissionsContainerView : AutoView<IDailyMissionsContainerState>
{
    public ViewPanel viewPanel = new();

    protected override void Render()
    {
        base.Render();
        State.Place.RectTransform = Element;
        viewPanel.Render(State.State);
    }
}

/// <summary>Opens the missions. It tells how long they last, whether something waits there, and what was just done.</summary>
public sealed record DailyMissionsNavButtonWidget : Widget;

public interface IDailyMissionsNavButtonState : IViewState
{
    int SecondsBeforeEnd { get; }

    bool IsLastDay { get; }

    /// <summary>A task or a chest.</summary>
    bool HasUnclaimedTasks { get; }

    bool IsMarked { get; }

    /// <summary>Something waits there, or he doesn't know it yet. Else it comes with what lies behind "More".</summary>
    bool IsNeeded { get; }

    /// <summary>What was done last, until it is claimed.</summary>
    string LastTaskKey { get; }

    string LastTaskIconKey { get; }

    /// <summary>The level that it asked for, or 0.</summary>
    int TaskGoalLvl { get; }

    /// <summary>Nothing else is new now.</summary>
    bool MayTell { get; }

    void Open();
}

public sealed class DailyMissionsNavButtonState(World world, DailyMissionsModels programmes, DailyMissionTasksModels tasks)
    : ViewState<DailyMissionsNavButtonWidget>, IDailyMissionsNavButtonState
{
    const int SecondsOfDay = 24 * 60 * 60;

    public override string View => UiConstants.Views.DailyMissions.NavButtonView;

    public int SecondsBeforeEnd => programmes.GetFirstAvailable()?.RemainingSeconds ?? 0;

    public bool IsLastDay => SecondsBeforeEnd <= SecondsOfDay;

    public bool HasUnclaimedTasks => tasks.HasUnclaimedTasks || HasReadyChest();

    public bool IsMarked => HasUnclaimedTasks && Context.IsCalled(HudCall.Missions);

    public bool IsNeeded => HasUnclaimedTasks || programmes.GetFirstAvailable() is { IsIntroduced: false } || Context.Find<IMainMenuContainerState>() is not { IsUnfolded: false };

    public bool MayTell => world.System<RightMomentSystem>().MayAppear;

    public string LastTaskKey => programmes.GetFirstAvailable()?.LastFinishedTaskKey ?? "";

    public string LastTaskIconKey => programmes.GetFirstAvailable()?.LastFinishedTaskIconKey ?? "";

    public int TaskGoalLvl => tasks.TryGet(LastTaskKey, out var task) && task.TaskGoal == TaskGoal.LEVEL_UP ? task.ShownGoalLevel : 0;

    protected override void InitState() => Context.Register(HudCall.Missions, () => programmes.TryGet(out var programme) && programme.DidFeatureOpen && HasUnclaimedTasks); // the button is gone with them

    public void Open() => world.InitiateFlowOfTap(new OpenDailyMissionsPopupFlow(Open: true, Automatic: false)).Forget();

    /// <summary>Asked in each frame.</summary>
    bool HasReadyChest()
    {
        if (!programmes.TryGet(out var programme)) return false;
        for (var chest = 1; chest < programme.TotalMilestones; chest++)
            if (tasks.IsReady(programme, chest)) return true;
        return false;
    }
}

public sealed class DailyMissionsNavButtonView : AutoView<IDailyMissionsNavButtonState>
{
    string? shownTask;

    protected override AutoViewEventBinding[] Events => [this.Event("open", () => State.Open())];

    /// <summary>What was done last slides out once, when nothing else is new.</summary>
    protected override void Update()
    {
        Element.HopIfNew(UiConstants.Messages.MISSIONS);
        var isNew = shownTask is not null && State.LastTaskKey.Length > 0 && State.LastTaskKey != shownTask;
        if (isNew && !(State.MayTell && Element.IsSeen())) return;
        if (isNew)
        {
            Element.SetTrigger("task_done");
            World.Default.Get<ISoundEffectService>().PlayOneShot(SoundKeys.TaskDone);
            World.Default.System<RightMomentSystem>().Introduced();
        }

        shownTask = State.LastTaskKey;
    }
}

static partial class SoundKeys
{
    public const string TaskDone = "Task_Done", Stamp = "Stamp";
}
