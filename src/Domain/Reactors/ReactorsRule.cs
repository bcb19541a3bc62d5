namespace Grellix.Domain;

/// <summary>What comes out of a reactor is a unit, and it comes out in the zone of the same name.</summary>
sealed class ReactorsRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        foreach (var def in tables.Def.Reactors.Items)
        {
            CheckZone(def.spawnUnitOnFail, "spawn_unit_on_fail");
            CheckZone(def.spawnUnitOnSuccess, "spawn_unit_on_success");

            void CheckZone(string key, string column)
            {
                if (!tables.Def.UnitZones.TryGet(key, out _)) tables.Report(def, column, $"{def.key}.{column}: There is no '{key}' in UnitZones");
            }
        }
    }
}
