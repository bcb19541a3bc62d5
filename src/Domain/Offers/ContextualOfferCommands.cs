namespace Grellix.Domain;

/// <summary>Creates the records of new offers, and notes which want to open their page in this session.</summary>
public readonly record struct InitialConfigureContextualOffersCommand : ICommand;

/// <summary>Ends an offer. What of it was paid for and not taken yet comes now.</summary>
public readonly record struct ExpireOfferCommand(string OfferKey) : ICommand;

/// <summary>Nobody has heard of the offer, and now it comes too late. It may begin another time.</summary>
public readonly record struct LeaveOutOfferCommand(string OfferKey) : ICommand;

/// <summary>The clock was put back behind the begin of an offer: its time begins anew, now. Of a pack by days the next one opens at the next midnight.</summary>
public readonly record struct MendOfferTimeCommand(string OfferKey) : ICommand;

/// <summary>The page of an offer opens by itself.</summary>
public readonly record struct SavePopupTimeCommand(string OfferKey) : ICommand;

/// <summary>Counts a card or a step that was taken.</summary>
public readonly record struct IncreaseOfferCumulativeRewardsCommand(string OfferKey) : ICommand;

/// <summary>The steps begin anew.</summary>
public readonly record struct ResetOfferCumulativeRewardsCommand(string OfferKey) : ICommand;

/// <summary>Notes how many days of a pack were bought.</summary>
/// <param name="OfferKey">The offer.</param>
/// <param name="DayIndex">So many.</param>
/// <param name="InitializeStartTime">Whether it is the first one: its days are counted from now.</param>
/// <param name="VisIndex">Of how many days the creature has shown what it wears.</param>
public readonly record struct SetDayBasedContextualOfferCurrentDayIndexCommand(string OfferKey, int DayIndex, bool InitializeStartTime, int VisIndex) : ICommand;

public sealed class InitialConfigureContextualOffersCommandHandler(ContextualOffersModel offers, GameData gameData, LookupCollection<ContextualOfferDef> defs, ITimeService time)
    : ICommandHandler<InitialConfigureContextualOffersCommand>
{
    public void Execute(CommandContext context, InitialConfigureContextualOffersCommand command)
    {
        foreach (var def in defs.Items) gameData.ContextualOffers.Lookup.GetOrCreate(def.key, out _);

        var today = time.TotalDays(time.Now);
        foreach (var offer in offers.Values)
        {
            if (!offer.PopupOnStart || !offer.IsAvailable || offer.ShouldExpire || !offer.IsWithinItsDays || offer.IsDayBased && !offer.IsNextDayOpen) continue;
            if (!offer.Def.showOnlyFirstSession || time.TotalDays(offer.Data.LastPopupTime.Value) != today) offer.ShouldPopUp = true;
        }
    }
}

public sealed class ContextualOfferCommandsHandler(ContextualOffersModel offers, ITimeService time) :
    ICommandHandler<ExpireOfferCommand>,
    ICommandHandler<LeaveOutOfferCommand>,
    ICommandHandler<MendOfferTimeCommand>,
    ICommandHandler<SavePopupTimeCommand>,
    ICommandHandler<IncreaseOfferCumulativeRewardsCommand>,
    ICommandHandler<ResetOfferCumulativeRewardsCommand>,
    ICommandHandler<SetDayBasedContextualOfferCurrentDayIndexCommand>
{
    public void Execute(CommandContext context, ExpireOfferCommand command)
    {
        if (offers.TryFindOffer(command.OfferKey) is not { } offer) return;

        if (offer.FreeAvailable) GiveFreeHalf(context, offer);
        offer.Data.IsExpired.Value = !offer.Repeatable;
        offer.Data.IsActive.Value = false;
        offer.Data.IsActiveDayBased.Value = false;
        offer.Data.CumulativeRewardClaims.Value = 0;
        foreach (var card in offer.RollingOfferModels) context.Execute(new ModifyRollingOffersDataCommand(card, -1, false, false));
        context.RequestUserDataSave();
    }

    public void Execute(CommandContext context, LeaveOutOfferCommand command) => offers.Get(command.OfferKey).Data.IsActive.Value = false;

    public void Execute(CommandContext context, MendOfferTimeCommand command)
    {
        if (offers.TryFindOffer(command.OfferKey) is not { HasWrongTime: true } offer) return;

        if (offer.IsActiveDayBased) offer.Data.StartTimeDayBased.Value = time.Now.Add(TimeSpan.FromDays(1 - offer.DayBasedCurrentSavedDayIndex));
        else time.MendBegin(offer.Data.StartTime);
    }

    public void Execute(CommandContext context, SavePopupTimeCommand command) => offers.Get(command.OfferKey).Data.LastPopupTime.Value = time.Now;

    public void Execute(CommandContext context, IncreaseOfferCumulativeRewardsCommand command)
    {
        if (offers.TryFindOffer(command.OfferKey) is { } offer) offer.Data.CumulativeRewardClaims.Value++;
    }

    public void Execute(CommandContext context, ResetOfferCumulativeRewardsCommand command)
    {
        if (offers.TryFindOffer(command.OfferKey) is { } offer) offer.Data.CumulativeRewardClaims.Value = 0;
    }

    public void Execute(CommandContext context, SetDayBasedContextualOfferCurrentDayIndexCommand command)
    {
        if (offers.TryFindOffer(command.OfferKey) is not { } offer) return;

        if (command.InitializeStartTime)
        {
            offer.Data.StartTimeDayBased.Value = time.Now;
            offer.Data.IsActiveDayBased.Value = true;
        }

        offer.Data.CurrentDayIndex.Value = command.DayIndex;
        offer.Data.CurrentDayIndexForShownZentharCosmetics.Value = command.VisIndex;
    }

    static void GiveFreeHalf(CommandContext context, ContextualOfferModel offer)
    {
        var free = offer.AdditionalStoreItems[0];
        Drop[] drops = [.. free.ExtraDrops.Select(def => context.Execute(new BuildDropCommand(def), default(Drop)))];
        context.Execute(new QueueDropCommand(Drop.LootBox("free_item", free.Key, drops), DropSourceType.InGame, "free_item", free.Key, false, ScreenType.General));
        context.Execute(new ChangeStoreItemBuyCountCommand(free.Key, 1));
    }
}
