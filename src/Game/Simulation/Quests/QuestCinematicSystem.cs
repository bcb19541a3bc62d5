using System.Numerics;

namespace Grellix.Game;

/// <summary>A little film at a building, with which a big quest ends: somebody wakes, walks to a place, and something happens there.</summary>
public struct CinematicComponent
{
    public SequencePlayer sequencePlayer;
    public NavAgent navigationAgent;
    public Transform target;
    public SceneObject root, mesh;
    public Animator animationController;
    public VirtualCamera virtualCamera;
    public Engine.Shapes.Particles particleEffect;
    public SceneObject[]? activateSceneObjectOnStart;
    public Script[]? activateBehavioursOnStart;

    /// <summary>What is painted over the sequence, as long as it takes.</summary>
    public string? scene;

    /// <summary>The only quest that ends with it. None: all big ones of this building.</summary>
    public string? quest;
}

public sealed class CinematicProvider : EntityProvider<CinematicComponent>;

/// <summary>Plays the films of big quests, step by step as their flow asks for it.</summary>
public sealed class QuestCinematicSystem(World world) : GameSystem
{
    const float ArrivalSquared = 3, SecondsOfEnd = 3, Near = 40;

    readonly Filter films = world.Filter.With<ConstructionComponent>().With<CinematicComponent>().With<QuesterObjectsComponent>().Build();
    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<PositionComponent>().Build();

    public bool Has(QuestModel quest) => TryFind(quest.ConstructionFinish, out var film) && (film.Get<CinematicComponent>().quest ?? quest.QuestKey) == quest.QuestKey;

    /// <summary>What is painted over it, if anything.</summary>
    public string? FindScene(string? key) => TryFind(key, out var entity) ? entity.Get<CinematicComponent>().scene : null;

    /// <summary>Where the player's creature ends up that plays in the film itself.</summary>
    public Vector3? FindPlaceOfPlayer(string? key) =>
        TryFind(key, out var entity) && entity.Get<CinematicComponent>() is var film && film.mesh.GetBelow<PlayerDouble>(inactive: true) is not null ? film.target.Position : null;

    /// <summary>What the film is seen from.</summary>
    public VirtualCamera? FindCamera(string? key) => TryFind(key, out var entity) ? entity.Get<CinematicComponent>().virtualCamera : null;

    public void ActivatePowerUpByKey(string? key)
    {
        if (!TryFind(key, out var entity)) return;
        var film = entity.Get<CinematicComponent>();
        foreach (var look in entity.Get<QuesterObjectsComponent>().achievedGoalsProgressRoots) look.Object.Active = false;
        foreach (var one in film.activateSceneObjectOnStart ?? []) one.Active = true;
        foreach (var one in film.activateBehavioursOnStart ?? []) one.Enabled = true;
        if (FindPlaceOfPlayer(key) is { } stage && players.TryFirst(out var player) && Vector3.Distance(player.Get<PositionComponent>().position, stage) < Near)
        {
            film.navigationAgent.Enabled = false; // it begins where the player has led it
            film.navigationAgent.Transform.Position = player.Get<PositionComponent>().position;
            film.navigationAgent.Enabled = true;
        }

        film.particleEffect.Play();
        film.mesh.Active = true;
        film.animationController.Play("Power Up");
    }

    public void ActivateNavMeshByKey(string? key)
    {
        if (!TryFind(key, out var entity)) return;
        var film = entity.Get<CinematicComponent>();
        film.virtualCamera.Object.Active = true;
        film.animationController.Play("Move");
        film.navigationAgent.SetDestination(film.target.Position);
    }

    /// <summary>Also if there is nobody who could arrive.</summary>
    public bool IsNearTargetByKey(string? key)
    {
        if (!TryFind(key, out var entity)) return true;
        var film = entity.Get<CinematicComponent>();
        if (Vector3.DistanceSquared(film.target.Position, film.navigationAgent.Transform.Position) > ArrivalSquared) return false;
        film.root.Transform.Parent?.Position = film.target.Position;
        film.root.Transform.LocalPosition = default;
        return true;
    }

    public void ActivateTimelineByKey(string? key)
    {
        if (!TryFind(key, out var entity)) return;
        entity.Get<CinematicComponent>().navigationAgent.Enabled = false;
        entity.Get<CinematicComponent>().sequencePlayer.Play();
    }

    public bool IsTimelineActiveByKey(string? key) =>
        TryFind(key, out var entity) && entity.Get<CinematicComponent>().sequencePlayer is { IsPlaying: true } player && player.Length - player.Time > SecondsOfEnd;

    /// <summary>Shows how it ends.</summary>
    public void SkipTimelineByKey(string? key)
    {
        if (TryFind(key, out var entity) && entity.Get<CinematicComponent>().sequencePlayer is var player) player.Time = MathF.Max(player.Time, player.Length - SecondsOfEnd);
    }

    public void DisableCameraByKey(string? key)
    {
        if (TryFind(key, out var entity)) entity.Get<CinematicComponent>().virtualCamera.Object.Active = false;
    }

    public void DisableRootByKey(string? key)
    {
        if (TryFind(key, out var entity)) entity.Get<CinematicComponent>().root.Active = false;
    }

    bool TryFind(string? key, out Entity film)
    {
        foreach (var entity in films)
        {
            if (entity.Get<ConstructionComponent>().model.Key != key) continue;
            film = entity;
            return true;
        }

        film = default;
        return false;
    }
}
