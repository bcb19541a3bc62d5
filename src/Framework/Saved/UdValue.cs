using MessagePack;

namespace Grellix.Framework;

/// <summary>One saved value.</summary>
public sealed class UdValue<T>(UdArgs args, T initialValue) : UdLeaf(args)
{
    T value = initialValue;

    public T Value
    {
        get
        {
            Track();
            return value;
        }
        set
        {
            AssertTransactionActive();
            this.value = value;
            MarkChanged();
        }
    }

    /// <summary>Starts as nothing, zero or false.</summary>
    public static implicit operator UdValue<T>(UdArgs args) => new(args, default!);

    public override void Serialize(ref MessagePackWriter writer, MessagePackSerializerOptions options) =>
        options.Resolver.GetFormatterWithVerify<T>().Serialize(ref writer, value, options);

    public override void Deserialize(ref MessagePackReader reader, MessagePackSerializerOptions options) =>
        value = options.Resolver.GetFormatterWithVerify<T>().Deserialize(ref reader, options);

    /// <summary>The saved form as JSON, but amounts as the player sees them.</summary>
    public override string ToString() => value switch
    {
        BigDouble amount => BigString.ToString(amount),
        ProtectedBigDouble amount => BigString.ToString(amount),
        _ => base.ToString(),
    };
}

/// <summary>A saved value that may be written at any time, each frame too. Commits don't report it.</summary>
public sealed class UdLocalValue<T>(UdArgs args, T initialValue) : UdObjectBase(args)
{
    T value = initialValue;

    public T Value
    {
        get
        {
            Track();
            return value;
        }
        set
        {
            if (Reactive.AreSame(this.value, value)) return;
            this.value = value;
            Invalidate();
        }
    }

    public static implicit operator UdLocalValue<T>(UdArgs args) => new(args, default!);

    protected internal override void AddChild(string key, UdObjectBase child) => throw UdLeaf.NoChildren();

    protected override void RecordChangeSet(UdDataChangeSet changeSet)
    {
    }

    protected override void FlushAndClearModifications()
    {
    }

    public override void Serialize(ref MessagePackWriter writer, MessagePackSerializerOptions options) =>
        options.Resolver.GetFormatterWithVerify<T>().Serialize(ref writer, value, options);

    public override void Deserialize(ref MessagePackReader reader, MessagePackSerializerOptions options) =>
        value = options.Resolver.GetFormatterWithVerify<T>().Deserialize(ref reader, options);
}

/// <summary>A node that holds a value or a collection of values, and is reported when it was written.</summary>
public abstract class UdLeaf(UdArgs args) : UdObjectBase(args)
{
    /// <summary>Counts as written, for a value that was changed in place.</summary>
    public void Dirty()
    {
        AssertTransactionActive();
        MarkChanged();
    }

    protected internal sealed override void AddChild(string key, UdObjectBase child) => throw NoChildren();

    // Only a written leaf is asked: there is nothing below it that could be changed instead.
    protected sealed override void RecordChangeSet(UdDataChangeSet changeSet) => changeSet.Update(this);

    protected sealed override void FlushAndClearModifications() => NotifySelfChanged();

    internal static Exception NoChildren() => new InvalidOperationException("UdValue cannot contains children");
}
