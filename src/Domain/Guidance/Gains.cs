namespace Grellix.Domain;

/// <summary>What the next level of an upgrade brings to whoever wants to earn. The line at the top and the mark in each list go by it.</summary>
public sealed class Gains(UnitsModel units, HeroesModel heroes, CurrenciesModel currencies)
{
    /// <summary>Of a level that makes others better.</summary>
    const double UsualGain = 0.05;

    /// <summary>Of his purse, or of what so many minutes' hunting brings. What costs less pays for itself at once, so the one that brings the most is best.</summary>
    const double SmallPart = 0.005, Minutes = 10;

    const double LeastGain = 0.01;

    /// <summary>So many minutes he earns himself between two nights.</summary>
    const double Evening = 45;

    /// <summary>Of whom he has caught so many, he knows what they pay.</summary>
    const int CatchesToKnow = 10;

    public static bool HelpsToEarn(UpgradeModel row) => HelpsToEarn(row.Def.heroUpgrade) || row.Def.unitUpgrade?.costMultiplier is not null || NightOf(row) > 0;

    public static bool HelpsToEarn(HeroBoostsDef? boosts) => boosts?.cargoCapacity is not null || HelpsBesideRoom(boosts);

    static bool HelpsBesideRoom(HeroBoostsDef? boosts) => boosts is not null
        && (boosts.catchingSpeed ?? boosts.rodsCount ?? boosts.moveSpeed ?? boosts.unitCost ?? boosts.bonusMoney
            ?? boosts.bonusSnowFlake ?? boosts.bonusResources ?? boosts.extraExchange ?? boosts.doubleResourceChance) is not null;

    /// <summary>The same as he plays now: more room is no help to somebody whose basket never fills.</summary>
    public bool HelpsNow(HeroBoostsDef? boosts) => HelpsBesideRoom(boosts) || (boosts?.cargoCapacity is not null && WantsRoom);

    /// <summary>It isn't more room for somebody whose basket never fills, though each catch may pay a little more with it.</summary>
    public bool IsWanted(UpgradeModel row) => row.PlayerChange is not { Parameter: HeroParameter.CargoCapacity } || WantsRoom;

    bool WantsRoom => heroes.LocationPlayerOrNone is { WantsRoom: true };

    /// <summary>It counts only where somebody pays Coins.</summary>
    public static bool RaisesCoins(UpgradeModel row) => row.Def.heroUpgrade?.bonusMoney is not null;

    /// <summary>So many minutes of his income the crabs bring more each night.</summary>
    static double NightOf(UpgradeModel row) => row.NextNightMinutes - row.NightMinutes;

    /// <summary>Of these, for which he can pay, the one that brings the most for its price. What doesn't help to earn comes after that.</summary>
    public UpgradeModel? FindBest(IEnumerable<UpgradeModel> payable) => payable.MaxBy(ValueOf);

    /// <summary>The other one isn't more than so many times better.</summary>
    public bool IsAsGood(UpgradeModel row, UpgradeModel other, double times) =>
        ValueOf(row) is var (helps, value) && ValueOf(other) is var (otherHelps, otherValue) && (helps == otherHelps ? value * times >= otherValue : helps);

    /// <summary>What a catch pays now and after the next level, for whom the upgrade is about, else for who pays the most. None: it is about something else.</summary>
    public (UnitModel Prey, string Currency, BigDouble Now, BigDouble Next)? PayOf(UpgradeModel row)
    {
        var player = row.PlayerChange is { Parameter: HeroParameter.BonusMoneyPercent } ? heroes.Player : heroes.LocationPlayerOrNone; // Coins are earned at home
        if (player is not { } hero || FindPrey(row, hero) is not ({ } prey, { } currency, var times) || times <= 1) return null;
        var pay = PayOf(prey, currency, hero);
        return (prey, currency, pay, pay * times);
    }

    /// <summary>What it brings for each unit of money.</summary>
    public double ForPrice(UpgradeModel row) => GainOf(row) / row.UpgradePrices.Sum(static price => price.Value.ToDoubleUnsafe());

    /// <summary>He notices what it brings.</summary>
    public bool IsFelt(UpgradeModel row) => GainOf(row) >= LeastGain;

    (bool HelpsToEarn, double ForPrice) ValueOf(UpgradeModel row) => (HelpsToEarn(row), ForPart(GainOf(row), row.UpgradePrices));

    /// <summary>The next level of a building lets each catch pay clearly more for its price than the other one brings.</summary>
    public bool IsBetter(HeroChange pay, IReadOnlyDictionary<string, BigDouble> prices, UpgradeModel other, double times) =>
        ForPart(pay.Share.ToDoubleUnsafe(), prices) is var value && (!HelpsToEarn(other) || value > ValueOf(other).ForPrice * times);

    double ForPart(double gain, IReadOnlyDictionary<string, BigDouble> prices) => gain / (SmallPart + PartOf(prices));

