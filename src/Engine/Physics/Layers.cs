/*
 * Keeps a set of layers as 64 bits, where a layer's bit is the place of its name in a list shared
 * by the whole process.
 */
namespace Grellix.Engine;

/// <summary>A choice among the layers that objects name.</summary>
public readonly struct Layers
{
    static readonly Lock gate = new();
    /// <summary>
    /// "Default" must stay first: Default is bit 0, and Physics.Ray asks for number 0 to count the
    /// ground.
    /// </summary>
    static readonly List<string> names = ["Default", "Hero", "CatchThrough", "Gate"];

    readonly ulong bits;

    Layers(ulong bits) => this.bits = bits;

    public static Layers All => new(ulong.MaxValue);

    public static Layers Default => new(1);

    public static Layers Of(params ReadOnlySpan<string> layers)
    {
        var bits = 0UL;
        foreach (var layer in layers) bits |= 1UL << NumberOf(layer);
        return new Layers(bits);
    }

    /// <summary>
    /// Includes layers that are named only later, as their bits are set too.
    /// </summary>
    public static Layers AllBut(params ReadOnlySpan<string> layers) => new(~Of(layers).bits);

    internal bool Has(int number) => (bits & (1UL << number)) != 0;

    internal static int NumberOf(string layer)
    {
        lock (gate)
        {
            var number = names.IndexOf(layer);
            if (number >= 0) return number;
            // A number of 64 would shift like 0 and so share the bit of "Default".
            if (names.Count == 64) throw new InvalidOperationException($"There are too many layers for '{layer}'");
            names.Add(layer);
            return names.Count - 1;
        }
    }
}
