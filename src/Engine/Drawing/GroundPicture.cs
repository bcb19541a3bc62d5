using Grellix.Engine.Shapes;

namespace Grellix.Engine;

/// <summary>All flat shapes. The still ones are merged, in their order; the others lie over them.</summary>
sealed class GroundPicture
{
    readonly List<(FlatShape Shape, int Place, int Form, Color Color)> still = [];
    readonly List<FlatShape> moving = [];
    readonly MeshStream merged = new();
    bool isStale;

    public void Add(Renderer renderer)
    {
        var shape = (FlatShape)renderer;
        if (shape.Object.IsStill)
        {
            var place = still.Count;
            while (place > 0 && IsBefore(shape, still[place - 1].Shape)) place--;
            still.Insert(place, (shape, -1, 0, default));
            isStale = true;
        }
        else
        {
            var place = moving.Count;
            while (place > 0 && IsBefore(shape, moving[place - 1])) place--;
            moving.Insert(place, shape);
        }
    }

    public void Remove(Renderer renderer)
    {
        if (moving.Remove((FlatShape)renderer)) return;
        still.RemoveAt(still.FindIndex(entry => entry.Shape == renderer));
        isStale = true;
    }

    public void Update()
    {
        foreach (ref var entry in System.Runtime.InteropServices.CollectionsMarshal.AsSpan(still))
        {
            var shape = entry.Shape;
            var now = (shape, shape.Transform.Version, shape.Shape, shape.color);
            if (entry == now) continue;
            entry = now;
            isStale = true;
        }

        if (!isStale) return;
        isStale = false;
        merged.Clear();
        var list = new DrawList(merged);
        foreach (var entry in still) entry.Shape.Draw(list);
        merged.Close();
    }

    public void Draw(DrawList list, Camera camera)
    {
        foreach (var mesh in merged.Used) list.Grounds.Add(mesh);
        foreach (var shape in moving)
            if (RenderWorld.Shows(camera, shape.Object.Layer) && list.Sees(shape.Bounds)) shape.Draw(list);
    }

    /// <summary>Shadows lie over all else, then the order of the files counts.</summary>
    static bool IsBefore(FlatShape a, FlatShape b) =>
        a is Shadow == b is Shadow ? a.Number < b.Number : b is Shadow;
}
