using System.Globalization;

namespace Grellix.Game;

/// <summary>The pen friend tells his story: a letter on each day of play, and a greeting now and then once all is told.</summary>
public readonly record struct TellStoryFlow : IFlow;

public sealed class TellStoryFlowRunner(ITimeService time, MailsModel mails, UnitsModel units) : IFlowRunner<TellStoryFlow>
{
    const string Id = "PenFriend_", Text = "PEN_FRIEND_", Free = "FREE", Collector = "collector";
    const int Greetings = 4, DaysToGreeting = 5, Gems = 5;

    bool IsFree => units.TryGet(Collector, out var collector) && collector.WasCaught;

    public Task Execute(FlowContext context, TellStoryFlow flow)
    {
        var today = time.TotalDays(time.Now);
        if (!mails.IsOpen || mails.EnumerateByKey(MailKeys.VersionUpdate).All(mail => DaysSince(mail) < 1)) return Task.CompletedTask; // on the first day nobody knows the player yet
        var quiet = mails.EnumerateByKey(MailKeys.CouponReward).Select(DaysSince).DefaultIfEmpty(DaysToGreeting).Min();
        if (quiet < 1) return Task.CompletedTask;

        var number = 1;
        while (mails.TryGetByGuid(Id + Say(number), out _)) number++;
        var next = Text + Say(number);
        if (IsKnown(next)) Send(context, Say(number), next + "_TITLE", IsFree && IsKnown($"{next}_{Free}") ? $"{next}_{Free}" : next);
        else if (IsFree && !mails.TryGetByGuid(Id + Free, out _)) Send(context, Free, $"{Text}{Free}_TITLE", Text + Free);
        else if (quiet >= DaysToGreeting) Send(context, Say(number), "MAIL_BOX_COUPON_MAIL_TITLE", $"{Text}GREETING_{Say(number % Greetings + 1)}");
        return Task.CompletedTask;

        int DaysSince(MailModel mail) => today - time.TotalDays(mail.ReceiveTime.Add(ProcessCouponsFlowRunner.Underway));
    }

    void Send(FlowContext context, string id, string title, string text)
    {
        var sent = time.Now.Add(-ProcessCouponsFlowRunner.Underway);
        context.Execute(new MailBoxAddMessageCommand(
            Id + id, MailKeys.CouponReward, title, text, sent, time.Now.Add(ProcessCouponsFlowRunner.LifeOfLetter), [Drop.BigDouble("currency", CurrencyKeys.HardCurrency, Gems)], null));
    }

    static bool IsKnown(string text) => LocalizationService.HasKey(text, LocalizationService.LANG_EN);

    static string Say(int number) => number.ToString(CultureInfo.InvariantCulture);
}
