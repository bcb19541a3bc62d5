namespace Grellix.Domain;

/// <summary>One galaxy of the minigame.</summary>
public sealed class MinigameEventData : UdObject
{
    /// <summary>Also the index of the next planet.</summary>
    public readonly UdValue<int> PlanetsFinished;

    public readonly UdValue<int> LastMilestoneClaimed;
    public readonly UdValue<int> CurrentPlanetIndex;

    /// <summary>Prizes that follow the player's income are worth it as he has seen it: so much of each currency in a minute.</summary>
    public readonly UdDictValue<BigDouble> Promised;

    public MinigameEventData(UdArgs args) : base(args)
    {
        PlanetsFinished = Child("planets_finished");
        LastMilestoneClaimed = Child("last_milestone_claimed");
        CurrentPlanetIndex = Child("current_planet_index");
        Promised = Child("promised");
    }
}
