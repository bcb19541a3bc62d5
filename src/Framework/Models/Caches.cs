namespace Grellix.Framework;

/// <summary>Hands out things by path.</summary>
public interface ICache<out T>
{
    T Get(string path);
}

/// <summary>A cache that also knows all its paths.</summary>
public interface IEnumerableCache<out T> : ICache<T>
{
    IEnumerable<string> EnumeratePaths();
}

/// <summary>A cache whose every answer is worked out anew.</summary>
public class FuncCache<T>(Func<string, T> getter) : ICache<T>
{
    public T Get(string path) => getter(path);
}

public sealed class FuncEnumerableCache<T>(Func<string, T> getter, Func<IEnumerable<string>> pathsGetter) : FuncCache<T>(getter), IEnumerableCache<T>
{
    public IEnumerable<string> EnumeratePaths() => pathsGetter();
}
