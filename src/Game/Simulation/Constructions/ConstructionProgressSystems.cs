namespace Grellix.Game;

/// <summary>On a building that takes its time: what is seen while it is built, and afterwards.</summary>
public sealed class ConstructionProgressConfig : Script
{
    public SceneObject? inProgressRoot;
    public SceneObject? defaultRoot;
    public SceneObject? finishedRoot;

    /// <summary>Goes for good once it is built.</summary>
    public SceneObject? finishedDisableRoot;

    /// <summary>Comes when the camera shows that it has begun.</summary>
    public SceneObject? begunFeast;

    public WorldTimer? worldTimer;

    /// <summary>Said when the camera shows it.</summary>
    public string finishedMessage = "";
}

public struct ConstructionProgressComponent
{
    public ConstructionProgressConfig config;
    public ConstructionProgressModel? model;

    /// <summary>The camera shows it when it is built.</summary>
    public bool needToFocus;
}

public sealed class ConstructionProgressProvider : EntityProvider<ConstructionProgressComponent>;

/// <summary>It is being built just now.</summary>
public struct ConstructionProgressActiveMarker;

/// <summary>Marks the buildings that are being built, and says when one of them is ready, unless the line at the top does, or the camera shows it. So does the kettle, if there is something to brew.</summary>
public sealed class ConstructionProgressCheckSystem(World world, ConstructionsProgressModel progress, GuidanceModel guidance, ArtefactPlansModel plans) : GameSystem
{
    readonly Filter builds = world.Filter.With<ConstructionProgressComponent>().With<ConstructionComponent>().With<InLocationZoneMarker>().Build();
    readonly HashSet<string> running = [];

    public override void Update(float dt)
    {
        foreach (var one in progress.Values)
        {
            if (one.InProgress) running.Add(one.Key);
            else if (running.Remove(one.Key) && one.IsReady && guidance.Next?.About != one.Key && !IsShown(one.Key)) Tell(one);
        }

        if (!plans.TryGet(CoreConstants.Artefacts.DEFAULT_PLAN, out var charm) || !charm.IsUnlocked) running.Add(CoreConstants.Artefacts.DEFAULT_PLAN);
        else if (running.Remove(charm.Key) && charm.HasMaterials) world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.READY, LocalizationService.Localize(CoreConstants.Artefacts.KETTLE)));

        foreach (var build in builds)
        {
            var inProgress = build.Get<ConstructionProgressComponent>().model is { InProgress: true };
            if (inProgress == build.Has<ConstructionProgressActiveMarker>()) continue;
            if (inProgress) build.Set<ConstructionProgressActiveMarker>();
            else build.Remove<ConstructionProgressActiveMarker>();
        }
    }

    void Tell(ConstructionProgressModel built) =>
        world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.READY, LocalizationService.Localize(built.Key)) { isOver = () => !built.IsReady });

    bool IsShown(string building) => world.System<ConstructionFocusSystem>().GetFocusConstruction(new FocusConstruction(building, ConstructionFocusType.ProgressConstruction, InLocation: true)).IsAlive;
}

/// <summary>Shows the building site and its countdown as long as it is built.</summary>
public sealed class ConstructionProgressActiveSystem(World world, ITimeService time) : GameSystem
{
    readonly Filter active = world.Filter.With<ConstructionProgressActiveMarker>().With<ConstructionProgressComponent>().With<ConstructionComponent>().With<InLocationZoneMarker>().Build();
    EntityStates<ConstructionProgressConfig>? shown;

    public override void Wake() => shown = EntityStates(active, Begin, static (_, config) => End(config));

    public override void Update(float dt) => shown!.Process();

    ConstructionProgressConfig Begin(Entity build)
    {
        var (config, model) = (build.Get<ConstructionProgressComponent>().config, build.Get<ConstructionProgressComponent>().model!);
        config.defaultRoot?.Active = false;
        config.inProgressRoot?.Active = true;
        config.worldTimer?.Object.Active = true;
        config.worldTimer?.Play(model.FinishTime, time);
        return config;
    }

    static void End(ConstructionProgressConfig config)
    {
        if (!config.IsAlive) return;
        config.finishedRoot?.Active = true;
        config.defaultRoot?.Active = true;
        config.inProgressRoot?.Active = false;
        config.finishedDisableRoot?.Active = false;
        config.worldTimer?.Object.Active = false;
    }
}
