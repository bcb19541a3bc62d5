namespace Grellix.Tests;

/// <summary>Goes through the door that leads to where he wants to be.</summary>
public sealed class TakesDoors : PlayerHabit
{
    public override bool Act() => Player.Tap(LocalizationService.Localize("LOCATION_SET_SAIL")) || (Player.IsAtDoor && Player.Tap(LocalizationService.Localize("TELEPORT_GO")));
}
