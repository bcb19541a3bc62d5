using System.Runtime.InteropServices;

namespace Grellix.Engine;

/// <summary>Chooses among clips by flags, numbers and triggers, and plays them.</summary>
/// <remarks>On a scene object it runs by itself. An interface element has one of its own and moves it in each frame.</remarks>
[OncePerObject]
public sealed class Animator : Script
{
    public List<Clip> clips = [];

    /// <summary>The names of the layers, if their order matters. The first one is for clips that name none.</summary>
    public string[] layers = [];

    public float speed = 1;

    /// <summary>Goes on while the game is paused.</summary>
    public bool unscaled;

    /// <summary>Calls out the keys of its clips.</summary>
    public bool notifies = true;

    readonly Dictionary<string, float> values = [];
    readonly List<Layer> all = [];
    readonly List<Channel> channels = [];
    HashSet<string> triggers = [], firing = [];
    int changes;
    bool isReady, isPosed;

    /// <summary>Nothing moves until a flag, number or trigger is set.</summary>
    public bool IsAtRest => triggers.Count == 0 && all.TrueForAll(static layer => layer.IsAtRest);

    /// <summary>Hears the keys with "notify".</summary>
    public event Action<string>? Notified;

    public void SetFlag(string name, bool value) => SetNumber(name, value ? 1 : 0);

    public bool GetFlag(string name) => GetNumber(name) != 0;

    public void SetNumber(string name, float value)
    {
        ref var current = ref CollectionsMarshal.GetValueRefOrAddDefault(values, name, out _);
        if (current == value) return;
        current = value;
        changes++;
    }

    public float GetNumber(string name) => values.GetValueOrDefault(name);

    /// <summary>Starts the clip that waits for it. One that nobody waits for is forgotten.</summary>
    public void SetTrigger(string name) => triggers.Add(name);

    public void ResetTrigger(string name) => triggers.Remove(name);

    /// <summary>Breaks off the clip that this trigger has started. Nothing of it fades.</summary>
    public void End(string trigger)
    {
        triggers.Remove(trigger);
        foreach (var layer in all) layer.End(trigger);
    }

    /// <summary>Plays a clip from its beginning, whatever it waits for.</summary>
    public void Play(string clip)
    {
        GetReady();
        foreach (var layer in all)
            if (layer.Find(clip) is { } found)
            {
                layer.Begin(found, isOnce: true);
                return;
            }

        Log.Warning($"The animator of '{Object}' has no clip '{clip}'");
    }

    /// <summary>The seconds of a clip, or 0 if there is none of this name.</summary>
    public float LengthOf(string clip)
    {
        GetReady();
        foreach (var layer in all)
            if (layer.Find(clip) is { } found) return found.Keys.Seconds;
        return 0;
    }

    /// <summary>The place of a layer in their order, or -1.</summary>
    public int IndexOfLayer(string name)
    {
        GetReady();
        return all.FindIndex(layer => layer.Name == name);
    }

    /// <summary>How much a layer covers those below it, from 0 to 1. Not every look has all layers: one that isn't there is left out.</summary>
    public void SetWeight(int layer, float weight)
    {
        GetReady();
        if (layer >= 0 && layer < all.Count) all[layer].Weight = Math.Clamp(weight, 0, 1);
    }

    public float GetWeight(int layer)
    {
        GetReady();
        return layer >= 0 && layer < all.Count ? all[layer].Weight : 0;
    }

    /// <summary>Forgets all flags, numbers and triggers. Everything is as in the template again.</summary>
    public void Rewind()
    {
        values.Clear();
        changes++;
        triggers.Clear();
        foreach (var layer in all) layer.Rewind();
        foreach (var channel in channels) channel.PutBack();
    }

    /// <summary>Goes on by these seconds.</summary>
    public void Move(float seconds)
    {
        GetReady();
        (triggers, firing) = (firing, triggers);
        foreach (var layer in all)
        {
            if (layer.SeenChanges != changes)
            {
                layer.SeenChanges = changes;
                layer.Choose(values);
            }

            layer.Move(seconds * speed, firing, values, notifies ? Notified : null);
        }

        firing.Clear();
        var isPosing = false;
        foreach (var layer in all) isPosing |= !layer.IsIdle;

        if (isPosing || isPosed)
            for (var i = 0; i < channels.Count; i++) channels[i].Pose(all, i);
        isPosed = isPosing;
    }

    protected override void OnEnabled() =>
        Frame.On(FrameStep.Motion, EnabledLifetime, () => Move(unscaled ? Clock.UnscaledDeltaTime : Clock.DeltaTime));

    protected override void OnRestored() => Rewind();

    void GetReady()
    {
        if (isReady) return;
        isReady = true;
        foreach (var name in layers) all.Add(new Layer(name));
        if (all.Count == 0) all.Add(new Layer(""));
        foreach (var clip in clips)
        {
            var layer = clip.layer.Length == 0 ? all[0] : all.Find(one => one.Name == clip.layer);
            if (layer is null) all.Add(layer = new Layer(clip.layer));
            var playable = new Playable(clip);
            layer.Clips.Add(playable);
            foreach (var track in playable.Keys.Tracks)
                if (!channels.Exists(channel => channel.Original.IsSameAttribute(track.Original))) channels.Add(new Channel(track.Original));
        }

        foreach (var layer in all)
            foreach (var clip in layer.Clips)
                clip.Tracks = [.. channels.Select(channel => clip.Keys.Find(channel.Original))];
    }

