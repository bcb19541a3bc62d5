namespace Grellix.Domain;

/// <summary>When an event comes again: on one date, and every so many days before and after it.</summary>
[DDEObject]
public sealed class TimedEventDateDef
{
    [DDE("key"), DDEExternalKey(typeof(TimedEventDef))] public string key;
    /// <summary>Universal time, as "2026-01-02 12:00".</summary>
    [DDE("date")] public GameTime date;
    /// <summary>It comes again after so many days.</summary>
    [DDE("every_days")] public float everyDays;
}
