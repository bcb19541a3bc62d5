/*
 * Tests the choice of three perks at a level-up, from the offer through payment, reshuffling and
 * claiming to the drops that remain. Play starts a game with the five small tables below; tests
 * that need other rows change them with Replace and restart before they start a selection.
 * StartLevelUpPerkSelectionCommand fills the offer, which is then read from
 * LevelUpPerkSelectionModel. The last test calls LevelUpPerkDrawService.Draw directly, without a
 * game.
 */
namespace Grellix.Domain.Tests;

/// <summary>In the meadow level 2 offers a, b, c; from then on perks are drawn.</summary>
public sealed class PerkTests
{
    /// <summary>
    /// The amounts 7, 20 and 300 differ so that a drop shows which perk it came from.
    /// </summary>
    const string Perks = """
        ---
        key: "a"
        rarity: "Common"
        perk_type: "resource"
        weight: 1
        drops: [{ type: "currency", currency: "Money", amount: 7 }]
        ---
        key: "b"
        rarity: "common"
        weight: 1
        drops: [{ type: "currency", currency: "Money", amount: 20 }]
        ---
        key: "c"
        rarity: "Rare"
        weight: 1
        drops: [{ type: "currency", currency: "Money", amount: 300 }]
        ---
        key: "d"
        rarity: "Epic"
        weight: 1
        """;

    /// <summary>
    /// Slot 0 costs nothing, slot 1 an advert and slot 2 crystals, which are paid from
    /// HardCurrency.
    /// </summary>
    const string Slots = """
        ---
        key: "usual"
        slot_0: "free"
        slot_1: "rv"
        slot_2: "crystal"
        claim_all: "crystal"
        """;

    /// <summary>
    /// These prices explain the balances expected below, which start from 10: the paid slot leaves
    /// 0, the substitute for an advert leaves 6, and claiming all for 20 is out of reach.
    /// </summary>
    const string Settings = """
        ---
        key: "default"
        claim_all_crystal_cost: 20
        reshuffle_crystal_cost: 5
        paid_slot_crystal_cost: 10
        rv_fallback_crystal_cost: 4
        reshuffle_unlock_level: 2
        first_reshuffle_free: true
        """;

    const string Presets = """
        ---
        key: "first"
        level: 2
        slot_0: "a"
        slot_1: "b"
        slot_2: "c"
        """;

    /// <summary>
    /// A slot's weights are relative: common 1 and rare 1 are equally likely, and a rarity without
    /// a weight isn't rolled. A reshuffle uses its own row, in which slot 2 can only be epic.
    /// </summary>
    const string Weights = """
        ---
        key: "default"
        slot_0: { common: 1 }
        slot_1: { common: 1, rare: 1 }
        slot_2: { rare: 1, epic: 1 }
        ---
        key: "reshuffle"
        slot_0: { common: 1 }
        slot_1: { common: 1, rare: 1 }
        slot_2: { epic: 1 }
        """;

    static PlayedGame Play() =>
        new("meadow", ("perks", Perks), ("perk_slots", Slots), ("perk_settings", Settings), ("perk_presets", Presets), ("perk_rarity_weights", Weights));

