/*
 * Checks what BoostInfos derives when it describes a boost: category and name keys, the two
 * filters and the match targets. Each test builds its infos afresh and shares no state.
 */
namespace Grellix.Domain.Tests;

public class BoostInfosTests
{
    [Theory]
    [InlineData("hq", "hq", null, "UPGRADE_hq")]
    [InlineData("hq", "walls", null, "UPGRADE_hq_walls")]
    [InlineData(null, null, null, "UPGRADE")]
    [InlineData("hq", "walls", "speed", "UPGRADE_speed")]
    public void An_upgrade_belongs_to_a_category(string? construction, string? subCategory, string? category, string expected)
    {
        // The first rule that fits decides: a category key of its own replaces both other parts,
        // so "speed" hides hq and walls. A sub-category equal to its construction isn't repeated,
        // which gives UPGRADE_hq.
        var info = BoostInfos.Upgrade("u1", new UpgradeDef { construction = construction, subCategory = subCategory, upgradeCategoryKey = category });

        Assert.Equal((expected, "UPGRADE_NAME_u1"), (info.category, info.localizationKey));
    }

    [Fact]
    public void Filters_know_cold_zones_and_targets()
    {
        BoostInfo[] infos = [BoostInfos.Freeze("f"), BoostInfos.Biom("b"), BoostInfos.Construction("hq"), BoostInfos.Upgrade("u", null, null, null, "zone", null, null, null)];

        Assert.Equal([false, true, true, true], infos.Select(BoostInfos.WithoutFreezeFilter));
        // The upgrade made with "zone" drops out here too, though it passes the filter above.
        Assert.Equal([false, false, true, false], infos.Select(BoostInfos.WithoutFreezeAndBiomFilter));
        // Without tags the result is null, not an empty list.
        Assert.Null(BoostInfos.GetMatchTargets(BoostInfos.Construction("hq")));
        Assert.Equal([new BoostTag("winter")], BoostInfos.GetMatchTargets(BoostInfos.Construction("hq", [new("winter")])));
    }
}
