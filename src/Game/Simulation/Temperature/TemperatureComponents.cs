namespace Grellix.Game;

[KeysOf(typeof(FreezeStateDef))]
static class FreezeStateKeys
{
    /// <summary>How cold the player's creature is.</summary>
    public const string Grellix = "freeze_grellix";
}

/// <summary>The cold that this hero feels counts for this state.</summary>
public struct TemperatureListenerMarker
{
    public FreezeStateModel model;
}

public struct CampfireComponent
{
    public CampfireModel model;
}
