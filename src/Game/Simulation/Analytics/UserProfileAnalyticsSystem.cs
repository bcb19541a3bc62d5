namespace Grellix.Game;

/// <summary>Reports what the player has after each half an hour of play.</summary>
public sealed class UserProfileAnalyticsSystem(World world, UdPlaytimeRepo playtime) : GameSystem
{
    const int SEND_EVENT_DELAY = 1800;

    int lastEventSeconds;

    public override void Wake() => lastEventSeconds = playtime.Seconds.Value;

    public override void Update(float dt)
    {
        if (playtime.Seconds.Value - lastEventSeconds <= SEND_EVENT_DELAY) return;
        lastEventSeconds = playtime.Seconds.Value;
        world.Execute(new SendUserProfileCommand());
    }
}
