/*
 * Describes rewards as small immutable values and unpacks nested ones. The amount type decides
 * which one of the three amounts counts, and the getters of the other two throw, so callers check
 * AmountType or AmountTypeIs first. A loot box holds further drops, which may be boxes again, and
 * DropUtils flattens such a tree or packs a list into one box.
 */
using Number = Grellix.Framework.BigDouble;

namespace Grellix.Framework;

/// <summary>
/// DropFormatter saves these numbers, so changing one would change the meaning of saved drops. None
/// of them is 0, so a default Drop has no valid type: its amount getters throw, its text amount is
/// empty and it can't be serialized.
/// </summary>
public enum DropAmountType
{
    Int = 1,
    BigDouble = 2,
    LootBox = 3,
}

/// <summary>A reward of any kind: so much of something, or several rewards in one.</summary>
public readonly struct Drop
{
    readonly string? itemType, itemKey;
    readonly DropAmountType amountType;
    readonly int intAmount;
    readonly Number bigDoubleAmount;
    readonly Drop[]? lootBoxDrops;

    /// <summary>
    /// Takes the values unchecked. The factories below fill the amounts that don't belong to the
    /// type with zero or null.
    /// </summary>
    public Drop(string? itemType, string? itemKey, DropAmountType dropAmountType, int intAmount, Number bigDoubleAmount, Drop[]? lootBoxDrops)
    {
        this.itemType = itemType;
        this.itemKey = itemKey;
        amountType = dropAmountType;
        this.intAmount = intAmount;
        this.bigDoubleAmount = bigDoubleAmount;
        this.lootBoxDrops = lootBoxDrops;
    }

    /// <summary>
    /// An empty box marked by its two names. IsNone tests the type and these names but not the
    /// content, so other empty boxes aren't None.
    /// </summary>
    public static Drop None => LootBox("none", "none", []);

    public static Drop Int(string? itemType, string? itemKey, int amount) => new(itemType, itemKey, DropAmountType.Int, amount, default, null);

    public static Drop BigDouble(string? itemType, string? itemKey, Number amount) =>
        new(itemType, itemKey, DropAmountType.BigDouble, 0, amount, null);

    public static Drop LootBox(string? itemType, string? itemKey, Drop[]? drops) =>
        new(itemType, itemKey, DropAmountType.LootBox, 0, default, drops ?? []);

    /// <summary>Both amounts in one, under the key of the first.</summary>
    public static Drop MergedAmount(Drop drop1, Drop drop2) => new(
        drop1.itemType, drop1.itemKey, drop1.amountType, drop1.intAmount + drop2.intAmount, drop1.bigDoubleAmount + drop2.bigDoubleAmount, null);

    public string? ItemKey => itemKey;

    public DropAmountType AmountType => amountType;

    public int IntAmount => amountType == DropAmountType.Int ? intAmount : throw NoAmount(nameof(IntAmount));

    public Number BigDoubleAmount => amountType == DropAmountType.BigDouble ? bigDoubleAmount : throw NoAmount(nameof(BigDoubleAmount));

    /// <summary>
    /// The array is null in a drop from MergedAmount, which keeps no content, and then reads as
    /// empty.
    /// </summary>
    public Drop[] LootBoxDrops => amountType == DropAmountType.LootBox ? lootBoxDrops ?? [] : throw NoAmount(nameof(LootBoxDrops));

    public string? GetItemType() => itemType;

    public bool ItemTypeIs(string? type) => itemType == type;

    public bool AmountTypeIs(DropAmountType type) => amountType == type;

    public bool IsNone() => amountType == DropAmountType.LootBox && itemType == "none" && itemKey == "none";

    /// <summary>The amount as the player reads it.</summary>
    public string GetStringAmount() => amountType switch
    {
        DropAmountType.LootBox => LootBoxDrops.Length.ToString(Number.Culture),
        DropAmountType.BigDouble => BigString.ToString(bigDoubleAmount),
        DropAmountType.Int => intAmount.ToString(Number.Culture),
        _ => "",
    };

    public override string ToString() => amountType switch
    {
        DropAmountType.LootBox => $"[Drop: type={itemType}, key={itemKey}, lootBoxDrops={string.Join(", ", LootBoxDrops)}]",
        DropAmountType.BigDouble => $"[Drop: type={itemType}, key={itemKey}, bigDoubleAmount={bigDoubleAmount}]",
        DropAmountType.Int => string.Create(Number.Culture, $"[Drop: type={itemType}, key={itemKey}, intAmount={intAmount}]"),
        _ => nameof(Drop),
    };

    /// <summary>
    /// Only builds the exception. The callers throw it, which lets them stay single expressions.
    /// </summary>
    InvalidOperationException NoAmount(string amount) => new($"Cannot get {amount} for {amountType} drop");
}

public static class DropUtils
{
    /// <summary>Everything that is in the drop, without the boxes around it.</summary>
    public static List<Drop> GetAllDrops(Drop drop)
    {
        List<Drop> list = [];
        GetAllDrops(list, drop);
        return list;
    }

    /// <summary>
    /// Goes depth first and keeps the order: a box with 3 and an inner box with 4 and 5 adds 3, 4,
    /// 5. Empty boxes, and so None, add nothing. The list isn't cleared, so results of several
    /// calls can be gathered in it.
    /// </summary>
    public static void GetAllDrops(List<Drop> list, Drop drop)
    {
        if (!drop.AmountTypeIs(DropAmountType.LootBox)) list.Add(drop);
        else foreach (var nested in drop.LootBoxDrops) GetAllDrops(list, nested);
    }

    /// <summary>One drop stays as it is, any other number of them goes into a box.</summary>
    public static Drop Combine(IReadOnlyList<Drop> drops, string itemType, string itemKey) =>
        drops.Count == 1 ? drops[0] : Drop.LootBox(itemType, itemKey, [.. drops]);
}
