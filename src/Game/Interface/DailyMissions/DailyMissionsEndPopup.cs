/*
 * Sums up claimed missions and completed days in a popup, and closes through the callback that its
 * opener put into the widget.
 */
namespace Grellix.Game;

/// <summary>What the player has done in a programme: at its end, and before its big chest.</summary>
public sealed record DailyMissionsEndPopupWidget(bool IsChestUnlockFlow) : Widget
{
    public Action? OnClose { get; set; }
}

public interface IDailyMissionsEndPopupState : IViewState
{
    int MissionsCompleted { get; }

    int DaysCompleted { get; }

    bool IsChestUnlockFlow { get; }

    void Close();
}

public sealed class DailyMissionsEndPopupState(DailyMissionsModels programmes, DailyMissionTasksModels tasks) : ViewState<DailyMissionsEndPopupWidget>, IDailyMissionsEndPopupState
{
    public override string View => UiConstants.Views.DailyMissions.EndPopupView;

    public int MissionsCompleted => tasks.GetAllDailies().Count(static task => task.IsClaimed);

    /// <summary>
    /// A day counts only when all its tasks are claimed; one finished but unclaimed task holds it
    /// back. Days start at 0, so 3 unlockable days check 0, 1 and 2. A day with an empty list
    /// counts too.
    /// </summary>
    public int DaysCompleted => programmes.TryGet(out var programme)
        ? Enumerable.Range(0, programme.UnlockableDays).Count(day => tasks.GetDailyMissionTasksPerDay(day).TrueForAll(static task => task.IsClaimed))
        : 0;

    public bool IsChestUnlockFlow => Widget.IsChestUnlockFlow;

    public void Close() => Widget.OnClose?.Invoke();

    /// <summary>
    /// Going back runs the same Close as the button, so OnClose is called either way.
    /// </summary>
    protected override void InitState() => Context.Route?.OnBack(Lifetime, Close);
}

public sealed class DailyMissionsEndPopupView : AutoView<IDailyMissionsEndPopupState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("close", () => State.Close())];
}
