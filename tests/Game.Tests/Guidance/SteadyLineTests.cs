using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>The line at the top stays with its goal until that is reached.</summary>
public sealed class SteadyLineTests
{
    /// <summary>Meanwhile he buys the horn, gets rich, and comes by everything that he could pay.</summary>
    [Fact]
    public void Whoever_is_out_for_Magpies_is_called_to_no_price() => WholeGame.Play([static game =>
    {
        var (guidance, hero) = (game.Get<GuidanceModel>(), game.Get<HeroesModel>().LocationPlayer);
        TestInterface.Turn(60);
        for (var i = 0; i < 5; i++) World.Default.Execute(new PutCargoToHeroCommand(hero.Guid, "fog_magpie", default, null));
        Go(game, 200, 0);
        foreach (var (currency, amount) in new[] { (CurrencyKeys.Money, 2000), (CurrencyKeys.Money, 10000), ("SnowFlake", 700) })
        {
            using (game.App.UserDataService.Root.BeginTransactionScope())
            {
                game.Data.Upgrades.Lookup.GetOrCreate("First_Horn", out _).Lvl.Value = 1;
                game.Data.Currencies.Lookup.GetOrCreate(currency, out _).AddAmount(amount);
            }

            TestInterface.Turn(60);
            Assert.Equal(("Quest_Rocket_2_1", StepKind.Hunt), (guidance.Own!.Part, guidance.Own.Kind));
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("third/Steps")));

    /// <summary>He follows the rocket as a whole, and other parts of it live nearer.</summary>
    [Fact]
    public void What_he_has_got_for_the_rocket_comes_home_before_the_next_part() => WholeGame.Play([static game =>
    {
        var (guidance, hero) = (game.Get<GuidanceModel>(), game.Get<HeroesModel>().LocationPlayer);
        World.Default.Execute(new FinishQuestCommand("Quest_10"));
        Go(game, 200, 0);
        Assert.Equal(("Quest_Rocket_2_0", StepKind.Hunt), (guidance.Own!.Part, guidance.Own.Kind));
        for (var i = 0; i < 3; i++) World.Default.Execute(new PutCargoToHeroCommand(hero.Guid, "lamp_magpie", default, null));
        foreach (var (east, north) in new[] { (200f, 0f), (150f, 0f), (80f, 100f) })
        {
            Go(game, east, north);
            Assert.Equal(("Quest_Rocket_2_0", StepKind.HandIn), (guidance.Own!.Part, guidance.Own.Kind));
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")));

    static void Go(WholeGame game, float east, float north)
    {
        var hero = game.Get<HeroesModel>().LocationPlayer;
        World.Default.System<TeleportSystem>().TeleportHero("", hero.Guid, new Vector3(east, 0, north), ref hero.entity);
        TestInterface.Turn(60);
    }
}
