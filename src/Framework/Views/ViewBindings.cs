/*
 * Connects the variables and events of a view's template to delegates that read or call its state.
 * AutoView keeps the bindings of a view, calls Bind on them when a state arrives and Unbind when
 * it goes, so a binding must stand being bound again. Values run from the state to the template
 * through a Computed that becomes the variable's source. Events run from the template to a
 * handler, except for the invoker, which hands out a callable that raises the event. The extension
 * methods only make the bindings; nothing is connected before Bind.
 */
using System.Globalization;

namespace Grellix.Framework;

/// <summary>Ties a named value of a view to what its state says.</summary>
public abstract class AutoViewVariableBinding
{
    public abstract ViewVariable Variable { get; }

    public abstract void Bind();

    public abstract void Unbind();

    /// <summary>Shows the preview in place of a state, for those who draw templates.</summary>
    public abstract void BindPreview();

    /// <summary>The same with a value that the template gives.</summary>
    public abstract void BindPreview(string value);
}

public sealed class AutoViewVariableBinding<T, TVariable>(TVariable variable, Func<T> func, T preview) : AutoViewVariableBinding
    where TVariable : ViewVariable<T>
{
    /// <summary>
    /// Null until the first Bind, then kept and used again for later states.
    /// </summary>
    Computed<T>? atom;

    public override ViewVariable Variable => variable;

    public override void Bind()
    {
        // No lifetime ends this Computed, so it is Unbind that has to put it to rest.
        atom ??= new Computed<T>(Lifetime.Eternal, func, name: variable.Name);
        // The getter usually reads the view's State, which is a plain field behind a property, so
        // the Computed can't notice that it was replaced. Without this it could still hold the
        // value of the state before.
        atom.Invalidate();
        variable.Source = atom;
    }

    public override void Unbind()
    {
        // The source is taken away first, so the variable no longer points at the Computed when
        // that is put to rest. There is no Computed yet if only a preview was bound.
        variable.Source = null;
        atom?.Deactivate();
    }

    /// <summary>
    /// A fixed value takes the place of the Computed, so the getter isn't called and no state is
    /// needed.
    /// </summary>
    public override void BindPreview() => variable.Source = new Atom<T>(preview);

    /// <summary>
    /// BigDouble has a branch of its own because ChangeType only knows the built-in conversions.
    /// The invariant culture makes "0.5" read the same under any regional setting. Text that
    /// ChangeType can't turn into T throws.
    /// </summary>
    public override void BindPreview(string value) =>
        variable.Source = new Atom<T>((T)(typeof(T) == typeof(BigDouble) ? BigDouble.Parse(value) : Convert.ChangeType(value, typeof(T), CultureInfo.InvariantCulture)));
}

/// <summary>Ties a named event of a view to its state.</summary>
public abstract class AutoViewEventBinding
{
    public abstract ViewEvent Evt { get; }

    public abstract void Bind();

    public abstract void Unbind();
}

public sealed class AutoViewEventBinding<T>(ViewEvent<T> evt, Action<T> call) : AutoViewEventBinding
{
    public override ViewEvent Evt => evt;

    public override void Bind() => evt.Add(call);

    /// <summary>
    /// Must pass the delegate that Bind added. It does, because the binding holds on to it from its
    /// construction.
    /// </summary>
    public override void Unbind() => evt.Remove(call);
}

public sealed class AutoViewEventBindingVoid(ViewEvent evt, Action call) : AutoViewEventBinding
{
    public override ViewEvent Evt => evt;

    public override void Bind() => evt.Add(call);

    public override void Unbind() => evt.Remove(call);
}

/// <summary>Goes the other way: the state gets a callable that raises the template's event, as to start a motion.</summary>
public sealed class AutoViewEventInvokerVoid(ViewEvent evt, Action<Action?> callback) : AutoViewEventBinding
{
    public override ViewEvent Evt => evt;

    /// <summary>
    /// The method is handed over, not called: the event is raised only when the receiver calls it.
    /// </summary>
    public override void Bind() => callback(evt.Raise);

    /// <summary>
    /// Takes the callable back, so the receiver has to accept null and must not count on a callable
    /// while the view has no state.
    /// </summary>
    public override void Unbind() => callback(null);
}

/// <summary>With these a view lists its values and events. The previews are seen only by those who draw templates.</summary>
public static class AutoViewExtension
{
    /// <summary>
    /// Bindings can be asked for before the view has a state, as FallbackTemplate does. A getter
    /// should therefore read State when it is called, not capture it when the row is made.
    /// </summary>
    public static AutoViewVariableBinding Variable(this AutoView view, string name, Func<string?> getter, string? preview = null) =>
        Variable(view, getter, preview, new ViewVariableText(name));

    /// <summary>
    /// Only the preview is an enum; the getter still has to give the text itself.
    /// </summary>
    public static AutoViewVariableBinding Variable(this AutoView view, string name, Func<string?> getter, Enum preview) =>
        Variable(view, getter, preview.ToString(), new ViewVariableText(name));

    public static AutoViewVariableBinding Variable(this AutoView view, string name, Func<bool> getter, bool preview = false) =>
        Variable(view, getter, preview, new ViewVariableFlag(name));

    public static AutoViewVariableBinding Variable(this AutoView view, string name, Func<int> getter, int preview = 0) =>
        Variable(view, getter, preview, new ViewVariableInteger(name));

    public static AutoViewVariableBinding Variable(this AutoView view, string name, Func<float> getter, float preview = 0) =>
        Variable(view, getter, preview, new ViewVariableFloat(name));

    /// <summary>
    /// BigDouble.Zero is no compile-time constant and can't be a default argument, so null stands
    /// for it.
    /// </summary>
    public static AutoViewVariableBinding Variable(this AutoView view, string name, Func<BigDouble> getter, BigDouble? preview = null) =>
        Variable(view, getter, preview ?? BigDouble.Zero, new ViewVariableBigDouble(name));

    /// <summary>
    /// The overloads above end here. Call it directly to use a variable class of your own.
    /// </summary>
    public static AutoViewVariableBinding Variable<T, TVariable>(this AutoView view, Func<T> getter, T preview, TVariable variable) where TVariable : ViewVariable<T> =>
        new AutoViewVariableBinding<T, TVariable>(variable, getter, preview);

    public static AutoViewEventBinding Event(this AutoView view, string name, Action handler) => new AutoViewEventBindingVoid(new ViewEvent(name), handler);

    public static AutoViewEventBinding Event(this AutoView view, string name, Action<bool> handler) => Event(view, handler, new ViewEvent<bool>(name));

    public static AutoViewEventBinding Event(this AutoView view, string name, Action<int> handler) => Event(view, handler, new ViewEvent<int>(name));

    public static AutoViewEventBinding Event(this AutoView view, string name, Action<float> handler) => Event(view, handler, new ViewEvent<float>(name));

    public static AutoViewEventBinding Event(this AutoView view, string name, Action<string> handler) => Event(view, handler, new ViewEvent<string>(name));

    /// <summary>
    /// The overloads with a value end here; the event's type argument must match what the handler
    /// takes.
    /// </summary>
    public static AutoViewEventBinding Event<T>(this AutoView view, Action<T> handler, ViewEvent<T> evt) => new AutoViewEventBinding<T>(evt, handler);

    public static AutoViewEventBinding EventInvoker(this AutoView view, string name, Action<Action?> receiver) =>
        new AutoViewEventInvokerVoid(new ViewEvent(name), receiver);
}
