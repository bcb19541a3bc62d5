namespace Grellix.Engine;

/// <summary>Waits of the main thread. A cancelled one ends quietly.</summary>
public static class Wait
{
    public static ValueTask NextFrame(CancellationToken cancellation = default) => throw new NotImplementedException();

    public static ValueTask Frames(int count, CancellationToken cancellation = default) => throw new NotImplementedException();

    public static ValueTask Seconds(float seconds, CancellationToken cancellation = default) => throw new NotImplementedException();

    public static ValueTask UnscaledSeconds(float seconds, CancellationToken cancellation = default) => throw new NotImplementedException();

    public static ValueTask RealSeconds(float seconds, CancellationToken cancellation = default) => throw new NotImplementedException();

    public static ValueTask Until(Func<bool> condition, CancellationToken cancellation = default) => throw new NotImplementedException();
}
