namespace Grellix.Framework;

/// <summary>A change of the saved game: a small value with exactly one handler.</summary>
public interface ICommand;

/// <summary>A change of the saved game whose handler answers.</summary>
public interface ICommand<TResult>;

public interface ICommandHandlerBase;

public interface ICommandHandler<TCommand> : ICommandHandlerBase where TCommand : struct, ICommand
{
    void Execute(CommandContext context, TCommand command);
}

public interface ICommandHandler<TCommand, TResult> : ICommandHandlerBase where TCommand : struct, ICommand<TResult>
{
    TResult Execute(CommandContext context, TCommand command);
}

/// <summary>Keeps a command that runs all the time out of the log.</summary>
public interface INonLoggedCommandHandler;
