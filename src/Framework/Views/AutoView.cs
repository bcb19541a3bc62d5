using System.Reflection;
using Grellix.Engine.Templates;

namespace Grellix.Framework;

/// <summary>
/// Stands between a state and its template. The template knows the simple properties of the state's interface by their names
/// in snake case, and what the view lists besides. The view's public fields are filled from the template: elements and places
/// for children by their names, numbers by its settings.
/// </summary>
public abstract class AutoView : IViewSource, IStateView
{
    AutoViewVariableBinding[]? viewVariableBindings;
    AutoViewEventBinding[]? viewEventBindings;
    ViewVariable[]? variables;
    ViewEvent[]? events;
    Dictionary<string, ViewPanel>? panels;

    /// <summary>The root of the template.</summary>
    public Element Element { get; private set; } = null!;

    /// <summary>Ends when the view leaves the screen.</summary>
    public Lifetime ViewLifetime => Scope.Lifetime;

    /// <summary>Values that the template can show besides the properties of the state's interface.</summary>
    protected virtual AutoViewVariableBinding[] Variables => [];

    /// <summary>The events that the template can raise, or hear.</summary>
    protected virtual AutoViewEventBinding[] Events => [];

    IReadOnlyList<ViewVariable> IViewSource.Variables => variables ??= Array.ConvertAll(GetViewVariableBindings(), static binding => binding.Variable);

    IReadOnlyList<ViewEvent> IViewSource.Events => events ??= [.. GetViewEventBindings().Select(static binding => binding.Evt), .. Operations()];

    private protected ViewScope Scope { get; private set; } = null!;

    public AutoViewVariableBinding[] GetViewVariableBindings() => viewVariableBindings ??= Complete(Variables);

    public AutoViewEventBinding[] GetViewEventBindings() => viewEventBindings ??= Events;

    public abstract bool Fits(IViewState state);

    public abstract void SetSource(IViewState state);

    public abstract void Unmount();

    private protected virtual AutoViewVariableBinding[] Complete(AutoViewVariableBinding[] rows) => rows;

    /// <summary>Once, when the fields have been filled.</summary>
    protected virtual void Awake()
    {
    }

    /// <summary>The view gets a state. Own code can stand before or after the binding of the names.</summary>
    protected virtual void Activate()
    {
        foreach (var binding in GetViewVariableBindings()) binding.Bind();
        foreach (var binding in GetViewEventBindings()) binding.Bind();
    }

    /// <summary>The state goes.</summary>
    protected virtual void Deactivate()
    {
        foreach (var binding in GetViewEventBindings()) binding.Unbind();
        foreach (var binding in GetViewVariableBindings()) binding.Unbind();
    }

    /// <summary>Hands the children to their places. Runs again when something that it read has changed.</summary>
    protected virtual void Render()
    {
    }

    /// <summary>Every frame, once all is laid out.</summary>
    protected virtual void Update()
    {
    }

    /// <summary>For children that stand in a list: each goes to the place in the template that has its name.</summary>
    protected void Render(IReadOnlyDictionary<string, ChildHolder?> children)
    {
        panels ??= [];
        foreach (var (name, child) in children)
        {
            if (!panels.TryGetValue(name, out var panel))
            {
                panels.Add(name, panel = new ViewPanel());
                if (Element.Find(name) is Slot slot) panel.Attach(slot, Scope);
            }

            panel.Render(child?.State);
        }
    }

    /// <summary>Puts the view on its template.</summary>
    internal void Attach(Element element, ViewScope scope)
    {
        (Element, Scope) = (element, scope);
        element.Reset();
        ViewFields.Fill(this, element, scope);
        Awake();
        if (ViewFields.Overrides(GetType(), nameof(Update))) Frame.On(FrameStep.Interface, scope.Lifetime, Update);
    }

    /// <summary>Templates can also name what the view itself can do.</summary>
    IEnumerable<ViewEvent> Operations()
    {
        foreach (var method in ViewFields.OperationsOf(GetType()))
        {
            var operation = new ViewEvent(method.Name);
            operation.Add(method.CreateDelegate<Action>(this));
            yield return operation;
        }
    }

    public override string ToString() => GetType().Name;
}

public abstract class AutoView<TState> : AutoView where TState : class, IViewState
{
    static readonly Dictionary<Type, (FieldInfo Panel, Func<TState, WidgetState> Child)[]> panelsByName = [];

