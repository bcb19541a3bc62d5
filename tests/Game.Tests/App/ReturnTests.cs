namespace Grellix.Game.Tests;

/// <summary>What somebody finds who comes back.</summary>
public class ReturnTests
{
    /// <summary>Five rows lie ready at the crabs' hut. Once a day is enough.</summary>
    [Theory]
    [InlineData(500000, true)]
    [InlineData(9000, false)]
    public void Whoever_is_rich_hears_what_he_could_buy(int coins, bool hears) => WholeGame.Play([_ =>
    {
        var said = new HashSet<string>();
        World.Default.Events<UINotificationMessageEventData>().Subscribe(new LifetimeController().Lifetime, news =>
        {
            foreach (var one in news) said.Add(one.messageKey);
        });
        for (var i = 0; i < 2; i++)
        {
            World.Default.InitiateFlow(default(TellOfUpgradesFlow)).Forget();
            TestInterface.Turn(3);
            Assert.Equal(hears && i == 0, said.Remove(UiConstants.Messages.UPGRADES_WAIT));
        }
    }], content: "", beginning: new Beginning().With("upgrades", 9).With("bot_shop", 1).Owning(coins, "Money"));

    [Theory]
    [InlineData(0, "Quest_Rocket_4_1_Secret")]
    [InlineData(10, "Quest_Rocket_4_1_Description")]
    public void The_list_keeps_the_secret_of_Underroot(int glowdust, string about) =>
        WholeGame.Play([_ => Assert.Equal(about, QuestGuide.AboutOf("Quest_Rocket_4_1"))], content: "", beginning: new Beginning().With("upgrades", 9).Owning(glowdust, "CaveMoney"));
}
