/*
 * Checks how LocalizationService builds its texts from pages, switches language and falls back
 * when a text is missing. The service is reached through static members, so the single test runs
 * in OwnThread.Run and goes through its steps in order, each building on the configuration and
 * language left by the one before.
 */
namespace Grellix.Framework.Tests;

public class LocalizationTests
{
    [Fact]
    public void Texts_follow_the_language_and_fall_back_to_English_and_to_the_key() => OwnThread.Run(() =>
    {
        using var log = new LogCapture();
        // The chosen language is stored in Preferences, so a choice left from elsewhere is cleared
        // before Configure.
        Preferences.Set("Brightloom.Lang", "");
        LocalizationService.Configure([Page("b", "KEY EN DE", "HELLO Hello Hallo", "ROOF Roof Dach", "ROSE Rose"), Page("a", "EN DE", "lost verloren"), Page("c", "KEY EN", "LATE Late")]);
        Assert.Equal(["EN", "DE"], LocalizationService.Languages);
        Assert.Single(log.Messages); // a page without keys

        // A blank key comes back as it is, which is why the expected texts end in two spaces.
        var shown = new Computed<string>(Lifetime.Eternal, () => $"{Text("HELLO")} {Text("ROSE")} {Text("ROOF")} {Text("LATE")} {Text("NONE")} {Text(" ")}");
        LocalizationService.SelectedLang = "EN";
        Assert.Equal("Hello Rose Roof Late NONE  ", shown.Value);
        LocalizationService.SelectedLang = "DE";
        Assert.Equal("Hallo Rose Dach Late NONE  ", shown.Value);
        Assert.Equal("DE", Preferences.Get("Brightloom.Lang", ""));
        Assert.Equal(3, log.Messages.Count());

        LocalizationService.AddKeyReplacement("HELLO", "ROOF");
        Assert.Equal("Dach", Text("HELLO"));
        // The new pages have no DE, so the selection moves to EN, and HELLO no longer leads to
        // ROOF. With offersKeys the KEY column counts as a language too.
        LocalizationService.Configure([Page("b", "KEY EN", "HELLO Hello")], offersKeys: true);
        Assert.Equal(("EN", "Hello"), (LocalizationService.SelectedLang, Text("HELLO")));
        Assert.Equal(["KEY", "EN"], LocalizationService.Languages);
    });

    static string Text(string key) => LocalizationService.Localize(key);

    static LocalizationPage Page(string name, params string[] lines)
    {
        var rows = Array.ConvertAll(lines, static line => line.Split(' '));
        // The first line names the columns, and a row too short for a column is left out of it.
        // Cells are matched to keys by position, so a short row such as "ROSE Rose" must stand
        // last or later texts would move up to the wrong key.
        return new LocalizationPage(name, [.. rows[0].Select((lang, i) => new LocalizationTable(name, lang, [.. rows.Skip(1).Where(row => i < row.Length).Select(row => row[i])]))]);
    }
}
