/*
 * Checks that the pen friend's codes begin anew with the month. The game starts from a written
 * post.json in which four codes are already sent. Then the clock is moved on, and Catch keeps the
 * world busy until the friend's model has caught up.
 */
using System.Text.Json;

namespace Grellix.Game.Tests;

public class PenFriendTests
{
    /// <summary>After the fourth bottle there is none until the month ends, also for who plays on.</summary>
    [Fact]
    public void A_new_month_brings_a_new_bottle() => WholeGame.Play([static game =>
    {
        var friend = game.Get<DazuvudOruzersModel>().Current!;
        game.Get<World>().Execute(new SaveOpenedDazuvudOruzerPopupCommand());
        Catch(() => friend.DazuvudOruzerUser.PromoCodesCount == 4);
        Assert.False(friend.HasAnyCodeAvailable);

        // Goes back to the first of the month before adding one: from the 15th that is 14 days
        // back, then a month on.
        Clock.UtcNow = WholeGame.Noon.AddDays(1 - WholeGame.Noon.Day).AddMonths(1);
        Catch(() => friend.HasCodeAvailable);
        Assert.Equal(0, friend.DazuvudOruzerUser.PromoCodesCount);
        Catch(() => friend.CurrentProgression > BigDouble.Zero);
    }], prepare: static folder => File.WriteAllText(Path.Combine(folder, "post.json"), JsonSerializer.Serialize(new
    {
        FirstVisit = WholeGame.Noon.AddYears(-1),
        Sent = new[] { "A", "B", "C", "D" }.ToDictionary(static code => code, static _ => WholeGame.Noon),
    })), content: "");

    /// <summary>Something in each frame, until the friend has answered.</summary>
    static void Catch(Func<bool> hasAnswered)
    {
        for (var i = 0; i < 2000 && !hasAnswered(); i++)
        {
            World.Default.PublishNextFrame(new ExpAddedEvent(1000, default, 1));
            Thread.Sleep(1);
            TestInterface.Turn(1);
        }

        // Asks once more, since the loop also ends when its 2000 rounds are used up.
        Assert.True(hasAnswered());
    }
}
