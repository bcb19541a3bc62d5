using System.Reflection;

namespace Grellix.Framework;

/// <summary>Makes every system of the game. Which of them run, and in which order, is decided elsewhere.</summary>
public sealed class EcsSystemsBinderModule(IReadOnlyList<Assembly> assemblies, World world) : IScriptableModule, IScriptableModuleWithPriority
{
    public string Name => "Handlers";

    public int Priority => ScriptableModulePriority.LATE;

    public void Setup(ScriptableModule.ModuleSetup module) => module.Provides<SystemsBinderModuleMarker>();

    public async Task Install(ScriptableModule.Resolver resolver)
    {
        resolver.Register<SystemsBinderModuleMarker>().To(new SystemsBinderModuleMarker());
        var left = assemblies.SelectMany(CodeScan.ClassesOf<GameSystem>).ToHashSet();
        foreach (var type in left.ToArray()) await Bind(type);

        // A system that another one asks for is made first.
        async Task Bind(Type type)
        {
            if (!left.Remove(type)) return;
            foreach (var needed in Injection.ServicesOf(type))
                if (needed.IsSubclassOf(typeof(GameSystem)))
                    await Bind(needed);
            world.Register((GameSystem)await resolver.CreateInstanceInternalAsync(type));
        }
    }
}

/// <summary>Whoever gets this knows that all systems exist.</summary>
public sealed class SystemsBinderModuleMarker;
