namespace Grellix.Game;

/// <summary>
/// What the crab family earns while the game is closed. It is work and no prize: the Coins are there when the player comes, and no tap gives them.
/// Nobody steers them meanwhile, so they bring an eighth of what he earned in his best minutes, until their pantry is full: he doesn't hunt at his best all the time, and playing must pay far more. What the hut sells makes that larger, each row as much as its table says.
/// </summary>
public sealed class NightWork(BotsModel bots, UpgradesModel upgrades, CurrenciesModel currencies, WaitingRewards waiting)
{
    public const string Family = "bot_shop";

    /// <summary>Who comes back sooner has only paused.</summary>
    const double LeastSeconds = 3600;

    /// <summary>For what he earns in a minute they need so many seconds.</summary>
    const double SecondsForMinute = 8 * 60;

    /// <summary>No night brings more than all that he has ever earned: with so many minutes half of the most, which is this part of it. Else the first night of somebody who grows fast would bring more than his whole life did, and nobody believes that.</summary>
    const double HalfMinutes = 10.1, PartOfLife = 1.2;

    /// <summary>What they have earned before this start.</summary>
    public BigDouble Earned { get; private set; }

    /// <summary>He knows the crabs, but none of them hunts, so he was away for nothing.</summary>
    public bool IsMissed => waiting.SecondsAway >= LeastSeconds && bots.CatchersCount == 0 && upgrades.Get(BotsModel.Catchers).Tier > 0;

    /// <summary>What a full pantry is worth by now: a night fills it.</summary>
    public BigDouble Worth => bots.CatchersCount > 0 ? WorthOf(Minutes) : BigDouble.Zero;

    /// <summary>What a night would bring with the first crab that hunts.</summary>
    public BigDouble WorthOfFirst => WorthAfter(upgrades.Get(BotsModel.Catchers));

    double Minutes => upgrades.GetUpgradesByConstruction(Family).Sum(static upgrade => upgrade.NightMinutes);

    public static bool IsRaisedBy(UpgradeModel upgrade) => upgrade.Def.nightMinutes is not null;

    /// <summary>The same after one more level. Only catchers hunt, so the others need one.</summary>
    public BigDouble WorthAfter(UpgradeModel upgrade) =>
        bots.CatchersCount > 0 || upgrade.Key == BotsModel.Catchers ? WorthOf(Minutes + upgrade.NextNightMinutes - upgrade.NightMinutes) : BigDouble.Zero;

    /// <summary>So long he has to be away until the next level has brought what it costs. None: one night isn't enough.</summary>
    public double? SecondsToPayBack(UpgradeModel upgrade)
    {
        if (!upgrade.UpgradeAvailability.IsOnSale || WorthAfter(upgrade) - Worth is var gain && gain < 1) return null;
        var share = upgrade.UpgradePrices.Values.Max() / gain;
        return share > 1 ? null : Math.Max(share.ToDoubleUnsafe() * (Minutes + upgrade.NextNightMinutes - upgrade.NightMinutes) * SecondsForMinute, LeastSeconds);
    }

    public void Pay(FlowContext context)
    {
        if (waiting.SecondsAway < LeastSeconds || Worth < 1) return;
        Earned = BigDouble.Floor(Worth * Math.Min(waiting.SecondsAway / (Minutes * SecondsForMinute), 1));
        context.Execute(new PayNightWorkCommand(Earned));
    }

    /// <summary>Who grows fast has earned most in the last few minutes. So the first crab alone may bring a third of his life's earnings, and what he can pay next still adds enough to be worth its price.</summary>
    BigDouble WorthOf(double minutes)
    {
        var coins = currencies.Get(CurrencyKeys.Money);
        return BigDouble.Min(coins.BestPace * minutes, coins.TotalCollected * (PartOfLife * minutes / (minutes + HalfMinutes)));
    }
}
