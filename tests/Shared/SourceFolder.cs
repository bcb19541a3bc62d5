namespace Grellix.Tests;

/// <summary>Where the sources are that the tests were built from.</summary>
public static class SourceFolder
{
    public static string Root
    {
        get
        {
            var folder = AppContext.BaseDirectory;
            while (!File.Exists(Path.Combine(folder, "Grellix.slnx"))) folder = Path.GetDirectoryName(folder)!;
            return folder;
        }
    }
}
