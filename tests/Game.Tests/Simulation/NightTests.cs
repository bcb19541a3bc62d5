/*
 * Opens a kept game eight hours after it was saved and measures what waits there in minutes of
 * income. The beginning is shifted in time and adjusted first; then the test lets a second pass to
 * see the chest, and half a minute more before it adds up mines and chests. Worth and Minutes
 * bring unlike drops to that one unit.
 */
namespace Grellix.Game.Tests;

public class NightTests
{
    const int Hours = 8;

    /// <summary>Their income, which is what one catches, says little about their worth.</summary>
    const double GemsForMinute = 10;

    [Theory, Trait("Pace", "slow")]
    [InlineData("Steps"), InlineData("Lagoon"), InlineData("Frostcap"), InlineData("Underroot")]
    public void A_night_away_is_worth_half_an_hour_and_the_first_picture_shows_it(string place)
    {
        var kept = KeptGame.Read(place);
        WholeGame.Play([static game =>
        {
            Turn(1);
            Assert.Equal(1, game.App.Navigator!.Count);
            Assert.NotNull(ScreenLayers.Find("Chest"));

            Turn(30); // until the income has been estimated
            var currencies = game.Get<CurrenciesModel>();
            var mines = game.Get<MinesModel>().Values.Where(static mine => mine.IsActive).Sum(mine => Minutes(mine.MinesCurrencyKey ?? "", mine.CurrentAmount));
            // A chest gives one of its drops, so they are averaged, and this is multiplied by how
            // many have piled up. A box gives all of its contents, so Worth adds those up.
            var chests = game.Get<TimedChestsModel>().LocationValues.Sum(chest => chest.StackCount * chest.Def.drops.Average(Worth));
            Assert.True(mines + chests is >= 20 and <= 40, $"{mines:0} minutes in mines, {chests:0} in the chest");

            // The order of cases matters: a drop with a gpsCoefficient is in minutes already and
            // must not be divided by an income again. 25 gems count as 25 / 10 = 2.5 minutes.
            double Worth(DropDef drop) => drop switch
            {
                LootboxDropDef box => box.drops.Sum(Worth),
                CurrencyDropDef { gpsCoefficient: { } minutes } => minutes.ToDoubleUnsafe(),
                CurrencyDropDef { currency: CurrencyKeys.HardCurrency } gems => (gems.amount ?? 0).ToDoubleUnsafe() / GemsForMinute,
                CurrencyDropDef coins => Minutes(coins.currency, coins.amount ?? 0),
                _ => 0,
            };

            // A currency that brings no income counts as 0 rather than being divided by zero.
            double Minutes(string currency, BigDouble amount) => currencies.Get(currency).Gps is var income && income > 0 ? (amount / income).ToDoubleUnsafe() : 0;
        }], content: "", beginning: new Beginning(kept with { Time = kept.Time.AddHours(Hours) }).KnowingSteps().With(data =>
        {
            data.LastLoginDate.Value = new(kept.Time.AddHours(Hours)); // on another day he is given all of it at once
            data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true;
            foreach (var currency in data.Currencies.Lookup) currency.AddCatch(1e12, CurrencyData.HuntMemory); // of somebody who hunts as well as one can
        }));
    }

    static void Turn(int seconds)
    {
        for (var i = 0; i < seconds * 60; i++) Frame.Turn(PlayedPlace.Step);
    }
}
