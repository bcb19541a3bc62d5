using System.Numerics;

namespace Grellix.Game;

/// <summary>
/// Who pushes on though something holds the creature is led past it, if there is open ground close behind. Else a bush in a bay, or two ways that pull
/// against each other, would stop it dead. It ends with the push's direction.
/// </summary>
sealed class WayPast(World world)
{
    /// <summary>Behind the largest building there is open ground again, and the way there is at most so many times as long as straight.</summary>
    const int First = 8, Farthest = 32, Step = 3;

    const float LongestDetour = 1.8f;

    /// <summary>So much it may lie beside the way ahead, as a share of how far it is: along a shore nothing lies quite straight ahead.</summary>
    const float Aside = 0.25f;

    /// <summary>Before narrow water it may be so long, if it leads over the bridge: whoever pushes at the one bank means the other.</summary>
    const float LongestOverBridge = 80;

    /// <summary>So far a shore may bend on the way along it.</summary>
    const float BesideShore = 12;

    /// <summary>Whoever turns farther than this (a cosine) no longer wants to go there.</summary>
    const float SameHeading = 0.9f;

    /// <summary>So far it is pushed on, and so little turned, before it looks again.</summary>
    const float SameSpot = 1, SameWay = 0.98f;

    /// <summary>Who has come to what he wants may push at it for so many times as long.</summary>
    const float PatienceThere = 2.5f;

    /// <summary>Farther in one frame is no step, but another place.</summary>
    const float LongestStep = 5;

    /// <summary>With the same push it is led again only once it has got so far ahead: else it would run to and fro before a wall.</summary>
    const float Gain = 8;

    readonly Filter crossings = world.Filter.With<CrossingComponent>().Build();
    readonly Filter biters = world.Filter.With<UnitComponent>().With<UnitAttackZoneVisibleMarker>().Without<UnitIsCatchedMarker>().Build();
    readonly Filter awake = world.Filter.With<UnitComponent>().With<UnitAttackZoneVisibleMarker>().With<UnitInDangerMarker>().Build();

    /// <summary>To the open ground behind what was before it when it last looked.</summary>
    readonly GroundPath path = new();
    Vector3 heading, before, lookedFrom, lookedAhead;

    /// <summary>From here it was led.</summary>
    Vector3? ledFrom;

    /// <summary>It stands, or runs to and fro.</summary>
    Spot narrow = new(1.2f), wide = new(4);

    bool isLed;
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
        if (Vector3.Dot(ahead, heading) < SameHeading || Vector3.Distance(place, before) > LongestStep + step) (heading, ledFrom, isLed, narrow.Pushed, wide.Pushed) = (ahead, null, false, 0, 0);
        before = place;
        var patience = isThere ? PatienceThere : 1;
        if (narrow.Holds(place, step, patience) | wide.Holds(place, step, patience))
        {
            narrow.Pushed = wide.Pushed = 0;
            isLed = !isLed && (ledFrom is not { } from || Vector3.Dot(place - from, ahead) > Gain) && (IsOpenBehind(place, heading) && Look(place, heading) && !IsAmongBiters(place) || LookAway(place, ahead)); // led and held: somebody stands there
            if (isLed) (ledFrom, next) = (place, 0);
        }

        while (isLed && next < path.Corners.Count && Vector3.Distance(path.Corners[next], place) < step + 0.1f) next++; // it turns a step before each: beyond a corner it would be held again
        isLed &= next < path.Corners.Count;
        if (!isLed) return false;
        way = Vector3.Normalize(path.Corners[next] - place) * input.Length();
        return true;
    }

    /// <summary>Whether there is open ground close behind what is before it, and the way there is short.</summary>
    /// <param name="place">Where it is.</param>
    /// <param name="push">Where it is steered.</param>
    /// <param name="bridge">Whoever has to go over it stands before its water.</param>
    public bool IsOpenBehind(Vector3 place, Vector3 push, in CrossingComponent bridge = default)
    {
        var ahead = Vector3.Normalize(push);
        if (Vector3.Distance(place, lookedFrom) > SameSpot || Vector3.Dot(ahead, lookedAhead) < SameWay) Look(place, ahead);
        foreach (var corner in path.Corners)
            if (bridge.start != bridge.end && bridge.IsOver(corner)) return false;
        return path.Corners.Count > 0;
    }

    bool Look(Vector3 place, Vector3 ahead)
    {
        (lookedFrom, lookedAhead) = (place, ahead);
        for (var far = First; far <= Farthest; far += Step)
            if (world.Ground.Nearest(place + ahead * far, far * Aside, out var behind) && world.Ground.Path(place, behind, path) && path.Status == PathStatus.Complete && (path.Length < far * LongestDetour || path.Length < LongestOverBridge && IsOverBridge())) return true;
        path.Clear();
        return false;
    }

    bool IsOverBridge()
    {
        foreach (var entity in crossings)
            foreach (var corner in path.Corners)
                if (entity.Get<CrossingComponent>().IsOver(corner)) return true;
        return false;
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

    /// <summary>Who flees from those who bite and has come to the water is led along it, to where their red ground ends.</summary>
    bool LookAway(Vector3 place, Vector3 ahead)
    {
        foreach (var biter in awake)
        {
            var unit = biter.Get<UnitComponent>();
            if (!unit.spawnerEntity.IsAlive || !unit.spawnerEntity.TryGet<UnitZoneComponent>(out var ring) || Vector3.Dot(place - ring.position, ahead) < 0) continue;
            var along = new Vector3(-ahead.Z, 0, ahead.X) * (ring.model.Def.maxPatrolArea + unit.model.DetectionRadius);
            var (safe, farthest) = (place, Vector3.Distance(place, ring.position) + Step);
            for (var hand = -1; hand <= 1; hand += 2)
                if (world.Ground.Nearest(place + along * hand, BesideShore, out var spot) && Vector3.Distance(spot, ring.position) is var away && away > farthest) (safe, farthest) = (spot, away);
            return safe != place && world.Ground.Path(place, safe, path) && path.Status == PathStatus.Complete && path.Length < along.Length() * LongestDetour;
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
