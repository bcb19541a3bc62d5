/*
 * Gives each achievement entry one bool, found under the child name "was_sent", which has to stay
 * the same for stored flags to be found.
 */
namespace Grellix.Domain;

/// <summary>The ad achievements, and which were reported.</summary>
public sealed class UdAdAchievementsRepo(UdArgs args) : UdRepo<AdAchievementData>(args, static args => new AdAchievementData(args));

public sealed class AdAchievementData : UdObject
{
    public readonly UdValue<bool> WasSent;

    public AdAchievementData(UdArgs args) : base(args) => WasSent = Child("was_sent");
}
