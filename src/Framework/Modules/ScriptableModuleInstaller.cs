
/*
 * Takes the start from a list of modules to a filled container. Install first runs Setup on all
 * modules, so that each provider is known before anything is requested, and then works through the
 * pending modules in order. While a module installs, its resolver calls back into
 * InstallModuleForProvideTypeAsync, which installs the provider inside the running install. A
 * module thus moves from pending to installing to installed, and these lists serve the progress,
 * the detection of circles and the report of slow starts. Modules that finish later are awaited at
 * the end.
 */
namespace Grellix.Framework;

/// <summary>Installs the modules: by priority, but whoever is asked for on the way installs at once.</summary>
public sealed class ScriptableModuleInstaller(IReadOnlyList<IScriptableModule> modules, Action<float> progress, ServicesContainer container)
{
    const float SLOW_START_DURATION_SECONDS = 60;
    /// <summary>
    /// Measured on Clock.RealTime. Modules install back to back until this much has passed, then
    /// the loop lets a frame go by.
    /// </summary>
    const double FrameBudget = 0.015;

    /// <summary>
    /// A copy, so later changes to the caller's list have no effect here.
    /// </summary>
    readonly List<IScriptableModule> modules = [.. modules];
    /// <summary>
    /// A module stands in one of these at most. The installing list keeps the order of nesting: the
    /// last one is what those before it wait for.
    /// </summary>
    readonly List<IScriptableModule> pendingModules = [], installingModules = [], installedModules = [];
    readonly Dictionary<Type, IScriptableModule> providedTypeToModule = [];
    /// <summary>
    /// The same declarations as above, turned round for the check after each install.
    /// </summary>
    readonly Dictionary<IScriptableModule, List<Type>> moduleToProvidedType = [];
    readonly List<(Func<Type, bool> Filter, IScriptableModule Module)> dynamicTypeProviders = [];
    /// <summary>
    /// What was really registered, as opposed to merely declared. Types served by RegisterDynamic
    /// don't appear here.
    /// </summary>
    readonly HashSet<Type> registeredTypes = [];

    public static Task Install(IEnumerable<IScriptableModule> modules, string platform, Action<float> progress, ServicesContainer container)
    {
        var chosen = modules.Where(module => module.IsPlatformSupported(platform)).OrderBy(ScriptableModulePriority.GetPriority); // a stable order
        return new ScriptableModuleInstaller([.. chosen], progress, container).Install();
    }

    public async Task Install()
    {
        if (installedModules.Count > 0) throw new ScriptableModuleInstallException("Install already started");
        // The loop below would never report progress for an empty list, so the full value is sent
        // here.
        if (modules.Count == 0)
        {
            progress(1);
            return;
        }

        // Not awaited, since it would hold up the start for its whole first waiting time. It runs
        // beside the installs.
        _ = CheckSlowStart();

        using (DebugTimer.Create("install_modules", "__setup_phase_total"))
        {
            foreach (var module in modules)
            {
                // The entry must exist before Setup, because Provides adds to this list. A module
                // that is listed twice fails here on the duplicate key.
                moduleToProvidedType.Add(module, []);
                using (DebugTimer.Create("module_setup", module.Name)) module.Setup(new ScriptableModule.ModuleSetup(this, module));
            }
        }

        await Wait.NextFrame();

        pendingModules.AddRange(modules);
        var frameStart = Clock.RealTime;
        while (pendingModules.Count > 0)
        {
            // Takes the first one anew each round, because an install removes its own module and
            // those it pulled in. If the first of 10 modules needs two others, the next progress
            // is 3 / 10 = 0.3.
            await InstallModuleAsync(pendingModules[0]);
            progress((float)installedModules.Count / modules.Count);
            if (Clock.RealTime - frameStart < FrameBudget) continue;
            await Wait.NextFrame();
            frameStart = Clock.RealTime;
        }

        // An empty pending list shows only that each module was begun. One counts as installed
        // after its checks have passed.
        if (installedModules.Count != modules.Count)
            throw new ScriptableModuleInstallException($"Some modules not installed due unknown error: {installedModules.Count} of {modules.Count}");

        using (DebugTimer.Create("install_modules", "__wait_for_completion_total"))
        {
            // Progress already stands at 1 here. The waits follow one another in the order of
            // installation.
            foreach (var module in installedModules)
            {
                if (module is not ICompletableModule completable) continue;
                using (DebugTimer.Create("module_wait_completion", module.Name)) await completable.WaitForCompletionAsync();
            }
        }
    }

    internal void RegisterTypeProvider(Type providedType, IScriptableModule module)
    {
        // A type has one provider. Even the same module can't declare it twice.
        if (providedTypeToModule.TryGetValue(providedType, out var earlier))
            throw new ScriptableModuleInstallException($"Type '{providedType.FullName}' cannot be provided by '{module.Name}' because it already provided by '{earlier.Name}'");
        providedTypeToModule.Add(providedType, module);
        moduleToProvidedType[module].Add(providedType);
    }

