/*
 * Checks the cards that strengthen the creature: raising them with parts and coins, the pages that
 * show them, what packs contain, and timed cards. Most tests give parts by a command or write them
 * into the beginning, open a page, tap by the visible text and then compare levels, parts and
 * money in the models. Pages are opened without waiting for them, since they go on only while the
 * test itself turns frames. Much of this guards taps: a second tap, or one on a place where
 * another button was, must not spend coins.
 */
namespace Grellix.Game.Tests;

public class CardTests
{
    /// <summary>
    /// The cards button is absent until the first parts are there. The first level takes the 4
    /// parts and no coins; the second has its 8 parts but costs more than the 25000 at hand.
    /// </summary>
    [Fact]
    public void Parts_make_the_creature_stronger_at_once_and_further_levels_cost_coins() => WholeGame.Play(
        [
            static game =>
            {
                var cards = game.Get<CardsModel>();
                Assert.Null(ScreenLayers.Find("Cards"));
                World.Default.Execute(new AddCardPartsCommand("Card_Load", 4));
                TestInterface.Turn();
                TestInterface.Tap("More");
                TestInterface.Turn(30);
                TestInterface.Tap("Cards");
                TestInterface.Turn(60);
                TestInterface.Tap("Hidden pocket");
                TestInterface.Turn(60);

                // Read before the upgrade, because only the difference of 16 is checked below.
                var load = game.Get<HeroesModel>().LocationPlayer.CargoSize;
                var corner = ScreenLayers.Find("×");
                TestInterface.Tap("Upgrade");
                TestInterface.Turn();
                Assert.Equal(corner, ScreenLayers.Find("×")); // the page has become higher
                // The parts are used up and the coins untouched, and the load has grown without
                // leaving the page.
                Assert.Equal((1, 0, 25_000, 16), (cards.Get("Card_Load").Level, cards.Get("Card_Load").CurrentParts, game.Data.Currencies.Get("Money").Amount.Value, game.Get<HeroesModel>().LocationPlayer.CargoSize - load));

                World.Default.Execute(new AddCardPartsCommand("Card_Load", 8));
                TestInterface.Turn();
                TestInterface.Tap("Upgrade"); // too few coins
                Assert.Equal(1, cards.Get("Card_Load").Level);
            },
        ],
        content: "", beginning: new Beginning().Owning(25_000, "Money").With(static data => data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true)); // or its gate is shown

    /// <summary>Load has its first level: the next one costs 50000 Coins. Who can't pay that gets the free ones. Further taps pay nothing unseen.</summary>
    [Theory]
    [InlineData(60_000, true, 2, 1, 10_000)]
    [InlineData(40_000, false, 1, 1, 40_000)]
    public void All_cards_that_are_ready_get_one_level_and_a_price_is_asked_for_first(int coins, bool asks, int load, int others, int left) => WholeGame.Play([game =>
    {
        World.Default.InitiateFlowOfTap(new OpenCardsMenuFlow()).Forget();
        TestInterface.Turn(60);
        var cards = game.Get<CardsModel>();
        TestInterface.Tap("Raise all");
        TestInterface.Turn(2);
        // When a price is due, the first tap only changes the text and raises nothing, not even
        // the free cards. With too few coins there is no question and the free levels are given at
        // once.
        Assert.Equal((asks, asks ? 0 : 1), (ScreenLayers.Find("Tap again!") is not null, cards.Get("Card_Speed").Level));
        // Up to three more taps while the question stands. The second between them keeps each a
        // tap of its own, and further ones must not pay again.
        for (var tap = 0; tap < 3 && ScreenLayers.Find("Tap again!") is not null; tap++)
        {
            TestInterface.Turn(60);
            TestInterface.Tap("Tap again!");
        }

        // With 60000 the level of Load is paid, which leaves 10000. With 40000 Load stays at 1,
        // the other two still rise and no coin is spent.
        Assert.Equal((load, others, others, left), (cards.Get("Card_Load").Level, cards.Get("Card_Speed").Level, cards.Get("Card_Reach").Level, game.Data.Currencies.Get("Money").Amount.Value));
    }], content: "", beginning: new Beginning().Owning(coins, "Money").WithUpgrade("Card_Load", 1).With(static data =>
    {
        // 40 parts are more than the 8 that Load's second level takes, so coins alone decide about
        // it.
        foreach (var key in (string[])["Card_Load", "Card_Speed", "Card_Reach"]) data.Cards.Lookup.GetOrCreate(key, out _).CurrentPartsCount.Value = 40;
    }));

