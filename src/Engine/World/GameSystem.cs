namespace Grellix.Engine;

/// <summary>One piece of behaviour. There is one instance of each class, made by injection; it outlives the places it works in.</summary>
public abstract class GameSystem : IDisposable
{
    readonly List<EntityStates> states = [];
    int statesBeforeWake;

    /// <summary>A switched-off system keeps its place in the order.</summary>
    public bool Enabled { get; set; } = true;

    /// <summary>Called each time its group joins the world.</summary>
    public virtual void Wake()
    {
    }

    /// <param name="dt">Scaled seconds since the last frame.</param>
    public virtual void Update(float dt)
    {
    }

    /// <summary>Called each time its group leaves the world. Drops all that belongs to the place.</summary>
    public virtual void Dispose()
    {
    }

    /// <summary>A record of the system's own for each entity of the filter. When the system is disposed, the ones left are ended first.</summary>
    protected EntityStates<T> EntityStates<T>(Filter filter, Func<Entity, T> enter, Action<Entity, T>? exit = null)
    {
        var made = new EntityStates<T>(filter, enter, exit);
        states.Add(made);
        return made;
    }

    /// <summary>For a system that has something to do when an entity comes, and nothing to remember.</summary>
    protected EntityStates<Entity> EntityStates(Filter filter, Action<Entity> enter) => EntityStates(filter, entity =>
    {
        enter(entity);
        return entity;
    });

    internal void Join()
    {
        Enabled = true;
        statesBeforeWake = states.Count;
        Wake();
    }

    internal void Leave()
    {
        foreach (var state in states) state.EndAll();
        states.RemoveRange(statesBeforeWake, states.Count - statesBeforeWake);
        Dispose();
    }
}

/// <summary>Marks a system that runs after all ordinary ones, and is disposed after them.</summary>
public interface ILateSystem;

/// <summary>Marks a system that runs last, and is disposed last.</summary>
public interface ICleanupSystem;

/// <summary>Systems that join and leave the world together, in their order.</summary>
public sealed class SystemGroup
{
    internal readonly List<GameSystem> Ordinary = [], Late = [], Cleanup = [];
    readonly List<GameSystem> all = [];

    /// <summary>The systems in order. One may stand here twice: then it updates twice a frame.</summary>
    public IReadOnlyList<GameSystem> Systems => all;

    internal bool IsJoined { get; set; }

    public void Add(GameSystem system)
    {
        if (IsJoined) throw new InvalidOperationException($"{system.GetType().Name} can't be added to a group that runs already");
        all.Add(system);
        (system switch { ICleanupSystem => Cleanup, ILateSystem => Late, _ => Ordinary }).Add(system);
    }
}
