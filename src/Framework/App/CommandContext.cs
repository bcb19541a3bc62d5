namespace Grellix.Framework;

/// <summary>What a handler can do besides writing. All handlers inside one command share it.</summary>
public sealed class CommandContext(App app)
{
    internal bool UserDataSaveRequested;

    /// <summary>Runs another command as part of this one.</summary>
    public void Execute<TCommand>(TCommand command) where TCommand : struct, ICommand => app.ExecuteDirect(command);

    /// <param name="command">The command.</param>
    /// <param name="_">Never read: it only names the type of the result.</param>
    public TResult Execute<TCommand, TResult>(TCommand command, TResult _) where TCommand : struct, ICommand<TResult> =>
        app.ExecuteDirect<TCommand, TResult>(command);

    /// <summary>The world's systems read it during the next frame.</summary>
    public void PublishEvent<TEvent>(TEvent data) where TEvent : struct => World.Default.PublishNextFrame(data);

    /// <summary>Saves the game once the outermost command has ended.</summary>
    public void RequestUserDataSave() => UserDataSaveRequested = true;
}
