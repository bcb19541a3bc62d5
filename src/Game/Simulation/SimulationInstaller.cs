namespace Grellix.Game;

/// <summary>Brings a place to life: while its object is switched on, the systems run.</summary>
public sealed class SimulationInstaller : Script
{
    /// <summary>Groups with lower numbers run before this one.</summary>
    public int order;

    SystemGroup? group;
    bool isStarted;

    /// <summary>All other objects of the place are awake by now.</summary>
    protected override void OnStarted()
    {
        isStarted = true;
        Object.Scene.Lifetime.Register(Leave); // before the first of the place's objects goes
        Join();
    }

    protected override void OnEnabled()
    {
        if (isStarted) Join();
    }

    protected override void OnDisabled() => Leave();

    void Join()
    {
        CheckPlace();
        group = new SystemGroup();
        foreach (var system in SimulationOrder.Rows) group.Add(World.Default.System(system));
        World.Default.AddGroup(order, group);
    }

    /// <summary>Names what a place can't do without.</summary>
    void CheckPlace()
    {
        if (!World.Default.Ground.IsThere) Log.Error($"The place '{Object.Scene}' has no ground: it needs a {nameof(GroundArea)}");
        if (Scenes.Get<MainCameraProvider>() is null) Log.Error($"The place '{Object.Scene}' has no main camera: it needs a {nameof(MainCameraProvider)}");
        if (Scenes.Get<PlayerCameraProvider>() is null) Log.Error($"The place '{Object.Scene}' has no view of the player: it needs a {nameof(PlayerCameraProvider)}");
    }

    void Leave()
    {
        if (group is null) return;
        World.Default.RemoveGroup(group);
        group = null;
    }
}
