namespace Grellix.Engine;

/// <summary>The files of the game's content, by address. Letter case counts.</summary>
public static class Assets
{
    /// <summary>Opens the content folder, and others over it: their "configs" replace the former ones as a whole, other files those of the same name.</summary>
    public static void Open(params ReadOnlySpan<string> folders) => throw new NotImplementedException();

    /// <summary>The addresses under a key or a label ("UI"), in order. An unknown one has none.</summary>
    public static IReadOnlyList<string> Find(string keyOrLabel) => throw new NotImplementedException();

    public static bool Has(string address) => throw new NotImplementedException();

    /// <summary>The file at an address.</summary>
    public static string PathOf(string address) => throw new NotImplementedException();
}
