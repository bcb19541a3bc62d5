using System.Collections.Concurrent;
using System.Reflection;

namespace Grellix.Engine;

/// <summary>The classes that content files can name, and those that extend the reader: all in this assembly and in those that refer to it.</summary>
static class ContentClasses
{
    static readonly Lazy<List<Type>> all = new(static () => [.. Scan()]);
    static readonly Lazy<ILookup<string, Type>> byName = new(static () => all.Value.ToLookup(static type => type.Name));
    static readonly Lazy<ILookup<Type, Type>> byGenericBase = new(static () =>
        all.Value.SelectMany(static type => GenericBasesOf(type).Select(basis => (Basis: basis, Type: type))).ToLookup(static pair => pair.Basis, static pair => pair.Type));
    static readonly ConcurrentDictionary<(string, Type), Type?> found = new();
    static readonly ConcurrentDictionary<Type, object?> single = new();

    /// <summary>The class of this name that is or derives from another one.</summary>
    public static Type? Find(string name, Type kind) => found.GetOrAdd((name, kind), static key =>
    {
        var fitting = byName.Value[key.Item1].Where(key.Item2.IsAssignableFrom).Where(CanBeMade).ToList();
        return fitting.Count < 2 ? fitting.FirstOrDefault()
            : throw new InvalidOperationException($"The element '{key.Item1}' could be {string.Join(" or ", fitting.Select(static type => type.FullName))}");
    });

    /// <summary>An object of the class that is derived from this generic one, always the same, or none.</summary>
    public static object? MakeOne(Type genericBase) => single.GetOrAdd(genericBase, static genericBase =>
        byGenericBase.Value[genericBase].FirstOrDefault(CanBeMade) is { } type ? Activator.CreateInstance(type, true) : null);

    /// <summary>An object of each class that derives from T.</summary>
    public static List<T> MakeAll<T>() => [.. TypesOf<T>().Select(static type => (T)Activator.CreateInstance(type, true)!)];

    /// <summary>All classes that derive from T, always in the same order.</summary>
    public static IEnumerable<Type> TypesOf<T>() => all.Value.Where(typeof(T).IsAssignableFrom).Where(CanBeMade).OrderBy(static type => type.FullName, StringComparer.Ordinal);

    static IEnumerable<Type> GenericBasesOf(Type type)
    {
        for (var basis = type.BaseType; basis is not null; basis = basis.BaseType)
            if (basis.IsGenericType) yield return basis;
    }

    static IEnumerable<Type> Scan() => CodeAssemblies.All.SelectMany(static assembly => assembly.GetTypes())
        .Where(static type => !type.IsAbstract && !type.IsEnum && !type.ContainsGenericParameters && type.Name[0] != '<');

    static bool CanBeMade(Type type) =>
        type.IsValueType || type.GetConstructor(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic, Type.EmptyTypes) is not null;
}
