/*
 * Runs commands against the user data, each in a transaction of its own. The
 * ExecuteWithTransaction overloads open a Transaction, run the handler or batch, commit, and call
 * End in a finally block; the ExecuteDirect overloads only find and run the handler. Commands may
 * nest, and a shared counter tells when the outermost one ends. Only then is a requested save
 * started and the task from EndOfCommand completed.
 */
namespace Grellix.Framework;

public sealed partial class App
{
    /// <summary>
    /// Depth of nesting: an inner command takes it from 1 to 2 and back to 1, and only the return
    /// to 0 ends the outermost command.
    /// </summary>
    int executingCommands;
    /// <summary>
    /// Made only when EndOfCommand is asked for, and shared by all who ask before the outermost
    /// command ends.
    /// </summary>
    TaskCompletionSource<bool>? outermostCommand;

    public void RegisterCommandHandler(Type commandType, ICommandHandlerBase handler)
    {
        ArgumentNullException.ThrowIfNull(commandType);
        ArgumentNullException.ThrowIfNull(handler);
        // A handler that can't be registered is only warned about; nothing is thrown to the
        // caller.
        if (!TryRegister(typeof(ICommandHandler<>), handler, commandType))
            Log.Warning($"Failed to register command handler for command '{commandType.Name}'");
    }

    public void RegisterCommandHandler(Type commandType, Type resultType, ICommandHandlerBase handler)
    {
        ArgumentNullException.ThrowIfNull(commandType);
        ArgumentNullException.ThrowIfNull(resultType);
        ArgumentNullException.ThrowIfNull(handler);
        if (!TryRegister(typeof(ICommandHandler<,>), handler, commandType, resultType))
            Log.Warning($"Failed to register command handler for command '{commandType.Name}'");
    }

    internal void ExecuteWithTransaction<TCommand>(TCommand command) where TCommand : struct, ICommand
    {
        var transaction = new Transaction(this);
        try
        {
            ExecuteDirect(command);
            transaction.Commit();
        }
        finally
        {
            // Runs also when the handler or the commit throws, else the counter would stay raised
            // and no later command would count as outermost.
            transaction.End();
        }
    }

    internal TResult ExecuteWithTransaction<TCommand, TResult>(TCommand command) where TCommand : struct, ICommand<TResult>
    {
        var transaction = new Transaction(this);
        try
        {
            var result = ExecuteDirect<TCommand, TResult>(command);
            transaction.Commit();
            return result;
        }
        finally
        {
            transaction.End();
        }
    }

    internal void ExecuteWithTransaction(BatchCommand batchCommand)
    {
        // An empty batch opens no transaction, so it neither commits nor starts a save.
        if (batchCommand.Empty) return;
        var transaction = new Transaction(this);
        try
        {
            batchCommand.Execute();
            transaction.Commit();
        }
        finally
        {
            transaction.End();
        }
    }

    internal void ExecuteDirect<TCommand>(TCommand command) where TCommand : struct, ICommand =>
        Execute(FindHandler<ICommandHandler<TCommand>>(), command);

    internal TResult ExecuteDirect<TCommand, TResult>(TCommand command) where TCommand : struct, ICommand<TResult>
    {
        var handler = FindHandler<ICommandHandler<TCommand, TResult>>() ?? throw new InvalidOperationException($"No handler is registered for '{typeof(TCommand).Name}'");
        // Logged before the handler runs, so the command is in the log even if its handler throws.
        // Handlers marked INonLoggedCommandHandler are left out.
        if (Log.IsInformationLogged && handler is not INonLoggedCommandHandler) Log.Information($"{command}");
        return handler.Execute(CommandContext, command);
    }

    internal void Execute<TCommand>(ICommandHandler<TCommand>? handler, TCommand command) where TCommand : struct, ICommand
    {
        if (handler is null) throw new InvalidOperationException($"No handler is registered for '{typeof(TCommand).Name}'");
        if (Log.IsInformationLogged && handler is not INonLoggedCommandHandler) Log.Information($"{command}");
        handler.Execute(CommandContext, command);
    }

    /// <summary>Ends with the outermost command: true if it went well.</summary>
    Task<bool> EndOfCommand() => (outermostCommand ??= new TaskCompletionSource<bool>()).Task;

    /// <summary>One command, from the opening of its transaction to all that its commit wakes.</summary>
    ref struct Transaction
    {
        readonly App app;
        readonly UdRoot root;
        readonly bool saveWasRequested;
        readonly Reactive.UntrackedScope untracked;
        bool handlerReturned;

        /// <summary>
        /// Called before the try block, so End doesn't run if this throws. The counter is raised
        /// last for that reason: a transaction that failed to open isn't counted.
        /// </summary>
        public Transaction(App app)
        {
            this.app = app;
            root = app.UserDataService.Root;
            root.BeginTransaction();
            saveWasRequested = app.CommandContext.UserDataSaveRequested;
            untracked = Reactive.Untracked(); // else a reaction would depend on all that its command looked at
            app.executingCommands++;
        }

        public void Commit()
        {
            // Set before the commit: if the commit throws, End must not treat it as a handler
            // failure and cancel. Whether all went well is then told by the transaction still
            // being open or not.
            handlerReturned = true;
            root.CommitTransaction();
        }

        public readonly void End()
        {
            if (!handlerReturned)
            {
                // Nothing can be taken back: a half-written transaction stays open, and the main loop stops the game.
                if (!root.HasWrites) root.CancelTransaction();
                // Drops a save request made by the failed command but keeps an earlier one: if it
                // was false before and the handler set it, it is false again; if an outer command
                // had set it, it stays true.
                app.CommandContext.UserDataSaveRequested = saveWasRequested;
            }

            untracked.Dispose();

            // What new models and reactions execute during a commit counts as inside: there is one save for all.
            if (--app.executingCommands == 0) app.EndOutermostCommand(handlerReturned && !root.IsTransactionOpened);
        }
    }

    void EndOutermostCommand(bool wentWell)
    {
        // Detached first, so that whoever calls EndOfCommand during the save or from a
        // continuation gets a new task for the next command instead of this finished one.
        var ended = outermostCommand;
        outermostCommand = null;
        try
        {
            if (!wentWell || !CommandContext.UserDataSaveRequested) return;
            // Cleared before the save starts, so a request made from then on isn't wiped out.
            CommandContext.UserDataSaveRequested = false;
            UserDataService.SaveInBackground();
        }
        finally
        {
            // Waiting callers are released in any case, even if starting the save throws. The
            // result speaks of the command, not of the save, and continuations may run right
            // inside this call.
            ended?.SetResult(wentWell);
        }
    }
}
