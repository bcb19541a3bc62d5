namespace Grellix.Engine;

/// <summary>A kind of value that attributes can hold. Scans find the classes derived from it, so a new kind needs nothing else.</summary>
public abstract class ValueKind<T>
{
    /// <summary>Reads a text, or throws a <see cref="FormatException"/> that says what is wrong with it.</summary>
    public abstract T Read(string text);

    /// <summary>The text may mean something else in another place, so it is read again for each new object.</summary>
    public virtual bool IsLate(string text) => false;

    /// <summary>What lies between two values. Without an answer of its own a kind jumps at the end.</summary>
    public virtual T Blend(T from, T to, float share) => share < 1 ? from : to;
}
