using System.Collections.Concurrent;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Grellix.Engine;

/// <summary>The classes that content files can name, and those that extend the reader: all in this assembly and in those that refer to it.</summary>
static class ContentClasses
{
    static readonly Lazy<ILookup<string, Type>> byName = new(static () => Scan().ToLookup(static type => type.Name));
    static readonly ConcurrentDictionary<(string, Type), Type?> found = new();
    static readonly ConcurrentDictionary<Type, object?> single = new();

    public static IEnumerable<Type> All => byName.Value.SelectMany(static types => types);

    /// <summary>The class of this name that is or derives from another one.</summary>
    public static Type? Find(string name, Type kind) => found.GetOrAdd((name, kind), static key =>
    {
        var fitting = byName.Value[key.Item1].Where(key.Item2.IsAssignableFrom).ToList();
        return fitting.Count < 2 ? fitting.FirstOrDefault()
            : throw new InvalidOperationException($"The element '{key.Item1}' could be {string.Join(" or ", fitting.Select(static type => type.FullName))}");
    });

    /// <summary>An object of the class that derives from T, always the same, or none.</summary>
    public static T? MakeOne<T>() where T : class => (T?)MakeOne(typeof(T));

    public static object? MakeOne(Type kind) => single.GetOrAdd(kind, static kind =>
        All.FirstOrDefault(kind.IsAssignableFrom) is { } type ? Activator.CreateInstance(type, true) : null);

    /// <summary>An object of each class that derives from T.</summary>
    public static List<T> MakeAll<T>() =>
        [.. All.Where(typeof(T).IsAssignableFrom).OrderBy(static type => type.FullName, StringComparer.Ordinal).Select(static type => (T)Activator.CreateInstance(type, true)!)];

    static IEnumerable<Type> Scan()
    {
        var engine = typeof(ContentClasses).Assembly;
        var name = engine.GetName().Name;
        var seen = new HashSet<string>();
        var open = new Queue<Assembly>(AppDomain.CurrentDomain.GetAssemblies());
        if (Assembly.GetEntryAssembly() is { } entry) open.Enqueue(entry);
        while (open.TryDequeue(out var assembly))
        {
            if (!seen.Add(assembly.FullName!)) continue;
            var references = assembly.GetReferencedAssemblies();
            if (assembly != engine && !references.Any(reference => reference.Name == name)) continue;

            foreach (var type in assembly.GetTypes())
                if (IsUsable(type)) yield return type;
            if (assembly == engine) continue;
            foreach (var reference in references)
                if (File.Exists(Path.Combine(AppContext.BaseDirectory, reference.Name + ".dll"))) open.Enqueue(Assembly.Load(reference));
        }
    }

    static bool IsUsable(Type type) =>
        !type.IsAbstract && !type.ContainsGenericParameters && !type.IsEnum
        && (type.IsValueType || type.GetConstructor(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic, Type.EmptyTypes) is not null)
        && !type.IsDefined(typeof(CompilerGeneratedAttribute))
        && !type.CustomAttributes.Any(static attribute => attribute.AttributeType.Name == "LaterAttribute"); // its parts are still missing
}
