namespace Grellix.Engine;

/// <summary>What a view shows and hears. Its template knows it only by these names.</summary>
public interface IViewSource
{
    IReadOnlyList<ViewVariable> Variables { get; }

    IReadOnlyList<ViewEvent> Events { get; }
}

/// <summary>A named value of a view.</summary>
public abstract class ViewVariable(string name)
{
    public string Name { get; } = name;

    /// <summary>As a flag: a number counts if it isn't zero, a text if it isn't empty.</summary>
    public virtual bool IsTrue => Number != 0;

    public virtual float Number => IsTrue ? 1 : 0;

    /// <summary>Whether its number says something: a text has none.</summary>
    public virtual bool IsNumber => true;

    public abstract void Write(TextBuilder text);

    /// <summary>For a number that is seen counting up to its new value; none where it simply changes.</summary>
    internal virtual Counter? MakeCounter() => null;
}

/// <summary>A named value of a view. It shows what its source has; without one, an empty value.</summary>
public abstract class ViewVariable<T>(string name) : ViewVariable(name)
{
    readonly Atom<IReactive<T>?> source = new(null);

    public IReactive<T>? Source { get => source.Value; set => source.Value = value; }

    public T Value => source.Value is { } current ? current.Value : default!;

    public override void Write(TextBuilder text) => Write(text, Value);

    /// <summary>How a value of this kind is shown.</summary>
    public abstract void Write(TextBuilder text, T value);

    /// <summary>A value on the way from one to another. Kinds that count override it.</summary>
    public virtual T Between(T from, T to, float share) => to;

    /// <summary>Whether a change of the value is seen as counting.</summary>
    public virtual bool Counts => false;

    internal override Counter? MakeCounter() => Counts ? new Counter<T>(this) : null;
}

public sealed class ViewVariableText(string name) : ViewVariable<string?>(name)
{
    public override bool IsTrue => !string.IsNullOrEmpty(Value);

    public override bool IsNumber => false;

    public override void Write(TextBuilder text, string? value) => text.Append(value);
}

public sealed class ViewVariableFlag(string name) : ViewVariable<bool>(name)
{
    public override bool IsTrue => Value;

    public override void Write(TextBuilder text, bool value) => text.Append(value ? "true" : "false");
}

public sealed class ViewVariableInteger(string name) : ViewVariable<int>(name)
{
    public override float Number => Value;

    public override bool Counts => true;

    public override void Write(TextBuilder text, int value) => text.Append(value);

    public override int Between(int from, int to, float share) => (int)Math.Round(from + ((double)to - from) * share);
}

public sealed class ViewVariableFloat(string name) : ViewVariable<float>(name)
{
    public override float Number => Value;

    public override void Write(TextBuilder text, float value) => text.Append(value, "0.##");
}

/// <summary>A number on its way from what was shown to what is now.</summary>
abstract class Counter
{
    const float Seconds = 0.35f;

    float share = 1;

    /// <summary>The view has turned to another state: what comes next isn't a change that is seen as counting.</summary>
    public bool IsNew { get; set; }

    public bool IsMoving => share < 1;

    /// <summary>Takes the variable's value. Whether it differs from the last one, which isn't so the first time.</summary>
    public abstract void Take();

    public abstract void Write(TextBuilder text);

    public void Step(float seconds) => share = Math.Min(share + seconds / Seconds, 1);

    /// <summary>Shows nothing until there is a value again.</summary>
    public abstract void Forget();

    protected void Restart(bool moves) => share = moves ? 0 : 1;

    protected float Share => share * (2 - share);
}

sealed class Counter<T>(ViewVariable<T> variable) : Counter
{
    T from = default!, to = default!;
    bool hasValue;

    public override void Take()
    {
        if (IsNew) hasValue = false;
        IsNew = false;
        var value = variable.Value;
        if (hasValue && EqualityComparer<T>.Default.Equals(value, to)) return;
        from = hasValue ? Shown : value;
        to = value;
        Restart(hasValue);
        hasValue = true;
    }

    public override void Write(TextBuilder text)
    {
        if (hasValue) variable.Write(text, Shown);
    }

    public override void Forget()
    {
        hasValue = false;
        Restart(false);
    }

    T Shown => IsMoving ? variable.Between(from, to, Share) : to;
}
