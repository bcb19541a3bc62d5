using System.Numerics;

namespace Grellix.Engine;

/// <summary>
/// How a surface looks, beyond its colour: a set of named values. Many renderers may share one.
/// Setting a value that it doesn't have does nothing.
/// </summary>
public sealed class Material
{
    readonly Dictionary<string, Vector4> values = [];

    public Material(params ReadOnlySpan<string> names)
    {
        foreach (var name in names) values[name] = default;
    }

    /// <summary>Of things that have no other. Whoever changes it changes them all.</summary>
    [field: ThreadStatic]
    public static Material Usual { get => field ??= ForSurfaces(); }

    /// <summary>Rises with each change.</summary>
    public int Version { get; private set; }

    /// <summary>"_Emission", and as its alpha "_Dissolve".</summary>
    internal uint Glow { get; private set; }

    /// <summary>For things in the world: they can flash and dissolve.</summary>
    public static Material ForSurfaces() => new("_Emission", "_Dissolve");

    /// <summary>For lines of arrows: they fade near the two points, and move while "_Animate" isn't 0.</summary>
    public static Material ForArrows()
    {
        var material = new Material("_FromPos", "_ToPos", "_DistanceThreshold", "_Animate");
        material.Set("_Animate", 1);
        return material;
    }

    public bool Has(string name) => values.ContainsKey(name);

    public Vector4 GetVector(string name) => values.GetValueOrDefault(name);

    public float GetNumber(string name) => GetVector(name).X;

    public Color GetColor(string name) => GetVector(name);

    public void Set(string name, Vector4 value)
    {
        if (!values.TryGetValue(name, out var old) || old == value) return;

        values[name] = value;
        Version++;
        if (name is "_Emission" or "_Dissolve") Glow = GetColor("_Emission").WithAlpha(GetNumber("_Dissolve")).Packed;
    }

    public void Set(string name, float value) => Set(name, new Vector4(value));

    public void Set(string name, Color value) => Set(name, (Vector4)value);

    public Material Copy()
    {
        var copy = new Material();
        foreach (var (name, value) in values) copy.values[name] = value;
        copy.Glow = Glow;
        return copy;
    }
}
