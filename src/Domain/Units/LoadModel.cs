namespace Grellix.Domain;

/// <summary>An animal has left the player's load, because a better one needed its room.</summary>
public readonly record struct UnitLetGoEvent(string unitKey);

/// <summary>Whom the player's load consists of. In a full one the cheapest make room for somebody who pays clearly more, and for whom the next step is about.</summary>
public sealed class LoadModel
{
    /// <summary>So many times as much for the same room is clearly more.</summary>
    const double Better = 1.5;

    /// <summary>What one earns wherever one is. Who pays anything else was caught for a reason, and stays.</summary>
    public static readonly IReadOnlyList<string> Everyday = [CurrencyKeys.Money, CurrencyKeys.SnowFlake, "CaveMoney", "Pearl"];

    /// <summary>Of whom he has caught so many, he catches more when he wants to.</summary>
    const int CatchesToCount = 10;

    /// <summary>Whoever pays less than this share of the best for the same room is small change.</summary>
    const double SmallShare = 0.1;

    readonly UnitsModel units;
    readonly Dictionary<string, BigDouble> bestPay = [];
    readonly Computed<int> usualPay;
    int version;

    public LoadModel(Lifetime lifetime, UnitsModel units)
    {
        this.units = units;
        usualPay = new Computed<int>(lifetime, FindUsualPay);
    }

    public bool HasRoomFor(HeroModel hero, string unitKey) => units.TryGet(unitKey, out var unit) && HasRoomFor(hero, unit);

    /// <summary>Whether the hero takes it: there is room, or others make some.</summary>
    public bool HasRoomFor(HeroModel hero, UnitModel comer) => HasRoomFor(hero, comer, comer.Key == hero.WantedUnit);

    /// <param name="hero">Who carries the load.</param>
    /// <param name="comer">Who is to be caught.</param>
    /// <param name="isWanted">The next step is about it.</param>
    public bool HasRoomFor(HeroModel hero, UnitModel comer, bool isWanted)
    {
        if (hero.HasEnoughCargoFor(comer.Size)) return true;
        if (!hero.IsPlayer) return false;
        var (known, yielding) = (BigDouble.Zero, BigDouble.Zero);
        foreach (var (key, room) in hero.Data.Load.AsDictionary())
        {
            known += room;
            if (units.TryGet(key, out var one) && Yields(one, comer, isWanted)) yielding += room;
        }

        // Helpers that take a part of the load take the same part of all.
        return yielding > BigDouble.Zero && hero.CurrentCargo * (1 - yielding / known) + comer.Size <= hero.CargoSize;
    }

    /// <summary>Whether he usually brings home far more than it pays. Nobody is whom the next step is about, or who pays something that isn't earned everywhere.</summary>
    public bool IsSmallChange(HeroModel hero, UnitModel unit)
    {
        if (unit.Key == hero.WantedUnit || unit.CurrentCost.Count == 0) return false;
        _ = usualPay.Value;
        foreach (var (currency, pay) in unit.CurrentCost)
            if (!Everyday.Contains(currency) || pay >= bestPay.GetValueOrDefault(currency, BigDouble.Zero) * unit.Size * SmallShare) return false;
        return true;
    }

    /// <summary>The best pay for the same room, in each currency.</summary>
    int FindUsualPay()
    {
        bestPay.Clear();
        foreach (var unit in units.AllValues)
            if (unit is { IgnoreInGps: false, CaughtCount: >= CatchesToCount } && unit.Size > BigDouble.Zero)
                foreach (var (currency, pay) in unit.CurrentCost)
                    bestPay[currency] = BigDouble.Max(bestPay.GetValueOrDefault(currency, BigDouble.Zero), pay / unit.Size);
        return ++version;
    }

    /// <summary>Loads a unit that takes so much room. In a full load others leave for it, but no more than it needs: what was caught while there was more room stays.</summary>
    internal void Put(CommandContext context, HeroModel hero, UnitModel comer, BigDouble room)
    {
        var load = hero.Data.Load;
        var before = hero.CurrentCargo;
        if (hero.IsPlayer) Settle(load, before);
        while (hero.CurrentCargo + room > BigDouble.Max(hero.CargoSize, before) && FindCheapest(hero, comer) is { } leaving) LetGo(context, hero, leaving);
        hero.Data.Cargo.Value += room;
        if (hero.IsPlayer && room > BigDouble.Zero && (before == BigDouble.Zero || load.Count > 0)) load[comer.Key] = RoomOf(load, comer) + room; // of the loads of earlier versions nobody knows what is in them
    }

    /// <summary>Since the last catch the load was sold, or a part of it carried home.</summary>
    static void Settle(UdDictValue<BigDouble> load, BigDouble cargo)
    {
        if (load.Count == 0) return;
        if (cargo == BigDouble.Zero)
        {
            load.Clear();
            return;
        }

        var share = cargo / load.Values.Sum();
        if (share == 1) return;
        foreach (var key in load.Keys.ToList()) load[key] *= share;
    }

    UnitModel? FindCheapest(HeroModel hero, UnitModel comer)
    {
        var cheapest = default(UnitModel);
        foreach (var (key, _) in hero.Data.Load)
            if (units.TryGet(key, out var one) && Yields(one, comer, comer.Key == hero.WantedUnit) && (cheapest is null || PayPerRoom(one) < PayPerRoom(cheapest))) cheapest = one;
        return cheapest;
    }

    static bool Yields(UnitModel one, UnitModel comer, bool isWanted)
    {
        var (currency, pay) = one.PrimaryCurrency;
        if (one == comer || pay == BigDouble.Zero) return false;
        foreach (var (key, _) in one.CurrentCost)
            if (!Everyday.Contains(key)) return false;
        return comer.CurrentCost.TryGetValue(currency, out var better) ? better * one.Size >= pay * comer.Size * Better : isWanted;
    }

    /// <summary>With it goes its share of what the load pays.</summary>
    void LetGo(CommandContext context, HeroModel hero, UnitModel one)
    {
        var (load, carried) = (hero.Data.Load, hero.Data.Currencies);
        var room = BigDouble.Min(one.Size, RoomOf(load, one));
        foreach (var (currency, pay) in one.CurrentCost)
        {
            var worth = BigDouble.Zero;
            foreach (var (key, taken) in load)
                if (units.TryGet(key, out var other)) worth += other.CurrentCost.GetValueOrDefault(currency, BigDouble.Zero) * taken / other.Size;
            if (carried.TryGetValue(currency, out var amount)) carried[currency] = BigDouble.Round(amount * BigDouble.Max(1 - pay / one.Size * room / worth, BigDouble.Zero));
        }

        if (room < RoomOf(load, one)) load[one.Key] -= room;
        else load.Remove(one.Key);
        hero.Data.Cargo.Value = BigDouble.Max(hero.CurrentCargo - room, BigDouble.Zero);
        context.PublishEvent(new UnitLetGoEvent(one.Key));
    }

    static BigDouble RoomOf(UdDictValue<BigDouble> load, UnitModel unit) => load.TryGetValue(unit.Key, out var room) ? room : BigDouble.Zero;

    static BigDouble PayPerRoom(UnitModel unit) => unit.PrimaryCurrency.Amount / unit.Size;
}
