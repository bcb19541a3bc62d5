using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Runtime.Intrinsics;

namespace Grellix.Engine;

/// <summary>
/// Smooths the steps in all edges of a picture: along each step the colours on both sides mix as if a slanting line ran
/// there. What is no edge stays as sharp as it was. Without a graphics card this costs far less than a shader that looks along edges.
/// </summary>
public sealed class EdgeSmoother
{
    /// <summary>From here on two neighbours are parted by an edge: the difference of one of their colours.</summary>
    const byte Least = 14;

    const int Word = 64;

    // A bit for each pixel: whether an edge parts it from the next one in its row, or from the one in the next row.
    ulong[] aside = [], ahead = [], before = [];
    int[] starts = [];
    int width, height, words;

    /// <param name="picture">Four bytes a pixel, the last one of them isn't looked at.</param>
    /// <param name="size">In pixels.</param>
    public void Smooth(Span<uint> picture, (int Width, int Height) size)
    {
        (width, height) = size;
        words = (width + Word - 1) / Word;
        if (aside.Length != words * height) (aside, ahead, before, starts) = (new ulong[words * height], new ulong[words * height], new ulong[words], new int[words * Word]);

        for (var y = 0; y < height - 2; y++) FindEdges(picture, y); // the last two rows are room to read beyond a row's end
        for (var y = 0; y < height - 2; y++) SmoothLying(picture, y);
        for (var y = 0; y < height - 1; y++) SmoothStanding(picture, y);
    }

    void FindEdges(Span<uint> picture, int y)
    {
        ref var row = ref Unsafe.As<uint, byte>(ref MemoryMarshal.GetReference(picture[(y * width)..]));
        for (var word = 0; word < words; word++)
        {
            var (toNext, toAhead) = (0ul, 0ul);
            for (var bit = 0; bit < Word; bit += 8)
            {
                var at = (nuint)(word * Word + bit) * 4;
                var here = Vector256.LoadUnsafe(ref row, at);
                toNext |= FindFar(here, Vector256.LoadUnsafe(ref row, at + 4)) << bit;
                toAhead |= FindFar(here, Vector256.LoadUnsafe(ref row, at + (nuint)width * 4)) << bit;
            }

            var inside = ulong.MaxValue >> Math.Clamp((word + 1) * Word - width + 1, 0, Word - 1);
            (aside[y * words + word], ahead[y * words + word]) = (toNext & inside, toAhead & inside);
        }
    }

    /// <summary>A bit for each of eight pixels.</summary>
    static ulong FindFar(Vector256<byte> some, Vector256<byte> others)
    {
        var far = Vector256.GreaterThan(Vector256.Max(some, others) - Vector256.Min(some, others), Vector256.Create(Least));
        return ~Vector256.Equals(far.AsUInt32() & Vector256.Create(0xFFFFFFu), Vector256<uint>.Zero).ExtractMostSignificantBits() & 0xFF;
    }

    void SmoothLying(Span<uint> picture, int y)
    {
        for (var x = Next(y, 0, isEdge: true); x < width;)
        {
            var end = Next(y, x, isEdge: false);
            Mix(picture, y * width + x, (1, width), end - x, Turn(aside, x - 1, y, 0, 1), Turn(aside, end - 1, y, 0, 1));
            x = Next(y, end, isEdge: true);
        }
    }

    /// <summary>The next pixel of a row that is parted from the one ahead, or isn't.</summary>
    int Next(int y, int x, bool isEdge)
    {
        var from = ulong.MaxValue << x;
        for (var word = x / Word; word < words; word++, from = ulong.MaxValue)
        {
            var found = (isEdge ? ahead[y * words + word] : ~ahead[y * words + word]) & from;
            if (found != 0) return word * Word + BitOperations.TrailingZeroCount(found);
        }

        return width;
    }

    /// <summary>All rows are gone through side by side: each notes where its edges begin, and smooths those that end.</summary>
    void SmoothStanding(Span<uint> picture, int y)
    {
        for (var word = 0; word < words; word++)
        {
            var now = aside[y * words + word];
            var changed = now ^ before[word];
            before[word] = now;
            for (; changed != 0; changed &= changed - 1)
            {
                var x = word * Word + BitOperations.TrailingZeroCount(changed);
                if (Has(aside, x, y)) starts[x] = y;
                else Mix(picture, starts[x] * width + x, (width, 1), y - starts[x], Turn(ahead, x, starts[x] - 1, 1, 0), Turn(ahead, x, y - 1, 1, 0));
            }
        }
    }

    /// <summary>To which side an edge turns at its end: 1 to the first one, -1 to the other, 0 if it goes on to both or to none.</summary>
    int Turn(ulong[] edges, int x, int y, int right, int up) => (Has(edges, x, y) ? 1 : 0) - (Has(edges, x + right, y + up) ? 1 : 0);

    bool Has(ulong[] edges, int x, int y) => x >= 0 && y >= 0 && (edges[y * words + x / Word] >> x & 1) != 0;

    /// <summary>The line runs from half a pixel beside the edge to its middle, and from there to half a pixel beside its other end.</summary>
    static void Mix(Span<uint> picture, int first, (int Along, int Across) step, int length, int from, int to)
    {
        if (length == 1) MixHalf(picture, first, step, 1, from + to, 32 * Math.Abs(from + to), 0);
        else
        {
            var less = 256f / length;
            MixHalf(picture, first, step, length / 2, from, 128 - less / 2, less);
            MixHalf(picture, first + (length - 1) * step.Along, (-step.Along, step.Across), length / 2, to, 128 - less / 2, less);
        }
    }

    /// <summary>One of two neighbours takes on some of the other: the first if <paramref name="side"/> is more than 0. A half that doesn't turn stays as it is.</summary>
    static void MixHalf(Span<uint> picture, int at, (int Along, int Across) step, int length, int side, float share, float less)
    {
        if (side == 0) return;
        if (side < 0) (at, step.Across) = (at + step.Across, -step.Across);
        for (; length > 0; length--, share -= less, at += step.Along) picture[at] = Mix(picture[at], picture[at + step.Across], (uint)share);
    }

    static uint Mix(uint color, uint other, uint share)
    {
        const uint Outer = 0xFF00FF, Middle = 0xFF00;
        var outer = ((color & Outer) * (256 - share) + (other & Outer) * share) >> 8 & Outer;
        var middle = ((color & Middle) * (256 - share) + (other & Middle) * share) >> 8 & Middle;
        return outer | middle | color & 0xFF000000;
    }
}
