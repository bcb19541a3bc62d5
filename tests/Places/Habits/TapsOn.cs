namespace Grellix.Tests;

/// <summary>Wakes the creature, and goes on when he has seen what the camera shows or what is new.</summary>
public sealed class TapsOn : PlayerHabit
{
    /// <summary>He has seen what they say, or wants nothing of it.</summary>
    static readonly string[] left = ["daily_missions", "ascend", "event_", "contextual_offer", "rv_binge", "piggy_bank", "cards_item_menu"];

    public override bool Act()
    {
        var page = World.Default.GetNavigatorState().Top.Name;
        if (page.EndsWith("camera_focus_screen", StringComparison.Ordinal)) return Player.Tap("continue");
        if (page == "feature_introduction_screen") return Player.Tap("continue");
        if (Array.Exists(left, kind => page.StartsWith(kind, StringComparison.Ordinal))) return Leave();
        return Game.Data.IsIntroCinematicActive.Value && Player.Tap("WakeUp");
    }

    /// <summary>He has seen it.</summary>
    static bool Leave()
    {
        Input.KeyDown(KeyCode.Escape);
        Frame.Turn(PlayedPlace.Step);
        Input.KeyUp(KeyCode.Escape);
        return true;
    }
}
