/*
 * Works out which text keys the buildings need and reports those that don't exist. The first part
 * reads the label views, finds the sign that each is for, and fills the key patterns in its markup
 * with the keys and levels of the buildings that use it. The second part takes keys from the
 * tables alone: page titles, lock texts and group names. Last, it compares the lock texts with the
 * levels that the build conditions ask for.
 */
using System.Globalization;
using System.Text.RegularExpressions;

namespace Grellix.Domain;

/// <summary>What the sign of a building says must be there, and be true: "Nest level 3" where "upgrades_Level >= 3" opens it, or "Grow to 55%" where that is the size at such a level.</summary>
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
            // Buildings that name this view as their template come first. Only if there are none
            // does the sign's name decide, by worldUiKey.
            var own = tables.Def.Constructions.Items.Where(building => building.worldUiTemplate == address).ToList();
            foreach (var building in own.Count > 0 ? own : tables.Def.Constructions.Items.Where(building => building.worldUiKey == sign.Groups[1].Value))
            {
                // A key "TITLE_{construction_key}" asks for "TITLE_upgrades" at the building
                // "upgrades".
                foreach (Match text in TextOfBuilding().Matches(view)) Require(building, text.Groups[1].Value + building.key + text.Groups[2].Value);
                // The text is about the next level, so it begins one above the first: levels 1 to
                // 3 need "_2" and "_3".
                foreach (Match text in TextOfLevel().Matches(view))
                    for (var level = building.initialLvl + 1; level <= building.maxLvl; level++) Require(building, $"{text.Groups[1]}{building.key}_{level}");
                if (!view.Contains("{changes}")) continue;
                foreach (var (boost, parameter) in building.heroUpgrades.Values.SelectMany(static group => group.GetAllBoosts()))
                    if (boost is not null) Require(building, $"GAIN_{parameter}");
            }
        }

        foreach (var building in tables.Def.Constructions.Items)
            if (building.worldUiKey is CoreConstants.WorldUIKeys.MINE or CoreConstants.WorldUIKeys.MARKET or CoreConstants.WorldUIKeys.MARKET_UNLOCK or CoreConstants.WorldUIKeys.UNIT_FARM)
                Require(building, $"CONSTRUCTION_{building.key}"); // the title of its page
        foreach (var building in tables.Def.Constructions.Items.Where(static building => building.buildCondition is not null)) Require(building, Lock + building.key);
        foreach (var building in tables.Def.Constructions.Items)
            foreach (var category in building.upgradeSubcategoriesRequirements.Keys)
                Require(building, $"GROUP_{category}");
        // For "upgrades_Level >= 3", each lock text must contain "3", or the size at level 3 if
        // there is one. Level 1 needs no number, as it only means that the building stands.
        foreach (var building in tables.Def.Constructions.Items)
            foreach (Match level in NeededLevel().Matches(building.buildCondition?.Expression ?? ""))
                if (level.Groups[2].Value != "1" && NameOf(level) is var name && texts.Of(Lock + building.key).Any(text => !text.Contains(name)))
                    tables.Report(building, "build_condition", $"{building.key}: The text '{Lock}{building.key}' doesn't name level {name}");

        string NameOf(Match level) =>
            tables.Def.Constructions.TryGet(level.Groups[1].Value, out var needed) && needed.SizeAt(int.Parse(level.Groups[2].Value, CultureInfo.InvariantCulture)) is { } size ? BigString.ToString(size) : level.Groups[2].Value;

        void Require(ConstructionDef building, string text)
        {
            if (!texts.Has(text)) tables.Report(building, null, $"{building.key}: There is no text '{text}'");
        }
    }

    /// <summary>An AmplifierWorldView is the sign "Amplifier".</summary>
    [GeneratedRegex("""\bfor="(\w+)WorldView["]""")]
    private static partial Regex Sign();

    /// <summary>
    /// The rest of the key may hold no braces, so keys with a level are left to the next pattern.
    /// </summary>
    [GeneratedRegex("""<Text\b[^>]*\bkey="([^"{}]+)\{construction_key\}([^"{}]*)["]""")]
    private static partial Regex TextOfBuilding();

    [GeneratedRegex("""<Text\b[^>]*\bkey="([^"{}]+)\{construction_key\}_\{next_lvl\}["]""")]
    private static partial Regex TextOfLevel();

    /// <summary>
    /// Finds only "at least" comparisons with a plain number; conditions with "_Built" don't match.
    /// </summary>
    [GeneratedRegex(@"(\w+)_Level\s*>=\s*(\d+)")]
    private static partial Regex NeededLevel();
}
