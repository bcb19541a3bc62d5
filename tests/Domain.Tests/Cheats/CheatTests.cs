/*
 * Runs the cheat commands against a played game and reads the models afterwards. Each case starts
 * its own PlayedGame, the perk cases with small tables in place of the perks, their slots and
 * their settings. A command is executed, then currencies, level or the pending choice are compared
 * with what stood there before.
 */
namespace Grellix.Domain.Tests;

public sealed class CheatTests
{
    /// <summary>
    /// The two payouts differ, so the sum tells which perks were paid: 7 is a, 20 is b, and 34 is
    /// a, b and a again.
    /// </summary>
    const string Perks = """
        ---
        key: "a"
        rarity: "Common"
        weight: 1
        drops: [{ type: "currency", currency: "Money", amount: 7 }]
        ---
        key: "b"
        rarity: "Rare"
        weight: 1
        drops: [{ type: "currency", currency: "Money", amount: 20 }]
        """;

    /// <summary>
    /// Both prices are above 0, so a cheat that charged for a slot or for claiming all would show
    /// in the HardCurrency check.
    /// </summary>
    const string Settings = """
        ---
        key: "default"
        claim_all_crystal_cost: 20
        paid_slot_crystal_cost: 10
        """;

    /// <summary>
    /// One way to pay holds for all three slots and for claiming all, so a case needs to name it
    /// only once.
    /// </summary>
    static string Slots(string payment) => $"""
        ---
        key: "usual"
        slot_0: "{payment}"
        slot_1: "{payment}"
        slot_2: "{payment}"
        claim_all: "{payment}"
        """;

    // What is on offer and what it costs, which slot is taken (none: all) → what is earned at once. The Gems that it costs are given.
    [Theory]
    [InlineData("a b a", "free", 1, 20)]
    [InlineData("a b a", "rv", 0, 7)]
    [InlineData("a b a", "crystal", 1, 20)]
    [InlineData("a b a", "crystal", null, 34)]
    [InlineData("a b a", "rv", null, 34)]
    [InlineData("b - -", "free", null, 20)]
    [InlineData("b - -", "free", 0, 20)]
    [InlineData("b - -", "free", 2, 0)]
    [InlineData("a gone -", "crystal", null, 7)]
    public void Perks_are_claimed_without_paying(string offered, string payment, int? slot, int earned)
    {
        using var game = new PlayedGame("meadow", ("perks", Perks), ("perk_slots", Slots(payment)), ("perk_settings", Settings));
        // Only the dashes go, the spaces stay: "b - -" still splits into three entries, of which
        // the last two are blank. The command below reads exactly three.
        var keys = offered.Replace("-", "", StringComparison.Ordinal).Split(' ');
        game.Execute(new ForceDrawLevelUpPerksCheatCommand(keys[0], keys[1], keys[2]));
        // The offer has to outlive a restart, so the claim works on what was saved and not on what
        // the draw left in memory.
        game.Restart();
        // Read after the restart and before the claim, so that only the claim can make a
        // difference.
        var (money, gems) = (game.Get<CurrenciesModel>().Get("Money").Amount, game.Get<CurrenciesModel>().Get("HardCurrency").Amount);

        if (slot is { } index) game.Execute(new SelectLevelUpPerkSlotCheatCommand(index, RvWatched: false, UseCrystalFallback: false));
        else game.Execute(new ClaimAllLevelUpPerksCheatCommand());

        // A claim that pays nothing, as of blank slot 2, leaves the choice open; any other ends
        // it, even if "gone" is no known perk.
        Assert.Equal(earned == 0, game.Get<LevelUpPerkSelectionModel>().IsPending);
        Assert.Equal(money + earned, game.Get<CurrenciesModel>().Get("Money").Amount);
        Assert.Equal(gems, game.Get<CurrenciesModel>().Get("HardCurrency").Amount);
    }

    [Theory]
    [InlineData(3, true, 3)]
    [InlineData(0, true, 1)]
    [InlineData(100_000, true, null)]
    [InlineData(3, false, 1)]
    public void The_level_is_set_within_those_that_there_are(int target, bool skips, int? level)
    {
        using var game = new PlayedGame("meadow");
        var location = game.Get<LocationsModel>().Current;
        // Starts with 1 Exp, so that the last check can tell whether the command emptied it.
        game.Write(data => data.Locations.Lookup[location.Key].Exp.Value = 1);
        game.Execute(new SetPlayerLevelCheatCommand(target, skips));
        // The + 1 belongs only to the fallback, since ?? binds more weakly: a null level means the
        // highest index plus 1, whichever level system the location has. So 100000 ends at the
        // top, and 0 at level 1.
        Assert.Equal(level ?? (location.HasNewLevelSystem ? location.NewMaxLevelIndex : location.MaxLevelIndex) + 1, location.CurrentLevel);
        // Exp is emptied only where the level has changed: 3 with skips leaves 0, while a player
        // who stays at level 1 keeps his 1.
        Assert.Equal(location.CurrentLevel == 1 ? 1 : 0, location.Exp);
    }

    [Fact]
    public void Currencies_come_by_the_queue_or_at_once()
    {
        using var game = new PlayedGame("meadow");
        var money = game.Get<CurrenciesModel>().Get("Money");
        var before = money.Amount;
        // The amount is so large that it can't go unnoticed: were the queued drop paid by the
        // second command, before + 5 would no longer hold.
        game.Execute(new AddCurrencyCheatCommand("Money", BigDouble.Parse("1e300")));
        Assert.Equal(before, money.Amount);
        Assert.Single(game.Data.Drops.Dict);
        game.Execute(new AddCurrencyInstantCheatCommand("Money", 5));
        Assert.Equal(before + 5, money.Amount);
    }
}
