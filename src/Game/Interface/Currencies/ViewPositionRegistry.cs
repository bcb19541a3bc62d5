using System.Numerics;

namespace Grellix.Game;

/// <summary>Where things of a view are on the screen, so that icons can fly to them.</summary>
public interface IViewPositionRegistry
{
    void Set(string key, Vector3 position);

    bool TryGet(string key, out Vector3 position);

    bool TryClear(string key);
}

public sealed class ViewPositionRegistry : IViewPositionRegistry
{
    readonly Dictionary<string, Vector3> positions = [];

    public void Set(string key, Vector3 position) => positions[key] = position;

    public bool TryGet(string key, out Vector3 position) => positions.TryGetValue(key, out position);

    public bool TryClear(string key) => positions.Remove(key);

    public IReadOnlyCollection<Vector3> All => positions.Values;
}
