using System.Numerics;

namespace Grellix.Engine;

/// <summary>
/// Still things, merged into one mesh for each piece of land, so that a thousand of them cost a few calls.
/// What changes all the same leaves its mesh, and returns to it when it rests.
/// </summary>
sealed class MergedScenery
{
    const float CellSize = 24;

    /// <summary>So many frames a thing must rest before it is merged again.</summary>
    const int RestingFrames = 20;

    /// <summary>Once in so many frames it looks at things outside the picture.</summary>
    const int UnseenFrames = 8;

    readonly List<Member> members = [];
    readonly Dictionary<(string Layer, bool IsSeenThrough, int X, int Z), Cell> cells = [];
    readonly MeshStream gathered = new(); // where all cells are merged: meshes of their own would grow, and copy themselves, again and again
    readonly DrawList gathering;
    /// <summary>After such a step all of them are looked at: the picture shows another place.</summary>
    const float Jump = 8;

    int frame;
    Vector3 eye;

    /// <summary>What isn't merged now.</summary>
    public List<Member> Loose { get; } = [];

    public Dictionary<(string Layer, bool IsSeenThrough, int X, int Z), Cell>.ValueCollection Cells => cells.Values;

    public MergedScenery() => gathering = new DrawList(gathered);

    public void Add(Renderer renderer)
    {
        renderer.Merged = new Member(renderer) { Place = members.Count };
        members.Add(renderer.Merged);
        AddLoose(renderer.Merged);
    }

    public void Remove(Renderer renderer)
    {
        var member = renderer.Merged!;
        if (member.Cell is null)
        {
            Loose[^1].LoosePlace = member.LoosePlace;
            Loose[member.LoosePlace] = Loose[^1];
            Loose.RemoveAt(Loose.Count - 1);
        }

        member.Leave();
        members[^1].Place = member.Place;
        members[member.Place] = members[^1];
        members.RemoveAt(members.Count - 1);
        renderer.Merged = null;
    }

    /// <summary>Once a frame: looks for changes and merges what rests.</summary>
    public void Update()
    {
        Loose.Clear();
        frame++;
        var from = eye;
        eye = Camera.Main?.Transform.Position ?? default;
        var hasJumped = Vector3.Distance(from, eye) > Jump;
        foreach (var member in members)
        {
            if (!hasJumped && member.Cell is { IsSeen: false } && (member.Place + frame) % UnseenFrames != 0) continue;
            if (member.Notice())
            {
                member.Leave();
                member.Rest = member.IsNew ? RestingFrames : 0;
                member.IsNew = false;
            }
            else
            {
                member.Rest++;
            }

            if (member.Cell is null && member.Rest >= RestingFrames) Join(member);
            if (member.Cell is null) AddLoose(member);
        }

        foreach (var (key, cell) in cells)
        {
            if (cell.Members.Count == 0) cells.Remove(key);
            else if (cell.IsStale) Merge(cell);
            cell.IsSeen = false;
        }
    }

    public void Draw(DrawList list, Camera camera)
    {
        foreach (var (key, cell) in cells)
        {
            if (!RenderWorld.Shows(camera, key.Layer))
            {
                cell.IsSeen = true; // the next picture may show it
                continue;
            }

            foreach (var mesh in cell.Meshes.Used) cell.IsSeen |= list.AddMerged(mesh, key.IsSeenThrough);
        }

        foreach (var member in Loose)
            if (RenderWorld.Shows(camera, member.Renderer.Object.Layer))
                list.Draw(member.Renderer);
    }

    void AddLoose(Member member)
    {
        member.LoosePlace = Loose.Count;
        Loose.Add(member);
    }

    void Merge(Cell cell)
    {
        cell.IsStale = false;
        gathered.Clear();
        foreach (var member in cell.Members) gathering.Draw(member.Renderer, 1);
        foreach (var mesh in gathered.Used) mesh.ForgetUnseen();
        cell.Meshes.Copy(gathered);
        cell.Bounds = Bounds.None;
        foreach (var member in cell.Members) cell.Bounds = cell.Bounds.With(member.Bounds);
    }

    void Join(Member member)
    {
        var renderer = member.Renderer;
        if (renderer.color.A < 0.999f || renderer.Opacity is > 0 and < 1) return;

        var center = renderer.Bounds.Center;
        var key = (renderer.Object.Layer, renderer.Opacity < 1, (int)MathF.Floor(center.X / CellSize), (int)MathF.Floor(center.Z / CellSize));
        if (!cells.TryGetValue(key, out var cell)) cells[key] = cell = new Cell();
        cell.Members.Add(member);
        cell.IsStale = true;
        member.Cell = cell;
    }

    internal sealed class Member(Renderer renderer)
    {
        int place = -1, shape, look;
        Color color;
        float opacity;
        (int Place, int Shape) measured = (-1, -1);
        Bounds bounds;

        public readonly Renderer Renderer = renderer;
        public int Place, LoosePlace, Rest;
        public Cell? Cell;
        public bool IsNew = true;

        public Bounds Bounds
        {
            get
            {
                var now = (Renderer.Transform.Version, Renderer.Shape);
                if (now != measured) (measured, bounds) = (now, Renderer.Bounds);
                return bounds;
            }
        }

        public bool Notice()
        {
            var (newPlace, newShape, newLook) = (Renderer.Transform.Version, Renderer.Shape, Renderer.MaterialVersion);
            if (newPlace == place && newShape == shape && newLook == look && Renderer.color == color && Renderer.Opacity == opacity) return false;
            (place, shape, look, color, opacity) = (newPlace, newShape, newLook, Renderer.color, Renderer.Opacity);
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
        public Bounds Bounds = Bounds.None;
        public bool IsStale, IsSeen;
    }
}
