/*
 * Plays three runs, each from the bytes that the one before saved, and compares the analytics
 * events of each run with those expected. The event may appear only in the run in which the
 * property reaches its value.
 */
using System.Buffers;
using Grellix.Framework.Tests;

namespace Grellix.Domain.Tests;

public sealed class AchievementTests
{
    [Fact]
    public void An_achievement_is_reported_when_its_property_gets_there_and_not_again_at_the_next_start()
    {
        var saved = Play([0x80], 1);
        saved = Play(saved, 1, "achievement_done achievement=busy achievement_step=3");
        Play(saved, 5);

        static byte[] Play(byte[] save, int caught, params string[] expected)
        {
            using var game = new TestApp<GameData>(static args => new GameData(args), save);
            var sent = new SentEvents();
            game.Provide<IAnalytics>(sent.Analytics);
            game.Provide(new LookupCollection<AchievementDef>([new AchievementDef { key = "busy", property = "Units_Catched", value = 2, step = 3 }], static def => def.key));
            // The model is wanted for its effect, not its result: it needs the analytics and
            // definitions provided above and must exist before the property changes.
            game.Get<AchievementsModel>();
            // The total goes 1, 2, 7 against a wanted value of 2, so only the second run gets
            // there.
            game.Execute(new IncrementGamePropertyIntCommand(GameProperties.Ints.UnitsCatched, caught));
            game.Execute(new SyncGamePropertiesCommand());
            Assert.Equal(expected, sent.All);
            var bytes = new ArrayBufferWriter<byte>();
            UdRoot.Serialize(game.Saved, bytes);
            return bytes.WrittenSpan.ToArray();
        }
    }
}
