using System.Numerics;

namespace Grellix.Game;

/// <summary>Shows things to the player: a camera of their own is put before them, and taken away afterwards.</summary>
public sealed class CameraFocusSystem(World world, TemplateCache templates, GameData gameData) : GameSystem
{
    const float ZoomedView = 30, NormalView = 50;

    /// <summary>Whoever steers while the view comes back to him has it so soon. Else he would run out of the picture.</summary>
    const float SecondsToRunner = 0.5f;

    readonly Filter unused = world.Filter.With<FocusCameraComponent>().Without<FocusCameraTargetMarker>().Without<LastFocusMarker>().Build();
    readonly Filter lastFocused = world.Filter.With<LastFocusMarker>().Build();
    readonly Filter playerCameras = world.Filter.With<PlayerCameraComponent>().Build();
    readonly List<Entity> aimed = []; // no filter: one may be released before the next commit
    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<PositionComponent>().Build();
    readonly Filter rigs = world.Filter.With<CameraRigBrainComponent>().Build();
    FlowLoan loan;

    /// <summary>The camera that was released last. It stays, switched off, until the next one is released.</summary>
    struct LastFocusMarker;

    /// <summary>Seconds until the view has settled after the last <see cref="FocusOn"/>.</summary>
    public float LastFocusBlendWaitDuration { get; private set; }

    public override void Update(float dt)
    {
        aimed.RemoveAll(static camera => !camera.IsAlive);
        if (loan.IsForgotten("The view"))
            while (aimed.Count > 0) Unfocus(aimed[0].Get<FocusCameraTargetMarker>().entity);

        foreach (var entity in aimed)
        {
            var (target, follows) = (entity.Get<FocusCameraTargetMarker>().entity, entity.Get<FocusCameraTargetMarker>().follows);
            if (!follows || !target.IsAlive || !entity.Has<FocusCameraComponent>()) continue;
            var root = entity.Get<FocusCameraComponent>().root;
            if (target.TryGet<PositionComponent>(out var position)) root.Position = position.position;
            if (target.TryGet<FocusScaleComponent>(out var focus)) root.LocalScale = focus.scale;
        }

        if (IsSteeringInView())
            foreach (var rig in rigs) rig.Get<CameraRigBrainComponent>().brain.Hurry(SecondsToRunner);

        foreach (var entity in unused)
        {
            var focus = entity.Get<FocusCameraComponent>();
            focus.virtualCamera.Object.Active = false;
            SceneObjectPool.Destroy(focus.root.Object);
        }
    }

    public override void Dispose()
    {
        foreach (var camera in aimed)
            if (camera.IsAlive) camera.Destroy();
        foreach (var camera in lastFocused) camera.Destroy();
        aimed.Clear();
    }

    /// <param name="entity">What is seen.</param>
    /// <param name="follows">Else the view rests where it is now.</param>
    public void FocusOn(Entity entity, bool follows = true)
    {
        loan.Take();
        var marker = new FocusCameraTargetMarker { entity = entity, follows = follows };
        if (players.TryFirst(out var player) && ShouldUseCutBlend(player.Get<PositionComponent>().position, marker.Position)) SetCameraCutBlend();
        else SetCameraDefaultBlend();

        var instance = SceneObjectPool.Instantiate(templates.Get("Misc/CameraFocus"), marker.Position, Quaternion.Identity);
        instance.Transform.LocalScale = marker.Scale;
        if (!EntityProvider.TryGetEntity(instance, out var camera)) camera = world.CreateEntity();
        var view = camera.Get<FocusCameraComponent>().virtualCamera;
        if (marker.Stage is { } stage) view.Transform.Position += (stage - marker.Position) / 2; // no words cover who stands there
        view.Object.Active = true;
        camera.Set(marker);
        aimed.Add(camera);
    }

    /// <summary>Releases the cameras that show the entity, and those whose target has gone.</summary>
    public void Unfocus(Entity entity)
    {
        Entity released = default;
        for (var i = aimed.Count - 1; i >= 0; i--)
        {
            var camera = aimed[i];
            var target = camera.IsAlive ? camera.Get<FocusCameraTargetMarker>().entity : default;
            if (target.IsAlive && target != entity) continue;
            aimed.RemoveAt(i);
            if (!camera.IsAlive) continue;
            camera.Remove<FocusCameraTargetMarker>();
            camera.Get<FocusCameraComponent>().virtualCamera.Object.Active = false;
            if (!released.IsAlive) released = camera;
        }

        if (aimed.Count == 0) loan.GiveBack();
        foreach (var camera in lastFocused) camera.Remove<LastFocusMarker>();
        if (released.IsAlive) released.Set<LastFocusMarker>();
    }

    /// <summary>The view doesn't glide out of the third world, nor through the walls of its utility room.</summary>
    public bool ShouldUseCutBlend(Vector3 playerPosition, Vector3 targetPosition) =>
        gameData.CurrentLocationZone.Value == CoreConstants.LocationZones.WORLD_3 && ZoneInfoHelper.Instance is { } zones
        && (!zones.IsInWorld3(targetPosition) || zones.IsInUtilityRoom(playerPosition) != zones.IsInUtilityRoom(targetPosition));

    public void Zoom() => ZoomTo(ZoomedView, 2);

    public void ResetZoom() => ZoomTo(NormalView, 1.5f);

    public static void TweenZoom(VirtualCamera virtualCamera, float start, float end, float duration) =>
        Tween.Number(start, end, duration, value => virtualCamera.fieldOfView = value).Of(virtualCamera);

    public void SetCameraCutBlend() => SetBlend(new CameraBlend(CameraBlendKind.Cut, 1), 0);

    public void SetCameraDefaultBlend() => SetBlend(new CameraBlend(CameraBlendKind.EaseInOut, 2), 1.5f);

    /// <summary>The view is with him, or on its way there.</summary>
    bool IsSteeringInView() => players.TryFirst(out var player) && player.TryGet<InputComponent>(out var steered) && steered.input != default
        && playerCameras.TryFirst(out var own) && own.Get<PlayerCameraComponent>().camera == VirtualCamera.Current;

    void SetBlend(CameraBlend blend, float wait)
    {
        LastFocusBlendWaitDuration = wait;
        foreach (var rig in rigs) rig.Get<CameraRigBrainComponent>().brain.DefaultBlend = blend;
    }

    void ZoomTo(float view, float seconds)
    {
        foreach (var entity in playerCameras)
        {
            var camera = entity.Get<PlayerCameraComponent>().camera;
            Tween.StopAll(camera); // it may still be on its way back
            TweenZoom(camera, camera.fieldOfView, view, seconds);
        }
    }
}
