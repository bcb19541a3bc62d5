namespace Grellix.Domain;

/// <summary>One crafted artefact. Its key is generated: a plan yields many.</summary>
public sealed class ArtefactData : UdObject
{
    public readonly UdValue<string?> ArtefactKey;
    public readonly UdListValue<string> Modifiers;
    public readonly UdValue<bool> IsEquipped;

    /// <summary>The power of the plan when this was crafted.</summary>
    public readonly UdValue<BigDouble> ForgePower;

    public readonly UdValue<int> Rarity;

    /// <summary>Thrown away; the record stays.</summary>
    public readonly UdValue<bool> IsDeleted;

    public readonly UdValue<BigDouble> AdditionalModifierMultiplier;

    public ArtefactData(UdArgs args) : base(args)
    {
        ArtefactKey = Child("key");
        Modifiers = Child("modifiers");
        IsEquipped = Child("equipped");
        ForgePower = Child("forge_power");
        Rarity = Child("rarity");
        IsDeleted = Child("deleted");
        AdditionalModifierMultiplier = Child("additional_modifier_mult");
    }

    public string Guid => MyKey;
}
