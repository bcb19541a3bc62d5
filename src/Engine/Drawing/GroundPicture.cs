using System.Runtime.InteropServices;
using Grellix.Engine.Shapes;

namespace Grellix.Engine;

/// <summary>All flat shapes. The still ones are merged, in their order; the others lie over them.</summary>
sealed class GroundPicture
{
    /// <summary>So many unseen indices between two seen shapes are drawn along: they cost less than another call.</summary>
    const int AllowedGap = 600;

    readonly List<Entry> still = [];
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
            still.Insert(place, new Entry { Shape = shape, Place = -1 });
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
        foreach (ref var entry in CollectionsMarshal.AsSpan(still)) isStale |= entry.Notice();
        if (!isStale) return;

        isStale = false;
        merged.Clear();
        var list = new DrawList(merged);
        foreach (ref var entry in CollectionsMarshal.AsSpan(still))
        {
            entry.Mesh = merged.Next;
            entry.First = entry.Mesh.IndexCount;
            entry.Shape.Draw(list);
            entry.Count = entry.Mesh.IndexCount - entry.First;
            entry.Bounds = entry.Shape.Bounds;
        }

        merged.Close();
    }

    public void Draw(DrawList list, Camera camera)
    {
        GroundCall call = default;
        foreach (ref var entry in CollectionsMarshal.AsSpan(still))
        {
            if (entry.Count == 0 || !RenderWorld.Shows(camera, entry.Shape.Object.Layer) || !list.Sees(entry.Bounds)) continue;
            var end = call.FirstIndex + call.IndexCount;
            if (call.Mesh == entry.Mesh && entry.First - end <= AllowedGap && camera.layers.Count == 0)
            {
                call = call with { IndexCount = entry.First + entry.Count - call.FirstIndex };
                continue;
            }

            if (call.IndexCount > 0) list.Grounds.Add(call);
            call = new GroundCall(entry.Mesh, entry.First, entry.Count);
        }

        if (call.IndexCount > 0) list.Grounds.Add(call);
        foreach (var shape in moving)
            if (RenderWorld.Shows(camera, shape.Object.Layer) && list.Sees(shape.Bounds)) shape.Draw(list);
    }

    /// <summary>Shadows lie over all else, then the order of the files counts.</summary>
    static bool IsBefore(FlatShape a, FlatShape b) =>
        a is Shadow == b is Shadow ? a.Number < b.Number : b is Shadow;

    struct Entry
    {
        public FlatShape Shape;
        public Mesh Mesh;
        public Bounds Bounds;
        public Color Color;
        public int Place, Form, First, Count;

        /// <summary>Whether it has changed.</summary>
        public bool Notice()
        {
            var (place, form, color) = (Shape.Transform.Version, Shape.Shape, Shape.color);
            if (place == Place && form == Form && color == Color) return false;
            (Place, Form, Color) = (place, form, color);
            return true;
        }
    }
}
