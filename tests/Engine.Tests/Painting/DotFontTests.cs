/*
 * Draws every listed sign of the built-in dot font into a small picture of its own and checks that
 * it is visible, equally wide and unlike the signs before it.
 */
using SkiaSharp;

namespace Grellix.Engine.Tests;

public class DotFontTests
{
    [Fact]
    public void Each_sign_of_a_number_and_each_letter_can_be_seen_and_told_from_the_others()
    {
        var face = new FontFace(DotFont.Make());
        face.Font.Size = 40;
        var pictures = new HashSet<string>();
        foreach (var sign in "0123456789.,+-/%:×ABCDEFGHIJKLMNOPQRSTUVWXYZ!?")
        {
            var glyphs = new List<TextGlyph>();
            face.Shape($"{sign}", 0, 1, 0, glyphs);
            Assert.Equal(0.6f, Assert.Single(glyphs).Advance, 0.01f);

            using var picture = new SKBitmap(32, 48);
            using var canvas = new SKCanvas(picture);
            using var paint = new SKPaint();
            canvas.DrawText($"{sign}", 2, 40, SKTextAlign.Left, face.Font, paint);
            // The paint is black by default, so a byte of 255 can only be the alpha of a fully
            // covered pixel.
            Assert.Contains(picture.Bytes, static part => part == 255);
            // Add returns false for a picture already in the set. All signs are drawn at the same
            // spot, so only their shape can tell them apart.
            Assert.True(pictures.Add(Convert.ToHexString(picture.Bytes)), $"{sign} looks like another one");
        }
    }
}
