namespace Grellix.Game;

/// <summary>The first minute of a new game: the creature sleeps until the player taps the jar.</summary>
public readonly record struct IntroCinematicFlow : IFlow;

public sealed class IntroCinematicFlowRunner(IntroCinematicSystem intro, ConstructionFocusSystem constructions) : IFlowRunner<IntroCinematicFlow>
{
    const string Rocket = "Quester_Rocket_Main";

    public Task Execute(FlowContext context, IntroCinematicFlow flow)
    {
        if (intro.IsIntroCinematicActive) return Play(context);
        if (intro.IsIntroPassed) context.Execute(new MarkIntroCinematicSeenCommand());
        return Task.CompletedTask;
    }

    /// <summary>However it ends, nobody sees it a second time.</summary>
    async Task Play(FlowContext context)
    {
        await using var view = new Showing(context);
        view.BlockInput();
        using (context.AllowFlowInterruption(this)) await intro.WaitForStartTapAsync(); // who wants to leave may
        if (!intro.IsIntroCinematicActive) return; // the place was left
        try
        {
            await intro.PlayTimelineAsync();
        }
        finally
        {
            context.Execute(new MarkIntroCinematicSeenCommand());
            intro.FinishIntroCinematic();
        }

        await ShowAim(view);
    }

    /// <summary>What all of it is for.</summary>
    async Task ShowAim(Showing view)
    {
        var rocket = constructions.GetFocusConstruction(new FocusConstruction(Rocket, ConstructionFocusType.Construction, InLocation: true));
        if (rocket.IsAlive && await view.FlyTo(rocket)) await view.Say(UiConstants.FocusMessages.Aim);
    }
}
