/*
 * Plays whole games and checks that the statistics, boost and shop pages show the numbers the
 * models hold. Each test hands WholeGame.Play one step, in most cases with a Beginning that sets
 * what is owned at the start. A step opens a page by a flow or through NavigatorRoutes, turns
 * frames so that it can be built, and only then searches the layers of ScreenLayers. The first
 * test opens no page: it recomputes boost values from the details that are meant to explain them.
 */
using Grellix.Engine.Templates;

namespace Grellix.Game.Tests;

public class StatsTests
{
    [Fact]
    public void What_a_value_is_made_of_gives_the_value() => WholeGame.Play([static game =>
    {
        using (game.App.UserDataService.Root.BeginTransactionScope())
            foreach (var building in game.Get<ConstructionsModel>().AllValues)
                building.Data.Lvl.Value = 3;
        World.Default.Execute(new CreateConfiguredBotCommand("catcher", "bot_catcher")); // the first one waits until the player looks

        var several = 0;
        foreach (var hero in game.Get<HeroesModel>().LocationHeroes)
            foreach (var parameter in Enum.GetValues<HeroParameter>())
                Check(hero.GetParameterValue(parameter), hero.TaggedBoosts.CreateDetails(parameter, BoostTag.None), parameter.GetBoostOutputType());
        foreach (var mine in game.Get<MinesModel>().Values)
            foreach (var parameter in Enum.GetValues<MineParameter>())
                Check(mine.Boosts.GetValue(parameter), mine.Boosts.CreateDetails(parameter), mine.Boosts.GetOutputType(parameter));
        // Without another hero the loop above would have covered the player's boosts alone.
        Assert.Contains(game.Get<HeroesModel>().LocationHeroes, static hero => !hero.IsPlayer);
        // A value with a single source says little about how sources combine, so more than six
        // must have two or more.
        Assert.True(several > 6, $"{several}");

        // Rebuilds a value from its items, sums before factors. AdditivePercent items are pooled
        // into one factor, so 10% and 20% give 1.3, while MultiplicativePercent items compound:
        // 1.1 * 1.2 = 1.32.
        void Check(BigDouble value, BoostDetails details, BoostOutputType type)
        {
            var items = details.Enumerate().ToList();
            if (items.Count > 1) several++;
            // A share is counted from 1, which is taken off at the end: an additive 0.2 and a
            // factor of 1.5 give 1.2 * 1.5 - 1 = 0.8.
            var sum = type == BoostOutputType.Percent ? BigDouble.Zero + 1 : BigDouble.Zero;
            foreach (var item in Of(items, BoostType.Additive)) sum += item;
            foreach (var item in Of(items, BoostType.Multiplicative)) sum *= item;
            sum *= Of(items, BoostType.AdditivePercent).Aggregate((BigDouble)1, static (all, one) => all + one);
            foreach (var item in Of(items, BoostType.MultiplicativePercent)) sum *= 1 + item;
            if (type == BoostOutputType.Percent) sum -= 1;
            // The margin grows with the value, to 0.101 at 1000, and the fixed 0.001 leaves some
            // room at zero.
            Assert.Equal(value.ToFloatUnsafe(), sum.ToFloatUnsafe(), Math.Abs(value.ToFloatUnsafe()) * 1e-4f + 0.001f);
        }
    }], content: "", beginning: new Beginning().With(static data => data.Upgrades.Lookup.GetOrCreate("Bot_Catchers", out _).Lvl.Value = 1));

    [Fact]
    public void A_level_bought_meanwhile_changes_the_number_and_nothing_else() => WholeGame.Play([static game =>
    {
        game.Get<World>().InitiateFlow(new OpenStatsFlow()).Forget();
        Turn();
        var row = Find("CargoCapacity");
        Assert.NotNull(ScreenLayers.Find("10 pieces"));
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<ConstructionsModel>().Get("upgrades").Data.Lvl.Value = 3;
        Turn();
        Assert.Null(ScreenLayers.Find("10 pieces"));
        // This asks for the same instance, so a page that rebuilt its rows for the new level would
        // fail even if it looked the same.
        Assert.Same(row, Find("CargoCapacity"));
    }], content: "");

    /// <summary>Perks of all rarities have one name, and extra Coins are a share, though they add up like a number.</summary>
    [Fact]
    public void Each_source_has_one_row_and_nothing_comes_more_often_than_always() => WholeGame.Play([static game =>
    {
        var navigator = game.App.Navigator!;
        var hero = game.Get<HeroesModel>().LocationPlayer;
        NavigatorRoutes.PushBoostDetailsMenu(navigator, "STAT_UnitCostPercent", hero.TaggedBoosts.CreateDetails(HeroParameter.UnitCostPercent, BoostTag.None), BoostOutputType.Percent).Forget();
        Turn();
        Assert.NotNull(ScreenLayers.Find("+256%"));
        // Both purchases share one row, and their shares multiply: 1.20 * 1.15 = 1.38.
        Assert.Equal((1, 1), (CountShown("Bought for Gems"), CountShown("+38%"))); // 20% beside a bigger load, and 15%
        NavigatorRoutes.PushHeroSkinItemMenu(navigator, "Skin_Paper_lantern").Forget();
        Turn();
        Assert.NotNull(ScreenLayers.Find("+20%"));
        // The surplus over 100% stays in the model's value, and Whole turns 1.25 into 1.
        Assert.Equal((1.25f, 1), (hero.DoubleResourceChance.ToFloatUnsafe(), HeroParameter.DoubleResourceChance.Whole(hero.DoubleResourceChance)));
    }], content: "", beginning: new Beginning().With(static data =>
    {
        foreach (var (perk, level) in new[] { ("Perk_Sale_Common", 4), ("Perk_Sale_Rare", 12), ("Perk_Luck_Epic", 5), ("Power_Load", 2), ("Power_Coins", 1) }) data.Upgrades.Lookup.GetOrCreate(perk, out _).Lvl.Value = level;
    }));

