namespace Grellix.Framework;

/// <summary>Keeps the saved game and writes it.</summary>
public interface IUserDataService
{
    void SaveUserData();
}

/// <summary>Stands in until a saved game is there: an empty one that nobody saves.</summary>
sealed class EmptyUserDataService : IUserDataService
{
    public void SaveUserData()
    {
    }
}
