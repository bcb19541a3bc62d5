/*
 * Takes up to ten binges per frame in turn, and leads each through starting and, if it is active,
 * through mending its time and expiring. All of this rests during a tutorial.
 */
namespace Grellix.Game;

/// <summary>Starts and ends binges, but ends none at which the player looks.</summary>
public sealed class RVBingeTriggerSystem(World world, RVBingesModel binges, TutorialsModel tutorials) : GameSystem
{
    const int ChecksPerFrame = 10;

    int index;

    public override void Update(float dt)
    {
        if (tutorials.IsAnyTutorialActive) return;

        var all = binges.Values;
        for (var checks = Math.Min(ChecksPerFrame, all.Count); checks > 0; checks--)
        {
            index = (index + 1) % all.Count;
            var binge = all[index];
            if (binge.CanBeStarted)
            {
                if (binge.AdAvailable) world.Execute(new StartRVBingeCommand(binge.Key));
                // Asked even when no advert was at hand, so that a binge which can't start now may
                // do so on a later turn.
                if (!binge.AdCaching) binge.CacheRewardedAd();
            }

            if (!binge.IsActive) continue;
            if (binge.HasWrongTime) world.Execute(new MendRVBingeTimeCommand(binge.Key));
            if (binge is { IsPageOpen: false, ShouldExpire: true }) world.Execute(new ExpireRVBingeCommand(binge.Key));
        }
    }
}
