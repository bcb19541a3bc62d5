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
    readonly Filter farms = world.Filter.With<ConstructionComponent>().With<MinesComponent>().Build();
    readonly Filter timedBuilds = world.Filter.With<ConstructionComponent>().With<ConstructionProgressComponent>().Build();
    readonly Filter timedBuildsHere = world.Filter.With<ConstructionComponent>().With<ConstructionProgressComponent>().With<InLocationZoneMarker>().Build();

    /// <returns>The construction, or none. A timed build whose template doesn't ask to be shown isn't found.</returns>
    public Entity GetFocusConstruction(FocusConstruction focus)
    {
        if (string.IsNullOrEmpty(focus.Key))
        {
            Log.Error("ConstructionFocusSystem::GetFocusConstruction -> requires a valid key to return the proper Entity!");
            return default;
        }

        return Find(focus.FocusType switch
        {
            ConstructionFocusType.Farm => farms,
            ConstructionFocusType.ProgressConstruction => focus.InLocation ? timedBuildsHere : timedBuilds,
            _ => focus.InLocation ? constructionsHere : constructions,
        }, focus.Key, passesOver: true);
    }

    public Entity GetFocusConstruction(string constructionKey) => Find(constructions, constructionKey);

    static Entity Find(Filter among, string key, bool passesOver = false)
    {
        foreach (var construction in among)
            if (construction.Get<ConstructionComponent>().model.Key == key
                && !(passesOver && construction.TryGet<ConstructionProgressComponent>(out var build) && !build.needToFocus)) return construction;
        return default;
    }
}
