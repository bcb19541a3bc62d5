using System.Numerics;

namespace Grellix.Engine;

/// <summary>
/// Still things, merged into one mesh for each piece of land, so that a thousand of them cost a few calls.
/// What changes all the same leaves its mesh, and returns to it as soon as it rests for a frame.
/// </summary>
sealed class MergedScenery
{
    const float CellSize = 40;

    readonly List<Member> members = [];
    readonly Dictionary<(string Layer, int X, int Z), Cell> cells = [];

    public void Add(Renderer renderer)
    {
        renderer.Merged = new Member(renderer) { Place = members.Count };
        members.Add(renderer.Merged);
    }

    public void Remove(Renderer renderer)
    {
        var member = renderer.Merged!;
        member.Leave();
        members[^1].Place = member.Place;
        members[member.Place] = members[^1];
        members.RemoveAt(members.Count - 1);
        renderer.Merged = null;
    }

    /// <summary>Once a frame: looks for changes and merges what rests.</summary>
    public void Update()
    {
        foreach (var member in members)
        {
            var changed = member.Notice();
            if (changed) member.Leave();
            if (member.Cell is null && (!changed || member.IsNew)) Join(member);
            member.IsNew = false;
        }

        foreach (var cell in cells.Values)
            if (cell.IsStale)
                cell.Merge();
    }

    public void Draw(DrawList list, Camera camera)
    {
        foreach (var (key, cell) in cells)
        {
            if (!RenderWorld.Shows(camera, key.Layer)) continue;
            foreach (var mesh in cell.Meshes.Used) list.AddMerged(mesh);
        }

        foreach (var member in members)
            if (member.Cell is null && RenderWorld.Shows(camera, member.Renderer.Object.Layer))
                member.Renderer.Draw(list);
    }

    void Join(Member member)
    {
        var renderer = member.Renderer;
        if (renderer.color.A < 0.999f) return;

        var center = renderer.Bounds.Center;
        var key = (renderer.Object.Layer, (int)MathF.Floor(center.X / CellSize), (int)MathF.Floor(center.Z / CellSize));
        if (!cells.TryGetValue(key, out var cell)) cells[key] = cell = new Cell();
        cell.Members.Add(member);
        cell.IsStale = true;
        member.Cell = cell;
    }

    internal sealed class Member(Renderer renderer)
    {
        int place = -1, shape, look;
        Color color;

        public readonly Renderer Renderer = renderer;
        public int Place;
        public Cell? Cell;
        public bool IsNew = true;

        public bool Notice()
        {
            var (newPlace, newShape, newLook) = (Renderer.Transform.Version, Renderer.Shape, Renderer.SharedMaterial.Version);
            if (newPlace == place && newShape == shape && newLook == look && Renderer.color == color) return false;
            (place, shape, look, color) = (newPlace, newShape, newLook, Renderer.color);
            return true;
        }

        public void Leave()
        {
            if (Cell is null) return;
            Cell.Members.Remove(this);
            Cell.IsStale = true;
            Cell = null;
        }
    }

    internal sealed class Cell
    {
        public readonly List<Member> Members = [];
        public readonly MeshStream Meshes = new();
        public bool IsStale;

        public void Merge()
        {
            IsStale = false;
            Meshes.Clear();
            var list = new DrawList(Meshes);
            foreach (var member in Members) member.Renderer.Draw(list);
            Meshes.Close();
        }
    }
}
