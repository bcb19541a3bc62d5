namespace Grellix.Tests;

/// <summary>Reads what an event is about, and goes on.</summary>
sealed class LeavesEvents : PlayerHabit
{
    public override bool Act() => World.Default.GetNavigatorState().Top.Name.StartsWith("event_info_view", StringComparison.Ordinal) && Player.Tap("×");
}
