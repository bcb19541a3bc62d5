namespace Grellix.Domain;

/// <summary>One chance of a reactor.</summary>
public sealed class ReactorProbabilityData : UdObject
{
    public readonly UdValue<float> RolledValue;

    public ReactorProbabilityData(UdArgs args) : base(args)
    {
        RolledValue = Child("rolled_value");
    }
}
