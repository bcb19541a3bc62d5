/*
 * Takes one running game with an open dialog through five window sizes and holds the places of its
 * shown elements against those of a second game. That one gets the size before its dialog is
 * opened, so its layout owes nothing to earlier sizes, while the first carries them all along.
 * Places does the resizing as well as the reading, so both games go the same way.
 */
using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Game.Tests;

public class WindowSizeTests
{
    [Fact]
    public void After_each_change_of_size_all_stands_as_after_a_fresh_start() => WholeGame.Play([game =>
    {
        OpenDialog(game);
        foreach (var (width, height) in ((int, int)[])[(1920, 1080), (360, 640), (500, 640), (961, 959), (600, 1200)])
        {
            var changed = Places(width, height);
            WholeGame.Play([other =>
            {
                Places(width, height);
                OpenDialog(other);
                Assert.Equal(Places(width, height), changed);
            }]);
        }
    }]);

    static void OpenDialog(WholeGame game)
    {
        for (var i = 0; i < 30; i++) Frame.Turn(1 / 60d);
        _ = NavigatorRoutes.PushSettingsMenu(game.App.FlowContext.RootNavigator);
        for (var i = 0; i < 60; i++) Frame.Turn(1 / 60d);
    }

    /// <summary>Where each element stands in the one around it, whatever moves it from there.</summary>
    static List<string> Places(int width, int height)
    {
        RenderWorld.Current.PictureSize = new Vector2(width, height);
        ScreenLayers.Resize(width, height);
        // Frames without any time let the layout follow while no clock moves on.
        for (var i = 0; i < 3; i++) Frame.Turn(0);
        var places = new List<string>();
        foreach (var layer in ScreenLayers.All.OfType<ElementLayer>()) Add(layer.Root);
        return places;

        void Add(Element element)
        {
            // A hidden element ends its branch: its children aren't listed either.
            if (!element.IsShown) return;
            places.Add($"{element.GetType().Name} {element.name} {element.Bounds}");
            element.children.ForEach(Add);
        }
    }
}
