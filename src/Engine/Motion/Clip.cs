using System.Runtime.InteropServices;

namespace Grellix.Engine;

/// <summary>Values that attributes have at a moment of a clip. What no key holds is as in the template, also at the end.</summary>
public sealed class Key
{
    /// <summary>The name of what it animates. Nothing means the object around.</summary>
    public string of = "";

    public float time;

    /// <summary>Called out when the clip comes by.</summary>
    public string notify = "";

    /// <summary>How the values come here from the key before.</summary>
    public Curve? curve;

    [AttributesOf(nameof(of))]
    public AttributeValue[] values = [];
}

/// <summary>A short animation of any attributes. Several may serve one thing: then the last one that can run does.</summary>
public sealed class Clip
{
    public string name = "";

    /// <summary>Runs while this holds. Without this and "on" it runs whenever no other does.</summary>
    public FlagCondition? @while;

    /// <summary>Runs once on this trigger, before all others. It keeps the pose that its keys have at the end, until another begins.</summary>
    public string on = "";

    /// <summary>Without it the last key ends the clip.</summary>
    public float seconds;

    public bool loop;

    /// <summary>Called out when the clip has run to its end. A template raises the view's event of this name.</summary>
    public string end = "";

    /// <summary>Clips of different layers run together, the later layers over the earlier ones.</summary>
    public string layer = "";

    /// <summary>Seconds of passing over from the clip before.</summary>
    public float fade = 0.1f;

    /// <summary>A number of the animator that multiplies the speed.</summary>
    public string speedBy = "";

    /// <summary>For all keys that have none of their own.</summary>
    public Curve curve = Curves.Smooth;

    public List<Key> keys = [];
}

/// <summary>The keys of a clip, sorted by what they animate.</summary>
sealed class ClipTracks
{
    readonly List<Track> tracks = [];
    readonly List<(float Time, string Name)> calls = [];

    public ClipTracks(List<Key> keys, float seconds, Curve curve, string end = "")
    {
        var inOrder = keys.OrderBy(static key => key.time).ToList();
        Seconds = seconds > 0 || inOrder.Count == 0 ? seconds : inOrder[^1].time;
        foreach (var key in inOrder)
        {
            if (key.notify.Length > 0) calls.Add((key.time, key.notify));
            foreach (var value in key.values)
            {
                var track = tracks.Find(one => one.Original.IsSameAttribute(value));
                if (track is null) tracks.Add(track = new Track(value.Original));
                track.Add(key.time, value, key.curve ?? curve);
                KeepsEnd |= key.time >= Seconds;
            }
        }

        foreach (var track in tracks) track.Close(Seconds, curve);
        if (end.Length > 0) calls.Add((Seconds, end));
    }

    public float Seconds { get; }

    /// <summary>Some key holds a value at the very end.</summary>
    public bool KeepsEnd { get; }

    /// <summary>A list, as it is gone through in each frame: any other type would take memory for that.</summary>
    public List<Track> Tracks => tracks;

    public Track? Find(AttributeValue original) => tracks.Find(track => track.Original.IsSameAttribute(original));

    /// <summary>Calls out the keys after one time, up to and with another.</summary>
    public void Call(float after, float upTo, Action<string>? listener)
    {
        if (listener is null) return;
        foreach (var (time, name) in calls)
            if (time > after && time <= upTo) listener(name);
    }

    /// <summary>What the keys say of one attribute.</summary>
    public sealed class Track(AttributeValue original)
    {
        readonly List<(float Time, AttributeValue Value, Curve Curve)> points = [];

        public AttributeValue Original { get; } = original;

        public void Add(float time, AttributeValue value, Curve curve)
        {
            if (points.Count == 0 && time > 0) points.Add((0, Original, curve));
            points.Add((time, value, curve));
        }

        public void Close(float seconds, Curve curve)
        {
            if (points[^1].Time < seconds) points.Add((seconds, Original, curve));
            else if (points.Count == 1) points.Add(points[0]);
        }

        public void Apply(float time, float weight = 1)
        {
            var all = CollectionsMarshal.AsSpan(points);
            var next = 1;
            while (next < all.Length - 1 && all[next].Time <= time) next++;
            ref readonly var from = ref all[next - 1];
            ref readonly var to = ref all[next];
            var share = time >= to.Time ? 1 : Math.Max(0, (time - from.Time) / (to.Time - from.Time));
            from.Value.Apply(to.Value, share >= 1 ? 1 : to.Curve(share), weight);
        }
    }
}
