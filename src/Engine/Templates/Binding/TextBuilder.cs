/*
 * Collects text in one array that doubles when full and that Clear keeps, so a reused builder
 * stops allocating once it holds its longest text.
 */
using System.Globalization;

namespace Grellix.Engine;

/// <summary>Puts texts together that change often, without strings in between.</summary>
public sealed class TextBuilder
{
    char[] letters = new char[64];

    public int Length { get; private set; }

    /// <summary>
    /// A window on the array, no copy: appending after a Clear overwrites what it shows, so use it
    /// before writing again.
    /// </summary>
    public ReadOnlySpan<char> Text => letters.AsSpan(0, Length);

    public void Clear() => Length = 0;

    public void Append(char letter)
    {
        if (Length == letters.Length) Array.Resize(ref letters, Length * 2);
        letters[Length++] = letter;
    }

    public void Append(ReadOnlySpan<char> text)
    {
        while (Length + text.Length > letters.Length) Array.Resize(ref letters, letters.Length * 2);
        text.CopyTo(letters.AsSpan(Length));
        Length += text.Length;
    }

    /// <summary>Numbers and the like, in the invariant culture.</summary>
    public void Append<T>(T value, ReadOnlySpan<char> format = default) where T : ISpanFormattable
    {
        // TryFormat gives false when the free end is too short; the array then doubles and the
        // same value is tried again.
        int written;
        while (!value.TryFormat(letters.AsSpan(Length), out written, format, CultureInfo.InvariantCulture)) Array.Resize(ref letters, letters.Length * 2);
        Length += written;
    }

    public override string ToString() => new(letters, 0, Length);
}
