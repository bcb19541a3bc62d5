using System.Reflection;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;
using System.Text.RegularExpressions;

namespace Grellix.Domain;

/// <summary>What the code calls by name must be there: objects ("Misc/Shadow"), views ("ui/Fade Out") and texts ("ALERT_BUTTON_OK"). All texts in the program that look like one of them count.</summary>
sealed partial class NamesInCodeRule : ContentRule
{
    public override void Check(ContentCheck check)
    {
        var folders = Assets.Find(AssetKind.Templates.Label).Select(FolderOf).ToHashSet();
        var hasViews = Assets.Find(AssetKind.Interface.Label).Count > 0;
        var known = check.Share(static check => new CheckedTexts(check));
        // Capitals and underscores alone don't make a text key, so a literal counts only if its
        // first word also begins a known key. With ALERT_BUTTON_OK among the texts, ALERT_TITLE is
        // checked, while HTTP_GET is passed over until some key begins with HTTP.
        var families = known.Keys.Where(static key => TextKey().IsMatch(key)).Select(FamilyOf).ToHashSet();
        var assemblies = CodeAssemblies.All.Where(static assembly => !assembly.GetName().Name!.EndsWith("Tests")).ToList();
        // Values of marked constants are parts of keys, not keys, so the literal check below must
        // pass over them. One assembly may use a constant of another, hence they are collected
        // from the whole list before the loop.
        var constants = assemblies.SelectMany(ConstantsWithTexts).Select(static constant => constant.Value).ToHashSet();
        foreach (var assembly in assemblies)
        {
            // Without any texts this would report all of them. The literal check needs no such
            // guard, because families is empty then.
            if (!known.IsEmpty)
                foreach (var text in TextsOfConstants(assembly).Where(text => !known.Has(text))) check.Report($"{assembly.GetName().Name}.dll", 1, $"There is no text '{text}', which the code names");
            foreach (var text in TextsIn(assembly).Distinct())
            {
                // A literal such as application/json has the same shape, so the part before the
                // slash must also be a folder that templates use.
                if (Address().IsMatch(text) && folders.Contains(FolderOf(text)) && !Assets.Has(AssetKind.Templates, text))
                    check.Report($"{assembly.GetName().Name}.dll", 1, $"There is no '{text}' in {AssetKind.Templates.Folder}, which the code names");
                if (hasViews && View().IsMatch(text) && !Assets.Has(AssetKind.Interface, text))
                    check.Report($"{assembly.GetName().Name}.dll", 1, $"There is no '{text}' in {AssetKind.Interface.Folder}, which the code names");
                if (TextKey().IsMatch(text) && families.Contains(FamilyOf(text)) && !known.Has(text) && !constants.Contains(text))
                    check.Report($"{assembly.GetName().Name}.dll", 1, $"There is no text '{text}', which the code names");
            }
        }
    }

    static IEnumerable<string> TextsOfConstants(Assembly assembly) =>
        from constant in ConstantsWithTexts(assembly)
        from text in constant.Texts.Keys
        select string.Format(text, constant.Value);

    /// <summary>
    /// GetRawConstantValue throws for a field that isn't const, so a class with this attribute may
    /// have no other public fields. A constant that isn't a string comes out as null, and
    /// string.Format then puts nothing in its place.
    /// </summary>
    static IEnumerable<(string? Value, TextsOfAttribute Texts)> ConstantsWithTexts(Assembly assembly) =>
        from type in assembly.GetTypes()
        let texts = type.GetCustomAttribute<TextsOfAttribute>()
        where texts is not null
        from constant in type.GetFields()
        select (constant.GetRawConstantValue() as string, texts);

    static string FolderOf(string address) => address.Split('/')[0];

    static string FamilyOf(string key) => key.Split('_')[0];

    static unsafe List<string> TextsIn(Assembly assembly)
    {
        var texts = new List<string>();
        if (!assembly.TryGetRawMetadata(out var start, out var length)) return texts;
        var reader = new MetadataReader(start, length);
        // The user string heap holds the literals that method bodies load. Handle 0 is the empty
        // entry at its start, so the walk begins behind it and ends at the nil handle.
        for (var handle = reader.GetNextHandle(MetadataTokens.UserStringHandle(0)); !handle.IsNil; handle = reader.GetNextHandle(handle)) texts.Add(reader.GetUserString(handle));
        return texts;
    }

    [GeneratedRegex(@"^\w+/[\w ]+$")]
    private static partial Regex Address();

    [GeneratedRegex("^ui/.*[^/]$")]
    private static partial Regex View();

    [GeneratedRegex("^[A-Z]{3,}(_[A-Z]{2,})+$")]
    private static partial Regex TextKey();
}
