namespace Grellix.Tests;

/// <summary>Takes the first perk of each new level. It is always free.</summary>
sealed class TakesFirstCard : PlayerHabit
{
    public override bool Act() => Game.Data.LevelUpPerkSelection.IsPending.Value && Player.Tap("slot0View");
}
