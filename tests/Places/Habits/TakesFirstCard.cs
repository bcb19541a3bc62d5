namespace Grellix.Tests;

/// <summary>Taps the star for each new level, and takes its first perk, which is always free. Where levels are older, it takes the better of two rewards.</summary>
sealed class TakesFirstCard : PlayerHabit
{
    public override bool Act() =>
        (Game.Data.LevelUpPerkSelection.IsPending.Value && Player.Tap("slot0View"))
        || ((Game.Data.LevelUpPerkSelection.IsPending.Value || Game.Get<LocationsModel>().Current.CanLevelUp) && World.Default.GetNavigatorState().Count == 1 && Player.Tap("Level up"))
        || (World.Default.GetNavigatorState().Top.Name.StartsWith("level_up", StringComparison.Ordinal) && (Player.Tap("Rare reward") || Player.Tap("Go on")));
}
