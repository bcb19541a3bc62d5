namespace Grellix.Domain;

/// <summary>The shop in which the player pays with money.</summary>
public interface IStore
{
    /// <summary>All that was ever bought on this computer, the oldest first.</summary>
    IReadOnlyList<Receipt> Receipts { get; }

    /// <summary>The price as the player reads it. "–" for what the shop doesn't know.</summary>
    /// <param name="key">A purchase, or an item of the store that is bought by one.</param>
    string PriceText(string? key);

    /// <summary>What the player can spend, as he reads it. Nothing: he pays with real money.</summary>
    string? Balance => null;

    /// <summary>He has at least a good part of the price. Otherwise nobody should praise it to him.</summary>
    /// <param name="key">A purchase, or an item of the store that is bought by one.</param>
    bool IsWithinReach(string? key) => true;

    /// <summary>He doesn't have the whole price now.</summary>
    /// <param name="key">A purchase, or an item of the store that is bought by one.</param>
    bool IsTooDear(string? key) => false;

    /// <summary>Lets the player buy. The receipt is kept before this returns; without one nothing was bought.</summary>
    Task<Receipt?> Buy(string purchaseKey);

    /// <summary>How many days of a plan are left, with today. 0 if it doesn't run. The purchases are gone through for that, so nobody asks in each frame.</summary>
    int DaysLeft(string purchaseKey);

    /// <summary>The game couldn't grant what was bought, so nothing was.</summary>
    void TakeBack(Receipt receipt);
}

/// <param name="Purchase">What was bought.</param>
/// <param name="Type">Whether it is used up, kept or renewed.</param>
/// <param name="PriceUsd">In US dollars.</param>
/// <param name="Time">Of the purchase.</param>
/// <param name="Id">Of this receipt alone.</param>
public sealed record Receipt(string Purchase, ProductType Type, double PriceUsd, DateTime Time, string Id);
