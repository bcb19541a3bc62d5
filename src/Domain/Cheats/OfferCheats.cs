namespace Grellix.Domain;

/// <summary>Begins an offer, whatever its conditions say and however often it was there.</summary>
public readonly record struct StartOfferCheatCommand(string OfferKey) : ICommand;

public sealed class StartOfferCheatCommandHandler(ContextualOffersModel offers) : ICommandHandler<StartOfferCheatCommand>
{
    public void Execute(CommandContext context, StartOfferCheatCommand command)
    {
        var offer = offers.Get(command.OfferKey);
        offer.Data.IsExpired.Value = false;
        offer.StoreItem.Data.BuyCount.Value = 0;
        foreach (var item in offer.AdditionalStoreItems) item.Data.BuyCount.Value = 0;
        offer.Start();
    }
}
