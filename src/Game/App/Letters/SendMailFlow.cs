/*
 * Composes the game's own letters and puts each into the mailbox once. Each run of the flow goes
 * through the same candidates: version, two balance changes and two features. Two things prevent
 * repeats: Send looks for the letter's unique id in the mailbox, and Mark stores a saved property
 * for letters that are decided only once. The ids and the property names are therefore saved data;
 * changing one would make an old letter count as new.
 */
using System.Globalization;

namespace Grellix.Game;

/// <summary>Sends the letters that the game itself writes: the news of its version, and of what begins.</summary>
public readonly record struct SendMailFlow : IFlow;

public sealed class SendMailFlowRunner(
    ITimeService time, LocationsModel locations, GamePropertiesModel properties, MailsModel mails, UpgradesModel upgrades, QuestsModel quests) : IFlowRunner<SendMailFlow>
{
    const int LevelOfGiants = 10, StrongUpgrade = 70;

    static readonly TimeSpan justNow = TimeSpan.FromMinutes(-1), week = TimeSpan.FromDays(7), twoMonths = TimeSpan.FromDays(60);

    internal string GameVersion { get; init; } = Host.Version;

    public Task Execute(FlowContext context, SendMailFlow flow)
    {
        SendVersion(context);
        SendBalanceOfSummer(context);
        // Has no mark, so a player below level 10 gets it later, in the first run after he reaches
        // that level.
        if (locations.Main.Level >= LevelOfGiants) SendFeature(context, "WINTER_BOSSES", [Currency(CurrencyKeys.HardCurrency, 20)]);
        SendBalanceOfWinter(context);
        if (locations.Main.Level >= 1) SendFeature(context, "FOOTBALL_ARMAGEDDON", []);
        return Task.CompletedTask;
    }

    /// <summary>Announces an update. Nobody gets it later who doesn't get it now.</summary>
    /// <param name="context">The context of the flow.</param>
    /// <param name="code">Names the letter and its text.</param>
    /// <param name="mark">Says that it has been decided.</param>
    /// <param name="isForHim">Whether this player gets it.</param>
    internal void SendUpcomingUpdate(FlowContext context, string code, BoolGamePropertyName mark, bool isForHim)
    {
        // Mark stands first because it also writes: a player who isn't meant is marked too, and a
        // later call ends here even if isForHim has become true.
        if (!Mark(context, mark) || !isForHim) return;
        Send(context, new($"UpcomingUpdate_{code}", MailKeys.UpcomingUpdate, "MAIL_BOX_MSG_TITLE_UPCOMING_UPDATE", $"MAIL_BOX_MSG_BODY_UPCOMING_UPDATE_{code}",
            time.Now.Add(justNow), time.Now.Add(TimeSpan.FromDays(1)), [Currency(CurrencyKeys.HardCurrency, 10)], null));
    }

    void SendVersion(FlowContext context)
    {
        // A part that isn't a number counts as 0, and the resize below pads or cuts to three:
        // "3.1" gives 3, 1, 0, and "3.1.4b" gives 3, 1, 0 as well.
        var numbers = Array.ConvertAll(GameVersion.Split('.'), static part => int.TryParse(part, CultureInfo.InvariantCulture, out var number) ? number : 0);
        Array.Resize(ref numbers, 3);
        // Only the text key pads the last number: 3.0.5 looks for a text ending in 3_0_05, while
        // the letter's id ends in 3_0_5.
        var text = string.Create(CultureInfo.InvariantCulture, $"MAIL_BOX_MSG_BODY_VERSION_UPDATE_{numbers[0]}_{numbers[1]}_{numbers[2]:D2}");
        // English decides whether a version has its own text, whatever language the player uses.
        if (!LocalizationService.HasKey(text, LocalizationService.LANG_EN)) text = "MAIL_BOX_MSG_BODY_VERSION_UPDATE_GENERIC";
        Send(context, new(string.Create(CultureInfo.InvariantCulture, $"VersionUpdate_{numbers[0]}_{numbers[1]}_{numbers[2]}"), MailKeys.VersionUpdate,
            "MAIL_BOX_MSG_TITLE_VERSION_UPDATE", text, time.Now.Add(justNow), time.Now.Add(week), null, null));
    }

    void SendBalanceOfSummer(FlowContext context)
    {
        // The order counts: once the end date has passed, the method returns before Mark and
        // writes nothing. Before it, the player is marked even if the upgrades checked below are
        // too weak, so reaching level 70 afterwards brings no letter.
        if (!GameTime.TryParse("2023-09-01 00:00", out var end) || end < time.Now || !Mark(context, GameProperties.Booleans.MailBox.PatchCompensation_3_0_21)) return;
        if (!IsStrong("Catching_Radius") && !IsStrong("Move_Speed")) return;
        // The letter bears the date of the change, but its week of life is counted from now, so it
        // doesn't arrive expired.
        SendBalance(context, "3_0_21", GameTime.TryParse("2023-08-10 00:00", out var sent) ? sent : time.Now, [Currency(CurrencyKeys.HardCurrency, 500)]);

        bool IsStrong(string key) => upgrades.TryGet(key, out var upgrade) && upgrade.Lvl >= StrongUpgrade;
    }

    void SendBalanceOfWinter(FlowContext context)
    {
        // Without the quest nothing is marked. With it, the mark is set whether or not the quest
        // is finished, so this is decided in the first run that finds the quest.
        if (!quests.TryGet("Quest_Winter_7", out var quest) || !Mark(context, GameProperties.Booleans.MailBox.PatchCompensation_3_0_28) || !quest.IsFinished) return;
        SendBalance(context, "3_0_28", time.Now, [Currency("Battery", 2000), Currency("Servos", 2000), Currency("Acid", 2000)]);
    }

    void SendBalance(FlowContext context, string code, GameTime received, List<Drop> present) => Send(context, new(
        $"BalanceChange_{code}", MailKeys.BalanceChange, "MAIL_BOX_MSG_TITLE_BALANCE_CHANGE", $"MAIL_BOX_MSG_BODY_BALANCE_CHANGE_{code}", received, time.Now.Add(week), present, null));

    void SendFeature(FlowContext context, string code, List<Drop> present) => Send(context, new(
        $"Feature_{code}", MailKeys.Feature, $"MAIL_BOX_MSG_TITLE_FEATURE_{code}", $"MAIL_BOX_MSG_BODY_FEATURE_{code}", time.Now.Add(justNow), time.Now.Add(twoMonths), present, null));

    /// <summary>Asks first, so that a start with nothing new writes nothing.</summary>
    void Send(FlowContext context, MailBoxAddMessageCommand letter)
    {
        // The id alone is compared, so a letter with a changed text or present isn't sent again
        // under the same id.
        if (!mails.TryGetByGuid(letter.UniqueId, out _)) context.Execute(letter);
    }

    /// <summary>Whether it wasn't marked yet.</summary>
    bool Mark(FlowContext context, BoolGamePropertyName mark)
    {
        // True is returned only by the call that sets the property, so callers can use it as a
        // gate that opens once.
        if (properties.Get(mark)) return false;
        context.Execute(new SetBoolGamePropertyCommand(mark, true));
        return true;
    }

    static Drop Currency(string key, BigDouble amount) => Drop.BigDouble("currency", key, amount);
}
