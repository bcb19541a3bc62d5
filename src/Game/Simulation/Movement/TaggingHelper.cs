using System.Numerics;

namespace Grellix.Game;

/// <summary>Made inside the area of the third world, where one may walk as slowly as one likes.</summary>
public struct World3;

/// <summary>Made outside that area.</summary>
public struct DefaultWorld;

/// <summary>The place's one box that says where the third world is.</summary>
public struct TaggingComponent
{
    public Transform AreaWorld3;
}

public sealed class TaggingProvider : EntityProvider<TaggingComponent>;

/// <summary>Marks new entities by the part of the world in which they are made.</summary>
public static class TaggingHelper
{
    public static void TryToTagEntity(Entity entity, Vector3 position, string name)
    {
        if (!World.Default.Filter.With<TaggingComponent>().Build().TryFirst(out var tagging)) return;
        if (IsInsideArea(position, tagging.Get<TaggingComponent>().AreaWorld3)) entity.Set<World3>();
        else entity.Set<DefaultWorld>();
    }

    /// <summary>Whatever its height. The edge counts as inside.</summary>
    public static bool IsInsideArea(Vector3 position, Transform areaTransform)
    {
        var away = Vector3.Abs(position - areaTransform.Position);
        var half = areaTransform.LocalScale / 2;
        return away.X <= half.X && away.Z <= half.Z;
    }
}
