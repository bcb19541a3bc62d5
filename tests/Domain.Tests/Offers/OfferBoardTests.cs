namespace Grellix.Domain.Tests;

/// <summary>The wheel, the chain and the steps: what is taken is written at once, and a restart at any time changes nothing.</summary>
public sealed class OfferBoardTests
{
    [Fact]
    public void The_wheel_pays_each_cell_once_and_its_prizes_grow()
    {
        var cells = string.Concat(Enumerable.Range(0, 24).Select(static i => $$"""
            ---
            key: "cell_{{i}}"
            linker: "wheel"
            weight: {{(i == 5 ? 0.5 : 1 + i % 12)}}
            multiplier_requirement: [5, 5]
            multiplier_values: [1.2, 1.4]
            drops: [{ type: "currency", currency: "HardCurrency", amount: {{5 * (i + 1)}} }]

            """));
        using var game = Play(Offer("wheel", "DiscoOffer"), ("disco_offers", cells));
        List<(int Board, int Cell)> won = [];
        BigDouble expected = 0;
        for (var spin = 0; spin < 24; spin++)
        {
            var wheel = game.Get<ContextualOffersModel>().Get("wheel");
            Assert.Equal(5, spin < 12 ? wheel.JackpotIndex : 5);
            var cell = wheel.RandomizeIndex(wheel.DiscoOfferClaimedIndexes);
            expected += 5 * (cell + 1) * (spin < 5 ? 1 : spin < 10 ? 1.2 : 1.4);
            game.Execute(new WinDiscoOfferCommand("wheel", cell, true));
            won.Add((spin / 12, cell));
            Assert.Equal(spin == 23, wheel.IsDiscoFinished);
            if (spin % 3 == 2) game.Restart();
            game.Execute(new CheckDiscoOfferAndResetCommand("wheel"));
        }

        Assert.Equal(24, won.Distinct().Count());
        Assert.All(won, static one => Assert.Equal(one.Board, one.Cell / 12));
        Assert.Equal(expected, game.Data.Drops.Dict.SelectMany(static queued => queued.Drop.LootBoxDrops).Aggregate(BigDouble.Zero, static (sum, drop) => sum + drop.BigDoubleAmount));
        Assert.Equal(-1, game.Get<ContextualOffersModel>().Get("wheel").RandomizeIndex(game.Data.ContextualOffers.Lookup.Get("wheel").DiscoOfferClaimedIndexes.Value));
    }

    [Theory]
    [InlineData("DiscoOffer", "disco_offers", 24)]
    [InlineData("RollingOffer", "rolling_offers", 4)]
    public void Something_free_waits_only_until_it_is_taken(string type, string table, int count)
    {
        var rows = string.Concat(Enumerable.Range(0, count).Select(static i =>
            $"---\nkey: \"part_{i}\"\nlinker: \"board\"\nro_type: \"{(i == 0 ? "Free" : "RV")}\"\ndrops: [{{ type: \"currency\", currency: \"HardCurrency\", amount: 5 }}]\n"));
        using var game = Play(Offer("board", type), (table, rows));
        game.Execute(new HangRollingOffersCommand("board"));
        Assert.True(game.Get<ContextualOffersModel>().Get("board").IsNextFree);
        if (type == "DiscoOffer") game.Execute(new WinDiscoOfferCommand("board", 7, true));
        else game.Execute(new TakeRollingOfferCommand("board", "part_0"));
        Assert.False(game.Get<ContextualOffersModel>().Get("board").IsNextFree);
    }

    [Theory]
    [InlineData("", 3, false)]
    [InlineData("3,17,0", 17, true)]
    [InlineData(" 7 , ,2", 7, true)]
    [InlineData("7,1,7", 7, false)]
    [InlineData("17", 7, false)]
    public void Won_cells_are_saved_as_a_text(string text, int number, bool isNamed) => Assert.Equal(isNamed, ContextualOfferModel.IsNumberInListString(text, number));

    [Theory]
    [InlineData(4)]
    [InlineData(5)]
    [InlineData(6)]
    public void A_chain_goes_round_and_hangs_as_at_the_beginning(int count)
    {
        var cards = string.Concat(Enumerable.Range(0, count).Select(static i => $"---\nkey: \"card_{i}\"\nlinker: \"chain\"\npoints_rewarded: 1\n"));
        var bar = "has_loading_bar: true\nprogress_levels: [3]\nreward_count_per_level: [1]\ndrops_on_level_completion: [{ type: \"currency\", currency: \"HardCurrency\", amount: 15 }]";
        using var game = Play(Offer("chain", "RollingOffer", bar), ("rolling_offers", cards));
        game.Execute(new HangRollingOffersCommand("chain"));
        var beginning = Places();
        Assert.Equal(new[] { 0, 1, 3, 2, 4, 5 }.Where(place => place < count), beginning);

        for (var i = 0; i < count; i++)
        {
            Assert.Throws<InvalidOperationException>(() => game.Execute(new TakeRollingOfferCommand("chain", $"card_{(i + 1) % count}")));
            game.Execute(new TakeRollingOfferCommand("chain", $"card_{i}"));
            game.Restart();
            game.Execute(new HangRollingOffersCommand("chain"));
            Assert.Equal(i + 1, game.Get<ContextualOffersModel>().Get("chain").PointsAccumulated);
        }

        Assert.Equal(beginning, Places());

        game.Execute(new ModifyRollingOffersDataCommand(game.Get<RollingOffersModel>().Get("card_1"), 9, false, false)); // as after a changed table
        game.Execute(new HangRollingOffersCommand("chain"));
        Assert.Equal(beginning, Places());

        int[] Places() => [.. game.Get<RollingOffersModel>().Values.Select(static card => card.Place)];
    }

    [Fact]
    public void Only_the_step_whose_turn_it_is_can_be_taken()
    {
        using var game = Play(Offer("steps", "MoreForSamePrice"), ("more_same_price_offers", string.Concat(Enumerable.Range(0, 3).Select(static i => $"---\nkey: \"step_{i}\"\nlinker: \"steps\"\n"))));
        foreach (var step in new[] { 0, 1, 2, 0 })
        {
            Assert.Throws<InvalidOperationException>(() => game.Execute(new TakeMoreSamePriceStepCommand("steps", (step + 1) % 3)));
            game.Execute(new TakeMoreSamePriceStepCommand("steps", step));
        }
    }

    static string Offer(string key, string type, string more = "") => $"""
        ---
        key: "{key}"
        type: "{type}"
        linker: "{key}"
        group: "{key}"
        trigger_point: "Death"
        store_item_key: "free"
        duration_hours: 48
        {more}

        """;

    static PlayedGame Play(string offer, (string, string) rows)
    {
        var game = new PlayedGame("economy", ("contextual_offers", offer), rows,
            ("store_categories", "---\nkey: \"offers\"\nenabled_condition: \"0\"\npriority: 1\npage: 0\n"), ("store_items", "---\nkey: \"free\"\nitem_type: \"FreeItem\"\ncategory: \"offers\"\n"));
        game.Execute(new DeathTriggerCommand());
        return game;
    }
}
