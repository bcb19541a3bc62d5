namespace Grellix.Tests;

/// <summary>Collects every reward that opens.</summary>
sealed class CollectsRewards : PlayerHabit
{
    public override bool Act() => Player.Tap("Collect");
}
