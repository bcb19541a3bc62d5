/*
 * Ties keyed children into one saved map. A child registers through AddChild while its
 * UdObjectBase constructor runs, so the order of construction is the order in which children are
 * written, recorded and flushed. Loading finds them by key instead, whatever the order of the
 * input, and keeps the raw bytes of other keys for the next save.
 */
using System.Buffers;
using MessagePack;

namespace Grellix.Framework;

/// <summary>A saved record. Its constructor builds a child for each key, in the order of the file.</summary>
public abstract class UdObject(UdArgs args) : UdObjectBase(args)
{
    readonly List<UdObjectBase> children = [];

    /// <summary>What another version has saved here. It is written back as it was.</summary>
    OrderedDictionary<string, byte[]>? unknown;

    protected UdArgs Child(string key) => new(this, key);

    protected internal sealed override void AddChild(string key, UdObjectBase child)
    {
        if (TryGetChild(key, out _)) throw new UdDuplicatedPropertyKeyException($"Duplicated key '{key}' in {GetType().Name}");
        children.Add(child);
    }

    public bool TryGetChild(string? key, out UdObjectBase child)
    {
        foreach (var candidate in children)
        {
            if (candidate.MyKey != key) continue;
            child = candidate;
            return true;
        }

        child = null!;
        return false;
    }

    public sealed override void Serialize(ref MessagePackWriter writer, MessagePackSerializerOptions options)
    {
        // The header must count what both loops write: 3 children and 2 unknown keys give 5.
        writer.WriteMapHeader(children.Count + (unknown?.Count ?? 0));
        foreach (var child in children)
        {
            writer.Write(child.MyKey);
            child.Serialize(ref writer, options);
        }

        if (unknown is null) return;
        foreach (var (key, content) in unknown)
        {
            writer.Write(key);
            writer.WriteRaw(content);
        }
    }

    public sealed override void Deserialize(ref MessagePackReader reader, MessagePackSerializerOptions options)
    {
        options.Security.DepthStep(ref reader);
        for (var left = reader.ReadMapHeader(); left > 0; left--)
        {
            var key = SavedForms.ReadKey(ref reader);
            // A child whose key is missing isn't touched and keeps its value. Raw content is
            // copied, as it would otherwise point into the input; a repeated unknown key keeps the
            // last.
            if (TryGetChild(key, out var child)) child.Deserialize(ref reader, options);
            else (unknown ??= [])[key] = reader.ReadRaw().ToArray();
        }

        reader.Depth--;
    }

    protected sealed override void RecordChangeSet(UdDataChangeSet changeSet)
    {
        // Children without a mark return at once. This pass has to come before the flush, which
        // clears the marks.
        foreach (var child in children) child.RecordChanges(changeSet);
    }

    protected sealed override void FlushAndClearModifications()
    {
        foreach (var child in children) child.FlushChanges();
    }
}

public sealed class UdDuplicatedPropertyKeyException(string message) : Exception(message);
