/*
 * Records mute and unmute calls, in order, as "off" and "on", while playing or stopping a track
 * leaves no trace.
 */
namespace Grellix.Tests;

/// <summary>Notes when the music is switched.</summary>
sealed class TestMusic : ISoundTrackService
{
    public List<string> Changes { get; } = [];

    public void PlayTrack(string key)
    {
    }

    public void PlayTrack(string key, int trackIndex)
    {
    }

    public void StopTrack(string key)
    {
    }

    public void Mute() => Changes.Add("off");

    public void Unmute() => Changes.Add("on");
}
