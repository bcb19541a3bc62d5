/*
 * Checks how commands run in a transaction: when they commit, when they save, what a failure
 * leaves behind and which handler is used. Each test drives a TestApp with PurseData, whose coins
 * show what was written and whose Saves counts the saves. A handler reaches further commands
 * through its CommandContext, which joins the running transaction, while a call from outside wants
 * to open its own. The small commands and handlers at the end each cause one situation, and the
 * purse also serves other tests.
 */
namespace Grellix.Framework.Tests;

public class CommandTests : IDisposable
{
    readonly TestApp<PurseData> app = new(args => new PurseData(args));

    public void Dispose() => app.Dispose();

    [Fact]
    public void A_command_writes_commits_and_saves_once()
    {
        // Three nested runs earn 5 each and each asks for a save, but there is only one save, when
        // the outermost command is done.
        app.Execute(new EarnCommand(5, Times: 3));

        Assert.Equal(15, app.Data.Coins.Value);
        Assert.Equal(1, app.Saves);
        Assert.Equal(8, app.Execute(new TakeCommand(8), 0));
        Assert.Equal(7, app.Data.Coins.Value);
        // Taking coins succeeds without asking for a save, so the count stays.
        Assert.Equal(1, app.Saves);
    }

    [Fact]
    public void A_refusal_closes_the_transaction_and_forgets_its_save_request()
    {
        // The handler asks for a save and then throws before writing anything. The transaction can
        // close, and the request must not pass to the next command.
        var error = Assert.Throws<InvalidOperationException>(() => app.Execute(new TakeCommand(8), 0));

        Assert.Equal("Only 0 coins", error.Message);
        Assert.False(app.Saved.IsTransactionActive);
        app.Execute(new SilentCommand());
        Assert.Equal(0, app.Saves);
        app.Execute(new EarnCommand(1, 1));
        Assert.Equal(1, app.Saves);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void After_a_half_written_command_nothing_runs_and_nothing_is_saved(bool inBatch)
    {
        app.Get<EarnCommandHandler>();
        var batch = new BatchCommand();
        batch.Add(new EarnCommand(1, 1));
        batch.Add(new BreakCommand());

        if (inBatch) Assert.Throws<ArithmeticException>(() => app.App.FlowContext.Execute(batch));
        else Assert.Throws<ArithmeticException>(() => app.Execute(new EarnThenBreakCommand()));

        // The coin was written before the exception, so the transaction stays open. This blocks
        // later commands and keeps the half-done state from being saved.
        Assert.True(app.Saved.IsTransactionActive);
        Assert.Equal("Transaction already active", Assert.Throws<InvalidOperationException>(() => app.Execute(new SilentCommand())).Message);
        Assert.Equal(0, app.Saves);
    }

    [Fact]
    public void A_command_without_handler_is_named_and_the_next_one_works()
    {
        var error = Assert.Throws<InvalidOperationException>(() => app.Execute(new UnknownCommand()));

        Assert.Contains(nameof(UnknownCommand), error.Message);
        app.Execute(new EarnCommand(1, 1));
        Assert.Equal(1, app.Data.Coins.Value);
    }

    [Fact]
    public void Only_the_context_joins_a_running_command()
    {
        app.Execute(new ExecuteThroughTheWorldCommand());

        // World.Default.Execute tries to open a second transaction and is refused. The handler
        // catches that and then earns its coin through the context.
        Assert.Equal("Transaction already active", ExecuteThroughTheWorldCommandHandler.Error);
        Assert.Equal(1, app.Data.Coins.Value);
    }

    [Fact]
    public void Commands_that_a_commit_wakes_share_its_save()
    {
        var woken = 0;
        _ = new Reaction(app.Lifetime, () =>
        {
            // Reads the coins before anything else, so they are tracked even when the run ends
            // here. Starting from 1, the reaction earns at 1 and at 2 and stops at 3: two wakings
            // and one save in total.
            if (app.Data.Coins.Value is 0 or >= 3) return;
            woken++;
            app.Execute(new EarnCommand(1, 1));
        });

        app.Execute(new EarnCommand(1, 1));

        Assert.Equal((3, 2, 1), (app.Data.Coins.Value, woken, app.Saves));
    }

    [Fact]
    public void What_a_handler_reads_is_not_tracked_for_its_caller()
    {
        var runs = 0;
        _ = new Reaction(app.Lifetime, () =>
        {
            runs++;
            // LookCommand reads the coins inside the reaction. If that read were tracked, the
            // earning below would run the reaction a second time.
            app.Execute(new LookCommand());
        });

        app.Execute(new EarnCommand(1, 1));

        Assert.Equal(1, runs);
    }

    [Fact]
    public void A_batch_keeps_the_handlers_of_the_moment_it_was_filled()
    {
        var batch = new BatchCommand();
        batch.Add(new UnknownCommand());
        app.App.RegisterCommandHandler(typeof(UnknownCommand), new LateHandler());
        // The command was added while it had no handler, and registering one afterwards doesn't
        // help this batch. The direct call below does find the new handler.
        Assert.Throws<InvalidOperationException>(() => app.App.FlowContext.Execute(batch));

        app.Execute(new UnknownCommand());
        Assert.Equal(1, app.Data.Coins.Value);

        var version = app.Saved.TransactionVersion;
        batch.Clear();
        app.App.FlowContext.Execute(batch);
        // An empty batch leaves the transaction version as it was.
        Assert.Equal(version, app.Saved.TransactionVersion);
    }

    [Fact]
    public void A_handler_of_another_command_is_refused()
    {
        using var warnings = new LogCapture();
        // LateHandler handles UnknownCommand, so registering it for SilentCommand is refused with
        // a log message and not an exception.
        app.App.RegisterCommandHandler(typeof(SilentCommand), new LateHandler());
        Assert.Equal(["Failed to register command handler for command 'SilentCommand'"], warnings.Messages);
    }

    [MadeByHand]
    sealed class LateHandler : ICommandHandler<UnknownCommand>
    {
        /// <summary>
        /// Made without constructor arguments, so it gets the purse through the current app, whose
        /// user data service is the TestApp itself.
        /// </summary>
        public void Execute(CommandContext context, UnknownCommand command) => ((TestApp<PurseData>)App.Current.UserDataService).Data.Coins.Value++;
    }
}

public sealed class PurseData : UdObject
{
    public readonly UdValue<int> Coins;
    public readonly UdGamePropertiesData Properties;

