/*
 * Tests how experience becomes levels and how a level becomes a chosen card. AddExpCommand only
 * gathers experience; a tap on the star raises the level and opens three cards, and taking one
 * raises an upgrade whose key begins with "Perk_". Some tests go this way on the screen, helped by
 * Gain, Level and PerkLevels. Others leave the screen out, run StartLevelUpPerkSelectionCommand
 * for several levels in a row and look at the keys that LevelUpPerkSelectionModel then offers. A
 * RootNavigator count of 1 means that no page lies over the play.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

public class LevelUpTests
{
    /// <summary>
    /// The three parts build on one another. The first ends with two cards taken and the third
    /// still to choose, the second takes that one, and the last only looks whether level 4 and
    /// three perks have lasted.
    /// </summary>
    [Fact]
    public void Each_new_level_waits_for_a_tap_on_the_star_and_has_a_choice_of_its_own_that_counts_for_good() => WholeGame.Play(
        [
            static game =>
            {
                // The three levels cost 180, 297 and 490, and 5 are left over. Those 5 show at the
                // end that no level took more than its price.
                World.Default.Execute(new AddExpCommand(180 + 297 + 490 + 5));
                TestInterface.Turn(60 * 60);
                Assert.Equal((1, 1), (Level(game), game.App.FlowContext.RootNavigator.Count)); // nothing opens by itself
                TestInterface.Tap("3× level up!");
                // The level rises before its card is taken, so the perks lag behind: level 2 with
                // 0 perks, level 3 with 1, level 4 with 2.
                for (var level = 2; level <= 4; level++)
                {
                    TestInterface.Await("slot0View");
                    TestInterface.Turn(120);
                    Assert.Equal((level, level - 2, true), (Level(game), PerkLevels(game), game.Get<LocationsModel>().Current.IsLevelingUp));
                    Assert.Null(ScreenLayers.Find("parts")); // what stands at the edges waits
                    // Leaves the last choice open, which the next part depends on.
                    if (level == 4) break;
                    TestInterface.Tap("slot0View");
                    TestInterface.Turn(60); // it fades
                }

                Assert.Equal(5, game.Get<LocationsModel>().Current.Exp);
            },
            static game =>
            {
                // A choice left open doesn't come back by itself: it takes the star again.
                TestInterface.Turn(150);
                Assert.Null(ScreenLayers.Find("slot0View"));
                TestInterface.Tap("Level up!");
                TestInterface.Turn(120);
                TestInterface.Tap("slot0View");
                TestInterface.Tap("slot0View"); // the card is still fading
                Assert.Null(ScreenLayers.Find("Collect")); // it was chosen already
                TestInterface.Turn(390);
                // Three perks and not four: the second tap on the fading card took nothing.
                Assert.Equal((3, true, 1), (PerkLevels(game), game.Data.Drops.IsEmpty, game.App.FlowContext.RootNavigator.Count));
            },
            static game =>
            {
                TestInterface.Turn(90);
                Assert.Equal((4, 3, 1), (Level(game), PerkLevels(game), game.App.FlowContext.RootNavigator.Count));
            },
        ],
        content: "");

    /// <summary>While he plays, the view goes up to show whom the line names, and the creature down. There the cards are now.</summary>
    [Fact]
    public void The_creature_stands_above_its_cards_wherever_its_prey_is() => WholeGame.Play([static _ =>
    {
        // Walks north in steps of 2, from -46 to -62 at most, until the camera looks at least 3
        // ahead. How far he must go depends on where the prey is, so no fixed place is used.
        for (var north = -46; north > -64 && VirtualCamera.Current!.ahead.Z < 3; north -= 2)
        {
            RoundWalk.Stand(new Vector3(27, 0, north));
            TestInterface.Turn(120);
        }

        // Makes sure the view really was shifted. Otherwise the last check, which wants it back
        // within half a unit, would hold without the cards doing anything.
        Assert.InRange(VirtualCamera.Current!.ahead.Z, 3, 30);
        World.Default.Execute(new AddExpCommand(200));
        TestInterface.Await("Level up!");
        TestInterface.Tap("Level up!");
        TestInterface.Await("slot0View");
        TestInterface.Turn(150);
        Assert.InRange(VirtualCamera.Current!.ahead.Length(), 0, 0.5f);
    }], content: "");

    /// <summary>Whoever comes back to many levels needn't read as many pages. The fourth offers more pay, more room and more experience.</summary>
    [Fact]
    public void Of_many_levels_one_tap_takes_the_rest() => WholeGame.Play([static game =>
    {
        World.Default.Execute(new AddExpCommand(180 + 297 + 490 + 5));
        TestInterface.Await("3× level up!");
        TestInterface.Tap("3× level up!");
        TestInterface.Await("slot0View");
        TestInterface.Turn(240);
        // No card has been tapped yet, so this one tap decides for all three levels, from 2 to 4.
        TestInterface.Tap("Choose the rest for me");
        TestInterface.Await("Collect");
        TestInterface.Turn(60 * 10); // he may look at what was chosen for as long as he likes
        TestInterface.Tap("Collect");
        TestInterface.Turn(60 * 10);
        Assert.Equal((4, 3, true, 1), (Level(game), PerkLevels(game), game.Data.Drops.IsEmpty, game.App.FlowContext.RootNavigator.Count));
        // The 5 left over don't pay for another level, and no choice may be left behind.
        Assert.False(game.Get<LevelUpPerkSelectionModel>().IsPending || game.Get<LocationsModel>().Current.CanLevelUp);
        // Looks at one of the three cards that were picked for him, so a change in how the rest is
        // chosen can break this line while the counts above still hold.
        Assert.Equal(1, game.Get<UpgradesModel>().Get("Perk_Sale_Rare").Lvl);
    }], content: "");

    [Fact]
    public void In_the_Lagoon_too_a_new_level_waits_for_a_tap_and_brings_cards_that_count_there() => WholeGame.Play([static game =>
    {
        // Taken before he leaves, because LocationPlayer is asked again in the Lagoon. The two are
        // compared at the end, to show that the card helps only one of them.
        var home = game.Get<HeroesModel>().LocationPlayer;
        World.Default.Execute(new RequestLocationChangeCommand("Lagoon"));
        TestInterface.Turn(60 * 6);
        Assert.Null(ScreenLayers.Find("Level up"));
        World.Default.Execute(new AddExpCommand(200));
        TestInterface.Turn(60 * 30);
        Assert.Equal((1, 1), (Level(game), game.App.FlowContext.RootNavigator.Count));
        TestInterface.Tap("Level up");
        TestInterface.Await("slot0View");
        TestInterface.Turn(120);
        // The key stays down for two turns before it is let go, so that the game has turns in
        // which to see it pressed.
        Input.KeyDown(KeyCode.Escape); // he chooses later
        TestInterface.Turn(2);
        Input.KeyUp(KeyCode.Escape);
        TestInterface.Turn(240);
        Assert.Null(ScreenLayers.Find("slot0View"));
        TestInterface.Tap("Level up");
        TestInterface.Await("slot0View");
        TestInterface.Turn(120);
        var here = game.Get<HeroesModel>().LocationPlayer;
        // Read right before the tap, so that the difference comes from this card alone.
        var (speed, speedAtHome) = (here.MovementSpeed, home.MovementSpeed);
        TestInterface.Tap("slot0View");
        TestInterface.Turn(60 * 8);
        Assert.Equal((2, 1, 1), (Level(game), PerkLevels(game), game.App.FlowContext.RootNavigator.Count));
        // The card adds 8 to his speed here and leaves the speed at home as it was.
        Assert.Equal((speed + 8, speedAtHome), (here.MovementSpeed, home.MovementSpeed));
        // The choice begins in the Lagoon and is reshuffled in Main. New cards must still come
        // from the land where the choice began; only a choice begun in Main, as the last one is,
        // leaves the Lagoon's cards out.
        World.Default.Execute(new StartLevelUpPerkSelectionCommand(9));
        World.Default.Execute(new RequestLocationChangeCommand("Main"));
        TestInterface.Turn(60 * 6);
        World.Default.Execute(new ReshuffleLevelUpPerksCommand()); // they stay the Lagoon's, wherever he chooses
        Assert.All(game.Get<LevelUpPerkSelectionModel>().PerkKeys, static key => Assert.StartsWith("Perk_Lagoon_", key));
        World.Default.Execute(new StartLevelUpPerkSelectionCommand(4));
        Assert.All(game.Get<LevelUpPerkSelectionModel>().PerkKeys, static key => Assert.DoesNotContain("Lagoon", key));
    }], content: "");

    /// <summary>Some levels offer what their row says, all others leave out what the one before has offered.</summary>
    [Fact]
    public void No_card_comes_three_times_in_a_row() => WholeGame.Play([static game =>
    {
        // Holds the kinds offered for each level, in order. No card is taken here, so what changes
        // from one offer to the next doesn't come from his choices.
        List<HashSet<string>> offers = [];
        for (var level = 1; level < 50; level++)
        {
            World.Default.Execute(new StartLevelUpPerkSelectionCommand(level));
            // Keeps only the middle of the key: "Perk_Sale_Rare" becomes "Sale". The same card in
            // another rarity therefore counts as a repeat, and a set of 3 means three different
            // kinds.
            offers.Add([.. game.Get<LevelUpPerkSelectionModel>().PerkKeys.Select(static key => key.Split('_')[1])]);
            Assert.Equal(3, offers[^1].Count);
            // The pattern needs three offers, so the first two levels pass it by. From then on no
            // kind may be in all of the last three, though two in a row are allowed.
            if (offers is [.., var first, var second, var third]) Assert.DoesNotContain(first, card => second.Contains(card) && third.Contains(card));
        }
    }], content: "");

    /// <summary>Whichever land he is in.</summary>
    [Theory]
    [InlineData("Underroot")]
    [InlineData("Lagoon")]
    public void The_next_level_offers_at_most_one_of_the_same_cards(string kept) => WholeGame.Play([static game =>
    {
        var (selection, perks) = (game.Get<LevelUpPerkSelectionModel>(), game.Get<PerksModel>());
        HashSet<string> last = [];
        for (var level = 4; level < 50; level++)
        {
            World.Default.Execute(new StartLevelUpPerkSelectionCommand(level));
            // Compares by title, since the second part of a key that begins with "Perk_Lagoon_" is
            // "Lagoon" whatever the card is. A key without a known perk stands for itself.
            HashSet<string> offer = [.. selection.PerkKeys.Select(key => perks.TryGet(key, out var perk) ? perk.Def.localizeTitleKey! : key)];
            Assert.Equal(3, offer.Count);
            // One shared title is allowed, two are not. The message names both offers, because the
            // level alone wouldn't tell which cards came again. The first round compares with an
            // empty set and can't fail.
            Assert.True(offer.Intersect(last).Count() < 2, $"{level}: {string.Join(' ', last)}, then {string.Join(' ', offer)}");
            last = offer;
        }
    }], content: "", beginning: new Beginning(KeptGame.Read(kept)));

    /// <summary>A crab carries his load, and nothing has ever hurt him: he needs neither room nor health, and two levels want six kinds.</summary>
    [Fact]
    public void The_three_cards_differ_also_for_whom_nothing_has_hurt() => WholeGame.Play([static game =>
    {
        // Runs through three levels in a row, 21 to 23, without taking a card. WasHurt is set back
        // to false in the kept game, or health could help to fill the three places.
        for (var level = 21; level < 24; level++)
        {
            World.Default.Execute(new StartLevelUpPerkSelectionCommand(level));
            Assert.Equal(3, game.Get<LevelUpPerkSelectionModel>().PerkKeys.Distinct().Count());
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Evening 7")).With(static data => data.Properties.SetBool(GameProperties.Booleans.WasHurt.Name, false)));

    /// <summary>Chance decides among many.</summary>
    [Fact]
    public void In_the_Lagoon_hardly_ever_the_same_three_cards_come_again() => WholeGame.Play([static game =>
    {
        var (offers, taken) = (new HashSet<string>(), "");
        for (var level = 4; level < 24; level++)
        {
            World.Default.Execute(new StartLevelUpPerkSelectionCommand(level));
            var keys = game.Get<LevelUpPerkSelectionModel>().PerkKeys;
            // Stricter than three different cards: the one taken a level earlier is left out of
            // the count, so it may not be among them.
            Assert.Equal(3, keys.Except([taken]).Distinct().Count());
            // The keys are sorted first, so the same three cards in other places count as the same
            // offer.
            offers.Add(string.Join(' ', keys.Order()));
            // Goes through the slots in turn: level 4 takes slot 1, level 5 slot 2, level 6 slot
            // 0. The key is read before the command takes the card.
            taken = keys[level % 3];
            World.Default.Execute(new SelectLevelUpPerkCommand(level % 3, false, false));
        }

        // Twenty levels, 4 to 23, give at most 20 different offers. As chance is at work, up to 8
        // of them may be repeats.
        Assert.InRange(offers.Count, 12, 20);
    }], content: "", beginning: new Beginning(KeptGame.Read("Lagoon")));

    /// <summary>Before that nobody knows what it is good for.</summary>
    [Fact]
    public void Health_is_offered_once_something_has_hurt_him() => WholeGame.Play([static game =>
    {
        Assert.DoesNotContain(Offer(), static key => key.StartsWith("Perk_Heal", StringComparison.Ordinal));
        World.Default.Execute(new ApplyDamageHeroCommand(game.Get<HeroesModel>().LocationPlayer, 1));
        // Asks for both levels anew after a single point of damage. Of the six cards exactly two
        // must now be for health.
        Assert.Equal(2, Offer().Count(static key => key.StartsWith("Perk_Heal", StringComparison.Ordinal)));

        // Begins the choice for levels 5 and 8 and joins their keys. ToList takes the keys of one
        // level before the next command puts others in their place.
        List<string> Offer() => [.. new[] { 5, 8 }.SelectMany(level =>
        {
            World.Default.Execute(new StartLevelUpPerkSelectionCommand(level));
            return game.Get<LevelUpPerkSelectionModel>().PerkKeys.ToList();
        })];
    }], content: "");

    /// <summary>Levels there once paid Pearls or Gems.</summary>
    [Fact]
    public void Whoever_had_levels_in_the_Lagoon_keeps_them_and_the_reward_that_waits() => WholeGame.Play([static game =>
    {
        // The stored index counts from 0, so LevelIndex 4 is level 5. It holds although
        // NewLevelIndex is 0 and the levels are marked as not yet migrated.
        Assert.Equal((5, 100), (Level(game), game.Get<LocationsModel>().Current.Exp));
        World.Default.Execute(new AddExpCommand(5000));
        TestInterface.Turn(5);
        World.Default.InitiateFlow(new LevelUpFlow()).Forget();
        TestInterface.Await("+12");
        TestInterface.Turn(60);
        // Read while the reward is on the screen but not yet taken, so the later difference is
        // just the 12.
        var gems = game.Get<CurrenciesModel>().Get(CurrencyKeys.HardCurrency).Amount;
        TestInterface.Tap("+12");
        // The cards come only after the old reward. Had it been dropped, the wait for "+12" above
        // would fail.
        TestInterface.Await("slot0View");
        TestInterface.Turn(60);
        Assert.Equal((6, gems + 12), (Level(game), game.Get<CurrenciesModel>().Get(CurrencyKeys.HardCurrency).Amount));
    }], content: "", beginning: new Beginning(KeptGame.Read("Lagoon")).With(static data =>
    {
        var lagoon = data.Locations.Lookup.GetOrCreate("Lagoon", out _);
        (lagoon.LevelIndex.Value, lagoon.NewLevelIndex.Value, lagoon.NewLevelMigrated.Value, lagoon.Exp.Value) = (4, 0, false, 100);
        data.HasLevelReward.Value = true;
    }));

    /// <summary>It isn't what he has: he may spend that.</summary>
    [Fact]
    public void Until_the_next_animals_come_to_the_Lagoon_all_counts_that_he_earns_there() => WholeGame.Play([static game =>
    {
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true)); // his load counts, too
        TestInterface.Turn(60);
        RoundWalk.Stand(new Vector3(-50, 0, 1)); // beside the raft its card has the room
        TestInterface.Await("Earn 60 more, then Wisps come");
        World.Default.Execute(new QueueDropCommand(Drop.BigDouble("currency", "Pearl", 50), DropSourceType.InGame, "test", "test", false, ScreenType.NoScreen));
        TestInterface.Await("Earn 10 more, then Wisps come");
        // Of 60 Pearls 50 are earned, so 10 are missing. Spending 40 leaves him 10 in hand; if the
        // card counted those, it would now ask for 50.
        World.Default.Execute(new SubCurrenciesCommand(new Dictionary<string, BigDouble> { ["Pearl"] = 40 }));
        TestInterface.Turn(60);
        Assert.NotNull(ScreenLayers.Find("Earn 10 more, then Wisps come"));
    }], content: "", beginning: new Beginning(KeptGame.Read("Lagoon")).With(static data =>
    {
        // Starts the count at nothing and locks the Wisps again, for the kept game may be further
        // on.
        var pearls = data.Currencies.Lookup.GetOrCreate("Pearl", out _);
        (pearls.Amount.Value, pearls.TotalCollected.Value) = (0, 0);
        data.ZoneLevels.Lookup.GetOrCreate("lagoon_wisps", out _).IsUnlocked.Value = false;
    }));

    /// <summary>Those that stand around him go on throwing meanwhile.</summary>
    [Fact]
    public void Nobody_hurts_him_right_after_the_choice() => WholeGame.Play([static game =>
    {
        Gain(game, 180);
        TestInterface.Turn(90);
        TestInterface.Tap("slot0View");
        var blocked = World.Default.Filter.With<BlockUserInputMarker>().Build();
        // Turns one frame at a time and stops as soon as he can steer and the page is gone. A
        // longer step could miss the time right after the choice. After 1200 frames it gives up,
        // and the next line reports a block that is still there.
        for (var i = 0; i < 1200 && (!blocked.IsEmpty || game.App.FlowContext.RootNavigator.Count > 1); i++) Frame.Turn(1 / 60d);
        Assert.True(blocked.IsEmpty);
        var hero = game.Get<HeroesModel>().LocationPlayer;
        for (var i = 0; i < 60; i++)
        {
            // Asks for 10 damage in each of 60 frames, with resistance ignored, so only protection
            // after the choice can keep his health full.
            World.Default.PublishNextFrame(new HeroDamageRequestedEvent(hero.entity, default, 10, ignoreResist: true, visualEffect: true));
            Frame.Turn(1 / 60d);
        }

        Assert.Equal(hero.Health, hero.CurrentHealth);
    }], content: "");

    /// <summary>The hamlet has no perks: first its number is shown, then the choice between 50 Coins and 3 Shells.</summary>
    [Theory]
    [InlineData("+50, +50", true, "50")]
    [InlineData("+3, Take both", true, "3")]
    [InlineData("Take both", true, "50 3")]
    [InlineData("Take both, Skip", false, "")]
    public void A_level_without_perks_offers_two_rewards_of_which_one_is_free(string taps, bool skipsAdverts, string earned) => WholeGame.Play([game =>
    {
        // Written in a transaction that ends with this statement, before the level comes and the
        // game turns again.
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Properties.SetBool(AdGameProperties.NoRewarded.Name, skipsAdverts);
        Gain(game, 100);
        for (var i = 0; i < 600 && ScreenLayers.Find("+50") is null; i++) Frame.Turn(1 / 60d);
        foreach (var tap in taps.Split(", "))
        {
            // A button that isn't there is passed over, so the row "+50, +50" may tap a second
            // time or not. Either way 50 must be earned only once.
            if (ScreenLayers.Find(tap) is not null) TestInterface.Tap(tap);
            TestInterface.Turn(5);
        }

        Assert.Equal(earned, string.Join(' ', game.Data.Drops.Dict.SelectMany(static drop => DropUtils.GetAllDrops(drop.Drop)).Select(static drop => drop.GetStringAmount())));
        // The level's reward may stay open only where nothing was earned; taking one or both
        // settles it.
        Assert.Equal(earned.Length == 0, game.Data.HasLevelReward.Value);
    }]);

    [Fact]
    public void The_creature_obeys_again_after_a_level_that_fails() => WholeGame.Play([static game =>
    {
        // Replaces the runner before the experience comes, so that the level rises and then its
        // cards can't open.
        game.App.RegisterFlowRunner(typeof(OpenLevelUpPerkPopupFlow), new FailingRunner());
        Gain(game, 180);
        // The level is kept and the choice still waits, but he is no longer levelling up. So the
        // failure costs him neither the level nor the card.
        Assert.Equal((2, true, false), (Level(game), game.Data.LevelUpPerkSelection.IsPending.Value, game.Get<LocationsModel>().Current.IsLevelingUp));
        var world = World.Default;
        // Hunting, attack and legs must be running again and no input block may be left, or he
        // would stand still for good.
        Assert.True(world.System<FishingRodsHuntSystem>().Enabled && world.System<FishingRodsAttackSystem>().Enabled && world.System<GrellixLegControlSystem>().Enabled);
        Assert.Equal(0, world.Filter.With<BlockUserInputMarker>().Build().Count);
    }], content: "");

    [Fact]
    public void Only_a_tap_on_cards_that_stand_takes_one() => WholeGame.Play([static game =>
    {
        game.Get<World>().Execute(new AddExpCommand(180));
        TestInterface.Await("Level up");
        TestInterface.Tap("Level up");
        // Stops at the first turn in which the card can be found, while it is still moving. Await
        // and a fixed number of turns would leave less certain how far it has come.
        for (var i = 0; i < 300 && ScreenLayers.Find("slot0View") is null; i++) TestInterface.Turn(1); // they are still coming
        var card = ScreenLayers.Find("slot0View")!.Value;
        var thumb = new System.Numerics.Vector2(card.MidX, card.MidY);
        // The finger goes down while the cards come and up after they stand. The press began too
        // early, so it may take nothing, even though it ends on a card.
        Input.PointerDown(0, thumb);
        TestInterface.Turn(60);
        Input.PointerUp(0, thumb);
        TestInterface.Turn(5);
        Assert.True(game.Data.LevelUpPerkSelection.IsPending.Value);

        Input.PointerDown(0, thumb); // nor does one that steers
        TestInterface.Turn(2);
        // By now the cards stand, but the finger moves 90 before it is lifted, which makes it a
        // drag. The plain tap at the end shows that the same card can be taken.
        Input.PointerMoved(0, thumb + new System.Numerics.Vector2(0, 90));
        TestInterface.Turn(5);
        Input.PointerUp(0, thumb + new System.Numerics.Vector2(0, 90));
        TestInterface.Turn(5);
        Assert.True(game.Data.LevelUpPerkSelection.IsPending.Value);
        TestInterface.Tap("slot0View");
        Assert.False(game.Data.LevelUpPerkSelection.IsPending.Value);
    }], content: "");

    [Fact]
    public void A_card_that_raises_a_chance_says_how_great_that_is() => WholeGame.Play([static game =>
    {
        Gain(game, 180);
        // Puts a chosen card into the first slot of the open page, because the offer itself might
        // not hold one that raises a chance.
        using (game.App.UserDataService.Root.BeginTransactionScope())
            (game.Data.LevelUpPerkSelection.Slot0PerkKey.Value, game.Data.Upgrades.Get("Lucky_Catches").Lvl.Value) = ("Perk_Luck_Epic", 1);
        TestInterface.Turn(5);
        // The chance goes from 15% to 40%, which is 25 points more. The card must show both ends
        // and not the bare difference.
        Assert.NotNull(ScreenLayers.Find("15% → 40%"));
        Assert.Null(ScreenLayers.Find("+25%")); // that would be a share on the cards beside it
    }], content: "");

    /// <summary>
    /// Adds experience and taps the star if there is one, then waits for what opens. With too
    /// little experience no star comes and nothing is tapped. Callers may look for the cards at
    /// once afterwards.
    /// </summary>
    static void Gain(WholeGame game, BigDouble exp)
    {
        game.Get<World>().Execute(new AddExpCommand(exp));
        TestInterface.Turn(30);
        if (ScreenLayers.Find("Level up") is not null) TestInterface.Tap("Level up");
        TestInterface.Turn(120);
    }

    /// <summary>
    /// Reads the level of the land he is in, so the same call can give another number after a
    /// change of location.
    /// </summary>
    static int Level(WholeGame game) => game.Get<LocationsModel>().Current.CurrentLevel;

    /// <summary>
    /// Adds up the levels of the perks from all lands, since the Lagoon's keys begin with "Perk_"
    /// too. Taking one card should raise the sum by 1.
    /// </summary>
    static int PerkLevels(WholeGame game) => game.Get<UpgradesModel>().AllValues.Where(static upgrade => upgrade.Key.StartsWith("Perk_")).Sum(static upgrade => upgrade.Lvl);

    /// <summary>
    /// Throws from Execute itself and not through a failed Task, so the caller meets the error
    /// before it has anything to await.
    /// </summary>
    sealed class FailingRunner : IFlowRunner<OpenLevelUpPerkPopupFlow>
    {
        public Task Execute(FlowContext context, OpenLevelUpPerkPopupFlow flow) => throw new IOException("The cards are lost");
    }
}
