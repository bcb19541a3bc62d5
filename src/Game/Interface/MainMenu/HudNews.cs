using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>The button of which a line of news speaks hops and shines for as long as one reads, so that nobody has to look for it.</summary>
static class HudNews
{
    const float Seconds = 4, SecondsOfHop = 0.8f, Height = 28;

    /// <summary>So long a button takes to come. What isn't seen by then lies behind "More".</summary>
    const float SecondsToCome = 0.5f;

    [ThreadStatic] static string? key;
    [ThreadStatic] static double since, seen, shone;
    [ThreadStatic] static Vector2 place;

    /// <summary>Of the one that shines, on the canvas.</summary>
    public static Vector2? Place => key is not null && Clock.Time < shone + 0.1 ? place : null;

    public static void Tell(string button) => (key, since, seen) = (button, Clock.Time, 0);

    /// <summary>Called each frame by each that may be meant.</summary>
    public static void HopIfNew(this Element button, string itsKey)
    {
        if (Hop(button, key == itsKey)) seen = Clock.Time;
    }

    /// <summary>The same for the one behind which others lie.</summary>
    public static void HopForHidden(this Element more) => Hop(more, Clock.Time >= Math.Max(since, seen) + SecondsToCome);

    static bool Hop(Element button, bool isMeant)
    {
        var seconds = (float)(Clock.Time - since);
        if (seconds is < 0 or >= Seconds) key = null;
        isMeant &= key is not null && button.IsShown;
        if (!isMeant && button.at.Y == 0) return false;
        button.at = new Vector2(0, isMeant ? -Height * MathF.Abs(MathF.Sin(MathF.PI * seconds / SecondsOfHop)) : 0);
        button.ChangeLook();
        if (isMeant) (place, shone) = (button.ToCanvas(new Vector2(button.Bounds.Width, button.Bounds.Height) / 2), Clock.Time);
        return isMeant;
    }
}
