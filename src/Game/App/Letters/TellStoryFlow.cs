using System.Globalization;

namespace Grellix.Game;

/// <summary>The pen friend tells his story: a letter on each day of play, and a greeting now and then once all is told.</summary>
public readonly record struct TellStoryFlow : IFlow;

public sealed class TellStoryFlowRunner(ITimeService time, MailsModel mails, PenFriendStory story, QuestsModel quests) : IFlowRunner<TellStoryFlow>
{
    const int Greetings = 4, DaysToGreeting = 5, Gems = 5, GemsAfterRocket = 25;

    /// <summary>From then on he owns so many Gems that he wouldn't notice less.</summary>
    bool IsRocketMended => quests.TryGet("Quest_Rocket_Main", out var rocket) && rocket.IsFinished;

    Drop Present => Drop.BigDouble("currency", CurrencyKeys.HardCurrency, IsRocketMended ? GemsAfterRocket : Gems);

    public Task Execute(FlowContext context, TellStoryFlow flow)
    {
        if (IsRocketMended)
            foreach (var letter in mails.EnumerateByKey(MailKeys.CouponReward).Where(static mail => mail is { Chapter: > 0, CanClaim: true }).ToList())
                context.Execute(new MailBoxChangePresentCommand(letter.Guid, Present)); // it came before, and he hasn't opened it
        var today = time.TotalDays(time.Now);
        if (!mails.IsOpen || mails.EnumerateByKey(MailKeys.VersionUpdate).All(mail => DaysSince(mail) < 1)) return Task.CompletedTask; // on the first day nobody knows the player yet
        var quiet = mails.EnumerateByKey(MailKeys.CouponReward).Select(DaysSince).DefaultIfEmpty(DaysToGreeting).Min();
        if (quiet < 1) return Task.CompletedTask;

        if (story.Next is var (id, title, text)) Send(context, id, title, text);
        else if (quiet >= DaysToGreeting) Send(context, Say(story.Number), "MAIL_BOX_COUPON_MAIL_TITLE", $"{PenFriendStory.Text}GREETING_{Say(story.Number % Greetings + 1)}");
        return Task.CompletedTask;

        int DaysSince(MailModel mail) => today - time.TotalDays(mail.ReceiveTime.Add(ProcessCouponsFlowRunner.Underway));
    }

    void Send(FlowContext context, string id, string title, string text)
    {
        var sent = time.Now.Add(-ProcessCouponsFlowRunner.Underway);
        context.Execute(new MailBoxAddMessageCommand(
            PenFriendStory.Id + id, MailKeys.CouponReward, title, text, sent, time.Now.Add(ProcessCouponsFlowRunner.LifeOfLetter), [Present], null));
    }

    static string Say(int number) => number.ToString(CultureInfo.InvariantCulture);
}
