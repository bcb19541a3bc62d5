using System.Buffers;
using MessagePack;

namespace Grellix.Framework;

/// <summary>Where a new node of the saved tree belongs: the node that will own it, and its key there.</summary>
public readonly record struct UdArgs(UdObjectBase? Parent, string? Key);

/// <summary>A node of the saved tree. Reading it is tracked, writing it needs an open transaction.</summary>
public abstract class UdObjectBase
{
    [ThreadStatic] static ArrayBufferWriter<byte>? spareBuffer;

    readonly UdRoot root;
    readonly Atom<int> version;

    /// <summary>This node, or one below it, was written since the last commit.</summary>
    bool hasChanges;

    protected UdObjectBase(UdArgs args)
    {
        MyParent = args.Parent;
        MyKey = args.Key!;
        root = args.Parent?.root ?? (UdRoot)this;
        version = new Atom<int>(root.TransactionVersion);
        args.Parent?.AddChild(MyKey, this);
    }

    public UdObjectBase? MyParent { get; }

    /// <summary>The key in the parent. The root and its record have none.</summary>
    public string MyKey { get; }

    public int TransactionVersion => root.TransactionCount;

    public bool IsTransactionActive => root.IsTransactionOpened;

    /// <summary>Raised when a commit has changed this node: after all marks are cleared, in tree order.</summary>
    public event Action? SelfChanged;

    public abstract void Serialize(ref MessagePackWriter writer, MessagePackSerializerOptions options);

    public abstract void Deserialize(ref MessagePackReader reader, MessagePackSerializerOptions options);

    /// <summary>Tells the change set what was changed here and below.</summary>
    internal void RecordChanges(UdDataChangeSet changeSet)
    {
        if (hasChanges) RecordChangeSet(changeSet);
    }

    /// <summary>Clears the marks here and below.</summary>
    internal void FlushChanges()
    {
        if (!hasChanges) return;
        hasChanges = false;
        FlushAndClearModifications();
    }

    internal void RaiseSelfChanged(ref Exception? failure)
    {
        foreach (var handler in Delegate.EnumerateInvocationList(SelfChanged))
        {
            try
            {
                handler();
            }
            catch (Exception exception)
            {
                if (failure is null) failure = exception;
                else Log.Exception(exception, $"A watcher of '{MyKey}' failed");
            }
        }
    }

    protected internal abstract void AddChild(string key, UdObjectBase child);

    protected abstract void RecordChangeSet(UdDataChangeSet changeSet);

    protected abstract void FlushAndClearModifications();

    /// <summary>A node right below this one has its first change since the last commit.</summary>
    private protected virtual void OnChildChanged(UdObjectBase child)
    {
    }

    protected void Track() => _ = version.Value;

    protected void Invalidate() => version.Invalidate();

    protected void AssertTransactionActive()
    {
        if (!IsTransactionActive) throw new InvalidOperationException("Cannot modify user data outside of transaction");
    }

    /// <summary>Marks the way to the root, so that a commit walks only what has changed, and wakes the readers.</summary>
    private protected void MarkChanged()
    {
        root.HasWrites = true;
        for (var node = this; !node.hasChanges; node = node.MyParent)
        {
            node.hasChanges = true;
            if (node.MyParent is null) break;
            node.MyParent.OnChildChanged(node);
        }

        Invalidate();
    }

    private protected void NotifySelfChanged()
    {
        version.Value = TransactionVersion;
        if (SelfChanged is not null) root.Notify(this);
    }

    /// <summary>The saved form as JSON.</summary>
    public override string ToString()
    {
        var buffer = spareBuffer ?? new ArrayBufferWriter<byte>();
        spareBuffer = null;
        try
        {
            var writer = new MessagePackWriter(buffer);
            Serialize(ref writer, SavedForms.Options);
            writer.Flush();
            return MessagePackSerializer.ConvertToJson(buffer.WrittenMemory, SavedForms.Options);
        }
        finally
        {
            buffer.ResetWrittenCount();
            spareBuffer = buffer;
        }
    }
}
