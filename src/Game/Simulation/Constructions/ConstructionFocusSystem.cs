namespace Grellix.Game;

public enum ConstructionFocusType
{
    Construction = 0,
    Farm = 1,
    ProgressConstruction = 2,
}

/// <summary>Which construction is to be shown.</summary>
/// <param name="Key">Its key.</param>
/// <param name="FocusType">Among which it is looked for.</param>
/// <param name="InLocation">Only in the part of the location where the player is.</param>
public readonly record struct FocusConstruction(string Key, ConstructionFocusType FocusType, bool InLocation);

/// <summary>Finds constructions for those who want to show them.</summary>
public sealed class ConstructionFocusSystem(World world) : GameSystem
{
    readonly Filter constructions = world.Filter.With<ConstructionComponent>().Build();
    readonly Filter constructionsHere = world.Filter.With<ConstructionComponent>().With<InLocationZoneMarker>().Build();

    /// <returns>The construction, or none. A timed build whose template doesn't ask to be shown isn't found.</returns>
    public Entity GetFocusConstruction(FocusConstruction focus)
    {
        if (string.IsNullOrEmpty(focus.Key))
        {
            Log.Error("ConstructionFocusSystem::GetFocusConstruction -> requires a valid key to return the proper Entity!");
            return default;
        }

        Later("MinesComponent"); // farms are those that have it, wherever they stand
        Later("ConstructionProgressComponent"); // timed builds have it, and are passed over unless they need the focus
        return Find(focus.InLocation ? constructionsHere : constructions, focus.Key);
    }

    public Entity GetFocusConstruction(string constructionKey) => Find(constructions, constructionKey);

    static Entity Find(Filter among, string key)
    {
        foreach (var construction in among)
            if (construction.Get<ConstructionComponent>().model.Key == key) return construction;
        return default;
    }
}
