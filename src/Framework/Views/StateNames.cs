/*
 * Turns the readable properties of a state's interface into template variables and child getters,
 * with reflection done once for each TState. The properties are gathered first; those of a
 * supported type then get a factory in values, and those that hold a child get a getter in
 * children. Complete runs the factories for one view and appends the results to the rows that it
 * lists, while ChildOf finds the getter for a panel field. Factories and getters are shared by the
 * views of a TState, so they take the view or state as an argument and hold none.
 */
using System.Reflection;
using System.Text.RegularExpressions;

namespace Grellix.Framework;

/// <summary>
/// What the interface of a state offers to templates without a row in its view: each simple property under its name in
/// snake case, and each child to the place of its name. Looked up once for each interface.
/// </summary>
static partial class StateNames<TState> where TState : class, IViewState
{
    /// <summary>
    /// GetProperties on an interface leaves out what it inherits, so the base interfaces are
    /// gathered too. The query is lazy and runs anew for each field below. It has to stand above
    /// them, because static fields are initialised in the order of the text.
    /// </summary>
    static readonly IEnumerable<PropertyInfo> properties = typeof(TState).GetInterfaces().Append(typeof(TState))
        .Where(static type => type != typeof(IViewState)).SelectMany(static type => type.GetProperties()).Where(static property => property.CanRead && property.GetIndexParameters().Length == 0);

    /// <summary>
    /// Inherited interfaces come first in the query, so of two properties with one name the
    /// inherited one is kept. Properties for which Find gives null drop out.
    /// </summary>
    static readonly (string Name, Func<AutoView<TState>, AutoViewVariableBinding> Bind)[] values =
        [.. properties.DistinctBy(static property => property.Name).Select(static property => (InSnakeCase(property.Name), Find(property))).Where(static value => value.Item2 is not null)!];

    /// <summary>
    /// Keys must differ once the ending is gone: CostState and CostView would both become "Cost",
    /// and ToDictionary throws on the second.
    /// </summary>
    static readonly Dictionary<string, Func<TState, WidgetState>> children = properties.Where(static property => property.PropertyType == typeof(WidgetState))
        .ToDictionary(static property => WithoutKind(property.Name), static property => Getter<WidgetState>(property), StringComparer.OrdinalIgnoreCase);

    /// <summary>Rows of the view come first.</summary>
    public static AutoViewVariableBinding[] Complete(AutoView<TState> view, AutoViewVariableBinding[] rows) =>
        [.. rows, .. values.Where(value => !Array.Exists(rows, row => row.Variable.Name == value.Name)).Select(value => value.Bind(view))];

    /// <summary>
    /// Null means that the state has no child of that name; AutoView then leaves the panel to an
    /// override of Render.
    /// </summary>
    public static Func<TState, WidgetState>? ChildOf(string panel) => children.GetValueOrDefault(WithoutKind(panel));

    /// <summary>
    /// Types are compared exactly, so a long or a nullable int gives null and needs a row in the
    /// view. The variable is made inside a lambda, so that each binding gets its own.
    /// </summary>
    static Func<AutoView<TState>, AutoViewVariableBinding>? Find(PropertyInfo property)
    {
        var name = InSnakeCase(property.Name);
        if (property.PropertyType == typeof(string)) return Bind(Getter<string?>(property), () => new ViewVariableText(name));
        if (property.PropertyType == typeof(bool)) return Bind(Getter<bool>(property), () => new ViewVariableFlag(name));
        if (property.PropertyType == typeof(int)) return Bind(Getter<int>(property), () => new ViewVariableInteger(name));
        if (property.PropertyType == typeof(float)) return Bind(Getter<float>(property), () => new ViewVariableFloat(name));
        if (property.PropertyType == typeof(BigDouble)) return Bind(Getter<BigDouble>(property), () => new ViewVariableBigDouble(name));
        if (property.PropertyType.IsEnum) return BindAnyEnum(property, name);
        return null;
    }

    /// <summary>
    /// The enum type is known only at run time, so BindEnum is closed over it by reflection. That
    /// happens once for each property; afterwards the returned delegate is called directly.
    /// </summary>
    static Func<AutoView<TState>, AutoViewVariableBinding> BindAnyEnum(PropertyInfo property, string name) => (Func<AutoView<TState>, AutoViewVariableBinding>)typeof(StateNames<TState>)
        .GetMethod(nameof(BindEnum), BindingFlags.Static | BindingFlags.NonPublic)!.MakeGenericMethod(property.PropertyType).Invoke(null, [property, name])!;

    static Func<AutoView<TState>, AutoViewVariableBinding> BindEnum<TEnum>(PropertyInfo property, string name) where TEnum : struct, Enum
    {
        var get = Getter<TEnum>(property);
        // Shows the declared name of the value. A value without one, such as a combination of
        // flags, gives null.
        return Bind(state => Enum.GetName(get(state)), () => new ViewVariableText(name));
    }

    /// <summary>
    /// State is read inside the getter and not when the binding is made, so the binding goes on
    /// working when the view gets another state.
    /// </summary>
    static Func<AutoView<TState>, AutoViewVariableBinding> Bind<T>(Func<TState, T> get, Func<ViewVariable<T>> variable) =>
        view => new AutoViewVariableBinding<T, ViewVariable<T>>(variable(), () => get(view.State), default!);

    /// <summary>
    /// The delegate isn't tied to an object: the state is its first argument, so one getter serves
    /// all states of the interface.
    /// </summary>
    static Func<TState, T> Getter<T>(PropertyInfo property) => property.GetMethod!.CreateDelegate<Func<TState, T>>();

    static string InSnakeCase(string name) => WordStart().Replace(name, "_").ToLowerInvariant();

    /// <summary>"costPanel" is the place of "CostState".</summary>
    static string WithoutKind(string name) => KindAtEnd().Replace(name, "");

    /// <summary>
    /// The look-behind asks for a character before the ending, so a name that is just "State" isn't
    /// emptied. Only one ending goes: "CostPanelState" becomes "CostPanel".
    /// </summary>
    [GeneratedRegex("(?<=.)(Panel|View|State)$")]
    private static partial Regex KindAtEnd();

    /// <summary>
    /// A word starts at a capital after a small letter or digit, and at the last capital of a run
    /// if a small letter follows: "costHUDPanel" becomes "cost_hud_panel".
    /// </summary>
    [GeneratedRegex("(?<=[a-z0-9])(?=[A-Z])|(?<=[A-Z])(?=[A-Z][a-z])")]
    private static partial Regex WordStart();
}
