using System.Numerics;

namespace Grellix.Game;

/// <summary>A part of a place that has music of its own.</summary>
public sealed class MusicArea : LandArea
{
    /// <summary>Its key in the table.</summary>
    public string track = "";
}

/// <summary>Plays the music of the part that is seen, as soon as the player has stayed there for a while: who sells between two hunts hears no change. Elsewhere the usual one goes on.</summary>
public sealed class PlaceMusic : Script
{
    const float SecondsToStay = 15, Jump = 40;

    readonly List<MusicArea> areas = [];
    string playing = MusicKeys.Day;
    float secondsInOther;
    Vector3 lastSeen = new(float.PositiveInfinity);

    /// <summary>A page plays this tune of its own. With its end the music of the place returns.</summary>
    [field: ThreadStatic]
    public static string? Guest { get; set; }

    protected override void OnStarted() => areas.AddRange(Scenes.GetAll<MusicArea>(inactive: true));

    protected override void OnFrame()
    {
        if (Guest is { } guest)
        {
            if (playing != guest && App.Current.Container.TryGet<ISoundTrackService>(out var player)) player.PlayTrack(guest, 0);
            (playing, lastSeen) = (guest, new(float.PositiveInfinity));
            return;
        }

        if (Showing.IsViewAway || Camera.Main?.GroundAt(new Vector2(0.5f)) is not { } seen || !App.Current.Container.TryGet<ISoundTrackService>(out var music)) return;
        if (World.Default.Get<GameData>().IsPlayingGalaxySkirmora) return; // there its waves choose what is heard
        var track = MusicKeys.Day;
        foreach (var area in areas)
            if (area.Object.IsActiveInScene && area.Covers(seen)) track = area.track; // what is switched off is silent
        var hasJumped = !(Vector3.Distance(seen, lastSeen) < Jump); // through a door, or he has just begun there
        lastSeen = seen;
        secondsInOther = track == playing ? 0 : hasJumped ? SecondsToStay : secondsInOther + Clock.DeltaTime;
        if (secondsInOther < SecondsToStay) return;
        playing = track;
        music.PlayTrack(track, 0);
    }
}
