namespace Grellix.Domain;

/// <summary>Creates the records of new cells.</summary>
public readonly record struct InitialConfigureDiscoOffersCommand : ICommand;

/// <summary>Counts a spin, and notes the cell that it has won.</summary>
public readonly record struct IncreaseDiscoOfferAndRemoveAddIndexCommand(string OfferKey, int Index) : ICommand;

/// <summary>Deals the second board if the first one is empty.</summary>
public readonly record struct CheckDiscoOfferAndResetCommand(string OfferKey) : ICommand;

/// <summary>A spin is paid: its cell is won, and the prize waits in the queue. All in one transaction, so that no restart pays twice or never.</summary>
/// <param name="OfferKey">The offer.</param>
/// <param name="Index">The cell, which was drawn before.</param>
/// <param name="IsFree">Whether the spin cost nothing, for reports.</param>
public readonly record struct WinDiscoOfferCommand(string OfferKey, int Index, bool IsFree) : ICommand;

public sealed class InitialConfigureDiscoOffersCommandHandler(GameData gameData, LookupCollection<DiscoOfferDef> defs)
    : CreateRecordsHandler<InitialConfigureDiscoOffersCommand, DiscoOfferDef, DiscoOfferData>(defs, gameData.DiscoOffers);

public sealed class DiscoOfferCommandsHandler(ContextualOffersModel offers, IAnalytics analytics) :
    ICommandHandler<IncreaseDiscoOfferAndRemoveAddIndexCommand>,
    ICommandHandler<CheckDiscoOfferAndResetCommand>,
    ICommandHandler<WinDiscoOfferCommand>
{
    const string Source = "disco_offer";

    public void Execute(CommandContext context, IncreaseDiscoOfferAndRemoveAddIndexCommand command)
    {
        if (offers.TryFindOffer(command.OfferKey)?.Data is not { } data) return;
        var won = data.DiscoOfferClaimedIndexes.Value;
        data.CumulativeRewardClaims.Value++;
        data.DiscoOfferClaimedIndexes.Value = won.Length == 0 ? $"{command.Index}" : $"{won},{command.Index}";
    }

    public void Execute(CommandContext context, CheckDiscoOfferAndResetCommand command)
    {
        if (offers.TryFindOffer(command.OfferKey) is not { CurrentDiscoOfferPool: <= 0, IsBoardEmpty: true } offer) return;
        offer.Data.CurrentDiscoOfferPool.Value++;
        offer.Data.DiscoOfferClaimedIndexes.Value = "";
    }

    public void Execute(CommandContext context, WinDiscoOfferCommand command)
    {
        var offer = offers.Get(command.OfferKey);
        if (ContextualOfferModel.IsNumberInListString(offer.DiscoOfferClaimedIndexes, command.Index)) throw new InvalidOperationException($"The cell {command.Index} was won before");

        var multiplier = offer.GetDiscoMultiplier(offer.CumulativeRewardClaims).Current;
        Drop[] drops = [.. offer.DiscoOfferModels[command.Index].Drops.OfType<CurrencyDropDef>()
            .Select(def => Drop.BigDouble("currency", def.currency, offer.GetDiscoAmount(def, multiplier)))];
        var reason = (command.IsFree ? "free" : "paid") + (command.Index % ContextualOfferModel.CellsOfBoard == offer.JackpotIndex ? "_jackpot" : "");
        foreach (var drop in drops) analytics.Send(new IAPCurrencyTransactionEvent(offer.Key, drop.ItemKey, drop.ReportedAmount(), Source, reason));

        context.Execute(new QueueDropCommand(Drop.LootBox("lootbox", Source, drops), DropSourceType.Iap, Source, Source, false, ScreenType.General));
        context.Execute(new IncreaseDiscoOfferAndRemoveAddIndexCommand(offer.Key, command.Index));
        context.RequestUserDataSave();
    }
}
