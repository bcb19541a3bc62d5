namespace Grellix.Domain;

/// <summary>Creates the records of new tutorials. Who has caught something before there was one needs it no more.</summary>
public readonly record struct ConfigureTutorialsCommand : ICommand;

/// <summary>Goes on to the next stage.</summary>
/// <param name="Model">The tutorial. None: nothing happens.</param>
/// <param name="Reset">Back to the first stage instead.</param>
public readonly record struct IncreaseTutorialStageCommand(TutorialModel? Model, bool Reset) : ICommand;

/// <summary>Shows more of the interface.</summary>
/// <param name="Model">The tutorial. None: nothing happens.</param>
/// <param name="Increment">The next part. Otherwise the value counts.</param>
/// <param name="Value">The stage of the interface.</param>
public readonly record struct IncreaseTutorialUIStageCommand(TutorialModel? Model, bool Increment, int Value = 0) : ICommand;

public readonly record struct SetTutorialActiveCommand(TutorialModel? Model, bool Active) : ICommand;

public readonly record struct TutorialReachedUpgradesCommand(TutorialModel? Model, bool Value) : ICommand;

/// <summary>The tutorial is over: it stands at its last stage, and the whole interface is there.</summary>
public readonly record struct EndTutorialCommand(TutorialModel Model) : ICommand;

public readonly record struct MarkIntroCinematicSeenCommand : ICommand;

public sealed class TutorialCommandsHandler(GameData gameData, LookupCollection<TutorialDef> defs, GamePropertiesModel properties) :
    ICommandHandler<ConfigureTutorialsCommand>,
    ICommandHandler<IncreaseTutorialStageCommand>,
    ICommandHandler<IncreaseTutorialUIStageCommand>,
    ICommandHandler<SetTutorialActiveCommand>,
    ICommandHandler<TutorialReachedUpgradesCommand>,
    ICommandHandler<EndTutorialCommand>,
    ICommandHandler<MarkIntroCinematicSeenCommand>
{
    public void Execute(CommandContext context, ConfigureTutorialsCommand command)
    {
        foreach (var (key, def) in defs)
        {
            var record = gameData.TutorialsData.Lookup.GetOrCreate(key, out var isNew);
            if (isNew && properties.Get(GameProperties.Ints.UnitsCatched) > 0) record.CurrentStage.Value = def.totalStages - 1;
        }
    }

    public void Execute(CommandContext context, IncreaseTutorialStageCommand command)
    {
        if (command.Model?.Data is not { } tutorial) return;
        tutorial.CurrentStage.Value = command.Reset ? 0 : tutorial.CurrentStage.Value + 1;
        if (!command.Reset) context.Execute(new IncrementGamePropertyIntCommand(GameProperties.Ints.MainTutorialCurrentStage, 1));
    }

    public void Execute(CommandContext context, IncreaseTutorialUIStageCommand command)
    {
        if (command.Model?.Data is not { } tutorial) return;
        if (!command.Increment) tutorial.UIStage.Value = command.Value;
        else if (tutorial.UIStage.Value < TutorialModel.EVERYTHING) tutorial.UIStage.Value++;
    }

    public void Execute(CommandContext context, SetTutorialActiveCommand command) => command.Model?.Data.IsActive.Value = command.Active;

    public void Execute(CommandContext context, TutorialReachedUpgradesCommand command) => command.Model?.Data.ReachedUpgrades.Value = command.Value;

    public void Execute(CommandContext context, EndTutorialCommand command)
    {
        var tutorial = command.Model.Data;
        tutorial.CurrentStage.Value = command.Model.TotalStages - 1;
        tutorial.UIStage.Value = TutorialModel.EVERYTHING;
        tutorial.ReachedUpgrades.Value = true;
        tutorial.IsActive.Value = false;
    }

    public void Execute(CommandContext context, MarkIntroCinematicSeenCommand command) => gameData.HasSeenIntroCinematic.Value = true;
}
