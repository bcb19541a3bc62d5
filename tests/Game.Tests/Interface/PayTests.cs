/*
 * Plays kept games at home and away, and checks that upgrades and constructions state the same pay
 * as the hero's own percent. Changes that count only at home are held apart and compared with one
 * another, then the opened upgrades screen must show the label that fits the place.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

public class PayTests
{
    /// <summary>Whatever raises it, and wherever he reads of it: what all animals pay is one number, and true. What counts only at home says so.</summary>
    [Theory]
    [InlineData("Frostcap", 0, 0, CurrencyKeys.Money, false)]
    [InlineData("Underroot", -96, -348, "CaveMoney", true)]
    [InlineData("Lagoon", 0, 0, "Pearl", true)]
    public void All_pages_say_one_number_for_the_pay_of_all_animals(string kept, float east, float north, string currency, bool isAway) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        if (east != 0) RoundWalk.Stand(new Vector3(east, 0, north));
        TestInterface.Turn(60);
        var hero = game.Get<HeroesModel>().LocationPlayer;
        // OfType also drops upgrades whose PayChange is null.
        var changes = game.Get<UpgradesModel>().AllValues.Select(static row => row.PayChange).OfType<HeroChange>()
            .Concat(game.Get<ConstructionsModel>().AllValues.SelectMany(building => game.Get<BoostConstructionsModel>().Get(building.Key).ListChanges(hero)).Where(static change => change.IsPay)).ToList();
        Assert.All(changes.Where(static change => !change.IsForHome), change => Assert.Equal(hero.GetExtraCurrencyPercent(currency).ToDoubleUnsafe(), Now(change), 0.001));
        var atHome = changes.FindAll(static change => change.IsForHome);
        Assert.Equal(isAway, atHome.Count > 0);
        // With no home changes the lambda never runs, so atHome[0] cannot fail on an empty list.
        Assert.All(atHome, change => Assert.Equal((Now(atHome[0]), true), (Now(change), GainTexts.PayOf(change).Now.StartsWith("Home: ×", StringComparison.Ordinal))));

        // The flow is not awaited, so the turns after it give the screen time to appear.
        World.Default.InitiateFlowOfTap(new OpenUpgradesFlow(null, "CoinPay")).Forget();
        TestInterface.Turn(60);
        Assert.Equal((isAway, !isAway), (ScreenLayers.Find("Coins at home") is not null, ScreenLayers.Find("All animals pay") is not null));
    }], content: "", beginning: new Beginning(KeptGame.Read(kept)));

    /// <summary>
    /// Joins a change's own share with the rest of the pay: 0.5 with a rest of 2 gives 3.
    /// </summary>
    static double Now(HeroChange change) => ((1 + change.Now) * change.RestOfPay).ToDoubleUnsafe();
}
