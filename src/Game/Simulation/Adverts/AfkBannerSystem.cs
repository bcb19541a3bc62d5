/*
 * Decides each frame whether the advert strip is shown. Subscription, the no-ads item or a second
 * open screen hide it before anything else is asked. After that a player who has neither bought
 * anything nor finished a rewarded advert may get it all the time, and others only after a long
 * rest. TryShow and Hide are the only ways to the monetization kit, and isBannerShown keeps them
 * from calling it twice in a row. Wake must run before Update, because it creates the remote
 * values.
 */
namespace Grellix.Game;

/// <summary>Shows the kit's strip while the player rests, or to who has never paid for anything. Remote values say when.</summary>
public sealed class AfkBannerSystem(
    GameData gameData, UdPlaytimeRepo playtime, UdUserStatsRepo userStats, LocationsModel locations, GamePropertiesModel properties, IPylonMonetization monetization) : GameSystem
{
    public const string AfkEnabled = "banner_ads_afk_enabled";

    const float bannerMinTimeToShow = 3;

    FirebaseVariable<int> daysSinceInstall = null!;
    FirebaseVariable<float> afkDelay = null!, leastLevel = null!;
    FirebaseVariable<bool> isForUnmonetized = null!, isForAfk = null!;
    int lastActionSeconds;
    float bannerCounter;
    bool isBannerShown;

    public override void Wake()
    {
        // The second argument is the value that holds while there is no remote one; by default
        // both kinds of strip are off.
        daysSinceInstall = new("banner_ads_days_since_install_count", 2);
        afkDelay = new("banner_ads_afk_trigger_delay_sec", 300);
        leastLevel = new("banner_ads_min_level_count", 3);
        isForUnmonetized = new("banner_ads_unmonetized_enabled", false);
        isForAfk = new(AfkEnabled, false);
        lastActionSeconds = playtime.Seconds.Value;
        userStats.AfkSeconds.Value = 0;
    }

    public override void Update(float dt)
    {
        if (properties.Get(AppGameProperties.HasSubscription) || App.Current.Navigator is { Count: > 1 } || gameData.Items.HasItem(CoreConstants.NO_ADS_ITEM))
        {
            Hide();
            return;
        }

        if (userStats.DaysCount.Value < daysSinceInstall.Value) return;
        var isGrown = locations.Current.Level >= leastLevel.Value;
        // This way in doesn't look at the player's input at all, and it returns, so the rest is
        // not asked about below.
        if (isForUnmonetized.Value && isGrown && gameData.Purchases.Lookup.Count == 0 && properties.Get(AdGameProperties.RewardedSucceed) <= 0)
        {
            TryShow(dt);
            return;
        }

        if (!isForAfk.Value || !isGrown) return;
        // The last action is read before input can move it, so a touch takes effect on the next
        // frame. With a delay of 300, a last action at 100 and a touch at 400, this frame still
        // counts 300 and the next one counts from 400 and hides the strip.
        var (now, last) = (playtime.Seconds.Value, lastActionSeconds);
        if (Input.IsAnythingHeld)
        {
            lastActionSeconds = now;
            userStats.AfkSeconds.Value = 0;
        }

        if (now - last >= afkDelay.Value) TryShow(dt);
        else Hide();
    }

    public override void Dispose() => Hide();

    public void ToggleUnMonetizedUser() => Log.Warning($"ToggleUnMonetizedUser => {isForUnmonetized.Value = !isForUnmonetized.Value}");

    public void ToggleAfkUser() => Log.Warning($"ToggleAfkUser => {isForAfk.Value = !isForAfk.Value}");

    void TryShow(float dt)
    {
        bannerCounter += dt;
        // The wish to show must last without a break for more than 3 seconds. In steps of 0.5 the
        // sixth gives exactly 3 and still waits, and the seventh shows the strip.
        if (bannerCounter <= bannerMinTimeToShow || isBannerShown) return;
        isBannerShown = true;
        monetization.ShowBanner();
    }

    void Hide()
    {
        // The wait starts over even if the strip was never shown, so short spells don't add up.
        bannerCounter = 0;
        if (!isBannerShown) return;
        isBannerShown = false;
        monetization.HideBanner();
    }
}
