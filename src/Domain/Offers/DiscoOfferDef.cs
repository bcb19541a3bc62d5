namespace Grellix.Domain;

/// <summary>One weighted prize of a disco offer.</summary>
[DDEObject]
public sealed class DiscoOfferDef
{
    public enum OfferType
    {
        Free = 0,
        Paid = 1,
        RV = 2,
    }

    [DDE("key")] public string key;
    [DDE("linker", null), DDEExternalKey(typeof(ContextualOfferDef), Column = "linker")] public string? linker;
    [DDE("drops", DDE.Empty)] public List<DropDef> drops;
    [DDE("weight", 1f)] public float weight;
    [DDE("multiplier_requirement", DDE.Empty)] public List<int> multiplierRequirement;
    [DDE("multiplier_values", DDE.Empty)] public List<float> multiplierValues;
    [DDE("ro_type", OfferType.Free)] public OfferType type;
    [DDE("store_item", null), DDEExternalKey(typeof(StoreItemDef))] public string? storeItem;
}
