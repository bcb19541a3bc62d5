/*
 * Hands the world, its parts and the application's lifetime to the resolver. Each module first
 * declares in Setup what it provides, then registers the matching objects in Install, so the two
 * lists must be changed together. SystemsGroupRegistration merely collects the installers, which
 * whoever holds it reads from ActionInstallers.
 */
namespace Grellix.Framework;

/// <summary>Publishes the world, and on request its event streams, component stores and systems.</summary>
public sealed class EcsModule(World world, IWorldRegistration worldRegistration) : IScriptableModule
{
    public string Name => "Ecs";

    public void Setup(ScriptableModule.ModuleSetup module)
    {
        module.Provides<World>();
        module.Provides<IWorldRegistration>();
        // Dynamic entries are matched by a test on the requested type, so a new event or component
        // type needs no line here.
        module.ProvidesDynamic(type => IsMadeOf(type, typeof(EventStream<>)));
        module.ProvidesDynamic(type => IsMadeOf(type, typeof(ComponentStore<>)));
        module.ProvidesDynamic(typeof(GameSystem).IsAssignableFrom);
    }

    public Task Install(ScriptableModule.Resolver resolver)
    {
        resolver.Register<World>().To(world);
        resolver.Register<IWorldRegistration>().To(worldRegistration);
        // Answers null for types that aren't its own. For EventStream<X> it takes X from the type
        // and asks the world for the events of X.
        resolver.RegisterDynamic(type => IsMadeOf(type, typeof(EventStream<>)) ? world.Events(type.GetGenericArguments()[0]) : null);
        resolver.RegisterDynamic(type => IsMadeOf(type, typeof(ComponentStore<>)) ? world.Store(type.GetGenericArguments()[0]) : null);
        resolver.RegisterDynamic(type => type.IsSubclassOf(typeof(GameSystem)) ? world.System(type) : null);
        return Task.CompletedTask;
    }

    /// <summary>
    /// Compares the open generic type, so EventStream&lt;X&gt; matches for every X, but a class
    /// derived from it doesn't.
    /// </summary>
    static bool IsMadeOf(Type type, Type open) => type.IsGenericType && type.GetGenericTypeDefinition() == open;
}

/// <summary>Takes those who put systems into the world. They are asked at the end of the start.</summary>
public interface IWorldRegistration
{
    void RegisterInstaller(Action<SystemGroup> install);
}

public sealed class SystemsGroupRegistration : IWorldRegistration
{
    readonly List<Action<SystemGroup>> actionInstallers = [];

    /// <summary>
    /// A live view of the list: installers registered later show up in it too, in the order of
    /// their registration.
    /// </summary>
    public IReadOnlyList<Action<SystemGroup>> ActionInstallers => actionInstallers;

    public void RegisterInstaller(Action<SystemGroup> install) => actionInstallers.Add(install);
}

/// <summary>Publishes the lifetime of the application.</summary>
public sealed class LifetimeModule(Lifetime lifetime) : IScriptableModule
{
    public string Name => "Lifetime";

    public void Setup(ScriptableModule.ModuleSetup module) => module.Provides<Lifetime>();

    public Task Install(ScriptableModule.Resolver resolver)
    {
        resolver.Register<Lifetime>().To(lifetime);
        return Task.CompletedTask;
    }
}