    double PartOf(IReadOnlyDictionary<string, BigDouble> prices) => prices.Max(price => (price.Value / BigDouble.Max(currencies.Get(price.Key).Amount, currencies.Get(price.Key).BestHunt * Minutes)).ToDoubleUnsafe());

    /// <summary>As a part of what he has, or of what the best prey pays. Whom he has never caught, he doesn't hunt.</summary>
    public double GainOf(UpgradeModel row)
    {
        if (KindsOf(row) is { Length: > 1 } kinds && heroes.LocationPlayerOrNone is { } hero) return kinds.Max(kind => GainOf(FindRaised(row, kind), hero)); // he hunts whom he likes best
        if (PayOf(row) is var (prey, currency, now, next)) return GainOf((prey, currency, next / now), heroes.LocationPlayer);
        if (row.PayOfCarried is var (before, after)) return (after - before).ToDoubleUnsafe();
        if (row.PlayerChange is { } change) return change.Share.ToDoubleUnsafe();
        return NightOf(row) is > 0 and var night ? night / Evening : UsualGain;
    }

    double GainOf((UnitModel Prey, string Currency, BigDouble Times) raised, HeroModel hero)
    {
        var (prey, currency, times) = raised;
        if (!prey.WasCaught) return 0;
        var now = PayOf(prey, currency, hero);
        return GainOf(prey, now, now * times, FindRichest(currency) is { } best ? PayOf(best, currency, hero) : now);
    }

    /// <summary>Nobody fights with those who pay less than others.</summary>
    static double GainOf(UnitModel prey, BigDouble now, BigDouble next, BigDouble best) =>
        (BigDouble.Max(next - (prey.FightsBack ? BigDouble.Max(now, best) : now), BigDouble.Zero) / BigDouble.Max(now, best)).ToDoubleUnsafe();

    /// <summary>So many minutes he hunts until the next level has brought what it costs. None: it doesn't help to earn, or nobody knows yet how fast he is.</summary>
    public double? MinutesToPayBack(UpgradeModel row)
    {
        if (!HelpsToEarn(row) || GainOf(row) is not (> 0 and var gain)) return null;
        var minutes = 0.0;
        foreach (var (currency, price) in row.UpgradePrices)
        {
            if (price == BigDouble.Zero) continue;
            var earned = currencies.Get(currency);
            if (earned.BestPace <= BigDouble.Zero || earned.Data.HuntSeconds.Value < CurrencyData.ShortMemory / 2) return null;
            minutes += (price / earned.BestPace).ToDoubleUnsafe();
        }

        return minutes / gain;
    }

    public static BigDouble PayOf(UnitModel prey, string currency, HeroModel hero) => prey.UsualPay(currency) * hero.GetExtraCurrencyPercent(currency);

    /// <summary>With what the upgrade costs of all that he pays. And so many times as much as now he will pay.</summary>
    (UnitModel? Prey, string? Currency, BigDouble Times) FindPrey(UpgradeModel row, HeroModel hero)
    {
        if (KindsOf(row) is { Length: > 0 } kinds) return FindRaised(row, Array.FindLast(kinds, static kind => kind.WasCaught) ?? kinds[0]); // the later ones take the place of the others
        if (row.PlayerChange is not { Parameter: HeroParameter.BonusMoneyPercent or HeroParameter.UnitCostPercent } change) return default;
        var paid = row.IsHardUpgrade || change.Parameter == HeroParameter.BonusMoneyPercent ? CurrencyKeys.Money : row.Price.Keys.First();
        return (FindRichest(paid), paid, 1 + (change.Next - change.Now) / (1 + hero.GetParameterValue(change.Parameter)));
    }

    /// <summary>Whose pay it raises. Empty: not that of single kinds.</summary>
    UnitModel[] KindsOf(UpgradeModel row) =>
        row.Def is { unitUpgrade.costMultiplier.Formula: not null } def && (def.unitKey ?? def.unitKeys) is { } keys ? Array.ConvertAll(keys.Split(';'), units.Get) : [];

    static (UnitModel Prey, string Currency, BigDouble Times) FindRaised(UpgradeModel row, UnitModel prey)
    {
        var boost = row.Def.unitUpgrade!.costMultiplier!;
        var value = prey.Boosts.Get(UnitParameter.CostMultiplier).Primary;
        var after = value.ValueAfter(boost.BoostType, boost.Formula!.Calc(row.CurrLvlCtx), boost.Formula.Calc(row.NextLvlCtx));
        return (prey, row.Price.Keys.FirstOrDefault(prey.CurrentCost.ContainsKey) ?? prey.PrimaryCurrency.Key, after / value.Value);
    }

    UnitModel? FindRichest(string currency) =>
        units.AllValues.Where(unit => unit is { IgnoreInGps: false, CaughtCount: >= CatchesToKnow } && unit.PrimaryCurrency.Key == currency).MaxBy(static unit => unit.PrimaryCurrency.Amount);
}
