using System.Numerics;

namespace Grellix.Game;

/// <summary>What the player's creature has left.</summary>
public sealed class PlayerHealthUiDynamicData(Lifetime lifetime) : IUiDynamicData
{
    readonly Atom<BigDouble> health = new(lifetime, default), maxHealth = new(lifetime, default);
    readonly Atom<bool> isShaken = new(lifetime, false), isAvoided = new(lifetime, false), isBelow = new(lifetime, false);

    public Lifetime Lifetime => lifetime;

    public BigDouble Health { get => health.Value; set => health.Value = value; }

    public BigDouble MaxHealth { get => maxHealth.Value; set => maxHealth.Value = value; }

    /// <summary>He has stood too long, and catches nobody before his next step.</summary>
    public bool IsShaken { get => isShaken.Value; set => isShaken.Value = value; }

    /// <summary>He stands, and a herd keeps away from him.</summary>
    public bool IsAvoided { get => isAvoided.Value; set => isAvoided.Value = value; }

    /// <summary>That herd is where his head is, so it stands at his feet.</summary>
    public bool IsBelow { get => isBelow.Value; set => isBelow.Value = value; }

    public Vector3 WorldPos { get; set; }

    public float Scale { get; set; }
}

/// <summary>Shows it over the creature's head, from a blow until it has come back: nobody looks at the corner of the screen then. At home, whoever comes near those that could bring him down is told that they fight back, or, with a load, what is at stake, and in each fight one is told to get away when he has some seconds left, with a third of his health, and with half of that. Planets have a bar of their own.</summary>
public sealed class PlayerHealthUiDynamicDataSystem(World world, UiDynamicContext context, GameData gameData, HeroRestSystem rest, GuidanceModel guidance, CurrenciesModel currencies, ISoundEffectService sounds) : GameSystem
{
    const float LingerSeconds = 9;

    /// <summary>Worth another warning: so many times as hard as the hardest blow before.</summary>
    const double Harder = 1.5;

    /// <summary>Blows that take such a share of all health are announced again after some minutes: one comes with a load then.</summary>
    const double HardShare = 0.1, SecondsToForget = 180;

    /// <summary>Who has just been told that his load is at stake knows it still.</summary>
    const double SecondsToRisk = 300;

    /// <summary>Who carries less, or only so much of what he has at home, has little to lose. If it is more than all that he has there, a smaller load counts.</summary>
    const double ShareAtStake = 0.25, PartAtStake = 0.5, ShareOfTreasure = 0.1;

    /// <summary>So many times as much as he has read of is news.</summary>
    const double MoreAtStake = 2;

    /// <summary>So long before the red line he reads it, and so far apart are the places on his way that are tried.</summary>
    const float SecondsToTurnBack = 1, Stride = 8;

    /// <summary>So far before their red ring one hears of them, and whoever runs there with a load so much earlier: he may still turn back.</summary>
    const float Sight = 12, SightAhead = 16;

    /// <summary>The first time he hears it so long before he is among them, however fast he runs.</summary>
    const float SecondsAhead = 1.5f;

    /// <summary>Whoever reads what is at stake reads no second warning.</summary>
    const double SecondsToHeed = 8;

    /// <summary>With more one volley says little: who is told too soon learns not to listen.</summary>
    const double SteadyShare = 0.6, SecondsToBeSure = 1.5;

    /// <summary>Who would faint so soon, if it went on as in the last seconds, has just time to get away.</summary>
    const double SecondsToGetAway = 5.5, SecondsOfFight = 2;

    /// <summary>Blows of a herd may come all at once.</summary>
    const double ShortestFight = 1;

    const float WidestShore = 5;

    /// <summary>Nobody reads that he gets well while he waits for the next blow.</summary>
    const double SecondsToHeal = 4;

    /// <summary>There is danger where a herd can take that share of his health while he stands there for so long.</summary>
    const double ShareInDanger = 0.5, SecondsInDanger = 10;

    /// <summary>Of a giant: he is nearly caught.</summary>
    const double LittleLeft = 0.25;

    /// <summary>With so many of a giant's blows left one has to go. He bears two, and what has healed since the last one.</summary>
    const double BlowsToGetAway = 2.25;

