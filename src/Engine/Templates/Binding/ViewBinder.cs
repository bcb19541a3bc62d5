using Grellix.Engine.Templates;

namespace Grellix.Engine;

public delegate void TextAction(ReadOnlySpan<char> text);

/// <summary>Ties the attributes of elements to the values of one view. What a value reads wakes only the attribute that shows it.</summary>
public sealed class ViewBinder(IViewSource source, ViewScope scope)
{
    readonly List<ViewVariable> variables = [.. source.Variables];

    public Lifetime Lifetime => scope.Lifetime;

    /// <summary>Those of the view, and those that adapters in the template have added.</summary>
    public IReadOnlyList<ViewVariable> Variables => variables;

    public void Add(ViewVariable variable) => variables.Add(variable);

    public void Follow(Element element, Bound<bool> attribute, Action<bool> show) =>
        Follow(element, attribute.Expression, static variable => variable.IsTrue, show);

    public void Follow(Element element, Bound<float> attribute, Action<float> show) =>
        Follow(element, attribute.Expression, static variable => variable.Number, show);

    /// <summary>A colour by its name in the palette, or "#rrggbb".</summary>
    public void Follow(Element element, Bound<Color> attribute, Action<Color> show) => Follow(element, attribute.Expression, static variable =>
    {
        var text = new TextBuilder();
        variable.Write(text);
        return Palette.TryRead(text.ToString(), out var color) ? color : Color.White;
    }, show);

    /// <summary>Shows the text at once, and again when a value in it has changed.</summary>
    public void Follow(Element element, ViewText attribute, TextAction show)
    {
        var values = Array.ConvertAll(attribute.Parts, part => part.Value is null ? null : Bind(element, part.Value));
        var text = new TextBuilder();
        Watch(element, () =>
        {
            text.Clear();
            Write(attribute, values, text);
        }, () => show(text.Text), text.Clear, attribute.Constant is not null);
    }

    /// <summary>Does the reading now and whenever something that it read has changed, and the showing after it, untracked.</summary>
    /// <param name="element">Named if the reading fails.</param>
    /// <param name="read">Reads values of the view.</param>
    /// <param name="show">Puts them on the screen.</param>
    /// <param name="empty">Takes the place of a failed reading.</param>
    /// <param name="isConstant">Nothing in it can change.</param>
    public void Watch(Element element, Action read, Action show, Action empty, bool isConstant = false)
    {
        var hasFailed = false;
        if (isConstant) Run();
        else scope.Follow(Run, $"{element.GetType().Name} '{element.name}'");

        void Run()
        {
            try
            {
                read();
            }
            catch (Exception exception)
            {
                if (!hasFailed) Log.Exception(exception, $"The {element.GetType().Name} '{element.name}' stays empty");
                hasFailed = true;
                empty();
            }

            using (Reactive.Untracked()) show();
        }
    }

    /// <summary>Does the action when the view raises this event, if it has one of this name.</summary>
    public void Listen(string name, Action action)
    {
        if (Find(name) is not { } found) return;
        found.Add(action);
        Lifetime.Register(() => found.Remove(action));
    }

    /// <summary>The event of this name, or none.</summary>
    public ViewEvent? FindEvent(Element element, string name)
    {
        if (name.Length == 0) return null;
        if (Find(name) is { } found) return found;
        Log.Error($"The {element.GetType().Name} '{element.name}' raises '{name}', which its view doesn't have");
        return null;
    }

    ViewEvent? Find(string name)
    {
        for (var i = 0; i < source.Events.Count; i++)
            if (source.Events[i].Name == name)
                return source.Events[i];
        return null;
    }

    /// <summary>What an expression stands for, or nothing if the view lacks it.</summary>
    public ViewVariable? Bind(object user, ViewExpression expression)
    {
        try
        {
            return expression.Bind(variables);
        }
        catch (FormatException exception)
        {
            Log.Error($"{expression} in a {user.GetType().Name}: {exception.Message}");
            return null;
        }
    }

    internal static void Write(ViewText text, ViewVariable?[] values, TextBuilder into)
    {
        for (var i = 0; i < values.Length; i++)
        {
            if (values[i] is not { } value) into.Append(text.Parts[i].Text);
            else if (text.Parts[i].Value!.Format is { } format) format.Write(into, value);
            else value.Write(into);
        }
    }

    void Follow<T>(Element element, ViewExpression? expression, Func<ViewVariable, T> read, Action<T> show)
    {
        if (expression is null || Bind(element, expression) is not { } variable) return;
        T value = default!;
        Watch(element, () => value = read(variable), () => show(value), () => value = default!);
    }
}
