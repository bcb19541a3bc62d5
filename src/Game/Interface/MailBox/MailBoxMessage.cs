using System.Globalization;

namespace Grellix.Game;

/// <summary>One letter, on the paper of who writes, with what is in it.</summary>
public sealed record MailBoxMessageMenuWidget(string MailGuid) : Widget
{
    public bool IsSealed { get; set; }

    public Action? OnClose { get; set; }
}

public sealed class MailBoxMessageMenuState(MailsModel mails, World world) : BuildState<MailBoxMessageMenuWidget>
{
    const float Height = 1200, PaperHeight = 1060;

    bool hasWaited;

    protected override void InitState() => hasWaited = Widget.IsSealed || mails.GetByGuid(Widget.MailGuid).CanClaim;

    protected override Widget Build(BuildContext context)
    {
        var mail = mails.GetByGuid(Widget.MailGuid);
        return new PopupWidget(mail.TitleLocalizationKey)
        {
            OnClose = hasWaited && mails.Next is null ? GoOn : Widget.OnClose,
            ViewReference = UiConstants.Views.MailBox.PaperOf(mail.Style),
            Content = new ContainerWidget
            {
                Height = Height,
                Child = new VerticalSplitWidget(
                    new ContainerWidget
                    {
                        Height = PaperHeight,
                        Alignment = Anchor.Top,
                        Child = new ColumnWidget { Children = [new MailBoxMessageWidget(mail.Guid) { IsSealed = Widget.IsSealed }, new MailBoxPresentWidget(mail.Guid)] },
                    },
                    new RowWidget { MainSize = AxisSize.Greatest, MainAlignment = Alignment.Center, Children = [BuildButton(mail)] }),
            },
        };
    }

    /// <summary>One button leads through all that wait: it takes what is in a letter, opens the next one, and after the last one the play goes on. Who reads an old one again goes back to the list.</summary>
    Widget BuildButton(MailModel mail) =>
        mail.CanClaim ? Button("MAIL_BOX_BUTTON_CLAIM", () => world.Execute(new MailBoxClaimMailCommand(mail.Guid)))
        : !hasWaited ? new EmptyWidget()
        : mails.Next is { Guid: var next } ? Button("MAIL_BOX_BUTTON_NEXT", () => Open(next))
        : Button("ALERT_BUTTON_CONTINUE", GoOn);

    static void GoOn() => App.Current.Navigator?.PopToFirst();

    static PopupButtonWidget Button(string text, Action act) => new(text) { Key = text, ViewReference = UiConstants.Views.MailBox.Claim, OnClick = act };

    void Open(string mail)
    {
        Widget.OnClose?.Invoke();
        world.InitiateFlowOfTap(new OpenMailBoxMessageMenuFlow(mail)).Forget();
    }
}

/// <summary>What is written in a letter.</summary>
public sealed record MailBoxMessageWidget(string MailGuid) : Widget
{
    public bool IsSealed { get; set; }
}

public interface IMailBoxMessageState : IViewState
{
    string Style { get; }

    int SecondsToExpire { get; }

    string ReceiveDateText { get; }

    /// <summary>Empty if somebody outside has written the text itself.</summary>
    string TextLocalizationKey { get; }

    string OwnText { get; }

    bool IsOwnText { get; }

    bool HasAttachment { get; }

    string Text1 { get; }

    string Place { get; }

    bool IsSealed { get; }
}

public sealed class MailBoxMessageState(MailsModel mails) : ViewState<MailBoxMessageWidget>, IMailBoxMessageState
{
    const int MostLetters = 500, HoursOfEvening = 8;

    public override string View => UiConstants.Views.MailBox.Message;

    public string Style => Mail.Style;

    public int SecondsToExpire => (int)Mail.SecondsToExpire;

    public string ReceiveDateText => SayDay(Mail);

    public string TextLocalizationKey => IsOwnText ? "" : Mail.TextLocalizationKey;

    public string OwnText => !IsOwnText ? "" : Mail.TextLocalizationKey.Length > MostLetters ? Mail.TextLocalizationKey[..MostLetters] : Mail.TextLocalizationKey;

    public bool HasAttachment => Mail.CanClaim;

    public string Text1 => Mail.TextArgs is [var first, ..] ? first : "";

    public string Place => Mail.PlaceReached ?? "";

    public bool IsSealed => Widget.IsSealed;

    public bool IsOwnText => !LocalizationService.HasKey(Mail.TextLocalizationKey, LocalizationService.LANG_EN);

    MailModel Mail => mails.GetByGuid(Widget.MailGuid);

    /// <summary>When it came, in the same words on the envelope and in the letter. At midnight that is the new day.</summary>
    public static string SayDay(MailModel mail) => SayDay(mail.ReceiveTime.Add(ProcessCouponsFlowRunner.Underway).ToDateTime().ToLocalTime(), Clock.UtcNow.ToLocalTime());

    /// <summary>"today", "yesterday", or the day itself. Whoever plays beyond midnight still has the same evening.</summary>
    public static string SayDay(DateTime time, DateTime now) => ((now - time).TotalHours < HoursOfEvening ? 0 : (now.Date - time.Date).Days) switch
    {
        0 => LocalizationService.Localize("MAIL_DATE_TODAY"),
        1 => LocalizationService.Localize("MAIL_DATE_YESTERDAY"),
        _ => string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize("MAIL_DATE"), time),
    };
}

public sealed class MailBoxMessageView : AutoView<IMailBoxMessageState>;

/// <summary>What is in a letter, wrapped. Once it is taken, the empty box is left.</summary>
public sealed record MailBoxPresentWidget(string MailGuid) : Widget;

public interface IMailBoxPresentState : IViewState
{
    bool IsTaken { get; }

    bool HasAttachment { get; }

    WidgetState Contents { get; }
}

public sealed class MailBoxPresentState : ViewState<MailBoxPresentWidget>, IMailBoxPresentState
{
    [Inject] readonly MailsModel mails = null!;
    readonly ChildHolder contents;

    public MailBoxPresentState() => contents = Child(() => new RowWidget
    {
        MainAlignment = Alignment.Center,
        Gap = 40,
        Children = HasAttachment ? [.. Mail.Attachments.Select(Show)] : [],
    });

    public override string View => UiConstants.Views.MailBox.Present;

    public bool IsTaken => !Mail.CanClaim && Mail.Attachments.Count > 0;

    public bool HasAttachment => Mail.CanClaim;

    public WidgetState Contents => contents.State;

    MailModel Mail => mails.GetByGuid(Widget.MailGuid);

    static Widget Show(Drop drop) => drop.ItemTypeIs("currency") && drop.AmountTypeIs(DropAmountType.BigDouble)
        ? new CurrencyCompactWidget(drop.ItemKey ?? "", drop.BigDoubleAmount, null) { Alignment = CurrencyCompactWidget.Align.Vertical }
        : new DropWidget(drop);
}

public sealed class MailBoxPresentView : AutoView<IMailBoxPresentState>
{
    public ViewPanel contents = new();
}
