using System.Numerics;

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
    /// <summary>The only cell that is for sale: all the fog lifts with it. -1: each one is sold for itself.</summary>
    [DDE("sold_cell_idx", -1)] public int soldCellIdx;
    /// <summary>From these cells the way is counted: the farther a cell, the higher its "n" in the price.</summary>
    [DDE("cost_map_origin_cell_idx", DDE.Empty)] public List<int> costMapOriginCellIdx;
}

/// <summary>The cells that an area names are in its grid, and nobody pays for one that hides nothing.</summary>
sealed class FogCellsRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        foreach (var def in tables.Def.FogAreas.Items)
        {
            Check(def.initialUnlockedCellIdx, "initial_unlocked_cell_idx");
            Check(def.wallCellIdx, "wall_cell_idx");
            Check(def.costMapOriginCellIdx, "cost_map_origin_cell_idx");
            if (def.soldCellIdx != -1) Check([def.soldCellIdx], "sold_cell_idx");
            for (var cell = 0; cell < def.cellCountX * def.cellCountZ; cell++)
                if (!def.initialUnlockedCellIdx.Contains(cell) && !def.wallCellIdx.Contains(cell) && !HidesAnything(def, cell, tables))
                    tables.Report(def, "initial_unlocked_cell_idx", $"{def.key}: Cell {cell} hides nothing, but isn't free");

            void Check(List<int> cells, string column)
            {
                foreach (var cell in cells)
                    if (cell < 0 || cell >= def.cellCountX * def.cellCountZ)
                        tables.Report(def, column, $"{def.key}: There is no cell {cell}");
            }
        }
    }

    static bool HidesAnything(FogAreaDef def, int cell, CheckedTables tables)
    {
        FogAreaModel.GetCellCoordsFromIdx(def, cell, out var x, out var z);
        var (west, south) = (def.posX + (x - def.cellCountX / 2f) * def.cellSize, def.posZ + (z - def.cellCountZ / 2f) * def.cellSize);
        return tables.Def.UnitZones.Items.Any(ring => ring.location == def.location && Reaches(ring.posX, ring.posZ, ring.maxPatrolArea))
            || tables.Def.Constructions.Items.Any(building => building.location == def.location && Reaches(building.posX, building.posZ, 0));

        bool Reaches(float atX, float atZ, float radius) =>
            Vector2.Distance(new Vector2(atX, atZ), Vector2.Clamp(new Vector2(atX, atZ), new Vector2(west, south), new Vector2(west, south) + new Vector2(def.cellSize))) < radius + 0.01f;
    }
}
