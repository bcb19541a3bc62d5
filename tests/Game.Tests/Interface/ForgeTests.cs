/*
 * Plays the forge from filling it with mushrooms to claiming or keeping the charm, and checks the
 * stock, the plan and the artefacts after each step. Open brings up the building and returns its
 * plan, Fill drags the slider to its end, and Tap and Press give the input. The steps of one play
 * share their game: the second finds the choice that the first has left open. Other tests cover
 * old mushrooms, the message after the rest, the promised effects and the advice about the load.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>The singing kettle: what goes in, what comes out, and the choice that waits for its answer.</summary>
public class ForgeTests
{
    /// <summary>
    /// Shared by the tests that open the kettle: 300 mushrooms to put in, 20 HardCurrency for the
    /// one brew that costs them, and a garden that is unlocked.
    /// </summary>
    static readonly Beginning beginning = new Beginning().With("garden", 1).With("Ruzuv_forge", 1).Owning(300, "Mushroom_1").Owning(20, "HardCurrency")
        .With(static data => data.UnitFarms.Lookup.GetOrCreate("garden", out _).IsUnlocked.Value = true);

    [Fact]
    public void A_charm_waits_for_the_choice_also_after_a_restart() => WholeGame.Play(
        [
            static game =>
            {
                var plan = Open(game);
                Tap("Craft"); // nothing is in
                Fill();
                // The tap before this has used nothing up: all 300 mushrooms can still be put in.
                Assert.Equal((300, 200), (plan.Materials[0].Amount, plan.TotalPower));

                for (var tap = 0; tap < 2; tap++) Tap("Craft");
                // The mushrooms are gone from the stock and from the plan, and the plan is locked
                // until the charm is answered and the rest is over.
                Assert.Equal((0, 0, false), (Owned(game, "Mushroom_1"), plan.Materials[0].Amount, plan.IsUnlocked));
                // Escape mustn't answer the choice: it is still there, and the next step finds the
                // charm unequipped.
                Press(KeyCode.Escape);
                Assert.NotNull(ScreenLayers.Find("Claim"));
            },
            static game =>
            {
                TestInterface.Turn(60);
                var charm = Assert.Single(game.Get<ArtefactsModel>().Values);
                Assert.False(charm.IsEquipped);
                for (var tap = 0; tap < 2; tap++) Tap("Claim");
                Assert.True(charm.IsEquipped);

                World.Default.Execute(new OpenCurrencyDropCommand(Drop.BigDouble("currency", "Mushroom_1", 200)));
                // The clock moves past the rest after the first charm; without this the plan
                // couldn't be filled again.
                Clock.UtcNow += TimeSpan.FromMinutes(31);
                var plan = Open(game);
                Fill();
                TestInterface.Tap("20"); // it says what it does, so it doesn't ask
                TestInterface.Turn(10);
                // All 200 mushrooms went in, and 50 are back before he has chosen. The 20
                // HardCurrency are spent, and the worn charm and the new one both wait.
                Assert.Equal((50, 0, 2), (Owned(game, "Mushroom_1"), Owned(game, "HardCurrency"), game.Get<ArtefactsModel>().AvailableArtefacts.Count)); // a quarter comes back at once
            },
            static game =>
            {
                var artefacts = game.Get<ArtefactsModel>();
                var worn = artefacts.CurrentArtefact;
                // Nobody opens the kettle in this step. The choice has to come by itself, within
                // ten rounds of 60 turns.
                for (var wait = 0; wait < 10 && ScreenLayers.Find("Keep") is null; wait++) TestInterface.Turn(60);
                Tap("Keep");
                TestInterface.Turn(90);
                Assert.Equal(50, Owned(game, "Mushroom_1"));
                // Keeping the old charm takes the new one from those available, 2 to 1, while both
                // stay in the collection. The mushrooms stay at 50, so the answer brings no second
                // return.
                Assert.Equal((worn, 1, 2), (artefacts.CurrentArtefact, artefacts.AvailableArtefacts.Count, artefacts.Values.Count));
                Assert.Null(ScreenLayers.Find("Keep"));
            },
        ],
        content: "", beginning: beginning);

    /// <summary>Earlier games had two kinds. What is left of the other one isn't lost, and counts once.</summary>
    [Fact]
    public void Morels_have_become_Mushrooms()
    {
        // One Mushroom_2 becomes five Mushroom_1: 50 + 20 * 5 = 150. Looking in two steps shows
        // that the exchange isn't made twice.
        Action<WholeGame> look = static game => Assert.Equal((150, 0), (Owned(game, "Mushroom_1"), Owned(game, "Mushroom_2")));
        WholeGame.Play([look, look], content: "", beginning: new Beginning().Owning(50, "Mushroom_1").Owning(20, "Mushroom_2"));
    }

    /// <summary>It rests after each charm, and he is long gone by then. Without mushrooms he has nothing to do there.</summary>
    [Theory]
    [InlineData(300, 1)]
    [InlineData(99, 0)]
    public void Whoever_can_brew_again_hears_so(int mushrooms, int messages) => WholeGame.Play(
        [
            game =>
            {
                var heard = 0;
                World.Default.Events<UINotificationMessageEventData>().Subscribe(game.Lifetime, said =>
                {
                    foreach (var message in said)
                        if (message.messageKey == UiConstants.Messages.READY) heard++;
                });
                // Sets the last use to now, so that the rest begins here and the first 60 turns
                // have to pass in silence.
                using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<ArtefactPlansModel>().Get("ArtefactForge").Data.LastUseTime.Value = game.Get<ITimeService>().Now;
                TestInterface.Turn(60);
                Assert.Equal(0, heard);
                Clock.UtcNow += TimeSpan.FromMinutes(31);
                TestInterface.Turn(60);
                // A brew takes at least 100 mushrooms: with 300 he is told once, with 99 not at
                // all.
                Assert.Equal(messages, heard);
            },
        ],
        content: "", beginning: new Beginning().With("Ruzuv_forge", 1).Owning(mushrooms, "Mushroom_1"));

    /// <summary>Some effects come only with rare charms, and are small.</summary>
    [Fact]
    public void The_rarer_a_charm_the_more_its_chances_promise() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        var (plan, artefacts) = (place.App.Get<ArtefactPlansModel>().Get("ArtefactForge"), place.App.Get<LookupCollection<ArtefactDef>>());
        foreach (var artefact in artefacts.Items)
        {
            // Zipping the list with itself shifted by one pairs each rarity with the next: a, b, c
            // gives (a, b) and (b, c). Equal values fail too, and an artefact with a single rarity
            // has no pair to check.
            var most = artefact.rarities.OrderBy(static entry => entry.rarity).Select(entry => plan.EffectsOf(artefact, entry.rarity).Most).ToList();
            Assert.All(most.Zip(most.Skip(1)), static pair => Assert.True(pair.Second > pair.First, $"{pair.First} is followed by {pair.Second}"));
        }
    });

    /// <summary>The kettle takes only what is at home.</summary>
    [Theory]
    [InlineData(35, "35 in your load: bring them home!")]
    [InlineData(34, "Takes at least 100")]
    public void Mushrooms_in_the_load_are_to_be_brought_home(int carried, string advice) => WholeGame.Play(
        [
            game =>
            {
                using (game.App.UserDataService.Root.BeginTransactionScope())
                {
                    // Together with the load, 65 at home make 100 or 99. The advice to bring them
                    // home comes only when that would be enough.
                    game.Data.Currencies.Get("Mushroom_1").Amount.Value = 65;
                    game.Get<HeroesModel>().LocationPlayer.Data.Currencies["Mushroom_1"] = carried;
                }

                Open(game);
                Assert.NotNull(ScreenLayers.Find(advice));
            },
        ],
        content: "", beginning: beginning);

    static ArtefactPlanModel Open(WholeGame game)
    {
        TestInterface.Turn();
        World.Default.InitiateFlowOfTap(new OpenConstructionFlow("Ruzuv_forge")).Forget();
        TestInterface.Turn();
        return game.Get<ArtefactPlansModel>().Get(CoreConstants.Artefacts.DEFAULT_PLAN);
    }

    /// <summary>Pulls the first slider to its end.</summary>
    static void Fill()
    {
        // Fails if no slider is shown. Down, move and up each get turns of their own, so that the
        // drag is seen as one; it begins 35 inside the left end.
        var slider = ScreenLayers.Find("slider")!.Value;
        Input.PointerDown(0, new Vector2(slider.Left + 35, slider.MidY));
        TestInterface.Turn(2);
        Input.PointerMoved(0, new Vector2(slider.Right, slider.MidY));
        TestInterface.Turn(2);
        Input.PointerUp(0, new Vector2(slider.Right, slider.MidY));
        TestInterface.Turn(2);
    }

    /// <summary>
    /// Does nothing when the text isn't there, which lets the tests tap twice in a row. A missing
    /// button therefore shows only in the assertion that follows.
    /// </summary>
    static void Tap(string text)
    {
        if (ScreenLayers.Find(text) is null) return;
        TestInterface.Tap(text);
        TestInterface.Turn();
    }

    static void Press(KeyCode key)
    {
        Input.KeyDown(key);
        TestInterface.Turn(2);
        Input.KeyUp(key);
        TestInterface.Turn();
    }

    static BigDouble Owned(WholeGame game, string currency) => game.Data.Currencies.Get(currency).Amount.Value;
}
