/*
 * Measures rewards in minutes of income and reports those that are out of proportion. MinutesIn is
 * the common scale: Gems count by a fixed rate, other currencies by their coefficient or fixed
 * sum, boxes by their contents. Check first limits what single columns pay at a tap, then what
 * chests, level-up rewards and store items pay when several amounts come together. After that it
 * compares the prizes within rows and adds up the Gems of each feast. The steps don't build on
 * each other; the local functions share only the tables.
 */
using System.Globalization;

namespace Grellix.Domain;

/// <summary>Prizes stay in proportion: no tap is worth more than three minutes of play, after a flight five, and who gets to the end of a row finds the best there. A feast shares out its Gems as it likes, as long as they grow.</summary>
sealed class PrizesRule : TablesRule
{
    /// <summary>Gems that the shop asks for a minute's income.</summary>
    const int GemsOfMinute = 10;

    const int MostMinutes = 3;

    /// <summary>He earns nothing else meanwhile.</summary>
    const int MinutesOfFlight = 2;

    /// <summary>In Gems, for all rewards of its track and the first place.</summary>
    const int MostMinutesOfFeast = 44;

    /// <summary>For each day of pocket money that something costs.</summary>
    const int MostMinutesBought = 6;

    /// <summary>
    /// Slack for floating-point sums, so that a reward exactly at its limit passes.
    /// </summary>
    const double Rounding = 0.001;

    protected override void Check(CheckedTables tables)
    {
        // Drops are skipped as records because they count with their owner, and the other excluded
        // types because their amounts are combined further down. Gems of event prizes and
        // leaderboard places are left out here, since the feast as a whole limits them. TapsOf
        // splits flight rewards by income: two incomes and some Gems become two taps, each with
        // one income and the Gems. A rolling offer passes its store item, so that its price can
        // raise the limit.
        foreach (var column in tables.Columns)
            if (column.Record is not DropDef and not PurchaseDef and not StoreItemDef and not LevelUpRewardDef and not TimedChestDef)
                foreach (var tap in TapsOf(column))
                    CheckTap(column.Record, column.Definition.Name, column.Path, column.Record is TimedEventRewardDef or LeaderboardPositionDef ? tap.FindAll(static drop => !IsGems(drop)) : tap, column.Record is RollingOfferDef card ? card.storeItem : null);

        // Each drop is measured alone against the full stack: half a minute with a stack of 8
        // makes 4 minutes and is reported. A chest without drops passes.
        foreach (var chest in tables.Def.Chests.Items)
            if (chest.drops?.Exists(drop => MinutesIn(tables, drop) * chest.maxStack > MostMinutes) == true)
                tables.Report(chest, "max_stack", $"{chest.key}.max_stack: All that waits is taken with one tap, and pays no more than {MostMinutes} minutes' income");

        // Zip pairs the rewards by position and ends with the shorter list.
        foreach (var reward in tables.Def.LevelUpRewards.Items)
            foreach (var (one, other) in reward.Reward1.Zip(reward.Reward2))
                CheckTap(reward, "drop_rewards_1", "drop_rewards_1", [one, other]); // who watches a film takes both

        // The drops of the purchase and the item's extras arrive together, so they are judged as
        // one tap. An item without a purchase has only its extras and the ordinary limit.
        foreach (var item in tables.Def.StoreItems.Items)
            CheckTap(item, null, item.key, [.. FindPurchase(item.key)?.drops ?? [], .. item.extraDrops], item.key);

        foreach (var row in tables.Def.TimedEventRewards.Items.GroupBy(static prize => prize.group))
        {
            // Both checks rely on the order: CheckLast takes the final prize as the end of the
            // row, and CheckGrowth reads from start to end.
            var prizes = row.OrderBy(static prize => prize.progress).ToList();
            CheckLast(prizes[^1], prizes[^1].key, "drops", [.. prizes.Select(static prize => prize.drops)]);
            CheckGrowth(prizes.ConvertAll(static prize => ((object)prize, prize.key, prize.drops)), "drops");
        }

        // The highest order number comes first, so Gems have to grow towards the places with low
        // numbers.
        foreach (var row in tables.Def.LeaderboardPositions.Items.GroupBy(static place => place.group))
            CheckGrowth([.. row.OrderByDescending(static place => place.order).Select(static place => ((object)place, place.key, place.rewardDrops))], "reward_drops");

        foreach (var feast in tables.Def.TimedEvents.Items)
        {
            var places = tables.Def.TimedEventLeaderboards.Items.Where(board => board.eventKey == feast.key).SelectMany(board => tables.Def.LeaderboardPositions.Items.Where(place => place.group == board.positionsGroup));
            // The whole track is added up, but of the places only the best paid. 300 Gems on the
            // track and 150 for the best place make 30 + 15 = 45 minutes, one too many.
            // DefaultIfEmpty lets a feast without places count 0, where Max would throw.
            var minutes = tables.Def.TimedEventRewards.Items.Where(prize => tables.Def.TimedEventProgressions.TryGet(prize.group, out var track) && track.eventKey == feast.key).Sum(prize => GemsIn(prize.drops))
                + places.Select(place => GemsIn(place.rewardDrops)).DefaultIfEmpty().Max();
            if (minutes > MostMinutesOfFeast + Rounding)
                tables.Report(feast, "key", string.Create(CultureInfo.InvariantCulture, $"{feast.key}: Its Gems are worth {minutes:0.#} minutes' income instead of {MostMinutesOfFeast} at most"));
        }

        // Each milestone is wrapped in a list of its own, since CheckLast compares lists of drops.
        foreach (var sky in tables.Def.MinigameEvents.Items) CheckLast(sky, sky.key, "milestone_rewards", [.. sky.milestoneRewards.Select(static prize => new List<DropDef> { prize })]);

        void CheckTap(object record, string? column, string path, List<DropDef> drops, string? storeItem = null)
        {
            // A price raises the limit in whole steps: 2.5 times DailyCents rounds up to 3, which
            // allows 18 minutes. Without a purchase the limit is 3, or 5 for flight rewards.
            var most = FindPurchase(storeItem) is { } purchase ? MostMinutesBought * (int)Math.Ceiling(purchase.priceUdsCents / (double)OffersRule.DailyCents) : MostMinutes + (record is MinigameRewardSettingsDef ? MinutesOfFlight : 0);
            if (MinutesIn(tables, drops) is var minutes && minutes > most + Rounding)
                tables.Report(record, column, string.Create(CultureInfo.InvariantCulture, $"{path}: One tap pays {minutes:0.#} minutes' income instead of {most} at most"));
        }

        double GemsIn(List<DropDef> drops) => MinutesIn(tables, drops.FindAll(IsGems));

        void CheckGrowth(List<(object Record, string Key, List<DropDef> Drops)> prizes, string column)
        {
            var most = 0d;
            // Prizes without Gems are passed over, and equal ones are allowed. Since the highest
            // so far is kept, 20, 10, 15 reports both the 10 and the 15.
            foreach (var (record, key, drops) in prizes)
                if (GemsIn(drops) is var gems and > 0)
                {
                    if (gems < most) tables.Report(record, column, $"{key}.{column}: Who has come farther gets no fewer Gems than before");
                    most = Math.Max(most, gems);
                }
        }

        // Goes from the store item to its purchase, and gives null if either isn't found.
        PurchaseDef? FindPurchase(string? storeItem) =>
            tables.Def.StoreItems.TryGet(storeItem, out var item) && tables.Def.Purchases.TryGet(item.iapPurchaseKey, out var purchase) ? purchase : null;

        void CheckLast(object record, string key, string column, List<List<DropDef>> prizes)
        {
            // Only a prize worth strictly more than the last is reported, so a tie passes. The
            // test for an empty row must come first, because prizes[^1] would throw there.
            if (prizes.Count > 0 && prizes.Exists(prize => MinutesIn(tables, prize) > MinutesIn(tables, prizes[^1]))) tables.Report(record, column, $"{key}.{column}: The last prize of a row is worth most");
        }
    }

