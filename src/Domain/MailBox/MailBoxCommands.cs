/*
 * Changes letters in the saved game: adds them, marks them as viewed, claimed or deleted, swaps a
 * present and corrects times that lie ahead. Adding writes a new record straight into the saved
 * lookup, while the other handlers find the letter by its id through MailsModel and write to its
 * Data. The flags are only set to true here and no record is removed, so an id stays taken.
 * Deleting may run the claim as a nested command, and a claim queues the whole present as one loot
 * box.
 */
using System.Globalization;

namespace Grellix.Domain;

/// <summary>Puts a letter into the mailbox.</summary>
/// <param name="UniqueId">A letter with the same id comes only once, even if the first one was deleted.</param>
/// <param name="MailKey">One of <see cref="MailKeys"/>.</param>
/// <param name="Title">A key of the texts.</param>
/// <param name="Text">The same, or what somebody outside has written.</param>
/// <param name="ReceiveTime">When it counts as received.</param>
/// <param name="ExpirationTime">When it goes.</param>
/// <param name="Attachment">The present in it.</param>
/// <param name="TextArgs">For the places in the text.</param>
public readonly record struct MailBoxAddMessageCommand(
    string UniqueId, string MailKey, string Title, string Text, GameTime ReceiveTime, GameTime ExpirationTime, List<Drop>? Attachment, List<string>? TextArgs) : ICommand;

/// <summary>Takes what is in a letter.</summary>
public readonly record struct MailBoxClaimMailCommand(string MailGuid) : ICommand;

/// <summary>Puts another present into a letter from which he hasn't taken it yet.</summary>
public readonly record struct MailBoxChangePresentCommand(string MailGuid, Drop Present) : ICommand;

/// <summary>Takes a letter out of the mailbox.</summary>
public readonly record struct MailBoxDeleteMailCommand(string MailGuid) : ICommand;

public readonly record struct MailBoxMarkMailViewedCommand(string MailGuid) : ICommand;

/// <summary>A letter that came while the clock was ahead came now. Otherwise it would stay until that day.</summary>
public readonly record struct MailBoxMendTimeCommand(string MailGuid) : ICommand;

public sealed class MailBoxAddMessageCommandHandler(LookupCollection<MailDef> defs, GameData gameData, IAnalytics analytics) : ICommandHandler<MailBoxAddMessageCommand>
{
    public void Execute(CommandContext context, MailBoxAddMessageCommand command)
    {
        // A deleted letter is still in the lookup, because deletion only sets a flag, so its id is
        // found here too.
        if (gameData.MailBox.Lookup.ContainsKey(command.UniqueId)) return;
        // Checked before the record is created, so an unknown key leaves nothing behind and the id
        // stays free.
        if (!defs.TryGet(command.MailKey, out var def))
        {
            Log.Error("Invalid mail key");
            return;
        }

        var mail = gameData.MailBox.Lookup.Create(command.UniqueId);
        mail.MailKey.Value = def.key;
        mail.TitleLocalizationKey.Value = command.Title;
        mail.TextLocalizationKey.Value = command.Text;
        mail.ReceiveTime.Value = command.ReceiveTime;
        mail.ExpirationTime.Value = command.ExpirationTime;
        // No list counts as an empty one.
        foreach (var drop in command.Attachment ?? []) mail.Attachment.Add(drop);
        foreach (var text in command.TextArgs ?? []) mail.TextArgs.Add(text);
        analytics.Send(new MailBoxAnalyticsEvent(def.key, command.UniqueId, "added"));
        context.RequestUserDataSave();
    }
}

public sealed class MailBoxMarkMailViewedCommandHandler(MailsModel mails, IAnalytics analytics) : ICommandHandler<MailBoxMarkMailViewedCommand>
{
    public void Execute(CommandContext context, MailBoxMarkMailViewedCommand command)
    {
        var mail = mails.GetByGuid(command.MailGuid);
        if (mail.IsViewed) return;
        mail.Data.Viewed.Value = true;
        analytics.Send(new MailBoxAnalyticsEvent(mail.Key, mail.Guid, "viewed"));
    }
}

