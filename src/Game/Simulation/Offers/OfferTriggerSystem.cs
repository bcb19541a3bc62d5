/*
 * Turns respawns, advert results and offers that can be started into commands. Update polls for
 * respawns and goes through the offers in turn, while adverts come in by a callback between Wake
 * and Dispose. An active tutorial halts only the polling.
 */
namespace Grellix.Game;

/// <summary>Starts offers that have a time of their own, and tells the others of deaths and adverts.</summary>
public sealed class OfferTriggerSystem(World world, ContextualOffersModel offers, TutorialsModel tutorials, IAdvertising advertising) : GameSystem
{
    const int ChecksPerFrame = 10;

    readonly EventStream<PlayerRespawnEvent> respawns = world.Events<PlayerRespawnEvent>();
    int index;

    public override void Wake() => advertising.OnInterstitialResult += OnInterstitial;

    public override void Update(float dt)
    {
        if (tutorials.IsAnyTutorialActive) return;
        // However many respawns the stream holds, one command goes out per frame.
        if (!respawns.IsEmpty) world.Execute(new DeathTriggerCommand());

        var all = offers.Values;
        for (var checks = Math.Min(ChecksPerFrame, all.Count); checks > 0; checks--)
        {
            // An empty list gives no checks, so nothing is divided by zero here.
            index = (index + 1) % all.Count;
            if (all[index].CanBeStarted && !offers.IsGroupTaken(all[index])) world.Execute(new StartDateTimeOfferCommand(all[index].Key));
        }
    }

    public override void Dispose() => advertising.OnInterstitialResult -= OnInterstitial;

    void OnInterstitial(AdResult result)
    {
        if (result is not AdNotAvailable) world.Execute(new InterstitialTriggerCommand());
    }
}