    /// <summary>What a column pays at once. Milestones come one by one.</summary>
    static IEnumerable<List<DropDef>> TapsOf(CheckedColumn column) => column.Value switch
    {
        DropDef drop => [[drop]],
        List<DropDef> drops when column.Record is MinigameEventDef => drops.ConvertAll(static drop => new List<DropDef> { drop }),
        List<DropDef> drops when column.Record is MinigameRewardSettingsDef => drops.OfType<CurrencyDropDef>().Where(IsIncome).DefaultIfEmpty().Select(income => drops.FindAll(drop => drop == income || !IsIncome(drop))),
        List<DropDef> drops => [drops],
        List<List<DropDef>> taps => taps,
        _ => [],
    };

    static bool IsGems(DropDef drop) => drop is CurrencyDropDef { currency: CurrencyKeys.HardCurrency };

    /// <summary>A planet pays in the money of one land.</summary>
    static bool IsIncome(DropDef drop) => drop is CurrencyDropDef { gpsCoefficient: not null };

    /// <summary>
    /// Adds up the drops: 20 Gems and a coefficient of 1.5 make 2 + 1.5 = 3.5 minutes. Within one
    /// currency drop the coefficient and the fixed sum aren't added; the larger counts.
    /// </summary>
    static double MinutesIn(CheckedTables tables, List<DropDef> drops) => drops.Sum(drop => MinutesIn(tables, drop));

    /// <summary>What nobody earns by hunting, such as materials of a single building, can't be compared and counts nothing.</summary>
    static double MinutesIn(CheckedTables tables, DropDef drop) => drop switch
    {
        CurrencyDropDef { currency: CurrencyKeys.HardCurrency } gems => (gems.amount ?? 0).ToDoubleUnsafe() / GemsOfMinute,
        CurrencyDropDef part => Math.Max((part.gpsCoefficient ?? 0).ToDoubleUnsafe(), FixedMinutesIn(tables, part)),
        LootboxDropDef box => MinutesIn(tables, box.drops),
        _ => 0,
    };

    /// <summary>A fixed sum is worth most to whoever has just come to its land.</summary>
    static double FixedMinutesIn(CheckedTables tables, CurrencyDropDef part) =>
        tables.Def.Currencies.TryGet(part.currency, out var currency) && currency.firstIncome > BigDouble.Zero
            ? (BigDouble.Max(part.amount ?? 0, BigDouble.Max(part.minAmount ?? 0, part.max ?? 0)) / currency.firstIncome).ToDoubleUnsafe() : 0;
}
