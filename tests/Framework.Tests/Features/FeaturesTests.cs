/*
 * Checks how Features assigns A/B variants to a player, keeps them across starts and resolves
 * feature values from them. Start plays one launch of the game: it parses the same two
 * definitions, builds a new Features over the saved data in app and configures it, so calling it
 * twice in a test is a restart of the same player. Remote answers come from two dictionaries,
 * services and kit, which a test must fill before Start. Reports sent during assignment collect in
 * events.
 */
namespace Grellix.Framework.Tests;

public sealed class FeaturesTests : IDisposable
{
    readonly TestApp<PlayerData> app = new(static args => new PlayerData(args));
    readonly SentEvents events = new();
    readonly Values services = new(), kit = new();

    public void Dispose() => app.Dispose();

    // What the player had, how long he had played, what remote configuration says, what he has then and what is reported.
    [Theory]
    [InlineData(null, 0, "B", "B", "ab_variant Speed=B_B_0")]
    [InlineData(null, 0, "AB", "A or B", "")]
    [InlineData(null, 0, "C", null, null)]
    [InlineData(null, 5, "B", null, null)]
    [InlineData(null, 5, "+B", "B", "ab_variant Speed=+B_B_0")]
    [InlineData("A", 5, "B", "A", null)]
    [InlineData("A", 5, "+B", "A", null)]
    [InlineData("A", 5, "*B", "B", "ab_variant Speed=*B_B_1")]
    [InlineData("A", 5, "*A", "A", null)]
    [InlineData("A by hand", 5, "*B", "A", null)]
    public void Services_assign_variants(string? before, int minutes, string remote, string? variant, string? report)
    {
        services["Speed"] = remote;
        kit["Speed"] = "2"; // is asked only if the services know nothing
        CheckAssignment(before, minutes, variant, report);
    }

    /// <summary>
    /// The kit names a value, not a variant, and the variant whose formula equals it is taken: 2 is
    /// B, and "True" counts as 1, which is A. A value that fits none gives Default but is still
    /// reported, while an empty text assigns nothing.
    /// </summary>
    [Theory]
    [InlineData("2", "B", "ab_variant Speed=2_B_0")]
    [InlineData("+2", "B", "ab_variant Speed=2_B_0")]
    [InlineData("True", "A", "ab_variant Speed=1_A_0")]
    [InlineData("7", "Default", "ab_variant Speed=7_Default_0")]
    [InlineData("fast", "Default", "ab_variant Speed=fast_Default_0")]
    [InlineData("", null, null)]
    public void The_kit_assigns_variants_by_their_value(string remote, string? variant, string? report)
    {
        kit["Speed"] = remote;
        CheckAssignment(null, 0, variant, report);
    }

    [Fact]
    public void A_player_keeps_the_variant_of_the_first_start()
    {
        services["Speed"] = "A,B";
        var first = Start();
        Assert.True(first.TryGetFeatureVariant("Speed", out var variant));
        Assert.Contains(variant, new[] { "A", "B" });
        // Start replaces formulas, so this reads the context of the latest start.
        Assert.Equal(1, IsNewUser);

        // Remote configuration now names the other variant, yet the saved one must win. The single
        // event shows that the second start reported nothing.
        services["Speed"] = variant == "A" ? "B" : "A";
        Assert.Equal(variant, VariantOf(Start()));
        Assert.Equal(0, IsNewUser);
        Assert.Single(events.All);
    }

    [Fact]
    public void A_value_comes_from_the_variant_then_the_platform_then_the_default()
    {
        var features = Start();
        Assert.Equal((10, "slow"), (features.GetValue("Speed"), features.GetText("Speed")));
        // The ANDROID_PROD entry gives 5 and beats the default of 1.
        Assert.Equal(5, features.GetValue("Platform"));

        features.OverrideFeatureVariant("Speed", "B");
        // Variant B defines only a formula, so the number changes to 2 while the text still falls
        // back to the default.
        Assert.Equal((2, "slow"), (features.GetValue("Speed"), features.GetText("Speed")));
        // Other formulas reach a feature's current value under its key with the prefix "F_".
        Assert.Equal(2, new FormulaBigDouble("F_Speed").Calc(formulas));
        // An empty variant name takes the override away, and the default of 10 returns.
        features.OverrideFeatureVariant("Speed", "");
        Assert.Equal(10, features.GetValue("Speed"));

        using var log = new LogCapture();
        Assert.True(features.IsDisabled("Unknown"));
        Assert.Equal(["Feature 'Unknown' not exists"], log.Messages);
    }

