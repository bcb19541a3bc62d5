/*
 * Builds the mailbox: a card for the next feast, if there is one, above the letters or a note that
 * there are none. The list passes only a letter's Guid to its item, whose state looks the letter
 * up in MailsModel and offers it to the view. A tap on an item starts the flow that opens the
 * letter.
 */
namespace Grellix.Game;

/// <summary>All letters, the newest first.</summary>
public sealed record MailBoxMenuWidget : Widget
{
    public Action? OnClose { get; set; }
}

public sealed class MailBoxMenuState(MailsModel mails, TimedEventsModel events) : BuildState<MailBoxMenuWidget>
{
    /// <summary>
    /// The feast's card and the letters are chosen apart from each other, so an empty mailbox can
    /// still show a feast above the note. The keys tie a card to its feast or letter, not to its
    /// position, which shifts when a letter comes or goes.
    /// </summary>
    protected override Widget Build(BuildContext context) => new PopupWidget("MAIL_BOX_TITLE")
    {
        OnClose = Widget.OnClose,
        Content = new ScrollGridWidget
        {
            Children =
            [
                .. events.NextFeast is { } feast ? (Widget[])[new NextFeastWidget(feast) { Key = feast.Key }] : [],
                .. mails.ActiveValuesByReceiveTime is { Count: > 0 } letters
                    ? letters.Select(static Widget (mail) => new MailBoxItemWidget(mail.Guid) { Key = mail.Guid })
                    : [new VisualGroupWidget("MAIL_BOX_EMPTY") { View = UiConstants.Views.MailBox.Empty }],
            ],
            MostPerLine = 1,
            CrossAlignment = Alignment.Center,
            Gap = new(20),
        },
    };
}

/// <summary>A card above the letters says when the next feast begins.</summary>
public sealed record NextFeastWidget(TimedEventModel Feast) : Widget;

public interface INextFeastState : IViewState
{
    string EventKey { get; }

    int SecondsBeforeStart { get; }
}

public sealed class NextFeastState : ViewState<NextFeastWidget>, INextFeastState
{
    public override string View => UiConstants.Views.MailBox.NextFeast;

    public string EventKey => Widget.Feast.Key;

    /// <summary>
    /// Stops at 0: if the start passed 3 seconds ago while the card is still shown, it says 0 and
    /// not -3.
    /// </summary>
    public int SecondsBeforeStart => Math.Max(Widget.Feast.SecondsBeforeStart, 0);
}

public sealed class NextFeastView : AutoView<INextFeastState>;

/// <summary>An envelope in the list.</summary>
public sealed record MailBoxItemWidget(string MailGuid) : Widget;

public interface IMailBoxItemState : IViewState
{
    /// <summary>Who writes.</summary>
    string Style { get; }

    string Title { get; }

    int SecondsExist { get; }

    string ReceiveDateText { get; }

    bool HasMension { get; }

    bool HasPresent { get; }

    bool IsRead { get; }

    /// <summary>On the stamp of a feast stands the place that was reached.</summary>
    string Place { get; }

    void Open();
}

public sealed class MailBoxItemState(MailsModel mails, World world) : ViewState<MailBoxItemWidget>, IMailBoxItemState
{
    public override string View => UiConstants.Views.MailBox.Item;

    public string Style => Mail.Style;

    public string Title => Mail.TitleLocalizationKey;

    public int SecondsExist => (int)Mail.SecondsExist;

    /// <summary>
    /// Uses the same wording as the opened letter, so that list and letter can't differ about the
    /// day.
    /// </summary>
    public string ReceiveDateText => MailBoxMessageState.SayDay(Mail);

    public bool HasMension => Mail.IsInteractable;

    public bool HasPresent => Mail.CanClaim;

    public bool IsRead => Mail.IsViewed;

    public string Place => Mail.PlaceReached ?? "";

    /// <summary>
    /// Looked up at each read and not kept, so the item shows what the model holds now, for example
    /// after the letter was viewed.
    /// </summary>
    MailModel Mail => mails.GetByGuid(Widget.MailGuid);

    /// <summary>
    /// Only starts the flow. Marking the letter as viewed and reporting it are left to the flow's
    /// runner.
    /// </summary>
    public void Open() => world.InitiateFlowOfTap(new OpenMailBoxMessageMenuFlow(Widget.MailGuid)).Forget();
}

public sealed class MailBoxItemView : AutoView<IMailBoxItemState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("open", () => State.Open())];
}
