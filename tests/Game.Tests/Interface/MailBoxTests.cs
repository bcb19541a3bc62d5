/*
 * Tests the letters in the mailbox: their order, their presents, how their text is shown, and
 * those the game writes itself. Send puts a letter into the world with MailBoxAddMessageCommand,
 * MailsModel tells which is next, and the two mailbox flows show them. Tests that depend on which
 * letter comes next first mark those already there as viewed, or these would come in between. Find
 * and Texts search the drawn elements where a look for a label isn't enough.
 */
using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Game.Tests;

public class MailBoxTests
{
    [Fact]
    public void A_letter_is_read_and_its_present_taken() => WholeGame.Play([static game =>
    {
        var mails = game.Get<MailsModel>();
        foreach (var mail in mails.ActiveValuesByReceiveTime) game.Get<World>().Execute(new MailBoxMarkMailViewedCommand(mail.Guid));
        // The only letter not yet viewed, so the mailbox opens it at once and not the list. The
        // list is seen only after "×".
        var id = Send(game, "MAIL_BOX_COUPON_MAIL_BODY", 25);
        game.Get<World>().InitiateFlow(new OpenMailBoxMenuFlow()).Forget();
        TestInterface.Await("Take it"); // it lies open
        TestInterface.Tap("×");
        TestInterface.Await("From beyond the sea");
        TestInterface.Tap("From beyond the sea");
        TestInterface.Await("Take it");
        // Opening it has marked it as viewed, but its present is still there: the two are kept
        // apart.
        Assert.True(mails.GetByGuid(id).IsViewed);
        TestInterface.Turn(60);
        TestInterface.Tap("Take it");
        TestInterface.Turn(60);
        Assert.Null(ScreenLayers.Find("Take it"));
        // The amount is compared with 25 itself, so this needs a game that begins without
        // HardCurrency.
        Assert.Equal((25, false), (game.Get<CurrenciesModel>().Get(CurrencyKeys.HardCurrency).Amount, mails.GetByGuid(id).IsInteractable));
    }], content: "");

    /// <summary>From the mailbox back to the play it takes one tap for each letter, and one for each present.</summary>
    [Theory]
    [InlineData("Continue")]
    [InlineData("×")]
    public void One_button_leads_through_all_letters_that_wait(string last) => WholeGame.Play([game =>
    {
        var mails = game.Get<MailsModel>();
        foreach (var mail in mails.ActiveValuesByReceiveTime) game.Get<World>().Execute(new MailBoxMarkMailViewedCommand(mail.Guid));
        // Presents of 5, none and 7, which make the 12 at the end. The middle letter shows that
        // one without a present goes straight on to the next.
        Send(game, "PEN_FRIEND_1", 5, daysAgo: 2);
        Send(game, "PEN_FRIEND_2", 0, daysAgo: 1);
        Send(game, "PEN_FRIEND_3", 7);
        game.Get<World>().InitiateFlow(new OpenMailBoxMenuFlow()).Forget();
        TestInterface.Await("Take it");
        // Five taps for three letters and two presents. After a present is taken the same button
        // leads on, and at the last letter either way of closing must end in the play.
        foreach (var button in (string[])["Take it", "Next letter", "Next letter", "Take it", last])
        {
            TestInterface.Tap(button);
            TestInterface.Turn(90);
        }

        Assert.Equal((12, false, 1), (game.Get<CurrenciesModel>().Get(CurrencyKeys.HardCurrency).Amount, mails.HasAnyInteractable, game.App.FlowContext.RootNavigator.Count));
    }], content: "");

