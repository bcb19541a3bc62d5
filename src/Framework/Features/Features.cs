/*
 * Works out the number or text a feature has for this player and decides which variant the player
 * gets. The constructor ties features to the shared formula context; Configure then runs through
 * the definitions and stores assignments in the user data, and the getters look the stored variant
 * up again at each call. For each feature the variant provider is asked first, and the analytics
 * value only when the provider has no entry. The records in repo and its IsOldUser flag steer who
 * may be assigned, so the order of steps in Configure matters.
 */
namespace Grellix.Framework;

/// <summary>Which features are on, and in which variant. Formulas read "F_" + key, and "IsNewUser" on a player's first start.</summary>
public sealed class Features : Model
{
    const string DefaultVariant = "Default";
    const string FormulaPrefix = "F_";

    /// <summary>Left by old versions of the game.</summary>
    const string FirstOpenTimeKey = "firstOpenTimeString";

    readonly IAnalytics analytics;
    readonly LookupCollection<FeatureDef> defs;
    readonly AppSharedFormulaContext formulaContext;
    readonly IFeatureVariantProvider variantProvider;
    readonly IPylonAnalytics pylonAnalytics;
    readonly IUserDataService userDataService;
    readonly UdFeaturesRepo repo;
    readonly UdPlaytimeRepo playtime;

    public Features(
        Lifetime lifetime, IAnalytics analytics, LookupCollection<FeatureDef> defs, AppSharedFormulaContext formulaContext,
        IFeatureVariantProvider variantProvider, IPylonAnalytics pylonAnalytics, IUserDataService userDataService, UdFeaturesRepo repo, UdPlaytimeRepo playtime)
        : base(lifetime)
    {
        this.analytics = analytics;
        this.defs = defs;
        this.formulaContext = formulaContext;
        this.variantProvider = variantProvider;
        this.pylonAnalytics = pylonAnalytics;
        this.userDataService = userDataService;
        this.repo = repo;
        this.playtime = playtime;

        // Read once, because Configure sets IsOldUser at its end; a live read would turn to 0 in
        // the middle of the first start.
        BigDouble isNewUser = repo.IsOldUser.Value ? 0 : 1;
        formulaContext.RegisterVariable("IsNewUser", () => isNewUser);
        formulaContext.RegisterVariable(FindFormulaVariable);
    }

    public override int Priority => ModelPriority.LATE;

    /// <summary>
    /// A number other than zero means on, negative ones included. An unknown feature counts as off
    /// and logs an error.
    /// </summary>
    public bool IsEnabled(FeatureToggleName feature) => GetValue(feature) != BigDouble.Zero;

    public bool IsDisabled(FeatureToggleName feature) => !IsEnabled(feature);

    /// <summary>
    /// Asks without logging, so it suits names that may turn out not to exist.
    /// </summary>
    public bool IsFeatureExist(FeatureToggleName feature) => defs.TryGet(feature.Name, out _);

    /// <summary>The number of the player's variant, else of this platform, else the default. Formulas are evaluated at each call.</summary>
    public BigDouble GetValue(FeatureToggleName feature)
    {
        if (!TryGetDef(feature.Name, out var def)) return BigDouble.Zero;
        // The fallback goes by formula, not by variant: a variant that has only a text still takes
        // its number from the platform or the default.
        var formula = GetVariant(def)?.formula ?? def.platforms.GetValueOrDefault(App.Current.Platform)?.formula ?? def.defaults?.formula;
        return formula?.Calc(formulaContext) ?? BigDouble.Zero;
    }

    /// <summary>The text of the player's variant, else of this platform, else the default.</summary>
    public string GetText(FeatureToggleName feature) => TryGetDef(feature.Name, out var def)
        ? GetVariant(def)?.text ?? def.platforms.GetValueOrDefault(App.Current.Platform)?.text ?? def.defaults?.text ?? ""
        : "";

    /// <summary>
    /// The result tells whether a record exists; the variant can be null even then.
    /// </summary>
    public bool TryGetFeatureVariant(string feature, out string? variant)
    {
        var isAssigned = repo.Lookup.TryGetValue(feature, out var data);
        variant = data?.Variant.Value;
        return isAssigned;
    }

    public string GetAssignedVariantDebug(FeatureToggleName feature) => TryGetFeatureVariant(feature.Name, out var variant) ? variant ?? "" : "<none → default>";

    public IEnumerable<string> EnumerateFeatures() => defs.Select(static pair => pair.Key);

    public IEnumerable<string> EnumerateVariantsForFeature(string feature) => defs.TryGet(feature, out var def) ? def.variants.Keys : [];

    /// <summary>A developer's choice. Without a variant the feature is as if it had never been assigned.</summary>
    public void OverrideFeatureVariant(string feature, string? variant)
    {
        // Disposed on the early return below as well, so removing and setting both happen inside
        // the transaction.
        using var transaction = userDataService.Root.BeginTransactionScope();
        if (string.IsNullOrEmpty(variant))
        {
            // Removes the override mark and the change count along with the variant, so Configure
            // may assign the feature again.
            repo.Lookup.Remove(feature);
            return;
        }

        var data = repo.Lookup.GetOrCreate(feature, out _);
        data.Variant.Value = variant;
        // Makes Assign leave this record alone, even for variants that begin with "*".
        data.IsOverride.Value = true;
    }

