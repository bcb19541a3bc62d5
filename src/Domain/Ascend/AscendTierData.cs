namespace Grellix.Domain;

/// <summary>One tier of the ascension track.</summary>
public sealed class AscendTierData : UdObject
{
    public readonly UdValue<bool> Claimed;

    public AscendTierData(UdArgs args) : base(args)
    {
        Claimed = Child("claimed");
    }
}
