namespace Grellix.Game.Tests;

public class NightWorkTests
{
    /// <summary>He closes the game again before a minute has passed, and comes back at once.</summary>
    [Theory]
    [InlineData(8, 0, 0, 0)]
    [InlineData(8, 1, 15, 17)]
    [InlineData(8, 4, 17, 19)]
    [InlineData(48, 4, 17, 19)]
    [InlineData(4, 4, 8, 10)]
    [InlineData(0.5, 4, 0, 0)]
    public void Crabs_earn_once_while_the_game_is_closed_and_more_with_each_level(double hours, int catchers, int least, int most)
    {
        var (kept, before) = (KeptGame.Read("Frostcap"), BigDouble.Zero);
        WholeGame.Play([First, Second], content: "", beginning: new Beginning(kept with { Time = kept.Time.AddHours(hours) }).With(data =>
        {
            foreach (var row in new[] { "Bot_Catchers", "Bot_Delivers", "Bot_Catching_speed", "Bot_Catchers_Cargo", "Bot_Delivers_Cargo" })
                data.Upgrades.Lookup.GetOrCreate(row, out _).Lvl.Value = row == "Bot_Catchers" ? catchers : 0;
            data.Playtime.LastPlayed.Value = new(kept.Time);
            data.Currencies.Get("Money").Amount.Value = before = 1;
        }));

        void First(WholeGame game)
        {
            var coins = game.Get<CurrenciesModel>().Get("Money");
            var minutes = ((coins.Amount - before) / coins.Gps).ToDoubleUnsafe();
            Assert.InRange(minutes, least, most);
            before = coins.Amount;
        }

        void Second(WholeGame game) => Assert.Equal(before, game.Get<CurrenciesModel>().Get("Money").Amount);
    }
}
