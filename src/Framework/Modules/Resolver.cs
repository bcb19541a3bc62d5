/*
 * Gives a module, during its install, the services of others and a way to register its own. Each
 * request passes through GetInternal, which has the installer install the provider and then reads
 * the shared container. Each registration of a type passes through RegisterInternal, where the
 * installer checks the declaration before the container takes the object. Objects and factories
 * are built from these requests: constructor parameters are resolved first, then the marked
 * fields, one by one. The installer makes one resolver for each module and disposes it when that
 * module's Install ends.
 */
using System.Diagnostics;
using System.Reflection;

namespace Grellix.Framework;

public abstract partial class ScriptableModule
{
    /// <summary>What a module works with while it installs. One request after the other: never two at a time.</summary>
    public sealed class Resolver : IDisposable
    {
        readonly ScriptableModuleInstaller installer;
        readonly IScriptableModule module;
        readonly ServicesContainer container;
        /// <summary>
        /// Adds up the time spent waiting in GetInternal. Start and Stop aren't counted per
        /// request, so with two requests at a time the first to finish would stop the watch for
        /// both.
        /// </summary>
        readonly Stopwatch dependencyWaitStopwatch = new();
        DebugTimer debugTimer;

        internal Resolver(ScriptableModuleInstaller installer, IScriptableModule module, ServicesContainer container)
        {
            this.installer = installer;
            this.module = module;
            this.container = container;
            debugTimer = DebugTimer.Create("module_install", module.Name);
        }

        /// <summary>The service of this type, once its provider has installed.</summary>
        public async Task<T> Get<T>() where T : class => (T)await GetInternal(typeof(T));

        /// <summary>
        /// Registers nothing by itself. The type stays unregistered until To or ToAsync is called
        /// on the result.
        /// </summary>
        public ResolverRegistrationBuilder<T> Register<T>() where T : class => new(this);

        /// <summary>Registers a maker of new objects as <c>Func&lt;T1, T2, TResult&gt;</c>.</summary>
        public async Task RegisterFactory<T1, T2, TResult>() where TResult : class =>
            RegisterInternal(typeof(Func<T1, T2, TResult>), await CreateFactoryInternalAsync<T1, T2, TResult>(typeof(TResult)));

        /// <summary>Serves a whole family of types. The maker returns nothing for those that it doesn't serve.</summary>
        public void RegisterDynamic(Func<Type, object?> func) => container.RegisterBuilder(func);

        /// <summary>Makes an object by injection and registers it nowhere.</summary>
        public async Task<T> CreateInstance<T>() where T : class => (T)await CreateInstanceInternalAsync(typeof(T));

        /// <summary>The same for a class that was found by scanning.</summary>
        public async Task<T> CreateInstance<T>(Type type) where T : class => (T)await CreateInstanceInternalAsync(type);

        /// <summary>The same with a value for all constructor parameters of its type.</summary>
        public async Task<T> CreateInstance<T, TArg1>(TArg1 arg1) where T : class where TArg1 : notnull =>
            (T)await CreateInstanceInternalAsync(typeof(T), arg1);

        /// <summary>
        /// Orders this module after another without asking for a service. The module is matched by
        /// its exact class, so a base class or interface finds nothing and throws. The wait counts
        /// as this module's own install time, since the timer isn't paused.
        /// </summary>
        public Task WaitForModuleInstall<TModule>() where TModule : IScriptableModule => installer.WaitForModuleInstall(typeof(TModule));

        public void Dispose()
        {
            debugTimer.Dispose();
            if (dependencyWaitStopwatch.ElapsedMilliseconds > 0)
                Log.Information($"[DT] module_install_dep_wait/{module.Name} total {dependencyWaitStopwatch.ElapsedMilliseconds} ms");
        }

        /// <summary>
        /// Also serves types that this module declared itself, provided that they were registered
        /// earlier in the same Install.
        /// </summary>
        internal async Task<object> GetInternal(Type type)
        {
            // The timer rests while other modules install, so a slow dependency shows up in the
            // wait total and not as this module's own work.
            debugTimer.Pause();
            dependencyWaitStopwatch.Start();
            await installer.InstallModuleForProvideTypeAsync(type, module);
            dependencyWaitStopwatch.Stop();
            debugTimer.Resume();
            return container.Get(type);
        }

        internal void RegisterInternal(Type type, object? instance)
        {
            // Must come before the container call: it throws if this module isn't the provider,
            // and then the container stays untouched.
            installer.RegisterType(type, module);
            container.Register(type, instance!);
        }

        internal async Task<object> CreateInstanceInternalAsync(Type type)
        {
            try
            {
                var arguments = await ResolveConstructorParameters(type);
                return CreateAndInjectInstance(type, arguments, await ResolveFields(type));
            }
            catch (Exception exception)
            {
                // Wrapping happens at each level. If A needs a service of B and B fails to make
                // it, A's exception holds B's, and the innermost one is the real cause.
                throw NotResolved(type, exception);
            }
        }

