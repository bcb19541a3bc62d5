namespace Grellix.Domain;

/// <summary>What the queue of rewards says of where they come from.</summary>
public static class DropSources
{
    public const string FirstCatch = "unit_drop";
    public const string LevelUpPerk = "level_up_perk";

    /// <summary>Of a level without perks.</summary>
    public const string LevelUpReward = "level_up_reward";

    public const string Quests = "quest_reward";

    /// <summary>Of a feast's track.</summary>
    public const string Feasts = "event_reward";

    /// <summary>What a short film or a Key has brought.</summary>
    public const string AdOffer = "ad_offer";

    /// <summary>Presents in letters.</summary>
    public const string Letters = "mail_box";

    /// <summary>What was bought.</summary>
    public const string Purchase = "purchase";

    /// <summary>What the shop gives away each day.</summary>
    public const string Gift = "gift";

    /// <summary>What levels of a market bring.</summary>
    public const string Tracks = "progress_upgrade_reward";

    /// <summary>Before the key of a reward that a general flow gives.</summary>
    public const string GeneralOf = "general_drop_command_";

    /// <summary>The chests of the missions.</summary>
    public const string MissionChests = "daily-missions-milestone-drop";

    /// <summary>With a new building.</summary>
    public const string Buildings = "construction_reward";

    /// <summary>For new parts of a computer.</summary>
    public const string NewParts = "computer_reward";

    /// <summary>What the singing kettle gives back.</summary>
    public const string KettleReturn = "artefact_construction_return";

    /// <summary>On the way to the next rank.</summary>
    public const string Ranks = "rank_reward";

    /// <summary>What the bar at the top has announced.</summary>
    public const string ZoneLevel = "ZoneLevel";

    /// <summary>Of a plan.</summary>
    public const string DailyPresent = "subscription_reward";

    /// <summary>All that an older game had earned.</summary>
    public const string WelcomeBack = "welcome_back";

    /// <summary>All that lay ready when its player came back on another day.</summary>
    public const string WhileAway = "while_away";

    /// <summary>The player has just seen it where he tapped for it, or knows that it comes. What is left of a feast when it ends comes by itself, so that is seen only on its page.</summary>
    public static bool IsSeen(string? source, bool isPageOpen) => source is LevelUpReward or Letters or Purchase or Gift or Tracks or Buildings or NewParts or KettleReturn or Ranks or ZoneLevel or GeneralOf + MissionChests || source == Feasts && isPageOpen;

    /// <summary>Its page is the first thing that he sees.</summary>
    public static bool IsGreeting(string? source) => source is WelcomeBack or WhileAway;
}

static class RewardExtensions
{
    /// <summary>Queues rewards, and reports the currencies among them before the player has them.</summary>
    /// <param name="context">The context of the command that gives them.</param>
    /// <param name="rewards">Their definitions.</param>
    /// <param name="currencies">All currencies.</param>
    /// <param name="analytics">Hears of it.</param>
    /// <param name="key">What they are given for.</param>
    /// <param name="reason">The same as the reports name it.</param>
    /// <param name="sourceName">The same as the queue names it.</param>
    public static void QueueRewards(
        this CommandContext context, List<DropDef> rewards, CurrenciesModel currencies, IAnalytics analytics, string key, string reason, string sourceName)
    {
        var transactionId = TransactionEvent.NewId();
        foreach (var def in rewards)
        {
            var drop = context.Execute(new BuildDropCommand(def), default(Drop));
            if (currencies.TryGet(drop.ItemKey, out var currency))
                analytics.Send(new TransactionEvent(transactionId, key, drop.ReportedAmount(), currency, reason, key));
            context.Execute(new QueueDropCommand(drop, DropSourceType.InGame, sourceName, key, false, ScreenType.General));
        }
    }
}
