namespace Grellix.Tests;

/// <summary>A part of the journey, as the simulated player goes it: from a kept game of the same name until all of this is bought.</summary>
/// <param name="Name">Of the place and of the kept game.</param>
/// <param name="Things">What he buys there.</param>
/// <param name="Currency">What one earns there.</param>
/// <param name="Income">In a minute, when all is bought.</param>
/// <param name="First">Minutes until the first purchase at the latest.</param>
/// <param name="Gap">Minutes from one purchase to the next at most.</param>
/// <param name="Least">Minutes that it takes at least.</param>
/// <param name="Most">Minutes that it takes at most.</param>
public sealed record Stretch(string Name, string[] Things, string Currency, double Income, double First, double Gap, double Least, double Most)
{
    public static readonly Stretch[] All =
    [
        new("Steps",
            ["bot_shop", "garden", "Ruzuv_forge", "level_boss", "weakness_boss", "medal_shop", "bubbles", "steps_fog", "Horn",
                "Bot_Catchers", "Bot_Delivers", "Garden_Crops", "Garden_Growth", "Garden_Morels"],
            "Money", 50000, 3, 8, 80, 110),
    ];
}
