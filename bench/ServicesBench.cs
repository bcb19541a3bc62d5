/*
 * Checks that AdAchievementSystem does no more work once its 100 milestones are reported.
 * CountingTime stands in for the clock and counts each reading of Now, which shows how many
 * milestones an update looks at. The first update has to look at all of them, the later ones at
 * none.
 */
namespace Grellix.Bench;

static class ServicesBench
{
    public static void Run()
    {
        using var game = new TestApp<GameData>(static args => new GameData(args));
        var asked = 0;
        game.Provide<ITimeService>(new CountingTime(() => asked++));
        game.Provide(new LookupCollection<AdAchievementDef>(
            [.. Enumerable.Range(0, 100).Select(static i => new AdAchievementDef { key = $"Milestone{i}", timeFromStart = float.MaxValue })], static def => def.key));
        game.Execute(new InitialConfigureAdAchievementsCommand());
        var system = game.Get<AdAchievementSystem>();
        system.Wake();
        system.Update(0.1f);
        // Without this a system that never looked at its milestones would pass both checks below.
        if (asked != 100) throw new InvalidOperationException("Not all milestones were reached");

        asked = 0;
        Measure.AtMost(0, Measure.Bytes(() => system.Update(0.1f)), "bytes a frame once all 100 milestones of adverts are reported");
        Measure.AtMost(0, asked, "milestones looked at for it");
    }

    /// <summary>
    /// Only Now is counted. The other members give fixed answers, so a reading through them would
    /// go unnoticed.
    /// </summary>
    sealed class CountingTime(Action count) : ITimeService
    {
        public GameTime Now
        {
            get
            {
                count();
                return default;
            }
        }

        public GameTime Tomorrow => default;

        public GameTime Yesterday => default;

        public TimeSpan CheatOffset => default;

        public bool InPast(GameTime time) => false;

        public bool InFuture(GameTime time) => false;

        public int TotalDays(GameTime time) => 0;
    }
}
