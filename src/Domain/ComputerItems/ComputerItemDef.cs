namespace Grellix.Domain;

/// <summary>One computer item: a rolled boost with its targets, re-roll price and reset time.</summary>
[DDEObject, DDEFormula("n", "rarity", IsShared = false)]
public sealed class ComputerItemDef : BoostAimsDef
{
    [DDE("key")] public string key;
    [DDE("construction", null), DDEExternalKey(typeof(ConstructionDef))] public string? construction;
    [DDE("roll_price"), DDEExternalKey(typeof(CurrencyDef)), DDEFormula("n", "roll_count", IsShared = false)] public Dictionary<string, FormulaBigDouble> rollPrice;
    [DDE("reset_seconds", 0)] public int resetSeconds;
    [DDE("roll_progress", null), DDEFormula("n", "roll_count", IsShared = false)] public FormulaBigDouble? rollProgress;

    /// <summary>The modifier that stands for the record in the interface.</summary>
    public BigDoubleBoostDef GetPrimaryBoost() =>
        PrimaryBoost.Of(heroUpgrade) ?? PrimaryBoost.Of(mineUpgrade) ?? PrimaryBoost.Of(unitUpgrade) ??
        PrimaryBoost.Of(unitZoneUpgrade) ?? PrimaryBoost.Of(constructionUpgrade) ?? PrimaryBoost.Missing(key);
}
