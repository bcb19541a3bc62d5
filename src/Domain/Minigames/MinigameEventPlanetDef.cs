namespace Grellix.Domain;

/// <summary>One planet of a minigame event with its entry price.</summary>
[DDEObject]
public sealed class MinigameEventPlanetDef
{
    [DDE("planet"), DDEExternalKey(typeof(MinigameDef))] public string planet;
    [DDE("cost_currency"), DDEExternalKey(typeof(CurrencyDef))] public string costCurrency;
    [DDE("cost")] public BigDouble cost;
}
