/*
 * Searches the sources under "src" for places that name a class as still to come, and fails if
 * such a class is declared by now. One expression collects the declared type names, the other the
 * names given to Later, and their overlap is the list of failures. Both work on plain text,
 * without compiling anything.
 */
using System.Text.RegularExpressions;

namespace Grellix.Game.Tests;

public partial class LaterTests
{
    [Fact, Trait("Pace", "slow")] // two branches that land together may both be right
    public void Nothing_waits_for_a_class_that_exists()
    {
        var sources = SourceFiles().Select(file => (Name: Path.GetFileName(file), Text: File.ReadAllText(file))).ToList();
        var existing = (from source in sources
                        from Match type in TypeDeclaration().Matches(source.Text)
                        select type.Groups["name"].Value).ToHashSet();
        var overdue = from source in sources
                      from Match place in LaterPlace().Matches(source.Text)
                      from Capture name in place.Groups["name"].Captures
                      where existing.Contains(name.Value)
                      select $"{source.Name} still waits for {name.Value}";

        Assert.NotEmpty(existing);
        Assert.Empty(overdue);
    }

    internal static IEnumerable<string> SourceFiles() =>
        Directory.EnumerateFiles(Path.Combine(SourceFolder.Root, "src"), "*.cs", SearchOption.AllDirectories)
            .Where(file => !file.Contains($"{Path.DirectorySeparatorChar}obj{Path.DirectorySeparatorChar}"));

    [GeneratedRegex("""^[ \t]*(?:[a-z]+ )*(?:class|struct|interface|enum|record) (?:struct |class )?(?<name>\w+)""", RegexOptions.Multiline)]
    private static partial Regex TypeDeclaration();

    /// <summary>
    /// The group repeats, so Later("A", "B") is one match with two captures. The query has to read
    /// Captures, as Value would give it only "B".
    /// </summary>
    [GeneratedRegex("""\bLater\((?:"(?<name>\w+)"(?:,\s*)?)+\)""")]
    private static partial Regex LaterPlace();
}
