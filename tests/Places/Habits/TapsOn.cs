namespace Grellix.Tests;

/// <summary>Wakes the creature, and goes on when he has seen what the camera shows.</summary>
public sealed class TapsOn : PlayerHabit
{
    public override bool Act() =>
        World.Default.GetNavigatorState().Top.Name.EndsWith("camera_focus_screen", StringComparison.Ordinal) ? Player.Tap("continue")
        : Game.Data.IsIntroCinematicActive.Value && Player.Tap("WakeUp");
}
