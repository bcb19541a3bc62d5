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
    /// <summary>The offer to whose board it belongs.</summary>
    [DDE("linker", null), DDEExternalKey(typeof(ContextualOfferDef), Column = "linker")] public string? linker;
    /// <summary>The prize.</summary>
    [DDE("drops", DDE.Empty)] public List<DropDef> drops;
    /// <summary>How easily it is won: twice as much is twice as often.</summary>
    [DDE("weight", 1f)] public float weight;
    /// <summary>On the first row: after how many spins each step of the multiplier comes.</summary>
    [DDE("multiplier_requirement", DDE.Empty)] public List<int> multiplierRequirement;
    /// <summary>On the first row: by how much all prizes are multiplied from then on.</summary>
    [DDE("multiplier_values", DDE.Empty)] public List<float> multiplierValues;
    /// <summary>How the spin of the same number is paid, whatever it wins.</summary>
    [DDE("ro_type", OfferType.Free)] public OfferType type;
    /// <summary>What is bought for it.</summary>
    [DDE("store_item", null), DDEExternalKey(typeof(StoreItemDef))] public string? storeItem;
}
