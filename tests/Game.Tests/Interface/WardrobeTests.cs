/*
 * Plays whole games to check how costumes and trails are bought, won, worn, compared and taken
 * along to another place. Skins are unlocked in the saved data, by a queued drop or by building
 * the wardrobe, and put on by a command or a tap; the outcome is read from the models, the
 * currencies and the texts on the screen. Steps of a test build on each other, because the world,
 * the input and the layers are static. Whatever opens a page or travels needs frames before the
 * next step, which Open and Travel see to for the most common cases.
 */
namespace Grellix.Game.Tests;

public class WardrobeTests
{
    [Fact]
    public void A_skin_is_paid_once_and_worn_ever_after() => WholeGame.Play(
        [
            static game =>
            {
                Open("hero_skins");
                // The box of the first 60 on the page, kept to compare it after another skin has
                // been unlocked under the open page.
                var place = ScreenLayers.Find("60");
                // While a game runs, its saved data is changed inside a transaction scope. The
                // scope closes before the frames turn, so the page can react to a finished change.
                using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<HeroSkinsModel>().Get("Skin_Lantern_fish").Data.IsUnlocked.Value = true;
                TestInterface.Turn();
                Assert.Equal(place, ScreenLayers.Find("60")); // while he buys nothing moves
                TestInterface.Tap("60"); // its place in the wardrobe
                TestInterface.Turn();
                // Looked up again, since the price now stands on the page that the tap has opened.
                var button = ScreenLayers.Find("60")!.Value;
                // Two fingers press the same button and both let go before a frame turns. The
                // price may be taken only once all the same.
                foreach (var pointer in (int[])[0, 1]) Input.PointerDown(pointer, new(button.MidX, button.MidY));
                foreach (var pointer in (int[])[0, 1]) Input.PointerUp(pointer, new(button.MidX, button.MidY));
                TestInterface.Turn(150); // the page was the question
                // 130 less 60. Had both fingers paid, 10 would be left.
                Assert.Equal(70, game.Data.Currencies.Get("HardCurrency").Amount.Value);
                Assert.Equal("Skin_Strawberry", game.Get<HeroesModel>().LocationPlayer.ActiveBodySkin);
                TestInterface.Await("Strawberry: how do I look?");
                TestInterface.Turn(400);
                Assert.Equal(1, game.App.FlowContext.RootNavigator.Count); // and he plays on
            },
            static game => Assert.Equal((SkinUnlockConditionType.Equipped, 70), (game.Get<HeroSkinsModel>().Get("Skin_Strawberry").UnlockConditionType, game.Data.Currencies.Get("HardCurrency").Amount.Value)),
        ],
        content: "", beginning: Beginning());

    /// <summary>There it has a body of its own, which looks the same.</summary>
    [Fact]
    public void Each_costume_is_seen_on_planets_too() => WholeGame.Play(
        [
            static game =>
            {
                var (skins, hero) = (game.Get<HeroSkinsModel>(), game.Get<HeroesModel>().LocationPlayer);
                // The default body is no costume, and the planet's body is what the others are
                // compared with, so both are left out. The list is fixed before the loop starts
                // changing what is worn.
                var costumes = skins.Values.Where(static skin => skin is { Type: HeroSkinType.PlayerBody, Def.isDefault: false } && skin.Key != CoreConstants.Heroes.MINIGAME_BODY).ToList();
                // Guards against a filter that finds next to nothing, with which the loop would
                // pass without a check.
                Assert.True(costumes.Count > 5);
                foreach (var costume in costumes)
                {
                    // The costume isn't unlocked for this: only what wearing it does to the
                    // planet's body is looked at.
                    World.Default.Execute(new HeroSkinActivationCommand(costume.Key, hero.Guid));
                    Assert.Equal(costume.Template, skins.Get(CoreConstants.Heroes.MINIGAME_BODY).Template);
                }
            },
        ],
        content: "", beginning: Beginning());