    public PurseData(UdArgs args) : base(args)
    {
        // The names given to Child are the keys of the stored data, so they must differ from each
        // other.
        Coins = Child("coins");
        Properties = new(Child("properties"));
    }
}

readonly record struct EarnCommand(int Amount, int Times) : ICommand;

sealed class EarnCommandHandler(PurseData purse) : ICommandHandler<EarnCommand>
{
    public void Execute(CommandContext context, EarnCommand command)
    {
        purse.Coins.Value += command.Amount;
        // Runs itself through the context with one time less, until Times is 1. Zero or less also
        // earns once, because the amount is added before the check.
        if (command.Times > 1) context.Execute(command with { Times = command.Times - 1 });
        context.RequestUserDataSave();
    }
}

readonly record struct TakeCommand(int Amount) : ICommand<int>;

sealed class TakeCommandHandler(PurseData purse) : ICommandHandler<TakeCommand, int>
{
    public int Execute(CommandContext context, TakeCommand command)
    {
        if (purse.Coins.Value < command.Amount)
        {
            // Asked for before the refusal on purpose, so a test can see that a failed command's
            // request is dropped.
            context.RequestUserDataSave();
            throw new InvalidOperationException($"Only {purse.Coins.Value} coins");
        }

        purse.Coins.Value -= command.Amount;
        return command.Amount;
    }
}

readonly record struct SilentCommand : ICommand;

sealed class SilentCommandHandler : ICommandHandler<SilentCommand>
{
    public void Execute(CommandContext context, SilentCommand command)
    {
    }
}

readonly record struct LookCommand : ICommand;

sealed class LookCommandHandler(PurseData purse) : ICommandHandler<LookCommand>
{
    public void Execute(CommandContext context, LookCommand command) => _ = purse.Coins.Value;
}

readonly record struct BreakCommand : ICommand;

sealed class BreakCommandHandler : ICommandHandler<BreakCommand>
{
    public void Execute(CommandContext context, BreakCommand command) => throw new ArithmeticException();
}

readonly record struct EarnThenBreakCommand : ICommand;

sealed class EarnThenBreakCommandHandler : ICommandHandler<EarnThenBreakCommand>
{
    public void Execute(CommandContext context, EarnThenBreakCommand command)
    {
        context.Execute(new EarnCommand(1, 1));
        context.Execute(new BreakCommand());
    }
}

readonly record struct UnknownCommand : ICommand;

readonly record struct ExecuteThroughTheWorldCommand : ICommand;

sealed class ExecuteThroughTheWorldCommandHandler : ICommandHandler<ExecuteThroughTheWorldCommand>
{
    /// <summary>
    /// Kept per thread, so tests running in parallel don't overwrite each other's message. It must
    /// be read on the thread that ran the command.
    /// </summary>
    [ThreadStatic] public static string? Error;

    public void Execute(CommandContext context, ExecuteThroughTheWorldCommand command)
    {
        try
        {
            World.Default.Execute(new SilentCommand());
        }
        catch (InvalidOperationException error)
        {
            Error = error.Message;
        }

        // Runs after the refused call to show that the outer transaction is still usable.
        context.Execute(new EarnCommand(1, 1));
    }
}
