/*
 * Turns a string into glyphs, lines and blobs in three steps, and repeats a step when something
 * that it rests on has changed. Shape reads markup and makes glyphs, Fit breaks them into lines
 * that it shrinks or cuts, and BuildPieces makes the blobs that Paint draws. Shape clears
 * isLaidOut and Fit clears hasPieces, so a new text reaches the painting by itself. Advances and
 * line widths are in parts of the font size until they are multiplied by look.Size * scale.
 * Characters are counted in the text without its markup.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using System.Text;
using SkiaSharp;

namespace Grellix.Engine;

/// <summary>
/// A text that is shaped and laid out when it changes and then only painted. Whoever shows a changing text keeps one
/// and sets it each frame: the same characters again cost nothing.
/// </summary>
public sealed class TextBlock(TextLook look) : IDisposable
{
    /// <summary>Stands among the characters for a picture.</summary>
    internal const char PictureInLine = '\uFFFC';

    /// <summary>
    /// Taken as the height of capitals, in parts of the font size. BuildPieces centres lines and
    /// pictures by it.
    /// </summary>
    const float CapHeight = 0.7f;

    readonly List<char> source = [];
    readonly List<char> shown = [];
    /// <summary>
    /// An entry holds from the character Start in shown until the next entry. Null goes back to the
    /// look's own colour.
    /// </summary>
    readonly List<(int Start, Color? Color)> colors = [];
    readonly List<string> pictures = [];
    readonly List<TextGlyph> glyphs = [];
    readonly List<Line> lines = [];
    readonly List<Piece> pieces = [];
    readonly List<PlacedPicture> placed = [];
    TextLook look = look;
    /// <summary>
    /// Endless until Fit gets another one, so a text that was merely set can be painted or asked
    /// for its caret.
    /// </summary>
    Vector2 room = new(float.PositiveInfinity);
    int visibleCharacters = int.MaxValue;
    float scale = 1;
    bool isShaped, isLaidOut, hasPieces;

    public TextLook Look
    {
        get => look;
        set
        {
            if (ReferenceEquals(look, value)) return;
            // Glyphs don't depend on size or alignment, so another look needs new lines but keeps
            // them. Markup is different: it decides which characters there are.
            if (look.HasMarkup != value.HasMarkup) isShaped = false;
            look = value;
            isLaidOut = false;
        }
    }

    /// <summary>Without its markup.</summary>
    public ReadOnlySpan<char> Characters
    {
        get
        {
            Shape();
            return CollectionsMarshal.AsSpan(shown);
        }
    }

    /// <summary>Shows only so many characters, as if they were being written. The layout stays that of the whole text.</summary>
    public int VisibleCharacters
    {
        get => visibleCharacters;
        set
        {
            if (visibleCharacters == value) return;
            visibleCharacters = value;
            // The lines stay, since this number is first looked at in BuildPieces.
            hasPieces = false;
        }
    }

    /// <summary>Whether it is this text: as it was set, or as one reads it between pictures.</summary>
    public bool Says(ReadOnlySpan<char> text) => text.SequenceEqual(CollectionsMarshal.AsSpan(source)) || Characters.Trim(PictureInLine).Trim(' ').SequenceEqual(text);

    /// <summary>Whether it may hold markup.</summary>
    public bool HasTags => source.Contains('<');

    /// <summary>What the text takes of the room that it was given.</summary>
    public Vector2 Size { get; private set; }

    /// <summary>Whether the room is too small for it, even as small as it may become. Then dots stand for the rest.</summary>
    public bool IsCut => lines.Exists(static line => line.IsCut);

    /// <summary>How high its letters are in the room that it was given.</summary>
    public float LetterSize => look.Size * scale;

    /// <summary>Whether the text is another one now.</summary>
    public bool Set(ReadOnlySpan<char> text)
    {
        if (text.SequenceEqual(CollectionsMarshal.AsSpan(source))) return false;
        source.Clear();
        source.AddRange(text);
        isShaped = false;
        return true;
    }

    /// <summary>Its size at full scale, with lines no longer than this.</summary>
    public Vector2 Measure(float width = float.PositiveInfinity)
    {
        Shape();
        var longest = 0f;
        var count = 0;
        // The test for count lets an empty text through once, so that it measures one line high.
        for (var start = 0; start < glyphs.Count || count == 0; count++)
        {
            var line = BreakLine(start, look.Wraps ? width / look.Size : float.PositiveInfinity, out _);
            longest = Math.Max(longest, line.Width);
            start = line.Next;
        }

        // BreakLines also fills the lines here, and Balance needs their count. Both write over
        // what Fit had laid out, which is why isLaidOut is cleared below and the next Fit makes
        // its own lines again.
        if (look is { Wraps: true, Align: TextAlign.Center } && count > 1 && BreakLines(longest) <= longest + 0.001f)
        {
            Balance(longest);
            longest = lines.Max(static line => line.Width);
            isLaidOut = false;
        }

        // A line feed belongs to the line that it ends, so the empty line after it isn't counted
        // above. "a\n" gives one line in the loop and two with this.
        if (EndsWithLineFeed) count++;
        return new Vector2(longest, count * look.LineHeight) * look.Size;
    }

    /// <summary>Lays the text out within this room: lines are aligned in its width; what is too large shrinks, then is cut.</summary>
    public void Fit(Vector2 room)
    {
        if (this.room != room)
        {
            this.room = room;
            isLaidOut = false;
        }

        // Has to come before the test of isLaidOut, because shaping a new text clears it.
        Shape();
        if (isLaidOut) return;
        isLaidOut = true;
        hasPieces = false;
        // TryLayOut refuses lines that don't fit until the least scale, where it takes them and
        // cuts. With a LeastScale of 0.6 the scales are 1, 0.93, 0.865 and so on to 0.602, then
        // 0.6: nine tries at the most.
        for (scale = 1; !TryLayOut(scale <= look.LeastScale) && scale > look.LeastScale;) scale = Math.Max(scale * 0.93f, look.LeastScale);
    }

    /// <summary>Paints the text that was fitted, its room's upper left corner at this point.</summary>
    public void Paint(Painter painter, float x, float y)
    {
        // Picks up a text or look that was set since the last Fit. Without a change it returns at
        // once.
        Fit(room);
        if (!hasPieces) BuildPieces();

        var size = look.Size * scale;
        // The outlines of the whole text come before its letters, so that no outline covers a
        // neighbouring letter of another colour. With the look's defaults at size 40 and full
        // scale the width is (0.08 + 0.045) * 2 * 40 = 10, painted 1.8 lower than the letters.
        if (look.Outline.A > 0 && look.OutlineWidth > 0)
            foreach (var piece in pieces)
                painter.GlyphOutline(piece.Blob, x, y + look.Drop * size, look.Outline, (look.OutlineWidth + look.Drop) * 2 * size);
        foreach (var piece in pieces) painter.Glyphs(piece.Blob, x, y, piece.Color ?? look.Color);
        foreach (var picture in placed)
        {
            var box = picture.Box;
            box.Offset(x, y);
            painter.Picture(picture.Key, box);
        }
    }

    /// <summary>Where a caret before this character stands, in the fitted room.</summary>
    public SKRect CaretAt(int character)
    {
        Fit(room);
        var height = LineHeight;
        for (var i = lines.Count - 1; i >= 0; i--)
        {
            var line = lines[i];
            if (i > 0 && (line.Start < glyphs.Count ? glyphs[line.Start].Character : shown.Count) > character) continue;

            var x = line.X;
            for (var glyph = line.Start; glyph < line.End && glyphs[glyph].Character < character; glyph++) x += glyphs[glyph].Advance * look.Size * scale;
            return new SKRect(x, i * height, x, (i + 1) * height);
        }

        return default;
    }

    /// <summary>The character before which a caret set at this point of the room stands.</summary>
    public int CharacterAt(Vector2 point)
    {
        Fit(room);
        if (lines.Count == 0) return 0;
        // Points above or below the text count for its first or last line.
        var line = lines[Math.Clamp((int)(point.Y / LineHeight), 0, lines.Count - 1)];
        var x = line.X;
        for (var i = line.Start; i < line.End; i++)
        {
            var advance = glyphs[i].Advance * look.Size * scale;
            // The caret goes before a letter when the point is in its left half, otherwise on to
            // the next one.
            if (point.X < x + advance / 2) return glyphs[i].Character;
            x += advance;
        }

        // Right of a line this is the blank or line feed where it was broken, so the caret stays
        // on that line.
        return line.End < glyphs.Count ? glyphs[line.End].Character : shown.Count;
    }

    /// <summary>
    /// The blobs are what a text block has to free. The lists are left to the garbage collector.
    /// </summary>
    public void Dispose() => ClearPieces();

    float LineHeight => look.LineHeight * look.Size * scale;

    /// <summary>
    /// Measure and TryLayOut add a line for this, since BreakLine steps over the line feed and then
    /// finds no more glyphs.
    /// </summary>
    bool EndsWithLineFeed => shown.Count > 0 && shown[^1] == '\n';

    void Shape()
    {
        if (isShaped) return;
        isShaped = true;
        isLaidOut = false;
        shown.Clear();
        colors.Clear();
        pictures.Clear();
        glyphs.Clear();
        if (look.HasMarkup) ReadMarkup();
        else shown.AddRange(source);

        var text = CollectionsMarshal.AsSpan(shown);
        var picture = 0;
        for (var start = 0; start < text.Length;)
        {
            // Pictures are handed out in the order of their tags. Such a character for which none
            // is left is shaped like a letter.
            if (text[start] == PictureInLine && picture < pictures.Count)
            {
                // Id is the index in pictures, not a glyph of a font. The advance is also the side
                // of the square in which BuildPieces places the picture.
                glyphs.Add(new TextGlyph { Face = TextGlyph.Picture, Id = (ushort)picture++, Character = start, Advance = 1.15f });
                start++;
                continue;
            }

            if (text[start] is '\n' or '\r')
            {
                // Line ends get a glyph without an advance, because BreakLine looks for them among
                // the glyphs and carets can stand before them.
                glyphs.Add(new TextGlyph { Character = start, Face = Fonts.FaceFor(new Rune(' ')) });
                start++;
                continue;
            }

            // Marks and blanks stay with the letters before them, so that the face doesn't change inside a word. After an arrow it does.
            Rune.DecodeFromUtf16(text[start..], out var rune, out var end);
            var face = Fonts.FaceFor(rune);
            var isWord = !Rune.IsSymbol(rune);
            end += start;
            while (end < text.Length && text[end] is not ('\n' or '\r' or PictureInLine))
            {
                Rune.DecodeFromUtf16(text[end..], out rune, out var length);
                // Another face ends the run, unless the run began with something other than a
                // symbol and its own face has this blank, sign, digit or mark too.
                if (Fonts.FaceFor(rune) != face && !(isWord && IsJoined(rune) && Fonts.Face(face).Has(rune.Value))) break;
                end += length;
            }

            Fonts.Face(face).Shape(text, start, end - start, face, glyphs);
            start = end;
        }
    }

    static bool IsJoined(Rune rune) => Rune.IsWhiteSpace(rune) || Rune.IsPunctuation(rune) || Rune.IsDigit(rune)
        || Rune.GetUnicodeCategory(rune) is System.Globalization.UnicodeCategory.NonSpacingMark;

    void ReadMarkup()
    {
        var text = CollectionsMarshal.AsSpan(source);
        for (var i = 0; i < text.Length; i++)
        {
            // A tag that isn't known stays in the text: its "<" is shown and reading goes on right
            // after it. So in "a < b <color=#ff6b6b>c" the first "<" fails with all up to ">", and
            // the real tag is still found.
            var length = text[i] == '<' ? text[i..].IndexOf('>') : -1;
            if (length > 0 && TryReadTag(text.Slice(i + 1, length - 1))) i += length;
            else shown.Add(text[i]);
        }
    }

    bool TryReadTag(ReadOnlySpan<char> tag)
    {
        // Colours aren't nested: this goes back to the look's colour, whatever came before.
        // "a<color=#ff6b6b>b</color>" shows "ab", with the colour from character 1 and null from
        // character 2.
        if (tag.SequenceEqual("/color")) colors.Add((shown.Count, null));
        else if (tag.StartsWith("color=") && Palette.TryRead(tag[6..].Trim('"').ToString(), out var color)) colors.Add((shown.Count, color));
        else if (tag.StartsWith("sprite name="))
        {
            pictures.Add(tag[12..].Trim().Trim('"').ToString());
            shown.Add(PictureInLine);
        }
        else return false;
        return true;
    }

    bool TryLayOut(bool isLast)
    {
        var size = look.Size * scale;
        var width = room.X / size;
        // Widths are compared in parts of the font size. The small addition keeps a text in a room
        // of just its own width from being broken by rounding.
        var fits = BreakLines(look.Wraps ? width : float.PositiveInfinity) <= width + 0.001f;
        if (fits && look.Wraps && look.Align == TextAlign.Center && lines.Count > 1) Balance(width);

        // An empty text gets a line too, so that it has a height and its caret a place.
        if (lines.Count == 0 || EndsWithLineFeed) lines.Add(new Line { Start = glyphs.Count, End = glyphs.Count, Next = glyphs.Count });

        // At size 40 and a line height of 1.2 a line takes 48, so a room of 100 holds two. The
        // addition saves a line that fits exactly from rounding, and one line is kept however low
        // the room is.
        var most = Math.Max(1, (int)(room.Y / (look.LineHeight * size) + 0.01f));
        if (float.IsFinite(room.Y) && lines.Count > most && lines.Count > 1) fits = false;
        if (!fits && !isLast) return false;
        // Reached at the least scale alone. The lines that stay may still be too wide, which is
        // seen to below.
        if (!fits && float.IsFinite(room.Y) && lines.Count > most) lines.RemoveRange(most, lines.Count - most);

        var longest = 0f;
        foreach (ref var line in CollectionsMarshal.AsSpan(lines))
        {
            // Dots go on a line that is too wide, and on the last one if text was dropped after
            // it. A word broken over two lines that both stay gets none. Cut leaves Next as it is,
            // so this comparison holds through the loop.
            var isCut = line.Width > width + 0.001f || (!fits && line.Next < glyphs.Count && line.Next == lines[^1].Next);
            if (isCut) Cut(ref line, width);
            longest = Math.Max(longest, line.Width);
        }

        // In a room without end, lines are aligned to the longest of them.
        var box = float.IsFinite(room.X) ? room.X : longest * size;
        foreach (ref var line in CollectionsMarshal.AsSpan(lines))
        {
            var rest = box - line.Width * size;
            line.X = look.Align switch { TextAlign.Left => 0, TextAlign.Right => rest, _ => rest / 2 };
        }

        Size = new Vector2(longest * size, lines.Count * look.LineHeight * size);
        return true;
    }

    /// <summary>Returns the longest line, endless if a word had to be broken.</summary>
    float BreakLines(float width)
    {
        lines.Clear();
        var longest = 0f;
        for (var start = 0; start < glyphs.Count;)
        {
            var line = BreakLine(start, width, out var isBroken);
            longest = isBroken ? float.PositiveInfinity : Math.Max(longest, line.Width);
            lines.Add(line);
            // Next lies behind start in each way that BreakLine returns, so this loop comes to an
            // end.
            start = line.Next;
        }

        return longest;
    }

    /// <summary>Makes centred lines of like length, so that no single word is left for the last one.</summary>
    void Balance(float width)
    {
        // The lines have to be those broken at this width, because their count is what must not
        // grow.
        var count = lines.Count;
        var (tooShort, enough) = (width * 0.4f, width);
        for (var i = 0; i < 6; i++)
        {
            var middle = (tooShort + enough) / 2;
            // Halves the span between 40 and 100 percent of the width six times, looking for the
            // narrowest lines that need no more of them and break no word. From a width of 10 it
            // tries 7, then 5.5 if that was enough or 8.5 if not.
            if (BreakLines(middle) <= middle + 0.001f && lines.Count == count) enough = middle;
            else tooShort = middle;
        }

        // The last try may have been too narrow, so the lines are made once more.
        BreakLines(enough);
    }

    /// <summary>The next line, in parts of the font size. Blanks at its end don't count.</summary>
    Line BreakLine(int start, float width, out bool isBroken)
    {
        isBroken = false;
        var text = CollectionsMarshal.AsSpan(shown);
        var line = new Line { Start = start };
        float x = 0, visible = 0;
        // The last place where the line may end: the glyph after its end, the first glyph of the
        // next line, and the width without the blank between them. With a width of 5 and advances
        // of 1, "ab cd efg" keeps (5, 6, 5) when "e" doesn't fit, which leaves "ab cd".
        var (breakEnd, breakNext, breakWidth) = (-1, -1, 0f);
        for (var i = start; i < glyphs.Count; i++)
        {
            var glyph = glyphs[i];
            var letter = text[glyph.Character];
            if (letter == '\n') return line with { End = i, Next = i + 1, Width = visible };

            x += glyph.Advance;
            if (char.IsWhiteSpace(letter) && letter != '\u00A0')
            {
                if (breakEnd > start && text[glyphs[i - 1].Character] == PictureInLine) continue; // it stays with the name that it belongs to
                (breakEnd, breakNext, breakWidth) = (i, i + 1, visible);
                continue;
            }

            // A line takes at least one glyph, however narrow it is. Blanks don't come here, so
            // they may reach past the width.
            if (x > width + 0.001f && i > start)
            {
                // A blank that starts the line is no place to break, as it would leave an empty
                // line.
                if (breakEnd > start) return line with { End = breakEnd, Next = breakNext, Width = breakWidth };
                isBroken = true;
                return line with { End = i, Next = i, Width = visible };
            }

            visible = x;
            // Here nothing is skipped: the hyphen or ideograph stays on this line and the next
            // glyph starts the other.
            if (i + 1 < glyphs.Count && CanBreakBetween(letter, text[glyphs[i + 1].Character])) (breakEnd, breakNext, breakWidth) = (i + 1, i + 1, visible);
        }

        return line with { End = glyphs.Count, Next = glyphs.Count, Width = visible };
    }

    /// <summary>After hyphens and the slashes of a path, and anywhere in Chinese and Japanese but before closing and after opening signs.</summary>
    static bool CanBreakBetween(char letter, char next)
    {
        // "well-known" may be broken after its hyphen, while "10-20" and "1/2" stay whole.
        if (letter is '-' or '–' or '—' or '/' or '\\') return char.IsLetter(next);
        if (!IsIdeograph(letter) && !IsIdeograph(next)) return false;
        return !"、。，．・：；？！）」』】〉》ー々ぁぃぅぇぉっゃゅょァィゥェォッャュョ,.!?:;)%".Contains(next) && !"（「『【〈《(".Contains(letter);
    }

    /// <summary>
    /// Takes in kana and full-width signs as well. Korean syllables lie outside, so Korean text is
    /// broken at its blanks.
    /// </summary>
    static bool IsIdeograph(char letter) => letter is >= '\u3000' and < '\uA000' or >= '\uF900' and < '\uFB00' or >= '\uFF00' and < '\uFFF0';

    void Cut(ref Line line, float width)
    {
        var dots = Ellipsis;
        // May become negative in a very narrow room. Then no letter fits and the dots stand alone.
        width -= dots.Advance;
        var used = 0f;
        // Takes letters while they fit beside the dots, then gives back blanks before the dots.
        // With advances of 1 and a width of 5, "abc defg" first keeps "abc " and ends as "abc…".
        var end = line.Start;
        while (end < line.End && used + glyphs[end].Advance <= width) used += glyphs[end++].Advance;
        while (end > line.Start && char.IsWhiteSpace(shown[glyphs[end - 1].Character])) used -= glyphs[--end].Advance;
        line.End = end;
        line.Width = used + dots.Advance;
        line.IsCut = true;
    }

    static TextGlyph Ellipsis
    {
        get
        {
            var face = Fonts.FaceFor(new Rune('…'));
            var font = Fonts.Face(face).Font;
            // At size 1 the measured width is in parts of the font size, like other advances. The
            // font is shared, so Run.End sets its own size before it uses it.
            font.Size = 1;
            var id = font.GetGlyph('…');
            ReadOnlySpan<ushort> glyph = [id];
            return new TextGlyph { Face = face, Id = id, Advance = font.MeasureText(glyph) };
        }
    }

    void BuildPieces()
    {
        ClearPieces();
        hasPieces = true;
        var size = look.Size * scale;
        using var builder = new SKTextBlobBuilder();
        var run = new Run(builder, size);
        Color? color = null;
        var nextColor = 0;
        for (var i = 0; i < lines.Count; i++)
        {
            var line = lines[i];
            var x = line.X;
            // Puts the middle of the capitals in the middle of the line. At size 40 and a line
            // height of 1.2 the first baseline is (0.6 + 0.35) * 40 = 38, with capitals from 10 to
            // 38 in a line of 48.
            var baseline = ((i + 0.5f) * look.LineHeight + CapHeight / 2) * size;
            for (var g = line.Start; g < line.End; g++)
            {
                var glyph = glyphs[g];
                if (glyph.Character >= visibleCharacters) break;
                // Several tags may stand before one character, or before characters that were cut,
                // and the last of them counts. What was gathered so far is closed first, as a blob
                // has one colour.
                while (nextColor < colors.Count && colors[nextColor].Start <= glyph.Character)
                {
                    Finish(ref run, color);
                    color = colors[nextColor++].Color;
                }

                if (glyph.Face == TextGlyph.Picture)
                {
                    // A square as wide as the picture's advance, centred on the capitals: 46 at
                    // size 40.
                    var height = glyph.Advance * size;
                    var middle = baseline - CapHeight / 2 * size;
                    placed.Add(new PlacedPicture(pictures[glyph.Id], new SKRect(x, middle - height / 2, x + height, middle + height / 2)));
                }
                else run.Add(glyph, x, baseline);

                x += glyph.Advance * size;
            }

            // While the text is still being written, the dots are held back.
            if (line.IsCut && visibleCharacters == int.MaxValue) run.Add(Ellipsis, x, baseline);
        }

        Finish(ref run, color);

        void Finish(ref Run run, Color? color)
        {
            run.End();
            // Two tags in a row leave nothing between them. Build then returns null and no piece
            // is made.
            if (builder.Build() is { } blob) pieces.Add(new Piece(blob, color));
        }
    }

    void ClearPieces()
    {
        foreach (var piece in pieces) piece.Blob.Dispose();
        pieces.Clear();
        placed.Clear();
        hasPieces = false;
    }

    /// <summary>
    /// Start, End and Next are indices of glyphs, with End not included. What lies between End and
    /// Next is a blank or line feed that isn't painted. X is in pixels from the left of the room,
    /// but Width in parts of the font size.
    /// </summary>
    record struct Line
    {
        public int Start, End, Next;
        public float X, Width;
        public bool IsCut;
    }

    readonly record struct Piece(SKTextBlob Blob, Color? Color);

    /// <summary>
    /// The box counts from the corner of the room, and Paint moves a copy of it to where the text
    /// stands.
    /// </summary>
    readonly record struct PlacedPicture(string Key, SKRect Box);

    /// <summary>Gathers neighbouring glyphs of one face.</summary>
    struct Run(SKTextBlobBuilder builder, float size)
    {
        /// <summary>
        /// Shared by the runs of a thread to save new lists. So one run has to be ended before
        /// another gathers glyphs, or they would be mixed.
        /// </summary>
        [ThreadStatic] static List<ushort>? ids;
        [ThreadStatic] static List<SKPoint>? points;
        byte face;

        public void Add(in TextGlyph glyph, float x, float baseline)
        {
            ids ??= [];
            points ??= [];
            // A run in a blob has one font. Before the first glyph there is nothing gathered, and
            // End does nothing.
            if (glyph.Face != face) End();
            face = glyph.Face;
            ids.Add(glyph.Id);
            points.Add(new SKPoint(x + glyph.Offset.X * size, baseline + glyph.Offset.Y * size));
        }

        public readonly void End()
        {
            if (ids is not { Count: > 0 }) return;
            var font = Fonts.Face(face).Font;
            font.Size = size;
            builder.AddPositionedRun(CollectionsMarshal.AsSpan(ids), font, CollectionsMarshal.AsSpan(points));
            ids.Clear();
            points!.Clear();
        }
    }
}
