namespace Grellix.Framework;

/// <summary>An object through which the game reads the saved state and makes sense of it.</summary>
public abstract class Model(Lifetime lifetime)
{
    /// <summary>Bounds all that the model computes and follows.</summary>
    public virtual Lifetime Lifetime => lifetime;

    /// <summary>A rank for those who sort models. They are initialised in the order of their registration all the same.</summary>
    public virtual int Priority => ModelPriority.NORMAL;

    /// <summary>Called once, when all modules are installed. Overrides call the base first.</summary>
    public virtual void Initialize()
    {
    }

    protected void EnsureAccessAllowed()
    {
        if (ModelSafety.TryGetAccessException(this, out var error)) throw error;
    }
}

public static class ModelPriority
{
    public const int EARLY = -100;
    public const int NORMAL = 0;
    public const int LATE = 100;
}

/// <summary>A definition together with its saved record.</summary>
public abstract class Model<TDef, TData>(Lifetime lifetime, TDef def, TData data) : Model(lifetime)
    where TDef : class
    where TData : UdObject
{
    public readonly TDef Def = def;
    public readonly TData Data = data;
}
