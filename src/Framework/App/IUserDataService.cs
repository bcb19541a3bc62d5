namespace Grellix.Framework;

/// <summary>Keeps the saved game and writes it.</summary>
public interface IUserDataService
{
    UdRoot Root { get; }

    /// <summary>Ends when this start has worked, and says whether the game that it loaded is the backup now.</summary>
    Task<bool> Backup { get; }

    void SaveUserData();

    /// <summary>The frame doesn't wait for the disk. Even if the program crashes right afterwards, the next start has this save.</summary>
    void SaveInBackground();
}

/// <summary>Stands in until the saved game is loaded: an empty one that nobody saves.</summary>
sealed class EmptyUserDataService : IUserDataService
{
    public UdRoot Root { get; } = UdRoot.Create(args => new Nothing(args));

    public Task<bool> Backup { get; } = Task.FromResult(false);

    public void SaveUserData()
    {
    }

    public void SaveInBackground()
    {
    }

    sealed class Nothing(UdArgs args) : UdObject(args);
}
