/*
 * Packs the cleared cells into words of 32 bits: cell 37 is bit 5 of word 1. The list grows only
 * when a cell is set, so a cell beyond its end reads as locked.
 */
namespace Grellix.Domain;

/// <summary>One area under fog: the cells that the player has cleared, a bit each.</summary>
public sealed class FogAreaData : UdObject
{
    const int BITS_PER_INT = 32;

    public readonly UdListValue<int> UnlockedCells;

    public FogAreaData(UdArgs args) : base(args)
    {
        UnlockedCells = Child("cells");
    }

    /// <summary>
    /// The test is != 0 and not &gt; 0, because bit 31 alone makes the int negative.
    /// </summary>
    public bool IsCellUnlocked(int idx) =>
        idx / BITS_PER_INT < UnlockedCells.Count && (UnlockedCells[idx / BITS_PER_INT] & (1 << (idx % BITS_PER_INT))) != 0;

    public void SetCellUnlocked(int idx, bool unlocked)
    {
        var word = idx / BITS_PER_INT;
        while (UnlockedCells.Count <= word) UnlockedCells.Add(0);

        var bit = 1 << (idx % BITS_PER_INT);
        UnlockedCells[word] = unlocked ? UnlockedCells[word] | bit : UnlockedCells[word] & ~bit;
    }

    public void ClearAll(FogAreaDef def)
    {
        for (var idx = 0; idx < def.cellCountX * def.cellCountZ; idx++)
            if (!IsCellUnlocked(idx)) SetCellUnlocked(idx, true);
    }
}
