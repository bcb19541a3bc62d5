/*
 * Hands the exchanger definitions and their saved records to CreateRecordsHandler, which does the
 * work; nothing is added to it here.
 */
namespace Grellix.Domain;

/// <summary>Creates the saved exchangers.</summary>
public readonly record struct InitialConfigureExchangersCommand : ICommand;

public sealed class InitialConfigureExchangersCommandHandler(LookupCollection<ExchangerDef> defs, GameData gameData)
    : CreateRecordsHandler<InitialConfigureExchangersCommand, ExchangerDef, ExchangerData>(defs, gameData.Exchangers);