    /// <summary>Else its full bar says what it costs.</summary>
    [Theory]
    [InlineData(49_000, "1.00K to go")]
    [InlineData(50_000, "50.0K<sprite name=Money>")]
    public void A_card_that_lacks_only_money_says_how_much(int coins, string said) => WholeGame.Play([game =>
    {
        World.Default.InitiateFlowOfTap(new OpenCardsMenuFlow()).Forget();
        TestInterface.Turn(60);
        // Exactly one of the two texts may be seen. At 49000 of 50000 the card says that 1.00K is
        // lacking; at 50000 it names the whole price.
        Assert.Single(new[] { "1.00K to go", "50.0K<sprite name=Money>" }, static text => ScreenLayers.Find(text) is not null);
        Assert.NotNull(ScreenLayers.Find(said));
        // The count of parts gives way to the price as soon as the coins suffice.
        Assert.Equal(coins < 50_000, ScreenLayers.Find("8 / 8") is not null);
        // Pictures are written only if the variable names a folder; the checks do not depend on
        // it.
        if (Environment.GetEnvironmentVariable("PICTURES") is { } folder) TestInterface.Save(Path.Combine(folder, $"card {coins}.png"));
    }], content: "", beginning: new Beginning().Owning(coins, "Money").WithUpgrade("Card_Load", 1).With(static data => data.Cards.Lookup.GetOrCreate("Card_Load", out _).CurrentPartsCount.Value = 8));

    /// <summary>
    /// Both cards have parts for a free first level, and 100000 coins would pay for more. So the
    /// sum at the end shows whether a second tap on "Upgrade" has spent anything.
    /// </summary>
    [Fact]
    public void Whoever_takes_a_free_level_gets_to_the_next_one_and_pays_nothing_by_a_second_tap() => WholeGame.Play([static game =>
    {
        foreach (var key in (string[])["Card_Load", "Card_Speed"]) World.Default.Execute(new AddCardPartsCommand(key, 20));
        World.Default.InitiateFlowOfTap(new OpenCardItemMenuFlow("Card_Load")).Forget();
        TestInterface.Turn(60);
        // Kept from the first card, so that the button can be compared on each page that follows.
        var upgrade = PlaceOfUpgrade();
        TestInterface.Tap("Upgrade");
        TestInterface.Turn();
        TestInterface.Tap("Upgrade"); // the next level costs Coins
        TestInterface.Tap("Next card");
        // Ten seconds without a tap show that the page does not go on by itself.
        TestInterface.Turn(600);
        Assert.NotNull(ScreenLayers.Find("Hidden pocket")); // he sees what he has won, as long as he likes
        Assert.Equal(upgrade, PlaceOfUpgrade());
        TestInterface.Tap("Next card");
        TestInterface.Turn();
        Assert.Equal(upgrade, PlaceOfUpgrade()); // though this card says less
        Assert.Equal(0, game.Get<CardsModel>().Get("Card_Speed").Level); // he has only asked to see it
        TestInterface.Tap("Upgrade");
        TestInterface.Turn();
        TestInterface.Tap("Upgrade"); // the next level costs Coins
        // Each card was tapped twice and has one level, and the coins are whole.
        Assert.Equal((1, 1, 100_000), (game.Get<CardsModel>().Get("Card_Load").Level, game.Get<CardsModel>().Get("Card_Speed").Level, game.Data.Currencies.Get("Money").Amount.Value));

        // Only the left upper corner counts, so the button may change its width with its text.
        // Without a button this gives (0, 0).
        static (float, float) PlaceOfUpgrade() => ScreenLayers.Find("Upgrade") is { } place ? (place.Left, place.Top) : default;
    }], content: "", beginning: new Beginning().Owning(100_000, "Money"));

