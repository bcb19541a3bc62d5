using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Game;

/// <summary>On the creature of the planets: what is hidden when it falls, and what sparkles around it.</summary>
public struct MinigamePlayerView
{
    public List<Transform> playerTransforms;
    public Particles? healParticle, levelUpParticle, deathParticle;
}

public sealed class MinigamePlayerViewProvider : EntityProvider<MinigamePlayerView>;

/// <summary>Plays a run on a planet: its clocks, its waves, its giants, and what follows from a level, a fall or a victory.</summary>
public sealed class MinigamesSystem(
    World world, GameData gameData, MinigamesModel minigames, MinigameEventsModel skies, HeroesModel heroes, UnitZonesModel zones, SoundtrackPlaySystem music,
    ISoundEffectService sounds) : GameSystem
{
    /// <summary>While somebody decides to go on, a giant gets back half of what he has lost, but no more than that share of his health.</summary>
    const float MostGiantRest = 0.15f;

    /// <summary>Whoever has lost to the last giant finds him still tired, with that share of his health. At first he is only a little tired: who comes back has grown, too.</summary>
    const double ShareOfTired = 0.8, ShareAtFirst = 0.85;

    /// <summary>On the second flight he is met again for the first time.</summary>
    const int FirstReturn = 2;

    const float DEATH_DELAY_SECONDS = 1, STRONG_START_TIME = 0.5f, CLEANUP_RADIUS_DEFAULT = 20, BOSS_HEALTH_UPDATE_INTERVAL = 0.1f;

    /// <summary>So long one reads beside the creature what has become better.</summary>
    const float SecondsOfGain = 2.2f;

    /// <summary>Everybody sees a wave's end coming.</summary>
    public const float LastSeconds = 3;

    /// <summary>So much larger the creature is with each level, up to twice what it was.</summary>
    const float GrowthPerLevel = 0.18f, MostGrowth = 2;

    readonly EventStream<UnitSpawnedEventData> spawned = world.Events<UnitSpawnedEventData>();
    readonly EventStream<UnitEatenOnDifferentPlanetEvent> eaten = world.Events<UnitEatenOnDifferentPlanetEvent>();
    readonly Filter units = world.Filter.With<UnitComponent>().Build();
    readonly Filter players = world.Filter.With<MinigamePlayerView>().Build();
    readonly PlanetUnits places = new(world, minigames, heroes);
    readonly List<Entity> giants = [];
    readonly Atom<string> gain = new("");
    MinigameEventModel? sky;
    MinigameModel? planet;
    BigDouble lastBossHealth;
    float bossTimer;
    bool isBossChanging = true, isListening, hasOfferedStrongStart;

    /// <summary>He has read how it goes before he flew, so it isn't explained again.</summary>
    public bool HasReadExplanation { get; set; }

    /// <summary>What the creature has just got: a line for each, and nothing after a moment.</summary>
    public string Gain => gain.Value;

    /// <summary>The advice that he has read after his last fall.</summary>
    public string LastLesson { get; set; } = "";

    /// <summary>The player has chosen a planet. The run keeps its sky to the end.</summary>
    public void SetEventModelAndIndex(MinigameEventModel? widgetEventModel, int index)
    {
        sky = widgetEventModel;
        sky?.CurrentPlanetIndex = index;
    }

    public override void Update(float dt)
    {
        if (!gameData.IsPlayingGalaxySkirmora || minigames.CurrentModel is not { IsFinished: false } current || !minigames.HasAvailableGames) return;
        if (!heroes.TryGetByGuid(CoreConstants.Heroes.MINIGAME_PLAYER_GUID, out var hero)) return;
        var isFalling = hero.IsDead && !current.IsDead; // perhaps since a moment in which the run stood
        if (current.IsDead) return; // while it lies there nothing goes on

        planet = current;
        if (!gameData.HasSeenMinigameTutorial.Value)
        {
            if (HasReadExplanation) world.Execute(new ShowMinigameTutorialCommand());
            else world.InitiateFlow(new OpenMinigameTutorialPopupFlow()).Forget();
            return;
        }

        if (!isListening) Listen(planet);
        FollowBoss(planet, dt);
        foreach (var unit in spawned)
            if (unit.unitEntity is { IsAlive: true } entity && entity.Get<UnitComponent>() is { isMinigame: true, isMinigameBoss: true })
            {
                giants.Add(entity);
                if (planet.HasMetGiant && entity.Get<UnitComponent>().model.Key == planet.FinalBossKey) entity.Get<UnitComponent>().currentHealth *= planet.RanCount > FirstReturn ? ShareOfTired : ShareAtFirst;
                isBossChanging = true;
            }

        if (!hasOfferedStrongStart && planet.TotalPlaytime > STRONG_START_TIME) OfferStrongStart(planet).Forget();
        planet.TotalPlaytime += dt;
        planet.UpdateLevelProgress(dt, !eaten.IsEmpty);
        if (hero.entity.IsAlive) hero.entity.Get<ScaleComponent>().scale = hero.Def.visualScale * MathF.Min(1 + GrowthPerLevel * planet.LevelIndex, MostGrowth);
        if (planet.WaveCanStart) UpdateWave(planet, dt);
        else UpdateWarmup(planet, dt);
        if (!eaten.IsEmpty && !planet.IsFinished) TakeGiants(planet);
        if (isFalling) Fall(planet).Forget();
    }

    /// <summary>Nothing of a place goes along into the next one.</summary>
    public override void Dispose()
    {
        giants.Clear();
        (planet, isBossChanging, bossTimer, isListening, hasOfferedStrongStart) = (null, true, 0, false, false);
        gain.Value = "";
    }

    /// <summary>Shows the planet and its creature, or hides both.</summary>
    public void ActivateMiniGamePlayer(bool active)
    {
        if (minigames.CurrentModel is not { } current || !heroes.TryGetByGuid(CoreConstants.Heroes.MINIGAME_PLAYER_GUID, out var hero))
        {
            Log.Warning("There is no planet, or no creature for it");
            return;
        }

        EnableWorld(current, active);
        if (hero.entity.IsAlive) world.PublishNextFrame(new HeroDestroyRequestedEventData(hero.Key, active));
        else if (active)
        {
            hero.Position = current.PlanetPosition;
            world.PublishNextFrame(new HeroSpawnRequestedEventData(hero.Key, hero.Guid, isPlayer: false, isMinigamePlayer: true));
        }

        if (active) world.Execute(new SetHeroHealthCommand(hero.Guid));
    }

    /// <summary>Clears the run, and begins the next one with its sky.</summary>
    /// <param name="isDead">The creature died, so it is at home again.</param>
    public void ResetStateCompletely(bool isDead)
    {
        CleanupUnits();
        Dispose();
        if (minigames.CurrentModel is not { } current) return;

        current.ResetTimers();
        current.ResetState();
        current.SetMinigameEventModel(sky ?? (skies.TryFindActive(out var open) ? open : null));
        ShowBody(true);
        var batch = new BatchCommand();
        batch.Add(new HandleMinigameStateCommand(MinigameState.ResetState, isDead));
        foreach (var key in current.GetAllSpawnerKeys())
            if (zones.TryGet(key, out _)) batch.Add(new ForceResetUnitZoneGlobalRespawnTimeCommand(key));
        world.Execute(batch);
    }

    /// <summary>It sparkles, and says what it has become better at.</summary>
    public async Task ShowGain(string text)
    {
        if (text.Length == 0) return;
        Play(static view => view.levelUpParticle);
        gain.Value = text;
        await Wait.Seconds(SecondsOfGain);
        if (gain.Value == text) gain.Value = "";
    }

    /// <summary>The planet is won.</summary>
    public void FinishGame()
    {
        if (planet is not { IsFinished: false })
        {
            Log.Warning("No run can be finished: none goes on");
            return;
        }

        planet.SendAnalyticEvent(MinigameModel.AnalyticTriggerType.Complete);
        CleanupUnits();
        planet.ResetTimers();
        planet.TotalPlaytime = 0;
        planet.ResetLevelProgress();
        Play(static view => view.levelUpParticle);
        world.InitiateFlow(new OpenMinigameVictoryPopupFlow(), checkSingle: false).Forget();
    }

    /// <summary>The creature goes on where it has fallen.</summary>
    public void ResetDead()
    {
        ShowBody(true);
        minigames.CurrentModel?.IsDead = false;
        Play(static view => view.healParticle);
    }

    /// <summary>Whoever goes on is well again, so the giant recovers a little, too, and comes anew from afar. Who had nearly won soon has him.</summary>
    public void LetGiantRest()
    {
        foreach (var giant in giants)
        {
            if (!giant.IsAlive) continue;
            ref var unit = ref giant.Get<UnitComponent>();
            unit.currentHealth = Rested(unit.currentHealth, unit.model.MaxHealth);
            if (!zones.TryGet(unit.spawnerKey, out var zone) || !places.TryFindBossPlace(heroes.MinigamePlayer.Position with { Y = 0 }, zone.Def.spawnRadius, out var place)) continue;
            TeleportSystem.Move(giant, place);
            giant.Set<ResetNavigationRequestComponent>();
        }

        isBossChanging = true;
    }

    /// <summary>What a giant has after that.</summary>
    public static BigDouble Rested(BigDouble health, BigDouble most) => health + BigDouble.Min((most - health) / 2, most * MostGiantRest);

    /// <summary>Takes away what is near the creature, but no giant. The rings bring others.</summary>
    public void CleanupUnits(float cleanupRadius)
    {
        if (!heroes.TryGetByGuid(CoreConstants.Heroes.MINIGAME_PLAYER_GUID, out var hero)) return;
        if (cleanupRadius <= 0)
        {
            Log.Error($"Units can't be removed within {cleanupRadius}, so it is done within {CLEANUP_RADIUS_DEFAULT}");
            cleanupRadius = CLEANUP_RADIUS_DEFAULT;
        }

        BatchCommand? places = null;
        foreach (var entity in units)
        {
            var unit = entity.Get<UnitComponent>();
            if (unit is not { isMinigame: true, isMinigameBoss: false } || planet?.HasMiniBossByKey(unit.model.Key) == true) continue;
            if (unit.model.BehaviourType == UnitBehaviourType.none || unit.model.Type == UnitType.none || Vector3.Distance(unit.position, hero.Position) > cleanupRadius) continue;
            world.PublishNextFrame(new UnitDestroyRequestedEventData(entity));
            if (!entity.Has<UnitIsCatchedMarker>()) (places ??= new()).Add(new ConvertUnitToTimerUnitZoneCommand(unit.spawnerKey));
        }

        if (places is not null) world.Execute(places);
    }

    /// <summary>Takes away all that lives on planets.</summary>
    public void CleanupUnits()
    {
        foreach (var entity in units)
            if (entity.Get<UnitComponent>().isMinigame) world.PublishNextFrame(new UnitDestroyRequestedEventData(entity));
    }

    void StartWave() => world.Execute(new HandleMinigameStateCommand(MinigameState.WaveStart));

    void StopWave() => world.Execute(new HandleMinigameStateCommand(MinigameState.WaveStop));

    /// <summary>Before the giant one first reads what one has got, then how he fights.</summary>
    void UpdateWarmup(MinigameModel run, float dt)
    {
        if (run.IsFinalBossFight && Gain.Length > 0) return;
        run.CurrentWarmupTime += dt;
        if (run.CurrentWarmupTime < run.WarmupTime) return;
        StartWave();
        run.CurrentWarmupTime = 0;
        if (run.IsFinalBossFight) music.PlayGiantMusic();
    }

    /// <summary>Once a level is done only the last seconds are left of the wave. A small giant may still be caught, and nobody gets rid of a crowd that way.</summary>
    void UpdateWave(MinigameModel run, float dt)
    {
        run.CurrentWaveTime += dt;
        if (run.IsFinalBossFight) return;
        if (run is { IsLevelDone: true, IsCrowded: false } && giants.Count == 0)
            run.CurrentWaveTime = MathF.Max(run.CurrentWaveTime, run.TotalWaveTime - LastSeconds);
        if (run.CurrentWaveTime < run.TotalWaveTime) return;
        StopWave();
        run.ResetTimers();
        world.Execute(new HandleMinigameStateCommand(MinigameState.IncreaseWaveIndex));
        if (run.AreWavesOver) FinishGame();
        else if (run.IsFinalBossFight) music.FallSilent();
    }

    /// <summary>A small giant leaves a crate, the last one ends the run.</summary>
    void TakeGiants(MinigameModel run)
    {
        var hasLeftCrate = false;
        foreach (var meal in eaten)
        {
            if (meal.unitKey == run.FinalBossKey)
            {
                StopWave();
                FinishGame();
                return;
            }

            hasLeftCrate |= run.HasMiniBossByKey(meal.unitKey);
        }

        if (!hasLeftCrate) return;
        sounds.PlayOneShot(SoundKeys.Crate);
        world.InitiateFlow(new OpenMinigameSupplyDropPopupFlow(), checkSingle: false).Forget();
        CleanupUnits(CLEANUP_RADIUS_DEFAULT);
    }

    /// <summary>While his health moves it is written in each frame, else he is looked at now and then.</summary>
    void FollowBoss(MinigameModel run, float dt)
    {
        bossTimer += dt;
        if (!isBossChanging && bossTimer < BOSS_HEALTH_UPDATE_INTERVAL) return;
        bossTimer = 0;
        var (health, most) = (BigDouble.Zero, BigDouble.Zero);
        for (var i = giants.Count - 1; i >= 0; i--)
        {
            if (!giants[i].IsAlive) giants.RemoveAt(i);
            else if (giants[i].Get<UnitComponent>() is var unit && unit.model.Key == run.FinalBossKey) (health, most) = (unit.currentHealth, unit.model.MaxHealth);
        }

        isBossChanging = health != lastBossHealth;
        lastBossHealth = health;
        (run.CurrentBossMaxHealth, run.CurrentBossCurrentHealth) = (most, health);
    }

    void Listen(MinigameModel run)
    {
        isListening = true;
        run.OnLevelChange = () => OfferUpgrades(run).Forget();
        run.OnBoosterHealParticles = () => Play(static view => view.healParticle);
        ShowBody(true);
        if (run.TakeHeadStart()) Play(static view => view.levelUpParticle);
    }

    async Task OfferStrongStart(MinigameModel run)
    {
        hasOfferedStrongStart = true;
        if (!run.HasStartStrong) return;
        var number = run.RunNumber;
        await Wait.Until(() => run.RunNumber != number || world.GetNavigatorState().Count == 1);
        if (run.RunNumber == number) await world.InitiateFlow(new OpenMinigameChooseUpgradePopupFlow(IsStartStrong: true), checkSingle: false);
    }

    /// <summary>Whoever falls meanwhile chooses as soon as he is up again, before the fight goes on.</summary>
    async Task OfferUpgrades(MinigameModel run)
    {
        if (run.IsUpgradesMaxedOut()) return;
        var number = run.RunNumber;
        sounds.PlayOneShot(SoundKeys.PlanetLevel);
        run.IsCelebrating = true;
        if (Play(static view => view.levelUpParticle) is var seconds and > 0) await Wait.Seconds(seconds);
        await Wait.Until(() => run.RunNumber != number || !run.IsOver);
        if (run.RunNumber != number) return;
        var choice = world.InitiateFlow(new OpenMinigameChooseUpgradePopupFlow(IsStartStrong: false), checkSingle: false);
        run.IsCelebrating = false;
        await choice;
    }

    async Task Fall(MinigameModel run)
    {
        run.IsDead = true;
        Play(static view => view.deathParticle);
        ShowBody(false);
        CleanupUnits(CLEANUP_RADIUS_DEFAULT);
        var number = run.RunNumber;
        await Wait.Seconds(DEATH_DELAY_SECONDS);
        if (run.RunNumber == number && run.IsDead) await world.InitiateFlow(new OpenMinigameDeathPopupFlow(), checkSingle: false);
    }

    /// <returns>How long it sparkles.</returns>
    float Play(Func<MinigamePlayerView, Particles?> choose)
    {
        var seconds = 0f;
        foreach (var player in players)
        {
            if (choose(player.Get<MinigamePlayerView>()) is not { } effect) continue;
            seconds = effect.seconds;
            effect.Play();
        }

        return seconds;
    }

    void ShowBody(bool isShown)
    {
        foreach (var player in players)
            foreach (var part in player.Get<MinigamePlayerView>().playerTransforms)
                part.LocalScale = isShown ? Vector3.One : Vector3.Zero;
    }

    /// <summary>One planet has its pictures. The ground of all stays: each change of it would be worked out for the whole place.</summary>
    static void EnableWorld(MinigameModel current, bool enable)
    {
        if (Scenes.FindTagged(current.Def.worldsContainerTag, inactive: true) is not { } container)
        {
            Log.Warning($"The place has no object with the tag '{current.Def.worldsContainerTag}', so the planet '{current.Key}' can't be seen");
            return;
        }

        foreach (var child in container.Transform.Children) child.Object.Active = enable && child.Object.Name == current.Def.worldName;
    }
}
