/*
 * Slows the world down for a moment, counts the seconds and then closes itself. The flow runner
 * pushes the screen, and InitState starts Run, which moves the countdown frame by frame and may
 * blink the attack zone. Run and Dispose share timerCurrent: if it is above zero on disposal, the
 * slow motion is still to be stopped.
 */
namespace Grellix.Game;

public readonly record struct OpenPauseScreenFlow(float Timer, int ExecType) : IFlow;

/// <summary>What can be seen of the world while it stands still.</summary>
public enum ExecuteWhilePausedType
{
    None = 0,
    BlinkAttackZone = 1,
}

/// <summary>The world stands still and comes back to its speed. Nothing covers it meanwhile.</summary>
public sealed record UniversalPauseScreenWidget(float CountdownTimeInSeconds, ExecuteWhilePausedType ExecuteWhilePausedType) : Widget
{
    public Action? OnClose { get; set; }
}

public interface IUniversalPauseScreenState : IViewState
{
    /// <summary>Seconds that are left.</summary>
    float TimerCurrent { get; }
}

public sealed class UniversalPauseScreenState(HeroAttackZoneVisualizationSystem zones) : ViewState<UniversalPauseScreenWidget>, IUniversalPauseScreenState
{
    const float MostSeconds = 1.5f, BlinkSeconds = 0.2f, SecondsAtFullSpeed = 0.2f;

    readonly Atom<float> timerCurrent = new(0);

    public override string View => UiConstants.Views.UniversalWidgets.UniversalPauseScreen;

    public float TimerCurrent => timerCurrent.Value;

    protected override void InitState() => Run().Forget();

    // Who closes it early plays on at full speed.
    protected override void Dispose()
    {
        // At zero the slow motion has had its full time and is left alone. The attack zone is
        // shown in either case, since blinking may have left it hidden.
        if (TimerCurrent > 0) TimeScale.StopSlowMotion();
        ShowAttackZone(true);
    }

    async Task Run()
    {
        var seconds = Math.Min(Widget.CountdownTimeInSeconds, MostSeconds);
        // Measured in unscaled time, because the game's own clock would be slowed along with the
        // world.
        var end = Clock.UnscaledTime + seconds;
        TimeScale.SlowMotion(seconds).Forget();
        for (timerCurrent.Value = seconds; TimerCurrent > 0; timerCurrent.Value = Math.Max(0, (float)(end - Clock.UnscaledTime)))
        {
            // Shown and hidden by turns of 0.2 seconds. With 1.5 seconds in all and 1.2 left, 0.3
            // have passed: that is turn 1, an odd one, so the zone is hidden.
            ShowAttackZone((int)((seconds - TimerCurrent) / BlinkSeconds) % 2 == 0);
            await Wait.NextFrame();
            // The screen may have been closed during the wait. Then Dispose has already tidied up,
            // and OnClose mustn't be called from here.
            if (Lifetime.IsEnded) return;
        }

        ShowAttackZone(true);
        await Wait.UnscaledSeconds(SecondsAtFullSpeed);
        Widget.OnClose?.Invoke();
    }

    void ShowAttackZone(bool isShown)
    {
        if (Widget.ExecuteWhilePausedType == ExecuteWhilePausedType.BlinkAttackZone) zones.BlinkAttackZone(isShown);
    }
}

public sealed class UniversalPauseScreenView : AutoView<IUniversalPauseScreenState>
{
    /// <summary>
    /// Whole seconds, cut and not rounded: 1.5 shows as 1, and anything below one as 0.
    /// </summary>
    protected override AutoViewVariableBinding[] Variables => [this.Variable("countdown_text", () => ((int)State.TimerCurrent).ToString(BigDouble.Culture), "9")];
}

public sealed class OpenPauseScreenFlowRunner : IFlowRunner<OpenPauseScreenFlow>
{
    /// <summary>
    /// The cast doesn't check the number: one that the enum lacks is accepted, and blinks nothing.
    /// </summary>
    public Task Execute(FlowContext context, OpenPauseScreenFlow flow) =>
        NavigatorRoutes.PushPauseScreen(context.RootNavigator, flow.Timer, (ExecuteWhilePausedType)flow.ExecType);
}
