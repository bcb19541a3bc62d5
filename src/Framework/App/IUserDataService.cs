namespace Grellix.Framework;

/// <summary>Keeps the saved game and writes it.</summary>
public interface IUserDataService
{
    UdRoot Root { get; }

    void SaveUserData();
}

/// <summary>Stands in until the saved game is loaded: an empty one that nobody saves.</summary>
sealed class EmptyUserDataService : IUserDataService
{
    public UdRoot Root { get; } = UdRoot.Create(args => new Nothing(args));

    public void SaveUserData()
    {
    }

    sealed class Nothing(UdArgs args) : UdObject(args);
}
