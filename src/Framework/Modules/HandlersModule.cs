/*
 * Binds command handlers, flow runners and widget states from the given assemblies, and holds the
 * resolver extensions that do it. Install first waits for the systems, then passes over the
 * assemblies one by one. Handlers and runners are made right away by injection and handed to
 * App.Current, while for widget states a compiled factory goes to the shared StateProvider. The
 * last class is a pair for keyed models: a module calls ProvidesKeyedModel in Setup and
 * RegisterKeyedModel in Install, and both must name the same types.
 */
using System.Reflection;

namespace Grellix.Framework;

/// <summary>Finds and makes all command handlers and flow runners, once all systems exist.</summary>
public sealed class HandlersModule(IReadOnlyList<Assembly> assemblies) : IScriptableModule, IScriptableModuleWithPriority
{
    /// <summary>
    /// EcsSystemsBinderModule bears the same name, so log lines and timers show two modules called
    /// Handlers.
    /// </summary>
    public string Name => "Handlers";

    public int Priority => ScriptableModulePriority.LATE;

    /// <summary>
    /// Nothing is declared because the results go to App.Current and StateProvider. A call to
    /// Register in Install would therefore throw.
    /// </summary>
    public void Setup(ScriptableModule.ModuleSetup module)
    {
    }

    public async Task Install(ScriptableModule.Resolver resolver)
    {
        // The marker itself is dropped; asking for it is what counts. Both modules have priority
        // LATE, so only this request makes the systems install first, whatever their order in the
        // list.
        await resolver.Get<SystemsBinderModuleMarker>();
        StateProvider.Shared.Clear(); // those of an earlier start on this thread
        foreach (var assembly in assemblies)
        {
            await resolver.BindAllCommandHandlersInAssembly(assembly);
            await resolver.BindAllFlowRunnersInAssembly(assembly);
            await resolver.BindAllWidgetStatesInAssembly(assembly, StateProvider.Shared);
        }
    }
}

public static class AppResolverExtensionForApp
{
    /// <summary>A class that handles several commands gets an object for each. Of two handlers of one command the later stays.</summary>
    public static async Task BindAllCommandHandlersInAssembly(this ScriptableModule.Resolver resolver, Assembly assembly)
    {
        foreach (var type in CodeScan.ClassesOf<ICommandHandlerBase>(assembly))
        {
            foreach (var contract in CodeScan.ContractsOf(type, typeof(ICommandHandler<>), typeof(ICommandHandler<,>)))
            {
                var handler = (ICommandHandlerBase)await resolver.CreateInstanceInternalAsync(type);
                // A contract with two type arguments, such as ICommandHandler<A, R>, matches the
                // pattern and is registered with its result type. ICommandHandler<A> has one, so
                // it goes in by its command alone.
                if (contract.GetGenericArguments() is [var command, var result]) App.Current.RegisterCommandHandler(command, result, handler);
                else App.Current.RegisterCommandHandler(contract.GetGenericArguments()[0], handler);
            }
        }
    }

    /// <summary>
    /// Follows the same pattern as the command handlers: a class with two flow contracts is made
    /// twice, so its two runners share no instance fields.
    /// </summary>
    public static async Task BindAllFlowRunnersInAssembly(this ScriptableModule.Resolver resolver, Assembly assembly)
    {
        foreach (var type in CodeScan.ClassesOf<IFlowRunnerBase>(assembly))
        {
            foreach (var contract in CodeScan.ContractsOf(type, typeof(IFlowRunner<>), typeof(IFlowRunner<,>)))
            {
                var runner = (IFlowRunnerBase)await resolver.CreateInstanceInternalAsync(type);
                if (contract.GetGenericArguments() is [var flow, var result]) App.Current.RegisterFlowRunner(flow, result, runner);
                else App.Current.RegisterFlowRunner(contract.GetGenericArguments()[0], runner);
            }
        }
    }
}

public static class AppResolverExtensionForStateProvider
{
    /// <summary>The states of widgets. What they ask for is looked up once, here.</summary>
    public static async Task BindAllWidgetStatesInAssembly(this ScriptableModule.Resolver resolver, Assembly assembly, StateProvider stateProvider)
    {
        // Each factory call makes a new state but hands it the services found now. A class without
        // a widget is skipped.
        foreach (var type in CodeScan.ClassesOf<WidgetState>(assembly))
            if (WidgetOf(type) is { } widget)
                stateProvider.Register(widget, await resolver.CreateFactoryInternalAsync<WidgetState>(type));
    }

    /// <summary>The widget whose state this is.</summary>
    internal static Type? WidgetOf(Type? state)
    {
        // Climbs from the class to its bases. For class S : ViewState<W>, S itself isn't generic,
        // so the second round finds ViewState<W> and returns W.
        for (; state is not null; state = state.BaseType)
            if (state.IsGenericType && (state.GetGenericTypeDefinition() == typeof(ViewState<>) || state.GetGenericTypeDefinition() == typeof(BuildState<>)))
                return state.GetGenericArguments()[0];
        return null;
    }
}

/// <summary>Publishes a keyed model collection together with the maker of its models.</summary>
public static class AppResolverExtensionForModel
{
    public static void ProvidesKeyedModel<TDef, TData, TModel, TCollectionModel>(this ScriptableModule.ModuleSetup module)
        where TDef : class
        where TData : UdObject
        where TModel : Model<TDef, TData>
        where TCollectionModel : KeyedModelBase<TDef, TData, TModel>
    {
        module.ProvidesFactory<TDef, TData, TModel>();
        module.Provides<TCollectionModel>();
    }

    public static async Task RegisterKeyedModel<TDef, TData, TModel, TCollectionModel>(this ScriptableModule.Resolver resolver)
        where TDef : class
        where TData : UdObject
        where TModel : Model<TDef, TData>
        where TCollectionModel : KeyedModelBase<TDef, TData, TModel>
    {
        // The factory comes first: a collection that asks for this Func in its constructor gets it
        // from the same module, which works only once it is registered.
        await resolver.RegisterFactory<TDef, TData, TModel>();
        await resolver.Register<TCollectionModel>().ToAsync<TCollectionModel>();
    }
}
