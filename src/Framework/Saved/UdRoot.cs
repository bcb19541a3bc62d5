using System.Buffers;
using System.Runtime.ExceptionServices;
using MessagePack;

namespace Grellix.Framework;

/// <summary>The top of a saved tree: opens and commits its transactions, reads and writes it whole.</summary>
public abstract class UdRoot() : UdObjectBase(default)
{
    // A watcher may execute a command, so one commit can stand on top of another here.
    readonly List<UdObjectBase> changedNodes = [];

    public bool IsTransactionOpened { get; private set; }

    /// <summary>How many transactions were begun, whether or not they changed anything.</summary>
    internal int TransactionCount { get; private set; }

    /// <summary>The open transaction has written something. Only one that hasn't can be cancelled.</summary>
    public bool HasWrites { get; internal set; }

    protected abstract UdObject Record { get; }

    public int BeginTransaction()
    {
        if (IsTransactionOpened) throw new InvalidOperationException("Transaction already active");
        IsTransactionOpened = true;
        HasWrites = false;
        return ++TransactionCount;
    }

    /// <summary>Tells the watchers what has changed, then runs the reactions. What fails among them is thrown when all is done.</summary>
    public void CommitTransaction(UdDataChangeSet? changeSet = null)
    {
        if (!IsTransactionOpened) throw new InvalidOperationException("Transaction not active");
        IsTransactionOpened = false;

        Exception? failure = null;
        Reactive.Hold();
        try
        {
            using (Reactive.Untracked())
            {
                if (changeSet is not null) RecordChanges(changeSet);
                var first = changedNodes.Count;
                FlushChanges();
                var end = changedNodes.Count;
                for (var i = first; i < end; i++) changedNodes[i].RaiseSelfChanged(ref failure);
                changedNodes.RemoveRange(first, end - first);
            }
        }
        finally
        {
            Reactive.RunReactions();
            Reactive.Release();
        }

        if (failure is not null) ExceptionDispatchInfo.Throw(failure);
    }

    /// <summary>Closes a transaction that has written nothing.</summary>
    public void CancelTransaction()
    {
        if (!IsTransactionOpened) throw new InvalidOperationException("Transaction not active");
        if (HasWrites) throw new InvalidOperationException("The transaction has written already");
        IsTransactionOpened = false;
    }

    public UdTransactionScope BeginTransactionScope()
    {
        BeginTransaction();
        return new UdTransactionScope(this);
    }

    internal void Notify(UdObjectBase node) => changedNodes.Add(node);

    public override void Serialize(ref MessagePackWriter writer, MessagePackSerializerOptions options) => Record.Serialize(ref writer, options);

    public override void Deserialize(ref MessagePackReader reader, MessagePackSerializerOptions options)
    {
        if (!reader.TryReadNil()) Record.Deserialize(ref reader, options);
    }

    protected internal override void AddChild(string key, UdObjectBase child)
    {
    }

    protected override void RecordChangeSet(UdDataChangeSet changeSet) => Record.RecordChanges(changeSet);

    protected override void FlushAndClearModifications() => Record.FlushChanges();

    /// <summary>The tree of a new game.</summary>
    public static UdRoot<T> Create<T>(Func<UdArgs, T> factory) where T : UdObject
    {
        using (Reactive.Untracked()) return new UdRoot<T>(factory);
    }

    /// <summary>Reads a tree. Keys that it doesn't know are skipped, missing ones keep their first values.</summary>
    public static UdRoot<T> FromMemory<T>(Func<UdArgs, T> factory, ReadOnlyMemory<byte> input) where T : UdObject
    {
        using (Reactive.Untracked())
        {
            var root = new UdRoot<T>(factory);
            var reader = new MessagePackReader(input);
            root.Deserialize(ref reader, SavedForms.Options);
            return root;
        }
    }

    public static void Serialize(UdRoot root, IBufferWriter<byte> output)
    {
        var writer = new MessagePackWriter(output);
        root.Serialize(ref writer, SavedForms.Options);
        writer.Flush();
    }

    public static string SerializeToJson(UdRoot root) => root.ToString();

    public static UdRoot<T> DeserializeFromJson<T>(string json, Func<UdArgs, T> factory) where T : UdObject =>
        FromMemory(factory, MessagePackSerializer.ConvertFromJson(json, SavedForms.Options));
}

/// <summary>A saved tree with its root record.</summary>
public sealed class UdRoot<T> : UdRoot where T : UdObject
{
    internal UdRoot(Func<UdArgs, T> factory) => Value = factory(new UdArgs(this, null));

    public T Value { get; }

    protected override UdObject Record => Value;
}

/// <summary>Commits its transaction when it is left.</summary>
public readonly struct UdTransactionScope(UdRoot root) : IDisposable
{
    public void Dispose() => root.CommitTransaction();
}
