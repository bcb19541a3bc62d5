/*
 * Compares two numbers with those of the update before: how many events are active, GalaxySkirmora
 * apart, and the player's place on the first active leaderboard. More events or a smaller place
 * each play a sound.
 */
namespace Grellix.Game;

static partial class SoundKeys
{
    public const string FeastBegins = "Feast_Begins", NewPlace = "New_Place";
}

/// <summary>One hears that a feast begins, and that a rival was overtaken.</summary>
public sealed class EventSoundSystem(TimedEventsModel events, TimedEventLeaderboardsModel leaderboards, ISoundEffectService sounds) : GameSystem
{
    int feasts, place;

    /// <summary>
    /// Feasts that already run are counted here, so they stay silent.
    /// </summary>
    public override void Wake() => (feasts, place) = (CountFeasts(), 0);

    public override void Update(float dt)
    {
        var (feastsBefore, placeBefore) = (feasts, place);
        (feasts, place) = (CountFeasts(), FindPlace());
        if (feasts > feastsBefore) sounds.PlayOneShot(SoundKeys.FeastBegins);
        // From 5 to 4 it sounds. From 0 to 4 it doesn't, nor from 4 to 0, when no board is active
        // any more.
        if (place > 0 && place < placeBefore) sounds.PlayOneShot(SoundKeys.NewPlace);
    }

    int CountFeasts()
    {
        var count = 0;
        foreach (var timedEvent in events.Values)
            if (timedEvent is { IsActive: true, Type: not TimedEventType.GalaxySkirmora })
                count++;
        return count;
    }

    /// <summary>0 while there is none.</summary>
    int FindPlace()
    {
        foreach (var board in leaderboards.Values)
            if (board.TimedEventModel.IsActive)
                return board.PlayerRatingPosition;
        return 0;
    }
}
