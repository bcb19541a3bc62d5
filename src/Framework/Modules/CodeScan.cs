using System.Collections.Concurrent;
using System.Reflection;

namespace Grellix.Framework;

/// <summary>Finds classes by what they are. Each assembly is read once.</summary>
static class CodeScan
{
    static readonly ConcurrentDictionary<Assembly, Type[]> classes = [];

    /// <summary>All classes that can be made, in the order of their full names, so that every start is the same.</summary>
    public static IReadOnlyList<Type> ClassesOf(Assembly assembly) => classes.GetOrAdd(assembly, static assembly =>
    [
        .. assembly.GetTypes()
            .Where(type => type is { IsClass: true, IsAbstract: false, IsGenericTypeDefinition: false } && !type.IsDefined(typeof(MadeByHandAttribute), inherit: false))
            .OrderBy(type => type.FullName, StringComparer.Ordinal),
    ]);

    public static IEnumerable<Type> ClassesOf<TBase>(Assembly assembly) => ClassesOf(assembly).Where(typeof(TBase).IsAssignableFrom);

    /// <summary>Classes and structs. Of two with one name the first counts.</summary>
    public static Dictionary<string, Type> TypesByName(Assembly assembly)
    {
        var found = new Dictionary<string, Type>();
        foreach (var type in assembly.GetTypes())
            if (!type.IsAbstract && !type.IsNested && !type.IsGenericTypeDefinition)
                found.TryAdd(type.Name, type);
        return found;
    }

    /// <summary>What a class implements of two contracts, one without and one with a result.</summary>
    public static IEnumerable<Type> ContractsOf(Type type, Type plain, Type withResult) =>
        type.GetInterfaces().Where(contract => contract.IsGenericType
            && (contract.GetGenericTypeDefinition() == plain || contract.GetGenericTypeDefinition() == withResult));
}
