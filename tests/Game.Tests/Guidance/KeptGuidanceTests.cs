namespace Grellix.Game.Tests;

/// <summary>Games that were left in the middle go on with what can be done there.</summary>
public sealed class KeptGuidanceTests
{
    [Theory]
    [InlineData("Frostcap", "SnowFlake")]
    [InlineData("Underroot", "CaveMoney")]
    public void Somebody_who_comes_back_is_told_what_his_land_is_about(string place, string currency) => WholeGame.Play(
    [
        game =>
        {
            var guidance = game.Get<GuidanceModel>();
            TestInterface.Turn(60);
            Assert.Equal(400, guidance.StepOf("Quest_9").Prices![CurrencyKeys.Money].ToDoubleUnsafe()); // the wardrobe, though 26,000 Coins are there
            for (var i = 0; i < 20 && guidance.Next is not null && guidance.Next.Currency != currency; i++)
            {
                World.Default.Execute(new FinishQuestCommand(guidance.Next.Part)); // what is done, and what was left behind
                TestInterface.Turn(5);
            }

            Assert.Equal(currency, guidance.Next?.Currency);
            if (place == "Underroot") Assert.Equal("Portal", guidance.Target?.Key);
        },
    ], content: "", beginning: new Beginning(KeptGame.Read(place)));
}
