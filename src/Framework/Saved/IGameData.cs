namespace Grellix.Framework;

/// <summary>What the framework asks about the game that is played.</summary>
public interface IGameData
{
    int GetLevel();

    bool IsQuestCompleted(string questKey);

    bool IsPlayingMinigame();
}
