/*
 * Plays the medal shop through its interface and checks what taps buy, when a won upgrade is
 * revealed and when a held price stops buying. Buttons are found by the text they show, and
 * TestInterface.Turn lets frames pass between a tap and the check of its result, so the numbers of
 * frames belong to what is tested. The first test shows the menu widget directly in a PlayedPlace;
 * the others start a whole game from a Beginning, which sets the shop's level and the medals
 * owned, and open the shop by a flow. Levels and purse are read from the models, the rest from the
 * screen.
 */
namespace Grellix.Game.Tests;

public class MedalShopTests
{
    /// <summary>Silver's other upgrades are at their end, or past it in games of earlier versions. So chance can only pick this one.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(7)]
    public void Medals_buy_levels_and_each_that_was_won_shows_its_own_gain(int past) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        var screen = new TestInterface(place.App.App, place.App.Get);
        var upgrades = place.App.Get<UpgradesModel>();
        var snow = upgrades.Get("Medal_Snow");
        place.App.Write(data =>
        {
            data.Constructions.Lookup["medal_shop"].Lvl.Value = 1;
            data.Currencies.Lookup["SnowFlake"].TotalCollected.Value = 1;
            // 454 is just enough for six levels: the first five take 315 and leave 139, which is
            // what the sixth costs.
            data.Currencies.Lookup["Metall2"].Amount.Value = 454;
            foreach (var other in upgrades.GetUpgradesBySubcategory("Metall2").Where(other => other != snow)) other.Data.Lvl.Value = other.Def.maxLvl[^1] + past;
        });
        var menu = screen.Show<MedalShopMenuState>(new MedalShopMenuWidget("medal_shop", "Metall2"));
        TestInterface.Turn();
        Assert.Equal("Metall2", menu.CurrentCategory.Value);

        TestInterface.Tap("Five");
        TestInterface.Turn();
        Assert.Equal((5, 139), (snow.Lvl, place.App.Get<CurrenciesModel>().Get("Metall2").Amount));
        Assert.Equal(250, snow.CurrentBoostValue);
        // The argument counts levels back from the present one: 250 at level 5, 200 one level
        // earlier, 150 two earlier. "+150%" below is therefore the card of the third level, and
        // wouldn't be there if the cards showed the final value.
        Assert.Equal((150, 200), (snow.BoostValueBefore(2), snow.BoostValueBefore(1)));
        TestInterface.Turn(90); // chance had nothing to choose
        Assert.NotNull(ScreenLayers.Find("+150%"));
        Assert.NotNull(ScreenLayers.Find("Won!"));

