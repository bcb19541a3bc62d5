/*
 * Checks what the crabs of the hut earn while the game is closed, and whether their levels are
 * worth their prices. Tests that need a restart hand WholeGame.Play several steps, each of which
 * gets a game of its own, and pass values between them in captured variables. The others work
 * within one game: they write levels in a transaction and then read prices and minutes from the
 * rows. A night's worth is counted in minutes of income, so prices are divided by an income to
 * compare them.
 */
namespace Grellix.Game.Tests;

public class NightWorkTests
{
    /// <summary>He closes the game again before a minute has passed, and comes back at once.</summary>
    [Theory]
    [InlineData(8, 0, 0, 0)]
    [InlineData(8, 1, 3.5, 4.5)]
    [InlineData(8, 8, 31, 32)]
    [InlineData(48, 8, 31, 32)]
    [InlineData(1.05, 8, 7.5, 8.5)] // the pantry isn't full yet
    [InlineData(0.5, 8, 0, 0)]
    public void Crabs_earn_once_while_the_game_is_closed_and_more_with_each_level(double hours, int catchers, double least, double most)
    {
        // The variable before is shared: the setup sets it to 1, First replaces it with the new
        // amount, and Second expects to find just that.
        var (kept, before) = (KeptGame.Read("Frostcap"), BigDouble.Zero);
        WholeGame.Play([First, Second], content: "", beginning: new Beginning(kept with { Time = kept.Time.AddHours(hours) }).With(data =>
        {
            // Rows other than the catchers go to 0, so levels in the kept game can't add to the
            // result.
            foreach (var row in new[] { "Bot_Catchers", "Bot_Delivers", "Bot_Catching_speed", "Bot_Catchers_Cargo", "Bot_Delivers_Cargo" })
                data.Upgrades.Lookup.GetOrCreate(row, out _).Lvl.Value = row == "Bot_Catchers" ? catchers : 0;
            // The clock starts at kept.Time plus the hours, so this makes the absence exactly that
            // long. 48 hours bring no more than 8, and half an hour brings nothing.
            data.Playtime.LastPlayed.Value = new(kept.Time);
            data.Currencies.Get("Money").Amount.Value = before = 1;
        }));

        void First(WholeGame game)
        {
            var coins = game.Get<CurrenciesModel>().Get("Money");
            // The gain is divided by what he has earned lately per minute, so the bounds hold for
            // whatever income the kept game has.
            var minutes = ((coins.Amount - before) / coins.EarnedLately).ToDoubleUnsafe();
            Assert.InRange(minutes, least, most);
            before = coins.Amount;
            // Something is missed only by those without catchers who were away for more than an
            // hour. Of the cases here that is the first alone.
            Assert.Equal(catchers == 0 && hours > 1, game.Get<NightWork>().IsMissed);
        }

        void Second(WholeGame game) => Assert.Equal(before, game.Get<CurrenciesModel>().Get("Money").Amount);
    }

    /// <summary>He reads what they will bring, hunts badly, and closes the game.</summary>
    [Fact]
    public void Crabs_bring_what_their_hut_has_promised_whatever_he_did_afterwards()
    {
        var (kept, promised) = (KeptGame.Read("Frostcap"), BigDouble.Zero);
        WholeGame.Play([game =>
        {
            var coins = game.Get<CurrenciesModel>().Get(CurrencyKeys.Money);
            var night = game.Get<NightWork>();
            using (game.App.UserDataService.Root.BeginTransactionScope())
            {
                coins.Data.AddCatch(coins.EarnedLately * 20, 60);
                // The promise is read between a very good catch and a very bad one, and LastPlayed
                // is set before the bad one. The worth must stay at this value though his recent
                // earnings drop.
                promised = night.Worth;
                game.Data.Playtime.LastPlayed.Value = new(Clock.UtcNow);
                coins.Data.AddCatch(1, 900);
            }

            coins.Gps /= 3;
            // Makes sure that the drop is real. If the recent earnings hadn't fallen to less than
            // half of the best, the equality below would prove nothing.
            Assert.True(promised > 0 && coins.EarnedAtBest > coins.EarnedLately * 2);
            Assert.Equal(promised, night.Worth);
            // The next game starts from this save ten hours later, and pays the promise in whole
            // coins.
            game.App.UserDataService.SaveUserData();
        }, game => Assert.Equal(BigDouble.Floor(promised), game.Get<NightWork>().Earned)], content: "", beginning: new Beginning(kept), apart: TimeSpan.FromHours(10));
    }

