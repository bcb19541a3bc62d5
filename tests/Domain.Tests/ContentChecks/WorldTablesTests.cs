/*
 * Opens the content of the brokenworld folder and compares the whole report of ContentCheck.Run
 * with one expected text, so a finding that is extra, missing, reordered or reworded fails the
 * test.
 */
namespace Grellix.Domain.Tests;

public sealed class WorldTablesTests
{
    [Fact]
    public void Places_that_could_not_be_played_are_reported()
    {
        // This has to come before ContentCheck.Run, which takes no argument and so depends on what
        // was opened. The expected lines lack configs/default/ because it is cut from the report
        // before the comparison.
        Assets.Open(Path.Combine(SourceFolder.Root, "tests", "content", "brokenworld"));

        Assert.Equal(
            """
            decorations.yaml:6: fir: 'oak' is always shown instead
            fog_areas.yaml:10: mist: There is no cell 6
            fog_areas.yaml:12: mist: There is no cell -1
            freeze_states.yaml:1: cold: There are no freeze levels
            gate_timers.yaml:4: gate.condition_expression: Expected a value at character 4 of '1 +'
            heroes.yaml:1: grellix: There is no default skin of the type PlayerBody
            locations.yaml:6: Main: No level has an experience
            unit_farms.yaml:3: empty: The farm grows nothing
            unit_farms.yaml:9: crowded: The farm has only 6 cells
            unit_zones.yaml:7: once: The pool has no cooldown
            unit_zones.yaml:10: once: The patrol area is smaller than the spawn radius
            units.yaml:5: hopper: 'upgrades_Level' isn't known yet when the multiplier is worked out
            """,
            string.Join('\n', ContentCheck.Run()).Replace("configs/default/", ""));
    }
}