    /// <summary>However long he reads the next card before he taps where "OK" was.</summary>
    [Fact]
    public void The_price_of_the_next_card_is_never_where_OK_was() => WholeGame.Play([static game =>
    {
        // Both get their first level by command; what follows is about the price of a second one.
        foreach (var key in (string[])["Card_Load", "Card_Catching"])
        {
            World.Default.Execute(new AddCardPartsCommand(key, 4));
            World.Default.Execute(new UpgradeCardCommand(key));
        }

        // Makes the card ready for a paid level, so that its page really has a price that a stray
        // tap could hit.
        World.Default.Execute(new AddCardPartsCommand("Card_Catching", 20));
        NavigatorRoutes.PushCardsItemMenu(App.Current.FlowContext.RootNavigator, "Card_Load", isRaised: true).Forget();
        TestInterface.Turn(120);
        // The place must be read while "OK" is still there; the taps below go to this point and
        // not to a text.
        var place = ScreenLayers.Find("OK")!.Value;
        TestInterface.Tap("Next card");
        var catching = game.Get<CardsModel>().Get("Card_Catching");
        Tap();
        Assert.Equal((1, 100_000), (catching.Level, game.Data.Currencies.Get("Money").Amount.Value));
        TestInterface.Turn(600);
        // The same tap after ten seconds: waiting must not bring the price under the finger.
        Tap();
        Assert.Equal(1, catching.Level);
        TestInterface.Tap("Upgrade");
        // The button itself does work, so the taps before failed because of their place and not
        // for want of parts or coins.
        Assert.Equal(2, catching.Level);

        void Tap() => TestInterface.Tap(new System.Numerics.Vector2(place.MidX, place.MidY));
    }], content: "", beginning: new Beginning().Owning(100_000, "Money"));

    /// <summary>A full card without a price would look broken.</summary>
    [Theory]
    [InlineData(1, false)]
    [InlineData(8, true)]
    public void A_new_card_names_the_price_of_its_next_level_once_it_has_the_scraps(int parts, bool hasPrice) => WholeGame.Play([game =>
    {
        World.Default.Execute(new AddCardPartsCommand("Card_Reach", 4));
        World.Default.Execute(new UpgradeCardCommand("Card_Reach"));
        // Adds just the difference to what is left after the first level, so the card holds
        // exactly the wanted number. If 0 are left, 8 are added for the second case.
        World.Default.Execute(new AddCardPartsCommand("Card_Reach", parts - game.Get<CardsModel>().Get("Card_Reach").CurrentParts.RoundToIntUnsafe()));
        NavigatorRoutes.PushCardsItemMenu(App.Current.FlowContext.RootNavigator, "Card_Reach", isRaised: true).Forget();
        TestInterface.Turn(120);
        // One of the two must be seen and not the other: the button with 8 parts, the words with
        // 1.
        Assert.Equal((hasPrice, !hasPrice), (ScreenLayers.Find("Upgrade") is not null, ScreenLayers.Find("It works from now on") is not null));
    }], content: "");

    /// <summary>The last one strengthens what is certain already.</summary>
    [Fact]
    public void What_is_finished_says_so_and_comes_in_no_pack() => WholeGame.Play([static game =>
    {
        // Three variants of four parts each, in the order Legendary, Common, Epic; the index is
        // used again below.
        var pack = new CardPackDropDef { key = "pack", anyLocation = true, drops = [.. new[] { CardRarity.Legendary, CardRarity.Common, CardRarity.Epic }.Select(static rarity => new CardDropVariant { rarity = rarity, count = new("4") })] };
        // What a pack gives is drawn by chance, so a single pack would prove little.
        for (var i = 0; i < 20; i++)
        {
            var parts = DropUtils.GetAllDrops(World.Default.Execute(new BuildDropCommand(pack), default(Drop)));
            // Load has not reached its last level yet, but its 64 parts already pay for it, so it
            // counts as finished too.
            Assert.DoesNotContain(parts, static part => part.ItemKey is "Card_Tentacle" or "Card_Load" or "Card_Luck");
            // The lower bound is three times four: a finished card must not make the pack smaller.
            Assert.InRange(parts.Sum(static part => part.IntAmount), 12, 21);
            // Now only the Legendary and the Epic variant are left. With the cards of this
            // beginning finished, both have to give Rare ones.
            var rare = new CardPackDropDef { key = "pack", anyLocation = true, drops = [pack.drops[0], pack.drops[2]] };
            Assert.All(DropUtils.GetAllDrops(World.Default.Execute(new BuildDropCommand(rare), default(Drop))), part => Assert.Equal(CardRarity.Rare, game.Get<CardsModel>().Get(part.ItemKey!).Rarity));
        }

        World.Default.InitiateFlowOfTap(new OpenCardItemMenuFlow("Card_Tentacle")).Forget();
        TestInterface.Turn(60);
        // The page shows the bonus that is reached, without a next one and without the count of
        // its 18 spare parts.
        Assert.Equal((true, true, false, false), (IsSeen("As good as it gets"), IsSeen("+3"), IsSeen("+4"), IsSeen("18 / 32")));

        var packs = game.Get<StoreItemsModel>().Get("cards_many");
        Assert.True(packs.IsAvailable);
        // With each card at the highest level of its tier a pack could give nothing useful, so the
        // store must take it away.
        using (game.App.UserDataService.Root.BeginTransactionScope())
            foreach (var card in game.Get<CardsModel>().AllValues) game.Data.Upgrades.Lookup.GetOrCreate(card.UpgradeKey, out _).Lvl.Value = card.Upgrade.TierMaxLvl;
        Assert.False(packs.IsAvailable);

        static bool IsSeen(string text) => ScreenLayers.Find(text) is not null;
    }], content: "", beginning: new Beginning().After("Quest_15").WithUpgrade("Card_Tentacle", 3).WithUpgrade("Card_Load", 4).WithUpgrade("Perk_Luck_Epic", 4).With(static data =>
    {
        data.Cards.Lookup.GetOrCreate("Card_Tentacle", out _).CurrentPartsCount.Value = 18;
        data.Cards.Lookup.GetOrCreate("Card_Load", out _).CurrentPartsCount.Value = 64; // all that its last level takes
    }));

