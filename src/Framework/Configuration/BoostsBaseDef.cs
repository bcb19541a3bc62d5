namespace Grellix.Framework;

/// <summary>A group of modifiers in the configuration, at most one for each parameter of one kind of target.</summary>
public abstract class BoostsBaseDef<TParameter>
{
    Info[]? all;

    /// <summary>One entry for each parameter, written or not. Always the same array: nobody changes it.</summary>
    public Info[] GetAllBoosts() => all ??= ListBoosts();

    public IEnumerable<Info> GetAllBoostsValid() => GetAllBoosts().Where(entry => entry.boost is { IsValid: true });

    /// <summary>The first modifier that was written stands for the group in the interface.</summary>
    public bool TyGetPrimaryBoost(out Info result)
    {
        foreach (var entry in GetAllBoosts())
        {
            if (entry.boost is not { IsValid: true }) continue;
            result = entry;
            return true;
        }

        result = default;
        return false;
    }

    protected abstract Info[] ListBoosts();

    public readonly record struct Info(BigDoubleBoostDef? boost, TParameter parameter)
    {
        public static implicit operator Info((BigDoubleBoostDef? Boost, TParameter Parameter) pair) => new(pair.Boost, pair.Parameter);
    }
}
