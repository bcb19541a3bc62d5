namespace Grellix.Engine;

/// <summary>The variables that an expression can read: its own ones, then what the resolver knows, then those of the parent.</summary>
public class ExpressionContext<T>(ExpressionContext<T>? parent = null, Func<string, Func<T>?>? unregisteredVariableResolver = null)
{
    readonly Dictionary<string, Func<T>> variables = [];

    /// <summary>The function is asked whenever an expression reads the name. A name keeps its first registration.</summary>
    public virtual void RegisterVariable(string name, Func<T> value) => variables.TryAdd(name, value);

    public bool HasVariable(string name) => variables.ContainsKey(name);

    /// <summary>How to read the name, or nothing when nobody knows it.</summary>
    public virtual Func<T>? Find(string name) =>
        variables.GetValueOrDefault(name) ?? unregisteredVariableResolver?.Invoke(name) ?? parent?.Find(name);
}
