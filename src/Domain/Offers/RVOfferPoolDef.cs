namespace Grellix.Domain;

/// <summary>One pool of rewarded-ad offers with its timing.</summary>
[DDEObject]
public sealed class RVOfferPoolDef
{
    [DDE("key")] public string key;
    /// <summary>When its offers may come.</summary>
    [DDE("condition", null)] public FormulaPredicate? condition;
    /// <summary>Seconds that one is there.</summary>
    [DDE("active_time")] public FormulaBigDouble activeTime;
    /// <summary>Seconds of rest after it.</summary>
    [DDE("delay_after")] public FormulaBigDouble delayAfter;
}
