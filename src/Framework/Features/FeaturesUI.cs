namespace Grellix.Framework;

/// <summary>Lets developers choose the variants of features.</summary>
public static class FeaturesUI
{
    const string ShowFeatureSelectorOnceKey = "Brightloom_ShowFeaturesSelectorOnce";

    public static bool ShowFeaturesSelectorOnce
    {
        get => Preferences.Get(ShowFeatureSelectorOnceKey, 1) != 0;
        set
        {
            Preferences.Set(ShowFeatureSelectorOnceKey, value ? 1 : 0);
            Preferences.Save();
        }
    }

    /// <summary>At a start with the debug console, if a developer has asked for it and there is anything to choose.</summary>
    internal static async Task ShowIfWanted()
    {
        if (!DebugConsole.IsEnabled || !Preferences.Has(ShowFeatureSelectorOnceKey) || !ShowFeaturesSelectorOnce) return;
        var features = App.Current.Container.Get<Features>();
        if (!GetRows(features).Any()) return;
        ShowFeaturesSelectorOnce = false;
        await ShowFeaturesOverrideUI(features);
    }

    /// <summary>Shows the selector, and ends when it is closed.</summary>
    public static Task ShowFeaturesOverrideUI(Features features) => DebugPages.Show("features_selector", () => new DebugListWidget("Features")
    {
        Items = [.. GetRows(features).Select(static row => new DebugListItemWidget
        {
            Key = row.Text,
            PrimaryText = row.Text,
            SecondaryText = row.Variant,
            PrimaryTextColor = row.IsAssigned ? new Color(1, 0, 0) : Color.Black,
            SecondaryTextColor = row.IsAssigned ? Color.Black : new Color(0.9f, 0.9f, 0.9f),
            OnClick = row.ChooseNext,
        })],
    });

    /// <summary>The rows of the selector. A tap chooses the feature's next variant, and none after the last.</summary>
    public static IEnumerable<(string Text, string Variant, bool IsAssigned, Action ChooseNext)> GetRows(Features features)
    {
        foreach (var feature in features.EnumerateFeatures())
        {
            var variants = features.EnumerateVariantsForFeature(feature).ToList();
            if (variants.Count == 0) continue;
            var isAssigned = features.TryGetFeatureVariant(feature, out var variant);
            var next = variants.ElementAtOrDefault(variants.IndexOf(variant!) + 1);
            yield return ($"[{string.Concat(variants)}] {feature}", variant ?? "Default", isAssigned, () => features.OverrideFeatureVariant(feature, next));
        }
    }
}
