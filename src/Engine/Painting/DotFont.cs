/*
 * Builds a small font in memory from the patterns in signs and has Skia read it. Make turns each
 * pattern into boxes with AddGlyph and notes in step where its data begins, how wide it is and
 * which characters show it; these must keep the same order, because a glyph is known by its number
 * alone. Join then lays the tables one after another behind a directory, and Table gathers the
 * bytes of each part.
 */
using System.Buffers.Binary;
using SkiaSharp;

namespace Grellix.Engine;

/// <summary>For machines without any fonts: digits and letters of five by seven dots, so that numbers and buttons can still be read.</summary>
static class DotFont
{
    const int Dot = 100, Columns = 5, Rows = 7, Advance = (Columns + 1) * Dot, Em = 1000;

    /// <summary>Dots reach into their neighbours, or one would see fine gaps between them.</summary>
    const int Overlap = 4;

    /// <summary>A byte for each row, from the top; its lowest bit is the dot on the right.</summary>
    static readonly (char Sign, string Dots)[] signs =
    [
        ('0', "0E11131519110E"), ('1', "040C040404040E"), ('2', "0E11010204081F"), ('3', "1F02040201110E"), ('4', "02060A121F0202"),
        ('5', "1F101E0101110E"), ('6', "0608101E11110E"), ('7', "1F010204080808"), ('8', "0E11110E11110E"), ('9', "0E11110F01020C"),
        ('A', "0E1111111F1111"), ('B', "1E11111E11111E"), ('C', "0E11101010110E"), ('D', "1C12111111121C"), ('E', "1F10101E10101F"),
        ('F', "1F10101E101010"), ('G', "0E11101711110F"), ('H', "1111111F111111"), ('I', "0E04040404040E"), ('J', "0702020202120C"),
        ('K', "11121418141211"), ('L', "1010101010101F"), ('M', "111B1515111111"), ('N', "11111915131111"), ('O', "0E11111111110E"),
        ('P', "1E11111E101010"), ('Q', "0E11111115120D"), ('R', "1E11111E141211"), ('S', "0F10100E01011E"), ('T', "1F040404040404"),
        ('U', "1111111111110E"), ('V', "11111111110A04"), ('W', "1111111515150A"), ('X', "11110A040A1111"), ('Y', "1111110A040404"),
        ('Z', "1F01020408101F"), ('.', "00000000000C0C"), (',', "000000000C0408"), (':', "000C0C000C0C00"), ('!', "04040404000004"),
        ('?', "0E110102040004"), ('%', "18190204081303"), ('+', "0004041F040400"), ('-', "0000001F000000"), ('/', "00010204081000"),
        ('=', "00001F001F0000"), ('×', "00110A040A1100"), ('\'', "0C040800000000"), ('(', "02040808080402"), (')', "08040202020408"), (' ', "00000000000000"),
    ];

    /// <summary>Puts it together as a TrueType file.</summary>
    public static SKTypeface Make()
    {
        var glyphs = new Table();
        var places = new Table();
        var widths = new Table();
        var numbers = new byte[256]; // which glyph a character has; the first is for all that are missing
        places.Add(0);
        widths.Add(Advance, 0);
        for (var i = 0; i < signs.Length; i++)
        {
            // Stored halved, which loses nothing: a glyph is made of two-byte numbers and four
            // flag bytes per box, so its length is even.
            places.Add(glyphs.Length / 2);
            widths.Add(Advance, 0);
            AddGlyph(glyphs, Convert.FromHexString(signs[i].Dots));
            // Glyph 0 is the empty one for missing characters, hence the 1 added. Small letters
            // share the glyph of the capital. A sign with a code of 256 or more would fall outside
            // the array.
            numbers[signs[i].Sign] = numbers[char.ToLowerInvariant(signs[i].Sign)] = (byte)(i + 1);
        }

        places.Add(glyphs.Length / 2);
        var count = signs.Length + 1;
        var characters = new Table().Add(0, 1, 3, 1, 0, 12, 0, 6 + numbers.Length, 0).Add(numbers);
        var head = new Table().Add(1, 0, 1, 0, 0, 0, 0x5F0F, 0x3CF5, 0, Em, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, Columns * Dot, Rows * Dot, 0, 8, 2, 0, 0);
        var lines = new Table().Add(1, 0, 900, -200, 0, Advance, 0, 0, Columns * Dot, 1, 0, 0, 0, 0, 0, 0, 0, count);
        // Upper limits, not counts: 35 dots can't give more than 35 boxes, which at four corners
        // each makes 140 points.
        var limits = new Table().Add(1, 0, count, Columns * Rows * 4, Columns * Rows, 0, 0, 2, 0, 0, 0, 0, 0, 0, 0, 0);
        // The format wants the tables sorted by name.
        return SKTypeface.FromData(Join([("cmap", characters), ("glyf", glyphs), ("head", head), ("hhea", lines), ("hmtx", widths), ("loca", places), ("maxp", limits)]));
    }

