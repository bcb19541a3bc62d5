namespace Grellix.Game;

/// <summary>How a portal looks while it is shown what the reactor has brought.</summary>
public struct PortalComponent
{
    public SceneObject portalFailRoot, portalSuccessRoot;
}

public sealed class PortalProvider : EntityProvider<PortalComponent>;

/// <summary>Wakes the portal once the reactor has succeeded.</summary>
public sealed class PortalSystem(World world, ReactorsModel reactors) : GameSystem
{
    public const string Portal = "Portal";

    readonly Filter portals = world.Filter.With<ConstructionComponent>().With<PortalComponent>().With<ConstructionVirtualCameraComponent>().Build();

    public override void Wake()
    {
        if (reactors.IsPortalActive) SetPortalState(Portal, state: true, showParticles: true);
    }

    /// <returns>The portal, or none.</returns>
    public Entity FindEntityByKey(string key)
    {
        foreach (var portal in portals)
            if (portal.Get<ConstructionComponent>().model.Key == key) return portal;
        return default;
    }

    /// <param name="portalKey">Its construction.</param>
    /// <param name="state">Whether it is awake.</param>
    /// <param name="showParticles">Without them it stands there as if nothing had ever happened.</param>
    public void SetPortalState(string portalKey, bool state, bool showParticles)
    {
        if (FindEntityByKey(portalKey) is not { IsAlive: true } portal) return;
        var looks = portal.Get<PortalComponent>();
        looks.portalFailRoot.Active = showParticles && !state;
        looks.portalSuccessRoot.Active = showParticles && state;
    }
}
