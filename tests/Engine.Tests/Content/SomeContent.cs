namespace Grellix.Engine.Tests;

/// <summary>A content folder of a few files that a test writes down, open until it is disposed.</summary>
sealed class SomeContent : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("grellix-content-").FullName;

    public SomeContent(params ReadOnlySpan<(string Name, string Text)> files)
    {
        foreach (var (name, text) in files)
        {
            var path = Path.Combine(folder, name);
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            File.WriteAllText(path, text);
        }

        Assets.Open(folder);
    }

    public string Folder => folder;

    public void Dispose()
    {
        Scenes.LeaveAll();
        Assets.Open();
        Directory.Delete(folder, true);
    }
}
