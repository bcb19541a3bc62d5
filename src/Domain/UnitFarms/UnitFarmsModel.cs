/*
 * Keeps one model for each unit farm def and hands boosts on to the farms. The base class pairs
 * the defs with the saved data of the same key. Boosts go through its ProcessEach methods, each
 * with a lifetime that is also given to the registration in the farm. The price query only reads
 * the farms and changes nothing.
 */
namespace Grellix.Domain;

/// <summary>All unit farms.</summary>
public sealed class UnitFarmsModel(Lifetime lifetime, Func<UnitFarmDef, UnitFarmData, UnitFarmModel> factory, LookupCollection<UnitFarmDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<UnitFarmDef, UnitFarmData, UnitFarmModel>(lifetime, factory, defs, gameData.UnitFarms.Lookup)
{
    public new IReadOnlyList<UnitFarmModel> Values => base.Values;

    /// <summary>Of all farms of a construction that are still locked.</summary>
    public Dictionary<string, BigDouble> GetUnlockPrice(string constructionKey)
    {
        // Prices are added up by currency key: two locked farms at 5 and 7 of one currency give
        // 12. Without a locked farm the result is empty, not null. A locked farm must have a
        // price, as the loop goes through it unchecked.
        var price = new Dictionary<string, BigDouble>();
        foreach (var farm in Values)
            if (farm.ConstructionKey == constructionKey && !farm.IsUnlocked)
                foreach (var (key, amount) in farm.UnlockPrice!) price[key] = price.GetValueOrDefault(key, BigDouble.Zero) + amount;
        return price;
    }

    /// <summary>Reaches the farm whenever it comes.</summary>
    public void RegisterBoosts(Lifetime lifetime, string? key, UnitFarmBoostsDef? boosts, FormulaContext<BigDouble> boostParams, BoostInfo info) =>
        ProcessEachWithKey(lifetime, key, farm => farm.Boosts.RegisterBoosts(lifetime, boosts, boostParams, info));

    public void RegisterBoostsForAll(Lifetime lifetime, UnitFarmBoostsDef? boosts, FormulaContext<BigDouble> boostParams, BoostInfo info) =>
        ProcessEach(lifetime, farm => farm.Boosts.RegisterBoosts(lifetime, boosts, boostParams, info));

    /// <summary>Reaches one crop of the farm.</summary>
    public void RegisterCropBoosts(
        Lifetime lifetime, string? key, string unitKey, UnitFarmCropBoostsDef? boosts, FormulaContext<BigDouble> boostParams, BoostInfo info) =>
        ProcessEachWithKey(lifetime, key, farm =>
        {
            // A unit key that no crop has registers nothing and raises no error.
            foreach (var crop in farm.Crops)
                if (crop.UnitKey == unitKey)
                    crop.Boosts.RegisterBoosts(lifetime, boosts, boostParams, info);
        });
}

public sealed class UnitFarmsModule : KeyedModelModule<UnitFarmDef, UnitFarmData, UnitFarmModel, UnitFarmsModel>;
