namespace Grellix.Domain;

/// <summary>Research that could never reach a level, or that has nothing to consume.</summary>
sealed class InvestigationsRule : TablesRule
{
    /// <summary>So many levels are tried.</summary>
    const int Levels = 100;

    protected override void Check(CheckedTables tables)
    {
        foreach (var def in tables.Def.Investigations.Items)
        {
            if (!IsRising(def.cost)) tables.Report(def, "cost", $"{def.key}.cost: Each level must cost more in all than the one before");
            if (def.upgradeKeys is [var first, ..] && tables.Def.Upgrades.TryGet(first, out var upgrade) && upgrade.price.Count == 0)
                tables.Report(def, "upgrade_keys", $"{def.key}.upgrade_keys: The price of '{first}' must name the currency to consume");
        }
    }

    static bool IsRising(FormulaBigDouble? cost)
    {
        if (cost is not { IsValid: true }) return false;
        var (level, context) = (0, new FormulaContext<BigDouble>(null, static _ => static () => BigDouble.Zero)); // unknown names are reported elsewhere
        context.RegisterVariable("n", () => level);
        var before = BigDouble.Zero;
        try
        {
            for (level = 1; level <= Levels; level++)
            {
                var now = cost.Calc(context);
                if (now <= before) return false;
                before = now;
            }
        }
        catch (ExpressionException)
        {
            // So are mistakes in the text.
        }

        return true;
    }
}
