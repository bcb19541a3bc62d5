/*
 * Runs the intro from entering the place to the broken jar. Wake either begins it or shows the jar
 * broken at once. Beginning creates an entity whose markers bring up the button; NotifyStartTapped
 * takes the waiting marker away, completes the awaited task and starts the countdown by which
 * Update wakes the creature. The sequence is awaited separately in PlayTimelineAsync and doesn't
 * clean up after itself: FinishIntroCinematic does, and Dispose calls it too.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>The jar beside which a new game begins. The creature sleeps there until the player taps it.</summary>
public struct IntroCinematicComponent
{
    public SequencePlayer? timelineDirector;
    public Transform uiAnchor;
    public float activationDistance;
    public float worldUiOffsetY;
}

/// <summary>The tap is still to come.</summary>
public struct IntroCinematicWaitingForStartMarker;

/// <summary>
/// Stays on the entity until the intro is finished, whereas the waiting marker goes with the tap.
/// </summary>
public struct IntroCinematicActiveMarker;

/// <summary>Decides whether the intro plays, lays the creature down, and bursts the jar.</summary>
public sealed class IntroCinematicSystem(
    World world, GameData gameData, TutorialsModel tutorials, HeroesModel heroes, LocationsModel locations, GamePropertiesModel properties) : GameSystem
{
    /// <summary>
    /// In seconds: the limit for a sequence that reports no length, and the extra time granted to
    /// one that does.
    /// </summary>
    const float LongestSequence = 30, TimeoutReserve = 2;

    IntroCinematicProvider? provider;
    Entity introEntity;
    /// <summary>
    /// Exists only from the beginning of an intro to its finish.
    /// </summary>
    Completion? startTap;
    float sleepElapsed;
    bool grellixWakeUpScheduled;

    public bool IsIntroCinematicActive { get => gameData.IsIntroCinematicActive.Value; private set => gameData.IsIntroCinematicActive.Value = value; }

    public bool HasSeenIntroCinematic => gameData.HasSeenIntroCinematic.Value;

    /// <summary>The player stands before a jar whose intro he will never need.</summary>
    public bool IsIntroPassed =>
        !HasSeenIntroCinematic && provider is not null && !IsIntroCinematicActive && !gameData.IsPlayingGalaxySkirmora && locations.Current.Level <= 1;

    /// <summary>Asked once, when the place is entered.</summary>
    public bool ShouldPlayIntroCinematic =>
        !HasSeenIntroCinematic && provider is not null && !gameData.IsPlayingGalaxySkirmora && tutorials.IsAnyTutorialActive
        && locations.Current.Level <= 1 && properties.Get(GameProperties.Ints.UnitsCatched) == 0
        && heroes.LocationPlayerOrNone is { } player && Vector3.Distance(player.Position, provider.UiAnchor.Position) < provider.activationDistance;

    /// <summary>The creature sleeps before anybody sees it. Whoever gets no intro finds the jar broken.</summary>
    public override void Wake()
    {
        provider = Scenes.Get<IntroCinematicProvider>(inactive: true);
        if (provider is null) return;
        // Has to come before the check below, which measures the distance from the player's
        // position: one still at the origin could seem too far from the jar.
        if (!HasSeenIntroCinematic && heroes.LocationPlayerOrNone is { } player && player.Position == default && provider.bed is { } bed) player.Position = bed.Position;
        if (ShouldPlayIntroCinematic) BeginIntroCinematic();
        else ShowDestroyedTank();
    }

    public override void Update(float dt)
    {
        if (!grellixWakeUpScheduled) return;
        sleepElapsed += dt;
        // The countdown runs only after a tap on a living intro entity, which takes a provider to
        // create, and Dispose stops it before letting the provider go; so there is one here.
        if (sleepElapsed >= provider!.grellixSleepDuration) heroes.IsGrellixSleeping = grellixWakeUpScheduled = false;
    }

    public override void Dispose()
    {
        // Comes first, because showing the broken jar still needs the provider.
        FinishIntroCinematic();
        provider = null;
    }

    public void ShowDestroyedTank() => ShowTank(isWhole: false);

    public void BeginIntroCinematic()
    {
        // A second call during an intro would leave the first entity behind and replace the
        // completion that somebody may be awaiting.
        if (IsIntroCinematicActive || provider is null) return;
        IsIntroCinematicActive = heroes.IsGrellixSleeping = true;
        ShowTank(isWhole: true);
        introEntity = world.CreateEntity();
        introEntity.Set(new IntroCinematicComponent
        {
            timelineDirector = provider.TimelineDirector,
            uiAnchor = provider.UiAnchor,
            activationDistance = provider.activationDistance,
            worldUiOffsetY = provider.worldUiOffsetY,
        });
        introEntity.Set(new PositionComponent { position = provider.UiAnchor.Position });
        introEntity.Set(new PlayerNearbyTrackerComponent { position = provider.UiAnchor.Position, activationDistance = provider.activationDistance });
        introEntity.Set<IntroCinematicWaitingForStartMarker>();
        introEntity.Set<IntroCinematicActiveMarker>();
        startTap = new Completion();
    }

    /// <summary>
    /// Without an intro the task is already complete, so the caller goes straight on.
    /// </summary>
    public Task WaitForStartTapAsync() => startTap?.Task ?? Task.CompletedTask;

    public void NotifyStartTapped()
    {
        // Only the first tap finds the marker to remove; a later one would otherwise set the
        // countdown back to zero.
        if (!introEntity.IsAlive || !introEntity.Remove<IntroCinematicWaitingForStartMarker>()) return;
        (sleepElapsed, grellixWakeUpScheduled) = (0, true);
        startTap?.TrySet();
    }

    /// <returns>Whether the sequence has played to its end.</returns>
    public async Task<bool> PlayTimelineAsync()
    {
        if (provider is null) return false;
        if (provider.TimelineDirector is not { keys.Count: > 0 } player)
        {
            Log.Warning("IntroCinematicSystem: the intro has no sequence to play.");
            return false;
        }

        provider.PrepareDirectorForPlayback();
        player.Play();
        // A sequence of 10 seconds is given up after 12, one without a length after 30, so the
        // caller can't wait forever.
        var timeout = player.Length > 0 ? player.Length + TimeoutReserve : LongestSequence;
        var end = Clock.Time + timeout;
        await Wait.Until(() => !player.IsPlaying || Clock.Time >= end);
        // Asked before giving up, so a sequence that ends just at the limit still counts as
        // played.
        if (!player.IsPlaying) return true;
        Log.Warning($"IntroCinematicSystem: timeline timed out after {timeout}s (duration={player.Length}).");
        player.Stop();
        return false;
    }

    /// <summary>However it ended: the jar is broken, and the creature awake.</summary>
    public void FinishIntroCinematic()
    {
        // Dispose may come here after an ordinary finish, so each step bears repeating: a
        // destroyed entity is passed over, and `startTap` is null by then.
        if (introEntity.IsAlive) introEntity.Destroy();
        // Lowered before the tap is released, so that whoever awaited it finds the intro already
        // over.
        IsIntroCinematicActive = heroes.IsGrellixSleeping = grellixWakeUpScheduled = false;
        startTap?.TrySet(); // the place may have been left before the tap
        startTap = null;
        ShowDestroyedTank();
    }

    /// <summary>
    /// Exactly one of the two jars is switched on; one that isn't assigned is skipped.
    /// </summary>
    void ShowTank(bool isWhole)
    {
        provider?.tank?.Object.Active = isWhole;
        provider?.tankDestroyed?.Object.Active = !isWhole;
    }
}
