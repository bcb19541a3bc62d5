using System.Text.RegularExpressions;

namespace Grellix.Domain;

/// <summary>What the sign of a building says must be there, and be true: "Nest level 3" where "upgrades_Level >= 3" opens it.</summary>
sealed partial class SignTextsRule : TablesRule
{
    const string Lock = "SIGN_OPENS_";

    protected override void Check(CheckedTables tables)
    {
        var texts = tables.Share(static check => new CheckedTexts(check));
        if (texts.IsEmpty) return;

        foreach (var address in Assets.Find(AssetKind.Interface.Label))
        {
            var view = File.ReadAllText(Assets.PathOf(AssetKind.Interface, address));
            if (Sign().Match(view) is not { Success: true } sign) continue;
            foreach (Match text in TextOfBuilding().Matches(view))
                foreach (var building in tables.Def.Constructions.Items)
                    if (building.worldUiKey == sign.Groups[1].Value && !texts.Has(text.Groups[1].Value + building.key))
                        tables.Report(building, null, $"{building.key}: There is no text '{text.Groups[1]}{building.key}'");
        }

        foreach (var building in tables.Def.Constructions.Items)
            foreach (Match level in NeededLevel().Matches(building.buildCondition?.Expression ?? ""))
                if (texts.Of(Lock + building.key).Any(text => !text.Contains(level.Groups[1].Value)))
                    tables.Report(building, "build_condition", $"{building.key}: The text '{Lock}{building.key}' doesn't name level {level.Groups[1]}");
    }

    /// <summary>An AmplifierWorldView is the sign "Amplifier".</summary>
    [GeneratedRegex("""\bfor="(\w+)WorldView["]""")]
    private static partial Regex Sign();

    [GeneratedRegex("""<Text\b[^>]*\bkey="([^"{}]+)\{construction_key\}["]""")]
    private static partial Regex TextOfBuilding();

    [GeneratedRegex(@"_Level\s*>=\s*(\d+)")]
    private static partial Regex NeededLevel();
}
