using System.Text.RegularExpressions;

namespace Grellix.Framework;

public static class LinqExtensions
{
    /// <summary>The only element. The default if there is none or more than one.</summary>
    public static T? SingleOrDefaultIfMultiple<T>(this IEnumerable<T> source) => source.SingleOrDefaultIfMultiple(static _ => true);

    /// <summary>The only element that fits. The default if none does or more than one.</summary>
    public static T? SingleOrDefaultIfMultiple<T>(this IEnumerable<T> source, Func<T, bool> predicate) =>
        source.Where(predicate).Take(2).ToArray() is [var only] ? only : default;

    /// <summary>Cuts a text into pieces of this length. The last may be shorter.</summary>
    public static string[] Split(this string? value, int chunkSize) =>
        string.IsNullOrEmpty(value) || chunkSize < 1 ? [] : [.. value.Chunk(chunkSize).Select(static piece => new string(piece))];

    /// <param name="filePath">A text file, which is written anew.</param>
    /// <param name="searchText">A regular expression.</param>
    /// <param name="replaceText">May refer to its groups.</param>
    public static void ReplaceInFile(string filePath, string searchText, string replaceText) =>
        File.WriteAllText(filePath, Regex.Replace(File.ReadAllText(filePath), searchText, replaceText));
}
