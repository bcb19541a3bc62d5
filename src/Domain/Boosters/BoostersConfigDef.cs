namespace Grellix.Domain;

/// <summary>Settings of the world booster pick-ups.</summary>
[DDEObject]
public sealed class BoostersConfigDef
{
    [DDE("key")] public string key;
    /// <summary>How near to the creature one may appear.</summary>
    [DDE("min_distance")] public float minSpawnDistance;
    /// <summary>And how far from it.</summary>
    [DDE("maximum_distance")] public float maximumSpawnDistance;
    /// <summary>Nothing asks for it.</summary>
    [DDE("popup_delay")] public float popupDelay;
    /// <summary>Seconds that it takes to vanish.</summary>
    [DDE("expire_duration")] public float expireDuration;
}

/// <summary>Where boosters show up, it must be known how.</summary>
sealed class BoostersRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        if (tables.Def.BoostersSpawns.Items is [var first, ..] && tables.Def.BoostersConfigs.Items.Count == 0) tables.Report(first, null, $"{first.key}: The table booster_config is empty");
    }
}
