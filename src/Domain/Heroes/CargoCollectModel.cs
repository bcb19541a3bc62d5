/*
 * Sums up sold cargo by currency: the sale handler calls Add for each currency it pays out, and
 * the totals grow until Clear empties the list.
 */
namespace Grellix.Domain;

/// <summary>What sales have brought in since somebody last looked. Not saved.</summary>
public sealed class CargoCollectModel(Lifetime lifetime) : Model(lifetime)
{
    public List<CargoInfo> CollectedCargo { get; } = [];

    public void Add(string currencyKey, BigDouble amount)
    {
        // Keeps one entry a key, in the order of first sale: 5 and then 3 of the same currency
        // leave a single entry of 8.
        var i = CollectedCargo.FindIndex(cargo => cargo.key == currencyKey);
        if (i < 0) CollectedCargo.Add(new CargoInfo(currencyKey, amount));
        else CollectedCargo[i] = new CargoInfo(currencyKey, CollectedCargo[i].cargoAmount + amount);
    }

    public void Clear() => CollectedCargo.Clear();
}

public readonly record struct CargoInfo(string key, BigDouble cargoAmount);
