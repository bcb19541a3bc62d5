namespace Grellix.Tests;

/// <summary>A part of the journey, as the simulated player goes it: from a kept game of the same name until all of this is bought.</summary>
/// <param name="Name">Of the place and of the kept game.</param>
/// <param name="After">The one that comes before it.</param>
/// <param name="Gate">A building that one can reach as soon as the place is open.</param>
/// <param name="Currency">What one earns there.</param>
/// <param name="Buildings">To their last level, and rings and fog besides.</param>
/// <param name="Rows">Upgrades, and up to which level.</param>
/// <param name="First">Minutes until the first purchase at the latest.</param>
/// <param name="Gap">Minutes from one purchase to the next at most.</param>
/// <param name="Least">Minutes that it takes at least.</param>
/// <param name="Most">Minutes that it takes at most.</param>
public sealed record Stretch(string Name, string? After, string Gate, string Currency, string[] Buildings, Dictionary<string, int> Rows, double First, double Gap, double Least, double Most)
{
    /// <summary>The first one begins with a new game, the others with what was kept when the way to them opened.</summary>
    public static readonly Stretch[] All =
    [
        new("Island", null, "upgrades", CurrencyKeys.Money, ["upgrades", "black_market", "spring", "burrow", "pond"], [], First: 1, Gap: 5, Least: 20, Most: 60),
        new("Steps", "Island", "bot_shop", CurrencyKeys.Money,
            ["bot_shop", "garden", "Ruzuv_forge", "level_boss", "weakness_boss", "medal_shop", "steps_fog"],
            new() { ["First_Horn"] = 1, ["Horn"] = 2, ["Bot_Catchers"] = 3, ["Bot_Delivers"] = 2, ["Bot_Catching_speed"] = 1, ["Bot_Catchers_Cargo"] = 1, ["Bot_Delivers_Cargo"] = 1, ["Garden_Crops"] = 4, ["Garden_Growth"] = 3, ["Garden_Morels"] = 4 },
            First: 3, Gap: 8, Least: 25, Most: 110),
        new("Lagoon", "Underroot", "boat", "Pearl", ["raft", "oyster_bed"], new() { ["Lagoon_Speed"] = 4, ["Lagoon_Pay"] = 6, ["Lagoon_Health"] = 4 }, First: 2, Gap: 8, Least: 9, Most: 70),
        new("Frostcap", "Steps", "winter_base", CurrencyKeys.SnowFlake, ["winter_base", "campfire_1", "campfire_2", "campfire_3", "ice_works", "Reactor"],
            new() { ["Reactor_Lightning"] = 3 }, First: 2, Gap: 12, Least: 35, Most: 180),
        new("Underroot", "Frostcap", "portal_door", "CaveMoney", ["cocoon", "cave_market", "laboratory", "workshop", "bakery"],
            new() { ["Cave_Mites"] = 10, ["Cave_Moths"] = 10, ["Cave_Crumblers"] = 9, ["Cave_Glowbugs"] = 9, ["Cave_Stompers"] = 10, ["Cave_Blots"] = 5, ["Cave_Clams"] = 10, ["Cave_Moonbugs"] = 10 }, First: 3, Gap: 15, Least: 90, Most: 300),
    ];
}
