/*
 * Starts, draws and ends the two rewarded-ad offers, whose state lives in RVOfferModel and
 * RVBoosterOfferModel. The initial command gives both their first pause. A show command gathers
 * the rows whose conditions hold, draws one by weight and hands it to SetOffer, which sets its
 * times; with no row to draw from, it only sets a new pause in HideTime. A hide command clears the
 * offer and starts the pause that SetOffer had stored.
 */
namespace Grellix.Domain;

/// <summary>Nothing is offered in the first seconds after a start.</summary>
public readonly record struct InitialConfigureAdOfferCommand : ICommand;

/// <summary>Draws what a short film gives next.</summary>
public readonly record struct ShowRVOfferCommand : ICommand;

public readonly record struct HideRVOfferCommand : ICommand;

/// <summary>Draws the next booster.</summary>
public readonly record struct ShowRVBoosterOfferCommand : ICommand;

public readonly record struct HideRVBoosterOfferCommand : ICommand;

public sealed class RVOfferCommandsHandler(RVOfferModel offer, RVBoosterOfferModel boosterOffer) :
    ICommandHandler<InitialConfigureAdOfferCommand>, ICommandHandler<HideRVOfferCommand>, ICommandHandler<HideRVBoosterOfferCommand>
{
    const float SecondsAfterStart = 40, SecondsAfterStartOfBoosters = 50;

    public void Execute(CommandContext context, InitialConfigureAdOfferCommand command) => (offer.HideTime, boosterOffer.HideTime) = (SecondsAfterStart, SecondsAfterStartOfBoosters);

    public void Execute(CommandContext context, HideRVOfferCommand command) => offer.Hide();

    public void Execute(CommandContext context, HideRVBoosterOfferCommand command) => boosterOffer.Hide();
}

/// <summary>Tries again and again while there is nothing to offer, so it says so only once.</summary>
public sealed class ShowRVOfferCommandHandler(
    RVOfferModel offer, LookupCollection<RVOfferPoolDef> pools, LookupCollection<RVOfferDef> offers, AppSharedFormulaContext formulas, IAdvertising advertising)
    : ICommandHandler<ShowRVOfferCommand>, INonLoggedCommandHandler
{
    const float SecondsUntilNextTry = 40;

    readonly List<RVOfferPoolDef> activePools = [];
    readonly List<RVOfferDef> candidates = [];
    /// <summary>
    /// Set by the first try that finds nothing and cleared once there are candidates, so each dry
    /// spell is logged once.
    /// </summary>
    bool hasToldThatNoneIsThere;

    public void Execute(CommandContext context, ShowRVOfferCommand command)
    {
        // Without a film to show nothing changes: the present offer stays, and HideTime isn't set
        // either.
        if (!advertising.IsRewardedAvailable) return;

        activePools.Clear();
        candidates.Clear();
        // A pool without a condition yields null, which isn't false, so it counts as active. The
        // draw among active pools is even; weights count only between the offers of the chosen
        // one.
        foreach (var pool in pools.Items)
            if (pool.condition?.Calc(formulas) != false) activePools.Add(pool);
        var chosen = activePools.Count > 0 ? activePools[Chance.Whole(0, activePools.Count)] : null;
        // A booster needs no amount. For a currency, a missing amount makes the comparison with
        // zero false, so the row drops out just as with 0.
        foreach (var one in offers.Items)
            if (one.pool == chosen?.key && one.condition?.Calc(formulas) != false && (one.type == RVOfferType.Booster || one.amount?.Calc(formulas) > BigDouble.Zero)) candidates.Add(one);

        if (candidates.Count == 0)
        {
            if (!hasToldThatNoneIsThere) Log.Information("[RV Offer] No available offer");
            (hasToldThatNoneIsThere, offer.HideTime) = (true, SecondsUntilNextTry);
            return;
        }

        hasToldThatNoneIsThere = false;
        if (candidates.Draw(static one => one.weight) is { } drawn) offer.SetOffer(chosen!, drawn);
        else Log.Error("Did not select any random RV offer!");
    }
}

public sealed class ShowRVBoosterOfferCommandHandler(RVBoosterOfferModel offer, LookupCollection<RVBoosterOfferDef> offers, AppSharedFormulaContext formulas, IAdvertising advertising)
    : ICommandHandler<ShowRVBoosterOfferCommand>, INonLoggedCommandHandler
{
    const float SecondsUntilNextTry = 30;

    readonly List<RVBoosterOfferDef> candidates = [];
    bool hasToldThatNoneIsThere;

    public void Execute(CommandContext context, ShowRVBoosterOfferCommand command)
    {
        if (!advertising.IsRewardedAvailable) return;

        candidates.Clear();
        // There are no pools here: a row takes part if its condition holds or is missing.
        foreach (var one in offers.Items)
            if (one.condition?.Calc(formulas) != false) candidates.Add(one);

        if (candidates.Count == 0)
        {
            if (!hasToldThatNoneIsThere) Log.Information("No Booster Offers Available increasing Hide Time in 30 seconds");
            (hasToldThatNoneIsThere, offer.HideTime) = (true, SecondsUntilNextTry);
            return;
        }

        hasToldThatNoneIsThere = false;
        if (candidates.Draw(static one => one.weight) is { } drawn) offer.SetOffer(drawn);
        else Log.Warning("Did not select any random RV offer!");
    }
}

static class WeightedDraw
{
    /// <summary>Nothing if no weight is above 0.</summary>
    public static T? Draw<T>(this List<T> candidates, Func<T, int> weightOf) where T : class
    {
        var (sum, passed) = (0, 0);
        foreach (var one in candidates) sum += weightOf(one);
        if (sum <= 0) return null;

        var drawn = Chance.Whole(0, sum);
        // With weights 2, 0 and 3 the sum is 5: a drawn 0 or 1 gives the first, 2 to 4 the third.
        // A weight of 0 doesn't raise the running sum, so its row can't be hit.
        foreach (var one in candidates)
            if ((passed += weightOf(one)) > drawn) return one;
        return null;
    }
}
