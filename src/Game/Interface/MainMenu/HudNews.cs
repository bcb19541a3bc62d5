using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>The button of which a line of news speaks hops and shines for as long as one reads, so that nobody has to look for it. If it lies behind "More", that one does so, and the button itself as soon as it is seen.</summary>
static class HudNews
{
    const float Seconds = 4, SecondsOfName = 10, SecondsOfHop = 0.8f, Far = 28;

    /// <summary>So long a button takes to come. What isn't seen by then lies behind "More".</summary>
    const float SecondsToCome = 0.5f;

    [ThreadStatic] static string? key, told;
    [ThreadStatic] static HudButton? named;
    [ThreadStatic] static double since, seen, shone, namedAt, waited;
    [ThreadStatic] static bool isHidden;
    [ThreadStatic] static Vector2 place;

    /// <summary>Of the one that shines, on the canvas.</summary>
    public static Vector2? Place => key is not null && Clock.Time < shone + 0.1 ? place : null;

    /// <summary>The player reads of a button, which he wants to see then.</summary>
    public static bool IsTold => key is not null && Clock.Time < since + Seconds;

    public static void Tell(string button) => (key, told, since, seen, isHidden) = (button, button, Clock.Time, 0, false);

    /// <summary>Its name stands beside it, in place of a line.</summary>
    public static void Name(HudButton button)
    {
        Tell(button.ToString());
        (named, namedAt) = (button, Clock.Time);
    }

    /// <summary>Called each frame. What has the name's place is read first, and nobody reads it while he hunts or fights, nor beside the names that all have while the menu is open.</summary>
    public static bool IsNaming(HudButton button)
    {
        if (named != button || Clock.Time < namedAt || Clock.Time >= namedAt + SecondsOfName) return false;
        if (UINotificationMessageView.Read is null && World.Default.System<WorldViewUpdateSystem>() is not { IsCardOpen: true }
            && World.Default.System<RightMomentSystem>() is not { IsBusy: true } && MainMenuWidget.GlobalKey.Current is not { IsMenuOpen: true }) return true;
        if (waited != Clock.Time) namedAt += Clock.DeltaTime;
        waited = Clock.Time;
        return false;
    }

    /// <summary>Its line is read only now.</summary>
    public static void Repeat()
    {
        if (told is not null) Tell(told);
    }

    /// <summary>Called each frame by each that may be meant.</summary>
    public static void HopIfNew(this Element button, params ReadOnlySpan<string> itsKeys)
    {
        var isMeant = key is not null && itsKeys.Contains(key) && IsSeen(button);
        if (isMeant && isHidden) (since, isHidden) = (Clock.Time, false);
        if (Hop(button, isMeant)) seen = Clock.Time;
    }

    /// <summary>The same for the one behind which others lie.</summary>
    public static void HopForHidden(this Element more)
    {
        if (Hop(more, Clock.Time >= Math.Max(since, seen) + SecondsToCome && IsSeen(more))) isHidden = true;
    }

    static bool Hop(Element button, bool isMeant)
    {
        var seconds = (float)(Clock.Time - since);
        if (seconds < 0 || seconds >= Seconds && !isHidden) key = null;
        isMeant &= key is not null && seconds < Seconds;
        if (!isMeant && button.at.X == 0) return false;
        var inwards = button.ToCanvas(default).X < ScreenLayers.Size.X / 2 ? Far : -Far; // above and below it others stand
        var isNamed = named?.ToString() == key && Clock.Time < namedAt + SecondsOfName; // its name doesn't hop either
        button.at = new Vector2(isMeant && !isNamed ? inwards * MathF.Abs(MathF.Sin(MathF.PI * seconds / SecondsOfHop)) : 0, 0);
        button.ChangeLook();
        if (isMeant) (place, shone) = (button.ToCanvas(new Vector2(button.Bounds.Width, button.Bounds.Height) / 2), Clock.Time);
        return isMeant;
    }

    /// <summary>What stands around it may be hidden.</summary>
    public static bool IsSeen(this Element button)
    {
        for (var element = button; element is not null; element = element.Parent)
            if (element is not { IsShown: true, Opacity: > 0 }) return false;
        return true;
    }
}
