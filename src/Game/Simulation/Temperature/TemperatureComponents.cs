namespace Grellix.Game;

/// <summary>The cold that this hero feels counts for this state.</summary>
public struct TemperatureListenerMarker
{
    public FreezeStateModel model;
}

public struct CampfireComponent
{
    public CampfireModel model;
}