    // What is done with 10 Gems → Gems afterwards, whether the choice is still open, and what has been earned of it.
    [Theory]
    [InlineData("free", 10, false, "7")]
    [InlineData("advert watched", 10, false, "20")]
    [InlineData("advert cancelled", 10, true, "")]
    [InlineData("no advert", 6, false, "20")]
    [InlineData("crystal", 0, false, "300")]
    [InlineData("all", 10, true, "")]
    [InlineData("20 more, all", 10, false, "7 20 300")]
    [InlineData("reshuffle", 10, true, "")]
    [InlineData("reshuffle, reshuffle", 5, true, "")]
    [InlineData("reshuffle, reshuffle, reshuffle, reshuffle", 0, true, "")]
    [InlineData("free, free, crystal", 10, false, "7")]
    public void Perks_are_paid_and_taken_once(string done, int gems, bool isPending, string earned)
    {
        using var game = Play();
        game.Write(static data => data.Currencies.Lookup["HardCurrency"].Amount.Value = 10);
        // The argument is one less than the level whose row is offered: 1 leads to the preset of
        // level 2, and 2 to a draw for level 3.
        game.Execute(new StartLevelUpPerkSelectionCommand(1));
        // The actions run in the order of the text. In "free, free, crystal" the first one closes
        // the choice, so the others neither cost nor give anything.
        foreach (var action in done.Split(", "))
        {
            switch (action)
            {
                case "free": game.Execute(new SelectLevelUpPerkCommand(0, false, false)); break;
                case "advert watched": game.Execute(new SelectLevelUpPerkCommand(1, true, false)); break;
                // The advert was not watched to its end, so nothing is given or paid and the
                // choice stays open.
                case "advert cancelled": game.Execute(new SelectLevelUpPerkCommand(1, false, false)); break;
                // The last argument says that there is no advert, and the slot is paid with 4
                // crystals instead: 10 − 4 = 6.
                case "no advert": game.Execute(new SelectLevelUpPerkCommand(1, false, true)); break;
                case "crystal": game.Execute(new SelectLevelUpPerkCommand(2, false, false)); break;
                // With 10 the claim is refused and the choice stays open; after "20 more" it
                // leaves 30 − 20 = 10.
                case "all": game.Execute(new ClaimAllLevelUpPerksCommand(false, false)); break;
                // The first one is free and the next cost 5 each. Four in a row go 10, 10, 5, 0,
                // and the last finds nothing left to pay with.
                case "reshuffle": game.Execute(new ReshuffleLevelUpPerksCommand()); break;
                case "20 more": game.Write(static data => data.Currencies.Lookup["HardCurrency"].Amount.Value += 20); break;
            }
        }

        // Balance, open choice and unopened drops are read after a restart, so they must have
        // reached the save.
        game.Restart();
        var drops = game.Data.Drops.Dict.SelectMany(static drop => DropUtils.GetAllDrops(drop.Drop)).Select(static drop => drop.GetStringAmount());
        Assert.Equal((gems, isPending, earned), (game.Get<CurrenciesModel>().Get("HardCurrency").Amount, game.Data.LevelUpPerkSelection.IsPending.Value, string.Join(' ', drops)));
    }

    [Theory]
    [InlineData(0, "a")]
    [InlineData(1, "d")]
    public void The_first_row_of_a_level_whose_condition_holds_is_offered(int earned, string first)
    {
        using var game = Play();
        // With nothing collected the condition 0 < 1 holds and the row offers a. With 1 collected
        // it fails, and the row appended next, for the same level, offers d.
        game.Replace("perk_presets$more", "level: 2", "level: 2\ncondition: \"total_collected_Money < 1\"");
        game.Replace("perk_presets$more", "slot_2: \"c\"", "slot_2: \"c\"\n---\nkey: \"later\"\nlevel: 2\nslot_0: \"d\"\nslot_1: \"b\"\nslot_2: \"c\"");
        game.Restart();
        game.Write(data => data.Currencies.Lookup["Money"].TotalCollected.Value = earned);
        game.Execute(new StartLevelUpPerkSelectionCommand(1));
        Assert.Equal(first, game.Get<LevelUpPerkSelectionModel>().PerkKeys[0]);
    }

    [Fact]
    public void A_reshuffle_offers_others_as_long_as_there_are_any()
    {
        using var game = Play();
        game.Execute(new StartLevelUpPerkSelectionCommand(1));
        game.Execute(new ReshuffleLevelUpPerksCommand());
        // The preset had c here. The reshuffle row allows only epic for this slot, and d is the
        // only epic perk.
        Assert.Equal("d", game.Get<LevelUpPerkSelectionModel>().PerkKeys[2]);
    }

    [Fact]
    public void A_reshuffle_offers_nothing_less_rare()
    {
        using var game = Play();
        game.Replace("perk_presets$more", "slot_0: \"a\"", "slot_0: \"c\"");
        game.Restart();
        game.Execute(new StartLevelUpPerkSelectionCommand(1));
        // The weights of slot 0 would roll a common perk, but the slot already shows the rare c
        // and may not fall below that.
        game.Execute(new ReshuffleLevelUpPerksCommand());
        Assert.Equal("c", game.Get<LevelUpPerkSelectionModel>().PerkKeys[0]); // the only rare one
    }

