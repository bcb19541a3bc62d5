/*
 * Decodes the given picture files, draws them at half size row by row into one bitmap, deletes
 * each once drawn, and writes the result as PNG.
 */
using SkiaSharp;

namespace Grellix.Playtest;

/// <summary>Many pictures in one, half as large, to be looked at together.</summary>
static class ContactSheet
{
    const int PerLine = 8;

    public static void Join(IReadOnlyList<string> pictures, string file)
    {
        // Without this, `shots[0]` would throw; no sheet is written.
        if (pictures.Count == 0) return;
        var shots = pictures.Select(SKBitmap.Decode).ToList();
        // The first picture sets the cell size, so one of another shape is stretched to it.
        var (width, height) = (shots[0].Width / 2, shots[0].Height / 2);
        // Rows round up: 9 pictures give (9 + 7) / 8 = 2.
        using var sheet = new SKBitmap(width * Math.Min(PerLine, shots.Count), height * ((shots.Count + PerLine - 1) / PerLine));
        using (var canvas = new SKCanvas(sheet))
            for (var i = 0; i < shots.Count; i++)
            {
                using var image = SKImage.FromBitmap(shots[i]);
                canvas.DrawImage(image, SKRect.Create(i % PerLine * width, i / PerLine * height, width, height), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
                shots[i].Dispose();
                File.Delete(pictures[i]);
            }

        using var stream = File.Create(file);
        sheet.Encode(stream, SKEncodedImageFormat.Png, 100);
    }
}
