namespace Grellix.Domain;

/// <summary>What can be boosted of a reactor probability: one modifier a parameter.</summary>
[DDEObject]
public sealed class ReactorProbabilityBoostsDef : BoostsBaseDef<ProbabilityParameter>
{
    [DDE("start_probability", null)] public BigDoubleBoostDef? startProbability;

    protected override Info[] ListBoosts() =>
    [
        (startProbability, ProbabilityParameter.StartProbability),
    ];
}

public enum ProbabilityParameter
{
    StartProbability = 1,
}
