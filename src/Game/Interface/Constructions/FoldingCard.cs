using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>Holds the card of a building: all of it, or only the row with its picture and name, and whatever can be tapped. A tap on a small one unfolds it.</summary>
public sealed class FoldingCard : Box
{
    const float Seconds = 0.25f;

    /// <summary>Of the picture, when it is small.</summary>
    const float SmallPicture = 0.75f;

    bool isSmall;
    float unfolded = 1;

    public override bool IsControl => isSmall;

    public Action? OnTap { get; set; }

    /// <summary>It is about to be seen.</summary>
    public void Open(bool small) => (isSmall, unfolded) = (small, small ? 0 : 1);

    /// <summary>Called each frame, as what it holds may be new.</summary>
    public void Fold(bool small, float seconds)
    {
        isSmall = small;
        var last = unfolded;
        unfolded = Maths.Step(unfolded, small ? 0 : 1, seconds / Seconds);
        if ((last < 1 || unfolded < 1) && FindTitle(this) is { } title) FoldAround(title, Curves.Smooth(unfolded));
    }

    protected override void OnPointer(PointerPhase phase, Vector2 place)
    {
        if (phase == PointerPhase.Released && isSmall && place is { X: >= 0, Y: >= 0 } && place.X < Bounds.Width && place.Y < Bounds.Height) OnTap?.Invoke();
    }

    static Element? FindTitle(Element element)
    {
        if (element.style.Names?.Contains("cardTitle", StringComparison.Ordinal) == true) return element;
        foreach (var child in element.children)
            if (FindTitle(child) is { } found) return found;
        return null;
    }

    /// <summary>What stands below the title goes, and below each row that holds it.</summary>
    void FoldAround(Element title, float share)
    {
        for (var part = title; part != this && part.Parent is { } parent; part = parent)
        {
            foreach (var other in parent.children)
            {
                if (other == part || other.anchor is not null) continue;
                if (parent is Row) FoldBeside(other, share);
                else if (parent is Column or Button && !HasButton(other)) Shrink(other, 0, share);
            }
        }
    }

    static void FoldBeside(Element other, float share)
    {
        if (other is Picture) Shrink(other, SmallPicture, share);
        else if (other is Box { height.Units: > 0 and var high, children: [Picture { height.Units: > 0 and var own }] }) Shrink(other, SmallPicture * own / high, share);
        else if (FindPrice(other) is { } price)
        {
            foreach (var part in price.children)
                if (part.Find("Price") is null && part.Find("Asks") is null) Shrink(part, 0, share);
        }
    }

    /// <param name="part">What gets lower, and fades if nothing is left of it.</param>
    /// <param name="least">So much of its height it keeps.</param>
    /// <param name="share">How far it is unfolded.</param>
    static void Shrink(Element part, float least, float share)
    {
        part.Unfolded = float.Lerp(least, 1, share);
        if (least == 0) part.Opacity = MathF.Max(2 * share - 1, 0);
    }

    static bool HasButton(Element element) => element.IsShown && (element is Button || element.children.Exists(HasButton));

    static Button? FindPrice(Element element)
    {
        if (element is Button { pays: true } price) return price;
        foreach (var child in element.children)
            if (FindPrice(child) is { } found) return found;
        return null;
    }
}
