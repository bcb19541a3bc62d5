using System.Numerics;
using Button = Grellix.Engine.Templates.Button;
using Element = Grellix.Engine.Templates.Element;

namespace Grellix.Game;

/// <summary>Space or Enter taps the button of the open sign, so whoever walks by keys needn't reach for the mouse. What plays a film or spends Gems waits for a tap.</summary>
sealed class SignKey
{
    /// <summary>The second of two quick presses isn't meant for a button that has only come with the first.</summary>
    const double SecondsToSee = 0.5;

    /// <summary>No finger has this number.</summary>
    const int Pointer = -1;

    Button? last;
    double lastTime;

    public void Read(Element sign)
    {
        if (!Input.IsPressed(KeyCode.Space) && !Input.IsPressed(KeyCode.Enter) || Find(sign) is not { } part) return;
        var place = part.ToCanvas(part.Size / 2);
        if (sign.Layer?.Root.FindButton(place) is not { byHand.Value: false } button || !IsWithin(button, sign)) return; // a page lies over it
        if (button != last && Clock.UnscaledTime - lastTime is >= 0 and < SecondsToSee) return;
        (last, lastTime) = (button, Clock.UnscaledTime);
        Input.PointerDown(Pointer, place);
        Input.PointerUp(Pointer, place);
    }

    /// <summary>The first part that looks like a button. Where the whole card is one, that is only a part of it.</summary>
    static Element? Find(Element element)
    {
        if (!element.IsShown || element is Button { byHand.Value: true }) return null;
        foreach (var child in element.children)
            if (Find(child) is { } found) return found;
        return element is Button || element.style.Names == "signAct" ? element : null;
    }

    static bool IsWithin(Element? element, Element sign)
    {
        while (element is not null && element != sign) element = element.Parent;
        return element is not null;
    }
}
