/*
 * Reads and writes the number and time types for MessagePack. The protected kinds are saved just
 * like plain ones: ProtectedBigDouble passes through BigDoubleFormatter, and ProtectedInt is a
 * bare integer. The formatters keep no changing state, so one Instance of each can be shared.
 */
using System.Globalization;
using MessagePack;
using MessagePack.Formatters;

namespace Grellix.Framework;

/// <summary>Amounts that a float can hold are saved as one, all others as text.</summary>
public sealed class BigDoubleFormatter : IMessagePackFormatter<BigDouble>
{
    public static readonly BigDoubleFormatter Instance = new();

    static readonly BigDouble floatMaxValue = float.MaxValue;

    public void Serialize(ref MessagePackWriter writer, BigDouble value, MessagePackSerializerOptions options)
    {
        // An amount within EPSILON of the greatest float isn't less than it and goes out as text,
        // so the conversion never yields infinity. A float keeps about seven digits, roughly what
        // == tells apart.
        if (BigDouble.Abs(value) < floatMaxValue) writer.Write(value.ToFloatUnsafe());
        else writer.Write(value.ToString());
    }

    /// <summary>
    /// The type found in the data decides, not the size of the amount. Serialize writes floats and
    /// texts only; the integer case also accepts whole numbers, such as those ProtectedIntFormatter
    /// writes, within the range of an int.
    /// </summary>
    public BigDouble Deserialize(ref MessagePackReader reader, MessagePackSerializerOptions options) => reader.NextMessagePackType switch
    {
        MessagePackType.Nil => throw new InvalidOperationException("typecode is null, struct not supported"),
        MessagePackType.Float => reader.ReadSingle(),
        MessagePackType.Integer => reader.ReadInt32(),
        _ => BigDouble.Parse(reader.ReadString()!),
    };
}

public sealed class ProtectedBigDoubleFormatter : IMessagePackFormatter<ProtectedBigDouble>
{
    public static readonly ProtectedBigDoubleFormatter Instance = new();

    public void Serialize(ref MessagePackWriter writer, ProtectedBigDouble value, MessagePackSerializerOptions options) =>
        BigDoubleFormatter.Instance.Serialize(ref writer, value, options);

    public ProtectedBigDouble Deserialize(ref MessagePackReader reader, MessagePackSerializerOptions options) =>
        BigDoubleFormatter.Instance.Deserialize(ref reader, options);
}

public sealed class ProtectedIntFormatter : IMessagePackFormatter<ProtectedInt>
{
    public static readonly ProtectedIntFormatter Instance = new();

    public void Serialize(ref MessagePackWriter writer, ProtectedInt value, MessagePackSerializerOptions options) => writer.Write(value.Value);

    public ProtectedInt Deserialize(ref MessagePackReader reader, MessagePackSerializerOptions options) => reader.ReadInt32();
}

/// <summary>Times are saved as MessagePack timestamps. Older saves may hold a text.</summary>
public sealed class GameTimeFormatter : IMessagePackFormatter<GameTime>
{
    public static readonly GameTimeFormatter Instance = new();

    /// <summary>
    /// ToDateTime marks a time without a Kind as universal, so the machine's zone doesn't shift it.
    /// </summary>
    public void Serialize(ref MessagePackWriter writer, GameTime value, MessagePackSerializerOptions options) => writer.Write(value.ToDateTime());

    /// <summary>
    /// A text must have the round-trip format "o", otherwise ParseExact throws. Its offset is
    /// worked in: 14:30 with +02:00 becomes 12:30 universal time, and a text without an offset
    /// counts as universal already.
    /// </summary>
    public GameTime Deserialize(ref MessagePackReader reader, MessagePackSerializerOptions options) =>
        new(reader.NextMessagePackType == MessagePackType.String
            ? DateTime.ParseExact(reader.ReadString()!, "o", CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal)
            : reader.ReadDateTime());
}