    [Fact]
    public void Developers_go_through_the_variants()
    {
        var features = Start();
        List<string> seen = [];
        for (var i = 0; i < 4; i++)
        {
            // Platform has no variants and therefore no row. The row is fetched again on each turn
            // to show the effect of the previous choice, which wraps from B back to Default.
            var row = Assert.Single(FeaturesUI.GetRows(features));
            seen.Add($"{row.Text}: {row.Variant}");
            row.ChooseNext();
        }

        Assert.Equal(["[AB] Speed: Default", "[AB] Speed: A", "[AB] Speed: B", "[AB] Speed: Default"], seen);
    }

    AppSharedFormulaContext formulas = new();

    BigDouble IsNewUser => new FormulaBigDouble("IsNewUser").Calc(formulas);

    static string? VariantOf(Features features) => features.TryGetFeatureVariant("Speed", out var variant) ? variant : null;

    /// <summary>
    /// Puts the player into the given state, starts once and compares. A null before leaves no
    /// saved record. For report, null means that no event may be sent, while an empty text skips
    /// the check because the variant is random.
    /// </summary>
    void CheckAssignment(string? before, int minutes, string? variant, string? report)
    {
        // Must run before Start, since assignment depends on the playtime and the record found
        // there.
        app.Write(data =>
        {
            data.Playtime.Minutes.Value = minutes;
            if (before is null) return;
            var record = data.Features.Lookup.Create("Speed");
            // The first letter is the variant and the ending "hand" marks an override: "A by hand"
            // saves variant A with IsOverride set.
            record.Variant.Value = before[..1];
            record.IsOverride.Value = before.EndsWith("hand");
        });

        var assigned = VariantOf(Start());

        if (variant == "A or B") Assert.Contains(assigned, new[] { "A", "B" });
        else Assert.Equal(variant, assigned);
        if (report != "") Assert.Equal(report is null ? [] : [report], events.All);
    }

    /// <summary>What a start of the game does.</summary>
    Features Start()
    {
        var defs = DirtyDataParser.ParseList<FeatureDef>("""
            ---
            key: "Speed"
            default: { formula: "10", text: "slow" }
            variant: { A: { formula: "1" }, B: { formula: "2" } }
            ---
            key: "Platform"
            default: { formula: "1" }
            platform: { ANDROID_PROD: { formula: "5" } }
            """);
        // A new context keeps variables of the previous start from lingering, while app.Data
        // carries over what the player had.
        formulas = new AppSharedFormulaContext();
        var features = new Features(app.Lifetime, events.Analytics, new LookupCollection<FeatureDef>(defs, static def => def.key), formulas, services, kit, app, app.Data.Features, app.Data.Playtime);
        features.Configure();
        return features;
    }

    public sealed class PlayerData : UdObject
    {
        public readonly UdFeaturesRepo Features;
        public readonly UdPlaytimeRepo Playtime;

        public PlayerData(UdArgs args) : base(args)
        {
            Features = new(Child("features"));
            Playtime = new(Child("playtime"));
        }
    }

    /// <summary>
    /// Plays both remote sources. A missing key is reported as false to the variant provider's
    /// caller but as an empty text to the kit's caller. The other analytics calls throw, so a test
    /// fails if Features uses this object for reporting.
    /// </summary>
    sealed class Values : Dictionary<string, string>, IFeatureVariantProvider, IPylonAnalytics
    {
        public bool TryGetVariantsString(string feature, out string variantsString) => TryGetValue(feature, out variantsString!);

        public string GetStringValue(string variantName) => this.GetValueOrDefault(variantName, "");

        void IPylonAnalytics.LogEvent(string eventName, IReadOnlyDictionary<string, object> parameters) => throw new NotSupportedException();

        void IPylonAnalytics.RegisterFirebaseIdCallback(Action<string> callback) => throw new NotSupportedException();

        void IPylonAnalytics.ReportRVOffered(RvAnalyticData? data) => throw new NotSupportedException();

        void IPylonAnalytics.ReportShopEntered(ShopAnalyticsData data) => throw new NotSupportedException();

        void IPylonAnalytics.ReportIAP(IAPAnalyticsData data) => throw new NotSupportedException();

        void IPylonAnalytics.HandleShopClosed() => throw new NotSupportedException();
    }
}
