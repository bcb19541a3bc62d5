/*
 * Brings offers, ad binges and piggy banks back to a fresh state. The clearing handlers walk over
 * all values of their model, active or not, and overwrite the data field by field, so a newly
 * added progress field survives until it is listed here too. Starting an offer touches a single
 * key and ends in the offer model's own start. Rolling cards are not written directly but changed
 * through a command.
 */
namespace Grellix.Domain;

/// <summary>Begins an offer, whatever its conditions say and however often it was there.</summary>
public readonly record struct StartOfferCheatCommand(string OfferKey) : ICommand;

/// <summary>Forgets all that was begun, won and bought of all offers.</summary>
public readonly record struct DebugClearOffersCommand : ICommand;

/// <summary>Forgets all binges.</summary>
public readonly record struct DebugClearRVBingesCommand : ICommand;

/// <summary>Forgets all jars.</summary>
public readonly record struct DebugClearPiggiesCommand : ICommand;

public sealed class StartOfferCheatCommandHandler(ContextualOffersModel offers) : ICommandHandler<StartOfferCheatCommand>
{
    public void Execute(CommandContext context, StartOfferCheatCommand command)
    {
        var offer = offers.Get(command.OfferKey);
        // Expiry and buy counts are cleared before Start(), which therefore finds the offer
        // unexpired and unbought. Earlier progress and the start time are not written here.
        offer.Data.IsExpired.Value = false;
        offer.StoreItem.Data.BuyCount.Value = 0;
        foreach (var item in offer.AdditionalStoreItems) item.Data.BuyCount.Value = 0;
        offer.Start();
    }
}

public sealed class DebugClearOffersCommandHandler(ContextualOffersModel offers) : ICommandHandler<DebugClearOffersCommand>
{
    public void Execute(CommandContext context, DebugClearOffersCommand command)
    {
        foreach (var offer in offers.Values)
        {
            // Buy counts live in the store items and not in the offer's data, so clearing the data
            // alone would leave them standing.
            offer.StoreItem.Data.BuyCount.Value = 0;
            foreach (var item in offer.AdditionalStoreItems) item.Data.BuyCount.Value = 0;

            var data = offer.Data;
            data.ClearProgress();
            data.IsActive.Value = data.IsExpired.Value = false;
            data.StartTime.Value = data.LastPopupTime.Value = default;
            data.StartLevel.Value = data.PointsProgressCurrentLevel.Value = data.PointsAccumulated.Value = 0;
            // One command goes out per card, so an offer without rolling cards sends none.
            foreach (var card in offer.RollingOfferModels) context.Execute(new ModifyRollingOffersDataCommand(card, -1, false, false));
        }
    }
}

public sealed class DebugClearRVBingesCommandHandler(RVBingesModel binges) : ICommandHandler<DebugClearRVBingesCommand>
{
    public void Execute(CommandContext context, DebugClearRVBingesCommand command)
    {
        foreach (var binge in binges.Values) (binge.Data.IsActive.Value, binge.Data.IsExpired.Value, binge.Data.AdsWatched.Value) = (false, false, 0);
    }
}

public sealed class DebugClearPiggiesCommandHandler(PiggyBanksModel banks) : ICommandHandler<DebugClearPiggiesCommand>
{
    public void Execute(CommandContext context, DebugClearPiggiesCommand command)
    {
        foreach (var bank in banks.Values)
        {
            var data = bank.Data;
            data.IsActive.Value = data.IsExpired.Value = data.IsPurchased.Value = false;
            data.StartDate.Value = default;
            data.CurrentCapacity.Value = BigDouble.Zero;
            data.StoreItemKey.Value = "";
            // Dates are removed key by key, so none from an earlier run of this bank remains.
            foreach (var key in data.FinishedDates.Keys()) data.FinishedDates.Remove(key);
        }
    }
}
