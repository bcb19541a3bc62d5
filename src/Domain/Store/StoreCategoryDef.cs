namespace Grellix.Domain;

/// <summary>One tab or section of the shop.</summary>
[DDEObject]
public sealed class StoreCategoryDef
{
    [DDE("key")] public string key;
    /// <summary>It is there while this holds.</summary>
    [DDE("enabled_condition", null)] public FormulaPredicate? enabledExpression;
    /// <summary>What is sold there.</summary>
    [DDE("type", StoreCategoryType.Currency)] public StoreCategoryType categoryType;
    /// <summary>Its place on that page.</summary>
    [DDE("priority")] public int priority;
    /// <summary>On which page of the shop.</summary>
    [DDE("page")] public int page;
    [DDE("ui_template", null), DDEAsset(ContentKind.View)] public string? uiTemplate;
    /// <summary>The text of its title.</summary>
    [DDE("name_key", null), DDEAsset(ContentKind.Text)] public string? nameKey;

    public bool IsEnabled(AppSharedFormulaContext formulas) => enabledExpression?.Calc(formulas) ?? true;
}

public enum StoreCategoryType
{
    Purchasing = 0,
    Currency = 1,
    Upgrades = 2,
    TimedCard = 3,
}
