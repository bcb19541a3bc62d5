/*
 * Writes drops and reward slots as MessagePack arrays of four values and reads them back. Values
 * have no names in the data, so Serialize and Deserialize of each formatter must keep the same
 * order and count. DropFormatter calls itself for the content of loot boxes, and both formatters
 * leave big amounts to BigDoubleFormatter.
 */
using MessagePack;
using MessagePack.Formatters;

namespace Grellix.Framework;

public sealed class DropFormatter : IMessagePackFormatter<Drop>
{
    public static readonly DropFormatter Instance = new();

    public void Serialize(ref MessagePackWriter writer, Drop value, MessagePackSerializerOptions options)
    {
        writer.WriteArrayHeader(4);
        writer.Write((int)value.AmountType);
        writer.Write(value.GetItemType());
        writer.Write(value.ItemKey);
        // The fourth value depends on the type written first: a number, a big number, or an array
        // of drops that each have their own header of 4.
        switch (value.AmountType)
        {
            case DropAmountType.Int:
                writer.Write(value.IntAmount);
                break;
            case DropAmountType.BigDouble:
                BigDoubleFormatter.Instance.Serialize(ref writer, value.BigDoubleAmount, options);
                break;
            case DropAmountType.LootBox:
                writer.WriteArrayHeader(value.LootBoxDrops.Length);
                foreach (var drop in value.LootBoxDrops) Serialize(ref writer, drop, options);
                break;
            default:
                // A default Drop ends here, after the header and three values have already been
                // written.
                throw UnknownType(value.AmountType);
        }
    }

    public Drop Deserialize(ref MessagePackReader reader, MessagePackSerializerOptions options)
    {
        if (reader.ReadArrayHeader() != 4) throw new MessagePackSerializationException("invalid serialized drop");
        // Throws if boxes are nested deeper than the options allow, which keeps damaged data from
        // exhausting the stack.
        options.Security.DepthStep(ref reader);

        // The cast accepts any number. An unknown one is refused by the last arm of the switch.
        var amountType = (DropAmountType)reader.ReadInt32();
        var itemType = reader.ReadString();
        var itemKey = reader.ReadString();
        var drop = amountType switch
        {
            DropAmountType.Int => Drop.Int(itemType, itemKey, reader.ReadInt32()),
            DropAmountType.BigDouble => Drop.BigDouble(itemType, itemKey, BigDoubleFormatter.Instance.Deserialize(ref reader, options)),
            DropAmountType.LootBox => Drop.LootBox(itemType, itemKey, ReadDrops(ref reader, options)),
            _ => throw UnknownType(amountType),
        };
        // Undoes DepthStep, so that only nesting counts and not neighbours: in a box of three
        // plain drops the depth goes to 2 and back to 1 three times.
        reader.Depth--;
        return drop;
    }

    Drop[] ReadDrops(ref MessagePackReader reader, MessagePackSerializerOptions options)
    {
        // A damaged header may promise far more drops than there are, so nothing is reserved for them.
        List<Drop> drops = [];
        // The header is read once, as the start of the count. If the data ends sooner, the reader
        // throws and no shortened box is returned.
        for (var left = reader.ReadArrayHeader(); left > 0; left--) drops.Add(Deserialize(ref reader, options));
        return [.. drops];
    }

    static ArgumentOutOfRangeException UnknownType(DropAmountType type) => new(nameof(type), type, "Unknown amount type of a drop");
}

/// <summary>The name on screen isn't saved.</summary>
public sealed class RewardSlotFormatter : IMessagePackFormatter<RewardSlot>
{
    public static readonly RewardSlotFormatter Instance = new();

    public void Serialize(ref MessagePackWriter writer, RewardSlot value, MessagePackSerializerOptions options)
    {
        writer.WriteArrayHeader(4);
        writer.Write((int)value.Type);
        writer.Write(value.Key);
        BigDoubleFormatter.Instance.Serialize(ref writer, value.Amount, options);
        writer.Write(value.UpgradeIsPercent);
    }

    public RewardSlot Deserialize(ref MessagePackReader reader, MessagePackSerializerOptions options)
    {
        if (reader.ReadArrayHeader() != 4) throw new MessagePackSerializationException("invalid serialized RewardSlot");
        // C# evaluates arguments from left to right, so their order here is the order of reading
        // and must match Serialize. The null stands in the place of the name.
        return new RewardSlot((RewardType)reader.ReadInt32(), reader.ReadString(), null,
            BigDoubleFormatter.Instance.Deserialize(ref reader, options), reader.ReadBoolean());
    }
}
