/*
 * Goes through the rates one after the other and opens the star popup for each that is due, with
 * the input blocked as long as it asks. The stars that come back decide the rest: none is only
 * noted, five lead to the store page, and fewer ask for an opinion, which is put into a letter to
 * the support. What was answered is kept by commands, and each step is reported to the analytics.
 */
using System.Text.Json;

namespace Grellix.Game;

/// <summary>Asks for a rating, if there is a page on which others read it.</summary>
/// <param name="Force">Now, whatever was answered before.</param>
public readonly record struct RateFlow(bool Force) : IFlow;

public sealed class RateFlowRunner(
    TutorialsModel tutorials, RatesModel rates, LocationsModel locations, GameData gameData, IAnalytics analytics, IPylonKit kit, BlockInputSystem input, RightMomentSystem moment)
    : IFlowRunner<RateFlow>
{
    const int Best = 5;

    public async Task Execute(FlowContext context, RateFlow flow)
    {
        if (!flow.Force && (gameData.IsPlayingGalaxySkirmora || tutorials is { IsAnyTutorialActive: true, CurrentTutorialModel.Data.ReachedUpgrades.Value: false })) return;
        foreach (var rate in rates.Values)
        {
            // Force passes over both checks, so Ask can run without a store page and has to look
            // for one again. One that isn't due doesn't hold up those after it.
            if (!flow.Force && (!rate.NeedToShow || StorePage is null)) continue;
            moment.Offered();
            input.BlockInput();
            try
            {
                await Ask(context, rate.Key);
            }
            finally
            {
                // Also when the popup throws, or the input would stay blocked.
                input.UnblockInput();
                moment.Offered();
            }
        }
    }

    async Task Ask(FlowContext context, string key)
    {
        Report("automatic", "opened");
        var stars = await NavigatorRoutes.PushRate(context.RootNavigator, key);
        if (stars == 0)
        {
            context.Execute(new UpdateTimeRateCommand(key));
            Report("close_button", "closed");
            return;
        }

        context.Execute(new SetRateCommand(key, stars));
        Report("rate_button", $"rated_{stars}");
        if (stars == Best)
        {
            // Sent for the best rating even if no page can be opened afterwards.
            analytics.Send(new RateMessageEvent(Best, gameData.Playtime.Minutes.Value, ""));
            if (StorePage is { } page) Host.OpenAddress(page).Forget();
        }
        else if (CoreConstants.Urls.HasSupportMail && await NavigatorRoutes.PushOpinion(context.RootNavigator, key) is { Length: > 0 } opinion)
            Host.OpenAddress(SupportLetter.Link(locations.Main.CurrentLevel, opinion)).Forget();
    }

    void Report(string source, string action) => analytics.Send(new UIInteractionAnalyticsEvent("popUp", "rate_us", source, action, AdAvailable: false));

    /// <summary>Where the game can be had, if it is configured.</summary>
    string? StorePage
    {
        get
        {
            try
            {
                // Missing text, a missing or empty address and JSON that can't be read all come
                // out as null.
                return kit.GetConfiguration("gameServices") is { } text && JsonSerializer.Deserialize<Pages>(text) is { storePageUrl.Length: > 0 } pages ? pages.storePageUrl : null;
            }
            catch (JsonException)
            {
                return null; // whoever looks for updates has reported it
            }
        }
    }

    sealed record Pages(string? storePageUrl);
}
