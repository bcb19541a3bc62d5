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
            .Where(type => type is { IsClass: true, IsAbstract: false, IsGenericTypeDefinition: false } && !type.IsDefined(typeof(LaterAttribute), inherit: false))
            .OrderBy(type => type.FullName, StringComparer.Ordinal),
    ]);

    public static IEnumerable<Type> ClassesOf<TBase>(Assembly assembly) => ClassesOf(assembly).Where(typeof(TBase).IsAssignableFrom);

    /// <summary>What a class implements of two contracts, one without and one with a result.</summary>
    public static IEnumerable<Type> ContractsOf(Type type, Type plain, Type withResult) =>
        type.GetInterfaces().Where(contract => contract.IsGenericType
            && (contract.GetGenericTypeDefinition() == plain || contract.GetGenericTypeDefinition() == withResult));
}
