namespace Grellix.Framework;

/// <summary>Names a flag among the game properties, and its value as long as nothing is saved.</summary>
public readonly record struct BoolGamePropertyName(string Name, bool DefaultValue)
{
    public static implicit operator BoolGamePropertyName(string name) => new(name, false);
}

/// <summary>Names a whole number among the game properties, and its value as long as nothing is saved.</summary>
public readonly record struct IntGamePropertyName(string Name, int DefaultValue)
{
    public static implicit operator IntGamePropertyName(string name) => new(name, 0);
}

/// <summary>Names a number among the game properties, and its value as long as nothing is saved.</summary>
public readonly record struct FloatGamePropertyName(string Name, float DefaultValue)
{
    public static implicit operator FloatGamePropertyName(string name) => new(name, 0);
}
