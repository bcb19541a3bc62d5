namespace Grellix.Game;

/// <summary>Tells how rare an artefact of this plan may become, and what comes back.</summary>
public readonly record struct OpenArtefactCraftConfirmationFlow(string PlanKey) : IFlow;

public sealed class OpenArtefactCraftConfirmationFlowRunner : IFlowRunner<OpenArtefactCraftConfirmationFlow>
{
    public Task Execute(FlowContext context, OpenArtefactCraftConfirmationFlow flow) => NavigatorRoutes.PushArtefactCraftConfirmation(context.RootNavigator, flow.PlanKey);
}

/// <summary>Lets the player choose between the artefact that is worn and a new one.</summary>
public readonly record struct SelectArtefactFlow : IFlow;

public sealed class CreateArtefactFlowRunner(ArtefactsModel artefacts, ISoundEffectService sounds) : IFlowRunner<SelectArtefactFlow>
{
    public Task Execute(FlowContext context, SelectArtefactFlow flow) => artefacts.HasNewArtefact ? Select(context) : Task.CompletedTask;

    async Task Select(FlowContext context)
    {
        sounds.PlayOneShot(SoundKeys.Charm);
        if (await NavigatorRoutes.PushArtefactSelect(context.RootNavigator) is { } chosen) context.Execute(new SelectArtefactCommand(chosen));
    }
}
