/*
 * Checks the offers' tables and reports bad rows, going on after each report so that one run can
 * show several. Check walks the offers, then hands disco offers to CheckBoard and those with a
 * loading bar to CheckBar. It changes no row and keeps nothing between offers.
 */
namespace Grellix.Domain;

/// <summary>What the pages of offers rely on.</summary>
sealed class OffersRule : TablesRule
{
    /// <summary>Pocket money of a day.</summary>
    internal const int DailyCents = 100;

    protected override void Check(CheckedTables tables)
    {
        foreach (var offer in tables.Def.ContextualOffers.Items)
        {
            if (string.IsNullOrEmpty(offer.group)) tables.Report(offer, "group", $"{offer.key}: It needs a group, or it would shut out all others without one");
            if (offer.type == ContextualOfferType.OnePlusOne && offer.additionalStoreItems.Count == 0) tables.Report(offer, "additional_store_items", $"{offer.key}: Nothing comes free with it");
            if (offer.type == ContextualOfferType.DiscoOffer) CheckBoard(tables, offer);
            if (offer.hasLoadingBar) CheckBar(tables, offer);
            // The main item and the extra ones are each compared with the pocket money of the full
            // days only: 36 hours count as 1 day, so 100 cents pass and 101 are reported. Below 24
            // hours the limit is 0. A key without a store item or purchase is skipped here.
            foreach (var key in offer.additionalStoreItems.Prepend(offer.storeItemKey))
                if (tables.Def.StoreItems.TryGet(key, out var item) && tables.Def.Purchases.TryGet(item.iapPurchaseKey, out var purchase) && purchase.priceUdsCents > DailyCents * Math.Floor(offer.durationHours / 24))
                    tables.Report(offer, "duration_hours", $"{offer.key}: In that time nobody gets as much pocket money as '{key}' costs");
        }
    }

    static void CheckBoard(CheckedTables tables, ContextualOfferDef offer)
    {
        var cells = tables.Def.DiscoOffers.Items.FindAll(cell => cell.linker == offer.linker);
        if (cells.Count != 2 * ContextualOfferModel.CellsOfBoard) tables.Report(offer, "linker", $"{offer.key}: It has {cells.Count} cells instead of {2 * ContextualOfferModel.CellsOfBoard}");
        foreach (var cell in cells)
        {
            if (cell.weight <= 0) tables.Report(cell, "weight", $"{cell.key}: It can't be won");
            // WinDiscoOfferCommand pays out just the currency drops of a cell, so any other kind
            // would vanish without a word.
            if (cell.drops.Count == 0 || cell.drops.Exists(static drop => drop is not CurrencyDropDef)) tables.Report(cell, "drops", $"{cell.key}: A cell holds currencies, and nothing else");
        }
    }

    static void CheckBar(CheckedTables tables, ContextualOfferDef offer)
    {
        if (offer.progressLevels.Count == 0 || offer.progressLevels.Exists(static points => points < 1)) tables.Report(offer, "progress_levels", $"{offer.key}: Each level needs at least 1 star");
        if (offer.rewardsCountPerLevel.Count != offer.progressLevels.Count || offer.rewardsCountPerLevel.Exists(static count => count < 1)) tables.Report(offer, "reward_count_per_level", $"{offer.key}: Each level pays something");
        // The levels share one flat list: with counts of 2, 1 and 3 it must hold 6 drops.
        if (offer.dropsOnLevelCompletion.Count != offer.rewardsCountPerLevel.Sum()) tables.Report(offer, "drops_on_level_completion", $"{offer.key}: There must be as many as all levels pay together");
    }
}
