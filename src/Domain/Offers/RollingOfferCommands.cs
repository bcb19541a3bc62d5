namespace Grellix.Domain;

/// <summary>Creates the records of new cards.</summary>
public readonly record struct InitialConfigureRollingOffersCommand : ICommand;

/// <summary>Writes all that is saved of a card.</summary>
public readonly record struct ModifyRollingOffersDataCommand(RollingOfferModel? Model, int VisualIndex, bool StartAnim, bool IsClaiming) : ICommand;

/// <summary>Hangs the cards of a chain up, in the order of their table. One that hangs already stays as it is.</summary>
public readonly record struct HangRollingOffersCommand(string OfferKey) : ICommand;

/// <summary>The first card is taken: it moves to the end, all others move up, and its star and the count are noted. Belongs into the transaction that gives the goods.</summary>
public readonly record struct TakeRollingOfferCommand(string OfferKey, string CardKey) : ICommand;

public enum ProgressionType
{
    Points = 0,
    Level = 1,
    SetPoints = 2,
}

/// <summary>Changes the bar of a chain.</summary>
/// <param name="Type">Whether a card's points are added, the next level begins, or the points are set.</param>
/// <param name="Offer">The owner of the bar.</param>
/// <param name="RollingOffer">The card whose points are added.</param>
/// <param name="SubtractCurrentLevelPoints">Takes away first what the present level needs.</param>
/// <param name="SetPointsValue">The points that are set.</param>
public readonly record struct HandleOfferProgressionCommand(
    ProgressionType Type, ContextualOfferModel Offer, RollingOfferModel? RollingOffer, bool SubtractCurrentLevelPoints, int SetPointsValue) : ICommand;

public sealed class InitialConfigureRollingOffersCommandHandler(GameData gameData, LookupCollection<RollingOfferDef> defs)
    : CreateRecordsHandler<InitialConfigureRollingOffersCommand, RollingOfferDef, RollingOfferData>(defs, gameData.RollingOffers);

public sealed class RollingOfferCommandsHandler(ContextualOffersModel offers) :
    ICommandHandler<ModifyRollingOffersDataCommand>,
    ICommandHandler<HangRollingOffersCommand>,
    ICommandHandler<TakeRollingOfferCommand>,
    ICommandHandler<HandleOfferProgressionCommand>
{
    public void Execute(CommandContext context, ModifyRollingOffersDataCommand command)
    {
        if (command.Model?.Data is not { } data) return;
        data.OfferVisualIndex.Value = command.VisualIndex;
        data.StartAnimation.Value = command.StartAnim;
        data.IsClaiming.Value = command.IsClaiming;
    }

    public void Execute(CommandContext context, HangRollingOffersCommand command)
    {
        if (offers.TryFindOffer(command.OfferKey)?.RollingOfferModels is { } cards && !RollingChain.IsHung(cards)) Hang(context, cards);
    }

    public void Execute(CommandContext context, TakeRollingOfferCommand command)
    {
        var offer = offers.Get(command.OfferKey);
        var cards = offer.RollingOfferModels;
        var taken = cards.Find(card => card.Key == command.CardKey);
        if (taken is not { Place: 0 }) throw new InvalidOperationException($"The card '{command.CardKey}' isn't the first of its chain");

        List<RollingOfferModel> hanging = [.. RollingChain.Path(cards.Count).Select(place => cards.First(card => card.Place == place))];
        Hang(context, [.. hanging.Skip(1), taken]);
        context.Execute(new IncreaseOfferCumulativeRewardsCommand(offer.Key));
        context.Execute(new HandleOfferProgressionCommand(ProgressionType.Points, offer, taken, false, 0));
        context.RequestUserDataSave();
    }

    public void Execute(CommandContext context, HandleOfferProgressionCommand command)
    {
        var (offer, data) = (command.Offer, command.Offer.Data);
        if (command.SubtractCurrentLevelPoints && command.Type != ProgressionType.SetPoints) data.PointsAccumulated.Value -= offer.CurrentPointsProgressRequirement;
        switch (command.Type)
        {
            case ProgressionType.SetPoints:
                data.PointsAccumulated.Value = command.SetPointsValue;
                break;
            case ProgressionType.Level:
                var next = data.PointsProgressCurrentLevel.Value + 1;
                data.PointsProgressCurrentLevel.Value = next < offer.DropsOnLevelCompletion.Count ? next : 0;
                break;
            case ProgressionType.Points when command.RollingOffer is { } card:
                data.PointsAccumulated.Value += offer.PointsOf(card);
                break;
        }
    }

    static void Hang(CommandContext context, List<RollingOfferModel> cards)
    {
        var path = RollingChain.Path(cards.Count);
        for (var i = 0; i < path.Length; i++) context.Execute(new ModifyRollingOffersDataCommand(cards[i], path[i], false, false));
    }
}
