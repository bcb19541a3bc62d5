using System.Buffers;
using System.Buffers.Binary;
using System.IO.Compression;
using Grellix.Engine;
using Grellix.Framework;

namespace Grellix.Tests;

/// <summary>
/// A saved game in which the simulated player has come to a place, kept with the tests so that they can begin there.
/// <c>./check pace keep</c> plays the whole journey and writes all of them anew.
/// </summary>
/// <param name="Time">When it was saved. It goes on from there, whenever a test is run.</param>
/// <param name="Save">What the player's data folder would hold.</param>
public sealed record KeptGame(DateTime Time, byte[] Save)
{
    /// <summary>Its player meets the news of all versions since.</summary>
    public bool IsOfEarlierVersion { get; private init; }

    static string Folder => Path.Combine(SourceFolder.Root, "tests", "content", "kept");

    static string VersionsFolder => Path.Combine(SourceFolder.Root, "tests", "content", "versions");

    /// <summary>What players of each released version have, as "version/game". These are never written anew.</summary>
    public static IEnumerable<string> OfVersions => Directory.GetFiles(VersionsFolder, "*.game", SearchOption.AllDirectories)
        .Select(static path => Path.GetRelativePath(VersionsFolder, path)[..^".game".Length].Replace('\\', '/')).Order();

    /// <param name="name">A place, or "version/game".</param>
    public static KeptGame Read(string name)
    {
        using var packed = new BrotliStream(File.OpenRead(PathOf(name)), CompressionMode.Decompress);
        var bytes = new MemoryStream();
        packed.CopyTo(bytes);
        var content = bytes.ToArray();
        return new KeptGame(new DateTime(BinaryPrimitives.ReadInt64LittleEndian(content), DateTimeKind.Utc), content[sizeof(long)..]) { IsOfEarlierVersion = name.Contains('/') };
    }

    /// <summary>Keeps a game as it is now.</summary>
    public static void Keep(UdRoot game, string name)
    {
        var bytes = new ArrayBufferWriter<byte>();
        UdRoot.Serialize(game, bytes);
        new KeptGame(Clock.UtcNow, bytes.WrittenSpan.ToArray()).Write(name);
    }

    void Write(string name)
    {
        Directory.CreateDirectory(Folder);
        using var packed = new BrotliStream(File.Create(PathOf(name)), CompressionLevel.SmallestSize);
        packed.Write(BitConverter.GetBytes(Time.Ticks));
        packed.Write(Save);
    }

    static string PathOf(string name) => Path.Combine(name.Contains('/') ? VersionsFolder : Folder, name + ".game");
}
