using System.Buffers;
using System.Text;
using MessagePack;

namespace Grellix.Framework;

/// <summary>Is told at a commit what the transaction has changed.</summary>
public abstract class UdDataChangeSet
{
    /// <summary>The node's present content is new.</summary>
    public abstract void Update(UdObjectBase node);

    public abstract void Delete(UdObjectBase node);

    /// <summary>The keys from the outermost record down to the node.</summary>
    private protected static List<string> PathOf(UdObjectBase node)
    {
        var path = new List<string>();
        for (var at = node; at?.MyKey is not null; at = at.MyParent) path.Insert(0, at.MyKey);
        return path;
    }
}

/// <summary>Changes as readable text, a line each.</summary>
public sealed class UdDebugStringDataChangeSet : UdDataChangeSet
{
    readonly StringBuilder text = new();

    public override void Update(UdObjectBase node) => Append(" + ", node).Append(" = ").Append(node).Append('\n');

    public override void Delete(UdObjectBase node) => Append(" - ", node).Append('\n');

    public string Stringify() => text.ToString();

    public void Clear() => text.Clear();

    StringBuilder Append(string mark, UdObjectBase node)
    {
        text.Append(mark);
        foreach (var key in PathOf(node)) text.Append(key).Append('/');
        return text;
    }
}

/// <summary>Changes as a compact journal: an array of entries "add", path, content or "del", path, nil.</summary>
public sealed class UdMessagePackDataChangeSet : UdDataChangeSet
{
    readonly ArrayBufferWriter<byte> stream = new();
    int entries;

    public override void Update(UdObjectBase node)
    {
        var writer = Begin("add", node);
        node.Serialize(ref writer, SavedForms.Options);
        writer.Flush();
    }

    public override void Delete(UdObjectBase node)
    {
        var writer = Begin("del", node);
        writer.WriteNil();
        writer.Flush();
    }

    public void WriteTo(IBufferWriter<byte> output)
    {
        var writer = new MessagePackWriter(output);
        writer.WriteArrayHeader(entries);
        writer.WriteRaw(stream.WrittenSpan);
        writer.Flush();
    }

    MessagePackWriter Begin(string kind, UdObjectBase node)
    {
        entries++;
        var path = PathOf(node);
        var writer = new MessagePackWriter(stream);
        writer.WriteArrayHeader(path.Count + 2);
        writer.Write(kind);
        foreach (var key in path) writer.Write(key);
        return writer;
    }
}
