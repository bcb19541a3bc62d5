using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>What the missions say beside the button of the quests, behind which they stand. Empty until they have begun.</summary>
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

/// <summary>Tells what was just done. A tap on it opens the missions.</summary>
public sealed record DailyMissionsNavButtonWidget : Widget;

public interface IDailyMissionsNavButtonState : IViewState
{
    /// <summary>A task or a chest.</summary>
    bool HasUnclaimedTasks { get; }

    /// <summary>What was done last, until it is claimed.</summary>
    string LastTaskKey { get; }

    string LastTaskIconKey { get; }

    /// <summary>The level that it asked for, or 0.</summary>
    int TaskGoalLvl { get; }

    /// <summary>Nothing else is new now.</summary>
    bool MayTell { get; }

    /// <summary>The card of a building lies where it slides out.</summary>
    bool IsBesideSign { get; }

    void Open();
}

public sealed class DailyMissionsNavButtonState(World world, DailyMissionsModels programmes, DailyMissionTasksModels tasks, TaskPages pages)
    : ViewState<DailyMissionsNavButtonWidget>, IDailyMissionsNavButtonState
{
    public override string View => UiConstants.Views.DailyMissions.NavButtonView;

    public bool HasUnclaimedTasks => pages.HasReward(TaskTab.Missions);

    public bool MayTell => !IsBesideSign && world.System<RightMomentSystem>().MayAppear;

    public bool IsBesideSign => Context.IsBesideSign();

    public string LastTaskKey => programmes.GetFirstAvailable()?.LastFinishedTaskKey ?? "";

    public string LastTaskIconKey => programmes.GetFirstAvailable()?.LastFinishedTaskIconKey ?? "";

    public int TaskGoalLvl => tasks.TryGet(LastTaskKey, out var task) && task.TaskGoal == TaskGoal.LEVEL_UP ? task.ShownGoalLevel : 0;

    public void Open() => world.InitiateFlowOfTap(new OpenDailyMissionsPopupFlow(Open: true, Automatic: false)).Forget();
}

public sealed class DailyMissionsNavButtonView : AutoView<IDailyMissionsNavButtonState>
{
    string? shownTask;

    protected override AutoViewEventBinding[] Events => [this.Event("open", () => State.Open())];

    /// <summary>What was done last slides out once, when nothing else is new.</summary>
    protected override void Update()
    {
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
