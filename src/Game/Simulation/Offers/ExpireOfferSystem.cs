/*
 * Looks at a few offers each frame, round and round, and issues commands to mend wrong times and
 * to expire active offers whose page is closed.
 */
namespace Grellix.Game;

/// <summary>Ends offers whose time is over, but none at which the player looks.</summary>
public sealed class ExpireOfferSystem(World world, ContextualOffersModel offers) : GameSystem
{
    const int ChecksPerFrame = 10;

    /// <summary>
    /// Outlives the frame, so that with 25 offers each is looked at within three frames.
    /// </summary>
    int index;

    public override void Update(float dt)
    {
        var all = offers.Values;
        for (var checks = Math.Min(ChecksPerFrame, all.Count); checks > 0; checks--)
        {
            index = (index + 1) % all.Count;
            var offer = all[index];
            if (!offer.IsActive) continue;
            if (offer.HasWrongTime) world.Execute(new MendOfferTimeCommand(offer.Key));
            if (!offer.IsPageOpen && (offer.ShouldExpire || offer.ShouldEndByCondition)) world.Execute(new ExpireOfferCommand(offer.Key));
        }
    }
}
