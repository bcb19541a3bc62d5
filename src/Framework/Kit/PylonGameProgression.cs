/*
 * Reports level-ups and mission starts through PylonAnalytics, and leaves level and mission there
 * as extras so that later events carry them. SetLevel and the public LevelUp share one private
 * method and differ in their targets and parameters: SetLevel also addresses DeltaDna, LevelUp
 * only Firebase.
 */
using System.Globalization;

namespace Grellix.Framework;

/// <summary>Reports levels and missions to the publisher's kit, which also learns with each later event what level the player has.</summary>
public sealed class PylonGameProgression(IPylonKit kit, PylonAnalytics analytics) : IPylonGameProgression
{
    const string LevelKey = "pylonGameProgressionLevel";
    const string USER_LEVEL = "userLevel";

    public void SetLevel(int level) =>
        LevelUp(AnalyticsTargets.DeltaDna | AnalyticsTargets.Firebase, level, new Dictionary<string, object> { ["levelUpName"] = "NA", ["skinName"] = "NA" });

    public void LevelUp(int level, IReadOnlyDictionary<string, object>? additionalParams = null) =>
        LevelUp(AnalyticsTargets.Firebase, level, additionalParams ?? new Dictionary<string, object>());

    public void MissionStarted(int mission)
    {
        Log.Information($"PylonGameProgression::FirebaseEvents:MissionStarted: missionID={mission}");
        // Set before the event is logged, so that missionStarted itself already carries the
        // mission.
        analytics.SetExtra("missionID", mission);
        analytics.LogEvent("missionStarted", new Dictionary<string, object> { ["online"] = kit.IsConnected ? 1 : 0, ["isTutorial"] = false });
        analytics.SetUserProperties(new Dictionary<string, string> { [USER_LEVEL] = mission.ToString(CultureInfo.InvariantCulture) });
    }

    /// <summary>
    /// The extra is set before sending, so levelUp carries the new level unless the parameters
    /// bring their own userLevel. Levels aren't compared: a lower one replaces a higher one in the
    /// preferences.
    /// </summary>
    void LevelUp(AnalyticsTargets targets, int level, IReadOnlyDictionary<string, object> parameters)
    {
        Log.Information($"PylonGameProgression::FirebaseEvents:LevelUp: level={level}");
        Preferences.Set(LevelKey, level);
        analytics.SetExtra(USER_LEVEL, level);
        analytics.LogEvent(targets, "levelUp", parameters);
    }
}
