namespace Grellix.Game;

/// <summary>
/// What the crab family earns while the game is closed. It is work and no prize: the Coins are there when the player comes, and no tap gives them.
/// Each level of the family raises it, so whoever buys one in the evening sees it the next day.
/// </summary>
public sealed class NightWork(BotsModel bots, UpgradesModel upgrades, CurrenciesModel currencies, WaitingRewards waiting)
{
    const string Family = "bot_shop", Catchers = "Bot_Catchers";

    /// <summary>Who comes back sooner has only paused. After a whole night their nets are full.</summary>
    const double LeastSeconds = 3600, WholeNight = 8 * 3600;

    /// <summary>In minutes of the player's own income: with all levels half an hour.</summary>
    const double FirstMinutes = 15, MinutesOfLevel = 0.6;

    /// <summary>What they have earned before this start.</summary>
    public BigDouble Earned { get; private set; }

    /// <summary>What a whole night brings by now.</summary>
    public BigDouble Worth => bots.CatchersCount > 0 ? WorthOf(Levels) : BigDouble.Zero;

    int Levels => upgrades.GetUpgradesByConstruction(Family).Sum(static upgrade => upgrade.Lvl);

    public static bool IsRaisedBy(UpgradeModel upgrade) => upgrade.Construction == Family;

    /// <summary>The same after one more level. Only catchers hunt, so the others need one.</summary>
    public BigDouble WorthAfter(UpgradeModel upgrade) => bots.CatchersCount > 0 || upgrade.Key == Catchers ? WorthOf(Levels + 1) : BigDouble.Zero;

    public void Pay(FlowContext context)
    {
        if (waiting.SecondsAway < LeastSeconds || Worth < 1) return;
        Earned = BigDouble.Floor(Worth * Math.Min(waiting.SecondsAway / WholeNight, 1));
        context.Execute(new PayNightWorkCommand(Earned));
    }

    BigDouble WorthOf(int levels) => currencies.Get(CurrencyKeys.Money).Gps * (FirstMinutes + MinutesOfLevel * levels);
}
