using System.Globalization;
using System.Text;
using System.Text.Json;

namespace Grellix.Framework;

/// <summary>What "services.json" in the player's data folder says for services that this build acts itself. Without the file nothing is known.</summary>
public sealed class LocalServices
{
    const string FILE_NAME = "services.json";

    static readonly JsonDocumentOptions options = new() { AllowTrailingCommas = true, CommentHandling = JsonCommentHandling.Skip };

    readonly JsonElement content;

    public LocalServices(string json) => content = JsonDocument.Parse(json, options).RootElement;

    /// <summary>Reads the player's file. A damaged one stays as it is and counts as missing.</summary>
    public static LocalServices Read()
    {
        try
        {
            if (PlayerData.IsOpen && PlayerData.Read(PlayerData.PathOf(FILE_NAME)) is { } bytes)
                return new LocalServices(Encoding.UTF8.GetString(bytes).TrimStart('\uFEFF'));
        }
        catch (Exception exception) when (exception is JsonException or IOException)
        {
            Log.Exception(exception, $"'{PlayerData.PathOf(FILE_NAME)}' can't be read");
        }

        return new LocalServices("{}");
    }

    /// <summary>A value of one service as text, whatever it is in the file.</summary>
    /// <param name="service">"remote", "kit" or another member of the file.</param>
    /// <param name="key">The value's name.</param>
    public string? Get(string service, string key) =>
        Find(content, service) is { } values && Find(values, key) is { } value ? value.ValueKind == JsonValueKind.String ? value.GetString() : value.GetRawText() : null;

    /// <summary>A switch of its own. On unless the file says "false".</summary>
    public bool IsOn(string name) => Find(content, name) is not { ValueKind: JsonValueKind.False };

    static JsonElement? Find(JsonElement parent, string name) =>
        parent.ValueKind == JsonValueKind.Object && parent.TryGetProperty(name, out var value) ? value : null;
}

/// <summary>Hands out the values under "remote". It answers on the next frame.</summary>
public sealed class LocalRemoteConfigService(LocalServices services) : IRemoteConfigService, IRemoteConfig
{
    bool isFetched;

    public event Action<RemoteConfigResponse>? FetchCompleted;

    public bool IsSignedIn { get; private set; }

    public IRemoteConfig? Current => isFetched ? this : null;

    public string EnvironmentId { get; private set; } = "";

    public RemoteConfigOrigin Origin => RemoteConfigOrigin.Cached;

    public string AssignmentId => "";

    public Task Initialize() => Task.CompletedTask;

    public Task SignInAnonymously()
    {
        IsSignedIn = true;
        return Task.CompletedTask;
    }

    public void SetEnvironment(string environmentId) => EnvironmentId = environmentId;

    public void StartFetch() => Frame.Post(() =>
    {
        isFetched = true;
        FetchCompleted?.Invoke(new RemoteConfigResponse(Origin, RemoteConfigStatus.Success));
    });

    public bool HasKey(string key) => Find(key) is not null;

    public string GetString(string key, string otherwise) => Find(key) ?? otherwise;

    public bool GetBool(string key, bool otherwise) => bool.TryParse(Find(key), out var value) ? value : otherwise;

    public int GetInt(string key, int otherwise) => int.TryParse(Find(key), CultureInfo.InvariantCulture, out var value) ? value : otherwise;

    public float GetFloat(string key, float otherwise) => float.TryParse(Find(key), CultureInfo.InvariantCulture, out var value) ? value : otherwise;

    string? Find(string key) => services.Get("remote", key);
}
