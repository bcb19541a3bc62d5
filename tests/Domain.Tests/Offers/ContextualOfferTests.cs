/*
 * Plays contextual offers, from the trigger that begins them to their expiry, in an economy game
 * fed with small tables. Play joins the fixed shop tables with offer rows written by Row. The
 * tests then fire triggers and purchases as commands and read the result from
 * ContextualOffersModel or from the save data. Time passes only where a test sets Clock.UtcNow,
 * and a restart shows what survives in the save. Expiry is likewise a command which the tests give
 * themselves.
 */
namespace Grellix.Domain.Tests;

public sealed class ContextualOfferTests
{
    /// <summary>
    /// Offers name these items by key, so a renamed item has to be renamed in the rows of the tests
    /// too. "once" and "free" can be bought a single time, which is how a test uses an offer up.
    /// The 20 HardCurrency of "free" are checked again where the pair expires.
    /// </summary>
    static readonly (string, string)[] shop =
    [
        ("store_categories", """
            ---
            key: "offers"
            enabled_condition: "0"
            priority: 1
            page: 0
            """),
        ("store_items", """
            ---
            key: "gems"
            item_type: "IapPurchase"
            category: "offers"
            iap_purchase_key: "gems"
            ---
            key: "once"
            item_type: "IapPurchase"
            category: "offers"
            iap_purchase_key: "gems"
            can_buy_count: 1
            ---
            key: "free"
            item_type: "FreeItem"
            category: "offers"
            can_buy_count: 1
            extra_drops: [{ type: "currency", currency: "HardCurrency", amount: 20 }]
            ---
            key: "day_2"
            item_type: "IapPurchase"
            category: "offers"
            iap_purchase_key: "gems"
            ---
            key: "day_3"
            item_type: "IapPurchase"
            category: "offers"
            iap_purchase_key: "gems"
            """),
        ("purchases", """
            ---
            key: "gems"
            type: "Consumable"
            price_usd_cents: 99
            """),
    ];

    [Fact]
    public void One_offer_of_a_group_begins_and_the_next_one_when_that_is_used_up()
    {
        // "first" and "second" share a group and a trigger, so the group alone holds the second
        // one back. "cake" answers to another trigger and must stay out of the list.
        using var game = Play(Row("first", "Death", "once", "group: \"ouch\""), Row("second", "Death", "gems", "group: \"ouch\""), Row("cake", "LevelUp", "gems", "group: \"cake\""));

        game.Execute(new DeathTriggerCommand());
        Assert.Equal(["first"], ActiveOffers(game));
        game.Execute(new DeathTriggerCommand());
        Assert.Equal(["first"], ActiveOffers(game));

        // A count of 1 reaches the limit of "once". The used-up offer is still listed afterwards,
        // because nothing has expired it; it merely no longer blocks its group.
        game.Execute(new ChangeStoreItemBuyCountCommand("once", 1));
        game.Execute(new DeathTriggerCommand());
        Assert.Equal(["first", "second"], ActiveOffers(game));
    }

    /// <summary>
    /// The test collects 1 Money at level 1 without any purchase. Therefore the Money condition,
    /// max_level 1 and payer false hold, while min_level 2 and payer true fail.
    /// </summary>
    [Theory]
    [InlineData("""condition_expression: "Resource_Collected_Money" """, true)]
    [InlineData("""condition_expression: "Resource_Collected_HardCurrency" """, false)]
    [InlineData("condition_expression: \"CO_other_active\"", false)]
    [InlineData("min_level: 2", false)]
    [InlineData("max_level: 1", true)]
    [InlineData("payer: false", true)]
    [InlineData("payer: true", false)]
    public void An_offer_begins_only_if_its_conditions_hold(string condition, bool begins)
    {
        // "other" gives the name CO_other_active something to refer to. It waits for a death,
        // which does not happen here, so that condition is false.
        using var game = Play(Row("offer", "ResourceCollected", "gems", "group: \"a\"", condition), Row("other", "Death", "gems", "group: \"b\""));

        game.Execute(new CollectResourceCommand("Money", 1));
        Assert.Equal(begins ? ["offer"] : [], ActiveOffers(game));
    }

