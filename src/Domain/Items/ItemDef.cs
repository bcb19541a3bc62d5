namespace Grellix.Domain;

/// <summary>One countable item kept in saved state, such as a speed-up for investigations.</summary>
[DDEObject]
public sealed class ItemDef
{
    [DDE("key")] public string key;
    /// <summary>Owned from the beginning.</summary>
    [DDE("initial_value")] public bool initialValue;
    /// <summary>What it does.</summary>
    [DDE("item_type", ItemType.Default)] public ItemType itemType;
    /// <summary>How it looks as a reward, where the usual way doesn't do.</summary>
    [DDE("drop_ui_template", null), DDEAsset(ContentKind.View)] public string? dropUITemplate;
}

public enum ItemType
{
    Default = 0,
    InvestigationSpeed = 1,
}
