namespace Grellix.Framework;

/// <summary>One column of a page of texts: the keys, or their texts in one language, row by row.</summary>
public sealed record LocalizationTable(string Page, string Lang, string[] Values);

/// <summary>One file of texts. Its first line names the columns: "KEY", then the languages. Tabs stand between them, "\n" is a new line.</summary>
public sealed record LocalizationPage(string Name, IReadOnlyList<LocalizationTable> Tables);

sealed class LocalizationPageReader() : AssetReader<LocalizationPage>(AssetKind.Localizations)
{
    public override LocalizationPage Read(string address, string path)
    {
        var rows = File.ReadAllLines(path).Where(static line => line.Length > 0).Select(static line => line.Split('\t')).ToArray();
        if (rows.Length == 0) return new LocalizationPage(address, []);
        return new LocalizationPage(address, [.. rows[0].Select((lang, column) => new LocalizationTable(address, lang, [.. rows.Skip(1).Select(row => TextOf(row, column))]))]);
    }

    static string TextOf(string[] row, int column) => column < row.Length ? row[column].Replace("\\n", "\n") : "";
}
