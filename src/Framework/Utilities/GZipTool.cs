using System.IO.Compression;
using System.Text;

namespace Grellix.Framework;

public static class GZipTool
{
    public static byte[] Compress(byte[] rawData)
    {
        using var output = new MemoryStream();
        using (var zip = new GZipStream(output, CompressionMode.Compress)) zip.Write(rawData);
        return output.ToArray();
    }

    /// <param name="zippedData">May come from outside.</param>
    /// <param name="mostBytes">More than this isn't unpacked: a few bytes could fill the memory.</param>
    public static byte[] Decompress(byte[] zippedData, int mostBytes)
    {
        using var zip = new GZipStream(new MemoryStream(zippedData), CompressionMode.Decompress);
        return zip.ReadAtMost(mostBytes);
    }

    /// <summary>All that is left in a stream from outside, which may never end.</summary>
    public static byte[] ReadAtMost(this Stream stream, int mostBytes)
    {
        using var output = new MemoryStream();
        var buffer = new byte[Math.Min(81920, mostBytes + 1L)];
        while (stream.Read(buffer) is > 0 and var count)
        {
            if (output.Length + count > mostBytes) throw new InvalidDataException($"The data holds more than {mostBytes} bytes");
            output.Write(buffer, 0, count);
        }

        return output.ToArray();
    }

    public static string GZipCompressString(string? rawString) =>
        string.IsNullOrEmpty(rawString) ? "" : Convert.ToBase64String(Compress(Encoding.UTF8.GetBytes(rawString)));

    public static string GZipDecompressString(string? zippedString, int mostBytes) =>
        string.IsNullOrEmpty(zippedString) ? "" : Encoding.UTF8.GetString(Decompress(Convert.FromBase64String(zippedString), mostBytes));
}
