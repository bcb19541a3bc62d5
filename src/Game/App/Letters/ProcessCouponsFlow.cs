/*
 * Turns coupons from the service into letters in the mailbox, at most one request per day and one
 * at a time. Execute only decides whether to ask and then lets FetchPost run on unawaited; Process
 * claims the coupons and writes the letters, and the pen friend's flow follows. The runner keeps
 * the day and the running request in fields, so the same instance has to serve all runs of the
 * flow.
 */
namespace Grellix.Game;

/// <summary>Fetches the player's coupons and puts a letter into the mailbox for each: once at the start, and on each new day that begins while he plays.</summary>
public readonly record struct ProcessCouponsFlow : IFlow;

public sealed class ProcessCouponsFlowRunner(ITimeService time, MailsModel mails, ICouponService couponService, ICouponRewardMapper mapper) : IFlowRunner<ProcessCouponsFlow>
{
    /// <summary>A letter counts as received a little before it comes.</summary>
    internal static readonly TimeSpan Underway = TimeSpan.FromSeconds(30);

    internal static readonly TimeSpan LifeOfLetter = TimeSpan.FromDays(30);

    /// <summary>
    /// Null until the first request. A failed request counts too, so the next one waits until the
    /// day number changes.
    /// </summary>
    int? dayAsked;
    bool isAsking;

    /// <summary>The flow ends at once. Nobody waits for the service.</summary>
    public Task Execute(FlowContext context, ProcessCouponsFlow flow)
    {
        var day = time.TotalDays(time.Now);
        if (day == dayAsked || isAsking) return Task.CompletedTask;
        // Stands before dayAsked is set, so a missing installation id doesn't use up the day and
        // the next run tries again.
        if (CouponsManager.Instance.GetInstallationId() is "" or CouponsManager.DefaultInstallationId) return Task.CompletedTask;
        dayAsked = day;
        FetchPost(context, CouponsManager.Instance.GetInstallationId()).Forget();
        return Task.CompletedTask;
    }

    /// <summary>The pen friend sends one letter a day, so his story waits for what comes with a coupon.</summary>
    async Task FetchPost(FlowContext context, string installationId)
    {
        await Process(context, installationId);
        await context.InitiateFlow(new TellStoryFlow());
    }

    async Task Process(FlowContext context, string installationId)
    {
        // Set before the first await, thus still within the call from Execute, so a second run
        // already sees it.
        isAsking = true;
        try
        {
            var letters = new Dictionary<string, MailBoxAddMessageCommand>();
            var couponsToProcess = new List<CouponModel>();
            foreach (var coupon in await couponService.GetCouponsForUser(installationId))
            {
                if (string.IsNullOrEmpty(coupon.Code) || mails.TryGetByGuid(MailModel.CouponGuid + coupon.Code, out _)) continue;
                // Claimed within the last 30 days, yet its letter isn't in the mailbox: it is
                // written again without another claim. A claim 31 days old no longer counts as
                // lost.
                var wasLost = coupon.HasBeenClaimed && coupon.ClaimedAt > Clock.UtcNow - LifeOfLetter;
                // && binds tighter than ||, so a coupon is skipped if it is neither lost nor
                // claimable, and also if its rewards map to no drops.
                if (!wasLost && !coupon.CanBeClaimed || mapper.MapCouponRewardsToDrop(coupon.Rewards) is not { Count: > 0 } drops) continue;

                var letter = Write(coupon, drops);
                if (wasLost) context.Execute(letter);
                else
                {
                    couponsToProcess.Add(coupon);
                    letters[coupon.Code] = letter;
                }
            }

            // These letters wait for the answer of the service, so that a present is handed out
            // only for a coupon it has confirmed.
            if (couponsToProcess.Count == 0 || await couponService.MarkMultipleCouponsAsClaimed(installationId, couponsToProcess) is not { } result) return;
            var sent = 0;
            foreach (var line in result.Results)
            {
                // A missing code becomes "", which finds no letter, because coupons with an empty
                // code were skipped above.
                if (!line.Success || !letters.TryGetValue(line.CouponCode ?? "", out var letter)) continue;
                context.Execute(letter);
                sent++;
            }

            if (sent > 0) Log.Information($"ProcessCouponsFlow: Successfully processed {sent}/{couponsToProcess.Count} coupons");
            if (result.TotalFailed > 0) Log.Warning($"ProcessCouponsFlow: {result.TotalFailed} coupons failed to claim and will not generate mail messages");
        }
        catch (Exception exception) when (!App.Current.UserDataService.Root.IsTransactionActive)
        {
            Log.Error($"ProcessCouponsFlow: Failed to process coupons: {exception.Message}");
        }
        finally
        {
            isAsking = false;
        }
    }

    MailBoxAddMessageCommand Write(CouponModel coupon, List<Drop> drops) => new(
        MailModel.CouponGuid + coupon.Code, MailKeys.CouponReward, "MAIL_BOX_COUPON_MAIL_TITLE", string.IsNullOrEmpty(coupon.Message) ? "MAIL_BOX_COUPON_MAIL_BODY" : coupon.Message,
        time.Now.Add(-Underway), time.Now.Add(LifeOfLetter), drops, null);
}
