using System.Reflection;

namespace Grellix.Framework;

public static class DirtyDataUtils
{
    /// <summary>Columns are found by this number alone. Two keys with the same one are the same key.</summary>
    public static long GetHash(ReadOnlySpan<char> key)
    {
        var hash = 7;
        foreach (var c in key) hash = ((hash ^ c) << 2) ^ 0x1A;
        return hash;
    }

    /// <summary>The name of a value type as messages show it.</summary>
    public static string GetNiceName(Type type) => type.IsGenericType
        ? $"{type.Name[..type.Name.IndexOf('`')]}<{string.Join(",", type.GetGenericArguments().Select(GetNiceName))}>"
        : type.Name;

    /// <summary>The framework and everything that is built on it: where record types are declared.</summary>
    public static IEnumerable<Assembly> DependantAssemblies
    {
        get
        {
            var framework = typeof(DirtyDataUtils).Assembly;
            var name = framework.GetName().Name;
            return AppDomain.CurrentDomain.GetAssemblies()
                .Where(assembly => assembly.GetReferencedAssemblies().Any(reference => reference.Name == name))
                .Append(framework);
        }
    }
}
