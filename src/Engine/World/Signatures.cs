namespace Grellix.Engine;

/// <summary>All entities of a place, what they carry, and the systems that move them.</summary>
public sealed class World
{
    /// <summary>The world that turns with the frames: one per thread.</summary>
    public static World Default => throw new NotImplementedException();

    /// <summary>Hears of a system that threw: the phase ("Update") and the exception. It is logged as well.</summary>
    public event Action<string, Exception>? Failed { add => throw new NotImplementedException(); remove => throw new NotImplementedException(); }

    public FilterBuilder Filter => throw new NotImplementedException();

    public Entity CreateEntity() => throw new NotImplementedException();

    /// <summary>Brings all filters up to date.</summary>
    public void Commit() => throw new NotImplementedException();

    public void PublishNextFrame<T>(in T data) where T : struct => throw new NotImplementedException();

    public EventStream<T> Events<T>() where T : struct => throw new NotImplementedException();

    /// <summary>The <see cref="EventStream{T}"/> of a type known at run time.</summary>
    public object Events(Type dataType) => throw new NotImplementedException();

    public ComponentStore<T> Store<T>() where T : struct => throw new NotImplementedException();

    /// <summary>The <see cref="ComponentStore{T}"/> of a type known at run time.</summary>
    public object Store(Type componentType) => throw new NotImplementedException();

    /// <summary>Makes a system findable by its exact class. That alone doesn't run it.</summary>
    public void Register(GameSystem system) => throw new NotImplementedException();

    public T System<T>() where T : GameSystem => throw new NotImplementedException();

    public GameSystem System(Type systemClass) => throw new NotImplementedException();

    /// <summary>The group's systems wake in order and run from now on, after the groups with lower numbers.</summary>
    public void AddGroup(int order, SystemGroup group) => throw new NotImplementedException();

    /// <summary>Disposes the group's systems: ordinary ones, then late, then clean-up ones.</summary>
    public void RemoveGroup(SystemGroup group) => throw new NotImplementedException();
}

/// <summary>Names one thing of a world. The default value names nothing.</summary>
public readonly struct Entity : IEquatable<Entity>
{
    public bool IsAlive => throw new NotImplementedException();

    public bool Has<T>() where T : struct => throw new NotImplementedException();

    public ref T Get<T>() where T : struct => throw new NotImplementedException();

    public bool TryGet<T>(out T component) where T : struct => throw new NotImplementedException();

    public void Set<T>(in T component = default) where T : struct => throw new NotImplementedException();

    public bool Remove<T>() where T : struct => throw new NotImplementedException();

    public void Destroy() => throw new NotImplementedException();

    public bool Equals(Entity other) => throw new NotImplementedException();
}

public sealed class ComponentStore<T> where T : struct;

/// <summary>What was published last frame, readable by everybody during this one.</summary>
public sealed class EventStream<T> where T : struct
{
    public ReadOnlySpan<T> Current => throw new NotImplementedException();

    public ReadOnlySpan<T>.Enumerator GetEnumerator() => Current.GetEnumerator();

    /// <summary>Called once at the start of each frame that has something to read.</summary>
    public void Subscribe(Lifetime lifetime, Action<ReadOnlySpan<T>> onBatch) => throw new NotImplementedException();
}

/// <summary>Makes filters: <c>world.Filter.With&lt;A&gt;().Without&lt;B&gt;().Build()</c>.</summary>
public sealed class FilterBuilder
{
    public FilterBuilder With<T>() where T : struct => throw new NotImplementedException();

    public FilterBuilder Without<T>() where T : struct => throw new NotImplementedException();

    public Filter Build() => throw new NotImplementedException();
}

/// <summary>The entities that carry a certain set of components, as of the last commit.</summary>
public sealed class Filter
{
    public int Count => throw new NotImplementedException();

    public bool IsEmpty => throw new NotImplementedException();

    public bool TryFirst(out Entity entity) => throw new NotImplementedException();
}

/// <summary>One piece of behaviour. There is one instance of each class, made by injection.</summary>
public abstract class GameSystem : IDisposable
{
    /// <summary>A switched-off system keeps its place in the order.</summary>
    public bool Enabled { get; set; } = true;

    /// <summary>Called each time its group joins the world.</summary>
    public virtual void Wake()
    {
    }

    public virtual void Update(float dt)
    {
    }

    /// <summary>Called each time its group leaves the world. Drops all that belongs to the place.</summary>
    public virtual void Dispose()
    {
    }
}

/// <summary>Marks a system that runs after all ordinary ones.</summary>
public interface ILateSystem;

/// <summary>Marks a system that runs and is disposed last.</summary>
public interface ICleanupSystem;

/// <summary>Systems that join and leave the world together, in their order.</summary>
public sealed class SystemGroup
{
    public void Add(GameSystem system) => throw new NotImplementedException();
}
