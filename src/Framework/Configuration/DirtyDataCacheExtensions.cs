using System.Collections.Concurrent;
using System.Diagnostics;
using System.Text.RegularExpressions;

namespace Grellix.Framework;

/// <summary>Reads tables and single values out of a cache of configuration texts.</summary>
public static class DirtyDataCacheExtensions
{
    static readonly ConcurrentDictionary<string, Regex> rgxCache = new();

    public static T GetSingle<T>(this ICache<string> cache, string path)
    {
        var started = Stopwatch.GetTimestamp();
        var value = DirtyDataParser.Parse<T>(cache.Get(path), path);
        Log.Information($"Parse {path} ({typeof(T).Name}) in {Stopwatch.GetElapsedTime(started).TotalMilliseconds:0} ms");
        return value;
    }

    public static LookupCollection<T> GetLookup<T>(this ICache<string> cache, string path, Func<T, string?> keySelector) where T : class =>
        cache.GetLookup([path], keySelector);

    /// <summary>One table out of several files, in their order.</summary>
    public static LookupCollection<T> GetLookup<T>(this ICache<string> cache, IReadOnlyList<string> paths, Func<T, string?> keySelector) where T : class
    {
        var items = new List<T>();
        foreach (var path in paths)
        {
            var text = cache.Get(path);
            var started = Stopwatch.GetTimestamp();
            DirtyDataParser.ParseListAppend(items, text, path);
            Log.Information($"Parse {path} (List<{typeof(T).Name}>) in {Stopwatch.GetElapsedTime(started).TotalMilliseconds:0} ms ({items.Count} items)");
        }

        // Nobody could find a row without a key. The content check wants to see it nevertheless.
        if (DirtyDataParser.Origins is null && items.RemoveAll(item => keySelector(item) is null) is > 0 and var count)
            Log.Error($"{count} rows of {string.Join(", ", paths)} are left out because they have no key");
        return new LookupCollection<T>(items, keySelector!);
    }

    /// <summary>One table out of all files that match the pattern, in ordinal order: "units$event" joins "units".</summary>
    public static LookupCollection<T> GetMatchingLookup<T>(this IEnumerableCache<string> cache, string pattern, Func<T, string?> keySelector) where T : class
    {
        var matches = Match(pattern);
        return cache.GetLookup([.. cache.EnumeratePaths().Where(matches).Order(StringComparer.Ordinal)], keySelector);
    }

    /// <summary>In a pattern "*" stands for letters and digits.</summary>
    public static Func<string, bool> Match(string pattern)
    {
        var regex = pattern.Contains('*') ? GetOrCreateMatchRegex(pattern) : null;
        return path => regex?.IsMatch(path) == true ||
            path.StartsWith(pattern, StringComparison.Ordinal) && (path.Length == pattern.Length || path[pattern.Length] == '$');
    }

    static Regex GetOrCreateMatchRegex(string pattern) => rgxCache.GetOrAdd(pattern, static pattern =>
        new Regex(Regex.Escape(pattern).Replace(@"\*", "[A-Za-z0-9]*") + @"(?=\z|\$)", RegexOptions.CultureInvariant));
}