        internal async Task<object> CreateInstanceInternalAsync<T1>(Type type, T1 value) where T1 : notnull
        {
            try
            {
                // T1 as written at the call decides, not the class of the value. With T1 = string,
                // a constructor (string a, IFoo b, string c) gets the value for a and c, and only
                // IFoo is looked up.
                var arguments = await ResolveConstructorParameters(type, typeof(T1));
                for (var i = 0; i < arguments.Length; i++)
                    if (arguments[i] is InjectValuePlaceholder)
                        arguments[i] = value;
                return CreateAndInjectInstance(type, arguments, await ResolveFields(type));
            }
            catch (Exception exception)
            {
                throw NotResolved(type, exception);
            }
        }

        /// <summary>
        /// Looks up the services once and compiles them into the delegate, so later calls need
        /// neither the resolver nor the container.
        /// </summary>
        internal async Task<Func<TResult>> CreateFactoryInternalAsync<TResult>(Type type)
        {
            var arguments = await ResolveConstructorParameters(type);
            return (Func<TResult>)Injection.CompileFactory(typeof(Func<TResult>), type, arguments, await ResolveFields(type));
        }

        /// <summary>
        /// The delegate's two parameters fill the constructor parameters of types T1 and T2. The
        /// two must differ: the compiled code finds its argument by type, so with equal types both
        /// would get the first.
        /// </summary>
        internal async Task<Func<T1, T2, TResult>> CreateFactoryInternalAsync<T1, T2, TResult>(Type type)
        {
            var arguments = await ResolveConstructorParameters(type, typeof(T1), typeof(T2));
            return (Func<T1, T2, TResult>)Injection.CompileFactory(typeof(Func<T1, T2, TResult>), type, arguments, await ResolveFields(type));
        }

        /// <summary>
        /// Returns one entry for each constructor parameter, in their order, because both Invoke
        /// and CompileFactory match them by position.
        /// </summary>
        async Task<object[]> ResolveConstructorParameters(Type type, params Type[] placeholderParameterTypes)
        {
            var parameters = Injection.ConstructorOf(type).GetParameters();
            var arguments = new object[parameters.Length];
            for (var i = 0; i < parameters.Length; i++)
            {
                var parameterType = parameters[i].ParameterType;
                // Checked before the lookup, so a type that the caller supplies needs no provider.
                if (placeholderParameterTypes.Contains(parameterType))
                {
                    arguments[i] = new InjectValuePlaceholder(parameterType);
                    continue;
                }

                try
                {
                    arguments[i] = await GetInternal(parameterType);
                }
                catch
                {
                    // Names the parameter here, as the exception that wraps this one tells only
                    // the type and the module.
                    Log.Error($"Failed to construct ctor of type '{type.Name} in parameter: {parameters[i].Name}'");
                    throw;
                }
            }

            return arguments;
        }

        /// <summary>
        /// Keeps each value next to its field, so that setting them by reflection and compiling
        /// them into a factory can share the result.
        /// </summary>
        async Task<IReadOnlyList<(FieldInfo Field, object Value)>> ResolveFields(Type type)
        {
            var fields = Injection.FieldsOf(type);
            if (fields.Count == 0) return [];
            var values = new (FieldInfo, object)[fields.Count];
            for (var i = 0; i < values.Length; i++) values[i] = (fields[i], await GetInternal(fields[i].FieldType));
            return values;
        }

        static object CreateAndInjectInstance(Type type, object[] arguments, IReadOnlyList<(FieldInfo Field, object Value)> fields)
        {
            // With DoNotWrapExceptions an error in the constructor arrives as itself and not
            // inside a TargetInvocationException.
            var instance = Injection.ConstructorOf(type).Invoke(BindingFlags.DoNotWrapExceptions, null, arguments, null);
            // Fields are set after the constructor has returned, so a constructor can't use
            // injected fields yet.
            foreach (var (field, value) in fields) field.SetValue(instance, value);
            return instance;
        }

        ScriptableModuleTypeResolveException NotResolved(Type type, Exception cause) =>
            new($"Failed to resolve instance of '{type.Name}' in module '{module.Name}'", cause);
    }

    /// <summary>A registration that still needs its object.</summary>
    public readonly struct ResolverRegistrationBuilder<T>(Resolver resolver) where T : class
    {
        public void To(T instance) => resolver.RegisterInternal(typeof(T), instance);

        /// <summary>Makes the service by injection. Only <typeparamref name="T"/> will find it.</summary>
        public async Task<TImpl> ToAsync<TImpl>() where TImpl : class, T
        {
            // The object is complete before it is registered, so it can't ask for T itself on the
            // way: that request would fail as not registered.
            var instance = await resolver.CreateInstance<TImpl>();
            resolver.RegisterInternal(typeof(T), instance);
            return instance;
        }

        /// <summary>The same with a value for all constructor parameters of its type.</summary>
        public async Task<TImpl> ToAsync<TImpl, T1>(T1 arg1) where TImpl : class, T where T1 : notnull
        {
            var instance = await resolver.CreateInstance<TImpl, T1>(arg1);
            resolver.RegisterInternal(typeof(T), instance);
            return instance;
        }
    }
}
