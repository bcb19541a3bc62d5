/*
 * Picks once per type how Reactive.AreSame compares: by IsExactly where the type offers it,
 * otherwise by default equality.
 */
namespace Grellix.Engine;

/// <summary>For types whose own equality forgives a difference that readers must still hear of.</summary>
public interface IExactlyComparable<in T>
{
    bool IsExactly(T other);
}

static class ReactiveEquality<T>
{
    /// <summary>
    /// The interface is contravariant, so a class whose base class implements it for itself passes,
    /// too.
    /// </summary>
    public static readonly IEqualityComparer<T> Comparer = typeof(IExactlyComparable<T>).IsAssignableFrom(typeof(T))
        ? (IEqualityComparer<T>)Activator.CreateInstance(typeof(ExactComparer<>).MakeGenericType(typeof(T)))!
        : EqualityComparer<T>.Default;
}

sealed class ExactComparer<T> : EqualityComparer<T> where T : IExactlyComparable<T>
{
    public override bool Equals(T? one, T? other) => one is null ? other is null : other is not null && one.IsExactly(other);

    public override int GetHashCode(T value) => value.GetHashCode();
}
