namespace Grellix.Framework;

/// <summary>Where a modifier comes from, for the breakdown on screen and for filters.</summary>
public record struct BoostInfo(string? category, string? localizationKey, string? boostTagLocalizationKey)
{
    public string? category = category;
    public string? scopeKey;
    public string? scope;
    public string? localizationKey = localizationKey;
    public string? boostTagLocalizationKey = boostTagLocalizationKey;

    /// <summary>What the game adds for its own filters.</summary>
    public object? Tag;
}

/// <summary>Names a part of the targets that a modifier is meant for.</summary>
public readonly record struct BoostTag(string? tag)
{
    public static readonly BoostTag None;

    public bool IsNone => tag is null;

    public override string ToString() => tag ?? "";
}
