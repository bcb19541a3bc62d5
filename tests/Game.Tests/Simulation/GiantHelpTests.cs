namespace Grellix.Game.Tests;

public sealed class GiantHelpTests
{
    /// <summary>Without it nobody holds a King. Whoever has taken it gets other things as well, until the last wave before him.</summary>
    [Theory]
    [InlineData(1, 0, true)]
    [InlineData(3, 0, false)]
    [InlineData(3, 2, true)]
    public void Each_choice_offers_Group_hug_as_long_as_it_decides(int level, int wave, bool isSure) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        var run = place.App.Get<MinigamesModel>().Get("Planet_Foam");
        place.App.Write(data => data.Upgrades.Lookup.GetOrCreate("Group_Attack_Minigame", out _).Lvl.Value = level);
        place.App.Write(_ => run.Data.WaveIndex.Value = wave);
        var count = 0;
        for (var i = 0; i < 50; i++)
        {
            Clock.UtcNow = Clock.UtcNow.AddMilliseconds(17);
            run.GenerateRandomUpgradeParameters();
            Assert.Equal(3, run.RandomUpgradeParameters!.Distinct().Count());
            if (run.RandomUpgradeParameters!.Contains(HeroParameter.RodsGroup)) count++;
        }

        Assert.Equal(isSure, count == 50);
    });
}