    TState? currentState;
    ViewReaction? render;
    (ViewPanel Panel, Func<TState, WidgetState> Child)[]? children;

    public bool HasState => currentState is not null;

    /// <summary>The state that is shown now.</summary>
    public TState State => currentState!;

    public override bool Fits(IViewState state) => state is TState && ViewClasses.For(state, Element) == GetType();

    public override void SetSource(IViewState state)
    {
        if (state == currentState) return;
        if (state is not TState next)
        {
            Log.Error($"Wrong model type at '{this}': expected={typeof(TState).Name}, actual={state.GetType().Name}");
            return;
        }

        using (Reactive.Untracked())
        {
            if (currentState is { } old) Guard(old.ViewUnmounted);
            if (currentState is not null) Guard(Deactivate);
            if (render is not null) Element.Reset();
            currentState = next;
            Guard(Activate);
            if (render is null)
            {
                Element.Bind(this, Scope);
                render = Scope.Follow(DoRender, null);
            }
            else render.Run();
            Guard(next.ViewMounted);
        }
    }

    public override void Unmount()
    {
        if (currentState is not { } old) return;
        using (Reactive.Untracked())
        {
            Guard(old.ViewUnmounted);
            Guard(Deactivate);
        }

        currentState = null;
    }

    /// <summary>Hands each child to the place of its name. What comes from elsewhere is added by an override.</summary>
    protected override void Render()
    {
        children ??= Array.ConvertAll(PanelsByName(), place => ((ViewPanel)place.Panel.GetValue(this)!, place.Child));
        foreach (var (panel, child) in children) panel.Render(child(State));
    }

    private protected override AutoViewVariableBinding[] Complete(AutoViewVariableBinding[] rows) => StateNames<TState>.Complete(this, rows);

    (FieldInfo Panel, Func<TState, WidgetState> Child)[] PanelsByName()
    {
        var view = GetType();
        lock (panelsByName)
        {
            if (!panelsByName.TryGetValue(view, out var found))
                panelsByName.Add(view, found = [.. from panel in view.GetFields() where panel.FieldType == typeof(ViewPanel) && StateNames<TState>.ChildOf(panel.Name) is not null select (panel, StateNames<TState>.ChildOf(panel.Name)!)]);
            return found;
        }
    }

    void DoRender()
    {
        if (HasState) Render();
    }

    void Guard(Action action)
    {
        try
        {
            action();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"{this} failed in {action.Method.Name}");
        }
    }
}

/// <summary>What reflection knows of view classes.</summary>
static class ViewFields
{
    const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    public static void Fill(AutoView view, Element element, ViewScope scope)
    {
        foreach (var type in OwnClassesOf(view.GetType()))
        {
            foreach (var field in type.GetFields(Own & ~BindingFlags.NonPublic))
            {
                if (field.FieldType == typeof(ViewPanel))
                {
                    var panel = new ViewPanel();
                    if (element.Find(field.Name) is Slot slot) panel.Attach(slot, scope);
                    field.SetValue(view, panel);
                }
                else if (field.FieldType == typeof(ViewPanel[]))
                    field.SetValue(view, element.FindAll(field.Name).OfType<Slot>().Select(slot => new ViewPanel(slot, scope)).ToArray());
                else if (typeof(Element).IsAssignableFrom(field.FieldType))
                    field.SetValue(view, element.Find(field.Name) is { } found && field.FieldType.IsInstanceOfType(found) ? found : null);
                else if (element.parts.OfType<Field>().FirstOrDefault(part => part.name == field.Name) is { } given)
                    given.Put(view, field);
            }
        }
    }

    /// <summary>Public methods without arguments and result that view classes add.</summary>
    public static IEnumerable<MethodInfo> OperationsOf(Type type) =>
        OwnClassesOf(type).SelectMany(static one => one.GetMethods(Own & ~BindingFlags.NonPublic))
            .Where(static method => method is { IsSpecialName: false } && method.ReturnType == typeof(void) && method.GetParameters().Length == 0 && method.GetBaseDefinition() == method);

    public static bool Overrides(Type type, string method) => OwnClassesOf(type).Any(one => one.GetMethod(method, Own, []) is not null);

    static IEnumerable<Type> OwnClassesOf(Type type)
    {
        for (var at = type; !(at.IsGenericType && at.GetGenericTypeDefinition() == typeof(AutoView<>)); at = at.BaseType!) yield return at;
    }
}
