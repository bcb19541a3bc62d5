using System.Diagnostics.CodeAnalysis;

namespace Grellix.Game;

/// <summary>The templates of world objects, by address ("Misc/CameraFocus").</summary>
public sealed class TemplateCache(AssetCache<Template> source)
{
    public Template Get(string path) => source.Get(path);

    public bool TryGet(string path, [NotNullWhen(true)] out Template? template) => source.TryGet(path, out template);
}
