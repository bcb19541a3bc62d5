/*
 * Plays one save through four runs of a test app and checks which ad milestones each run reports.
 * The local function Play starts an app from the bytes it is given, publishes impressions, turns
 * frames, compares the events sent and returns the new save. Each run builds a new app, so only
 * these bytes can tell it what was reported before, and the runs must stay in this order.
 */
using System.Buffers;
using Grellix.Framework.Tests;

namespace Grellix.Domain.Tests;

public class AdAchievementTests
{
    [Fact]
    public void Each_milestone_is_reported_once_in_the_life_of_a_save()
    {
        // Only the impression and eCPM definitions need 2 impressions, and eCPM also 150. The one
        // named "missed" has -1 as its time, so no run may report it.
        var defs = Enum.GetValues<AdAchievementType>().Select(static type => new AdAchievementDef
        {
            key = $"{type}",
            achievementType = type,
            parameterValue = "5",
            timeFromStart = float.MaxValue,
            impressions = type is AdAchievementType.Ecpm or AdAchievementType.Impressions ? 2 : 0,
            ecpm = type == AdAchievementType.Ecpm ? 150 : 0,
        }).Append(new AdAchievementDef { key = "missed", achievementType = AdAchievementType.Revenue, timeFromStart = -1 }).ToList();

        var saved = Play([0x80], impressions: 1, revenue: 0.1, "Ad Revenue=> 5$", "Play Time=> 5", "Ad Revenue 1st day=> 5$", "Ad Impressions 1st day=> 5", "Play Time 1st day=> 5");
        // Two impressions are reached, but 0.2 $ for 2 is an eCPM of 100, below 150; the next run
        // brings it to about 167.
        saved = Play(saved, impressions: 1, revenue: 0.1, "Ad Impressions=> 5");
        saved = Play(saved, impressions: 1, revenue: 0.3, "eCPM=> 5$"); // 0.5 $ for 3
        Play(saved, impressions: 5, revenue: 1);

        byte[] Play(byte[] save, int impressions, double revenue, params string[] expected)
        {
            using var started = new TestApp<GameData>(static args => new GameData(args), save);
            var sent = new SentEvents();
            started.Provide<IAnalytics>(sent.Analytics);
            started.Provide(new LookupCollection<AdAchievementDef>(defs, static def => def.key));
            started.Get<AdAchievementsModel>();
            started.Execute(new InitialConfigureAdAchievementsCommand());
            var group = new SystemGroup();
            group.Add(started.Get<AdAchievementSystem>());
            World.Default.AddGroup(1, group);
            for (var i = 0; i < impressions; i++) World.Default.PublishNextFrame(new AdImpressionEvent(AdType.Interstitial, null, "", "", "", revenue));
            for (var i = 0; i < 5; i++) Frame.Turn(0.1);
            // World.Default outlives the run, so a group left in it would hear the next run's
            // impressions too.
            World.Default.RemoveGroup(group);

            Assert.Equal(expected, sent.All.Where(static one => one.StartsWith("impressionAch")).Select(static one => one[(one.IndexOf(' ') + 1)..]));
            var bytes = new ArrayBufferWriter<byte>();
            UdRoot.Serialize(started.Saved, bytes);
            return bytes.WrittenSpan.ToArray();
        }
    }
}
