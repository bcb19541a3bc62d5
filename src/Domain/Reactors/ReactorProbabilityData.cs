namespace Grellix.Domain;

/// <summary>One chance of a reactor.</summary>
public sealed class ReactorProbabilityData : UdObject
{
    public readonly UdValue<float> RolledValue;

    /// <summary>How often in a row it has come to nothing.</summary>
    public readonly UdValue<int> Misses;

    public ReactorProbabilityData(UdArgs args) : base(args)
    {
        RolledValue = Child("rolled_value");
        Misses = Child("misses");
    }
}
