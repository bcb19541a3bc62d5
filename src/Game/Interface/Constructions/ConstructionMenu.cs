/*
 * Wraps a construction's content in a popup and gives both the same Close, so either way out
 * saves, reports and tells the owner.
 */
namespace Grellix.Game;

/// <summary>The popup of a construction: here the player spends currencies on its level, mines, upgrades and research.</summary>
public sealed record ConstructionMenuWidget(string ConstructionKey) : Widget
{
    public Action? OnClose { get; set; }
}

public sealed class ConstructionMenuState(World world, IAdvertising advertising, IAnalytics analytics) : BuildState<ConstructionMenuWidget>
{
    string UiName => $"CONSTRUCTION_{Widget.ConstructionKey}";

    protected override Widget Build(BuildContext context) => new PopupWidget(UiName)
    {
        OnClose = Close,
        Content = new ConstructionContentWidget(Widget.ConstructionKey, Close),
    };

    /// <summary>
    /// The save is asked for first. Nothing waits for the advertisement to end, so OnClose, which
    /// may be null, is called right after it starts.
    /// </summary>
    void Close()
    {
        world.Execute(new ForceUserDataSaveCommand());
        advertising.ShowInterstitial(Widget.ConstructionKey).Forget();
        analytics.Send(new DialogueAnalyticsEvent("popUp", UiName, "close_button", "closed"));
        Widget.OnClose?.Invoke();
    }
}
