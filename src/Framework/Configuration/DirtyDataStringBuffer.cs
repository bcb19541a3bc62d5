/*
 * Walks through a text without copying it: reads move Ptr forward and return slices of the same
 * span. ReadAnyChar, ReadChar and ReadString throw with the position and leave Ptr where it was,
 * while the scanning reads return an empty slice if nothing fits. A copy of this struct moves on
 * by itself, so pass it by ref where the caller must see the progress.
 */
namespace Grellix.Framework;

/// <summary>A cursor over a configuration text, or over one line of it. Positions always count from the start of the whole text.</summary>
public ref struct DirtyDataStringBuffer
{
    readonly ReadOnlySpan<char> text;
    readonly int end;

    public DirtyDataStringBuffer(ReadOnlySpan<char> text) : this(text, 0, text.Length)
    {
    }

    DirtyDataStringBuffer(ReadOnlySpan<char> text, int start, int end)
    {
        this.text = text;
        this.end = end;
        Ptr = start;
    }

    public int Ptr { get; private set; }

    public readonly bool AtEnd => Ptr >= end;

    public readonly char Peek => AtEnd ? throw new DirtyDataParseException("Unexpected end of text", Ptr) : text[Ptr];

    public readonly bool IsAt(char c) => !AtEnd && text[Ptr] == c;

    public char ReadAnyChar() =>
        AtEnd ? throw new DirtyDataParseException("Expected any char but found end of string", Ptr) : text[Ptr++];

    public void ReadChar(char c)
    {
        if (AtEnd) throw new DirtyDataParseException($"Expected '{c}' but found end of string", Ptr);
        if (text[Ptr] != c) throw new DirtyDataParseException($"Expected '{c}' but found '{text[Ptr]}'", Ptr);
        Ptr++;
    }

    public void ReadString(string word)
    {
        if (AtEnd) throw new DirtyDataParseException($"Expected '{word}' but found end of string", Ptr);
        // Cut at the end, so that too short a rest fails the comparison instead of the slicing:
        // with "tr" left, "true" is reported as found "tr".
        var found = text[Ptr..Math.Min(Ptr + word.Length, end)];
        if (!found.SequenceEqual(word)) throw new DirtyDataParseException($"Expected '{word}' but found '{found}'", Ptr);
        Ptr += word.Length;
    }

    public void SkipWhiteSpaces()
    {
        while (Ptr < end && char.IsWhiteSpace(text[Ptr])) Ptr++;
    }

    /// <summary>The rest of the line, without its line feed, as a buffer of its own.</summary>
    public DirtyDataStringBuffer ReadLine()
    {
        var start = Ptr;
        // Counts from start, not from the beginning of the text. With "ab", a line feed and "c",
        // read from 0, it is 2, the line ends at 2 and Ptr becomes 3. Without a line feed it is
        // -1, the line goes to the end, and Min keeps Ptr from passing it.
        var length = text[start..end].IndexOf('\n');
        var lineEnd = length < 0 ? end : start + length;
        Ptr = Math.Min(lineEnd + 1, end);
        return new DirtyDataStringBuffer(text, start, lineEnd);
    }

    public ReadOnlySpan<char> ReadKey()
    {
        var start = Ptr;
        while (Ptr < end && DirtyDataPrimitivesParsers.IsValidKeyChar(text[Ptr])) Ptr++;
        return text[start..Ptr];
    }

    public ReadOnlySpan<char> ReadDigits()
    {
        var start = Ptr;
        while (Ptr < end && char.IsAsciiDigit(text[Ptr])) Ptr++;
        return text[start..Ptr];
    }

    /// <summary>Everything up to the character, which is left unread, or up to the end.</summary>
    public ReadOnlySpan<char> ReadUntil(char c)
    {
        var start = Ptr;
        var length = text[start..end].IndexOf(c);
        Ptr = length < 0 ? end : start + length;
        return text[start..Ptr];
    }

    /// <summary>
    /// The start is an earlier value of Ptr. One beyond the present Ptr makes the slice throw.
    /// </summary>
    public readonly ReadOnlySpan<char> Since(int start) => text[start..Ptr];

    public override readonly string ToString() => text.ToString();
}
