/*
 * Compares on each 60th update the day of the last login with today's, and has the stored date
 * renewed if they differ.
 */
namespace Grellix.Game;

/// <summary>Notices that the player is here on another day.</summary>
public sealed class CheckLoginSystem(GameData gameData, ITimeService time, World world) : GameSystem
{
    const int Frames = 60;
    int currentFrame;

    public override void Update(float dt)
    {
        if (++currentFrame < Frames) return;
        currentFrame = 0;
        if (time.TotalDays(gameData.LastLoginDate.Value) != time.TotalDays(time.Now)) world.Execute(new UpdateLastLoginDateCommand());
    }
}
