namespace Grellix.Game.Tests;

/// <summary>Those who carry what the rocket lacks, hunted with the cheap levels that one has when their quest begins.</summary>
public class ThiefPaceTests
{
    /// <param name="thief">Whom the quest wants.</param>
    /// <param name="secondsPerLook">From one look of the player to the next.</param>
    /// <param name="minutes">So long he takes at most, with the way there.</param>
    [Theory]
    [InlineData("magpie", 6, 5)]
    [InlineData("lamp_magpie", 6, 5)]
    [InlineData("lamp_magpie", 0, 2)]
    public void Three_thieves_are_caught_in_time(string thief, double secondsPerLook, int minutes)
    {
        var beginning = new Beginning().BehindEastGate().After("Quest_0_1").Owning(50, CurrencyKeys.Money).With("upgrades", 7).With("black_market", 3).With("spring", 2).With("burrow", 1);
        if (thief == "magpie") beginning.Doing("Quest_Rocket_1_1");
        else beginning.After("Quest_Rocket_1_1").After("Quest_Rocket_1").Doing("Quest_Rocket_2_0");
        WholeGame.Play(
        [
            game =>
            {
                var player = new SimulatedPlayer(game) { IsClumsy = secondsPerLook > 0, SecondsPerLook = secondsPerLook, Stretch = ["cocoon"] };
                var (kind, seconds) = (game.Get<UnitsModel>().Get(thief), 0);
                for (; seconds <= minutes * 60 && kind.CaughtCount < 3; seconds += 5) player.Play(5);
                Assert.InRange(seconds, 0, minutes * 60);
            },
        ], content: "", beginning: beginning);
    }
}
