namespace Grellix.Game;

/// <summary>Where the world and the interface meet: systems publish a record for each thing that has a widget over it, and screens make the widgets.</summary>
public sealed class UiDynamicContext
{
    readonly Dictionary<Type, object> dataTypeToValues = [];
    readonly Dictionary<Type, object> collections = [];

    public void Add<T>(T value) where T : class
    {
        Values<T>().Add(value);
        foreach (var collection in Collections<T>()) collection.Add(value);
    }

    public void Remove<T>(T value) where T : class
    {
        Values<T>().Remove(value);
        foreach (var collection in Collections<T>()) collection.Remove(value);
    }

    /// <summary>A living list of the widgets for all records of this kind, now and later. Ask once, not at each build.</summary>
    /// <param name="convert">Makes the widget of a record, or none: then nothing is shown for it here.</param>
    public IReactive<IReadOnlyList<TWidget>> Get<T, TWidget>(Func<T, TWidget?> convert) where T : class where TWidget : class
    {
        var collection = new UiDynamicCollection<T, TWidget>(convert);
        Collections<T>().Add(collection);
        foreach (var value in Values<T>()) collection.Add(value);
        return collection.Values;
    }

    List<T> Values<T>() where T : class => ListOf<T>(dataTypeToValues, typeof(T));

    List<IUiDynamicCollection<T>> Collections<T>() where T : class => ListOf<IUiDynamicCollection<T>>(collections, typeof(T));

    static List<T> ListOf<T>(Dictionary<Type, object> lists, Type type)
    {
        if (!lists.TryGetValue(type, out var list)) lists.Add(type, list = new List<T>());
        return (List<T>)list;
    }

    interface IUiDynamicCollection<in TData>
    {
        void Add(TData data);

        void Remove(TData data);
    }

    sealed class UiDynamicCollection<TData, TWidget>(Func<TData, TWidget?> convert) : IUiDynamicCollection<TData>
        where TData : class
        where TWidget : class
    {
        readonly List<TWidget> widgets = [];
        readonly Dictionary<TData, TWidget> mapping = new(ReferenceEqualityComparer.Instance);
        Atom<IReadOnlyList<TWidget>>? values;

        public Atom<IReadOnlyList<TWidget>> Values => values ??= new Atom<IReadOnlyList<TWidget>>(widgets);

        public void Add(TData data)
        {
            if (mapping.ContainsKey(data)) throw new InvalidOperationException("Item already added");
            if (convert(data) is not { } widget) return;
            Later("Widget"); // one without a key is given its record as key, so that it keeps its state when the list changes
            mapping.Add(data, widget);
            widgets.Add(widget);
            Values.Invalidate();
        }

        public void Remove(TData data)
        {
            if (!mapping.Remove(data, out var widget)) return;
            widgets.RemoveAt(widgets.FindIndex(other => ReferenceEquals(other, widget)));
            Values.Invalidate();
        }
    }
}

public sealed class UiDynamicContextModule : IScriptableModule
{
    public string Name => "UiDynamicContext";

    public void Setup(ScriptableModule.ModuleSetup module) => module.Provides<UiDynamicContext>();

    public Task Install(ScriptableModule.Resolver resolver)
    {
        resolver.Register<UiDynamicContext>().To(new UiDynamicContext());
        return Task.CompletedTask;
    }
}
