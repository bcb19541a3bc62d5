using System.Numerics;

namespace Grellix.Game;

/// <summary>A part of a place that has music of its own.</summary>
public sealed class MusicArea : Script
{
    /// <summary>Its key in the table.</summary>
    public string track = "";

    /// <summary>Of the land around its object.</summary>
    public float width, depth;

    /// <summary>A part of the place that is switched off is silent.</summary>
    internal bool Covers(Vector3 point) => Object.IsActiveInScene &&
        MathF.Abs(point.X - Transform.Position.X) <= width / 2 && MathF.Abs(point.Z - Transform.Position.Z) <= depth / 2;
}

/// <summary>Plays the music of the part that is seen, as soon as the player has stayed there for a moment. Elsewhere the usual one goes on.</summary>
public sealed class PlaceMusic : Script
{
    const float SecondsToStay = 3;

    readonly List<MusicArea> areas = [];
    string playing = MusicKeys.Day;
    float secondsInOther = SecondsToStay; // who begins there hears it at once

    /// <summary>A page plays this tune of its own. With its end the music of the place returns.</summary>
    [field: ThreadStatic]
    public static string? Guest { get; set; }

    protected override void OnStarted() => areas.AddRange(Scenes.GetAll<MusicArea>(inactive: true));

    protected override void OnFrame()
    {
        if (Guest is { } guest)
        {
            if (playing != guest && App.Current.Container.TryGet<ISoundTrackService>(out var player)) player.PlayTrack(guest, 0);
            (playing, secondsInOther) = (guest, SecondsToStay);
            return;
        }

        if (Showing.IsViewAway || Camera.Main?.GroundAt(new Vector2(0.5f)) is not { } seen || !App.Current.Container.TryGet<ISoundTrackService>(out var music)) return;
        if (World.Default.Get<GameData>().IsPlayingGalaxySkirmora) return; // there its waves choose what is heard
        var track = MusicKeys.Day;
        foreach (var area in areas)
            if (area.Covers(seen)) track = area.track;
        secondsInOther = track == playing ? 0 : secondsInOther + Clock.DeltaTime;
        if (secondsInOther < SecondsToStay) return;
        playing = track;
        music.PlayTrack(track, 0);
    }
}
