/*
 * Plays the growth of "cocoon" in the whole game, once by moving the clock over the wait and once
 * by paying to skip it. Each test restarts the progress by command, starts a flow, lets turns pass
 * and compares level and money. Both helpers read the models anew at each call, so they show the
 * state of that moment.
 */
namespace Grellix.Game.Tests;

public class EvolutionTests
{
    /// <summary>It was paid when it began. Whoever taps twice, looks away or leaves meanwhile has one level more, not two and not none.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)] // nobody is there to be seen
    public void What_has_grown_gives_one_level(bool isSeen)
    {
        // Lives outside the steps because the first sets it and the second compares with it, so
        // their order matters.
        var left = 0;
        WholeGame.Play(
        [
            game =>
            {
                left = Owned(game) - game.Get<UpgradeConstructionsModel>().Get("cocoon").UpgradePrices["CaveMoney"].RoundToIntUnsafe();
                // With 5000 owned this holds for 1 to 4999: the price is above zero, and something
                // remains. A price of zero would let the checks of the money pass without any
                // payment.
                Assert.InRange(left, 1, Owned(game) - 1);
                World.Default.Execute(new RestartConstructionProgressCommand("cocoon", "cocoon"));
                Assert.Equal((1, left), (Level(game), Owned(game)));
                World.Default.InitiateFlow(new HeroEvolutionFlow("cocoon")).Forget(); // too early
                TestInterface.Turn(240);
                Assert.Equal((1, null), (Level(game), ScreenLayers.Find("continue")));

                Clock.UtcNow += TimeSpan.FromMinutes(41);
                Assert.True(World.Default.Filter.With<PlayerHeroMarker>().Build().TryFirst(out var player));
                if (!isSeen) player.Destroy();
                // Both flows start before the next turn, as by a double tap. If each gave its
                // level, the check below would find 3 instead of 2.
                for (var i = 0; i < 2; i++) World.Default.InitiateFlow(new HeroEvolutionFlow("cocoon"), checkSingle: false).Forget();
                TestInterface.Turn(260); // and it ends before anything was tapped
                Assert.Equal((2, left), (Level(game), Owned(game)));
                if (isSeen) Assert.StartsWith("\n25% → 40%\nNew for you: ", game.Get<MessageModel>().About);
            },
            game => Assert.Equal((2, left, true), (Level(game), Owned(game), game.Get<ConstructionsProgressModel>().Get("cocoon").IsFinished)),
        ], content: "", beginning: new Beginning().Owning(5000, "CaveMoney"));
    }

    /// <summary>Nobody sells a wait of some minutes.</summary>
    [Theory]
    [InlineData(290, false)]
    [InlineData(540, true)]
    public void Whoever_pays_for_a_long_wait_grows_without_another_tap(int seconds, bool isSold) => WholeGame.Play(
    [
        game =>
        {
            // Has to equal the level that the beginning gives "cocoon" below.
            const int Before = 4;
            World.Default.Execute(new RestartConstructionProgressCommand("cocoon", "cocoon"));
            World.Default.InitiateFlow(new OpenConstructionFlow("cocoon")).Forget();
            TestInterface.Turn(120);
            // The two cases only show that the shortest wait on sale lies above 290 and at most at
            // 540 seconds.
            Assert.Equal(isSold, ScreenLayers.Find("Skip") is not null);
            if (isSold) TestInterface.Tap("Skip");
            TestInterface.Turn(240);
            // After "Skip" nothing else is tapped, so 5 means that the payment alone finished the
            // growth; unsold, it stays at 4.
            Assert.Equal(isSold ? Before + 1 : Before, Level(game));
        },
    ], content: "", beginning: new Beginning().With("cocoon", 4).Owning(40_000, "CaveMoney").Owning(100, "HardCurrency"),
        prepare: folder => RemoteTables.Write(folder, ("constructions_progress$world.yaml", $"""
            ---
            key: "cocoon"
            progress_seconds: {seconds}
            skip_currency: "HardCurrency"

            """)));

    static int Level(WholeGame game) => game.Get<ConstructionsModel>().Get("cocoon").Lvl;

    static int Owned(WholeGame game) => game.Get<CurrenciesModel>().Get("CaveMoney").Amount.RoundToIntUnsafe();
}
