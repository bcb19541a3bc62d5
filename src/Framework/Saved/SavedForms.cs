/*
 * Settles how MessagePack writes and reads the values of the saved game. Options joins the game's
 * own formatters with the library's built-in ones and limits the nesting; records hand it down
 * through Serialize and Deserialize. ReadKey and Vector3Form turn input of the wrong shape into an
 * exception.
 */
using System.Numerics;
using MessagePack;
using MessagePack.Formatters;
using MessagePack.Resolvers;

namespace Grellix.Framework;

/// <summary>How each type of value stands in the saved game.</summary>
public static class SavedForms
{
    /// <summary>The game's own forms. All other types have the standard one.</summary>
    static readonly IMessagePackFormatter[] forms =
    [
        BigDoubleFormatter.Instance,
        ProtectedBigDoubleFormatter.Instance,
        ProtectedIntFormatter.Instance,
        GameTimeFormatter.Instance,
        DropFormatter.Instance,
        new ArrayFormatter<BigDouble>(),
        new ArrayFormatter<ProtectedBigDouble>(),
        new ArrayFormatter<ProtectedInt>(),
        new ArrayFormatter<GameTime>(),
        RewardSlotFormatter.Instance,
        new DateTimeForm(),
        new Vector3Form(),
    ];

    /// <summary>
    /// The game's forms are asked first, so a DateTime gets DateTimeForm and not the built-in
    /// formatter; a type that neither side knows makes MessagePack throw. This has to stand below
    /// the forms: static fields are set in the order of the text. Readers that call DepthStep fail
    /// at the 65th nested level.
    /// </summary>
    public static readonly MessagePackSerializerOptions Options = MessagePackSerializerOptions.Standard
        .WithResolver(CompositeResolver.Create(forms, [BuiltinResolver.Instance]))
        .WithSecurity(MessagePackSecurity.UntrustedData.WithMaximumObjectGraphDepth(64));

    internal static string ReadKey(ref MessagePackReader reader) =>
        reader.ReadString() ?? throw new MessagePackSerializationException("A key is missing");

    /// <summary>
    /// Written as MessagePack's own timestamp but read through GameTimeFormatter, which therefore
    /// has to accept that as well as text.
    /// </summary>
    internal sealed class DateTimeForm : IMessagePackFormatter<DateTime>
    {
        public void Serialize(ref MessagePackWriter writer, DateTime value, MessagePackSerializerOptions options) => writer.Write(value);

        // JSON has only the text.
        public DateTime Deserialize(ref MessagePackReader reader, MessagePackSerializerOptions options) =>
            GameTimeFormatter.Instance.Deserialize(ref reader, options).ToDateTime();
    }

    internal sealed class Vector3Form : IMessagePackFormatter<Vector3>
    {
        public void Serialize(ref MessagePackWriter writer, Vector3 value, MessagePackSerializerOptions options)
        {
            writer.WriteArrayHeader(3);
            writer.Write(value.X);
            writer.Write(value.Y);
            writer.Write(value.Z);
        }

        public Vector3 Deserialize(ref MessagePackReader reader, MessagePackSerializerOptions options)
        {
            // Checked first, because the rest of a longer array would be taken for the next value.
            if (reader.ReadArrayHeader() != 3) throw new MessagePackSerializationException("A vector needs three numbers");
            return new Vector3(reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle());
        }
    }
}