    /// <summary>Nobody sells parts, and without them Coins are of no use.</summary>
    [Theory]
    [InlineData(1, false)]
    [InlineData(8, true)]
    public void Coins_are_offered_only_if_nothing_else_is_missing(int parts, bool isOffered) => WholeGame.Play([game =>
    {
        // The first level is taken before the money is set, because the price read below is that
        // of the next level.
        World.Default.Execute(new AddCardPartsCommand("Card_Load", 4));
        World.Default.Execute(new UpgradeCardCommand("Card_Load"));
        World.Default.Execute(new AddCardPartsCommand("Card_Load", parts));
        using (game.App.UserDataService.Root.BeginTransactionScope())
            game.Data.Currencies.Get("Money").Amount.Value = game.Get<CardsModel>().Get("Card_Load").Upgrade.UpgradePrices["Money"] - 1;
        World.Default.InitiateFlowOfTap(new OpenCardItemMenuFlow("Card_Load")).Forget();
        TestInterface.Turn(60);
        TestInterface.Tap("Upgrade");
        TestInterface.Turn(60);
        Assert.Equal(isOffered, ScreenLayers.Find("A little more") is not null);
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")).Owning(0, "Money"));

    /// <summary>Half an hour, taken twice, whatever happens to the clock.</summary>
    [Theory]
    [InlineData(0, 3600)]
    [InlineData(1800, 1800)]
    [InlineData(-31_536_000, 3600)]
    [InlineData(3700, 0)]
    public void A_timed_card_ends(int secondsLater, int secondsLeft) => WholeGame.Play(
        [
            game =>
            {
                var card = game.Get<TimedCardsModel>().Get("Full_Moon");
                World.Default.System<ConstructionUiDynamicDataSystem>().Dismiss(); // an open sign takes its clock's place
                // Two activations add up: twice 1800 seconds make 3600.
                for (var i = 0; i < 2; i++) World.Default.Execute(new TimedCardActivateCommand(card.Key));
                TestInterface.Turn(5);
                // Half an hour later 1800 are left, and after 3700 the card has ended. A clock set
                // back by 365 days must not lengthen it: 3600 remain.
                Clock.UtcNow += TimeSpan.FromSeconds(secondsLater);
                TestInterface.Turn(30);
                Assert.Equal(secondsLeft > 0, card.IsActive);
                Assert.Equal(secondsLeft > 0, ScreenLayers.Find("Card") is not null); // its clock
                // Two seconds of play are allowed for the frames that are turned after the
                // activation.
                Assert.InRange(card.SecondsToDeactivation, secondsLeft - 2, secondsLeft);
                Assert.Equal(secondsLeft == 0, ScreenLayers.Find("“Longer arms” is over.") is not null);
            },
        ],
        content: "");
}
