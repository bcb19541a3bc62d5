namespace Grellix.Tests;

/// <summary>Takes the first perk of each new level, which is always free. Where levels are older, it takes the better of two rewards.</summary>
sealed class TakesFirstCard : PlayerHabit
{
    public override bool Act() =>
        (Game.Data.LevelUpPerkSelection.IsPending.Value && Player.Tap("slot0View"))
        || (World.Default.GetNavigatorState().Top.Name.StartsWith("level_up", StringComparison.Ordinal) && (Player.Tap("Rare reward") || Player.Tap("Go")));
}
