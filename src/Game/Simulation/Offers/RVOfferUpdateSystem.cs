namespace Grellix.Game;

/// <summary>Lets the offer for a short film come and go.</summary>
public sealed class RVOfferUpdateSystem(World world, RVOfferModel offer, RVBoosterOfferModel boosterOffer, GameData gameData, TutorialsModel tutorials, IAdvertising advertising) : GameSystem
{
    public override void Update(float dt)
    {
        if (offer.IsWaitingReward || AdOfferTimes.StandStill(gameData, tutorials)) return;

        if (offer.IsActive)
        {
            if (offer.ShowTime > 0 && AdOfferTimes.IsSeen) offer.ShowTime -= dt;
            if (offer.ShowTime <= 0 || !advertising.IsRewardedAvailable) world.Execute(new HideRVOfferCommand());
            return;
        }

        if (offer.HideTime > 0) offer.HideTime -= dt;
        if (offer.HideTime <= 0 && AdOfferTimes.IsSeen && !boosterOffer.IsActive && advertising.IsRewardedAvailable) world.Execute(new ShowRVOfferCommand());
    }
}

/// <summary>Offers a booster while the other offer rests.</summary>
public sealed class RVBoosterOfferUpdateSystem(World world, RVBoosterOfferModel offer, RVOfferModel otherOffer, GameData gameData, TutorialsModel tutorials, IAdvertising advertising) : GameSystem
{
    public override void Update(float dt)
    {
        if (AdOfferTimes.StandStill(gameData, tutorials)) return;

        if (offer.IsActive)
        {
            if (offer.ShowTime > 0 && AdOfferTimes.IsSeen) offer.ShowTime -= dt;
            if (offer.ShowTime <= 0 || !advertising.IsRewardedAvailable) world.Execute(new HideRVBoosterOfferCommand());
            return;
        }

        if (offer.HideTime > 0) offer.HideTime -= dt;
        if (offer.HideTime <= 0 && AdOfferTimes.IsSeen && otherOffer is { IsActive: false, HideTime: > 0 } && advertising.IsRewardedAvailable) world.Execute(new ShowRVBoosterOfferCommand());
    }
}

static class AdOfferTimes
{
    const int FirstStage = 6;

    /// <summary>Their buttons are seen only over the place.</summary>
    public static bool IsSeen => App.Current.Navigator is { Count: 1 };

    /// <summary>Not while a beginner learns, and not on a planet, where their time would run out unseen.</summary>
    public static bool StandStill(GameData gameData, TutorialsModel tutorials) =>
        gameData.IsPlayingGalaxySkirmora || tutorials.CurrentTutorialModel is { IsActive: true, CurrentStage: < FirstStage };
}
