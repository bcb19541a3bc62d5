namespace Grellix.Game;

/// <summary>The templates of world objects, by address ("Misc/CameraFocus").</summary>
public sealed class TemplateCache(AssetCache<Template> source)
{
    public Template Get(string path) => source.Get(path);
}
