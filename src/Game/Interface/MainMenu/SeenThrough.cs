using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>A part of the HUD through which whoever hunts below it sees his prey. Its words fade less, as he wants to know how much he has. It comes back once nobody has been there for some seconds: it never flickers while they pass.</summary>
/// <param name="part">What fades.</param>
/// <param name="isButton">It can be tapped all the same, and fades only for whom he can catch now. What lies ahead of him fades for all prey: he runs there.</param>
/// <param name="isSolid">He reads it while he hunts: it never fades, and only his taps go through it.</param>
public sealed class SeenThrough(Element part, bool isButton = false, bool isSolid = false)
{
    const float Words = 0.45f, Rest = 0.2f, Button = 0.4f, SecondsClear = 4, FadePerSecond = 1.2f;

    /// <summary>So soon after that a tap means it again.</summary>
    const float SecondsInert = 0.8f;

    double huntedAt = double.NegativeInfinity;

    /// <summary>At once, as long as somebody reads it.</summary>
    public void ComeBack() => (huntedAt, part.Opacity) = (double.NegativeInfinity, 1);

    /// <param name="from">What it covers, on the canvas.</param>
    /// <param name="to">The other corner.</param>
    public void Update(Vector2 from, Vector2 to)
    {
        if (World.Default.System<WorldViewUpdateSystem>()?.IsHuntedIn(from, to, isNow: isButton) == true) huntedAt = Clock.Time;
        if (!isButton) part.IsInert = Clock.Time < huntedAt + SecondsInert;
        if (isSolid) return;
        var (isClear, step) = (Clock.Time < huntedAt + SecondsClear, FadePerSecond * Clock.DeltaTime);
        part.Opacity = Maths.Step(part.Opacity, !isClear ? 1 : isButton ? Button : Words, step);
        if (isButton) return;
        part.OpacityBesideWords = Maths.Step(part.OpacityBesideWords, isClear ? Rest / Words : 1, step);
    }

    public void Update() => Update(part.ToCanvas(default), part.ToCanvas(part.Size));
}
