namespace Grellix.Framework;

/// <summary>Values that the publisher can change from afar.</summary>
public interface IRemoteConfigService
{
    /// <summary>Each fetch ends with one answer.</summary>
    event Action<RemoteConfigResponse> FetchCompleted;

    bool IsSignedIn { get; }

    /// <summary>Nothing until it has been fetched.</summary>
    IRemoteConfig? Current { get; }

    Task Initialize();

    Task SignInAnonymously();

    void SetEnvironment(string environmentId);

    void StartFetch();
}

public interface IRemoteConfig
{
    string EnvironmentId { get; }

    RemoteConfigOrigin Origin { get; }

    string AssignmentId { get; }

    bool HasKey(string key);

    string GetString(string key, string otherwise = "");

    bool GetBool(string key, bool otherwise = false);

    int GetInt(string key, int otherwise = 0);

    float GetFloat(string key, float otherwise = 0);
}

public readonly record struct RemoteConfigResponse(RemoteConfigOrigin Origin, RemoteConfigStatus Status);

public enum RemoteConfigOrigin
{
    Default,
    Cached,
    Remote,
}

public enum RemoteConfigStatus
{
    None,
    Failed,
    Success,
    Pending,
}
