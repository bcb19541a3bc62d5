namespace Grellix.Tests;

/// <summary>Reads what an event is about, and goes on. Whoever plays a single quest doesn't fly to planets, either, when their page opens.</summary>
sealed class LeavesEvents : PlayerHabit
{
    public override bool Act() => World.Default.GetNavigatorState().Top.Name is var page
        && (page.StartsWith("event_info_view", StringComparison.Ordinal) || !Player.Obeys && page.StartsWith("minigame_skirmora_selection", StringComparison.Ordinal)) && Player.Tap("×");
}