    sealed class Playable(Clip clip)
    {
        public readonly Clip Clip = clip;
        public readonly ClipTracks Keys = new(clip.keys, clip.seconds, clip.curve, clip.end);

        /// <summary>By the number of the channel.</summary>
        public ClipTracks.Track?[] Tracks = [];
    }

    /// <summary>One attribute that any clip animates.</summary>
    sealed class Channel(AttributeValue original)
    {
        bool isMoved;

        public AttributeValue Original { get; } = original;

        public void Pose(List<Layer> layers, int number)
        {
            var wasMoved = isMoved;
            isMoved = false;
            foreach (var layer in layers)
            {
                if (layer.Weight == 0) continue;
                var share = layer.FadeShare;
                var current = layer.IsResting ? null : layer.Current?.Tracks[number];
                if (share < 1 && layer.Last?.Tracks[number] is { } last) Write(last, layer.LastTime, current is null ? layer.Weight * (1 - share) : layer.Weight);
                if (current is not null) Write(current, layer.Time, layer.Weight * share);
            }

            if (wasMoved && !isMoved) PutBack();
        }

        public void PutBack()
        {
            isMoved = false;
            Original.Apply(Original, 0);
        }

        void Write(ClipTracks.Track track, float time, float weight)
        {
            if (!isMoved && weight < 1) PutBack();
            isMoved = true;
            track.Apply(time, weight);
        }
    }

    sealed class Layer(string name)
    {
        readonly List<Playable> clips = [];
        Playable? chosen, chosenAtBegin;
        float fading;
        bool isOnce, isFresh;

        public string Name { get; } = name;

        /// <summary>How often some value had changed when the clip was chosen.</summary>
        public int SeenChanges { get; set; } = -1;

        public List<Playable> Clips => clips;

        public float Weight { get; set; } = 1;

        public Playable? Current { get; private set; }

        public float Time { get; private set; }

        /// <summary>The clip before, which stands still while the current one takes over.</summary>
        public Playable? Last { get; private set; }

        public float LastTime { get; private set; }

        public float FadeShare => Last is null ? 1 : fading / (Current?.Clip.fade ?? Last.Clip.fade);

        /// <summary>The clip is over and leaves everything as in the template, so others may move it.</summary>
        public bool IsResting { get; private set; }

        public bool IsAtRest => Last is null && (Current is null || IsOver);

        /// <summary>No clip says anything of any attribute.</summary>
        public bool IsIdle => Last is null && (Current is null || IsResting);

        bool IsOver => Current is { Clip.loop: false } && Time >= Current.Keys.Seconds;

        public Playable? Find(string clip) => clips.Find(one => one.Clip.name == clip);

        public void Begin(Playable? clip, bool isOnce)
        {
            (Last, LastTime, fading) = (IsResting ? null : Current, Time, 0);
            if ((clip ?? Last)?.Clip.fade is null or <= 0) Last = null;
            (Current, Time, this.isOnce, isFresh, IsResting) = (clip, 0, isOnce, true, false);
            chosenAtBegin = null;
        }

        public void End(string trigger)
        {
            if (isOnce && Current?.Clip.on == trigger) (Current, isOnce) = (null, false);
        }

        public void Rewind()
        {
            Last = Current = chosenAtBegin = null;
            IsResting = isOnce = false;
        }

        /// <summary>Finds the clip that runs while no trigger has started another. It stays the same until some value changes.</summary>
        public void Choose(Dictionary<string, float> values)
        {
            chosen = null;
            foreach (var clip in clips)
                if (clip.Clip.@while is { } condition ? condition.Holds(values) : clip.Clip.on.Length == 0) chosen = clip;
        }

        public void Move(float seconds, HashSet<string> triggers, Dictionary<string, float> values, Action<string>? listener)
        {
            Playable? triggered = null;
            if (triggers.Count > 0)
                foreach (var clip in clips)
                    if (clip.Clip.on.Length > 0 && triggers.Contains(clip.Clip.on)) triggered = clip;

            if (triggered is not null) Begin(triggered, isOnce: true);
            else if (isOnce ? IsDone(chosen) : Current != chosen) Begin(chosen, isOnce: false);
            if (isFresh) chosenAtBegin = chosen;

            if (Last is not null && !isFresh)
            {
                fading += seconds;
                if (FadeShare >= 1) Last = null;
            }

            if (Current is not null && !IsResting) Advance(Current, seconds, values, listener);
            isFresh = false;
        }

        /// <summary>A clip that was triggered gives way when it is over, or later, if it keeps its last pose: when another one is chosen.</summary>
        bool IsDone(Playable? chosen) =>
            IsOver && !Current!.Keys.KeepsEnd || (IsOver || Current is null or { Clip.loop: true }) && !isFresh && chosen != chosenAtBegin;

        void Advance(Playable clip, float seconds, Dictionary<string, float> values, Action<string>? listener)
        {
            var length = clip.Keys.Seconds;
            var before = isFresh ? -1 : Time;
            if (!isFresh) Time += clip.Clip.speedBy.Length > 0 ? seconds * values.GetValueOrDefault(clip.Clip.speedBy) : seconds;
            if (clip.Clip.loop && length > 0 && Time >= length)
            {
                clip.Keys.Call(before, length, listener);
                Time %= length;
                before = -1;
            }

            Time = Math.Clamp(Time, 0, length);
            clip.Keys.Call(before, Time, listener);
            IsResting = IsOver && !clip.Keys.KeepsEnd;
        }
    }
}
