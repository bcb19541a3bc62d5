using System.Numerics;

namespace Grellix.Game;

/// <summary>
/// Who pushes on though something holds the creature is led past it, if there is open ground close behind. Else a bush in a bay, or two ways that pull
/// against each other, would stop it dead. It ends with the push's direction.
/// </summary>
sealed class WayPast(World world)
{
    /// <summary>Ahead, and how much longer than straight the way there may be.</summary>
    const int First = 8, Farthest = 26, Step = 3;

    const float LongestDetour = 1.7f;

    /// <summary>Whoever turns farther than this (a cosine) no longer wants to go there.</summary>
    const float SameHeading = 0.9f;

    /// <summary>Who has come to what he wants may push at it for so many times as long.</summary>
    const float PatienceThere = 2.5f;

    /// <summary>Farther in one frame is no step, but another place.</summary>
    const float LongestStep = 5;

    /// <summary>With the same push it is led again only once it has got so far ahead: else it would run to and fro before a wall.</summary>
    const float Gain = 8;

    readonly Filter biters = world.Filter.With<UnitComponent>().With<UnitAttackZoneVisibleMarker>().Without<UnitIsCatchedMarker>().Build();
    readonly GroundPath path = new();
    Vector3 heading, before;

    /// <summary>From here it was led.</summary>
    Vector3? ledFrom;

    /// <summary>From here there is no way.</summary>
    Vector3? closedAt;

    /// <summary>It stands, or runs to and fro.</summary>
    Spot narrow = new(1.2f), wide = new(4);

    int next;

    /// <param name="place">Where it is.</param>
    /// <param name="input">Where it is steered.</param>
    /// <param name="step">So far it would get in this frame.</param>
    /// <param name="isThere">What he wants is before him.</param>
    /// <param name="way">Instead of the input.</param>
    public bool TryLead(Vector3 place, Vector3 input, float step, bool isThere, out Vector3 way)
    {
        way = default;
        place.Y = 0;
        var ahead = Vector3.Normalize(input);
        if (Vector3.Dot(ahead, heading) < SameHeading || Vector3.Distance(place, before) > LongestStep + step)
        {
            (heading, ledFrom, closedAt, narrow.Pushed, wide.Pushed) = (ahead, null, null, 0, 0);
            path.Clear();
        }

        before = place;
        var patience = isThere ? PatienceThere : 1;
        if (narrow.Holds(place, step, patience) | wide.Holds(place, step, patience))
        {
            narrow.Pushed = wide.Pushed = 0;
            if (path.Status != PathStatus.None) path.Clear(); // somebody stands there
            else if ((ledFrom is not { } from || Vector3.Dot(place - from, ahead) > Gain) && !(closedAt is { } closed && Vector3.Distance(closed, place) < 0.5f)) Find(place);
        }

        while (next < path.Corners.Count && Vector3.Distance(path.Corners[next], place) < 0.1f) next++;
        if (next >= path.Corners.Count)
        {
            path.Clear();
            return false;
        }

        var onward = path.Corners[next] - place;
        way = Vector3.Normalize(onward) * input.Length() * MathF.Min(onward.Length() / step, 1);
        return true;
    }

    void Find(Vector3 place)
    {
        next = 1;
        for (var far = First; far <= Farthest; far += Step)
        {
            if (!world.Ground.Nearest(place + heading * far, 0.5f, out var behind) || !world.Ground.Path(place, behind, path) || path.Status != PathStatus.Complete || path.Length > far * LongestDetour || IsAmongBiters(place)) continue;
            ledFrom = place;
            return;
        }

        closedAt = place;
        path.Clear();
    }

    /// <summary>The way leads through one of their rings. Who is in it already finds his own way best.</summary>
    bool IsAmongBiters(Vector3 place)
    {
        foreach (var biter in biters)
        {
            var (middle, radius) = (biter.Get<UnitComponent>().position with { Y = 0 }, biter.Get<UnitComponent>().model.DetectionRadius);
            for (var walked = 0f; walked < path.Length && Vector3.Distance(place, middle) > radius; walked += Step)
                if (Vector3.Distance(path.At(walked), middle) < radius) return true;
        }

        return false;
    }

    /// <summary>Where it was when it last got on.</summary>
    struct Spot(float radius)
    {
        /// <summary>Whoever was pushed so many times as far as he has come is held.</summary>
        const float Held = 3;

        public float Pushed;
        Vector3 middle;

        public bool Holds(Vector3 place, float step, float patience)
        {
            Pushed += step;
            if (Vector3.Distance(place, middle) > radius) (middle, Pushed) = (place, 0);
            return Pushed >= radius * Held * patience;
        }
    }
}
