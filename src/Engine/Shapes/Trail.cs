using System.Numerics;

namespace Grellix.Engine.Shapes;

/// <summary>What a moving thing leaves behind for a while: a ribbon that tapers and fades.</summary>
public sealed class Trail : Renderer
{
    const int Most = 64;

    /// <summary>Nothing goes that far in a frame. It has jumped, and a ribbon would cross the place.</summary>
    const float Jump = 15;

    public float seconds = 0.5f;
    public float width = 1;

    /// <summary>Nothing is left by smaller moves.</summary>
    public float step = 0.3f;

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
        Ribbon.Add(list, count + 1, this, static (trail, index) =>
        {
            if (index == trail.count) return (trail.Transform.Position, trail.width, trail.color);
            var (place, time) = trail.Mark(index);
            var left = Math.Clamp(1 - (float)(Clock.Time - time) / trail.seconds, 0, 1);
            return (place, trail.width * left, trail.color.WithAlpha(trail.color.A * left));
        });
    }

    (Vector3 Place, double Time) Mark(int index) => marks[(first + index) % Most];
}
