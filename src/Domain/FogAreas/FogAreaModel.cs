using System.Numerics;

namespace Grellix.Domain;

public enum FogAreaCellUnlockAvailabilityType
{
    Available = 0,
    NotEnoughCurrency = 1,
    AlreadyUnlocked = 2,
    Blocked = 3,
}

/// <summary>A grid of fog cells that the player buys away one by one. The farther a cell is from where the area begins, the more it costs.</summary>
public sealed class FogAreaModel : Model<FogAreaDef, FogAreaData>
{
    static readonly (int X, int Z)[] nearCellOffsets = [(-1, 0), (1, 0), (0, -1), (0, 1)];

    readonly CurrenciesModel currencies;
    readonly Computed<bool> isActive;
    readonly Dictionary<int, Dictionary<string, BigDouble>> unlockCostByNum = [];
    int[]? unlockCostMap;

    public FogAreaModel(Lifetime lifetime, FogAreaDef def, FogAreaData data, AppSharedFormulaContext formulas, CurrenciesModel currencies) : base(lifetime, def, data)
    {
        this.currencies = currencies;
        isActive = new Computed<bool>(lifetime, () => Def.activePredicate?.Calc(formulas) ?? true);
        WallCellIdx = [.. def.wallCellIdx];
    }

    public string Key => Def.key;
    public string Template => Def.template;
    public string Location => Def.location;
    public bool IsActive => isActive.Value;
    public int CellCountX => Def.cellCountX;
    public int CellCountZ => Def.cellCountZ;
    public Vector3 CellSize => new(Def.cellSize, 0, Def.cellSize);
    public Vector3 CenterPosition => new(Def.posX, 0, Def.posZ);
    public Vector3 TotalSize => new(Def.cellSize * CellCountX, 0, Def.cellSize * CellCountZ);
    public Vector3 CornerPosition => CenterPosition - TotalSize / 2;

    /// <summary>Never under fog, but there is no way through them.</summary>
    public HashSet<int> WallCellIdx { get; }

    /// <summary>The steps from the nearest origin to each cell, origins being 1. What can't be reached is 0.</summary>
    public int[] UnlockCostMap => unlockCostMap ??= CalcCostMap(Def);

    public static int GetCellIdxFromCoords(FogAreaDef def, int x, int z) => x + z * def.cellCountX;

    public static void GetCellCoordsFromIdx(FogAreaDef def, int idx, out int x, out int z) => (z, x) = Math.DivRem(idx, def.cellCountX);

    public static bool IsCellCoordsValid(FogAreaDef def, int x, int z) => x >= 0 && x < def.cellCountX && z >= 0 && z < def.cellCountZ;

    public Vector3 MiddleOf(int idx)
    {
        GetCellCoordsFromIdx(Def, idx, out var x, out var z);
        return CornerPosition + new Vector3((x + 0.5f) * Def.cellSize, 0, (z + 0.5f) * Def.cellSize);
    }

    /// <summary>Where one stands to clear a cell: just outside, beside one that is clear.</summary>
    public Vector3 BesideCell(int idx)
    {
        GetCellCoordsFromIdx(Def, idx, out var x, out var z);
        foreach (var offset in nearCellOffsets)
            if (IsCellCoordsValid(Def, x + offset.X, z + offset.Z) && IsCellUnlockedByUser(GetCellIdx(x + offset.X, z + offset.Z)))
                return Vector3.Lerp(MiddleOf(idx), MiddleOf(GetCellIdx(x + offset.X, z + offset.Z)), 0.9f);
        return MiddleOf(idx);
    }

    /// <summary>Among all areas.</summary>
    public string NameOfCell(int idx) => $"{Key} {idx}";

    public int GetCellIdx(int x, int z) => GetCellIdxFromCoords(Def, x, z);

    public bool IsCellUnlockedByUser(int idx) => Data.IsCellUnlocked(idx);

    /// <summary>There is no fog.</summary>
    public bool IsCellEmpty(int idx) => IsCellUnlockedByUser(idx) || WallCellIdx.Contains(idx);

    /// <summary>The fog is cleared from where the area begins.</summary>
    /// <returns>The cells on the way to a place that still lie in the fog. The last one can be cleared now.</returns>
    public List<int> HiddenOnWayTo(Vector3 pos)
    {
        var (cell, hidden) = (CellAt(pos), new List<int>());
        while (cell >= 0)
        {
            if (!IsCellEmpty(cell)) hidden.Add(cell);
            GetCellCoordsFromIdx(Def, cell, out var x, out var z);
            var steps = UnlockCostMap[cell];
            cell = -1;
            foreach (var offset in nearCellOffsets)
                if (IsCellCoordsValid(Def, x + offset.X, z + offset.Z) && GetCellIdx(x + offset.X, z + offset.Z) is var near && UnlockCostMap[near] == steps - 1 && steps > 1) cell = near;
        }

        return hidden;
    }

