namespace Grellix.Engine;

/// <summary>A state that an entity can be in. All machines share it; what differs between entities lies in the state's component.</summary>
public abstract class State
{
    private protected State(string name) => Name = name;

    /// <summary>The component's bare name, after the parent's: "Patrol.Idle".</summary>
    public string Name { get; }

    internal abstract void Leave(Entity entity);

    public override string ToString() => Name;
}

/// <summary>While an entity is in it, it carries <typeparamref name="T"/>.</summary>
public sealed class State<T>() : State(typeof(T).Name) where T : struct
{
    internal override void Leave(Entity entity) => entity.Remove<T>();
}

/// <summary>While an entity is in it, it carries its parent's component, too.</summary>
public sealed class SubState<TParent, T>(State<TParent> parent) : State($"{parent.Name}.{typeof(T).Name}")
    where TParent : struct
    where T : struct
{
    internal override void Leave(Entity entity)
    {
        entity.Remove<T>();
        parent.Leave(entity);
    }
}

/// <summary>Keeps an entity in one state at a time.</summary>
public struct StateMachine(Entity owner)
{
    public Entity Owner { get; } = owner;

    public State? Current { get; private set; }

    /// <summary>True for exactly that state, not for its parent.</summary>
    public readonly bool Is(State state) => ReferenceEquals(Current, state);

    public void GoTo<T>(State<T> state, T data = default) where T : struct
    {
        Current?.Leave(Owner);
        Current = state;
        Owner.Set(data);
    }

    public void GoTo<TParent, T>(SubState<TParent, T> state, TParent parentData, T data = default)
        where TParent : struct
        where T : struct
    {
        Current?.Leave(Owner);
        Current = state;
        Owner.Set(parentData);
        Owner.Set(data);
    }
}
