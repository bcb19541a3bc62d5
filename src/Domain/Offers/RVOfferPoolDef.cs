namespace Grellix.Domain;

/// <summary>One pool of rewarded-ad offers with its timing.</summary>
[DDEObject]
public sealed class RVOfferPoolDef
{
    [DDE("key")] public string key;
    [DDE("condition", null)] public FormulaPredicate? condition;
    [DDE("active_time")] public FormulaBigDouble activeTime;
    [DDE("delay_after")] public FormulaBigDouble delayAfter;
}
