using System.Numerics;

namespace Grellix.Engine;

/// <summary>The one random source. With the same seed it draws the same again, on every machine.</summary>
public static class Chance
{
    const int Steps = 1 << 24;

    [ThreadStatic] static Random? random;

    static Random Source => random ??= new Random(Environment.TickCount ^ Environment.CurrentManagedThreadId << 20);

    public static void Seed(int seed) => random = new Random(seed);

    /// <summary>From 0 to 1, both included.</summary>
    public static float Share() => Source.Next(Steps + 1) / (float)Steps;

    /// <summary>A number between two ends, both included.</summary>
    public static float Number(float from, float to) => from + (to - from) * Share();

    /// <summary>A whole number; the upper end is never drawn, unless both ends are the same.</summary>
    public static int Whole(int from, int to) => to > from ? Source.Next(from, to) : from;

    /// <summary>A point in the disc of radius 1.</summary>
    public static Vector2 InDisc()
    {
        var (sine, cosine) = MathF.SinCos(Number(0, MathF.Tau));
        return new Vector2(cosine, sine) * MathF.Sqrt(Share());
    }

    /// <summary>A point in the sphere of radius 1.</summary>
    public static Vector3 InSphere() => OnSphere() * MathF.Cbrt(Share());

    /// <summary>A direction, each as likely as any other.</summary>
    public static Vector3 OnSphere()
    {
        var y = Number(-1, 1);
        var (sine, cosine) = MathF.SinCos(Number(0, MathF.Tau));
        var width = MathF.Sqrt(1 - y * y);
        return new Vector3(cosine * width, y, sine * width);
    }
}
