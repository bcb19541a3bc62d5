using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;

namespace Grellix.Engine;

/// <summary>Says what should be on the screen, as a plain record. Its <see cref="WidgetState"/> does the work and lives on when the record is replaced by a new one.</summary>
public abstract record Widget
{
    /// <summary>Tells it from its neighbours: who keeps type and key keeps its state, wherever it stands in the new list.</summary>
    public WidgetKey? Key { get; set; }

    /// <summary>For widgets that come with their state. Those of all others are found in <see cref="StateProvider"/>.</summary>
    protected internal virtual WidgetState MakeState() => StateProvider.Shared.Make(GetType());
}

/// <summary>Nothing.</summary>
public sealed record EmptyWidget : Widget
{
    protected internal override WidgetState MakeState() => new EmptyState();
}

/// <summary>Recognises a widget by a text, a number or an object. Objects are compared by identity.</summary>
public class WidgetKey(object value) : IEquatable<WidgetKey>
{
    public object Value { get; } = value;

    [return: NotNullIfNotNull(nameof(text))]
    public static implicit operator WidgetKey?(string? text) => text is null ? null : new(text);

    public static implicit operator WidgetKey(int number) => new(number);

    public bool Equals(WidgetKey? other) =>
        other is not null && (ReferenceEquals(Value, other.Value) || Value is string or ValueType && Value.Equals(other.Value));

    public override bool Equals(object? other) => Equals(other as WidgetKey);

    public override int GetHashCode() => Value is string or ValueType ? Value.GetHashCode() : RuntimeHelpers.GetHashCode(Value);

    public override string ToString() => $"{Value}";
}

/// <summary>A key through which others reach the state while it is on the screen.</summary>
public sealed class GlobalKey<TState>() : WidgetKey(new object()) where TState : WidgetState
{
    /// <summary>The live state or none. Of several the last one that was mounted.</summary>
    public TState? Current => WidgetTree.Current.Find(this) as TState;
}
