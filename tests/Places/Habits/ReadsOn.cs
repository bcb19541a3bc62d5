namespace Grellix.Tests;

/// <summary>Reads what wants an answer, and needs no boosters.</summary>
sealed class ReadsOn : PlayerHabit
{
    public override bool Act() => World.Default.GetNavigatorState().Top.Name switch
    {
        "toast_popup" => Player.Tap("Continue"),
        "booster_spawner" or "partner_game_popup" => Player.Tap("×"),
        _ => false,
    };
}
