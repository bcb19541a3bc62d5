namespace Grellix.Domain;

/// <summary>An amount of a currency, as offers show it.</summary>
public record struct OfferSlot(bool active, BigDouble amount, string? key);

/// <summary>A skin, as offers show it.</summary>
public record struct HeroSkinOfferSlot(bool active, string? key);

/// <summary>What a reward will give, before it is built.</summary>
public static class DropExtensions
{
    /// <summary>The amount that a definition gives now. With a range it is drawn anew at each call, so a screen asks once.</summary>
    /// <param name="def">The definition.</param>
    /// <param name="formulas">The shared variables.</param>
    /// <param name="gps">What the currency gains.</param>
    /// <param name="inRange">Whether a range replaces all that was calculated.</param>
    public static BigDouble GetAmount(this CurrencyDropDef def, AppSharedFormulaContext formulas, BigDouble gps, bool inRange = true)
    {
        var amount = def.amount ?? BigDouble.Zero;
        if (def.formulaAmount is { } formula) amount += formula.Calc(formulas);
        if (def.gpsCoefficient is { } coefficient) amount += coefficient * gps;
        if (inRange && def is { min: { } min, max: { } max }) amount = min + (max - min) * Chance.Share();
        amount = BigDouble.Ceiling(amount); // nobody gets a part of a thing
        return def.minAmount is { } least ? BigDouble.Max(amount, least) : amount;
    }

    /// <summary>What a screen shows for an amount of a currency.</summary>
    public static BigDouble TryGetAmountWithGps(this DropDef? drop, CurrenciesModel currencies)
    {
        if (drop is CurrencyDropDef def) return currencies.CalculateAmount(def, inRange: true);
        Log.Error("Drop is not a CurrencyDropDef");
        return BigDouble.Zero;
    }

    public static BigDouble TryGetAmountWithGps(this DropDef? drop, float multiplier) => drop.TryGetAmountWithGps(World.Default.Get<CurrenciesModel>()) * multiplier;

    public static bool TryGetOfferSlot(this DropDef? drop, CurrenciesModel currencies, ref OfferSlot slot)
    {
        slot = drop is CurrencyDropDef def ? new(true, currencies.CalculateAmount(def, inRange: true), def.currency) : default;
        return slot.active;
    }

    public static bool TryGetHeroSkinOfferSlot(this DropDef? drop, ref HeroSkinOfferSlot slot)
    {
        slot = drop is HeroSkinDropDef skin ? new(true, skin.heroSkin) : default;
        return slot.active;
    }
}
