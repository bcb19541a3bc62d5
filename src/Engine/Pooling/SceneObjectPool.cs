using System.Numerics;

namespace Grellix.Engine;

/// <summary>Hands out instances of templates, and takes them back to hand them out again as if they were new.</summary>
public static class SceneObjectPool
{
    [ThreadStatic] static Dictionary<Template, Pool>? pools;

    static Dictionary<Template, Pool> Pools => pools ??= [];

    /// <summary>Forgets all pools.</summary>
    public static void Initialize() => Pools.Clear();

    /// <summary>An active instance at this place of the world.</summary>
    public static SceneObject Instantiate(Template template, Vector3 position, Quaternion rotation, Transform? parent = null)
    {
        ArgumentNullException.ThrowIfNull(template);
        return GetPool(template).Get(position, rotation, parent);
    }

    /// <summary>Gives an instance back. One that didn't come from here is destroyed; one that was given back before is left alone.</summary>
    public static void Destroy(SceneObject? instance, bool deactivate = true) => Destroy(instance, 0, deactivate);

    public static void Destroy(SceneObject? instance, float delay, bool deactivate = true)
    {
        if (instance is null)
        {
            Log.Warning("[SceneObjectPool] object is null");
            return;
        }

        if (instance.Get<PoolID>() is not { } id)
        {
            if (!instance.IsAlive) return;
            Log.Error($"[SceneObjectPool] PoolID component not attached ({instance.Path})");
            instance.Destroy(delay);
        }
        else if (id.Template is not null && instance.IsAlive)
        {
            if (Pools.TryGetValue(id.Template, out var pool) && pool.IsAlive)
            {
                id.Template = null;
                pool.Return(instance, deactivate);
                return;
            }

            Log.Error($"[SceneObjectPool] pool for object not exists ({instance.Path})");
            instance.Destroy(delay);
        }
    }

    /// <summary>The template's pool. It goes with the scene in which it was made; then the next call makes another.</summary>
    public static Pool GetPool(Template template)
    {
        ArgumentNullException.ThrowIfNull(template);
        if (Pools.TryGetValue(template, out var pool) && pool.IsAlive) return pool;

        pool = new SceneObject("Pool").Add<Pool>();
        pool.Init(template);
        return Pools[template] = pool;
    }
}

/// <summary>The instances of one template that wait for their next use.</summary>
public sealed class Pool : Script
{
    readonly Stack<SceneObject> stack = new();
    Template? template;

    public int Count => stack.Count;

    public void Init(Template template)
    {
        ArgumentNullException.ThrowIfNull(template);
        this.template = template;
    }

    public SceneObject Get(Vector3 position, Quaternion rotation, Transform? parent)
    {
        if (!IsAlive) throw new InvalidOperationException("Cannot get object from destroyed pool");

        while (stack.TryPop(out var instance))
        {
            if (!instance.IsAlive) continue;
            instance.Active = false;
            instance.Restore();
            instance.Transform.SetParent(parent, keepPlace: false);
            instance.Transform.Place(position, rotation);
            instance.Get<PoolID>()!.Template = template;
            instance.Active = true;
            return instance;
        }

        var made = template!.Instantiate(position, rotation, parent);
        made.AddLasting(new PoolID { Template = template });
        made.Active = true;
        return made;
    }

    public void Return(SceneObject? instance, bool deactivate)
    {
        if (!IsAlive || instance is not { IsAlive: true }) return;
        if (deactivate) instance.Active = false;
        Tween.StopAll(instance.Transform, andBelow: true);
        instance.Transform.SetParent(Transform);
        stack.Push(instance);
    }
}

/// <summary>Marks an instance that came from a pool.</summary>
public sealed class PoolID : Script
{
    /// <summary>Nothing while the instance is in its pool.</summary>
    public Template? Template { get; internal set; }
}
