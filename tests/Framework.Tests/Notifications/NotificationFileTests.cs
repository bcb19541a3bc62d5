/*
 * Checks that NotificationFile writes notifications and reads them back unchanged, and that a file
 * cut short still gives the entries before the cut. The test saves three notifications in a
 * temporary player folder, reads them once whole, and then shortens the file to different lengths.
 */
namespace Grellix.Framework.Tests;

public sealed class NotificationFileTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("grellix-test-").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void What_stands_before_the_damage_is_kept() => OwnThread.Run(() =>
    {
        // The file is named relative to the player folder, so the folder has to be opened before
        // the file is used.
        PlayerData.Open(folder);
        var file = new NotificationFile("reminders.bin");
        var time = new DateTime(2024, 2, 29, 8, 30, 0, DateTimeKind.Local);
        GameNotification[] all =
        [
            new() { Id = -7, Title = "Größer", Body = "日本", Data = "Return_1", Group = "Return", ShouldAutoCancel = true, DeliveryTime = time },
            new() { Title = "Two", BadgeNumber = 2, SmallIcon = "small", LargeIcon = "large", DeliveryTime = time },
            new() { Id = 3, Title = "Three", DeliveryTime = time },
        ];
        file.Save(all);
        var path = PlayerData.PathOf("reminders.bin");
        Assert.Equal(all.Select(Describe), file.Read().Select(Describe));

        var whole = File.ReadAllBytes(path);
        // Without its last byte only the third entry is lost, so 2 are kept. Five bytes hold no
        // complete entry, and an empty file is also reported as damage. Each cut starts from the
        // whole bytes, not from the file cut before.
        foreach (var (length, kept) in new[] { (whole.Length - 1, 2), (5, 0), (0, 0) })
        {
            File.WriteAllBytes(path, whole[..length]);
            using var log = new LogCapture();
            Assert.Equal(all.Take(kept).Select(Describe), file.Read().Select(Describe));
            Assert.Contains("reminders.bin", Assert.Single(log.Messages));
        }
    });

    /// <summary>
    /// Turns an entry into text so that it can be compared by content. The O format includes the
    /// kind of the time, so a local time read back as UTC would show; a null text and an empty one
    /// look the same.
    /// </summary>
    static string Describe(GameNotification one) =>
        $"{one.Id} {one.Title} {one.Body} {one.Data} {one.Group} {one.ShouldAutoCancel} {one.BadgeNumber} {one.DeliveryTime:O} {one.SmallIcon} {one.LargeIcon}";
}