    /// <summary>Whoever comes back after days reads all letters as they were written. The pen friend's story is read in its own order, whenever its letters came.</summary>
    [Fact]
    public void Letters_are_read_from_the_oldest_on() => WholeGame.Play([static game =>
    {
        var mails = game.Get<MailsModel>();
        foreach (var mail in mails.ActiveValuesByReceiveTime) game.Get<World>().Execute(new MailBoxMarkMailViewedCommand(mail.Guid));
        // Sent out of order. By date it would be old, PenFriend_1, welcome, PenFriend_2, new; the
        // welcome has to move before the first letter of the story, while the others keep their
        // places.
        Send(game, "PEN_FRIEND_WELCOME", 0, daysAgo: 2, id: "welcome");
        Send(game, "PEN_FRIEND_1", 0, daysAgo: 3, id: "PenFriend_1");
        Send(game, "old", 0, daysAgo: 4, id: "old");
        Send(game, "PEN_FRIEND_2", 0, daysAgo: 1, id: "PenFriend_2");
        Send(game, "new", 0, id: "new");
        var order = new List<string>();
        // Reads a letter by marking it as viewed, which makes Next go on. The limit of 9 ends the
        // loop if Next should stay where it is.
        while (mails.Next is { Guid: var next } && order.Count < 9)
        {
            order.Add(next);
            game.Get<World>().Execute(new MailBoxMarkMailViewedCommand(next));
        }

        Assert.Equal(["old", "welcome", "PenFriend_1", "PenFriend_2", "new"], order);

        Send(game, "PEN_FRIEND_4", 0, daysAgo: 2, id: "PenFriend_4");
        // The third part came a day after the fourth and must still be read first.
        Send(game, "PEN_FRIEND_3", 0, daysAgo: 1, id: "PenFriend_3");
        Assert.Equal("PenFriend_3", mails.Next?.Guid);
        // Send runs before Next is read, as arguments are evaluated from left to right. This
        // welcome has a random id and the latest date, so its place comes from its text key.
        Assert.Equal(Send(game, "PEN_FRIEND_WELCOME", 0), mails.Next?.Guid);
    }], content: "");

    [Fact]
    public void A_letter_says_on_which_day_it_came() => WholeGame.Play([static _ =>
    {
        // At one in the morning, two hours ago is 23:00 of the day before and still counts as
        // "today". Nine hours ago, 16:00, is "yesterday", and 21 days ago is written as a date.
        var now = new DateTime(2026, 12, 24, 1, 0, 0);
        foreach (var (language, days) in new[] { ("EN", "today, today, yesterday, Dec 3, 2026"), ("DE", "heute, heute, gestern, 3.12.2026") })
        {
            LocalizationService.SelectedLang = language;
            // Join runs through the times at once, while the language of this round is still set.
            Assert.Equal(days, string.Join(", ", new[] { now, now.AddHours(-2), now.AddHours(-9), now.AddDays(-21) }.Select(time => MailBoxMessageState.SayDay(time, now))));
        }
    }], content: "");

    /// <summary>A long text pushes the present down, but not off the paper.</summary>
    [Theory]
    [InlineData("EN")]
    [InlineData("DE")]
    public void Whatever_the_pen_friend_writes_fits_on_his_paper(string language) => WholeGame.Play([game =>
    {
        LocalizationService.SelectedLang = language;
        // Takes the texts from the column of keys, so a new letter of the pen friend is checked
        // without a change here. Titles are left out, and a page without keys counts as empty.
        var texts = LocalizationService.Tables[LocalizationService.LANG_KEY].SelectMany(static page => page?.Values ?? [])
            .Where(static key => key.StartsWith("PEN_FRIEND_", StringComparison.Ordinal) && !key.EndsWith("_TITLE", StringComparison.Ordinal)).ToList();
        var tooLong = new List<string>();
        foreach (var text in texts)
        {
            // Sent with a present, because that stands below the text and is the first to leave
            // the paper.
            game.Get<World>().InitiateFlow(new OpenMailBoxMessageMenuFlow(Send(game, text, 5))).Forget();
            TestInterface.Turn(60);
            var layer = ScreenLayers.All.OfType<ElementLayer>().First(static layer => Find(layer.Root, "Wrapped") is not null).Root;
            // Y grows downwards, so a larger value means that the content ends below the paper.
            // The key is only noted, so that a failure names all texts that are too long.
            if (Bottom(layer, "Wrapped") > Bottom(layer, "Paper")) tooLong.Add(text);
            TestInterface.Tap("×");
            TestInterface.Turn(60);
        }

        // Without this the test would pass if no key were found.
        Assert.NotEmpty(texts);
        Assert.Empty(tooLong);

        static float Bottom(Element layer, string name) => Find(layer, name) is { } element ? element.ToCanvas(new Vector2(0, element.Bounds.Height)).Y : 0;
    }], content: "");

    /// <summary>Who writes from outside can neither dress up his text nor fill the log.</summary>
    [Fact]
    public void A_text_from_outside_is_shown_as_it_stands() => WholeGame.Play([static game =>
    {
        // Listens during all four letters, so a missing key or a placeholder without a value may
        // not write to the log either.
        using var log = new LogCapture();
        // Tags and placeholders stay as written, an unknown key is shown itself, 10000 characters
        // are cut to 500, and only a known key is replaced by its text.
        foreach (var (written, shown) in new[]
        {
            ("<size=200>Hi</size> {0} {1}", "<size=200>Hi</size> {0} {1}"),
            ("NO_SUCH_KEY", "NO_SUCH_KEY"),
            (new string('a', 10000), new string('a', 500)),
            ("MAIL_BOX_COUPON_MAIL_BODY", "The tide was kind today. This is for you."),
        })
        {
            var id = Send(game, written, 0);
            game.Get<World>().InitiateFlow(new OpenMailBoxMessageMenuFlow(id)).Forget();
            TestInterface.Await("From beyond the sea");
            Assert.Equal([shown], Texts(ScreenLayers.All.OfType<ElementLayer>().Select(static layer => Find(layer.Root, "Lines")).First(static lines => lines is not null)!));
            TestInterface.Tap("×");
            TestInterface.Turn(60);
        }

        Assert.Empty(log.Messages);
    }], content: "");

