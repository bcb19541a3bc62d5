namespace Grellix.Tests;

/// <summary>Goes through the door that leads to where he wants to be.</summary>
public sealed class TakesDoors : PlayerHabit
{
    /// <summary>What else is open covers the door's sign, and a tap at it would reach nothing.</summary>
    bool SeesPlaces => World.Default.GetNavigatorState() is { Count: 1 } or { Top.Name: "locations_menu" };

    public override bool Act() => Player.Tap(LocalizationService.Localize("LOCATION_SET_SAIL")) || (Player.IsAtDoor && SeesPlaces && (Player.Tap(LocalizationService.Localize("TELEPORT_GO")) || TakesOneOfTwo()));

    /// <summary>The one that he wants, else the first.</summary>
    bool TakesOneOfTwo() => ScreenLayers.Find("First way") is not null && (Player.Tap(LocalizationService.Localize($"TELEPORT_TO_{Player.Ride}")) || Player.Tap("First way"));
}
