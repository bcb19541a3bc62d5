namespace Grellix.Game;

static class IconPieces
{
    /// <summary>Cuts an amount for the icons that carry it: many of the same worth, and one for what is left.</summary>
    public static IEnumerable<BigDouble> CutForIcons(this BigDouble amount, int each, int most)
    {
        var share = (amount / each).ToFloatUnsafe();
        for (var count = float.IsPositiveInfinity(share) ? 0 : (int)Math.Min(share, most); count > 0; count--)
        {
            yield return each;
            amount -= each;
        }

        if (amount > BigDouble.Zero) yield return amount;
    }
}
