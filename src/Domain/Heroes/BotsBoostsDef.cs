/*
 * Ties the configured boosts for bots to the parameters they change, and each parameter to the key
 * of the bot it counts. BotsModel collects these boosts and reads a count for each parameter from
 * them. A new kind of bot needs a field, an enum member, a pair in ListBoosts and a case in
 * HeroKey, which throws for a parameter it doesn't know.
 */
namespace Grellix.Domain;

/// <summary>What can be boosted of the bots: one modifier a parameter.</summary>
[DDEObject]
public sealed class BotsBoostsDef : BoostsBaseDef<BotParameter>
{
    [DDE("catchers_count", null)] public BigDoubleBoostDef? catchersCount;
    [DDE("delivers_count", null)] public BigDoubleBoostDef? deliversCount;
    [DDE("winter_catchers_count", null)] public BigDoubleBoostDef? winterCatchersCount;
    [DDE("cave_delivers_count", null)] public BigDoubleBoostDef? caveDeliversCount;

    /// <summary>
    /// Null fields are listed too, so a pair in the list doesn't mean that its boost was
    /// configured.
    /// </summary>
    protected override Info[] ListBoosts() =>
    [
        (catchersCount, BotParameter.CatchersCount),
        (deliversCount, BotParameter.DeliversCount),
        (winterCatchersCount, BotParameter.WinterCatchersCount),
        (caveDeliversCount, BotParameter.CaveDeliversCount),
    ];
}

public enum BotParameter
{
    CatchersCount = 0,
    DeliversCount = 1,
    WinterCatchersCount = 2,
    CaveDeliversCount = 3,
}

public static class BotParameterExtensions
{
    /// <summary>The kind of helper that it counts.</summary>
    public static string HeroKey(this BotParameter parameter) => parameter switch
    {
        BotParameter.CatchersCount => "bot_catcher",
        BotParameter.DeliversCount => "bot_deliver",
        BotParameter.WinterCatchersCount => "bot_catcher_winter",
        BotParameter.CaveDeliversCount => "bot_cave_deliver",
        _ => throw new ArgumentOutOfRangeException(nameof(parameter)),
    };
}
