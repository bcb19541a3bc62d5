namespace Grellix.Engine;

/// <summary>Names one thing of a world. The default value names nothing.</summary>
public readonly struct Entity : IEquatable<Entity>
{
    internal readonly int Slot, Generation;

    internal Entity(World world, int slot, int generation)
    {
        World = world;
        Slot = slot;
        Generation = generation;
    }

    public World World { get; }

    public bool IsAlive => World is not null && World.IsAlive(this);

    public bool Has<T>() where T : struct => Store<T>().Has(this);

    /// <summary>The component itself, to be read and written in place. It stays good while other entities change.</summary>
    public ref T Get<T>() where T : struct => ref Store<T>().Get(this);

    public bool TryGet<T>(out T component) where T : struct => Store<T>().TryGet(this, out component);

    /// <summary>Adds the component or replaces it.</summary>
    public void Set<T>(in T component = default) where T : struct => Store<T>().Set(this, component);

    public bool Remove<T>() where T : struct => Store<T>().Remove(this);

    /// <summary>Ends the entity and its components at once.</summary>
    public void Destroy()
    {
        if (!IsAlive) throw new InvalidOperationException($"{this} can't be destroyed: it doesn't exist");
        World.Destroy(this);
    }

    public bool Equals(Entity other) => Slot == other.Slot && Generation == other.Generation && ReferenceEquals(World, other.World);

    public override bool Equals(object? obj) => obj is Entity other && Equals(other);

    public override int GetHashCode() => HashCode.Combine(Slot, Generation);

    public override string ToString() => World is null ? "No entity" : $"Entity {Slot}:{Generation}";

    public static bool operator ==(Entity one, Entity other) => one.Equals(other);

    public static bool operator !=(Entity one, Entity other) => !one.Equals(other);

    ComponentStore<T> Store<T>() where T : struct =>
        World?.Store<T>() ?? throw new InvalidOperationException($"No entity was given to ask for its {typeof(T).Name}");
}
