namespace Grellix.Game;

/// <summary>Shows what has come to the place with all that the player has earned there, and says what he has from it.</summary>
public readonly record struct ShowLandmarkFlow : IFlow;

public sealed class ShowLandmarkFlowRunner(World world, ZoneLevelsModel stages, TemplateCache templates) : IFlowRunner<ShowLandmarkFlow>
{
    const float SecondsToAppear = 0.2f;

    readonly Filter landmarks = world.Filter.With<LandmarkComponent>().Build();

    public Task Execute(FlowContext context, ShowLandmarkFlow flow)
    {
        if (context.RootNavigator.Count > 1) return Task.CompletedTask;
        foreach (var entity in landmarks)
            if (entity.Get<LandmarkComponent>() is { target.Active: false } landmark && stages.Get(landmark.stage).IsUnlocked) return Show(context, entity, landmark);
        return Task.CompletedTask;
    }

    async Task Show(FlowContext context, Entity entity, LandmarkComponent landmark)
    {
        await using var view = new Showing(context);
        await view.FlyTo(entity);
        await Wait.UnscaledSeconds(SecondsToAppear);
        if (!landmark.target.IsAlive) return;
        landmark.target.Active = true;
        world.Execute(new SetBoolGamePropertyCommand($"Explained_{landmark.stage}", true)); // the film says it
        templates.ThrowConfetti(landmark.target.Transform.Position);
        if (view.IsCutShort) context.PublishEvent(new UINotificationMessageEventData($"FOCUS_{landmark.stage}"));
        await view.Say(landmark.stage);
    }
}
