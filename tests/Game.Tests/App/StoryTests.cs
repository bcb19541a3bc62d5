namespace Grellix.Game.Tests;

public class StoryTests
{
    /// <summary>The second of a month: on the first one the pen friend sends something else.</summary>
    static readonly DateTime begin = WholeGame.Noon.AddDays(2 - WholeGame.Noon.Day);

    /// <summary>Once the pen friend has introduced himself, a letter comes on each day of play, read or not, and knows whether the Collector is beaten.</summary>
    [Theory]
    [InlineData(false, "WELCOME 1 2 3 4 5 6 7 8 9 10 11 12 13 14")]
    [InlineData(true, "WELCOME 1 2 3 4 5 6 7 8 9 10_FREE 11 12 13_FREE 14_FREE FREE")]
    public void A_fortnight_brings_fourteen_letters(bool isFree, string letters) => WholeGame.Play([static game =>
    {
        game.App.FlowContext.Execute(new IncrementGamePropertyIntCommand(GameProperties.Ints.CargoSold, 1)); // the mailbox opens
        game.App.FlowContext.Execute(new SyncGamePropertiesCommand());
        Play(game, 0, 8);
    }, game =>
    {
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<UnitsModel>().Get("collector").Data.CaughtOnce.Value = isFree;
        Play(game, 7, 17);
        Assert.Equal(letters, string.Join(' ', FromFriend(game).OrderBy(static mail => mail.ReceiveTime).Select(static mail => mail.TextLocalizationKey["PEN_FRIEND_".Length..])));
    }], content: "", apart: TimeSpan.FromDays(7), beginning: new Beginning { Time = begin }.With("bot_shop", 1));

    /// <summary>He has opened none of them.</summary>
    [Fact]
    public void Once_the_rocket_is_mended_earlier_letters_hold_as_much_as_later_ones() => WholeGame.Play([static game =>
    {
        var now = game.Get<ITimeService>().Now;
        World.Default.Execute(new MailBoxAddMessageCommand(
            "PenFriend_1", MailKeys.CouponReward, "PEN_FRIEND_1_TITLE", "PEN_FRIEND_1", now, now.Add(TimeSpan.FromDays(9)), [Drop.BigDouble("currency", CurrencyKeys.HardCurrency, 5)], null));
        game.App.FlowContext.InitiateFlow(new TellStoryFlow()).Forget();
        Assert.Equal(25, Assert.Single(game.Get<MailsModel>().GetByGuid("PenFriend_1").Attachments).ReportedAmount());
    }], content: "", beginning: new Beginning().After("Quest_Rocket_Main"));

    static IEnumerable<MailModel> FromFriend(WholeGame game) => game.Get<MailsModel>().EnumerateByKey(MailKeys.CouponReward);

    /// <summary>The post is asked for again and again, as in play.</summary>
    static void Play(WholeGame game, int from, int to)
    {
        for (var day = from; day < to; day++)
        {
            Clock.UtcNow = begin.AddDays(day);
            for (var i = 0; i < 20 || i < 1000 && day < 16 && FromFriend(game).Count() < day; i++)
            {
                game.App.FlowContext.InitiateFlow(new ProcessCouponsFlow()).Forget();
                Thread.Sleep(1); // coupons are asked for beside the game
                TestInterface.Turn(1);
            }
        }
    }
}
