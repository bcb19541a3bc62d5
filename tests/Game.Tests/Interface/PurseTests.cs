using System.Numerics;

namespace Grellix.Game.Tests;

public class PurseTests
{
    /// <summary>Bronze has a building of its own. For the others he can build something.</summary>
    [Theory]
    [InlineData("30 Bronze", "medal_shop")]
    [InlineData("600 Glowdust", "cave_market")]
    [InlineData("4.00K Snowflakes", "winter_base")]
    public void A_tap_on_what_he_has_leads_to_where_it_is_spent(string row, string building) => WholeGame.Play([game =>
    {
        RoundWalk.Stand(new Vector3(386, 0, 101));
        TestInterface.Turn(60);
        NavigatorRoutes.PushPurse(game.App.Navigator!).Forget();
        TestInterface.Turn(60);
        TestInterface.Tap(row);
        TestInterface.Turn(60);
        Assert.Equal(building, World.Default.System<PlayerNavAidSystem>().ShownBuilding);
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("medal_shop", 1).With("winter_base", 1).With(static data =>
    {
        foreach (var (currency, amount) in new[] { ("Metall1", 30), ("CaveMoney", 600), ("SnowFlake", 4000) }) data.Currencies.Lookup.GetOrCreate(currency, out _).Amount.Value = amount;
    }));

    /// <summary>News would wait behind the page. He has asked for nothing else, so it stays open, and so does his goal.</summary>
    [Fact]
    public void A_tap_on_the_counter_of_a_page_only_says_what_that_is() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        NavigatorRoutes.PushGemsMenu(game.App.Navigator!).Forget();
        TestInterface.Turn(60);
        var (words, goal) = (LocalizationService.Localize("CURRENCY_ABOUT_HardCurrency"), game.Get<GuidanceModel>().Own?.Quest);
        TestInterface.Tap("Counter");
        TestInterface.Turn(60);
        Assert.NotNull(ScreenLayers.Find(words));
        Assert.Equal(("gems_menu", goal, false), (game.App.Navigator!.Top.Name, game.Get<GuidanceModel>().Own?.Quest, World.Default.System<PlayerNavAidSystem>().HasShownWay));
        TestInterface.Turn(6 * 60);
        Assert.Null(ScreenLayers.Find(words));
    }], content: "", beginning: new Beginning().With("upgrades", 5).Owning(30, "HardCurrency"));

    /// <summary>What he has caught for a quest is listed until that has taken it. Tickets have a page of their own.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void All_that_he_can_use_is_listed(bool isHandedIn) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        NavigatorRoutes.PushPurse(game.App.Navigator!).Forget();
        TestInterface.Turn(60);
        Assert.Equal(isHandedIn, ScreenLayers.Find("2 Golden scales") is null);
        Assert.NotNull(ScreenLayers.Find("0 Coins"));
        Assert.Null(ScreenLayers.Find("60 Tickets"));
    }], content: "", beginning: (isHandedIn ? new Beginning().After("Quest_Golden_Guppy") : new Beginning()).With("upgrades", 5).Owning(2, "Golden_Scale").Owning(60, "Event_MinigameTicket"));
}
