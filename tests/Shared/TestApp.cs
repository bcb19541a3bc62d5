using System.Collections.Concurrent;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Grellix.Tests;

/// <summary>An application for one test.</summary>
/// <remarks>
/// The saved game lives in memory. Handlers and runners are found by scanning and made, like all services and models, when
/// they are needed for the first time: a test provides only the definitions and services it cares about. The clock stands
/// still until the test turns frames, and random numbers are always the same.
/// </remarks>
public sealed class TestApp<TRoot> : IUserDataService, IDisposable where TRoot : UdObject
{
    readonly LifetimeController lifetime = new();
    readonly Assembly[] code;
    readonly Stack<Type> making = [];
    readonly List<Model> newModels = [];

    public TestApp(Func<UdArgs, TRoot> rootRecord, params Assembly[] code) : this(rootRecord, [0x80], code)
    {
    }

    /// <param name="rootRecord">Makes the root record of the saved game.</param>
    /// <param name="savedGame">What an earlier application left.</param>
    /// <param name="code">Code to scan besides the root record's own, the framework's and what lies between them.</param>
    public TestApp(Func<UdArgs, TRoot> rootRecord, byte[] savedGame, params Assembly[] code)
    {
        this.code = [.. code.Append(typeof(TRoot).Assembly).SelectMany(TestCode.WithFrameworkReferences).Distinct()];
        Frame.Turn(0); // from now on time moves by hand
        Clock.UtcNow = new DateTime(2024, 1, 31, 12, 0, 0, DateTimeKind.Utc);
        Chance.Seed(1);

        Saved = UdRoot.FromMemory(rootRecord, savedGame);
        App = new App("ANDROID_PROD") { MakeMissingHandler = contract => TestCode.HandlerOf(contract, this.code) is { } handler ? Get(handler) : null };
        App.SetUserDataService(this);
        App.Current = App;

        Provide(Lifetime);
        Provide(World.Default);
        Provide<IUserDataService>(this);
        App.Container.RegisterBuilder(Make);
    }

    public App App { get; }

    public UdRoot<TRoot> Saved { get; }

    public TRoot Data => Saved.Value;

    public Lifetime Lifetime => lifetime.Lifetime;

    /// <summary>How often the game was saved.</summary>
    public int Saves { get; private set; }

    UdRoot IUserDataService.Root => Saved;

    Task<bool> IUserDataService.Backup { get; } = Task.FromResult(false);

    /// <summary>Registers a service. The tables of a definition root can be asked for one by one, too.</summary>
    public void Provide<T>(T service) where T : class
    {
        App.Container.Register(typeof(T), service);
        foreach (var field in typeof(T).GetFields())
            if (TestCode.IsLookup(field.FieldType) && field.GetValue(service) is { } table)
                App.Container.Register(field.FieldType, table);
    }

    /// <summary>A service or model, made now if nobody asked for it before.</summary>
    public T Get<T>() where T : class => (T)Get(typeof(T));

    /// <summary>Makes all collections of models and all models of their own before anything runs, as the real start does.</summary>
    public void MakeModels()
    {
        making.Push(typeof(void));
        foreach (var type in code.SelectMany(CodeScan.ClassesOf<Model>).Where(type => !TestCode.IsPartOfCollection(type))) Get(type);
        making.Pop();
        InitializeNewModels();
    }

    /// <summary>Changes the saved game directly, to set a test up.</summary>
    public void Write(Action<TRoot> change)
    {
        using (Saved.BeginTransactionScope()) change(Data);
    }

    public void Execute<TCommand>(TCommand command) where TCommand : struct, ICommand
    {
        App.FindHandler<ICommandHandler<TCommand>>(); // new models can't initialise themselves inside a transaction
        App.FlowContext.Execute(command);
    }

    public TResult Execute<TCommand, TResult>(TCommand command, TResult _) where TCommand : struct, ICommand<TResult>
    {
        App.FindHandler<ICommandHandler<TCommand, TResult>>();
        return App.FlowContext.Execute(command, _);
    }

    void IUserDataService.SaveUserData() => Saves++;

    void IUserDataService.SaveInBackground() => Saves++;

    public void Dispose()
    {
        lifetime.End();
        World.Default.Dispose();
        if (ReferenceEquals(App.Current, App)) App.Current = null;
    }

    public object Get(Type type)
    {
        var service = App.Container.Get(type);
        if (making.Count == 0) InitializeNewModels();
        return service;
    }

    // As at the real start: all that was made together exists before the first is initialised.
    void InitializeNewModels()
    {
        for (var i = 0; i < newModels.Count; i++) newModels[i].Initialize();
        newModels.Clear();
    }

