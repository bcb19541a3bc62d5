namespace Grellix.Framework;

/// <summary>Values that the publisher can change from afar.</summary>
public interface IRemoteConfigService
{
    /// <summary>Nothing until it has been fetched.</summary>
    IRemoteConfig? Current { get; }
}

public interface IRemoteConfig
{
    string EnvironmentId { get; }

    string Origin { get; }

    string AssignmentId { get; }

    bool HasKey(string key);

    bool GetBool(string key, bool otherwise = false);

    float GetFloat(string key, float otherwise = 0);
}