    /// <summary>Edges included.</summary>
    public bool Contains(Vector3 pos)
    {
        var (local, size) = (pos - CornerPosition, TotalSize);
        return local.X >= 0 && local.X <= size.X && local.Z >= 0 && local.Z <= size.Z;
    }

    /// <summary>Outside the area there is no fog, nor on its edges.</summary>
    public bool IsEmptyAtPosition(Vector3 pos)
    {
        var (local, size) = (pos - CornerPosition, TotalSize);
        if (local.X <= 0 || local.X >= size.X || local.Z <= 0 || local.Z >= size.Z) return true;
        return IsCellEmpty(CellAt(pos));
    }

    int CellAt(Vector3 pos)
    {
        var local = pos - CornerPosition;
        return GetCellIdx(Math.Clamp((int)(local.X / Def.cellSize), 0, CellCountX - 1), Math.Clamp((int)(local.Z / Def.cellSize), 0, CellCountZ - 1));
    }

    public bool HasAnyNearUnlockedCell(int idx)
    {
        GetCellCoordsFromIdx(Def, idx, out var x, out var z);
        foreach (var offset in nearCellOffsets)
            if (IsCellCoordsValid(Def, x + offset.X, z + offset.Z) && IsCellUnlockedByUser(GetCellIdx(x + offset.X, z + offset.Z)))
                return true;
        return false;
    }

    /// <summary>The same for all cells of a ring.</summary>
    public Dictionary<string, BigDouble> GetCellUnlockCost(int idx)
    {
        var num = UnlockCostMap[idx];
        if (unlockCostByNum.TryGetValue(num, out var cost)) return cost;

        var context = new FormulaContext<BigDouble>();
        context.RegisterVariable("n", () => num);
        unlockCostByNum[num] = cost = [];
        foreach (var (currency, formula) in Def.unlockPrice)
            if (formula.Calc(context) is var amount && amount != BigDouble.Zero)
                cost[currency] = amount;
        return cost;
    }

    /// <summary>Coins for the cheapest cell that can be cleared now. None: there is no such cell.</summary>
    public BigDouble? CurrentPrice
    {
        get
        {
            BigDouble? least = null;
            for (var idx = 0; idx < CellCountX * CellCountZ; idx++)
                if (GetCellUnlockAvailability(idx) is FogAreaCellUnlockAvailabilityType.Available or FogAreaCellUnlockAvailabilityType.NotEnoughCurrency
                    && GetCellUnlockCost(idx).GetValueOrDefault(CurrencyKeys.Money) is var price && (least is null || price < least)) least = price;
            return least;
        }
    }

    public FogAreaCellUnlockAvailabilityType GetCellUnlockAvailability(int idx)
    {
        if (IsCellEmpty(idx)) return FogAreaCellUnlockAvailabilityType.AlreadyUnlocked;
        if (!HasAnyNearUnlockedCell(idx) || (Def.soldCellIdx >= 0 && Def.soldCellIdx != idx)) return FogAreaCellUnlockAvailabilityType.Blocked;
        return currencies.CanPay(GetCellUnlockCost(idx)) ? FogAreaCellUnlockAvailabilityType.Available : FogAreaCellUnlockAvailabilityType.NotEnoughCurrency;
    }

    public static int[] CalcCostMap(FogAreaDef def)
    {
        var map = new int[def.cellCountX * def.cellCountZ];
        var walls = def.wallCellIdx.ToHashSet();
        var queue = new Queue<int>();
        foreach (var origin in def.costMapOriginCellIdx) Reach(origin, 1);
        while (queue.TryDequeue(out var idx))
        {
            GetCellCoordsFromIdx(def, idx, out var x, out var z);
            foreach (var offset in nearCellOffsets)
                if (IsCellCoordsValid(def, x + offset.X, z + offset.Z) && GetCellIdxFromCoords(def, x + offset.X, z + offset.Z) is var near && !walls.Contains(near))
                    Reach(near, map[idx] + 1);
        }

        return map;

        // The nearest cells come first, so the first number stays.
        void Reach(int idx, int num)
        {
            if (map[idx] != 0) return;
            map[idx] = num;
            queue.Enqueue(idx);
        }
    }
}