    /// <summary>A box for each run of dots in a row.</summary>
    static void AddGlyph(Table glyphs, byte[] rows)
    {
        var boxes = new List<(int Left, int Bottom, int Right, int Top)>();
        for (var row = 0; row < Rows; row++)
        {
            for (var column = 0; column < Columns; column++)
            {
                // A row .###. gives start 1 and column 4, so a box from 100 to 404 across; in the
                // top row it reaches from 596 to 700. The for loop then steps over the empty dot
                // that ended the run.
                var start = column;
                while (column < Columns && (rows[row] >> (Columns - 1 - column) & 1) == 1) column++;
                if (column == start) continue;
                boxes.Add((start * Dot, (Rows - 1 - row) * Dot - Overlap, column * Dot + Overlap, (Rows - row) * Dot));
            }
        }

        // A blank has no outline: its place equals the next one, while its width still counts.
        if (boxes.Count == 0) return;
        glyphs.Add(boxes.Count, 0, 0, Columns * Dot, Rows * Dot);
        // Index of the last corner of each box: 3, 7, 11 and so on.
        for (var i = 1; i <= boxes.Count; i++) glyphs.Add(i * 4 - 1);
        glyphs.Add(0);
        glyphs.Add([.. Enumerable.Repeat((byte)1, boxes.Count * 4)]);
        // Both calls must name the corners in the same order. The boxes run round the same way, so
        // where they overlap the fill stays whole.
        AddSteps(boxes.SelectMany(static box => (int[])[box.Left, box.Left, box.Right, box.Right]));
        AddSteps(boxes.SelectMany(static box => (int[])[box.Bottom, box.Top, box.Top, box.Bottom]));

        void AddSteps(IEnumerable<int> places)
        {
            var last = 0;
            foreach (var place in places)
            {
                // The format keeps steps from the corner before, across boxes too, so last isn't
                // reset between them.
                glyphs.Add(place - last);
                last = place;
            }
        }
    }

    static SKData Join((string Name, Table Table)[] tables)
    {
        // 64 and 2 fit four to seven tables, as 4 is the largest power of two among them; an
        // eighth needs other numbers.
        var file = new Table().Add(1, 0, tables.Length, 64, 2, tables.Length * 16 - 64);
        var place = 12 + tables.Length * 16;
        foreach (var (name, table) in tables)
        {
            // Offsets and lengths take four bytes: the upper half goes first, and Add cuts the
            // second number to its lower half.
            file.Add(System.Text.Encoding.ASCII.GetBytes(name)).Add(0, 0, place >> 16, place, table.Length >> 16, table.Length);
            place += table.PaddedLength;
        }

        foreach (var (_, table) in tables) file.Add(table.ToPadded());
        return SKData.CreateCopy(file.ToPadded());
    }

    /// <summary>Numbers of two bytes, the higher one first.</summary>
    sealed class Table
    {
        readonly List<byte> bytes = [];

        public int Length => bytes.Count;

        /// <summary>
        /// Up to the next multiple of four: 5 becomes 8, and 8 stays 8.
        /// </summary>
        public int PaddedLength => (Length + 3) / 4 * 4;

        public Table Add(params ReadOnlySpan<int> numbers)
        {
            Span<byte> two = stackalloc byte[2];
            foreach (var number in numbers)
            {
                BinaryPrimitives.WriteInt16BigEndian(two, (short)number);
                bytes.AddRange(two);
            }

            return this;
        }

        public Table Add(byte[] more)
        {
            bytes.AddRange(more);
            return this;
        }

        public byte[] ToPadded() => [.. bytes, .. new byte[PaddedLength - Length]];
    }
}
