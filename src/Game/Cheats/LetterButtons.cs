/*
 * Adds three buttons to the offers group: one sends a letter of each mail kind through Write, one
 * opens the rating flow, and one adds progress for the current partner.
 */
namespace Grellix.Game;

/// <summary>Letters of all who write, without waiting for them, and a bottle that fills by itself.</summary>
sealed class LetterButtons(LookupCollection<MailDef> kinds, DazuvudOruzersModel partners, ITimeService time) : IDeveloperButtons
{
    public void Register(ICheatButtonsRegistry buttons, World world)
    {
        buttons = buttons.In(ConsoleGroups.Offers);
        buttons.RegisterAction("A letter of each kind", () =>
        {
            foreach (var kind in kinds.Items) world.Execute(Write(kind.key));
        });
        buttons.RegisterAction("Ask for a rating", () => world.Open(new RateFlow(Force: true)));
        buttons.RegisterAction("A fifth more in the bottle", () =>
        {
            // Without a current partner nothing happens. With TotalProgression at 1000 a press
            // adds 210, so five presses give 1050, just over the whole.
            if (partners.Current is { } partner) partner.IncreaseProgressionByXp(partner.Data.TotalProgression.Value * 0.21f);
        });
    }

    MailBoxAddMessageCommand Write(string kind)
    {
        // Kinds without an arm of their own get the version update text, so a new kind still
        // yields a letter.
        var (title, text) = kind switch
        {
            MailKeys.EventLeaderboardReward => ("MAIL_LEADERBOARD_REWARD_TITLE", "MAIL_LEADERBOARD_REWARD_TEXT"),
            MailKeys.CouponReward => ("MAIL_BOX_COUPON_MAIL_TITLE", "MAIL_BOX_COUPON_MAIL_BODY"),
            MailKeys.Feature => ("MAIL_BOX_MSG_TITLE_FEATURE_WINTER_BOSSES", "MAIL_BOX_MSG_BODY_FEATURE_WINTER_BOSSES"),
            _ => ("MAIL_BOX_MSG_TITLE_VERSION_UPDATE", "MAIL_BOX_MSG_BODY_VERSION_UPDATE_GENERIC"),
        };
        var gems = Drop.BigDouble("currency", CurrencyKeys.HardCurrency, 25);
        // The new Guid gives each press letters with ids of their own. They last seven days, and a
        // coupon adds 100 experience to the 25 gems.
        return new($"Cheat_{Guid.NewGuid()}", kind, title, text, time.Now, time.Now.Add(TimeSpan.FromDays(7)),
            kind == MailKeys.CouponReward ? [gems, Drop.BigDouble("exp", "experience", 100)] : [gems], ["17"]);
    }
}