    internal void RegisterDynamicTypeProvider(Func<Type, bool> providedTypeFilter, IScriptableModule module) =>
        dynamicTypeProviders.Add((providedTypeFilter, module));

    internal void RegisterType(Type providedType, IScriptableModule module)
    {
        // For a type that nobody declared outright, the module must be the first whose filter
        // accepts it.
        if (FindProvider(providedType) != module)
            throw new ScriptableModuleInstallException($"Module '{module.Name}' cannot register type '{providedType.FullName}' because module not declared as provider for that type");
        registeredTypes.Add(providedType);
    }

    internal async Task InstallModuleForProvideTypeAsync(Type providedType, IScriptableModule resolverModule)
    {
        if (providedTypeToModule.TryGetValue(providedType, out var provider))
        {
            if (provider != resolverModule) await InstallModuleAsync(provider);
            // Catches circles. If A asks B and B asks A, the second call for A returns at once
            // because A is still installing. Should A have registered the type before it asked B,
            // the request succeeds; otherwise this throws and the message shows A → B → A.
            if (!registeredTypes.Contains(providedType))
                throw new ScriptableModuleInstallException($"Type '{providedType.FullName}' not registered. Possible due to module circular dependency{CircleOf(provider)}");
        }
        else if (FindProvider(providedType) is { } dynamicProvider)
        {
            await InstallModuleAsync(dynamicProvider);
        }
        else
        {
            throw new ScriptableModuleInstallException($"No provider found for '{providedType}' in module '{resolverModule.Name}'");
        }
    }

    internal Task WaitForModuleInstall(Type moduleType) =>
        InstallModuleAsync(modules.Find(module => module.GetType() == moduleType)
            ?? throw new ScriptableModuleInstallException($"Module '{moduleType.Name}' cannot be awaited because it does not exist"));

    /// <summary>Modules install within each other, so those that ask for each other stand in a row.</summary>
    string CircleOf(IScriptableModule provider) => installingModules.IndexOf(provider) is >= 0 and var start
        ? $": {string.Join(" → ", installingModules[start..].Append(provider).Select(static module => module.Name))}"
        : "";

    IScriptableModule? FindProvider(Type type)
    {
        // Outright declarations win over filters, and among filters the one declared first wins.
        if (providedTypeToModule.TryGetValue(type, out var provider)) return provider;
        foreach (var (filter, module) in dynamicTypeProviders)
            if (filter(type))
                return module;
        return null;
    }

    async Task InstallModuleAsync(IScriptableModule module)
    {
        // Remove both tests and claims the module before any await, so a second request can't
        // start it again. An installed module returns silently, one still installing logs an
        // error, and the caller has to check whether its type is there.
        if (!pendingModules.Remove(module))
        {
            if (installingModules.Contains(module)) Log.Error($"[Install] Parallel module installation does not supported: {module.Name}");
            return;
        }

        installingModules.Add(module);
        using (var resolver = new ScriptableModule.Resolver(this, module, container))
        {
            Log.Information($"Module {module.Name} Install");
            await module.Install(resolver);
        }

        installingModules.Remove(module);
        using (DebugTimer.Create("module_post_install", module.Name))
        {
            // Covers types declared with Provides. Dynamic filters name no types, so there is
            // nothing to check for them.
            foreach (var type in moduleToProvidedType[module])
                if (!registeredTypes.Contains(type))
                    throw new ScriptableModuleInstallException($"Module '{module.Name}' declared as '{type.FullName}' provider but not register '{type.FullName}' instance during Install phase");
        }

        installedModules.Add(module);
    }

    /// <summary>Tells the developers which modules hang, once a minute.</summary>
    async Task CheckSlowStart()
    {
        while (true)
        {
            Log.Information("CheckSlowStart: starting timer");
            await Wait.Seconds(SLOW_START_DURATION_SECONDS);
            if (pendingModules.Count == 0 && installingModules.Count == 0)
            {
                Log.Information("CheckSlowStart: all modules loaded within time limit");
                return;
            }

            // Lists those that are under way, not those still pending. In [A, B], A is usually
            // waiting for B, so the last name is the first place to look.
            var unfinished = $"[{string.Join(", ", installingModules.Select(module => module.Name))}]";
            Log.Error($"CheckSlowStart: Slow modules: {unfinished}");
            // Reads the container directly, without a resolver, so the check never sets off an
            // install. Without analytics the watch ends here.
            if (!container.TryGet<IPylonAnalytics>(out var analytics))
            {
                Log.Error("CheckSlowStart: IPylonAnalytics unavailable");
                return;
            }

            analytics.LogEvent("boot_modules_slow", new Dictionary<string, object> { ["unfinished_modules"] = unfinished });
        }
    }
}

/// <summary>
/// Reports broken rules of declaring, requesting and registering. When this happens while an object
/// is made by injection, it arrives as the cause inside a ScriptableModuleTypeResolveException.
/// </summary>
public sealed class ScriptableModuleInstallException(string message) : Exception(message);
