using Grellix.Engine.Templates;

namespace Grellix.Engine;

/// <summary>
/// Reads content on a thread of its own while the window opens, and keeps nothing of it: what has to be found and compiled
/// for that is then ready when the game reads it. Mistakes are named then, too.
/// </summary>
public static class ContentRehearsal
{
    /// <param name="folders">As for <see cref="Assets.Open"/>.</param>
    /// <param name="read">What is read. It runs on that thread.</param>
    public static void Start(string[] folders, Action read) => new Thread(() =>
    {
        try
        {
            Assets.OpenQuietly(folders);
            read();
        }
        catch (Exception exception)
        {
            Log.Information($"The rehearsal has ended early: {exception.Message}");
        }
    })
    { IsBackground = true, Name = "Rehearsal" }.Start();

    /// <summary>Reads a place, or the template of an object or of a view.</summary>
    public static void Read(AssetKind kind, string address)
    {
        if (kind == AssetKind.Interface) ViewTemplate.Find(address);
        else Blueprint.Read(kind, address, []);
    }
}
