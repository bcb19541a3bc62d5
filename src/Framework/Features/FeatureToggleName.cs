namespace Grellix.Framework;

/// <summary>Names a feature that can be switched and varied.</summary>
public readonly record struct FeatureToggleName(string Name)
{
    public static implicit operator FeatureToggleName(string name) => new(name);
}
