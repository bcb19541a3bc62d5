/*
 * Stores reminders in a small binary file: a version byte, a count, then the records one after
 * another without separators. Since nothing marks where a field begins, Write and Read must name
 * the same fields in the same order. Neither method does anything while the player's data isn't
 * open; Read then returns an empty list.
 */
using System.Text;

namespace Grellix.Framework;

/// <summary>Reminders in a file of the player's data folder.</summary>
public sealed class NotificationFile(string name)
{
    /// <summary>
    /// To be raised with any change to the record's layout; Read refuses files with another number.
    /// </summary>
    const byte Version = 1;

    /// <summary>What can't be written is lost: reminders aren't worth stopping the game.</summary>
    public void Save(IReadOnlyCollection<GameNotification> notifications)
    {
        if (!PlayerData.IsOpen) return;
        var bytes = new MemoryStream();
        // Closed before the bytes are taken, so that everything is flushed into the stream. The
        // file is touched only once the whole content exists in memory.
        using (var writer = new BinaryWriter(bytes, Encoding.UTF8, leaveOpen: true))
        {
            writer.Write(Version);
            writer.Write(notifications.Count);
            foreach (var notification in notifications) Write(writer, notification);
        }

        try
        {
            PlayerData.Replace(PlayerData.PathOf(name), bytes.ToArray());
        }
        catch (IOException exception)
        {
            Log.Warning($"The reminders in '{name}' can't be written: {exception.Message}");
        }
    }

    /// <summary>All records, or those before the damage.</summary>
    public List<GameNotification> Read()
    {
        var notifications = new List<GameNotification>();
        if (!PlayerData.IsOpen) return notifications;
        // A file cut short ends in an EndOfStreamException, which is an IOException, and ticks
        // beyond the range of DateTime in an ArgumentException. Both end the reading but keep the
        // records before.
        try
        {
            if (PlayerData.Read(PlayerData.PathOf(name)) is not { } bytes) return notifications;
            using var reader = new BinaryReader(new MemoryStream(bytes), Encoding.UTF8);
            if (reader.ReadByte() is not Version and var version) throw new FormatException($"it has the unknown version {version}");
            // A record joins the list only when it has been read whole. A count of zero or less
            // gives an empty list.
            for (var left = reader.ReadInt32(); left > 0; left--) notifications.Add(Read(reader));
        }
        catch (Exception exception) when (exception is IOException or FormatException or ArgumentException)
        {
            Log.Error($"'{PlayerData.PathOf(name)}' is damaged. {notifications.Count} reminders could be read: {exception.Message}");
        }

        return notifications;
    }

    static void Write(BinaryWriter writer, GameNotification notification)
    {
        WriteOptional(writer, notification.Id);
        writer.Write(notification.Title);
        writer.Write(notification.Body);
        writer.Write(notification.Subtitle);
        writer.Write(notification.Group);
        writer.Write(notification.ShouldAutoCancel);
        writer.Write(notification.Data);
        WriteOptional(writer, notification.BadgeNumber);
        // A missing time is written as 0 ticks and would come back as the first moment of year 1,
        // not as null. The Kind isn't stored; Read takes the ticks as local time.
        writer.Write((notification.DeliveryTime ?? default).Ticks);
        writer.Write(notification.SmallIcon);
        writer.Write(notification.LargeIcon);
    }

    /// <summary>
    /// Initializers run from top to bottom, so moving a line here changes which bytes a field gets.
    /// </summary>
    static GameNotification Read(BinaryReader reader) => new()
    {
        // in the order of the file
        Id = ReadOptional(reader),
        Title = reader.ReadString(),
        Body = reader.ReadString(),
        Subtitle = reader.ReadString(),
        Group = reader.ReadString(),
        ShouldAutoCancel = reader.ReadBoolean(),
        Data = reader.ReadString(),
        BadgeNumber = ReadOptional(reader),
        DeliveryTime = new DateTime(reader.ReadInt64(), DateTimeKind.Local),
        SmallIcon = reader.ReadString(),
        LargeIcon = reader.ReadString(),
    };

    /// <summary>
    /// One byte tells whether a number follows: null takes 1 byte, a number 5.
    /// </summary>
    static void WriteOptional(BinaryWriter writer, int? value)
    {
        writer.Write(value is not null);
        if (value is { } number) writer.Write(number);
    }

    static int? ReadOptional(BinaryReader reader) => reader.ReadBoolean() ? reader.ReadInt32() : null;
}
