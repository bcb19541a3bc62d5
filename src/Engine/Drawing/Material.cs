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

    /// <summary>Rises with each change.</summary>
    public int Version { get; private set; }

    /// <summary>For things in the world: they can flash, dissolve, and look locked or claimed.</summary>
    public static Material ForSurfaces() => new("_Emission", "_Dissolve", "_Locked", "_Claimed");

    /// <summary>For lines of arrows: these run from one point to another, and fade near both.</summary>
    public static Material ForArrows() => new("_FromPos", "_ToPos", "_DistanceThreshold", "_Animate");

    public bool Has(string name) => values.ContainsKey(name);

    public Vector4 GetVector(string name) => values.GetValueOrDefault(name);

    public float GetNumber(string name) => GetVector(name).X;

    public Color GetColor(string name) => GetVector(name);

    public void Set(string name, Vector4 value)
    {
        if (!values.TryGetValue(name, out var old) || old == value) return;

        values[name] = value;
        Version++;
    }

    public void Set(string name, float value) => Set(name, new Vector4(value));

    public void Set(string name, Color value) => Set(name, (Vector4)value);

    public Material Copy()
    {
        var copy = new Material();
        foreach (var (name, value) in values) copy.values[name] = value;
        return copy;
    }
}
