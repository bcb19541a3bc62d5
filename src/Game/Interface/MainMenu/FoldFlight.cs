using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>Lets the buttons that go behind another one fly into it, so that one knows where they are.</summary>
sealed class FoldFlight
{
    const float Seconds = 0.45f, Smallest = 0.3f;

    static readonly string[] names = ["StatsButton", "DazuvudOruzerContainer", "ShopButton", "CardsButton", "behind", "stateTop", "stateBottom"];

    readonly List<(Element Button, Vector2 Place, Vector2 Way)> flying = [];
    float flown;

    /// <param name="around">They stand in it.</param>
    /// <param name="goal">Where they go.</param>
    /// <param name="wait">So many seconds they stay, so that one sees it.</param>
    /// <returns>False: they are on their way already.</returns>
    public bool Begin(Element around, Element goal, float wait)
    {
        if (flying.Count > 0) return false;
        flown = -wait;
        Collect(around, CentreOf(goal));
        return true;
    }

    /// <returns>Whether they have just arrived.</returns>
    public bool Move(float seconds)
    {
        if (flying.Count == 0) return false;
        var before = flown;
        flown += seconds;
        var share = Math.Clamp(flown / Seconds, 0, 1);
        foreach (var (button, place, way) in flying) Put(button, place + way * share * share, 1 - (1 - Smallest) * share, share < 1 ? 1 : 0);
        if (before < Seconds) return share == 1;
        foreach (var (button, place, _) in flying) Put(button, place, 1, 1); // they are hidden by now
        flying.Clear();
        return false;
    }

    void Collect(Element element, Vector2 goal)
    {
        if (!element.IsShown) return;
        if (Array.IndexOf(names, element.name) >= 0) flying.Add((element, element.at, goal - CentreOf(element)));
        else
            foreach (var child in element.children) Collect(child, goal);
    }

    static void Put(Element button, Vector2 place, float size, float opacity)
    {
        (button.at, button.scale, button.Opacity) = (place, new(size), opacity);
        button.ChangeLook();
    }

    static Vector2 CentreOf(Element element) => element.ToCanvas(new Vector2(element.Bounds.Width, element.Bounds.Height) / 2);
}