    /// <summary>Level 2 has offered the epic d. From level 3 on the common a is drawn, which has the same title.</summary>
    [Theory]
    [InlineData("same")]
    [InlineData("other")]
    public void No_card_is_weaker_than_at_an_earlier_level(string title)
    {
        using var game = Play();
        game.Replace("perks$more", "key: \"a\"", "key: \"a\"\nlocalize_title_key: \"same\"");
        game.Replace("perks$more", "key: \"d\"", $"key: \"d\"\nlocalize_title_key: \"{title}\"");
        // The preset alone makes d count as offered at level 2; the test never starts the choice
        // of that level.
        game.Replace("perk_presets$more", "slot_0: \"a\"", "slot_0: \"d\"");
        game.Restart();
        var offered = new HashSet<string>();
        // Drawing is random, so a single draw without a would prove little.
        for (var draw = 0; draw < 30; draw++)
        {
            game.Execute(new StartLevelUpPerkSelectionCommand(2));
            offered.UnionWith(game.Get<LevelUpPerkSelectionModel>().PerkKeys);
        }

        Assert.Equal(title != "same", offered.Contains("a"));
    }

    [Theory]
    [InlineData("perks", "weight: 1", "weight: 0")]
    [InlineData("perk_rarity_weights", "key: \"default\"", "key: \"other\"")]
    public void Without_perks_or_weights_there_is_no_choice_and_the_log_says_so(string table, string old, string by)
    {
        using var game = Play();
        game.Replace($"{table}$more", old, by);
        game.Restart();
        // The capture starts after the restart, so that only messages of the selection itself are
        // counted.
        using var log = new LogCapture();
        game.Execute(new StartLevelUpPerkSelectionCommand(2));
        Assert.False(game.Get<LevelUpPerkSelectionModel>().IsPending);
        Assert.Single(log.Messages);
    }

    /// <summary>
    /// The columns are the perks as rarity:key, the one rarity that can be rolled, the excluded key
    /// and the rarities expected in the three slots.
    /// </summary>
    [Theory]
    [InlineData("common:a common:b common:c", "common", "", "common common common")]
    [InlineData("common:a common:b rare:c epic:d epic:e", "epic", "", "epic epic epic")]
    [InlineData("common:a rare:c legendary:e", "epic", "", "rare rare rare")] // the next lower one serves
    [InlineData("epic:a legendary:e", "common", "", "epic epic epic")] // or else the next higher
    [InlineData("common:a common:b common:c common:d", "common", "a", "common common common")]
    public void A_rarity_without_perks_is_replaced_by_the_next(string perks, string rolled, string excluded, string drawn)
    {
        var all = perks.Split(' ').Select(static perk => new PerkDef { rarity = perk.Split(':')[0], key = perk.Split(':')[1], weight = 1, drops = [] }).ToList();
        // Only the rolled rarity gets a weight above zero, so the roll is certain although drawing
        // is random.
        var slot = new LevelUpPerkSlotRarityWeightsDef { common = rolled == "common" ? 1 : 0, epic = rolled == "epic" ? 1 : 0 };
        var weights = new LevelUpPerkRarityWeightsDef { key = "default", slot0 = slot, slot1 = slot, slot2 = slot };
        // The row is found although the case of its key differs. No result at all would make
        // .Value throw and the test fail.
        var result = LevelUpPerkDrawService.Draw(0, all, [weights], new FormulaContext<BigDouble>(), "DEFAULT", excluded.Split(' '))!.Value;

        string[] keys = [result.Slot0PerkKey, result.Slot1PerkKey, result.Slot2PerkKey];
        Assert.Equal(drawn, string.Join(' ', keys.Select(key => all.Find(perk => perk.key == key)!.rarity)));
        Assert.DoesNotContain(keys, excluded.Equals);
        // When fewer perks fit than there are slots, one is repeated and the flag must say so: a
        // lone c in all slots gives one distinct key, and 1 < 3.
        Assert.Equal(keys.Distinct().Count() < 3, result.HadAnyDuplicateFallback);
    }
}
