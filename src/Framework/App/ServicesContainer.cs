using System.Diagnostics.CodeAnalysis;

namespace Grellix.Framework;

/// <summary>All services, each under exactly one type.</summary>
public sealed class ServicesContainer
{
    readonly OrderedDictionary<Type, object> instances = [];
    readonly List<Func<Type, object?>> builders = [];

    public void Register(Type type, object service)
    {
        ArgumentNullException.ThrowIfNull(service);
        if (!instances.TryAdd(type, service)) throw new ServiceAlreadyRegisteredException(type);
    }

    /// <summary>Adds a maker for a whole family of types. It returns nothing for those that it doesn't serve.</summary>
    public void RegisterBuilder(Func<Type, object?> builder) => builders.Add(builder);

    public object Get(Type type) => Find(type) ?? throw new ServiceNotRegisteredException(type);

    public T Get<T>() where T : class => (T)Get(typeof(T));

    /// <summary>For those who can do without it.</summary>
    public bool TryGet<T>([NotNullWhen(true)] out T? service) where T : class
    {
        service = (T?)Find(typeof(T));
        return service is not null;
    }

    /// <summary>All services that are a <typeparamref name="T"/>, in the order in which they came.</summary>
    public IEnumerable<T> OfType<T>()
    {
        // By index: initialising one service may bring in others.
        for (var i = 0; i < instances.Count; i++)
            if (instances.GetAt(i).Value is T service)
                yield return service;
    }

    object? Find(Type type)
    {
        if (instances.TryGetValue(type, out var service)) return service;
        foreach (var builder in builders)
        {
            if (builder(type) is not { } built) continue;
            instances.TryAdd(type, built); // the builder may have come across the type itself
            return built;
        }

        return null;
    }
}

public sealed class ServiceAlreadyRegisteredException(Type type) : Exception($"Service of type '{type.FullName}' already registered");

public sealed class ServiceNotRegisteredException(Type type) : Exception($"Service of type '{type.FullName}' not registered");

/// <summary>On a field: filled with the service of its type when the object is made by injection.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class InjectAttribute : Attribute;
