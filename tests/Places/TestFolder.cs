namespace Grellix.Tests;

/// <summary>Folders in which tests played.</summary>
public static class TestFolder
{
    /// <summary>Deletes it with all that it holds, as soon as the game's last file is written.</summary>
    public static void Delete(string folder)
    {
        for (var i = 0; Directory.Exists(folder); i++)
        {
            try
            {
                Directory.Delete(folder, recursive: true);
            }
            catch (IOException) when (i < 20)
            {
                Thread.Sleep(100);
            }
        }
    }
}