    /// <summary>From one bite to the next, besides the time for which it leaves him alone.</summary>
    const float SecondsToBite = 1.5f;

    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();
    readonly Filter attackers = world.Filter.With<UnitComponent>().With<UnitAttackZoneVisibleMarker>().Without<UnitIsCatchedMarker>().Build();
    readonly Filter calm = world.Filter.With<UnitComponent>().With<UnitHitsBackMarker>().Without<UnitIsCatchedMarker>().Build();
    readonly Filter seen = world.Filter.With<UnitComponent>().With<UnitVisibleMarker>().Without<UnitIsCatchedMarker>().Build();
    readonly Filter beside = world.Filter.With<UnitComponent>().With<PlayerNearbyMarker>().Without<UnitIsCatchedMarker>().Build();
    readonly Filter giants = world.Filter.With<GiantMarker>().With<UnitInDangerMarker>().Without<UnitIsCatchedMarker>().Without<UnitDeadMarker>().Build();
    readonly EventStream<HeroDamagedEvent> hits = world.Events<HeroDamagedEvent>();
    readonly EventStream<UnitCatchEvent> catches = world.Events<UnitCatchEvent>();
    TimedUiData<PlayerHealthUiDynamicData>? bar;
    readonly Queue<(double Time, BigDouble Damage)> blows = [];
    readonly HashSet<string> announced = [], toldOfRisk = [];

    /// <summary>What he has read that he could lose.</summary>
    readonly Dictionary<string, BigDouble> toldOfLoss = [];
    BigDouble hardest;
    double warnedAt = double.NegativeInfinity, riskSaidAt = double.NegativeInfinity;
    double hitAt = double.NegativeInfinity;
    bool isFainting, hasCaughtGiant;

    /// <summary>He is told once more to get away when he has less than that.</summary>
    double shareToUrge = 1;

    /// <summary>It stands over his head. Nothing else does so meanwhile.</summary>
    public bool IsShown => players.TryFirst(out var player) && bar?.IsShown(player) == true;

    /// <summary>He has caught the giant, no other one fights him, and nobody has hurt him since.</summary>
    public bool HasWon => hasCaughtGiant && giants.IsEmpty;

    /// <summary>Somebody who fights back is near him, or where he runs.</summary>
    public bool IsNearFighters { get; private set; }

    public override void Wake() => bar = new(world, context, static lifetime => new(lifetime));

    public override void Update(float dt)
    {
        foreach (var hit in hits)
        {
            if (!hit.targetEntityId.IsAlive || !hit.targetEntityId.Has<PlayerHeroMarker>()) continue;
            (hasCaughtGiant, hitAt) = (false, Clock.Time);
            var hero = hit.targetEntityId.Get<HeroComponent>().model;
            var isAtHome = !gameData.IsPlayingGalaxySkirmora; // elsewhere nowhere is safe
            if (isAtHome && hit is { visualEffect: true, isOwnDoing: false } && world.System<ConstructionUiDynamicDataSystem>() is not { IsFightingGiant: true } && hit.damage > hardest * Harder && hit.damage * SecondsInDanger > hero.Health * ShareInDanger && !world.System<BlockFishingSystem>().IsOutmatched) Warn(UiConstants.Messages.UNITS_ATTACK, hit.damage);
            if (isAtHome && hit.visualEffect && (isFainting = IsFaintingSoon(hero, hit.damage)) && hero.CurrentHealth < hero.Health * shareToUrge && !HasNearlyWon())
            {
                shareToUrge = hero.CurrentHealth < hero.Health * (HeroModel.UrgentShare / 2) ? 0 : hero.CurrentHealth < hero.Health * HeroModel.UrgentShare ? HeroModel.UrgentShare / 2 : HeroModel.UrgentShare;
                sounds.PlayOneShot(SoundKeys.Alarm);
                world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.HEALTH_LOW));
            }

