using System.Buffers;
using System.Security.Cryptography;

namespace Grellix.Framework;

/// <summary>The check sum behind a saved game. A reader that doesn't know it ends before it.</summary>
static class SaveSeal
{
    static ReadOnlySpan<byte> Mark => "sum:"u8;

    public static void Add(ArrayBufferWriter<byte> save)
    {
        var sum = SHA256.HashData(save.WrittenSpan);
        save.Write(Mark);
        save.Write(sum);
    }

    /// <summary>Fails if anything has changed since. What older versions have saved has no check sum and passes.</summary>
    public static void Check(ReadOnlySpan<byte> save)
    {
        if (IsRight(save) == false) throw new InvalidDataException("Its check sum is wrong");
    }

    /// <summary>Nothing if there is no check sum.</summary>
    public static bool? IsRight(ReadOnlySpan<byte> save)
    {
        var end = save.Length - Mark.Length - SHA256.HashSizeInBytes;
        if (end < 0 || !save[end..].StartsWith(Mark)) return null;
        return save[^SHA256.HashSizeInBytes..].SequenceEqual(SHA256.HashData(save[..end]));
    }
}
