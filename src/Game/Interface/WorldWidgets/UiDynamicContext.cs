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
    /// <param name="lifetime">Of the state that asks: the list ends with it.</param>
    /// <param name="convert">Makes the widget of a record, or none: then nothing is shown for it here.</param>
    public IReactive<IReadOnlyList<Widget>> Get<T>(Lifetime lifetime, Func<T, Widget?> convert) where T : class
    {
        var collection = new UiDynamicCollection<T>(convert);
        Collections<T>().Add(collection);
        lifetime.Register(() => Collections<T>().Remove(collection));
        foreach (var value in Values<T>()) collection.Add(value);
        return collection.Values;
    }

    List<T> Values<T>() where T : class => ListOf<T>(dataTypeToValues, typeof(T));

    List<UiDynamicCollection<T>> Collections<T>() where T : class => ListOf<UiDynamicCollection<T>>(collections, typeof(T));

    static List<T> ListOf<T>(Dictionary<Type, object> lists, Type type)
    {
        if (!lists.TryGetValue(type, out var list)) lists.Add(type, list = new List<T>());
        return (List<T>)list;
    }

    sealed class UiDynamicCollection<TData>(Func<TData, Widget?> convert) where TData : class
    {
        readonly List<Widget> widgets = [];
        readonly Dictionary<TData, Widget> mapping = new(ReferenceEqualityComparer.Instance);
        Atom<IReadOnlyList<Widget>>? values;

        public Atom<IReadOnlyList<Widget>> Values => values ??= new Atom<IReadOnlyList<Widget>>(widgets);

        public void Add(TData data)
        {
            if (mapping.ContainsKey(data)) throw new InvalidOperationException("Item already added");
            if (convert(data) is not { } widget) return;
            widget.Key ??= new WidgetKey(new object()); // It keeps its state when the list changes. A record that is used again gets a new one.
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
