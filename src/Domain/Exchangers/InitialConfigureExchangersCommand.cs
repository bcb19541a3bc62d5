namespace Grellix.Domain;

/// <summary>Creates the saved exchangers.</summary>
public readonly record struct InitialConfigureExchangersCommand : ICommand;

public sealed class InitialConfigureExchangersCommandHandler(LookupCollection<ExchangerDef> defs, GameData gameData) : ICommandHandler<InitialConfigureExchangersCommand>
{
    public void Execute(CommandContext context, InitialConfigureExchangersCommand command)
    {
        foreach (var def in defs.Items) gameData.Exchangers.Lookup.GetOrCreate(def.key, out _);
    }
}
