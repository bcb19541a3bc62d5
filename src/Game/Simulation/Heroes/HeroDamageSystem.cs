namespace Grellix.Game;

/// <summary>In which way somebody was hurt: each is escaped in another one.</summary>
public enum PainKind
{
    Bite,
    Thrown,

    /// <summary>A giant has struck all around.</summary>
    Quake,
}

/// <summary>The one place where heroes lose health. Reports who died. Nobody hurts the player's while he can't steer it, or reads a page.</summary>
public sealed class HeroDamageSystem(World world, HeroesModel heroes, MinigamesModel minigames, GameData gameData, GamePropertiesModel properties, BlockFishingSystem fishing, LoiteringSystem loitering, IAnalytics analytics) : GameSystem
{
    /// <summary>The creature of the minigame loses its health in steps of so many seconds.</summary>
    const float MinigameStep = 0.5f;

    /// <summary>The view first has to come back, and then he has to get away from those that stand around him.</summary>
    const float SecondsToGetAway = 2.5f;

    /// <summary>Whoever stands before a giant of a planet loses as much of his health at each blow as in his quakes, or so much: only who moves catches one. The first one only warns. No blow takes more.</summary>
    const double ShareOfGiants = 0.25;

    /// <summary>At home each blow of a giant takes the same, from whoever hasn't left his circle: so one knows how many one bears.</summary>
    const double ShareOfBlow = 0.2;

    /// <summary>Whoever stands on red ground loses at least so much of his health at each blow, however strong he has become.</summary>
    internal const double ShareOfStander = 0.03;

    /// <summary>In the first wave of a planet nobody but a giant takes more than that share of his health within so many seconds: whoever still looks around is warned.</summary>
    const double ShareOfWarning = 1 / 3d, SecondsOfWarning = 5;

    /// <summary>At home herds take that last share of his health in no less time, however many strike. So whoever is told to get away can read it, and keeps his load.</summary>
    const double LastShare = 0.3, SecondsToFlee = 8;

    /// <summary>Whoever goes on after a fall has looked away meanwhile. So nobody hurts him before his first step, but not for ever.</summary>
    const float MostSecondsToLook = 10;

    /// <summary>The same for who has read a page in the middle of a fight.</summary>
    const float SecondsToLookAfterPage = 4;

    /// <summary>What he has felt so long before a fall on a planet is to blame for it.</summary>
    const double SecondsToBlame = 10;

    readonly EventStream<HeroDamageRequestedEvent> requests = world.Events<HeroDamageRequestedEvent>();
    readonly EventStream<PlayerRespawnEvent> respawns = world.Events<PlayerRespawnEvent>();
    readonly Filter blocked = world.Filter.With<InputComponent>().With<BlockUserInputMarker>().Build();
    readonly Queue<(double Time, BigDouble Damage)> warnings = [];
    readonly Queue<Pain> pains = [];
    float minigameTimer, spared, looking;
    bool isKilled, isOnPlanet;

    /// <summary>When he was last struck at home, and when that began to take the last share of his health.</summary>
    double struckAt = double.NegativeInfinity, weakAt = double.NegativeInfinity;

    /// <summary>The giant of a planet who has hit somebody that stood.</summary>
    Entity warner;

    public static bool MinigameSlowMotion => TimeScale.IsSlowedByGame;

    /// <summary>Who has brought a creature down last, if that one still lives.</summary>
    public UnitModel? Killer { get; private set; }

    /// <summary>Who took most of his health before he fell on a planet, and how. A giant's blows and quakes count together.</summary>
    public (UnitModel? Who, PainKind How) WorstOnPlanet => Worst(Worst(pains, static pain => pain.By.Who), static pain => pain.By).FirstOrDefault().By;

    public override void Update(float dt)
    {
        minigameTimer += dt;
        if (minigameTimer >= MinigameStep && heroes.TryGetByGuid(CoreConstants.Heroes.MINIGAME_PLAYER_GUID, out var minigameHero) && minigameHero.TemporaryDamage > BigDouble.Zero)
            ApplyTemporaryDamage(minigameHero);

        if (isOnPlanet != gameData.IsPlayingGalaxySkirmora) (isOnPlanet, looking) = (!isOnPlanet, 0); // what he read before he flew is no reason to spare him there
        if (App.Current.Navigator is { Count: > 1 }) looking = MathF.Max(looking, isOnPlanet ? 0 : SecondsToLookAfterPage); // on a planet the world stands meanwhile, and then starts slowly
        else if (looking > 0) looking = loitering.IsResting ? looking - dt : 0;
        spared = looking > 0 || Showing.IsViewAway || !blocked.IsEmpty || MainMenuWidget.IsWorldCovered ? SecondsToGetAway : MathF.Max(spared - dt, 0);
        if (!respawns.IsEmpty) isKilled = false;
        foreach (var request in requests)
            if (request.targetEntityId.IsAlive && (spared == 0 || request.isOwnDoing || !request.targetEntityId.Has<PlayerHeroMarker>())) Damage(request);
    }

    public override void Dispose()
    {
        (spared, looking, warner, struckAt, weakAt) = (0, 0, default, double.NegativeInfinity, double.NegativeInfinity);
        warnings.Clear();
        pains.Clear();
    }

    /// <summary>He goes on where he has fallen, and the giant first warns again.</summary>
    public void SpareUntilHeMoves()
    {
        (looking, warner) = (MostSecondsToLook, default);
        pains.Clear();
    }

    readonly record struct Pain(double Time, (UnitModel? Who, PainKind How) By, float Share);

    static IEnumerable<Pain> Worst<TKey>(IEnumerable<Pain> pains, Func<Pain, TKey> kind) => pains.GroupBy(kind).MaxBy(static one => one.Sum(static pain => pain.Share)) ?? (IEnumerable<Pain>)[];

