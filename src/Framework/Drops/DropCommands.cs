namespace Grellix.Framework;

public enum DropSourceType
{
    InGame = 1,
    Ads = 2,
    Iap = 3,
}

/// <summary>Puts a reward at the end of the queue. The player receives it when it is opened.</summary>
public readonly record struct QueueDropCommand(
    Drop Drop, DropSourceType SourceType, string? SourceName, string? SourceKey, bool NewCollectScreen, ScreenType ScreenType) : ICommand;

public sealed class QueueDropCommandHandler(UdDropRepo drops) : ICommandHandler<QueueDropCommand>
{
    public void Execute(CommandContext context, QueueDropCommand command)
    {
        drops.CreateInternal(command.Drop, command.SourceType, command.SourceName, command.SourceKey, command.NewCollectScreen, command.ScreenType);
        context.RequestUserDataSave();
    }
}

/// <summary>Makes a reward from its definition.</summary>
public readonly record struct BuildDropCommand(DropDef? Def) : ICommand<Drop>;

/// <summary>Takes a reward from the queue and gives it to the player.</summary>
/// <param name="DropGuid">Its key in the queue. One that isn't there any more is left alone.</param>
/// <param name="OnFinish">Called by the collect screen. Without that screen nobody calls it.</param>
/// <param name="WithoutScreen">Who opens it shows by himself that it has come.</param>
public readonly record struct OpenDropCommand(string DropGuid, Action? OnFinish = null, bool WithoutScreen = false) : ICommand;