    [Fact]
    public void Each_place_has_a_creature_that_dresses_for_itself() => WholeGame.Play(
        [
            static game =>
            {
                World.Default.Execute(new RequestLocationChangeCommand("Lagoon"));
                // Four seconds for the journey. LocationPlayer has to be read after it, as it is
                // the creature of the place where one is.
                TestInterface.Turn(240);
                Open("sea_chest");
                using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<HeroSkinsModel>().Get("Trail_Bubbles").Data.IsUnlocked.Value = true;
                TestInterface.Turn();
                var popup = World.Default.GetNavigatorState().Top;
                // The chest of the Lagoon opens the same menu as the wardrobe at home.
                Assert.Equal("hero_skins_menu", popup.Name);
                World.Default.Execute(new HeroSkinActivationCommand("Trail_Bubbles", game.Get<HeroesModel>().LocationPlayer.Guid));
                Assert.Equal((SkinUnlockConditionType.Equipped, "Lagoon"), (game.Get<HeroSkinsModel>().Get("Trail_Bubbles").UnlockConditionType, game.Data.CurrentLocation.Value));
                // Player is the creature at home, LocationPlayer the one in the Lagoon. What one
                // puts on in this way isn't put on by the other.
                Assert.NotEqual("Trail_Bubbles", game.Get<HeroesModel>().Player.ActiveTrailSkin);

                // Read before the costume is put on, as the costume has to add exactly 1 to it, to
                // three decimals.
                var reach = game.Get<HeroesModel>().LocationPlayer.CatchingRadius;
                World.Default.Execute(new HeroSkinActivationCommand("Skin_Lantern_fish", game.Get<HeroesModel>().LocationPlayer.Guid));
                Assert.Equal(1, (game.Get<HeroesModel>().LocationPlayer.CatchingRadius - reach).ToDoubleUnsafe(), 3);
            },
        ],
        content: "", beginning: Beginning());

