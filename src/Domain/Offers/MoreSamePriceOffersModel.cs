namespace Grellix.Domain;

/// <summary>One of several steps that all cost the same. The count of their offer says whose turn it is.</summary>
public sealed class MoreSamePriceOfferModel(Lifetime lifetime, MoreSamePriceOfferDef def, MoreSamePriceOfferData data)
    : Model<MoreSamePriceOfferDef, MoreSamePriceOfferData>(lifetime, def, data)
{
    public string Key => Def.key;
    public MoreSamePriceOfferDef.OfferType Type => Def.type;
    public string? Linker => Def.linker;
    public List<DropDef> Drops => Def.drops;
}

/// <summary>All such steps.</summary>
public sealed class MoreSamePriceOffersModel(
    Lifetime lifetime, Func<MoreSamePriceOfferDef, MoreSamePriceOfferData, MoreSamePriceOfferModel> factory, LookupCollection<MoreSamePriceOfferDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<MoreSamePriceOfferDef, MoreSamePriceOfferData, MoreSamePriceOfferModel>(lifetime, factory, defs, gameData.MoreSamePriceOffers.Lookup)
{
    public new List<MoreSamePriceOfferModel> Values => base.Values;
}

public sealed class MoreSamePriceOffersModule : KeyedModelModule<MoreSamePriceOfferDef, MoreSamePriceOfferData, MoreSamePriceOfferModel, MoreSamePriceOffersModel>;

/// <summary>Creates the records of new steps.</summary>
public readonly record struct InitialConfigureMoreSamePriceOffersCommand : ICommand;

/// <summary>A step is taken. Behind the last one they begin anew. Belongs into the transaction that gives the goods.</summary>
public readonly record struct TakeMoreSamePriceStepCommand(string OfferKey, int Index) : ICommand;

public sealed class InitialConfigureMoreSamePriceOffersCommandHandler(GameData gameData, LookupCollection<MoreSamePriceOfferDef> defs)
    : CreateRecordsHandler<InitialConfigureMoreSamePriceOffersCommand, MoreSamePriceOfferDef, MoreSamePriceOfferData>(defs, gameData.MoreSamePriceOffers);

public sealed class TakeMoreSamePriceStepCommandHandler(ContextualOffersModel offers) : ICommandHandler<TakeMoreSamePriceStepCommand>
{
    public void Execute(CommandContext context, TakeMoreSamePriceStepCommand command)
    {
        var offer = offers.Get(command.OfferKey);
        if (command.Index != offer.CumulativeRewardClaims) throw new InvalidOperationException($"It isn't the turn of step {command.Index} of '{offer.Key}'");

        if (command.Index == offer.MoreSamePriceOfferModels.Count - 1) context.Execute(new ResetOfferCumulativeRewardsCommand(offer.Key));
        else context.Execute(new IncreaseOfferCumulativeRewardsCommand(offer.Key));
        context.RequestUserDataSave();
    }
}
