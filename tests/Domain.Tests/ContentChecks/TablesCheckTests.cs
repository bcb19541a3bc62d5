/*
 * Runs the content check over tables with deliberate mistakes in form and reference: unknown
 * names, missing or doubled keys, unreadable values and formulas. The findings come back from
 * ContentCheck.Run, while a gap in the check itself is only logged, so the test looks at both.
 */
namespace Grellix.Domain.Tests;

public sealed class TablesCheckTests
{
    [Fact]
    public void Every_mistake_is_found_at_once()
    {
        // Must listen before the check runs, since the last assertion reads what was logged
        // meanwhile.
        using var log = new LogCapture();
        Assets.Open(Path.Combine(SourceFolder.Root, "tests", "content", "tables"));

        // One bad row doesn't end the check: currencies.yaml alone gives seven findings. A row
        // without a key leaves its place in the name blank, hence the two points in
        // CurrencyDef..key.
        Assert.Equal(
            """
            ascend.yaml:4: Eat.task_key: There is no 'sleeper' in Units
            currencies.yaml:1: Currencies has no row 'Money', which CurrencyKeys.Money asks for
            currencies.yaml:1: Currencies has no row 'HardCurrency', which CurrencyKeys.HardCurrency asks for
            currencies.yaml:3: CurrencyDef.Coins: Failed to parse 'max_amount(BigDouble)' property of 'CurrencyDef': Expected a number
            currencies.yaml:4: CurrencyDef.Coins: Unknown property 'colour' in 'CurrencyDef'
            currencies.yaml:7: Gems.show_zone: There is no 'caves' in Bioms
            currencies.yaml:8: Currencies has the key 'Gems' twice
            currencies.yaml:10: Missing required property: CurrencyDef..key
            locations.yaml:3: Main.location_scene: There is no 'scenes/Main' in scenes
            locations.yaml:6: Main.level_exp: A formula can't read 'm' here
            modifiers.yaml:5: strong.unit_keys: There is no 'hoper' in Units
            purchases.yaml:5: starter.drops.drops.currency: There is no 'Monney' in Currencies
            purchases.yaml:10: second.drops.formula_amount: Expected ')' at character 14 of 'gps_Gems * (2'
            rates.yaml:1: A row of Rates has no key
            units.yaml:1: Missing required property: UnitDef.hopper.size
            units.yaml:10: hopper.cost: There is no 'Mony' in Currencies
            units.yaml:11: hopper.drop_condition: A formula can't read 'F_Unknown' here
            unitz.yaml:1: No table reads this file
            """,
            string.Join('\n', ContentCheck.Run()).Replace("configs/default/", ""));
        // A kind of name that the check can't follow is no mistake in the content, so it isn't
        // among the findings above.
        Assert.Contains("The content check doesn't follow names of this kind yet: Picture", log.Messages);
    }
}
