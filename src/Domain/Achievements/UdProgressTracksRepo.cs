namespace Grellix.Domain;

/// <summary>The progress tracks that were already reported, so that each is reported once.</summary>
public sealed class UdProgressTracksRepo : UdObject
{
    public readonly UdDict<ProgressTrackData> ProgressTracks;

    public UdProgressTracksRepo(UdArgs args) : base(args)
    {
        ProgressTracks = new(Child("progress_tracks"), static args => new ProgressTrackData(args));
    }

    public void AddTraced(string key) => ProgressTracks.GetOrCreate(key, out _);

    public bool IsTraced(string key) => ProgressTracks.ContainsKey(key);
}