    object? Make(Type type)
    {
        if (typeof(UdObjectBase).IsAssignableFrom(type)) return TestCode.FindSaved(Data, type);
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(EventStream<>)) return World.Default.Events(type.GetGenericArguments()[0]);
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(ComponentStore<>)) return World.Default.Store(type.GetGenericArguments()[0]);
        if (TestCode.IsLookup(type)) return TestCode.EmptyLookup(type);
        if (type == typeof(LocalServices)) return new LocalServices("{}");
        if (type == typeof(IPylonKit)) return new TestPylonKit();
        if (type == typeof(IGameNotifications)) return new TestNotifications();
        if (type == typeof(IEventsProvider)) return new DummyEventsProvider([]);
        if (making.Contains(type)) throw new InvalidOperationException($"{type.Name} needs itself: {string.Join(" < ", making.Select(other => other.Name))}");

        making.Push(type);
        try
        {
            if (typeof(Delegate).IsAssignableFrom(type)) return MakeFactory(type);

            var implementation = type.IsAbstract ? FindImplementation(type) : type;
            if (implementation is null) return null;
            if (implementation != type) return Get(implementation);

            object[] arguments = [.. Injection.ConstructorOf(type).GetParameters().Select(parameter => Get(parameter.ParameterType))];
            var instance = Injection.ConstructorOf(type).Invoke(BindingFlags.DoNotWrapExceptions, null, arguments, null);
            foreach (var field in Injection.FieldsOf(type)) field.SetValue(instance, Get(field.FieldType));
            if (instance is Model model) newModels.Add(model);
            return instance;
        }
        finally
        {
            making.Pop();
        }
    }

    /// <summary>Where there is a dummy, a test doesn't want to wait for the real service.</summary>
    Type? FindImplementation(Type type)
    {
        var fitting = code.SelectMany(CodeScan.ClassesOf).Where(type.IsAssignableFrom).ToList();
        return fitting.Find(static one => one.Name.StartsWith("Dummy", StringComparison.Ordinal)) ?? fitting.SingleOrDefault();
    }

    object MakeFactory(Type type)
    {
        var signature = type.GetMethod("Invoke")!;
        var given = signature.GetParameters().Select(parameter => parameter.ParameterType).ToArray();
        var made = signature.ReturnType;
        object[] arguments = [.. Injection.ConstructorOf(made).GetParameters().Select(parameter =>
            given.Contains(parameter.ParameterType) ? new InjectValuePlaceholder(parameter.ParameterType) : Get(parameter.ParameterType))];
        return Injection.CompileFactory(type, made, arguments, [.. Injection.FieldsOf(made).Select(field => (field, Get(field.FieldType)))]);
    }
}

static class TestCode
{
    static readonly ConcurrentDictionary<(Type Contract, Assembly Code), Type?> handlers = [];

    /// <summary>The assembly and those it is built on, down to the framework.</summary>
    public static IEnumerable<Assembly> WithFrameworkReferences(Assembly assembly)
    {
        var framework = typeof(App).Assembly;
        if (assembly == framework) return [framework];
        return assembly.GetReferencedAssemblies()
            .Where(name => name.Name is "Framework" or "Domain" or "Game")
            .SelectMany(name => WithFrameworkReferences(Assembly.Load(name)))
            .Append(assembly);
    }

    /// <summary>The class that handles a command or runs a flow: as in play, the last one found.</summary>
    public static Type? HandlerOf(Type contract, Assembly[] code) =>
        code.Reverse().Select(one => handlers.GetOrAdd((contract, one), static key => CodeScan.ClassesOf(key.Code).LastOrDefault(key.Contract.IsAssignableFrom))).FirstOrDefault(static handler => handler is not null);

    /// <summary>Such models are made with their records.</summary>
    public static bool IsPartOfCollection(Type type)
    {
        for (var at = type; at is not null; at = at.BaseType)
            if (at.IsGenericType && at.GetGenericTypeDefinition() == typeof(Model<,>))
                return true;
        return false;
    }

    public static bool IsLookup(Type type) => type.IsGenericType && type.GetGenericTypeDefinition() == typeof(LookupCollection<>);

    public static object EmptyLookup(Type type)
    {
        var item = type.GetGenericArguments()[0];
        return typeof(TestCode).GetMethod(nameof(Empty), BindingFlags.Static | BindingFlags.NonPublic)!.MakeGenericMethod(item).Invoke(null, null)!;
    }

    /// <summary>The record or value of this type that stands nearest to the root.</summary>
    public static object? FindSaved(UdObjectBase root, Type type)
    {
        var nodes = new Queue<UdObjectBase>([root]);
        while (nodes.TryDequeue(out var node))
        {
            if (type.IsInstanceOfType(node)) return node;
            foreach (var member in node.GetType().GetMembers(BindingFlags.Instance | BindingFlags.Public))
            {
                var value = member switch
                {
                    FieldInfo field => field.GetValue(node),
                    PropertyInfo property when IsChild(property) => property.GetValue(node),
                    _ => null,
                };
                if (value is UdObjectBase child) nodes.Enqueue(child);
            }
        }

        return null;
    }

    // Computed properties only find a record that is a child already, or none.
    static bool IsChild(PropertyInfo property) =>
        typeof(UdObjectBase).IsAssignableFrom(property.PropertyType) && property.Name != nameof(UdObjectBase.MyParent)
        && property.GetMethod!.IsDefined(typeof(CompilerGeneratedAttribute));

    static LookupCollection<T> Empty<T>() where T : class => new([], _ => null);
}
