namespace Grellix.Domain;

/// <summary>Who brings a currency. The tables say it.</summary>
public sealed class Sources(
    Lifetime lifetime, UnitZonesModel rings, UnitFarmsModel farms, MinesModel mines, UnitsModel units, ConstructionsModel constructions, ExchangersModel stalls, CurrenciesModel currencies, AppSharedFormulaContext formulas)
{
    const double SecondsPerMinute = 60;

    readonly Dictionary<string, List<UnitZoneModel>> ringsOf = [];
    readonly Dictionary<string, Computed<(double Amount, bool IsFull)>> held = [];

    /// <summary>Rings whose units pay it, open or not.</summary>
    public List<UnitZoneModel> RingsOf(string currency)
    {
        if (!ringsOf.TryGetValue(currency, out var found) || found.Count == 0) // they come one after the other at the start
            ringsOf[currency] = found = rings.AllValues.FindAll(ring => !ring.IsMiniGameZone && units.TryGet(ring.UnitKey, out var unit) && (unit.Def.cost.ContainsKey(currency) || unit.Def.costDynamic.ContainsKey(currency)));
        return found;
    }

    /// <summary>Beds on which it grows.</summary>
    public UnitFarmModel? FarmOf(string currency)
    {
        foreach (var farm in farms.Values)
            if (CropOf(farm, currency) is not null) return farm;
        return null;
    }

    public string? CropOf(UnitFarmModel farm, string currency) => farm.Def.units.Find(unit => units.Get(unit).Def.cost.ContainsKey(currency));

    /// <summary>So much of it grows on its bed. 0: there is none yet.</summary>
    public double GrownPerMinute(string currency) =>
        FarmOf(currency) is { IsUnlocked: true } farm ? PayOf(units.Get(CropOf(farm, currency)!), currency) * SecondsPerMinute / farm.SpawnTimeSeconds : 0;

    public bool IsCrop(string unit)
    {
        foreach (var farm in farms.Values)
            if (farm.Def.units.Contains(unit)) return true;
        return false;
    }

    /// <summary>Buildings that produce it.</summary>
    public MineModel? MineOf(string currency)
    {
        foreach (var mine in mines.Values)
            if (mine.MinesCurrencyKey == currency && !string.IsNullOrEmpty(mine.ConstructionKey)) return mine;
        return null;
    }

    /// <summary>Where the player can get it now for Coins that he has.</summary>
    public ConstructionModel? StallOf(string currency)
    {
        foreach (var stall in stalls.Values)
        {
            if (!constructions.TryGet(stall.Key, out var building) || building is not { Lvl: > 0, IsActive: true }) continue;
            if (stall.Swaps.Any(swap => swap.secondCurrencyKey == currency && swap.firstCurrencyKey == CurrencyKeys.Money && currencies.Get(CurrencyKeys.Money).IsEnough(swap.firstCurrencyAmount))) return building;
        }

        return null;
    }

    /// <summary>What a mine holds, in whole pieces and up to the last second. In between it grows with each frame.</summary>
    public (double Amount, bool IsFull) HeldBy(MineModel mine) => (held.TryGetValue(mine.Key, out var amount) ? amount : Watch(mine)).Value;

    Computed<(double, bool)> Watch(MineModel mine) => held[mine.Key] = new(lifetime, () =>
    {
        if (!mine.CanCollect) return default;
        var amount = mine.CurrentAmount.ToDoubleUnsafe();
        if (mine.IsFull) return (Math.Floor(amount), true);
        var perSecond = Math.Max(Math.Ceiling(mine.ProductionRate.ToDoubleUnsafe()), 1);
        return (Math.Floor(amount / perSecond) * perSecond, false);
    });

    /// <summary>Where the units of a ring are called.</summary>
    public ConstructionModel? CallerOf(UnitZoneModel ring) => constructions.AllValues.Find(building => building.SpawnUnitZoneZoneKey == ring.Key);

    /// <summary>What one of them pays, or would pay if its quest had begun.</summary>
    public double PayOf(UnitModel unit, string currency) =>
        unit.CurrentCost.TryGetValue(currency, out var pay) ? pay.ToDoubleUnsafe()
        : unit.Def.cost.TryGetValue(currency, out var amount) ? amount.ToDoubleUnsafe()
        : unit.Def.costDynamic.TryGetValue(currency, out var formula) ? formula.Calc(formulas).ToDoubleUnsafe() : 0;
}
