/*
 * Shows one step of an offer whose steps are taken in order, and lets the player take it. The
 * offer's count of claims decides for each step whether it is claimed, open or locked. A tap goes
 * through Claim to Take, which runs a drop flow for a free step or a purchase for a paid one, and
 * hands it the command that writes the step. Taking the last step also tells the widget's owner.
 */
namespace Grellix.Game;

/// <summary>One step of a stair: all cost the same, and each gives more than the one before.</summary>
public sealed record MoreSamePriceOfferItemWidget(MoreSamePriceOfferModel OfferItem, ContextualOfferModel ContextualOfferModel, int OfferIndex) : Widget
{
    /// <summary>The last step was taken.</summary>
    public Action? OnFinalClaim { get; init; }
}

public interface IMoreSamePriceItemState : IViewState
{
    int RewardCount { get; }

    int Index { get; }

    int CurrentOfferCumulativeIndex { get; }

    List<OfferSlot> Slots { get; }

    bool IsFree { get; }

    /// <summary>It isn't its turn yet.</summary>
    bool IsLocked { get; }

    bool IsFirstOffer { get; }

    bool IsClaimed { get; }

    string LocalizedPrice { get; }

    /// <summary>The player can't pay it now.</summary>
    bool IsTooDear { get; }

    /// <summary>How much later than the first step it appears.</summary>
    float Delay { get; }

    /// <summary>Only shown: how much more it gives than the first one.</summary>
    float Multiplier { get; }

    void Claim();
}

public sealed class MoreSamePriceOfferItemState(CurrenciesModel currencies, IAnalytics analytics, IStore store, World world) : ViewState<MoreSamePriceOfferItemWidget>, IMoreSamePriceItemState
{
    /// <summary>
    /// True while a flow of this step is open. The count of claims may not have moved yet, so
    /// IsClaimed alone wouldn't stop a second tap.
    /// </summary>
    bool isClicked;

    public override string View => Offer.ItemTemplate ?? UiConstants.Views.RollingOffers.ItemView;

    public int RewardCount => Step.Drops.Count;

    public int Index => Widget.OfferIndex;

    /// <summary>
    /// The number of steps taken is also the index of the one whose turn it is. With 2 taken, steps
    /// 0 and 1 are claimed, step 2 is open and step 3 is locked.
    /// </summary>
    public int CurrentOfferCumulativeIndex => Offer.CumulativeRewardClaims;

    public List<OfferSlot> Slots => Step.Drops.SlotsOf(currencies);

    public bool IsFree => Step.Type == MoreSamePriceOfferDef.OfferType.Free;

    public bool IsLocked => CurrentOfferCumulativeIndex < Index;

    public bool IsFirstOffer => Index == 0;

    public bool IsClaimed => Index < CurrentOfferCumulativeIndex;

    public string LocalizedPrice => IsFree ? RollingOfferItemState.FreePrice : store.PriceText(Offer.StoreItemKey);

    public bool IsTooDear => !IsFree && store.IsTooDear(Offer.StoreItemKey);

    public float Delay => Index;

    public float Multiplier => Step.Def.multiplier;

    MoreSamePriceOfferModel Step => Widget.OfferItem;

    ContextualOfferModel Offer => Widget.ContextualOfferModel;

    public void Claim()
    {
        if (!IsLocked && !IsClaimed && !isClicked) Take().Forget();
    }

    async Task Take()
    {
        isClicked = true;
        try
        {
            // Kept from before the flow, so that what follows speaks of the step that was tapped.
            // Of 5 steps, the one with index 4 is the last.
            var (step, offer, isLast, isTaken) = (Step, Offer, Index == Offer.MoreSamePriceOfferModels.Count - 1, false);
            var taking = new BatchCommand();
            // Goes along with either flow as its CommitWith instead of being executed here, so a
            // flow that is called off doesn't move the stair on.
            taking.Add(new TakeMoreSamePriceStepCommand(offer.Key, Index));
            if (IsFree)
                await world.InitiateFlowOfTap(new GeneralDropFlow(step.Key, "more_same_price", step.Drops, true, ScreenType.General, done => isTaken = done) { CommitWith = taking });
            else
                await world.InitiateFlowOfTap(new PurchaseStoreItemByIapFlow(
                    offer.StoreItemKey, "more_same_price_popup", true, (isBought, _) => isTaken = isBought, step.Drops, true, increaseCounter: isLast, offer.Key)
                { CommitWith = taking });
            // Not taken means no report and no final claim; the step stays open for another try.
            if (!isTaken) return;

            analytics.Send(new OfferRewardEvent(step.Key, offer.CumulativeRewardClaims, IsFree ? "Free" : offer.StoreItem.IapPurchaseKey));
            if (isLast) Widget.OnFinalClaim?.Invoke();
        }
        finally
        {
            // Also reached when the flow fails, or the step could not be tapped again.
            isClicked = false;
        }
    }
}

public sealed class MoreSamePriceItemView : AutoView<IMoreSamePriceItemState>
{
    protected override AutoViewVariableBinding[] Variables => [.. this.Slots(() => State.Slots)];

    protected override AutoViewEventBinding[] Events => [this.Event("claim", () => State.Claim())];
}
