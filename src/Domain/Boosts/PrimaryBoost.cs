/*
 * Picks the boost that can speak for a whole group: null stands for a missing group or one without
 * a primary boost, and Missing logs the key and hands back the empty boost instead.
 */
namespace Grellix.Domain;

/// <summary>Finds the modifier that stands for a whole record in the interface.</summary>
static class PrimaryBoost
{
    public static BigDoubleBoostDef? Of<TParameter>(BoostsBaseDef<TParameter>? group) =>
        group is not null && group.TyGetPrimaryBoost(out var primary) ? primary.boost : null;

    /// <summary>
    /// Goes through the groups in their given order and stops at the first that yields a boost.
    /// </summary>
    public static BigDoubleBoostDef? OfFirst<TParameter>(IEnumerable<BoostsBaseDef<TParameter>> groups) =>
        groups.Select(Of).FirstOrDefault(boost => boost is not null);

    public static BigDoubleBoostDef Missing(string key)
    {
        Log.Error($"No boost found for upgrade '{key}'");
        return BigDoubleBoostDef.Empty;
    }
}
