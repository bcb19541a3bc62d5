using System.Globalization;

namespace Grellix.Domain;

/// <summary>The letters that the rules know by name.</summary>
[KeysOf(typeof(MailDef))]
public static class MailKeys
{
    public const string VersionUpdate = "VersionUpdate";
    public const string UpcomingUpdate = "UpcomingUpdate";
    public const string BalanceChange = "BalanceChange";
    public const string Feature = "Feature";
    public const string EventLeaderboardReward = "EventLeaderboardReward";
    public const string CouponReward = "CouponReward";
}

/// <summary>One letter. Plain values, because a player gathers hundreds of them over the years.</summary>
public sealed class MailModel(Lifetime lifetime, MailDef def, MailData data, ITimeService time) : Model<MailDef, MailData>(lifetime, def, data)
{
    /// <summary>The id of a coupon's letter is this and the coupon's code.</summary>
    public const string CouponGuid = "CouponReward_";

    public string Guid => Data.Guid;
    public string Key => Def.key;
    public string Style => Def.style;
    public string TitleLocalizationKey => Data.TitleLocalizationKey.Value ?? "";

    /// <summary>Who writes from outside may send the text itself.</summary>
    public string TextLocalizationKey => Data.TextLocalizationKey.Value ?? "";

    public IReadOnlyList<string> TextArgs => Data.TextArgs.AsList();
    public IReadOnlyList<Drop> Attachments => Data.Attachment.AsList();
    public GameTime ReceiveTime => Data.ReceiveTime.Value;
    public GameTime ExpirationTime => Data.ExpirationTime.Value;
    public bool IsViewed => Data.Viewed.Value;
    public bool IsDeleted => Data.Deleted.Value;
    public bool CanClaim => !Data.Claimed.Value && Data.Attachment.Count > 0;

    /// <summary>The present was won or paid for, so it isn't lost with the letter.</summary>
    public bool IsEarned => Key is MailKeys.EventLeaderboardReward or MailKeys.CouponReward;

    /// <summary>Which part of the pen friend's story it is. His introduction comes another way, and a clock that was put back mixes up all times, so letters can't tell by when they came.</summary>
    public int? Chapter => TextLocalizationKey == PenFriendStory.Introduction ? 0
        : Guid.StartsWith(PenFriendStory.Id, StringComparison.Ordinal) && int.TryParse(Guid.AsSpan(PenFriendStory.Id.Length), CultureInfo.InvariantCulture, out var number) ? number : null;

    /// <summary>In a feast, as its letter tells. Nothing in all others.</summary>
    public string? PlaceReached => Key == MailKeys.EventLeaderboardReward && TextArgs is [var place, ..] ? place : null;

    public float SecondsExist => (float)time.SecondsSince(ReceiveTime);
    public float SecondsToExpire => (float)Math.Max(0, (ExpirationTime - time.Now).TotalSeconds);
    public bool IsExpired => SecondsToExpire <= 0.1f;

    /// <summary>It asks for the player: he hasn't read it, or hasn't taken what is in it.</summary>
    public bool IsInteractable => !IsDeleted && (!IsViewed || CanClaim);

    /// <summary>The clock was ahead when it came.</summary>
    public bool CameTomorrow => ReceiveTime > time.Now;
}

/// <summary>All letters that ever came. Each stays in the saved game, so that none comes twice.</summary>
public sealed class MailsModel : KeyedMultiInstanceModel<MailDef, MailData, MailModel>
{
    readonly Computed<List<MailModel>> active, waiting;
    readonly Computed<bool> hasAnyInteractable, hasPresent, isOpen;
    readonly Computed<int> unread;

    public MailsModel(
        Lifetime lifetime, Func<MailDef, MailData, MailModel> factory, LookupCollection<MailDef> defs, GameData gameData, GamePropertiesModel properties,
        LookupCollection<StoreCategoryDef> shop, AppSharedFormulaContext formulas)
        : base(lifetime, factory, defs, gameData.MailBox.Lookup, static record => record.MailKey.Value ?? "")
    {
        active = new Computed<List<MailModel>>(lifetime, () => [.. Values.Where(static mail => !mail.IsDeleted).OrderByDescending(static mail => mail.ReceiveTime)]);
        isOpen = new Computed<bool>(lifetime, () => properties.Get(GameProperties.Booleans.ShopIapButtonUnlocked) && shop.Items.Exists(category => category.IsEnabled(formulas)));
        waiting = new Computed<List<MailModel>>(lifetime, () =>
        {
            List<MailModel> letters = [.. Values.Where(static mail => mail.IsInteractable).OrderBy(static mail => mail.ReceiveTime)];
            var story = letters.Where(static mail => mail.Chapter is not null).OrderBy(static mail => mail.Chapter).ToList();
            for (var (i, next) = (0, 0); i < letters.Count; i++)
                if (letters[i].Chapter is not null) letters[i] = story[next++];
            return letters;
        });
        hasAnyInteractable = new Computed<bool>(lifetime, () => ActiveValuesByReceiveTime.Exists(static mail => mail.IsInteractable));
        hasPresent = new Computed<bool>(lifetime, () => ActiveValuesByReceiveTime.Exists(static mail => mail.CanClaim));
        unread = new Computed<int>(lifetime, () => ActiveValuesByReceiveTime.Count(static mail => !mail.IsViewed));
    }

    /// <summary>What lies in the mailbox, the newest first.</summary>
    public List<MailModel> ActiveValuesByReceiveTime => active.Value;

    /// <summary>The player has a mailbox. It comes with the shop: one new thing at a time.</summary>
    public bool IsOpen => isOpen.Value;

    public bool HasAnyInteractable => hasAnyInteractable.Value;

    /// <summary>The one with which the mailbox opens, and on to which its button leads: the oldest that waits for the player. Only a story keeps its own order.</summary>
    public MailModel? Next => waiting.Value.FirstOrDefault();

    /// <summary>In some letter lies something to take.</summary>
    public bool HasPresent => hasPresent.Value;

    public int Unread => unread.Value;
}

public sealed class MailBoxModule : KeyedModelModule<MailDef, MailData, MailModel, MailsModel>;
