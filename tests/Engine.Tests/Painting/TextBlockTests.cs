/*
 * Checks how TextBlock measures, breaks, shrinks and cuts text, and how it maps between characters
 * and places. Set gives the block its text; Measure then tells the room it needs without a box, or
 * within a width, while Fit lays it out in a box and Size, CaretAt and CharacterAt are read
 * afterwards. Expected sizes come mostly from measuring the same block under other conditions, so
 * the tests depend little on the fonts.
 */
using System.Numerics;
using System.Text;

namespace Grellix.Engine.Tests;

public class TextBlockTests
{
    static readonly TextLook wrapped = new() { Size = 40, Wraps = true, Align = TextAlign.Left };

    [Theory]
    [InlineData("Щупальца, мир!")]
    [InlineData("触手の生き物が小さなユニット")]
    [InlineData("안녕하세요 세계")]
    public void Every_script_finds_a_font_that_has_its_letters(string text) => OwnThread.Run(() =>
    {
        foreach (var rune in text.EnumerateRunes()) Assert.True(Fonts.Face(Fonts.FaceFor(rune)).Has(rune.Value), $"No letter for {rune}");
    });

    [Fact]
    public void Numbers_look_the_same_after_an_arrow() => OwnThread.Run(() =>
    {
        using var block = new TextBlock(new TextLook { Size = 100 });
        // The text after the arrow must be as wide as it is alone. If the arrow drew the digits
        // into another font, the sum would no longer match.
        Assert.Equal(Width("→") + Width(" 150"), Width("→ 150"), 0.1f);

        float Width(string text)
        {
            block.Set(text);
            return block.Measure().X;
        }
    });

    [Theory]
    [InlineData("one two three four five six seven", 300, 2)]
    [InlineData("one\n\ntwo", 300, 3)]
    [InlineData("触手の生き物が小さなユニットを捕まえます。", 300, 3)]
    [InlineData("/home/somebody/games/data", 300, 2)]
    [InlineData("", 300, 1)]
    public void Lines_break_where_the_room_ends(string text, float width, int leastLines) => OwnThread.Run(() =>
    {
        using var block = new TextBlock(wrapped);
        block.Set(text);
        block.Fit(new Vector2(width, 2000));
        Assert.True(block.Size.X <= width);
        // A line at size 40 counts as 48 high, with 1 to spare: three lines need at least 143. The
        // empty line between "one" and "two" counts, and an empty text is still one line high.
        Assert.True(block.Size.Y >= leastLines * 48 - 1, $"{block.Size}");
        Assert.Equal(block.Size.Y, block.Measure(width).Y, 0.01f);
    });

    [Fact]
    public void A_picture_stays_with_the_name_after_it() => OwnThread.Run(() =>
    {
        using var block = new TextBlock(new TextLook { Size = 40, Wraps = true, HasMarkup = true });
        block.Set("Find the Moonbug");
        var name = block.Measure().X;
        block.Set("Find the <sprite name=moonbug> Moonbug");
        // Ten less than the text needs on one line, so it has to break somewhere.
        var room = block.Measure().X - 10;
        Assert.True(block.Measure(room).X < name, "The picture ends the first line");
    });

    [Fact]
    public void Centred_lines_need_no_more_room_than_the_longest_one() => OwnThread.Run(() =>
    {
        using var block = new TextBlock(new TextLook { Size = 40, Wraps = true, Align = TextAlign.Center });
        block.Set("Build the spring, meet Puffers");
        var needed = block.Measure(480);
        Assert.True(needed.X < 400, $"{needed}");
        // Fitting into exactly the measured room must not break the lines anew, which would change
        // the size.
        block.Fit(needed);
        Assert.Equal(needed, block.Size, static (one, other) => Vector2.Distance(one, other) < 1);
    });

    [Fact]
    public void A_text_that_is_too_long_shrinks_and_then_is_cut() => OwnThread.Run(() =>
    {
        using var block = new TextBlock(new TextLook { Size = 40, LeastScale = 0.5f });
        block.Set("A rather long caption");
        var full = block.Measure();
        // Each pair is the share of the full width that is offered and the scale expected. With
        // 0.7 the text shrinks to fit; with 0.2 it stops at LeastScale, 0.5, and is still too
        // wide, so only cutting brings it within the width.
        foreach (var (share, scale) in new[] { (1.1f, 1f), (0.7f, 0.7f), (0.2f, 0.5f) })
        {
            block.Fit(new Vector2(full.X * share, 100));
            Assert.True(block.Size.X <= full.X * share);
            Assert.Equal(full.Y * scale, block.Size.Y, full.Y * 0.08f);
        }
    });

    [Fact]
    public void The_caret_is_where_a_click_there_would_set_it() => OwnThread.Run(() =>
    {
        using var block = new TextBlock(wrapped);
        block.Set("Tap to write, Ёжик 日本\nnext line");
        block.Fit(new Vector2(330, 1000));
        // The last index is one past the last character, where the caret stands at the end of the
        // text.
        for (var i = 0; i <= block.Characters.Length; i++)
        {
            var caret = block.CaretAt(i);
            // A tenth to the right of the caret's edge keeps the point off the border between two
            // characters.
            var found = block.CharacterAt(new Vector2(caret.Left + 0.1f, caret.MidY));
            // Two indexes may share one caret place; then either of them is a right answer.
            Assert.True(found == i || block.CaretAt(found) == caret, $"{i} became {found}");
        }
    });

    [Fact]
    public void Markup_is_read_and_not_shown() => OwnThread.Run(() =>
    {
        using var block = new TextBlock(new TextLook { HasMarkup = true });
        // The picture becomes the single character U+FFFC, so it takes one index in Characters.
        // The colour tags vanish, but the tag <b> is not known and stays as text.
        block.Set("Pay <sprite name=Ascend Medals_1><color=#ff0000>3</color> <b> now");
        Assert.Equal("Pay \uFFFC3 <b> now", block.Characters.ToString());
    });
}
