namespace Grellix.Domain;

public static class BoostGroups
{
    /// <summary>Registers all modifiers of a group that are written. They count while the state holds, until the lifetime ends.</summary>
    public static void RegisterBoosts<TParameter>(
        this BoostCollection<TParameter> target, Lifetime lifetime, BoostsBaseDef<TParameter>? group, FormulaContext<BigDouble>? boostParams, BoostInfo info,
        Func<bool>? stateEnabled = null) where TParameter : notnull
    {
        if (group is null) return;
        Computed<bool>? enabled = null;
        foreach (var (boost, parameter) in group.GetAllBoosts())
        {
            if (boost is null) continue;
            if (stateEnabled is not null) enabled ??= new Computed<bool>(lifetime, stateEnabled);
            target.RegisterBoost(lifetime, parameter, boost, boostParams, info, enabled);
        }
    }
}