        // The cards have to go before the price can be tapped again.
        TestInterface.Tap("Tap to go on");
        TestInterface.Turn();
        TestInterface.Tap("One");
        TestInterface.Turn();
        Assert.Equal((6, 0), (snow.Lvl, place.App.Get<CurrenciesModel>().Get("Metall2").Amount));
    });

    /// <summary>Neither the words nor the rows behind them say it before.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Nobody_knows_what_chance_picks_until_the_cards_stop(bool isHurried) => WholeGame.Play([game =>
    {
        TestInterface.Turn();
        World.Default.InitiateFlowOfTap(new OpenMedalShopFlow("medal_shop", null)).Forget();
        TestInterface.Turn(60);
        TestInterface.Tap("One");
        TestInterface.Turn(90);
        // The level is already in the data while the cards still turn; only the screen keeps it
        // back.
        Assert.Single(game.Get<UpgradesModel>().GetUpgradesBySubcategory("Metall1"), static upgrade => upgrade.Lvl == 1);
        Assert.Equal((null, null), (ScreenLayers.Find("Won!"), ScreenLayers.Find("1 / 4")));

        if (isHurried) TestInterface.Tap("Tap to go on");
        // After the hurried tap two frames must be enough to show the result. Without it the cards
        // need up to 90 more.
        TestInterface.Turn(isHurried ? 2 : 90);
        Assert.NotNull(ScreenLayers.Find("Won!"));
        // If he was hurried, this tap comes two frames after the reveal and mustn't close it, so a
        // third one is needed. Otherwise it is the first tap, and closes it.
        TestInterface.Tap("Tap to go on"); // the second tap of somebody in a hurry
        TestInterface.Turn(45);
        if (isHurried)
        {
            Assert.NotNull(ScreenLayers.Find("Won!"));
            TestInterface.Tap("Tap to go on");
            TestInterface.Turn(45);
        }

        Assert.Null(ScreenLayers.Find("Won!"));
        Assert.NotNull(ScreenLayers.Find("1 / 4"));
    }], content: "", beginning: new Beginning().With("medal_shop", 1).Owning(10, "Metall1"));

    [Fact]
    public void It_opens_on_the_medal_that_the_quest_asks_for() => WholeGame.Play([static game =>
    {
        TestInterface.Turn();
        World.Default.Execute(new QuestReworkTrackCommand("Quest_Crown_Silver", Track: true));
        TestInterface.Turn(5);
        World.Default.InitiateFlowOfTap(new OpenConstructionFlow("medal_shop")).Forget();
        TestInterface.Turn(60);
        // Both kinds are owned in different amounts, so the number on the page tells which medal
        // it opened on: 15 of Metall2, not 40 of Metall1.
        Assert.NotNull(ScreenLayers.Find("15"));
        Assert.Null(ScreenLayers.Find("40"));
    }], content: "", beginning: new Beginning().With("medal_shop", 1).Owning(40, "Metall1").Owning(15, "Metall2").Doing("Quest_Crown_Silver"));

    /// <summary>What was won is shown once he has tapped for the last time.</summary>
    [Fact]
    public void Each_quick_tap_buys_a_level() => WholeGame.Play([static game =>
    {
        TestInterface.Turn();
        World.Default.InitiateFlowOfTap(new OpenMedalShopFlow("medal_shop", null)).Forget();
        TestInterface.Turn(60);
        for (var tap = 0; tap < 3; tap++)
        {
            TestInterface.Tap("One");
            TestInterface.Turn(15);
            Assert.Equal(tap + 1, game.Get<UpgradesModel>().GetUpgradesBySubcategory("Metall1").Sum(static upgrade => upgrade.Lvl));
            // After the third tap 45 frames have gone by since the first one, and still no result
            // may cover the price.
            Assert.Null(ScreenLayers.Find("Tap to go on"));
        }

        TestInterface.Turn(40);
        Assert.NotNull(ScreenLayers.Find("Tap to go on"));
    }], content: "", beginning: new Beginning().With("medal_shop", 1).Owning(100, "Metall1"));

    /// <summary>Nothing comes in between, and all that was won is shown at the end. With the page the purchases end as well.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_held_price_buys_on_until_the_finger_or_the_page_goes(bool closesPage) => WholeGame.Play([game =>
    {
        TestInterface.Turn();
        World.Default.InitiateFlowOfTap(new OpenMedalShopFlow("medal_shop", null)).Forget();
        TestInterface.Turn(60);
        var place = ScreenLayers.Find("One")!.Value;
        // Pressed by raw input, as the finger has to stay down; Tap wouldn't hold it.
        Input.PointerDown(0, new(place.MidX, place.MidY));
        TestInterface.Turn(70);
        Assert.Null(ScreenLayers.Find("Tap to go on"));
        if (closesPage) Input.KeyDown(KeyCode.Escape);
        TestInterface.Turn(10);
        // Counted ten frames after Escape, so that the page has had time to go and a last purchase
        // isn't taken for a later one.
        var levels = Levels();
        Assert.InRange(levels, 3, 12);
        TestInterface.Turn(30);
        // With the page closed the sum must stand still for 30 frames although the finger is still
        // down; with the page open it must have grown.
        Assert.Equal(closesPage, levels == Levels());

        Input.PointerUp(0, new(place.MidX, place.MidY));
        if (closesPage) Input.KeyUp(KeyCode.Escape);
        TestInterface.Turn(30);
        Assert.NotNull(ScreenLayers.Find("Tap to go on"));

        // Chance spreads the levels over the upgrades, so only their sum tells how many were
        // bought.
        int Levels() => game.Get<UpgradesModel>().GetUpgradesBySubcategory("Metall1").Sum(static upgrade => upgrade.Lvl);
    }], content: "", beginning: new Beginning().With("medal_shop", 1).Owning(5000, "Metall1"));
}
