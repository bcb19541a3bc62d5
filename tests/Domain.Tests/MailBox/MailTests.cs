/*
 * Sends letters into a game and follows them while they are claimed, viewed, deleted or expire.
 * Game builds an economy whose mail_box table has a row for each of MailKinds, and Send dates a
 * letter by the game's own clock, so that Wait can age it. Presents are paid by way of drops,
 * therefore a balance is read only after OpenDrops. The bodies run through OwnThread.Run.
 */
namespace Grellix.Domain.Tests;

public class MailTests
{
    [Fact]
    public void A_letter_comes_once_and_pays_once() => OwnThread.Run(() =>
    {
        using var game = Game();
        var mails = game.Get<MailsModel>();
        Send(game, "prize", MailKeys.EventLeaderboardReward, 60);
        // The same id again, even with another kind, brings no second letter, and the second claim
        // pays nothing: the balance is 20, not 40.
        Send(game, "prize", MailKeys.Feature, 60);
        game.Execute(new MailBoxClaimMailCommand("prize"));
        game.Execute(new MailBoxClaimMailCommand("prize"));
        game.OpenDrops();
        Assert.Equal((20, false), (game["HardCurrency"], mails.GetByGuid("prize").CanClaim));

        game.Execute(new MailBoxDeleteMailCommand("prize"));
        // The id of a deleted letter stays known, otherwise sending it again would pay a second
        // time.
        Send(game, "prize", MailKeys.EventLeaderboardReward, 60);
        Assert.Empty(mails.ActiveValuesByReceiveTime);
        using var log = new LogCapture();
        // "Nobody" has no row in the mail_box table, so the letter is dropped with a message.
        Send(game, "unknown", "Nobody", 60);
        Assert.Equal("Invalid mail key", Assert.Single(log.Messages));
        Assert.False(mails.TryGetByGuid("unknown", out _));
    });

    /// <summary>Who has won or bought a present gets it, whatever becomes of the letter.</summary>
    [Theory]
    [InlineData(MailKeys.EventLeaderboardReward, 20)]
    [InlineData(MailKeys.CouponReward, 20)]
    [InlineData(MailKeys.Feature, 0)]
    public void What_was_earned_is_paid_before_the_letter_goes(string kind, int paid) => OwnThread.Run(() =>
    {
        using var game = Game();
        Send(game, "letter", kind, 60);
        game.Execute(new MailBoxDeleteMailCommand("letter"));
        // The restart comes between deleting and opening, so what is owed must already be saved
        // with the game and not only held in memory.
        game.Restart();
        game.OpenDrops();
        Assert.Equal(paid, game["HardCurrency"]);
    });

    [Fact]
    public void A_letter_asks_until_it_is_read_and_empty() => OwnThread.Run(() =>
    {
        using var game = Game();
        var mails = game.Get<MailsModel>();
        Send(game, "first", MailKeys.Feature, 60);
        Send(game, "second", MailKeys.Feature, 60);
        game.Wait(1);
        Send(game, "newest", MailKeys.VersionUpdate, 60, present: false);
        // The newest stands first, and letters of the same moment keep the order in which they
        // came.
        Assert.Equal(["newest", "first", "second"], mails.ActiveValuesByReceiveTime.Select(static mail => mail.Guid));

        foreach (var mail in mails.ActiveValuesByReceiveTime) game.Execute(new MailBoxMarkMailViewedCommand(mail.Guid));
        // "newest" has no present, so viewing it is enough. The other two go on asking until their
        // present is claimed or they are deleted.
        Assert.Equal([false, true, true], mails.ActiveValuesByReceiveTime.Select(static mail => mail.IsInteractable));
        game.Execute(new MailBoxDeleteMailCommand("first"));
        Assert.True(mails.HasAnyInteractable);
        game.Execute(new MailBoxClaimMailCommand("second"));
        Assert.False(mails.HasAnyInteractable);
    });

    [Fact]
    public void A_letter_from_tomorrow_came_today() => OwnThread.Run(() =>
    {
        using var game = Game();
        // The clock runs ahead while the letter is sent and is then put back, so the letter's
        // receive time lies in the future.
        game.Wait(1000000);
        Send(game, "letter", MailKeys.Feature, 60);
        game.Wait(-1000000);
        game.Execute(new MailBoxMendTimeCommand("letter"));
        var mail = game.Get<MailsModel>().GetByGuid("letter");
        // Mending moves the letter to the present moment and keeps its span of 60 seconds, so it
        // neither expires at once nor lives longer than it was meant to.
        Assert.Equal((0, 60, false), (mail.SecondsExist, mail.SecondsToExpire, mail.IsExpired));
        game.Wait(60);
        Assert.True(mail.IsExpired);
    });

    /// <summary>
    /// Each kind becomes a small YAML document with its name as key and style. A new kind that a
    /// test sends has to be added to MailKinds, or its letter is refused as invalid.
    /// </summary>
    static EconomyGame Game() => new(("mail_box", string.Concat(MailKinds.Select(static key => $"---\nkey: \"{key}\"\nstyle: \"{key}\"\n"))));

    static readonly string[] MailKinds = [MailKeys.VersionUpdate, MailKeys.Feature, MailKeys.EventLeaderboardReward, MailKeys.CouponReward];

    /// <summary>
    /// The letter expires the given number of seconds after the game's present time. Without a
    /// present the drops are null, not an empty list.
    /// </summary>
    static void Send(EconomyGame game, string id, string kind, float seconds, bool present = true)
    {
        var now = game.Get<ITimeService>().Now;
        game.Execute(new MailBoxAddMessageCommand(id, kind, "TITLE", "TEXT", now, now.AddSeconds(seconds), present ? [Drop.BigDouble("currency", "HardCurrency", 20)] : null, null));
    }
}
