namespace Grellix.Game;

/// <summary>The icons that a build for phones can take in place of the usual one.</summary>
public sealed record AppleAlternateIcons(params IReadOnlyList<AppleAlternateIcons.IconEntry> Icons)
{
    public IEnumerable<string> GetIncludedAlternateIconPaths() => Icons.Where(static icon => icon.Included).Select(static icon => icon.Folder);

    public readonly record struct IconEntry(bool Included, string Folder);
}
