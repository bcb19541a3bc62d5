/*
 * Finds, creates and describes the views that draw states. The view classes are gathered once, on
 * first use, and indexed by the type argument each gives to AutoView<>, so the interfaces of a
 * state lead to the views declared for them. Make settles the template, lets For choose the class,
 * creates it and attaches the template. AutoViewCatalog reads the same list to report the names a
 * class offers.
 */
using Grellix.Engine.Templates;

namespace Grellix.Framework;

/// <summary>Finds the view class of a state by the interface that both name, and makes views.</summary>
sealed class ViewClasses : ViewMaker
{
    static readonly Lazy<Type[]> all = new(static () => [.. ClassesOf<AutoView>()]);
    static readonly Lazy<ILookup<Type, Type>> byState = new(static () => all.Value.ToLookup(StateOf));

    public static IReadOnlyList<Type> All => all.Value;

    /// <summary>Where several views draw the same kind of state, the template says which, and without a template the name decides.</summary>
    public static Type? For(IViewState state, Element? template)
    {
        Type? found = null;
        foreach (var contract in state.GetType().GetInterfaces())
        {
            foreach (var type in byState.Value[contract])
            {
                if (template is not null && template.@for.Contains(type.Name)) return type;
                // The first candidate is kept as a last resort, and one named after the state
                // displaces it: ShopState prefers ShopView.
                if (found is null || type.Name == state.GetType().Name.Replace("State", "View")) found = type;
            }
        }

        return found;
    }

    public override IStateView Make(IViewState state, Element? template, ViewScope scope)
    {
        // Comes before For, because the template's own list of views takes part in the choice.
        template ??= ViewTemplate.Find(state.View!)?.Make();
        var type = For(state, template) ?? throw new InvalidOperationException($"There is no view for {state.GetType().Name}");
        var view = (AutoView)Activator.CreateInstance(type)!;
        view.Attach(template ?? FallbackTemplate.Make(view, state), scope);
        return view;
    }

    /// <summary>
    /// Climbs the base classes up to AutoView&lt;&gt;, so a view may also derive from it
    /// indirectly.
    /// </summary>
    static Type StateOf(Type view)
    {
        while (!(view.IsGenericType && view.GetGenericTypeDefinition() == typeof(AutoView<>))) view = view.BaseType!;
        return view.GenericTypeArguments[0];
    }
}

/// <summary>Lets the content check compare templates with their views.</summary>
sealed class AutoViewCatalog : ViewCatalog
{
    public override ViewNames? Find(string view)
    {
        if (ViewClasses.All.FirstOrDefault(type => type.Name == view) is not { } found) return null;
        var names = (IViewSource)Activator.CreateInstance(found)!;
        // Public fields only, split by type: true holds panels and arrays of panels, false the
        // rest.
        var fields = found.GetFields().ToLookup(static field => field.FieldType == typeof(ViewPanel) || field.FieldType == typeof(ViewPanel[]), static field => field.Name);
        return new ViewNames(
            names.Variables.Select(static variable => variable.Name).ToHashSet(), names.Events.Select(static evt => evt.Name).ToHashSet(),
            fields[false].ToHashSet(), fields[true].ToHashSet());
    }
}
