namespace Grellix.Domain;

/// <summary>One fog area: a grid of fog cells over part of a location that the player unlocks for currencies.</summary>
[DDEObject]
public sealed class FogAreaDef
{
    [DDE("key")] public string key;
    [DDE("condition_expression", null)] public FormulaPredicate? activePredicate;
    [DDE("pos_x")] public float posX;
    [DDE("pos_z")] public float posZ;
    /// <summary>The length of a cell's side.</summary>
    [DDE("cell_size")] public float cellSize;
    /// <summary>How many cells stand side by side.</summary>
    [DDE("cell_count_x")] public int cellCountX;
    /// <summary>How many stand behind each other.</summary>
    [DDE("cell_count_z")] public int cellCountZ;
    [DDE("template"), DDEAsset(ContentKind.WorldTemplate)] public string template;
    [DDE("location", "Main"), DDEExternalKey(typeof(LocationDef))] public string location;
    /// <summary>Of one cell, by currency. "n" says how far it is.</summary>
    [DDE("unlock_price"), DDEExternalKey(typeof(CurrencyDef)), DDEFormula("n", IsShared = false)] public Dictionary<string, FormulaBigDouble> unlockPrice;
    /// <summary>Free from the beginning.</summary>
    [DDE("initial_unlocked_cell_idx", DDE.Empty)] public List<int> initialUnlockedCellIdx;
    /// <summary>No way leads through these cells.</summary>
    [DDE("wall_cell_idx", DDE.Empty)] public List<int> wallCellIdx;
    /// <summary>From these cells the way is counted: the farther a cell, the higher its "n" in the price.</summary>
    [DDE("cost_map_origin_cell_idx", DDE.Empty)] public List<int> costMapOriginCellIdx;
}

/// <summary>The cells that an area names are in its grid.</summary>
sealed class FogCellsRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        foreach (var def in tables.Def.FogAreas.Items)
        {
            Check(def.initialUnlockedCellIdx, "initial_unlocked_cell_idx");
            Check(def.wallCellIdx, "wall_cell_idx");
            Check(def.costMapOriginCellIdx, "cost_map_origin_cell_idx");

            void Check(List<int> cells, string column)
            {
                foreach (var cell in cells)
                    if (cell < 0 || cell >= def.cellCountX * def.cellCountZ)
                        tables.Report(def, column, $"{def.key}: There is no cell {cell}");
            }
        }
    }
}
