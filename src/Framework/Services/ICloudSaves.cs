namespace Grellix.Framework;

/// <summary>Keeps saved games for players who are signed in. Each answer comes later, on the main thread.</summary>
public interface ICloudSaves
{
    /// <summary>There is such a service on this machine.</summary>
    bool IsAvailable { get; }

    bool IsSignedIn { get; }

    string PlayerName { get; }

    Task<CloudSignInStatus> SignIn();

    /// <summary>Opens the newest version, or an empty game if there is none of this name.</summary>
    Task<(CloudStatus Status, ICloudSave? Save)> Open(string name);
}

/// <summary>One opened game.</summary>
public interface ICloudSave
{
    /// <summary>No bytes if nothing was ever written.</summary>
    Task<(CloudStatus Status, byte[]? Bytes)> Read();

    Task<CloudStatus> Commit(byte[] bytes, TimeSpan playedTime, string description);

    Task<CloudStatus> Delete();
}

public enum CloudSignInStatus
{
    Success,
    InternalError,
    Canceled,
}

public enum CloudStatus
{
    Success,
    TimeoutError,
    InternalError,
    AuthenticationError,
    BadInputError,
}
