using System.Runtime.InteropServices;
using Grellix.Engine.Shapes;

namespace Grellix.Engine;

/// <summary>All flat shapes. The still ones are merged, in their order; the others lie over them.</summary>
sealed class GroundPicture
{
    /// <summary>So many unseen indices between two seen shapes are drawn along: they cost less than another call.</summary>
    const int AllowedGap = 600;

    /// <summary>What lies below is cut anew for so many corners a frame: cutting all of a place at once would be felt.</summary>
    const int MostCornersPerFrame = 300;

    /// <summary>Once in so many frames it looks whether shapes outside the picture have changed, at all of them together: each change merges the ground anew.</summary>
    const int UnseenFrames = 8;

    readonly List<GroundPiece> still = [];
    readonly List<GroundPiece> changed = [];
    readonly List<FlatShape> moving = [];
    readonly MeshStream merged = new(), single = new();
    bool isStale, isCutting;
    int frame;

    public void Add(Renderer renderer)
    {
        var shape = (FlatShape)renderer;
        if (shape.Object.IsStill)
        {
            var place = still.Count;
            while (place > 0 && IsBefore(shape, still[place - 1].Shape)) place--;
            still.Insert(place, new GroundPiece(shape));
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
        var place = still.FindIndex(piece => piece.Shape == renderer);
        var gone = still[place];
        still.RemoveAt(place);
        Uncover(gone);
        isStale = true;
    }

    public void Update()
    {
        changed.Clear();
        var looksAtAll = frame++ % UnseenFrames == 0;
        foreach (var piece in still)
            if ((looksAtAll || piece.IsSeen) && piece.Notice())
                changed.Add(piece);
        if (changed.Count > 0)
        {
            AddWaysBeside();
            ReadChanged();
        }

        if (!isStale && !isCutting) return;

        var isNew = !still.Exists(static piece => piece.IsCut); // a place that has just opened
        if (isNew) CutNew();
        isCutting = !isNew && !TryCutAll(MostCornersPerFrame);
        if (!isStale && isCutting) return;

        isStale = false;
        merged.Clear();
        foreach (var piece in still) piece.AddTo(merged.Next);
        merged.Close();
    }

    public void Draw(DrawList list, Camera camera)
    {
        GroundCall call = default;
        foreach (var piece in still)
        {
            piece.IsSeen = list.Sees(piece.Bounds) && RenderWorld.Shows(camera, piece.Shape.Object.Layer);
            if (!piece.IsSeen) continue;
            foreach (var (bounds, next) in piece.Parts)
            {
                if (next.IndexCount == 0 || !list.Sees(bounds)) continue;
                if (call.Mesh == next.Mesh && next.FirstIndex - call.FirstIndex - call.IndexCount <= AllowedGap && camera.layers.Count == 0)
                {
                    call = call with { IndexCount = next.FirstIndex + next.IndexCount - call.FirstIndex };
                    continue;
                }

                if (call.IndexCount > 0) list.Grounds.Add(call);
                call = next;
            }
        }

        if (call.IndexCount > 0) list.Grounds.Add(call);
        foreach (var shape in moving)
        {
            if (!RenderWorld.Shows(camera, shape.Object.Layer) || !list.Sees(shape.Bounds)) continue;
            list.IsAbove = shape.above;
            shape.Draw(list);
        }

        list.IsAbove = false;
    }

    /// <summary>Of two ways that meet the later one fills the corners, also if the earlier one is new.</summary>
    void AddWaysBeside()
    {
        if (changed.Count == still.Count) return;
        var ways = changed.FindAll(static piece => piece.Shape is Shapes.Path);
        if (ways.Count == 0) return;
        foreach (var piece in still)
            if (piece.Shape is Shapes.Path way && !changed.Contains(piece) && ways.Exists(other => other.Shape.color == way.color && other.Shape.Number < way.Number && other.Shape.Bounds.Meets(way.Bounds)))
                changed.Add(piece);
    }

    void ReadChanged()
    {
        isStale = true;
        foreach (var piece in changed)
        {
            Uncover(piece);
            piece.Read(single);
        }

        Parallel.ForEach(changed, static piece => piece.FindCover());
        Parallel.ForEach(changed, piece => piece.RoundCorners(CollectionsMarshal.AsSpan(still)));
        foreach (var piece in changed) Uncover(piece);
    }

    void CutNew()
    {
        var pieces = still.ToArray();
        Parallel.For(0, pieces.Length, i => pieces[i].Cut(pieces.AsSpan(i + 1)));
    }

    /// <summary>Those that have to wait are painted whole meanwhile.</summary>
    bool TryCutAll(int corners)
    {
        var pieces = CollectionsMarshal.AsSpan(still);
        for (var i = 0; i < pieces.Length; i++)
        {
            if (pieces[i].IsCut) continue;
            if (corners <= 0) return false;
            corners -= pieces[i].Cut(pieces[(i + 1)..]);
        }

        return true;
    }

    void Uncover(GroundPiece changed)
    {
        foreach (var piece in still) piece.Forget(changed);
    }

    /// <summary>Shadows lie over all else, then the order of the files counts.</summary>
    static bool IsBefore(FlatShape a, FlatShape b) =>
        a is Shadow == b is Shadow ? a.Number < b.Number : b is Shadow;
}