public sealed class MailBoxDeleteMailCommandHandler(MailsModel mails, IAnalytics analytics) : ICommandHandler<MailBoxDeleteMailCommand>
{
    public void Execute(CommandContext context, MailBoxDeleteMailCommand command)
    {
        var mail = mails.GetByGuid(command.MailGuid);
        if (mail.IsDeleted) return;
        // An unclaimed present from a leaderboard or a coupon is handed out first. With other
        // kinds of letters it goes unclaimed, as a deleted letter no longer waits for the player.
        if (mail.IsEarned && mail.CanClaim) context.Execute(new MailBoxClaimMailCommand(mail.Guid));
        mail.Data.Deleted.Value = true;
        analytics.Send(new MailBoxAnalyticsEvent(mail.Key, mail.Guid, "deleted"));
    }
}

public sealed class MailBoxClaimMailCommandHandler(MailsModel mails, CurrenciesModel currencies, IAnalytics analytics) : ICommandHandler<MailBoxClaimMailCommand>
{
    public void Execute(CommandContext context, MailBoxClaimMailCommand command)
    {
        var mail = mails.GetByGuid(command.MailGuid);
        if (mail.Data.Claimed.Value) return;
        // Set before the present is queued, so a repeated command stops at the check above. A
        // letter without a present is marked as well.
        mail.Data.Claimed.Value = true;
        if (mail.Attachments.Count > 0)
        {
            var box = Drop.LootBox(DropSources.Letters, mail.Key, [.. mail.Attachments]);
            // One id ties together the events of all currencies in this letter. Drops that aren't
            // currencies send none.
            var transaction = TransactionEvent.NewId();
            foreach (var drop in DropUtils.GetAllDrops(box))
                if (currencies.TryGet(drop.ItemKey, out var currency))
                    analytics.Send(new TransactionEvent(transaction, mail.Key, drop.ReportedAmount(), currency, "MailBoxClaim", mail.Key));
            context.Execute(new QueueDropCommand(box, DropSourceType.InGame, DropSources.Letters, mail.Key, false, ScreenType.General));
        }

        analytics.Send(new MailBoxAnalyticsEvent(mail.Key, mail.Guid, "claimed"));
        // Only coupon letters go on from here. The code is what follows the prefix:
        // "CouponReward_ABC" is reported as "ABC".
        if (mail.Key != MailKeys.CouponReward || !mail.Guid.StartsWith(MailModel.CouponGuid, StringComparison.Ordinal)) return;
        analytics.Send(new CouponAnalyticsEvent(
            mail.Guid[MailModel.CouponGuid.Length..], "claimed", mail.Attachments.Count, string.Join(',', mail.Attachments.Select(static drop => drop.ItemKey)),
            mail.ExpirationTime.ToString(), Clock.UtcNow.ToString("yyyy-MM-ddTHH:mm:ssZ", CultureInfo.InvariantCulture)));
    }
}

public sealed class MailBoxChangePresentCommandHandler(MailsModel mails) : ICommandHandler<MailBoxChangePresentCommand>
{
    public void Execute(CommandContext context, MailBoxChangePresentCommand command)
    {
        // CanClaim means unclaimed and at least one attachment, so index 0 exists. Further
        // attachments stay as they are.
        if (mails.GetByGuid(command.MailGuid) is { CanClaim: true } mail) mail.Data.Attachment[0] = command.Present;
    }
}

public sealed class MailBoxMendTimeCommandHandler(MailsModel mails, ITimeService time) : ICommandHandler<MailBoxMendTimeCommand>
{
    public void Execute(CommandContext context, MailBoxMendTimeCommand command)
    {
        var data = mails.GetByGuid(command.MailGuid).Data;
        if (data.ReceiveTime.Value <= time.Now) return;
        // Needs the old receive time, so it must come before the next line. The letter keeps its
        // span: received on day 12 and expiring on day 19, it expires on day 17 if today is day
        // 10.
        data.ExpirationTime.Value = time.Now.Add(data.ExpirationTime.Value - data.ReceiveTime.Value);
        data.ReceiveTime.Value = time.Now;
    }
}
