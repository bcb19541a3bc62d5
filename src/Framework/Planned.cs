using System.Collections.Concurrent;
using System.Reflection;

namespace Grellix.Framework;

/// <summary>Keeps the place of what isn't built yet.</summary>
public static class Planned
{
    static readonly ConcurrentDictionary<Assembly, Dictionary<string, Type>> types = [];

    /// <summary>A call that belongs here once the class exists. In play it does nothing, and a test fails as soon as there is such a class.</summary>
    public static void Later(string className)
    {
    }

    /// <summary>
    /// For rows that fill themselves: the class of that name, as soon as there is one. So whoever writes it touches no list.
    /// When its feature is whole, the row becomes a typed one, which an editor can follow.
    /// </summary>
    public static Type? Find(Assembly assembly, string className) => types.GetOrAdd(assembly, static assembly => CodeScan.TypesByName(assembly)).GetValueOrDefault(className);

    /// <summary>Calls a generic method for a type that is only known by name.</summary>
    public static T Make<T>(Type caller, string method, Type typeArgument, params object?[] arguments)
    {
        ArgumentNullException.ThrowIfNull(caller);
        return (T)caller.GetMethod(method, BindingFlags.Static | BindingFlags.NonPublic | BindingFlags.Public)!.MakeGenericMethod(typeArgument).Invoke(null, arguments)!;
    }
}