    /// <summary>It could be paid, but not there. Nor does a quest that asks for it call it done because the Lagoon has one.</summary>
    [Fact]
    public void The_wardrobe_of_home_is_neither_offered_nor_built_in_the_Lagoon() => WholeGame.Play(
        [
            static game =>
            {
                // Asked twice: here before the journey, and again once the Lagoon has been played
                // in. Both times no wardrobe stands at home, so the quest must stay open.
                var quest = game.Get<QuestGoalsModel>().Get("Quest_9");
                Assert.False(quest.HasEnoughWithCargo);
                World.Default.Execute(new RequestLocationChangeCommand("Lagoon"));
                TestInterface.Turn(240);
                Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind("sea_chest", out var wardrobe));
                // The place for the wardrobe is found in the Lagoon, so the silence is about what
                // can be done there and not about a missing building.
                Assert.False(World.Default.System<ConstructionUpgradesNotifierSystem>().HasSomethingToDo(wardrobe.Get<ConstructionComponent>().labelModel));
                using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Locations.Get("Lagoon").Exp.Value = 1; // he has caught somebody
                Assert.False(quest.HasEnoughWithCargo);
            },
        ],
        content: "", beginning: new Beginning().With("upgrades", 8).Owning(1000, CurrencyKeys.Money));

    /// <summary>Until he has chosen something for that place: then it waits there, and he hears so.</summary>
    [Fact]
    public void Who_travels_in_a_costume_arrives_in_it() => WholeGame.Play(
        [
            static game =>
            {
                // Both are unlocked before the first journey, so from here on only what is put on
                // where makes the difference.
                using (game.App.UserDataService.Root.BeginTransactionScope())
                    foreach (var skin in (string[])["Skin_Strawberry", "Skin_Polar"]) game.Get<HeroSkinsModel>().Get(skin).Data.IsUnlocked.Value = true;
                // Put on at home and nothing chosen in the Lagoon yet, so he arrives in it. On the
                // way back nothing is changed, and home still has it.
                Assert.Equal("Skin_Strawberry", Travel(game, "Skin_Strawberry", "Lagoon"));
                Assert.Equal("Skin_Strawberry", Travel(game, null, "Main"));
                // A second change at home is followed too: having once arrived in Strawberry
                // doesn't count as a choice made in the Lagoon.
                Assert.Equal("Skin_Polar", Travel(game, "Skin_Polar", "Lagoon"));
                // Now he chooses in the Lagoon itself. Home keeps Polar, so a costume isn't
                // carried in this direction.
                Assert.Equal("Skin_Polar", Travel(game, "Skin_Strawberry", "Main"));
                // At home he takes his costume off, but the Lagoon keeps the Strawberry that was
                // chosen there.
                Assert.Equal("Skin_Strawberry", Travel(game, "Default_Body", "Lagoon"));
                // He leaves in Strawberry and comes home to a bare body. That difference is what
                // makes the hint appear.
                World.Default.Execute(new RequestLocationChangeCommand("Main"));
                TestInterface.Await("Put your costume on here, too: in the wardrobe!");
                Assert.Equal("Main", game.Data.CurrentLocation.Value);
            },
        ],
        content: "", beginning: Beginning());

    [Fact]
    public void His_trail_follows_him_everywhere_until_he_takes_it_off() => WholeGame.Play(
        [
            static game =>
            {
                using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<HeroSkinsModel>().Get("Trail_Bubbles").Data.IsUnlocked.Value = true;
                Travel(game, null, "Lagoon");
                // Put on in the Lagoon and still there at home, so a trail is carried both ways,
                // unlike a costume.
                Travel(game, "Trail_Bubbles", "Main");
                Assert.Equal("Trail_Bubbles", game.Get<HeroesModel>().LocationPlayer.ActiveTrailSkin);
                // Taking it off is carried along as well. Travel returns only the body's skin, so
                // the trail is read from the hero.
                Travel(game, "Default_Trail", "Lagoon");
                Assert.Equal("Default_Trail", game.Get<HeroesModel>().LocationPlayer.ActiveTrailSkin);
            },
        ],
        content: "", beginning: Beginning());

    /// <summary>
    /// Puts the costume on in the place he leaves, travels, and returns what he wears on arrival.
    /// Null changes nothing before the journey.
    /// </summary>
    static string? Travel(WholeGame game, string? costume, string place)
    {
        // This has to come before the journey, while LocationPlayer is still the creature of the
        // old place.
        if (costume is not null) World.Default.Execute(new HeroSkinActivationCommand(costume, game.Get<HeroesModel>().LocationPlayer.Guid));
        World.Default.Execute(new RequestLocationChangeCommand(place));
        TestInterface.Turn(240);
        // Had he not arrived, the result would be the costume of the wrong place.
        Assert.Equal(place, game.Data.CurrentLocation.Value);
        return game.Get<HeroesModel>().LocationPlayer.ActiveBodySkin;
    }

    /// <summary>
    /// Both buttons leave the costume unlocked. They differ only in what he wears afterwards.
    /// </summary>
    [Theory]
    [InlineData("Put on", "Skin_Sailor")]
    [InlineData("Later", "Default_Body")]
    public void A_costume_that_was_won_is_put_on_at_once_or_waits_in_the_wardrobe(string button, string worn) => WholeGame.Play(
        [
            game =>
            {
                // The first level of the wardrobe brings the Sailor, so this beginning must not
                // have one yet.
                World.Default.Execute(new UpgradeConstructionCommand("hero_skins", 1));
                TestInterface.Turn(90);
                TestInterface.Tap(button);
                Assert.Equal((true, worn), (game.Get<HeroSkinsModel>().Get("Skin_Sailor").IsUnlocked, game.Get<HeroesModel>().LocationPlayer.ActiveBodySkin));
            },
        ],
        content: "", beginning: new Beginning().With("upgrades", 8).Owning(400, CurrencyKeys.Money));

    /// <summary>What the Sailor gives holds anyway, but Polar brings Snowflakes only while it is worn.</summary>
    [Fact]
    public void Whoever_wears_something_better_keeps_it_on_with_the_large_button() => WholeGame.Play(
        [
            static game =>
            {
                // Queued first, then the flow opens what is waiting. Polar has to be worn before
                // the wardrobe is built, or the Sailor would meet a bare body.
                World.Default.Execute(new QueueDropCommand(Drop.Int("hero_skin", "Skin_Polar", 1), DropSourceType.InGame, "test", "test", false, ScreenType.General));
                World.Default.InitiateFlow(new DropOpeningFlow()).Forget();
                TestInterface.Turn(90);
                TestInterface.Tap("Put on");
                TestInterface.Turn(90);
                World.Default.Execute(new UpgradeConstructionCommand("hero_skins", 1));
                TestInterface.Await("Collect");
                // The note comes at the very end of the text, after what the Sailor gives.
                Assert.EndsWith("\nHelps even while you wear Polar!", RewardUses.ChangeBy(game.Get<HeroSkinsModel>().Get("Skin_Sailor"), game.Get<HeroSkinsModel>()).UseAndGain);
                Assert.Null(ScreenLayers.Find("Put on")); // the second button always means no
                TestInterface.Tap("Collect");
                TestInterface.Turn(30);
                // Who keeps something better on isn't told to change at a wardrobe.
                Assert.Null(ScreenLayers.Find("The Sailor costume is yours! Put it on at a wardrobe."));
                // Collect takes the Sailor without putting it on.
                Assert.Equal((true, "Skin_Polar"), (game.Get<HeroSkinsModel>().Get("Skin_Sailor").IsUnlocked, game.Get<HeroesModel>().LocationPlayer.ActiveBodySkin));
            },
        ],
        content: "", beginning: new Beginning().With("upgrades", 8).Owning(400, CurrencyKeys.Money));

    /// <summary>He hears that there is none, and goes on with what he was out for.</summary>
    [Theory]
    [InlineData("Later")]
    [InlineData("Put on")]
    public void Who_gets_a_costume_without_a_wardrobe_is_led_nowhere(string button) => WholeGame.Play(
        [
            game =>
            {
                // This beginning has no wardrobe, so after either button there is no building to
                // which he could be led.
                World.Default.Execute(new QueueDropCommand(Drop.Int("hero_skin", "Skin_Polar", 1), DropSourceType.InGame, "test", "test", false, ScreenType.General));
                World.Default.InitiateFlow(new DropOpeningFlow()).Forget();
                TestInterface.Turn(90);
                TestInterface.Tap(button);
                TestInterface.Turn(30);
                Assert.Equal("", World.Default.System<PlayerNavAidSystem>().ShownBuilding);
            },
        ],
        content: "", beginning: new Beginning().With("upgrades", 8));

    /// <summary>All else that one claims there closes by itself.</summary>
    [Fact]
    public void A_costume_that_was_won_at_a_feast_waits_to_be_put_on() => WholeGame.Play(
        [
            static game =>
            {
                // The costume lies in a box together with 25 Gems, so its page is one of several
                // things to be shown.
                var prize = Drop.LootBox("lootbox", "Event_Lantern", [Drop.Int("hero_skin", "Skin_Paper_lantern", 1), Drop.BigDouble("currency", CurrencyKeys.HardCurrency, 25)]);
                World.Default.Execute(new QueueDropCommand(prize, DropSourceType.InGame, DropSources.Feasts, "Event_Lantern", false, ScreenType.General));
                World.Default.InitiateFlow(new DropOpeningFlow()).Forget();
                // Ten seconds without a tap. What closes by itself is gone by then, and the page
                // of the costume must still be there for the tap below.
                TestInterface.Turn(600);
                TestInterface.Tap("Put on");
                Assert.Equal("Skin_Paper_lantern", game.Get<HeroesModel>().LocationPlayer.ActiveBodySkin);
            },
        ],
        content: "", beginning: Beginning());

    /// <summary>With the Sailor load and pay grow for good. What else the one that is worn gives is lost, and the page says so before.</summary>
    [Fact]
    public void Who_puts_on_another_costume_carries_as_much_and_knows_what_he_gives_up() => WholeGame.Play(
        [
            static game =>
            {
                var (hero, skins) = (game.Get<HeroesModel>().LocationPlayer, game.Get<HeroSkinsModel>());
                // Taken before the wardrobe is built, since the Sailor raises the load as soon as
                // it is there.
                var load = hero.CargoSize;
                World.Default.Execute(new UpgradeConstructionCommand("hero_skins", 1));
                TestInterface.Turn(90);
                Assert.NotNull(ScreenLayers.Find("Worn or not: Basket +15%, All animals pay +10%"));
                TestInterface.Tap("Put on");
                Assert.Equal(1.15, (hero.CargoSize / load).ToDoubleUnsafe(), 3);

                // Read again, now with the Sailor's 15% in it. This is what must not shrink when
                // he changes into Strawberry.
                load = hero.CargoSize;
                var pay = 1 + hero.GetParameterValue(HeroParameter.UnitCostPercent); // the Sailor's is in it
                World.Default.Execute(new HeroSkinActivationCommand("Skin_Strawberry", hero.Guid));
                Assert.Equal(load, hero.CargoSize);
                // The two multiply: if the Sailor alone makes 1.1, Strawberry brings it to 1.21
                // and not to 1.2. Had the Sailor's part been lost, the ratio would be 1.
                Assert.Equal(1.1, ((1 + hero.GetParameterValue(HeroParameter.UnitCostPercent)) / pay).ToDoubleUnsafe(), 3);
                // Polar is won while Strawberry is worn, so its page has to tell both what it
                // brings and the 10% that he gives up.
                World.Default.Execute(new QueueDropCommand(Drop.Int("hero_skin", "Skin_Polar", 1), DropSourceType.InGame, "test", "test", false, ScreenType.General));
                World.Default.InitiateFlow(new DropOpeningFlow()).Forget();
                TestInterface.Turn(90);
                Assert.NotNull(ScreenLayers.Find("While worn: Snowflakes +15%"));
                Assert.NotNull(ScreenLayers.Find("More with Strawberry: All animals pay +10%"));
                // Compared as a whole, so the parts that stay empty are checked too. Stargazer's
                // 15% against Strawberry's 10% leaves 5% more.
                Assert.Equal(new("While worn: All animals pay +15%", "Better than Strawberry: All animals pay +5% more", "", ""), RewardUses.ChangeBy(skins.Get("Skin_Stargazer"), skins));
                // The Crown gives 20%. Against it the lantern's 20% is as good, and Gold's 15% is
                // a loss of 5%.
                World.Default.Execute(new HeroSkinActivationCommand("Skin_Crown", hero.Guid));
                Assert.Equal(new("While worn: All animals pay +20%", "As good as Crowned", "", ""), RewardUses.ChangeBy(skins.Get("Skin_Paper_lantern"), skins));
                Assert.Equal(new("While worn: All animals pay +15%", "", "More with Crowned: All animals pay +5%", "Less than Crowned"), RewardUses.ChangeBy(skins.Get("Skin_Gold"), skins));
                // Polar's page is still open from above: only commands and comparisons ran since,
                // and no frame has turned.
                TestInterface.Tap("Put on"); // the smaller button
                Assert.Equal("Skin_Polar", hero.ActiveBodySkin);
            },
        ],
        content: "", beginning: new Beginning().With("upgrades", 8).Owning(400, CurrencyKeys.Money));

    /// <summary>He wears Polar and owns the Crown, which is better than the Nightlight. Golden is better than Strawberry. What he can't pay comes last, first what would stay for good.</summary>
    [Fact]
    public void What_is_worn_owned_or_can_be_paid_stands_first_and_the_best_of_it_before_the_rest() => WholeGame.Play(
        [
            static game =>
            {
                World.Default.Execute(new HeroSkinActivationCommand("Skin_Polar", game.Get<HeroesModel>().LocationPlayer.Guid));
                // Makes sure that he can't pay for this trail, or its place behind the others
                // would prove nothing about the order.
                Assert.Equal(SkinUnlockConditionType.NoEnoughCurrency, game.Get<HeroSkinsModel>().Get("Trail_Coins").UnlockConditionType);
                Open("hero_skins");
                string[] order = ["Skin_Polar", "Skin_Crown", "Skin_Nightlight", "Skin_Gold", "Skin_Strawberry", "Trail_Coins", "Skin_Water_lily"];
                // Sorted by where they lie on the page, the names must come out in the order in
                // which they went in. Dividing by 50 and rounding puts cells of about the same
                // height into one row: 410 and 420 both give 8. Within a row they go from left to
                // right.
                Assert.Equal(order, order.OrderBy(static skin => ScreenLayers.Find(LocalizationService.Localize($"HERO_SKIN_{skin}"))!.Value is var cell ? (MathF.Round(cell.MidY / 50), cell.MidX) : default));
            },
        ],
        content: "", beginning: Beginning().Owning(30000000, CurrencyKeys.Money).Owning(1, "Pearl").With(static data =>
        {
            // The beginning's data is filled before the game runs, without a transaction scope.
            foreach (var skin in (string[])["Skin_Nightlight", "Skin_Polar", "Skin_Crown"]) data.HeroSkinsRepo.AllSkins.GetOrCreate(skin, out _).IsUnlocked.Value = true;
        }));

    [Fact]
    public void A_weaker_costume_is_bought_but_not_put_on() => WholeGame.Play(
        [
            static game =>
            {
                var (skins, hero) = (game.Get<HeroSkinsModel>(), game.Get<HeroesModel>().LocationPlayer);
                World.Default.Execute(new HeroSkinActivationCommand("Skin_Crown", hero.Guid));
                // Opens the page of this one costume directly, without the wardrobe around it.
                World.Default.InitiateFlow(new OpenHeroSkinItemMenuFlow("Skin_Strawberry")).Forget();
                TestInterface.Turn(60);
                TestInterface.Tap("60");
                TestInterface.Turn(60);
                // Paid and owned, but the Crown's 20% beats Strawberry's 10%, so he keeps it on.
                Assert.Equal((true, "Skin_Crown"), (skins.Get("Skin_Strawberry").IsUnlocked, hero.ActiveBodySkin));
                // The same page that took the payment now offers to put it on, and a wish of his
                // own counts even if it makes him weaker.
                TestInterface.Tap("Put on");
                Assert.Equal("Skin_Strawberry", hero.ActiveBodySkin);
            },
        ],
        content: "", beginning: Beginning().With(static data => data.HeroSkinsRepo.AllSkins.GetOrCreate("Skin_Crown", out _).IsUnlocked.Value = true));

    /// <summary>The Sailor gives nothing more while it is worn, nor does the creature's own look.</summary>
    [Theory]
    [InlineData("Default_Body", "Strawberry", "All animals pay +10% more")]
    [InlineData("Skin_Sailor", "Strawberry", "All animals pay +10% more")]
    [InlineData("Skin_Strawberry", "Golden", "All animals pay +5% more")]
    [InlineData("Skin_Polar", "Strawberry", "Snowflakes −15%")]
    public void The_wardrobe_compares_each_costume_with_the_worn_one(string worn, string other, string difference) => WholeGame.Play(
        [
            game =>
            {
                var skins = game.Get<HeroSkinsModel>();
                World.Default.Execute(new HeroSkinActivationCommand(worn, game.Get<HeroesModel>().LocationPlayer.Guid));
                // The texts name the worn costume as the player reads it, so its key has to be
                // translated first.
                var name = LocalizationService.Localize($"HERO_SKIN_{worn}");
                // Only what he could put on instead is compared: costumes that are shown and meant
                // for him, without the one he wears.
                foreach (var costume in skins.Values.Where(skin => skin is { Type: HeroSkinType.PlayerBody, IsPlayerSkin: true, IsHidden: false } && !skin.IsSelected))
                {
                    var change = RewardUses.ChangeBy(costume, skins, isInWardrobe: true);
                    // The name must occur on one side at least. A costume that is neither better
                    // nor worse names it too, as in "As good as".
                    Assert.Contains(name, change.Gain + change.Loss);
                }

                Open("hero_skins");
                TestInterface.Tap(other);
                TestInterface.Turn(60);
                // The sign in the text decides which word is expected, and it is the true minus,
                // not a hyphen. Polar against Strawberry gives "Snowflakes −15%" and so begins
                // with Worse.
                Assert.NotNull(ScreenLayers.Find($"{(difference.Contains('−') ? "Worse" : "Better")} than {name}: {difference}"));
            },
        ],
        content: "", beginning: Beginning());

    /// <summary>Those two are sold there, and the third costs 60 Gems.</summary>
    [Theory]
    [InlineData("Skin_Lantern_fish")]
    [InlineData("Skin_Water_lily")]
    [InlineData("Skin_Strawberry")]
    public void With_the_last_prize_of_the_Lagoon_nobody_loses_anything(string worn) => WholeGame.Play([game =>
    {
        var skins = game.Get<HeroSkinsModel>();
        World.Default.Execute(new HeroSkinActivationCommand(worn, game.Get<HeroesModel>().LocationPlayer.Guid));
        var change = RewardUses.ChangeBy(skins.Get("Skin_Pearl"), skins);
        // A text that only says "As good as" would fail: the prize must bring a gain and take
        // nothing away.
        Assert.Equal((true, ""), (change.Gain.StartsWith("Better than", StringComparison.Ordinal), change.Loss));
    }], content: "", beginning: new Beginning(KeptGame.Read("Lagoon")));

    /// <summary>There each catch pays Pearls.</summary>
    [Fact]
    public void In_the_Lagoon_a_costume_says_that_it_raises_Pearls_and_does() => WholeGame.Play([static game =>
    {
        var (hero, skins) = (game.Get<HeroesModel>().LocationPlayer, game.Get<HeroSkinsModel>());
        // He starts bare, because both the promise and the measured rise depend on what is worn at
        // that moment.
        World.Default.Execute(new HeroSkinActivationCommand("Default_Body", hero.Guid));
        var before = hero.GetExtraCurrencyPercent("Pearl");
        Assert.StartsWith("While worn: Pay in Pearls +10%", RewardUses.ChangeBy(skins.Get("Skin_Strawberry"), skins).Use);
        World.Default.Execute(new HeroSkinActivationCommand("Skin_Strawberry", hero.Guid));
        // The ratio of both values, so the promised 10% is checked whatever the share of Pearls
        // was before.
        Assert.Equal(1.1, (hero.GetExtraCurrencyPercent("Pearl") / before).ToDoubleUnsafe(), 3);
    }], content: "", beginning: new Beginning(KeptGame.Read("Lagoon")));

    /// <summary>The Strawberry gives 10%, the Crown 20%.</summary>
    [Theory]
    [InlineData("Default_Body", true)]
    [InlineData("Skin_Crown", false)]
    public void What_is_sold_promises_only_what_he_would_gain(string worn, bool isGain) => WholeGame.Play(
        [
            game =>
            {
                World.Default.Execute(new HeroSkinActivationCommand(worn, game.Get<HeroesModel>().LocationPlayer.Guid));
                Open("hero_skins");
                // With the Crown's 20% on, Strawberry's 10% would be no gain, so the page must not
                // promise it.
                Assert.Equal(isGain, ScreenLayers.Find("All animals pay +10%") is not null);
            },
        ],
        content: "", beginning: Beginning().With(static data => data.HeroSkinsRepo.AllSkins.GetOrCreate("Skin_Crown", out _).IsUnlocked.Value = true));

    /// <summary>Each skin says what can be done with it, to whichever creature is steered. The Sailor came with the wardrobe, which was built before it did.</summary>
    [Theory]
    [InlineData("Main", "Default_Body", "Worn")]
    [InlineData("Main", "Default_Trail", "Worn")]
    [InlineData("Main", "Skin_Sailor", "Put on")]
    [InlineData("Main", "Trail_Bubbles", "Put on")]
    [InlineData("Main", "Skin_Strawberry", "60")]
    [InlineData("Main", "Skin_Lantern_fish", "2.50K")] // too dear
    [InlineData("Main", "Skin_Polar", "For parts of the rocket")]
    [InlineData("Lagoon", "Skin_Sailor", "Put on")]
    [InlineData("Lagoon", "Skin_Strawberry", "60")]
    public void A_skin_says_what_can_be_done_with_it(string place, string skin, string button) => WholeGame.Play(
        [
            game =>
            {
                // The rows for Main are there already, so only the others travel.
                if (place != game.Data.CurrentLocation.Value)
                {
                    World.Default.Execute(new RequestLocationChangeCommand(place));
                    TestInterface.Turn(240);
                }

                // The Gems are counted before the tap, as only the difference shows whether
                // something was paid.
                var (skins, gems) = (game.Get<HeroSkinsModel>(), game.Data.Currencies.Get("HardCurrency").Amount.Value);
                World.Default.InitiateFlow(new OpenHeroSkinItemMenuFlow(skin)).Forget();
                TestInterface.Turn(60);
                TestInterface.Tap(button);
                TestInterface.Turn(5);
                // After these three buttons he wears the skin: it was on already, was put on, or
                // was bought and put on. After the other two it stays off.
                Assert.Equal(button is "Put on" or "Worn" or "60", skins.Get(skin).IsSelected);
                // Only the purchase costs Gems. Putting on, and tapping what is too dear or can't
                // be bought, must leave them alone.
                Assert.Equal(button == "60" ? 60 : 0, gems - game.Data.Currencies.Get("HardCurrency").Amount.Value);
            },
        ],
        content: "", beginning: Beginning().With(static data => data.HeroSkinsRepo.AllSkins.GetOrCreate("Trail_Bubbles", out _).IsUnlocked.Value = true));

    /// <summary>
    /// A single Pearl is enough for the costume at 2.50K to be shown, though it is far from paying
    /// for it. The one for 60 Gems must be there in both cases, which proves that the page is open.
    /// </summary>
    [Theory]
    [InlineData(0, false)]
    [InlineData(1, true)]
    public void What_costs_money_that_he_has_never_had_is_not_offered(int pearls, bool isOffered) => WholeGame.Play(
        [
            game =>
            {
                Open("hero_skins");
                Assert.Equal((true, isOffered), (ScreenLayers.Find("60") is not null, ScreenLayers.Find("2.50K") is not null));
            },
        ],
        content: "", beginning: Beginning().Owning(pearls, "Pearl"));

    /// <summary>
    /// The wardrobe stands, and 130 Gems pay for one costume at 60 with enough left for a second,
    /// so that paying twice would show.
    /// </summary>
    static Beginning Beginning() => new Beginning().With("upgrades", 9).With("hero_skins", 1).Owning(130, "HardCurrency");

    /// <summary>
    /// The flow isn't awaited, as it only goes on while frames turn. After these 60 the page can be
    /// read and tapped.
    /// </summary>
    static void Open(string building)
    {
        World.Default.InitiateFlow(new OpenConstructionFlow(building)).Forget();
        TestInterface.Turn(60);
    }
}
