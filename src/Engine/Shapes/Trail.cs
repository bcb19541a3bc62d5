using System.Numerics;

namespace Grellix.Engine.Shapes;

/// <summary>What a moving thing leaves behind for a while: a ribbon that tapers and fades.</summary>
public sealed class Trail : Renderer
{
    const int Most = 64;

    const float EdgeWidth = 1.35f;

    /// <summary>Nothing goes that far in a frame. It has jumped, and a ribbon would cross the place.</summary>
    const float Jump = 15;

    public float seconds = 0.5f;
    public float width = 1;

    /// <summary>Nothing is left by smaller moves.</summary>
    public float step = 0.3f;

    /// <summary>Of a wider band below it, which shows a pale one on every ground.</summary>
    public Color edge = Color.Clear;

    readonly (Vector3 Place, double Time)[] marks = new (Vector3, double)[Most];
    int first, count;

    public override Bounds Bounds
    {
        get
        {
            var bounds = Bounds.None.With(Transform.Position);
            for (var i = 0; i < count; i++) bounds = bounds.With(Mark(i).Place);
            return new Bounds(bounds.Min - new Vector3(width), bounds.Max + new Vector3(width));
        }
    }

    protected internal override DrawPass Pass => DrawPass.Overlay;

    /// <summary>Forgets where the thing has been, as after a jump to another place.</summary>
    public void Clear() => count = 0;

    protected override void OnEnabled()
    {
        Clear();
        base.OnEnabled();
    }

    protected override void OnFrame()
    {
        var now = Clock.Time;
        while (count > 0 && now - Mark(0).Time > seconds) (first, count) = ((first + 1) % Most, count - 1);

        var place = Transform.Position;
        if (count > 0 && Vector3.DistanceSquared(place, Mark(count - 1).Place) > Jump * Jump) Clear();
        if (count > 0 && Vector3.DistanceSquared(place, Mark(count - 1).Place) < step * step) return;
        if (count == Most) (first, count) = ((first + 1) % Most, count - 1);
        marks[(first + count++) % Most] = (place, now);
    }

    protected internal override void Draw(DrawList list)
    {
        if (count < 1) return;
        if (edge.A > 0) Ribbon.Add(list, count + 1, this, static (trail, index) => trail.PointAt(index, trail.width * EdgeWidth, trail.edge));
        Ribbon.Add(list, count + 1, this, static (trail, index) => trail.PointAt(index, trail.width, trail.color));
    }

    (Vector3 Place, float Width, Color Color) PointAt(int index, float width, Color color)
    {
        if (index == count) return (Transform.Position, width, color);
        var (place, time) = Mark(index);
        var left = Math.Clamp(1 - (float)(Clock.Time - time) / seconds, 0, 1);
        return (place, width * left, color.WithAlpha(color.A * left));
    }

    (Vector3 Place, double Time) Mark(int index) => marks[(first + index) % Most];
}
