/*
 * Checks the quest table against the tables of currencies, units, zones, farms and mines, and then
 * against the texts, and reports each problem on the row it belongs to. Check goes from the
 * structure of the quests to where their currencies come from and go, and ends with the titles and
 * descriptions. A report doesn't stop it, so one quest can be reported several times. Without
 * texts it returns early, so a check that needs none belongs before that return.
 */
using System.Globalization;
using System.Text.RegularExpressions;

namespace Grellix.Domain;

/// <summary>Quests that could never be finished, or too early, and those that say nothing.</summary>
sealed partial class QuestsRule : TablesRule
{
    /// <summary>So many letters the line at the top of the screen has room for.</summary>
    const int LongestTitle = 30;

    protected override void Check(CheckedTables tables)
    {
        var quests = tables.Def.Quests.Items;
        // Turns the goals round: from the key of a part to the quests that ask for it. A quest
        // that is no part of another gets an empty sequence, so the check of conditions below
        // passes it.
        var wholes = quests.SelectMany(static whole => whole.questGoal, static (whole, part) => (Part: part, Whole: whole)).ToLookup(static pair => pair.Part, static pair => pair.Whole);
        foreach (var quest in quests)
        {
            // The conditions are compared as written. A part with a condition is reported if a
            // quest around it has another one or none at all, since null differs from any
            // expression.
            if (quest.enabledCondition is { } condition && wholes[quest.key].Any(whole => whole.enabledCondition?.Expression != condition.Expression))
                tables.Report(quest, "enabled_condition", $"{quest.key}: What isn't there yet isn't asked for, so the quest around it could be finished without it");
            // Goals of every kind count together here, so a main quest with two currencies and no
            // parts passes, and one with a single part is reported.
            if (quest is { isMainQuest: true, excludeInNewUiWin: false } && CountGoals(quest) < 2)
                tables.Report(quest, null, $"{quest.key}: The quest list shows the parts of a main quest, and this one has none");
        }

        var asked = quests.SelectMany(static quest => quest.currencyGoal.Keys).ToHashSet();
        foreach (var currency in tables.Def.Currencies.Items)
            if (currency is { category: CurrencyCategory.Quest, saleConstruction: null } && asked.Contains(currency.key))
                tables.Report(currency, null, $"{currency.key}: No building takes what its quest asks for");

        // Only units that some zone or farm brings count as a source. What a unit costs is no help
        // to a quest if the unit turns up in neither.
        var brought = tables.Def.UnitZones.Items.Select(static zone => zone.unitKey).Concat(tables.Def.UnitFarms.Items.SelectMany(static farm => farm.units)).ToHashSet();
        var paid = tables.Def.Units.Items.Where(unit => brought.Contains(unit.key)).SelectMany(static unit => unit.cost.Keys.Concat(unit.costDynamic.Keys))
            .Concat(tables.Def.Mines.Items.Select(static mine => mine.minesCurrencyKey ?? "")).ToHashSet();
        foreach (var quest in quests)
            foreach (var currency in quest.currencyGoal.Keys)
                if (!paid.Contains(currency)) tables.Report(quest, "currency_goal", $"{quest.key}: No ring, bed or mine brings {currency}");

        var texts = tables.Share(static check => new CheckedTexts(check));
        if (texts.IsEmpty) return;
        foreach (var quest in quests)
        {
            if (!texts.Has($"{quest.key}_Description")) tables.Report(quest, null, $"{quest.key}: There is no text '{quest.key}_Description'");
            var title = $"{quest.key}_Short_Title";
            if (!quest.useShortDescription && texts.Has(title)) tables.Report(quest, null, $"{quest.key}: Nobody reads the text '{title}' without use_short_description");
            if (!quest.useShortDescription) continue;
            if (!texts.Has(title)) tables.Report(quest, "use_short_description", $"{quest.key}: There is no text '{title}'");
            // Empty when each goal is a single one or there is nothing to count, and then the
            // numbers in the title aren't checked.
            var amounts = AmountsOf(quest).ToList();
            foreach (var text in texts.Of(title))
            {
                if (text.Length > LongestTitle) tables.Report(quest, "use_short_description", $"{quest.key}: '{text}' is longer than {LongestTitle} letters");
                // One fitting number is enough, and a title without digits passes. With a goal of
                // 50, 'Bring 50' and 'Bring 50 in 2 days' are fine, while 'Bring 5' is reported.
                if (amounts.Count > 0 && Number().Count(text) > 0 && !Number().Matches(text).Any(number => amounts.Contains(number.Value)))
                    tables.Report(quest, null, $"{quest.key}: '{text}' names another number than its goal, which is {string.Join(" or ", amounts)}");
            }
        }
    }

    /// <summary>Of what is counted beside the title. A single one needs no number, and levels of the player are shown as others.</summary>
    static IEnumerable<string> AmountsOf(QuestDef quest) => ((Dictionary<string, int>[])[quest.currencyGoal, quest.constructionGoal, quest.biomGoal, quest.upgradeCategoryGoal])
        .SelectMany(static goal => goal.Values).Where(static amount => amount > 1).Select(static amount => amount.ToString(CultureInfo.InvariantCulture));

    /// <summary>
    /// Takes a whole run of digits, so that 50 is compared as 50 and never passes for a goal of 5.
    /// </summary>
    [GeneratedRegex(@"\d+")]
    private static partial Regex Number();

    /// <summary>
    /// Counts the entries and not their amounts: one currency asked for 50 times is one goal.
    /// </summary>
    static int CountGoals(QuestDef quest) => quest.currencyGoal.Count + quest.questGoal.Count + quest.constructionGoal.Count + quest.biomGoal.Count
        + quest.upgradeCategoryGoal.Count + quest.locationLevelGoal.Count;
}
