namespace Grellix.Domain;

/// <summary>One computer item: a rolled boost with its targets, re-roll price and reset time.</summary>
[DDEObject, DDEFormula("n", "rarity", IsShared = false)]
public sealed class ComputerItemDef : BoostAimsDef
{
    [DDE("key")] public string key;
    /// <summary>The building that holds it.</summary>
    [DDE("construction", null), DDEExternalKey(typeof(ConstructionDef))] public string? construction;
    /// <summary>Of a roll of this slot alone. "n" counts those of the whole computer, "roll_count" all of this slot.</summary>
    [DDE("roll_price"), DDEExternalKey(typeof(CurrencyDef)), DDEFormula("n", "roll_count", IsShared = false)] public Dictionary<string, FormulaBigDouble> rollPrice;
    /// <summary>Its value is a share, and is shown in percent.</summary>
    [DDE("has_percent_output", false)] public bool hasPercentOutput;
    /// <summary>Seconds from the choice to the next free roll.</summary>
    [DDE("reset_seconds", 0)] public int resetSeconds;
    /// <summary>So often a roll of this slot alone draws. The best draw counts.</summary>
    [DDE("roll_progress", null), DDEFormula("n", "roll_count", IsShared = false)] public FormulaBigDouble? rollProgress;

    /// <summary>The modifier that stands for the record in the interface.</summary>
    public BigDoubleBoostDef GetPrimaryBoost() =>
        PrimaryBoost.Of(heroUpgrade) ?? PrimaryBoost.Of(mineUpgrade) ?? PrimaryBoost.Of(unitUpgrade) ??
        PrimaryBoost.Of(unitZoneUpgrade) ?? PrimaryBoost.Of(constructionUpgrade) ?? PrimaryBoost.Missing(key);
}
