namespace Grellix.Framework;

/// <summary>Brings all saved copies of live values up to date.</summary>
public readonly record struct SyncGamePropertiesCommand : ICommand;

public sealed class SyncGamePropertiesCommandHandler(GamePropertiesModel properties) : ICommandHandler<SyncGamePropertiesCommand>
{
    const int MOST_PASSES = 50;

    // A live value may itself depend on other properties, so one pass isn't always enough.
    public void Execute(CommandContext context, SyncGamePropertiesCommand command)
    {
        for (var pass = 0; pass < MOST_PASSES && !properties.IsSynced; pass++)
            foreach (var property in properties.AutoSyncedProperties)
                property.SyncIfRequired();
        if (!properties.IsSynced) throw new InvalidOperationException("Failed to sync GameProperties");
    }
}