    /// <summary>Gives each feature a variant, if one is being tried out with this player. Done once in each start.</summary>
    public void Configure()
    {
        using var transaction = userDataService.Root.BeginTransactionScope();
        // Has to come before the loop, since MayAssign reads the flag: someone with playtime or
        // the old key must not be treated as new.
        if (Preferences.Has(FirstOpenTimeKey) || playtime.Minutes.Value > 0) repo.IsOldUser.Value = true;
        foreach (var def in defs.Items)
            if (!TryConfigureFromServices(def)) ConfigureFromKit(def);
        // Only after the loop, or a new player would miss the variants without a prefix. From the
        // next start on, those no longer reach this player.
        repo.IsOldUser.Value = true;
    }

    /// <summary>
    /// True means that the provider has an entry for the feature, even if nothing gets assigned;
    /// the analytics value is then not consulted.
    /// </summary>
    bool TryConfigureFromServices(FeatureDef def)
    {
        if (!variantProvider.TryGetVariantsString(def.key, out var variants)) return false;
        if (!MayAssign(def, variants)) return true;

        // A key is a candidate if it occurs anywhere in the string, in the same case: "+AB" offers
        // both "A" and "B".
        var candidates = def.variants.Keys.Where(variants.Contains).ToList();
        // Without a matching key the player's record stays as it was.
        if (candidates.Count > 0) Assign(def, candidates.RandomElement(), variants);
        return true;
    }

    void ConfigureFromKit(FeatureDef def)
    {
        var value = pylonAnalytics.GetStringValue(def.key);
        if (string.IsNullOrEmpty(value) || !MayAssign(def, value)) return;

        // The prefix has done its work in MayAssign and would get in the way of reading the
        // number.
        if (value[0] is '+' or '*') value = value[1..];
        if (value.Contains("true", StringComparison.OrdinalIgnoreCase)) value = "1";
        else if (value.Contains("false", StringComparison.OrdinalIgnoreCase)) value = "0";
        // Example: "+True" has become "1" by now, which selects the first variant whose formula
        // gives 1.
        var number = ReadNumber(value);
        // The null check is needed: a variant without a formula yields null, and null == null
        // would make it match a text that isn't a number. Without a match, FirstOrDefault returns
        // an empty pair whose Key is null.
        var variant = number is null ? null : def.variants.FirstOrDefault(variant => variant.Value.formula?.Calc(formulaContext) == number).Key;
        // "Default" is stored like any variant, so the feature counts as assigned; unless the
        // definition has a variant of that name, the getters fall through to platform and default.
        Assign(def, variant ?? DefaultVariant, value);
    }

    /// <summary>"+" before the variants also reaches players who aren't new. "*" does too, and replaces what was assigned.</summary>
    bool MayAssign(FeatureDef def, string variants) =>
        variants.StartsWith('*') || !repo.Lookup.ContainsKey(def.key) && (variants.StartsWith('+') || !repo.IsOldUser.Value);

    /// <summary>
    /// Expects that MayAssign has agreed. An unchanged or overridden variant is neither counted nor
    /// reported.
    /// </summary>
    void Assign(FeatureDef def, string variant, string variants)
    {
        var data = repo.Lookup.GetOrCreate(def.key, out var isNew);
        if (data.Variant.Value == variant || data.IsOverride.Value) return;
        data.Variant.Value = variant;
        // The first assignment is reported with 0, the first change after it with 1.
        if (!isNew) data.TimesChanged.Value++;
        analytics.Send(new FeatureAbAnalyticsEvent(def.key, variants, variant, data.TimesChanged.Value));
    }

    /// <summary>
    /// A stored variant that the configuration no longer contains gives null, so the getters fall
    /// back instead of failing.
    /// </summary>
    FeatureValueDef? GetVariant(FeatureDef def) =>
        TryGetFeatureVariant(def.key, out var variant) && variant is not null ? def.variants.GetValueOrDefault(variant) : null;

    bool TryGetDef(string feature, [System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out FeatureDef? def)
    {
        if (defs.TryGet(feature, out def)) return true;
        Log.Error($"Feature '{feature}' not exists");
        return false;
    }

    /// <summary>
    /// Null leaves the name to other resolvers. "F_shop" is looked up as feature "shop"; the
    /// returned function calls GetValue each time, so it follows later changes of the variant.
    /// </summary>
    Func<BigDouble>? FindFormulaVariable(string name)
    {
        if (!name.StartsWith(FormulaPrefix, StringComparison.Ordinal)) return null;
        FeatureToggleName feature = name[FormulaPrefix.Length..];
        return IsFeatureExist(feature) ? () => GetValue(feature) : null;
    }

    /// <summary>
    /// Null marks text that isn't a readable number, which ConfigureFromKit turns into the default
    /// variant.
    /// </summary>
    static BigDouble? ReadNumber(string text)
    {
        try
        {
            return BigDouble.Parse(text);
        }
        catch (Exception exception) when (exception is FormatException or OverflowException)
        {
            return null;
        }
    }
}

/// <summary>A player got a variant of a feature.</summary>
public sealed class FeatureAbAnalyticsEvent(string featureKey, string variantsString, string activeVariant, int timesChanged) : IAnalyticsEvent
{
    public string FeatureKey { get; } = featureKey;

    public string VariantsString { get; } = variantsString;

    public string ActiveVariant { get; } = activeVariant;

    public int TimesChanged { get; } = timesChanged;

    public string Name => "ab_variant";

    /// <summary>
    /// The feature key is the argument's name. Variants "+AB", variant "B" and one change give
    /// "+AB_B_1".
    /// </summary>
    public AnalyticsArgCollection Args => new([new AnalyticsArg(FeatureKey, $"{VariantsString}_{ActiveVariant}_{TimesChanged}")]);
}
