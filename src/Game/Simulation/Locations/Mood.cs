using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Game;

/// <summary>The land around its object, for what belongs to a part of a place.</summary>
public abstract class LandArea : Script
{
    public float width, depth;

    internal bool Covers(Vector3 point) =>
        MathF.Abs(point.X - Transform.Position.X) <= width / 2 && MathF.Abs(point.Z - Transform.Position.Z) <= depth / 2;
}

/// <summary>Shows something while the view is over its land.</summary>
public sealed class ViewActivator : LandArea
{
    public SceneObject objectToActivate = null!;

    protected override void OnFrame() => objectToActivate.Active = Camera.Main?.GroundAt(new Vector2(0.5f)) is { } seen && Covers(seen);
}

/// <summary>How a part of a place looks while the view is over it: its sea or rock, its haze, its light and its weather.</summary>
public sealed class Mood : LandArea
{
    public Color sky, haze, sun, shade;

    /// <summary>Seen wherever there is no land.</summary>
    public int stars;

    /// <summary>Shown and kept around the middle of the view, such as falling snow.</summary>
    public SceneObject? weather;
}

/// <summary>Lets sky, haze and light go over into those of the part that is seen, or at once when the view has jumped there. Elsewhere they are as the place has them.</summary>
public sealed class MoodBlend : Script
{
    const float SharePerSecond = 1.6f, Jump = 40;

    public Sky sky = null!;
    public Haze haze = null!;
    public Sun sun = null!;

    readonly List<Mood> moods = [];
    Look own, shown;
    Mood? current;
    Vector3 lastSeen = new(float.PositiveInfinity);
    int ownStars;

    protected override void OnStarted()
    {
        moods.AddRange(Scenes.GetAll<Mood>(inactive: true));
        ownStars = sky.stars;
        own = shown = new Look(sky.color, haze.color, sun.color, sun.shade);
        foreach (var mood in moods) mood.weather?.Active = false;
    }

    protected override void OnFrame()
    {
        if (Camera.Main?.GroundAt(new Vector2(0.5f)) is not { } seen) return;
        var hasJumped = !(Vector3.Distance(seen, lastSeen) < Jump);
        lastSeen = seen;
        var next = FindMood(seen);
        if (next != current)
        {
            current?.weather?.Active = false;
            next?.weather?.Active = true;
            current = next;
            sky.stars = next?.stars ?? ownStars;
        }

        current?.weather?.Transform.Position = seen;
        var goal = current is null ? own : new Look(current.sky, current.haze, current.sun, current.shade);
        if (shown == goal) return;
        shown = hasJumped ? goal : Look.Between(shown, goal, Clock.DeltaTime * SharePerSecond);
        (sky.color, haze.color, sun.color, sun.shade) = (shown.Sky, shown.Haze, shown.Sun, shown.Shade);
    }

    Mood? FindMood(Vector3 seen)
    {
        foreach (var mood in moods)
            if (mood.Covers(seen)) return mood;
        return null;
    }

    readonly record struct Look(Color Sky, Color Haze, Color Sun, Color Shade)
    {
        const float Close = 0.004f;

        public static Look Between(Look from, Look to, float share) =>
            Vector4.Distance(from.Sky, to.Sky) + Vector4.Distance(from.Sun, to.Sun) + Vector4.Distance(from.Haze, to.Haze) < Close ? to
            : new Look(Color.Lerp(from.Sky, to.Sky, share), Color.Lerp(from.Haze, to.Haze, share), Color.Lerp(from.Sun, to.Sun, share), Color.Lerp(from.Shade, to.Shade, share));
    }
}
