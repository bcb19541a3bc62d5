namespace Grellix.Domain;

/// <summary>One level of cold: the range of the cold ratio (cold damage taken divided by the temperature capacity) it covers, from "start" inclusive to "end" exclusive. The first level of the table, in load order, whose range holds the ratio is the current one; when none holds, the last level of the table is.</summary>
[DDEObject]
public sealed class FreezeLevelDef
{
    [DDE("key")] public string key;
    /// <summary>How the screen calls it.</summary>
    [DDE("level")] public int level;
    /// <summary>From this share of cold damage on.</summary>
    [DDE("start")] public float startRange;
    /// <summary>Up to this share.</summary>
    [DDE("end")] public float endRange;
}

/// <summary>Whoever can be cold is always in one of the levels.</summary>
sealed class FreezeLevelsRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        if (tables.Def.FreezeLevels.Items.Count == 0 && tables.Def.FreezeStates.Items is [var state, ..])
            tables.Report(state, null, $"{state.key}: There are no freeze levels");
    }
}
