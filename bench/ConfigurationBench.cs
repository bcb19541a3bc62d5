/*
 * Holds the configuration code to limits: parsing must grow in step with the rows and allocate no
 * more than it keeps, and reading a property or asking for a feature must allocate nothing. Table
 * writes rows as text, and Make builds as many by hand to show what has to remain. App.Current
 * must be set before Features is made, which takes a service from it, and is cleared at the end.
 */
using System.Text;

namespace Grellix.Bench;

static class ConfigurationBench
{
    public static void Run()
    {
        var (few, many) = (Table(100), Table(1000));
        // Ten times the rows should take ten times as long. 11 leaves a tenth to spare, while work
        // that grows with the square would come near 100.
        Measure.Show(11, Measure.Ratio(() => DirtyDataParser.ParseList<CurrencyDef>(many), () => DirtyDataParser.ParseList<CurrencyDef>(few), runs: 10), "times as long for ten times the rows");

        // So few that no collection comes between: it takes the rest of the thread's room, which would count.
        var read = Measure.Bytes(() => DirtyDataParser.ParseList<CurrencyDef>(few), runs: 10);
        var kept = Measure.Bytes(() => Make(100), runs: 10);
        Measure.AtMost(0, (read - kept) / 100, "bytes that a row allocates beyond what it keeps");

        App.Current = new App(GamePlatform.ANDROID_PROD);
        var formulas = new AppSharedFormulaContext();
        var saved = UdRoot.Create(static args => new GameData(args)).Value;
        var properties = new GamePropertiesModel(Lifetime.Eternal, saved.Properties, formulas);
        Measure.AtMost(0, Measure.Bytes(() => properties.Get(GameProperties.Ints.Level)), "bytes to read a game property");

        var services = new LocalServices("{}");
        var defs = DirtyDataParser.ParseList<FeatureDef>("---\nkey: \"LevelUpPhase2\"\ndefault: { formula: \"1\" }");
        var features = new Features(
            Lifetime.Eternal, new Analytics(), new LookupCollection<FeatureDef>(defs, static def => def.key), formulas,
            new EngineRemoteConfigFeatureVariantProvider(new LocalRemoteConfigService(services)), new PylonAnalytics(new TestPylonKit()), App.Current.UserDataService, saved.Features, saved.Playtime);
        Measure.AtMost(0, Measure.Bytes(() => features.IsEnabled(FeatureToggles.LevelUpPhase2)), "bytes to ask for a feature");
        App.Current = null;
    }

    static string Table(int rows)
    {
        var text = new StringBuilder();
        // Adding 1000 keeps each key at twelve characters for up to 9,000 rows, the length that
        // Make gives its strings.
        for (var i = 0; i < rows; i++) text.Append($"---\nkey: \"Currency{i + 1000}\"\ncategory: \"Primary\"\nmax_amount: {i}.5\nis_event: true\n");
        return text.ToString();
    }

    static List<CurrencyDef> Make(int rows)
    {
        var list = new List<CurrencyDef>();
        for (var i = 0; i < rows; i++) list.Add(new CurrencyDef { key = new string('x', "Currency1000".Length), takenBy = [] });
        return list;
    }
}
