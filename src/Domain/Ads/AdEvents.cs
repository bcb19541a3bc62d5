namespace Grellix.Domain;

/// <summary>An advert was shown.</summary>
/// <param name="type">What kind.</param>
/// <param name="allData">What the mediation service said about it, if anything.</param>
/// <param name="adNetwork">Who served it.</param>
/// <param name="placement">Where in the game.</param>
/// <param name="adUnit">What was served.</param>
/// <param name="revenue">In US dollars.</param>
/// <param name="ltv">What the player has earned in his life, or 0.</param>
public readonly record struct AdImpressionEvent(AdType type, string? allData, string adNetwork, string placement, string adUnit, double revenue, double ltv = 0)
{
    public override string ToString() =>
        $"Impression Data\nAll Data: {allData}\nAd Network: {adNetwork}\nPlacement: {placement}\nAdUnit: {adUnit}\nRevenue: {revenue}\nLtv: {ltv}";
}

public enum AdType
{
    Rewarded = 0,
    Interstitial = 1,
    AppOpen = 2,
}

/// <summary>What an advert has earned, in US dollars. Comes together with its <see cref="AdImpressionEvent"/>.</summary>
public readonly record struct RevenuePaidEvent(
    string AdUnitIdentifier, string AdFormat, string NetworkName, string NetworkPlacement, string Placement, string CreativeIdentifier, double Revenue);
