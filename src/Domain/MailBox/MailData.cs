/*
 * Holds the saved state of one letter, each field bound in the constructor to the name it is
 * stored under. The mailbox commands write it and MailModel reads it, so a changed name would no
 * longer find what older saves hold.
 */
namespace Grellix.Domain;

/// <summary>One mail. Its key is generated: a mail can be sent several times.</summary>
public sealed class MailData : UdObject
{
    public readonly UdValue<string?> MailKey;
    public readonly UdValue<string?> TitleLocalizationKey;
    public readonly UdValue<string?> TextLocalizationKey;
    public readonly UdListValue<Drop> Attachment;
    public readonly UdValue<bool> Viewed;
    public readonly UdValue<bool> Claimed;

    /// <summary>The record stays.</summary>
    public readonly UdValue<bool> Deleted;

    /// <summary>
    /// May lie ahead of the clock until MailBoxMendTimeCommand moves it.
    /// </summary>
    public readonly UdValue<GameTime> ReceiveTime;
    public readonly UdValue<GameTime> ExpirationTime;
    public readonly UdListValue<string> TextArgs;

    public MailData(UdArgs args) : base(args)
    {
        MailKey = Child("key");
        TitleLocalizationKey = Child("title");
        TextLocalizationKey = Child("text");
        Attachment = Child("attachment");
        Viewed = Child("viewed");
        Claimed = Child("claimed");
        Deleted = Child("deleted");
        ReceiveTime = Child("receive_time");
        ExpirationTime = Child("expiration_time");
        TextArgs = Child("text_args");
    }

    /// <summary>
    /// The UniqueId with which the letter was added.
    /// </summary>
    public string Guid => MyKey;
}
