using System.Reflection;

namespace Grellix.Framework;

/// <summary>Keeps the place of what isn't built yet.</summary>
public static class Planned
{
    /// <summary>A call that belongs here once the class exists. In play it does nothing, and a test fails as soon as there is such a class.</summary>
    public static void Later(string className)
    {
    }

    /// <summary>Calls a generic method for a type that is only known by name.</summary>
    public static T Make<T>(Type caller, string method, Type typeArgument, params object?[] arguments)
    {
        ArgumentNullException.ThrowIfNull(caller);
        return (T)caller.GetMethod(method, BindingFlags.Static | BindingFlags.NonPublic | BindingFlags.Public)!.MakeGenericMethod(typeArgument).Invoke(null, arguments)!;
    }
}
