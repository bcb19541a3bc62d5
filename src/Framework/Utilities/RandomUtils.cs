namespace Grellix.Framework;

/// <summary>Chances and weighted picks.</summary>
public static class RandomUtils
{
    /// <param name="chance">0.25 is one in four.</param>
    public static bool Roll(BigDouble chance) => chance > Chance.Share();

    public static bool Roll(float chance) => Chance.Share() < chance;

    /// <summary>Picks an index by chances in percent. What they leave of 100 falls to the first.</summary>
    public static int Roll(float[] chances)
    {
        var drawn = Chance.Share() * 100;
        for (var i = 0; i < chances.Length; i++)
        {
            if (drawn < chances[i]) return i;
            drawn -= chances[i];
        }

        return 0;
    }

    /// <summary>Picks an element, each as often as its weight says.</summary>
    public static T GetRandomElementWithIntervals<T>(IReadOnlyList<T> array, Func<T, float> weightGetter)
    {
        var total = 0f;
        for (var i = 0; i < array.Count; i++) total += weightGetter(array[i]);

        var drawn = Chance.Number(0, total);
        var end = 0f;
        for (var i = 0; i < array.Count; i++)
        {
            var start = end;
            end += weightGetter(array[i]);
            if (drawn >= start && drawn <= end) return array[i];
        }

        return array[0];
    }
}

public static class EnumerableExtensions
{
    public static T RandomElement<T>(this IReadOnlyList<T> list) => list[Chance.Whole(0, list.Count)];

    public static T RandomElement<T>(this IEnumerable<T> enumerable) => enumerable.ElementAt(Chance.Whole(0, enumerable.Count()));
}