    /// <summary>18% for all he catches, and 24% more Coins. The hold is the nest's, as everybody has it.</summary>
    [Fact]
    public void Pay_has_one_line_and_what_everybody_has_none() => WholeGame.Play([static game =>
    {
        Turn();
        NavigatorRoutes.PushStatsMenu(game.App.Navigator!).Forget();
        Turn();
        // The shares multiply, 1.18 * 1.24 = 1.4632, where adding them would give 1.42. Finding
        // this also proves that the page is open, or the two absent texts below would mean
        // nothing.
        Assert.NotNull(ScreenLayers.Find("×1.46"));
        Assert.Null(ScreenLayers.Find("More Coins"));
        Assert.Null(ScreenLayers.Find("Prey you hold"));
    }], content: "", beginning: new Beginning().WithUpgrade("Perk_Sale_Rare", 1).WithUpgrade("Coin_Pay", 2));

    /// <summary>Double pay comes from a perk, and from what Gems have bought. A level for Gems adds 15% to the pay, and 15 to the chance.</summary>
    [Fact]
    public void Pay_and_chances_are_the_same_on_all_pages() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        var hero = game.Get<HeroesModel>().LocationPlayer;
        var (chance, pay) = (hero.DoubleResourceChance.ToDoubleUnsafe() * 100, (1 + hero.GetParameterValue(HeroParameter.UnitCostPercent)) * (1 + hero.GetParameterValue(HeroParameter.BonusMoneyPercent)));
        // At 84 or less, the chance after one more level, 15 points higher, stays below 100%.
        Assert.InRange(chance, 31, 84);
        string[] both = [$"{chance:0}%", $"×{BigString.ToString(pay)}"];
        Check(new OpenStatsFlow(), both);
        // A level adds points to the chance but multiplies the pay: 40% becomes 55%, and ×1.46
        // becomes about ×1.68.
        Check(new OpenGemsMenuFlow(), [both[0], $"{chance + 15:0}%", $"×{BigString.ToString(pay * 1.15)}"]);
        Check(new OpenMedalShopFlow("medal_shop", "Metall1"), [both[1], $"×{BigString.ToString(pay * 1.15)}"]);

        // Closes the page after looking, so that a number left on it cannot satisfy the check of
        // the next one.
        void Check<T>(T page, string[] numbers) where T : struct, IFlow
        {
            World.Default.InitiateFlowOfTap(page).Forget();
            TestInterface.Turn(60);
            Assert.All(numbers, static number => Assert.True(ScreenLayers.Find(number) is not null, number));
            game.App.Navigator!.Top.Close();
            TestInterface.Turn(60);
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).With("medal_shop", 1).WithUpgrade("Perk_Luck_Epic", 1).WithUpgrade("Lucky_Catches", 2).WithUpgrade("Coin_Pay", 2));

    [Fact]
    public void Crabs_of_a_kind_are_listed_once() => WholeGame.Play([static game =>
    {
        Turn();
        // With one such crab in the kept game, a single row would prove nothing.
        Assert.True(game.Get<HeroesModel>().LocationHeroes.Count(static hero => hero.Key == "bot_deliver") > 1);
        NavigatorRoutes.PushStatsMenu(game.App.Navigator!).Forget();
        Turn();
        Assert.Equal(1, CountShown("Carrying crab"));
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")));

    /// <summary>
    /// Yields nothing if no item has the type, and the result in Check then stays as it is; for the
    /// pooled shares that is because Aggregate starts from 1.
    /// </summary>
    static IEnumerable<BigDouble> Of(List<BoostDetails.Item> items, BoostType type) => items.Where(item => item.type == type).Select(static item => item.value);

    /// <summary>
    /// Gives the first match in layer order, or null. Hidden pictures are found too, as IsShown is
    /// not asked here, unlike in Count.
    /// </summary>
    static Picture? Find(string key) => ScreenLayers.All.OfType<ElementLayer>().Select(layer => Find(layer.Root, key)).FirstOrDefault(static found => found is not null);

    static Picture? Find(Element element, string key) =>
        element is Picture picture && picture.Key == key ? picture : element.children.Select(child => Find(child, key)).FirstOrDefault(static found => found is not null);

    static int CountShown(string text) => ScreenLayers.All.OfType<ElementLayer>().Sum(layer => Count(layer.Root, text));

    /// <summary>
    /// A hidden element counts as 0 together with everything below it, whatever its children say of
    /// themselves.
    /// </summary>
    static int Count(Element element, string text) => !element.IsShown ? 0 : (element is Text caption && caption.Says(text) ? 1 : 0) + element.children.Sum(child => Count(child, text));

    static void Turn()
    {
        // Sixty frames make one second of play. The d matters: 1 / 60 in whole numbers is 0, and
        // no time would pass.
        for (var i = 0; i < 60; i++) Frame.Turn(1 / 60d);
    }
}