    /// <summary>The game writes once for each version, whatever that looks like.</summary>
    [Fact]
    public void Each_version_and_each_announcement_has_one_letter() => WholeGame.Play([static game =>
    {
        var mails = game.Get<MailsModel>();
        var context = game.App.FlowContext;
        // The number is brought to three parts: "2" becomes 2_0_0, and "x.1.beta.9" becomes 0_1_0,
        // as what isn't a number counts as 0 and the fourth part is dropped. The second 4.41.7
        // adds no letter.
        foreach (var version in new[] { "1.0.0", "4.41.7", "4.41.7", "2", "x.1.beta.9" }) Writer(version).Execute(context, default).Done();
        Assert.Equal(
            ["VersionUpdate_0_1_0", "VersionUpdate_1_0_0", "VersionUpdate_2_0_0", "VersionUpdate_4_41_7"],
            mails.ActiveValuesByReceiveTime.Where(static mail => mail.Key == MailKeys.VersionUpdate).Select(static mail => mail.Guid).Order());
        // A version with a text of its own uses that; 4.41.7 has none and gets the general one.
        Assert.Equal("MAIL_BOX_MSG_BODY_VERSION_UPDATE_1_0_00", mails.GetByGuid("VersionUpdate_1_0_0").TextLocalizationKey);
        Assert.Equal("MAIL_BOX_MSG_BODY_VERSION_UPDATE_GENERIC", mails.GetByGuid("VersionUpdate_4_41_7").TextLocalizationKey);

        var mark = GameProperties.Booleans.MailBox.PatchUpdate_Reactor;
        // The first answer is remembered under the mark, even when it is no. Both calls use a new
        // runner, so it can't lie in a field of the runner.
        Writer("1.0.0").SendUpcomingUpdate(context, "REACTOR", mark, isForHim: false);
        Writer("1.0.0").SendUpcomingUpdate(context, "REACTOR", mark, isForHim: true); // it was decided before
        Assert.False(mails.TryGetByGuid("UpcomingUpdate_REACTOR", out _));

        SendMailFlowRunner Writer(string version) => new(
            game.Get<ITimeService>(), game.Get<LocationsModel>(), game.Get<GamePropertiesModel>(), mails, game.Get<UpgradesModel>(), game.Get<QuestsModel>()) { GameVersion = version };
    }], content: "");

    /// <summary>
    /// Gathers the shown texts in the order of the tree. A hidden element leaves out everything
    /// below it.
    /// </summary>
    static IEnumerable<string> Texts(Element element) =>
        !element.IsShown ? [] : element is Text text ? [text.Characters.ToString()] : element.children.SelectMany(Texts);

    /// <summary>
    /// Looks at the element itself, then depth first through its children, and gives the first
    /// match or null. Unlike Texts it finds hidden elements, too.
    /// </summary>
    static Element? Find(Element element, string name) =>
        element.name == name ? element : element.children.Select(child => Find(child, name)).FirstOrDefault(static found => found is not null);

    /// <summary>
    /// Adds a letter that came daysAgo days ago and gives back its id, a new one if none is named.
    /// With 0 gems it has no present at all, not one of 0. The title is the same for all of them,
    /// which the tests rely on when they wait for "From beyond the sea".
    /// </summary>
    static string Send(WholeGame game, string text, int gems, int daysAgo = 0, string? id = null)
    {
        id ??= Guid.NewGuid().ToString();
        var now = game.Get<ITimeService>().Now;
        game.Get<World>().Execute(new MailBoxAddMessageCommand(
            id, MailKeys.CouponReward, "MAIL_BOX_COUPON_MAIL_TITLE", text, now.Add(TimeSpan.FromDays(-daysAgo)), now.Add(TimeSpan.FromDays(1)), gems > 0 ? [Drop.BigDouble("currency", CurrencyKeys.HardCurrency, gems)] : null, null));
        return id;
    }
}