    /// <summary>He has just found prey that pays more in some minutes than all before. Each level still brings more.</summary>
    [Fact]
    public void No_night_is_worth_more_than_all_that_he_has_ever_earned() => WholeGame.Play([static game =>
    {
        var (coins, night) = (game.Get<CurrenciesModel>().Get(CurrencyKeys.Money), game.Get<NightWork>());
        using (game.App.UserDataService.Root.BeginTransactionScope()) coins.Data.AddCatch(coins.TotalCollected, 60);
        // The last catch alone equals his total so far, so without a limit a night would go far
        // beyond it. The first crab already gets between a third and a half of the total.
        Assert.True(night.WorthOfFirst > coins.TotalCollected / 3 && night.WorthOfFirst < coins.TotalCollected / 2);
        foreach (var row in game.Get<UpgradesModel>().GetUpgradesByConstruction(NightWork.Family))
        {
            var before = night.Worth;
            // Rows keep their highest level while the next one is raised, so the worth climbs row
            // by row and has to stay below the total even with the last.
            using (game.App.UserDataService.Root.BeginTransactionScope()) row.Data.Lvl.Value = row.TierMaxLvl;
            Assert.True(night.Worth > before && night.Worth < coins.TotalCollected);
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).With("bot_shop", 1));

    /// <summary>Somebody who has just met the crabs, who knows the Steps, who earns as much as one can there, and who plays his third evening, at its beginning and later.</summary>
    [Theory]
    [InlineData(600, 1)]
    [InlineData(8000, 3)]
    [InlineData(40000, 4)]
    [InlineData(200000, 5)]
    [InlineData(400000, 10)]
    public void Whatever_the_hut_sells_pays_for_itself_within_three_nights(int income, int levels) => WholeGame.Play([game =>
    {
        var rows = game.Get<UpgradesModel>().GetUpgradesByConstruction("bot_shop");
        Assert.Equal(5, rows.Count);
        // A row at some level shows the price of the next, so the loop stops one short of the last
        // level. Catchers and deliverers begin at 1 because their first level isn't judged here.
        foreach (var row in rows)
            for (var level = row.Key is "Bot_Catchers" or "Bot_Delivers" ? 1 : 0; level < Math.Min(row.TierMaxLvl, levels); level++)
            {
                using (game.App.UserDataService.Root.BeginTransactionScope()) row.Data.Lvl.Value = level;
                // Extra minutes times coins per minute gives the extra coins of one night. If a
                // level adds 2 minutes at an income of 600, that is 1,200 a night, and it may cost
                // 3,600 at most.
                var night = (row.NextNightMinutes - row.NightMinutes) * income;
                Assert.InRange(row.UpgradePrices[CurrencyKeys.Money].ToDoubleUnsafe() / night, 0, 3);
            }
    }], content: "", beginning: new Beginning().With("bot_shop", 1));

    /// <summary>He has only the first crab that hunts, or the first level of everything.</summary>
    [Theory]
    [InlineData(5_500, 0), InlineData(20_000, 1)]
    public void The_next_level_pays_for_itself_within_two_nights_also_for_whoever_has_earned_little(int earned, int levels) => WholeGame.Play([game =>
    {
        var (coins, night) = (game.Get<CurrenciesModel>().Get(CurrencyKeys.Money), game.Get<NightWork>());
        var rows = game.Get<UpgradesModel>().GetUpgradesByConstruction(NightWork.Family);
        using (game.App.UserDataService.Root.BeginTransactionScope())
        {
            // Adding the difference brings the total to exactly what was earned. With an income of
            // a tenth of it, 550 for 5,500, he has played for about ten minutes.
            coins.Data.AddAmount(earned - coins.TotalCollected);
            coins.Gps = earned / 10;
            foreach (var row in rows) row.Data.Lvl.Value = row.Key is "Bot_Catchers" or "Bot_Delivers" ? 1 : levels;
        }

        // Here the gain is the difference in real worth and not minutes times income, so that the
        // limit set by his total earnings plays its part.
        Assert.All(rows, row => Assert.InRange((row.UpgradePrices[CurrencyKeys.Money] / (night.WorthAfter(row) - night.Worth)).ToDoubleUnsafe(), 0, 2));
    }], content: "", beginning: new Beginning().With("bot_shop", 1));

    /// <summary>Who earns 150,000 Coins a minute on his third evening saves up for two minutes to half an hour for each row's last level, and for an hour for the whole hut.</summary>
    [Fact]
    public void Each_level_costs_clearly_more_than_the_one_before_and_the_last_ones_are_worth_saving_for() => WholeGame.Play([static game =>
    {
        const double Income = 150_000;
        var all = 0.0;
        foreach (var row in game.Get<UpgradesModel>().GetUpgradesByConstruction(NightWork.Family))
        {
            // Both begin at 0, which lets the first level pass whatever it costs, as long as it
            // costs and brings something.
            var (price, gain) = (0.0, 0.0);
            for (var level = row.Key == "Bot_Delivers" ? 1 : 0; level < row.TierMaxLvl; level++) // the hut brings the first one
            {
                using (game.App.UserDataService.Root.BeginTransactionScope()) row.Data.Lvl.Value = level;
                var (next, brings) = (row.UpgradePrices[CurrencyKeys.Money].ToDoubleUnsafe(), row.NextNightMinutes - row.NightMinutes);
                // After a price of 1,000 the next has to be above 1,900, while the minutes gained
                // may shrink by no more than 1%.
                Assert.True(next > 1.9 * price && brings > 0.99 * gain, $"{row.Key} {level + 1}");
                (price, gain) = (next, brings);
                all += next;
            }

            // After the loop price is that of the last level, here between 300,000 and 4,500,000
            // coins.
            Assert.InRange(price / Income, 2, 30);
        }

        // Between 6 and 12 million coins for everything together.
        Assert.InRange(all / Income, 40, 80);
    }], content: "", beginning: new Beginning().With("bot_shop", 1));

    /// <summary>They were played when the hut sold fewer and larger levels, which brought so many minutes.</summary>
    [Theory]
    [InlineData("Minute 40", 6.95), InlineData("Evening 7", 44)]
    public void Nights_bring_no_less_with_the_large_levels_of_earlier_games(string name, double minutes)
    {
        // Carries the levels from the first game to the second.
        var levels = "";
        WholeGame.Play([First, Second], content: "", beginning: new Beginning(KeptGame.Read(name)));

        void First(WholeGame game)
        {
            // The lower bound is what the old levels brought, and the upper one is the 50.2
            // minutes of a complete hut, each with a little room for rounding.
            Assert.InRange(game.Get<UpgradesModel>().GetUpgradesByConstruction(NightWork.Family).Sum(static row => row.NightMinutes), minutes - 0.001, 50.201);
            levels = Levels(game);
            // Saves the levels as they have been counted anew. Were they converted a second time
            // on loading, the texts would differ.
            game.App.UserDataService.SaveUserData();
        }

        void Second(WholeGame game) => Assert.Equal(levels, Levels(game)); // they are counted anew only once

        static string Levels(WholeGame game) => string.Join(' ', game.Get<UpgradesModel>().GetUpgradesByConstruction(NightWork.Family).Select(static row => row.Lvl));
    }

    [Fact]
    public void With_all_that_the_hut_sells_a_night_is_worth_fifty_minutes() => WholeGame.Play([static game =>
    {
        var rows = game.Get<UpgradesModel>().GetUpgradesByConstruction("bot_shop");
        using (game.App.UserDataService.Root.BeginTransactionScope())
            foreach (var row in rows) row.Data.Lvl.Value = 10; // of an earlier version
        // Level 10 is written into each row without regard to its TierMaxLvl, and the sum must
        // still come to the full 50.2 and not beyond.
        Assert.Equal(50.2, rows.Sum(static row => row.NightMinutes), 6);
    }], content: "", beginning: new Beginning().With("bot_shop", 1));
}
