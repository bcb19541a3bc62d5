/*
 * Gives each pair of key and tag its own filtered BoostValue over the Boost that the wrapped
 * collection holds. Values are made on first use and kept in the cache, so later reads share their
 * computed parts.
 */
namespace Grellix.Framework;

/// <summary>The same modifiers seen by tag: a modifier with tags counts only for these, one without counts for every tag.</summary>
public sealed class TaggedBoostCollection<T>(
    Lifetime lifetime, BoostCollection<T> boosts, Func<BoostInfo, List<BoostTag>?> tagSelector, Func<BoostInfo, bool> globalFilter) where T : notnull
{
    readonly Dictionary<(T Key, BoostTag Tag), BoostValue> cache = [];

    public Lifetime Lifetime { get; } = lifetime;

    public BoostCollection<T> Boosts { get; } = boosts;

    public BigDouble Get(T key, BoostTag tag) => GetBoostValue(key, tag).Value;

    public BoostValue GetBoostValue(T key, BoostTag tag) => cache.TryGetValue((key, tag), out var value) ? value : CreateBoostValue(key, tag);

    public bool HasNonzeroBoost(T key, BoostTag tag)
    {
        var value = GetBoostValue(key, tag);
        return value.HasAnyBoost && value.Value > BigDouble.Zero;
    }

    public BoostDetails CreateDetails(T key, BoostTag tag) => GetBoostValue(key, tag).Details;

    /// <summary>
    /// Looks at all registered modifiers, including disabled ones and those that globalFilter
    /// rejects.
    /// </summary>
    public IEnumerable<BoostTag> EnumerateAllTags(T key) => Boosts.Get(key).EnumerateBootInfos().SelectMany(info => tagSelector(info) ?? []).Distinct();

    /// <summary>
    /// A null tag list passes for every tag, since null != false is true. An empty list passes for
    /// none.
    /// </summary>
    BoostValue CreateBoostValue(T key, BoostTag tag) =>
        cache[(key, tag)] = Boosts.Get(key).CreateFilteredValue(info => globalFilter(info) && tagSelector(info)?.Contains(tag) != false);
}
