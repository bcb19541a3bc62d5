using System.Globalization;

namespace Grellix.Game;

/// <summary>Counts the rewarded scenes of a day, also across restarts. New ones come at midnight.</summary>
/// <param name="getNow">The clock of the game.</param>
sealed class ScenesOfToday(Func<DateTime> getNow)
{
    const int Most = 10;
    const string CountKey = "scenes_watched", DayKey = "scenes_day";

    (DateTime Day, string Text) today = (default, "");

    /// <summary>Asked in each frame.</summary>
    public bool AreLeft => Left > 0;

    public int Left => Math.Max(Most - Count, 0);

    int Count
    {
        get
        {
            var day = getNow().Date;
            if (day != today.Day) today = (day, day.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture));
            var order = string.CompareOrdinal(today.Text, Preferences.Get(DayKey, ""));
            if (order > 0) Preferences.Set(CountKey, 0);
            if (order != 0) Preferences.Set(DayKey, today.Text); // a clock that was put back gives no new ones, but the next day does
            return Preferences.Get(CountKey, 0);
        }
    }

    public void CountOne() => Preferences.Set(CountKey, Count + 1);
}
