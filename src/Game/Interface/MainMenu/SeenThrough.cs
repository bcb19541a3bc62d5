using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>A part of the HUD through which whoever hunts below it sees his prey. Its words fade less, as he wants to know how much he has. It comes back once nobody has been there for some seconds.</summary>
public sealed class SeenThrough(Element part)
{
    const float Words = 0.45f, Rest = 0.2f, SecondsClear = 0.8f, FadePerSecond = 4;

    double huntedAt = double.NegativeInfinity;

    /// <param name="from">What it covers, on the canvas.</param>
    /// <param name="to">The other corner.</param>
    public void Update(Vector2 from, Vector2 to)
    {
        if (World.Default.System<WorldViewUpdateSystem>()?.IsHuntedIn(from, to) == true) huntedAt = Clock.Time;
        part.IsInert = Clock.Time < huntedAt + SecondsClear;
        part.Opacity = Maths.Step(part.Opacity, part.IsInert ? Words : 1, FadePerSecond * Clock.DeltaTime);
        part.OpacityBesideWords = Maths.Step(part.OpacityBesideWords, part.IsInert ? Rest / Words : 1, FadePerSecond * Clock.DeltaTime);
    }
}
