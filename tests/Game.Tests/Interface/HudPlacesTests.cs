using Grellix.Engine.Templates;
using SkiaSharp;

namespace Grellix.Game.Tests;

public class HudPlacesTests
{
    /// <summary>Every part that stands over the place, and how large it may become.</summary>
    static readonly (string Place, float Width, float Height)[] parts =
    [
        ("ExpState", 370, 96),
        ("HpState", 200, 56),
        ("TimedLimitedBoostersNotifier", 380, 90),
        ("QuestsPanel", 112, 112),
        ("DailyMissionsContainerState", 112, 112),
        ("TimedChest", 112, 112),
        ("LeftContainerState", 125, 470),
        ("StatsButton", 112, 112),
        ("SettingsButton", 112, 112),
        ("PrimaryCurrencies", 580, 104),
        ("SecondaryCurrencies", 112, 112),
        ("TemperaturePanel", 126, 190),
        ("TemperatureNotifier", 112, 90),
        ("RightContainerState", 125, 430),
        ("DazuvudOruzerContainer", 112, 112),
        ("ShopButton", 112, 112),
        ("CardsButton", 112, 112),
        ("UpgradesButtonState", 140, 140),
        ("QuestsToast", 600, 80),
        ("CargoState", 560, 236),
    ];

    [Theory]
    [InlineData(540, 960)]
    [InlineData(800, 600)]
    [InlineData(1920, 1080)]
    [InlineData(3440, 1440)]
    public void Every_part_has_a_place_of_its_own(int width, int height) => WholeGame.Play([_ =>
    {
        ScreenLayers.Resize(width, height);
        FillAllParts();
        for (var i = 0; i < 5; i++) Frame.Turn(1 / 60d);
        var places = parts.Select(static part => (part.Place, Box: ScreenLayers.Find($"part {part.Place}") ?? SKRect.Empty)).ToList();
        var screen = SKRect.Create(ScreenLayers.Size.X, ScreenLayers.Size.Y);
        Assert.All(places, place => Assert.True(!place.Box.IsEmpty && screen.Contains(place.Box), $"{place} leaves the screen"));
        Assert.Empty(from one in places
                     from other in places
                     where string.CompareOrdinal(one.Place, other.Place) < 0 && SKRect.Intersect(one.Box, other.Box) is { Width: > 0, Height: > 0 }
                     select $"{one} lies on {other}");
    }]);

    /// <summary>A row is 125 high. Three are seen, four while a subscription leaves its place free.</summary>
    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(3, 375, 0)]
    [InlineData(4, 375, 125)]
    [InlineData(9, 375, 750)]
    public void A_column_grows_with_its_buttons_and_then_shows_its_end(int buttons, int height, int scrolled) => WholeGame.Play([_ =>
    {
        var bottom = ScreenLayers.Find("stateBottom");
        var slot = Root.Select(static root => FindSlot(root, "stateTop")).OfType<Slot>().First();
        foreach (var child in slot.children.ToList()) slot.Remove(child);
        var list = new Scroll { width = Extent.Fill, height = Extent.Fill };
        var content = new Column { gap = 0 };
        list.Add(content);
        slot.Add(list);
        for (var i = 0; i < buttons; i++) content.Add(new Box { width = 112, height = 125 });
        Frame.Turn(1 / 60d);
        Frame.Turn(1 / 60d);
        Assert.Equal((height, scrolled), ((int)slot.Parent!.Bounds.Height, (int)list.Scroller.Offset));
        Assert.Equal(bottom, ScreenLayers.Find("stateBottom"));
    }]);

    /// <summary>With boxes as large as they may become.</summary>
    internal static void FillAllParts()
    {
        foreach (var (place, partWidth, partHeight) in parts)
        {
            var slot = Root.Select(root => FindSlot(root, place)).OfType<Slot>().First();
            foreach (var child in slot.children.ToList()) slot.Remove(child);
            slot.Add(new Box { name = $"part {place}", width = partWidth, height = partHeight, anchor = slot.anchor });
        }
    }

    static IEnumerable<Element> Root => ScreenLayers.All.OfType<ElementLayer>().Select(static layer => layer.Root);

    static Slot? FindSlot(Element element, string name) =>
        element is Slot slot && slot.name == name ? slot : element.children.Select(child => FindSlot(child, name)).OfType<Slot>().FirstOrDefault();
}
