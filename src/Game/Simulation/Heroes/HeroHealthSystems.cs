using System.Numerics;

namespace Grellix.Game;

/// <summary>Heals the living. Whoever can bear more than before has that at once.</summary>
public sealed class HeroHealthRegenSystem(World world) : GameSystem
{
    readonly Filter heroes = world.Filter.With<HeroComponent>().Build();
    readonly Dictionary<HeroModel, BigDouble> before = [];

    public override void Update(float dt)
    {
        foreach (var entity in heroes)
        {
            var hero = entity.Get<HeroComponent>().model;
            var (current, most) = (hero.CurrentHealth, hero.Health);
            var health = current;
            if (health > BigDouble.Zero && before.TryGetValue(hero, out var known) && most > known) health += most - known;
            if (health > BigDouble.Zero && health < most && hero.HealthRegen > BigDouble.Zero) health += hero.HealthRegen * dt;
            health = BigDouble.Min(health, most);
            if (health != current) hero.CurrentHealth = health;
            before[hero] = most;
        }
    }

    public override void Dispose() => before.Clear();
}

/// <summary>Knows whether the player is safe. Who has got away from those that hurt him soon has all his health again.</summary>
public sealed class HeroRestSystem(World world) : GameSystem
{
    /// <summary>Since the last blow.</summary>
    const float PauseSeconds = 3;

    const float HealthPerSecond = 0.2f;

    /// <summary>Who flees has got away when nobody has hurt him for so long.</summary>
    const float SecondsToSafety = 1.5f;

    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();
    readonly Filter awake = world.Filter.With<UnitAttackZoneVisibleMarker>().With<UnitInDangerMarker>().Build();
    readonly Atom<bool> isSafe = new(true);
    BigDouble left;
    float rested;

    /// <summary>Nobody hurts the player, nor is about to. What opens by itself waits for this. On a planet he never is.</summary>
    public bool IsSafe { get => isSafe.Value; private set => isSafe.Value = value; }

    /// <summary>Where he is while he is safe. Who flies away from jaws comes back to here.</summary>
    public (Vector3 Position, string? Biom)? SafePlace { get; private set; }

    public override void Update(float dt)
    {
        if (!players.TryFirst(out var player)) return;
        var hero = player.Get<HeroComponent>().model;
        var (isHurt, wasSafe, isOnRedGround) = (hero.CurrentHealth < left, IsSafe, UnitInDangerMarker.IsAnyInDangerOf(player, awake));
        rested = isHurt ? 0 : rested + dt;
        left = hero.CurrentHealth;
        IsSafe = !hero.IsMinigamePlayer && !isHurt && !isOnRedGround && !hero.IsDead && (wasSafe || rested >= SecondsToSafety);
        if (IsSafe) SafePlace = (hero.Position, hero.BiomKey);
        if (IsSafe && !wasSafe) world.RequestAppUpdateFlow();
        if (rested < PauseSeconds || hero.IsDead || hero.IsMinigamePlayer || left >= hero.Health || isOnRedGround) return;
        hero.CurrentHealth = left = BigDouble.Min(left + hero.Health * (HealthPerSecond * dt), hero.Health);
    }

    public override void Dispose() => (IsSafe, SafePlace) = (true, null);
}

/// <summary>Frees a creature that is stuck: it dies, and comes back to life at home.</summary>
public sealed class HeroUnstuckSystem(World world) : GameSystem
{
    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();

    public void UnstuckPlayer(string heroGuid)
    {
        foreach (var player in players)
        {
            var hero = player.Get<HeroComponent>().model;
            if (!hero.IsDead && hero.Guid == heroGuid)
                world.PublishNextFrame(new HeroDamageRequestedEvent(player, default, hero.Health, ignoreResist: true, visualEffect: true, isOwnDoing: true));
        }
    }
}

/// <summary>Marks the buildings where the player's creature can come back to life.</summary>
public sealed class HeroRespawnPointSelectSystem(World world, LocationsModel locations, BiomsModel bioms) : GameSystem
{
    readonly Filter constructions = world.Filter.With<ConstructionComponent>().With<UpgradesConstructionComponent>().Build();

    public override void Update(float dt)
    {
        if (constructions.IsEmpty) return;
        var isInCaves = bioms.Get(BiomKeys.Caves).PlayerInZone;
        var home = locations.Current.HomeConstruction;
        foreach (var entity in constructions)
        {
            var construction = entity.Get<ConstructionComponent>().model;
            if (isInCaves ? construction.Category == ConstructionCategory.LabBase : construction.Key == home) entity.Set<RespawnPointMarker>();
            else entity.Remove<RespawnPointMarker>();
        }
    }
}

/// <summary>
/// Fogged ground hurts the player's creature, in blows that one sees, but not at its edge, where one stands to clear it. Whoever runs towards it
/// is told so before, again as soon as it hurts, and who stays in it that his load is at stake.
/// </summary>
public sealed class PlayerHeroDamageInFogAreaSystem(World world, FogAreasModel fogAreas) : GameSystem
{
    const float HealthPerSecond = 0.1f, SecondsPerBlow = 0.5f;

    /// <summary>So far ahead one sees it coming.</summary>
    const float Sight = 12;

    const float Edge = 4;

    /// <summary>Who has just been told knows it still when he comes near it, and a while longer than when it hurts.</summary>
    const double SecondsToForget = 120, SecondsToForgetInside = 5;

    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<HeroComponent>().Build();
    double saidAt = double.NegativeInfinity;
    float untilBlow;
    bool isInside, isUrged;

    public override void Update(float dt)
    {
        if (!players.TryFirst(out var player)) return;
        var hero = player.Get<HeroComponent>();
        var wasInside = isInside;
        isInside = IsDeepInside(hero.position);
        if (!isInside) (isUrged, untilBlow) = (false, 0);
        if (!isInside && (hero.velocity == default || !fogAreas.ShouldDamagePlayerHeroAtPosition(hero.position + Maths.Direction(hero.velocity) * Sight))) return;
        if (Clock.Time > saidAt + (isInside && !wasInside ? SecondsToForgetInside : SecondsToForget))
        {
            saidAt = Clock.Time;
            Say(UiConstants.Messages.FOG_HURTS, FindPrice(isInside ? hero.position : hero.position + Maths.Direction(hero.velocity) * Sight));
        }

        if (!isInside) return;
        if (!isUrged && hero.model.IsHurt && hero.model.CurrentCargo > BigDouble.Zero)
        {
            isUrged = true;
            Say(UiConstants.Messages.FOG_TAKES_LOAD);
        }

        if ((untilBlow -= dt) > 0) return;
        untilBlow += SecondsPerBlow;
        world.PublishNextFrame(new HeroDamageRequestedEvent(player, default, hero.model.Health * (HealthPerSecond * SecondsPerBlow), ignoreResist: false, visualEffect: true));
    }

    bool IsDeepInside(Vector3 place)
    {
        if (!fogAreas.ShouldDamagePlayerHeroAtPosition(place)) return false;
        foreach (var aside in (ReadOnlySpan<Vector3>)[Vector3.UnitX, -Vector3.UnitX, Vector3.UnitZ, -Vector3.UnitZ])
            if (!fogAreas.ShouldDamagePlayerHeroAtPosition(place + aside * Edge)) return false;
        return true;
    }

    string FindPrice(Vector3 place) => fogAreas.TryGetAtPosition(place, out var area) && area.CurrentPrice is { } price ? BigString.ToString(price) : "";

    void Say(string message, params object[] args) => world.PublishNextFrame(new UINotificationMessageEventData(message, args));
}
