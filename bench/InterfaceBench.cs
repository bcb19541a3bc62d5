/*
 * Measures what the interface costs in memory and painting, with 300 bound rows on a screen of 540
 * by 960. All steps share one page, one surface and the counter of paintings, so their order
 * matters: each starts from what the one before has left. Turn runs a frame and paints only if the
 * layers ask for it. Before a count begins, turns are run and the counter is set back to zero, so
 * that the first paintings stay out of it.
 */
using System.Numerics;
using Templates = Grellix.Engine.Templates;
using SkiaSharp;

namespace Grellix.Bench;

static class InterfaceBench
{
    public static void Run()
    {
        ScreenLayers.Resize(540, 960);
        var layer = new Templates.ElementLayer(0, Lifetime.Eternal);
        var page = new Templates.Box { width = Templates.Extent.Fill, height = Templates.Extent.Fill };
        layer.Root.Add(page);
        var values = new List<Atom<int>>();
        for (var i = 0; i < 300; i++)
        {
            values.Add(new Atom<int>(1000 + i));
            page.Add(Row(new ViewVariableInteger("value") { Source = values[i] }, i));
        }

        using var surface = SKSurface.Create(new SKImageInfo(540, 960));
        using var picture = new ScreenPicture(surface.Canvas, 540, 960);
        var painted = 0;
        void Turn()
        {
            Frame.Turn(1 / 60.0);
            if (!ScreenLayers.NeedsPaint) return;
            painted++;
            picture.Update();
        }

        for (var i = 0; i < 60; i++) Turn();
        painted = 0;
        Measure.AtMost(0, Measure.Bytes(Turn), "bytes a frame with 300 still views");
        Measure.AtMost(0, painted, "paintings of them");
        Measure.AtMost(1, Measure.Bytes(() => ScreenLayers.Paint(surface.Canvas), 300), "bytes to paint them again (the compiler has a few of its own)");

        var next = 0;
        // Only the frame is turned here, without an update of the picture, so painting is not in
        // this number.
        Measure.AtMost(0, Measure.Bytes(() =>
        {
            values[next++ % 300].Value++;
            Frame.Turn(1 / 60.0);
        }), "bytes for a new number on its way to the screen");

        // Paints what the changes above have left, or it would be added to the area of the one row
        // below.
        for (var i = 0; i < 60; i++) Turn();
        values[155].Value += 500;
        var most = 0;
        for (var i = 0; i < 10; i++)
        {
            Frame.Turn(1 / 60.0);
            // The worst of ten frames counts, not their sum; 2 percent are 10368 of 518400 pixels.
            most = Math.Max(most, picture.Update().Sum(static part => part.Width * part.Height));
        }

        Measure.AtMost(2, 100.0 * most / (540 * 960), "parts of a hundred of the screen are painted for a number that counts");

        var clock = new Computed<int>(Lifetime.Eternal, () => (int)seconds.Value);
        for (var i = 0; i < 100; i++) page.Add(Row(new ViewVariableInteger("value") { Source = clock }, i));
        for (var i = 0; i < 60; i++) Turn();
        painted = 0;
        for (var i = 0; i < 60; i++)
        {
            // Sixty steps add 0.1 in all, so 5 becomes about 5.1 and the clock still gives 5.
            seconds.Value += 0.1 / 60;
            Turn();
        }

        Measure.AtMost(0, painted, "paintings while 100 rows read a clock that shows the same second");
    }

    static readonly Atom<double> seconds = new(5);

    static Templates.Row Row(ViewVariable value, int place)
    {
        // Ten in a line: place 155 comes to x = 0, y = -150.
        var row = new Templates.Row { at = new Vector2(place % 10 * 100 - 500, place / 10 * 50 - 900) };
        row.Add(new Templates.Text { text = "{value}" });
        row.Add(new Templates.Bar { value = 0.5f, width = 40, height = 20 });
        row.Bind(new View(value), Lifetime.Eternal);
        return row;
    }

    sealed class View(ViewVariable variable) : IViewSource
    {
        public IReadOnlyList<ViewVariable> Variables { get; } = [variable];

        public IReadOnlyList<ViewEvent> Events => [];
    }
}
