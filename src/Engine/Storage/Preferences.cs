using System.Diagnostics.CodeAnalysis;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Grellix.Engine;

/// <summary>Small values by key that outlast the program. Each change is written at once.</summary>
public static class Preferences
{
    static PreferenceFile File => FrameLoop.Nearest.Storage.Preferences;

    /// <summary>The value of this kind under a key, else the default.</summary>
    public static int Get(string key, int otherwise) => File.Get(static content => content.Whole, key, otherwise);

    public static float Get(string key, float otherwise) => File.Get(static content => content.Numbers, key, otherwise);

    public static string Get(string key, string otherwise) => File.Get(static content => content.Texts, key, otherwise);

    /// <summary>Whether there is a value of this kind.</summary>
    public static bool TryGet(string key, out int value) => File.TryGet(static content => content.Whole, key, out value);

    public static bool TryGet(string key, out float value) => File.TryGet(static content => content.Numbers, key, out value);

    public static bool TryGet(string key, [NotNullWhen(true)] out string? value) => File.TryGet(static content => content.Texts, key, out value);

    public static void Set(string key, int value) => File.Set(static content => content.Whole, key, value);

    public static void Set(string key, float value) => File.Set(static content => content.Numbers, key, value);

    public static void Set(string key, string value) => File.Set(static content => content.Texts, key, value);

    /// <summary>The same value for many keys, written at once.</summary>
    public static void Set(IReadOnlyCollection<string> keys, int value) => File.Set(static content => content.Whole, keys, value);

    public static bool Has(string key) => File.Has(key);

    public static void Delete(string key) => File.Delete(key);

    /// <summary>They couldn't be read, and began anew in this run.</summary>
    public static bool WereLost => File.WasLost;

    /// <summary>Forces them onto the disk, so that they outlast a power cut, too.</summary>
    public static void Save() => File.Write(forceToDisk: true);
}

/// <summary>The preferences of one data folder, or of none.</summary>
sealed class PreferenceFile(string? path)
{
    readonly Lock gate = new();
    Content? content;

    public bool WasLost { get; private set; }

    public T Get<T>(Func<Content, Dictionary<string, T>> kind, string key, T otherwise)
    {
        lock (gate) return kind(Load()).GetValueOrDefault(key, otherwise);
    }

    public bool TryGet<T>(Func<Content, Dictionary<string, T>> kind, string key, [MaybeNullWhen(false)] out T value)
    {
        lock (gate) return kind(Load()).TryGetValue(key, out value);
    }

    public void Set<T>(Func<Content, Dictionary<string, T>> kind, string key, T value) => Set(kind, [key], value);

    public void Set<T>(Func<Content, Dictionary<string, T>> kind, IReadOnlyCollection<string> keys, T value)
    {
        lock (gate)
        {
            var values = kind(Load());
            var isChanged = false;
            foreach (var key in keys)
            {
                if (values.TryGetValue(key, out var old) && EqualityComparer<T>.Default.Equals(old, value)) continue;
                Load().Remove(key);
                values[key] = value;
                isChanged = true;
            }

            if (isChanged) Write(false);
        }
    }

    public bool Has(string key)
    {
        lock (gate) return Load() is var all && (all.Whole.ContainsKey(key) || all.Numbers.ContainsKey(key) || all.Texts.ContainsKey(key));
    }

    public void Delete(string key)
    {
        lock (gate)
            if (Load().Remove(key)) Write(false);
    }

    /// <summary>What can't be written stays in memory and is written with the next change.</summary>
    public void Write(bool forceToDisk)
    {
        if (path is null) return;
        try
        {
            lock (gate) PlayerData.Replace(path, JsonSerializer.SerializeToUtf8Bytes(Load(), PreferenceFormat.Default.Content), forceToDisk);
        }
        catch (IOException exception)
        {
            Log.Exception(exception, "The preferences can't be written");
        }
    }

    Content Load()
    {
        if (content is not null) return content;
        try
        {
            if (path is null || PlayerData.Read(path) is not { } bytes) return content = new Content();
            var read = JsonSerializer.Deserialize(bytes, PreferenceFormat.Default.Content);
            return content = read is { IsWhole: true } ? read : throw new JsonException("Something is missing in it");
        }
        catch (Exception exception) when (exception is JsonException or InvalidOperationException or IOException)
        {
            WasLost = true;
            content = new Content(); // also for whoever reads them on the way of this message
            Log.Error($"The preferences can't be read and begin anew. The old file is {Keep(path!)}. {exception.Message}");
            return content;
        }
    }

    static string Keep(string path)
    {
        try
        {
            return $"now '{PlayerData.SetAside(path)}'";
        }
        catch (IOException)
        {
            return $"still '{path}'";
        }
    }

    internal sealed class Content
    {
        [JsonObjectCreationHandling(JsonObjectCreationHandling.Populate)]
        public Dictionary<string, int> Whole { get; } = [];

        [JsonObjectCreationHandling(JsonObjectCreationHandling.Populate)]
        public Dictionary<string, float> Numbers { get; } = [];

        [JsonObjectCreationHandling(JsonObjectCreationHandling.Populate)]
        public Dictionary<string, string> Texts { get; } = [];

        /// <summary>A file may have "null" anywhere, which the compiler doesn't know.</summary>
        public bool IsWhole => Whole is not null && Numbers is not null && Texts is not null && !Texts.ContainsValue(null!);

        public bool Remove(string key) => Whole.Remove(key) | Numbers.Remove(key) | Texts.Remove(key);
    }
}

/// <summary>Made by the compiler, because the start waits for the first one.</summary>
[JsonSourceGenerationOptions(WriteIndented = true, PropertyNamingPolicy = JsonKnownNamingPolicy.CamelCase, NumberHandling = JsonNumberHandling.AllowNamedFloatingPointLiterals)]
[JsonSerializable(typeof(PreferenceFile.Content))]
sealed partial class PreferenceFormat : JsonSerializerContext;
