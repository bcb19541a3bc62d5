/*
 * Checks how much the mines hold after time has passed, been skipped or been turned back, and what
 * collecting brings. Wait moves the time of a running game, whereas changing Clock.UtcNow and
 * calling Restart stands for a game that was closed meanwhile. OreMine makes one Ore a second and
 * holds 660, which most of the expected numbers build on. Press differs: it makes nothing until a
 * currency has been invested in it by StartMineCommand.
 */
namespace Grellix.Domain.Tests;

public class MineTests
{
    /// <summary>
    /// In seconds, the unit that Wait takes.
    /// </summary>
    const int Day = 86400;

    [Fact]
    public void A_mine_fills_while_the_game_is_closed_and_never_overflows() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame();
        Clock.UtcNow = Clock.UtcNow.AddMinutes(10);
        game.Restart();
        var mine = game.Mines.Get("OreMine");
        // Ten minutes give 600 of 660, and the missing 60 take another 60 seconds, which is one
        // minute.
        Assert.Equal((600, 60, 1), (mine.CurrentProductionAmount, mine.TimeLeft, mine.MinutesLeft));
        Assert.Equal(55, game.Mines.Get("GlowMine").CurrentProductionAmount);

        Clock.UtcNow = Clock.UtcNow.AddDays(10);
        game.Restart();
        Assert.Equal((660, true), (game.Mines.Get("OreMine").CurrentProductionAmount, game.Mines.Get("OreMine").IsFull));
        Assert.Equal(1, game.Formula("OreMine_Is_Full"));
    });

    [Fact]
    public void What_was_produced_keeps_its_old_rate() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame();
        game.Wait(60);
        game.Write(data => data.Upgrades.Get("OreRate").Lvl.Value = 1);
        // Settles the first 60 seconds at the old rate before more time passes. Only the following
        // 60 seconds count double, hence 60 + 120.
        game.Wait(0);
        game.Wait(60);
        Assert.Equal(60 + 120, game.Mines.Get("OreMine").CurrentProductionAmount);
    });

    /// <summary>
    /// The dates from the future have to be put right both in a game that keeps running and in one
    /// that is loaded afterwards.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_clock_that_was_a_year_ahead_stops_nothing(bool restart) => OwnThread.Run(() =>
    {
        using var game = new EconomyGame();
        game.Wait(365 * Day);
        game["HardCurrency"] = 100;
        // ToList fixes the choice before the first command, because collecting changes CanCollect.
        foreach (var mine in game.Mines.Values.Where(mine => mine.CanCollect).ToList()) game.Execute(new CollectMinesCommand(mine.Key));
        game.Execute(new SkipMineTimeCommand(game.Mines.Get("OreMine")));
        game.Execute(new SkipMineTimeCommand(game.Mines.Get("OreMine")));
        game.Write(data => data.Mines.Get("Press").LastUpdateDate.Value = game.Get<ITimeService>().Now); // as if it had been collected
        Assert.False(game.Mines.Get("OreMine").RVSkipAvailable);

        // Dates saved so far now lie a year ahead. A mine that waited for them would stand still
        // for that year.
        game.Wait(-365 * Day);
        if (restart) game.Restart();
        Assert.DoesNotContain(game.Mines.Values, mine => mine.ShouldRecalculateProductionAmount());
        Assert.True(game.Mines.Get("OreMine").RVSkipAvailable);
        // The two time skips left 60 each, and the jump back neither adds to that nor takes from
        // it.
        Assert.Equal(120, game.Mines.Get("OreMine").CurrentProductionAmount);
        game.Wait(60);
        Assert.Equal(180, game.Mines.Get("OreMine").CurrentProductionAmount);
    });

    [Fact]
    public void A_currency_takes_only_what_has_room_but_a_multiplied_load_whole() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame();
        game["Ore"] = 990;
        game.Wait(25);
        game.Execute(new CollectMinesCommand("OreMine"));
        // 25 were produced but there is room for 10. The mine is emptied all the same, so the
        // other 15 are gone.
        Assert.Equal((1000, 0), (game["Ore"], game.Mines.Get("OreMine").CurrentProductionAmount));

        game["Ore"] = 990;
        game.Wait(25);
        game.Execute(new CollectMinesCommand("OreMine", 2));
        // A multiplied load comes as a drop, so the purse stays as it was until the drops are
        // opened.
        Assert.Equal(990, game["Ore"]);
        game.OpenDrops();
        // 20 arrive, twice the 10 that had room, and the drop may lift the purse above its limit
        // of 1000.
        Assert.Equal(1010, game["Ore"]);
        Assert.Equal("Mines OreMine is empty", Assert.Throws<InvalidOperationException>(() => game.Execute(new CollectMinesCommand("OreMine"))).Message);
    });

    [Fact]
    public void An_investment_is_turned_into_the_mines_own_currency_once() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame();
        var press = game.Mines.Get("Press");
        Assert.Throws<InvalidOperationException>(() => game.Execute(new StartMineCommand("Press"))); // there is nothing to invest

        game["Fruit"] = 300;
        // Before the start AmountInvested shows what would be taken: 110 of the 300 Fruit, as much
        // as the mine can work on.
        Assert.Equal((110, 0), (press.AmountInvested, press.CurrentProductionAmount));
        game.Execute(new StartMineCommand("Press"));
        Assert.Throws<InvalidOperationException>(() => game.Execute(new StartMineCommand("Press")));
        Assert.Equal((190, 110, 55), (game["Fruit"], press.ProductionCapacity, press.ProductionTime));

        game.Wait(20);
        Assert.Equal(40, press.CurrentProductionAmount);
        game.Execute(new SkipInvestmentMineCommand("Press"));
        // The skip is worth 20 Juice, ten seconds at two a second.
        Assert.Equal(60, press.CurrentProductionAmount);
        game.Wait(100);
        game.Execute(new CollectMinesCommand("Press"));
        game.OpenDrops();
        Assert.Equal((110, false, 0), (game["Juice"], press.IsStarted, press.CurrentProductionAmount));
    });

    [Fact]
    public void The_minutes_that_are_left_can_be_bought() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame();
        var mine = game.Mines.Get("OreMine");
        game.Wait(60);
        game["HardCurrency"] = 29;
        game.Execute(new SkipMineCommand("OreMine")); // ten minutes for 3 each
        // The 600 that are missing cost 30, so with 29 nothing is taken, nothing is added and no
        // exception comes.
        Assert.Equal((29, 60), (game["HardCurrency"], mine.CurrentProductionAmount));

        game["HardCurrency"] = 35;
        game.Execute(new SkipMineCommand("OreMine"));
        game.Execute(new SkipMineCommand("OreMine"));
        // The first skip pays 30 of the 35. The second finds a full mine and costs nothing.
        Assert.Equal((5, true), (game["HardCurrency"], mine.IsFull));
    });
}
