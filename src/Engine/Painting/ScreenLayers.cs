using System.Numerics;
using SkiaSharp;

namespace Grellix.Engine;

/// <summary>
/// The interface of the window: its layers, from the bottom to the top, and the canvas that they share. The canvas is
/// never smaller than 1080 × 1920 units: in a wider window it grows sideways, in a narrower one upwards.
/// </summary>
public static class ScreenLayers
{
    public const float LeastWidth = 1080, LeastHeight = 1920;

    [ThreadStatic] static State? state;

    static State Current => state ??= new State();

    /// <summary>The canvas in units.</summary>
    public static Vector2 Size => Current.Size;

    /// <summary>Pixels in one unit.</summary>
    public static float Scale => Current.Scale;

    /// <summary>The layers from the bottom to the top.</summary>
    public static IReadOnlyList<ScreenLayer> All => Current.Layers;

    /// <summary>Whether the picture on the screen is out of date.</summary>
    public static bool NeedsPaint
    {
        get
        {
            var current = Current;
            if (current.MustPaint) return true;
            foreach (var layer in current.Layers)
                if (layer.HasChanged)
                    return true;
            return false;
        }
    }

    /// <summary>Shows the layer until the lifetime ends. Higher orders stand above lower ones, later ones above earlier ones.</summary>
    public static void Add(ScreenLayer layer, int order, Lifetime lifetime)
    {
        var current = Current;
        var place = current.Orders.Count;
        while (place > 0 && current.Orders[place - 1] > order) place--;
        current.Layers.Insert(place, layer);
        current.Orders.Insert(place, order);
        current.MustPaint = true;
        lifetime.Register(() =>
        {
            var index = current.Layers.IndexOf(layer);
            current.Layers.RemoveAt(index);
            current.Orders.RemoveAt(index);
            current.MustPaint = true;
        });
    }

    /// <summary>Fits the canvas to a window or picture of this size.</summary>
    public static void Resize(int pixelWidth, int pixelHeight)
    {
        var current = Current;
        current.Scale = Math.Max(Math.Min(pixelWidth / LeastWidth, pixelHeight / LeastHeight), 0.01f);
        current.Size = new Vector2(Math.Max(pixelWidth / current.Scale, LeastWidth), Math.Max(pixelHeight / current.Scale, LeastHeight));
        current.MustPaint = true;
    }

    public static Vector2 ToCanvas(Vector2 pixel) => pixel / Current.Scale;

    public static Vector2 ToPixels(Vector2 point) => point * Current.Scale;

    /// <summary>Paints all layers over what the canvas holds. Who keeps the picture between two paintings needs a <see cref="ScreenPicture"/>.</summary>
    public static void Paint(SKCanvas canvas) => Paint(canvas, null);

    internal static void Paint(SKCanvas canvas, PaintNotes? notes)
    {
        var current = Current;
        current.MustPaint = false;
        current.Painter.Begin(canvas, notes);
        canvas.Save();
        canvas.Scale(current.Scale);
        foreach (var layer in current.Layers)
        {
            var count = canvas.Save();
            try
            {
                layer.Paint(current.Painter);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, $"The layer {layer.GetType().Name} can't be painted");
            }

            canvas.RestoreToCount(count);
        }

        canvas.Restore();
    }

    /// <summary>Where the element with this name or caption stands, in the topmost layer that has one.</summary>
    public static SKRect? Find(string text)
    {
        for (var i = All.Count - 1; i >= 0; i--)
            if (All[i].Find(text) is { } place)
                return place;
        return null;
    }

    internal static bool Has(ScreenLayer layer) => Current.Layers.Contains(layer);

    internal static ScreenLayer? LayerAt(Vector2 point)
    {
        var layers = Current.Layers;
        for (var i = layers.Count - 1; i >= 0; i--)
            if (layers[i].Takes(point))
                return layers[i];
        return null;
    }

    internal static ScreenLayer? TopmostKeyTaker()
    {
        var layers = Current.Layers;
        for (var i = layers.Count - 1; i >= 0; i--)
            if (layers[i].TakesKeys)
                return layers[i];
        return null;
    }

    sealed class State
    {
        public readonly List<ScreenLayer> Layers = [];
        public readonly List<int> Orders = [];
        public readonly Painter Painter = new();
        public Vector2 Size = new(LeastWidth, LeastHeight);
        public float Scale = 1;
        public bool MustPaint = true;
    }
}
