namespace Grellix.Framework;

/// <summary>Behaves as the integer that it holds.</summary>
public readonly record struct ProtectedInt(int Value)
{
    public static implicit operator ProtectedInt(int value) => new(value);

    public static implicit operator int(ProtectedInt value) => value.Value;

    public override string ToString() => Value.ToString(BigDouble.Culture);
}

/// <summary>Behaves as the amount that it holds.</summary>
public readonly struct ProtectedBigDouble(BigDouble value) : IEquatable<ProtectedBigDouble>, IExactlyComparable<ProtectedBigDouble>
{
    public BigDouble Value { get; } = value;

    public static implicit operator ProtectedBigDouble(BigDouble value) => new(value);

    public static implicit operator ProtectedBigDouble(float value) => new(value);

    public static implicit operator BigDouble(ProtectedBigDouble value) => value.Value;

    public static BigDouble operator +(ProtectedBigDouble a, BigDouble b) => a.Value + b;

    public static BigDouble operator -(ProtectedBigDouble a, BigDouble b) => a.Value - b;

    public static BigDouble operator *(ProtectedBigDouble a, BigDouble b) => a.Value * b;

    public static BigDouble operator /(ProtectedBigDouble a, BigDouble b) => a.Value / b;

    public static bool operator ==(ProtectedBigDouble a, BigDouble b) => a.Value == b;

    public static bool operator !=(ProtectedBigDouble a, BigDouble b) => a.Value != b;

    public static bool operator <(ProtectedBigDouble a, BigDouble b) => a.Value < b;

    public static bool operator >(ProtectedBigDouble a, BigDouble b) => a.Value > b;

    public static bool operator <=(ProtectedBigDouble a, BigDouble b) => a.Value <= b;

    public static bool operator >=(ProtectedBigDouble a, BigDouble b) => a.Value >= b;

    public bool Equals(ProtectedBigDouble other) => Value == other.Value;

    public bool IsExactly(ProtectedBigDouble other) => Value.IsExactly(other.Value);

    public override bool Equals(object? obj) => obj is ProtectedBigDouble other && Equals(other);

    public override int GetHashCode() => Value.GetHashCode();

    public override string ToString() => Value.ToString();
}