    void Damage(HeroDamageRequestedEvent request)
    {
        var entity = request.targetEntityId;
        if (entity.Has<HeroDamageEffectsComponent>()) entity.Get<HeroDamageEffectsComponent>().FlashHero();

        var hero = entity.Get<HeroComponent>().model;
        if (hero.CurrentHealth == BigDouble.Zero || (hero.IsPlayer && properties.Get(GameProperties.Booleans.PlayerImmortality))) return;

        if (hero.IsMinigamePlayer && minigames.CurrentModel is { IsFinished: true }) return; // he has won
        var attacker = request.attackerEntityId.IsAlive && request.attackerEntityId.TryGet<UnitComponent>(out var unit) ? unit.model : null;
        var damage = hero.Feel(request.damage, request.ignoreResist);
        if (attacker is { IsGiant: true }) damage = hero.Health * ShareOfBlow;
        else if (attacker is { IsMinigameBoss: true })
        {
            if (hero.IsMinigamePlayer && loitering.HasStopped)
            {
                if (warner == request.attackerEntityId) damage = BigDouble.Max(damage, hero.Health * (attacker.Def.quakeShare ?? ShareOfGiants));
                warner = request.attackerEntityId;
            }

            damage = BigDouble.Min(damage, hero.Health * ShareOfGiants);
        }
        else if (attacker is { Def.visibleAttackZone: true } && hero is { IsPlayer: true, IsMinigamePlayer: false } && loitering.HasStoodLong) damage = BigDouble.Max(damage, hero.Health * ShareOfStander);

        if (!hero.IsMinigamePlayer)
        {
            if (hero.IsPlayer && !request.isOwnDoing && attacker is { IsGiant: false }) damage = SpareLast(hero, damage);
        }
        else if (!request.isOwnDoing && !MinigameSlowMotion && attacker is not { IsMinigameBoss: true } && minigames.CurrentModel is { WaveIndex: 0 }) damage = Soften(hero, damage);
        if (hero.IsMinigamePlayer)
        {
            if (!MinigameSlowMotion) Remember((attacker, request.isThrown ? PainKind.Thrown : attacker is not null && request.attackerEntityId.TryGet<BlowComponent>(out var blow) && blow.IsQuake ? PainKind.Quake : PainKind.Bite), damage / hero.Health);
            CacheDamageMinigameLogic(hero, damage);
        }
        else world.Execute(new ApplyDamageHeroCommand(hero, damage));

        if (hero.IsPlayer && attacker is { FightsBack: true, IsGiant: false }) fishing.Hit(entity, attacker);
        world.PublishNextFrame(new HeroDamagedEvent(entity, damage, request.visualEffect, request.isOwnDoing));
        if (hero.CurrentHealth - hero.TemporaryDamage > BigDouble.Zero) isKilled = false;
        else Die(hero, request);
    }

    void Die(HeroModel hero, HeroDamageRequestedEvent request)
    {
        Killer = request.attackerEntityId.IsAlive && request.attackerEntityId.TryGet<UnitComponent>(out var attacker) ? attacker.model : null;
        if (hero.TemporaryDamage > BigDouble.Zero) ApplyTemporaryDamage(hero);
        world.PublishNextFrame(new HeroKilledEvent(null, request.targetEntityId));
        if (!hero.IsPlayer || isKilled) return;

        isKilled = true;
        var killer = Killer?.Key ?? "";
        if (killer.Length > 0) world.Execute(new KilledByUnitTriggerCommand(killer));
        analytics.Send(new PlayerDeadAnalyticsEvent(killer));
    }

    void Remember((UnitModel? Who, PainKind How) by, BigDouble share)
    {
        while (pains.TryPeek(out var oldest) && Clock.Time > oldest.Time + SecondsToBlame) pains.Dequeue();
        pains.Enqueue(new(Clock.Time, by, share.ToFloatUnsafe()));
    }

    /// <summary>Above the last share of his health blows take all that they can. Whoever comes with less has as long.</summary>
    BigDouble SpareLast(HeroModel hero, BigDouble damage)
    {
        var last = hero.Health * LastShare;
        var isNew = hero.CurrentHealth > last || Clock.Time > struckAt + SecondsToFlee;
        struckAt = Clock.Time;
        if (hero.CurrentHealth - damage >= last) return damage;
        if (isNew && Clock.Time > weakAt + SecondsToFlee) weakAt = Clock.Time;
        var left = 1 - (Clock.Time - weakAt) / SecondsToFlee;
        return left <= 0 ? damage : BigDouble.Min(damage, BigDouble.Max(hero.CurrentHealth - last * left, BigDouble.Zero));
    }

    BigDouble Soften(HeroModel hero, BigDouble damage)
    {
        while (warnings.TryPeek(out var oldest) && Clock.Time > oldest.Time + SecondsOfWarning) warnings.Dequeue();
        var left = hero.Health * ShareOfWarning;
        foreach (var hit in warnings) left -= hit.Damage;
        damage = BigDouble.Min(damage, BigDouble.Max(left, BigDouble.Zero));
        if (damage > BigDouble.Zero) warnings.Enqueue((Clock.Time, damage));
        return damage;
    }

    void CacheDamageMinigameLogic(HeroModel hero, BigDouble damage)
    {
        if (!MinigameSlowMotion) hero.TemporaryDamage += damage;
        if (minigameTimer >= MinigameStep) ApplyTemporaryDamage(hero);
    }

    void ApplyTemporaryDamage(HeroModel hero)
    {
        world.Execute(new ApplyDamageHeroCommand(hero, hero.TemporaryDamage));
        hero.TemporaryDamage = BigDouble.Zero;
        minigameTimer = 0;
    }
}
