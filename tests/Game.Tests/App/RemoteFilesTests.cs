/*
 * Checks that tables named in services.json are used only if the whole set is acceptable. Each
 * case fills a folder with good and bad files before the game starts, then looks at the maximum
 * for Money, which tells whether the outside table was used, and at the warnings.
 */
using System.IO.Compression;
using System.Text;

namespace Grellix.Game.Tests;

public class RemoteFilesTests
{
    /// <summary>
    /// HardCurrency and Shell matter too: poor.yaml lacks both and is refused, although its row for
    /// Money is the same.
    /// </summary>
    const string Table = "---\nkey: \"Money\"\nmax_amount: \"5\"\n---\nkey: \"HardCurrency\"\n---\nkey: \"Shell\"\n";

    /// <summary>
    /// In the fourth case the file for heroes.yaml exists, but the missing one for currencies.yaml
    /// spoils the whole set.
    /// </summary>
    [Theory]
    [InlineData("""{ "currencies.yaml": "good.yaml" }""", true)]
    [InlineData("""{ "any": "good.zip.base64", "note": "readme.txt" }""", true)]
    [InlineData("""["good.yaml"]""", false)]
    [InlineData("""{ "heroes.yaml": "good.yaml", "currencies.yaml": "missing.yaml" }""", false)]
    [InlineData("""{ "currencies.yaml": "../outside.yaml" }""", false)]
    [InlineData("""{ "currencies.yaml": "/etc/hosts.yaml" }""", false)]
    [InlineData("""{ "currencies.yaml": "link.yaml" }""", false)]
    [InlineData("""{ "currencies.yaml": "large.yaml" }""", false)]
    [InlineData("""{ "any": "large.zip.base64" }""", false)]
    [InlineData("""{ "currencies.yaml": "broken.yaml" }""", false)]
    [InlineData("""{ "currencies.yaml": "poor.yaml" }""", false)]
    public void Tables_from_outside_are_used_all_or_none(string files, bool isUsed)
    {
        WholeGame.Play(
            [
                game =>
                {
                    Assert.Null(game.Failure);
                    Assert.Equal(isUsed, game.Get<CurrenciesModel>().Get("Money").HasMaxAmount);
                    if (isUsed) Assert.Empty(game.Warnings);
                    else Assert.Single(game.Warnings);
                },
            ],
            prepare: folder =>
            {
                // Two dollar signs make {{files}} the inserted part and leave single braces as
                // JSON, so a case may also pass an array.
                File.WriteAllText(Path.Combine(folder, "services.json"), $$"""{ "kit": { "fileConfig_Configs": {{files}} } }""");
                File.WriteAllText(Path.Combine(folder, "outside.yaml"), Table);
                var remote = Directory.CreateDirectory(Path.Combine(folder, "remote")).FullName;
                File.WriteAllText(Path.Combine(remote, "good.yaml"), Table);
                File.WriteAllText(Path.Combine(remote, "poor.yaml"), "---\nkey: \"Money\"\nmax_amount: \"5\"\n");
                File.WriteAllText(Path.Combine(remote, "broken.yaml"), "---\nkey: \"Money\"\nmax_amount: lots\n");
                File.WriteAllText(Path.Combine(remote, "good.zip.base64"), Pack(Table));
                // The link's target holds a good table, so the refusal comes from where it leads,
                // not from its content.
                File.CreateSymbolicLink(Path.Combine(remote, "link.yaml"), Path.Combine(folder, "outside.yaml"));
                // Empty lines shrink to very little when zipped, so large.zip.base64 is a small
                // file that grows past 16 MiB only when unpacked.
                var large = Table + new string('\n', 16 * 1024 * 1024);
                File.WriteAllText(Path.Combine(remote, "large.yaml"), large);
                File.WriteAllText(Path.Combine(remote, "large.zip.base64"), Pack(large));
            });
    }

    static string Pack(string table)
    {
        using var bytes = new MemoryStream();
        // The archive writes its directory when it is disposed, so it must be closed before the
        // bytes are taken. ToArray works on a closed MemoryStream too.
        using (var archive = new ZipArchive(bytes, ZipArchiveMode.Create))
        {
            using var file = archive.CreateEntry("currencies.yaml").Open();
            file.Write(Encoding.UTF8.GetBytes(table));
        }

        return Convert.ToBase64String(bytes.ToArray());
    }
}