    /// <summary>
    /// Row gives the offer 4 hours: after 3 there is 1 left, or 3600 seconds. After 5 the rest
    /// stops at 0 instead of going negative, and the offer is due to expire.
    /// </summary>
    [Theory]
    [InlineData(-30 * 24, 4)] // put back by a month: the time begins anew
    [InlineData(3, 1)]
    [InlineData(5, 0)]
    public void An_offer_lasts_as_long_as_it_says_also_if_the_clock_is_put_back(double hours, int hoursLeft)
    {
        using var game = Play(Row("offer", "Death", "gems", "group: \"a\""));
        game.Execute(new DeathTriggerCommand());

        Clock.UtcNow = Clock.UtcNow.AddHours(hours);
        // Mending runs in all three cases. It may restart the time only when the clock went back,
        // and must leave an ordinary rest of 1 hour alone.
        game.Execute(new MendOfferTimeCommand("offer"));
        var offer = game.Get<ContextualOffersModel>().Get("offer");
        Assert.Equal(hoursLeft * 3600, offer.SecondsBeforeEnd);
        Assert.Equal(hoursLeft == 0, offer.ShouldExpire);
    }

    [Fact]
    public void An_offer_that_comes_again_begins_from_the_start_and_notes_the_level_of_the_home_island()
    {
        using var game = Play(Row("offer", "Death", "gems", "group: \"a\"", "repeatable: true"), Row("once", "Death", "gems", "group: \"b\""));
        game.Execute(new DeathTriggerCommand());
        // These two commands leave a claim count and a won index in the save, so that the new
        // beginning has something to clear.
        game.Execute(new IncreaseOfferCumulativeRewardsCommand("offer"));
        game.Execute(new IncreaseDiscoOfferAndRemoveAddIndexCommand("offer", 3));
        game.Execute(new ExpireOfferCommand("offer"));
        game.Execute(new ExpireOfferCommand("once"));

        // The player is away when the offer begins again, yet the start level has to be 1, that of
        // the home island.
        game.Write(static data => data.CurrentLocation.Value = "Lagoon");
        game.Execute(new DeathTriggerCommand());
        // Both offers were expired and both answer to a death, but only the repeatable one may
        // return.
        Assert.Equal(["offer"], ActiveOffers(game));
        var data = game.Data.ContextualOffers.Lookup.Get("offer");
        Assert.Equal((0, "", 1), (data.CumulativeRewardClaims.Value, data.DiscoOfferClaimedIndexes.Value, data.StartLevel.Value));
    }

    [Fact]
    public void The_free_half_of_a_pair_comes_at_the_latest_when_its_time_is_over()
    {
        using var game = Play(Row("pair", "Death", "once", "group: \"a\"", "type: \"OnePlusOne\"", "additional_store_items: [\"free\"]"));
        game.Execute(new DeathTriggerCommand());
        // Nothing was paid for in this first round, so the expiry must not give the free half
        // away.
        game.Execute(new ExpireOfferCommand("pair"));
        Assert.True(game.Data.Drops.IsEmpty);

        // The pair is not repeatable. Without clearing it, the next death would not begin it
        // again.
        game.Execute(new DebugClearOffersCommand());
        game.Execute(new DeathTriggerCommand());
        game.Execute(new ChangeStoreItemBuyCountCommand("once", 1));
        // The paid half is used up, but the free one is still owed, and that keeps the pair
        // available.
        Assert.True(game.Get<ContextualOffersModel>().Get("pair").IsAvailable);
        game.Execute(new ExpireOfferCommand("pair"));
        Assert.Equal(20, Assert.Single(game.Data.Drops.First.Drop.LootBoxDrops).BigDoubleAmount);
        // A second expiry finds the free half already given and must not queue another drop.
        game.Execute(new ExpireOfferCommand("pair"));
        Assert.Single(game.Data.Drops.Dict);
    }