            if (isAtHome) bar!.Show(hit.targetEntityId, LingerSeconds, static (player, data) => Fill(player, data));
        }

        foreach (var caught in catches) hasCaughtGiant |= caught.entityId.IsAlive && caught.entityId.Has<GiantMarker>();
        if (rest.IsSafe) isFainting = false;
        if (players.TryFirst(out var player) && player.Get<HeroComponent>().model is var own)
        {
            var isFought = !rest.IsSafe || world.System<ConstructionUiDynamicDataSystem>() is { IsFightingGiant: true }; // a giant takes his time between two blows
            own.IsFought = isFought || Clock.Time < hitAt + SecondsToHeal;
            own.IsInPeril = (isFainting || own.IsHurt) && isFought && !own.IsDead && !gameData.IsPlayingGalaxySkirmora && !HasWon && !HasNearlyWon();
            if (!gameData.IsPlayingGalaxySkirmora) LookAhead(own, player.Get<HeroComponent>().velocity);
        }

        if (player.IsAlive && world.System<WaryHerdSystem>() is { IsTelling: true }) bar!.Show(player, LingerSeconds, static (player, data) => Fill(player, data));
        world.Commit();
        bar!.Update(dt, static (player, data) => Fill(player, data));
    }

    public override void Dispose() => bar?.Dispose();

    /// <summary>Nobody is sent away from a giant whom he has nearly caught.</summary>
    bool HasNearlyWon()
    {
        if (world.System<ConstructionUiDynamicDataSystem>() is not { IsFightingGiant: true }) return false;
        foreach (var entity in beside)
            if (entity.Get<UnitComponent>() is { model.IsGiant: true } giant && giant.currentHealth < giant.model.MaxHealth * LittleLeft) return true;
        return false;
    }

    bool IsFaintingSoon(HeroModel hero, BigDouble damage)
    {
        if (hero.CurrentHealth + damage >= hero.Health) shareToUrge = 1; // another fight
        blows.Enqueue((Clock.Time, damage));
        while (blows.Peek().Time < Clock.Time - SecondsOfFight) blows.Dequeue();
        var (first, lost) = (blows.Peek(), BigDouble.Zero);
        foreach (var blow in blows) lost += blow.Damage;
        var (health, seconds) = (hero.CurrentHealth, Clock.Time - first.Time);
        if (health < hero.Health * HeroModel.UrgentShare || health < damage * BlowsToGetAway && world.System<ConstructionUiDynamicDataSystem>() is { IsFightingGiant: true }) return true;
        return (health < hero.Health * SteadyShare || seconds >= SecondsToBeSure) && health * Math.Max(seconds, ShortestFight) < (lost - first.Damage) * SecondsToGetAway;
    }

    void LookAhead(HeroModel hero, Vector3 velocity)
    {
        var way = Maths.Direction(velocity) * SightAhead;
        if (!toldOfRisk.Contains(hero.Key)) LookForNewcomers(hero, velocity * SecondsAhead);
        var (isBeside, isCatching) = (false, players.TryFirst(out var player) && player.Has<HeroIsFishingMarker>());
        foreach (var entity in attackers)
        {
            var unit = entity.Get<UnitComponent>();
            if (MayRepeatRisk(hero) && IsHeadingFor(unit, hero.Position, velocity) && IsOnSameShore(hero, unit) && IsDangerous(hero, unit, hero.Feel(unit.model.Damage, unit.model.IgnoreDamageResist))) TellOfRisk(hero, unit.model);
            if (!(IsNear(hero.Position, unit, unit.model.DetectionRadius) || IsNear(hero.Position + way, unit, unit.model.DetectionRadius)) || !IsOnSameShore(hero, unit)) continue;
            isBeside = true;
            if (toldOfRisk.Contains(hero.Key) || Vector3.Dot(way, unit.position - hero.Position) < 0 || !IsDangerous(hero, unit, hero.Feel(unit.model.Damage, unit.model.IgnoreDamageResist))) continue;
            TellOfRisk(hero, unit.model);
            break;
        }

        foreach (var entity in attackers)
        {
            var unit = entity.Get<UnitComponent>();
            if (isCatching && Vector3.Distance(unit.position, hero.Position) > unit.model.DetectionRadius) continue; // he is after others beside them
            Announce(hero, unit, unit.model.DetectionRadius, unit.model.Damage);
        }

        IsNearFighters = isBeside;
        foreach (var entity in calm)
        {
            var unit = entity.Get<UnitComponent>();
            IsNearFighters |= IsNear(hero.Position, unit, hero.CatchingRadius.ToFloatUnsafe());
            if (isCatching && Vector3.Distance(unit.position, hero.Position) > hero.CatchingRadius.ToFloatUnsafe()) continue;
            Announce(hero, unit, hero.CatchingRadius.ToFloatUnsafe(), unit.model.Damage + unit.model.Def.additionalDamagePerHit); // the first blow is the lightest
        }
    }

    /// <summary>He has never caught one, and is on his way to them.</summary>
    void LookForNewcomers(HeroModel hero, Vector3 way)
    {
        if (way.LengthSquared() < 1) return;
        foreach (var entity in attackers)
        {
            var unit = entity.Get<UnitComponent>();
            if (unit.model.WasCaught || unit.model.IsGiant) continue;
            var passed = Math.Clamp(Vector3.Dot(unit.position - hero.Position, way) / way.LengthSquared(), 0, 1);
            if (passed == 0 || !IsNear(hero.Position + way * passed, unit, unit.model.DetectionRadius) || !IsOnSameShore(hero, unit) || !IsDangerous(hero, unit, hero.Feel(unit.model.Damage, unit.model.IgnoreDamageResist))) continue;
            TellOfRisk(hero, unit.model);
            return;
        }
    }

    /// <summary>Others are nearer, and he would take it to be about them.</summary>
    bool IsAmongHarmless(HeroModel hero, float distance)
    {
        var reach = Math.Min(hero.CatchingRadius.ToFloatUnsafe(), distance);
        foreach (var entity in seen)
            if (entity.Get<UnitComponent>() is { model.FightsBack: false } other && Vector3.DistanceSquared(other.position, hero.Position) < reach * reach) return true;
        return false;
    }

    void Announce(HeroModel hero, in UnitComponent unit, float reach, BigDouble blow)
    {
        if (unit.model.IsGiant || !IsNear(hero.Position, unit, reach)) return; // one sees his blows coming
        var (damage, isNew) = (hero.Feel(blow, unit.model.IgnoreDamageResist), !unit.model.WasCaught && !announced.Contains(unit.model.Key));
        if (!isNew && damage <= hardest * Harder && (Clock.Time <= warnedAt + SecondsToForget || damage <= hero.Health * HardShare)) return;
        if (!IsOnSameShore(hero, unit) || !IsDangerous(hero, unit, damage) || IsAmongHarmless(hero, Vector3.Distance(unit.position, hero.Position))) return;
        announced.Add(unit.model.Key);
        var first = hero.Feel(unit.model.Damage, unit.model.IgnoreDamageResist);
        if (world.System<BlockFishingSystem>().WarnOfStronger(unit.model)) (hardest, warnedAt) = (BigDouble.Max(hardest, damage), Clock.Time);
        else if (first < damage) Warn(UiConstants.Messages.UNITS_HIT_HARDER, damage, LocalizationService.Localize(unit.model.Key, "")); // he may not have seen it yet
        else Warn(guidance.Next is { Kind: StepKind.Warm } ? UiConstants.Messages.WARM_UP : UiConstants.Messages.UNITS_ATTACK, damage); // arms that stiff catch none of them, however he moves
    }

    /// <summary>What he has caught elsewhere had better be sold before. So he hears it as he comes, the first time at home and in the Lagoon even with nothing: he will have caught something there when they knock him out. Whoever had better not fight them yet isn't told how.</summary>
    void TellOfRisk(HeroModel hero, UnitModel attacker)
    {
        if (Clock.Time <= warnedAt + SecondsToHeed || guidance.Next is { Kind: StepKind.Warm } || world.System<BlockFishingSystem>().IsTooStrong(attacker)) return;
        toldOfRisk.Add(hero.Key);
        riskSaidAt = Clock.Time;
        var load = HasMuchToLose(hero) ? UINotificationsMessageState.SayLoad(hero, currencies) : "";
        if (load.Length > 0)
            foreach (var (key, amount) in hero.CurrentCurrencies) toldOfLoss[key] = amount;
        world.PublishNextFrame(load.Length > 0 ? new UINotificationMessageEventData(UiConstants.Messages.LOAD_WORTH, load) : new UINotificationMessageEventData(UiConstants.Messages.LOAD_AT_STAKE));
    }

    /// <summary>He may have forgotten it, or would lose far more than he has ever read.</summary>
    bool MayRepeatRisk(HeroModel hero)
    {
        if (!toldOfRisk.Contains(hero.Key) || Clock.Time <= riskSaidAt + SecondsToHeed || !HasMuchToLose(hero)) return false;
        foreach (var (key, amount) in hero.CurrentCurrencies)
            if (currencies.Get(key) is { LoseOnDeath: true } own && amount > own.Amount * PartAtStake && (Clock.Time > riskSaidAt + SecondsToRisk || amount > toldOfLoss.GetValueOrDefault(key) * MoreAtStake)) return true;
        return false;
    }

    bool HasMuchToLose(HeroModel hero)
    {
        if (hero.CurrentCargo >= hero.CargoSize * ShareAtStake) return true;
        if (hero.CurrentCargo < hero.CargoSize * ShareOfTreasure) return false;
        foreach (var (key, amount) in hero.CurrentCurrencies)
            if (currencies.Get(key) is { LoseOnDeath: true } own && amount > own.Amount) return true;
        return false;
    }

    static bool IsHeadingFor(in UnitComponent unit, Vector3 place, Vector3 velocity)
    {
        if (velocity == default || !UnitDangerCheckSystem.IsBeyondRedLine(unit, place)) return false;
        var (way, length) = (Maths.Direction(velocity), MathF.Max(velocity.Length() * SecondsToTurnBack, SightAhead));
        for (var gone = Stride; gone <= length; gone += Stride)
            if (!UnitDangerCheckSystem.IsBeyondRedLine(unit, place + way * gone)) return true;
        return false;
    }

    static bool IsNear(Vector3 position, in UnitComponent unit, float reach) => Vector3.DistanceSquared(unit.position, position) <= (reach + Sight) * (reach + Sight);

    /// <summary>Nobody comes over the water.</summary>
    bool IsOnSameShore(HeroModel hero, in UnitComponent unit) => world.Ground.PieceAt(unit.position, WidestShore) == world.Ground.PieceAt(hero.Position, WidestShore);

    bool IsDangerous(HeroModel hero, in UnitComponent unit, BigDouble damage)
    {
        var blows = SecondsInDanger * (unit.model.AttackType == UnitAttackType.range ? unit.model.RangeFireRate : 1 / (unit.model.CalmTimeSeconds + SecondsToBite));
        return BigDouble.Max(damage, hero.Health * HeroDamageSystem.ShareOfStander) * (blows * Math.Max(CountLike(unit), 1)) > hero.Health * ShareInDanger;
    }

    /// <summary>So many of its herd attack together.</summary>
    int CountLike(in UnitComponent unit)
    {
        var count = 0;
        foreach (var entity in attackers)
            if (entity.Get<UnitComponent>().spawnerEntity == unit.spawnerEntity) count++;
        return count;
    }

    void Warn(string message, BigDouble damage, object? who = null)
    {
        (hardest, warnedAt) = (BigDouble.Max(hardest, damage), Clock.Time);
        if (Clock.Time > riskSaidAt + SecondsToHeed) world.PublishNextFrame(new UINotificationMessageEventData(message, who ?? ""));
    }

    static bool Fill(Entity player, PlayerHealthUiDynamicData data)
    {
        var hero = player.Get<HeroComponent>().model;
        (data.Health, data.MaxHealth) = (hero.CurrentHealth, hero.Health);
        data.IsShaken = !hero.IsInPeril && World.Default.System<LoiteringSystem>() is { HasPaused: true } && UINotificationMessageView.Read is null && (player.TryGet<BlockFishingForHeroMarker>(out var block) ? block.shakenFor > 0 : World.Default.System<FishingRodsHuntSystem>() is { HaveStoodTooLong: true }); // who is told to rest isn't told to go on, and in a fight one reads one thing at a time
        data.IsAvoided = World.Default.System<WaryHerdSystem>() is { IsTelling: true };
        data.IsBelow = World.Default.System<WaryHerdSystem>() is { IsTelling: true, IsBehindHead: true };
        data.WorldPos = player.Get<PositionComponent>().position;
        data.Scale = player.TryGet<ScaleComponent>(out var own) ? own.scale : 1;
        return !hero.IsDead && (hero.CurrentHealth < hero.Health || data.IsAvoided);
    }
}
