/*
 * Checks that repainting the changed parts of a screen gives the same image as painting it whole.
 * Forty random elements are put in one layer, then each frame changes one of them.
 * ScreenPicture.Update brings the kept bitmap up to date and returns the parts it painted, while
 * ScreenLayers.Paint draws everything into a second bitmap for comparison. Frame.Turn has to come
 * between the change and both paintings.
 */
using System.Numerics;
using Grellix.Engine.Templates;
using SkiaSharp;

namespace Grellix.Engine.Tests;

public class ScreenPictureTests
{
    const int Width = 270, Height = 480;

    // A curve that is cut off somewhere has edges that are smoothed a little differently.
    const int MostOfAnEdge = 90;

    [Fact]
    public void What_changes_is_painted_as_if_all_were_painted() => OwnThread.Run(() =>
    {
        var life = new LifetimeController();
        ScreenLayers.Resize(Width, Height);
        Pictures.Define("Test ball", """<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 10 10"><circle cx="5" cy="5" r="5" fill="#fa0"/></svg>""");
        var layer = new ElementLayer(0, life.Lifetime);
        // The fixed seed makes a failure repeatable. Add and Change draw from the same sequence,
        // so one more or one less draw in either gives a different run from there on.
        var random = new Random(5);
        var elements = new List<Element>();
        for (var i = 0; i < 40; i++) elements.Add(Add(layer.Root, random));

        using var kept = new SKBitmap(new SKImageInfo(Width, Height));
        using var canvas = new SKCanvas(kept);
        using var picture = new ScreenPicture(canvas, Width, Height);
        using var whole = new SKBitmap(new SKImageInfo(Width, Height));
        using var wholeCanvas = new SKCanvas(whole);
        var painted = 0;
        for (var frame = 0; frame < 300; frame++)
        {
            Change(elements[random.Next(elements.Count)], random);
            Frame.Turn(1 / 60.0);
            painted += picture.Update().Sum(static part => part.Width * part.Height);
            // Without clearing, see-through edges would add up from frame to frame in this bitmap.
            wholeCanvas.Clear();
            ScreenLayers.Paint(wholeCanvas);
            Assert.InRange(LargestDifference(kept, whole), 0, MostOfAnEdge);
        }

        // The painted areas of all frames are added up: 300 whole screens would be 38,880,000
        // pixels, and at most a third of that, 12,960,000, is allowed. The lower bound of 1
        // catches an Update that reports nothing.
        Assert.InRange(painted, 1, Width * Height * 300 / 3); // a change is smaller than the screen
        Assert.Empty(picture.Update());
        life.End();
    });

    static Element Add(Element root, Random random)
    {
        Element element = random.Next(5) switch
        {
            0 => new Text { text = "68 / 100" },
            1 => new Picture { key = "Test ball", height = 80 },
            2 => new Bar { value = 0.4f },
            3 => new Button { width = 200, height = 90 },
            _ => new Scroll { width = 200, height = 120 },
        };
        if (element is Button or Scroll) element.Add(new Text { text = "Scroll\nand\nbutton" });
        element.at = new Vector2(random.Next(-500, 500), random.Next(-900, 900));
        root.Add(element);
        return element;
    }

    static void Change(Element element, Random random)
    {
        // Case 4 depends on the kind of element. A Button or Scroll matches none of its guards and
        // lands in default, as 6 does, so it is moved instead.
        switch (random.Next(7))
        {
            case 0: element.Opacity = random.NextSingle(); break;
            case 1: element.Turn = random.Next(360); break;
            case 2: element.Scale = new Vector2(random.NextSingle() * 2); break;
            case 3: element.IsShown = !element.IsShown; break;
            case 4 when element is Text text: text.Show($"{random.Next(1000)}"); break;
            case 4 when element is Bar bar: bar.Value = random.NextSingle(); break;
            case 4 when element is Picture picture: picture.Tint = new Color(random.NextSingle(), 1, 1); break;
            case 5:
                element.dimmed = !element.dimmed.Value;
                element.ChangeLook();
                break;
            default: element.AnchoredPosition = new Vector2(random.Next(-500, 500), random.Next(-900, 900)); break;
        }
    }

    /// <summary>
    /// Compares byte by byte, so the result is the largest difference in one colour channel, from 0
    /// to 255, and not a sum over a pixel. Both bitmaps must have the same size and format, as the
    /// loop runs over the length of the first.
    /// </summary>
    static int LargestDifference(SKBitmap one, SKBitmap other)
    {
        var first = one.GetPixelSpan();
        var second = other.GetPixelSpan();
        var largest = 0;
        for (var i = 0; i < first.Length; i++) largest = Math.Max(largest, Math.Abs(first[i] - second[i]));
        return largest;
    }
}
