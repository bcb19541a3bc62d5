namespace Grellix.Domain;

/// <summary>What comes out of a reactor is a unit, and it comes out in the zone of the same name. For each chance it says something while the wheel turns.</summary>
sealed class ReactorsRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        var texts = tables.Share(static check => new CheckedTexts(check));
        foreach (var def in tables.Def.Reactors.Items)
        {
            for (var phase = 1; phase <= def.probabilityKeys.Count && !texts.IsEmpty; phase++)
                if (!texts.Has($"FOCUS_reactor_state_{phase}")) tables.Report(def, "probability_keys", $"{def.key}: There is no text 'FOCUS_reactor_state_{phase}'");
            CheckZone(def.spawnUnitOnFail, "spawn_unit_on_fail");
            CheckZone(def.spawnUnitOnSuccess, "spawn_unit_on_success");

            void CheckZone(string key, string column)
            {
                if (!tables.Def.UnitZones.TryGet(key, out _)) tables.Report(def, column, $"{def.key}.{column}: There is no '{key}' in UnitZones");
            }
        }
    }
}
