using Grellix.Engine.Templates;

namespace Grellix.Tests;

/// <summary>
/// Notes what is new to the player and speaks without being asked: a page, a flight of the view, a button at the edge of the screen, a line of news.
/// What answers a tap of his isn't among it, nor the reward of a catch, nor what the line at the top says. But after a reward's page nothing flies off by itself, except to the way that its quest has opened.
/// </summary>
public sealed class NewsWatch
{
    /// <summary>A button that comes with its page or its line is one thing.</summary>
    const double SecondsOfOne = 4;

    /// <summary>A flight or a page is under way so soon after the tap that it answers.</summary>
    const double SecondsToAnswer = 3;

    const double SecondsAfterReward = 30, SecondsOfRest = 0.9;

    /// <summary>They belong to what he does, as a gate that he has tapped, or to the next reward that he takes.</summary>
    static readonly Type[] own = [typeof(QuestUnitAnimationFlowRunner), typeof(QuestCinematicFlowRunner), typeof(UpdateBotsCountFlowRunner), typeof(GateTimerOpeningFlowRunner), typeof(ReactorStartFlowRunner)];

    static readonly string[] lines = ["NEW_BUTTON_", "ZONE_OPENED_", "BOOSTER_WAITS_"];

    /// <summary>What he does all the time lights the arrow and fills the star, what comes behind the dots has spoken there, a lock stands in the place of hearts, and the star, the hold and who carries it tell about themselves.</summary>
    static readonly string[] always = ["Upgrades", "Level up", "Next level", "More", "No rank", "Way home", "Carrier"];

    /// <summary>What steps back in there, while he hunts or has only just come back, is no news when it is seen again.</summary>
    static readonly string[] steppingBack = ["later", "buttons"];

    readonly NavigatorState navigator;
    readonly double started = Clock.Time;
    readonly CalmSystem calm = World.Default.System<CalmSystem>();
    readonly HashSet<string> buttons = [];
    int pages;
    readonly List<string> hurried = [];
    bool wasAway, wasOn, hasSeenEdge;
    double touched = double.NegativeInfinity, answered = double.NegativeInfinity, rewarded = double.NegativeInfinity;

    public NewsWatch(WholeGame game)
    {
        navigator = game.App.FlowContext.RootNavigator;
        World.Default.Events<UINotificationMessageEventData>().Subscribe(game.Lifetime, Hear);
        Frame.On(FrameStep.Interface, game.Lifetime, () => answered = calm.IsAnswering ? Clock.Time : answered);
        Frame.On(FrameStep.Interface, game.Lifetime, Feel);
        Look();
    }

    /// <summary>All of it, with its second.</summary>
    public List<(double Time, string What)> All { get; } = [];

    /// <summary>What came too soon after something else.</summary>
    public IEnumerable<string> Clashes(double seconds = 60)
    {
        foreach (var flight in hurried) yield return flight;
        var last = (Time: double.NegativeInfinity, What: "");
        foreach (var one in All)
        {
            var between = one.Time - last.Time;
            if (between < SecondsOfOne && (IsAtEdge(one.What) || IsAtEdge(last.What))) continue;
            if (between < seconds) yield return $"{one.Time:0}: {one.What}, {between:0} s after {last.What}";
            last = one;
        }
    }

    static bool IsAtEdge(string what) => what.StartsWith("at the edge", StringComparison.Ordinal);

    /// <summary>What the game shows by itself never begins while he steers or taps. Only the reward and the film of what he has just tapped do.</summary>
    void Feel()
    {
        var isOn = Showing.IsViewAway || navigator.Count > 1;
        if (isOn && !wasOn && Clock.Time < touched + SecondsOfRest && App.Current.FlowRunners is [AppUpdateFlowRunner, var shown, ..] && Array.IndexOf(own, shown.GetType()) < 0 && !(shown is DropOpeningFlowRunner or GateOpeningFlowRunner or QuestFocusFlowRunner && calm.IsAnswering))
            hurried.Add($"{Clock.Time - started:0}: {shown.GetType().Name}, {Clock.Time - touched:0.0} s after he has touched something");
        wasOn = isOn;
        if (Engine.Input.IsAnythingHeld) touched = Clock.Time;
    }

    /// <summary>Called between two frames.</summary>
    public void Look()
    {
        var isAsked = App.Current.FlowRunners is [.., ReactorStartFlowRunner] || Clock.Time < answered + SecondsToAnswer || App.Current.FlowRunners is not [AppUpdateFlowRunner, ..];
        if (navigator.Count > pages && !Showing.IsViewAway && !isAsked && !navigator.Top.Name.StartsWith("drop", StringComparison.Ordinal)) Note($"page {navigator.Top.Name}");
        if (Showing.IsViewAway && !wasAway && !isAsked && App.Current.FlowRunners is not [_, LevelUpFlowRunner, ..]) Note($"flight by {App.Current.FlowRunners[^1].GetType().Name}");
        if (Showing.IsViewAway && !wasAway && Clock.Time < rewarded + SecondsAfterReward && App.Current.FlowRunners is [AppUpdateFlowRunner, var flight, ..] && Array.IndexOf(own, flight.GetType()) < 0 && !(flight is QuestFocusFlowRunner or GateOpeningFlowRunner && isAsked))
            hurried.Add($"{Clock.Time - started:0}: flight by {flight.GetType().Name}, {Clock.Time - rewarded:0} s after a reward");
        if (navigator.Count > 1 && navigator.Top.Name.StartsWith("drop", StringComparison.Ordinal)) rewarded = Clock.Time;
        (pages, wasAway) = (navigator.Count, Showing.IsViewAway);
        if (pages > 1 || wasAway) return;

        foreach (var layer in ScreenLayers.All)
            if (layer is ElementLayer { Root: var root }) Walk(root, "", false);
        hasSeenEdge = true;
    }

    void Walk(Element element, string name, bool isAtEdge)
    {
        if (!element.IsShown || element.Opacity == 0 && Array.IndexOf(steppingBack, element.name) < 0 || Array.IndexOf(always, element.name) >= 0) return;
        if (element.@for is [var view, ..]) name = view;
        isAtEdge |= element.name == "parts";
        if (isAtEdge && element.IsControl && buttons.Add(name) && hasSeenEdge && !IsAnswer) Note($"at the edge: {name}");
        foreach (var child in element.children) Walk(child, name, isAtEdge);
    }

    /// <summary>The first frame after a tap hears it before it looks.</summary>
    bool IsAnswer => calm.IsAnswering || Clock.Time < answered + SecondsToAnswer;

    void Hear(ReadOnlySpan<UINotificationMessageEventData> messages)
    {
        foreach (var message in messages)
            if (Array.Exists(lines, message.messageKey.StartsWith) && !(IsAnswer && message.messageKey.StartsWith("ZONE_OPENED_", StringComparison.Ordinal))) Note(message.messageKey);
    }

    void Note(string what) => All.Add((Clock.Time - started, what));
}
