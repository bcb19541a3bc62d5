using System.Numerics;

namespace Grellix.Game;

/// <summary>A decoration that comes with the levels of a construction.</summary>
public struct VisualUpgradeConstructionComponent
{
    /// <summary>Its text is "FOCUS_" and this. If it is that of a ring, nothing else tells who has come there. None: it is only for looks, and simply stands there.</summary>
    public string key;
    public string constructionKey;

    /// <summary>It comes only when this can be used, whichever construction that waits for. None: with the levels alone.</summary>
    public string? reactor;

    /// <summary>The text speaks of what lies behind this gate. While that is closed, nobody is shown the way there. None: it speaks of no gate.</summary>
    public string? gate;
    public SceneObject sceneObjectRoot;
    public SceneObject? particleSystem;

    /// <summary>From the decoration to where the camera looks.</summary>
    public Vector3 offset;

    /// <summary>How large it is for the camera, with what else is to be seen. 0: as everything.</summary>
    public float focusScale;

    /// <summary>From the decoration to where the creature stands while it is shown. None: it makes room.</summary>
    public Vector3 pose;

    /// <summary>It is there from this level on.</summary>
    public int minLevel;

    /// <summary>And no longer from this one on. Without an end it isn't above the first.</summary>
    public int maxLevel;
}

public sealed class VisualUpgradeConstructionProvider : StandingProvider<VisualUpgradeConstructionComponent>;

/// <summary>Shows the decorations that the player has when he enters a place. New ones appear when the camera shows them.</summary>
public sealed class VisualUpgradeConstructionSystem(World world, ConstructionsModel constructions, ReactorsModel reactors) : GameSystem
{
    readonly Filter decorations = world.Filter.With<VisualUpgradeConstructionComponent>().Build();
    EntityStates<bool>? known;

    public override void Wake() => known = EntityStates(decorations, SetUp);

    public override void Update(float dt) => known!.Process();

    /// <summary>Those that a new level of the construction may bring or take away.</summary>
    public List<Entity> GetEntitiesByKey(string constructionKey)
    {
        known!.Process();
        var found = new List<Entity>();
        foreach (var decoration in decorations)
            if (decoration.Get<VisualUpgradeConstructionComponent>() is var one && (one.constructionKey == constructionKey || one.reactor is { Length: > 0 })) found.Add(decoration);
        return found;
    }

    public bool IsDue(in VisualUpgradeConstructionComponent decoration) =>
        constructions.Get(decoration.constructionKey).Lvl is var level && level >= decoration.minLevel && (decoration.minLevel >= decoration.maxLevel || level < decoration.maxLevel)
        && (decoration.reactor is not { Length: > 0 } reactor || reactors.Get(reactor).IsActive);

    bool SetUp(Entity entity)
    {
        var decoration = entity.Get<VisualUpgradeConstructionComponent>();
        var root = decoration.sceneObjectRoot;
        root.Active = IsDue(decoration);
        entity.Set(new PositionComponent { position = root.Transform.Position + decoration.offset });
        if (decoration.focusScale > 0) entity.Set(new FocusScaleComponent { scale = new(decoration.focusScale) });
        return root.Active;
    }
}
