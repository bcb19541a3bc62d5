/*
 * Checks what the popup of a building shows, how it is left, and what stands in place of a level
 * price while other upgrades come first. Each test opens a PlayedPlace inside OwnThread.Run, puts
 * a TestInterface on its app, shows a widget or starts a flow, and then reads widgets, pages and
 * saves. Describe turns built widgets into short text, so that a whole popup is compared as one
 * string.
 */
using Grellix.Framework.Tests;

namespace Grellix.Game.Tests;

public class ConstructionMenuTests
{
    /// <summary>A building of each kind, from top to bottom: header, rows, footer.</summary>
    [Theory]
    [InlineData("pond", "level")]
    [InlineData("quarry", "level | [copper silver] | collect all")]
    [InlineData("ice_works", "ice_works | level")]
    [InlineData("laboratory", "-research- | [Quick_Quill -creature- Firm_Grip Deep_Pockets]")]
    [InlineData("bakery", "Sugar | Temp Default")]
    [InlineData("black_market", "level | [Sign -goods- Awning Stall]")]
    [InlineData("weakness_boss", "description")]
    [InlineData("Reactor", "Cooling")]
    [InlineData("den", "[Weak_Knees]")]
    [InlineData("garden", "")]
    public void Each_kind_of_building_has_its_own_popup(string building, string expected) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace("workshops");
        var screen = new TestInterface(place.App.App, place.App.Get);
        var body = screen.Show<ConstructionContentState>(new ConstructionContentWidget(building, null)).BuildBody();
        // The first child is skipped, and widgets that come out as empty text are dropped. If
        // nothing is left, as for the garden, the joined string is empty too.
        var parts = body.Children.Skip(1).Select(Describe).Where(static part => part.Length > 0);
        Assert.Equal(expected, string.Join(" | ", parts));
    });

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Both_ways_out_save_and_report_once(bool byBackKey) => OwnThread.Run(() =>
    {
        var sent = new SentEvents();
        using var place = new PlayedPlace("workshops", setUp: app => app.Provide<IAnalytics>(sent.Analytics));
        var screen = new TestInterface(place.App.App, place.App.Get);
        place.App.App.FlowContext.InitiateFlow(new OpenConstructionFlow("trunk")); // which opens the quarry
        TestInterface.Turn();
        Assert.Equal("construction_menu_quarry", screen.Navigator.Top.Name);

        // Read only after the menu is open, so that saves made on the way in don't count.
        var saves = place.App.Saves;
        if (byBackKey) screen.Navigator.Back();
        else TestInterface.Tap("×");
        TestInterface.Turn();
        // One page is left, and leaving has saved exactly once. The line below fails for no report
        // as well as for two.
        Assert.Equal((1, saves + 1), (screen.Navigator.Count, place.App.Saves));
        Assert.Single(sent.All, static line => line.Contains("dialogue_screen") && line.Contains("CONSTRUCTION_quarry"));
    });

    [Fact]
    public void Where_the_price_would_be_it_says_which_upgrades_come_first() => OwnThread.Run(static () =>
    {
        using var place = new PlayedPlace("workshops");
        place.App.Write(static data => data.Currencies.Lookup.GetOrCreate("Money", out _).Amount.Value = 100);
        var next = place.App.Get<UpgradeConstructionsModel>().Get("dojo");
        var price = Assert.IsType<UpgradesSubcategoryRequirementWidget>(LevelPrice.Build(World.Default, next, "dojo", "test"));
        var shown = new TestInterface(place.App.App, place.App.Get).Show<UpgradesSubcategoryRequirementState>(price);
        // None of the one upgrade that is asked for has been bought.
        Assert.Equal((0, 1), (shown.Current, shown.Target));
        Assert.NotNull(ScreenLayers.Find("Upgrades first:"));
    });

    /// <summary>
    /// Calls itself for the children of a grid, which gives texts like "[Sign -goods- Awning
    /// Stall]", with a group between two keyed entries. A row must hold tabs only, or the cast
    /// throws. A widget of another type gives its key, or an empty string if it has none.
    /// </summary>
    static string Describe(Widget widget) => widget switch
    {
        ConstructionWidget => "level",
        ConstructionDescriptionWidget => "description",
        CollectAllMinesButtonWidget => "collect all",
        ScrollGridWidget grid => $"[{string.Join(' ', grid.Children.Select(Describe))}]",
        RowWidget tabs => string.Join(' ', tabs.Children.Cast<PopupHeaderTabWidget>().Select(static tab => tab.TabKey)),
        VisualGroupWidget group => $"-{group.GroupKey}-",
        _ => $"{widget.Key}", // rows have the key of what they show
    };
}
