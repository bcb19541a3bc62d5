/*
 * Keeps the idle time of the player in userStats.AfkSeconds and sends an event for idle minutes,
 * with the nearest active and visible zone. Any held input or a steered entity that moves sets
 * both marks to now; otherwise lastAction stays and measures the whole rest, while lastReport
 * moves on with each event. All times are whole seconds of play from the playtime repo, and Wake
 * starts both marks there, so earlier play doesn't count as rest.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Counts the seconds since the player last touched the game, and reports each full minute of them.</summary>
public sealed class PlaytimeAfkAnalyticsSystem(World world, IAnalytics analytics, UdPlaytimeRepo playtime, UdUserStatsRepo userStats, HeroesModel heroes) : GameSystem
{
    /// <summary>
    /// Compared with a squared length, so the input must be longer than 0.1; less is taken for a
    /// stick at rest.
    /// </summary>
    const float LeastInput = 0.01f; // squared

    readonly Filter steered = world.Filter.With<InputComponent>().Build();
    readonly Filter zones = world.Filter.With<UnitZoneComponent>().With<UnitZoneActiveMarker>().With<UnitZoneVisibleMarker>().Build();

    int lastAction, lastReport; // in seconds of play

    public override void Wake()
    {
        lastAction = lastReport = playtime.Seconds.Value;
        userStats.AfkSeconds.Value = 0;
    }

    public override void Update(float dt)
    {
        var now = playtime.Seconds.Value;
        if (IsPlayerActive()) lastAction = lastReport = now;
        // With a last action at 100, the event at 160 tells 1 minute and the one at 220 tells 2.
        // If the clock jumps from 160 to 290, one event tells 3, as 190 / 60 is cut to a whole
        // number.
        if (now - lastReport >= 60)
        {
            lastReport = now;
            analytics.Send(new PlaytimeAfkAnalyticsEvent((now - lastAction) / 60, FindNearestZone()));
        }

        userStats.AfkSeconds.Value = now - lastAction;
    }

    bool IsPlayerActive()
    {
        if (Input.IsAnythingHeld) return true;
        foreach (var entity in steered)
            if (entity.Get<InputComponent>().input.LengthSquared() > LeastInput)
                return true;
        return false;
    }

    string? FindNearestZone()
    {
        // Without a player in the location the event still goes out, only with no zone.
        if (heroes.LocationPlayerOrNone is not { } player) return null;

        string? nearest = null;
        var least = float.MaxValue;
        foreach (var entity in zones)
        {
            ref var zone = ref entity.Get<UnitZoneComponent>();
            var way = zone.position - player.Position;
            // Height is left out, so a zone on a hill counts by its distance on the ground.
            var distance = new Vector2(way.X, way.Z).LengthSquared();
            // The first zone is taken whatever its distance; after that an equal one replaces it
            // only if its key comes first.
            if (nearest is not null && (distance > least || (distance == least && !ComesFirst(zone.key, nearest)))) continue;
            (nearest, least) = (zone.key, distance);
        }

        return nearest;
    }

    /// <summary>Of two zones that are equally far away, always the same one is named.</summary>
    static bool ComesFirst(string key, string other) => key.Length <= other.Length && string.Compare(other, key, StringComparison.OrdinalIgnoreCase) <= 0;
}