    /// <summary>Each step: the time (day of the month, hour), then what is open and sold. A purchase follows where the price is marked.</summary>
    [Theory]
    [InlineData("10 00:01 buy gems; 10 23:59 closed day_2; 11 00:00 buy day_2; 12 00:00 buy day_3; 12 00:01 over")]
    [InlineData("10 22:00 buy gems; 10 23:30 closed day_2; 11 08:00 open day_2; 11 23:59 buy day_2; 12 00:00 open day_3")]
    [InlineData("10 23:59 buy gems; 11 00:00 buy day_2; 11 12:00 closed day_3")]
    [InlineData("10 22:00 buy gems; 12 09:00 buy day_2; 12 09:01 buy day_3; 12 09:02 over")] // a missed day
    [InlineData("10 12:00 buy gems; 11 00:10 buy day_2; 10 23:10 closed day_3; 11 00:00 open day_3")] // back by an hour
    [InlineData("40 12:00 buy gems; 41 12:00 buy day_2; 10 12:00 closed day_3; 11 00:00 open day_3")] // back by a month
    [InlineData("10 12:00 buy gems; 375 12:00 buy day_2; 10 13:00 closed day_3; 11 00:00 open day_3")] // forth by a year, and home
    public void A_pack_sells_its_next_day_from_midnight_on(string days)
    {
        // Day one sells the item of the offer itself, "gems"; the list names those for days two
        // and three. Row also adds its 4 hours, yet the pack is expected to stay available for
        // days.
        using var game = Play(Row(
            "pack", "Death", "gems", "group: \"pack\"", "day_based: true", "total_days: 3", "day_based_following_days_store_item_keys: \"day_2,day_3\""));
        var isBegun = false;
        foreach (var step in days.Split("; "))
        {
            var words = step.Split(' ');
            // Days count from 1 and may run past the end of the month: 40 is the 9th of the next
            // month, and 375 is the 10th of the same month a year later. The time is set outright,
            // not added, so a step can also go back.
            Clock.UtcNow = new DateTime(2024, 3, 1, 0, 0, 0, DateTimeKind.Utc).AddDays(int.Parse(words[0], BigDouble.Culture) - 1) + TimeSpan.Parse(words[1], BigDouble.Culture);
            if (!isBegun) game.Execute(new DeathTriggerCommand());
            isBegun = true;
            // Restarting at each step proves that the open day follows from the save and the
            // clock, not from something the model remembers.
            game.Restart();
            game.Execute(new MendOfferTimeCommand("pack"));

            var pack = game.Get<ContextualOffersModel>().Get("pack");
            Assert.Equal((step, words[2] != "over"), (step, pack.IsAvailable));
            if (words[2] == "over") continue;
            // The step stands on both sides so that a failure names it. A closed day already shows
            // the item that will be sold next.
            Assert.Equal((step, words[2] != "closed", words[3]), (step, pack.IsNextDayOpen, pack.DayBasedCurrentStoreItem));
            if (words[2] != "buy") continue;
            // The saved index counts the days bought: it is 0 before the first purchase, which
            // therefore saves 1 and alone passes true.
            var bought = pack.DayBasedCurrentSavedDayIndex + 1;
            game.Execute(new SetDayBasedContextualOfferCurrentDayIndexCommand("pack", bought, bought == 1, 0));
            // The third purchase completes the pack. Expiring it is what the step "over" relies
            // on.
            if (bought == 3) game.Execute(new ExpireOfferCommand("pack"));
        }
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(1, true)]
    [InlineData(31, true)] // the same day of another month
    public void A_pack_opens_by_itself_once_a_day(int daysLater, bool opens)
    {
        // 31 days are 744 hours, so the default of 4 would be long over; 2000 keep the offer
        // running in each case.
        using var game = Play(Row("offer", "Death", "gems", "group: \"a\"", "show_on_session_start: true", "show_only_first_session: true", "duration_hours: 2000"));
        game.Execute(new DeathTriggerCommand());
        game.Execute(new SavePopupTimeCommand("offer"));

        Clock.UtcNow = Clock.UtcNow.AddDays(daysLater);
        game.Restart();
        Assert.Equal(opens, game.Get<ContextualOffersModel>().Get("offer").ShouldPopUp);
    }

    [Fact]
    public void A_catch_costs_nothing_that_has_to_be_cleaned_up()
    {
        using var game = Play(Row("offer", "ResourceCollected", "gems", "group: \"a\"", "condition_expression: \"Resource_Collected_HardCurrency AND CO_other_active\""), Row("other", "Death", "gems", "group: \"b\""));
        var offers = game.Get<ContextualOffersModel>();
        // Warms up first, so that work done once, such as compiling the methods, is not measured.
        for (var i = 0; i < 200; i++) offers.TriggerResourceCollected("Money", 1);

        // Neither part of the condition can hold, so no offer begins and each call goes through
        // the same check. The limit of 1000 for 1000 calls leaves no room for an object per call.
        Assert.InRange(Allocated.By(() =>
        {
            for (var i = 0; i < 1000; i++) offers.TriggerResourceCollected("Money", 1);
        }), 0, 1000);
    }

    static IEnumerable<string> ActiveOffers(PlayedGame game) => game.Get<ContextualOffersModel>().ActiveOffers.Select(static offer => offer.Key);

    /// <summary>
    /// Each further argument is one raw line of the table. The default duration is left out if one
    /// of them starts with "duration", since the key would otherwise appear twice. The empty last
    /// line ends the row with a line break, so that the next "---" starts on its own line.
    /// </summary>
    static string Row(string key, string trigger, string item, params string[] more) =>
        $"""
        ---
        key: "{key}"
        trigger_point: "{trigger}"
        store_item_key: "{item}"
        {(Array.Exists(more, static line => line.StartsWith("duration", StringComparison.Ordinal)) ? "" : "duration_hours: 4")}
        {string.Join('\n', more)}

        """;

    static PlayedGame Play(params string[] offers) => new("economy", [.. shop, ("contextual_offers", string.Concat(offers))]);
}
