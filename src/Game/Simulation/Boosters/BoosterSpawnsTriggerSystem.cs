using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Game;

/// <summary>Lets boosters show up near the player, and counts how long those work that were taken.</summary>
public sealed class BoosterSpawnsTriggerSystem(
    World world, BoostersSpawnsModel spawners, TimedLimitedBoostersModel boosters, BoostersConfigsModel configs, GameData gameData, IAdvertising advertising,
    TemplateCache templates, ITimeService time, ISoundEffectService sounds, RightMomentSystem moment, CalmSystem calm, GuidanceModel guidance) : GameSystem
{
    const float SecondsBetweenSaves = 5, SecondsBetweenQuestions = 1, FarthestGround = 12, FlightHeight = 14, FlightSeconds = 0.8f;

    /// <summary>Whoever stands beside a bubble for less has only looked round.</summary>
    const float SecondsToStop = 2.5f;

    /// <summary>So near to a building a bubble would hide it, or its button.</summary>
    const float BesideHouse = 20;

    /// <summary>Who is in another land hears nothing of it.</summary>
    const float FarthestNews = 160;

    /// <summary>At least so long is between two of them.</summary>
    const double SecondsBetweenNews = 60;

    /// <summary>No frame takes that long, so the computer has slept.</summary>
    const double Sleep = 3;

    /// <summary>So long after a catch he still hunts.</summary>
    const double SecondsOfHunt = 6;

    readonly Filter places = world.Filter.With<BoosterSpawnerComponent>().With<BoosterSpawnerItemComponent>().With<SceneObjectComponent>().Build();
    readonly Filter houses = world.Filter.With<ConstructionComponent>().Without<ConstructionInactiveMarker>().Build();
    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Without<MinigamePlayerHeroMarker>().Build();
    readonly Filter signs = world.Filter.With<OpenSignMarker>().Build();
    readonly Filter parcels = world.Filter.With<UnitAdBlockedMarker>().With<PlayerNearbyMarker>().Build();
    readonly EventStream<UnitCatchEvent> catches = world.Events<UnitCatchEvent>();
    readonly List<BoosterSpawnModel> known = [];
    readonly HashSet<string> announced = [];
    double nextNews, lastCatch = double.NegativeInfinity;
    GameTime lastFrame;
    float timeSinceLastSave, timeSinceLastQuestion;
    bool canBeOffered;

    public override void Wake()
    {
        (lastFrame, timeSinceLastQuestion) = (time.Now, SecondsBetweenQuestions);
        foreach (var booster in boosters.Values)
            if (booster.IsActivated) world.Execute(new ActivateTimedLimitedBoosterCommand(booster));
        EndBoosters();

        if (gameData.CurrentLocation.Value != CoreConstants.Locations.MAIN) return; // the table has no other places
        foreach (var spawner in spawners.Values)
            if (boosters.TryGet(spawner.BoosterKey, out _)) known.Add(spawner);
            else Log.Error($"Booster {spawner.BoosterKey} of {spawner.Key} can't be found");
    }

    public override void Dispose()
    {
        foreach (var spawner in known) spawner.IsBuilt = false;
        known.Clear();
    }

    public override void Update(float dt)
    {
        CountTime(dt);
        if (gameData.IsPlayingGalaxySkirmora) return;
        EndBoosters();
        StartPlaces();
        if (players.TryFirst(out var player))
        {
            var canOffer = false;
            foreach (var place in places) canOffer |= ShowItem(place, player);
            if (!canOffer) timeSinceLastQuestion = SecondsBetweenQuestions;
            else timeSinceLastQuestion += dt;
        }
    }

    void EndBoosters()
    {
        foreach (var booster in boosters.Values)
            if (booster.IsActivated && booster.IsExpiredByTime) End(booster);
    }

    void End(TimedLimitedBoosterModel ended)
    {
        world.Execute(new DeActivateTimedLimitedBoosterCommand(ended.Key));
        sounds.PlayOneShot(SoundKeys.BoosterEnds);
        if (!boosters.GetActiveBoosters().Any(other => other.Effect == ended.Effect)) BoosterTexts.AnnounceEnd(world, ended.Key);
    }

    void StartPlaces()
    {
        foreach (var spawner in known)
        {
            if (spawners.CanBeStarted(spawner)) world.Execute(new StartBoosterSpawnerCommand(spawner.Key));
            if (spawners.IsExpired(spawner)) Remove(spawner);
            if (spawners.IsPendingToBuild(spawner)) Build(spawner);
        }
    }

    void Build(BoosterSpawnModel spawner)
    {
        spawner.IsBuilt = true;
        if (!templates.TryGet(spawner.TimeLimitedBooster.Template!, out var template)) return; // the cache has reported it
        var instance = template.Instantiate(spawner.WorldPosition, Quaternion.Identity);
        if (instance.Find("Price/Amount", inactive: true)?.Get<Label>() is { } price) price.text = BigString.ToString(spawner.TimeLimitedBooster.HardCurrencyPrice);
        if (!EntityProvider.TryGetEntity(instance, out var entity)) entity = world.CreateEntity();
        entity.Set(new SceneObjectComponent { sceneObject = instance });
        entity.Set(new PositionComponent { position = spawner.WorldPosition });
        entity.Set(new BoosterSpawnerComponent { model = spawner, position = spawner.WorldPosition, worldUiOffset = instance.Get<BoosterSpawnerConfig>()?.worldUiOffset ?? default });
        if (players.TryFirst(out var player) && Vector3.Distance(player.Get<HeroComponent>().position, spawner.WorldPosition) < FarthestNews) Announce(spawner.Key);
        entity.Set(new PlayerNearbyTrackerComponent { position = spawner.WorldPosition, activationDistance = spawner.Radius });
    }

    /// <summary>Each bubble once, and never one on top of the other. What was there before the player came back is no news.</summary>
    void Announce(string spawner)
    {
        if (!calm.HasArrived || !moment.MayAppear || !moment.MayTeach(nameof(BoosterSpawnModel), isSoon: true) || Clock.Time < nextNews || !announced.Add(spawner)) return;
        moment.Introduced();
        nextNews = Clock.Time + SecondsBetweenNews;
        world.PublishNextFrame(new UINotificationMessageEventData($"BOOSTER_WAITS_{spawner}"));
    }

    void Remove(BoosterSpawnModel spawner)
    {
        world.Execute(new ExpiredBoosterSpawnerCommand(spawner.Key));
        foreach (var place in places)
        {
            if (place.Get<BoosterSpawnerComponent>().model != spawner) continue;
            place.Get<BoosterSpawnerItemComponent>().spawnItem.Active = false;
            var instance = place.Get<SceneObjectComponent>().sceneObject;
            place.Destroy();
            instance.Get<BoosterSpawnerConfig>()?.animator.SetTrigger("Destroy");
            Tween.Number(0, 1, configs.GetCurrentConfig()?.ExpireDuration ?? 0, static _ => { }).Of(instance).OnCompleted(() => instance.Destroy());
        }
    }

    /// <returns>Whether there is something that could be shown here, if it can be offered.</returns>
    bool ShowItem(Entity place, Entity player)
    {
        var spawner = place.Get<BoosterSpawnerComponent>().model;
        if (!spawner.IsActive) return false;
        if (place.TryGet<DebugBoosterSpawnerComponent>(out var debug) && debug.radius.Active != spawner.ShowDebugRadius)
        {
            debug.radius.Active = spawner.ShowDebugRadius;
            debug.radius.Transform.LocalScale = new Vector3(spawner.Radius);
        }

        var (item, creature) = (place.Get<BoosterSpawnerItemComponent>(), player.Get<PositionComponent>().position);
        if (spawner.IsClaimed)
        {
            if (!item.spawnItem.Active) return false;
            item.spawnItem.Active = false;
            Celebrate(player, spawner.TimeLimitedBooster.Effect);
        }
        else if (spawner.IsSpawned && item.spawnItem.Active)
        {
            Offer(spawner, creature);
        }
        else if (spawner.IsSpawned || !spawner.IsActivated && Flat(spawner.WorldPosition, creature) <= spawner.Radius)
        {
            if (!IsOneThere() && CanBeOffered()) Place(place, item, spawner.IsSpawned ? spawner.SpawnedPosition : ChoosePoint(spawner.WorldPosition, creature));
            return true;
        }

        return false;
    }

    void Place(Entity place, in BoosterSpawnerItemComponent item, Vector3 position)
    {
        var spawner = place.Get<BoosterSpawnerComponent>().model;
        item.spawnItem.Transform.Position = spawner.WorldPosition;
        item.spawnItem.Active = true;
        var area = item.spawnArea;
        area.Active = false; // it lies on the ground, and would pass over his face
        item.spawnItem.Transform.JumpTo(position, FlightHeight, 1, FlightSeconds).OnCompleted(() => area.Active = true);
        var width = 2 * spawner.TimeLimitedBooster.ActivationRadius;
        item.spawnArea.Transform.LocalScale = new Vector3(width, 1, width);
        place.Get<SceneObjectComponent>().sceneObject.Get<BoosterSpawnerConfig>()?.animator.SetTrigger("Open");
        sounds.PlayOneShot(SoundKeys.BoosterAppears);
        world.Execute(new SpawnBoosterSpawnerCommand(spawner.Key, position));
    }

    /// <summary>Beyond the place, seen from the creature. If nobody can go there or a building stands there, the nearest direction counts in which it is otherwise.</summary>
    Vector3 ChoosePoint(Vector3 place, Vector3 creature)
    {
        var config = configs.GetCurrentConfig();
        var distance = config is null ? 0 : Chance.Number(config.MinSpawnDistance, config.MaxSpawnDistance);
        var away = (place - creature) with { Y = 0 };
        away = away.LengthSquared() < 1e-10f ? default : Vector3.Normalize(away);
        var piece = world.Ground.PieceAt(creature, FarthestGround);
        Vector3? besideHouse = null;
        for (var turn = 0; turn < 8; turn++)
        {
            var angle = (turn + 1) / 2 * (turn % 2 == 0 ? -1 : 1) * MathF.PI / 4;
            var wanted = place + distance * Vector3.Transform(away, Quaternion.CreateFromAxisAngle(Vector3.UnitY, angle));
            if (!world.Ground.Nearest(wanted, distance / 2, out var open) || world.Ground.PieceAt(open, 1) != piece) continue;
            if (!IsBesideHouse(open)) return open;
            besideHouse ??= open;
        }

        return besideHouse ?? creature with { Y = 0 };
    }

    /// <summary>Two of them would stand in one view.</summary>
    bool IsOneThere()
    {
        foreach (var place in places)
            if (place.Get<BoosterSpawnerItemComponent>().spawnItem.Active) return true;
        return false;
    }

    bool IsBesideHouse(Vector3 point)
    {
        foreach (var house in houses)
            if (Flat(house.Get<ConstructionComponent>().position, point) < BesideHouse) return true;
        return false;
    }

    void Offer(BoosterSpawnModel spawner, Vector3 creature)
    {
        if (Flat(spawner.SpawnedPosition, creature) > spawner.TimeLimitedBooster.ActivationRadius)
        {
            if (spawner.WasPopupShown || spawner.ShouldShowPopup) spawner.SetPopupAShown(false);
            return;
        }

        var hasStopped = moment.HasPause && calm.RestSeconds >= SecondsToStop && parcels.IsEmpty && guidance.Own is not { Kind: StepKind.HandIn, IsClaim: false }; // whoever runs past, brings something for a quest or reads what a parcel says can tap the bubble
        if (spawner.WasPopupShown || spawner.ShouldShowPopup || !hasStopped || spawner.IsActivated || App.Current.Navigator is { Count: > 1 }) return;
        spawner.SetShouldShowPopup(true);
        world.RequestAppUpdateFlow();
    }

    /// <summary>Each question about the connection costs a line in the log.</summary>
    bool CanBeOffered()
    {
        if (timeSinceLastQuestion < SecondsBetweenQuestions) return canBeOffered;
        timeSinceLastQuestion = 0;
        return canBeOffered = advertising.IsRewardedAvailable && InternetUtils.HasConnection();
    }

    void Celebrate(Entity player, string effect)
    {
        sounds.PlayOneShot(SoundKeys.BoosterStarts);
        if (!player.TryGet<HeroBoosterEffectsComponent>(out var effects)) return;
        Play(effects.BoosterCollectedGeneralEffect);
        Play(effect switch
        {
            BoosterEffects.Cargo => effects.BoosterCollectedCargoEffect,
            BoosterEffects.CatchingSpeed => effects.BoosterCollectedCatchingSpeedEffect,
            BoosterEffects.MoveSpeed => effects.BoosterCollectedMoveSpeedEffect,
            BoosterEffects.CatchingRadius => effects.BoosterCollectedRadiusEffect,
            _ => null,
        });

        static void Play(Particles? one)
        {
            if (one is null) return;
            one.Object.Active = true;
            one.Play();
        }
    }

    /// <summary>
    /// They rest behind a page, which one reads as long as one likes, beside an open sign, which hides their clocks, unless he hunts there, and on a planet, where another creature is steered.
    /// A reward also rests while he catches nobody: on his way, and before what he can't catch yet.
    /// Frames go on while another window is used, so only what the computer slept is added to theirs.
    /// </summary>
    void CountTime(float dt)
    {
        var (isAnyActive, passed) = (false, time.SecondsSince(lastFrame));
        if (HasCaught()) lastCatch = Clock.Time;
        var isHunting = Clock.Time - lastCatch < SecondsOfHunt;
        var rests = gameData.IsPlayingGalaxySkirmora || App.Current.Navigator is { Count: > 1 } || (!signs.IsEmpty && !isHunting);
        lastFrame = time.Now;
        foreach (var booster in boosters.Values)
        {
            booster.IsResting = booster.IsActivated && booster.WaitsForCatch && !isHunting;
            if (!booster.IsActivated || booster.IsResting) continue;
            booster.AddTime(passed > Sleep ? (float)passed : rests ? 0 : dt);
            isAnyActive = true;
        }

        if (!isAnyActive || (timeSinceLastSave += dt) <= SecondsBetweenSaves) return;
        timeSinceLastSave -= SecondsBetweenSaves;
        world.Execute(new SaveBoostersTimeCommand());
    }

    bool HasCaught()
    {
        foreach (var caught in catches)
            if (players.TryFirst(out var player) && caught.heroGuid == player.Get<HeroComponent>().model.Guid) return true;
        return false;
    }

    static float Flat(Vector3 one, Vector3 other) => Vector2.Distance(new Vector2(one.X, one.Z), new Vector2(other.X, other.Z));
}

static partial class SoundKeys
{
    public const string BoosterAppears = "BoosterAppears", BoosterStarts = "BoosterStarts", BoosterEnds = "BoosterEnds";
}
